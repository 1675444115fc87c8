// Validating, and the list of what was found.
#include "validation/windows.h"

#include "company/company.h"
#include "refdata/refdata.h"
#include "report/report.h"
#include "screen/list.h"
#include "screen/messages.h"

#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Starts validations from a window and shows what they stored. The findings travel through the
// ERRORES table: a run writes them, list looks for the filing and the current user, and either
// wmostrar opens or the caller's own answer for an empty result is given. Each stage goes on only
// when the one before it reports success.
constexpr char nothingFound[] = "No hay errores de validación";

// Lists the findings that are stored. `none` tells the user when there aren't any.
void list(Window &window, const Filing &filing, const std::function<void()> &none)
{
    bool any = false;
    // When the lookup itself fails, neither branch runs, so a failure isn't mistaken for a balance
    // without errors.
    if (window.work([&] { any = window.tables().find(ERRORES::ierrores, filing, userName()).has_value(); }))
        any ? wmostrar(window, filing) : none();
}

// Validates, and says so when the user cancels it. Whether it came to its end.
bool runValidation(Window &window, const Filing &filing, bool query)
try {
    const bool done = window.runStep([&] { pvalidar(window.tables(), filing, userName(), query); });
    window.say({});
    return done;
} catch (const Cancelled &) {
    tell(&window, "Validación cancelada por el usuario");
    return false;
}

class ValidationWindow : public Window
{
public:
    explicit ValidationWindow(Window &opener) : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Validacion", 262246);
        line_ = new QLabel("EFECTUANDO VALIDACIONES....", this);
        line_->setObjectName("line");
        line_->setMinimumWidth(380);
        body()->addWidget(line_);
        addButton("C&errar", [this] { reject(); })->setFocus();
    }

    void setLine(const QString &text) { line_->setText(text); }

private:
    // A child of the window, which deletes it.
    QLabel *line_;
};

} // namespace

void wvalidac(Window &opener, const Filing &filing)
{
    ValidationWindow window(opener);
    window.setModal(true);
    // show() returns at once, so the window is visible while the validation runs below. exec()
    // follows only when nothing was found, to keep the message up until the user closes it.
    window.show();
    if (runValidation(window, filing, false))
        list(window, filing, [&] {
            window.setLine(nothingFound);
            window.exec();
        });
}

void validate(Window &window, const Filing &filing, bool query)
{
    if (runValidation(window, filing, query))
        pmostrar(window, filing);
}

void validateWith(Window &window, const Filing &filing, const std::function<Findings()> &check)
{
    // check() is evaluated before pguardar is entered. If it throws, the earlier findings haven't
    // been touched.
    if (window.work([&] { pguardar(window.tables(), filing, userName(), check()); }))
        pmostrar(window, filing);
}

void pmostrar(Window &opener, const Filing &filing)
{
    list(opener, filing, [&] { inform(&opener, nothingFound); });
}

void wmostrar(Window &opener, const Filing &filing)
{
    std::string company;
    if (!opener.work([&] { company = companyName(opener.tables(), filing); }))
        return;
    // Holds its own copy of the filing, so the command doesn't depend on the caller's reference.
    const auto print = [filing](ListWindow &list) {
        PreviewOutput preview(list.tables().folder(), &list);
        list.work([&] { rerrores(list.tables(), preview, filing, userName()); });
    };
    const ListDescription findings{
        .title = "Errores de Validación",
        .help = 262208,
        .order = ERRORES::ierrores,
        .columns = {Column::of(" Errores ", ERRORES::ErrMsg)},
        .confirmCloses = false,
        .command = ListCommand{"Imprimir", print},
        .longTexts = true,
    };
    // The key limits the list to this filing and this user, the same pair by which pguardar
    // stores.
    ListWindow(opener, findings, Tables::key(ERRORES::ierrores, filing, userName()),
               {{"Empresa:", fromText(company)}, {"Fecha de la información:", fromText(filing.reportDate.shown())}})
        .exec();
}
