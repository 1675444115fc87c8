// The face of the main window.
#include "appshell/desk.h"

#include "screen/input.h"
#include "tables/wholefile.h"

#include <QGridLayout>
#include <QLabel>
#include <QPainter>

namespace {

// The picture is the same on every desktop, and so are the colours of what is written on it.
constexpr QRgb strong = 0xffffff, soft = 0xb9d0ea;
constexpr QSize emblemRoom(240, 96);

// Its size is a multiple of the desktop's usual one.
QLabel *label(const QString &text, double size, QRgb colour, QFont::Weight weight = QFont::Normal)
{
    auto *label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    QPalette colours;
    colours.setColor(QPalette::WindowText, colour);
    label->setPalette(colours);
    QFont font = label->font();
    font.setPointSizeF(font.pointSizeF() * size);
    font.setWeight(weight);
    label->setFont(font);
    return label;
}

QWidget *column(std::initializer_list<QWidget *> widgets, int spacing)
{
    auto *column = new QWidget;
    auto *layout = new QVBoxLayout(column);
    layout->setContentsMargins({});
    layout->setSpacing(spacing);
    for (QWidget *widget : widgets)
        layout->addWidget(widget);
    return column;
}

QLabel *emblem(const std::filesystem::path &folder, qreal pixelRatio)
{
    auto *label = new QLabel;
    if (QPixmap picture;
        picture.loadFromData(QByteArray::fromStdString(contentsOf(folder, "logotmv50fondogris.JPG")))) {
        picture = picture.scaled(emblemRoom * pixelRatio, Qt::KeepAspectRatio, Qt::SmoothTransformation);
        picture.setDevicePixelRatio(pixelRatio);
        label->setPixmap(picture);
    }
    return label;
}

} // namespace

Desk::Desk(const std::filesystem::path &folder, QWidget *parent) : QWidget(parent)
{
    company_ = label("", 2.7, strong, QFont::DemiBold);
    reportDate_ = label("", 2.1, strong);
    filing_ = column({column({label("Empresa:", 1.1, soft), company_}, 0),
                      column({label("Información al:", 1.1, soft), reportDate_}, 0)},
                     22);
    heading_ = label("", 2.1, strong, QFont::DemiBold);
    text_ = label("", 1.15, strong);
    advice_ = column({heading_, text_}, 12);

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(56, 36, 40, 36);
    grid->addWidget(label(programTitle, 1.1, soft, QFont::DemiBold), 0, 0);
    grid->addWidget(emblem(folder, devicePixelRatioF()), 0, 1, 3, 1, Qt::AlignTop | Qt::AlignRight);
    grid->addWidget(column({filing_, advice_}, 0), 2, 0);
    grid->setColumnStretch(0, 3);
    grid->setColumnStretch(1, 2);
    grid->setRowStretch(1, 1);
    grid->setRowStretch(3, 4);
    filing_->hide();
    advice_->hide();
    setMinimumSize(760, 380);
    setFocusPolicy(Qt::StrongFocus); // something must have the keys, or the menu bar keeps them
}

void Desk::showFiling(const Session &session)
{
    company_->setText(fromText(session.company));
    reportDate_->setText(fromText(session.filing.reportDate.shown()));
    advice_->hide();
    filing_->show();
}

void Desk::showAdvice(const QString &heading, const QString &text)
{
    heading_->setText(heading);
    text_->setText(text);
    filing_->hide();
    advice_->show();
}

// The picture fills the desk. What is too much of it is lost at the top or on the left, where it is only sky.
void Desk::paintEvent(QPaintEvent *)
{
    QRect frame(QPoint(), picture_.defaultSize().scaled(size(), Qt::KeepAspectRatioByExpanding));
    frame.moveBottomRight(rect().bottomRight());
    QPainter painter(this);
    picture_.render(&painter, frame);
}
