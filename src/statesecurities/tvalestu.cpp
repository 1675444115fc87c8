// The form of a state security. Bonds, letters and the mortgage bank's papers differ in the figures that their
// valuation reads; each type is asked for its own.
#include "statesecurities/statesecurities.h"

#include "securities/forms.h"
#include "statesecurities/values.h"

namespace {

using Fields = std::vector<FormField>;
using Test = bool (*)(Tables &, const AnyRow &);

bool funded(Tables &, const AnyRow &row)
{
    return !listed("PM VE", row.text(VALESTVD::valestvalt));
}

bool notQuoted(Tables &, const AnyRow &row)
{
    return row.text(VALESTVD::valestcotm) == "N";
}

bool notAtMarket(Tables &, const AnyRow &row)
{
    return row.text(VALESTVD::valestvalt) != "PM";
}

// For the types that keep their price in a field of its own. Chapter 10 reads the market price of all that aren't
// valued at theirs, and one that isn't quoted follows its index only while it has none.
FormField marketPrice(const std::string &type)
{
    FormField price{.label = "Precio de mercado (%)", .field = VALESTVD::valestpres, .openWhile = notAtMarket};
    if (type == "BPH") // its own is an adjustment
        price.openWhile = [](Tables &in, const AnyRow &row) { return notAtMarket(in, row) || notQuoted(in, row); };
    else
        price.shown = [](Tables &in, const AnyRow &row) {
            return valueOf(row, notAtMarket(in, row) ? VALESTVD::valestpres : VALESTVD::valotrpres);
        };
    return price;
}

FormField typed(const QString &label, AnyField field, Test openWhile = nullptr)
{
    return {.label = label, .field = field, .openWhile = openWhile};
}

// A bond below par has a negative one.
FormField adjustment(const QString &label, AnyField field, Test openWhile = nullptr)
{
    FormField percent = typed(label, field, openWhile);
    percent.mask.adjusts = true;
    return percent;
}

// A new row is issued by the issuer of its own instrument.
AnyRow withIssuer(AnyRow row)
{
    if (row.number() == 0)
        row.setText(VALESTVD::ItrId, row.text(VALESTVD::valestid));
    return row;
}

// The valuation of a new row. Another instrument brings its own, since it may have matured; what the user then
// chooses stays.
FormField followingInstrument(FormField valuation)
{
    valuation.shown = [followed = std::string()](Tables &tables, const AnyRow &row) mutable {
        const std::string id = row.text(VALESTVD::valestid);
        const auto another = id != followed ? tables.find(INSTRUME::iinstrum, id) : std::nullopt;
        if (!another)
            return valueOf(row, VALESTVD::valestvalt);
        followed = id;
        return valueOf(stateSecurity(row, *another), VALESTVD::valestvalt);
    };
    return valuation;
}

Decimal rateAtReportDate(Tables &tables, const AnyRow &row)
{
    return exchangeRate(tables, row.text(VALESTVD::ValEstMonI), row.filing().reportDate);
}

Refusal hasRates(Form &form)
{
    const AnyRow row = form.typedRow();
    if (rateAtReportDate(form.tables(), row).isZero())
        return QString("No hay tipo de cambio de la moneda a la Fecha del Balance") + whereRatesAre;
    if (isIndexed(row) && exchangeRate(form.tables(), indexedUnit, row.filing().reportDate).isZero())
        return QString("No hay cotización de la UI a la Fecha del Balance") + whereRatesAre;
    return {};
}

// Whoever stores a row stores the rate of the report date.
FormField rate()
{
    return {
        .label = "Tipo de Cambio",
        .field = VALESTVD::valesttc,
        .use = FormField::Shown,
        .beside = true,
        .shown = [](Tables &tables, const AnyRow &row) { return fromText(rateAtReportDate(tables, row).stored(5)); },
        .check = hasRates};
}

Fields naming(const std::string &type, Mode mode)
{
    const AnyField lifeOf = type == "BBR" ? AnyField() : AnyField(VALESTVD::valestid);
    const FormField valuation = mendableKey(valuationField(VALESTVD::valestvalt, true), mode);
    return {instrumentField(VALESTVD::valestid, type),
            instrumentsOwn("Moneda", VALESTVD::ValEstMonI, VALESTVD::valestid, INSTRUME::ItrMonId),
            nameField({VALESTVD::ValEstMonI}, MONEDAS::MonNom),
            rate(),
            mendableKey(acquiredField("Fecha Adquisición del Valor", VALESTVD::valestfeca, lifeOf), mode),
            beside(instrumentsOwn("Vencimiento", VALESTVD::valestfchv, VALESTVD::valestid, INSTRUME::ItrFchVtoF)),
            mode == Mode::Insert ? followingInstrument(valuation) : valuation,
            mendableKey(beside(flagField("Admitido", VALESTVD::valestadm)), mode)};
}

void addPrices(Fields &fields, const std::string &type)
{
    const bool mayFollowIndex = !listed("BBR BEVD", type);
    fields.push_back(typed("Valor Nominal MO", VALESTVD::valestvnom));
    fields.push_back(beside(type == "BPH"             ? adjustment("Ajuste sobre la par (%)", VALESTVD::valestajuv)
                            : type == "OHR"           ? typed("Precio por unidad", VALESTVD::valestpres)
                            : listed("OTR BIP", type) ? typed("Precio sin cupón (%)", VALESTVD::valotrpres)
                                                      : typed("Precio sin cupón (%)", VALESTVD::valestpres)));
    if (mayFollowIndex) {
        fields.push_back(flagField("Cotiza en el mercado", VALESTVD::valestcotm));
        fields.push_back(beside(typed("Precio neto (%)", VALESTVD::valestneta, notQuoted)));
        fields.push_back(typed("Índice inicial", VALESTVD::valestind0, notQuoted));
        fields.push_back(beside(typed("Índice a la fecha", VALESTVD::valestind1, notQuoted)));
    }
    fields.push_back(typed("Precio de adquisición (%)", VALESTVD::valestprea, funded));
    if (listed("BPH OTR BIP", type))
        fields.push_back(beside(marketPrice(type)));
    fields.push_back(adjustment("Ajuste de fondeo (%)", VALESTVD::valestajuf, funded));
    fields.push_back(beside(adjustment("Otro ajuste (%)", VALESTVD::valestajuc, funded)));
}

void addInterest(Fields &fields, const std::string &type, Date reportDate)
{
    if (type == "BBR")
        return fields.push_back(typed("Intereses devengados MO", VALESTVD::bbrintdevm));
    fields.push_back(typed(isLetter(type) ? "Interés corrido (%)" : "Cupón corrido (%)",
                           type == "BIP" ? VALESTVD::valotrcupc : VALESTVD::valestcupc));
    fields.push_back(beside(typed("Otros intereses MO", VALESTVD::valestintn)));
    if (reportDate >= Date(30, 3, 2003))
        return;
    // Until then the mortgage bank's securities counted with a value of their own.
    fields.push_back(typed("Valor efectivo MO", VALESTVD::valbhvvefm));
    if (type == "OTR")
        fields.push_back(beside(typed("Intereses del valor efectivo", VALESTVD::valotrintm)));
}

FormField worth(const QString &label, Amount StateSecurityValue::*figure)
{
    FormField field = figureField(label, [figure](Tables &tables, const AnyRow &row) {
        return valueOf(tables, Row<VALESTVD>(withIssuer(row)), row.text(VALESTVD::valestid)).*figure;
    });
    field.strong = true;
    return field;
}

} // namespace

void tvalestu(Window &opener, const AnyRow &row, Mode mode)
{
    const std::string type = row.text(VALESTVD::ValEstTIt);
    FormDescription form{
        .title = titleOfType(opener.tables(), type),
        .help = opener.helpTopic(),
        .table = VALESTVD::definition,
        .fields = naming(type, mode),
        .beforeStore = [](Form &, AnyRow &typed) { return typed = withIssuer(typed), Refusal(); },
    };
    addPrices(form.fields, type);
    addInterest(form.fields, type, row.filing().reportDate);
    form.fields.push_back(worth("Valor Realización MO", &StateSecurityValue::realisation));
    form.fields.push_back(beside(forBalance(worth("Valor Realización MN", &StateSecurityValue::realisationNational))));
    editSecurity(opener, form, row, mode);
}
