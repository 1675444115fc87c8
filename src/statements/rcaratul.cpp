// Cover page: who the company is, and in which branches it may work.
#include "company/branches.h"
#include "refdata/refdata.h"
#include "report/report.h"
#include "statements/statements.h"

namespace {

// Draws the company's cover page from one of two sources. rcaratul lets filedCover read what was
// declared with the filing, or registeredCover what the register holds; both fill the same Cover,
// and draw lays it out without knowing which it was. Where a source lacks its row, the fields keep
// their defaults, so the page is printed with blanks and zeros rather than not at all. lifeOf
// serves both sources for the text of group II.
struct Cover
{
    std::string date, company, address, city, department, country, postalCode, phone, fax, mail;
    int employees = 0;
    int branches = 0; // of group I
    std::string life; // group II
};

// An unknown code gives an empty name, not an error.
std::string countryName(Tables &tables, const std::string &code)
{
    const auto country = tables.find(PAISES::ipaises, code);
    return country ? (*country)[PAISES::painom] : "";
}

// Which life insurance is among the branches that count for the minimum capital.
std::string lifeOf(const std::vector<Row<RAMAS>> &branches)
{
    // Two flags are enough, as the order and repetition of the branches do not matter.
    bool life = false;
    bool pension = false;
    for (const Row<RAMAS> &branch : branches) {
        if (branch[RAMAS::ramcapmin] != "S")
            continue;
        life = life || branch[RAMAS::ramcod] == "VI";
        pension = pension || branch[RAMAS::ramcod] == "VP";
    }
    // Pension is named only together with life: VP alone gives an empty text, VI alone VIDA, and
    // both the longer one.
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
    cover.branches = pcntrams(tables, filing, BranchesOf::Filing);
    cover.life = lifeOf(authorisedBranches(tables, filing));
    return cover;
}

// Those that the supervisor's register authorises at the report date.
std::vector<Row<RAMAS>> registeredBranches(Tables &tables, const Filing &filing)
{
    constexpr Date endless(30, 12, 1899); // how the register may write that an authorisation has no end
    std::vector<Row<RAMAS>> branches;
    for (const auto &authorised : tables.rows(EMPRAMAU::iempres3, filing.entityType, filing.company)) {
        const Date from = authorised[EMPRAMAU::empramfecd], until = authorised[EMPRAMAU::empramfech];
        const auto branch = tables.find(RAMAS::iramas, authorised[EMPRAMAU::empramsec]);
        // Both ends count: an authorisation that ends on the report date still holds on that day.
        // An empty end and the date above both mean no end, and need tests of their own, since
        // 1899 would fail the comparison. A code that RAMAS does not know is passed over.
        if (branch && from <= filing.reportDate && (until.empty() || until == endless || until >= filing.reportDate))
            branches.push_back(*branch);
    }
    return branches;
}

// As the supervisor's register knows the company.
Cover registeredCover(Tables &tables, const Filing &filing)
{
    Cover cover;
    // Read ahead of the company, so the number of employees is filled even if the company is not
    // found; without a transfer it stays 0.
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
    cover.branches = pcntrams(tables, filing, BranchesOf::Register);
    // The count above does not come from registeredBranches; a change there alters only this text.
    cover.life = lifeOf(registeredBranches(tables, filing));
    return cover;
}

void draw(Band band, const Cover &cover)
{
    constexpr int left = marginsOf(false).left, right = marginsOf(false).right, middle = (left + right) / 2;
    constexpr int labels = left + 24, values = 372, end = right - 12;
    constexpr int far = 50, near = 26; // from line to line
    constexpr Face label{.points = 10}, strong{.points = 10, .bold = true}, bold{.bold = true};

    band.fill(left, 80, right, 200, Shade::Light);
    band.box(left, 80, right, 200);
    band.paragraph(labels, 100, right - 24, 150, "SISTEMA DE INFORMACION DE LA KEVANOR", {.points = 12, .bold = true});
    band.text(left, right, 164, "MODULO DE CAPTURA DE DATOS", strong, Align::Centre);

    band.text(left, middle + 28, 272, "INFORMACION AL:", strong, Align::Right);
    band.text(middle + 36, right, 272, cover.date, bold);
    band.rule(labels, 300, right - 24, 300, 0.5F);

    // The baseline of the last line drawn, starting from the rule at 300. With steps of 50 and 26,
    // EMPRESA lands on 350, DIRECCION on 400 and the city on 426.
    int y = 300;
    // Moves y before it draws, so a text that belongs beside a line must follow its call and use y
    // as it then stands.
    const auto line = [&](int space, std::string_view name, std::string_view value = {}, int indent = 0) {
        y += space;
        band.text(labels + indent, end, y, name, label);
        band.text(values, end, y, value, bold);
    };
    line(far, "EMPRESA:", cover.company);
    line(far, "DIRECCION:", cover.address);
    line(near, "", cover.city);
    // The indent puts the label where the values begin; the department then goes 52 to the right
    // of that, on the same baseline.
    line(near, "DPTO.:", "", values - labels);
    band.text(values + 52, end, y, cover.department, bold);
    line(near, "", cover.country);
    line(far, "CODIGO POSTAL:", cover.postalCode);
    line(far, "TELEFONO:", cover.phone);
    line(far, "FAX:", cover.fax);
    line(far, "DIRECCION DE CORREO ELECTRONICO:", cover.mail);
    line(far, "TOTAL DE EMPLEADOS:");
    band.text(values, values + 24, y, std::to_string(cover.employees), bold, Align::Right);
    y += far - 10;
    band.rule(labels, y, right - 24, y, 0.5F);
    line(far, "RAMAS EN LAS QUE ESTA AUTORIZADA A OPERAR:");
    line(near + 8, "GRUPO I:", "", 30);
    band.text(values, values + 12, y, std::to_string(cover.branches), bold, Align::Right);
    band.text(values + 18, end, y, "ramas");
    line(near + 8, "GRUPO II:", cover.life, 30);
    // Drawn last because its lower edge depends on the lines: group II ends at 886, so the edge is
    // 886 + 50 - 10 = 926, within the band of 975 that rcaratul asks for. Check that height when
    // adding a line.
    band.box(left, 232, right, y + far - 10);
}

} // namespace

void rcaratul(Tables &tables, Output &output, const Filing &filing, bool asFiled)
{
    Report report(tables, output,
                  {.document = "Datos Generales de la Empresa", .formInPreview = false, .pageLabel = ""});
    const Cover cover = asFiled ? filedCover(tables, filing) : registeredCover(tables, filing);
    draw(report.band(975), cover);
    report.print();
}
