// What is typed is what is stored. An ordinary value is typed, key by key, into every field and every column of the
// capture program that takes input. Once its window is closed, it is sought in the rows that have changed.
#include "appshell/walk.h"

#include "balancewindow/balancewindow.h"
#include "screen/editgrid.h"
#include "screen/user.h"
#include "screen/worklist.h"
#include "statesecurities/values.h"

#include <QRegularExpression>

namespace {

// Why an ordinary value may be refused. The example's securities are younger than the old filings that hold them here.
const QRegularExpression
    reasons("^(No hay tipo de cambio|No existe (TipoCamb|Monedas|Instituciones)|¿Es correcto el año|"
            "Fecha de Adquisición .*(mayor que Fecha del Balance|anterior a la emisión))");

// Commands that ask or take long, and store nothing that is typed.
const QStringList utilities{"Id_reconstuir_indices", "Id_reconstruir_redundancias"};

struct Typed
{
    QString field, keys, stored;
};

QString labelOf(const QWidget &field)
{
    for (const QLabel *label : field.window()->findChildren<QLabel *>())
        if (label->buddy() == &field)
            return label->text();
    return {};
}

// Windows with the same title and fields are alike.
QString looksOf(const QWidget &window)
{
    QString looks = window.windowTitle();
    for (const QWidget *field : window.findChildren<QWidget *>())
        if (dynamic_cast<const Input *>(field) != nullptr && field->isVisible())
            looks += (field->focusPolicy() == Qt::NoFocus ? "/" : "/+") + labelOf(*field);
    return looks;
}

// What a person may type into a field; the number makes it another value than all before. Codes and choices stay.
Typed ordinary(const Input &input, const QString &field, int number, Date reportDate)
{
    if (const auto *choice = dynamic_cast<const Choice *>(&input))
        return {field, choice->currentText(), input.value()};
    if (dynamic_cast<const Mark *>(&input) != nullptr)
        return {field, input.value().toLower(), input.value()};
    const auto *entry = dynamic_cast<const Entry *>(&input);
    const Mask mask = entry != nullptr ? entry->mask() : Mask::text(20);
    if (mask.kind == Kind::Day) {
        const Date standing = Date::parse(toText(input.value())).value_or(Date());
        const Date day = (standing ? std::min(standing, reportDate) : reportDate).plusDays(-1);
        return {field, fromText(day.shown()), fromText(day.stored())};
    }
    const int whole = mask.width - mask.decimals - 2; // digits before the decimal mark
    const bool count = mask.kind == Kind::Number && mask.decimals == 0;
    if (entry != nullptr && (!entry->actions().isEmpty() || mask.capitals || (count && whole < 4))) {
        const QString code = entry->text().isEmpty() && mask.width == 1 ? "S" : entry->text();
        return {field, code, code};
    }
    if (mask.kind == Kind::Text) {
        const QString text = QString("Ñandú%1é").arg(number).left(mask.width);
        return {field, text, text};
    }
    // Amounts and adjustments have a sign; counts, rates and prices have none.
    const bool amount = mask.decimals == 2, adjusts = field.contains(QRegularExpression("[Aa]juste .*%"));
    const int figure = whole < 6 ? 11 + number % 80 : 1000 + number;
    const QString keys = (amount || adjusts ? "-%1" : "%1") + QString(count ? "" : ",25").left(mask.decimals + 1);
    return {field, keys.arg(figure), QString(keys).replace(',', '.').arg(figure)};
}

struct Period
{
    Date reportDate;
    int least; // values that are stored
};

void PrintTo(const Period &period, std::ostream *out)
{
    *out << period.reportDate.stored();
}

class Typing : public testing::TestWithParam<Period>, protected Walk
{
protected:
    Typing() : Walk(GetParam().reportDate, true)
    {
        addSecurities();
        newValues();
    }

    int stored = 0;

private:
    using Place = std::pair<const QWidget *, int>; // a field, or a column of a grid

    // One of each type, valued so that all fields of its form take input.
    void addSecurities()
    {
        const auto like = tables_.find(VALESTVD::ivalestu, filing).value();
        for (const auto &instrument : tables_.rows(INSTRUME::iinstrum)) {
            const std::string type = instrument[INSTRUME::ItrTItId];
            const Date acquired = instrument[INSTRUME::ItrFchEmi].plusDays(9);
            if (isShare(type) || isObligation(type) || isTrust(type) || isCertificate(type) ||
                acquired > filing.reportDate)
                continue;
            auto row = stateSecurity(like, instrument).set(VALESTVD::valestfeca, acquired);
            tables_.insert(row.set(VALESTVD::valestvalt, "FV").set(VALESTVD::valestcotm, "N"));
        }
    }

    void lookInto(QWidget &window, const QString &name) override
    {
        QApplication::setActiveWindow(&window);
        QApplication::processEvents();
        if (auto *list = dynamic_cast<WorkWindow *>(&window)) {
            const QAbstractItemModel &rows = *list->grid().model();
            for (int row = 0; row < rows.rowCount(); ++row) {
                list->grid().setCurrentIndex(rows.index(row, 0));
                if (!visit(name, [&] { list->confirm(); }))
                    visit(name, [&] { list->command("modificar"); });
            }
        } else if (known_.insert(looksOf(window)).second) {
            typeInto(window);
        }
    }

    bool hear(const QString &text) override
    {
        told_ += text + " ";
        return text.startsWith("Descarta");
    }

    void typeInto(QWidget &window)
    {
        typed_.clear();
        told_.clear();
        typeFields(window);
        for (QTableView *view : window.findChildren<QTableView *>())
            if (auto *grid = dynamic_cast<EditGrid *>(view); grid != nullptr && window.isVisible())
                typeColumns(*grid);
        if (window.isVisible() && !typed_.empty())
            dynamic_cast<Window &>(window).confirm();
        window.close();
        const std::set<QString> values = newValues();
        for (const auto &[place, typed] : typed_)
            EXPECT_TRUE(values.contains(typed.stored))
                << toText(window.windowTitle() + ", " + typed.field + ": " + typed.keys + " isn't stored. " + told_);
        stored += int(typed_.size());
    }

    // From field to field, until the row is stored or the cursor goes on to its lines.
    void typeFields(const QWidget &window)
    {
        std::map<QWidget *, QString> before;
        while (window.isVisible()) {
            QWidget *at = QApplication::focusWidget();
            auto *input = dynamic_cast<Input *>(at);
            if (input == nullptr)
                return;
            const Place place{at, 0};
            const auto [standing, first] = before.emplace(at, input->value());
            if (!first && told_.isEmpty()) // the next row begins
                return;
            if (!first && !typed_.contains(place)) { // what stood there is refused as well: the row can't be stored
                refuse(place, told_);
                return typed_.clear();
            }
            const QString why =
                first ? type(place, ordinary(*input, labelOf(*at), ++count_, filing.reportDate)) : told_;
            if (!why.isEmpty()) {
                refuse(place, why);
                input->setValue(standing->second);
            }
            told_.clear();
            User::type("\t");
        }
    }

    void typeColumns(EditGrid &grid)
    {
        const QAbstractItemModel &cells = *grid.model();
        const auto open = [&](int row, int column) {
            return bool(cells.index(row, column).flags() & Qt::ItemIsEditable);
        };
        const auto breadth = [&](int row) {
            int columns = 0;
            for (int column = 0; column < cells.columnCount(); ++column)
                columns += open(row, column);
            return columns;
        };
        int fullest = 0; // the last of the broadest rows: sums stand above their parts
        for (int row = 0; row < cells.rowCount(); ++row)
            fullest = breadth(row) >= breadth(fullest) ? row : fullest;
        for (int column = 0; column < cells.columnCount(); ++column) {
            grid.setColumnHidden(column, false); // it may belong to another view
            int row = fullest;
            for (int other = cells.rowCount() - 1; other >= 0 && !open(row, column); --other)
                row = other;
            if (open(row, column))
                typeCell(grid, row, column);
            if (row == fullest && open(grid.row(), column)) // another key has led to another line
                fullest = grid.row();
        }
    }

    void typeCell(EditGrid &grid, int row, int column)
    {
        const Place place{&grid, column};
        const QString caption = grid.model()->headerData(column, Qt::Horizontal).toString().simplified();
        grid.setFocus();
        grid.goTo(row, column);
        QTest::keyClick(&grid, Qt::Key_F2); // shows what the cell takes; the first key of a value opens it too
        const Typed value =
            ordinary(dynamic_cast<Input &>(*QApplication::focusWidget()), caption, ++count_, filing.reportDate);
        grid.drop();
        told_ = type(place, value);
        if (told_.isEmpty())
            User::type("\t");
        if (!told_.isEmpty())
            refuse(place, told_);
        grid.drop();
    }

    // Why the field under the cursor doesn't take it.
    QString type(Place place, const Typed &value)
    {
        if (value.keys.isEmpty())
            return {};
        typed_[place] = value;
        User::type(value.keys);
        return dynamic_cast<Input &>(*QApplication::focusWidget()).problem();
    }

    void refuse(Place place, const QString &why)
    {
        const Typed value = typed_[place];
        typed_.erase(place);
        EXPECT_TRUE(why.contains(reasons)) << toText(place.first->window()->windowTitle() + ", " + value.field +
                                                     " refuses " + value.keys + ": " + why);
    }

    // All that stands in rows that have come or changed since the last time.
    std::set<QString> newValues()
    {
        static const QRegularExpression zeros("(?<=\\.\\d\\d)0+$"); // of a rate, behind what was typed
        std::set<QString> values;
        for (const TableDefinition &table : catalogue)
            for (const AnyRow &row : tables_.rows(KeyStart({&table, 0})))
                if (rows_.insert(std::string(table.name).append(row.bytes())).second)
                    for (int field = 0; field < std::ssize(table.fields); ++field)
                        values.insert(table.fields[std::size_t(field)].kind == Kind::Memo
                                          ? fromText(tables_.memo(row, field))
                                          : valueOf(row, field).remove(zeros));
        return values;
    }

    Tables tables_{folder};
    std::set<std::string> rows_;
    std::set<QString> known_; // windows
    std::map<Place, Typed> typed_;
    QString told_;
    int count_ = 0;
};

TEST_P(Typing, WhatIsTypedIsStored)
{
    MainWindow window(folder);
    inHand.insert(&window);
    window.show();
    window.prepare();
    forEach(menus(), [&](const Command &command) {
        const QString name = fromText(std::string(command.identifier));
        const bool types = command.title.empty() && !command.ofFrame && !utilities.contains(name); // no report
        if (types && command.concern.holds(window.session()))
            visit(name, [&] { window.command(name); });
    });
    for (const BalanceLine &line : allLines(window.tables(), filing))
        if (line.detail != ' ')
            visit(fromText(line.account.code), [&] { openDetail(window, filing, line, true); });
    EXPECT_GE(stored, GetParam().least); // a field that refuses all that is typed must not go unseen
}

INSTANTIATE_TEST_SUITE_P(Periods, Typing, testing::Values(Period{{31, 3, 2002}, 240}, Period{{30, 9, 2026}, 450}),
                         testing::PrintToStringParamName());

} // namespace
