// III.4.ix: the income from state securities by issuer, as the balance holds it.
#include "detailreports/detailreports.h"

#include "filingreport/statement.h"

namespace {

using namespace rank;

// Lays out a statement in which each issuer's line adds two accounts that differ in the sixth
// level, such as 4.2.4.1.1.1. and 4.2.4.1.2.1. for the central government. TOTAL reads the two
// parent accounts instead of adding the five lines above it.
const Statement income{
    .sheet = {.document = "Cuadro III.4.ix"},
    .titles = {.title = "III.4.ix) RENTAS DE VALORES PUBLICOS EMITIDOS POR EL ESTADO VALDORIANO",
               .undatedWithoutCompany = true},
    .schedule = {},
    .lines = {{"Gobierno Central", Item, sumOf("4.2.4.1.1.1.", "4.2.4.1.2.1.")},
              {"TMV", Item, sumOf("4.2.4.1.1.2.", "4.2.4.1.2.2.")},
              {"BROV", Item, sumOf("4.2.4.1.1.3.", "4.2.4.1.2.3.")},
              {"BHV", Item, sumOf("4.2.4.1.1.4.", "4.2.4.1.2.4.")},
              {"Otros", Item, sumOf("4.2.4.1.1.5.", "4.2.4.1.2.5.")},
              {"TOTAL", Total, sumOf("4.2.4.1.1.", "4.2.4.1.2.")}},
    .withNotes = false,
};

} // namespace

void riii4ix(Tables &tables, Output &output, const Filing &filing)
{
    printStatement(tables, output, filing, income);
}
