// The menus of the capture program, with all its commands. See commands.h for what stands in a line,
// and object.h for what a command can run.
#include "appshell/commands.h"

#include "analyticbalance/windows.h"
#include "appshell/flows.h"
#include "balancewindow/balancewindow.h"
#include "capitalreports/capitalreports.h"
#include "cededreinsurance/cededreinsurance.h"
#include "claimschedules/claimschedules.h"
#include "company/windows.h"
#include "coveragereports/coveragereports.h"
#include "detailreports/detailreports.h"
#include "diversification/diversification.h"
#include "equity/windows.h"
#include "filingcopies/imports.h"
#include "filingcopies/mailing.h"
#include "fixedassets/windows.h"
#include "mincapital/windows.h"
#include "notes/windows.h"
#include "periodchange/windows.h"
#include "premiumschedules/premiumschedules.h"
#include "realestate/realestate.h"
#include "refdata/windows.h"
#include "solvency/solvency.h"
#include "statements/statements.h"
#include "statreports/statreports.h"
#include "validation/windows.h"
#include "valueassignment/valueassignment.h"

namespace {

// The test is a function of the branches, so it is answered when the Concern is consulted and not
// when the table is built: one static table serves companies with and without life business. Only
// branches is set here; end keeps its default, so no date comes into it. A command listed without
// a Concern, such as Id_empresa, gets the default one.
const Concern life{.branches = [](const Branches &branches) { return branches.life; }};
// This flag is tested without regard to life: Reservas Matemáticas (II.1.ii) hangs on life,
// Reservas Técnicas Seguro Colectivo (II.2) on this one. A command takes a single Concern, so two
// conditions at once need a Concern whose lambda joins them, as bothSides does.
const Concern pensionLife{.branches = [](const Branches &branches) { return branches.pensionLife; }};
// Stands at two commands, the capture window Id_siniestralidad_rama_vehculos and report IV.10.
// Keep the two alike, or a company could be offered the one without the other.
const Concern vehicles{.branches = [](const Branches &branches) { return branches.vehicles; }};
// Securities are assigned to pension life or to the rest where a company does both.
const Concern bothSides{.branches = [](const Branches &branches) { return branches.pensionLife && branches.others; }};

// Date takes day, month and year in this order, so endsOn(31, 12, 2004) names the last day of
// 2004. It is for a command that has an end, while byDate is for one that stays and changes what
// it runs. Whether the day itself still counts is decided where end is read, not here.
Concern endsOn(int day, int month, int year)
{
    // Leaves branches at its default, so the commands with an end date, such as IV.8 and V.1,
    // carry no branch condition. One that needs both has to set both members, in the order in
    // which Concern declares them, as designated initializers demand.
    return {.end = Date(day, month, year)};
}

// Menus nest to any depth, because the commands of a submenu are made first and handed over by
// value: III.3 is built by a call inside the call for Capítulo III. The result has no identifier,
// so a lookup by identifier can find the commands in a menu but not the menu itself.
Command menu(std::string_view caption, std::vector<Command> commands)
{
    // The parameter is this function's own copy, so moving it spares a second deep copy of all the
    // nested commands. The object stays empty, and an empty object is never ready, so a menu runs
    // nothing by itself. The gate stays empty too, which is the difference from wholeChapter.
    return {.caption = caption, .submenu = std::move(commands)};
}

Command report(std::string_view identifier, std::string_view caption, std::string_view title, Object object,
               Concern concern = {})
{
    // These values go by position, in the order of Command's members, where the title comes last,
    // and not in the order of this function's parameters. The plain lines of the table are written
    // in the same order but stop before the title, so in this table a title marks what was made by
    // report(); a new report listed as a plain line would lack it.
    return {identifier, caption, std::move(object), concern, title};
}

// A menu whose first command, once its own object has succeeded, prints all the reports in it.
Command wholeChapter(std::string_view caption, std::vector<Command> commands)
{
    const Object gate = commands.front().object;
    // The right side is worked out before the assignment, so reportsIn sees the chapter as it was
    // given, with the first command still holding its own object. After that the first command
    // runs the gate and then the printing: when computeMinimumCapital reports failure, provided
    // stops there and no page of the chapter is printed. The reports are collected now, once, so
    // the list must already be complete; a command added to the menu later would not be printed
    // with it.
    commands.front().object = provided(gate, printed(reportsIn(commands)));
    // The commands can be moved only here, after reportsIn has read them. The gate is stored with
    // the menu as well, because the first command no longer holds it by itself: its object is now
    // the gate and the printing together, and asking that one to run would print.
    return {.caption = caption, .submenu = std::move(commands), .gate = gate};
}

// A command that the frame of every window has.
Command standard(const char *identifier, std::string_view caption)
{
    // The pointer is captured by value, as the lambda outlives this call; the text behind it must
    // last too, which a literal does. Writing Window:: before the name calls the base version even
    // on a derived window that overrides it; an override that runs the objects of this table would
    // otherwise come back here without end. The lambda returns nothing, so the command counts as
    // succeeded whatever the frame did.
    const auto run = [identifier](Window &window) { window.Window::command(identifier); };
    // The lambda takes a window alone, so the Object made from it does not need a filing, and
    // E&xit and &Contents stay ready in a folder that has none. In this table only commands made
    // here carry ofFrame; Qz_search and Qz_about look alike by their identifiers but run functions
    // of the program.
    return {.identifier = identifier, .caption = caption, .object = run, .ofFrame = true};
}

// The separator between groups of commands: no identifier, no caption, no object and no submenu.
// Its empty object is never ready, so it can't be run. Each place in a menu gets its own copy, and
// code that walks the commands has to reckon with such blank entries.
const Command line{};

} // namespace

// clang-format off
const std::vector<Command> &menus()
{
    // Shared by the gate of Capítulo I, by the reports of I.1 and I.2, and by III.1 and III.2,
    // which are shown only after the computation has succeeded. No result is kept in the Object,
    // so each run computes anew from the data of that moment. Object::print goes straight to the
    // reports among the parts and does not run such a step; a flow that prints that way has to
    // compute first, which is what the gate of the chapter is for.
    static const Object minimumCapital = computeMinimumCapital;
    static const Object cover = with(rcaratul, true);

    // Built once, at the first call, which should come after main has begun: it copies life, line
    // and the other constants above, and their construction is not ordered against the statics of
    // other files. Give the dates of byDate in ascending order. For the notes, a filing of 31
    // December 2006 runs rnotaste, one of 1 January 2007 showNotes and one of 30 September 2009
    // showNotesPdf; with the dates swapped, showNotes would never be reached. The letters given to
    // with and inMode belong to each function: previsional is "P" for rvalempu but "S" for
    // pvalextx.
    static const std::vector<Command> all{
    menu("&File", {
        standard("Qz_exit", "E&xit"),
    }),
    menu("Carga de Datos", {
        {"Id_empresa", "Datos de la Empresa", tparame},
        {"Id_balance_analtico", "Balance Analítico", inMode(wbalance)},
        menu("Capital Mínimo", {
            {"Id_determinacin_primas_margen_de_solvencia__seg_grales",
             "Cuadro I.3.i -   Determinación Primas margen de solvencia - Seg Grales.", ti3i},
            {"Id_determinacin_de_primas_margen_de_solvencia__vida_que_no_genera_rm_",
             "Cuadro I.3.ii -  Determinación de primas margen de solvencia - Vida que no genera RM ", ti3ii, life},
            {"Id_determinacin_de_siniestros_margen_de_solvencia__seg_grales",
             "Cuadro I.4.i -   Determinación de siniestros margen de solvencia - Seg. Grales.", ti4i},
            {"Id_determinacin_de_siniestros___vida_que_no_genera_rm",
             "Cuadro I.4.ii -  Determinación de siniestros  - Vida que no genera RM", ti4ii, life},
            {"Id_determinacin_del_coeficiente_de_reaseguro__vida_que_no_genera_rm",
             "Cuadro I.4.iii - Determinación del coeficiente de reaseguro - Vida que no genera RM", ti4iii, life},
            {"Id_patrimonio_neto", "Patrimonio Neto", wpatneto},
            {"Id_clculo_del_capital_mnimo", "Cálculo del Capital Mínimo", showMinimumCapital},
        }),
        {"Id_notas_tecnicas", "Notas a Estados Contables", askForNotesPdf},
        {"Id_estado_de_cobertura", "Estado de Cobertura", with(westcob, riv4)},
        menu("Cta. Cte. Reaseguros Pasivos", {
            {"Id_seguros_no_prevsionales", "Seguros no Prevsionales",
             byDate(inMode(wccrp201, "N"), Date(1, 7, 2010), inMode(wctacter, "N"))},
            {"Id_seguros_previsionales", "Seguros Previsionales",
             byDate(inMode(wccrp201, "S"), Date(1, 7, 2010), inMode(wctacter, "S")), pensionLife},
        }),
        menu("Inversiones", {
            {"Id_diversificacin_de_inversiones__seg_no_prev", "Diversificación de Inversiones - Seg no Prev.",
             byDate(tdivinvn, Date(1, 7, 2011), tdinvnpr)},
            {"Id_diversificacin_de_inversiones__seg_previsionales",
             "Diversificación de Inversiones - Seg Previsionales",
             byDate(tdivinvp, Date(1, 7, 2011), tdinvpre), pensionLife},
            {"Id_valores_inmobiliarios", "Valores inmobiliarios",
             byDate(tvalinmo, Date(1, 1, 2004), tvalinm2, Date(1, 4, 2006), inMode(wvalinmo))},
        }),
        {"Id_siniestralidad_rama_vehculos", "Siniestralidad Rama Vehículos", tsiniest, vehicles},
        {"Id_evpatnet_carga", "Estado de Evolución del Patrimonio ", wevpatne},
        {"Id_bienes_de_uso_intangibles_e_invinmobilamortizac",
         "Bienes de Uso, Intangibles e Inv.Inmobil.-Amortizac.", wcuadrob},
        line,
        {"Id_asignacion_de_valores",
         "Asignación de Valores emitidos por el Estado a previsional y no previsional", wmodifin, bothSides},
        {"Id_asignacin_de_val_valiif",
         "Asignación de Valores de Instituciones de Int. Financiera a previsional y no previsional", wmodvali,
         bothSides},
        {"Id_asignacin_de_val_valempu",
         "Asignación de Valores de Empresas Valdorianas a previsional y no previsional", wmodvale, bothSides},
        menu("Otros Datos", {
            {"Id_primas_por_moneda", "Primas por Moneda", with(tprimxmo, "P")},
            {"Id_primas_sin_ajustar__vida_que_genera_reserva_matematica_",
             "Primas sin Ajustar - Vida que genera Reserva Matematica ", with(tprimsin, "A"), life},
            {"Id_primas_sin_ajustar__seguro_colectivo",
             "Primas sin Ajustar - Seguro Colectivo", with(tprimsin, "C"), pensionLife},
            {"Id_siniestros_a_pagar_a_otras_aseguradoras",
             "Siniestros a pagar a otras aseguradoras fehacientemente confirmados", inMode(wsinapag)},
            {"Id_nuevos_aportes_de_capital", "Nuevos Aportes de Capital", taportes, endsOn(30, 6, 2003)},
        }),
    }),
    menu("Validación", {
        {"Id_validar", "&Validar", wvalidac},
        {"Id_ver_errores_de_la_validacin_anterior", "Ver errores de la validación anterior", pmostrar},
    }),
    menu("Reportes", {
        {"Id_caratula", "Carátula ", cover},
        {"Id_notas_a_los_estados_contables", "Notas a los Estados Contables",
         byDate(rnotaste, Date(1, 1, 2007), showNotes, Date(30, 9, 2009), showNotesPdf)},
        report("Id_estado_de_situacin__activo",
               "Estado de Situación - Activo",
               "Estado de Situación - Activo", byDate(ractivo, Date(1, 7, 2011), ractivov)),
        report("Id_estado_de_situacin__pasivo",
               "Estado de Situación - Pasivo y Patrimonio Neto",
               "Estado de Situación - Pasivo y Patrimonio Neto", byDate(rpasivo, Date(30, 6, 2013), rpasivov)),
        report("Id_estado_de_resultados",
               "Estado de Resultados",
               "Estado de Resultados", restadod),
        report("Id_estado_de_evolucin_del_patrimonio_neto",
               "Estado de Evolución del Patrimonio ",
               "Estado de Evolución del Patrimonio Neto", revpatne),
        report("Id_cuadro_de_bs_de_uso",
               "Cuadro de Bs. de Uso",
               "Bienes de Uso, Intangibles e Inv. Inmobil. - Amortizaciones", rbuso),
        line,
        wholeChapter("Capítulo I - Capital Mínimo", {
            {"Id_captulo_i__completo", "Capítulo I - Completo", minimumCapital},
            report("Id_i1__determinacin_y_acreditacin_del_capital_mnimo",
                   "I.1 - Determinación y acreditación del Capital Mínimo",
                   "I.1 - Determinación y acreditación del Capital Mínimo", provided(minimumCapital, ri1)),
            menu("I.2 - Margen de Solvencia", {
                report("Id_i2i1__monto_en_funcin_de_primas__seguros_generales",
                       "I.2.i.1 - Monto en función de primas - Seguros Generales",
                       "I.2.i.1 - Margen de Solvencia - Seg. Grales - Monto en función de las primas",
                       provided(minimumCapital, ri2i1)),
                report("Id_i2i2__monto_en_funcin_de_siniestros_seguros_generales",
                       "I.2.i.2 - Monto en función de los siniestros - Seguros Generales",
                       "I.2.i.2 - Margen de Solvencia - Seg. Grales - Monto en función de los siniestros",
                       provided(minimumCapital, ri2i2)),
                line,
                report("Id_monto_en_funcin_de_las_primas__vida_que_generen_rm",
                       "I.2.ii.1 - Monto en función de las primas - Vida que no generen RM",
                       "I.2.ii.1 - Margen de Solvencia - Seg. de Vida que no generen RM - Monto en función de las primas",
                       provided(minimumCapital, ri2ii1), life),
                report("Id_i2ii2__monto_en_funcin_de_los_siniestros__vida_que_generen_rm",
                       "I.2.ii.2 - Monto en función de los siniestros - Vida que no generen RM",
                       "I.2.ii.2 - Margen de Solvencia - Seg. de Vida que no generen RM - Monto en función de los siniestros",
                       provided(minimumCapital, ri2ii2), life),
                line,
                report("Id_i2iii__seguros_de_vida_que_generen__reserva_matemtica",
                       "I.2.iii - Seguros de Vida que generen  Reserva Matemática",
                       "I.2.iii - Seguros de Vida que generen Reserva Matemática",
                       provided(minimumCapital, ri2iii), life),
            }),
            menu("I.3 - Determinación de Primas para margen de solvencia", {
                report("Id_i3i__seguros_generales",
                       "I.3.i - Seguros Generales",
                       "I.3.i - Determinación de primas para Margen de Solv. - Seguros Generales", pi3i),
                report("Id_i3ii__seguros_de_vida_que_generen_reserva_matemtica",
                       "I.3.ii - Seguros de Vida que no generen Reserva Matemática",
                       "I.3.ii - Determinación de primas para Margen de Solv. - Seguros de Vida que no generen RM",
                       pi3ii, life),
            }),
            menu("I.4 - Determinación de siniestros para margen de solvencia", {
                report("Id_i4i__seguros_generales",
                       "I.4.i - Seguros Generales",
                       "I.4.i - Determinación de siniestros para Margen de Solv. - Seguros Generales", pi4i),
                report("Id_i4ii__seguros_de_vida_que_generen_reserva_matemtica",
                       "I.4.ii - Seguros de Vida que no generen reserva Matemática",
                       "I.4.ii - Determinación de siniestros para Margen de Solv. - Seguros de Vida que no generen RM",
                       pi4ii, life),
                report("Id_i4iii__determinacin_del_coeficiente_de_reaseguro",
                       "I.4.iii - Determinación del Coeficiente de Reaseguro",
                       "I.4.iii - Determinación de siniestros para Margen de Solv. - Determinación del coef. de reaseguro",
                       pi4iii),
            }),
            report("Id_i5__acreditacin_del_patrimonio_neto",
                   "I.5 - Acreditación del Patrimonio Neto",
                   "I.5 - Acreditación del Patrimonio Neto", ri5),
        }),
        menu("Capítulo II - Reservas Técnicas", {
            report("Id_ii1i__reservas_de_riesgo_en_curso",
                   "II.1.i - Reservas de Riesgo en Curso",
                   "II.1.i - Reservas de Riesgo en Curso", rii1i),
            report("Id_ii1ii__reservas_matemticas",
                   "II.1.ii - Reservas Matemáticas",
                   "II.1.ii - Reservas Matemáticas", rii1ii, life),
            report("Id_ii1iii__reservas_de_siniestros_pendientes_i_y_ii",
                   "II.1.iii - Reservas de Siniestros Pendientes (I y II)",
                   "II.1.iii - Reservas de Siniestros Pendientes", pii1iiir),
            report("Id_ii2__reservas_tcnicas_seguro_colectivo_inv_y_fallec",
                   "II.2 - Reservas Técnicas Seguro Colectivo Inv y Fallec.",
                   "II.2 - Reservas Técnicas Seguro Colectivo Inv. y Fallecimiento", rii2, pensionLife),
        }),
        menu("Capítulo III - Inversiones", {
            report("Id_iii1__inversiones_aplicadas_a_la_cobertura_de_reservas",
                   "III.1 - Inversiones aplicadas a la Cobertura de Reservas",
                   "III.1 - Inversiones aplicadas a la cobertura de Reservas", provided(minimumCapital, riii1)),
            report("Id_iii2__inversiones_computables_para_cobertura",
                   "III.2 - Inversiones Computables para Cobertura",
                   "III.2 - Inversiones computables para cobertura", provided(minimumCapital, riii2)),
            menu("III.3 - Diversificación de Inversiones", {
                report("Id_iii3i__diversificacin_de_inv__seg_prev",
                       "III.3.i - Diversificación de Inv - Seg no prev.",
                       "III.3.i - Diversificación de Inversiones - Seguros no previsionales",
                       byDate(rdivinvn, Date(1, 7, 2011), rdinvnop)),
                report("Id_iii3ii__diversificacin_de_inv__seg_prev",
                       "III.3.ii - Diversificación de Inv - Seg prev.",
                       "III.3.ii - Diversificación de Inversiones - Seguros previsionales",
                       byDate(rdivinvp, Date(1, 7, 2011), rdinvpre), pensionLife),
            }),
            menu("III.4 - Valores mantenidos por la entidad aseguradora - no previsional", {
                report("Id_iii4i__valores_emitidos_por_el_estado_valdoriano",
                       "III.4.i - Valores emitidos por el Estado Valdoriano",
                       "III.4.i - Valores emitidos por el Estado Valdoriano - No previsional",
                       with(riii4i, "1.2.1.")),
                report("Id_iii4ii__valores_emitidos_por_el_banco_hipotec_del_valdoria",
                       "III.4.ii - Valores emitidos por el Banco Hipotec. del Valdoria",
                       "III.4.ii - Valores emitidos por el BHV - No previsional", with(riii4i, "1.2.7. ")),
                report("Id_iii4iii__valores_emitidos_por_empresas_valdorianas",
                       "III.4.iii - Valores emitidos por empresas valdorianas",
                       "III.4.iii - Valores emitidos por empresas valdorianas - No previsional",
                       with(rvalempu, "N")),
                report("Id_iii4iv__valores_extranjeros",
                       "III.4.iv - Valores extranjeros",
                       "III.4.iv - Valores extranjeros - No previsional", with(pvalextx, "N")),
                report("Id_iii4v__valores_en_inst_de_intermed_financiera",
                       "III.4.v - Valores en Inst. de Intermed. Financiera",
                       "III.4.v - Valores en Inst. de Intermed. Financ. - No previsional",
                       byDate(with(rvaliif, "N"), Date(30, 6, 2006), with(rvaliif2, "N"))),
                report("Id_iii4vi__cuotapartes_de_fondos_de_inversin",
                       "III.4.vi - Cuotapartes de Fondos de Inversión",
                       "III.4.vi - Cuotapartes de Fondos de Inversión - No previsional", riii4viv),
                report("Id_iii4vii__valores_inmobiliarios",
                       "III.4.vii - Valores inmobiliarios",
                       "III.4.vii - Valores Inmobiliarios - No previsional",
                       byDate(rvalinm, Date(1, 1, 2004), inTurn({rvalinm2, rcostohi}), Date(30, 6, 2006),
                                                                         inTurn({rvalinm3, rcostohi}))),
                report("Id_iii4viii__creditos_con_emisores_de_tarjetas_de_crdito",
                       "III.4.viii - Créditos con emisores de tarjetas de crédito",
                       "III.4.viii - Créditos con Emisores de Tarjetas de Crédito", rcredemi),
                report("Id_iii4viii__rentas_de_valores_emitidos_por_el_estado_valdoriano",
                       "III.4.ix - Rentas de Valores emitidos por el Estado Valdoriano",
                       "III.4.ix - Rentas de Valores emitidos por el Estado Valdoriano - No previsional", riii4ix),
            }),
            menu("III.5 - Valores mantenidos por la entidad aseguradora - previsional", {
                report("Id_iii5i__valores_emitidos_por_el_estado_valdoriano",
                       "III.5.i - Valores emitidos por el Estado Valdoriano",
                       "III.5.i - Valores emitidos por el Estado Valdoriano - Previsional",
                       with(riii4i, "1.2.10.1."), pensionLife),
                report("Id_iii5ii__valores_emitidos_por_el_bhv",
                       "III.5.ii - Valores emitidos por el B.H.V.",
                       "III.5.ii - Valores emitidos por el BHV - Previsional",
                       with(riii4i, "1.2.10.2. "), pensionLife),
                report("Id_iii5iii__valores_en_inst_de_intermed_financ_",
                       "III.5.iii - Valores en Inst. de Intermed. Financ. ",
                       "III.5.iii - Valores en Inst. de Intermed. Financ. - Previsional",
                       byDate(with(rvaliif, "P"), Date(30, 6, 2006), with(rvaliif2, "P")), pensionLife),
                report("Id_iii5iv__valores_emitidos_por_empresas_valdorianas",
                       "III.5.iv - Valores emitidos por empresas valdorianas",
                       "III.5.iv - Valores emitidos por empresas públicas o privadas - Previsional",
                       with(rvalempu, "P"), pensionLife),
                report("Id_iii5vii__instrumentos_de_regulac_monetaria",
                       "III.5.v - Instrumentos de Regulac. Monetaria",
                       "III.5.v - Instrumentos de regulación monetaria emitidos por el TMV - Previsional",
                       pirmxfec, pensionLife),
                report("Id_iii5vi__valores_extranjeros",
                       "III.5.vi - Valores extranjeros",
                       "III.5.vi - Valores extranjeros - Previsional", with(pvalextx, "S"), pensionLife),
            }),
        }),
        menu("Capítulo IV - Cuadros Estadísticos", {
            report("Id_iv1__primas_devengadas",
                   "IV.1 - Primas Devengadas",
                   "IV.1 - Primas Devengadas", piv1),
            report("Id_iv2__reaseguros_y_coaseguros",
                   "IV.2 - Reaseguros y Coaseguros",
                   "IV.2 - Reaseguros y Coaseguros", inTurn({riv2, riv2c})),
            report("Id_iv3__sniestros_y_gastos_de_liquidacin",
                   "IV.3 - Sniestros y Gastos de Liquidación",
                   "IV.3 - Siniestros y Gastos de Liquidación", piv3),
            report("Id_iv4__estado_de_cobertura",
                   "IV.4 - Estado de Cobertura",
                   "IV.4 - Estado de Cobertura", riv4AtReportDate),
            report("Id_iv5__gtos_prod_y_explot",
                   "IV.5 - Gtos Produccion y Explotación",
                   "IV.5 - Informes sobre Gastos de Producción y Explotación", piv5),
            report("Id_iv6__plizas_grupo_i_",
                   "IV.6 - Pólizas Grupo I ",
                   "IV.6 - Detalle del número de Pólizas del Grupo I por Ramas", riv6),
            report("Id_iv7__plizas_grupo_ii",
                   "IV.7 - Pólizas Grupo II",
                   "IV.7 - Detalle del número de Pólizas del Grupo II por Ramas", riv7, life),
            report("Id_iv8__clasif_por_pases_de_las_primas_y_siniestros_",
                   "IV.8 - Clasif. por paises de primas y siniestr del reaseg. acept.",
                   "IV.8 - Clasificación por países de las primas y siniestros del reaseguro aceptado y cedido",
                   riv8, endsOn(31, 12, 2004)),
            report("Id_iv9__compos_de_primas_res_tc_y_siniestros_pagados",
                   "IV.9 - Compos. de primas, Res. Téc. y siniestros pagados",
                   "IV.9 - Composición de primas, Res. Téc. y Siniestros pagados del Grupo II - Seguros de Vida", piv9),
            report("Id_iv10__siniestralidad_en_la_rama_vehculos",
                   "IV.10 - Siniestralidad en la Rama Vehículos",
                   "IV.10 - Siniestralidad en la Rama Vehículos Automotores y Remolcados", riv10, vehicles),
        }),
        menu("Capítulo V - Información para Balanza de Pagos", {
            report("Id_v1__inversiones_para_balanza_de_pagos",
                   "V.1 - Inversiones para Balanza de Pagos",
                   "V.1 - Inversiones para Balanza de Pagos", pv1xfech, endsOn(1, 7, 2003)),
            report("Id_v2__detalle_de_debitos_y_creditos_con_no_residentes",
                   "V.2 - Detalle de Debitos y Creditos con no Residentes",
                   "V.2 - Detalle de Débitos y Créditos con no residentes", rv2),
            report("Id_v3__detalle_de_cuentas_de_resultados_con_no_residentes",
                   "V.3 - Detalle de Cuentas de Resultados con no Residentes",
                   "V.3 - Detalle de Cuentas de Resultados con no Residentes", rv3versi),
        }),
        line,
        {"Id_todos", "Todos",
         provided(printed({{.object = cover, .title = "La carátula y todo lo que la sigue"}}),
                  inTurn({byDate(rnotaste, Date(1, 1, 2007), printNotes, Date(30, 9, 2009),
                                 notice("Las Notas a Los Estados Contables deberán imprimirse aparte")),
                          printAll}))},
    }),
    menu("Cambio de Período", {
        {"Id_cambiar_de_periodo", "Cambiar de periodo", changePeriod()},
        {"Id_configuracin_para_el_cambio_de_perodo", "Configuración para el cambio de período", wtablas},
    }),
    menu("Utilidades", {
        {"Id_reconstuir_indices", "Reconstuir Indices", rebuildAllIndexes},
        {"Id_copiar_datos", "Respaldar datos ", backUpFiling},
        {"Id_restaurar_datos", "Restaurar datos ", restore(restoreChosen)},
        {"Id_reconstruir_redundancias", "Reconstruir redundancias", rebuildDerivedValues},
        line,
        menu("Configurar Visibilidad del Plan de Cuentas", {
            {"Id_plan_de_cuentas_completo", "Plan de Cuentas Completo", markVisible(pverctas)},
            {"Id_plan_de_cuentas_restringido_a_la_empresa", "Plan de Cuentas restringido a la empresa",
             markVisible(pctavis)},
        }),
        line,
        {"Id_configurar_visor_de_pdfs", "Configurar Visor de pdfs", setPdfViewer},
        line,
        {"Id_importar_datos_del_balance", "Importar datos del Balance desde archivo de texto", pimporta},
        line,
        {"Id_importar_datos_del_balance_desde_excel", "Importar datos del Balance desde Excel", pimporte},
        {"Id_importar_valores_extranjeros_desde_excel", "Importar Valores Extranjeros desde Excel", wimpvale},
    }),
    menu("Tablas Basicas", {
        {"Id_plan_de_cuentas", "Plan de Cuentas", wconsult},
        {"Id_capital_bsico", "Capital Básico", tcapbas},
        {"Id_tipos_de_cambio", "Tipos de Cambio", with(ttipocam, refreshDetailTotals)},
        {"Id_coeficientes_de_ajuste", "Coeficientes de ajuste", wvercoef},
        {"Id_paises", "Paises y sus calificaciones", wverpais},
    }),
    menu("Help", {
        standard("Qz_index", "&Contents"),
        {"Qz_search", "&Search ...", searchHelp},
        line,
        {"Qz_about", "&About", aboutProgram},
    }),
    // In no menu
    {"Id_editar_notas", "", byDate(tnotaste, Date(1, 1, 2007), wnotas, Date(30, 9, 2009), askForNotesPdf)},
    {"Id_importar_notas_desde_documento_word", "", byDate(wimpnota, Date(1, 1, 2007), wimporta)},
    {"Id_enviar_informacin_por_mail", "", wenviarm},
    {"Id_configurar_envo_de_mails", "", wconfmai},
    };
    // The reference stays good until the program ends, and the vector is const, so callers may
    // hold on to single commands. The last four entries stand at the top level beside the menus,
    // with an empty caption and no submenu: they can be found by identifier, but whoever draws the
    // menu bar has to pass over them. Identifiers are keys and not descriptions; Id_iii5vii_
    // stands at the line captioned III.5.v, so search by the whole identifier, not by the number
    // in it.
    return all;
}

// Buttons hold no object or Concern of their own. They point to a command by its identifier, so
// what Validar runs, for which report dates and for which branches, is settled once, in menus().
// The link is a plain string that the compiler does not check: when an identifier changes there,
// change it here too.
const std::vector<Button> &buttons()
{
    // The second text is the identifier of the command, the first a name of the button itself. The
    // two must not be confused: Datosemp and Id_datos_de_la_empresa are two buttons for the one
    // command Id_empresa. That last button gives no further texts, so those members keep their
    // defaults. The empty entries stand between groups and name no command, so a search by
    // identifier must not take them for a button.
    static const std::vector<Button> all{
        {"Datosemp", "Id_empresa", "Datos de la Empresa", "empresa"},
        {"Balance", "Id_balance_analtico", "Balance", "balance"},
        {"Notas", "Id_notas_tecnicas", "Notas a Estados Contables", "nota"},
        {"Autos", "Id_siniestralidad_rama_vehculos", "Siniestralidad Vehiulos y Automotores", "auto"},
        {},
        {"Validar", "Id_validar", "Validar", "validar"},
        {"Vererror", "Id_ver_errores_de_la_validacin_anterior", "Ver Errores de la última validación", "verError"},
        {},
        {"Qz_help", "Qz_help", "Ayuda", "Help"},
        {"Id_datos_de_la_empresa", "Id_empresa"},
    };
    // As with menus(), the list is built at the first call and never changes afterwards, so
    // references to its buttons stay valid. The order of the entries is kept as written, and the
    // blank ones have a meaning only by their place.
    return all;
}
// clang-format on
