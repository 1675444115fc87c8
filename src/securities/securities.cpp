// Instruments, and new company securities.
#include "securities/securities.h"

#include <bitset>

// Sorts securities by the text of their type, answers questions about instruments and prepares new
// company securities. Shares and certificates match a whole code, the other kinds mostly a prefix,
// so "ON" and anything that begins with it is an obligation. The forms use these tests to choose
// their fields, and pvalfch() and freeShareNumber() to accept a day or number a holding.
bool isShare(std::string_view type)
{
    return type == "A";
}

bool isObligation(std::string_view type)
{
    return type.starts_with("ON") || type.starts_with("NCH");
}

bool isTrust(std::string_view type)
{
    return type.starts_with("FF");
}

bool isStateTrust(std::string_view type)
{
    return type.starts_with("FA");
}

bool isCertificate(std::string_view type)
{
    return type == "CD";
}

bool isForeign(std::string_view type)
{
    return type == "DP" || type.starts_with("VEX") || type.starts_with("EXT");
}

std::string pobtcali(Tables &tables, std::string_view instrument)
{
    // Reads the order backward, so its last row for the instrument counts; without one the text is
    // empty.
    const auto latest = tables.rows(INSTRCAL::iinstrca, instrument).backward().first();
    return latest ? (*latest)[INSTRCAL::itrcal] : std::string();
}

std::string pvalfch(const Row<INSTRUME> &instrument, Date acquired)
{
    // Both limits are allowed days, and an empty maturity sets no upper one. An empty text means
    // that the day is accepted.
    const Date issued = instrument[INSTRUME::ItrFchEmi], matures = instrument[INSTRUME::ItrFchVtoF];
    if (acquired < issued)
        return "Fecha de Adquisición anterior a la emisión del instrumento (" + issued.shown() + ")";
    if (matures && acquired > matures)
        return "Fecha de Adquisición posterior al vencimiento del instrumento (" + matures.shown() + ")";
    return {};
}

Row<VALEMPU> companySecurity(const AnyRow &place, const Row<INSTRUME> &instrument)
{
    Row<VALEMPU> row;
    row.takeLike(place);
    return row.set(VALEMPU::OblItrId, instrument[INSTRUME::ItrId])
        .set(VALEMPU::valEmpTitI, instrument[INSTRUME::ItrTItId])
        .set(VALEMPU::ValEmpInsI, instrument[INSTRUME::ItrIdIns])
        .set(VALEMPU::ValEmpMonI, instrument[INSTRUME::ItrMonId]);
}

int freeShareNumber(Tables &tables, const Filing &filing)
{
    std::bitset<1000> taken;
    // Numbers must stay below 1000, or set() throws. Negative ones count as 0, which is never
    // given out.
    for (const auto &security : tables.rows(VALEMPU::ivalempu, filing))
        taken.set(std::size_t(std::max(security[VALEMPU::AccNroSec], 0)));
    // The lowest gap is taken: with 1, 2 and 4 in use it returns 3.
    for (std::size_t number = 1; number < taken.size(); ++number)
        if (!taken[number])
            return int(number);
    return 0;
}
