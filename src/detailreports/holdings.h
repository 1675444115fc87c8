// Holdings: a listing of what the company holds, the admitted ones first, with a total for each kind and one for
// both. A report of this kind is a description and a function that makes a Holding of each of its rows.
#pragma once

#include "report/listing.h"

#include <algorithm>
#include <map>

// One line, and what it adds to the totals.
struct Holding
{
    std::vector<Cell> cells;
    Decimal own, national;     // its value in its currency and in the national one, or whatever two sums a report has
    std::string admitted = {}; // "S"; any other counts as not admitted
    std::string currency = {};
    Decimal rate = {};
};

struct Holdings
{
    enum class Groups : std::uint8_t {
        None,
        ByCurrency,     // the admitted and the others each by currency
        AcrossAdmitted, // likewise, but a group that the admitted ones end with runs on below their total
    };
    // The neighbour that the total of the admitted ones stays with when a page ends early.
    enum class Neighbour : std::uint8_t { Next, None, Previous };

    std::string document;
    std::string title = {};
    std::vector<ListingColumn> columns;
    std::vector<CommonTitle> commonTitles = {};
    std::size_t nationalColumn = columns.size() - 1;
    std::size_t ownColumn = nationalColumn - 1;

    Groups groups = Groups::ByCurrency;
    bool convertsGroups = true; // at the rate of the group's last line; else it adds their national values
    bool hasAdmitted = true;    // else there is only one total
    bool totalsOwn = false;     // the totals have both sums
    std::string nationalSign = {};
    std::string total = "TOTALES";
    std::string footnote = {};
    bool needsDelivery = false; // the head names company and date only for a filing that has its delivery row

    int headHeight = 225;
    int lineHeight = 34;   // with one line of text
    int depth = 600;       // a page ends early after a total that reaches below it; 0: never
    int lineDepth = depth; // the same for lines
    Neighbour admittedStays = Neighbour::Next;
};

// Holdings of the same kind and group keep the order that they come in.
void printHoldings(Tables &tables, Output &output, const Filing &filing, const Holdings &report,
                   std::vector<Holding> holdings);

// ---- What the members are made of

ListingColumn dates(std::string title);
ListingColumn figures(std::string title, int decimals, int width = 80);

Cell day(Date date);                                             // an empty one keeps its slashes
Cell withRate(const std::string &currency, const Decimal &rate); // its name, and the rate below it

// These rows in the order in which they were stored.
template <class Table> std::vector<Row<Table>> asStored(const Rows<Table> &rows)
{
    std::vector<Row<Table>> all;
    for (Row<Table> row : rows)
        all.push_back(std::move(row));
    std::ranges::sort(all, {}, &AnyRow::number);
    return all;
}

// The names of codes, each looked up once in a run; blank for one that isn't known.
class Names
{
public:
    explicit Names(Tables &tables) : tables_(tables) {}

    std::string currency(const std::string &code)
    {
        return known(currencies_, MONEDAS::imonedas, code)[MONEDAS::MonNom];
    }
    std::string type(const std::string &code) { return known(types_, TPOITRCA::itpoitr, code)[TPOITRCA::TItNom]; }
    std::string country(const std::string &code) { return known(countries_, PAISES::ipaises, code)[PAISES::painom]; }
    std::string institution(int code) { return known(institutions_, INSTITUC::iinstitu, code)[INSTITUC::insnom]; }
    const Row<INSTRUME> &instrument(const std::string &code) { return known(instruments_, INSTRUME::iinstrum, code); }

private:
    template <class Code, class Table, class Order>
    const Row<Table> &known(std::map<Code, Row<Table>> &rows, const Order &order, const Code &code)
    {
        const auto [at, isNew] = rows.try_emplace(code);
        if (isNew)
            at->second = tables_.find(order, code).value_or(Row<Table>());
        return at->second;
    }

    Tables &tables_;
    std::map<std::string, Row<MONEDAS>> currencies_;
    std::map<std::string, Row<TPOITRCA>> types_;
    std::map<std::string, Row<PAISES>> countries_;
    std::map<int, Row<INSTITUC>> institutions_;
    std::map<std::string, Row<INSTRUME>> instruments_;
};
