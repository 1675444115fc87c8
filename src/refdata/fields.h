// Currencies and companies in forms and lists, a line of a description each.
#pragma once

#include "refdata/refdata.h"
#include "screen/rowform.h"
#include "screen/worklist.h"

// The company and the report date of a filing, above a panel's rows.
Heading filingHeading(Tables &tables, const Filing &filing,
                      const char *company = "Empresa:", const char *date = "Información al:");

// The currency with its name, then the day of its rate, which must be stored, with the rate beside it.
FormField currencyField(const Valued &valued);
// The amount in that currency, with what it gives in national currency. That is kept in `stored`, where the row
// has a field for it.
FormField amountField(const QString &label, const QString &nationalLabel, const Valued &valued, AnyField stored = {});

// Their parts, for a form that sets them otherwise.
FormField rateDayField(const Valued &valued);
FormField rateField(const Valued &valued);
FormField nationalField(const QString &label, const Valued &valued, AnyField stored = {});

// A figure that goes into a total of the balance: one that has no room there is refused.
FormField forBalance(FormField figure);

Column rateColumn(const QString &caption, Tables &tables, const Valued &valued);
Column nationalColumn(const QString &caption, Tables &tables, const Valued &valued);

// The fields in which a row names a company of the register, and those that it may name.
struct NamedCompany
{
    AnyField entityType, code;
    // Why a company can't stand in this row; F4 offers the others.
    std::function<Refusal(const Row<EMPRESAS> &, const AnyRow &)> refuses = nullptr;
    // Where one that isn't registered may be named, under the code `unregistered`: the field of its name.
    AnyField ownName = {};
    const char *none = nullptr; // where none need be named: the code that is stored for a blank one

    std::string name(Tables &tables, const AnyRow &row) const;
};
inline constexpr char unregistered[] = "9999";

// Refuses all but insurers and mutuals, and the company of the row's own filing.
Refusal onlyOtherInsurers(const Row<EMPRESAS> &company, const AnyRow &row);

// Entity type, code and name, all of the row's key.
FormField companyField(const QString &label, const NamedCompany &company);
Column companyColumn(const QString &caption, Tables &tables, const NamedCompany &company);
