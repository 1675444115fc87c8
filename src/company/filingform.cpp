// The forms of a filing.
#include "company/filingform.h"

#include "refdata/fields.h"
#include "screen/holding.h"

namespace {

// Lives as long as the form's description.
struct Held
{
    // Made by the first call of of() and dropped when the key is released, so that the next key
    // starts with its own filing.
    std::optional<FilingInWork> filing;
    std::optional<RowLock> forDelete; // the delivery row

    FilingInWork &of(Form &form, const AnyRow &row)
    {
        // Counting at once matters for a row that is deleted without its key being accepted:
        // stamp() would otherwise write the starting 0 as last transfer number. Once made, the
        // filing is returned whatever row is passed.
        if (!filing)
            filing.emplace(form.tables(), row.filing()).countTransfers();
        return *filing;
    }
};

// One hook, and then the form's own.
template <class... Arguments, class First> void prepend(std::function<void(Arguments...)> &own, First first)
{
    // The form's own hook is copied into the new function, because the assignment replaces the
    // original. It may be empty, hence the test.
    own = [own, first](Arguments... arguments) {
        first(arguments...);
        if (own)
            own(arguments...);
    };
}

void bindToFiling(FormDescription &form, const std::vector<Need> &needs, const std::shared_ptr<Held> &held)
{
    form.keyAccepted = [own = form.keyAccepted, needs, held](Form &at) {
        // The filing's rows are checked first; the form's own check runs only if they are
        // accepted.
        const Refusal why = refusalOf(held->of(at, at.typedRow()).accept(needs));
        return why || !own ? why : own(at);
    };
    prepend(form.keyReleased, [held] {
        held->filing.reset();
        held->forDelete.reset();
    });
    // A row that was only browsed to can be deleted without its key ever being accepted.
    prepend(form.beforeDelete, [held](Form &at, const AnyRow &row) {
        // Without a delivery row there is nothing to wait for, and the delete goes on unheld.
        if (const auto delivery = at.tables().find(ENTREGAS::ientreg1, row.filing()))
            held->forDelete = awaitRow(at, *delivery);
        held->of(at, row);
    });
    // The delivery row is stamped before the form's own hook runs.
    prepend(form.afterStore, [held](Form &at, const AnyRow &row, Mode) { held->of(at, row).stamp(); });
}

} // namespace

FormDescription ofFiling(FormDescription form, const std::vector<Need> &needs)
{
    bindToFiling(form, needs, std::make_shared<Held>());
    return form;
}

HeaderDescription ofFiling(HeaderDescription form, const std::vector<Need> &needs)
{
    // Header and lines share one Held, so a saved line stamps the filing that the header accepted.
    const auto held = std::make_shared<Held>();
    bindToFiling(form.header, needs, held);
    // Here and in the next hook the filing is used without a test, so the header must have set it
    // before the lines are entered or stored.
    prepend(form.linesEntered, [held](Window &) { held->filing->countTransfers(); });
    prepend(form.lines.afterStore, [held](const AnyRow &, Mode) { held->filing->stamp(); });
    return form;
}

void editTransfer(Window &opener, const TransferForm &form, const Filing &filing)
{
    const std::vector<Need> needs{Need::Company, Need::FreeDelivery};
    // Only the table of this tag is compared in transferInUse; the 0 plays no part there.
    const AnyTag ownLines = form.lines ? AnyTag{form.lines->table, 0} : AnyTag();
    const FormDescription header{
        .title = form.title,
        .help = form.help,
        .table = TRANSFER::definition,
        .fields = form.fields,
        .fixedParts = 4,
        .inUse = [ownLines](Tables &tables,
                            const AnyRow &row) { return transferInUse(tables, row.filing(), ownLines); },
        .heading = filingHeading(opener.tables(), filing, form.companyLabel, form.dateLabel),
        .shared = true,
    };
    const AnyRow start = Row<TRANSFER>().set(filing);
    // Without lines the transfer row is edited in a plain form.
    if (!form.lines)
        return Form(opener, ofFiling(header, needs), start).runModal();
    const HeaderDescription whole{.header = header,
                                  .lines = *form.lines,
                                  .linesCaption = form.linesCaption,
                                  .name = "Transferencias",
                                  .views = form.views,
                                  .deleteButtonForAll = true};
    HeaderForm(opener, ofFiling(whole, needs), start).runModal();
}
