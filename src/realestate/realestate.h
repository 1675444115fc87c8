// A filing's properties, entered in one of three ways by its date. property.h has their values.
#pragma once

#include "screen/window.h"

void wvalinmo(Window &opener, const Filing &filing, bool update); // since April 2006: a list with its form
void tvalinm2(Window &opener, const Filing &filing);              // from 2004: a grid in three views
void tvalinmo(Window &opener, const Filing &filing);              // up to 2003: a grid without the historic cost
