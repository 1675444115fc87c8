// The detail totals follow whatever values the rows behind them anew.
#include "appshell/mainwindow.h"
#include "screen/form.h"
#include "setup/setup.h"
#include "statesecurities/portfolio.h"

namespace {

class DetailTotals : public Portfolio
{
protected:
    DetailTotals()
    {
        add(tables, Row<PARAME>().set(filing));
        for (const char *code : {"1.1.1.", "1.2.1.1.", "1.2.2.1.", "1.2.4."})
            add(tables, place(code).set(BALANCE::impperact, 7));
    }

    template <class Table> Row<Table> behind(const char *code)
    {
        Row<Table> row;
        row.takeLike(place(code));
        return row.set(Table::TipCamFec, filing.reportDate);
    }

    // Amounts and detail totals, by account.
    std::string lines()
    {
        std::string all;
        for (const auto &line : tables.rows(BALANCE::ibalanc2, filing))
            all += line[BALANCE::impperact].stored(0) + "/" + line[BALANCE::impdetcal].stored(0) + " ";
        return all;
    }
};

TEST_F(DetailTotals, FollowARateThatIsChangedAddedOrDeleted)
{
    add(tables, behind<CTAXMONE>("1.1.1.").set(CTAXMONE::cxmmonid, "US").set(CTAXMONE::cxmimpmo, 10));
    auto share = behind<VALEMPU>("1.2.2.1.").set(VALEMPU::valEmpTitI, "A").set(VALEMPU::ValEmpMonI, "US");
    add(tables, share.set(VALEMPU::AccVrMO, 100));
    auto bond = stateSecurity(place("1.2.1.1."), issue("UI", "BEVD", {}, "VD")).set(VALESTVD::valesttc, 1);
    add(tables, bond.set(VALESTVD::valestvnom, 1000).set(VALESTVD::valestpres, 100));
    add(tables, Row<TIPOCAMB>()
                    .set(TIPOCAMB::MonId, "UI")
                    .set(TIPOCAMB::TipCamFec, Date(1, 1, 2010))
                    .set(TIPOCAMB::TipCamImp, 2));

    MainWindow window(folder);
    window.prepare();
    window.command("Id_tipos_de_cambio");
    Form &rates = opened<Form>();
    user.type("us\n31/3/15\n3\n\n");
    EXPECT_EQ(lines(), "7/30 7/1000 7/300 7/0 ");
    user.type("ui\n31/3/15\n5\n\n");
    EXPECT_EQ(lines(), "7/30 7/2500 7/300 7/0 ");
    user.type("ui\n31/3/15\n");
    rates.remove();
    EXPECT_EQ(lines(), "7/30 7/1000 7/300 7/0 ");
}

TEST_F(DetailTotals, FollowTheRebuildOfNationalValues)
{
    add(tables, behind<VALIIF>("1.2.4.").set(VALIIF::valiifmoni, "US").set(VALIIF::valiifvrmo, 10));
    qzlred(tables);
    EXPECT_EQ(lines(), "7/0 7/0 7/0 7/25 ");
}

} // namespace
