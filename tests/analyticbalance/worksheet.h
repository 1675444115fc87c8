// A balance with a small chart of its own: 1. holds 1.1. and 1.2., and 1.1. holds two more.
#pragma once

#include "analyticbalance/analyticbalance.h"

#include "rows.h"
#include "workfolder.h"

struct Worksheet
{
    static constexpr Date begin{1, 1, 1996};
    static inline const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

    // Parents are added before their children, because account() looks the parent up. 1.10. has
    // place 5 and so comes before 1. in every list by place.
    Worksheet()
    {
        clear<PLANCTA>(tables);
        account("1.10.", 5, 2, "", "OTRO");
        account("1.", 10, 1, "");
        account("1.1.", 20, 2, "1.");
        account("1.1.1.", 30, 3, "1.1.", "MONEDA");
        account("1.1.2.", 40, 3, "1.1.");
        account("1.2.", 50, 2, "1.");
    }

    // Adds the chart entry and its balance row, without an amount and marked as shown. A parent
    // that is named must already be in the chart, since its place is read unchecked; with an empty
    // parent that read is skipped.
    void account(const char *code, int place, int rank, const char *parent, const char *detail = "")
    {
        const auto above = tables.find(PLANCTA::iplancta, parent);
        add(tables, Row<PLANCTA>()
                        .set(PLANCTA::basctacod, code)
                        .set(PLANCTA::basctafecd, begin)
                        .set(PLANCTA::basctasec, place)
                        .set(PLANCTA::basctalar, rank)
                        .set(PLANCTA::basctadet, detail)
                        .set(PLANCTA::ctaintcod, parent)
                        .set(PLANCTA::ctaintfecd, *parent ? begin : Date())
                        .set(PLANCTA::ctaintsec, *parent ? (*above)[PLANCTA::basctasec] : 0));
        add(tables, paltabal(tables, filing, {code, begin}, 0, 0).set(BALANCE::impctavis, "S"));
    }

    void hide(const char *code) { pactvisi(tables, filing, {{{code, begin}, false}}); }

    // What is stored, in the order of the chart.
    std::string stored()
    {
        // Amounts are rounded to whole units and hidden accounts are left out, so 2,5 reads as 3.
        std::string all;
        for (const BalanceLine &line : shownLines(tables, filing))
            all += line.account.code + line.amount.stored(0) + " ";
        return all;
    }

    WorkFolder folder;
    Tables tables{folder};
};
