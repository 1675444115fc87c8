// The current accounts with coinsurers and reinsurers, and the credits with card issuers.
#include "example/books.h"

#include "cededreinsurance/ceded.h"
#include "tables/wholefile.h"

namespace example {
namespace {

// An account valued at the report date, with its amounts in the order of its kind.
template <class Table> Row<Table> account(const AccountKind &kind, const char *currency, std::vector<int> amounts)
{
    // Amounts go by position into kind.items, so their order must be that of the kind and there
    // can't be more of them than items. There must be at least one, as the first is looked at
    // below.
    Row<Table> row;
    row.setText(kind.currency, currency);
    row.setDate(kind.rateDay, filing.reportDate);
    // A first amount of zero marks the account as new.
    row.setText(kind.isNew, amounts.front() == 0 ? "S" : "N");
    // A shorter list is allowed and leaves the remaining items unset.
    for (std::size_t i = 0; i < amounts.size(); ++i)
        row.setDecimal(kind.items[i].field, amounts[i]);
    return row;
}

// The line takes its key from the account's row, so that row must be complete when it is passed.
// The callers pass what their add returns, which is stored by then.
template <class Line> void addConcept(Books &books, const AccountKind &kind, const AnyRow &to, Line line, int amount)
{
    line.takeLike(to);
    line.setDecimal(kind.conceptAmount, amount);
    books.tables.insert(line);
}

void enterCoinsurance(Books &books)
{
    const auto add = [&](const char *code, const char *company, const char *currency, std::vector<int> amounts) {
        auto row = account<CCTECO>(coinsurance, currency, amounts);
        return books.add(code, row.set(CCTECO::cccotipent, "A").set(CCTECO::cccoempcod, company));
    };
    addConcept(books, coinsurance, add("1.3.2.", "0002", "VD", {1840200, -1210000, 2265400, -918300}),
               Row<CCTECO1>().set(CCTECO1::cccootrsec, 1).set(CCTECO1::cccootrdes, "Gastos de administración"),
               -113270);
    // The first two amounts are zero, so this account is marked as new.
    add("1.3.2.", "0012", "US", {0, 0, 48500, -12750});
    add("2.1.2.", "0002", "VD", {960400, -960400, 1733900, -402100});
    // Totals are taken after the last row of each account, so that "1.3.2." covers both of its
    // companies.
    books.takeTotal("1.3.2.", coinsuranceTotal);
    books.takeTotal("2.1.2.", coinsuranceTotal);
}

void enterActiveReinsurance(Books &books)
{
    auto row = account<CTCTERA>(activeReinsurance, "US", {21400, -21400, 64800, 0, -14250, -18900});
    books.add("1.3.3.", row.set(CTCTERA::ccranro, 1).set(CTCTERA::ccraempced, "Seguros del Altiplano S.A."));
    books.takeTotal("1.3.3.", activeReinsuranceTotal);
}

void enterCardCredits(Books &books)
{
    // Only the first pair needs its type written out, and the second follows from it. Dividing by
    // 100 before multiplying is exact here because both amounts are multiples of 100: 6412500
    // gives 1410750.
    for (const auto &[issuer, net] : {std::pair(20, 6412500), {21, 2874000}}) {
        auto row = Row<CREDTARJ>().set(CREDTARJ::InsId, issuer).set(CREDTARJ::crtmonid, "VD");
        row.set(CREDTARJ::crtimpnetm, net).set(CREDTARJ::crtimpivam, net / 100 * 22);
        books.add("1.3.8.", row.set(CREDTARJ::TipCamFec, filing.reportDate));
    }
    books.takeTotal("1.3.8.", pimpctmn);
}

// A page with one line of plain letters. The toolkit writes none in a program without windows.
std::string pdfSaying(const std::string &line)
{
    // The text goes between parentheses as it is, so it must not contain parentheses or
    // backslashes, which have a meaning there.
    const std::string drawing = "BT /F 14 Tf 72 760 Td (" + line + ") Tj ET";
    // An object's number is its place in this array, counted from 1, and references such as "4 0
    // R" rely on it. Moving or adding an object means changing them, and the 6 in the table and
    // trailer, which counts these five and the free entry 0.
    const std::string objects[] = {
        "<< /Type /Catalog /Pages 2 0 R >>",
        "<< /Type /Pages /Kids [3 0 R] /Count 1 /MediaBox [0 0 595 842] >>",
        "<< /Type /Page /Parent 2 0 R /Contents 4 0 R /Resources << /Font << /F 5 0 R >> >> >>",
        "<< /Length " + std::to_string(drawing.size()) + " >>\nstream\n" + drawing + "\nendstream",
        "<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>",
    };
    std::string file = "%PDF-1.4\n", places = "xref\n0 6\n0000000000 65535 f \n";
    for (int number = 0; const std::string &object : objects) {
        // The offset is taken before the object is appended, so it points to the object's first
        // byte. The first one follows the 9 bytes of the header line and is written as 0000000009,
        // as the table wants ten digits.
        const std::string place = std::to_string(file.size());
        places += std::string(10 - place.size(), '0') + place + " 00000 n \n";
        file += std::to_string(++number) + " 0 obj\n" + object + "\nendobj\n";
    }
    // file still ends where the table will begin, so its size is the offset that startxref needs.
    return file + places + "trailer\n<< /Size 6 /Root 1 0 R >>\nstartxref\n" + std::to_string(file.size()) +
           "\n%%EOF\n";
}

// Ceded accounts don't hang on an account of the balance, so they are inserted directly with the
// filing set here, and no total is taken. Each row also gets a small document for its rating.
void enterCeded(Books &books)
{
    const auto add = [&](const char *side, const char *broker, const char *reinsurer, const char *currency,
                         std::vector<int> amounts) {
        auto row = account<CTACTERP>(cededReinsurance, currency, amounts).set(filing);
        row.set(CTACTERP::ccrpafepre, side).set(CTACTERP::ccrpregant, "N");
        row.set(CTACTERP::ccrpcorren, "C").set(CTACTERP::ccrpcorrid, broker);
        row.set(CTACTERP::ccrpreaent, "R").set(CTACTERP::ccrpreaid, reinsurer);
        row.set(CTACTERP::calcod, "A").set(CTACTERP::calinscod, 81).set(CTACTERP::ccrpcalfec, Date(15, 12, 2014));
        books.tables.insert(row);
        // The document's place is derived from the row, so this comes after all its fields are
        // set.
        putFile(books.tables.folder() / ratingDocument(books.tables, row),
                pdfSaying("Documento de ejemplo: reaseguradora " + row[CTACTERP::ccrpreaid] + ", calificada A"));
        return row;
    };
    addConcept(books, cededReinsurance,
               add("N", "0004", "0012", "US", {-610000, 590000, -2480000, 0, 520000, 1395000, 0, 42000, 0, 1130000}),
               Row<CTACTER1>().set(CTACTER1::ccrpotsec, 1).set(CTACTER1::ccrpotdes, "Impuestos retenidos"), 18600);
    add("N", "9000", "0047", "VD", {-4215000, 4215000, -58340000, 0, 13120000, 39870000, 0, 0, 0, 16420000});
    // Six amounts are given here against ten above, and the last four items stay unset.
    add("S", "0041", "0101", "VD", {0, 0, -28330000, 0, 5902000, 22104000});
}

} // namespace

// The first three also set the amounts of their balance accounts through takeTotal, while
// enterCeded leaves the balance as it is.
void enterCurrentAccounts(Books &books)
{
    enterCoinsurance(books);
    enterActiveReinsurance(books);
    enterCardCredits(books);
    enterCeded(books);
}

} // namespace example
