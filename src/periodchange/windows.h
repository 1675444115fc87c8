// The windows of the change of period.
#pragma once

#include "screen/window.h"

// Changes the period, as often as the user likes. Returns the report date that is in force in the end.
Date wcambper(Window &opener);

// The company's setting of each table.
void wtablas(Window &opener, const Filing &filing);
