/*
 * Checks that a table's indexes agree with its stored rows and describes the first difference, or
 * returns an empty string. The rows that aren't deleted are read straight from the file by number;
 * each tag must then list every one once, with the same bytes and in key order.
 */
#include "agreement.h"

#include "tables/tables.h"

#include <map>

std::string disagreement(const std::filesystem::path &folder, const TableDefinition &table)
{
    Tables tables(folder);
    tables.open(table); // finishes what is left to finish
    std::map<std::uint32_t, std::string> stored;
    eachStoredRow(Dbf(TableFiles(folder, table).rows, File::Mode::Read),
                  [&](std::uint32_t number, std::string_view row) {
                      if (!deleted(row))
                          stored.emplace(number, row);
                  });
    for (int tag = 0; tag < int(table.tags.size()); ++tag) {
        const TagDefinition &definition = table.tags[std::size_t(tag)];
        const std::string name = std::string(table.name) + "." + std::string(definition.name);
        // A fresh copy for each tag: rows are struck off as they are listed, so what remains was
        // left out.
        auto missing = stored;
        std::string last;
        for (const AnyRow &row : tables.rows(KeyStart({&table, tag}))) {
            const auto found = missing.find(row.number());
            if (found == missing.end())
                return name + " lists a row that isn't stored, or lists it again: " + std::to_string(row.number());
            if (found->second != row.bytes())
                return name + " reads another row than is stored: " + std::to_string(row.number());
            missing.erase(found);
            std::string key;
            appendKey(key, table, definition, row.bytes());
            // Only the first tag must have unique keys; in the others equal neighbours are
            // allowed.
            if (key < last || (tag == 0 && key == last))
                return name + (key == last ? " has a key twice: " : " is out of order: ") + key;
            last = key;
        }
        if (!missing.empty())
            return name + " lacks row " + std::to_string(missing.begin()->first);
    }
    return {};
}
