// The window of the set-up program.
#include "setup/window.h"

#include "screen/messages.h"
#include "setup/setup.h"

#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QVBoxLayout>

namespace {

constexpr char dateLabel[] = "Fecha de la información";
constexpr char ready[] = "El Dovant está listo para ser utilizado. La primera información que debe ingresar en el "
                         "mismo son los datos de la empresa, especialmente las ramas autorizadas";

// A captioned frame with one line for each input; the inputs of all frames stand in one column.
void addGroup(QVBoxLayout *body, const QString &caption, const std::vector<std::pair<QString, QWidget *>> &inputs)
{
    auto *box = new QGroupBox(caption);
    auto *layout = new QFormLayout(box);
    layout->setContentsMargins(14, 12, 14, 14);
    layout->setHorizontalSpacing(12);
    layout->setVerticalSpacing(8);
    for (const auto &[text, input] : inputs) {
        auto *label = new QLabel(text);
        label->setMinimumWidth(label->fontMetrics().horizontalAdvance(dateLabel));
        layout->addRow(label, input);
    }
    body->addWidget(box);
}

} // namespace

SetupWindow::SetupWindow(const std::filesystem::path &folder) : Window(Kind::Panel, folder, nullptr)
{
    setTopic("Iniciar instalación DOVANT", 262464);
    setWindowFlags(Qt::Window);
    entityType_ = new Choice({.choices = {{"A", "Aseguradora"}, {"M", "Mutua"}}}, this);
    company_ = new Choice({}, this);
    company_->setMinimumContentsLength(48);
    reportDate_ = new Entry(Mask::day(), this);
    addGroup(body(), " Elegir Empresa ", {{"Tipo de entidad", entityType_}, {"Empresa", company_}});
    addGroup(body(), " Indicar fecha ", {{dateLabel, reportDate_}});
    body()->addStretch(1);
    addButton("&Confirmar", [this] { confirm(); });
    addButton("C&errar", [this] { reject(); });
    addHelpButton();
    showStatusLine();
    connect(entityType_, &QComboBox::currentIndexChanged, this, [this] { fillCompanies(); });
}

void SetupWindow::prepare()
{
    indices(*this); // a table that failed has been named; the companies may be readable all the same
    fillCompanies();
    company_->insertItem(0, ""); // at the opening, the list begins with the blank entry that is chosen
    company_->setCurrentIndex(0);
    entityType_->setFocus();
}

// None is chosen afterwards: a change of type must leave no company of the other type behind.
void SetupWindow::fillCompanies()
{
    std::vector<std::pair<QString, QString>> companies;
    work([&] {
        for (const auto &row : tables().rows(EMPRESAS::iempresa, toText(entityType_->value())))
            companies.emplace_back(fromText(row[EMPRESAS::EmpCod]), fromText(row[EMPRESAS::empnomlar]));
    });
    company_->setChoices(companies);
    company_->setCurrentIndex(-1);
    tables().close(); // an idle window leaves the tables to those who need one alone
}

void SetupWindow::confirm()
{
    const auto refuse = [this](QWidget *input, const QString &reason) {
        tell(this, reason);
        input->setFocus();
    };
    if (company_->value().isEmpty())
        return refuse(company_, "Debe elegir una empresa");
    if (!reportDate_->problem().isEmpty()) {
        refuse(reportDate_, reportDate_->problem());
        return reportDate_->selectAll(); // to be typed over
    }
    if (reportDate_->value().isEmpty())
        return refuse(reportDate_, "Debe indicar la fecha de la información");
    reportDate_->setValue(reportDate_->value()); // shows how it was understood
    const Filing filing{toText(entityType_->value()), toText(company_->value()),
                        *Date::parse(toText(reportDate_->value())), 0};
    const bool created = work([&] { piniciar(tables(), filing); });
    tables().close();
    if (created)
        inform(this, ready);
}
