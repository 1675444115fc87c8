// The balance's amounts, from a text file or a workbook.
#include "filingcopies/imports.h"

#include "office/sheet.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "screen/window.h"
#include "tables/text.h"

#include <QFileDialog>
#include <ranges>

namespace {

// Collects amounts for the lines of a filing. Of two for one account the later counts.
class Collector
{
public:
    // Loads every balance line of the filing, keyed by account code and the date from which it
    // holds. That pair decides whether an imported amount has a place to go.
    Collector(Tables &tables, const Filing &filing, std::string unit) : unit_(std::move(unit))
    {
        for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
            lines_.emplace(Account{line[BALANCE::ImpCtaCod], line[BALANCE::ImpCtaFecD]}, line);
    }

    // Its promise that nothing was imported holds because storeImported runs only after a reader
    // has returned. Being noreturn, it lets callers use an optional right after testing it.
    [[noreturn]] void refuse(int place, const std::string &why) const
    {
        throw std::runtime_error(unit_ + " " + std::to_string(place) + ": " + why + ". No se importó nada");
    }

    bool knows(const Account &account) const { return lines_.contains(account); }

    // The amount is checked before the account is looked up, so a bad figure stops the import even
    // for an account that the filing doesn't have. Room is measured on the amount as stored with
    // two decimals. Unknown accounts are kept as often as they come.
    void add(int place, const Account &account, const std::optional<Decimal> &amount, std::string_view written)
    {
        const std::string named = "el importe \"" + std::string(trimmed(written)) + "\"";
        if (!amount)
            refuse(place, named + " no es un número");
        if (std::ssize(amount->stored(2)) > BALANCE::impperact.definition().width)
            refuse(place, named + " no cabe en el campo");
        if (knows(account))
            amounts_[account] = amount->rounded(2);
        else
            found_.unknown.push_back(account);
    }

    // Puts the collected amounts into copies of the lines, in the order of their accounts. It
    // moves the collection out, so it may be called only once.
    ImportedAmounts result()
    {
        for (const auto &[account, amount] : amounts_)
            found_.lines.push_back(lines_.at(account).set(BALANCE::impperact, amount));
        return std::move(found_);
    }

private:
    const std::string unit_; // what a place in the file is called
    std::map<Account, Row<BALANCE>> lines_;
    std::map<Account, Amount> amounts_;
    ImportedAmounts found_;
};

// Adds up the widths of the fields before this one. If the first two are 5 and 10 wide, the third
// starts at 15.
std::size_t startOf(const AnyField &field)
{
    std::size_t start = 0;
    for (const FieldDefinition &before : field.table->fields.first(std::size_t(field.index)))
        start += std::size_t(before.width);
    return start;
}

std::string_view fieldIn(std::string_view line, const AnyField &field)
{
    // A line that ends inside the field gives the shorter piece, but one that ends before its
    // start would throw, hence the length check in amountsInText.
    return line.substr(startOf(field), std::size_t(field.definition().width));
}

// The columns of a workbook that are read.
constexpr int code = 1, from = 2, amount = 4;

// Where somebody has moved the columns of an exported balance, other figures stand in their places. Its rows may have
// moved too: the amounts begin below the captions. A workbook without captions is taken as it stands.
int firstAmountIn(const SheetValues &sheet, const Collector &collector)
{
    constexpr int mostTitles = 20; // rows that somebody may have put above
    int captions = 0;
    // The list of exported captions is in column order, so a caption's position in it, counted
    // from 1, is the column where it belongs.
    const auto columnOf = [&](int column) { // where what stands above this one belongs; 0 when anywhere
        const std::string text = sheet.text(captions, column);
        const auto caption = std::ranges::find_if(exportedCaptions, [&](auto one) { return sameName(text, one); });
        return caption == std::end(exportedCaptions) ? 0 : int(caption - exportedCaptions) + 1;
    };
    const auto isCaption = [&](int column) { return columnOf(column) != 0; };
    // Looks for the first row with at least two known captions in columns A to Z, since a single
    // one may turn up in a title by chance. After 20 rows without success the sheet counts as
    // having no captions.
    do {
        if (++captions > mostTitles)
            return captionsRow + 1;
    } while (std::ranges::count_if(std::views::iota(1, 27), isCaption) < 2);
    // Nothing is checked for a column whose own caption is in place. Otherwise the import is
    // refused when that caption stands elsewhere, or when another known caption has taken its
    // place. If the caption of column 4 is found in column 5, the message says that it is in E and
    // must be in D. A caption that is merely absent is let through.
    for (const int wanted : {code, from, amount})
        for (int column = 1; column <= 26 && columnOf(wanted) != wanted; ++column)
            if (const int right = columnOf(column); right == wanted || (right != 0 && column == wanted))
                collector.refuse(captions, "\"" + sheet.text(captions, column) + "\" está en la columna " +
                                               char('A' + column - 1) + " y debe estar en la " + char('A' + right - 1));
    return captions + 1;
}

using Reader = ImportedAmounts (*)(Tables &, const Filing &, const std::filesystem::path &);

// Only the reading can be cancelled. Nothing when it didn't come to its end.
std::optional<ImportedAmounts> import(Window &window, const Filing &filing, Reader read, const QString &file)
{
    ImportedAmounts amounts;
    window.say("Importando...");
    // The second step begins only if the first came to its end, so a cancelled or failed reading
    // stores nothing.
    const bool done = window.work([&] { amounts = read(window.tables(), filing, toText(file)); }) &&
                      window.work([&] { storeImported(window.tables(), amounts); }, false);
    window.say(done ? QString("Importes tomados: %1. Sin cuenta en el balance: %2")
                          .arg(amounts.lines.size())
                          .arg(amounts.unknown.size())
                    : QString());
    return done ? std::optional(std::move(amounts)) : std::nullopt;
}

QString wpedirar(Window &opener, const QString &kinds)
{
    // Opens in the working folder. Cancelling gives an empty name, which both callers test.
    QFileDialog dialog(&opener, "Importar datos del Balance", fromText(opener.tables().folder()), kinds);
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setLabelText(QFileDialog::FileName, "Nombre de archivo");
    dialog.setLabelText(QFileDialog::Accept, "Importar");
    return dialog.exec() == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

void tellEnd(Window &opener, const ImportedAmounts &amounts, const char *finished)
{
    // A file can be read without fault and still match no line, when all its accounts are unknown.
    if (amounts.lines.empty())
        tell(&opener, "No se importó nada: el archivo no tiene cuentas de este balance");
    else
        inform(&opener, finished);
}

// Asks whether the file's amounts may replace those of the balance.
bool wmsgimpo(Window &opener, const Filing &filing)
{
    return wconfirm(
               &opener,
               fromText("Los importes del archivo reemplazan a los del balance al " + filing.reportDate.shown() + "."),
               "¿Desea continuar?") == 'S';
}

} // namespace

ImportedAmounts amountsInText(Tables &tables, const Filing &filing, const std::filesystem::path &file)
{
    const std::string text = contentsOf(file);
    Collector collector(tables, filing, "Línea");
    // Blank lines are counted too, so that the number in a message is the one that an editor
    // shows.
    int place = 0;
    for (const auto piece : std::views::split(text, '\n')) {
        tables.progress().step();
        std::string_view line(piece.begin(), piece.end());
        if (++place == 1 && line.starts_with("\xEF\xBB\xBF")) // some editors begin a file so, and others end it with ^Z
            line.remove_prefix(3);
        // Drops the carriage return and ^Z at the end. When a line holds nothing else, the search
        // gives npos, and adding 1 wraps it to 0, which leaves an empty line to be skipped.
        line = line.substr(0, line.find_last_not_of("\r\x1A") + 1);
        if (trimmed(line).empty())
            continue;
        if (line.size() < startOf(BALANCE::impperant))
            collector.refuse(place, "está incompleta");
        const std::optional<Date> from = Date::parse(fieldIn(line, BALANCE::ImpCtaFecD));
        if (!from)
            collector.refuse(place, "la fecha de vigencia no es válida");
        const std::string written = textFromFile(fieldIn(line, BALANCE::impperact));
        // A decimal comma becomes a point for parsing, so 1234,50 is read as 1234.50, while a
        // message still quotes what the file has.
        collector.add(place, {textFromFile(fieldIn(line, BALANCE::ImpCtaCod)), *from},
                      Decimal::parse(psustitu(written, U',', ".")), written);
    }
    return collector.result();
}

ImportedAmounts amountsInWorkbook(Tables &tables, const Filing &filing, const std::filesystem::path &file)
{
    constexpr int lastRow = 10000;
    const SheetValues sheet(file, tables.progress());
    Collector collector(tables, filing, "Fila");
    // A cell without a readable date gives the empty date. Such a row then normally matches no
    // line and is counted as unknown, whereas the text import refuses a bad date.
    const auto accountIn = [&](int row) {
        return Account{sheet.text(row, code), sheet.day(row, from).value_or(Date())};
    };
    // Looks for accounts of the filing in rows that the reading passes over, so that their amounts
    // aren't silently left out. The end row is not included.
    const auto refuseAccounts = [&](int first, int end, const std::string &why) {
        for (int row = first; row < end; ++row)
            if (collector.knows(accountIn(row)))
                collector.refuse(row, why);
    };
    int row = firstAmountIn(sheet, collector);
    refuseAccounts(1, row, "hay cuentas encima de la fila " + std::to_string(row) + ", la primera que se lee");
    // Ends at the first row without a code. If that is row 40 and the sheet goes on to 55, rows 40
    // to 55 are then searched for accounts left behind.
    for (; row <= lastRow && !sheet.text(row, code).empty(); ++row) {
        const Account account = accountIn(row);
        // A row that is no line of the filing, such as a heading, may hold anything.
        collector.add(row, account, collector.knows(account) ? sheet.figure(row, amount) : Decimal(),
                      sheet.text(row, amount));
    }
    // Somebody may have emptied rows instead of removing them.
    refuseAccounts(row, std::min(lastRow, sheet.lastRow()) + 1, "hay cuentas debajo de una fila vacía");
    return collector.result();
}

void storeImported(Tables &tables, const ImportedAmounts &amounts)
{
    Group changes(tables);
    int count = 0;
    // Lines whose amount stays the same are not written, and so not counted. If 30 of 120 lines
    // change, commit() must answer 30.
    for (const Row<BALANCE> &line : amounts.lines)
        if (line.changed())
            changes.save(line), ++count;
    if (changes.commit() != count)
        throw std::runtime_error("Otro usuario eliminó cuentas del balance mientras tanto. Repita la importación");
}

void pimporta(Window &opener, const Filing &filing)
{
    if (!wmsgimpo(opener, filing))
        return;
    const QString file = wpedirar(opener, "Texto (*.txt *.TXT)");
    // A cancelled choice and a file that can't be read get the same message.
    if (file.isEmpty() || !QFileInfo(file).isReadable())
        return tell(&opener, "Hubo un problema al copiar, no se puede hacer la importación");
    const auto amounts = import(opener, filing, amountsInText, file);
    if (!amounts)
        return;
    for (const Account &account : amounts->unknown) {
        // Takes out the two characters after the sixth, which makes 31/12/24 of 31/12/2024.
        const QString text =
            fromText("Está intentando agregar una cuenta que no existe: " + account.code + " fecha vigencia desde ") +
            fromText(account.from.shown()).remove(6, 2);
        // Compares addresses, not values, because the same account may be in the list more than
        // once. The last message has no choice to offer, as nothing follows it.
        if (&account == &amounts->unknown.back())
            tell(&opener, text);
        else if (!tellAndRetry(&opener, text)) // there may be a thousand more
            break;
    }
    tellEnd(opener, *amounts, "Importación terminada");
}

void pimporte(Window &opener, const Filing &filing)
{
    const QString file = wpedirar(opener, "Planillas (*.xls *.xlsx *.XLS *.XLSX)");
    // Unknown accounts are only counted in the status line here, since a workbook's headings are
    // among them.
    if (file.isEmpty())
        tell(&opener, "Se canceló la importación o no se especificó nombre de archivo");
    else if (const auto amounts = import(opener, filing, amountsInWorkbook, file))
        tellEnd(opener, *amounts, "Finalizó la importación");
}
