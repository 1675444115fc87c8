# A mail server on the loopback address: smtpserver.py FOLDER plain|tls|no-tls-after-all|refusing
# Prints its port. What it receives it unpacks into FOLDER: the attachments, and the rest as "envelope".
import asyncio, email, email.header, pathlib, ssl, sys
from aiosmtpd.smtp import SMTP

folder, mode = pathlib.Path(sys.argv[1]), sys.argv[2]


class Handler:
    async def handle_EHLO(self, server, session, envelope, name, answer):
        session.host_name = name
        if mode == "no-tls-after-all":
            answer.insert(1, "250-STARTTLS")
        return answer

    async def handle_DATA(self, server, session, envelope):
        if mode == "refusing":
            return "552 Too large"
        mail = email.message_from_bytes(envelope.content)
        lines = ["encrypted" if session.ssl else "open", envelope.mail_from, *envelope.rcpt_tos]
        lines += [str(email.header.make_header(email.header.decode_header(mail[name]))) for name in ("From", "To", "Subject")]
        for part in mail.walk():
            if part.get_filename():
                lines.append(part.get_filename())
                (folder / part.get_filename()).write_bytes(part.get_payload(decode=True))
        (folder / "envelope").write_text("|".join(lines), encoding="utf-8")
        return "250 OK"


async def serve():
    context = None
    if mode == "tls":
        context = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
        context.load_cert_chain(folder / "certificate", folder / "key")
    server = await asyncio.get_running_loop().create_server(
        lambda: SMTP(Handler(), hostname="localhost", tls_context=context), "127.0.0.1", 0)
    print(server.sockets[0].getsockname()[1], flush=True)
    await server.serve_forever()


asyncio.run(serve())
