// Premiums by branch and currency, at the keyboard.
#include "premiumschedules/premiumschedules.h"

#include "screen/atlines.h"

namespace {

// A fixture whose only rate is the euro's, 38.12345, written as 3812345 with five decimals. Other
// currencies of the list can thus be chosen by name but fail for want of a rate.
class PremiumsByCurrency : public AtLines
{
protected:
    PremiumsByCurrency()
    {
        clear<TIPOCAMB>(tables);
        add(tables, Row<TIPOCAMB>()
                        .set(TIPOCAMB::MonId, "EU")
                        .set(TIPOCAMB::TipCamFec, filing.reportDate)
                        .set(TIPOCAMB::TipCamImp, {3812345, 5}));
    }
    void use(const std::function<void(HeaderForm &)> &work)
    {
        inForm([](Window &opener, const Filing &of) { tprimxmo(opener, of, "P"); }, work);
    }
};

TEST_F(PremiumsByCurrency, BranchAndCurrencyAreChosenByTheirNames)
{
    use([&](HeaderForm &form) {
        EXPECT_EQ(stamp(), -1);
        EXPECT_FALSE(heldByUser(*other.find(TRANSFER::ibalance, filing))); // others work below it too
        EXPECT_FALSE(heldByUser(*other.find(ENTREGAS::ientreg1, filing)));
        User::type("\tl\t"); // the empty line is passed freely, but its key needs a branch
        User::type("t\t\te\t1234,56\nt\t\t");
        EXPECT_EQ(told(), (Boxes{"No existe Ramas.", "No existe TipoCamb.", "No existe Monedas."}));
        // 1,234.56 times 38.12345 is 47,065.686, shown rounded to two decimals.
        EXPECT_EQ(line(form, 0), "Transporte|Euro|38,12345|1234,56|47.065,69");
    });
    // The names typed are stored as codes: 6 for Transporte and EU for Euro.
    EXPECT_EQ(other.find(PRIMXMON::iprimxmo, filing, "P", 6, "EU").value()[PRIMXMON::TipCamFec], filing.reportDate);
    EXPECT_EQ(stamp(), 0);
}

TEST_F(PremiumsByCurrency, ABlankBelongsToTheNameThatIsSought)
{
    use([&](HeaderForm &form) {
        // "vida" alone settles on Vida. The blank and the p narrow the search to Vida Previsional,
        // so a blank must not end the entry.
        User::type("vida\ne\n1\nvida p\ne\n2\n");
        EXPECT_EQ(line(form, 0), "Vida|Euro|38,12345|1,00|38,12");
        EXPECT_EQ(line(form, 1), "Vida Previsional|Euro|38,12345|2,00|76,25");
    });
}

TEST_F(PremiumsByCurrency, ALineKeepsACodeThatHasLeftItsTable)
{
    // Branch 1 is in its table and 77 isn't. Both rows are in VD, which counts as 1 though its
    // rates were cleared.
    for (const int branch : {1, 77})
        add(tables, Row<PRIMXMON>()
                        .set(filing)
                        .set(PRIMXMON::impcon, "P")
                        .set(PRIMXMON::RamSec, branch)
                        .set(PRIMXMON::MonId, "VD"));
    use([&](HeaderForm &form) {
        press(Qt::Key_Down);
        press(Qt::Key_F2);
        User::type("\t");
        // Without a name to show, the code itself stands in the column and passes when the cursor
        // leaves it.
        EXPECT_EQ(line(form, 1), "77|Peso Valdoriano|1,00000|0,00|0,00");
        // Removes the line with the cursor, the second, so 77 goes and 1 stays.
        form.remove();
    });
    EXPECT_TRUE(other.find(PRIMXMON::iprimxm2, 1));
    EXPECT_FALSE(other.find(PRIMXMON::iprimxm2, 77));
}

} // namespace
