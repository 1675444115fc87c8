// An example for newcomers: the first quarter of 2015 of one company, with a balance that adds up.
#include "setup/setup.h"

#include "accountdetail/accountdetail.h"
#include "analyticbalance/balance.h"
#include "institutionsecurities/institutionsecurities.h"
#include "refdata/refdata.h"

#include <algorithm>

namespace {

// Everything below is written to this one filing, and exchange rates are taken at its report date,
// so another date would also alter the converted amounts and what is left for 3.5.1.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// The company's business by branch. Many accounts follow from it.
constexpr struct
{
    // Branches 8 and 9 have premiums but no policies, so their shares of policies are zero and add
    // nothing.
    int branch, premiums, policies;
} business[] = {
    {1, 38214560, 21480}, {2, 212508900, 48930}, {3, 17420350, 9120},  {4, 29806700, 7645},
    {5, 21337800, 3310},  {6, 33915240, 2870},   {7, 8604150, 5230},   {8, 74260900, 0},
    {9, 118042300, 0},    {10, 14715600, 640},   {11, 26108450, 1985}, {12, 9530700, 2760},
};

struct Share
{
    // Ends in a dot because the branch number and one more dot are appended: 2.2.1.1. for branch 2
    // becomes 2.2.1.1.2.
    std::string_view account; // has a sub-account for each branch
    // Negative where the account takes something off. With the premiums of branch 1, 45 gives
    // 17196552 and -10 gives -3821456.
    int percent;
};

constexpr Share ofPremiums[] = {
    {"2.2.1.1.", 45},    {"2.2.1.2.", -10},   {"2.2.5.1.1.", 26},  {"2.2.5.1.2.", -7}, {"2.2.5.3.", 6},
    {"4.1.1.1.1.", 100}, {"4.1.1.1.2.", -5},  {"4.1.1.1.3.", -24}, {"4.1.1.1.4.", 1},  {"4.1.1.1.7.", 2},
    {"4.1.1.1.8.", -8},  {"4.1.1.1.9.", 2},   {"4.1.2.1.1.", -38}, {"4.1.2.1.2.", 11}, {"4.1.2.1.5.", -3},
    {"4.1.2.1.6.", 1},   {"4.1.2.1.12.", -2}, {"4.1.3.1.1.", -13}, {"4.1.3.1.2.", -2}, {"4.1.3.1.7.", 5},
    {"4.1.3.1.8.", -3},  {"17.1.1.", 24},     {"17.1.2.", 5},
};

constexpr Share ofPolicies[] = {{"6.1.", 100}, {"6.2.", 12}, {"6.3.", -2}, {"6.4.", -9}};

// Some of these amounts are tied to figures further down and have to change with them: 1.6.1. to
// 1.8. with the fixed assets, 12.5.1.1.1.2. and 12.5.1.2.1.2. with the countries, and 3.4.3. with
// the reserve in enterEquity.
constexpr struct
{
    std::string_view account;
    int amount;
} others[] = {
    // Assets
    {"1.1.1.", 1245830},
    {"1.3.1.1.", 148320450},
    {"1.3.1.2.", 21774310},
    {"1.3.1.3.", 9115200},
    {"1.3.4.1.", 34908770},
    {"1.3.4.3.1.", 6220140},
    {"1.3.5.2.", 4412900},
    {"1.3.9.1.", -3870000},
    {"1.4.5.", 7640915},
    {"1.5.1.", 12380600},
    {"1.6.1.", 96450000},
    {"1.6.2.", -18240500},
    {"1.7.1.", 74300000},
    {"1.7.2.", 11905400},
    {"1.7.3.", 6330000},
    {"1.7.4.", 15842700},
    {"1.8.", 8514300},
    // Liabilities
    {"2.1.1.1.", 27516900},
    {"2.1.3.1.", 58403220},
    {"2.1.4.", 36118540},
    {"2.2.3.1.", 212640000},
    {"2.2.3.2.", -18300000},
    {"2.2.10.1.1.1.", 42300000},
    {"2.2.10.2.", 486711500}, // with the line above a whole number of readjustable units
    {"2.4.3.", 14270860},
    {"2.4.4.", 6815330},
    {"2.4.5.", 22940770},
    {"2.4.7.", 9120000},
    // Equity
    {"3.1.1.", 420000000},
    {"3.3.1.", 24610000},
    {"3.4.1.", 58930000},
    {"3.4.3.", 15000000},
    // Results
    {"4.1.3.1.4.", -61480300},
    {"4.2.1.", 7312480},
    {"4.2.2.", -9850000},
    {"4.2.4.1.1.1.", 21663900},
    {"4.2.4.1.1.2.", 6904210},
    {"4.2.4.2.", 4118300},
    {"4.2.5.", 2790000},
    {"4.2.6.", -1344620},
    // Life policies, claims and reserves
    {"7.1.1.1.", 12480},
    {"7.2.1.1.", 930},
    {"7.3.1.1.", -115},
    {"9.2.1.1.", 14852180},
    {"9.4.1.1.", 194340000},
    // Non-residents, and what covers the reserves
    {"11.2.1.", 41390100},
    {"12.5.1.1.1.2.", 39204700},
    {"12.5.1.2.1.2.", -17318400},
    {"15.1.", 139850000},
    {"15.2.", 30416200},
    {"15.6.", 18702300},
};

constexpr struct
{
    // The instrument must already be in INSTRUME, which supplies its currency, type and due date.
    // One instrument may be held under two accounts, as BEVD-2020 is.
    std::string_view account, instrument;
    int nominal, price; // price in hundredths of a per cent
} stateSecurities[] = {
    {"1.2.1.1.", "BT-2033", 12000000, 10325},       {"1.2.1.1.", "BEVD-2020", 40000000, 10180},
    {"1.2.1.2.", "LRM-2016-09", 350000000, 8214},   {"1.2.1.2.", "LBUI-2016-12", 22000000, 9640},
    {"1.2.10.1.1.", "BEVD-2020", 110000000, 10180},
};

constexpr struct
{
    // An account may come more than once: its total is taken again after each deposit and then
    // covers the rows stored so far.
    std::string_view account, name;
    int institution;
    std::string_view type, currency;
    int amount;
} deposits[] = {
    {"1.1.2.", "Cuenta 001-44770", 10, "CCTE", "VD", 18406900},
    {"1.1.2.", "Cuenta 120-9015", 11, "CCTE", "US", 214300},
    {"1.1.3.", "Caja 55-70812", 10, "CAHO", "US", 385000},
    {"1.2.4.", "Plazo 88120", 12, "PFIJO", "VD", 64000000},
};

// What other insurers owe, the allowance made for it, and the part that covers reserves.
constexpr struct
{
    std::string_view company;
    int owed, allowance, covering;
} recoveries[] = {{"0002", 5310400, 0, 4100000}, {"0012", 2204850, -204850, 1500000}};

constexpr struct
{
    // The expense is the code stored in GTOSIMP; all of them belong to account 4.1.3.1.5. and
    // together make -28849290.
    int expense, amount;
} expenses[] = {{1, -6420500}, {3, -4118000},  {4, -7306250}, {5, -2211740},
                {8, -3904600}, {16, -1871300}, {18, -3016900}};

constexpr struct
{
    std::string_view account, text;
    int amount;
} concepts[] = {
    {"1.4.3.", "Anticipos a proveedores", 2870400},
    {"1.4.3.", "Licencias pagadas por adelantado", 1644900},
    {"1.4.8.", "Depósitos en garantía", 3210000},
    {"2.4.9.", "Honorarios a pagar", 4716350},
};

constexpr struct
{
    // The two parts of 8.2.1. add up to 39204700, the amount that 12.5.1.1.1.2. has above; 8.2.2.
    // is 12.5.1.2.1.2. with the opposite sign.
    std::string_view account, country;
    int amount;
} countries[] = {{"8.2.1.", "DE", 21940300}, {"8.2.1.", "CH", 17264400}, {"8.2.2.", "DE", 17318400}};

// Accounts partly held in dollars.
constexpr struct
{
    std::string_view account;
    int dollars;
} inDollars[] = {{"1.1.1.", 12000}, {"1.3.4.", 900000}, {"2.1.3.", 1800000}, {"2.2.5.", 1500000}};

// Fixed assets by heading; what remains of them is what the balance says.
constexpr struct
{
    std::string_view heading;
    // At the start plus increases, less both amortisations, gives the net amount in the balance.
    // For 011 that is 92875000 - 18110625 - 464375 = 74300000, the amount of 1.7.1.; 031 and 032
    // together give 78209500, which is 1.6.1. with 1.6.2. taken off.
    int atStart, increases, amortisedAtStart, amortisation;
    int rate; // per cent a year
} assets[] = {
    {"011", 92875000, 0, 18110625, 464375, 2},      {"012", 16840200, 1150000, 5663300, 421500, 10},
    {"013", 11200000, 0, 4310000, 560000, 20},      {"014", 21316400, 3208000, 7355300, 1326400, 25},
    {"021", 12730100, 960000, 4530320, 645480, 20}, {"031", 21650000, 0, 0, 0, 0},
    {"032", 74800000, 0, 17866500, 374000, 2},
};

// Fills the rows that piniciar made for the headings. One without any asset below it gets zero
// amounts and keeps its rate.
void enterAssets(Tables &tables)
{
    Group changes(tables);
    for (auto row : tables.rows(BUSOIMP::ibusoimp, filing)) {
        const std::string heading = row[BUSOIMP::busocod]; // of a group: the sum of its assets
        Amount atStart, increases, amortisedAtStart, amortisation;
        for (const auto &asset : assets) {
            // A group's code is the beginning of its assets' codes, so 01 collects 011 to 014 and
            // has 142231600 at the start, while 011 matches only itself.
            if (!asset.heading.starts_with(heading))
                continue;
            atStart += asset.atStart;
            increases += asset.increases;
            amortisedAtStart += asset.amortisedAtStart;
            amortisation += asset.amortisation;
            // A sum over assets with different rates has no rate of its own, so codes of one or
            // two characters get 0.
            row.set(BUSOIMP::busoimp9, heading.size() > 2 ? asset.rate : 0);
        }
        row.set(BUSOIMP::busoimp1, atStart).set(BUSOIMP::busoimp2, increases);
        changes.save(row.set(BUSOIMP::busoimp6, amortisedAtStart).set(BUSOIMP::busoimp10, amortisation));
    }
    changes.commit();
}

// The changes in equity since the start of the year: the quarter's result and a reserve made of it.
void enterEquity(Tables &tables)
{
    // Reads the balance as stored, which is why the equity can be entered only after
    // Example::store. An account without a line counts as zero.
    const auto amount = [&](std::string_view account) {
        const auto line = tables.find(BALANCE::ibalanc2, filing, account);
        return line ? (*line)[BALANCE::impperact] : Amount();
    };
    constexpr int atStart = 2, adjustedStart = 4, otherReserves = 23, result = 35, atEnd = 38;
    constexpr int firstPart = 41, ofAllParts = 46; // what the final balance is made of, a line for each column
    // The same 15000000 that account 3.4.3. holds. At the start of the year it still stood among
    // the accumulated results.
    const Amount reserve = 15000000, net = amount("3.6.");
    const Amount capital = amount("3.1."), contributed = amount("3.2."), adjustments = amount("3.3.");
    // The last column joins 3.5. and the result of the year, so subtracting net again gives what
    // 3.5. alone holds.
    const Amount reserves = amount("3.4."), results = amount("3.5.") + net;
    Group changes(tables);
    for (auto row : tables.rows(EVPNIMP::ievpnimp, filing)) {
        const int line = row[EVPNIMP::evpncod];
        // The five amounts are the columns capital, contributed, adjustments, reserves and
        // results, in this order. Lines for which it isn't called stay as they were.
        const auto set = [&](const Amount &a, const Amount &b, const Amount &c, const Amount &d, const Amount &e) {
            row.set(EVPNIMP::evpnimp1, a).set(EVPNIMP::evpnimp2, b).set(EVPNIMP::evpnimp3, c);
            changes.save(row.set(EVPNIMP::evpnimp4, d).set(EVPNIMP::evpnimp5, e));
        };
        // The columns must lead from start to end. Reserves: (reserves - reserve) + reserve.
        // Results: (results - net + reserve) - reserve + net. Whoever changes one of these lines
        // has to keep both sums.
        if (line == atStart || line == adjustedStart)
            set(capital, contributed, adjustments, reserves - reserve, results - net + reserve);
        else if (line == otherReserves)
            set(0, 0, 0, reserve, -reserve);
        else if (line == result)
            set(0, 0, 0, 0, net);
        else if (line == atEnd || line == ofAllParts)
            set(capital, contributed, adjustments, reserves, results);
        else if (const int part = line - firstPart; part >= 0)
            set(part == 0 ? capital : 0, part == 1 ? contributed : 0, part == 2 ? adjustments : 0,
                part == 3 ? reserves : 0, part == 4 ? results : 0);
    }
    changes.commit();
}

void enterCompany(Tables &tables)
{
    // The row must exist by now; piniciar inserts it.
    auto company = *tables.find(PARAME::inotaste, filing);
    company.set(PARAME::parciacodp, "VD").set(PARAME::parciadir, "Avenida del Puerto 1200");
    company.set(PARAME::parciaciu, "Puerto Velmo").set(PARAME::parciadep, "Velmo").set(PARAME::parciacp, "11000");
    company.set(PARAME::parciatel, "2916 0000").set(PARAME::parciaema, "info@asegnac.example");
    company.set(PARAME::parciatote, 312).set(PARAME::parsoadir, "Avenida del Puerto 1210");
    tables.save(company);

    Group branches(tables); // all that the supervisor authorised
    for (const auto &branch : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company))
        branches.insert(Row<RAMASAUT>()
                            .set(filing)
                            .set(RAMASAUT::parramsec, branch[EMPRAMAU::empramsec])
                            .set(RAMASAUT::parramfecd, branch[EMPRAMAU::empramfecd])
                            .set(RAMASAUT::parramfech, branch[EMPRAMAU::empramfech]));
    // Committed before the next call, so that pctavis finds the authorised branches in the table.
    branches.commit();
    pctavis(tables, filing);
}

// The balance while it is filled in. Its details follow the rules of their panels and forms.
class Example
{
public:
    // The lines are read once, here, so the company and its branches have to be entered before an
    // Example is made.
    explicit Example(Tables &tables) : tables_(tables), lines_(shownLines(tables, filing)) {}

    // To be called in the order in which they stand: balance needs all amounts and details, and
    // store writes what balance has worked out.
    void enterAmounts();
    void enterDetails();
    void balance();
    void store();

private:
    // Null when the filing doesn't show the account. Only enter allows for that; the other callers
    // use the result at once, so their codes must be among the shown lines.
    BalanceLine *line(std::string_view code)
    {
        const auto found = std::ranges::find(lines_, code, [](const BalanceLine &line) { return line.account.code; });
        return found == lines_.end() ? nullptr : &*found;
    }

    // Adds to an account, or to the first of its sub-accounts where it has some.
    void enter(std::string_view code, const Amount &amount)
    {
        // The first line whose parent is the place of the given one, or the end of the list when
        // it has no sub-account.
        const auto childOf = [&](const BalanceLine &parent) {
            return std::ranges::find(lines_, parent.place, &BalanceLine::parent);
        };
        BalanceLine *to = line(code);
        if (!to)
            return; // not every branch has every account
        // Goes down one level at a time until a line has no sub-accounts, so the amount lands at
        // the bottom, where rollUp can add it up from.
        for (auto child = childOf(*to); child != lines_.end(); child = childOf(*to))
            to = &*child;
        to->amount += amount;
    }

    void enterShares(std::span<const Share> shares, int branch, int whole)
    {
        // Starting from a Fraction keeps the product out of int, which it can exceed: 212508900 *
        // 45 is 9562900500. It also postpones rounding to the very end, here 95629005.
        for (const Share &share : shares)
            enter(std::string(share.account) + std::to_string(branch) + ".",
                  (Fraction(whole) * share.percent / 100).rounded(0));
    }

    // Stores a detail row of an account.
    template <class Table> Row<Table> add(std::string_view code, Row<Table> row)
    {
        // The code and starting date of the account are part of what ties a row to it. The row is
        // returned with them filled in, since callers go on to value it or to make its twins.
        const Account &account = line(code)->account;
        tables_.insert(row.set(filing).set(Table::ImpCtaCod, account.code).set(Table::ImpCtaFecD, account.from));
        return row;
    }

    // Makes the total of an account's rows its amount, as its panel offers on closing.
    void takeTotal(std::string_view code, Amount (*total)(Tables &, const Filing &, const Account &))
    {
        // Replaces the amount instead of adding to it, so a repeated call counts nothing twice.
        // The detail total set along with it is what makes store pass the account to pactdet.
        BalanceLine &of = *line(code);
        of.amount = of.detailTotal = total(tables_, filing, of.account);
    }

    void enterStateSecurities();
    void enterDeposits();
    void enterRecoveries();
    void splitByCurrency();

    Tables &tables_;
    // Working copies: amounts and detail totals reach the balance tables only in store, whereas
    // detail rows are written at once.
    std::vector<BalanceLine> lines_;
};

void Example::enterAmounts()
{
    for (const auto &branch : business) {
        enterShares(ofPremiums, branch.branch, branch.premiums);
        enterShares(ofPolicies, branch.branch, branch.policies);
    }
    for (const auto &other : others)
        enter(other.account, other.amount);
    Amount life; // net premiums of branch 8
    // Reads what the loop over the branches has just entered. The rank is tested as well because
    // 4.1.1.1.8. also begins and ends like this without being a line of branch 8. If the branch
    // has all seven accounts, 68 per cent of 74260900 remain: 50497412.
    for (const BalanceLine &line : lines_)
        if (line.account.code.starts_with("4.1.1.") && line.account.code.ends_with(".8.") && line.rank == 6)
            life += line.amount;
    enter("9.1.", life);
}

void Example::enterStateSecurities()
{
    for (const auto &held : stateSecurities) {
        const auto instrument = *tables_.find(INSTRUME::iinstrum, held.instrument);
        const std::string currency = instrument[INSTRUME::ItrMonId];
        auto row = Row<VALESTVD>()
                       .set(filing)
                       .set(VALESTVD::valestid, held.instrument)
                       .set(VALESTVD::ItrId, held.instrument)
                       .set(VALESTVD::valestfeca, Date(30, 9, 2014))
                       .set(VALESTVD::valestvalt, "PM")
                       .set(VALESTVD::valestadm, "S")
                       .set(VALESTVD::ValEstMonI, currency)
                       .set(VALESTVD::ValEstTIt, instrument[INSTRUME::ItrTItId])
                       .set(VALESTVD::valestfchv, instrument[INSTRUME::ItrFchVtoF])
                       .set(VALESTVD::valestvnom, held.nominal)
                       .set(VALESTVD::valestpres, Decimal(held.price, 2))
                       .set(VALESTVD::valestcotm, "S")
                       .set(VALESTVD::valesttc, exchangeRate(tables_, currency, filing.reportDate));
        BalanceLine &of = *line(held.account);
        // The row is stored first and then valued. Its value is added to the detail total and the
        // sum copied to the amount, so that the two holdings of 1.2.1.1. add up.
        of.amount = of.detailTotal += valueOf(tables_, add(held.account, row), held.instrument).realisationNational;
    }
}

void Example::enterDeposits()
{
    for (const auto &deposit : deposits) {
        auto row = Row<VALIIF>()
                       .set(VALIIF::valiifid, deposit.name)
                       .set(VALIIF::valiiffeca, Date(31, 12, 2014))
                       .set(VALIIF::valiifmoni, deposit.currency)
                       .set(VALIIF::valiiftit, deposit.type)
                       .set(VALIIF::InsId, deposit.institution)
                       .set(VALIIF::TipCamFec, filing.reportDate)
                       .set(VALIIF::valiifvnom, deposit.amount)
                       .set(VALIIF::valiifvrmo, deposit.amount)
                       .set(VALIIF::valiifadm, "S")
                       .set(VALIIF::valiifdis, "S");
        // The value is worked out from the row itself, so currency, rate date and amount have to
        // be set before this line.
        add(deposit.account, row.set(VALIIF::valiifvrmn, nationalValue(tables_, row)));
        takeTotal(deposit.account, pimpviif);
    }
}

void Example::enterRecoveries()
{
    for (const auto &recovery : recoveries) {
        auto row = Row<IMPXEMPR>().set(IMPXEMPR::ietipentco, "A").set(IMPXEMPR::ieempcod, recovery.company);
        // The company's rows under 1.3.5.9.1. and 15.7. must exist before the loop below looks
        // them up and gives them their own amounts. For 0012 these are -204850 and 1500000, beside
        // 2204850 owed.
        addToTwins(tables_, add("1.3.5.1.", row.set(IMPXEMPR::ieimp, recovery.owed)));
        for (const auto &[code, amount] : {std::pair("1.3.5.9.1.", recovery.allowance), {"15.7.", recovery.covering}}) {
            auto twin = tables_.find(IMPXEMPR::iimpxemp, filing, code, line(code)->account.from, "A", recovery.company);
            tables_.save(twin.value().set(IMPXEMPR::ieimp, amount));
        }
    }
    for (const char *code : {"1.3.5.1.", "1.3.5.9.1.", "15.7."})
        takeTotal(code, psumimpx);
}

void Example::enterDetails()
{
    enterStateSecurities();
    enterDeposits();
    enterRecoveries();
    for (const auto &spent : expenses)
        add("4.1.3.1.5.", Row<GTOSIMP>().set(GTOSIMP::gtoimpcod, spent.expense).set(GTOSIMP::gtoimpimp, spent.amount));
    takeTotal("4.1.3.1.5.", psumgtos);
    for (const auto &paid : concepts) {
        // Asked anew for each row, after the previous one is stored, so that the two concepts of
        // 1.4.3. get different numbers.
        const int number = nextConcept(tables_, filing, line(paid.account)->account).value();
        auto row = Row<DETALLE>().set(DETALLE::detnro, number).set(DETALLE::detdes, paid.text);
        add(paid.account, row.set(DETALLE::detimp, paid.amount));
        takeTotal(paid.account, psumdetx);
    }
    for (const auto &part : countries) {
        add(part.account, Row<PRYSIXPA>().set(PRYSIXPA::pyspaicod, part.country).set(PRYSIXPA::pysimp, part.amount));
        takeTotal(part.account, pimppysm);
    }
}

// The result of the year goes into equity, and the accumulated results take what is left.
void Example::balance()
{
    // The first pass yields the result in 4., the second carries it through 3.6. into 3., and the
    // third takes up 3.5.1. If assets are 100, liabilities 60 and equity with the result 30, then
    // 3.5.1. becomes 10. It must be zero until then, or its old amount would count within 3.
    rollUp(lines_);
    line("3.6.")->amount = line("4.")->amount;
    rollUp(lines_);
    line("3.5.1.")->amount = line("1.")->amount - line("2.")->amount - line("3.")->amount;
    rollUp(lines_);
    // Comes last because the rows in national currency are made from the final amounts.
    splitByCurrency();
}

// These accounts have their amounts already; their rows say in which currencies.
void Example::splitByCurrency()
{
    for (BalanceLine &line : lines_) {
        if (line.detail != 'M' || line.amount.isZero())
            continue;
        // The detail total is taken afresh after each row, which gives the value of the rows so
        // far in national currency.
        const auto hold = [&](const char *currency, const Amount &amount) {
            auto row = Row<CTAXMONE>().set(CTAXMONE::cxmmonid, currency).set(CTAXMONE::cxmimpmo, amount);
            add(line.account.code, row.set(CTAXMONE::TipCamFec, filing.reportDate));
            line.detailTotal = pimpcxmm(tables_, filing, line.account);
        };
        // Dollars go first: the row in VD then takes the amount less their value, and the rows
        // together make up the amount of the account.
        for (const auto &share : inDollars)
            if (share.account == line.account.code)
                hold("US", share.dollars);
        if (line.account.code == "2.2.10.") // kept in readjustable units
            hold("UR", (line.amount / exchangeRate(tables_, "UR", filing.reportDate)).rounded(2));
        else
            hold("VD", line.amount - line.detailTotal);
    }
}

void Example::store()
{
    // After this the balance can be read from the tables, as enterEquity does.
    storeAmounts(tables_, filing, lines_);
    for (const BalanceLine &line : lines_)
        if (!line.detailTotal.isZero())
            pactdet(tables_, filing, line.account, line.detailTotal);
    pcargcap(tables_, filing);
}

} // namespace

void makeExample(const std::filesystem::path &folder)
{
    Tables tables(folder);
    // The company row is the mark of a filing already begun; with it there, a further run changes
    // nothing.
    if (tables.find(PARAME::inotaste, filing))
        return; // somebody may have worked on it
    // The order matters: enterCompany, enterAssets and enterEquity fill rows that this call
    // creates, and the equity also needs the stored balance.
    piniciar(tables, filing);
    enterCompany(tables);
    Example example(tables);
    example.enterAmounts();
    example.enterDetails();
    example.balance();
    example.store();
    enterAssets(tables);
    enterEquity(tables);
}
