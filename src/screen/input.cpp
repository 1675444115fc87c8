// The inputs: how texts, numbers and days are typed, checked and shown.
#include "screen/input.h"

#include "screen/calculator.h"
#include "screen/messages.h"
#include "screen/window.h"
#include "tables/text.h"

#include <QAbstractItemView>
#include <QAction>
#include <QFontMetrics>
#include <QKeyEvent>
#include <QStyle>
#include <QStyleOptionFrame>
#include <QTimer>
#include <algorithm>

namespace {

constexpr int widestEntry = 60;    // characters shown; longer texts scroll
constexpr int amountDecimals = 2;  // amounts have a sign: counts, codes, rates and prices have none
constexpr int amountEntry = 21;    // all amounts are as wide, so that they stand in one column
constexpr int longestName = 80;    // that is typed where a code is wanted
constexpr int longestPause = 1500; // milliseconds between two letters of one name
constexpr int mostDigits = 30;     // more than any field has; a key may be stuck

// How many characters the longest value has. A number has room for the thousands points.
int roomOf(const Mask &mask)
{
    // One more character for each three of the width, and one to spare: a width of 12 gives 12 + 4
    // + 1 = 17.
    return mask.kind == Kind::Number ? mask.width + mask.width / 3 + 1 : mask.width;
}

// A figure as this mask wants it.
QString sampleOf(const Mask &mask)
{
    // The decimal mark counts in the width. With a width of 5 and 2 decimals, 5 - 2 - 1 leaves two
    // whole digits, so the value is "12.56", which the mask then writes as a person reads it. The
    // clamp keeps at least one whole digit in a narrow field and stops at four in a wide one.
    const int whole = std::clamp(mask.width - mask.decimals - (mask.decimals > 0), 1, 4);
    const QString decimals = QString("5678901234").left(mask.decimals);
    return mask.shown(QString("1234").left(whole) + (decimals.isEmpty() ? "" : "." + decimals));
}

// Keys that nobody presses on his way through a column of figures.
bool corrects(const QKeyEvent &key)
{
    // These keys end the hold on a refused figure. Enter and Tab aren't among them, so moving on
    // can't release it unnoticed.
    const auto keys = {Qt::Key_Backspace, Qt::Key_Delete, Qt::Key_Left, Qt::Key_Right,
                       Qt::Key_Home,      Qt::Key_End,    Qt::Key_F2};
    return std::ranges::count(keys, key.key()) > 0 || key.matches(QKeySequence::SelectAll) ||
           key.matches(QKeySequence::Undo) || key.matches(QKeySequence::Cut);
}

QString problemOfText(const QString &text)
{
    return fitsFile(toText(text)) ? QString() : "El texto contiene caracteres que no se pueden guardar";
}

// The digits of "31122015" or "311215" set apart as a day is written.
QString withSlashes(const QString &typed)
{
    QString day = typed.trimmed();
    day.replace('-', '/').replace('.', '/');
    // The later slash goes in first, so that the earlier place isn't shifted: "311215" becomes
    // "3112/15" and then "31/12/15". A day that already has a separator, such as "1-1-2015", is
    // left alone, though it too has 8 characters.
    if (!day.contains('/') && (day.size() == 6 || day.size() == 8))
        day.insert(4, '/').insert(2, '/');
    return day;
}

} // namespace

QString fromText(const std::string &text)
{
    return QString::fromStdString(text);
}

std::string toText(const QString &text)
{
    return text.toStdString();
}

Mask Mask::of(const AnyField &field)
{
    const FieldDefinition &is = field.definition();
    // A day is typed and shown as dd/mm/aaaa, which takes 10 characters whatever width the table
    // gives it.
    return {is.kind, is.kind == Kind::Day ? 10 : is.width, is.decimals, false, {}};
}

Mask Mask::among(Tables &tables, const AnyField &name)
{
    // The code is the first field in the key of the table's tag 0. Further parts of that key
    // aren't looked at.
    const AnyTag byCode{name.table, 0};
    Mask mask;
    for (const AnyRow &row : tables.rows(KeyStart(byCode)))
        mask.choices.emplace_back(valueOf(row, int(byCode.definition().parts[0].field)), valueOf(row, name));
    // Rows with the same name stay in the order of their codes, as they were read.
    std::ranges::stable_sort(mask.choices, {}, &std::pair<QString, QString>::second);
    return mask;
}

Mask Mask::over(const AnyField &field, bool inCapitals) const
{
    Mask mask = *this;
    // Without a field, or with a width of its own, the mask keeps its kind, width and decimals.
    // What the field can't know, such as choices, plain or year, is kept in both cases.
    if (field && width == 0) {
        const Mask stored = of(field);
        mask.kind = stored.kind;
        mask.width = stored.width;
        mask.decimals = stored.decimals;
    }
    mask.capitals = capitals || inCapitals;
    return mask;
}

QString Mask::shown(const QString &value) const
{
    // Choices come before the kind. A value that isn't among them is shown as a plain number, day
    // or text, so an unknown code stays visible.
    for (const auto &[code, text] : choices)
        if (code == value)
            return text;
    if (kind == Kind::Number) {
        // An empty or unreadable value is shown as zero. With decimals the number gets its
        // thousands points; a plain one, or one without decimals, is the stored form with a comma:
        // "1234.50" becomes "1234,50".
        const auto number = Decimal::parse(toText(value)).value_or(Decimal());
        return decimals > 0 && !plain ? fromText(number.shown(decimals))
                                      : fromText(number.stored(decimals)).replace('.', ',');
    }
    if (kind == Kind::Day)
        return fromText(Date::parse(toText(value)).value_or(Date()).shown());
    return value;
}

// Where three decimals are possible, "40.125" may mean either.
std::optional<Decimal> Mask::figure(const QString &typed) const
{
    // A comma settles the doubt, for then the point can't be the decimal mark. Masks with fewer
    // than three decimals leave the point to the parser.
    const bool doubtful = decimals >= 3 && typed.contains('.') && !typed.contains(',');
    const bool endless = std::ranges::count_if(typed, [](QChar c) { return c.isDigit(); }) > mostDigits;
    return doubtful || endless ? std::nullopt : Decimal::typed(toText(typed));
}

QString valueOf(const AnyRow &row, int field)
{
    const FieldDefinition &is = row.table().fields[std::size_t(field)];
    // The number is written with the field's own decimals, so equal values give equal texts. The
    // comparison in setValue rests on that.
    if (is.kind == Kind::Number)
        return fromText(row.decimal(field).stored(is.decimals));
    if (is.kind == Kind::Day)
        return row.date(field) ? fromText(row.date(field).stored()) : QString();
    return fromText(row.text(field));
}

void setValue(AnyRow &row, int field, const QString &value)
{
    // Texts are compared, not numbers: for a field of two decimals "1234.5" differs from "1234.50"
    // and is set again, though the amount is the same.
    if (value == valueOf(row, field))
        return;
    const Kind kind = row.table().fields[std::size_t(field)].kind;
    // What can't be read becomes zero, or an empty date, without any report. Whoever takes a value
    // from an input has to ask for its problem first.
    if (kind == Kind::Number)
        row.setDecimal(field, Decimal::parse(toText(value)).value_or(Decimal()));
    else if (kind == Kind::Day)
        row.setDate(field, Date::parse(toText(value)).value_or(Date()));
    else
        row.setText(field, toText(value));
}

std::optional<AnyRow> rowNamed(Tables &tables, AnyTag tag, const AnyRow &by, const std::vector<AnyField> &fields)
{
    // The fields must come in the order of the tag's key parts, since each is added as the next
    // part and its kind picks how. With fewer fields than parts, the first row that begins so is
    // taken.
    KeyStart key(tag);
    for (const AnyField &field : fields) {
        const Kind kind = field.definition().kind;
        kind == Kind::Number ? key.add(by.whole(field))
        : kind == Kind::Day  ? key.add(by.date(field))
                             : key.add(by.text(field));
    }
    return tables.rows(key).first();
}

bool isBrief(const QFocusEvent &event)
{
    const Qt::FocusReason why = event.reason();
    return why == Qt::PopupFocusReason || why == Qt::MenuBarFocusReason || why == Qt::ActiveWindowFocusReason;
}

bool isCommand(const QKeyEvent &key)
{
    // Shift isn't counted, because it types capitals.
    return key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
}

Refusal Input::refusal()
{
    // A refusal that holds an empty text is still a refusal, the silent one. So "no problem" has
    // to become no value at all, and not an empty text.
    const QString why = problem();
    return why.isEmpty() ? Refusal() : Refusal(why);
}

void Input::complain(const QString &text)
{
    const bool complains = !text.isEmpty();
    auto *frame = dynamic_cast<Window *>(widget()->window());
    // The exchange stands first so that the flag is updated in any case. An empty text reaches the
    // window only when this input had complained before; otherwise clearing one input would wipe
    // the message of another.
    if ((std::exchange(complains_, complains) || complains) && frame != nullptr)
        frame->complain(text);
}

Entry::Entry(Mask mask, QWidget *parent) : QLineEdit(parent), mask_(std::move(mask))
{
    setAlignment(mask_.right() ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignLeft | Qt::AlignVCenter);
    setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    if (mask_.kind == Kind::Text && mask_.capitals) // one key too many in a code; all else is refused, and never cut
        setMaxLength(mask_.width);
    if (mask_.kind == Kind::Day)
        setPlaceholderText("dd/mm/aaaa");
    setTextMargins(3, 1, 3, 1);
    // The signal comes when the user edits and not from setText, so clean can set the text without
    // calling itself.
    connect(this, &QLineEdit::textEdited, this, &Entry::clean);
    Entry::setValue({});
}

// Turns letters into capitals where they are asked for, and pasted line breaks into blanks.
void Entry::clean(const QString &typed)
{
    // Emptying a refused field brings the last given value back instead of leaving a blank. The
    // revert clears the mark of refusal, which is therefore set again.
    if (typed.isEmpty() && refused_) {
        revert();
        refused_ = true; // also when the key is pressed once more
        return selectWhole();
    }
    QString kept;
    // One character becomes one character, so the length stays. Surrogates pass untouched, because
    // half a pair isn't printable by itself.
    for (const QChar c : typed)
        kept += !c.isPrint() && !c.isSurrogate() ? ' ' : mask_.capitals ? c.toUpper() : c;
    if (kept == typed)
        return;
    // setText moves the cursor to the end and drops the undo history, so it is called only when
    // something changed. The cursor is put back by its distance from the end.
    const int back = int(typed.size()) - cursorPosition();
    setText(kept);
    setCursorPosition(std::max(0, int(kept.size()) - back));
}

QString Entry::value() const
{
    // The two digits are read as the first of January of that year, so that dates and years agree
    // on the century. When no day comes of it, the text is read by its kind like any other.
    if (mask_.year && text().size() == 2)
        if (const std::optional<Date> day = Date::typed("1/1/" + toText(text())))
            return QString::number(day->year());
    // What isn't a number gives zero here, and below a wrong day gives nothing. problem() is what
    // tells these from a typed 0 or an empty day.
    if (mask_.kind == Kind::Number)
        return fromText(mask_.figure(text()).value_or(Decimal()).stored(mask_.decimals));
    if (mask_.kind == Kind::Day) {
        const Date day = Date::typed(toText(withSlashes(text()))).value_or(Date());
        return day ? fromText(day.stored()) : QString();
    }
    return fromText(std::string(withoutTrailingBlanks(toText(text()))));
}

void Entry::setValue(const QString &value)
{
    // This is asked before the text changes, since setText drops the selection.
    const bool whole = window()->focusWidget() == this && selectionLength() == text().size();
    given_ = value;
    refused_ = holds_ = false;
    complain({});
    setText(mask_.shown(value));
    // A text longer than the field shows its beginning.
    setCursorPosition(0);
    if (whole) // it is still to be typed over
        selectWhole();
}

void Entry::setEditable(bool editable)
{
    setReadOnly(!editable);
    // Without focus, Tab and clicks pass over a field that can't be changed.
    setFocusPolicy(editable ? Qt::StrongFocus : Qt::NoFocus);
    if (list_ != nullptr)
        list_->setVisible(editable);
    QPalette colours;
    if (!editable) // it looks like the window itself
        colours.setColor(QPalette::Base, colours.color(QPalette::Window));
    // A fresh palette takes back the window colour that an earlier call may have set.
    setPalette(colours);
}

void Entry::offerList()
{
    setMaxLength(longestName); // cut to its beginning, the name of one would be the code of another
    list_ = addAction(QIcon(":/icons/list.svg"), TrailingPosition);
    list_->setToolTip("Elegir de la lista (F4)");
    list_->setVisible(!isReadOnly());
    connect(list_, &QAction::triggered, this, [this] {
        // The reason isn't a brief one, so focusInEvent selects the whole text as if the user had
        // come by Tab.
        setFocus(Qt::TabFocusReason);
        QTimer::singleShot(0, this, [this] { // a field that was passed on the way may have taken the cursor back
            if (auto *frame = dynamic_cast<Window *>(window()); frame != nullptr && hasFocus())
                guarded(frame, [frame] { frame->chooseField(); });
        });
    });
}

Refusal Entry::refusal()
{
    const QString why = problem();
    // Texts, days and good figures end the hold and answer in the ordinary way, as does a figure
    // outside a Window, where there is no status line to speak in.
    if (mask_.kind != Kind::Number || why.isEmpty() || dynamic_cast<Window *>(window()) == nullptr)
        return holds_ = false, complain({}), Input::refusal();
    // A figure that can be read needs just the reason, such as being too long. One that can't be
    // read gets a sample as well.
    hold(mask_.figure(text()) ? why : why + ". Ej.: " + sampleOf(mask_)); // no longer than narrow forms are wide
    return refusedSilently;
}

void Entry::hold(const QString &why)
{
    // The two flags end at different times. A key of correction ends the hold, but the refusal
    // lasts until the next setValue, so that clean still knows to bring the old value back.
    refused_ = holds_ = true;
    complain(why + " (Supr borra, F2 corrige)");
}

void Entry::selectWhole()
{
    selectAll();
    whole_ = true;
}

QString Entry::problem() const
{
    const std::string typed = toText(text());
    if (mask_.kind == Kind::Number) {
        const auto number = mask_.figure(text());
        if (!number)
            return "El número no es válido";
        // Two decimals mark an amount, which may have a sign; other numbers need a mask that
        // adjusts.
        if (number->sign() < 0 && mask_.decimals != amountDecimals && !mask_.adjusts)
            return "El número no puede ser negativo";
        // The stored form counts its sign and decimal point too: "-1234.50" takes 8 characters and
        // doesn't fit a width of 7.
        if (number->stored(mask_.decimals).size() > std::size_t(mask_.width))
            return "El número no cabe en el campo";
        if (text().trimmed().section(',', 1).size() > mask_.decimals) // zeros too: "30,000" may mean thirty thousand
            return mask_.decimals == 0 ? "El número no admite decimales"
                                       : QString("El número admite %1 decimales").arg(mask_.decimals);
    }
    // A blank day is no problem; it means no day.
    if (mask_.kind == Kind::Day && !trimmed(typed).empty() && !Date::typed(toText(withSlashes(text()))))
        return "La fecha no es válida";
    // With a list the field takes up to 80 characters, so a text wider than the code is taken for
    // a name that was not found.
    if (const auto length = text().trimmed().size(); mask_.kind == Kind::Text && length > mask_.width)
        return list_ != nullptr ? "\"" + text().trimmed() + "\" no es un código (F4 muestra la lista)"
                                : QString("El texto tiene %1 caracteres y caben %2").arg(length).arg(mask_.width);
    return problemOfText(text());
}

QSize Entry::sizeHint() const
{
    // roomOf gives 17 for a width of 12 and 25 for 18; all of these get the same 21 instead.
    const bool amount = mask_.kind == Kind::Number && mask_.width >= 12 && mask_.width <= 18;
    const int characters = amount ? amountEntry : std::min(roomOf(mask_), widestEntry);
    const QFontMetrics metrics(font());
    const int character = metrics.horizontalAdvance(mask_.kind == Kind::Text ? 'n' : '0');
    QSize size = QLineEdit::sizeHint();
    // Very short texts are measured by two wide letters, because "n" is too narrow for a code in
    // capitals.
    const int widest = metrics.horizontalAdvance(characters < 4 && mask_.kind == Kind::Text ? "WW" : "00");
    size.setWidth(std::max(character * characters, widest) + metrics.height() + (list_ != nullptr ? 26 : 4));
    return size;
}

QSize Entry::minimumSizeHint() const
{
    return {std::min(sizeHint().width(), 300), QLineEdit::minimumSizeHint().height()};
}

void Entry::focusInEvent(QFocusEvent *event)
{
    // The toolkit's own handling comes first, so that its selection doesn't replace ours. After a
    // brief absence the selection stays as it was.
    QLineEdit::focusInEvent(event);
    if (!isBrief(*event))
        selectWhole();
}

void Entry::focusOutEvent(QFocusEvent *event)
{
    if (event->reason() != Qt::MenuBarFocusReason) // what is selected stays so
        QLineEdit::focusOutEvent(event);
    // A good figure or day is rewritten in full when the field is left: with two decimals "1234,5"
    // becomes "1.234,50". That also makes it the value that a later revert brings back. A wrong
    // one stays as typed, for refusal() to report.
    if (!isBrief(*event) && mask_.kind != Kind::Text && !text().isEmpty() && problem().isEmpty())
        setValue(value());
}

void Entry::mousePressEvent(QMouseEvent *event)
{
    holds_ = false;
    leftWhole_.reset();
    // The first left click after selectWhole leaves all selected and notes its place; the next one
    // sets the cursor. Another button doesn't use up that first click.
    if (event->button() == Qt::LeftButton && std::exchange(whole_, false))
        leftWhole_ = event->position().toPoint();
    else
        QLineEdit::mousePressEvent(event);
}

// Who drags wants to select a piece; a hand that trembles doesn't.
void Entry::mouseMoveEvent(QMouseEvent *event)
{
    if (leftWhole_) {
        if ((event->position().toPoint() - *leftWhole_).manhattanLength() < QApplication::startDragDistance())
            return;
        // Once the hand has moved far enough, the selection starts at the place of the click and
        // not where the drag was noticed.
        setCursorPosition(cursorPositionAt(*leftWhole_));
        leftWhole_.reset();
    }
    QLineEdit::mouseMoveEvent(event);
}

// The toolkit would take the sign for a word of its own.
void Entry::mouseDoubleClickEvent(QMouseEvent *event)
{
    mask_.kind == Kind::Text ? QLineEdit::mouseDoubleClickEvent(event) : selectAll();
}

void Entry::contextMenuEvent(QContextMenuEvent *event)
{
    if (mask_.kind == Kind::Text)
        return QLineEdit::contextMenuEvent(event);
    QTimer::singleShot(0, this, [this] { // a field that was passed on the way may have taken the cursor back
        if (hasFocus())
            openTool();
    });
}

void Entry::openTool()
{
    const QWidget *box = QApplication::activeModalWidget(); // about the field that was left for this one
    // An entry inside the open box may still open its tool; one in the window behind it may not.
    if (!isReadOnly() && (box == nullptr || box == window()))
        mask_.kind == Kind::Day ? openCalendar(*this) : openCalculator(*this);
}

void Entry::takeTyped(const QString &text)
{
    holds_ = false;
    complain({});
    selectAll();
    // insert replaces the selection and, unlike setText, keeps the undo history. The given value
    // isn't touched, so a refused result can still be reverted.
    insert(text);
    selectWhole();
}

void Entry::hideEvent(QHideEvent *event)
{
    // A spontaneous event comes from the window system, as when the window is minimised; the
    // message must still be there afterwards.
    if (!event->spontaneous())
        complain({});
    QLineEdit::hideEvent(event);
}

// No character of a number or a day is dropped: what doesn't belong there gets the whole refused.
void Entry::keyPressEvent(QKeyEvent *event)
{
    const QString typed = event->text();
    const bool character = !typed.isEmpty() && typed.front().isPrint();
    whole_ = false;
    // The key of correction isn't used up: it ends the hold and then does its usual work below.
    holds_ = holds_ && !corrects(*event);
    // Enter, Tab and the function keys still pass, so the user can ask again or leave.
    if (holds_ && (character || event->matches(QKeySequence::Paste)))
        return QApplication::beep();
    if (event->key() == Qt::Key_F2)
        return end(false);
    // A stray blank would make a selected value 0, and a mistaken access key spoil it.
    const bool stray = (typed == " " && selectionLength() == text().size()) || event->modifiers() == Qt::AltModifier;
    if (character && stray && mask_.kind != Kind::Text)
        return;
    // insert would write into a read-only field as well, so that is asked here.
    if (mask_.kind == Kind::Number && typed == "." && event->modifiers().testFlag(Qt::KeypadModifier) && !isReadOnly())
        insert(","); // the point of the number pad is the decimal mark
    else
        QLineEdit::keyPressEvent(event);
}

Choice::Choice(Mask mask, QWidget *parent) : QComboBox(parent)
{
    // A combo box without a line to edit gets no composed letters unless it asks for them;
    // inputMethodEvent needs this.
    setAttribute(Qt::WA_InputMethodEnabled);
    setChoices(mask.choices);
    // A choice made by hand ends a refusal. seek emits the same signal, and therefore reports its
    // own miss after it.
    connect(this, &QComboBox::activated, this, [this] { miss({}); });
}

void Choice::setChoices(const std::vector<std::pair<QString, QString>> &choices)
{
    // The first item added to an empty box becomes the current one, so the value has to be set
    // after the choices.
    clear();
    for (const auto &[value, text] : choices)
        addItem(text, value);
}

void Choice::setValue(const QString &value)
{
    if (value == this->value() && !holds()) // a search goes on, though what it finds is shown anew
        return;
    sought_.clear();
    miss({});
    // A value that isn't among the choices leaves none selected, and value() is then empty.
    setCurrentIndex(findData(value));
}

Refusal Choice::refusal()
{
    // The message is shown again, since another input may have used the status line meanwhile. A
    // copy is passed because miss writes to the very text it is given.
    miss(QString(missed_));
    return missed_.isEmpty() ? Refusal() : refusedSilently;
}

void Choice::miss(const QString &why)
{
    missed_ = why;
    complain(why);
}

void Choice::showPopup()
{
    QComboBox::showPopup();
    // While the list is open the keys go to it and not to the box.
    view()->installEventFilter(this); // letters are sought there as well
}

void Choice::focusInEvent(QFocusEvent *event)
{
    // Each visit begins a new search, but coming back from the open list goes on with the old one.
    if (!isBrief(*event))
        sought_.clear();
    QComboBox::focusInEvent(event);
}

void Choice::hideEvent(QHideEvent *event)
{
    if (!event->spontaneous())
        miss({});
    QComboBox::hideEvent(event);
}

// The toolkit would open the list at a blank, and begin a new search behind it.
bool Choice::seeks(const QKeyEvent &key) const
{
    const QString letter = key.text();
    return !letter.isEmpty() && letter.front().isPrint() && !isCommand(key) && (letter != " " || !sought_.isEmpty());
}

void Choice::keyPressEvent(QKeyEvent *event)
{
    if (seeks(*event))
        return seek(event->text());
    // The search is forgotten and the refusal ends, while the choice stays.
    if (event->key() == Qt::Key_Backspace || event->key() == Qt::Key_Delete) {
        sought_.clear();
        miss({});
    }
    QComboBox::keyPressEvent(event);
}

void Choice::inputMethodEvent(QInputMethodEvent *event)
{
    if (!event->commitString().isEmpty())
        seek(event->commitString());
}

bool Choice::eventFilter(QObject *watched, QEvent *event)
{
    // True keeps the event from the list, which would otherwise run its own search beside this
    // one.
    if (event->type() == QEvent::InputMethod)
        return inputMethodEvent(static_cast<QInputMethodEvent *>(event)), true;
    if (event->type() == QEvent::KeyPress && seeks(*static_cast<QKeyEvent *>(event)))
        return seek(static_cast<QKeyEvent *>(event)->text()), true;
    return QComboBox::eventFilter(watched, event);
}

int Choice::beginningWith(const QString &letters, int from) const
{
    const std::string start = searchable(toText(letters));
    // The round wraps: with 3 items and a start at 3, the places are 0, 1 and 2. With no items the
    // loop doesn't run, so nothing is divided by zero.
    for (int i = 0; i < count(); ++i)
        if (const int place = (from + i) % count(); searchable(toText(itemText(place))).starts_with(start))
            return place;
    return -1;
}

void Choice::seek(const QString &letters)
{
    const bool open = view()->isVisible();
    const int now = open ? view()->currentIndex().row() : currentIndex();
    // With "Banco", "Bono" and "Caja", the first "b" finds Banco. The second makes "bb", which
    // nothing begins with, so the search falls back to "b" from the next place and finds Bono; a
    // third comes round to Banco.
    const bool again = sought_.compare(letters, Qt::CaseInsensitive) == 0;
    // A repeated letter goes on to the next item even after a long pause.
    if (!again && !sought_.isEmpty() && sinceLetter_.hasExpired(longestPause))
        sought_.clear();
    sinceLetter_.start();
    // The choice from before the first letter is kept, so that a failed search can return to it
    // and not to a half-found one.
    if (sought_.isEmpty())
        before_ = now;
    int found = beginningWith(sought_ += letters, 0);
    if (found < 0 && again)
        found = beginningWith(sought_ = letters, now + 1);
    const int chosen = found < 0 ? before_ : found;
    if (open) {
        // In an open list just the highlight moves; the value changes when the user picks it.
        view()->setCurrentIndex(model()->index(chosen, modelColumn()));
    } else if (chosen != now) {
        setCurrentIndex(chosen);
        // setCurrentIndex doesn't send this signal, and whoever waits for a choice by hand must
        // hear of this one too.
        emit activated(chosen);
    }
    miss(found < 0 ? "Ninguna opción empieza con \"" + sought_ + "\" (Supr borra, F4 muestra la lista)" : QString());
}

Mark::Mark(QWidget *parent) : QCheckBox(parent)
{
    // clicked comes from the user and from click(), but not from setChecked, so setValue has to
    // end the refusal itself.
    connect(this, &QCheckBox::clicked, this, [this] { refuse({}); });
}

void Mark::setValue(const QString &value)
{
    refuse({});
    // Anything but "S" is no, an empty value included.
    setChecked(value == "S");
}

Refusal Mark::refusal()
{
    refuse(QString(refused_));
    return holds() ? refusedSilently : Refusal();
}

void Mark::refuse(const QString &why)
{
    refused_ = why;
    complain(why);
}

void Mark::keyPressEvent(QKeyEvent *event)
{
    const QString typed = event->text().toLower();
    if (event->key() == Qt::Key_Backspace || event->key() == Qt::Key_Delete)
        return refuse({});
    // Tab, Enter, commands and the blank keep their usual effect; the blank's click also ends a
    // refusal.
    if (typed.isEmpty() || !typed.front().isPrint() || typed == " " || isCommand(*event))
        return QCheckBox::keyPressEvent(event);
    if (typed != "s" && typed != "n")
        return refuse("Es una marca: Espacio la cambia (Supr sigue)");
    refuse({});
    // click() and not setChecked, so that whoever listens for a click hears of the typed letter
    // too.
    if (isChecked() != (typed == "s"))
        click();
}

void Mark::hideEvent(QHideEvent *event)
{
    if (!event->spontaneous())
        refuse({});
    QCheckBox::hideEvent(event);
}

MemoEditor::MemoEditor(QWidget *parent) : QPlainTextEdit(parent)
{
    // Tab goes on to the next input, so it can't be typed into the text.
    setTabChangesFocus(true);
    setMinimumSize(fontMetrics().averageCharWidth() * 90, fontMetrics().lineSpacing() * 22); // a printed line fits
}

QString MemoEditor::problem() const
{
    return problemOfText(toPlainText());
}

Input *makeInput(const Mask &mask, QWidget *parent)
{
    // The order matters: choices win over everything else, and a mark has the kind Text, so it
    // would become an Entry if it weren't asked for first. The parent owns the new input.
    if (!mask.choices.empty())
        return new Choice(mask, parent);
    if (mask.mark)
        return new Mark(parent);
    if (mask.kind == Kind::Memo)
        return new MemoEditor(parent);
    return new Entry(mask, parent);
}
