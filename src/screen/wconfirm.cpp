// The general question of the capture program.
#include "screen/messages.h"

#include "screen/screenprogress.h"
#include "screen/window.h"

#include <QFontDatabase>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Asks a yes-or-no question in a modal panel and gives the answer back as one letter. wconfirm
// first tries to settle it without a window. Otherwise a Confirmation is run, whose buttons and
// named events store a letter in answer_ and accept, and the letter is read once exec has
// returned. Closing it in another way leaves the 'N' that answer_ starts with.
constexpr int shownCharacters = 80;

class Confirmation : public Window
{
public:
    Confirmation(Tables &tables, QWidget *opener, const QString &first, const QString &second)
        : Window(Kind::Panel, tables, opener)
    {
        setTopic("Pedido de Confirmación", 262159);
        QFont font = QFontDatabase::systemFont(QFontDatabase::FixedFont);
        font.setBold(true);
        for (const QString &text : {first, second}) {
            auto *line = new QLabel(text.left(shownCharacters), this);
            line->setTextFormat(Qt::PlainText);
            line->setFont(font);
            line->setMinimumWidth(380);
            body()->addWidget(line);
        }
        const auto answer = [this](char letter) {
            // Two closures are nested so that each button and event carries its own letter, held
            // by value after the constructor has ended.
            return [this, letter] {
                answer_ = letter;
                accept();
            };
        };
        addButton("&Sí", answer('S'));
        QPushButton *no = addButton("&No", answer('N'));
        addEvent({"SÍ", answer('S')});
        addEvent({"NO", answer('N')});
        addEvent({"TODOS", answer('T')});
        addEvent({"NINGUNO", answer('G')});
        // Comes after the buttons are added, since addButton makes the first one, "Sí", the
        // default. Enter pressed at once thus means no.
        no->setDefault(true);
        no->setFocus();
    }

    char answer() const { return answer_; }

private:
    char answer_ = 'N';
    const TypedAhead typedAhead_{*this};
};

} // namespace

char wconfirm(QWidget *opener, const QString &first, const QString &second)
{
    if (const std::optional<bool> given = answerInstead(second.isEmpty() ? first : first + "\n" + second))
        return *given ? 'S' : 'N';
    auto *window = dynamic_cast<Window *>(opener->window());
    const ScreenProgress::Pause pause;
    Confirmation question(window->tables(), opener, first, second);
    question.exec();
    return question.answer();
}
