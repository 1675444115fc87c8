// A tour of the whole capture program: every command is raised and every account's detail is opened, on an empty
// and a filled filing of each period in which some object has another version.
// With the environment variable TOUR_PICTURES, a picture of each window is saved in the folder that it names.
#include "appshell/walk.h"

#include "balancewindow/balancewindow.h"
#include "screen/help.h"
#include "screen/worklist.h"

#include <QAbstractButton>
#include <QRegularExpression>
#include <QScreen>
#include <gtest/gtest.h>

namespace {

// What the system may tell a user who has done nothing wrong.
const QStringList notices{
    "No existen (registros|datos)",
    "No hay (ninguna impresora|errores)|No se encontró la impresora",
    "(Trabaje|Imprima) las Notas|Las Notas a Los Estados|Error al abrir el archivo:.*doc no existe",
    "Finalizó el proceso de marcar",
    "ATENCIÓN: Esta opción|Está a punto de perder",
    "No coincide el importe declarado",
    "Desde el 31/3/2003|Esta cuenta no admite valores nuevos",
    "Capital Mínimo calculado = [1-9]",
    "Los importes del archivo reemplazan|Se canceló la importación",
    "Debe configurar el tipo de sesión",
    "Se alcanzó el nro.máximo de meses",
};
// And what it may tell of a filing in which nothing was entered.
const QStringList lacks{
    "No hay datos para generar",
    "Debe calcular(se)? el Capital Mínimo",
    "Error: la empresa tiene que tener al menos una rama",
};
// And of a detail row whose codes name nothing.
const QStringList strays{R"(No existe \w+\.$)", "No hay tipo de cambio de la moneda"};

// Commands that need show nothing: the first never does, the others print no page without data.
const QStringList quiet{"Id_reconstuir_indices"};
const QStringList quietWhenEmpty{"Id_i4iii__determinacin_del_coeficiente_de_reaseguro",
                                 "Id_iv2__reaseguros_y_coaseguros", "Id_iv4__estado_de_cobertura"};

// What these access keys mean in every window, and never anything else.
const std::pair<QString, QString> accessKeys[] = {{"Alt+C", "Confirmar"}, {"Alt+E", "Cerrar"}, {"Alt+L", "Eliminar"}};

struct Period
{
    Date reportDate;
    bool filled;
};

class Tour : public testing::TestWithParam<Period>, protected Walk
{
protected:
    Tour() : Walk(GetParam().reportDate, GetParam().filled) {}

    void raise(MainWindow &window, const Command &command)
    {
        const QString name = fromText(std::string(command.identifier));
        if (name == "Qz_exit" || !command.concern.holds(window.session()))
            return;
        EXPECT_TRUE(command.object.ready(window.session())) << command.identifier;
        const bool answered = visit(name, [&] { window.command(name); });
        const bool mayBeQuiet = quiet.contains(name) || (!GetParam().filled && quietWhenEmpty.contains(name));
        EXPECT_TRUE(answered || mayBeQuiet) << command.identifier << " showed nothing";
    }

    QStringList allowed = GetParam().filled ? notices : notices + lacks;

private:
    void lookInto(QWidget &window, const QString &name) override
    {
        const QPixmap picture = window.grab(); // draws all of it
        if (const QString pictures = qEnvironmentVariable("TOUR_PICTURES"); !pictures.isEmpty())
            picture.save(pictures + "/" + name + ".png");
        const QSize screen(1366, 768);
        EXPECT_EQ(window.screen()->size(), screen);
        EXPECT_EQ(window.size().boundedTo(screen), window.size());
        if (const auto *own = dynamic_cast<Window *>(&window)) {
            EXPECT_FALSE(own->scrolls()) << window.windowTitle().toStdString() << " is too large for the screen";
            EXPECT_TRUE(help_.contains(QString("<a name=\"%1\">").arg(own->helpTopic())))
                << "no help for " << window.windowTitle().toStdString() << ", " << own->helpTopic();
        }
        for (const auto *button : window.findChildren<QAbstractButton *>())
            checkAccessKey(button->text());
        if (auto *list = dynamic_cast<WorkWindow *>(&window))
            for (const QString command : {"nuevo", "QZ_CONFIRM", "modificar", "visualizar"})
                visit(name + "-" + command, [&] { list->command(command); });
    }

    static void checkAccessKey(const QString &caption)
    {
        for (const auto &[key, meaning] : accessKeys)
            EXPECT_EQ(QKeySequence::mnemonic(caption).toString() == key, QString(caption).remove('&') == meaning)
                << caption.toStdString();
    }

    bool hear(const QString &text) override
    {
        EXPECT_TRUE(text.contains(QRegularExpression("^(" + allowed.join('|') + ")"))) << text.toStdString();
        return text.startsWith("Descarta");
    }

    const QString help_ = helpText(folder);
};

TEST_P(Tour, EveryCommandAndEveryDetailOpens)
{
    MainWindow window(folder);
    inHand.insert(&window);
    window.show();
    window.prepare();
    ASSERT_EQ(window.session().filing, filing);
    forEach(menus(), [&](const Command &command) { raise(window, command); });
    if (GetParam().filled)
        allowed += strays;
    for (const BalanceLine &line : allLines(window.tables(), filing)) {
        const QString code = fromText(line.account.code);
        const bool opened = visit(code, [&] { openDetail(window, filing, line, true); });
        EXPECT_TRUE(opened || line.detail == ' ') << line.account.code;
    }
}

std::vector<Period> periods()
{
    const Date dates[] = {{31, 3, 2002}, {30, 9, 2002}, {31, 12, 2002}, {31, 3, 2003},  {30, 6, 2003},
                          {30, 9, 2003}, {31, 3, 2004}, {31, 12, 2004}, {30, 6, 2006},  {31, 3, 2007},
                          {30, 9, 2009}, {30, 9, 2010}, {30, 9, 2011},  {31, 12, 2012}, {30, 9, 2026}};
    std::vector<Period> all;
    for (const Date date : dates)
        for (const bool filled : {false, true})
            all.push_back({date, filled});
    return all;
}

void PrintTo(const Period &period, std::ostream *out)
{
    *out << (period.filled ? "filled_" : "empty_") << period.reportDate.stored();
}

INSTANTIATE_TEST_SUITE_P(Periods, Tour, testing::ValuesIn(periods()), testing::PrintToStringParamName());

} // namespace
