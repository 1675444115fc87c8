// The frame of all windows: its questions, and what it does with a command that fails.
#include "screen/desk.h"
#include "screen/form.h"
#include "screen/list.h"

#include <QAction>

namespace {

// Calls a box up, and types into it with so many milliseconds between two keys.
char answer(const std::function<char()> &box, const QString &keys, int pause)
{
    // The box blocks in an event loop of its own, so the keys must come from a timer that fires
    // inside it. Without an interval it looks again and again until a modal window is there.
    QTimer look;
    QObject::connect(&look, &QTimer::timeout, [&] {
        QWidget *open = QApplication::activeModalWidget();
        if (open == nullptr)
            return;
        look.stop();
        QApplication::setActiveWindow(open);
        for (const QChar key : keys) {
            // The pause also comes before the first key, so it is the time between the opening of
            // the box and that key.
            QTest::qWait(pause);
            // An earlier key may have closed the box, and the rest must not be typed into the
            // window behind it.
            if (open == QApplication::activeModalWidget())
                User::type(key);
        }
        // A box that no key has answered is closed here, so an N among the cases can also mean
        // that the keys were ignored.
        if (open == QApplication::activeModalWidget())
            User::type("\x1b"); // "No"
    });
    look.start();
    return box();
}

TEST(Questions, ACommandsBoxIsAnsweredAtOnceAndNoneByTheTextUnderWay)
{
    const WorkFolder folder;
    Window desk(Window::Kind::Panel, folder, nullptr);
    Entry field(Mask::text(9), &desk);
    desk.show();
    const std::function<char()> boxes[] = {[&] { return wconfirm(&desk, "¿Seguro?"); },
                                           [&] { return ask(&desk, "¿Seguro?") ? 'S' : 'N'; }};
    const struct
    {
        const char *keys;
        int pause;
        // The same keys may answer differently by what came before the box. An "s" without a pause
        // is a yes after a command, but after a letter it belongs to the text under way and gives
        // N; half a second later it is a yes in both. An "s" that ends a word or a figure, as in
        // "5000s", does not answer.
        char afterCommand, amongText;
    } cases[] = {
        {"\n", 0, 'N', 'N'},          {"s", 0, 'S', 'N'},          {"\t\n", 0, 'S', 'N'},
        {"dos s\n", 0, 'N', 'N'},     {"\t\n", 500, 'S', 'S'},     {"s", 500, 'S', 'S'},
        {"ssss", 250, 'S', 'S'},      {"esos", 200, 'N', 'N'},     {"  ", 500, 'N', 'N'},
        {"5000s", 200, 'N', 'N'},     {"1500000s", 100, 'N', 'N'}, {"Ruta 5000 sur", 200, 'N', 'N'},
        {"50\b\b\bs", 200, 'N', 'N'},
    };
    for (const auto &box : boxes)
        for (const auto &is : cases)
            for (const bool amongText : {false, true}) {
                QApplication::setActiveWindow(&desk);
                field.setFocus();
                // This last key before the box makes the difference: X is text and F5 a command.
                QTest::keyClick(&field, amongText ? Qt::Key_X : Qt::Key_F5);
                EXPECT_EQ(answer(box, is.keys, is.pause), amongText ? is.amongText : is.afterCommand)
                    << is.keys << (amongText ? " among text" : " after a command");
            }
}

TEST(Questions, TheGeneralOneAlsoTakesAllAndNone)
{
    const WorkFolder folder;
    Window desk(Window::Kind::Panel, folder, nullptr);
    // Commands are found whatever their capitals. None answers G, since N is the letter for no.
    const std::pair<std::function<void(Window &)>, char> cases[] = {
        {[](Window &box) { box.confirm(), box.command("Sí"); }, 'S'},
        {[](Window &box) { box.command("todos"); }, 'T'},
        {[](Window &box) { box.command("NINGUNO"); }, 'G'},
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
    // Serves both as the command and as the picker of the key field, so that one exception comes
    // by four ways: the Alt key, F4, the command by name and the menu entry.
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
    // Four equal boxes, one for each way. An exception that escaped would end the test instead.
    EXPECT_EQ(told(), Boxes(4, "Falló"));
}

TEST_F(Frame, AFieldOfAnotherTableIsAnError)
{
    const ListWindow list(desk, {.order = PAISES::ipaises, .columns = {Column::of("Moneda", MONEDAS::MonNom)}},
                          KeyStart(PAISES::ipaises));
    // Building the list is enough to bring the box, as it is never run. The conversion below,
    // between rows of two tables, throws instead.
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
    // The mask given to the field sets the limit, and the longer text is refused with both lengths
    // named rather than cut to "Dobl".
    EXPECT_EQ(told(), Boxes{"El texto tiene 8 caracteres y caben 4"});
}

} // namespace
