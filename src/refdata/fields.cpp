// Currencies and companies in forms and lists.
#include "refdata/fields.h"

#include "refdata/windows.h"

namespace {

// The code alone doesn't decide: without a field for the name, 9999 is looked up in the register
// like another code.
bool isUnregistered(const NamedCompany &company, const AnyRow &row)
{
    return company.ownName && row.text(company.code) == unregistered;
}

// The register is keyed by entity type and code together, so the code alone never identifies a
// company.
std::optional<Row<EMPRESAS>> registered(Tables &tables, const NamedCompany &company, const AnyRow &row)
{
    return tables.find(EMPRESAS::iempresa, row.text(company.entityType), row.text(company.code));
}

// The list leaves out what `refuses` would reject, judged against the row as typed when the list
// opens. Type and code are then set as a pair, because only together do they name a company;
// without a choice both inputs stay as they were.
void pick(Form &form, const NamedCompany &company)
{
    const ListDescription list{
        .title = "Selection List EMPRESAS",
        .help = form.helpTopic(),
        .order = EMPRESAS::iempresa,
        .filters = {nameFilter(EMPRESAS::empnomlar)},
        .columns = {Column::of("Tipo de entidad", EMPRESAS::TipEntCod), Column::of("Empresa", EMPRESAS::EmpCod),
                    Column::of("Nombre", EMPRESAS::empnomlar)},
        .takes = [&, row = form.typedRow()](
                     const AnyRow &listed) { return !company.refuses || !company.refuses(Row<EMPRESAS>(listed), row); },
    };
    if (const auto chosen = chooseRow(form, list)) {
        form.input(company.entityType).setValue(valueOf(*chosen, EMPRESAS::TipEntCod));
        form.input(company.code).setValue(valueOf(*chosen, EMPRESAS::EmpCod));
    }
}

Refusal check(Form &form, const NamedCompany &company)
{
    const AnyRow row = form.typedRow();
    if (form.mode() != Mode::Insert) // a stored row keeps its company, whatever the register says today
        return {};
    if (isUnregistered(company, row))
        return {};
    // The code isn't 9999 here, so a name typed while it was would be left over in the row's key;
    // it is blanked.
    if (company.ownName)
        form.input(company.ownName).setValue({});
    // This comes before the lookup because the code in `none` need not be in the register. A blank
    // code is replaced by it in the input, so that the row is stored with that code.
    if (company.none != nullptr && (row.empty(company.code) || row.text(company.code) == company.none))
        return form.input(company.code).setValue(company.none), Refusal();
    const auto named = registered(form.tables(), company, row);
    // `refuses` needs the register's row, so a company that isn't found is reported first. Without
    // a `refuses`, being registered is enough.
    return !named ? Refusal("No existe empresas.") : company.refuses ? company.refuses(*named, row) : Refusal();
}

// Open only while the code is 9999. A blank name is then refused for a new row; a stored row
// passes as it is, as it does in check.
FormField ownNameField(const NamedCompany &company)
{
    return {.label = "No registrada",
            .field = company.ownName,
            .use = FormField::Key,
            .check =
                [company](Form &form) {
                    const AnyRow row = form.typedRow();
                    const bool missing = isUnregistered(company, row) && row.empty(company.ownName);
                    return missing && form.mode() == Mode::Insert ? Refusal("Escriba el nombre") : Refusal();
                },
            .openWhile = [company](Tables &, const AnyRow &row) { return isUnregistered(company, row); }};
}

} // namespace

FormField currencyField(const Valued &valued)
{
    FormField field = codeField("Moneda", valued.currency, MONEDAS::MonNom, "Monedas", wqz01p0);
    field.followers.push_back(rateDayField(valued));
    field.followers.push_back(beside(rateField(valued)));
    return field;
}

FormField amountField(const QString &label, const QString &nationalLabel, const Valued &valued, AnyField stored)
{
    return {
        .label = label, .field = valued.amount, .followers = {beside(nationalField(nationalLabel, valued, stored))}};
}

FormField rateDayField(const Valued &valued)
{
    // The rate must exist whatever the amount is. Unlike the form of properties, this makes no
    // exception for a blank currency. `valued` is captured by value, since the field outlives this
    // call.
    const auto check = [valued](Form &form) {
        return valued.rate(form.tables(), form.typedRow()).isZero()
                   ? refusalOf(std::string("No hay tipo de cambio de la moneda en esa fecha") + whereRatesAre)
                   : Refusal();
    };
    return {.label = "Fecha Tipo de Cambio", .field = valued.day, .check = check};
}

// The rate is looked up again whenever it is shown and isn't kept in the row. Its decimals are
// those of the rates table, so it reads as it was entered there.
FormField rateField(const Valued &valued)
{
    const Mask mask = Mask::of(TIPOCAMB::TipCamImp);
    const auto shown = [valued, mask](Tables &tables, const AnyRow &row) {
        return fromText(valued.rate(tables, row).stored(mask.decimals));
    };
    return {.label = "Tipo de Cambio", .use = FormField::Shown, .mask = mask, .shown = shown};
}

FormField nationalField(const QString &label, const Valued &valued, AnyField stored)
{
    const FormField field = figureField(label, std::bind_front(&Valued::national, valued), stored);
    // Without a field to store it in, the figure gets the mask of a balance amount, which sets the
    // room it has.
    return stored ? field : forBalance(field);
}

FormField forBalance(FormField figure)
{
    figure.mask = Mask::of(BALANCE::impdetcal);
    return figure;
}

// The column keeps a reference to `tables`, which must outlive it, and its own copy of `valued`.
Column rateColumn(const QString &caption, Tables &tables, const Valued &valued)
{
    return figureColumn(
        caption, [&tables, valued](const AnyRow &row) { return valued.rate(tables, row); }, 5);
}

// Valued::national rounds before the column gets the figure: two rows of 1.004 at a rate of 1 give
// 1.00 and 1.00, not 2.008 in all.
Column nationalColumn(const QString &caption, Tables &tables, const Valued &valued)
{
    Column column =
        figureColumn(caption, [&tables, valued](const AnyRow &row) { return valued.national(tables, row); });
    column.totalled = true;
    return column;
}

// The row's own name comes first, since 9999 need not be in the register. A company that isn't
// found has a blank name.
std::string NamedCompany::name(Tables &tables, const AnyRow &row) const
{
    if (isUnregistered(*this, row))
        return row.text(ownName);
    const auto company = registered(tables, *this, row);
    return company ? (*company)[EMPRESAS::empnomlar] : std::string();
}

Refusal onlyOtherInsurers(const Row<EMPRESAS> &company, const AnyRow &row)
{
    const std::string type = company[EMPRESAS::TipEntCod];
    const Filing own = row.filing();
    if (type != "A" && type != "M")
        return "La empresa debe ser una aseguradora o una mutua";
    // Both parts must match. For a filing of A 0012, A 0012 is refused but M 0012 is accepted,
    // being another company.
    if (type == own.entityType && company[EMPRESAS::EmpCod] == own.company)
        return "La empresa debe ser otra que la que informa";
    return {};
}

// The type leads and the code follows beside it. The check sits on the code, when both parts are
// there to look up, while the list can be opened from either and fills both.
FormField companyField(const QString &label, const NamedCompany &company)
{
    const auto fromList = [company](Form &form) { pick(form, company); };
    FormField field{.label = label,
                    .field = company.entityType,
                    .use = FormField::Key,
                    .capitals = true,
                    .pick = fromList,
                    .followers = {{.field = company.code,
                                   .use = FormField::Key,
                                   .beside = true,
                                   .check = [company](Form &form) { return check(form, company); },
                                   .pick = fromList},
                                  nameField({company.entityType, company.code}, EMPRESAS::empnomlar)}};
    if (company.ownName)
        field.followers.push_back(ownNameField(company));
    return field;
}

Column companyColumn(const QString &caption, Tables &tables, const NamedCompany &company)
{
    return {caption, Mask::of(EMPRESAS::empnomlar),
            [&tables, company](const AnyRow &row) { return fromText(company.name(tables, row)); }};
}

Heading filingHeading(Tables &tables, const Filing &filing, const char *company, const char *date)
{
    return {{company, fromText(companyName(tables, filing))}, {date, fromText(filing.reportDate.shown())}};
}
