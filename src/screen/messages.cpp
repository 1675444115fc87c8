#include "screen/messages.h"

#include "screen/input.h"
#include "screen/run.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QMessageBox>
#include <QPushButton>

namespace {

std::function<bool(const QString &)> &answers()
{
    static std::function<bool(const QString &)> given;
    return given;
}

QString titleOf(QWidget *window)
{
    const QWidget *titled = window != nullptr ? window->window() : nullptr;
    return titled != nullptr ? titled->windowTitle() : QString();
}

} // namespace

Answers::Answers(std::function<bool(const QString &)> answer)
{
    answers() = std::move(answer);
}

Answers::~Answers()
{
    answers() = nullptr;
}

std::optional<bool> answerInstead(const QString &text)
{
    return answers() ? std::optional(answers()(text)) : std::nullopt;
}

void tell(QWidget *window, const QString &text)
{
    if (answerInstead(text))
        return;
    const ScreenProgress::Pause pause;
    QMessageBox box(QMessageBox::Information, titleOf(window), text, QMessageBox::NoButton, window);
    box.setTextFormat(Qt::PlainText);
    box.addButton("Aceptar", QMessageBox::AcceptRole);
    box.exec();
}

bool ask(QWidget *window, const QString &question)
{
    if (const auto answer = answerInstead(question))
        return *answer;
    const ScreenProgress::Pause pause;
    QMessageBox box(QMessageBox::Question, titleOf(window), question, QMessageBox::NoButton, window);
    box.setTextFormat(Qt::PlainText);
    QPushButton *yes = box.addButton("&Sí", QMessageBox::YesRole);
    QPushButton *no = box.addButton("&No", QMessageBox::NoRole);
    box.setDefaultButton(no);
    box.setEscapeButton(no);
    box.exec();
    return box.clickedButton() == yes;
}

bool askFor(QWidget *window, const QString &title, const std::vector<Question> &questions)
{
    QDialog dialog(window);
    dialog.setWindowTitle(title);
    auto *layout = new QFormLayout(&dialog);
    std::vector<Entry *> entries;
    for (const Question &question : questions) {
        auto *entry = new Entry(Picture::text(question.width, question.capitals), &dialog);
        entry->setValue(*question.answer);
        layout->addRow(question.text, entry);
        entries.push_back(entry);
    }
    auto *buttons = new QDialogButtonBox(&dialog);
    buttons->addButton("Ok", QDialogButtonBox::AcceptRole);
    buttons->addButton("Cancel", QDialogButtonBox::RejectRole);
    layout->addRow(buttons);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    if (dialog.exec() != QDialog::Accepted)
        return false;
    for (std::size_t i = 0; i < questions.size(); ++i)
        *questions[i].answer = entries[i]->value();
    return true;
}
