// A whole validation, on the example filing.
#include "validation/validation.h"

#include "accountdetail/accountdetail.h"
#include "appshell/appshell.h"
#include "report/printed.h"
#include "rows.h"
#include "screen/list.h"
#include "screen/run.h"
#include "screen/user.h"
#include "setup/setup.h"
#include "validation/windows.h"
#include "workfolder.h"

#include <QLabel>

namespace {

const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// The beginnings of the user's findings, a line each.
std::string found(Tables &tables, const Filing &of, const std::string &user)
{
    std::string all;
    for (const auto &finding : tables.rows(ERRORES::ierrores, of, user))
        all += std::to_string(finding[ERRORES::ErrId]) + finding[ERRORES::ErrTip] + " " +
               finding[ERRORES::ErrMsg].substr(0, 60) + "\n";
    return all;
}

// The example, and ways to spoil it.
struct Example
{
    Example() { makeExample(folder); }

    Row<BALANCE> line(const char *code) { return *tables.find(BALANCE::ibalanc2, filing, code); }
    void amount(const char *code, const Amount &amount) { save(line(code).set(BALANCE::impperact, amount)); }
    void details(const char *code, const Amount &total) { save(line(code).set(BALANCE::impdetcal, total)); }
    void save(Row<BALANCE> row) { EXPECT_EQ(tables.save(row), Outcome::Done); }
    std::string validate(const std::string &user = "ana")
    {
        pvalidar(tables, filing, user);
        return found(tables, filing, user);
    }

    WorkFolder folder;
    Tables tables{folder};
};

TEST(Validation, FindsNothingInTheExample)
{
    EXPECT_EQ(Example().validate(), "");
}

TEST(Validation, FindsEveryKindOfMistakeInOrder)
{
    Example example;
    example.amount("11.", -5);
    example.amount("12.4.1.2.", 7);
    example.details("1.1.1.", 0);
    example.details("1.4.3.", 0);
    example.amount("15.6.", 70000000);
    auto recovery = *example.tables.find(IMPXEMPR::iimpxemp, filing, "15.7.");
    example.tables.save(recovery.set(IMPXEMPR::ieimp, 7000000));
    const Filing yearEnd{"A", "0001", Date(31, 12, 2014), 0};
    add(example.tables, Row<ENTREGAS>().set(yearEnd));
    add(example.tables, Row<TRANSFER>().set(yearEnd));
    add(example.tables, Row<BALANCE>().set(yearEnd).set(BALANCE::ImpCtaCod, "6.1.").set(BALANCE::impperact, 3));
    EXPECT_EQ(example.validate(), "1E ERROR: Importe del Nivel 11. debe ser positivo\n"
                                  "2W ADVERTENCIA: Importe del Nivel 12.4.1.2. es positivo, si ver\n"
                                  "3W ADVERTENCIA: El importe anterior del Nivel 6.1.: 0,00 no coi\n"
                                  "4E Existe una diferencia de más del 0,05 % entre el importe de\n"
                                  "5E El importe del Nivel 1.4.3. no coincide con el total del cua\n"
                                  "6E El importe del Nivel 11. no coincide con la suma de sus subn\n"
                                  "7E El importe del Nivel 12.4.1. no coincide con la suma de sus \n"
                                  "8E El importe del Nivel 15. no coincide con la suma de sus subn\n"
                                  "9E ERROR: Nivel 15.6. debe ser <= que 2.1.3.1. - 1.3.4.3.  (700\n"
                                  "10E ERROR: El importe correspondiente a la empresa Belsamar Comp\n");
}

TEST(Findings, TakeThePlaceOfTheSameUsersOlderOnesAndOfNoOthers)
{
    const WorkFolder folder;
    Tables tables(folder);
    const Filing other{"A", "0001", Date(30, 6, 2015), 0};
    const Findings two{{Finding::Error, "uno"}, {Finding::Warning, std::string(300, 'x')}};
    pguardar(tables, filing, "ana", two);
    pguardar(tables, filing, "anabel", two);
    pguardar(tables, other, "ana", two);
    pguardar(tables, filing, "ana", {{Finding::Error, "tres"}});
    EXPECT_EQ(found(tables, filing, "ana"), "1E tres\n");
    EXPECT_EQ(found(tables, filing, "anabel"), found(tables, other, "ana"));
    EXPECT_EQ((*tables.find(ERRORES::ierrores, other, "ana", 2))[ERRORES::ErrMsg], std::string(254, 'x'));

    pguardar(tables, filing, "ana", Findings(10000, two[0])); // more than have a number
    const auto last = tables.rows(ERRORES::ierrores, filing, "ana").backward().first();
    EXPECT_EQ((*last)[ERRORES::ErrId], 9999);
    EXPECT_EQ((*last)[ERRORES::ErrMsg], "Hay más errores. Corrija estos y valide nuevamente.");
    pguardar(tables, filing, "ana", {});
    EXPECT_EQ(found(tables, filing, "ana"), "");
}

// ---- Windows

struct Desk : Window
{
    explicit Desk(const std::filesystem::path &folder) : Window(Kind::Panel, folder, nullptr) { show(); }
};

// What the window that opens shows when its work is done. Esc closes it.
std::string shown(const std::function<void()> &open)
{
    QString text;
    QTimer look;
    look.callOnTimeout([&] {
        auto *window = QApplication::activeModalWidget();
        if (window == nullptr || ScreenProgress::instance().running())
            return;
        look.stop();
        auto *list = dynamic_cast<ListWindow *>(window);
        text =
            window->windowTitle() + ": " +
            (list ? list->grid().model()->index(0, 0).data().toString() : window->findChild<QLabel *>("line")->text());
        QTest::keyClick(window, Qt::Key_Escape);
    });
    look.start(0);
    open();
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
    return text.toStdString();
}

TEST(ValidationWindows, ListWhatWasFoundOrSayThatThereIsNothing)
{
    Example example;
    Desk desk(example.folder);
    User user;
    EXPECT_EQ(shown([&] { wvalidac(desk, filing); }), "Validacion: No hay errores de validación");
    validate(desk, filing, false);
    pmostrar(desk, filing);
    EXPECT_EQ(user.read, std::vector<std::string>(2, "No hay errores de validación"));

    example.amount("15.6.", -1);
    const std::string listed = "Errores de Validación: Nivel 15.6. no puede ser negativo";
    EXPECT_EQ(shown([&] { wvalidac(desk, filing); }), listed);
    EXPECT_EQ(shown([&] { validate(desk, filing, false); }), listed);
    EXPECT_EQ(shown([&] { pmostrar(desk, filing); }), listed);
    EXPECT_EQ(user.read.size(), 2);
}

TEST(ValidationWindows, FindNothingAfterEveryDetailOfTheExampleWasOpened)
{
    Example example;
    Desk desk(example.folder);
    User user;
    int opened = 0;
    QTimer close;
    close.callOnTimeout([&] {
        if (QWidget *panel = QApplication::activeModalWidget(); panel && !ScreenProgress::instance().running())
            opened += panel->close();
    });
    close.start(0);
    for (const BalanceLine &line : shownLines(desk.tables(), filing))
        openDetail(desk, filing, line, true);
    EXPECT_GT(opened, 30);
    EXPECT_EQ(user.read,
              std::vector<std::string>{
                  "Desde el 31/3/2003 el cuadro de detalle se ingresa en el nivel 1.2.2.2.1."}); // no total differs
    EXPECT_EQ(example.validate(), "");
}

TEST(ValidationWindows, TellOfACancelAndLeaveTheOldFindings)
{
    Example example;
    Desk desk(example.folder);
    User user;
    pguardar(example.tables, filing, userName(), {{Finding::Error, "de antes"}});
    const auto held = example.tables.tryLock(*example.tables.find(ERRORES::ierrores, filing, userName()));
    QTimer escape;
    escape.callOnTimeout([&] { QTest::keyClick(&desk, Qt::Key_Escape); });
    escape.start(20);
    validate(desk, filing, false);
    EXPECT_EQ(user.read,
              (std::vector<std::string>{"Cancela el programa (S/N)?", "Validación cancelada por el usuario"}));
    EXPECT_EQ(found(example.tables, filing, userName()), "1E de antes\n");
}

TEST(ValidationWindows, PrintLongFindingsOnSeveralLines)
{
    const WorkFolder folder;
    Tables tables(folder);
    std::string text;
    for (int word = 1; word <= 60; ++word)
        text += std::to_string(word) + ". ";
    pguardar(tables, filing, "ana", {{Finding::Error, "corto"}, {Finding::Error, text}});
    Printed output;
    rerrores(tables, output, filing, "ana");
    EXPECT_EQ(output.line("Empresa:"), "Empresa:|Aseguradora Nacional de Valdoria");
    EXPECT_EQ(output.line("corto"), "1|corto");
    const std::string first = output.line("1. 2. 3.");
    ASSERT_TRUE(first.starts_with("2|1. 2. 3."));
    const int next = std::stoi(first.substr(first.rfind(' '))) + 1;
    EXPECT_TRUE(output.line(std::to_string(next) + ". ").ends_with(" 60."));
}

} // namespace
