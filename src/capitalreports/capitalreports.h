// Chapters I and II of a filing's reports: the minimum capital and the technical reserves.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

void rii1i(Tables &, Output &, const Filing &); // II.1.i: reserves for risks in course, by branch
