// The selection lists of filings, countries, branches and user settings.
#include "company/windows.h"

namespace {

// Describes four selection lists and opens each through a small function that returns the user's
// choice. A description gives the order, the filters and the columns; the function adds a key
// where the list is confined to an entity type or a user. What comes back differs: a whole row for
// filings and settings, only the code for countries and the number for branches.
const ListDescription filings{
    .title = "Selection List PARAME",
    .help = 262257,
    .order = PARAME::inotaste,
    .filters = {Filter::on("Código de Empresa", PARAME::EmpCod),
                Filter::on("Fecha de la Informacion", PARAME::ImpFecInf),
                Filter::on("Nro de Transferencia", PARAME::ImpNroTrf), Filter::on("ParClaCod", PARAME::ParClaCod),
                Filter::on("Dirección Cía.", PARAME::parciadir), Filter::on("Ciudad Cía.", PARAME::parciaciu)},
    .columns = {Column::of("Código de Empresa", PARAME::EmpCod),
                Column::of("Fecha de la Informacion", PARAME::ImpFecInf),
                Column::of("Nro de Transferencia", PARAME::ImpNroTrf)},
};

const ListDescription countries{
    .title = "Selection List PAISES",
    .help = 262326,
    .order = PAISES::ipaises,
    .filters = {Filter::on("Código de País", PAISES::paicod, true), Filter::on("Nombre del País", PAISES::painom)},
    .columns = {Column::of("Código de País", PAISES::paicod), Column::of("Nombre del País", PAISES::painom)},
};

// RamSec is the column that wqz0240 returns and that RAMASAUT rows refer to as parramsec.
const ListDescription branches{
    .title = "Selection List RAMAS",
    .help = 262331,
    .order = RAMAS::iramas,
    .filters = {Filter::on("Secuencia p/Plan Ctas.", RAMAS::RamSec), Filter::on("Código rama", RAMAS::ramcod, true),
                Filter::on("Usada en cálculo cap.mínimo", RAMAS::ramcapmin, true),
                Filter::on("Descripcion corta", RAMAS::ramdescor),
                Filter::on("Participa en calculo de RM?", RAMAS::ramresmat),
                Filter::on("Pertenece a Seguros Grales.?", RAMAS::ramseggen)},
    .columns = {Column::of("Secuencia p/Plan Ctas.", RAMAS::RamSec), Column::of("Código rama", RAMAS::ramcod),
                Column::of("Usada en cálculo cap.mínimo", RAMAS::ramcapmin)},
};

const ListDescription settings{
    .title = "Selection List PARUSR",
    .help = 262340,
    .order = PARUSR::iparusr,
    .filters = {Filter::on("Tipo de dato", PARUSR::putpo)},
    .columns = {Column::of("Tipo de dato", PARUSR::putpo), Column::of("Dato", PARUSR::pudato)},
};

} // namespace

std::optional<Row<PARAME>> wqz0021(Window &opener, const std::string &entityType)
{
    // The entity type is the leading part of the key in this order, and is also shown to the user,
    // since it is no column of the list.
    auto row = chooseRow(opener, filings, Tables::key(PARAME::inotaste, entityType),
                         {{"Tipo de entidad", fromText(entityType)}});
    // The chosen row is untyped; it is moved into a typed one, and no choice stays an empty
    // optional.
    return row ? std::optional(Row<PARAME>(std::move(*row))) : std::nullopt;
}

std::string wqz01y0(Window &opener)
{
    const auto row = chooseRow(opener, countries);
    // No choice gives an empty code, which the company form then puts into its country field.
    return row ? row->text(PAISES::paicod) : std::string();
}

int wqz0240(Window &opener)
{
    const auto row = chooseRow(opener, branches);
    // No choice gives 0, so a caller can't tell it from a branch numbered 0.
    return row ? row->whole(RAMAS::RamSec) : 0;
}

std::optional<AnyRow> wqz03y0(Window &opener, const std::string &user)
{
    // Returned untyped, so the caller reads the setting by its PARUSR fields.
    return chooseRow(opener, settings, Tables::key(PARUSR::iparusr, user), {{"Usuario", fromText(user)}});
}
