// Which tables the change of period empties.
#include "periodchange/periodchange.h"

#include "refdata/refdata.h"

std::vector<AnyRow> periodSettings(Tables &tables, const Filing &filing)
{
    std::vector<AnyRow> settings;
    for (const auto &table : tables.rows(TABLAS::itablas)) {
        // Two conditions must hold: the table is marked as configurable, and it applies at the
        // filing's report date.
        if (table[TABLAS::tabconf] != "S" || !appliesAt(table, filing.reportDate))
            continue;
        const std::string name = table[TABLAS::tabnom];
        auto blank = Row<TABLAS1>().set(TABLAS1::tabnom, name);
        blank.set(TABLAS1::TipEntCod, filing.entityType).set(TABLAS1::EmpCod, filing.company);
        // The blank has its key but no `tabzap`, so it doesn't empty the table until somebody sets
        // it to "S".
        settings.push_back(tables.find(TABLAS1::itablas1, name, filing.entityType, filing.company).value_or(blank));
    }
    return settings;
}

void pactconf(Tables &tables, const std::vector<AnyRow> &settings)
{
    Group changes(tables);
    for (const AnyRow &any : settings) {
        const Row<TABLAS1> setting(any);
        // Another user may have made the row since it was read as missing.
        auto stored = tables.find(TABLAS1::itablas1, setting[TABLAS1::tabnom], setting[TABLAS1::TipEntCod],
                                  setting[TABLAS1::EmpCod]);
        // Where the row exists, the changed setting is put onto the row just read, so its other
        // fields keep what is stored now. A setting that is stored and wasn't changed causes no
        // write.
        if (!stored)
            changes.insert(setting);
        else if (setting.changed(TABLAS1::tabzap.index))
            changes.save(stored->set(TABLAS1::tabzap, setting[TABLAS1::tabzap]));
    }
    changes.commit();
}
