// Mails the tables that are marked for sending, whatever their dates say, as they stand at one moment.
#include "filingcopies/mailing.h"

#include "filingcopies/copy.h"
#include "filingcopies/copypanel.h"
#include "office/mail.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "tables/text.h"

#include <QTemporaryDir>

namespace {

// Doesn't return, so the code behind a call can rely on the condition that was tested.
[[noreturn]] void refuse(const std::string &why)
{
    throw std::runtime_error("No se puede enviar el mail, " + why);
}

// The tables, and behind them the memo files: those of the transfer and the company data in any case.
std::vector<std::filesystem::path> attachments(Tables &tables, const TableList &marked,
                                               const std::filesystem::path &folder)
{
    // Both tables are taken out before they are added, so each is copied once and stands at the
    // end: marked A, PARAME, B becomes A, B, TRANSFER, PARAME.
    TableList copied = marked;
    for (const TableDefinition *table : {TRANSFER::definition, PARAME::definition}) {
        std::erase(copied, table);
        copied.push_back(table);
    }
    std::vector<std::filesystem::path> files;
    // Goes by the marked tables, not the copied ones: if PARAME isn't marked, it is copied for its
    // memo file, but PARAME.DBF isn't attached.
    for (const TableDefinition *table : marked)
        files.push_back(folder / (std::string(table->name) + ".DBF"));
    for (const File &file : copyTables(tables, copied, folder))
        if (file.path().extension() == ".fpt")
            files.push_back(file.path());
    return files;
}

// Returns what the user is told when all went well.
QString send(CopyPanel &panel, const Filing &filing)
{
    Tables &tables = panel.tables();
    const TableList marked = sentTables(tables);
    // All marked tables are looked for before any is copied, so a missing one is named and no
    // temporary folder is made.
    for (const TableDefinition *table : marked)
        if (const std::string name = std::string(table->name) + ".DBF"; !isThere(fileNamed(tables.folder(), name)))
            refuse("falta archivo " + name);
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company).value_or(Row<EMPRESAS>());
    const auto setting = [&](const AnyField &field) { return std::string(trimmed(company.text(field))); };
    const int session = company[EMPRESAS::emptipses];
    if (session != MailProgram && session != SmtpServer)
        throw std::runtime_error("Debe configurar el tipo de sesión en \"Configurar envío de mails");
    // A variable that isn't set and one with only blanks both end up empty here, and both are
    // refused.
    const std::string supervisor = toText(qEnvironmentVariable("MAILKVN").trimmed());
    if (supervisor.empty())
        refuse("falta la dirección de Kevanor en la variable de entorno MAILKVN");

    // Deletes its folder when it goes out of scope, also when an exception leaves the function. It
    // must therefore live until the attachments have been read.
    QTemporaryDir copies;
    if (!copies.isValid())
        refuse("no hay lugar para los archivos temporales");
    const auto files = attachments(tables, marked, toText(copies.path()));
    const Mail mail{.from = {setting(EMPRESAS::empnomlar), setting(EMPRESAS::empmail)},
                    .to = {"Kevanor", supervisor},
                    .subject = "Datos DOVANT",
                    .attachments = files};
    panel.showShare(1);
    if (session == SmtpServer) {
        // The folder can go once this returns, unlike with a draft.
        sendMail(mail, setting(EMPRESAS::emphost), tables.progress());
        return "Mail enviado";
    }
    draftMail(mail, tables.progress());
    // Set only after the draft was made: if draftMail() throws, the copies are still deleted.
    copies.setAutoRemove(false); // the mail program reads them when the user sends
    return "Envíe el mail desde su programa de correo";
}

} // namespace

void wenviarm(Window &opener, const Filing &filing)
{
    CopyPanel panel(opener, "Adjuntando archivos", 262189);
    panel.showDuring([&] {
        QString outcome;
        // The outcome is told only if the work went through; otherwise it is still empty.
        if (panel.work([&] { outcome = send(panel, filing); }))
            inform(&panel, outcome);
    });
}
