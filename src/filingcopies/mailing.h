// The tables of a filing, mailed to the supervisor, whose address the environment variable MAILKVN holds.
#pragma once

#include "tables/filing.h"

class Window;

enum MailSession { NoSession = 0, MailProgram = 1, SmtpServer = 2 }; // as a company's row stores it

void wenviarm(Window &opener, const Filing &filing); // attaches, sends, and tells the outcome
void wconfmai(Window &opener, const Filing &filing); // how the filing's company sends its mail
