// The windows of the notes to the statements.
#pragma once

#include "screen/window.h"

void tnotaste(Window &opener, const Filing &filing); // the notes as a text
void wimpnota(Window &opener, const Filing &filing); // takes that text from a document
void wnotas(Window &opener, const Filing &filing);   // opens the notes document in the word processor
void wimporta(Window &opener, const Filing &filing); // replaces it by another document
