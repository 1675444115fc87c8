// What a person types into. Every input holds its value as a text in one form, whatever it shows:
// a number "1234.50", a day "20150331", nothing when empty. So forms and filters treat all alike.
#pragma once

#include "tables/tables.h"

#include <QCheckBox>
#include <QComboBox>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <vector>

// How a value is typed and shown.
struct Mask
{
    Kind kind = Kind::Text;
    int width = 0; // in characters; 0: that of the field
    int decimals = 0;
    bool capitals = false;
    std::vector<std::pair<QString, QString>> choices; // value and what is shown for it; typed when empty
    bool mark = false;                                // a check mark: "S" or "N"
    bool plain = false;                               // a number without thousands points
    bool year = false;                                // two digits are one of the century that dates take them for
    bool adjusts = false;                             // a rate or price, by this much: it may be negative

    static Mask text(int width, bool capitals = false) { return {Kind::Text, width, 0, capitals, {}}; }
    static Mask number(int width, int decimals = 0) { return {Kind::Number, width, decimals, false, {}}; }
    static Mask check() { return {.width = 1, .mark = true}; }
    static Mask day() { return {Kind::Day, 10, 0, false, {}}; }
    static Mask of(const AnyField &field); // as the table stores it

    // A drop-down of the rows of a reference table: it shows their names, in order, and holds the code.
    static Mask among(Tables &tables, const AnyField &name);

    // This mask for a field: kind and width are the field's, unless it has a width of its own.
    Mask over(const AnyField &field, bool inCapitals = false) const;

    QString shown(const QString &value) const;                 // what a person reads for a value
    std::optional<Decimal> figure(const QString &typed) const; // that a person types; nothing when it is none
    bool right() const { return kind == Kind::Number && choices.empty(); }
};

// A field's value in that form, and back. Setting an unchanged value changes nothing.
QString valueOf(const AnyRow &row, int field);
void setValue(AnyRow &row, int field, const QString &value);
inline QString valueOf(const AnyRow &row, const AnyField &field)
{
    return valueOf(row, row.placeOf(field));
}
inline void setValue(AnyRow &row, const AnyField &field, const QString &value)
{
    setValue(row, row.placeOf(field), value);
}

// The row of another table that these fields of a row name.
std::optional<AnyRow> rowNamed(Tables &tables, AnyTag tag, const AnyRow &by, const std::vector<AnyField> &fields);

QString fromText(const std::string &text);
std::string toText(const QString &text);

// Whether the cursor only leaves for a moment, or comes back from that: a menu, another window.
bool isBrief(const QFocusEvent &event);
bool isCommand(const QKeyEvent &key); // pressed with Ctrl or Alt: it types nothing

// Why something is refused; nothing when it isn't.
using Refusal = std::optional<QString>;
inline const Refusal refusedSilently = QString(); // the user knows why

class Input
{
public:
    virtual ~Input() = default;
    virtual QWidget *widget() = 0;
    virtual QString value() const = 0;
    virtual void setValue(const QString &value) = 0;
    virtual void setEditable(bool editable) = 0;
    // Why what is typed can't be taken; nothing when it can.
    virtual QString problem() const { return {}; }
    // The same when the user wants to go on: what a box must tell him. Empty when the input says it itself.
    virtual Refusal refusal();
    virtual bool holds() const { return false; } // what is refused, until a key of correction comes

protected:
    void complain(const QString &text); // in the status line; empty takes it back

private:
    bool complains_ = false;
};

// One line: text, number or day.
//
// Figures are typed blind, one after the other. So a refused one opens no box, which the next Enter would
// answer: it says why in the status line, and holds its text against all typing until a key of correction comes.
// Emptying it brings back the value that stood there; only a typed 0 is 0.
//
// A right click on a figure that takes input opens the calculator, on a day the calendar.
class Entry : public QLineEdit, public Input
{
public:
    explicit Entry(Mask mask, QWidget *parent = nullptr);

    QWidget *widget() override { return this; }
    QString value() const override;
    void setValue(const QString &value) override;
    void setEditable(bool editable) override;
    QString problem() const override;
    Refusal refusal() override;
    const Mask &mask() const { return mask_; }

    void hold(const QString &why); // refuses what stands here, as a figure is refused
    bool holds() const override { return holds_; }
    void revert() { setValue(QString(given_)); }
    void selectWhole();                  // to be typed over; the next click leaves it so
    void offerList();                    // a button that does what F4 does
    void openTool();                     // the calculator or the calendar
    void takeTyped(const QString &text); // in place of all that stands here

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void clean(const QString &typed);

    Mask mask_;
    QString given_; // the value that it was last set to
    QAction *list_ = nullptr;
    bool refused_ = false; // since it was last set
    bool holds_ = false;
    bool whole_ = false;                // all is selected, and no key or click has come since
    std::optional<QPoint> leftWhole_{}; // where the click was that left it so, while the button is down
};

// One of a few values. Typing picks the first that begins with what was typed, blanks included, whatever the case
// and the accents; one letter, typed again, the next that begins with it. What no value begins with is refused as a
// figure is, and the value stays that stood there before.
class Choice : public QComboBox, public Input
{
public:
    explicit Choice(Mask mask, QWidget *parent = nullptr);

    QWidget *widget() override { return this; }
    QString value() const override { return currentData().toString(); }
    void setValue(const QString &value) override;
    void setEditable(bool editable) override { setEnabled(editable); }
    QString problem() const override { return missed_; }
    Refusal refusal() override;
    bool holds() const override { return !missed_.isEmpty(); }
    void setChoices(const std::vector<std::pair<QString, QString>> &choices);
    void showPopup() override;

protected:
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override; // an accented letter of two keys
    void hideEvent(QHideEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool seeks(const QKeyEvent &key) const;
    void seek(const QString &letters);
    int beginningWith(const QString &letters, int from) const; // in a round that starts there; -1: none
    void miss(const QString &why);

    QString sought_;
    QString missed_;  // why what is sought was refused
    int before_ = -1; // the choice that the search found
    QElapsedTimer sinceLetter_;
};

// Yes or no: a blank changes it, "s" and "n" choose. Anything else was meant for another field, and is refused as a
// figure is.
class Mark : public QCheckBox, public Input
{
public:
    explicit Mark(QWidget *parent = nullptr);

    QWidget *widget() override { return this; }
    QString value() const override { return isChecked() ? "S" : "N"; }
    void setValue(const QString &value) override;
    void setEditable(bool editable) override { setEnabled(editable); }
    QString problem() const override { return refused_; }
    Refusal refusal() override;
    bool holds() const override { return !refused_.isEmpty(); }

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void refuse(const QString &why);

    QString refused_;
};

// Several lines of text.
class MemoEditor : public QPlainTextEdit, public Input
{
public:
    explicit MemoEditor(QWidget *parent = nullptr);

    QWidget *widget() override { return this; }
    QString value() const override { return toPlainText(); }
    void setValue(const QString &value) override { setPlainText(value.trimmed().isEmpty() ? QString() : value); }
    void setEditable(bool editable) override { setReadOnly(!editable); }
    QString problem() const override;
};

// The input that suits a mask.
Input *makeInput(const Mask &mask, QWidget *parent);
