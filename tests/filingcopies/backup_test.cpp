// The backup as its user meets it.
#include "filingcopies/filingcopies.h"

#include "example/example.h"
#include "refdata/refdata.h"
#include "screen/desk.h"

#include <QFileDialog>
#include <QFileSystemModel>
#include <QLineEdit>
#include <QListView>

namespace {

// Drives the backup through its real folder dialog and judges it by the messages and by the tables
// in the copy. into() does one whole run and returns what was said, so the test can repeat it with
// a good folder, a forbidden one and a missing file.
class Backup : public AtDesk
{
protected:
    // The toolkit marks the folders that a typed path leads through, sometimes only when the path is whole.
    Boxes into(const std::filesystem::path &destination)
    {
        // The dialog is modal and holds up the caller, so the keys have to come from a timer. It
        // has no interval and fires whenever the event loop is free; rounds that find no file
        // dialog do nothing.
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
            if (dialog == nullptr)
                return;
            QApplication::setActiveWindow(dialog);
            // The names of the field and the list are those of the toolkit's own dialog; a native
            // one would not have them.
            dialog->findChild<QLineEdit *>("fileNameEdit")->setFocus();
            User::type(destination.c_str());
            const auto *list = dialog->findChild<QListView *>("listView");
            // Fixes the selection on the parent folder, so that the result does not depend on what
            // the typing happened to mark.
            list->selectionModel()->select(
                dynamic_cast<QFileSystemModel *>(list->model())->index(destination.parent_path().c_str()),
                QItemSelectionModel::ClearAndSelect);
            User::type("\n");
        });
        // Must start before wrespald(), which does not return until the dialog is closed.
        look.start();
        wrespald(desk, *filingInForce(tables));
        return told();
    }
};

TEST_F(Backup, CarriesFreshResultsAndIsCalledFinishedOnlyWhenItIs)
{
    makeExample(folder);
    // With both results removed, finding them in the copy proves that the backup worked them out
    // again.
    clear<CAPMIN>(tables);
    clear<III2>(tables);
    EXPECT_EQ(into(folder), Boxes{"Elija una carpeta que no sea la de trabajo"});

    std::filesystem::create_directory(folder / "copy");
    const Boxes boxes = into(folder / "copy");
    // One message for the capital and one for the end, nothing in between.
    ASSERT_EQ(boxes.size(), 2u); // no document is missing
    EXPECT_TRUE(boxes.front().starts_with("Capital Mínimo calculado = "));
    EXPECT_EQ(boxes.back(), "El proceso de copia ha finalizado                \n" + (folder / "copy").string());

    std::filesystem::remove(folder / "TRANSFER.fpt");
    // The run gets as far as copying, but must end with the error and not with the message of
    // success.
    EXPECT_EQ(into(folder / "copy").back(), "Error al copiar TRANSFER.fpt: el archivo no existe");
    Tables copied(folder / "copy");
    EXPECT_TRUE(copied.rows(KeyStart({CAPMIN::definition, 0})).first());
    EXPECT_TRUE(copied.rows(KeyStart({III2::definition, 0})).first());
    // The folder accepted copies twice; now that "copied" is open on it, it counts as a work
    // folder and is refused.
    EXPECT_TRUE(into(folder / "copy").front().starts_with("Elija una carpeta que no sea de trabajo"));
}

} // namespace
