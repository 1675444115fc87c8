// II.2: the reserves of group disability and death insurance, by kind and by cover.
#include "capitalreports/capitalreports.h"

#include "filingreport/accountgrid.h"

namespace {

using Accounts = std::map<int, Codes>; // of a row, by column

// Columns 1 to 3 are the covers and 4 is the total. The cover number is also a part of the account
// code, so the two numberings must stay the same.
constexpr int covers = 3, totalColumn = covers + 1;

// Each cover has this account below its own.
Accounts byCover(const std::string &account)
{
    Accounts accounts;
    // For "2.1." column 1 gets "2.2.10.1.1.2.1.", column 2 "2.2.10.1.2.2.1." and so on, and the
    // total column collects all three codes.
    for (int cover = 1; cover <= covers; ++cover) {
        accounts[cover] = {"2.2.10.1." + std::to_string(cover) + "." + account};
        accounts[totalColumn].push_back(accounts[cover].front());
    }
    return accounts;
}

// For reserves not split by cover: "4.1." gives "2.2.10.1.4.1." in the total column, and the
// covers get no accounts.
Accounts overall(const std::string &account)
{
    return {{totalColumn, {"2.2.10.1." + account}}};
}

// Works on its own copy of `accounts`, so the caller's map is unchanged. The codes of a column are
// appended, not replaced, which makes the cell the sum of both sets.
Accounts joined(Accounts accounts, const Accounts &more, const std::string &sign = "")
{
    for (const auto &[column, codes] : more)
        for (const std::string &code : codes)
            accounts[column].push_back(sign + code);
    return accounts;
}

struct Reserve
{
    std::string label;
    Accounts gross, ceded; // the reinsurers' share is negative in the balance
};

// With 100 gross and a ceded balance of -30, the second line shows 30 through the sign "-", and
// the net simply adds the two as they stand: 70. The rows keep the addresses of both looks, so no
// temporary may be passed.
void addRows(std::vector<GridRow> &rows, const Reserve &reserve, const RowLook &caption, const RowLook &line)
{
    rows.push_back({.label = reserve.label, .look = &caption});
    rows.push_back({.label = "TOTAL", .indent = 1, .look = &line, .own = reserve.gross});
    rows.push_back({.label = "A CARGO REASEG.", .indent = 1, .look = &line, .own = joined({}, reserve.ceded, "-")});
    rows.push_back({.label = "NETO", .indent = 1, .look = &line, .own = joined(reserve.gross, reserve.ceded)});
}

constexpr RowLook kind{.height = 30, .baseline = 22, .bold = true, .withNext = true};
constexpr RowLook totalsCaption{.height = 26, .bold = true, .shade = Shade::Medium, .rule = RowLook::Rule::Whole};
constexpr RowLook totalsLine{.height = 21, .bold = true, .shade = Shade::Medium};

} // namespace

void rii2(Tables &tables, Output &output, const Filing &filing)
{
    const Reserve reserves[] = {
        {"SINIESTROS EN PROC. DE LIQUIDACIÓN", byCover("2.1."), byCover("2.2.")},
        {"SINIESTROS INCURR. PERO NO SUFIC. REPORTADOS", byCover("3.1."), byCover("3.2.")},
        {"SINIESTROS INCURR. PERO NO REPORTADOS", overall("4.1."), overall("4.2.")},
        {"RESERVA POR INSUFICIENCIA DE CÁLCULO", overall("5.1."), overall("5.2.")},
    };
    const Accounts payable = byCover("1."); // reinsurers have no share in it
    std::vector<GridRow> rows{{.label = "SINIESTROS LIQUIDADOS A PAGAR", .look = &kind, .own = payable}};
    // Starts from the claims payable, which have no ceded part, and gathers the accounts of each
    // reserve in the loop. As two of the reserves have accounts in the total column alone, that
    // column can differ from the sum of the three covers.
    Reserve all{"TOTALES", payable, {}};
    for (const Reserve &reserve : reserves) {
        addRows(rows, reserve, kind, look::line);
        all = {all.label, joined(all.gross, reserve.gross), joined(all.ceded, reserve.ceded)};
    }
    addRows(rows, all, totalsCaption, totalsLine);

    printGrid(tables, output, filing,
              {.sheet = {.document = "II2 - Res.Téc.Seg.Colect.Inv"},
               .titles = {.title = "II.2 - RESERVAS TECNICAS SEGURO COLECTIVO DE INVALIDEZ Y FALLECIMIENTO",
                          .undatedWithoutCompany = true},
               .columns = {{"FALLECIMIENTO"}, {"SUBSIDIO TRANSITORIO"}, {"INCAPACIDAD TOTAL"}, {"TOTAL"}},
               .commonTitles = {{"SEGURO COLECTIVO", 1, totalColumn}},
               .rows = rows});
}
