// The table files hold text in Windows-1252; the programs hold it in UTF-8.
#pragma once

#include <string>
#include <string_view>

// What a table file's bytes say, without the blanks that pad them.
std::string textFromFile(std::string_view bytes);

// The bytes that a table file holds for a text. A character that it can't hold becomes "?".
std::string textForFile(std::string_view text);

// Whether every character has a place in a table file.
bool fitsFile(std::string_view text);

// How many characters a text has.
std::size_t length(std::string_view text);

// In capitals, accented letters too.
std::string capitals(std::string_view text);

// As searches compare texts: in capitals and without accents.
std::string searchable(std::string_view text);

// Without the blanks at its end, or at both ends.
std::string_view withoutTrailingBlanks(std::string_view text);
std::string_view trimmed(std::string_view text);

// A text with one character replaced by another text, or taken out; without the blanks at its end.
std::string psustitu(std::string_view text, char32_t character, std::string_view replacement);

// Names of tables, fields, tags and users compare without regard to the case of their letters.
bool sameName(std::string_view a, std::string_view b);

// A file's name made of a stored text: nothing in it leads out of the folder.
std::string fileNameOf(std::string_view text);
