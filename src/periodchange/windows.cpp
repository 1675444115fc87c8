// The change of period and its settings.
#include "periodchange/windows.h"

#include "periodchange/periodchange.h"
#include "refdata/refdata.h"
#include "screen/look.h"
#include "screen/messages.h"
#include "screen/typedgrid.h"
#include "screen/worklist.h"

#include <QFormLayout>
#include <QLabel>
#include <QPushButton>

namespace {

// Shows the filing in force beside the proposed date and runs the change. It stays open
// afterwards, so filing_ is read again after each attempt and the next change starts from there.
class PeriodWindow : public Window
{
public:
    explicit PeriodWindow(Window &opener);

    Date reportDate() const { return filing_.reportDate; }

private:
    void showFilingInForce();
    void change();

    Filing filing_;
    Entry *current_ = new Entry(Mask::day(), this);
    Entry *next_ = new Entry(Mask::day(), this);
    QLabel *message_ = plainLabel({}, this, true);
    QPushButton *close_;
};

PeriodWindow::PeriodWindow(Window &opener) : Window(Kind::Panel, opener.tables(), &opener)
{
    setTopic("Cambio de Período", 262154);
    showStatusLine();
    current_->setEditable(false);
    auto *dates = new QFormLayout;
    dates->setHorizontalSpacing(partGap);
    dates->setVerticalSpacing(fieldGap);
    dates->setFieldGrowthPolicy(QFormLayout::FieldsStayAtSizeHint);
    dates->addRow("Fecha de la Información actual", current_);
    dates->addRow("Fecha de la información del &próximo periodo", next_);
    body()->addLayout(dates);
    body()->addWidget(message_);
    addEvent({"CAMBIAR", [this] { change(); }});
    addButton("Cam&biar al siguiente periodo", [this] { change(); })->setDefault(false);
    close_ = addButton("C&errar", [this] { reject(); });
    showFilingInForce();
    // The focus begins on the closing button, and the changing one isn't the default, so a stray
    // Enter doesn't start the change.
    close_->setFocus();
}

void PeriodWindow::showFilingInForce()
{
    // When no filing is in force, the one already shown is kept. While there is none at all, its
    // date is empty and both fields stay as they are.
    work([this] { filing_ = filingInForce(tables()).value_or(filing_); }, false);
    if (const Date date = reportDate()) {
        current_->setValue(fromText(date.stored()));
        next_->setValue(fromText(pfechas(date).stored()));
    }
}

// Asks, then runs the two steps apart, the second only if the first succeeded. What to tell the
// user is decided afterwards from the filing that is really in force.
void PeriodWindow::change()
{
    if (const QString problem = next_->problem(); !problem.isEmpty())
        return tell(this, problem), next_->setFocus();
    if (wconfirm(this, "Se eliminarán datos del trimestre actual para pasar al siguiente",
                 "Está seguro de continuar con el proceso de cambio de periodo?") != 'S')
        return;
    message_->clear();
    // Both are copied because showFilingInForce overwrites filing_ and the field of the next date.
    const Filing shown = filing_;
    const QString typed = next_->value();
    // Declared outside the two steps so that the hold on the company data lasts from one to the
    // other. It is filled inside the first, where the constructor's refusals are met by `work`,
    // and stays empty when the constructor throws.
    std::optional<PeriodChange> steps;
    const bool done =
        work([&] { steps.emplace(tables(), shown, Date::parse(toText(typed)).value_or(Date())).pinictab(); }) &&
        work([&] { steps->pactpara(); }, false);
    say({});
    showFilingInForce();
    // An unchanged filing means the first write of pactpara didn't happen, so the typed date is
    // put back for another try. A changed one without success means that deleting failed. With
    // `steps` empty, the period was changed elsewhere and neither message would be true.
    if (filing_ == shown)
        next_->setValue(typed);
    else if (done)
        message_->setText("Se completó el proceso de cambio de periodo");
    else if (steps)
        message_->setText("El período cambió, pero quedan datos sin eliminar");
    close_->setFocus();
}

} // namespace

// Blocks until the window closes. The date returned is the one last shown, also when nothing was
// changed.
Date wcambper(Window &opener)
{
    PeriodWindow window(opener);
    window.exec();
    return window.reportDate();
}

void wtablas(Window &opener, const Filing &filing)
{
    Tables &tables = opener.tables();
    // The functions of the grid refer to the locals and parameters here, which is why it is run
    // modally and ends before they do. What the user confirms goes to pactconf, which reads the
    // stored rows again before writing.
    const TypedGrid grid{
        .title = "Configuración de las tablas del sistema en el cambio de período",
        .help = 262234,
        .rows = [&] { return periodSettings(tables, filing); },
        .store = [&](const auto &settings) { pactconf(tables, settings); },
        .columns = {{nameColumn(" Descripción de los datos ", tables, TABLAS::tabdes, {TABLAS1::tabnom})},
                    typedColumn(" Eliminar datos al cambiar de trimestre (S/N) ", TABLAS1::tabzap, true)},
        .commands = {{"&Confirmar", &TypedWindow::confirm}},
        .refreshStores = false,
        .close = "C&errar",
    };
    TypedWindow(opener, grid).runModal();
}
