// A company's mail settings.
#include "filingcopies/mailing.h"

#include "screen/holding.h"
#include "screen/messages.h"

#include <QButtonGroup>
#include <QGroupBox>
#include <QLabel>
#include <QRadioButton>
#include <QVBoxLayout>

namespace {

// Finds the row anew by its key instead of storing the one the window was opened with, so the
// other fields keep what they hold now. A company that is no longer there is refused.
Refusal pactmail(Tables &tables, const Filing &filing, const QString &address, int session, const QString &server)
{
    auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    if (!company)
        return rowGone;
    company->set(EMPRESAS::empmail, toText(address)).set(EMPRESAS::emphost, toText(server));
    return storeRow(tables, company->set(EMPRESAS::emptipses, session));
}

// Shows the values of the row it is given, but keeps only the filing: confirming stores by the
// company's key through pactmail().
class MailSettings : public Window
{
public:
    MailSettings(Window &opener, Filing filing, const Row<EMPRESAS> &company)
        : Window(Kind::Panel, opener.tables(), &opener), filing_(std::move(filing))
    {
        setTopic("Configuracion para el envio de mails a la KVN", 262160);
        address_ = addEntry("Dirección de la empresa para el envío de mails:", company, EMPRESAS::empmail);
        auto *frame = new QGroupBox("  Tipo de sesión  ", this);
        auto *choices = new QVBoxLayout(frame);
        // The first entry spells out std::pair so that the type of the other two, in bare braces,
        // follows from it.
        for (const auto &[session, caption] :
             {std::pair(NoSession, "No ha seleccionado ningún tipo"),
              {MailProgram, "OUTLOOK - Enviar mensajes mediante Microsoft Outlook"},
              {SmtpServer, "SMTP - Enviar mensajes mediante un servidor utilizando el protocolo SMTP (Simple Mail "
                           "Transfer Protocol)"}}) {
            auto *choice = new QRadioButton(caption, frame);
            sessions_.addButton(choice, session);
            // The group lets one button be checked at a time. The first choice is checked to begin
            // with, and the stored type, when its turn comes, takes over from it. A stored value
            // that matches none leaves the first checked, so confirm() finds a choice in any case.
            choice->setChecked(session == NoSession || session == company[EMPRESAS::emptipses]);
            choices->addWidget(choice);
        }
        body()->addWidget(frame);
        server_ =
            addEntry("Si eligió SMTP, indique el nombre del servidor o su dirección IP", company, EMPRESAS::emphost);
        body()->addStretch(1);
        addButton("&Confirmar", [this] { confirm(); });
        addButton("C&errar", [this] { reject(); });
        showStatusLine();
        address_->setFocus();
    }

    void confirm() override
    {
        const bool stored = goesThrough(*this, [this] {
            // The entries are asked in the order in which they stand, and the first refusal ends
            // the attempt before anything is stored.
            for (Entry *entry : {address_, server_})
                if (Refusal why = entry->refusal())
                    return why;
            return pactmail(tables(), filing_, address_->value(), sessions_.checkedId(), server_->value());
        });
        // The window stays open after storing. On failure the line is emptied, so that an earlier
        // success isn't still claimed.
        say(stored ? "Datos grabados" : "");
    }

private:
    Entry *addEntry(const QString &label, const AnyRow &company, const AnyField &field)
    {
        auto *entry = new Entry(Mask::of(field), this);
        entry->setValue(valueOf(company, field));
        // Typing takes away the message of the last confirmation, which no longer holds for the
        // changed text.
        connect(entry, &QLineEdit::textEdited, this, [this] { say({}); });
        body()->addWidget(new QLabel(label, this));
        body()->addWidget(entry);
        return entry;
    }

    const Filing filing_;
    Entry *address_, *server_;
    // The buttons' ids are the session types themselves, so checkedId() can be stored as it is.
    QButtonGroup sessions_;
};

} // namespace

void wconfmai(Window &opener, const Filing &filing)
{
    std::optional<Row<EMPRESAS>> company;
    // The window opens only if the reading went through. A company that isn't found gives a blank
    // row, and confirming is then refused by pactmail().
    if (opener.work([&] { company = opener.tables().find(EMPRESAS::iempresa, filing.entityType, filing.company); }))
        MailSettings(opener, filing, company.value_or(Row<EMPRESAS>())).exec();
}
