// The table of fixed assets.
#include "example/books.h"

#include "fixedassets/fixedassets.h"

namespace example {
namespace {

// Fixed assets by heading; what remains of them is what the balance says.
constexpr struct
{
    std::string_view heading;
    int atStart, increases, amortisedAtStart, amortisation;
    int rate; // per cent a year
} assets[] = {
    {"011", 92875000, 0, 18110625, 464375, 2},      {"012", 16840200, 1150000, 5663300, 421500, 10},
    {"013", 11200000, 0, 4310000, 560000, 20},      {"014", 21316400, 3208000, 7355300, 1326400, 25},
    {"021", 12730100, 960000, 4530320, 645480, 20}, {"031", 21650000, 0, 0, 0, 0},
    {"032", 74800000, 0, 17866500, 374000, 2},
};

} // namespace

void enterAssets(Books &books)
{
    std::vector<AnyRow> typed;
    for (const auto &asset : assets) {
        auto row = books.tables.find(BUSOIMP::ibusoimp, filing, asset.heading).value();
        row.set(BUSOIMP::busoimp1, asset.atStart).set(BUSOIMP::busoimp2, asset.increases);
        row.set(BUSOIMP::busoimp6, asset.amortisedAtStart).set(BUSOIMP::busoimp10, asset.amortisation);
        typed.push_back(row.set(BUSOIMP::busoimp9, asset.rate));
    }
    pactimpb(books.tables, filing, typed);
}

} // namespace example
