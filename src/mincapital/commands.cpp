// The computation of the minimum capital, as the user runs it.
#include "mincapital/windows.h"

#include "mincapital/capital.h"
#include "screen/input.h"
#include "screen/messages.h"

namespace {

std::optional<Fraction> computed(Window &window, const Filing &filing)
{
    std::optional<Fraction> capital;
    window.work([&] {
        try {
            capital = pcapmin(window.tables(), filing);
        } catch (const Cancelled &) { // unlike most, this cancel costs something: the earlier result
            throw std::runtime_error("Programa cancelado por el usuario");
        }
    });
    return capital;
}

} // namespace

bool computeMinimumCapital(Window &window, const Filing &filing)
{
    return computed(window, filing).has_value();
}

bool showMinimumCapital(Window &window, const Filing &filing)
{
    const std::optional<Fraction> capital = computed(window, filing);
    if (capital)
        tellMinimumCapital(window, *capital);
    return capital.has_value();
}

void tellMinimumCapital(Window &window, const Fraction &capital)
{
    inform(&window, fromText("Capital Mínimo calculado = " + capital.rounded(0).stored(0)));
}
