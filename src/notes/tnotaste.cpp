// The notes as a text.
#include "notes/windows.h"

#include "company/filingform.h"

// Edits the notes text of the filing's transfer row in a form with one field.
void tnotaste(Window &opener, const Filing &filing)
{
    constexpr char title[] = "Notas a los Estados Contables";
    editTransfer(opener, {.title = title, .help = 59, .fields = {{title, TRANSFER::infnottxt}}}, filing);
}
