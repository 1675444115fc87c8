// The way to the notes document.
#include "notes/windows.h"

#include "notes/notes.h"
#include "office/document.h"
#include "refdata/fields.h"
#include "screen/button.h"
#include "screen/look.h"

#include <QGroupBox>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Shows the name of the notes document and opens it on request. The window doesn't follow what
// happens to the document afterwards.
class NotesWindow : public Window
{
public:
    NotesWindow(Window &opener, const Filing &filing) : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Notas a los Estados Contables", 262424);
        body()->addLayout(layOut(filingHeading(tables(), filing), this));
        // The filing is captured by value, because the button is pressed long after the
        // constructor's reference parameter is gone.
        QPushButton *open = makeButton(this, {}, [this, filing] { openDocument(filing); });
        open->setIcon(QIcon(":/icons/nota.svg"));
        open->setIconSize({40, 40});
        open->setToolTip("Ver archivo de Notas");
        open->setAccessibleName(open->toolTip());
        auto *frame = new QGroupBox(" Ver archivo de Notas ", this);
        auto *row = new QHBoxLayout(frame);
        row->setSpacing(partGap);
        row->addWidget(open);
        // Only the name is worked out here; the document itself may not exist until the button is
        // pressed.
        row->addWidget(plainLabel(fromText(notesName(tables(), filing)), this), 1);
        body()->addWidget(frame);
        addEvent({"CERRAR", [] {}}); // the document is its user's to close: it may hold what he hasn't saved
        addHelpButton();
        addButton("C&errar", [this] { reject(); });
        open->setFocus();
    }

private:
    void openDocument(const Filing &filing)
    {
        // notesDocument() makes the document where there is none yet. A false from showDocument()
        // is turned into an exception, so that work() handles it like the other failures.
        const auto open = [&] {
            if (!showDocument(notesDocument(tables(), filing)))
                throw std::runtime_error(noWordProcessor);
        };
        // After success the window stays, and the document can be opened again.
        if (!work(open))
            reject();
    }
};

} // namespace

void wnotas(Window &opener, const Filing &filing)
{
    NotesWindow(opener, filing).exec();
}
