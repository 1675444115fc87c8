// What makes a form one of a filing's: it accepts a key only when the filing has the rows that it
// needs, holds the delivery row as long as its own, and stamps that row with every save and delete.
//
//     HeaderForm(opener, ofFiling(description, {Need::Delivery, Need::Company}), start).runModal();
//
// The filing is that of the form's row. A form headed by the transfer row names transferInUse as `inUse`.
#pragma once

#include "company/company.h"
#include "screen/headerform.h"

FormDescription ofFiling(FormDescription form, const std::vector<Need> &needs);
HeaderDescription ofFiling(HeaderDescription form, const std::vector<Need> &needs);
