// The question before the balance is listed.
#include "statements/windows.h"

#include "screen/input.h"
#include "statements/statements.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>

// Nothing is read or printed until the dialog is accepted. The widgets have the dialog as their
// parent, which deletes them, so they need no cleanup here.
void rbalance(Window &opener, const Filing &filing, const std::string &chapter)
{
    QDialog dialog(&opener);
    dialog.setWindowTitle("Reporte Balance");
    auto *title = new QLineEdit(&dialog);
    title->setMaxLength(85);
    title->setMinimumWidth(420);
    auto *device = new QComboBox(&dialog);
    device->addItems({"Pantalla", "Impresora", "Archivo"});

    auto *lines = new QFormLayout(&dialog);
    lines->setContentsMargins(16, 14, 16, 12);
    lines->addRow("Título del reporte", title);
    lines->addRow("Listar por ", device);
    auto *buttons = new QDialogButtonBox(&dialog);
    buttons->addButton("Ok", QDialogButtonBox::AcceptRole);
    buttons->addButton("Cancel", QDialogButtonBox::RejectRole);
    // The box merely signals which button was pressed; these connections end the dialog with a
    // result.
    QObject::connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    lines->addRow(buttons);
    if (dialog.exec() != QDialog::Accepted)
        return;

    const auto &folder = opener.tables().folder();
    // The indexes follow the order of the entries in device. The preview serves for the first and
    // is replaced for the other two.
    std::unique_ptr<Output> output = std::make_unique<PreviewOutput>(folder, &opener);
    if (device->currentIndex() == 1)
        output = std::make_unique<PrinterOutput>(folder);
    else if (device->currentIndex() == 2)
        output = std::make_unique<FileOutput>(&opener);
    // The six-argument call goes to the overload that lists the balance, not back to this one. The
    // lambda refers to local objects, so it must have run before this function returns.
    opener.work([&] { rbalance(opener.tables(), *output, filing, chapter, toText(title->text())); });
}
