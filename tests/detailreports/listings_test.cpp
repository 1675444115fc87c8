// The listings of chapters III.4 and III.5.
#include "detailreports/detailreports.h"

#include "detailreports/holdings.h"
#include "report/printed.h"
#include "rows.h"
#include "statesecurities/values.h"
#include "workfolder.h"

namespace {

// Stores or builds a few holdings, prints a listing and compares an outline of its lines, so that
// order, page ends and sums are checked together. Some tests hand ready-made holdings to
// printHoldings(); the others fill tables and call a report, which has to choose the rows and
// convert them itself. The outline is taken from the newest document, which lets a test print
// again and again into the same output. Amounts are mostly small or powers of ten, so that a total
// tells which rows went into it.
class Listings : public testing::Test
{
protected:
    // The lines of the last report that begin with one of these words, in order, each with its last figure.
    std::string outline(std::initializer_list<std::string_view> words) const
    {
        std::string all;
        // back() needs a document, so a report must have been printed before.
        const Document &document = printed.documents.back();
        for (const Page &page : document.pages) {
            for (const auto &text : page.texts) {
                if (std::ranges::none_of(words, [&](auto word) { return text.text.starts_with(word); }))
                    continue;
                // The last figure is the text furthest to the right on the same baseline. A text
                // that stands alone is its own last one: a footnote "(*)" comes out as "(*) (*)".
                const Page::Text *last = &text;
                for (const auto &other : page.texts)
                    if (other.baseline == text.baseline && other.left > last->left)
                        last = &other;
                all += text.text + " " + last->text + "; ";
            }
            // The loop goes by reference, so the address tells whether this is the last page. The
            // bar shows a test where a page ended.
            if (&page != &document.pages.back())
                all += "| ";
        }
        return all;
    }
    std::string totals() const { return outline({"TOTAL", "Valores "}); }

    template <class Table> Row<Table> on(const char *account) const
    {
        // Works for tables that have both account fields. The start date is the same for all these
        // rows, as it is part of what names an account.
        return Row<Table>().set(filing).set(Table::ImpCtaCod, account).set(Table::ImpCtaFecD, Date(1, 1, 1996));
    }

    void setRate(Date day, int rate)
    {
        // The old rate goes first, so a test that moves through several dates has one rate at a
        // time.
        clear<TIPOCAMB>(tables);
        auto row = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, day);
        add(tables, row.set(TIPOCAMB::TipCamImp, rate));
    }

    // Each is worth 1 in its currency and 100 in the national one.
    static Holding held(const char *admitted, const char *currency, int rate = 1)
    {
        // The first text begins with "#" so that outline() can pick out the lines of holdings, and
        // goes on with the flag and the currency, which shows their order.
        return {{std::string("#") + admitted + currency, 1, 100}, 1, 100, admitted, currency, rate};
    }

    Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    const WorkFolder folder;
    Tables tables{folder};
    Printed printed;
    Holdings plain{.document = "Prueba", .columns = {texts("A", 100), {"B"}, {"C"}}, .depth = 0};
};

TEST_F(Listings, TheAdmittedComeFirstAndEachGroupIsConvertedAtItsOwnLastRate)
{
    plain.lineHeight = 20;
    const std::vector holdings{held("N", "X2", 7), held("S", "X2", 2), held("S", "X1"), held("S", "X2", 3)};
    printHoldings(tables, printed, filing, plain, holdings);
    // The input is out of order on purpose. Admitted "X2" has the rates 2 and 3: the group is
    // worth (1 + 1) * 3 = 6, not 1 * 2 + 1 * 3 = 5.
    EXPECT_EQ(outline({"#", "TOTAL", "Valores "}),
              "#SX1 100,00; TOTAL  1,00; #SX2 100,00; #SX2 100,00; TOTAL  6,00; Valores Admitidos 300,00; "
              "#NX2 100,00; TOTAL  7,00; Valores No Admitidos 100,00; TOTALES 400,00; ");

    plain.groups = Holdings::Groups::AcrossAdmitted;
    printHoldings(tables, printed, filing, plain, holdings);
    // A currency group now runs on across the flag, so the three holdings in "X2" end with the
    // rate 7 of the one not admitted: 3 * 7 = 21. The sums by flag stay as they were.
    EXPECT_EQ(totals(),
              "TOTAL  1,00; Valores Admitidos 300,00; TOTAL  21,00; Valores No Admitidos 100,00; TOTALES 400,00; ");
}

TEST_F(Listings, TheTotalsStandEvenWithoutHoldingsOfTheirKind)
{
    plain.groups = Holdings::Groups::None;
    // Without groups there is no total by currency. A blank flag counts as not admitted and is
    // listed after "N", although it is handed over first.
    const std::pair<std::vector<Holding>, const char *> cases[] = {
        {{}, "Valores Admitidos 0,00; Valores No Admitidos 0,00; TOTALES 0,00; "},
        {{held("", ""), held("N", "")},
         "Valores Admitidos 0,00; #N 100,00; # 100,00; Valores No Admitidos 200,00; TOTALES 200,00; "},
    };
    for (const auto &[holdings, expected] : cases) {
        printHoldings(tables, printed, filing, plain, holdings);
        EXPECT_EQ(outline({"#", "TOTAL", "Valores "}), expected);
    }
}

TEST_F(Listings, APageOfFundSharesEndsAfterTenAndPrevisionalOnesAreLeftOut)
{
    // Fund n is worth n. The twelfth is on a previsional account, so the total has to be 1 + ... +
    // 11 = 66 and not 78.
    for (int fund = 1; fund <= 12; ++fund)
        add(tables, on<CUOTAPAR>(fund < 12 ? "1.2.6." : "1.2.10.4.3.")
                        .set(CUOTAPAR::FdIId, 900 + fund)
                        .set(CUOTAPAR::cfimonid, "VD")
                        .set(CUOTAPAR::cfiimpmn, fund)
                        .set(CUOTAPAR::cfiadm, "S"));
    riii4viv(tables, printed, filing);
    // The bar between 10,00 and 11,00 is the page end after the tenth fund.
    EXPECT_EQ(outline({"10,00", "11,00", "TOTAL"}), "10,00 10,00; | 11,00 11,00; TOTALES 66,00; ");
}

TEST_F(Listings, StateSecuritiesAddUpToTheirPanelsWhateverTheirFlags)
{
    int nominal = 1;
    // nominal is multiplied before it is stored: 10, 100 and 1000, worth 20, 200 and 2000 at the
    // rate 2.
    for (const auto &[account, admitted] : {std::pair("1.2.1.1.", "S"), {"1.2.1.99.", ""}, {"1.2.10.1.1.", "S"}}) {
        auto row = on<VALESTVD>(account).set(VALESTVD::valestadm, admitted).set(VALESTVD::valestvalt, "VE");
        add(tables, row.set(VALESTVD::valestvnom, nominal *= 10).set(VALESTVD::valesttc, 2));
    }
    add(tables, on<VALEMPU>("1.2.1.99.").set(VALEMPU::ValEmpAdm, "S").set(VALEMPU::ValEmpVrMN, 3));
    riii4i(tables, printed, filing, "1.2.1. ");
    // 20 + 3 are admitted, and the blank flag puts 200 with the others. The 2000 is missing
    // because "1.2.10.1.1." does not belong to "1.2.1.".
    EXPECT_EQ(totals(), "Valores Admitidos 23,00; Valores No Admitidos 200,00; TOTAL 223,00; ");
    // The panel of "1.2.1.99." adds both tables, 200 + 3, whatever the flags say.
    EXPECT_EQ(pimpvale(tables, filing, {"1.2.1.99.", {1, 1, 1996}}), Amount(203));
}

TEST_F(Listings, CompanySecuritiesAreChosenByAccountAndDateAndShowTheValueOfTheirKind)
{
    const struct
    {
        const char *company;
        Date date;
        const char *total;
    } cases[] = {
        {"0002", {31, 12, 2002}, "101,00"}, {"0001", {31, 12, 2002}, "1.101,00"}, {"0001", {31, 3, 2003}, "1.001,00"}};
    // Every case is a filing of its own, so the rows stored for the case before do not add up with
    // the new ones.
    for (const auto &test : cases) {
        filing = {"A", test.company, test.date, 0};
        // The kind "A" is listed with the 1 in AccVRMN; a 5 in the total would mean that the wrong
        // value was read.
        add(tables,
            on<VALEMPU>("1.2.2.1.").set(VALEMPU::valEmpTitI, "A").set(VALEMPU::AccVRMN, 1).set(VALEMPU::ValEmpVrMN, 5));
        add(tables, on<VALEMPU>("1.2.2.2.").set(VALEMPU::ValENCVRMN, 100));
        add(tables, on<VALEMPU>("1.2.2.2.2.").set(VALEMPU::ValENCVRMN, 1000));
        add(tables, on<VALEMPU>("1.2.4.").set(VALEMPU::ValEmpVrMN, 20));
        rvalempu(tables, printed, filing, "N");
        // The 100 is on "1.2.2.2." and the 1000 on "1.2.2.2.2.": company 0002 lists the former,
        // company 0001 both at the end of 2002 and the latter alone in March 2003.
        EXPECT_EQ(outline({"TOTALES"}), "TOTALES " + std::string(test.total) + "; ");
    }
    // Both reports run on the last filing, company 0001 in March 2003, where the 20 on "1.2.4."
    // belongs to rvaliif2 and rvaliif finds nothing.
    rvaliif2(tables, printed, filing, "N");
    EXPECT_EQ(outline({"TOTALES"}), "TOTALES 20,00; ");
    rvaliif(tables, printed, filing, "N");
    EXPECT_EQ(outline({"TOTALES"}), "TOTALES 0,00; ");
}

TEST_F(Listings, ForeignSecuritiesComeFromTheTableOfTheirPanel)
{
    const struct
    {
        const char *company;
        Date date;
        const char *total;
    } cases[] = {{"0002", {29, 6, 2002}, "2,00"},
                 {"0001", {29, 6, 2002}, "20,00"},
                 {"0002", {30, 6, 2002}, "20,00"},
                 {"0002", {30, 6, 2003}, "200,00"}};
    // At the rate 2 the totals name their table: 2 is VALEXT, 20 is VALEXTR and 200 is VALEXT3.
    // Company 0001 is on the second table a day before 0002 gets there.
    for (const auto &test : cases) {
        filing = {"A", test.company, test.date, 0};
        setRate(test.date, 2);
        add(tables, on<VALEXT>("1.2.3.")
                        .set(VALEXT::valextmoni, "US")
                        .set(VALEXT::TipCamFec, test.date)
                        .set(VALEXT::valextvmmo, 1));
        // VALEXTR and VALEXT3 share these field names, so one lambda serves both; VALEXT has
        // others and is filled by hand above.
        const auto hold = [&]<class Table>(Row<Table> row, int value) {
            add(tables, row.set(Table::valexmonid, "US").set(Table::TipCamFec, test.date).set(Table::valexvmmo, value));
        };
        hold(on<VALEXTR>("1.2.3."), 10);
        hold(on<VALEXT3>("1.2.3."), 100);
        hold(on<VALEXT3>("1.2.10.8."), 400);
        pvalextx(tables, printed, filing, "N");
        EXPECT_EQ(outline({"TOTALES"}), "TOTALES " + std::string(test.total) + "; ");
        pvalextx(tables, printed, filing, "S");
        // The previsional side comes from VALEXT3 in all four cases: 400 * 2.
        EXPECT_EQ(outline({"TOTALES"}), "TOTALES 800,00; ");
    }
}

TEST_F(Listings, TheFootnoteStandsOnThePageOfTheTotals)
{
    plain.footnote = "(*)";
    // Prints with 0 to 14 holdings, so that the totals fall at different heights of the page, also
    // close to its end. If the footnote went to the next page, a bar would stand before it.
    for (std::vector<Holding> holdings; holdings.size() < 15; holdings.push_back(held("S", "X1"))) {
        printHoldings(tables, printed, filing, plain, holdings);
        EXPECT_TRUE(outline({"TOTALES", "(*)"}).ends_with(",00; (*) (*); ")) << holdings.size();
    }
}

TEST_F(Listings, AnAppraisalOfMoreThan730DaysIsMarked)
{
    setRate(filing.reportDate, 3);
    auto property = Row<VALINMOB>().set(filing).set(VALINMOB::valinmadm, "S").set(VALINMOB::valinmresm, 10);
    property.set(VALINMOB::valinmmoni, "US").set(VALINMOB::TipCamFec, filing.reportDate);
    // Exactly 730 days are still within the limit. add() returns the stored row, which is kept so
    // that save() below changes this one and adds no second property.
    property = add(tables, property.set(VALINMOB::valinmfect, filing.reportDate.plusDays(-730)));
    rvalinm3(tables, printed, filing);
    // "(*)" is among the words, so this also proves that the footnote is absent. The total is 10 *
    // 3.
    EXPECT_EQ(outline({"US ", "(*)", "TOTALES"}), "US 10,00 US 10,00; TOTALES $ 30,00; ");
    // One day more, and both the mark beside the amounts and the footnote must appear.
    tables.save(property.set(VALINMOB::valinmfect, filing.reportDate.plusDays(-731)));
    rvalinm3(tables, printed, filing);
    EXPECT_EQ(outline({"US "}), "US 10,00 (*) US 10,00 (*); ");
    EXPECT_NE(outline({"(*) - La tasación del inmueble tiene más de dos años"}), "");
}

} // namespace
