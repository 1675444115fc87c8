// The way from an account to its panel.
#include "balancewindow/balancewindow.h"

#include "accountdetail/accountdetail.h"
#include "foreignsecurities/foreignsecurities.h"
#include "institutionsecurities/institutionsecurities.h"
#include "statesecurities/statesecurities.h"

#include <gtest/gtest.h>

TEST(DetailRoute, FollowsTheAccountAndTheReportDate)
{
    const Filing filing{"A", "0002", Date(31, 12, 2003)};
    // The defaults are a company and a detail mark, so that each line below names only what turns
    // the route.
    const auto panel = [](const char *code, Date date, const char *company = "0002", char detail = '*') {
        return detailRoute({"A", company, date}, code, detail).panel;
    };
    EXPECT_EQ(panel("1.1.2.", {31, 12, 2003}, "0002", 'M'), wdetxmon);
    // The same account leads to three panels: on 29/6/2002 the company decides, and 30/6/2003 is
    // the first day of the third.
    EXPECT_EQ(panel("1.2.3.", {29, 6, 2002}), wvalext);
    EXPECT_EQ(panel("1.2.3.", {29, 6, 2002}, "0001"), wvalextr);
    EXPECT_EQ(panel("1.2.3.", {29, 6, 2003}), wvalextr);
    EXPECT_EQ(panel("1.2.3.", {30, 6, 2003}), wvalext3);
    // One day before the change on 31/3/2003 the upper level still has the panel and its
    // sub-account none.
    EXPECT_EQ(panel("1.2.2.2.", {30, 3, 2003}), wvalempn);
    EXPECT_EQ(panel("1.2.2.2.1.", {30, 3, 2003}), nullptr);
    EXPECT_EQ(panel("1.2.10.7.", {30, 12, 2002}), winstrre);
    EXPECT_EQ(panel("1.2.10.7.", {31, 12, 2002}), wvalestu);
    EXPECT_EQ(panel("1.2.10.4.3.", filing.reportDate), wcfdosin);
    EXPECT_EQ(panel("1.2.10.4.1.", filing.reportDate), nullptr);
    // After the change a line without detail gives a message that names the level to use.
    EXPECT_EQ(detailRoute(filing, "1.2.2.2.", ' ').message,
              "Desde el 31/3/2003 el cuadro de detalle se ingresa en el nivel 1.2.2.2.1.");
}
