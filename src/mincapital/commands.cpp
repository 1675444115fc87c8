// The computation of the minimum capital, as the user runs it.
#include "mincapital/windows.h"

#include "mincapital/mincapital.h"
#include "screen/input.h"
#include "screen/messages.h"

bool showMinimumCapital(Window &window, const Filing &filing)
{
    Fraction capital;
    const bool computed = window.work([&] {
        try {
            capital = pcapmin(window.tables(), filing);
        } catch (const Cancelled &) { // unlike most, this cancel costs something: the earlier result
            throw std::runtime_error("Programa cancelado por el usuario");
        }
    });
    if (computed)
        tellMinimumCapital(window, capital);
    return computed;
}

void tellMinimumCapital(Window &window, const Fraction &capital)
{
    inform(&window, fromText("Capital Mínimo calculado = " + capital.rounded(0).stored(0)));
}
