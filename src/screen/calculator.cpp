// The calculator and the calendar.
#include "screen/calculator.h"

#include "screen/input.h"
#include "screen/look.h"

#include <QCalendarWidget>
#include <QFrame>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <functional>

namespace {

constexpr int mostDecimals = 6; // shown of a quotient; it is reckoned with exactly
constexpr int keyWidth = 44;

// Shared by all calendars. Until it is set, a calendar for an input without a date opens where the
// widget itself begins.
Date firstDay;

// What opens beside an input and closes with the first click elsewhere.
class Beside : public QFrame
{
public:
    explicit Beside(Entry &input) : QFrame(&input, Qt::Popup), input_(input)
    {
        // The panel deletes itself once closed, so those who open one keep no pointer to it.
        setAttribute(Qt::WA_DeleteOnClose);
        setFrameShape(QFrame::StyledPanel);
    }

    // Below the input, or above it where the screen ends, at the side where its text stands.
    void open()
    {
        // The place depends on width and height, so the size must be settled first.
        adjustSize();
        const QRect room = input_.screen()->availableGeometry();
        const int left = input_.mask().right() ? input_.width() - width() : 0;
        const QPoint below = input_.mapToGlobal(QPoint(left, input_.height() + 2));
        const int above = input_.mapToGlobal(QPoint()).y() - height() - 2;
        // On a screen from 0 to 1919 a panel 300 wide starts at 1619 at the latest. Where it is
        // wider than the screen, the inner max keeps the bounds in order and its left edge stays
        // visible; in the same way its top does when there is too little room both below and
        // above.
        move(std::clamp(below.x(), room.left(), std::max(room.left(), room.right() - width())),
             below.y() + height() <= room.bottom() ? below.y() : std::max(above, room.top()));
        show();
    }

protected:
    void take(const QString &value)
    {
        // Closing only schedules the deletion, so the input can still be reached below.
        close();
        // An unchanged value isn't typed again, unless the input has a problem that the chosen
        // value can clear.
        if (value != input_.value() || !input_.problem().isEmpty())
            input_.takeTyped(input_.mask().shown(value));
    }

    Entry &input_;
};

// It works from the left to the right, one operation after the other, and shows each result.
class Calculator : public Beside
{
public:
    explicit Calculator(Entry &figure);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void addKeys(QGridLayout &keys);
    void press(QChar key);
    void eraseLast();
    void finish();
    bool reckon(); // what is typed with what stood before
    QString shown(const Fraction &figure) const;
    void show(const QString &figure, const QString &complaint = {});

    Fraction total_;
    QChar operation_; // that waits for the next figure; none at first
    QString typed_;   // that figure; empty while the total is shown
    QLabel *before_;  // the total and the operation
    QLabel *figure_;
};

// A field that is empty or holds no number starts the total at 0.
Calculator::Calculator(Entry &figure)
    : Beside(figure), total_(Decimal::parse(toText(figure.value())).value_or(Decimal())), before_(new QLabel(this)),
      figure_(new QLabel(this))
{
    auto *all = new QVBoxLayout(this);
    all->setContentsMargins(fieldGap, fieldGap, fieldGap, fieldGap);
    all->setSpacing(fieldGap / 2);
    QFont large = font();
    large.setPointSizeF(large.pointSizeF() * 1.4);
    figure_->setFont(large);
    for (QLabel *line : {before_, figure_}) {
        line->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        line->setTextFormat(Qt::PlainText);
        all->addWidget(line);
    }
    auto *keys = new QGridLayout;
    keys->setSpacing(fieldGap / 2);
    addKeys(*keys);
    all->addLayout(keys);
    show(shown(total_));
}

void Calculator::addKeys(QGridLayout &keys)
{
    const auto add = [&](const QString &caption, int row, int column, int columns, const std::function<void()> &run) {
        auto *button = new QPushButton(caption, this);
        button->setFocusPolicy(Qt::NoFocus); // the keyboard stays with the calculator
        button->setMinimumWidth(keyWidth);
        connect(button, &QPushButton::clicked, this, run);
        keys.addWidget(button, row, column, 1, columns);
        return button;
    };
    // Four keys to a row: the sign at index i goes to row i / 4, column i % 4. The blank at index
    // 14 leaves row 3, column 2 to the key that erases. Captions may differ from their sign, but
    // press() gets the plain one.
    const QString signs = "789/456*123-0, +";
    for (int i = 0; i < int(signs.size()); ++i)
        if (const QChar sign = signs[i]; sign != ' ')
            add(sign == '/'   ? "÷"
                : sign == '*' ? "×"
                : sign == '-' ? "−"
                              : QString(sign),
                i / 4, i % 4, 1, [this, sign] { press(sign); });
    add("⌫", 3, 2, 1, [this] { eraseLast(); })->setToolTip("Borrar la última cifra");
    add("Aceptar", 4, 0, 4, [this] { finish(); })->setDefault(true);
}

void Calculator::keyPressEvent(QKeyEvent *event)
{
    const QChar sign = event->text().isEmpty() ? QChar() : event->text().front();
    // The point of the keypad is passed on as a comma, that of the main keys as it is. Escape
    // closes without a call to take(), which leaves the input as it was.
    const bool pad = event->modifiers().testFlag(Qt::KeypadModifier); // whose point is the decimal mark
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        finish();
    else if (event->key() == Qt::Key_Backspace)
        eraseLast();
    else if (event->key() == Qt::Key_Escape)
        close();
    else if (sign.isDigit() || QString("+-*/,.").contains(sign))
        press(sign == '.' && pad ? ',' : sign);
}

void Calculator::press(QChar key)
{
    // A lone 0 gives way to the next digit, but stays before a mark: "0" and "5" make "5", "0" and
    // "," make "0,". Whether the marks make sense is checked only in reckon().
    if (key.isDigit() || key == ',' || key == '.')
        return show(typed_ = typed_ == "0" && key.isDigit() ? QString(key) : typed_ + key);
    if (!reckon())
        return;
    // Only after reckon(), which still needs the operation before this one. So 2 + 3 × 4 makes 5
    // at the second sign and 20 at the end. A second sign in a row finds nothing typed and just
    // takes the place of the first.
    operation_ = key;
    show(shown(total_));
}

void Calculator::eraseLast()
{
    // Never left empty, since that would mean that the total is shown. Erasing while it is shown
    // therefore begins a new figure, 0.
    typed_.chop(1);
    show(typed_ = typed_.isEmpty() ? "0" : typed_);
}

bool Calculator::reckon()
{
    // Nothing typed means nothing to do: the total stands, and that is no failure.
    if (typed_.isEmpty())
        return true;
    // On each failure below typed_, total_ and operation_ stay as they were, so the user can
    // correct the figure and go on.
    const std::optional<Decimal> figure = input_.mask().figure(typed_);
    if (!figure || (operation_ == '/' && figure->isZero())) {
        show(typed_, figure ? "No se puede dividir entre 0" : "El número no es válido");
        return false;
    }
    // Before any operation is chosen the typed figure replaces the total.
    const Fraction result = operation_ == '+'   ? total_ + *figure
                            : operation_ == '-' ? total_ - *figure
                            : operation_ == '*' ? total_ * *figure
                            : operation_ == '/' ? total_ / *figure
                                                : Fraction(*figure);
    // A trial run: a result too large to be shown must be found out before it becomes the total,
    // as show() formats the total again with each key.
    try {
        shown(result);
    } catch (const std::overflow_error &) {
        show(typed_, "El resultado es demasiado grande");
        return false;
    }
    total_ = result;
    typed_.clear();
    return true;
}

void Calculator::finish()
{
    // A figure that can't be used leaves the panel open with its complaint. Rounding to the
    // field's decimals waits until here: 10 ÷ 3 × 3 gives 10 again, although 3,333333 was shown on
    // the way.
    if (reckon())
        take(fromText(total_.rounded(input_.mask().decimals).stored(input_.mask().decimals)));
}

// With the decimals of the field, and more where there are.
QString Calculator::shown(const Fraction &figure) const
{
    int decimals = input_.mask().decimals;
    const Decimal exact = figure.rounded(std::max(decimals, mostDecimals));
    // Adds decimals until none is lost: in a field with 2, a total of 5 shows 2, an eighth shows 3
    // (0,125) and a third shows 6. It ends there at the latest, because exact was rounded to that
    // many.
    while (exact.rounded(decimals) != exact)
        ++decimals;
    return fromText(exact.shown(decimals));
}

void Calculator::show(const QString &figure, const QString &complaint)
{
    const QString operation = operation_.isNull() ? QString() : shown(total_) + ' ' + operation_;
    // A complaint takes the place of the total and operation; the next call without one brings
    // them back.
    before_->setText(complaint.isEmpty() ? operation : complaint);
    figure_->setText(figure);
}

class Calendar : public Beside
{
public:
    explicit Calendar(Entry &day) : Beside(day)
    {
        auto *days = new QCalendarWidget(this);
        days->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        days->setDateEditEnabled(false);
        const Date typed = Date::parse(toText(day.value())).value_or(Date());
        if (const Date begin = typed ? typed : firstDay)
            days->setSelectedDate(QDate(begin.year(), begin.month(), begin.day()));
        // The day goes along to another month, and its last day to the last.
        connect(days, &QCalendarWidget::currentPageChanged, this, [days](int year, int month) {
            // The selection still holds the old day when the page turns. From 31 January 2015 it
            // goes to 28 February, and from there, as the last day of its month, to 31 March.
            const QDate from = days->selectedDate();
            const int last = QDate(year, month, 1).daysInMonth();
            days->setSelectedDate({year, month, from.day() == from.daysInMonth() ? last : std::min(from.day(), last)});
        });
        // In the form that take() compares with the input's value.
        const auto choose = [this](QDate chosen) { take(chosen.toString("yyyyMMdd")); };
        connect(days, &QCalendarWidget::clicked, this, choose);
        connect(days, &QCalendarWidget::activated, this, choose);
        auto *all = new QVBoxLayout(this);
        all->setContentsMargins({});
        all->addWidget(days);
        // So that the arrow keys move the day at once.
        days->setFocus();
    }
};

} // namespace

void openCalculator(Entry &figure)
{
    (new Calculator(figure))->open();
}

void openCalendar(Entry &day)
{
    (new Calendar(day))->open();
}

void beginCalendarsWith(Date reportDate)
{
    // Calendars that are already open keep their day; the next one opened uses this.
    firstDay = reportDate;
}
