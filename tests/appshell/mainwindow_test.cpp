// The main window of the capture program.
#include "appshell/mainwindow.h"

#include "rows.h"
#include "screen/user.h"
#include "workfolder.h"

#include <QAction>
#include <QLabel>
#include <QLineEdit>
#include <QMenuBar>
#include <QTest>
#include <QTextBrowser>
#include <algorithm>
#include <fstream>
#include <set>

namespace {

// A menu item by its caption, without its access key.
QAction *item(const MainWindow &window, const QString &caption)
{
    for (QAction *action : window.findChildren<QAction *>())
        if (action->text().remove('&') == caption)
            return action;
    return nullptr;
}

bool says(const MainWindow &window, const QString &text)
{
    for (const QLabel *label : window.findChildren<QLabel *>())
        if (label->text().contains(text) && label->isVisibleTo(&window))
            return true;
    return false;
}

void addFiling(const WorkFolder &folder, Date date)
{
    Tables tables(folder);
    add(tables, Row<PARAME>().set(Filing{"A", "0001", date}));
}

TEST(MainWindow, SaysWhatToDoFirstAndThenShowsTheFiling)
{
    const WorkFolder folder;
    MainWindow window(folder);
    window.prepare();
    EXPECT_TRUE(says(window, "dbsetup"));
    EXPECT_FALSE(item(window, "Estado de Resultados")->isEnabled());
    EXPECT_TRUE(item(window, "Tipos de Cambio")->isEnabled());

    addFiling(folder, Date(31, 3, 2015));
    window.command("QZ_REFRESH");
    EXPECT_FALSE(says(window, "dbsetup"));
    EXPECT_TRUE(says(window, "Aseguradora Nacional de Valdoria"));
    EXPECT_TRUE(says(window, "31/03/2015"));
    EXPECT_TRUE(item(window, "Estado de Resultados")->isEnabled());
    EXPECT_FALSE(item(window, "Siniestralidad Rama Vehículos")->isVisible()); // not authorised
    // Its menu stays, with nothing to choose in it.
    QAction *pension = item(window, "III.5 - Valores mantenidos por la entidad aseguradora - previsional");
    EXPECT_TRUE(pension->isVisible());
    EXPECT_FALSE(pension->isEnabled());
}

struct MainWindowAtWork : testing::Test
{
    MainWindowAtWork()
    {
        addFiling(folder, Date(31, 3, 2015));
        window.prepare();
    }

    const WorkFolder folder;
    MainWindow window{folder};
};

TEST_F(MainWindowAtWork, RunsCommandsByTheirIdentifiers)
{
    QString told;
    const Answers answers([&](const QString &text) { return told = text, true; });
    for (const char *identifier : {"Notas", "id_NOTAS_tecnicas"}) {
        told.clear();
        EXPECT_TRUE(window.command(identifier));
        EXPECT_TRUE(told.startsWith("Trabaje las Notas")) << identifier;
        EXPECT_TRUE(told.endsWith(QString("ASEGNAC31-03-15.pdf en la carpeta ") + window.tables().folder().c_str()));
    }
    told.clear();
    EXPECT_FALSE(window.command("Id_notas_tecnicas "));
    EXPECT_FALSE(window.command(""));
    EXPECT_EQ(told, "");
}

TEST_F(MainWindowAtWork, SearchesTheHelpWhateverTheAccents)
{
    std::ofstream(window.tables().folder() / "APPHLP.HTML") << "<p>Los Índices</p><p>Un año y sus indices</p>";
    QStringList found;
    QTimer::singleShot(0, [&] {
        QWidget *help = QApplication::activeModalWidget();
        QApplication::setActiveWindow(help);
        auto *line = help->findChild<QLineEdit *>();
        for (const QString words : {"indices", "indices", "índices", "ano y", "nada"}) {
            line->clear();
            line->insert(words); // what no single key types
            User::type("\n");
            found << help->findChild<QTextBrowser *>()->textCursor().selectedText();
            EXPECT_EQ(help->findChild<QLabel *>()->isVisible(), words == "nada") << words.toStdString();
        }
        help->close();
    });
    window.command("Qz_search");
    EXPECT_EQ(found.join('|').toStdString(), "Índices|indices|Índices|año y|año y");
}

TEST_F(MainWindowAtWork, FollowsAColleagueWhoChangesTheFilingInForce)
{
    QStringList told;
    std::function<void()> meanwhile;
    const Answers answers([&](const QString &text) {
        told << text;
        if (meanwhile)
            std::exchange(meanwhile, {})();
        return true;
    });
    const auto boxes = [&](const char *identifier) {
        window.command(identifier);
        return std::exchange(told, {}).join('|').toStdString();
    };
    const std::string now = "La información en curso cambió: ahora es la de Aseguradora Nacional de Valdoria al ";

    addFiling(folder, Date(30, 6, 2015));
    EXPECT_EQ(boxes("Notas"), now + "30/06/2015.\nLa opción elegida no se ejecutó.");
    EXPECT_TRUE(says(window, "30/06/2015"));

    meanwhile = [&] { addFiling(folder, Date(30, 9, 2015)); };
    const std::string during = boxes("Notas");
    EXPECT_TRUE(during.starts_with("Trabaje las Notas")) << during;
    EXPECT_TRUE(during.ends_with("|" + now + "30/09/2015.\nUsted estaba trabajando en la del 30/06/2015.")) << during;

    Tables colleague(folder);
    clear<PARAME>(colleague); // as the restore of an older copy does
    addFiling(folder, Date(31, 12, 2014));
    EXPECT_EQ(boxes("QZ_REFRESH"), now + "31/12/2014.");
    EXPECT_EQ(window.session().filing.reportDate, Date(31, 12, 2014));
    EXPECT_EQ(boxes("QZ_REFRESH"), "");

    clear<PARAME>(colleague);
    EXPECT_EQ(boxes("Notas"), "La información en curso fue eliminada.\nLa opción elegida no se ejecutó.");
    EXPECT_TRUE(says(window, "dbsetup"));
}

TEST_F(MainWindowAtWork, ATableThatCannotBeReadDoesNotKeepItsRemedyAway)
{
    std::filesystem::resize_file(folder / "PARAME.DBF", 10);
    User user(false);
    window.command("Id_restaurar_datos");
    ASSERT_EQ(user.read.size(), 2u);
    EXPECT_TRUE(user.read.back().starts_with("Está a punto de perder"));
}

TEST(MainWindow, ClosesTheWindowsBesideIt)
{
    const WorkFolder folder;
    MainWindow window(folder);
    window.show();
    window.prepare();
    EXPECT_TRUE(window.command("Id_tipos_de_cambio"));
    EXPECT_TRUE(window.command("Id_paises"));
    const auto shown = [] { return std::ranges::count_if(QApplication::topLevelWidgets(), &QWidget::isVisible); };
    EXPECT_EQ(shown(), 3);
    EXPECT_TRUE(window.command("QZ_EXIT"));
    EXPECT_EQ(shown(), 0);
}

// The letters by which the entries of a menu, and of all menus below it, are chosen.
void checkKeys(const std::vector<Command> &commands)
{
    std::vector<QString> captions;
    for (const Command &command : commands) {
        checkKeys(command.submenu);
        if (!command.caption.empty())
            captions.push_back(QString::fromUtf8(command.caption.data(), qsizetype(command.caption.size())));
    }
    std::set<QChar> keys;
    for (const QString &caption : withAccessKeys(captions)) {
        ASSERT_EQ(caption.count('&'), 1) << caption.toStdString();
        EXPECT_TRUE(keys.insert(caption[caption.indexOf('&') + 1].toLower()).second) << caption.toStdString();
    }
}

TEST(MainWindow, EscClosesItWhenTheMenuBarKeptTheKeys)
{
    const WorkFolder folder;
    MainWindow window(folder);
    window.show();
    QApplication::setActiveWindow(&window);
    window.findChild<QMenuBar *>()->setFocus(Qt::MenuBarFocusReason);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_FALSE(window.isVisible());
}

TEST(MainWindow, EveryCommandHasAKeyOfItsOwn)
{
    checkKeys(menus());
}

} // namespace
