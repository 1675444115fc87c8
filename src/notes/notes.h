// The notes to a filing's statements. Up to 2006 they are a text in its transfer row; later a document in
// the working folder, one for each company and report date. windows.h has their windows.
// What can't be done throws, in the user's language, and changes nothing.
#pragma once

#include "tables/tables.h"

// The name of a filing's notes in the working folder, such as "ACME31-03-08.doc".
std::string notesName(Tables &tables, const Filing &filing, std::string_view ending = ".doc");

// The notes document; where there is none yet, it is made as a copy of "PatronNotas.doc".
std::filesystem::path notesDocument(Tables &tables, const Filing &filing);

// Makes a document the filing's notes document, in place of the one that it had.
void importNotes(Tables &tables, const Filing &filing, const std::filesystem::path &document);

// Makes a text the filing's notes, in place of the one that it had.
void pactnota(Tables &tables, const Filing &filing, const std::string &text);
