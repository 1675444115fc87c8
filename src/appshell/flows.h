// Commands that do more than open one object, and the few that need no other room.
#pragma once

#include "appshell/commands.h"
#include "statreports/pimprimi.h"

// Tells the user something, and no more.
Object notice(const char *text);

// For the reports that rest on it. Says nothing unless it fails.
bool computeMinimumCapital(Window &window, const Filing &filing);

// Marks which balance lines are shown, and says when it is done.
Object markVisible(void (*pass)(Tables &, const Filing &));

// Sends reports to the printer, their pages numbered on. One that is cancelled or can't be printed
// doesn't stop the others; the latter are named at the end, and then Cancelled goes on.
Object printed(const std::vector<Command> &reports);

// The reports among commands that belong into the filing's complete print-out, whatever the company's
// branches. Runs the gates of their menus.
std::vector<IndexedReport> completeSet(const std::vector<Command> &commands, Window &window, Session &session);

// Sends those of all menus to the printer, with their index. Tells the user unless all was printed.
bool printAll(Window &window, Session &session);

void backUpFiling(Window &window, const Session &session);

// Warns, asks for the folder of a copy and runs the steps that read it back. Afterwards the filing in
// force is found anew.
Object restore(const Object &steps);
bool restoreChosen(Window &window, Session &session); // those steps

// The notes of a filing that has them in a document of the word processor: shown there, or sent to the
// printer of upright pages.
void showNotes(Window &window, const Filing &filing);
bool printNotes(Window &window, const Filing &filing);

// Later notes are a PDF file that the company makes itself, and is told where to put; one who only looks at the
// filing gets to see it.
void askForNotesPdf(Window &window, const Filing &filing);
void showNotesPdf(Window &window, const Session &session);

void rebuildAllIndexes(Window &window);
void rebuildDerivedValues(Window &window);
void setPdfViewer(Window &window);
void searchHelp(Window &window);
void aboutProgram(Window &window);

// The change of period; the main window then works on the report date that it hands back.
Object changePeriod();
