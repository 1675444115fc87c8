// The deductions from net equity and the capital contributions, at the keyboard.
#include "equity/windows.h"

#include "equity/equity.h"
#include "screen/lists.h"
#include "setup/setup.h"

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

using Equity = AtList;

TEST_F(Equity, ADeductionLowersNetEquityAndIsNotLeftNegative)
{
    piniciar(tables, filing);
    const auto panel = [&](Window &window) {
        User::in([&] { window.command("detalleoa"); },
                 [&](Window &form) {
                     User::type("\n\nCuadros\t100\nAjuste\t-150\n");
                     form.command("salir");
                     EXPECT_EQ(told(), Boxes{"Importe total debe ser positivo"});
                     press(Qt::Key_Up);
                     form.command("QZ_DELREC");
                     form.command("salir");
                     EXPECT_FALSE(form.isVisible());
                 });
        EXPECT_TRUE(shows(window, "-100,00"));
    };
    User::in([&] { wpatneto(desk, filing); }, panel);
    EXPECT_EQ((*tables.find(PATNETO::ipatneto, filing, "OA"))[PATNETO::PaNDes], "Otros Activos");
}

} // namespace
