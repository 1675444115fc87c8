// The pickers and fields that the forms of securities are made of, and the forms of company securities.
// refdata/fields.h has the currency, its rate and the national value.
#pragma once

#include "refdata/fields.h"
#include "securities/securities.h"

struct ListDescription;

// ---- Pickers. Left without a choice they end "Nuevo".

using TypeTest = std::function<bool(std::string_view type)>;

// A row of a list whose cursor starts on the first row that `passed` doesn't hold of, as on the last choice.
std::optional<AnyRow> chooseAgain(Window &opener, const ListDescription &rows,
                                  const std::function<bool(const AnyRow &)> &passed);
// One of the types of instrument that pass the test. The cursor starts on `type`, which takes the choice.
bool chooseType(Window &opener, const TypeTest &offers, std::string &type);
// One of the instruments of such types that were issued by the report date.
std::optional<Row<INSTRUME>> chooseInstrument(Window &opener, Date reportDate, const TypeTest &offers);

// The form of a list whose new rows begin with the question for their denomination, which offers the last answer.
using RowForm = std::function<void(Window &, const AnyRow &, Mode)>;
RowForm afterDenomination(AnyField denomination, RowForm form);

// ---- Fields

// The instrument with its name, a part of the key. One form serves one type: F4 offers its instruments.
FormField instrumentField(AnyField instrument, const std::string &type);
// What a new row takes over from its instrument. A stored row keeps what it has.
FormField instrumentsOwn(const QString &label, AnyField field, AnyField instrument, AnyField source);

// It is needed, and not after the report date. With an instrument, it lies between that one's issue and maturity.
FormField acquiredField(const QString &label, AnyField day, AnyField instrument = {});
// Empty, or not before the day `since`, which the refusal calls `event`.
FormField maturityField(const QString &label, AnyField day, AnyField since, const char *event = "la adquisición");
FormField flagField(const QString &label, AnyField flag);             // "S" or "N"
FormField valuationField(AnyField valuation, bool mayMature = false); // market price or funding
FormField needed(FormField field);                                    // refuses to stay empty
// A part of the key that can be mended later. In a new row a key that exists is refused as soon as it is typed.
FormField mendableKey(FormField field, Mode mode);

// The row that a form starts on. A new one takes the rate of the report date, and has these flags set.
AnyRow proposed(AnyRow row, Mode mode, const Valued &valued, std::initializer_list<AnyField> flags);

// Opens the form of a row that keeps its rate or its national value. Storing values it anew; one who only looks or
// deletes sees what is stored, as the row's line shows it.
void editSecurity(Window &opener, FormDescription form, const AnyRow &row, Mode mode);

QString titleOfType(Tables &tables, std::string_view type); // for the form that serves it

// ---- Panels that list company securities behind the rows of their own table

// One column for both: what `own` shows, and for a company security what the other one shows.
Column orOfCompany(Column own, const Column &company);
Column orOfCompany(Column own, AnyField company);

Column totalled(Column column); // the national value, in a panel where other amounts follow it

// ---- The forms of company securities. A new row holds its type, and what companySecurity gives it.

void tobligne(Window &opener, const AnyRow &row, Mode mode); // a listed obligation, a trust or a certificate
void taccione(Window &opener, const AnyRow &row, Mode mode); // a listed share
void tvalempn(Window &opener, const AnyRow &row, Mode mode); // a share or an obligation that isn't listed
