// The filing in force, its branches and its version stamp.
#include "appshell/session.h"

#include "rows.h"
#include "workfolder.h"

namespace {

const Date march(31, 3, 2010);
const Filing filing{"A", "0002", march, 0};

TEST(Session, TheLastFilingIsInForceAndEveryCompanyGetsADeliveryAtItsDate)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing earlier{"A", "0001", Date(31, 12, 2009)};
    for (const Filing &data : {earlier, Filing{"A", "0001", Date(30, 6, 2009)}, Filing{"A", "0002", march, 1}})
        add(tables, Row<PARAME>().set(data));
    add(tables, Row<ENTREGAS>().set(Filing{"A", "0001", Date(30, 6, 2009)}).set(ENTREGAS::infulttrf, 4));
    add(tables, Row<ENTREGAS>().set(earlier).set(ENTREGAS::infulttrf, 7));

    Session session;
    pdatemp(tables, session);
    EXPECT_EQ(session.filing, filing);
    EXPECT_EQ(session.company, "Belsamar Compañía de Seguros S.A.");
    const auto lastTransfer = [&](const char *company) {
        const auto delivery = tables.find(ENTREGAS::ientreg1, Filing{"A", company, march});
        return delivery ? (*delivery)[ENTREGAS::infulttrf] : -9;
    };
    EXPECT_EQ(lastTransfer("0001"), 4); // goes on where its earliest delivery stands
    EXPECT_EQ(lastTransfer("0002"), 0);

    add(tables, Row<PARAME>().set(Filing{"M", "9999", Date(31, 3, 2009)}));
    pdatemp(tables, session);
    EXPECT_EQ(session.filing.entityType, "M");
    EXPECT_EQ(session.company, ""); // not in the register
}

TEST(Session, BranchesCountWhileTheyAreAuthorised)
{
    const WorkFolder folder;
    Tables tables(folder);
    enum { Vehicles = 2, Life = 8, PensionLife = 9, Unknown = 77 };
    const struct
    {
        int branch;
        Date from, until;
        Branches expected;
    } cases[] = {
        {Life, {}, {}, {.life = true}},
        {PensionLife, march, march, {.pensionLife = true}},
        {Vehicles, {}, march, {.vehicles = true, .others = true}},
        {Unknown, {}, {}, {.others = true}},
        {Life, march.plusDays(1), {}, {}},
        {Life, {}, march.plusDays(-1), {}},
    };
    for (const auto &[branch, from, until, expected] : cases) {
        clear<RAMASAUT>(tables);
        add(tables, Row<RAMASAUT>()
                        .set(filing)
                        .set(RAMASAUT::parramsec, branch)
                        .set(RAMASAUT::parramfecd, from)
                        .set(RAMASAUT::parramfech, until));
        EXPECT_EQ(pverrama(tables, filing), expected) << branch << " " << from.shown() << " " << until.shown();
        EXPECT_EQ(pverrama(tables, {"A", "0001", march}), Branches());
    }
}

TEST(Session, TheVersionIsStampedOnTheFilingInForceOnly)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing sent{"A", "0002", march, 1};
    add(tables, Row<PARAME>().set(filing).set(PARAME::parver, "3.49"));
    add(tables, Row<PARAME>().set(sent).set(PARAME::parver, "3.49"));
    pactvers(tables, filing, programVersion);
    EXPECT_EQ((*tables.find(PARAME::inotaste, filing))[PARAME::parver], "3.50");
    EXPECT_EQ((*tables.find(PARAME::inotaste, sent))[PARAME::parver], "3.49");
}

} // namespace
