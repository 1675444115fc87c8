// IV.2: the current accounts of reinsurance and coinsurance, a block for each.
#include "cededreinsurance/ceded.h"
#include "filingreport/filingreport.h"
#include "report/listing.h"
#include "statreports/statreports.h"
#include "tables/text.h"

namespace {

using Lines = std::vector<ListingRow>;
using Items = std::initializer_list<std::pair<const char *, AnyField>>;

// Concept, its amount, the account's total, and that in national currency.
const Listing table{.columns = {texts("", 300), {""}, {""}, {"", 130}}, .border = 1};

// A block stays on one page down to its last item; other concepts may go on to the next.
constexpr RowLook opening{.height = 22, .bold = true, .shade = Shade::Light, .rule = RowLook::Rule::Whole};
constexpr RowLook party{.height = 20, .bold = true, .shade = Shade::Light, .withPrevious = true};
constexpr RowLook item{.height = 18, .withPrevious = true};
constexpr RowLook currency{
    .height = 20, .rule = RowLook::Rule::Figures, .ruleBelow = true, .pen = 0.5F, .withPrevious = true};
constexpr RowLook other{.height = 18};
// An empty row that sets a block off from the next; it is tied to the row before it, so it can't
// open a page by itself.
constexpr RowLook closing{.height = 8, .withPrevious = true};
constexpr RowLook section{
    .height = 32, .bold = true, .shade = Shade::Medium, .rule = RowLook::Rule::Whole, .withNext = true};

// Passes an empty date with the company's key, so the filing's dates play no part in finding the
// name.
std::string nameOf(Tables &tables, const std::string &entityType, const std::string &code)
{
    return companyName(tables, {entityType, code, Date()});
}

// The currency, the totals, the items and the other concepts.
void addFigures(Lines &lines, Tables &tables, const AccountKind &kind, const AnyRow &account, Items items)
{
    // The kind tells which fields and functions belong to this sort of account, which lets ceded,
    // active and coinsurance accounts share this code. A currency missing from the table leaves
    // its cell empty but keeps the row.
    const auto money = tables.find(MONEDAS::imonedas, account.text(kind.currency));
    lines.push_back({&currency, {{}, Cell(money ? (*money)[MONEDAS::monabv] : "").spanning(2).aligned(Align::Centre)}});
    // The two empty cells put the total in the third column and its value in national currency in
    // the fourth, clear of the amounts of the items, which stand in the second.
    lines.push_back({&item,
                     {{},
                      {},
                      Cell(kind.total(tables, account)).inBold(),
                      Cell(kind.national(tables, account)).prefixed("$").inBold()}});
    for (const auto &[label, field] : items)
        lines.push_back({&item, {label, account.decimal(field)}});
    for (const AnyRow &line : kind.concepts(tables, account))
        lines.push_back({&other, {line.text(kind.conceptText), line.decimal(kind.conceptAmount)}});
}

// The order of the tests matters: an empty code and the code for no broker are settled first, then
// any code but the one for unregistered brokers is looked up by name. The name typed into the
// account counts just for an unregistered broker, and a text says so when it is blank.
std::string brokerOf(Tables &tables, const Row<CTACTERP> &account)
{
    const std::string code = account[CTACTERP::ccrpcorrid], ownName = account[CTACTERP::ccrpcorrno];
    if (code.empty() || code == cededBroker.none)
        return "SIN CORREDOR";
    if (code != unregistered)
        return "Corredor registr.: " + nameOf(tables, account[CTACTERP::ccrpcorren], code);
    return ownName.empty() ? "No ingresó nombre del corredor no registrado" : "Corredor no reg.: " + ownName;
}

// An empty code means an unregistered reinsurer here, whereas for a broker it means that there is
// none. The name then comes from the account itself.
std::string reinsurerOf(Tables &tables, const Row<CTACTERP> &account)
{
    const std::string code = account[CTACTERP::ccrpreaid];
    if (code.empty() || code == unregistered)
        return std::string(trimmed(account[CTACTERP::ccrpreanor])) + " (no reg.)";
    return nameOf(tables, account[CTACTERP::ccrpreaent], code);
}

// The rating, who gave it and when. An unknown institution or an empty date leaves its part blank.
// Erasing two characters at position 6 drops the century: "31/03/2015" becomes "31/03/15".
std::string ratingOf(Tables &tables, const Row<CTACTERP> &account)
{
    const auto institution = tables.find(INSTITUC::iinstitu, account[CTACTERP::calinscod]);
    const Date day = account[CTACTERP::ccrpcalfec];
    return "Calificación: " + std::string(trimmed(account[CTACTERP::calcod])) + " " +
           (institution ? std::string(trimmed((*institution)[INSTITUC::insnom])) : "") + " " +
           (day.empty() ? "" : day.shown().erase(6, 2));
}

void addCeded(Lines &lines, Tables &tables, const Row<CTACTERP> &account)
{
    // Under the old regime the compliance text changes and the line with the rating is left out.
    const bool oldRegime = account[CTACTERP::ccrpregant] == "S";
    const std::string compliance = std::string(complies(tables, account) ? "Cumple con " : "No cumple con ") +
                                   (oldRegime ? "el régimen normativo anterior a lo dispuesto por la Circular 5906"
                                              : "el régimen normativo actual, dispuesto por la Circular 5906");
    lines.push_back({&opening, {brokerOf(tables, account)}});
    // Any value other than "N", a blank one included, marks the account as provisional.
    lines.push_back(
        {&party,
         {reinsurerOf(tables, account), {}, {}, account[CTACTERP::ccrpafepre] == "N" ? Cell() : "(Previsional)"}});
    // The reserve and the deposits stand above the currency line, apart from the items that
    // addFigures lists. In an active account the deposits are one of those items.
    lines.push_back({&item, {"Reserva para Siniestros a cargo del reasegurador", account[CTACTERP::ccrprsreas]}});
    lines.push_back({&item, {"Depósitos en garantía", account[CTACTERP::ccrpdep]}});
    lines.push_back({&item, {compliance}});
    if (!oldRegime)
        lines.push_back({&item, {ratingOf(tables, account)}});
    addFigures(lines, tables, cededReinsurance, account,
               {{"Saldo Inicial", CTACTERP::ccrpsdo},
                {"Pagos o Cobros", CTACTERP::ccrpgocob},
                {"Primas de Reaseguro", CTACTERP::ccrpprirea},
                {"Intereses a pagar s/dep. en gtía.", CTACTERP::ccrpint},
                {"Comisiones de Reaseguro", CTACTERP::ccrpcom},
                {"Siniestros a cargo de reasegurador", CTACTERP::ccrpsin},
                {"Participación en los beneficios", CTACTERP::ccrppar}});
    // Comes after the account's other concepts and has their look, so a page may end before it.
    lines.push_back({&other, {"Previsión incobrabilidad Reaseg. Pasivos", account[CTACTERP::ccrpinc]}});
    lines.push_back({&closing, {}});
}

// Both names are taken from the account as they are, with no search for a registered company, and
// there is no line for regime or rating.
void addActive(Lines &lines, Tables &tables, const Row<CTCTERA> &account)
{
    lines.push_back({&opening, {account[CTCTERA::ccracorrno]}});
    lines.push_back({&party, {account[CTCTERA::ccraempced]}});
    addFigures(lines, tables, activeReinsurance, account,
               {{"Saldo Inicial", CTCTERA::ccrasdo},
                {"Pagos o Cobros", CTCTERA::ccrapgocob},
                {"Primas de Reaseguro", CTCTERA::ccraprirea},
                {"Intereses a pagar s/dep. en gtía.", CTCTERA::ccraint},
                {"Comisiones de Reaseguro", CTCTERA::ccracom},
                {"Siniestros a cargo de reasegurador", CTCTERA::ccrasin},
                {"Depósitos en garantía", CTCTERA::ccradep},
                {"Participación en los beneficios", CTCTERA::ccrapar}});
    lines.push_back({&closing, {}});
}

// The opening row alone names the company; unlike the reinsurance blocks, this one has no second
// row for another party.
void addCoinsurance(Lines &lines, Tables &tables, const Row<CCTECO> &account)
{
    lines.push_back({&opening, {nameOf(tables, account[CCTECO::cccotipent], account[CCTECO::cccoempcod])}});
    addFigures(lines, tables, coinsurance, account,
               {{"Saldo Inicial", CCTECO::cccosdo},
                {"Pagos o Cobros", CCTECO::cccopgocob},
                {"Primas", CCTECO::cccopri},
                {"Siniestros", CCTECO::cccosin}});
    lines.push_back({&closing, {}});
}

// The part goes under the common title; a line break within it, as riv2 passes, splits it into two
// lines.
Head headOf(Tables &tables, const Filing &filing, const char *part)
{
    return filingHead(tables, filing, {"IV.2 - REASEGUROS Y COASEGUROS", part});
}

} // namespace

void riv2(Tables &tables, Output &output, const Filing &filing)
{
    // One report takes both listings, each under its own head, so ceded and active accounts come
    // out as one document. It is printed after the second has been added.
    Report report(tables, output, {.document = "IV2 - Reaseguros", .formInPreview = false});
    Lines ceded, active;
    for (const auto &account : tables.rows(CTACTERP::ictacte2, filing))
        addCeded(ceded, tables, account);
    for (const auto &account : tables.rows(CTCTERA::ictctera, filing))
        addActive(active, tables, account);
    const Head overCeded = headOf(tables, filing, "REASEGUROS\nCta. Cte. Reaseguros Pasivos");
    const Head overActive = headOf(tables, filing, "REASEGUROS\nCta. Cte. Reaseguros Activos");
    addListing(report, table, overCeded, ceded);
    addListing(report, table, overActive, active);
    report.print();
}

void riv2c(Tables &tables, Output &output, const Filing &filing)
{
    // Titles by account code, each waiting for the first coinsurance account that needs it.
    std::map<std::string, std::string> unprinted{{"1.3.2.", "Cta. Cte. Coaseguros Recibidos"},
                                                 {"2.1.2.", "Cta. Cte. Coaseguros Otorgados"}};
    Lines lines;
    for (const auto &account : tables.rows(CCTECO::iccteco, filing)) {
        // extract takes the title out of the map, so it is printed once, before the first account
        // with that code; later ones find nothing and add no title. This relies on the index
        // giving the accounts grouped by code. A group without accounts gets no title at all.
        if (const auto title = unprinted.extract(account[CCTECO::ImpCtaCod]))
            lines.push_back({&section, {title.mapped()}});
        addCoinsurance(lines, tables, account);
    }
    printListing(tables, output, {.document = "IV2 - Coaseguros", .formInPreview = false}, table,
                 headOf(tables, filing, "COASEGUROS"), lines);
}
