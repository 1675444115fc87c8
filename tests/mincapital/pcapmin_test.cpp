// The computation of the minimum capital, and its windows.
#include "mincapital/insurer.h"
#include "mincapital/windows.h"
#include "screen/desk.h"
#include "screen/form.h"

namespace {

using M = CAPMIN;

// Computes the minimum capital of the sample insurer from its tables and checks the stored row and
// the message. Each test changes the insurer's data, runs the computation through stop() or
// directly, and reads the outcome with row() and stored(). A refused run must not leave an earlier
// result standing, so several tests run first with good data and then break it step by step. The
// window where basic capitals are typed is tested at the end.
class Capital : public AtDesk
{
protected:
    // Why the run stops; "" when it doesn't.
    std::string stop()
    {
        const bool computed = showMinimumCapital(desk, filing);
        const Boxes boxes = told();
        // A finished run also shows one box, with the result; its text is dropped here.
        EXPECT_EQ(boxes.size(), 1u);
        return computed ? "" : boxes.at(0);
    }
    // Empty when the last run left no result. It is looked up through other, while the tests make
    // their changes through tables.
    std::optional<Row<M>> row() { return other.find(M::icapmin, filing); }
    std::string stored(const Field<M, Decimal> &field) { return row().value()[field].stored(2); }
    // Throws if the row isn't there, so that a test can't pass by dropping nothing.
    template <class Table> void drop(std::optional<Row<Table>> row) { tables.remove(row.value()); }

    Insurer insurer{tables};
    // Refers into the insurer and so has to be declared after it.
    const Filing &filing = insurer.filing;
};

TEST_F(Capital, EveryFigureOfAnInsurerWithBothGroups)
{
    EXPECT_TRUE(showMinimumCapital(desk, filing));
    // Each group counts with the larger of margin and basic capital: 1,413,333.33 + 1,500,000. The
    // box leaves out the decimals.
    EXPECT_EQ(told(), Boxes{"Capital Mínimo calculado = 2913333"});
    // The general margin by premiums is 1,800,000 + 320,000 on 12,000,000, two thirds retained:
    // 1,413,333.33. It exceeds the basic capital of 1,000,000 and two sixths for the further
    // branches. By claims it would be 548,888.89.
    const std::pair<Field<M, Decimal>, const char *> figures[] = {
        {M::cmix1, "9000000.00"},      {M::cmiy1, "3000000.00"},      {M::cmix2, "1200000.00"},
        {M::cmiy2, "100000.00"},       {M::cmix2bis, "1000000.00"},   {M::cmiy2bis, "700000.00"},
        {M::cmitc4g1, "12000000.00"},  {M::cmitc4g2, "3000000.00"},   {M::cmitot8, "8450.00"},
        {M::cmit5g1, "548888.89"},     {M::cmit5g2, "56333.33"},      {M::cmit5g2bis, "1500000.00"},
        {M::cmit2g1, "1413333.33"},    {M::cmit2g2, "270000.00"},     {M::cmit2g2bis, "270000.00"},
        {M::cmig1, "1413333.33"},      {M::cmig2, "1500000.00"},      {M::cmirpcomg1, "1500000.00"},
        {M::cmirpcomg2, "300000.00"},  {M::cmirpfing1, "2000000.00"}, {M::cmirpfing2, "400000.00"},
        {M::cmicbas1ra, "1000000.00"}, {M::cmicbasra, "0.00"},        {M::cmicbasg1, "1333333.33"},
        {M::cmicbasg2, "1500000.00"},  {M::cmicapmin, "2913333.33"},
    };
    for (const auto &[field, figure] : figures)
        EXPECT_EQ(stored(field), figure) << field.index;

    insurer.authorise({1}); // nothing of life survives, and its tables aren't asked for
    // A claim five months back leaves a gap after it, which would stop the run if this table were
    // still read.
    insurer.claims("V", 5, 1);
    EXPECT_EQ(stop(), "");
    EXPECT_EQ(row().value()[M::cmiciavid], "N");
    for (const auto &field : {M::cmix2, M::cmitc4g2, M::cmirpfing2, M::cmit2g2, M::cmig2})
        EXPECT_EQ(stored(field), "0.00");
    // The margin again, as the basic capital of one branch is only 1,000,000.
    EXPECT_EQ(pobtcapm(tables, filing), Amount(141333333, 2));
}

TEST_F(Capital, AReinsurerNeedsTenBasicCapitals)
{
    auto company = *tables.find(EMPRESAS::iempresa, "A", "0001");
    tables.save(company.set(EMPRESAS::emprea, "S"));
    EXPECT_EQ(stop(), "");
    // Ten times the 1,000,000 that the insurer's constructor sets; the margins stay below that.
    EXPECT_EQ(stored(M::cmicapmin), "10000000.00");
    EXPECT_EQ(stored(M::cmicbasra), "10000000.00");
    EXPECT_EQ(stored(M::cmig1), "0.00");
}

TEST_F(Capital, OnlyBranchesInForceCount)
{
    const Date day = filing.reportDate;
    const std::string none =
        "Error: la empresa tiene que tener al menos una rama autorizada por la KVN vigente al 3/2015";
    // In force on a single day, the report date: both ends count.
    insurer.authorise({1}, day, day);
    EXPECT_EQ(stop(), "");
    insurer.authorise({1}, {}, day.plusDays(-1));
    EXPECT_EQ(stop(), none);
    // The result of the first run is gone too.
    EXPECT_FALSE(row());
    insurer.authorise({1}, day.plusDays(1));
    EXPECT_EQ(stop(), none);
    // Neither 77 nor a branch whose ramcapmin is "N" counts, so none is left.
    insurer.authorise({1, 77});
    auto branch = *tables.find(RAMAS::iramas, 1);
    tables.save(branch.set(RAMAS::ramcapmin, "N"));
    EXPECT_EQ(stop(), none);
}

TEST_F(Capital, TheBasicCapitalIsThatOfTheLastQuarterEnded)
{
    const Insurer february(tables, "0002", Date(28, 2, 2015)), may(tables, "0002", Date(31, 5, 2015));
    // Must follow the two insurers. With no row left, the message names the month that was looked
    // for: February falls back to December, May to March.
    clear<CAPBAS>(tables);
    for (const Filing &of : {filing, february.filing, may.filing})
        EXPECT_FALSE(showMinimumCapital(desk, of));
    const std::string missing = "Falta información sobre el Capital Básico del mes ";
    EXPECT_EQ(told(), (Boxes{missing + "3/2015", missing + "12/2014", missing + "3/2015"}));
}

TEST_F(Capital, ThePeriodsAreOfTwelveAndThirtySixAdjustedMonths)
{
    // Month 0 is already the insurer's. The loop goes one month past either end of the longer
    // period, and those outer rows must not count.
    for (int before = -1; before <= 37; ++before) {
        if (before != 0) {
            insurer.premiums("G", before, 10);
            insurer.claims("G", before, 10, 1);
        }
    }
    // April 2014, eleven months back and so the oldest of the twelve. At 75 its 10 becomes 10 ×
    // 100 / 75 = 13.33.
    auto index = *tables.find(COEFICIE::icoefici, 2014, 4, 4);
    tables.save(index.set(COEFICIE::coefval, 75));
    EXPECT_EQ(stop(), "");
    // Ten months of 10 and one of 13.33 are added.
    EXPECT_EQ(stored(M::cmitc4g1), "12000113.33");
    // Over 36 months, 34 of 10 and one of 13.33.
    EXPECT_EQ(stored(M::cmix1), "9000353.33");
    EXPECT_EQ(stored(M::cmiy1), "3000035.33");
}

TEST_F(Capital, AMissingMonthOrCoefficientLeavesNoResult)
{
    insurer.claims("R", 4, 1);
    EXPECT_EQ(stop(), ""); // that table may have gaps
    // The month of the claim just added, so its coefficient is needed. From here on each fault
    // stays while the next is added, and the later one is reported first: coefficients are checked
    // after gaps, and the report month before both.
    drop(tables.find(COEFICIE::icoefici, 2014, 11, 4));
    EXPECT_EQ(stop(), "Falta el coeficiente de ajuste del mes 11/2014");
    EXPECT_FALSE(row());
    drop(tables.find(COEFICIE::icoefici, 2015, 3, 4));
    EXPECT_EQ(stop(), "Falta el coeficiente de ajuste del mes 3/2015");
    insurer.claims("G", 3, 1);
    // January and February are both missing; the earlier is named.
    EXPECT_EQ(stop(), "Falta información sobre el mes 1/2015 en el cuadro I.4.i)");
    clear<SOLVSIN1>(tables);
    EXPECT_EQ(stop(), "No ingresó información del mes 3/2015 en el cuadro I.4.i)");
    // Another month doesn't make up for the report month.
    insurer.claims("G", 1, 1);
    EXPECT_EQ(stop(), "No ingresó información del mes 3/2015 en el cuadro I.4.i)");
}

TEST_F(Capital, AGapInThePremiumsLeavesTheClaimsOnly)
{
    EXPECT_EQ(stop(), "");
    insurer.premiums("V", 2, 1);
    EXPECT_EQ(stop(), "Falta información sobre el mes 2/2015 en el cuadro I.3.ii)");
    // The claims are stored before the premiums are looked at, so they survive the stop. What
    // depends on premiums is zero and not the figure of the first run.
    EXPECT_EQ(stored(M::cmix1), "9000000.00");
    EXPECT_EQ(stored(M::cmitc4g1), "0.00");
    EXPECT_EQ(stored(M::cmicapmin), "0.00");
}

TEST_F(Capital, ACancelAtAnyStepLeavesNoNewFigure)
{
    struct Impatient : Progress
    {
        // Steps still allowed before the cancel. Once below zero it throws no more.
        int steps = 0;
        void step() override
        {
            if (steps-- == 0)
                throw Cancelled();
        }
    } progress;
    // Works on the same folder but reports its steps to the impatient progress.
    Tables cancelling(folder, progress);
    int cancels = 0;
    // Cancels at the first step, then at the second and so on, until a run has fewer steps than
    // allowed and finishes.
    for (;; ++cancels) {
        progress.steps = cancels;
        try {
            pcapmin(cancelling, filing);
            break;
        } catch (const Cancelled &) {
            EXPECT_FALSE(row()) << cancels;
        }
    }
    // Guards against a run that hardly reports steps, which would leave the loop with nothing to
    // show.
    EXPECT_GT(cancels, 10);
    EXPECT_EQ(stored(M::cmicapmin), "2913333.33");
}

TEST_F(Capital, VersionsOfAnAccountCountUntilTheyEnd)
{
    // Enters a balance, and an entry in PLANCTA only where an end is given, be it an empty date.
    const auto version = [&](const char *account, Date from, std::optional<Date> until, int amount) {
        insurer.enter(account, amount, from);
        auto entry = Row<PLANCTA>().set(PLANCTA::basctacod, account).set(PLANCTA::basctafecd, from);
        if (until)
            add(tables, entry.set(PLANCTA::basctafech, *until));
    };
    for (const char *account : {"14.1.", "2.2.3.1."}) {
        // Each amount has its own decimal place, so the sums below show which versions counted.
        // Only this one does, ending on the report date itself: 10 ended a day earlier, 100 has an
        // empty end and 1000 no entry in PLANCTA.
        version(account, Date(1, 1, 2001), filing.reportDate, 1);
        version(account, Date(1, 1, 2002), filing.reportDate.plusDays(-1), 10);
        version(account, Date(1, 1, 2003), Date(), 100);
        version(account, Date(1, 1, 2004), {}, 1000);
    }
    // For the insured sums the version replaces the insurer's 1,000,000, whereas the reserve adds
    // it to the 200,000.
    EXPECT_EQ(ptotal8(tables, filing).insured, 1);
    EXPECT_EQ(ptotal8(tables, filing).reserve, 200'001);
}

TEST_F(AtDesk, TheBasicCapitalIsTypedForAMonthThatExists)
{
    clear<CAPBAS>(tables);
    tcapbas(desk);
    Form &form = opened<Form>();
    // Month 13 is refused and the cursor stays in the field, so the 3 typed next is the month.
    User::type("2031\n13\n");
    EXPECT_EQ(told(), Boxes{"Campo Mes del Balance fuera del rango"});
    User::type("3\n1.234,5\n60\n");
    const auto row = other.find(CAPBAS::icapbas, 2031, 3);
    ASSERT_TRUE(row);
    // The point groups thousands and the comma begins the decimals: 1234.5.
    EXPECT_EQ((*row)[CAPBAS::capbasimp], Amount(12345, 1));
    EXPECT_EQ((*row)[CAPBAS::capbasadip], 60);
    // The month is empty again, hence out of range.
    form.confirm(); // cleared for the next row
    EXPECT_EQ(told(), Boxes{"Campo Mes del Balance fuera del rango"});
    form.close();
}

} // namespace
