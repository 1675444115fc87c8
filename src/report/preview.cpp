// The preview window with its view of the pages, and the questions before printing and saving.
#include "report/preview.h"

#include "screen/input.h"
#include "screen/messages.h"
#include "screen/screenprogress.h"
#include "tables/text.h"

#include <QApplication>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPaintEvent>
#include <QPainter>
#include <QPrinterInfo>
#include <QPushButton>
#include <QScreen>
#include <QScrollBar>
#include <QShortcut>
#include <QSpinBox>
#include <QStandardPaths>
#include <QWheelEvent>

namespace {

constexpr int gap = 14; // around the pages

struct Scale
{
    const char *caption;
    double value;
};
// The order is that of the entries in the box, whose index picks the value. From firstNumber on
// the values must rise, or zoom() wouldn't find the nearest.
constexpr Scale scales[] = {{"Ancho de la ventana", PageView::fitWidth},
                            {"Página entera", PageView::fitPage},
                            {"50 %", 0.5},
                            {"75 %", 0.75},
                            {"100 %", 1},
                            {"125 %", 1.25},
                            {"150 %", 1.5},
                            {"200 %", 2},
                            {"300 %", 3}};
constexpr int firstNumber = 2;

} // namespace

// The document is only referred to, so it must outlive the view. It needs at least one page, as
// page() clamps to the range from 1 to their number.
PageView::PageView(const Document &document, QWidget *parent) : QAbstractScrollArea(parent), document_(document)
{
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn); // its coming and going would change the scale
    viewport()->setBackgroundRole(QPalette::Mid);
    viewport()->setAutoFillBackground(true);
    setFocusPolicy(Qt::StrongFocus);
}

double PageView::scale() const
{
    // A gap is left on each side: a viewport 822 wide has 794 for the page, which makes the scale
    // of an upright sheet exactly 1.
    const double width = double(viewport()->width() - 2 * gap) / document_.width();
    const double height = double(viewport()->height() - 2 * gap) / document_.height();
    const double scale = scale_ == fitWidth ? width : scale_ == fitPage ? std::min(width, height) : scale_;
    // In a tiny window the room falls to nothing or below; the lower bound keeps pitch(), by which
    // others divide, well above zero.
    return std::max(0.1, scale);
}

QSize PageView::pageSize() const
{
    return {qRound(document_.width() * scale()), qRound(document_.height() * scale())};
}

int PageView::pitch() const
{
    return pageSize().height() + gap;
}

void PageView::setScale(double scale)
{
    // The place is kept as a count of pages, taken before scale_ changes. At half size the pitch
    // of upright pages is 576, so 1152 is two pages down; at full size, with 1137, that becomes
    // 2274.
    const double place = double(verticalScrollBar()->value()) / pitch();
    scale_ = scale;
    // This must come before setValue(), which would otherwise be held within the old range.
    layOut();
    verticalScrollBar()->setValue(qRound(place * pitch()));
    horizontalScrollBar()->setValue(horizontalScrollBar()->maximum() / 2);
}

void PageView::goTo(int page)
{
    // The bar holds the value within its range, so callers may pass a page before the first or
    // after the last.
    verticalScrollBar()->setValue((page - 1) * pitch());
}

int PageView::page() const
{
    // The page in the middle of the window counts. With a pitch of 1137 and a window 800 high,
    // page 2 begins at a value of 737. When the window is higher than a pitch, half a pitch is
    // taken instead, so that the page which goTo() brought to the top is the one reported.
    const int middle = verticalScrollBar()->value() + std::min(viewport()->height(), pitch()) / 2;
    return std::clamp(middle / pitch() + 1, 1, int(document_.pages.size()));
}

void PageView::layOut()
{
    const QSize room = viewport()->size();
    const int lastTop = int(document_.pages.size() - 1) * pitch(); // every page can come to the top
    // Beyond the last page's top there is room to scroll to its lower edge and the gap: three
    // pages with a pitch of 1137 in a window 800 high give 2274 + 351 = 2625.
    verticalScrollBar()->setRange(0, lastTop + std::max(0, pitch() + gap - room.height()));
    verticalScrollBar()->setPageStep(room.height());
    verticalScrollBar()->setSingleStep(40);
    // When the page is narrower than the window the upper end is negative, and the bar then takes
    // 0 for both.
    horizontalScrollBar()->setRange(0, pageSize().width() + 2 * gap - room.width());
    horizontalScrollBar()->setPageStep(room.width());
    horizontalScrollBar()->setSingleStep(40);
    viewport()->update();
}

void PageView::resizeEvent(QResizeEvent *)
{
    // Even with scale_ unchanged the ranges depend on the window's size, and the two fitting
    // scales change with it.
    setScale(scale_);
}

void PageView::wheelEvent(QWheelEvent *event)
{
    if (event->modifiers() & Qt::ControlModifier)
        event->ignore(); // the window's
    else
        QAbstractScrollArea::wheelEvent(event);
}

void PageView::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    const QSize size = pageSize();
    const int left = std::max(gap, (viewport()->width() - size.width()) / 2) - horizontalScrollBar()->value();
    for (std::size_t i = 0; i < document_.pages.size(); ++i) {
        const QRect sheet(QPoint(left, gap + int(i) * pitch() - verticalScrollBar()->value()), size);
        if (!sheet.intersects(event->rect()))
            continue;
        painter.fillRect(sheet.translated(2, 2), palette().dark());
        painter.fillRect(sheet, Qt::white);
        painter.save();
        painter.setClipRect(sheet);
        painter.translate(sheet.topLeft());
        // From here one unit is 1/96 inch and the origin is the sheet's corner, as paint()
        // demands.
        painter.scale(scale(), scale());
        ::paint(document_.pages[i], painter);
        painter.restore();
    }
}

PreviewWindow::PreviewWindow(const Document &document, std::filesystem::path folder, QWidget *parent)
    : QDialog(parent), document_(document), folder_(std::move(folder)), view_(new PageView(document, this)),
      page_(new QSpinBox(this)), scale_(new QComboBox(this))
{
    setWindowTitle(QString::fromStdString(document.name));
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    const QSize room = screen()->availableSize();
    resize(std::min(room.width() - 40, document.landscape ? 1180 : 900), room.height() * 9 / 10);

    const int pages = int(document.pages.size());
    page_->setRange(1, pages);
    page_->setSuffix(" de " + QString::number(pages));
    page_->setKeyboardTracking(false); // a number counts once it is typed whole
    connect(page_, &QSpinBox::valueChanged, view_, [this](int page) { view_->goTo(page); });
    // Scrolling updates the number with its signals blocked. Otherwise the change would call
    // goTo() and snap the view to the top of the page while the user scrolls.
    connect(view_->verticalScrollBar(), &QScrollBar::valueChanged, page_, [this] {
        const QSignalBlocker quiet(page_);
        page_->setValue(view_->page());
    });
    // Filled before it is connected, since the first entry becomes the current one and would set
    // off setScale(). The view starts with fitWidth, which is that entry.
    for (const auto &scale : scales)
        scale_->addItem(scale.caption);
    connect(scale_, &QComboBox::currentIndexChanged, view_,
            [this](int chosen) { view_->setScale(scales[chosen].value); });

    auto *buttons = new QHBoxLayout;
    buttons->setSpacing(8);
    const auto add = [&](const QString &caption, QWidget *input) {
        auto *label = new QLabel(caption, this);
        label->setBuddy(input);
        label->setMinimumWidth(label->sizeHint().width() + 3); // a marked letter widens the text a little
        buttons->addWidget(label);
        buttons->addWidget(input);
    };
    page_->setToolTip("Ctrl+RePág, Ctrl+AvPág");
    scale_->setToolTip("+, -");
    add("&Página", page_);
    add("&Tamaño", scale_);
    buttons->addStretch(1);
    const auto addButton = [&](const QString &caption, auto run) {
        auto *button = new QPushButton(caption, this);
        // Else Enter in the page field would press one of the buttons.
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, run);
        buttons->addWidget(button);
    };
    addButton("&Imprimir...", &PreviewWindow::print);
    addButton("&Guardar PDF...", &PreviewWindow::save);
    addButton("C&errar", &PreviewWindow::reject);

    auto *frame = new QVBoxLayout(this);
    frame->setContentsMargins(0, 0, 0, 0);
    frame->setSpacing(0);
    frame->addWidget(view_, 1);
    buttons->setContentsMargins(16, 10, 16, 12);
    frame->addLayout(buttons);
    view_->setFrameShape(QFrame::NoFrame);
    // So the arrow and page keys scroll from the start.
    view_->setFocus();
    addKeys();
}

void PreviewWindow::addKeys()
{
    const auto on = [this](const QKeySequence &keys, auto run) {
        connect(new QShortcut(keys, this), &QShortcut::activated, this, run);
    };
    on(Qt::Key_Home, [this] { view_->goTo(1); });
    on(Qt::Key_End, [this] { view_->goTo(page_->maximum()); });
    on(Qt::CTRL | Qt::Key_Home, [this] { view_->goTo(1); });
    on(Qt::CTRL | Qt::Key_End, [this] { view_->goTo(page_->maximum()); });
    on(Qt::CTRL | Qt::Key_PageUp, [this] { view_->goTo(view_->page() - 1); });
    on(Qt::CTRL | Qt::Key_PageDown, [this] { view_->goTo(view_->page() + 1); });
    on(Qt::Key_Plus, [this] { zoom(1); });
    on(Qt::Key_Minus, [this] { zoom(-1); });
    on(Qt::CTRL | Qt::Key_P, [this] { print(); });
    on(Qt::CTRL | Qt::Key_G, [this] { save(); });
}

void PreviewWindow::wheelEvent(QWheelEvent *event)
{
    if (event->modifiers() & Qt::ControlModifier && event->angleDelta().y() != 0)
        zoom(event->angleDelta().y() > 0 ? 1 : -1);
}

// To the next larger or smaller of the fixed scales.
void PreviewWindow::zoom(int step)
{
    // The scale in effect counts, not the entry chosen, so this also works from the fitting ones:
    // at 0.87 larger gives 1 and smaller 0.75. Larger searches up from the smallest, smaller down
    // from the largest, so the first hit is the nearest. The one percent keeps a scale that is all
    // but equal from being taken as a step.
    const double now = view_->scale();
    int chosen = step > 0 ? firstNumber : scale_->count() - 1;
    while (chosen >= firstNumber && chosen < scale_->count() &&
           (step > 0 ? scales[chosen].value < now * 1.01 : scales[chosen].value > now * 0.99))
        chosen += step;
    if (chosen >= firstNumber && chosen < scale_->count())
        scale_->setCurrentIndex(chosen);
}

void PreviewWindow::print()
{
    if (QPrinterInfo::availablePrinterNames().isEmpty())
        return tell(this, "No hay ninguna impresora instalada. El documento se puede guardar como PDF.");
    PrintDialog dialog(int(document_.pages.size()), fromText(printerFor(document_.previewForm, folder_)), this);
    if (dialog.exec() != QDialog::Accepted)
        return;
    try {
        printOn(dialog.printer(), document_, dialog.first(), dialog.last(), dialog.copies());
    } catch (const OutputError &error) {
        tell(this, error.what());
    }
}

void PreviewWindow::save()
{
    // Cancelled is dropped, as giving no name only means going back to the window.
    try {
        FileOutput(this).print(document_);
    } catch (const OutputError &error) {
        tell(this, error.what());
    } catch (const Cancelled &) {
    }
}

void FileOutput::print(const Document &document)
{
    const ScreenProgress::Pause pause;
    const QDir documents(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation));
    const QDir folder = documents.exists() ? documents : QDir::home();
    QString file = folder.filePath(fromText(fileNameOf(document.file)) + ".pdf");
    do { // the dialog would ask for the name as typed, which may still lack its ending
        file = QFileDialog::getSaveFileName(parent_, "Guardar como PDF", file, "PDF (*.pdf)", nullptr,
                                            QFileDialog::DontConfirmOverwrite);
        if (file.isEmpty())
            throw Cancelled();
        // Done before the check for an existing file, so that it sees the name really written:
        // "balance" becomes "balance.pdf", while "BALANCE.PDF" stays. After a refusal the dialog
        // opens again with this name.
        if (!file.endsWith(".pdf", Qt::CaseInsensitive))
            file += ".pdf";
    } while (QFileInfo::exists(file) && !ask(parent_, QFileInfo(file).fileName() + " ya existe. Desea reemplazarlo?"));
    writePdf(document, toText(file));
}

PrintDialog::PrintDialog(int pages, const QString &usualPrinter, QWidget *parent)
    : QDialog(parent), printer_(new QComboBox(this)), first_(new QSpinBox(this)), last_(new QSpinBox(this)),
      copies_(new QSpinBox(this)), pages_(pages)
{
    setWindowTitle("Imprimir");
    printer_->addItems(QPrinterInfo::availablePrinterNames());
    // The later one wins if it is in the list; a name that isn't found leaves the choice as it
    // was.
    for (const QString &proposed : {QPrinterInfo::defaultPrinterName(), usualPrinter})
        if (const int place = printer_->findText(proposed); place >= 0)
            printer_->setCurrentIndex(place);
    for (QSpinBox *number : {first_, last_, copies_})
        number->setRange(1, 9999); // of a smaller range the toolkit would drop digits
    // Set after the range, as a spin box by itself stops at 99. The other two stand at 1, the
    // range's lowest.
    last_->setValue(pages);

    auto *lines = new QFormLayout(this);
    lines->setContentsMargins(16, 14, 16, 12);
    printer_->setMinimumWidth(220);
    lines->addRow("&Impresora", printer_);
    lines->addRow("&Desde la página", first_);
    lines->addRow("&Hasta la página", last_);
    lines->addRow("C&opias", copies_);
    auto *buttons = new QDialogButtonBox(this);
    buttons->addButton("Imprimir", QDialogButtonBox::AcceptRole);
    buttons->addButton("Cancelar", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    lines->addRow(buttons);
}

void PrintDialog::accept()
{
    // last() is already held to the number of pages, so of 5 pages 1 to 20 passes and 7 to 9 is
    // refused. Without the call to QDialog::accept() the dialog stays open.
    if (first() <= last())
        return QDialog::accept();
    tell(this, "La última página no puede ser anterior a la primera.");
    last_->setFocus();
    last_->selectAll();
}

// Enter goes on to the next field, and behind the last one to the button.
void PrintDialog::keyPressEvent(QKeyEvent *event)
{
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (enter && qobject_cast<QPushButton *>(focusWidget()) == nullptr)
        focusNextChild();
    else
        QDialog::keyPressEvent(event);
}

QString PrintDialog::printer() const
{
    return printer_->currentText();
}
int PrintDialog::first() const
{
    return first_->value();
}
int PrintDialog::last() const
{
    return std::min(last_->value(), pages_);
}
int PrintDialog::copies() const
{
    return copies_->value();
}

void PreviewOutput::print(const Document &document)
{
    const ScreenProgress::Pause pause; // the run that drew the pages is over, the keys are the user's
    // exec() returns when the window is closed, so the reference to the document holds for as long
    // as the window needs it.
    PreviewWindow(document, folder_, parent_ != nullptr ? parent_ : QApplication::activeWindow()).exec();
}
