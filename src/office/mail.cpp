// Mail through a server, or through the user's own program.
#include "office/mail.h"

#include "tables/text.h"

#include <QDateTime>
#include <QProcess>
#include <QRegularExpression>
#include <QUuid>
#include <curl/curl.h>
#include <memory>
#include <stdexcept>

namespace {

constexpr long connecting = 30, answering = 120; // seconds
constexpr int starting = 3000;                   // milliseconds in which a mail program shows that it fails

[[noreturn]] void fail(const std::string &why)
{
    throw std::runtime_error("No se puede enviar el mail, " + why);
}

// The pattern must match the whole text, not a part of it, so each check below lists what is
// allowed. An empty text passes where the pattern ends in a star.
bool fits(const std::string &text, const char *pattern)
{
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern))
        .match(QString::fromStdString(text))
        .hasMatch();
}

// Nothing in these may begin another header, or name another recipient.
const std::string &checkedText(const std::string &text)
{
    // Line breaks are control characters too, and a line break is what ends a header.
    if (!fits(text, R"(\P{Cc}*)"))
        fail("un nombre tiene caracteres de control");
    return text;
}

const std::string &checkedAddress(const std::string &address)
{
    // The address can't begin with a hyphen, which a command line would take for an option. It has
    // exactly one @, as neither side admits another; sendMail relies on that when it cuts the
    // domain off.
    if (!fits(address, R"([A-Za-z0-9_][A-Za-z0-9_.+'=/-]*@[A-Za-z0-9.-]+)"))
        fail("la dirección \"" + address + "\" no es válida");
    return address;
}

std::string urlOf(const std::string &server)
{
    const bool bare = fits(server, "[0-9A-Fa-f.]*(:[0-9A-Fa-f.]*){2,}"); // an IPv6 address
    if (!bare && !fits(server, R"(([A-Za-z0-9._-]+|\[[0-9A-Fa-f:.]+\])(:[0-9]{1,5})?)"))
        fail("el nombre del servidor \"" + server + "\" no es válido");
    return "smtp://" + (bare ? "[" + server + "]" : server);
}

// As headers carry any text: where it isn't plain, in short encoded pieces.
std::string inHeader(const std::string &text)
{
    if (fits(checkedText(text), "[A-Za-z0-9 ]*"))
        return text;
    std::string pieces;
    // 45 bytes make 60 characters of base64, and 72 with the marks around them, within the 75 that
    // an encoded word may have.
    for (std::size_t from = 0, to; from < text.size(); from = to) {
        // Steps back while the next piece would begin inside a character. With 30 times "ñ", 60
        // bytes, the cut at 45 falls within one and moves to 44. The bound from + 1 keeps each
        // piece at one byte or more, so the loop ends even on malformed text.
        for (to = std::min(from + 45, text.size()); to > from + 1 && (text[to] & 0xC0) == 0x80;) // whole characters
            --to;
        // Readers drop the space between two encoded words, so the text comes together again
        // without it.
        pieces += (from == 0 ? "=?UTF-8?B?" : " =?UTF-8?B?") +
                  QByteArray::fromStdString(text.substr(from, to - from)).toBase64().toStdString() + "?=";
    }
    return pieces;
}

std::string inHeader(const Mail::Party &party)
{
    return inHeader(party.name) + " <" + checkedAddress(party.address) + ">";
}

template <class Thing> using Owned = std::unique_ptr<Thing, void (*)(Thing *)>;

Owned<curl_slist> listOf(const std::vector<std::string> &lines)
{
    curl_slist *list = nullptr;
    // The library copies each line, so the strings may go once the list is made.
    for (const std::string &line : lines)
        list = curl_slist_append(list, line.c_str());
    return {list, curl_slist_free_all};
}

Owned<curl_mime> bodyOf(const Mail &mail, CURL *session)
{
    Owned<curl_mime> body(curl_mime_init(session), curl_mime_free);
    curl_mimepart *text = curl_mime_addpart(body.get());
    // The mail has no text of its own: an empty part comes first, and the attachments follow.
    curl_mime_data(text, "", 0);
    curl_mime_type(text, "text/html");
    for (const std::filesystem::path &file : mail.attachments) {
        curl_mimepart *part = curl_mime_addpart(body.get());
        // The library reads the contents only while sending, so the files must stay in place until
        // sendMail is done.
        if (curl_mime_filedata(part, file.c_str()) != CURLE_OK)
            fail("falta archivo " + file.filename().string());
        curl_mime_type(part, "application/octet-stream");
        curl_mime_encoder(part, "base64");
    }
    return body;
}

// Lets the user cancel, until the server has all of the mail. No exception may pass through the library.
struct Watch
{
    Progress &progress;
    bool cancelled = false;

    static int look(void *self, curl_off_t, curl_off_t, curl_off_t all, curl_off_t sent)
    {
        auto &watch = *static_cast<Watch *>(self);
        try {
            // With 512 of 2048 bytes sent this shows 25 %. While the total is unknown it shows 0,
            // which also avoids dividing by zero.
            watch.progress.say("Enviando el mail... " + std::to_string(all > 0 ? sent * 100 / all : 0) + " %");
        } catch (const Cancelled &) {
            // Once all is sent, cancelling no longer counts, since the server may already have
            // accepted the mail.
            watch.cancelled = all <= 0 || sent < all;
        }
        // Anything but zero makes the library break off the transfer.
        return watch.cancelled;
    }
};

// Where a server offers encryption and then refuses it, the library would go on in the clear. This listens to
// the server's replies, and breaks off there.
struct Encryption
{
    // Follows the replies in order: the greeting leaves it Unheard, a line with STARTTLS makes it
    // Offered, the end of that same reply Asked, and the end of the next one Begun or Refused. A
    // server that never offers encryption stays Unheard and isn't stopped.
    enum { Unheard, Offered, Asked, Begun, Refused } state = Unheard;

    static std::size_t hear(char *text, std::size_t, std::size_t size, void *self)
    {
        auto &state = static_cast<Encryption *>(self)->state;
        const std::string_view line(text, size); // "250-STARTTLS"; a reply's last line has no hyphen
        // The length is tested first because substr() throws when it starts beyond the end.
        if (state == Unheard && size > 4 && sameName(line.substr(4, 8), "STARTTLS"))
            state = Offered;
        // More lines of the same reply follow, so the state may not move on yet.
        if (size > 3 && line[3] == '-')
            return size;
        if (state == Offered)
            state = Asked;
        else if (state == Asked)
            state = line.starts_with("220") ? Begun : Refused;
        // Taking fewer bytes than were given makes the library stop with an error, before it sends
        // anything more.
        return state == Refused ? 0 : size;
    }
};

const char *reasonOf(CURLcode outcome)
{
    switch (outcome) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_URL_MALFORMAT:
        return "no hay conexión con el servidor";
    case CURLE_OPERATION_TIMEDOUT:
        return "el servidor no responde";
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CACERT_BADFILE:
        return "el certificado del servidor no es de confianza";
    default:
        return "el servidor no lo aceptó";
    }
}

} // namespace

void sendMail(const Mail &mail, const std::string &server, Progress &progress)
{
    // Server and sender are checked before a session exists, so a bad one fails without any
    // connection.
    const std::string url = urlOf(server), sender = checkedAddress(mail.from.address);
    const auto headers = listOf({
        "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toStdString(),
        "From: " + inHeader(mail.from),
        "To: " + inHeader(mail.to),
        "Subject: " + inHeader(mail.subject),
        "Message-ID: <" + QUuid::createUuid().toString(QUuid::Id128).toStdString() + sender.substr(sender.find('@')) +
            ">",
    });
    const auto recipients = listOf({mail.to.address});
    char detail[CURL_ERROR_SIZE] = "";
    Watch watch{progress};
    Encryption encryption;
    Owned<curl_mime> body(nullptr, curl_mime_free); // all these outlive the session
    const Owned<CURL> session(curl_easy_init(), curl_easy_cleanup);
    // It can be made only now, since it needs the session, but it was declared earlier so as to be
    // freed after it.
    body = bodyOf(mail, session.get());

    // curl_easy_setopt takes its value untyped, so numbers must be passed as long and not as int.
    // The empty proxy below also overrides one set in the environment.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(session.get(), option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROXY, "");
    set(CURLOPT_USE_SSL, long(CURLUSESSL_TRY));
    set(CURLOPT_HEADERFUNCTION, &Encryption::hear);
    set(CURLOPT_HEADERDATA, &encryption);
    // An empty variable counts as unset, which leaves the library its own choice of certificates.
    if (const char *trusted = std::getenv("SSL_CERT_FILE"); trusted != nullptr && *trusted != '\0')
        set(CURLOPT_CAINFO, trusted);
    set(CURLOPT_MAIL_FROM, sender.c_str());
    set(CURLOPT_MAIL_RCPT, recipients.get());
    set(CURLOPT_HTTPHEADER, headers.get());
    set(CURLOPT_MIMEPOST, body.get());
    set(CURLOPT_CONNECTTIMEOUT, connecting);
    set(CURLOPT_SERVER_RESPONSE_TIMEOUT, answering);
    set(CURLOPT_ERRORBUFFER, detail);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &Watch::look);
    set(CURLOPT_XFERINFODATA, &watch);

    // Blocks until the mail is sent or given up; Watch and Encryption are called from within.
    const CURLcode outcome = curl_easy_perform(session.get());
    progress.say("");
    set(CURLOPT_NOPROGRESS, 1L);
    if (outcome == CURLE_OK)
        return;
    // Cancelling and a refused encryption both reach the library as a callback that broke off, so
    // their own flags are asked before the general reasons.
    if (watch.cancelled)
        throw Cancelled();
    if (encryption.state == Encryption::Refused)
        fail("el servidor ofrece cifrado y luego lo rechaza (" + server + ")");
    // The library may leave the detail empty; then its standard text for the code is shown.
    fail(std::string(reasonOf(outcome)) + " (" + server + ")\n" + (*detail ? detail : curl_easy_strerror(outcome)));
}

void draftMail(const Mail &mail, Progress &progress)
{
    QStringList arguments{"--utf8", "--subject", QString::fromStdString(checkedText(mail.subject))};
    // Absolute paths hold whatever working folder the mail program has.
    for (const std::filesystem::path &file : mail.attachments)
        arguments << "--attach" << QString::fromStdString(std::filesystem::absolute(file));
    arguments << QString::fromStdString(inHeader(mail.to));
    progress.say("Abriendo el programa de correo...");

    // On the heap, because the process may have to outlive this function.
    auto program = std::make_unique<QProcess>();
    program->setStandardOutputFile(QProcess::nullDevice());
    program->setStandardErrorFile(QProcess::nullDevice());
    program->start("xdg-email", arguments);
    // The result isn't needed: running out of time here is the good case, and the state below
    // tells it apart.
    program->waitForFinished(starting);
    progress.say("");
    // This is asked before error(), which a wait that ran out also sets. The object now deletes
    // itself when the program ends, so the pointer gives up ownership.
    if (program->state() == QProcess::Running) { // for as long as the draft is open
        QObject::connect(program.get(), &QProcess::finished, program.get(), &QObject::deleteLater);
        program.release();
    } else if (program->error() != QProcess::UnknownError || program->exitCode() != 0) {
        fail("no se pudo abrir el programa de correo (xdg-email)");
    }
}
