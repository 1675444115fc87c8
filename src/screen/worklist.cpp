// The window that shows every work list.
#include "screen/worklist.h"

#include "screen/button.h"
#include "screen/look.h"
#include "screen/messages.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

namespace {

// Gives the index in `table` of the field that `namesake` stands for. A field of that very table
// keeps its index, and one of another table is found by its name, so one entry of `fixed` serves
// every table in `rows`.
int placeIn(const TableDefinition &table, const AnyField &namesake)
{
    return &table == namesake.table ? namesake.index : table.field(namesake.definition().name);
}

} // namespace

Column nameColumn(const QString &caption, Tables &tables, AnyField shown, std::vector<AnyField> key)
{
    return {caption, Mask::of(shown), lookUp(tables, {shown.table, 0}, key, shown)};
}

Column figureColumn(const QString &caption, std::function<Decimal(const AnyRow &)> figure, int decimals)
{
    // The same `decimals` goes to the mask and to the text, so both agree on the digits: 2 gives
    // number(15, 2), and 6 gives number(12, 6).
    return {caption, Mask::number(decimals > 2 ? 12 : 15, decimals),
            [figure, decimals](const AnyRow &row) { return fromText(figure(row).stored(decimals)); }};
}

WorkWindow::WorkWindow(Window &opener, WorkList list, const Filing &filing, bool update)
    : Window(Kind::Panel, opener.tables(), &opener), list_(std::move(list)), filing_(filing), update_(update)
{
    // From here on the description is read from list_, as `list` has been moved from.
    setTopic(list_.title, list_.help);
    if (!list_.heading.empty())
        body()->addLayout(layOut(list_.heading, this));
    filters_ = new Filters(list_.filters, this);
    if (list_.filterCaption.isEmpty()) {
        body()->addLayout(filters_);
    } else {
        auto *frame = new QGroupBox(list_.filterCaption, this);
        frame->setLayout(filters_);
        body()->addWidget(frame);
    }
    grid_ = new Grid(list_.columns, this);
    grid_->chosen = [this] { confirm(); };
    if (list_.headersSort)
        grid_->sortByHeaders();
    // Needs the grid, so it follows the grid's creation.
    filters_->reloadFor(grid_, [this] { refresh(); });
    body()->addWidget(grid_, 1);
    // The total takes row 1, which leaves row 0 for the amount that showDeclared() may add later.
    if (list_.total) {
        totalShown_ = addTotal(1, list_.wording.total);
        grid_->keepTotalledInView();
    }
    addCommands();
    // Comes after the filters, the grid and the total's label, because load() uses all three.
    load();
    grid_->setFocus();
}

QLabel *WorkWindow::addTotal(int row, const QString &label)
{
    if (totals_ == nullptr) {
        body()->addLayout(totals_ = new QGridLayout);
        totals_->setVerticalSpacing(fieldGap / 2);
        totals_->setColumnStretch(0, 1);
        // Room for a negative amount of twelve whole digits, so the column keeps its width while
        // totals change.
        totals_->setColumnMinimumWidth(2, fontMetrics().horizontalAdvance("-999.999.999.999,99"));
    }
    totals_->addWidget(plainLabel(label.trimmed(), this), row, 1);
    QLabel *shown = plainLabel({}, this);
    totals_->addWidget(shown, row, 2, Qt::AlignRight);
    return shown;
}

void WorkWindow::showDeclared(const Amount &amount)
{
    // The line is made with the first amount; later calls only change its text.
    if (declaredShown_ == nullptr)
        declaredShown_ = addTotal(0, list_.wording.declared);
    declaredShown_->setText(fromText(amount.shown(2)));
}

void WorkWindow::addCommands()
{
    enum Offer { Button, AlsoInMenu };
    const auto add = [this](const QString &caption, Offer offer, const std::function<void()> &run, bool on = true) {
        const QString name = QString(caption).remove('&');
        // Compared without the access key: `lacks` has to hold "Visualizar" for "Vis&ualizar". The
        // button of a lacking command is still made, but hidden, so that `add` can return one in
        // every case.
        const bool lacking = list_.lacks.contains(name);
        if (offer == AlsoInMenu && !lacking)
            addEvent({name.toUpper(), run});
        QPushButton *button = addButton(captionOf(caption), run);
        button->setToolTip(name);
        button->setEnabled(on);
        button->setHidden(lacking);
        return button;
    };
    const auto editing = [this](Mode mode) { return [this, mode] { edit(mode); }; };
    const WorkWording &words = list_.wording;
    const bool rowsComeAndGo = update_ && !list_.fixedRows;
    add("Nuevo", AlsoInMenu, editing(Mode::Insert), rowsComeAndGo)->setDefault(false);
    // Where Enter changes a row, the menu's "Confirmar" does too.
    add(words.change, list_.enterChanges ? Button : AlsoInMenu, editing(Mode::Update), update_)
        ->setDefault(list_.enterChanges);
    add(words.remove, AlsoInMenu, editing(Mode::Delete), rowsComeAndGo);
    add(words.view, AlsoInMenu, editing(Mode::Display));
    // The reference stays valid as long as the buttons need it, since it points into list_, which
    // is const and lives as long as the window.
    for (const WorkCommand &command : list_.commands)
        add(command.name, AlsoInMenu, [this, &command] { command.run(*this); });
    if (!list_.lacks.contains("Ayuda"))
        addHelpButton();
    add(words.refresh, Button, [this] { refresh(); });
    add(words.close, Button, [this] { reject(); });
}

// Serves edit() as the new row and keyOf() as the source of the key's first values, so both agree
// on what is fixed.
AnyRow WorkWindow::emptyRow(const TableDefinition &table) const
{
    AnyRow row(table);
    row.setFiling(filing_);
    for (const auto &[field, value] : list_.fixed)
        setValue(row, placeIn(table, field), value);
    return row;
}

bool WorkWindow::lists(const AnyRow &row) const
{
    // Tested on each row although keyOf() has narrowed the reading, because a fixed field may
    // stand behind an open part of the key, or not be in it.
    const auto holds = [&](const auto &fixed) {
        return valueOf(row, placeIn(row.table(), fixed.first)) == fixed.second;
    };
    return std::ranges::all_of(list_.fixed, holds) && (!list_.takes || list_.takes(row)) && filters_->pass(row);
}

// What the keys of the listed rows begin with. Not every order has all that is fixed up front.
KeyStart WorkWindow::keyOf(AnyTag order) const
{
    const TableDefinition &table = *order.table;
    // A part is open when its field has no role and no fixed value; the key start ends before the
    // first of these. With a part that has a role, then A, B and C, of which A and C are fixed, it
    // has two parts, and C is left to lists(). With no open part it is the whole key.
    const auto isOpen = [&](const KeyPart &part) {
        return table.fields[part.field].role == Role::None && std::ranges::none_of(list_.fixed, [&](const auto &fixed) {
                   return placeIn(table, fixed.first) == part.field;
               });
    };
    const std::span<const KeyPart> parts = order.definition().parts;
    return KeyStart(order).addFrom(emptyRow(table), int(std::ranges::find_if(parts, isOpen) - parts.begin()));
}

// Hands out one listed row a call and keeps its place between calls in `table` and `at`. An empty
// `at` means that the table's reading hasn't begun, which is why it is reset when `table` moves
// on.
GridModel::NextRow WorkWindow::rows()
{
    return [this, table = std::size_t(0), at = std::optional<AnyRows::Iterator>()]() mutable -> std::optional<AnyRow> {
        for (; table < list_.rows.size(); ++table, at.reset()) {
            if (!at)
                at = tables().rows(keyOf(list_.rows[table])).begin();
            while (*at != std::default_sentinel) {
                const AnyRow row = **at;
                // Moves on before the row is returned, or the next call would give the same one
                // again. The row is a copy, so it doesn't depend on the iterator.
                ++*at;
                if (lists(row))
                    return row;
            }
        }
        return std::nullopt;
    };
}

void WorkWindow::reload()
{
    const AnyRow *current = grid_->current();
    if (current == nullptr)
        return load();
    // Table and number together identify the row, as rows of two tables may have the same number.
    // Both are captured by value, so the test doesn't need `current` while the grid is loaded
    // anew.
    load(grid_->currentIndex().row(), [table = &current->table(), number = current->number()](const AnyRow &row) {
        return &row.table() == table && row.number() == number;
    });
}

void WorkWindow::load(int place, const Grid::Marks &marks)
{
    // Cleared first, so that a load that fails leaves no earlier total to be shown or settled.
    total_.reset();
    // Must come before the rows are read, since lists() puts each one to the filters.
    filters_->take();
    work([&] {
        grid_->load(rows(), place, marks);
        // A list without a total gets an Amount() too: a filled total_ also tells mayClose() that
        // the load got through.
        total_ = list_.total ? list_.total() : Amount();
    });
    if (totalShown_ != nullptr)
        totalShown_->setText(!total_            ? QString()
                             : list_.plainTotal ? fromText(total_->stored(2)).replace('.', ',')
                                                : fromText(total_->shown(2)));
    sayEmpty(grid_->empty());
}

void WorkWindow::confirm()
{
    if (list_.enterChanges)
        edit(Mode::Update);
}

void WorkWindow::edit(Mode mode)
{
    // Tested here as well as on the buttons, because the menu's events and Enter arrive here
    // without regard to what is enabled.
    if (!update_ && mode != Mode::Display)
        return;
    if (mode != Mode::Insert && grid_->current() == nullptr) {
        const WorkWording &words = list_.wording;
        const QString none = mode == Mode::Update   ? words.noneToChange
                             : mode == Mode::Delete ? words.noneToRemove
                                                    : words.noneToView;
        if (!none.isEmpty())
            tell(this, none);
        return;
    }
    // A copy: the grid is loaded again while the form is open.
    const AnyRow row = mode == Mode::Insert ? emptyRow(*list_.rows.front().table) : *grid_->current();
    // A new row belongs to the first table in `rows`, which therefore can't be empty when rows are
    // added.
    list_.form(*this, row, mode);
    reload();
    grid_->setFocus();
}

bool WorkWindow::mayClose()
{
    // The order counts: `closed` follows only once settle() has succeeded. The window closes in
    // any case.
    if (update_ && total_ && settle(*total_) && list_.closed)
        list_.closed(*this);
    return true;
}
