// The frame of every window, and the shapes of windows. Nothing here knows a table by its name.
//
// A window is a Window (window.h), which has its menus, keys and commands; messages.h tells and asks, help.h helps,
// and program.h is what both programs begin with. An input (input.h) holds one value as its mask wants it; calculator.h
// helps to type it.
//
// Forms enter one row, and build on each other:
//
//     form.h         the fields of a row; forminputs.h lays them out, ledger.h as wholes and parts
//     headerform.h   the same with lines below it
//     rowform.h      how a work list opens either of them
//     holding.h      how they hold, store and put back rows while others work in the same folder
//
// Grids show rows or are typed into, and differ in what feeds them:
//
//     grid.h         only shows; fed row by row from tables, as far as one scrolls
//         list.h         a selection list or a view of one table
//         worklist.h     the rows of a filing, each with its form, and their total
//         filters.h      what is typed above either of them
//     editgrid.h     is typed into; fed by a GridSource
//         lines.h        stored one by one, each with its key: the lines of a form
//         memorylines.h  held in memory, until their window stores them
//         typedgrid.h    such a window, described
//
// widegrid.h, gridsizes.h, heading.h, button.h and look.h are what these share.
#pragma once
