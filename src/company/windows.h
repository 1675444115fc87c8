// The windows of companies, users and filings.
#pragma once

#include "screen/form.h"
#include "screen/list.h"

// The company data of filings with their authorised branches; opens on this one.
void tparame(Window &opener, const Filing &filing);

// The setting of one user: `kind` "ACROBAT" is the program that shows him PDF files.
void tparusr(Window &opener, const std::string &user, const std::string &kind, Mode mode);

// Shows a PDF file with the program that this user has set, and offers to set one when he has none.
void pabrirpd(Window &opener, const std::filesystem::path &file, const std::string &user);

// Selection lists.
std::optional<Row<PARAME>> wqz0021(Window &opener, const std::string &entityType); // a filing's company data
std::string wqz01y0(Window &opener);                                               // a country; blank without a choice
int wqz0240(Window &opener);                                                       // a branch; 0 without a choice
std::optional<AnyRow> wqz03y0(Window &opener, const std::string &user);            // a setting of this user
