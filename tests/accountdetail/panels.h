// A desk from which the panels of securities are opened, with one rate of the dollar.
#pragma once

#include "accountdetail/panel.h"
#include "screen/lists.h"

class AtPanel : public AtList
{
protected:
    explicit AtPanel(Date reportDate = {31, 3, 2015}) : filing{"A", "0001", reportDate, 0}
    {
        clear<TIPOCAMB>(tables);
        auto dollar = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, reportDate);
        add(tables, dollar.set(TIPOCAMB::TipCamImp, *Decimal::parse("2.5")));
    }

    template <class Table> Row<Table> rowOf(const char *code) const
    {
        return Row<Table>().set(filing).set(Table::ImpCtaCod, code).set(Table::ImpCtaFecD, from);
    }

    void inPanel(DescribePanel panel, const char *code, const std::function<void(WorkWindow &)> &use)
    {
        const BalanceLine line{.account = {code, from}};
        const auto open = [&] { DetailWindow(desk, panel({tables, filing, line.account}), filing, line, true).exec(); };
        inList(open, [&](WorkWindow &list) {
            use(list);
            list.hide(); // without settling with a balance that isn't there
        });
    }

    static constexpr Date from{1, 1, 1996};
    Filing filing;
};
