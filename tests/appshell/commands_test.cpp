// The table of commands, and the commands with a flow of their own.
#include "appshell/flows.h"

#include "appshell/mainwindow.h"
#include "example/example.h"
#include "mincapital/mincapital.h"
#include "refdata/refdata.h"
#include "report/output.h"
#include "report/preview.h"
#include "rows.h"
#include "screen/user.h"
#include "workfolder.h"

#include <QFileDialog>
#include <fstream>
#include <set>

namespace {

using Identifiers = std::set<std::string_view>;

// The commands that concern no such filing.
Identifiers hidden(const std::vector<Command> &commands, const Session &session)
{
    Identifiers all;
    for (const Command &command : commands) {
        // A command that is left out doesn't take its submenu with it: the commands below are
        // judged by their own concern, and the identifiers of all depths gather in one set.
        if (!command.concern.holds(session))
            all.insert(command.identifier);
        all.merge(hidden(command.submenu, session));
    }
    return all;
}

// Both sets are taken by value, since merge moves elements out of its argument and the same
// contributions and v1 serve several cases below.
Identifiers operator+(Identifiers some, Identifiers more)
{
    some.merge(more);
    return some;
}

TEST(Commands, TheMenusFollowTheReportDateAndTheBranches)
{
    const Identifiers contributions{"Id_nuevos_aportes_de_capital"};
    const Identifiers v1{"Id_v1__inversiones_para_balanza_de_pagos"};
    const Identifiers iv8{"Id_iv8__clasif_por_pases_de_las_primas_y_siniestros_"};
    const Identifiers life{"Id_determinacin_de_primas_margen_de_solvencia__vida_que_no_genera_rm_",
                           "Id_determinacin_de_siniestros___vida_que_no_genera_rm",
                           "Id_determinacin_del_coeficiente_de_reaseguro__vida_que_no_genera_rm",
                           "Id_monto_en_funcin_de_las_primas__vida_que_generen_rm",
                           "Id_primas_sin_ajustar__vida_que_genera_reserva_matematica_",
                           "Id_i2ii2__monto_en_funcin_de_los_siniestros__vida_que_generen_rm",
                           "Id_i2iii__seguros_de_vida_que_generen__reserva_matemtica",
                           "Id_i3ii__seguros_de_vida_que_generen_reserva_matemtica",
                           "Id_i4ii__seguros_de_vida_que_generen_reserva_matemtica",
                           "Id_ii1ii__reservas_matemticas",
                           "Id_iv7__plizas_grupo_ii"};
    const Identifiers pensionLife{"Id_diversificacin_de_inversiones__seg_previsionales",
                                  "Id_seguros_previsionales",
                                  "Id_primas_sin_ajustar__seguro_colectivo",
                                  "Id_ii2__reservas_tcnicas_seguro_colectivo_inv_y_fallec",
                                  "Id_iii3ii__diversificacin_de_inv__seg_prev",
                                  "Id_iii5i__valores_emitidos_por_el_estado_valdoriano",
                                  "Id_iii5ii__valores_emitidos_por_el_bhv",
                                  "Id_iii5iii__valores_en_inst_de_intermed_financ_",
                                  "Id_iii5iv__valores_emitidos_por_empresas_valdorianas",
                                  "Id_iii5vii__instrumentos_de_regulac_monetaria",
                                  "Id_iii5vi__valores_extranjeros"};
    const Identifiers vehicles{"Id_siniestralidad_rama_vehculos", "Id_iv10__siniestralidad_en_la_rama_vehculos"};
    const Identifiers assignment{"Id_asignacin_de_val_valempu", "Id_asignacion_de_valores",
                                 "Id_asignacin_de_val_valiif"};
    const Branches all{true, true, true, true};
    // The dated cases stand on both sides of each limit: contributions are hidden from 30 June
    // 2003, v1 from the next day and iv8 from 31 December 2004. The other cases have an empty
    // date, which hides nothing, and lack one branch each. assignment is hidden without
    // pensionLife and without others, but not without life or vehicles.
    const struct
    {
        Date date;
        Branches branches;
        Identifiers hidden;
    } cases[] = {
        {Date(29, 6, 2003), all, {}},
        {Date(30, 6, 2003), all, contributions},
        {Date(1, 7, 2003), all, contributions + v1},
        {Date(30, 12, 2004), all, contributions + v1},
        {Date(31, 12, 2004), all, contributions + v1 + iv8},
        {Date(), {.pensionLife = true, .vehicles = true, .others = true}, life},
        {Date(), {.life = true, .vehicles = true, .others = true}, pensionLife + assignment},
        {Date(), {.life = true, .pensionLife = true, .others = true}, vehicles},
        {Date(), {.life = true, .pensionLife = true, .vehicles = true}, assignment},
    };
    for (const auto &[date, branches, expected] : cases)
        EXPECT_EQ(hidden(menus(), {.filing = {"A", "0001", date}, .branches = branches}), expected) << date.shown();
}

// A window to run objects from, and objects that note when they ran.
struct Flow : testing::Test
{
    Object step(const char *name, bool succeeds = true)
    {
        return [this, name, succeeds](Window &) { return ran += name, succeeds; };
    }

    // Of two pages.
    Object report(const char *name)
    {
        return [this, name](Tables &, Output &output, const Filing &) {
            // Notes the page on which the report begins, then claims two. Reports that share an
            // output therefore read a1, b3, while a 1 for each tells that each had an output of
            // its own.
            ran += name + std::to_string(output.lastPage + 1);
            output.lastPage += 2;
        };
    }

    static void cancelled(Tables &, Output &, const Filing &) { throw Cancelled(); }

    std::string runs(const Object &object)
    {
        ran.clear();
        try {
            object.run(window, session);
        } catch (const Cancelled &) {
            // The cancel is noted instead of passed on, so one string tells both what ran and
            // whether a cancel came out. Other exceptions aren't caught here.
            ran += " cancelled";
        }
        return ran;
    }

    WorkFolder folder;
    Window window{Window::Kind::Main, folder, nullptr};
    Session session{.filing = {"A", "0001", Date(31, 3, 2008)}};
    User user;
    std::string ran;
};

TEST_F(Flow, AnObjectServesTheFilingsUpToTheNextOne)
{
    // A limit belongs to the object after it: on 1 January 2004 next already runs. The empty date
    // counts as earlier than both limits. Two nested choices must give the same as one choice with
    // three objects.
    const Object object = byDate(step("first"), Date(1, 1, 2004), step("next"), Date(30, 6, 2006), step("last"));
    const Object nested =
        byDate(byDate(step("first"), Date(1, 1, 2004), step("next")), Date(30, 6, 2006), step("last"));
    const std::pair<Date, std::string> cases[] = {{Date(), "first"},
                                                  {Date(31, 12, 2003), "first"},
                                                  {Date(1, 1, 2004), "next"},
                                                  {Date(29, 6, 2006), "next"},
                                                  {Date(30, 6, 2006), "last"}};
    for (const auto &[date, expected] : cases) {
        session.filing.reportDate = date;
        EXPECT_EQ(runs(object), expected) << date.shown();
        EXPECT_EQ(runs(nested), expected) << date.shown();
    }
}

TEST_F(Flow, StepsFollowEachOtherOnceAllCanRun)
{
    // inTurn goes on after a step that fails, and both reports begin on page 1.
    EXPECT_EQ(runs(inTurn({step("a", false), report("b"), report("c")})), "ab1c1"); // each in a preview of its own
    EXPECT_EQ(runs(provided(step("a"), step("b"))), "ab");
    EXPECT_EQ(runs(provided(step("a", false), step("b"))), "a");
    // with hands false to the object, which returns it, and so b is held back.
    EXPECT_EQ(runs(provided(with([](Window &, bool given) { return given; }, false), step("b"))), "");
    session.filing = {};
    // A report needs a filing. Its lack is found before anything runs, so not even a is noted.
    EXPECT_EQ(runs(provided(step("a"), inTurn({step("b"), report("c")}))), "");
}

TEST_F(Flow, ACancelEndsAllThatFollows)
{
    EXPECT_EQ(runs(inTurn({step("a"), cancelled, step("b")})), "a cancelled");
    EXPECT_EQ(runs(inTurn({provided(cancelled, step("a")), step("b")})), " cancelled");
    EXPECT_EQ(runs(provided(printed({{.object = cancelled}}), step("a"))), " cancelled");
}

// A month that is corrected leaves the capital as it was computed before.
TEST_F(Flow, ReportsThatRestOnTheMinimumCapitalComputeItFirst)
{
    makeExample(folder);
    Tables &tables = window.tables();
    const Filing filing = filingInForce(tables).value();
    const Amount capital = pobtcapm(tables, filing);
    MainWindow main(folder);
    main.prepare();
    for (const char *report : {"Id_i1__determinacin_y_acreditacin_del_capital_mnimo",
                               "Id_iii1__inversiones_aplicadas_a_la_cobertura_de_reservas",
                               "Id_iii2__inversiones_computables_para_cobertura"}) {
        // A wrong 1 is stored before each report. Only a computation that comes before the preview
        // can turn it back into capital, which was read from the example at the start.
        auto stored = *tables.find(CAPMIN::icapmin, filing);
        tables.save(stored.set(CAPMIN::cmicapmin, 1));
        Amount shown;
        QTimer look;
        // main.command doesn't return while the preview is up, so a timer looks for it from inside
        // the event loop, reads the capital at that moment and closes the window. Without the
        // close the command would not come back.
        look.callOnTimeout([&] {
            if (auto *preview = dynamic_cast<PreviewWindow *>(QApplication::activeModalWidget())) {
                shown = pobtcapm(tables, filing);
                preview->close();
            }
        });
        look.start();
        main.command(report);
        EXPECT_EQ(shown, capital) << report;
    }
    EXPECT_EQ(user.read, std::vector<std::string>());
}

TEST_F(Flow, PrintedReportsNumberOnAndThoseThatFailAreNamedOnce)
{
    const auto jammed = [](Tables &, Output &, const Filing &) { throw OutputError("Sin papel"); };
    const Concern hidden{.end = Date(1, 1, 2000)};
    const std::vector<Command> chapter{
        {.object = report("untitled")},
        {.object = provided(step("computed"), report("a")), .title = "A"},
        {.object = jammed, .title = "B"},
        {.submenu = {{.object = cancelled, .title = "C"},
                     {.object = inTurn({report("d"), report("e")}), .concern = hidden, .title = "D"}}},
        {.object = jammed, .title = "F"},
    };
    // The untitled command is left out, and of A just the report runs, not the step before it. a
    // takes pages 1 and 2, so d begins on 3 and e on 5. The concern of D ended before the filing's
    // date, yet D is printed. The cancel of C comes out only after the rest has been tried.
    EXPECT_EQ(runs(printed(reportsIn(chapter))), "a1d3e5 cancelled");
    // The reason that B and F share is said once, with both titles below it; C was cancelled and
    // isn't named.
    EXPECT_EQ(user.read, std::vector<std::string>{"Sin papel\n\nNo se imprimió:\nB\nF"});
}

// Answers the dialog that asks for a folder; with none, cancels it.
void chooseFolder(const QString &folder)
{
    // Has to be called before the dialog opens: the timer then fires inside the dialog's own event
    // loop, when it is the active modal widget.
    QTimer::singleShot(0, [folder] {
        auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
        ASSERT_NE(dialog, nullptr);
        dialog->setDirectory(folder);
        // accept is protected in QFileDialog but public in QDialog, hence the pointer to the base.
        QDialog *box = dialog;
        folder.isEmpty() ? box->reject() : box->accept();
    });
}

TEST_F(Flow, ARestoreIsCalledFinishedOnlyWhenItIs)
{
    const std::string finished = "El proceso de restaurar datos ha finalizado";
    const Filing copied{"A", "0002", Date(30, 6, 2010)};
    const auto copy = [&](Window &, const Session &) { add(window.tables(), Row<PARAME>().set(copied)); };

    user.yes = false;
    EXPECT_EQ(runs(restore(step("a"))), "");
    user.yes = true;
    chooseFolder("");
    EXPECT_EQ(runs(restore(step("a"))), "");
    // The restore that fails may already have changed the session, so the one after it starts from
    // this copy.
    const Session atFirst = session;
    chooseFolder("/usr");
    EXPECT_EQ(runs(restore(step("a", false))), "a");
    EXPECT_EQ(std::ranges::count(user.read, finished), 0);

    session = atFirst;
    chooseFolder("/usr");
    runs(restore(copy));
    EXPECT_EQ(session.restoredFrom, "/usr");
    // The session must follow the PARAME row that copy added while the restore ran, not the filing
    // it had before.
    EXPECT_EQ(session.filing, copied);
    EXPECT_EQ(session.company, "Belsamar Compañía de Seguros S.A.");
    EXPECT_EQ(user.read.back(), finished);
}

TEST_F(Flow, TheNotesOfTheCompanyAndTheDateNeedThePrinterOfUprightPages)
{
    qputenv("VERTICAL", "ninguna");
    // There are no notes yet, so the missing file is reported and not the printer. The second run
    // finds asegnac31-03-08.DOC although the message spells the name in other case, and gets as
    // far as the printer.
    runs(printNotes);
    std::ofstream(folder / "asegnac31-03-08.DOC") << "{\\rtf1 Notas}";
    runs(printNotes);
    qunsetenv("VERTICAL");

    ASSERT_EQ(user.read.size(), 2u);
    EXPECT_EQ(user.read[0], "Error al abrir el archivo:ASEGNAC31-03-08.doc no existe");
    EXPECT_TRUE(user.read[1].starts_with("Error al imprimir:No hay ninguna impresora instalada.") ||
                user.read[1].starts_with("Error al imprimir:No se encontró la impresora \"ninguna\"."))
        << user.read[1];
}

TEST_F(Flow, TheNotesPdfIsForThoseWhoOnlyLook)
{
    user.yes = false;
    // While session.update is on, the user is told to print the notes elsewhere and nothing is
    // said of a pdf. With it off, the first run misses the file; the next one finds it but has no
    // viewer, and the no ends the offer to set one up.
    runs(showNotesPdf);
    session.update = false;
    runs(showNotesPdf);
    std::ofstream(folder / "ASEGNAC31-03-08.pdf") << "Notas";
    runs(showNotesPdf);
    EXPECT_EQ(user.read,
              (std::vector<std::string>{"Imprima las Notas con su procesador de texto (MS_Word u otro)",
                                        "No se encuentra archivo pdf", "No tiene configurado un visualizador de pdf",
                                        "¿Desea configurar ahora el visualizador de pdfs?"}));
}

} // namespace
