// Grids with more columns than a screen takes at their full widths.
#pragma once

#include "screen/editgrid.h"

// A grid that is typed to the right. When its columns are that many, their captions take several lines and
// each is as wide as what it holds, so that a whole line stays in sight.
EditGrid *makeLinesGrid(std::vector<EditColumn> columns, GridSource &source, Window &window);
