// Settings that belong to a user, whatever the filing.
#include "company/windows.h"

#include "tables/text.h"

namespace {

// The row of a user whose name may be stored in other letter case.
AnyRow settingOf(Tables &tables, const std::string &user, const std::string &kind)
{
    // This reads the table row by row because sameName compares more loosely than a key lookup
    // might. The first row that matches both user and kind wins.
    for (const auto &row : tables.rows(PARUSR::iparusr))
        if (sameName(row[PARUSR::puusr], user) && sameName(row[PARUSR::putpo], kind))
            return row;
    // Without a match the caller still gets a row. It holds just the user and the kind, so the
    // closed key fields of the form are filled, and nothing is stored here.
    return Row<PARUSR>().set(PARUSR::puusr, user).set(PARUSR::putpo, kind);
}

} // namespace

void tparusr(Window &opener, const std::string &user, const std::string &kind, Mode mode)
{
    const FormDescription description{
        .title = "Parametros por Usuario",
        .help = 124,
        .table = PARUSR::definition,
        .fields = {{.label = "Usuario", .field = PARUSR::puusr, .use = FormField::Key, .closed = true},
                   {.label = "Tipo de dato", .field = PARUSR::putpo, .use = FormField::Key, .closed = true},
                   {.label = "Visor de pdfs incluyendo el path completo", .field = PARUSR::pudato}},
        .fixedParts = 1,
        .navigation = true,
        .mayDelete = false,
        .hasHelpButton = false,
        .choose =
            [](Form &form) {
                const AnyRow shown = form.typedRow();
                // Leaving the list without a choice keeps the row as it stands in the form.
                return wqz03y0(form, shown.text(PARUSR::puusr)).value_or(shown);
            },
    };
    // The row is filled inside work(), so it is dereferenced only after work() has returned true;
    // otherwise no form opens.
    std::optional<AnyRow> start;
    if (opener.work([&] { start = settingOf(opener.tables(), user, kind); }))
        Form(opener, description, *start, mode).runModal();
}
