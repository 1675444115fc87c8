// The boxes that tell and ask.
#include "screen/messages.h"

#include "screen/button.h"
#include "screen/input.h"
#include "screen/look.h"
#include "screen/screenprogress.h"
#include "screen/window.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QGridLayout>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPushButton>
#include <utility>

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

// Shows a box with one or two buttons, the last of which Esc presses. True for the first.
bool showBox(QWidget *window, QMessageBox::Icon icon, const QString &text, const QStringList &captions, int byDefault)
{
    if (const std::optional<bool> answer = answerInstead(text))
        return *answer;
    const ScreenProgress::Pause pause;
    QMessageBox box(icon, titleOf(window), text, QMessageBox::NoButton, window);
    box.setTextFormat(Qt::PlainText);
    QList<QPushButton *> buttons;
    for (const QString &caption : captions) {
        QPushButton *button = makeButton(&box, caption, [] {});
        button->setAutoDefault(true); // Enter presses the one that Tab has led to
        box.addButton(button, buttons.isEmpty() ? QMessageBox::YesRole : QMessageBox::NoRole);
        buttons << button;
    }
    const TypedAhead typedAhead(box);
    box.setDefaultButton(buttons[byDefault]);
    box.setEscapeButton(buttons.last());
    // Wide enough for its title, beside the buttons of the title bar.
    auto *layout = static_cast<QGridLayout *>(box.layout());
    const int width = std::min(box.fontMetrics().horizontalAdvance(titleOf(window)) + 200, 520);
    layout->addItem(new QSpacerItem(width, 0, QSizePolicy::Minimum), layout->rowCount(), 0, 1, layout->columnCount());
    box.exec();
    return box.clickedButton() == buttons.first();
}

} // namespace

TypedAhead::TypedAhead(const QWidget &box) : box_(box), expected_(!isEnteringValues())
{
    quiet_.start();
    qApp->installEventFilter(this); // before the frame of windows, which takes Enter
}

bool TypedAhead::eventFilter(QObject *watched, QEvent *event)
{
    const bool presses = event->type() == QEvent::KeyPress;
    if ((!presses && event->type() != QEvent::KeyRelease) || watched != box_.focusWidget())
        return false;
    const auto &key = *static_cast<QKeyEvent *>(event);
    const bool isBlank = key.key() == Qt::Key_Space;
    if (!presses || isCommand(key) || key.key() == Qt::Key_Escape)
        return isBlank;
    QAbstractButton *button = buttonOf(key);
    const bool types = button == nullptr && (key.key() < Qt::Key_Escape || key.key() == Qt::Key_Backspace);
    const bool ahead = comesAhead(key, types);
    if (!ahead && button != nullptr)
        button->click(); // the toolkit would do so after a moment, in which keys go astray
    return ahead || isBlank || button != nullptr;
}

// A letter presses the button whose access key it is.
QAbstractButton *TypedAhead::buttonOf(const QKeyEvent &letter) const
{
    for (auto *button : box_.findChildren<QAbstractButton *>())
        if (QKeySequence::mnemonic(button->text()) == QKeySequence(Qt::ALT | Qt::Key(letter.key())))
            return button;
    return nullptr;
}

// `types`: it can only belong to a text, as no button takes it. Each such key starts the wait anew.
bool TypedAhead::comesAhead(const QKeyEvent &key, bool types)
{
    constexpr int moment = 450; // milliseconds: longer than between two keys of a text, shorter than it takes to read
    expected_ &= !types;
    const bool ahead = !expected_ && (quiet_.elapsed() < moment || key.isAutoRepeat());
    const bool again = std::exchange(last_, key.key()) == key.key();
    if (types || (ahead && !again)) // Tab may be followed by Enter at once
        quiet_.start();
    return ahead;
}

Answers::Answers(std::function<bool(const QString &)> answer) : before_(std::exchange(answers(), std::move(answer))) {}

Answers::~Answers()
{
    answers() = std::move(before_);
}

std::optional<bool> answerInstead(const QString &text)
{
    return answers() ? std::optional(answers()(text)) : std::nullopt;
}

void tell(QWidget *window, const QString &text)
{
    showBox(window, QMessageBox::Warning, text, {"Aceptar"}, 0);
}

void inform(QWidget *window, const QString &text)
{
    showBox(window, QMessageBox::Information, text, {"Aceptar"}, 0);
}

bool tellAndRetry(QWidget *window, const QString &text)
{
    return showBox(window, QMessageBox::Warning, text, {"Aceptar", "Cancelar"}, 0);
}

bool ask(QWidget *window, const QString &question)
{
    return showBox(window, QMessageBox::Question, question, {"&Sí", "&No"}, 1);
}

bool guarded(QWidget *window, const std::function<void()> &command)
{
    QString failure;
    try {
        command();
        return true;
    } catch (const Cancelled &) {
        return false;
    } catch (const std::exception &error) {
        failure = QString::fromUtf8(error.what());
    }
    tell(window, failure);
    return false;
}

bool askFor(QWidget *window, const QString &title, const std::vector<Question> &questions)
{
    QDialog dialog(window);
    dialog.setWindowTitle(title);
    auto *layout = new QFormLayout(&dialog);
    layout->setContentsMargins(windowMargin, partGap, windowMargin, partGap);
    layout->setSpacing(partGap);
    std::vector<Entry *> entries;
    for (const Question &question : questions) {
        auto *entry = new Entry(question.day ? Mask::day() : Mask::text(question.width, question.capitals), &dialog);
        entry->setValue(*question.answer);
        entry->selectAll(); // a proposed answer is typed over
        layout->addRow(question.text, entry);
        entries.push_back(entry);
    }
    auto *buttons = new QDialogButtonBox(&dialog);
    buttons->addButton("Ok", QDialogButtonBox::AcceptRole);
    buttons->addButton("Cancel", QDialogButtonBox::RejectRole);
    layout->addRow(buttons);
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, [&] {
        const auto faulty = std::ranges::find_if(entries, [](Entry *entry) { return !entry->problem().isEmpty(); });
        if (faulty == entries.end())
            return dialog.accept();
        tell(&dialog, (*faulty)->problem());
        (*faulty)->setFocus();
        (*faulty)->selectAll();
    });
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    if (dialog.exec() != QDialog::Accepted)
        return false;
    for (std::size_t i = 0; i < questions.size(); ++i)
        *questions[i].answer = entries[i]->value();
    return true;
}
