// The complete print-out: which reports belong to it, its index, and what stops it.
#include "appshell/flows.h"
#include "appshell/mainwindow.h"
#include "example/example.h"
#include "report/printed.h"
#include "rows.h"
#include "screen/user.h"
#include "screen/window.h"
#include "workfolder.h"

namespace {

struct PrintAll : testing::Test
{
    // The table of commands, with a gate of the test's own before chapter I.
    std::vector<IndexedReport> reports(Date date, bool computed = true)
    {
        std::vector<Command> commands = menus();
        for (Command &menu : commands)
            for (Command &chapter : menu.submenu)
                if (chapter.gate)
                    chapter.gate = [computed](Window &) { return computed; };
        session.filing.reportDate = date;
        return completeSet(commands, window, session);
    }

    static IndexedReport taking(const char *title, int pages)
    {
        return {title, [pages](Tables &, Output &to, const Filing &) { to.lastPage += pages; }};
    }
    template <class Error> static IndexedReport failing(const char *title, Error error)
    {
        return {title, [error](Tables &, Output &, const Filing &) { throw Error(error); }};
    }

    std::string index()
    {
        std::string all;
        for (const auto &entry : window.tables().rows(INDICERE::iindicer))
            all += entry[INDICERE::indrep] + std::to_string(entry[INDICERE::indpag]) + " ";
        return all;
    }

    WorkFolder folder;
    Window window{Window::Kind::Main, folder, nullptr};
    Session session{.filing = {"A", "0001", Date(31, 3, 2015)}};
    User user;
    Printed output;
    PrintRun run{output, Progress::silent()};
};

TEST_F(PrintAll, TheSetFollowsTheDateAndTheMinimumCapitalButNoBranch)
{
    const std::vector<std::string> titles{
        "Estado de Situación - Activo",
        "Estado de Situación - Pasivo y Patrimonio Neto",
        "Estado de Resultados",
        "Estado de Evolución del Patrimonio Neto",
        "Bienes de Uso, Intangibles e Inv. Inmobil. - Amortizaciones",
        "I.1 - Determinación y acreditación del Capital Mínimo",
        "I.2.i.1 - Margen de Solvencia - Seg. Grales - Monto en función de las primas",
        "I.2.i.2 - Margen de Solvencia - Seg. Grales - Monto en función de los siniestros",
        "I.2.ii.1 - Margen de Solvencia - Seg. de Vida que no generen RM - Monto en función de las primas",
        "I.2.ii.2 - Margen de Solvencia - Seg. de Vida que no generen RM - Monto en función de los siniestros",
        "I.2.iii - Seguros de Vida que generen Reserva Matemática",
        "I.3.i - Determinación de primas para Margen de Solv. - Seguros Generales",
        "I.3.ii - Determinación de primas para Margen de Solv. - Seguros de Vida que no generen RM",
        "I.4.i - Determinación de siniestros para Margen de Solv. - Seguros Generales",
        "I.4.ii - Determinación de siniestros para Margen de Solv. - Seguros de Vida que no generen RM",
        "I.4.iii - Determinación de siniestros para Margen de Solv. - Determinación del coef. de reaseguro",
        "I.5 - Acreditación del Patrimonio Neto",
        "II.1.i - Reservas de Riesgo en Curso",
        "II.1.ii - Reservas Matemáticas",
        "II.1.iii - Reservas de Siniestros Pendientes",
        "II.2 - Reservas Técnicas Seguro Colectivo Inv. y Fallecimiento",
        "III.1 - Inversiones aplicadas a la cobertura de Reservas",
        "III.2 - Inversiones computables para cobertura",
        "III.3.i - Diversificación de Inversiones - Seguros no previsionales",
        "III.3.ii - Diversificación de Inversiones - Seguros previsionales",
        "III.4.i - Valores emitidos por el Estado Valdoriano - No previsional",
        "III.4.ii - Valores emitidos por el BHV - No previsional",
        "III.4.iii - Valores emitidos por empresas valdorianas - No previsional",
        "III.4.iv - Valores extranjeros - No previsional",
        "III.4.v - Valores en Inst. de Intermed. Financ. - No previsional",
        "III.4.vi - Cuotapartes de Fondos de Inversión - No previsional",
        "III.4.vii - Valores Inmobiliarios - No previsional",
        "III.4.viii - Créditos con Emisores de Tarjetas de Crédito",
        "III.4.ix - Rentas de Valores emitidos por el Estado Valdoriano - No previsional",
        "III.5.i - Valores emitidos por el Estado Valdoriano - Previsional",
        "III.5.ii - Valores emitidos por el BHV - Previsional",
        "III.5.iii - Valores en Inst. de Intermed. Financ. - Previsional",
        "III.5.iv - Valores emitidos por empresas públicas o privadas - Previsional",
        "III.5.v - Instrumentos de regulación monetaria emitidos por el TMV - Previsional",
        "III.5.vi - Valores extranjeros - Previsional",
        "IV.1 - Primas Devengadas",
        "IV.2 - Reaseguros y Coaseguros",
        "IV.3 - Siniestros y Gastos de Liquidación",
        "IV.4 - Estado de Cobertura",
        "IV.5 - Informes sobre Gastos de Producción y Explotación",
        "IV.6 - Detalle del número de Pólizas del Grupo I por Ramas",
        "IV.7 - Detalle del número de Pólizas del Grupo II por Ramas",
        "IV.8 - Clasificación por países de las primas y siniestros del reaseguro aceptado y cedido",
        "IV.9 - Composición de primas, Res. Téc. y Siniestros pagados del Grupo II - Seguros de Vida",
        "IV.10 - Siniestralidad en la Rama Vehículos Automotores y Remolcados",
        "V.1 - Inversiones para Balanza de Pagos",
        "V.2 - Detalle de Débitos y Créditos con no residentes",
        "V.3 - Detalle de Cuentas de Resultados con no Residentes",
    };
    const auto listed = [&](Date date, bool computed = true) {
        std::vector<std::string> all;
        for (const auto &report : reports(date, computed))
            all.push_back(report.title);
        return all;
    };
    auto expected = titles;
    const auto without = [&](const char *start) {
        std::erase_if(expected, [&](const auto &title) { return title.starts_with(start); });
        return expected;
    };
    EXPECT_EQ(listed(Date(30, 6, 2003)), titles);
    EXPECT_EQ(listed(Date(30, 9, 2004)), without("V.1"));
    EXPECT_EQ(listed(Date(31, 12, 2004)), without("IV.8"));
    EXPECT_EQ(listed(Date(31, 12, 2004), false), without("I."));
}

TEST_F(PrintAll, TheIndexClaimsOnlyPagesThatWerePrinted)
{
    const OutputError jammed("Sin papel");
    pimprimi(window.tables(), run, session.filing,
             {taking("A", 2), failing("B", jammed), taking("C", 0), taking("D", 1), failing("E", jammed)});
    EXPECT_EQ(index(), "A1 B0 C0 D3 E0 ");
    EXPECT_EQ(output.line("B"), "B|-");
    EXPECT_EQ(output.line("D"), "D|3");
    EXPECT_TRUE(output.line("Emitido").ends_with("|4"));
    EXPECT_EQ(run.failures(), "Sin papel\n\nNo se imprimió:\nB\nE");

    pimprimi(window.tables(), run, session.filing, {taking("F", 1)});
    EXPECT_EQ(index(), "F5 ");

    EXPECT_THROW(
        pimprimi(window.tables(), run, session.filing, {taking("G", 1), failing("H", Cancelled()), taking("I", 9)}),
        Cancelled);
    EXPECT_EQ(run.latest(), "H");
    EXPECT_EQ(output.lastPage, 7);
    EXPECT_EQ(index(), "F5 ");
}

TEST_F(PrintAll, AReportThatCannotReadATableFailsAndTheOthersGoOn)
{
    makeExample(folder);
    const auto all = reports(session.filing.reportDate);
    for (const std::string name : {"RAMAS.DBF", "PLANCTA.DBF", "BALANCE.DBF", "EMPRESAS.DBF"}) {
        std::filesystem::rename(folder / name, folder / "away");
        Tables tables(folder);
        PrintRun cut(output, Progress::silent());
        for (const IndexedReport &report : all)
            cut.print(report.title, [&] { report.print(tables, output, session.filing); });
        EXPECT_TRUE(cut.failures().find(name) != std::string::npos) << cut.failures();
        std::filesystem::rename(folder / "away", folder / name);
    }
}

TEST_F(PrintAll, ACancelOfTheMinimumCapitalEndsItAndIsToldOnce)
{
    Tables colleague(folder);
    add(colleague, Row<PARAME>().set(session.filing));
    const auto held = colleague.tryLock(add(colleague, Row<CAPMIN>().set(session.filing)));
    MainWindow main(folder);
    main.prepare();

    ScreenProgress::instance().setPatient(false);
    EXPECT_THROW(printAll(window, session), Cancelled);
    main.command("Id_captulo_i__completo");
    ScreenProgress::instance().setPatient(true);
    EXPECT_EQ(user.read, std::vector<std::string>{"Programa cancelado por el usuario"});
    EXPECT_EQ(index(), "");
}

TEST_F(PrintAll, NothingOnTheExamplesPagesIsSqueezedOrRunsIntoAnother)
{
    makeExample(folder);
    Tables &tables = window.tables();
    const auto all = completeSet(menus(), window, session);
    Group widest(tables);
    for (auto line : tables.rows(BALANCE::ibalanc2, session.filing))
        widest.save(line.set(BALANCE::impperact, *Decimal::parse("-9999999999.99")));
    widest.commit();
    pimprimi(tables, run, session.filing, all);
    EXPECT_EQ(run.failures(), "");
    EXPECT_GT(output.lastPage, 20);
    EXPECT_EQ(output.blemishes(), std::vector<std::string>{});
}

} // namespace
