#include "accountdetail/accountdetail.h"
#include "accountdetail/panel.h"

#include "rows.h"
#include "screen/user.h"
#include "workfolder.h"

namespace {

using Boxes = std::vector<std::string>;

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
constexpr char question[] = "No coincide el importe declarado en el Balance con la suma de los valores\n"
                            "Desea actualizar el importe en el Balance por la suma de los valores?";

Decimal number(const char *text)
{
    return *Decimal::parse(text);
}

// A working folder whose filing has the lines of some accounts, and somebody who opens their panels.
class DetailPanels : public testing::Test
{
protected:
    class Balance : public Window
    {
    public:
        explicit Balance(const std::filesystem::path &folder) : Window(Kind::Panel, folder, nullptr) { show(); }
    };

    // The line of an account in the version that the chart has now.
    BalanceLine line(const std::string &code, const char *amount = "0")
    {
        const auto entry = tables.rows(PLANCTA::iplancta, code).backward().first();
        BalanceLine line{
            .account = accountOf(*entry), .detail = code == "1.1.1." ? 'M' : '*', .amount = number(amount)};
        Row<BALANCE> row;
        row.set(filing).set(BALANCE::ImpCtaCod, code).set(BALANCE::ImpCtaFecD, line.account.from);
        row.set(BALANCE::impperact, line.amount);
        tables.insert(row);
        return line;
    }

    // What the balance holds of it: amount and detail total.
    std::string stored(const BalanceLine &line)
    {
        const auto row = tables.find(BALANCE::ibalanc2, filing, line.account.code, line.account.from);
        return (*row)[BALANCE::impperact].stored(2) + " " + (*row)[BALANCE::impdetcal].stored(2);
    }

    void open(const BalanceLine &line, const std::function<void(DetailWindow &)> &use, bool update = true)
    {
        User::in([&] { openDetail(balance, filing, line, update); },
                 [&](Window &window) { use(dynamic_cast<DetailWindow &>(window)); });
    }

    // Runs a panel's command and types into the form that it opens.
    static void fill(Window &panel, const char *command, const QString &keys)
    {
        User::in([&] { panel.command(command); }, [&](Window &) { User::type(keys); });
    }

    const WorkFolder folder;
    Balance balance{folder};
    Tables &tables = balance.tables();
    User user;
};

TEST_F(DetailPanels, RowsAreTypedAndTheirTotalBecomesTheAmount)
{
    const struct
    {
        const char *account;
        QString typed; // into an empty form, one row after the other
        const char *total;
    } cases[] = {
        {"1.1.1.", "us\n\n1000\nvd\n\n-0,5\n", "22994.06"},
        {"8.1.1.", "ar\n1000,25\nbe\n2\n", "1002.25"},
        {"3.4.5.", "bbr-2019\n7\n", "7.00"},
        {"1.3.5.1.", "\n0002\n10\n\n0005\n20\n", "30.00"},
        {"4.1.3.1.5.", "12\n\n10\n0\nMesas\n5,5\n", "15.50"},
        {"1.4.3.", "Alquileres\n10\nSeguros\n-20\n", "-10.00"},
        {"1.1.2.", "10\nccte\nCC-1\n\n\n\nus\n\n100\n\n\n90\n\ns\n", "2069.51"},
    };
    for (const auto &is : cases) {
        SCOPED_TRACE(is.account);
        user.read.clear();
        const BalanceLine account = line(is.account, "3");
        open(account, [&](DetailWindow &panel) { fill(panel, "nuevo", is.typed); });
        EXPECT_EQ(user.read, Boxes{question});
        EXPECT_EQ(stored(account), std::string(is.total) + " " + is.total);
    }
}

} // namespace
