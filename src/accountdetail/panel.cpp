// The window that shows every detail panel.
#include "accountdetail/panel.h"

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

// A command's name as its button shows it; the letter after "&" is its access key.
QString captionOf(QString name)
{
    const int first = name.startsWith('&') ? 1 : 0;
    name[first] = name[first].toUpper();
    return name;
}

const char *nothingTo(Mode mode)
{
    return mode == Mode::Update   ? "No existen registros para modificar"
           : mode == Mode::Delete ? "No existen registros para eliminar"
                                  : "No existen registros para visualizar";
}

} // namespace

DetailWindow::DetailWindow(Window &opener, DetailPanel panel, const Filing &filing, const BalanceLine &line,
                           bool update)
    : Window(Kind::Panel, opener.tables(), &opener), panel_(std::move(panel)), filing_(filing), line_(line),
      update_(update)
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
    add(panel_.wording.declared, fromText(line_.amount.shown(2)));
    totalShown_ = add(panel_.wording.total, {});
    body()->addLayout(totals);
}

void DetailWindow::addCommands()
{
    enum Offer { Button, AlsoInMenu };
    const auto add = [this](const QString &caption, Offer offer, const std::function<void()> &run, bool on = true) {
        const QString name = QString(caption).remove('&');
        if (offer == AlsoInMenu)
            addEvent({name.toUpper(), run});
        QPushButton *button = addButton(captionOf(caption), run);
        button->setToolTip(name);
        button->setEnabled(on);
        button->setHidden(panel_.lacks.contains(name));
        return button;
    };
    const auto editing = [this](Mode mode) { return [this, mode] { edit(mode); }; };
    const bool rowsComeAndGo = update_ && !panel_.fixedRows;
    add("&Nuevo", AlsoInMenu, editing(Mode::Insert), rowsComeAndGo);
    add(QString("&") + panel_.wording.change, Button, editing(Mode::Update), update_)->setDefault(true);
    add(QString("&") + panel_.wording.remove, AlsoInMenu, editing(Mode::Delete), rowsComeAndGo);
    add("Vis&ualizar", AlsoInMenu, editing(Mode::Display));
    for (const DetailCommand &command : panel_.commands)
        add(command.name, AlsoInMenu, [this, &command] { command.run(*this); });
    if (!panel_.lacks.contains("Ayuda"))
        addHelpButton();
    add("&Refrescar", Button, [this] { refresh(); });
    add("Sa&lir", Button, [this] { reject(); });
}

AnyRow DetailWindow::emptyRow(const TableDefinition &table) const
{
    AnyRow row(table);
    row.setFiling(filing_);
    row.setText(table.field(accountCode), line_.account.code);
    row.setDate(table.field(accountFrom), line_.account.from);
    return row;
}

bool DetailWindow::lists(const AnyRow &row) const
{
    const Account account{row.text(row.table().field(accountCode)), row.date(row.table().field(accountFrom))};
    return account == line_.account && (!panel_.takes || panel_.takes(row)) && filters_->pass(row);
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
                if (lists(row))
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
    const AnyRow *current = grid_->current();
    if (mode != Mode::Insert && current == nullptr) {
        tell(this, nothingTo(mode));
        return;
    }
    panel_.form(*this, mode == Mode::Insert ? emptyRow(*panel_.rows.front().table) : *current, mode);
    load(grid_->currentIndex().row());
    grid_->setFocus();
}

bool DetailWindow::mayClose()
{
    if (!update_ || !total_)
        return true;
    const bool taken = *total_ != line_.amount &&
                       wconfirm(this, "No coincide el importe declarado en el Balance con la suma de los valores",
                                "Desea actualizar el importe en el Balance por la suma de los valores?") == 'S';
    const auto store = [&] {
        if (taken)
            pactimp(tables(), filing_, line_.account, *total_);
        pactdet(tables(), filing_, line_.account, *total_);
    };
    if (work(store, false) && panel_.closed)
        panel_.closed(*this, taken);
    return true;
}
