// The rebuild of all indexes, with its wait box.
#include "setup/window.h"

#include "screen/screenprogress.h"
#include "setup/conversion.h"

#include <QLabel>
#include <QVBoxLayout>

bool indices(Window &opener)
{
    QDialog box(&opener, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint);
    box.setWindowTitle(opener.windowTitle());
    box.setModal(true);
    auto *layout = new QVBoxLayout(&box);
    layout->setContentsMargins(28, 22, 28, 22);
    auto *message = new QLabel(&box);
    message->setMinimumWidth(300);
    message->setAlignment(Qt::AlignCenter);
    layout->addWidget(message);
    box.show();
    const auto show = [message](const QString &text) {
        if (!text.isEmpty()) // between two tags the last text stays, so that nothing flickers
            message->setText(text);
    };
    try {
        return opener.runStep([&] {
            const ScreenProgress::Run run(&box, show, false);
            convertTables(opener.tables().folder(), ScreenProgress::instance());
            rebuildIndexes(opener.tables().folder(), ScreenProgress::instance());
        });
    } catch (const Cancelled &) { // the user has left a wait for another one
        box.hide();
        opener.command("QZ_EXIT");
        return false;
    }
}
