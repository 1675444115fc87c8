// A mail that carries files and no text. What goes wrong is thrown as std::runtime_error, in words for the user.
#pragma once

#include "tables/progress.h"

#include <filesystem>
#include <string>
#include <vector>

struct Mail
{
    struct Party
    {
        std::string name, address;
    };

    Party from, to;
    std::string subject;
    std::vector<std::filesystem::path> attachments;
};

// Returns when the SMTP server, "name" or "name:port", has taken the mail. Where it offers encryption nothing
// goes without it, and its certificate must be one that the system trusts, or the file that SSL_CERT_FILE names.
void sendMail(const Mail &mail, const std::string &server, Progress &progress);

// Opens it as a draft in the user's mail program, which is its sender. The files must stay until he has sent it.
void draftMail(const Mail &mail, Progress &progress);
