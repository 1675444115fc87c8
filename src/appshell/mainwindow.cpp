#include "appshell/mainwindow.h"

#include "appshell/appshell.h"
#include "screen/input.h"
#include "tables/file.h"

#include <QAction>
#include <QDateTime>
#include <QLabel>
#include <QMenuBar>
#include <QPainter>
#include <QToolBar>
#include <QVBoxLayout>
#include <algorithm>

namespace {

constexpr char firstSteps[] =
    "Esta carpeta todavía no tiene información. Abra en ella el programa \"Iniciar instalación DOVANT\" (dbsetup), "
    "elija la empresa, indique la fecha de la información y confirme. Luego vuelva aquí y presione F5.\n\n"
    "La primera información que debe ingresar son los datos de la empresa, especialmente las ramas autorizadas.";

QString qString(std::string_view text)
{
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

std::vector<QString> captionsOf(const std::vector<Command> &commands)
{
    std::vector<QString> captions;
    for (const Command &command : commands)
        captions.push_back(qString(command.caption));
    return withAccessKeys(std::move(captions));
}

// The company's own picture from the working folder, or the system's.
class Emblem : public QWidget
{
public:
    Emblem(const std::filesystem::path &folder, QWidget *parent)
        : QWidget(parent), own_(fromText(fileNamed(folder, "logotmv50fondogris.JPG").string()))
    {
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        if (own_.isNull())
            return QIcon(":/icons/fondo.svg").paint(&painter, rect());
        QRect frame(QPoint(), own_.size().scaled(size(), Qt::KeepAspectRatio));
        frame.moveCenter(rect().center());
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(frame, own_);
    }

private:
    QPixmap own_;
};

QLabel *label(const QString &text, double size, QPalette::ColorRole colour, QWidget *parent)
{
    auto *label = new QLabel(text, parent);
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setForegroundRole(colour);
    QFont font = label->font();
    font.setPointSizeF(font.pointSizeF() * size);
    label->setFont(font);
    return label;
}

} // namespace

MainWindow::MainWindow(const std::filesystem::path &folder) : Window(Kind::Main, folder, nullptr)
{
    setTopic("Modulo de Captura de Datos - DOVANT", 262230);
    setWindowFlags(Qt::Window);
    const auto captions = captionsOf(::menus());
    for (std::size_t i = 0; i < captions.size(); ++i)
        if (const auto &commands = ::menus()[i].submenu; !commands.empty())
            fill(*menus()->addMenu(captions[i]), commands);
    body()->setSpacing(0);
    addButtons();
    addDesk();
    const QString now = QDateTime::currentDateTime().toString("dd/MM/yy  hh:mm:ss");
    showMode(QString("DOVANT - v. %1     %2").arg(programVersion, now));
    resize(1000, 640);
    showSession();
}

void MainWindow::fill(QMenu &menu, const std::vector<Command> &commands)
{
    const auto captions = captionsOf(commands);
    for (std::size_t i = 0; i < commands.size(); ++i) {
        const Command &entry = commands[i];
        if (!entry.submenu.empty())
            fill(*menu.addMenu(captions[i]), entry.submenu);
        else if (entry.caption.empty())
            menu.addSeparator();
        else
            items_.emplace_back(
                menu.addAction(captions[i], this, [this, &entry] { command(qString(entry.identifier)); }), &entry);
    }
}

void MainWindow::addButtons()
{
    auto *bar = new QToolBar(this);
    bar->setIconSize({32, 32});
    for (const Button &button : ::buttons()) {
        if (button.identifier.empty())
            bar->addSeparator();
        if (button.picture.empty())
            continue;
        QAction *action = bar->addAction(QIcon(":/icons/" + qString(button.picture) + ".svg"), qString(button.tip),
                                         this, [this, &button] { command(qString(button.identifier)); });
        if (const Command *named = commandNamed(button.identifier))
            buttons_.emplace_back(action, named);
    }
    body()->addWidget(bar);
}

void MainWindow::addDesk()
{
    auto *desk = new QHBoxLayout;
    desk->setContentsMargins(56, 32, 56, 32);
    desk->setSpacing(40);
    body()->addLayout(desk, 1);
    auto *texts = new QVBoxLayout;
    desk->addLayout(texts, 3);
    auto *emblem = new Emblem(tables().folder(), this);
    emblem->setFocusPolicy(Qt::StrongFocus); // something must have the keys, or the menu bar keeps them
    emblem->setFocus();
    desk->addWidget(emblem, 2);

    filing_ = new QWidget(this);
    auto *lines = new QVBoxLayout(filing_);
    lines->setContentsMargins(0, 0, 0, 0);
    lines->setSpacing(2);
    lines->addWidget(label("Empresa:", 1, QPalette::PlaceholderText, this));
    lines->addWidget(company_ = label("", 2.2, QPalette::WindowText, this));
    lines->addSpacing(26);
    lines->addWidget(label("Información al:", 1, QPalette::PlaceholderText, this));
    lines->addWidget(reportDate_ = label("", 2.2, QPalette::WindowText, this));
    firstSteps_ = label("", 1.3, QPalette::WindowText, this);
    texts->addStretch(1);
    texts->addWidget(filing_);
    texts->addWidget(firstSteps_);
    texts->addStretch(1);
}

void MainWindow::prepare()
{
    session_.user = userName();
    const bool looked = work([this] {
        pdatemp(tables(), session_);
        session_.branches = pverrama(tables(), session_.filing);
        pactvers(tables(), session_.filing, programVersion);
    });
    firstSteps_->setText(looked ? firstSteps : "");
    for (const auto &[item, command] : items_)
        item->setVisible(command->concern.holds(session_));
    for (QMenu *menu : findChildren<QMenu *>()) // a menu stays, though nothing in it may concern the filing
        menu->menuAction()->setEnabled(std::ranges::any_of(
            menu->actions(), [](QAction *item) { return item->isVisible() && !item->isSeparator(); }));
    showSession();
}

void MainWindow::showSession()
{
    const bool exists = !session_.filing.company.empty();
    filing_->setVisible(exists);
    firstSteps_->setVisible(!exists);
    company_->setText(fromText(session_.company));
    reportDate_->setText(fromText(session_.filing.reportDate.shown()));
    for (const auto *ways : {&items_, &buttons_})
        for (const auto &[action, command] : *ways)
            action->setEnabled(command->object.on(session_.filing.reportDate).ready(session_));
    tables().close(); // an idle window leaves the tables to those who need one alone
}

bool MainWindow::command(const QString &identifier)
{
    const Command *command = commandNamed(toText(identifier));
    if (command == nullptr)
        return Window::command(identifier);
    command->object.on(session_.filing.reportDate).run(*this, session_);
    showSession();
    return true;
}

void MainWindow::refresh()
{
    if (session_.filing.company.empty())
        prepare();
}

bool MainWindow::mayClose()
{
    for (QWidget *other : QApplication::topLevelWidgets())
        if (other != this && other->isVisible() && dynamic_cast<Window *>(other) != nullptr && !other->close())
            return false;
    return true;
}
