// The head of a filing's reports, and single accounts.
#include "filingreport/filingreport.h"

Head filingHead(Tables &tables, const Filing &filing, const Titles &titles)
{
    // A company that isn't found leaves the name blank. The date is still shown unless the titles
    // ask for it to go as well.
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    const std::string date = titles.date.empty() ? filing.reportDate.shown() : titles.date;
    return {.lines = {{"Empresa:", company ? (*company)[EMPRESAS::empnomlar] : ""},
                      {titles.dateLabel, company || !titles.undatedWithoutCompany ? date : ""}},
            .title = titles.title,
            .subtitle = titles.subtitle};
}

Amount accountAmount(Tables &tables, const Filing &filing, std::string_view code)
{
    // Walks the index from its end, so the first row met is the last version. No row gives a zero
    // amount.
    const auto line = tables.rows(BALANCE::ibalanc2, filing, code).backward().first();
    return line ? (*line)[BALANCE::impperact] : Amount();
}

std::string accountName(Tables &tables, const Filing &filing, std::string_view code)
{
    std::string name;
    for (const auto &version : tables.rows(PLANCTA::iplancta, code))
        if (name.empty() || version[PLANCTA::basctafecd] <= filing.reportDate)
            name = version[PLANCTA::basctades];
    return name;
}
