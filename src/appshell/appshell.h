// The shell of the programs. Here: small services that windows of every kind use. Beside it:
//
//     mainwindow.h   the capture program's window; desk.h is its face
//     session.h      the filing in force, and what else that window holds
//     commands.h     the table of commands, which stands in menus.cpp
//     object.h       what a command runs; flows.h has the commands that do more than open one thing
#pragma once

#include "screen/window.h"

#include <string>

// Asks with two lines of text. The answer is "S" yes, "N" no, "T" all or "G" none; "N" unless the
// user says otherwise.
char wconfirm(QWidget *opener, const QString &first, const QString &second = {});

// A text with one character replaced by another text, or taken out.
std::string psustitu(std::string_view text, char32_t character, std::string_view replacement);

// Shows a PDF file with the program that this user has set, and offers to set one when he has none.
void pabrirpd(Window &opener, const std::filesystem::path &file, const std::string &user);

// The log-on name, as rows keep it.
std::string userName();

// Builds the indexes of all tables again, showing in a box what is being done. Closes every open
// table of the program; they open again by themselves. Only the wait for a table that another user has
// open can be cancelled, and that ends the program. False then, and when a table failed.
bool indices(Window &opener);

// What both programs do before their first window opens.
class Program
{
public:
    Program(int &count, char **arguments, const QString &name);
    std::filesystem::path folder() const; // where it works: the one it was started in
    int run(Window &main);

private:
    QApplication application_;
};
