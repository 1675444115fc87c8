// What the forms of detail rows share: how they open, and their recurring fields.
#pragma once

#include "accountdetail/totals.h"
#include "screen/filters.h"
#include "screen/form.h"

// Opens a form on one row and returns when it is closed. New rows are typed one after the other.
void editRow(Window &opener, FormDescription form, const AnyRow &row, Mode mode);

// A code of a reference table, and its name beside it. F4 offers `list`, or else the table's rows.
using CodeList = std::string (*)(Window &);
FormField codeField(const QString &label, AnyField field, AnyField name, const char *table, CodeList list = nullptr);
FormField nameField(const std::vector<AnyField> &code, AnyField name);
Filter nameFilter(AnyField name); // of such a list

// The day of an exchange rate, which must be stored; the rate; and the amount that it gives in national
// currency, which is kept in `stored` where the row has a field for it.
FormField rateDayField(const Valued &valued);
FormField rateField(const Valued &valued);
FormField nationalField(const QString &label, const Valued &valued, AnyField stored = {});

FormField asKey(FormField field); // of its row
