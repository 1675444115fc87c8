// Net equity with its items, and the form for the lines of a deduction.
#include "equity/windows.h"

#include "company/filingform.h"
#include "equity/equity.h"
#include "refdata/fields.h"
#include "screen/button.h"
#include "screen/look.h"
#include "screen/messages.h"

#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Shows the items of net equity with their sum, and opens a form for the lines of one deduction.
// Each deduction is described once here, and its button, its event and its form are all made from
// that description. Amounts are computed by pcalcite and pcalcpn whenever they are shown, so after
// a form closes the window loads its rows and total again.
struct Deduction
{
    const char *item, *button, *command, *title;
};
// The item codes must be among those that pcalcite knows as deductions, otherwise the amount shown
// is 0.
constexpr Deduction profits{"DU", "&Proyecto Distr. Utilidades", "detalledu", "Proy. de Distribución de Utilidades"};
constexpr Deduction otherAssets{"OA", "&Otros Activos", "detalleoa", "Otros activos"};
constexpr Deduction credits{"CT", "C&réditos con Titulares", "detallect", "Créditos con Titulares"};

// Filing and code both come from the row itself, so the same function serves the grid's column,
// the form's total and the check on leaving.
Amount amountOf(Tables &tables, const AnyRow &item)
{
    return pcalcite(tables, item.filing(), item.text(PATNETO::PaNCod));
}

// Esc leaves the form whatever its total.
void leaveUnlessNegative(Form &form)
{
    // The sum is read from the tables at this moment and not from the figure on the form.
    if (amountOf(form.tables(), form.typedRow()).sign() < 0)
        tell(&form, "Importe total debe ser positivo");
    else
        form.reject();
}

// Edits one PATNETO row as the header and its PATNETO1 rows as the lines below it. The form has no
// close button of its own: "Salir" is the command that leaves it, so that leaveUnlessNegative can
// look at the total first.
void tpatneto(Window &opener, const Deduction &deduction, const Filing &filing)
{
    FormField total = figureField("", amountOf);
    total.below = true;
    const HeaderDescription form{
        .header = {.title = "Patrimonio Neto",
                   .help = 67,
                   .table = PATNETO::definition,
                   .fields = {{.label = deduction.title,
                               .field = PATNETO::PaNCod,
                               .use = FormField::Key,
                               .closed = true,
                               .strong = true},
                              {"Descripción", PATNETO::PaNDes},
                              {"Orden", PATNETO::PaNSec},
                              total},
                   .fixedParts = 5,
                   .hasCloseButton = false,
                   .commands = {{"SALIR", "Sal&ir", leaveUnlessNegative}}},
        .lines = {.table = PATNETO1::definition,
                  .columns = {{"Descripción", PATNETO1::PNDDes}, {"Importe", PATNETO1::PNDImp}},
                  .headerParts = 5,
                  .beforeStore = giveNumber},
        .name = "PatNeto",
    };
    // The code is set beforehand and its field is closed, which ties the form to this one
    // deduction.
    const auto item = Row<PATNETO>().set(filing).set(PATNETO::PaNCod, deduction.item);
    HeaderForm(opener, ofFiling(form, {Need::FreeDelivery, Need::Transfer}), item).runModal();
}

// load is the one place that fills both the grid and the total, and refresh, open and the
// constructor go through it, so the two are renewed together.
class NetEquityWindow : public Window
{
public:
    NetEquityWindow(Window &opener, const Filing &filing);

    void refresh() override { load(0); }
    void first() override { grid_->first(); }
    void previous() override { grid_->previous(); }
    void next() override { grid_->next(); }
    void last() override { grid_->last(); }

private:
    void open(const Deduction &deduction);
    void load(int place);

    const Filing filing_;
    Grid *grid_ = new Grid({Column::of(" Descripción  ", PATNETO::PaNDes),
                            figureColumn(" Importe ", [this](const AnyRow &item) { return amountOf(tables(), item); })},
                           this);
    QLabel *total_ = plainLabel({}, this, true);
};

NetEquityWindow::NetEquityWindow(Window &opener, const Filing &filing)
    : Window(Kind::Panel, opener.tables(), &opener), filing_(filing)
{
    setTopic("Patrimonio Neto", 262217);
    body()->addLayout(layOut(filingHeading(tables(), filing, "Empresa", "Información al "), this));

    auto *sum = new QHBoxLayout;
    sum->setContentsMargins(fieldGap, 0, fieldGap, 0);
    sum->addWidget(plainLabel("PATRIMONIO NETO", this, true), 1);
    sum->addWidget(total_);
    auto *buttons = new QVBoxLayout;
    buttons->setSpacing(fieldGap);
    // Each function keeps its own copy of the deduction, because the loop's list is gone by the
    // time a button is pressed.
    for (const Deduction &deduction : {profits, otherAssets, credits})
        buttons->addWidget(makeButton(this, deduction.button, [this, deduction] { open(deduction); }));
    buttons->addStretch(1);
    // The grid's height hint is ignored, so the minimum set next is what keeps it from shrinking
    // away.
    grid_->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored); // the items are few
    grid_->setMinimumHeight(grid_->sizeHint().height() / 2);
    auto *parts = new QGridLayout;
    parts->addWidget(grid_, 0, 0);
    parts->addLayout(buttons, 0, 1);
    parts->addLayout(sum, 1, 0);
    parts->setColumnStretch(0, 1);
    body()->addLayout(parts, 1);

    // The same actions as the buttons, reached by the name of the command.
    for (const Deduction &deduction : {otherAssets, profits, credits})
        addEvent({deduction.command, [this, deduction] { open(deduction); }});
    addHelpButton();
    addButton("Sal&ir", [this] { reject(); });
    load(0);
    grid_->setFocus();
}

void NetEquityWindow::open(const Deduction &deduction)
{
    tpatneto(*this, deduction, filing_);
    // The form may have changed items and amounts, so everything is loaded again, at the row where
    // the user was.
    load(grid_->currentIndex().row());
    grid_->setFocus();
}

void NetEquityWindow::load(int place)
{
    // The old total is cleared first, so that it doesn't stand beside rows that are being
    // replaced.
    total_->clear();
    work([&] {
        // The items are read and sorted once, when this function object is made. Each call then
        // hands out the next one, with its place kept in at, and an empty value marks the end.
        const auto next = [items = netEquityItems(tables(), filing_), at = std::size_t(0)]() mutable {
            return at < items.size() ? std::optional<AnyRow>(items[at++]) : std::nullopt;
        };
        grid_->load(next, place);
        // The total comes from pcalcpn and not from adding up the rows, because the deductions are
        // listed with the sign of their lines but have to be subtracted.
        total_->setText(fromText(pcalcpn(tables(), filing_).shown(2)));
    });
    sayEmpty(grid_->empty());
}

} // namespace

void wpatneto(Window &opener, const Filing &filing)
{
    NetEquityWindow(opener, filing).exec();
}
