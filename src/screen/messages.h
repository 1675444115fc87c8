// The boxes in which the system tells and asks. Tests answer them in the user's place.
#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QString>
#include <functional>
#include <optional>
#include <vector>

class QAbstractButton;
class QKeyEvent;
class QWidget;

// A notice with an "Aceptar" button, titled like the window that shows it.
void tell(QWidget *window, const QString &text);
// The same without a warning sign, for what went well or is merely good to know.
void inform(QWidget *window, const QString &text);

// A notice of something that may pass, such as another user's hold on a row. "Aceptar" tries again;
// false when the user gives up with Esc.
bool tellAndRetry(QWidget *window, const QString &text);

// A question answered "Sí" or "No"; "No" is the default, and what Esc answers.
bool ask(QWidget *window, const QString &question);

// Asks with two lines of text. The answer is "S" yes, "N" no, "T" all or "G" none; "N" unless the
// user says otherwise.
char wconfirm(QWidget *opener, const QString &first, const QString &second = {});

// Every box has one. A box that a command called up takes its answer at once, unless other keys show that somebody
// types on. One that comes up while somebody enters values, perhaps without a look at the screen, isn't answered by the
// text under way, which so can't go on into the field that the box is about: Enter, Tab, "s" and "n" count after a
// moment without other keys, Esc and keys with Alt at once. A blank presses nothing in any box.
class TypedAhead : public QObject
{
public:
    explicit TypedAhead(const QWidget &box);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QAbstractButton *buttonOf(const QKeyEvent &letter) const;
    bool comesAhead(const QKeyEvent &key, bool types);

    const QWidget &box_;
    bool expected_;       // a command called it up, and nobody types on
    int last_ = 0;        // the key before
    QElapsedTimer quiet_; // since a text went on, or another answer than the last came ahead
};

// Runs what a key, a button or an event asks for, and names what goes wrong in it: the toolkit's event
// loop doesn't survive an exception. False when it failed or was cancelled.
bool guarded(QWidget *window, const std::function<void()> &command);

// What a test answers in the user's place, if one runs.
std::optional<bool> answerInstead(const QString &text);

// A few lines to fill in, with "Ok" and "Cancel". False when cancelled.
struct Question
{
    QString text;
    QString *answer;
    int width;
    bool capitals = false;
    bool day = false; // the answer is one, as Input holds it
};
bool askFor(QWidget *window, const QString &title, const std::vector<Question> &questions);

// While one lives, it gets every notice and question instead of the user: it returns whether "Sí".
class Answers
{
public:
    explicit Answers(std::function<bool(const QString &text)> answer);
    ~Answers();
    Answers(const Answers &) = delete;

private:
    std::function<bool(const QString &)> before_;
};
