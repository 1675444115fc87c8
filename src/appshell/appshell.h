// The main window of the capture program, and all that can be opened from it:
//
//     menus.cpp       the table of commands; start here
//     commands.h      what the table says of each
//     object.h        what a command runs; flows.h has the commands that do more than open one thing
//     session.h       the filing in force, and what else the main window holds
//     mainwindow.h    the window; desk.h is its face
#pragma once
