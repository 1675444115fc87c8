// Confirmed claims that the company has to pay to other insurers.
#include "claimschedules/claimschedules.h"

#include "company/filingform.h"
#include "refdata/fields.h"

namespace {

// Lists the confirmed claims a filing owes to other insurers and opens tsinapag to edit one. The
// insurer pair serves both the form's field and the list's column, and the list borrows the form's
// title and help number, so a change to either description shows in both.
const NamedCompany insurer{SINAPAGA::sptipentco, SINAPAGA::spempcod, onlyOtherInsurers};

const FormDescription form{
    .title = "Siniestros a pagar fehacientemente confirmados",
    .help = 262232,
    .table = SINAPAGA::definition,
    .fields = {companyField("Aseguradora", insurer), {.label = "Importe", .field = SINAPAGA::spimp}},
};

void tsinapag(Window &opener, const AnyRow &row, Mode mode)
{
    Row<SINAPAGA> start(row);
    // Only a new row gets the entity type "A"; an existing one keeps its own, which belongs to the
    // insurer's code.
    if (mode == Mode::Insert)
        start.set(SINAPAGA::sptipentco, "A");
    editRow(opener, ofFiling(form, {Need::FreeDelivery, Need::Transfer}), start, mode);
}

} // namespace

void wsinapag(Window &opener, const Filing &filing, bool update)
{
    const WorkList list{
        .title = form.title,
        .help = form.help,
        .heading = filingHeading(opener.tables(), filing, "Empresa:", "Fecha de la información:"),
        .rows = {SINAPAGA::isinapag},
        .columns = {companyColumn(" Aseguradora ", opener.tables(), insurer), Column::of(" Importe ", SINAPAGA::spimp)},
        .form = tsinapag,
    };
    WorkWindow(opener, list, filing, update).exec();
}
