// The mailing, against a real server.
#include "filingcopies/mailing.h"

#include "office/sheet.h"
#include "screen/desk.h"
#include "screen/input.h"
#include "tables/file.h"

#include <QProcess>
#include <QTemporaryDir>
#include <fstream>

namespace {

const Filing filing{"A", "0002", Date(31, 3, 2015), 0};

class Mailing : public AtDesk
{
protected:
    Mailing()
    {
        // Only the marks below may decide what is attached: "s" and "S" both send a table, "N"
        // doesn't.
        clear<TABLAS>(tables);
        mark("PLANCTA", "s");
        mark("MONEDAS", "N");
        mark("TRANSFER", "S");
        add(tables, Row<TRANSFER>().set(filing));
        qputenv("MAILKVN", "datos@kevanor.example");
    }
    ~Mailing() override
    {
        // The server must have ended before its directory goes, and the environment belongs to the
        // whole process, so later tests would see what is left in it.
        stop();
        qunsetenv("MAILKVN");
        qunsetenv("SSL_CERT_FILE");
    }

    void mark(const char *table, const char *flag)
    {
        add(tables, Row<TABLAS>().set(TABLAS::tabnom, table).set(TABLAS::tabenv, flag));
    }

    // Writes one field of the company straight to the table, without the configuration window.
    template <class Value, class Given> void set(const Field<EMPRESAS, Value> &field, const Given &value)
    {
        auto company = *tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
        tables.save(company.set(field, value));
    }

    // And makes it the company's, as a user would.
    void serve(const char *mode)
    {
        server.start("/usr/bin/python3", {SMTP_SERVER, inbox.path(), mode});
        // The server's first line completes the address typed below, so nothing can be configured
        // before it. A failure here leaves only serve(); the calling test goes on.
        ASSERT_TRUE(server.waitForReadyRead(120000)) << server.readAllStandardError().toStdString();
        User::in([&] { wconfmai(desk, filing); },
                 [&](Window &) {
                     user.type("info@belsamar.example\t");
                     press(Qt::Key_Down);
                     press(Qt::Key_Down);
                     user.type("\t127.0.0.1:" + server.readLine().trimmed() + "\n");
                 });
    }

    void stop()
    {
        server.kill();
        // Waiting matters: a server still listening would spoil a test that expects no connection.
        server.waitForFinished();
    }

    std::string send()
    {
        wenviarm(desk, filing);
        const Boxes boxes = told();
        // With no box or several, the count is returned instead, which equals none of the expected
        // texts.
        return boxes.size() == 1 ? boxes[0] : "boxes: " + std::to_string(boxes.size());
    }

    void expectRefusal(const std::string &why)
    {
        const std::string said = send();
        EXPECT_TRUE(said.starts_with("No se puede enviar el mail, " + why)) << said;
        // Nothing removes an envelope, so within one test refusals must come before the first
        // arrival.
        EXPECT_FALSE(std::filesystem::exists(arrived / "envelope"));
    }

    // The argument is the first word of the envelope, "open" or "encrypted".
    void expectArrival(const std::string &how)
    {
        ASSERT_EQ(send(), "Mail enviado");
        EXPECT_EQ(contentsOf(arrived / "envelope"),
                  how + "|info@belsamar.example|datos@kevanor.example|Belsamar Compañía de Seguros S.A. "
                        "<info@belsamar.example>|Kevanor <datos@kevanor.example>|Datos DOVANT|"
                        "PLANCTA.DBF|TRANSFER.DBF|transfer.fpt|parame.fpt");
        // Compared as a bool, so that a failure prints the file's name and not its bytes.
        for (const char *file : {"PLANCTA.DBF", "TRANSFER.DBF", "transfer.fpt", "parame.fpt"})
            EXPECT_TRUE(contentsOf(arrived / file) == contentsOf(fileNamed(folder, file))) << file;
    }

    QTemporaryDir inbox;
    const std::filesystem::path arrived = toText(inbox.path());
    // Declared after the inbox, and so destroyed before it.
    QProcess server;
};

TEST_F(Mailing, TheMarkedTablesArriveAsTheyAre)
{
    serve("plain");
    expectArrival("open");
}

TEST_F(Mailing, EncryptionIsUsedWhereOfferedAndItsCertificateChecked)
{
    // The client connects to an IP address, so the certificate has to name that address. It is
    // self-signed, and no authority vouches for it until SSL_CERT_FILE names it.
    ASSERT_EQ(QProcess::execute("openssl", {"req", "-x509", "-newkey", "ed25519", "-nodes", "-subj", "/CN=test",
                                            "-addext", "subjectAltName=IP:127.0.0.1", "-keyout", inbox.filePath("key"),
                                            "-out", inbox.filePath("certificate")}),
              0);
    serve("tls");
    expectRefusal("el certificado");
    qputenv("SSL_CERT_FILE", inbox.filePath("certificate").toUtf8());
    expectArrival("encrypted");
}

TEST_F(Mailing, NothingGoesToAServerThatOffersEncryptionAndThenRefusesIt)
{
    // Going on in the clear would deliver the mail; it has to stop instead.
    serve("no-tls-after-all");
    expectRefusal("el servidor ofrece cifrado y luego lo rechaza");
}

TEST_F(Mailing, WhatWasNotSentIsNeverCalledSent)
{
    // Must come before serve(), which configures the session.
    EXPECT_EQ(send(), "Debe configurar el tipo de sesión en \"Configurar envío de mails");
    serve("refusing");
    expectRefusal("el servidor no lo aceptó");
    stop();
    expectRefusal("no hay conexión");
    set(EMPRESAS::empnomlar, "Belsamar\r\nBcc: x@y.example");
    // Each fault from here on is added to the earlier ones, yet the newest is the one reported.
    // That fixes the order of the checks: file, own address, server name, company address, names,
    // and only then the connection.
    expectRefusal("un nombre");
    set(EMPRESAS::empmail, "a@b.example>\r\nRCPT TO:<x@y.example");
    expectRefusal("la dirección");
    set(EMPRESAS::emphost, "user@host/path");
    expectRefusal("el nombre del servidor");
    qunsetenv("MAILKVN");
    expectRefusal("falta la dirección");
    std::filesystem::remove(folder / "PLANCTA.DBF");
    expectRefusal("falta archivo PLANCTA.DBF");
}

TEST_F(Mailing, TheMailProgramGetsADraftWhoseFilesStay)
{
    set(EMPRESAS::emptipses, int(MailProgram));
    const QByteArray path = qgetenv("PATH");
    // The search path is the inbox alone, where no xdg-email exists yet.
    qputenv("PATH", inbox.path().toUtf8());
    expectRefusal("no se pudo abrir el programa");
    // Writes its arguments, each followed by a bar. As PATH holds a single directory, the script
    // can use it as the place of the draft.
    std::ofstream(arrived / "xdg-email") << "#!/bin/sh\nprintf '%s|' \"$@\" > \"$PATH/draft\"\n";
    std::filesystem::permissions(arrived / "xdg-email", std::filesystem::perms::owner_all);
    EXPECT_EQ(send(), "Envíe el mail desde su programa de correo");
    qputenv("PATH", path);
    QStringList draft;
    // The program may still be writing when send() returns. Twelve arguments with a bar after each
    // split into 13 pieces, the last one empty, so 13 means the draft is whole.
    const auto written = [&] {
        return std::filesystem::exists(arrived / "draft") &&
               (draft = fromText(contentsOf(arrived / "draft")).split('|')).size() == 13;
    };
    ASSERT_TRUE(QTest::qWaitFor(written, 60000));
    EXPECT_EQ(draft[11], "Kevanor <datos@kevanor.example>");
    const std::filesystem::path first = toText(draft[4]);
    ASSERT_EQ(first.filename(), "PLANCTA.DBF");
    EXPECT_TRUE(contentsOf(first) == contentsOf(folder / "PLANCTA.DBF"));
    // The attachments outlive the mailing for the mail program's sake, so the test removes them.
    std::filesystem::remove_all(first.parent_path());
}

} // namespace
