// Cover page: who the company is, and in which branches it may work.
#include "company/company.h"
#include "report/report.h"
#include "statements/statements.h"

namespace {

struct Cover
{
    std::string date, company, address, city, department, country, postalCode, phone, fax, mail;
    int employees = 0;
    int branches = 0; // of group I
    std::string life; // group II
};

struct Authorisation
{
    int branch;
    Date from, until;
};

std::string countryName(Tables &tables, const std::string &code)
{
    const auto country = tables.find(PAISES::ipaises, code);
    return country ? (*country)[PAISES::painom] : "";
}

// Which life insurance is among the branches that count for the minimum capital.
std::string lifeOf(Tables &tables, const std::vector<Authorisation> &authorisations, Date date)
{
    bool life = false;
    bool pension = false;
    for (const auto &[number, from, until] : authorisations) {
        const auto branch = tables.find(RAMAS::iramas, number);
        if (!branch || (*branch)[RAMAS::ramcapmin] != "S" || from > date || (until && until < date))
            continue;
        life = life || (*branch)[RAMAS::ramcod] == "VI";
        pension = pension || (*branch)[RAMAS::ramcod] == "VP";
    }
    if (!life)
        return "";
    return pension ? "VIDA y VIDA PREVISIONAL" : "VIDA";
}

// As the company declared it with the filing.
Cover filedCover(Tables &tables, const Filing &filing)
{
    Cover cover;
    const auto data = tables.find(PARAME::inotaste, filing);
    if (!data)
        return cover;
    const auto &row = *data;
    cover.date = filing.reportDate.shown();
    cover.company = companyName(tables, filing);
    cover.address = row[PARAME::parciadir];
    cover.city = row[PARAME::parciaciu];
    cover.department = row[PARAME::parciadep];
    cover.country = countryName(tables, row[PARAME::parciacodp]);
    cover.postalCode = row[PARAME::parciacp];
    cover.phone = row[PARAME::parciatel];
    cover.fax = row[PARAME::parciafax];
    cover.mail = row[PARAME::parciaema];
    cover.employees = row[PARAME::parciatote];
    cover.branches = pcntrams(tables, filing, "EMP");

    std::vector<Authorisation> authorisations;
    for (const auto &branch : tables.rows(RAMASAUT::iparame2, filing, row[PARAME::ParClaCod]))
        authorisations.push_back(
            {branch[RAMASAUT::parramsec], branch[RAMASAUT::parramfecd], branch[RAMASAUT::parramfech]});
    cover.life = lifeOf(tables, authorisations, filing.reportDate);
    return cover;
}

// As the supervisor's register knows the company.
Cover registeredCover(Tables &tables, const Filing &filing)
{
    Cover cover;
    if (const auto transfer = tables.find(TRANSFER::ibalance, filing))
        cover.employees = (*transfer)[TRANSFER::inftotemp];
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    if (!company)
        return cover;
    const auto &row = *company;
    cover.date = filing.reportDate.shown();
    cover.company = row[EMPRESAS::empnomlar];
    cover.address = row[EMPRESAS::empdir];
    cover.city = row[EMPRESAS::empciu];
    cover.department = row[EMPRESAS::empdep];
    cover.country = countryName(tables, row[EMPRESAS::emppaicod]);
    cover.postalCode = row[EMPRESAS::empcodpos];
    cover.phone = row[EMPRESAS::emptel];
    cover.fax = row[EMPRESAS::empfax];
    cover.mail = row[EMPRESAS::empmail];
    cover.branches = pcntrams(tables, filing, "KVN");

    constexpr Date endless(30, 12, 1899); // how the register may write that an authorisation has no end
    std::vector<Authorisation> authorisations;
    for (const auto &branch : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company)) {
        const Date until = branch[EMPRAMAU::empramfech];
        authorisations.push_back(
            {branch[EMPRAMAU::empramsec], branch[EMPRAMAU::empramfecd], until == endless ? Date() : until});
    }
    cover.life = lifeOf(tables, authorisations, filing.reportDate);
    return cover;
}

void draw(Band band, const Cover &cover)
{
    constexpr int left = 64, right = 730, values = 360;
    constexpr Face label{.points = 10};
    constexpr Face bold{.bold = true};

    band.box(left, 60, right, 148);
    band.paragraph(left + 20, 66, right - 20, 112, "SISTEMA DE INFORMACION DE LA KEVANOR",
                   {.points = 12, .bold = true});
    band.text(left, right, 130, "MODULO DE CAPTURA DE DATOS", {.points = 10, .bold = true}, Align::Centre);

    band.text(left, values + 36, 216, "INFORMACION AL:", {.points = 10, .bold = true}, Align::Right);
    band.text(values + 44, right, 216, cover.date, bold);

    int y = 268;
    auto line = [&](std::string_view name, std::string_view value, int space = 38) {
        band.text(left + 24, right - 12, y, name, label);
        band.text(values, right - 12, y, value, bold);
        y += space;
    };
    line("EMPRESA:", cover.company);
    line("DIRECCION:", cover.address, 22);
    line("", cover.city, 22);
    band.text(values, right, y, "DPTO.:", label);
    band.text(values + 56, right - 12, y, cover.department, bold);
    y += 22;
    line("", cover.country);
    line("CODIGO POSTAL:", cover.postalCode);
    line("TELEFONO:", cover.phone);
    line("FAX:", cover.fax);
    line("DIRECCION DE CORREO ELECTRONICO:", cover.mail);
    band.text(values, values + 26, y, std::to_string(cover.employees), bold, Align::Right);
    line("TOTAL DE EMPLEADOS:", "", 50);
    line("RAMAS EN LAS QUE ESTA AUTORIZADA A OPERAR:", "", 30);
    band.text(left + 54, values, y, "GRUPO I:", label);
    band.text(values, values + 14, y, std::to_string(cover.branches), bold, Align::Right);
    band.text(values + 20, right, y, "ramas");
    y += 30;
    band.text(left + 54, values, y, "GRUPO II:", label);
    band.text(values, right - 12, y, cover.life, bold);
    band.box(left, 178, right, y + 40);
}

} // namespace

void rcaratul(Tables &tables, Output &output, const Filing &filing, bool asFiled)
{
    Report report(tables, output, {.document = "Datos Generales de la Empresa", .pageLabel = ""});
    const Cover cover = asFiled ? filedCover(tables, filing) : registeredCover(tables, filing);
    draw(report.band(975), cover);
    report.print();
}
