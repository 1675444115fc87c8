// An account grid: a listing whose figures are accounts. A column is a pattern of codes, and a row says
// what takes the place of "{n}" in them.
//
//     const auto branches = branchRows(tables, generalBranch);
//     {.sheet = {.document = "Reservas", .landscape = true},
//      .titles = {"RESERVAS"},
//      .rowTitle = "SECCION",
//      .columns = {{"BRUTAS", {"2.2.1.1.{n}.", "2.2.2.1.{n}."}},
//                  {"CEDIDAS", {"-2.2.1.2.{n}."}},
//                  {.title = "NETAS", .sumOf = {1, -2}}},
//      .rows = branches,
//      .total = "TOTALES"}
#pragma once

#include "filingreport/filingreport.h"
#include "report/listing.h"

#include <map>

// Accounts to be added; one that begins with "-" has its sign turned.
using Codes = std::vector<std::string>;

struct GridColumn
{
    std::string title;
    Codes codes = {};
    std::vector<int> sumOf = {}; // or earlier columns, counted from 1; a negative one is subtracted
    std::string label = {};      // below the title: "(1 - 2)"
};

struct GridRow
{
    std::string label;
    std::optional<std::string> n = {}; // "3", "1.2", or "" for the account above; a caption has none
    int indent = 0;
    const RowLook *look = nullptr; // none: that of a line, or of a caption
    std::map<int, Codes> own = {}; // by column, in place of all patterns; the other columns stay blank
};

struct AccountGrid
{
    Sheet sheet;
    Titles titles;
    std::string rowTitle = {}; // over the labels
    std::vector<GridColumn> columns;
    std::vector<CommonTitle> commonTitles = {}; // the labels are column 0
    int decimals = 2;
    std::vector<GridRow> rows;
    std::string total = {}; // the label of a last row that adds up all others; blank: none
};

// A row for each branch that `wanted` takes, or for all, in the order of their numbers.
std::vector<GridRow> branchRows(Tables &tables, bool (*wanted)(const Row<RAMAS> &) = nullptr);
bool generalBranch(const Row<RAMAS> &branch);

void printGrid(Tables &tables, Output &output, const Filing &filing, const AccountGrid &grid);
