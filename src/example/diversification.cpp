// The investments by category: what the securities behind the balance add up to, as far as they are admitted.
#include "example/books.h"

#include "foreignsecurities/foreignsecurities.h"
#include "realestate/property.h"
#include "securities/securities.h"

namespace example {
namespace {

// Adds up the stored investments by institution, issuer, trust or fund, keeping accounts under
// 1.2.10. ("S") apart from the others ("N"). Each holding is turned into the key of a summary row,
// and addTo either adds to the row that has this key or inserts it. A last row takes its figures
// from the balance and the properties. The holdings, the properties and the finished balance must
// therefore be there first, and a second run would add the same amounts again.
const char *sideOf(const AnyRow &security)
{
    return security.text(security.table().field("ImpCtaCod")).starts_with("1.2.10.") ? "S" : "N";
}

// Adds an amount to the detail row of this key.
template <class Table>
void addTo(Tables &tables, Row<Table> row, const Field<Table, Decimal> &field, const Amount &amount)
{
    row.set(filing);
    // The key is read from the row over all parts of the table's first tag, so callers must have
    // set each of them, apart from the filing.
    if (auto stored =
            tables.rows(KeyStart({Table::definition, 0}).addFrom(row, int(Table::definition->tags[0].parts.size())))
                .first()) {
        // Only the given field changes, so one row can gather two amounts, as VALXEMIS does for an
        // issuer's shares and obligations.
        stored->setDecimal(field, stored->decimal(field) + amount);
        tables.save(*stored);
    } else {
        tables.insert(row.set(field, amount));
    }
}

// The side picks the field as well as the key. Both deposits of institution 10 under 1.2.4. meet
// in iifimpotr of one row.
void addToInstitution(Tables &tables, int institution, std::string_view side, const Amount &amount,
                      const char *cards = "N")
{
    addTo(
        tables,
        Row<INVXINST>().set(INVXINST::InsId, institution).set(INVXINST::iifprev, side).set(INVXINST::iifemistc, cards),
        side == "S" ? INVXINST::iifimppre : INVXINST::iifimpotr, amount);
}

void enterCompanySecurities(Tables &tables)
{
    for (const auto &held : tables.rows(VALEMPU::ivalemp5, filing)) {
        const auto instrument = tables.find(INSTRUME::iinstrum, held[VALEMPU::OblItrId]);
        // Without its instrument a holding has no issuer to go under, and one that is not admitted
        // does not count.
        if (!instrument || held[VALEMPU::ValEmpAdm] != "S")
            continue;
        const std::string type = held[VALEMPU::valEmpTitI];
        const int issuer = (*instrument)[INSTRUME::ItrIdInsEm];
        const Amount value = held[isShare(type) ? listedShareValue.national : obligationValue.national];
        // The first test that holds decides. A state trust that passes neither of the first two is
        // left out here.
        if (isCertificate(type))
            addToInstitution(tables, issuer, sideOf(held), value);
        else if (isTrust(type))
            addTo(tables,
                  Row<FIDXCONT>()
                      .set(FIDXCONT::ffidinsemi, issuer)
                      .set(FIDXCONT::ffidinsfid, (*instrument)[INSTRUME::ItrIdIns])
                      .set(FIDXCONT::fcprev, sideOf(held)),
                  FIDXCONT::fcimp, value);
        else if (!isStateTrust(type))
            addTo(tables, Row<VALXEMIS>().set(VALXEMIS::ecbid, issuer).set(VALXEMIS::vxeprev, sideOf(held)),
                  isShare(type) ? VALXEMIS::vxeacc : VALXEMIS::vxeobl, value);
    }
}

} // namespace

void enterDiversification(Books &books)
{
    Tables &tables = books.tables;
    enterCompanySecurities(tables);
    for (const auto &held : tables.rows(VALIIF::ivaliif, filing))
        addToInstitution(tables, held[VALIIF::InsId], sideOf(held), held[VALIIF::valiifvrmn]);
    // Card credits go to side "N" whatever their account, and carry "S" in iifemistc where
    // deposits have "N".
    for (const auto &credit : tables.rows(CREDTARJ::icredtar, filing))
        addToInstitution(tables, credit[CREDTARJ::InsId], "N",
                         Valued{CREDTARJ::crtimpnetm, CREDTARJ::crtmonid, CREDTARJ::TipCamFec}.national(tables, credit),
                         "S");
    for (const auto &held : tables.rows(CUOTAPAR::icuotapa, filing)) {
        // takeLike has to bring the rest of the key over from the holding, as only the side is set
        // by hand.
        Row<FINVXADM> row;
        row.takeLike(held);
        addTo(tables, row.set(FINVXADM::fdiprev, sideOf(held)), FINVXADM::fiaimp, held[CUOTAPAR::cfiimpmn]);
    }
    for (const auto &held : tables.rows(VALEXT3::ivalex25, filing)) {
        Row<VEXXEMIS> row;
        row.takeLike(held);
        addTo(tables, row.set(VEXXEMIS::veprev, sideOf(held)), VEXXEMIS::veimp, nationalValue(tables, held));
    }

    // Of the properties in enterProperties, the one marked "N" stays out of this sum.
    Amount properties;
    for (const auto &property : tables.rows(VALINMOB::ivalinmo, filing))
        if (property[VALINMOB::valinmadm] == "S")
            properties += valinmneto(property);

    Row<DIVINVNP> typed;
    tables.insert(typed.set(filing)
                      .set(DIVINVNP::DIPNro, 0)
                      .set(DIVINVNP::dnpvalestu, books.amount("1.2.1."))
                      .set(DIVINVNP::dnpvalbhv, books.amount("1.2.7."))
                      .set(DIVINVNP::dnpvalinm, properties)
                      .set(DIVINVNP::dipvalest, books.amount("1.2.10.1.") + books.amount("1.2.10.7."))
                      .set(DIVINVNP::dipvalbhv, books.amount("1.2.10.2.")));
}

} // namespace example
