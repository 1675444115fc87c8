// The valuation of many state securities in one run. analyticbalance.h has that of a single one.
#pragma once

#include "analyticbalance/analyticbalance.h"

// Looks each instrument and each quote up only once, so it shouldn't outlive its run.
class StateValuation
{
public:
    explicit StateValuation(Tables &tables) : tables_(tables) {}

    // `issued` is the instrument whose date of issue counts.
    StateSecurityValue of(const Row<VALESTVD> &security, const std::string &issued);

private:
    struct Instrument
    {
        Date issued;
        int issuer = 0;
    };
    const Instrument &instrument(const std::string &id);
    const Decimal &quote(Date date);

    Tables &tables_;
    std::map<std::string, Instrument> instruments_;
    std::map<Date, Decimal> quotes_;
};
