// A filing with instruments and rates of its own, for tests of securities.
#pragma once

#include "accountdetail/panel.h"
#include "screen/lists.h"
#include "statesecurities/values.h"

class Portfolio : public AtList
{
protected:
    Portfolio()
    {
        clear<TIPOCAMB>(tables);
        clear<INSTRUME>(tables);
        clear<INSTRCAL>(tables);
        auto dollar = Row<TIPOCAMB>().set(TIPOCAMB::MonId, "US").set(TIPOCAMB::TipCamFec, filing.reportDate);
        add(tables, dollar.set(TIPOCAMB::TipCamImp, Decimal(25, 1)));
    }

    // Its name is its code. It was issued with the year 2010.
    Row<INSTRUME> issue(const char *id, const char *type, Date matures = {}, const char *currency = "US")
    {
        auto row = Row<INSTRUME>().set(INSTRUME::ItrId, id).set(INSTRUME::ItrNom, id).set(INSTRUME::ItrTItId, type);
        row.set(INSTRUME::ItrMonId, currency).set(INSTRUME::ItrIdIns, 40).set(INSTRUME::ItrFchVtoF, matures);
        return add(tables, row.set(INSTRUME::ItrFchEmi, Date(1, 1, 2010)));
    }

    static Account account(const char *code) { return {code, {1, 1, 1996}}; }

    Row<BALANCE> place(const char *code) const
    {
        return Row<BALANCE>().set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::ImpCtaFecD, account(code).from);
    }

    Filing filing{"A", "0001", Date(31, 3, 2015), 0};
};
