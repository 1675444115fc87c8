// The window of the fixed-asset table.
#pragma once

#include "screen/window.h"

void wcuadrob(Window &opener, const Filing &filing);
