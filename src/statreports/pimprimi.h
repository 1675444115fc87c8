// The complete print-out of a filing: its reports with one running page count, and then their index.
#pragma once

#include "report/printrun.h"
#include "tables/tables.h"

struct IndexedReport
{
    std::string title;
    std::function<void(Tables &, Output &, const Filing &)> print;
};

// The index also takes the place of the folder's last one (INDICERE). A cancel ends all, and leaves that
// as it was.
void pimprimi(Tables &tables, PrintRun &run, const Filing &filing, const std::vector<IndexedReport> &reports);
