// Rows for tests.
#pragma once

#include "tables/tables.h"

#include <gtest/gtest.h>

// Stores a new row.
template <class Table> Row<Table> add(Tables &tables, Row<Table> row)
{
    EXPECT_EQ(tables.insert(row), Outcome::Done);
    return row;
}

// Leaves a table without rows, for a test that brings its own.
template <class Table> void clear(Tables &tables)
{
    Group group(tables);
    for (const auto &row : tables.rows(KeyStart({Table::definition, 0})))
        group.add(OpenTable::Change::Kind::Remove, row);
    group.commit();
}
