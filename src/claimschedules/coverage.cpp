// The lines of the coverage state and their sums.
#include "claimschedules/coverage.h"

namespace {

using Month = Row<ESTCOB>;
using enum CoverageLine::Rank;

// Works out the coverage state from one stored month row and describes it as three tables of lines
// for a form or a report to walk. The sums build on one another: cash and investments make the
// funds available, the seven estcob2x figures plus estsub22 make the payable, and coverageTotal is
// the first less the second. These sums are computed anew at every call; only estsub22 is stored,
// and sumCommitments rewrites it from the ECOTRCOM rows. A month has to exist, as paltaec makes
// it, before sumCommitments can have an effect.
Amount cashAndBanks(const Month &month)
{
    return month[ESTCOB::estcob11] + month[ESTCOB::estcob12];
}

Amount investments(const Month &month)
{
    return month[ESTCOB::estcob13] + month[ESTCOB::estcob14];
}

Amount available(const Month &month)
{
    return cashAndBanks(month) + investments(month);
}

Amount commitments(const Month &month)
{
    return month[ESTCOB::estcob21] + month[ESTCOB::estcob22] + month[ESTCOB::estcob23] + month[ESTCOB::estcob24] +
           month[ESTCOB::estcob25] + month[ESTCOB::estcob26] + month[ESTCOB::estcob27];
}

Amount payable(const Month &month)
{
    return commitments(month) + month[ESTCOB::estsub22];
}

// With 10 lawsuits pending before, 3 entered and 4 ended, 9 are left.
Decimal pendingLawsuits(const Month &month)
{
    return month[ESTCOB::estcobjcom] + month[ESTCOB::estcobdju] - month[ESTCOB::estcobjte];
}

} // namespace

Amount coverageTotal(const Month &month)
{
    return available(month) - payable(month);
}

std::span<const CoverageLine> availableLines()
{
    // Static because the returned span only points at the lines, and the form in westcob.cpp keeps
    // references to them after this call.
    static const CoverageLine lines[] = {
        {"DISPONIBLIDADES", Section, {}, cashAndBanks},
        {"CAJA", Item, ESTCOB::estcob11},
        {"BANCOS", Item, ESTCOB::estcob12},
        {"OTRAS INVERSIONES DE INMEDIATA DISPONIBILIDAD", Section, {}, investments},
        {"TITULOS PUBLICOS", Item, ESTCOB::estcob13},
        {"OTROS", Item, ESTCOB::estcob14},
        {"T O T A L    D I S P O N I B I L I D A D E S  ( 1 )", Total, {}, available},
    };
    return lines;
}

std::span<const CoverageLine> payableLines()
{
    // estsub22 ranks as a section yet has a field instead of a sum, so it is read from the row
    // like an item.
    static const CoverageLine lines[] = {
        {"COMPROMISOS EXIGIBLES", Section, {}, commitments},
        {"ACREEDORES POR PRIMAS A DEVOLVER", Item, ESTCOB::estcob21},
        {"ACREEDORES POR SINIESTROS LIQUIDADOS", Item, ESTCOB::estcob22},
        {"DEUDAS POR COASEGUROS", Item, ESTCOB::estcob23},
        {"DEUDAS POR REASEGUROS", Item, ESTCOB::estcob24},
        {"IMPUESTO A LAS COMPAÑIAS DE SEGUROS", Item, ESTCOB::estcob25},
        {"IMPUESTO AL VALOR AGREGADO", Item, ESTCOB::estcob26},
        {"IRIC", Item, ESTCOB::estcob27},
        {"OTROS COMPROMISOS", Section, ESTCOB::estsub22},
        {"TOTAL   COMPROMISOS EXIGIBLES  ( 2 )", Total, {}, payable},
        {"DIFRERENCIA   ( 1 - 2 )", Total, {}, coverageTotal},
    };
    return lines;
}

std::span<const CoverageLine> lawsuitLines()
{
    static const CoverageLine lines[] = {
        {"DEMANDAS JUDICIALES", Heading},
        {"(a) Juicios en trámite al cierre del mes ant.", Item, ESTCOB::estcobjcom},
        {"(b) Cant. demandas Judic. ingresadas en el mes", Item, ESTCOB::estcobdju},
        {"(c) Juicios terminados en el mes", Item, ESTCOB::estcobjte},
        {"(d) Juicios en trámite al cierre del mes (a+b-c)", Item, {}, pendingLawsuits},
    };
    return lines;
}

Month paltaec(Tables &tables, const Filing &filing, Date day)
{
    // With a report date of 20/06, any day in June gives 20/06, while 15/05 gives 31/05. All days
    // of one month thus lead to the same key.
    const Date date = day.endOfMonth() == filing.reportDate.endOfMonth() ? filing.reportDate : day.endOfMonth();
    Month month = Month().set(filing).set(ESTCOB::estcobfec, date);
    tables.insert(month);
    // Reading back returns a month that was already stored with its own figures, not with the
    // zeros of the new row.
    return tables.find(ESTCOB::iestcob, filing, date).value_or(month);
}

void sumCommitments(Tables &tables, const Filing &filing, Date month)
{
    Amount sum;
    for (const auto &line : tables.rows(ECOTRCOM::iecotrco, filing, month))
        sum += line[ECOTRCOM::estcobocim];
    // A month that isn't stored is left alone, not created.
    if (auto stored = tables.find(ESTCOB::iestcob, filing, month))
        tables.save(stored->set(ESTCOB::estsub22, sum));
}
