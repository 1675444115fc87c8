// Several tables as they stand at one moment, with their memo files.
//
//     const Snapshot moment(tables, {BALANCE::definition, TRANSFER::definition});
//
// While it lives, `tables` reads them as they stood when it was made, each between two changes, and
// look-ups take no locks. Others go on reading, but wait to change or to open these tables. So it is
// for a moment's work: ask the user nothing, and neither change nor close the tables meanwhile.
#pragma once

#include "tables/tables.h"

class Snapshot
{
public:
    Snapshot(Tables &tables, std::vector<const TableDefinition *> which);
    ~Snapshot();
    Snapshot(const Snapshot &) = delete;

    // The files of one of its tables, to copy them.
    const File &rows(const TableDefinition &table) const;
    File memos(const TableDefinition &table) const;

private:
    explicit Snapshot() = default;

    std::map<const TableDefinition *, std::shared_ptr<OpenTable>> held_;
};
