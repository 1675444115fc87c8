// Foreign securities from 30/06/2002 to 29/06/2003: they have a type, and their issuer's name is typed.
#include "foreignsecurities/typed.h"

namespace {

using Securities = TypedSecurities<VALEXTR>;

constexpr int help = 262245;

// Of a term deposit (tvalextd) or another security (tvalexto).
void edit(Window &opener, const AnyRow &given, Mode mode)
{
    const auto row = mode == Mode::Insert ? Securities::welegirt(opener, given) : Row<VALEXTR>(given);
    if (!row)
        return;
    const std::vector<FormField> naming = {
        {.label = "Denominación", .field = VALEXTR::valexden},
        needed({.label = "Inst. emisora", .field = VALEXTR::valexinsem, .capitals = true})};
    editRow(opener, Securities::form(*row, mode, help, naming), *row, mode);
}

} // namespace

DetailPanel wvalextr(const DetailedAccount &of)
{
    return {
        .title = foreignTitle,
        .help = help,
        .rows = {VALEXTR::ivalextr},
        .columns = {Securities::typeColumn(of.tables), Column::of(" Inst. emisora ", VALEXTR::valexinsem, true),
                    Securities::countryColumn(of.tables), Securities::currencyColumn(of.tables),
                    Securities::ownColumn(), Securities::nationalColumn(of.tables)},
        .total = of.total(pimpvexm<VALEXTR>),
        .form = edit,
        .wording = foreignWording,
    };
}
