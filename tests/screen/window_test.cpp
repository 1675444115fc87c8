// The frame of all windows: its questions, and what it does with a command that fails.
#include "screen/desk.h"
#include "screen/form.h"
#include "screen/list.h"

#include <QAction>

namespace {

TEST(Questions, TheGeneralQuestionIsAnsweredNoUnlessTheUserSaysOtherwise)
{
    const WorkFolder folder;
    Window desk(Window::Kind::Panel, folder, nullptr);
    const std::pair<std::function<void(Window &)>, char> cases[] = {
        {[](Window &) { User::type("\x1b"); }, 'N'},
        {[](Window &) { QTest::qWait(600), User::type("\n"); }, 'N'},
        {[](Window &) { QTest::qWait(600), User::type("\t\n"); }, 'S'},
        {[](Window &) { User::type("\t\n"); }, 'N'}, // typed ahead
        {[](Window &box) { box.confirm(), box.command("Sí"); }, 'S'},
        {[](Window &box) { box.command("todos"); }, 'T'},
        {[](Window &box) { box.command("NINGUNO"); }, 'G'},
        {[](Window &) { User::type("dos s\n"); }, 'N'}, // too
        {[](Window &) { QTest::qWait(600), User::type("s"); }, 'S'},
    };
    for (const auto &[use, letter] : cases) {
        char answer = 0;
        User::in([&] { answer = wconfirm(&desk, "¿Seguro?"); }, use);
        EXPECT_EQ(answer, letter);
    }
}

using Frame = AtDesk;

TEST_F(Frame, AFailureIsNamedWhicheverWayItsCommandCame)
{
    const auto fail = [](Form &) { throw std::runtime_error("Falló"); };
    const FormDescription form{.table = MONEDAS::definition,
                               .fields = {{.field = MONEDAS::MonId, .use = FormField::Key, .pick = fail}},
                               .commands = {{"PROBAR", "&Probar", fail}}};
    User::in([&] { Form(desk, form, Row<MONEDAS>()).runModal(); },
             [](Window &window) {
                 press(Qt::Key_P, Qt::AltModifier);
                 press(Qt::Key_F4);
                 window.command("probar");
                 for (QAction *entry : window.findChildren<QAction *>())
                     if (entry->text() == "probar")
                         entry->trigger();
             });
    EXPECT_EQ(told(), Boxes(4, "Falló"));
}

TEST_F(Frame, AFieldOfAnotherTableIsAnError)
{
    const ListWindow list(desk, {.order = PAISES::ipaises, .columns = {Column::of("Moneda", MONEDAS::MonNom)}},
                          KeyStart(PAISES::ipaises));
    EXPECT_EQ(told(), Boxes{"Error interno: MonNom no es un campo de PAISES"});
    EXPECT_THROW(Row<MONEDAS>(AnyRow(*PAISES::definition)), std::logic_error);
}

TEST_F(Frame, AFieldKeepsTheWidthOfItsOwnMask)
{
    const FormDescription form{.table = MONEDAS::definition,
                               .fields = {{.field = MONEDAS::MonId, .use = FormField::Key},
                                          {.field = MONEDAS::MonNom, .mask = Mask::text(4)}}};
    User::in([&] { Form(desk, form, Row<MONEDAS>().set(MONEDAS::MonId, "ZZ")).runModal(); },
             [](Window &) { User::type("ZZ\nDoblones\n"); });
    EXPECT_EQ(told(), Boxes{"El texto tiene 8 caracteres y caben 4"});
}

} // namespace
