// Schedules of claims, and the coverage state, whose rules stand in coverage.h.
#pragma once

#include "screen/window.h"

class Output;

// The vehicles insured and their claims by year of occurrence, for own damage and civil liability.
void tsiniest(Window &opener, const Filing &filing);

// Confirmed claims that are payable to other insurers. Without `update` they are only looked at.
void wsinapag(Window &opener, const Filing &filing, bool update);

// The months of the coverage state. `print` is the report of one.
using CoverageReport = void (*)(Tables &, Output &, const Filing &, Date month);
void westcob(Window &opener, const Filing &filing, CoverageReport print);
