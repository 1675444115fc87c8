// The basic capital: one row for each month, the same for all companies.
#include "mincapital/windows.h"

#include "screen/form.h"
#include "screen/list.h"

namespace {

// The list and the form share these labels, and checkMonth names the field at fault by one of
// them.
constexpr char year[] = "Año del Balance";
constexpr char month[] = "Mes del Balance";
constexpr char capital[] = "Importe Capital Básico";
constexpr char addition[] = "Importe Adicional Previsional";

const ListDescription list{
    .title = "Selection List CAPBAS",
    .help = 9,
    .order = CAPBAS::icapbas,
    .filters = {Filter::on(year, CAPBAS::capbasani)},
    .columns = {Column::of(year, CAPBAS::capbasani), Column::of(month, CAPBAS::capbasmes),
                Column::of(capital, CAPBAS::capbasimp), Column::of(addition, CAPBAS::capbasadip)},
};

// Serves as the form's keyAccepted. A default Refusal stands for no objection: 1 and 12 pass, 0
// and 13 are refused.
Refusal checkMonth(Form &form)
{
    const int typed = form.typedRow().whole(CAPBAS::capbasmes);
    return typed >= 1 && typed <= 12 ? Refusal() : outOfRange(month);
}

// Year and month together are the key, so both must be known to name a row; wqz00b0 below offers
// the existing ones to choose from.
const FormDescription form{
    .title = "Capital Básico",
    .help = 9,
    .table = CAPBAS::definition,
    .fields = {{.label = year, .field = CAPBAS::capbasani, .use = FormField::Key, .mask = {.year = true}},
               {.label = month, .field = CAPBAS::capbasmes, .use = FormField::Key},
               {.label = capital, .field = CAPBAS::capbasimp},
               {.label = addition, .field = CAPBAS::capbasadip}},
    .navigation = true,
    .choose = wqz00b0,
    .keyAccepted = checkMonth,
};

class BasicCapitalWindow : public Form
{
public:
    // The last argument is the description above, not the class Form.
    BasicCapitalWindow(const std::filesystem::path &folder, QWidget *beside) : Form(folder, beside, form) {}
};

} // namespace

void tcapbas(Window &opener)
{
    // The window is given the folder of the opener's tables, not the opener's tables themselves.
    Window::openOnce<BasicCapitalWindow>(opener.tables().folder(), &opener);
}

std::optional<AnyRow> wqz00b0(Window &opener)
{
    return chooseRow(opener, list);
}
