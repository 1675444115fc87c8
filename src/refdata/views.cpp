// The views of the delivered reference data: adjustment coefficients, and countries with their ratings.
#include "refdata/windows.h"

#include <tuple>

namespace {

const ListDescription coefficientTypes{
    .title = "Selection List TPOCOEF",
    .help = 262337,
    .order = TPOCOEF::itpocoef,
    .filters = {Filter::on("Tipo de Coeficiente", TPOCOEF::coeftpo),
                Filter::on("Descripción Coeficiente", TPOCOEF::coeftpodes)},
    .columns = {Column::of("Tipo", TPOCOEF::coeftpo), Column::of("Descripción Coeficiente", TPOCOEF::coeftpodes)},
};

// Sets both texts in either case. Without a choice both become blank, so a description can't be
// left beside a type that it doesn't belong to.
void pickType(Window &view, QString &type, QString &description)
{
    const auto chosen = welitpoc(view);
    type = chosen ? valueOf(*chosen, TPOCOEF::coeftpo) : QString();
    description = chosen ? fromText((*chosen)[TPOCOEF::coeftpodes]) : QString();
}

// The index used below runs by year, month and type, so the view needs an order of its own. The
// parts are compared as numbers: type 1 of 2003/2 comes before type 1 of 2003/10, and both before
// type 2 of 2002/12.
bool byTypeAndMonth(const AnyRow &a, const AnyRow &b)
{
    const auto key = [](const AnyRow &row) {
        return std::tuple(row.whole(COEFICIE::coeftpo), row.whole(COEFICIE::coefanio), row.whole(COEFICIE::coefmes));
    };
    return key(a) < key(b);
}

// Built for each window and not a constant like coefficientTypes, because the description column
// looks up its text in that window's tables.
ListDescription coefficients(Tables &tables)
{
    Filter type = Filter::on("Tipo de Coeficiente", COEFICIE::coeftpo);
    // The user can choose the type from a list instead of typing its number.
    type.pick = pickType;
    return {
        .title = "Ver Coeficientes de ajuste",
        .help = 262249,
        .order = COEFICIE::icoefici,
        .filters = {Filter::on("Año", COEFICIE::coefanio), Filter::on("Mes", COEFICIE::coefmes), type},
        .columns = {Column::of("Año", COEFICIE::coefanio),
                    Column::of("Mes", COEFICIE::coefmes),
                    {"Descripción Coeficiente", Mask::text(50),
                     lookUp(tables, TPOCOEF::itpocoef, {COEFICIE::coeftpo}, TPOCOEF::coeftpodes)},
                    Column::of("Valor", COEFICIE::coefval)},
        .precedes = byTypeAndMonth,
        .pickCommand = "coef",
    };
}

ListDescription countries(Tables &tables)
{
    // The row holds just the country's code. One lookup serves both filter and column, so the
    // filter searches the very names that are shown.
    const auto name = lookUp(tables, PAISES::ipaises, {CALPAISE::paicod}, PAISES::painom);
    return {
        .title = "Ver Paises",
        .help = 262251,
        .order = CALPAISE::ipaises1,
        .filters = {{.label = "País", .mask = Mask::text(50), .value = name}},
        .columns = {{"País", Mask::text(50), name},
                    Column::of("Calificacion", CALPAISE::paicalcod),
                    {"Calificadora", Mask::text(72),
                     lookUp(tables, INSTITUC::iinstitu, {CALPAISE::paicalinsc}, INSTITUC::insnom, "nada")}},
        .confirmCloses = false,
        .hasHelpButton = false,
    };
}

class CoefficientView : public ListWindow
{
public:
    // Passes the function and not its result: the description needs the tables of the window that
    // is being built.
    CoefficientView(const std::filesystem::path &folder, QWidget *beside) : ListWindow(folder, beside, coefficients) {}
};

// A separate type from CoefficientView, so that openOnce can tell the two views apart.
class CountryView : public ListWindow
{
public:
    CountryView(const std::filesystem::path &folder, QWidget *beside) : ListWindow(folder, beside, countries) {}
};

} // namespace

void wvercoef(Window &opener)
{
    Window::openOnce<CoefficientView>(opener.tables().folder(), &opener);
}

void wverpais(Window &opener)
{
    Window::openOnce<CountryView>(opener.tables().folder(), &opener);
}

// Wraps the chosen row in its table's type, so callers can read its fields by their own types.
// Empty when nothing was chosen, which pickType relies on.
std::optional<Row<TPOCOEF>> welitpoc(Window &opener)
{
    auto row = chooseRow(opener, coefficientTypes);
    return row ? std::optional(Row<TPOCOEF>(std::move(*row))) : std::nullopt;
}
