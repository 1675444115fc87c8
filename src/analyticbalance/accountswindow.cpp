// Windows in which the amounts of accounts are typed.
#include "analyticbalance/accountswindow.h"

#include "screen/holding.h"
#include "screen/screenprogress.h"

#include <QLabel>
#include <algorithm>

// Keeps the amounts that the user types in memory beside the stored ones; a line counts as
// unstored while the two differ. load fills the lines from the subclass's storedLines, refresh
// asks before it would drop typed amounts, and store runs the subclass's job. A change in the
// grid, a load and a store each bring the count of unstored amounts up to date.
AmountsWindow::Column AmountsWindow::codeColumn(const QString &caption)
{
    return {{.caption = caption, .mask = Mask::of(BALANCE::ImpCtaCod)},
            [](const BalanceLine &line) { return fromText(line.account.code); }};
}

AmountsWindow::Column AmountsWindow::nameColumn(const QString &caption)
{
    return {{.caption = caption, .mask = Mask::of(PLANCTA::basctades), .grows = true},
            [](const BalanceLine &line) { return fromText(line.name); }};
}

AmountsWindow::Column AmountsWindow::amountColumn(const QString &caption, const QColor &colour)
{
    // Typing changes only amount and leaves stored alone; unstored() counts by that difference.
    return {{.caption = caption, .mask = Mask::of(BALANCE::impperact), .colour = colour},
            [](const BalanceLine &line) { return fromText(line.amount.stored(2)); },
            [](BalanceLine &line, const QString &typed) { line.amount = Decimal::parse(toText(typed)).value(); }};
}

AmountsWindow::AmountsWindow(Window &opener, Filing filing, Columns columns, bool update)
    : AccountsWindow(opener, std::move(columns), update), filing_(std::move(filing)), update_(update)
{
    connect(grid_.model(), &QAbstractItemModel::dataChanged, this, &AmountsWindow::showUnstored);
    grid_.installEventFilter(this);
}

// An empty grid looks again when it gets the cursor.
bool AmountsWindow::eventFilter(QObject *watched, QEvent *event)
{
    // While other work runs, getting the cursor must not start a load in the middle of it.
    if (event->type() == QEvent::FocusIn && foundNone_ && !ScreenProgress::instance().running())
        load();
    return Window::eventFilter(watched, event);
}

bool AmountsWindow::load()
{
    // A copy, because list replaces the lines that current() points into.
    const Account account = current() != nullptr ? current()->account : Account();
    // Cleared before the attempt, so after a failed load the next focus doesn't start another one.
    foundNone_ = false;
    if (!list([this] { return storedLines(); }, false))
        return false;
    if (const auto same = std::ranges::find(rows_.lines, account, &BalanceLine::account); same != rows_.lines.end())
        grid_.goTo(int(same - rows_.lines.begin()));
    foundNone_ = rows_.lines.empty();
    showUnstored();
    return true;
}

void AmountsWindow::refresh()
{
    if (mayDiscard() && load())
        grid_.first();
}

bool AmountsWindow::store(const std::function<std::vector<std::string>()> &job)
{
    std::vector<std::string> texts;
    // A window without update rights never runs the job and reports success.
    const bool stored = !update_ || work([&] { texts = job(); }, false);
    showUnstored();
    for (const std::string &text : texts)
        tell(this, fromText(text));
    return stored;
}

bool AmountsWindow::mayDiscard()
{
    // finish() comes first so that a value still being typed reaches its line before the count; if
    // it fails, nothing is asked.
    return grid_.finish() && (unstored() == 0 || ask(this, dropChanges));
}

std::ptrdiff_t AmountsWindow::unstored() const
{
    return std::ranges::count_if(rows_.lines, [](const BalanceLine &line) { return line.amount != line.stored; });
}

void AmountsWindow::showUnstored()
{
    const auto count = unstored();
    showMode(count == 0 ? "" : QString("%1 %2 sin grabar").arg(count).arg(count == 1 ? "importe" : "importes"));
}

QLabel *boldLabel(const QString &text, QWidget *window)
{
    auto *label = new QLabel(text, window);
    label->setTextFormat(Qt::PlainText);
    QFont bold = label->font();
    bold.setBold(true);
    label->setFont(bold);
    return label;
}
