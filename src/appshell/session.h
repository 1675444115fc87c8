// What the main window holds, and the rules by which it finds it: at the start, and when the filing in force
// has become another.
#pragma once

#include "tables/tables.h"

inline constexpr char programTitle[] = "Tramelund (Seguros) para la KVD";
inline constexpr char programVersion[] = "3.50";

// The kinds of insurance that a filing's company may do at the report date.
struct Branches
{
    bool life = false;
    bool pensionLife = false;
    bool vehicles = false;
    bool others = false; // any but life and pension life

    friend bool operator==(const Branches &, const Branches &) = default;
};

struct Session
{
    Filing filing;       // in force; without a company while the folder has no filing
    std::string company; // its name
    std::string user;
    Branches branches;
    bool update = true;                 // or the filing is only looked at
    std::filesystem::path restoredFrom; // the folder that the user chose for the last restore

    bool hasFiling() const { return !filing.company.empty(); }
};

// Finds the filing in force and its company's name. It also inserts rows: every company with data in the folder
// gets a delivery row at the report date in force.
void pdatemp(Tables &tables, Session &session);

// The branches that are authorised for a filing at its report date.
Branches pverrama(Tables &tables, const Filing &filing);

// Writes the program's version into the company data of a filing.
void pactvers(Tables &tables, const Filing &filing, std::string_view version);
