#include "accountdetail/panel.h"

#include "appshell/appshell.h"
#include "screen/messages.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Every table of detail rows names its account in these fields.
constexpr std::string_view accountCode = "ImpCtaCod", accountFrom = "ImpCtaFecD";

QLabel *plainLabel(const QString &text, QWidget *parent)
{
    auto *label = new QLabel(text, parent);
    label->setTextFormat(Qt::PlainText);
    return label;
}

} // namespace

DetailWindow::DetailWindow(Window &opener, const DetailPanel &panel, const Filing &filing, const BalanceLine &line,
                           bool update)
    : Window(Kind::Panel, opener.tables(), &opener), panel_(panel), filing_(filing), line_(line), update_(update)
{
    setTopic(panel_.title, panel_.help);
    addHeader();
    filters_ = new Filters(panel_.filters, this);
    body()->addLayout(filters_);
    grid_ = new Grid(panel_.columns, this);
    grid_->chosen = [this] { confirm(); };
    if (panel_.headersSort)
        grid_->sortByHeaders();
    filters_->reloadFor(grid_, [this] { refresh(); });
    body()->addWidget(grid_, 1);
    addTotals();
    addCommands();
    refresh();
    grid_->setFocus();
}

void DetailWindow::addHeader()
{
    auto *row = new QHBoxLayout;
    row->setSpacing(12);
    QLabel *code = plainLabel(fromText(line_.account.code), this);
    QFont bold = code->font();
    bold.setBold(true);
    code->setFont(bold);
    row->addWidget(code);
    row->addWidget(plainLabel(fromText(line_.name), this), 1);
    body()->addLayout(row);
}

void DetailWindow::addTotals()
{
    auto *totals = new QGridLayout;
    totals->setVerticalSpacing(4);
    totals->setColumnStretch(0, 1);
    totals->setColumnMinimumWidth(2, fontMetrics().horizontalAdvance("-999.999.999.999,99"));
    const auto add = [&](const QString &label, const QString &amount) {
        const int row = totals->rowCount();
        totals->addWidget(plainLabel(label.trimmed(), this), row, 1);
        auto *shown = plainLabel(amount, this);
        totals->addWidget(shown, row, 2, Qt::AlignRight);
        return shown;
    };
    add(panel_.declaredLabel, fromText(line_.amount.shown(2)));
    totalShown_ = add(panel_.totalLabel, {});
    body()->addLayout(totals);
}

void DetailWindow::addCommands()
{
    const bool fixed = listed(panel_.fixedRows, line_.account.code);
    const auto insert = [this] { edit(Mode::Insert); };
    const auto remove = [this] { edit(Mode::Delete); };
    const auto show = [this] { edit(Mode::Display); };
    addButton("&Nuevo", insert)->setEnabled(update_ && !fixed);
    QPushButton *change = addButton('&' + panel_.change, [this] { confirm(); });
    change->setEnabled(update_);
    addButton('&' + panel_.remove, remove)->setEnabled(update_ && !fixed);
    addButton("Vis&ualizar", show);
    addEvent({"NUEVO", insert});
    addEvent({panel_.remove.toUpper(), remove});
    addEvent({"VISUALIZAR", show});
    for (const DetailCommand &command : panel_.commands) {
        const auto run = [this, run = command.run] { run(*this); };
        addButton(command.name, run);
        addEvent({command.name.toUpper(), run});
    }
    if (panel_.hasHelpButton)
        addButton("Ayuda", [this] { showHelp(); });
    addButton("&Refrescar", [this] { refresh(); });
    addButton("&Salir", [this] { reject(); });
    change->setDefault(true);
}

AnyRow DetailWindow::emptyRow(const TableDefinition &table) const
{
    AnyRow row(table);
    row.setFiling(filing_);
    row.setText(table.field(accountCode), line_.account.code);
    row.setDate(table.field(accountFrom), line_.account.from);
    return row;
}

bool DetailWindow::belongs(const AnyRow &row) const
{
    return row.text(row.table().field(accountCode)) == line_.account.code &&
           row.date(row.table().field(accountFrom)) == line_.account.from;
}

// What the keys of this account's rows begin with. Not every order has the account up front.
KeyStart DetailWindow::keyOf(AnyTag order) const
{
    const TableDefinition &table = *order.table;
    int known = 0;
    for (const KeyPart &part : order.definition().parts) {
        const FieldDefinition &field = table.fields[part.field];
        if (field.role == Role::None && part.field != table.field(accountCode) &&
            part.field != table.field(accountFrom))
            break;
        ++known;
    }
    return KeyStart(order).addFrom(emptyRow(table), known);
}

GridModel::NextRow DetailWindow::rows()
{
    return [this, table = std::size_t(0), at = std::optional<AnyRows::Iterator>()]() mutable -> std::optional<AnyRow> {
        for (; table < panel_.rows.size(); ++table, at.reset()) {
            if (!at)
                at = tables().rows(keyOf(panel_.rows[table])).begin();
            while (*at != std::default_sentinel) {
                const AnyRow row = **at;
                ++*at;
                if (belongs(row) && filters_->pass(row))
                    return row;
            }
        }
        return std::nullopt;
    };
}

void DetailWindow::load(int place)
{
    total_.reset();
    filters_->take();
    work([&] {
        grid_->load(rows(), place);
        total_ = panel_.total(tables(), filing_, line_.account);
    });
    if (total_)
        totalShown_->setText(panel_.plainTotal ? fromText(total_->stored(2)).replace('.', ',')
                                               : fromText(total_->shown(2)));
    else
        totalShown_->clear();
    sayEmpty(grid_->empty());
}

void DetailWindow::edit(Mode mode)
{
    if (!update_ && mode != Mode::Display)
        return;
    std::optional<AnyRow> row;
    if (mode == Mode::Insert)
        row = panel_.newRow ? panel_.newRow(*this) : emptyRow(*panel_.rows.front().table);
    else if (const AnyRow *current = grid_->current())
        row = *current;
    else
        tell(this, QString("No existen registros para ") + (mode == Mode::Update   ? "modificar"
                                                            : mode == Mode::Delete ? "eliminar"
                                                                                   : "visualizar"));
    if (!row)
        return;
    panel_.form(*this, *row, mode);
    load(grid_->currentIndex().row());
}

bool DetailWindow::mayClose()
{
    if (!update_ || !total_)
        return true;
    const bool agreed = *total_ != line_.amount &&
                        wconfirm(this, "No coincide el importe declarado en el Balance con la suma de los valores",
                                 "Desea actualizar el importe en el Balance por la suma de los valores?") == 'S';
    work(
        [&] {
            if (agreed)
                pactimp(tables(), filing_, line_.account, *total_);
            pactdet(tables(), filing_, line_.account, *total_);
            if (panel_.closed)
                panel_.closed(*this);
        },
        false);
    return true;
}
