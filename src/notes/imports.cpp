// The two imports of notes from a document: of its text, and of the document itself.
#include "notes/windows.h"

#include "notes/notes.h"
#include "office/document.h"
#include "refdata/fields.h"
#include "screen/button.h"
#include "screen/look.h"
#include "screen/messages.h"
#include "tables/file.h"

#include <QFileDialog>
#include <QGroupBox>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Asks for a document by its name.
class ImportWindow : public Window
{
protected:
    // The constructor is protected because this is only the common part: a derived window lays out
    // askName() in its body, adds its own command and then calls addLastCommands().
    ImportWindow(Window &opener, const Filing &filing, int help)
        : Window(Kind::Panel, opener.tables(), &opener), filing_(filing)
    {
        setTopic("Importar Notas desde MSWord", help);
        name_->setMinimumWidth(fontMetrics().averageCharWidth() * 64);
    }

    // The layout is returned without a parent, so the caller has to put it into another layout or
    // a widget. It places name_, of which a window has just one, so it is meant for one call.
    QLayout *askName(const QString &label)
    {
        QPushButton *button = makeButton(this, "...", [this] { chooseField(); });
        button->setToolTip("Seleccionar archivo");
        button->setAccessibleName(button->toolTip());
        button->setFixedWidth(button->sizeHint().height() * 4 / 3);
        auto *parts = new QGridLayout;
        parts->setSpacing(fieldGap);
        parts->addWidget(plainLabel(label, this), 0, 0);
        parts->addWidget(name_, 1, 0);
        parts->addWidget(button, 1, 1);
        return parts;
    }

    // Comes after the derived window's own command, so that help and close are added behind it.
    void addLastCommands()
    {
        addEvent({"SELFILE", [this] { chooseField(); }});
        addHelpButton();
        addButton("C&errar", [this] { reject(); });
        name_->setFocus();
    }

    void chooseField() override
    {
        // A cancelled dialog returns an empty name, which empties the field as well.
        name_->setText(
            QFileDialog::getOpenFileName(this, "Archivo:", QDir::homePath(), "Documentos (*.doc *.docx *.odt *.rtf)"));
        name_->setFocus();
    }

    // A name without a folder is one in the working folder. Empty when none was given, which the user is told.
    std::filesystem::path chosen()
    {
        std::filesystem::path name = toText(name_->text().trimmed());
        // The comma tells the user first and then returns the empty path, by which callers know to
        // stop.
        if (name.empty())
            return tell(this, "Debe seleccionar archivo"), name;
        // "notas" becomes "notas.doc", unless the working folder has a file called just "notas". A
        // name with an extension is left alone.
        if (!name.has_extension() && !QFileInfo(fromText(tables().folder() / name)).isFile())
            name += ".doc";
        // Joining the folder with an absolute path yields that path unchanged, so files chosen in
        // the dialog stay where they are, while a relative path starts at the working folder.
        return name.has_parent_path() ? tables().folder() / name : fileNamed(tables().folder(), name.string());
    }

    const Filing filing_;

private:
    QLineEdit *name_ = new QLineEdit(this);
};

constexpr char noSuchFile[] = "Archivo no existe";

class TextImport : public ImportWindow
{
public:
    TextImport(Window &opener, const Filing &filing) : ImportWindow(opener, filing, 262357)
    {
        body()->addLayout(askName("Ingrese el nombre del archivo a importar"));
        addButton("&Confirmar", [this] { confirm(); });
        addLastCommands();
    }

    void confirm() override
    {
        const std::filesystem::path file = chosen();
        if (file.empty())
            return;
        // The window stays open here, so that the name can be corrected.
        if (!QFileInfo::exists(fromText(file)))
            return tell(this, noSuchFile);
        // Only NoDocument gets this other wording; whatever else the conversion or pactnota throws
        // passes through to work() as it is.
        const auto import = [&] {
            try {
                pactnota(tables(), filing_, TextDocument(file, tables().progress()).text());
            } catch (const NoDocument &) {
                throw std::runtime_error("Error          1 al leer el documento Word");
            }
        };
        if (work(import))
            inform(this, "Archivo importado con éxito");
        // Reached after success and failure alike: once the import was tried, the window closes.
        reject();
    }
};

class DocumentImport : public ImportWindow
{
public:
    DocumentImport(Window &opener, const Filing &filing) : ImportWindow(opener, filing, 262425)
    {
        body()->addLayout(layOut(filingHeading(tables(), filing), this));
        auto *frame = new QGroupBox(" Importar archivo de Microsoft Word ", this);
        frame->setLayout(askName("Seleccione el nombre del archivo a importar:"));
        body()->addWidget(frame);
        addButton("&Importar", [this] { import(); })->setDefault(false);
        addEvent({"IMPORTAR", [this] { import(); }});
        addLastCommands();
    }

private:
    void import()
    {
        const std::filesystem::path file = chosen();
        if (file.empty())
            return;
        // Only a successful import returns early and leaves the window open; a missing file or a
        // failed import goes on to reject() and closes it.
        if (!QFileInfo::exists(fromText(file)))
            tell(this, noSuchFile);
        else if (work([&] { importNotes(tables(), filing_, file); }))
            return inform(this, "Importación finalizada");
        reject();
    }
};

} // namespace

void wimpnota(Window &opener, const Filing &filing)
{
    // The window lives on the stack, so it has to be done with when exec() returns.
    TextImport(opener, filing).exec();
}

void wimporta(Window &opener, const Filing &filing)
{
    DocumentImport(opener, filing).exec();
}
