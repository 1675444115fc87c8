// The properties held as investments. Together they are what the balance says.
#include "example/books.h"

#include "realestate/property.h"

namespace example {
namespace {

// Enters the properties straight into their table. They pass by books.add and set no balance line,
// so the typed figures have to agree with the balance by themselves.
constexpr struct
{
    std::string_view address, city, use, admitted;
    Date acquired;
    // Net value is cost plus revaluation less amortisation. The land's 21650000 equals heading 031
    // of the fixed assets, and the other three make 56559500, which is what remains of 032, so a
    // change here needs one there. A life of 0 goes with no amortisation.
    int life, cost, revaluation, amortisation;
    Date appraisedOn;
    int dollars; // the appraisal
} properties[] = {
    // clang-format off
    {"Avenida del Puerto 1340",       "Puerto Velmo", "Oficinas en renta", "S", {15, 6, 2001},  50, 31200000, 14300000, 12512500, {12, 9, 2014},  1610000},
    {"Calle de la Aduana 455",        "Puerto Velmo", "Local comercial",   "S", {3, 11, 2005},  50, 16400000,  6500000,  4274700, {20, 11, 2013},  790000},
    {"Camino de las Viñas, km 12",    "Santa Olalla", "Terreno",           "S", {22, 2, 2008},   0, 17150000,  4500000,        0, {8, 5, 2014},   1020000},
    {"Rambla del Faro 88, unidad 602", "Punta Serena", "Vivienda",         "N", {30, 10, 2003}, 50,  4700000,  1700000,  1453300, {14, 2, 2012},   230000},
    // clang-format on
};

} // namespace

void enterProperties(Books &books)
{
    using P = VALINMOB;
    for (const auto &is : properties) {
        auto row = Row<P>().set(filing).set(P::valinmdir, is.address).set(P::valinmciu, is.city);
        row.set(P::valinmdes, is.use).set(P::valinmadm, is.admitted).set(P::valinmvidu, is.life);
        row.set(P::valinmfeca, is.acquired).set(P::valinmfecv, is.acquired).set(P::valinmori, is.cost);
        row.set(P::valinmrev, is.revaluation).set(P::valinmamo, is.amortisation);
        // The date and the three amounts go in a second time under the valinmch names, so both
        // sets have to change together.
        row.set(P::valinmchfe, is.acquired).set(P::valinmchva, is.cost);
        row.set(P::valinmchre, is.revaluation).set(P::valinmcham, is.amortisation);
        row.set(P::valinmfect, is.appraisedOn).set(P::valinmresm, is.dollars);
        row.set(P::valinmmoni, "US").set(P::TipCamFec, filing.reportDate);
        // The appraisal is converted from the row, which needs its dollars, currency and rate date
        // by now.
        books.tables.insert(row.set(P::valinmres, appraisal.national(books.tables, row)));
    }
}

} // namespace example
