// The coverage state of the quarter's months, and the claims payable to other insurers.
#include "example/books.h"

#include "claimschedules/coverage.h"

namespace example {
namespace {

// The funds and debts of a month in per cent of those at the report date, and its lawsuits.
constexpr struct
{
    // The lawsuits carry over from month to month: 212 pending, 18 filed and 11 ended leave the
    // 219 of February, and 14 more less 16 leave the 217 of March.
    int month, percent, pending, filed, ended;
} months[] = {{1, 94, 212, 18, 11}, {2, 97, 219, 14, 16}, {3, 100, 217, 21, 13}};

constexpr struct
{
    std::string_view name;
    int amount;
} commitments[] = {{"Aportes a la seguridad social", 4120500}, {"Sueldos a pagar", 6815330}};

constexpr struct
{
    std::string_view company;
    int amount;
} payable[] = {{"0002", 1480250}, {"0016", 612900}};

} // namespace

void enterCoverage(Books &books)
{
    for (const auto &is : months) {
        // Scales an amount to the month and rounds to cents only at the end. For January, 33800000
        // becomes 94 per cent of it, 31772000.
        const auto share = [&](const Amount &amount) { return (Fraction(amount) * is.percent / 100).rounded(2); };
        // paltaec supplies the month's row. Its estcobfec is used below for the commitments, so
        // that they carry the same date as the row.
        auto month = paltaec(books.tables, filing, Date(1, is.month, 2015));
        month.set(ESTCOB::estcob11, share(books.amount("1.1.1."))).set(ESTCOB::estcob12, share(33800000));
        month.set(ESTCOB::estcob13, share(books.amount("1.2.1.1."))).set(ESTCOB::estcob14, share(64000000));
        month.set(ESTCOB::estcob21, share(2140600)).set(ESTCOB::estcob22, share(books.amount("2.1.1.1.")));
        month.set(ESTCOB::estcob23, share(books.amount("2.1.2."))).set(ESTCOB::estcob24, share(books.amount("2.1.3.")));
        month.set(ESTCOB::estcob25, share(5310200)).set(ESTCOB::estcob26, share(8960660));
        // The lawsuits are counts of their own for each month and aren't scaled.
        month.set(ESTCOB::estcobjcom, is.pending).set(ESTCOB::estcobdju, is.filed).set(ESTCOB::estcobjte, is.ended);
        books.tables.save(month);
        for (const auto &other : commitments) {
            auto line = Row<ECOTRCOM>().set(filing).set(ECOTRCOM::estcobfec, month[ESTCOB::estcobfec]);
            books.tables.insert(
                line.set(ECOTRCOM::estcobocno, other.name).set(ECOTRCOM::estcobocim, share(other.amount)));
        }
        // Runs once for each month, after the month's row and all its commitments are stored,
        // since it gets just the filing and the date.
        sumCommitments(books.tables, filing, month[ESTCOB::estcobfec]);
    }
    // Claims payable belong to the filing and not to a month, so they are entered once, outside
    // the loop.
    for (const auto &claims : payable) {
        auto row = Row<SINAPAGA>().set(filing).set(SINAPAGA::sptipentco, "A").set(SINAPAGA::spempcod, claims.company);
        books.tables.insert(row.set(SINAPAGA::spimp, claims.amount));
    }
}

} // namespace example
