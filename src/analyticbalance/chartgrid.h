// Entries of the chart of accounts, as its windows list them.
#pragma once

#include "analyticbalance/balance.h"
#include "screen/memorylines.h"

using ChartLines = MemoryLines<Row<PLANCTA>>;

// Builds the columns in which windows list chart entries, two for code and name and two for the
// term of validity. Each reads its value by field index; its lambda copies the field because the
// columns outlive this call.
inline std::vector<ChartLines::Column> chartColumns()
{
    const auto column = [](const char *caption, const AnyField &field, bool grows = false) {
        return ChartLines::Column{{.caption = caption, .picture = Picture::of(field), .grows = grows},
                                  [field](const Row<PLANCTA> &entry) { return valueOf(entry, field.index); }};
    };
    return {column(" Nivel ", PLANCTA::basctacod), column(" Descripción ", PLANCTA::basctades, true),
            column(" Vigente desde ", PLANCTA::basctafecd), column(" Vigente hasta ", PLANCTA::basctafech)};
}
