// The user who is logged on, and the program that shows him PDF files.
#include "company/company.h"
#include "company/windows.h"
#include "screen/messages.h"
#include "tables/text.h"

#include <QProcess>
#include <pwd.h>
#include <unistd.h>

namespace {

constexpr std::size_t longestUser = 10;

// The programs that this user has set to show PDF files.
std::vector<QString> viewersOf(Tables &tables, const std::string &user)
{
    std::vector<QString> viewers;
    for (const auto &row : tables.rows(PARUSR::iparusr))
        if (sameName(row[PARUSR::puusr], user) && sameName(row[PARUSR::putpo], "ACROBAT"))
            viewers.push_back(fromText(row[PARUSR::pudato]).trimmed());
    return viewers;
}

// The stored text is a program's path, which may hold blanks, or a program with arguments.
bool startViewer(const QString &viewer, const QString &file)
{
    if (viewer.isEmpty())
        return false;
    if (QProcess::startDetached(viewer, {file}))
        return true;
    QStringList parts = QProcess::splitCommand(viewer);
    if (parts.isEmpty())
        return false;
    const QString program = parts.takeFirst();
    return QProcess::startDetached(program, parts << file);
}

} // namespace

std::string userName()
{
    const passwd *user = getpwuid(getuid());
    const std::string name = user != nullptr ? user->pw_name : "";
    return name.substr(0, longestUser);
}

void pabrirpd(Window &opener, const std::filesystem::path &file, const std::string &user)
{
    std::vector<QString> viewers;
    const auto find = [&] { return opener.work([&] { viewers = viewersOf(opener.tables(), user); }); };
    if (!find())
        return;
    if (viewers.empty()) {
        tell(&opener, "No tiene configurado un visualizador de pdf");
        if (wconfirm(&opener, "¿Desea configurar ahora el visualizador de pdfs?") != 'S')
            return;
        tparusr(opener, user, "ACROBAT", Mode::Insert);
        if (!find())
            return;
    }
    for (const QString &viewer : viewers)
        if (!startViewer(viewer, fromText(file.string())))
            tell(&opener, "No se pudo iniciar el programa " + viewer);
}
