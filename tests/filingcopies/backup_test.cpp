// The backup as its user meets it.
#include "filingcopies/filingcopies.h"

#include "example/example.h"
#include "refdata/refdata.h"
#include "screen/desk.h"

#include <QFileDialog>

namespace {

class Backup : public AtDesk
{
protected:
    Boxes into(const std::filesystem::path &destination)
    {
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, [&] {
            if (auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget())) {
                dialog->setDirectory(destination.c_str());
                static_cast<QDialog *>(dialog)->accept();
            }
        });
        look.start();
        wrespald(desk, *filingInForce(tables));
        return told();
    }
};

TEST_F(Backup, CarriesFreshResultsAndIsCalledFinishedOnlyWhenItIs)
{
    makeExample(folder);
    clear<CAPMIN>(tables);
    clear<III2>(tables);
    EXPECT_EQ(into(folder), Boxes{"Elija una carpeta que no sea la de trabajo"});

    std::filesystem::create_directory(folder / "copy");
    const Boxes boxes = into(folder / "copy");
    ASSERT_EQ(boxes.size(), 2u); // no document is missing
    EXPECT_TRUE(boxes.front().starts_with("Capital Mínimo calculado = "));
    EXPECT_EQ(boxes.back(), "El proceso de copia ha finalizado                \n" + (folder / "copy").string());
    Tables copied(folder / "copy");
    EXPECT_TRUE(copied.rows(KeyStart({CAPMIN::definition, 0})).first());
    EXPECT_TRUE(copied.rows(KeyStart({III2::definition, 0})).first());

    std::filesystem::remove(folder / "TRANSFER.fpt");
    EXPECT_EQ(into(folder / "copy").back(), "Error al copiar TRANSFER.fpt: el archivo no existe");
}

} // namespace
