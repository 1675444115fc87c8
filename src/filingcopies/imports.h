// Figures that the company prepares outside the system: the balance's amounts, and foreign securities.
// A file is read and checked whole before anything is stored, and then stored in one step.
#pragma once

#include "analyticbalance/analyticbalance.h"

class Window;

// ---- The amounts of the period. Nothing else of a line changes, and no total follows.

struct ImportedAmounts
{
    std::vector<Row<BALANCE>> lines; // of the filing, with their new amounts
    std::vector<Account> unknown;    // that the filing has no line for, as they come
};

// Both throw std::runtime_error, which names the line, for what is no amount or has no room in its field.
ImportedAmounts amountsInText(Tables &tables, const Filing &filing, const std::filesystem::path &file);
ImportedAmounts amountsInWorkbook(Tables &tables, const Filing &filing, const std::filesystem::path &file);
void storeImported(Tables &tables, const ImportedAmounts &amounts);

void pimporta(Window &opener, const Filing &filing); // asks for a text file with the fields of BALANCE
void pimporte(Window &opener, const Filing &filing); // asks for a workbook like the one that the balance exports

// ---- Foreign securities

// What must be corrected in a workbook of them, row by row.
std::vector<std::string> rvalvale(Tables &tables, const Filing &filing, const std::filesystem::path &file);
// The same; and when there is nothing, they take the place of the filing's, their accounts get their detail
// totals, and chapter 10 follows.
std::vector<std::string> pimpexcv(Tables &tables, const Filing &filing, const std::filesystem::path &file);

void wimpvale(Window &opener, const Filing &filing);
