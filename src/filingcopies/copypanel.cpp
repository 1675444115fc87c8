/*
 * Builds a strip of ten cells and runs a task behind it, with showShare filling the cells as the
 * task reports its progress.
 */
#include "filingcopies/copypanel.h"

#include "screen/messages.h"

#include <QBoxLayout>
#include <QFrame>
#include <QTimer>

CopyPanel::CopyPanel(Window &opener, const QString &title, int help) : Window(Kind::Panel, opener.tables(), &opener)
{
    setTopic(title, help);
    auto *frame = new QFrame(this);
    frame->setFrameShape(QFrame::StyledPanel);
    auto *strip = new QHBoxLayout(frame);
    strip->setContentsMargins(4, 4, 4, 4);
    strip->setSpacing(3);
    for (int i = 0; i < 10; ++i) {
        QWidget *cell = cells_.emplace_back(new QWidget(frame));
        cell->setMinimumSize(40, 22);
        // The colour stays invisible until showShare turns on the cell's background.
        cell->setPalette(QColor(0, 0, 128));
        strip->addWidget(cell);
    }
    body()->addWidget(frame);
    showStatusLine();
}

void CopyPanel::showDuring(const std::function<void()> &run)
{
    // The timer fires once exec() has started the event loop, so the panel is open before run
    // begins. exec() also keeps the captured run alive.
    QTimer::singleShot(0, this, [&] {
        guarded(this, run);
        accept();
    });
    exec();
}

void CopyPanel::showShare(double done)
{
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        // At 0.35 the value 3.5 exceeds 0 to 3, so four cells fill.
        cells_[i]->setAutoFillBackground(done * double(cells_.size()) > double(i));
        cells_[i]->update();
    }
}
