// The rows that carry a filing.
#include "company/branches.h"
#include "company/company.h"

#include "rows.h"
#include "workfolder.h"

namespace {

// Checks the rules that forms rely on before they touch a filing: which transfer is the last, what
// a form needs and holds, what blocks a delete, and how many branches count. Each test fills a
// work folder of its own and calls the functions directly, without windows. Where two users
// matter, a second Tables on the same folder plays the other one.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

TEST(Company, TheLastTransferIsTheHighestOfItsOwnDelivery)
{
    const WorkFolder folder;
    Tables tables(folder);
    // Same code and date but another entity type: its transfer 5 must not be taken for one of this
    // company.
    add(tables, Row<TRANSFER>().set(Filing{"M", "0001", filing.reportDate, 5}));
    EXPECT_EQ(pobtultt(tables, filing), 0); // no delivery row
    add(tables, Row<ENTREGAS>().set(filing));
    // A delivery without transfers gives -1, while 0 is the answer both without a delivery and
    // with transfer 0 as the last.
    EXPECT_EQ(pobtultt(tables, filing), -1);
    add(tables, Row<TRANSFER>().set(filing));
    auto second = add(tables, Row<TRANSFER>().set(Filing{"A", "0001", filing.reportDate, 1}));
    EXPECT_EQ(pobtultt(tables, filing), 1);
    tables.remove(second);
    EXPECT_EQ(pobtultt(tables, filing), 0);
}

TEST(Company, AFormIsToldWhatItsFilingLacks)
{
    const WorkFolder folder;
    Tables tables(folder);
    FilingInWork work(tables, filing);
    EXPECT_EQ(FilingInWork(tables, {"A", "9999", filing.reportDate}).accept({Need::Company}), "No existe empresas.");
    EXPECT_EQ(work.accept({Need::Company, Need::HeldDelivery}), "No existe Entregas.");
    const auto delivery = add(tables, Row<ENTREGAS>().set(filing));
    // The delivery is there and could be held, but the transfer is missing. The whole request
    // fails, and the hold on the delivery has to be given back.
    EXPECT_EQ(work.accept({Need::HeldDelivery, Need::Transfer}), "No existe Transferencias.");
    EXPECT_TRUE(Tables(folder).tryLock(delivery)); // a refused form holds nothing
    add(tables, Row<TRANSFER>().set(filing));
    EXPECT_EQ(work.accept({Need::HeldDelivery, Need::Transfer, Need::Company}), "");
    Tables other(folder);
    // `work` is still alive and holds the delivery since it was accepted, so the second user is
    // turned away.
    EXPECT_EQ(FilingInWork(other, filing).accept({Need::HeldDelivery}), "Entregas reservado por otro");
}

TEST(Company, OtherDataThanAFormsOwnLinesKeepATransferFromBeingDeleted)
{
    const WorkFolder folder;
    Tables tables(folder);
    add(tables, Row<ENTREGAS>().set(filing));
    add(tables, Row<TRANSFER>().set(filing));
    add(tables, Row<APORTESC>().set(filing).set(APORTESC::NACFch, filing.reportDate));
    EXPECT_EQ(transferInUse(tables, filing), "Eliminacion invalida, hay informacion en AportesCapital ");
    // The third argument names the form's own lines, which are left out of the search because they
    // go together with the transfer.
    EXPECT_EQ(transferInUse(tables, filing, APORTESC::iaporte1), "");

    // Another company's row that names this one as its coinsurer.
    auto account = add(tables, Row<CCTECO>()
                                   .set(Filing{"A", "0002", filing.reportDate, 0})
                                   .set(CCTECO::cccotipent, "A")
                                   .set(CCTECO::cccoempcod, "0001"));
    EXPECT_EQ(transferInUse(tables, filing, APORTESC::iaporte1), "Eliminacion invalida, hay informacion en CCteCO ");
    tables.remove(account);

    add(tables, Row<BALANCE>().set(filing));
    add(tables, Row<PATNETO>().set(filing));
    // One table is named, although a BALANCE row exists as well.
    EXPECT_EQ(transferInUse(tables, filing, APORTESC::iaporte1), "Eliminacion invalida, hay informacion en PatNeto ");
}

TEST(Company, BranchesOfTheCoverComeFromTheRegisterOrFromTheFiling)
{
    const WorkFolder folder;
    Tables tables(folder);
    EXPECT_EQ(pcntrams(tables, filing, BranchesOf::Register), 10); // 12 registered, without the two of life
    const Filing ended{"A", "0012", Date(1, 1, 2006), 0}, ending{"A", "0012", Date(31, 12, 2005), 0};
    // One branch more counts on 31/12/2005 than on the day after, so a branch still counts on its
    // last day.
    EXPECT_EQ(pcntrams(tables, ending, BranchesOf::Register), pcntrams(tables, ended, BranchesOf::Register) + 1);

    const struct
    {
        int branch;
        Date until;
    } declared[] = {{1, {}}, {2, {30, 12, 1899}}, {3, {31, 12, 2099}}, {8, {}}, {77, {}}};
    for (const auto &line : declared)
        add(tables,
            Row<RAMASAUT>().set(filing).set(RAMASAUT::parramsec, line.branch).set(RAMASAUT::parramfech, line.until));
    // Of the five declared lines, which have no end, an end long past or one far ahead, two count.
    // The 10 of the register play no part here.
    EXPECT_EQ(pcntrams(tables, filing, BranchesOf::Filing), 2);
}

} // namespace
