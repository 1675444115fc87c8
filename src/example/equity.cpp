// The statement of changes in equity, and what is deducted from net equity.
#include "example/books.h"

namespace example {

// The changes in equity since the start of the year: the quarter's result and a reserve made of it.
void enterEquity(Books &books)
{
    constexpr int atStart = 2, adjustedStart = 4, otherReserves = 23, result = 35, atEnd = 38;
    constexpr int firstPart = 41, ofAllParts = 46; // what the final balance is made of, a line for each column
    const Amount reserve = 15000000, net = books.amount("3.6.");
    const Amount capital = books.amount("3.1."), contributed = books.amount("3.2."), adjustments = books.amount("3.3.");
    const Amount reserves = books.amount("3.4."), results = books.amount("3.5.") + net;
    Group changes(books.tables);
    for (auto row : books.tables.rows(EVPNIMP::ievpnimp, filing)) {
        const int line = row[EVPNIMP::evpncod];
        const auto set = [&](const Amount &a, const Amount &b, const Amount &c, const Amount &d, const Amount &e) {
            row.set(EVPNIMP::evpnimp1, a).set(EVPNIMP::evpnimp2, b).set(EVPNIMP::evpnimp3, c);
            changes.save(row.set(EVPNIMP::evpnimp4, d).set(EVPNIMP::evpnimp5, e));
        };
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
    const std::tuple<const char *, int, const char *, int> deductions[] = {
        {"DU", 1, "Dividendos propuestos", 4000000},
        {"OA", 1, "Obras de arte", 350000},
        {"OA", 2, "Depósitos en garantía", 182500},
    };
    for (const auto &[item, number, description, amount] : deductions) {
        auto line = Row<PATNETO1>().set(filing).set(PATNETO1::PaNCod, item).set(PATNETO1::PNDSec, number);
        changes.insert(line.set(PATNETO1::PNDDes, description).set(PATNETO1::PNDImp, amount));
    }
    changes.commit();
}

} // namespace example
