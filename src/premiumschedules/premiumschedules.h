// Schedules of premiums that no computation reads: they reach the supervisor with the filing's tables.
#pragma once

#include "screen/window.h"

// Monthly premiums without adjustment: of type "A", life with a mathematical reserve, or "C", group insurance.
void tprimsin(Window &opener, const Filing &filing, const char *type);

// Net premiums by branch and currency, under a concept: "P".
void tprimxmo(Window &opener, const Filing &filing, const char *conceptCode);
