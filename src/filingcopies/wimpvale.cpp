// The window in which a workbook of foreign securities is named, checked and loaded.
#include "filingcopies/imports.h"

#include "screen/button.h"
#include "screen/input.h"
#include "screen/messages.h"
#include "screen/window.h"

#include <QFileDialog>
#include <QLabel>
#include <QListWidget>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Confirming takes two passes over the workbook, rvalvale() to check and pimpexcv() to load. Both
// answer with a list of faults, and an empty list means success.
class ImportWindow : public Window
{
public:
    ImportWindow(Window &opener, Filing filing) : Window(Kind::Panel, opener.tables(), &opener), filing_(filing)
    {
        setTopic("Importar Valores Extranjeros", 262470);
        QPushButton *pick = makeButton(this, {}, [this] { chooseField(); });
        pick->setIcon(style()->standardIcon(QStyle::SP_DirOpenIcon));
        pick->setToolTip("Seleccionar archivo");
        pick->setAccessibleName(pick->toolTip());
        auto *line = new QHBoxLayout;
        line->addWidget(file_, 1);
        line->addWidget(pick);
        body()->addWidget(new QLabel("Ingrese el nombre del archivo a importar:", this));
        body()->addLayout(line);
        body()->addWidget(new QLabel(
            "Atención: Una vez validada la información del archivo excel, el sistema eliminará los datos existentes\n"
            "de valores extranjeros de la base e importará los datos del excel. ¿Desea continuar?",
            this));
        faults_->setWordWrap(true);
        faults_->setMinimumHeight(fontMetrics().height() * 9);
        // The list stays hidden until a confirmation finds faults; until then the alignment below
        // keeps the other controls at the top.
        faults_->hide();
        body()->addWidget(faults_, 1);
        body()->setAlignment(Qt::AlignTop);
        addButton("&Confirmar", [this] { confirm(); });
        addButton("C&errar", [this] { reject(); });
        // The event does the same as the button beside the field.
        addEvent({"SELFILE", [this] { chooseField(); }});
        showStatusLine();
        file_->setFocus();
    }

    void chooseField() override
    {
        QFileDialog dialog(this, "Seleccionar archivo", QDir::homePath(), "Planillas (*.xls *.xlsx *.XLS *.XLSX)");
        dialog.setFileMode(QFileDialog::ExistingFile);
        dialog.setLabelText(QFileDialog::FileName, "Archivo:");
        // Cancelling the dialog empties the field, even if a name stood there before.
        file_->setText(dialog.exec() == Accepted ? dialog.selectedFiles().value(0) : QString());
        file_->setFocus();
    }

    // The faults stay in sight while the user mends the workbook.
    void confirm() override
    {
        // Joining leaves an absolute path as it is and puts a bare name into the tables' folder:
        // "a.xls" is looked for beside the tables.
        const std::filesystem::path file = tables().folder() / toText(file_->text().trimmed());
        // The list starts with the fault for a blank field. With no name the check is skipped,
        // this entry stays, and so the loading is skipped too. With a name, the check's own list
        // replaces it.
        std::vector<std::string> faults{"Indique el nombre del archivo"};
        faults_->clear();
        if (!file_->text().trimmed().isEmpty() && !work([&] { faults = rvalvale(tables(), filing_, file); }))
            return;
        // Loads only when the check found nothing. The loading may return faults of its own, which
        // are then shown in the same way.
        if (faults.empty() && !work([&] { faults = pimpexcv(tables(), filing_, file); }, false))
            return;
        // Reached only if the calls went through. When one fails, the function has returned with
        // the list already cleared.
        for (const std::string &fault : faults)
            faults_->addItem(fromText(fault));
        if (faults.empty())
            return inform(this, "La información ha sido importada con éxito");
        faults_->show();
        tell(this, "Debe corregir los errores para poder importar la información");
    }

private:
    const Filing filing_;
    // These initialisers run before the constructor's body, which can therefore lay the widgets
    // out at once.
    QLineEdit *file_ = new QLineEdit(this); // of any length: a path is used as it was picked
    QListWidget *faults_ = new QListWidget(this);
};

} // namespace

void wimpvale(Window &opener, const Filing &filing)
{
    ImportWindow(opener, filing).exec();
}
