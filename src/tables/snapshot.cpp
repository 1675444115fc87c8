#include "tables/snapshot.h"

#include <algorithm>

Snapshot::Snapshot(Tables &tables, std::vector<const TableDefinition *> which) : Snapshot()
{
    std::ranges::sort(which); // all take them in one order, so that no two wait for each other
    for (const TableDefinition *table : which)
        tables.open(*table); // may take long, and keeps nobody waiting yet
    for (const TableDefinition *table : which) {
        if (held_.contains(table))
            continue;
        const std::shared_ptr<OpenTable> open = tables.open(*table);
        open->standStill();
        held_[table] = open;
    }
}

Snapshot::~Snapshot()
{
    for (const auto &[table, open] : held_)
        open->goOn();
}

const File &Snapshot::rows(const TableDefinition &table) const
{
    const Dbf &dbf = held_.at(&table)->dbf();
    dbf.checkLength(dbf.head().rows);
    return dbf.file();
}

File Snapshot::memos(const TableDefinition &table) const
{
    return std::move(openMemos(held_.at(&table)->dbf(), table, File::Mode::Read).file());
}
