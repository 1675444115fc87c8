// The commands of the capture program. One table, in menus.cpp, says of each the identifier that
// calls it, what users read, the object that it runs and the filings that it concerns. The menus, the
// toolbar and the complete print-out all follow it.
#pragma once

#include "appshell/object.h"

#include <string_view>
#include <vector>

// The filings that a command concerns. It is hidden for the others.
struct Concern
{
    Date end = {}; // only filings before this day
    bool (*branches)(const Branches &) = nullptr;

    bool holdsAt(Date reportDate) const { return end.empty() || reportDate < end; } // whatever the branches
    bool holds(const Session &session) const;
};

struct Command
{
    std::string_view identifier;
    std::string_view caption; // the access key is marked with "&" where it isn't the usual one
    Object object = {};
    Concern concern = {};
    std::string_view title = {};       // of a report: its title in the index of the complete print-out
    std::vector<Command> submenu = {}; // without an identifier: a menu
    std::optional<Object> gate = {};   // of a menu: unless it succeeds, the complete print-out leaves the menu out
    bool ofFrame = false;              // one that every window has: it runs whatever has become of the filing
};

// The menus of the main window, from left to right, with all that is in them. A command without a
// caption stands in no menu; one with neither caption nor identifier is a line between others.
const std::vector<Command> &menus();

// The command that an identifier names, letter case ignored; none: null.
const Command *commandNamed(std::string_view identifier);

// The reports among commands and in their submenus that have a title, in their order, hidden or not.
std::vector<Command> reportsIn(const std::vector<Command> &commands);

// A button of the toolbar, or another name by which a command is called.
struct Button
{
    std::string_view identifier;
    std::string_view command;
    std::string_view tip = {};
    std::string_view picture = {}; // none: no button
};
const std::vector<Button> &buttons();
