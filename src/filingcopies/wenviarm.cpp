// Mails the tables that are marked for sending, as they stand at one moment.
#include "filingcopies/mailing.h"

#include "office/mail.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "screen/window.h"
#include "tables/snapshot.h"
#include "tables/text.h"

#include <QProgressBar>
#include <QTemporaryDir>
#include <QVBoxLayout>

namespace {

// Whatever their dates say. The first whose file is missing stops the mailing.
std::vector<const TableDefinition *> markedTables(Tables &tables)
{
    std::vector<const TableDefinition *> marked;
    for (const auto &row : tables.rows(TABLAS::itablas)) {
        if (!sameName(row[TABLAS::tabenv], "S"))
            continue;
        const std::string name(trimmed(row[TABLAS::tabnom]));
        const auto table = std::ranges::find_if(catalogue, [&](const auto &each) { return sameName(each.name, name); });
        if (table == std::ranges::end(catalogue) || !isThere(fileNamed(tables.folder(), name + ".DBF")))
            throw std::runtime_error("No se puede enviar el mail, falta archivo " + name + ".DBF");
        marked.push_back(&*table);
    }
    return marked;
}

class MailWindow : public Window
{
public:
    explicit MailWindow(Window &opener) : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Adjuntando archivos", 262189);
        bar_->setMinimumWidth(420);
        bar_->setTextVisible(false);
        body()->addWidget(bar_);
        showStatusLine();
        setModal(true);
    }

    // Returns what the user is told when all went well.
    QString send(const Filing &filing)
    {
        const auto company =
            tables().find(EMPRESAS::iempresa, filing.entityType, filing.company).value_or(Row<EMPRESAS>());
        const auto setting = [&](const AnyField &field) { return std::string(trimmed(company.text(field))); };
        const int session = company[EMPRESAS::emptipses];
        const std::vector<const TableDefinition *> marked = markedTables(tables());
        if (session != MailProgram && session != SmtpServer)
            throw std::runtime_error("Debe configurar el tipo de sesión en \"Configurar envío de mails");
        const std::string supervisor = toText(qEnvironmentVariable("MAILKVN").trimmed());
        if (supervisor.empty())
            throw std::runtime_error("No se puede enviar el mail, falta la dirección de Kevanor en la variable de "
                                     "entorno MAILKVN");

        QTemporaryDir copies;
        if (!copies.isValid())
            throw std::runtime_error("No se puede enviar el mail, no hay lugar para los archivos temporales");
        const Mail mail{.from = {setting(EMPRESAS::empnomlar), setting(EMPRESAS::empmail)},
                        .to = {"Kevanor", supervisor},
                        .subject = "Datos DOVANT",
                        .attachments = copy(marked, toText(copies.path()))};
        if (session == SmtpServer) {
            sendMail(mail, setting(EMPRESAS::emphost), tables().progress());
            return "Mail enviado";
        }
        draftMail(mail, tables().progress());
        copies.setAutoRemove(false); // the mail program reads them when the user sends
        return "Envíe el mail desde su programa de correo";
    }

private:
    // Colleagues wait meanwhile, so the user is asked nothing.
    std::vector<std::filesystem::path> copy(const std::vector<const TableDefinition *> &marked,
                                            const std::filesystem::path &folder)
    {
        std::vector<const TableDefinition *> held = marked;
        held.insert(held.end(), {TRANSFER::definition, PARAME::definition});
        bar_->setMaximum(int(held.size()));
        std::vector<std::filesystem::path> files;
        const auto attach = [&](const std::string &name, const File &source) {
            File(files.emplace_back(folder / name), File::Mode::Create).copyFrom(source);
            bar_->setValue(int(files.size()));
        };
        const Snapshot moment(tables(), held);
        for (const TableDefinition *table : marked)
            attach(std::string(table->name) + ".DBF", moment.rows(*table));
        attach("transfer.fpt", moment.memos(*TRANSFER::definition));
        attach("parame.fpt", moment.memos(*PARAME::definition));
        return files;
    }

    QProgressBar *bar_ = new QProgressBar(this);
};

} // namespace

void wenviarm(Window &opener, const Filing &filing)
{
    MailWindow window(opener);
    window.show();
    QString outcome;
    if (window.work([&] { outcome = window.send(filing); }))
        inform(&window, outcome);
}
