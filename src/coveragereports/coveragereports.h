// The reports on how investments cover a company's obligations and its minimum capital. Their figures come from
// diversification/. Each follows the categories in force at the report date.
#pragma once

#include "report/output.h"
#include "tables/tables.h"

void riii1(Tables &tables, Output &output, const Filing &filing); // the balance of cover; stores the row of III.2 first
void riii2(Tables &tables, Output &output, const Filing &filing); // the computable investments

// III.3, the diversification with its detail; each pair before 01/07/2011, and from then on.
void rdivinvn(Tables &tables, Output &output, const Filing &filing); // non-previsional
void rdinvnop(Tables &tables, Output &output, const Filing &filing);
void rdivinvp(Tables &tables, Output &output, const Filing &filing); // previsional
void rdinvpre(Tables &tables, Output &output, const Filing &filing);
