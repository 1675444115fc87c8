// The supervisor's rule for the solvency margin and the minimum capital, on exact fractions. Letters and
// numbered totals are those of the printed tables of chapter I.
//
// Group I is general insurance, group II life insurance. Life without mathematical reserve is measured
// like group I; life with one has a measure of its own.
#pragma once

#include "tables/decimal.h"

// An amount taken at one rate up to a limit, and at a lower rate beyond it.
struct MarginScale
{
    Fraction first, excess;

    Fraction total() const { return first + excess; }
};

// The claims of 36 months, at the value of the report date.
struct ClaimSums
{
    Amount net;   // X
    Amount ceded; // Y

    Fraction retention() const; // A
    bool retainsOverHalf() const;
    // An amount times A, though reinsurance never takes off more than half.
    Fraction retained(const Fraction &amount) const;
};

// Tables I.2.i and I.2.ii.
struct SolvencyMargin
{
    Amount basicCapital; // for one branch
    Amount premiums;     // of 12 months
    Amount claims;       // of 36 months
    Amount reserveAtEnd, reserveAtStart;
    ClaimSums reinsurance; // give A

    MarginScale total1() const;
    Fraction total2() const; // the minimum by premiums

    Amount total3() const;
    Fraction yearlyClaims() const;
    MarginScale total4() const;
    Fraction total5() const; // the minimum by claims

    Fraction margin() const;
};

// Table I.2.iii.
struct MathematicalReserveMargin
{
    Amount insured;      // a
    Amount reserve;      // b
    Amount cededInsured; // d
    Amount cededReserve; // e

    Amount atRisk() const { return insured - reserve; }                // c
    Amount cededAtRisk() const { return cededInsured - cededReserve; } // f

    Fraction total6() const;
    Fraction total7() const;
    Fraction total8() const { return total6() + total7(); }
};

// The authorised branches that count for the minimum capital.
struct CountedBranches
{
    int count = 0; // the two of life among them
    bool life = false;
    bool pensionLife = false;

    int general() const { return life ? count - 1 - int(pensionLife) : count; }
};

// Table I.1.
struct MinimumCapital
{
    CountedBranches branches;
    bool reinsurer = false;
    Amount basicCapital; // for one branch
    Amount pensionAddition;
    Fraction marginI = {}, marginII = {};

    Fraction basicI() const;
    Fraction basicII() const;
    Fraction basicForReinsurance() const;

    Fraction groupI() const;
    Fraction groupII() const;
    Fraction total() const;
};
