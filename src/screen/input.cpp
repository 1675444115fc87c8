// The inputs: how texts, numbers and days are typed, checked and shown.
#include "screen/input.h"

#include "tables/text.h"

#include <QFontMetrics>
#include <QKeyEvent>
#include <QStyle>
#include <QStyleOptionFrame>
#include <QTimer>
#include <algorithm>

namespace {

constexpr int widestEntry = 60; // characters shown; longer texts scroll
constexpr int amountEntry = 21; // all amounts are as wide, so that they stand in one column

// Whether a character can be part of a value.
bool belongs(QChar c, Kind kind)
{
    return kind == Kind::Text || (c >= '0' && c <= '9') || QString(kind == Kind::Number ? "-,." : "/-.").contains(c);
}

// How many characters can be typed. A number has room for the thousands points.
int roomOf(const Mask &mask)
{
    return mask.kind == Kind::Number ? mask.width + mask.width / 3 + 1 : mask.width;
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
    return {is.kind, is.kind == Kind::Day ? 10 : is.width, is.decimals, false, {}};
}

Mask Mask::among(Tables &tables, const AnyField &name)
{
    const AnyTag byCode{name.table, 0};
    Mask mask;
    for (const AnyRow &row : tables.rows(KeyStart(byCode)))
        mask.choices.emplace_back(valueOf(row, int(byCode.definition().parts[0].field)), valueOf(row, name));
    std::ranges::stable_sort(mask.choices, {}, &std::pair<QString, QString>::second);
    return mask;
}

Mask Mask::over(const AnyField &field, bool inCapitals) const
{
    Mask mask = *this;
    if (field && width == 0) {
        mask = of(field);
        mask.choices = choices;
        mask.plain = plain;
    }
    mask.capitals = capitals || inCapitals;
    return mask;
}

QString Mask::shown(const QString &value) const
{
    for (const auto &[code, text] : choices)
        if (code == value)
            return text;
    if (kind == Kind::Number) {
        const auto number = Decimal::parse(toText(value)).value_or(Decimal());
        return decimals > 0 && !plain ? fromText(number.shown(decimals))
                                      : fromText(number.stored(decimals)).replace('.', ',');
    }
    if (kind == Kind::Day)
        return fromText(Date::parse(toText(value)).value_or(Date()).shown());
    return value;
}

QString valueOf(const AnyRow &row, int field)
{
    const FieldDefinition &is = row.table().fields[std::size_t(field)];
    if (is.kind == Kind::Number)
        return fromText(row.decimal(field).stored(is.decimals));
    if (is.kind == Kind::Day)
        return row.date(field) ? fromText(row.date(field).stored()) : QString();
    return fromText(row.text(field));
}

void setValue(AnyRow &row, int field, const QString &value)
{
    if (value == valueOf(row, field))
        return;
    const Kind kind = row.table().fields[std::size_t(field)].kind;
    if (kind == Kind::Number)
        row.setDecimal(field, Decimal::parse(toText(value)).value_or(Decimal()));
    else if (kind == Kind::Day)
        row.setDate(field, Date::parse(toText(value)).value_or(Date()));
    else
        row.setText(field, toText(value));
}

std::optional<AnyRow> rowNamed(Tables &tables, AnyTag tag, const AnyRow &by, const std::vector<AnyField> &fields)
{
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

Entry::Entry(Mask mask, QWidget *parent) : QLineEdit(parent), mask_(std::move(mask))
{
    setAlignment(mask_.right() ? Qt::AlignRight | Qt::AlignVCenter : Qt::AlignLeft | Qt::AlignVCenter);
    setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    if (mask_.kind == Kind::Text) // a pasted number or day is never cut, but refused
        setMaxLength(mask_.width);
    if (mask_.kind == Kind::Day)
        setPlaceholderText("dd/mm/aaaa");
    setTextMargins(3, 1, 3, 1);
    connect(this, &QLineEdit::textEdited, this, &Entry::clean);
    Entry::setValue({});
}

// Turns letters into capitals where they are asked for, and pasted line breaks into blanks.
void Entry::clean(const QString &typed)
{
    QString kept;
    for (const QChar c : typed)
        kept += !c.isPrint() && !c.isSurrogate() ? ' ' : mask_.capitals ? c.toUpper() : c;
    if (kept == typed)
        return;
    const int back = int(typed.size()) - cursorPosition();
    setText(kept);
    setCursorPosition(std::max(0, int(kept.size()) - back));
}

QString Entry::value() const
{
    if (mask_.kind == Kind::Number)
        return fromText(Decimal::typed(toText(text())).value_or(Decimal()).stored(mask_.decimals));
    if (mask_.kind == Kind::Day) {
        const Date day = Date::typed(toText(withSlashes(text()))).value_or(Date());
        return day ? fromText(day.stored()) : QString();
    }
    return fromText(std::string(withoutTrailingBlanks(toText(text()))));
}

void Entry::setValue(const QString &value)
{
    setText(mask_.shown(value));
    setCursorPosition(0);
}

void Entry::setEditable(bool editable)
{
    setReadOnly(!editable);
    setFocusPolicy(editable ? Qt::StrongFocus : Qt::NoFocus);
    QPalette colours;
    if (!editable) // it looks like the window itself
        colours.setColor(QPalette::Base, colours.color(QPalette::Window));
    setPalette(colours);
}

QString Entry::problem() const
{
    const std::string typed = toText(text());
    if (mask_.kind == Kind::Number) {
        const auto number = Decimal::typed(typed);
        if (!number)
            return "El número no es válido";
        if (number->stored(mask_.decimals).size() > std::size_t(mask_.width))
            return "El número no cabe en el campo";
        if (number->rounded(mask_.decimals) != *number)
            return mask_.decimals == 0 ? "El número no admite decimales"
                                       : QString("El número admite %1 decimales").arg(mask_.decimals);
    }
    if (mask_.kind == Kind::Day && !trimmed(typed).empty() && !Date::typed(toText(withSlashes(text()))))
        return "La fecha no es válida";
    return problemOfText(text());
}

QSize Entry::sizeHint() const
{
    const bool amount = mask_.kind == Kind::Number && mask_.width >= 12 && mask_.width <= 18;
    const int characters = amount ? amountEntry : std::min(roomOf(mask_), widestEntry);
    const QFontMetrics metrics(font());
    const int character = metrics.horizontalAdvance(mask_.kind == Kind::Text ? 'n' : '0');
    QSize size = QLineEdit::sizeHint();
    const int widest = metrics.horizontalAdvance(characters < 4 && mask_.kind == Kind::Text ? "WW" : "00");
    size.setWidth(std::max(character * characters, widest) + metrics.height() + 4);
    return size;
}

QSize Entry::minimumSizeHint() const
{
    return {std::min(sizeHint().width(), 300), QLineEdit::minimumSizeHint().height()};
}

void Entry::focusInEvent(QFocusEvent *event)
{
    QLineEdit::focusInEvent(event);
    if (event->reason() == Qt::MouseFocusReason)
        QTimer::singleShot(0, this, &QLineEdit::selectAll); // after the click that brought us here
    else if (!isBrief(*event))
        selectAll();
}

void Entry::focusOutEvent(QFocusEvent *event)
{
    if (event->reason() != Qt::MenuBarFocusReason) // what is selected stays so
        QLineEdit::focusOutEvent(event);
    if (!isBrief(*event) && mask_.kind != Kind::Text && !text().isEmpty() && problem().isEmpty())
        setValue(value());
}

void Entry::keyPressEvent(QKeyEvent *event)
{
    const QString typed = event->text();
    const bool character = !typed.isEmpty() && typed.front().isPrint();
    const bool full = text().size() - selectionLength() >= roomOf(mask_);
    if (character && (full || !belongs(typed.front(), mask_.kind)))
        return; // nor does it replace what is selected
    if (mask_.kind == Kind::Number && typed == "." && event->modifiers().testFlag(Qt::KeypadModifier) && !isReadOnly())
        insert(","); // the point of the number pad is the decimal mark
    else
        QLineEdit::keyPressEvent(event);
}

Choice::Choice(Mask mask, QWidget *parent) : QComboBox(parent)
{
    setChoices(mask.choices);
}

void Choice::setChoices(const std::vector<std::pair<QString, QString>> &choices)
{
    clear();
    for (const auto &[value, text] : choices)
        addItem(text, value);
}

MemoEditor::MemoEditor(QWidget *parent) : QPlainTextEdit(parent)
{
    setTabChangesFocus(true);
}

QString MemoEditor::problem() const
{
    return problemOfText(toPlainText());
}

Input *makeInput(const Mask &mask, QWidget *parent)
{
    if (!mask.choices.empty())
        return new Choice(mask, parent);
    if (mask.mark)
        return new Mark(parent);
    if (mask.kind == Kind::Memo)
        return new MemoEditor(parent);
    return new Entry(mask, parent);
}
