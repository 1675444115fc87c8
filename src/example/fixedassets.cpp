// The table of fixed assets.
#include "example/books.h"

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
    Group changes(books.tables);
    for (auto row : books.tables.rows(BUSOIMP::ibusoimp, filing)) {
        const std::string heading = row[BUSOIMP::busocod]; // of a group: the sum of its assets
        Amount atStart, increases, amortisedAtStart, amortisation;
        for (const auto &asset : assets) {
            if (!asset.heading.starts_with(heading))
                continue;
            atStart += asset.atStart;
            increases += asset.increases;
            amortisedAtStart += asset.amortisedAtStart;
            amortisation += asset.amortisation;
            row.set(BUSOIMP::busoimp9, heading.size() > 2 ? asset.rate : 0);
        }
        row.set(BUSOIMP::busoimp1, atStart).set(BUSOIMP::busoimp2, increases);
        changes.save(row.set(BUSOIMP::busoimp6, amortisedAtStart).set(BUSOIMP::busoimp10, amortisation));
    }
    changes.commit();
}

} // namespace example
