// Moving securities between their previsional and non-previsional twin accounts. twins.h has the rules.
// The panels stay open beside the main window, and list the securities of all filings.
#pragma once

class Window;

void wmodifin(Window &opener); // of the state
void wmodvali(Window &opener); // in financial institutions
void wmodvale(Window &opener); // of companies
