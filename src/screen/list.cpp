// Selection lists and views.
#include "screen/list.h"

#include "screen/button.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>

namespace {

// Gives each row as many lines as its texts ask for.
void wrapTexts(Grid &grid)
{
    // Wrapped texts need width to wrap in: without a minimum, narrow columns would break them into
    // very many short lines.
    grid.setMinimumWidth(grid.fontMetrics().averageCharWidth() * 120);
    grid.setWordWrap(true);
    const auto fit = [&grid](int first, int last) {
        // The space that a row of default height leaves around one line of text, added below to
        // each measured height. With a default of 24 and a font height of 16, a row measured at 48
        // becomes 56.
        const int room = grid.verticalHeader()->defaultSectionSize() - grid.fontMetrics().height();
        // Both ends count. A grid without rows asks for 0 to -1, and the loop doesn't run.
        for (int row = first; row <= last; ++row)
            grid.setRowHeight(row, static_cast<QAbstractItemView &>(grid).sizeHintForRow(row) + room);
    };
    // Only the rows that have just come in are measured, so reading on in a long table doesn't
    // measure the earlier ones again.
    QObject::connect(grid.model(), &QAbstractItemModel::rowsInserted, &grid,
                     [fit](const QModelIndex &, int first, int last) { fit(first, last); });
    // Afterwards: while it is told, the column still has its old width.
    QObject::connect(
        grid.horizontalHeader(), &QHeaderView::sectionResized, &grid,
        [&grid, fit] { fit(0, grid.model()->rowCount() - 1); }, Qt::QueuedConnection);
}

} // namespace

// The description and the start are copied into members, as the callbacks of buttons and grid read
// them long after this returns.
ListWindow::ListWindow(Window &opener, const ListDescription &description, const KeyStart &start,
                       const std::vector<std::pair<QString, QString>> &fixed)
    : Window(Kind::Panel, opener.tables(), &opener), description_(description), start_(start)
{
    setTopic(description.title, description.help);
    build(fixed);
}

// The base comes first, as `describe` needs its tables. `start_` then reads `description_`, which
// works only while that member is declared before it.
ListWindow::ListWindow(const std::filesystem::path &folder, QWidget *parent, ListDescription (*describe)(Tables &))
    : Window(Kind::Panel, folder, parent), description_(describe(tables())), start_(description_.order)
{
    setTopic(description_.title, description_.help);
    build({});
}

// The order matters: the filters are tied to a finished grid, and refresh() uses both, so it runs
// near the end.
void ListWindow::build(const std::vector<std::pair<QString, QString>> &fixed)
{
    filters_ = new Filters(description_.filters, this, fixed);
    body()->addLayout(filters_);
    grid_ = new Grid(description_.columns, this);
    // Connected before the first refresh(), or the rows that it loads would keep the default
    // height.
    if (description_.longTexts)
        wrapTexts(*grid_);
    filters_->reloadFor(grid_, [this] { refresh(); });
    body()->addWidget(grid_, 1);
    grid_->chosen = [this] { confirm(); };

    addButtons();
    refresh();
    grid_->setFocus();
}

void ListWindow::addButtons()
{
    if (const auto &command = description_.command) {
        // Looks the command up in the member at each press, so the callback holds nothing but the
        // window.
        const auto run = [this] { description_.command->run(*this); };
        const auto leave = [this] { reject(); };
        addButton(captionOf(command->caption.isEmpty() ? command->name : command->caption), run)
            ->setDefault(false); // Enter doesn't run it
        // The entry goes by the name even where the button has a caption of its own: "Imprimir" is
        // entered as "IMPRIMIR".
        addEvent({command->name.toUpper(), run});
        addButton(captionOf(command->leave.isEmpty() ? QString("C&errar") : command->leave), leave);
        // The mark of the access key is taken out for the entry: "&Salir" gives "SALIR". The
        // default caption adds no entry here.
        if (!command->leave.isEmpty())
            addEvent({QString(command->leave).remove('&').toUpper(), leave});
        // With a command, `hasHelpButton` and `pickCommand` have no effect.
        return;
    }
    addButton("&Confirmar", [this] { confirm(); });
    addButton("C&errar", [this] { reject(); });
    addButton("&Renovar", [this] { refresh(); });
    if (description_.hasHelpButton)
        addHelpButton();
    if (!description_.pickCommand.isEmpty())
        addEvent({description_.pickCommand, [this] { chooseField(); }});
}

// The list's own condition is asked first; a row that fails it never reaches the filters.
bool ListWindow::lists(const AnyRow &row) const
{
    return (!description_.takes || description_.takes(row)) && filters_->pass(row);
}

// Reads on where the last screenful ended. Rows in an order of their own are sorted in memory.
GridModel::NextRow ListWindow::rows()
{
    const AnyRows all = tables().rows(start_);
    // This order is known only once all rows are read, so the whole range is gone through before
    // the first row shows. The other way reads no further than it is asked to.
    if (description_.precedes) {
        std::vector<AnyRow> sorted;
        for (const AnyRow &row : all)
            if (lists(row))
                sorted.push_back(row);
        // Stable, so rows of which neither precedes the other stay in the order of the tag.
        std::stable_sort(sorted.begin(), sorted.end(), description_.precedes);
        // The function owns the sorted rows and its place in them. Past the last one, each further
        // call gives nothing again.
        return [sorted = std::move(sorted), at = std::size_t(0)]() mutable {
            return at < sorted.size() ? std::optional(sorted[at++]) : std::nullopt;
        };
    }
    // Keeps its place between calls and tests rows with lists() only as they are asked for, so it
    // must not be called once the window is gone.
    return [this, at = all.begin()]() mutable -> std::optional<AnyRow> {
        for (; at != std::default_sentinel; ++at) {
            const AnyRow row = *at;
            // Steps on before handing the row out, or the next call would find the same one again.
            if (lists(row))
                return ++at, row;
        }
        return std::nullopt;
    };
}

void ListWindow::refresh()
{
    // Before rows(), which in the sorted case already puts every row to the filters.
    filters_->take();
    // Whether the list is empty is told only when work() returns true; otherwise the grid's state
    // says nothing about the table.
    if (work([this] { grid_->load(rows(), 0, [this](const AnyRow &row) { return filters_->names(row); }); }, false))
        sayEmpty(grid_->empty());
}

void ListWindow::confirm()
{
    if (!description_.confirmCloses)
        return;
    const AnyRow *row = grid_->current();
    if (row == nullptr) // a search that found nothing isn't a choice
        return;
    // Kept before the window closes, as chooseRow() reads it once exec() has returned.
    chosen_ = *row;
    accept();
}

std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description, const KeyStart &start,
                                const std::vector<std::pair<QString, QString>> &fixed)
{
    ListWindow list(opener, description, start, fixed);
    // The result of exec() isn't needed: only confirm() sets the chosen row, so any other way out
    // leaves it empty.
    list.exec();
    return list.chosen();
}

std::optional<AnyRow> chooseRow(Window &opener, const ListDescription &description)
{
    return chooseRow(opener, description, KeyStart(description.order));
}
