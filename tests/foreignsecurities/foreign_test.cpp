// Foreign securities in their three layouts.
#include "foreignsecurities/foreignsecurities.h"

#include "accountdetail/panels.h"

namespace {

using ForeignSecurities = AtPanel;

struct EarlyForeignSecurities : AtPanel
{
    EarlyForeignSecurities() : AtPanel({31, 3, 2002}) {}
};

TEST(ForeignTypes, DependOnTheDateAndTheAccount)
{
    // Lists the accepted types in the order of the loop. "DPX" is among the candidates to show
    // that a longer name beginning with a valid one isn't taken.
    const auto taken = [](Date date, const char *account) {
        std::string types;
        for (const std::string type : {"DP", "DPX", "EXT1", "EXT2", "EXT3", "VEXBO"})
            types += takesForeignType(date, account, type) ? type + " " : "";
        return types;
    };
    // The last day of the old types; the next two cases are the first day of the new ones.
    EXPECT_EQ(taken({30, 6, 2011}, "1.2.10.8."), "DP VEXBO ");
    EXPECT_EQ(taken({1, 7, 2011}, "1.2.3."), "DP EXT1 EXT2 EXT3 ");
    EXPECT_EQ(taken({1, 7, 2011}, "1.2.10.8."), "EXT1 EXT2 ");
}

TEST_F(ForeignSecurities, TheTotalAddsEachRowInCentsWhateverTheFilter)
{
    // Every row has capital 100, interest 2.50 and a market value of 0.05, so the figure shown
    // tells which of them its type uses: 102.50 for DP, 0.05 for the others.
    const auto security = [&](const char *account, const char *type, const char *name, Date rated) {
        auto row = rowOf<VALEXT3>(account).set(VALEXT3::valextinid, type).set(VALEXT3::valexden, name);
        row.set(VALEXT3::valexmonid, "US").set(VALEXT3::TipCamFec, rated).set(VALEXT3::valexvmmo, Decimal(5, 2));
        add(tables, row.set(VALEXT3::valexcapmo, 100).set(VALEXT3::valexintde, Decimal(250, 2)));
    };
    security("1.2.3.", "DP", "Plazo", filing.reportDate);
    security("1.2.3.", "EXT1", "BONO UNO", filing.reportDate);
    security("1.2.3.", "EXT3", "Bono dos", filing.reportDate);
    // Rated a day before the report date, so its converted value is 0,00.
    security("1.2.3.", "EXT3", "Sin cambio", {30, 3, 2015});
    security("1.2.10.8.", "EXT1", "Previsional", filing.reportDate);
    inPanel(wvalext3, "1.2.3.", [&](WorkWindow &list) {
        EXPECT_EQ(column(list, 6), "102,50 0,05 0,05 0,05");
        // 0.05 at 2.5 is 0.125, rounded to 0.13 in each row. The total is therefore 256.25 + 0.13
        // + 0.13 = 256.51, where adding before rounding would give 256.50.
        EXPECT_EQ(column(list, 7), "256,25 0,13 0,13 0,00");
        auto &type = dynamic_cast<Choice &>(*list.findChild<QComboBox *>());
        EXPECT_EQ(type.currentText(), "Todos");
        dynamic_cast<Entry &>(*list.findChild<QLineEdit *>()).setValue("bono");
        list.refresh();
        EXPECT_EQ(column(list, 1), "BONO UNO Bono dos");
        type.setValue("EXT3");
        list.refresh();
        EXPECT_EQ(column(list, 1), "Bono dos");
        // Only one row is listed by now, but the total is still that of the account.
        EXPECT_TRUE(shows(list, "256,51"));
    });
}

TEST_F(ForeignSecurities, ATermDepositIsTypedAsCapitalAndInterestAndItsKeyCanBeMended)
{
    // The fields that begin the form. Typed again after the first row is saved, they give the same
    // key and so the duplicate message.
    const QString naming = "Plazo\n61\n\nch\n01022015\n\nus\n";
    inPanel(wvalext3, "1.2.3.", [&](WorkWindow &list) {
        EXPECT_EQ(answer(list, "nuevo", {""}), 1); // no type, no form
        answer(list, "nuevo", {"\n", naming + "\n100\n2,5\n\n\n" + naming});
        EXPECT_EQ(told(), Boxes{"Ya existe el registro"});
        answer(list, "QZ_CONFIRM", {"Otro\n\n\n\n\n\n\n\n\n\nAA\n81\n"});
        // The new name is in place and the value is still (100 + 2.5) × 2.5 = 256.25.
        EXPECT_EQ(column(list, 1) + " " + column(list, 3) + " " + column(list, 7), "Otro PM 256,25");
    });
    EXPECT_EQ(told(), Boxes{});
}

TEST_F(ForeignSecurities, APrevisionalOneOfTheSecondTypeIsOneThatWasAuthorised)
{
    inPanel(wvalext3, "1.2.10.8.", [&](WorkWindow &list) {
        EXPECT_EQ(answer(list, "nuevo", {"↓\n", ""}), 2);
        answer(list, "nuevo", {"↓\n", "\n", "\nus\n01022015\nus\n\n10\n8\n\n\n"});
        // The name wasn't typed, nor was the due date checked below: both come with the authorised
        // security that was chosen. The value is 8 × 2.5.
        EXPECT_EQ(column(list, 1) + " " + column(list, 7), "Bono Desarrollo Regional 2022 20,00");
        EXPECT_EQ(tables.find(VALEXT3::ivalex25, filing).value()[VALEXT3::valexfecvt], Date(30, 6, 2022));
        EXPECT_EQ(told(), Boxes{});
        // With no authorised security left there is nothing to choose, and the user is told why.
        clear<VALAUT>(tables);
        EXPECT_EQ(answer(list, "nuevo", {"↓\n"}), 1);
    });
    ASSERT_EQ(user.read.size(), 1);
    EXPECT_TRUE(user.read[0].starts_with("Debe contar con autorización de la KVD"));
}

TEST_F(EarlyForeignSecurities, EachLayoutKeepsItsOwnRows)
{
    inPanel(wvalext, "1.2.3.", [&](WorkWindow &list) {
        EXPECT_EQ(answer(list, "nuevo", {" \n"}), 1);
        answer(list, "nuevo", {"Bono\n", "\nbanco\nde\n\n\n\nus\n\n\n\n10\n\n\n\n\n\n\n\n"});
        // 10 × 2.5.
        EXPECT_EQ(column(list, 1) + " " + column(list, 5) + " " + column(list, 29), "BANCO 25,00 S");
    });
    inPanel(wvalextr, "1.2.3.", [&](WorkWindow &list) {
        answer(list, "nuevo", {"\n", "\nbanco\nde\n01022002\n\nus\n\n3\n1\n"});
        // 3 and 1 together, at 2.5.
        EXPECT_EQ(column(list, 5), "10,00");
    });
    EXPECT_EQ(told(), Boxes{});
    // Both rows lie on the same account, yet each sum holds only those of its own layout.
    EXPECT_EQ(pimpvext(tables, filing, {"1.2.3.", from}), 25);
    EXPECT_EQ(pimpvexm<VALEXTR>(tables, filing, {"1.2.3.", from}), 10);
}

} // namespace
