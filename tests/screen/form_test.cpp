#include "screen/headerform.h"

#include "company/windows.h"
#include "refdata/windows.h"
#include "setup/setup.h"
#include "workfolder.h"

#include <gtest/gtest.h>

#include "screen/user.h"

namespace {

using Boxes = std::vector<std::string>;

class Desk : public Window
{
public:
    explicit Desk(const std::filesystem::path &folder) : Window(Kind::Panel, folder, nullptr) { show(); }
};

Form &rates(Window &desk)
{
    ttipocam(desk);
    for (QWidget *window : QApplication::topLevelWidgets())
        if (auto *form = dynamic_cast<Form *>(window); form != nullptr && form->isVisible()) {
            QApplication::setActiveWindow(form);
            return *form;
        }
    throw std::logic_error("no window");
}

std::optional<Row<TIPOCAMB>> rate(Tables &tables, const char *currency, Date date)
{
    return tables.find(TIPOCAMB::itipocam, currency, date);
}

TEST(Form, AKeyDecidesBetweenChangingAndInserting)
{
    const WorkFolder folder;
    Desk desk(folder);
    User user;
    Form &form = rates(desk);
    EXPECT_EQ(form.mode(), Mode::Update); // on the first rate
    user.type("us\n31/3/15\n");
    EXPECT_EQ(form.mode(), Mode::Update);
    user.type("25,5\n");
    user.type("n\n");
    EXPECT_EQ(user.read, Boxes());
    EXPECT_EQ((*rate(desk.tables(), "US", Date(31, 3, 2015)))[TIPOCAMB::TipCamImp], Decimal(2550, 2));

    form.input(0).widget()->setFocus(Qt::TabFocusReason);
    user.type("us\n01042015\n");
    EXPECT_EQ(form.mode(), Mode::Insert);
    user.type("26\n\n");
    EXPECT_EQ((*rate(desk.tables(), "US", Date(1, 4, 2015)))[TIPOCAMB::TipCamImp], Decimal(26));
    form.close();
}

TEST(Form, WhatCantBeTakenKeepsTheUserOnTheField)
{
    const WorkFolder folder;
    Desk desk(folder);
    User user;
    Form &form = rates(desk);
    user.type("xx\n");
    EXPECT_EQ(user.read, Boxes{"No existe Monedas."});
    EXPECT_TRUE(form.input(0).widget()->hasFocus());
    user.read.clear();
    user.type("us\n31/02/2015\n");
    EXPECT_EQ(user.read, Boxes{"La fecha no es válida"});
    EXPECT_TRUE(form.input(1).widget()->hasFocus());
    form.close();
}

TEST(Form, ARateThatAnotherUserHoldsIsRefused)
{
    const WorkFolder folder;
    Desk desk(folder);
    User user;
    Tables other(folder);
    const auto lock = other.tryLock(*rate(other, "US", Date(31, 3, 2015)));
    Form &form = rates(desk);
    user.type("us\n31/03/2015\n");
    EXPECT_EQ(user.read, Boxes{"Registro  reservado por otro"});
    EXPECT_TRUE(form.input(1).widget()->hasFocus());
    form.close();
}

TEST(Form, TwoUsersInsertOneKey)
{
    const WorkFolder folder;
    Desk desk(folder);
    User user;
    Form &form = rates(desk);
    user.type("us\n02042015\n27\n"); // accepted as new
    Tables other(folder);
    auto theirs = Row<TIPOCAMB>()
                      .set(TIPOCAMB::MonId, "US")
                      .set(TIPOCAMB::TipCamFec, Date(2, 4, 2015))
                      .set(TIPOCAMB::TipCamImp, 28);
    ASSERT_EQ(other.insert(theirs), Outcome::Done);
    user.type("\n");
    EXPECT_EQ(user.read, Boxes{"Ya existe el registro"});
    EXPECT_EQ(form.input(4).value().toStdString(), "27.00000"); // what was typed stays
    EXPECT_EQ((*rate(other, "US", Date(2, 4, 2015)))[TIPOCAMB::TipCamImp], Decimal(28));
    form.close();
}

TEST(Form, ARateInUseIsntDeleted)
{
    const WorkFolder folder;
    Desk desk(folder);
    User user;
    auto detail = Row<CTAXMONE>().set(CTAXMONE::cxmmonid, "US").set(CTAXMONE::TipCamFec, Date(31, 3, 2015));
    ASSERT_EQ(desk.tables().insert(detail), Outcome::Done);
    Form &form = rates(desk);
    user.type("us\n31/03/2015\n");
    form.remove();
    EXPECT_EQ(user.read, Boxes{"Eliminacion invalida, hay informacion en CtaxMone "});
    ASSERT_EQ(desk.tables().remove(detail), Outcome::Done);
    user.read.clear();
    form.remove();
    EXPECT_EQ(user.read, Boxes{"Realmente desea eliminar estos datos? "});
    EXPECT_FALSE(rate(desk.tables(), "US", Date(31, 3, 2015)));
    form.close();
}

TEST(HeaderForm, BranchesAreKeyedLineByLine)
{
    const WorkFolder folder;
    const Filing filing{"A", "0001", Date(31, 3, 2015), 0};
    Desk desk(folder);
    User user;
    piniciar(desk.tables(), filing);
    User::in([&] { tparame(desk, filing); },
             [&](Window &window) {
                 auto &form = dynamic_cast<HeaderForm &>(window);
                 user.type("12\nCalle 1\n\n\n\nvd\n\n\n\n\n"); // the header, which leads into the lines
                 ASSERT_EQ(user.read, Boxes());
                 user.type("1\n01012010\n\n"); // a branch with an open end
                 user.type("99\n");
                 EXPECT_EQ(user.read, Boxes{"No existe Ramas."});
                 user.read.clear();
                 user.type("2\n01012010\n01012009\n");
                 EXPECT_EQ(user.read, Boxes{"Fecha desde debe ser menor ó igual que Fecha hasta"});
                 user.read.clear();
                 EXPECT_EQ(form.lines().rows(), 2);
             });
    EXPECT_EQ((*desk.tables().find(PARAME::inotaste, filing))[PARAME::parciadir], "Calle 1");
    int branches = 0;
    for (const auto &row : desk.tables().rows(RAMASAUT::iparame2, filing))
        branches += row[RAMASAUT::parramsec];
    EXPECT_EQ(branches, 1);
    EXPECT_EQ(user.read.size(), 1); // the accounts shown follow the branches
}

} // namespace
