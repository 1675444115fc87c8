// The work lists of the detail rows behind the lines of the screens. Each keeps the rows of one side.
#pragma once

#include "diversification/investments.h"

class Window;

using DetailList = void (*)(Window &opener, const Filing &filing, Side side);

void winvxins(Window &opener, const Filing &filing, Side side);      // by institution, before 01/07/2011
void winvxbco(Window &opener, const Filing &filing, Side side);      // by institution, since
void winvxbcoCards(Window &opener, const Filing &filing, Side side); // by issuer of credit cards
void wvalxemi(Window &opener, const Filing &filing, Side side);      // shares and bonds by issuer
void wtitxfid(Window &opener, const Filing &filing, Side side);      // by financial trust
void wfinvxad(Window &opener, const Filing &filing, Side side);      // by investment fund
void wvexxemi(Window &opener, const Filing &filing, Side side);      // foreign securities by issuer and country
