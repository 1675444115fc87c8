/*
 * Sets up a work folder for a test and runs actions in it, handing the dialogs that appear to the
 * test. The constructor writes the printer setting and, for a filled walk, makes the example and
 * moves it to the wanted filing; piniciar runs in both cases, and fillDetails comes last. After
 * that the test calls visit, whose timer finds dialogs even while the action is blocked in one.
 * The counter seen_, which answered boxes raise too, tells visit whether something appeared.
 */
#include "appshell/walk.h"

#include "balancewindow/balancewindow.h"
#include "example/example.h"
#include "refdata/refdata.h"
#include "report/preview.h"
#include "screen/screenprogress.h"
#include "setup/setup.h"

#include <QFileDialog>
#include <QTimer>
#include <fstream>
#include <gtest/gtest.h>

namespace {

bool ofFilings(const TableDefinition &table)
{
    return std::ranges::count(table.fields, Role::ReportDate, &FieldDefinition::role) > 0;
}

// The example's row, as it would stand in another filing. None where that lacks its account.
std::optional<AnyRow> moved(const AnyRow &row, const Filing &to, const std::map<std::string, Date> &versions)
{
    const TableDefinition &table = row.table();
    const Date from = row.filing().reportDate;
    // Counted in calendar months, days aside: from March 2015 to September 2026 it is 11 * 12 + 9
    // - 3 = 138.
    const int months = (to.reportDate.year() - from.year()) * 12 + to.reportDate.month() - from.month();
    AnyRow copy(table);
    copy.takeLike(row);
    for (int field = 0; field < std::ssize(table.fields); ++field) {
        const FieldDefinition &is = table.fields[std::size_t(field)];
        if (is.kind == Kind::Day && row.date(field) == from) {
            copy.setDate(field, to.reportDate);
        } else if (is.meaning == "year" && table.fields[std::size_t(field) + 1].meaning == "month") {
            // Day 1 exists in every month, so the shift can't run over a month's end. Year and
            // month are set together, because the shift may cross a new year.
            const Date month = Date(1, row.whole(field + 1), row.whole(field)).plusMonths(months);
            copy.setWhole(field, month.year());
            copy.setWhole(field + 1, month.month());
        }
    }
    copy.setFiling(to);
    // A row names its account by code and by the day on which that version began, so it must be
    // pointed to the version in force in the new filing.
    if (const int code = table.field("ImpCtaCod"); code >= 0) {
        const auto version = versions.find(row.text(code));
        if (version == versions.end())
            return {};
        copy.setDate(table.field("ImpCtaFecD"), version->second);
    }
    return copy;
}

// Gives the example to another company and date, and then takes it away.
void moveExample(Tables &tables, const Filing &to)
{
    const Filing example = filingInForce(tables).value();
    std::map<std::string, Date> versions;
    for (const auto &[account, entry] : wholeChart(tables))
        if (inForce(entry, to.reportDate))
            versions[account.code] = account.from;
    Group group(tables);
    for (const TableDefinition &table : catalogue) {
        if (!ofFilings(table))
            continue;
        for (const AnyRow &row : tables.rows(KeyStart({&table, 0}))) {
            if (row.filing().company != example.company)
                continue;
            if (const auto copy = moved(row, to, versions))
                group.add(OpenTable::Change::Kind::Insert, *copy);
            // Removed even when no copy was made: a row whose account has no version in force then
            // goes altogether.
            group.add(OpenTable::Change::Kind::Remove, row);
        }
    }
    group.commit();
}

// Puts a row of sevens, whose codes name nothing, behind every account that still has none.
void fillDetails(Tables &tables, const Filing &filing)
{
    Group group(tables);
    for (const BalanceLine &line : allLines(tables, filing)) {
        const DescribePanel panel = detailRoute(filing, line.account.code, line.detail).panel;
        if (panel == nullptr || line.detail == 'M' || !line.detailTotal.isZero())
            continue;
        const TableDefinition &table = *panel({tables, filing, line.account}).rows.front().table;
        AnyRow row(table);
        for (int field = 0; field < std::ssize(table.fields); ++field) {
            const Kind kind = table.fields[std::size_t(field)].kind;
            kind == Kind::Day      ? row.setDate(field, filing.reportDate)
            : kind == Kind::Number ? row.setWhole(field, 7)
                                   : row.setText(field, "7");
        }
        // Comes after the loop, which has put sevens into the key fields as well.
        row.setFiling(filing);
        row.setText(table.field("ImpCtaCod"), line.account.code);
        row.setDate(table.field("ImpCtaFecD"), line.account.from);
        group.add(OpenTable::Change::Kind::Insert, row);
    }
    group.commit();
}

} // namespace

Walk::Walk(Date reportDate, bool filled) : filing{"A", "0002", reportDate, 0}
{
    std::ofstream(folder / "QZPRN.INI") << "IMPRESORA=ninguna\n"; // nothing reaches a real one
    qunsetenv("VERTICAL");
    qunsetenv("APAISADO");
    Tables tables(folder);
    if (filled) {
        makeExample(folder);
        moveExample(tables, filing);
    }
    piniciar(tables, filing);
    if (filled)
        fillDetails(tables, filing);
}

// An action that opens a modal dialog doesn't return until that is closed. The timer, with its
// interval of 0, fires in the dialog's own event loop, where lookAround lets the test work on it
// and then closes it, so that the action can go on.
bool Walk::visit(const QString &name, const std::function<void()> &action)
{
    SCOPED_TRACE(name.toStdString());
    const int before = seen_;
    const auto lookAround = [&] {
        for (QWidget *window : QApplication::topLevelWidgets())
            if (isNew(window)) {
                ++seen_;
                // Marked before lookInto, which may call visit again; the inner search must not
                // take this window for a new one.
                inHand.insert(window);
                lookInto(*window, name);
                EXPECT_TRUE(window->close());
                inHand.erase(window);
                // The list of windows may be out of date after lookInto, so the next one is sought
                // in a fresh list.
                return;
            }
    };
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, lookAround);
    look.start();
    action();
    look.stop();
    lookAround(); // one that stays open beside the main window
    // Outside an event loop, windows that delete themselves later would linger into the next
    // visit.
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return seen_ > before;
}

// While the program works, only what waits for the user counts.
bool Walk::isNew(const QWidget *window) const
{
    const bool waits = dynamic_cast<const PreviewWindow *>(window) || dynamic_cast<const QFileDialog *>(window);
    return window->isVisible() && window->inherits("QDialog") && !inHand.contains(window) &&
           (waits || !ScreenProgress::instance().running());
}

void Walk::forEach(const std::vector<Command> &commands, const std::function<void(const Command &)> &use)
{
    for (const Command &command : commands) {
        forEach(command.submenu, use);
        if (!command.identifier.empty())
            use(command);
    }
}
