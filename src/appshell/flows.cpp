#include "appshell/flows.h"

#include "appshell/appshell.h"
#include "company/windows.h"
#include "screen/help.h"
#include "screen/messages.h"
#include "setup/setup.h"
#include "tables/text.h"

Object notice(const char *text)
{
    return [text](Window &window) { tell(&window, text); };
}

Object markVisible(void (*pass)(Tables &, const Filing &))
{
    return [pass](Window &window, const Filing &filing) {
        if (window.work([&] { pass(window.tables(), filing); }))
            tell(&window, "Finalizó el proceso de marcar cuentas visibles en el Balance Analítico");
    };
}

void rebuildAllIndexes(Window &window)
{
    if (indices(window))
        window.refresh(); // a damaged index may have hidden the filing
}

void rebuildDerivedValues(Window &window)
{
    QString answer = "N";
    if (askFor(&window, "Qorzen load redundancy procedure",
               {{"¿Quiere actualizar los datos redundantes (S/N)?", &answer, 1, true}}) &&
        answer == "S")
        window.work([&] { qzlred(window.tables()); });
}

void setPdfViewer(Window &window)
{
    const std::string user = userName();
    const std::string kind = "ACROBAT";
    bool set = false;
    const bool looked = window.work([&] {
        for (const auto &row : window.tables().rows(PARUSR::iparusr))
            set = set || (sameName(row[PARUSR::puusr], user) && sameName(row[PARUSR::putpo], kind));
    });
    if (looked)
        tparusr(window, user, kind, set ? Mode::Update : Mode::Insert);
}

void closeProgram(Window &window)
{
    window.reject();
}

void showContents(Window &window)
{
    showHelp(&window, window.tables().folder(), 0);
}

void searchHelp(Window &window)
{
    showHelp(&window, window.tables().folder(), 0, true);
}

void aboutProgram(Window &window)
{
    tell(&window, QString("DOVANT - v.%1\nTramelund (Seguros) para la KVD").arg(programVersion));
}
