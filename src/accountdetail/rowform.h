// Fields that the forms of detail rows share.
#pragma once

#include "screen/form.h"

// A code of a reference table, and its name beside it. F4 offers `list`, or else the table's rows.
using CodeList = std::string (*)(Window &);
FormField codeField(const QString &label, AnyField field, AnyField name, const char *table, CodeList list = nullptr);
FormField nameField(AnyField code, AnyField name);

// The day of an exchange rate, which must be stored, and the rate beside it.
FormField rateDayField(AnyField currency, AnyField day);
FormField rateField(AnyField currency, AnyField day);

// A field as the key of its row.
FormField asKey(FormField field);
