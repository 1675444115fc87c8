// The lists of ceded reinsurance accounts under both regimes, and the form of one account.
#include "cededreinsurance/cededreinsurance.h"

#include "cededreinsurance/ceded.h"
#include "company/filingform.h"
#include "currentaccounts/editor.h"
#include "screen/list.h"

namespace {

// Offers the accounts of one side in two lists, one for each regime, that share `accountList` and
// open the same form, `tctacter`. A list passes its regime on to the form, which gives it to new
// accounts and uses it to decide whether to ask for a rating. The rating fields work together:
// code and rater form one key, picking fills both, the checks ask for a known pair and a date, and
// what is left of a cleared rating is removed before storing.
constexpr char title[] = "Cta. Cte. Reaseguros Pasivos";
// The first filing of the new regime, in which any account of the old one could be given up.
constexpr Date regimeChange(30, 9, 2010);

// Serves both as a column of the list and as a shown field of the form, so the two apply the same
// rule.
QString complianceMark(Tables &tables, const AnyRow &account)
{
    return complies(tables, Row<CTACTERP>(account)) ? "S" : "N";
}

// The rating

bool isRated(Tables &, const AnyRow &account)
{
    return !account.empty(CTACTERP::calcod);
}

// Used by both the rating and the rater field. It sets both at once, because a rating is looked up
// by the pair; closing the list without a choice leaves the form as it was.
void pickRating(Form &form)
{
    const ListDescription list{
        .title = "Selection List CALIFICA",
        .help = form.helpTopic(),
        .order = CALIFICA::ucalifi1,
        .filters = {nameFilter(CALIFICA::calcod)},
        .columns = {Column::of("Calificación", CALIFICA::calcod), Column::of("Nivel", CALIFICA::calniv),
                    nameColumn("Calificadora", form.tables(), INSTITUC::insnom, {CALIFICA::calinscod})},
    };
    if (const auto chosen = chooseRow(form, list)) {
        form.input(CTACTERP::calcod).setValue(valueOf(*chosen, CALIFICA::calcod));
        form.input(CTACTERP::calinscod).setValue(valueOf(*chosen, CALIFICA::calinscod));
    }
}

Refusal ratingExists(Form &form)
{
    const Row<CTACTERP> account(form.typedRow());
    // An account without a rating passes, so a rating is optional here; such an account just does
    // not comply under the new regime.
    const bool known = !isRated(form.tables(), account) ||
                       form.tables().find(CALIFICA::icalific, account[CTACTERP::calcod], account[CTACTERP::calinscod]);
    return known ? Refusal() : Refusal("No existe Calificaciones.");
}

Refusal ratingIsDated(Form &form)
{
    const AnyRow account = form.typedRow();
    const bool undated = isRated(form.tables(), account) && account.empty(CTACTERP::ccrpcalfec);
    return undated ? Refusal("Escriba la fecha de la calificación") : Refusal();
}

// Who gave a rating, and when, goes with it.
Refusal dropStaleRating(Form &form, AnyRow &account)
{
    // The rater and the date are open only while there is a rating, so after it is cleared the
    // user could no longer empty them by hand.
    if (!isRated(form.tables(), account)) {
        account.setWhole(CTACTERP::calinscod, 0);
        account.setDate(CTACTERP::ccrpcalfec, {});
    }
    return {};
}

void addRating(FormDescription &form)
{
    const auto document = [](Tables &tables, const AnyRow &account) {
        return fromText(ratingDocument(tables, Row<CTACTERP>(account)));
    };
    const FormField fields[] = {
        {.label = "Calificación", .field = CTACTERP::calcod, .pick = pickRating},
        {.label = "Calificadora",
         .field = CTACTERP::calinscod,
         .check = ratingExists,
         .pick = pickRating,
         .openWhile = isRated},
        nameField({CTACTERP::calinscod}, INSTITUC::insnom),
        {.label = "Fecha de calificación", .field = CTACTERP::ccrpcalfec, .check = ratingIsDated, .openWhile = isRated},
        {.label = "Cumple", .use = FormField::Shown, .mask = Mask::text(1), .beside = true, .shown = complianceMark},
        {.label = "Archivo PDF", .use = FormField::Shown, .mask = Mask::text(30), .shown = document},
    };
    // Appended after the companies and the currency that `tctacter` has already put in the form.
    form.fields.insert(form.fields.end(), std::begin(fields), std::end(fields));
    form.beforeStore = dropStaleRating;
}

// The form

// `regime` is the latest that the list knows: that of a new account. Only the new regime has a rating.
void tctacter(Window &opener, Row<CTACTERP> account, Mode mode, std::string_view regime)
{
    const Date reportDate = account.filing().reportDate;
    // On the date of the change the test is skipped altogether, so `mayDeleteAccount` is not even
    // asked; on others it can stop the deletion before a form opens.
    if (mode == Mode::Delete && reportDate != regimeChange && !mayDeleteAccount(opener, cededReinsurance, account))
        return;
    // Must come before the form is built: the regime set here is what `ofNewRegime` reads below,
    // and without it a new account would not get its rating fields.
    if (mode == Mode::Insert)
        account.set(CTACTERP::ccrpregant, regime).set(CTACTERP::ccrpcorren, "C").set(CTACTERP::ccrpreaent, "R");
    FormDescription form{
        .title = title,
        .help = opener.helpTopic(),
        .table = CTACTERP::definition,
        .fields = {companyField("Corredor", cededBroker), companyField("Reaseguradora", cededReinsurer),
                   asKey(currencyField(cededReinsurance.valued()))},
    };
    // Both must hold. An old account opened from the newer list keeps a form without rating, and
    // so does each account opened from the list of the old regime.
    if (regime == "N" && ofNewRegime(account))
        addRating(form);
    editAccount(opener, cededReinsurance,
                ofFiling(accountForm(cededReinsurance, form, reportDate), {Need::FreeDelivery, Need::Transfer}),
                account, mode);
}

// The lists

// What both have. `parties` are their first columns.
WorkList accountList(Tables &tables, const Filing &filing, const char *previsional, const char *regime,
                     std::vector<Column> parties)
{
    parties.push_back(nameColumn(" Moneda ", tables, MONEDAS::MonNom, {CTACTERP::ccrpmonid}));
    parties.push_back(rateColumn(" Tipo de Cambio ", tables, cededReinsurance.valued()));
    addAmountColumns(parties, tables, cededReinsurance, {" Otros conceptos "});
    // The functions in here hold `tables` by reference and `previsional` and `regime` as bare
    // pointers, so these must last as long as the window. The same side fixes the rows and goes
    // into the total, which therefore agree.
    return {
        .title = title,
        .heading = {{"", std::string_view(previsional) == "S" ? "Seguros Previsionales" : "Seguros No Previsionales"}},
        .rows = {CTACTERP::ictacte2},
        .columns = std::move(parties),
        .total = [&tables, filing, previsional] { return pcalctot(tables, filing, previsional); },
        .form = [regime](Window &opener, const AnyRow &account,
                         Mode mode) { tctacter(opener, Row<CTACTERP>(account), mode, regime); },
        .fixed = {{CTACTERP::ccrpafepre, previsional}},
        .wording = {.view = "Ve&r", .refresh = "Re&frescar"},
    };
}

} // namespace

void wctacter(Window &opener, const Filing &filing, const char *previsional, bool update)
{
    Tables &tables = opener.tables();
    WorkList list = accountList(tables, filing, previsional, "N",
                                {Column::of(" Rég. Ant. 30/6/2010? ", CTACTERP::ccrpregant),
                                 companyColumn(" Corredor ", tables, cededBroker),
                                 companyColumn(" Reaseguradora ", tables, cededReinsurer)});
    list.help = 262162;
    // Added after `accountList` has returned, so these two columns stand to the right of the
    // amounts.
    list.columns.push_back(Column::of(" Rva. Siniestros a cargo reaseg ", CTACTERP::ccrprsreas));
    // `bind_front` stores copies of its arguments; `std::ref` makes it keep a reference to the
    // tables instead.
    list.columns.push_back({" cumple ", Mask::text(1), std::bind_front(complianceMark, std::ref(tables))});
    list.headersSort = true;
    WorkWindow(opener, list, filing, update).exec();
}

void wccrp201(Window &opener, const Filing &filing, const char *previsional, bool update)
{
    Tables &tables = opener.tables();
    // Looks up the name in the register by entity type and code. Companies outside the register
    // have their names in the account itself, hence the separate columns for them below.
    const auto registered = [&](const char *heading, const NamedCompany &company) {
        return nameColumn(heading, tables, EMPRESAS::empnomlar, {company.entityType, company.code});
    };
    // The regime "S" makes accounts added from this list old ones, and keeps the rating out of the
    // form.
    WorkList list = accountList(
        tables, filing, previsional, "S",
        {registered(" Corredor Reg ", cededBroker), Column::of(" Corredor no registrado ", CTACTERP::ccrpcorrno),
         registered(" Reaseg. Reg ", cededReinsurer), Column::of(" Reaseguradora no regist ", CTACTERP::ccrpreanor)});
    list.help = 262431;
    list.lacks = {"Ver"};
    WorkWindow(opener, list, filing, update).exec();
}
