// The forms of company securities. They differ in how the security is named, in its prices, and in the pair
// of fields that takes its value.
#include "securities/forms.h"

namespace {

using Fields = std::vector<FormField>;

// Without an instrument the report date is the only upper bound on the day; with one, pvalfch()
// checks it too.
FormField acquired(AnyField instrument = {})
{
    return acquiredField("Fecha de Adquisición", VALEMPU::ValEmpFecA, instrument);
}

FormField denomination()
{
    return needed({.label = "Denominación Valor", .field = VALEMPU::ValEmpDen});
}

FormField typedCurrency()
{
    return codeField("Moneda", VALEMPU::ValEmpMonI, MONEDAS::MonNom, "Monedas");
}

// The instrument, and what follows from it.
Fields byInstrument(const AnyRow &row)
{
    // The type is read from the row when the form is built, so the row must hold it already. Each
    // name follows the code it belongs to.
    return {instrumentField(VALEMPU::OblItrId, row.text(VALEMPU::valEmpTitI)),
            instrumentsOwn("Emisor", VALEMPU::ValEmpInsI, VALEMPU::OblItrId, INSTRUME::ItrIdIns),
            nameField({VALEMPU::ValEmpInsI}, INSTITUC::insnom),
            instrumentsOwn("Moneda", VALEMPU::ValEmpMonI, VALEMPU::OblItrId, INSTRUME::ItrMonId),
            nameField({VALEMPU::ValEmpMonI}, MONEDAS::MonNom)};
}

Fields figures(bool share, const CompanyValue &value)
{
    // Takes the common rate field as it is and only points it at TipCamImp, the row's own rate.
    FormField rate = beside(rateField(value.valued()));
    rate.field = VALEMPU::TipCamImp;
    return {rateDayField(value.valued()),
            rate,
            {.label = "Valor Nominal MO", .field = VALEMPU::ValEmpVnMO},
            share ? FormField{.label = "Valor Neto de Adquisición", .field = VALEMPU::ValEmpVNAd}
                  : FormField{.label = "Precio de Adquisición", .field = VALEMPU::ValEmpPreA},
            share ? FormField{.label = "Última Cotización", .field = VALEMPU::ValEmpUltC, .beside = true}
                  : FormField{.label = "Precio de Mercado sin Cupón", .field = VALEMPU::ONNPreSC, .beside = true},
            amountField("Valor Realización MO", "Valor Realización MN", value.valued(), value.national),
            flagField("Admitido", VALEMPU::ValEmpAdm)};
}

// Holdings that were acquired on one day are told apart by a number.
Refusal giveShareNumber(Form &form, AnyRow &row)
{
    // A stored row keeps the number it was given; only a new one, whose row number is 0, gets one.
    if (row.number() != 0)
        return {};
    const int number = freeShareNumber(form.tables(), row.filing());
    // 0 says that 1 to 999 are all taken, and turns into the refusal below.
    row.setWhole(VALEMPU::AccNroSec, number);
    return number == 0 ? Refusal("No se admiten más de 999 valores numerados") : Refusal();
}

// What one of the three forms hands to edit(), which adds all that they share.
struct CompanyForm
{
    Fields naming; // the fields before its figures
    CompanyValue value;
    // Has edit() give a new row its share number just before it is stored.
    bool numbered;
    QString remark = {}; // behind the name of the type, in the title
};

// The common end of the three forms: it prepares the row, puts the naming fields before the
// figures and opens the form.
void edit(Window &opener, const CompanyForm &kind, const AnyRow &row, Mode mode)
{
    Row<VALEMPU> start(proposed(row, mode, kind.value.valued(), {VALEMPU::ValEmpAdm}));
    // Set here because only tobligne shows the valuation as a field; rows of the other two forms
    // get their "PM", market price, from this line.
    if (mode == Mode::Insert)
        start.set(VALEMPU::ValEmpValT, "PM");
    const std::string type = start[VALEMPU::valEmpTitI];
    FormDescription form{.title = titleOfType(opener.tables(), type) + kind.remark,
                         .help = opener.helpTopic(),
                         .table = VALEMPU::definition,
                         .fields = kind.naming};
    // Asks the row's type rather than the calling form, since tvalempn serves both shares and
    // obligations.
    std::ranges::move(figures(isShare(type), kind.value), std::back_inserter(form.fields));
    if (kind.numbered)
        form.beforeStore = giveShareNumber;
    editSecurity(opener, form, start, mode);
}

} // namespace

Column orOfCompany(Column own, const Column &company)
{
    // Wide enough for either kind of row: widths of 10 and 30 give 30.
    own.mask.width = std::max(own.mask.width, company.mask.width);
    // The capture copies the old function before the assignment replaces it; a call through `own`
    // itself would go round in circles. Tables are compared by address.
    own.value = [own = own.value, company = company.value](const AnyRow &row) {
        return &row.table() == VALEMPU::definition ? company(row) : own(row);
    };
    return own;
}

Column orOfCompany(Column own, AnyField company)
{
    // The empty caption is never seen, as only the mask's width and the value are taken from this
    // column.
    return orOfCompany(std::move(own), Column::of({}, company));
}

void tobligne(Window &opener, const AnyRow &row, Mode mode)
{
    Fields naming = byInstrument(row);
    // For a state trust the day isn't held against the instrument's issue and maturity, only
    // against the report date.
    const bool anyDay = isStateTrust(row.text(VALEMPU::valEmpTitI));
    naming.push_back(mendableKey(anyDay ? acquired() : acquired(VALEMPU::OblItrId), mode));
    naming.push_back(mendableKey(beside(valuationField(VALEMPU::ValEmpValT)), mode));
    edit(opener, {naming, obligationValue, false}, row, mode);
}

void taccione(Window &opener, const AnyRow &row, Mode mode)
{
    // From the day `sharesHaveInstruments` on, that day included, a share is named by its
    // instrument. In earlier filings its name, issuer and currency are typed.
    Fields naming =
        row.filing().reportDate >= sharesHaveInstruments
            ? byInstrument(row)
            : Fields{denomination(), codeField("Emisor", VALEMPU::ValEmpInsI, INSTITUC::insnom, "Instituciones"),
                     typedCurrency()};
    naming.push_back(acquired());
    edit(opener, {naming, listedShareValue, true}, row, mode);
}

void tvalempn(Window &opener, const AnyRow &row, Mode mode)
{
    // The issuer is typed as text here, not chosen by its code, and can't stay empty.
    const Fields naming{needed({.label = "Emisor", .field = VALEMPU::ValENCEmi}), denomination(), typedCurrency(),
                        acquired()};
    edit(opener, {naming, unlistedValue, true, " que no cotiza en bolsa"}, row, mode);
}
