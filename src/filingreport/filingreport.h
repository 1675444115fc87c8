// What the reports of a filing share: their head, and the amounts and names of accounts.
// statement.h prints accounts as lines, accountgrid.h as a grid.
#pragma once

#include "report/report.h"

// What a report's head says besides the company.
struct Titles
{
    std::string title = {};
    std::string subtitle = {};
    bool undatedWithoutCompany = false; // a company that isn't known leaves the date blank too
    std::string dateLabel = "Información al:";
    std::string date = {}; // blank: the report date
};

Head filingHead(Tables &tables, const Filing &filing, const Titles &titles);

// What the filing holds for exactly this code: the amount of its latest version, else 0.
Amount accountAmount(Tables &tables, const Filing &filing, std::string_view code);

// The chart's name for a code: of the latest version that began by the report date, else of the first.
std::string accountName(Tables &tables, const Filing &filing, std::string_view code);
