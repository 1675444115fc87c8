// What chapter I says in place of a table for which the filing has nothing.
#include "capitalreports/capitalreports.h"

#include "screen/input.h"
#include "screen/messages.h"

#include <QApplication>

void rsindato(std::string_view table)
{
    tell(QApplication::activeWindow(), fromText("No hay datos para generar el Cuadro " + std::string(table)));
}

std::optional<Row<CAPMIN>> capitalFor(Tables &tables, const Filing &filing, std::string_view table)
{
    auto row = tables.find(CAPMIN::icapmin, filing);
    if (!row)
        rsindato(table);
    return row;
}
