// Commands that do more than open one object, and the few that need no other room.
#pragma once

#include "appshell/commands.h"

// Tells the user something, and no more.
Object notice(const char *text);

// Marks which balance lines are shown, and says when it is done.
Object markVisible(void (*pass)(Tables &, const Filing &));

void rebuildAllIndexes(Window &window);
void rebuildDerivedValues(Window &window);
void setPdfViewer(Window &window);
void closeProgram(Window &window);
void showContents(Window &window);
void searchHelp(Window &window);
void aboutProgram(Window &window);
