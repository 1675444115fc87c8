// What makes a form one of a filing's: it accepts a key only when the filing has the rows that it
// needs, waits for the delivery row before a delete, and stamps that row with every save and delete.
//
//     HeaderForm(opener, ofFiling(description, {Need::FreeDelivery, Need::Transfer}), start).runModal();
//
// The filing is that of the form's row.
#pragma once

#include "company/company.h"
#include "screen/headerform.h"

FormDescription ofFiling(FormDescription form, const std::vector<Need> &needs);
HeaderDescription ofFiling(HeaderDescription form, const std::vector<Need> &needs);

// A form headed by the filing's transfer row, which it makes when it is missing. Several users may work
// below the same one.
//
//     editTransfer(opener, {.title = "Nuevos Aportes de Capital", .help = 2, .lines = contributions}, filing);
struct TransferForm
{
    QString title;
    int help;
    const char *companyLabel = "Empresa:", *dateLabel = "Información al:";
    std::vector<FormField> fields = {}; // of the transfer row; without them the form opens in its lines
    std::optional<LinesDescription> lines = {};
    QString linesCaption = {};
    std::vector<LinesView> views = {};
};
void editTransfer(Window &opener, const TransferForm &form, const Filing &filing);
