// New capital contributions: a line for each day.
#include "equity/windows.h"

#include "company/filingform.h"

// Describes a table of contributions, keyed by their date with an amount beside it, and hands it
// to editTransfer for the given filing.
void taportes(Window &opener, const Filing &filing)
{
    const LinesDescription contributions{
        .table = APORTESC::definition,
        .columns = {{" Fecha de Aporte ", APORTESC::NACFch, LineColumn::Key}, {" Importe ", APORTESC::NACImp}},
        .headerParts = 4,
    };
    editTransfer(opener, {.title = "Nuevos Aportes de Capital", .help = 2, .lines = contributions}, filing);
}
