// How forms and their lines hold and store rows while other users work in the same folder.
#pragma once

#include "screen/form.h"

inline constexpr char rowHeld[] = "Registro  reservado por otro";
inline constexpr char rowExists[] = "Ya existe el registro";
inline constexpr char rowGone[] = "No se encontro el registro";
inline constexpr char dropChanges[] = "Descarta modificaciones (S/N)";
inline constexpr char reallyDelete[] = "Realmente desea eliminar estos datos? ";

KeyStart keyOf(const AnyRow &row);            // its primary key
KeyStart keyOf(const AnyRow &row, int parts); // the beginning of that
bool sameKey(const AnyRow &a, const AnyRow &b);

// Holds a stored row, at one try, and reads it again now that nobody else can change it.
Refusal holdRow(Tables &tables, AnyRow &row, std::optional<RowLock> &lock);

// Holds a row that a delete needs. While another user has it, a box says so after each try; leaving
// the box with Esc cancels the work.
RowLock awaitRow(Window &window, const AnyRow &row);

// Inserts a new row, or saves what was changed of a stored one.
Refusal storeRow(Tables &tables, AnyRow &row);

// A row as it is before a change. What follows from the change is stored with it or not at all: when that fails or is
// cancelled, the row is put back.
class RowBefore
{
public:
    RowBefore(Tables &tables, const AnyRow &changing); // not yet stored; a new row has no before
    void follow(const AnyRow &changed, const std::function<void()> &step);

private:
    void putBack(const AnyRow &changed);

    Tables &tables_;
    std::optional<AnyRow> row_;
};

// Runs a short step as the window's work and then tells what it refused. True when it went through.
bool goesThrough(Window &window, const std::function<Refusal()> &step);
