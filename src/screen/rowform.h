// The forms behind work lists: how they open, and fields that recur. refdata/fields.h has those of
// currencies and companies.
#pragma once

#include "screen/filters.h"
#include "screen/headerform.h"

// Opens a form on one row and returns when it is closed. New rows are typed one after the other; the list
// that opened the form shows each as it is added.
void editRow(Window &opener, FormDescription form, const AnyRow &row, Mode mode);
// The same for a row with lines. Once the row is stored, the cursor goes on to them.
void editRow(Window &opener, HeaderDescription form, const AnyRow &row, Mode mode);

// A code of a reference table with its name beside it. F4 offers `list`, or else the table's rows.
using CodeList = std::string (*)(Window &);
FormField codeField(const QString &label, AnyField field, AnyField name, const char *table, CodeList list = nullptr);
FormField nameField(const std::vector<AnyField> &code, AnyField name); // the name alone
Filter nameFilter(AnyField name);                                      // of such a list

// An amount that follows from the others, kept up while they are typed; stored where the row has a field for it.
FormField figureField(const QString &label, std::function<Decimal(Tables &, const AnyRow &)> figure,
                      AnyField stored = {});

FormField asKey(FormField field); // of its row

// Gives a new row the number that its key ends in: one above the highest of its brothers, and once the field is
// full the first that is free. Refused when none is. Serves as the `beforeStore` of lines.
Refusal giveNumber(Tables &tables, AnyRow &row);
