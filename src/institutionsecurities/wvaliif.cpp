// Deposits in banks: current accounts, savings accounts and others.
#include "institutionsecurities/institutionsecurities.h"

#include "accountdetail/panel.h"
#include "accountdetail/totals.h"
#include "securities/forms.h"

namespace {

// Panel and form for rows of VALIIF, with the sum that the account is compared by. The panel opens
// `tvaliif`, which builds a form to suit the mode and passes it to `editSecurity`. `tvaliif` and
// `pimpviif` also serve the panel of wvaliif2.cpp, which shows deposits and certificates together.
// `realisation` binds amount, currency and date for the form and for `nationalValue`.
constexpr Valued realisation{VALIIF::valiifvrmo, VALIIF::valiifmoni, VALIIF::TipCamFec};

// Title and help topic stand apart from the form because the form only exists during a call of
// `tvaliif`, while the panel needs both as well.
constexpr char title[] = "Valores en Inst.Intermed.Financiera";
constexpr int help = 262247;

// Built anew for each mode, since `mendableKey` needs to know it. Five fields go through it:
// institution, type, identification, date of acquisition and currency. A field added to the key
// belongs in that group.
std::vector<FormField> fields(Mode mode)
{
    return {
        mendableKey(codeField("Institución", VALIIF::InsId, INSTITUC::insnom, "Instituciones"), mode),
        mendableKey(codeField("Tipo Instrumento", VALIIF::valiiftit, TPOITRCA::TItNom, "Tipos de instrumento"), mode),
        mendableKey(needed({.label = "Identif.valor", .field = VALIIF::valiifid}), mode),
        mendableKey(acquiredField("Fecha Const./Adq.", VALIIF::valiiffeca), mode),
        beside(maturityField("Fecha Venc.", VALIIF::valiiffchv, VALIIF::valiiffeca)),
        {.label = "Plazo al Vencimiento", .field = VALIIF::valiifpzov},
        {.label = "Tasa", .field = VALIIF::valiiftas, .beside = true},
        mendableKey(currencyField(realisation), mode),
        {.label = "Valor Nominal MO", .field = VALIIF::valiifvnom},
        {.label = "Intereses", .field = VALIIF::valiifintm, .beside = true},
        amountField("Valor Realización MO", "Valor Realización MN", realisation, VALIIF::valiifvrmn),
        flagField("Admitido", VALIIF::valiifadm),
        beside(flagField("Disponible", VALIIF::valiifdis))};
}

} // namespace

Amount nationalValue(Tables &tables, const Row<VALIIF> &deposit)
{
    // Starts from the amount in the deposit's own currency, whereas `pimpviif` adds the national
    // amounts already stored.
    return realisation.national(tables, deposit);
}

// Certificates of deposit are kept among the company securities.
Amount pimpviif(Tables &tables, const Filing &filing, const Account &account)
{
    // Both sums are taken for the same filing and account: deposits of 500 and certificates of 200
    // give 700. The two indexes are those that `wvaliif2` lists its rows by, so a change to one
    // side has to be made on the other.
    return sumOf(tables, VALIIF::ivaliif4, VALIIF::valiifvrmn, filing, account) +
           sumOf(tables, VALEMPU::ivalemp5, VALEMPU::ValEmpVrMN, filing, account);
}

void tvaliif(Window &opener, const AnyRow &row, Mode mode)
{
    // The description is local and lasts until `editSecurity` has returned.
    const FormDescription form{.title = title, .help = help, .table = VALIIF::definition, .fields = fields(mode)};
    editSecurity(opener, form, proposed(row, mode, realisation, {VALIIF::valiifadm, VALIIF::valiifdis}), mode);
}

DetailPanel wvaliif(const DetailedAccount &of)
{
    return {
        .title = title,
        .help = help,
        .rows = {VALIIF::ivaliif},
        .columns =
            {nameColumn(" Institución ", of.tables, INSTITUC::insnom, {VALIIF::InsId}),
             nameColumn(" Tipo Instrumento  ", of.tables, TPOITRCA::TItNom, {VALIIF::valiiftit}),
             Column::of(" Identif.valor  ", VALIIF::valiifid), Column::of(" Fecha Const./Adq.  ", VALIIF::valiiffeca),
             Column::of(" Fecha Venc. ", VALIIF::valiiffchv), Column::of(" Plazo al Vencimiento ", VALIIF::valiifpzov),
             nameColumn(" Moneda  ", of.tables, MONEDAS::MonNom, {VALIIF::valiifmoni}),
             Column::of(" Valor Nominal MO  ", VALIIF::valiifvnom), Column::of(" Intereses  ", VALIIF::valiifintm),
             Column::of(" Tasa  ", VALIIF::valiiftas), Column::of(" Valor Realización MO  ", VALIIF::valiifvrmo),
             Column::of(" Valor Realización MN  ", VALIIF::valiifvrmn),
             Column::of(" Admitido ", VALIIF::valiifadm, true), Column::of(" Disponible ", VALIIF::valiifdis, true)},
        .total = of.total(pimpviif),
        .form = tvaliif,
        .headersSort = true,
        .wording = securitiesWording,
    };
}
