// Tables I.3 and I.4: monthly premiums and claims, adjusted to the report date.
#include "solvency/solvency.h"

#include "solvency/monthlytable.h"

#include <algorithm>

namespace {

// Opens the windows for monthly premiums and claims. Each entry function puts together a
// MonthlyTable from a title, a help number, the storage of its kind, a type letter and a fresh
// list of columns, and hands it to editMonths, which runs the window. The column lists mix typed
// amounts with figures calculated by PremiumMonth or ClaimMonth.
std::vector<LineColumn> premiums()
{
    return {{" Primas ", SOLVPRI1::solvpripri},
            monthFigure(" Primas actualizadas ", &PremiumMonth::adjustedPremiums),
            {" Anulaciones ", SOLVPRI1::solvprianu},
            monthFigure(" Anulaciones actualizadas ", &PremiumMonth::adjustedAnnulments),
            monthFigure(" Primas netas ", &PremiumMonth::net),
            monthFigure(" Primas Netas Actualizadas ", &PremiumMonth::adjustedNet)};
}

// Where the typed amount of ceded claims stands: before the net, or behind the net and its
// adjusted value.
enum class Ceded { BehindNet, BeforeNet };

std::vector<LineColumn> claims(Ceded place)
{
    std::vector<LineColumn> columns{{" Importe Siniestros ", SOLVSIN1::solvsinsin},
                                    monthFigure(" Siniestros pag.actualizados ", &ClaimMonth::adjustedPaid),
                                    {" Gastos liquidación ", SOLVSIN1::solvsingto},
                                    monthFigure(" Gastos liquidación actualizado ", &ClaimMonth::adjustedCosts),
                                    {" Sin Recup.terceros y salvataje ", SOLVSIN1::solvsinsrt},
                                    monthFigure(" Siniestros recup.actualizados ", &ClaimMonth::adjustedRecoveries),
                                    monthFigure(" Neto ", &ClaimMonth::net),
                                    monthFigure(" Valor actual neto ", &ClaimMonth::adjustedNet),
                                    monthFigure(" Valor actual reaseg.pasivos ", &ClaimMonth::adjustedCeded),
                                    monthFigure(" Valor act.neto-reaseg.pasivos ", &ClaimMonth::adjustedRetained)};
    // Found by caption, spaces included. A changed caption would give the end of the list, and net
    // + 2 would then point beyond it.
    const auto net = std::ranges::find(columns, QString(" Neto "), &LineColumn::caption);
    // Of the ten columns the net is at index 6. BehindNet steps over it and its adjusted value, so
    // the new column goes to 8, just before the adjusted ceded amount; with BeforeNet it takes 6
    // and pushes the net to 7.
    columns.insert(place == Ceded::BeforeNet ? net : net + 2, {" Sin.de Reaseg.Pasivos ", SOLVSIN1::solvsinsrp});
    return columns;
}

} // namespace

void ti3i(Window &opener, const Filing &filing)
{
    const QString title = "Cuadro I.3.i) Determinación de primas - seguros generales";
    // The field adjusted keeps its default of true, so the coefficient is shown and the exemption
    // from the quarter can apply.
    editMonths(opener, {title, 38, premiumTables, "G", premiums()}, filing);
}

void ti3ii(Window &opener, const Filing &filing)
{
    const QString title =
        "Cuadro I.3.ii) Determinación de primas margen de solvencia - Vida que no genera reservas matemáticas";
    editMonths(opener, {title, 39, premiumTables, "V", premiums()}, filing);
}

void ti4i(Window &opener, const Filing &filing)
{
    const QString title = "Cuadro I.4.i) Determinación de siniestros - seguros generales";
    editMonths(opener, {title, 40, claimTables, "G", claims(Ceded::BehindNet)}, filing);
}

void ti4ii(Window &opener, const Filing &filing)
{
    const QString title = "Cuadro I.4.ii) Determinación de siniestros - Vida que no generan reserva matemática";
    editMonths(opener, {title, 41, claimTables, "V", claims(Ceded::BeforeNet)}, filing);
}

void ti4iii(Window &opener, const Filing &filing)
{
    const QString title =
        "Cuadro I.4.iii) Determinación del Coeficiente de Reaseguro para seguros de vida que no generan res.matem.";
    // Same layout as for general insurance; the letter keeps these lines apart from the other
    // claims in the same storage.
    editMonths(opener, {title, 42, claimTables, "R", claims(Ceded::BehindNet)}, filing);
}
