// Investments in financial institutions, fund shares and monetary instruments, at the keyboard.
#include "institutionsecurities/institutionsecurities.h"

#include "accountdetail/panels.h"

namespace {

using InstitutionSecurities = AtPanel;

// Types holdings into three panels, for institutions, fund shares and monetary instruments, and
// checks the listed values, their totals and the messages. A row that the keyboard wouldn't give
// is added to the table first, and the panel then has to list it or leave it out of the sum.
// Amounts in US are converted at 2.5.
TEST_F(InstitutionSecurities, CertificatesFollowTheDepositsAndEachOpensTheFormOfItsTable)
{
    auto odd = rowOf<VALEMPU>("1.2.4.").set(VALEMPU::OblItrId, "ON-PUERTOS-2020").set(VALEMPU::ValEmpVrMN, 7);
    add(tables, odd.set(VALEMPU::ValEmpAdm, "N"));
    inPanel(wvaliif2, "1.2.4.", [&](WorkWindow &list) {
        EXPECT_EQ(answer(list, "nuevo", {""}), 1);
        answer(list, "nuevo", {"\n", "10\nccte\nCC-1\n01032015\n\n\n\nus\n\n\n\n90\n\n\n"});
        answer(list, "nuevo", {"↓\n", "↓\n", "\n15102014\n\n\n100\n\n\n102\n\n"});
        EXPECT_EQ(told(), Boxes{});
        EXPECT_EQ(column(list, 6), "225,00 7,00 102,00");
        EXPECT_EQ(column(list, 7), "Admitido No admitido Admitido");
        // 90 × 2.5 = 225, with 7 and 102 added.
        EXPECT_TRUE(shows(list, "334,00"));
        list.first();
        // The second row is the one of 7,00 added directly, so the command has to remove it from
        // VALEMPU and leave its neighbours.
        list.next();
        list.command("eliminar");
        EXPECT_EQ(column(list, 6), "225,00 102,00");
    });
}

TEST_F(InstitutionSecurities, AFundIsHeldOnceAndBelongsToItsAdministrator)
{
    inPanel(wcfdosin, "1.2.6.", [&](WorkWindow &list) {
        answer(list, "nuevo", {"\n", "\n\nus\n\n10,01\n\n\n\n3\n2\nvd\n\n5\n\n"});
        EXPECT_EQ(told(), (Boxes{"Ya existe el registro", "No existe Fondos de Inversión."}));
        // 10.01 × 2.5 = 25.025, rounded up to 25.03; the 5 in VD stays as it is.
        EXPECT_EQ(column(list, 3), "25,03 5,00");
        EXPECT_TRUE(shows(list, "30,03"));
    });
}

TEST_F(InstitutionSecurities, TheNextNewHoldingStartsFromTheFundOfTheLast)
{
    inPanel(wcfdosin, "1.2.6.", [&](WorkWindow &list) {
        answer(list, "nuevo", {"↓\n", "\n\nus\n\n10\n\n"});
        EXPECT_EQ(told(), Boxes{});
        // Enter alone accepts the fund already in the form. That it is the one just saved shows in
        // the duplicate message.
        answer(list, "nuevo", {"\n", "\n\n"});
        EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
    });
}

TEST_F(InstitutionSecurities, OnlyMonetaryInstrumentsValuedAtTheReportDateCount)
{
    // Its rate is of an earlier quarter, so its 9 must be missing from the total of 250,00.
    auto stale = rowOf<INSTRREG>("1.2.10.7.").set(INSTRREG::irmmonid, "VD").set(INSTRREG::irmimpmo, 9);
    add(tables, stale.set(INSTRREG::TipCamFec, Date(31, 12, 2014)));
    inPanel(winstrre, "1.2.10.7.", [&](WorkWindow &list) {
        answer(list, "nuevo", {"Letra\n", "\n01022015\n\n\n\neu\nus\n\n100\n\n\n"});
        EXPECT_EQ(user.read.size(), 1); // the euro has no rate
        EXPECT_EQ(column(list, 8), "250,00");
        EXPECT_TRUE(shows(list, "250,00"));
    });
}

} // namespace
