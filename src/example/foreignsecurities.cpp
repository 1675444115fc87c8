// What the company holds abroad.
#include "example/books.h"

#include "foreignsecurities/foreignsecurities.h"

namespace example {
namespace {

// Enters what is held abroad, one row for each typed security. The fields common to all are set
// first, then the type decides which pair of amounts is filled: capital and interest for a term
// deposit, nominal and market value for the rest. Each row is added to its account, which takes
// its total from the rows stored so far.
constexpr struct
{
    std::string_view account, type, name;
    int issuer;
    std::string_view country, currency;
    // Written as day, month, year.
    Date acquired, matures;
    int nominal, value; // of a term deposit: its capital, and that with interest
    std::string_view rating;
} securities[] = {
    {"1.2.3.", "DP", "Depósito 7741-02", 61, "CH", "US", {2, 2, 2015}, {3, 8, 2015}, 400000, 401260, "A+"},
    {"1.2.3.",
     "EXT1",
     "Bono Desarrollo Regional 2019",
     60,
     "US",
     "US",
     {14, 5, 2013},
     {30, 9, 2019},
     500000,
     523750,
     "AAA"},
    {"1.2.3.", "EXT3", "Nota Ostrant Global 2018", 61, "DE", "EU", {20, 11, 2014}, {20, 11, 2018}, 250000, 247100, "A"},
    {"1.2.10.8.",
     "EXT2",
     "Bono Desarrollo Regional 2022",
     60,
     "US",
     "US",
     {3, 7, 2012},
     {30, 6, 2022},
     900000,
     961200,
     "AAA"},
};

// One agency stands for all the ratings above; a rating by another would need a column of its own.
constexpr int ratingAgency = 82;

} // namespace

void enterForeignSecurities(Books &books)
{
    for (const auto &security : securities) {
        auto row = Row<VALEXT3>()
                       .set(VALEXT3::valextinid, security.type)
                       .set(VALEXT3::valexden, security.name)
                       .set(VALEXT3::valexemico, security.issuer)
                       .set(VALEXT3::valexpcodi, security.country)
                       .set(VALEXT3::valexmonid, security.currency)
                       .set(VALEXT3::valexfecad, security.acquired)
                       .set(VALEXT3::valexfecvt, security.matures)
                       .set(VALEXT3::valextipva, "PM")
                       .set(VALEXT3::TipCamFec, filing.reportDate)
                       .set(VALEXT3::calcod, security.rating)
                       .set(VALEXT3::calinscod, ratingAgency);
        // The typed value of a deposit includes its interest, so 401260 on a capital of 400000
        // gives 1260.
        if (security.type == termDeposit)
            row.set(VALEXT3::valexcapmo, security.nominal).set(VALEXT3::valexintde, security.value - security.nominal);
        else
            row.set(VALEXT3::valexvnmo, security.nominal).set(VALEXT3::valexvmmo, security.value);
        // No national value is stored with the row; enterDiversification works it out from the
        // currency and the rate date set here.
        books.add(security.account, row);
        books.takeTotal(security.account, pimpvexm<VALEXT3>);
    }
}

} // namespace example
