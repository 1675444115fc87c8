#include "screen/window.h"

#include "screen/button.h"
#include "screen/help.h"
#include "screen/messages.h"
#include "screen/run.h"

#include <QApplication>
#include <QComboBox>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QVBoxLayout>

// Hands the keys that all windows understand to the window before an input takes them.
class KeyRouter : public QObject
{
public:
    static void install()
    {
        static QObject *installed = nullptr;
        if (installed != qApp)
            qApp->installEventFilter(new KeyRouter(qApp));
        installed = qApp;
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress || !watched->isWidgetType())
            return false;
        auto *from = static_cast<QWidget *>(watched);
        auto *window = dynamic_cast<Window *>(from->window());
        return window != nullptr && from != window && window->key(static_cast<QKeyEvent *>(event), from);
    }

private:
    using QObject::QObject;
};

Window::Window(Kind kind, Tables &tables, QWidget *parent) : QDialog(parent), tables_(&tables)
{
    build(kind);
}

Window::Window(Kind kind, const std::filesystem::path &folder, QWidget *parent)
    : QDialog(parent), ownTables_(std::make_unique<Tables>(folder, ScreenProgress::instance())),
      tables_(ownTables_.get())
{
    build(kind);
}

Window::~Window() = default;

void Window::setTopic(const QString &title, int help)
{
    setWindowTitle(title);
    help_ = help;
}

void Window::build(Kind kind)
{
    KeyRouter::install();
    setWindowFlag(Qt::WindowContextHelpButtonHint, false);

    auto *frame = new QVBoxLayout(this);
    frame->setContentsMargins(0, 0, 0, 0);
    frame->setSpacing(0);
    menus_ = new QMenuBar(this);
    frame->setMenuBar(menus_);

    const bool isMain = kind == Kind::Main; // its body reaches the edges
    if (!isMain)
        addMenus(kind);

    auto *inner = new QVBoxLayout;
    inner->setContentsMargins(isMain ? QMargins() : QMargins(16, 14, 16, 12));
    inner->setSpacing(isMain ? 0 : 14);
    frame->addLayout(inner, 1);
    body_ = new QVBoxLayout;
    body_->setSpacing(10);
    inner->addLayout(body_, 1);
    buttons_ = new QHBoxLayout;
    buttons_->setSpacing(8);
    buttons_->addStretch(1);
    inner->addLayout(buttons_);

    auto *line = new QFrame(this);
    line->setFrameShape(QFrame::HLine);
    line->setForegroundRole(QPalette::Midlight);
    frame->addWidget(line);
    auto *status = new QHBoxLayout;
    status->setContentsMargins(16, 4, 16, 5);
    status_ = new QLabel(this);
    status_->setTextFormat(Qt::PlainText);
    status_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // a long text never widens the window
    mode_ = new QLabel(this);
    status->addWidget(status_, 1);
    status->addWidget(mode_);
    frame->addLayout(status);
}

void Window::addMenus(Kind kind)
{
    actions_ = menus_->addMenu("&Acciones");
    const auto add = [this](QMenu *menu, const QString &caption, void (Window::*run)(), const char *key) {
        QAction *action = menu->addAction(caption, this, run);
        if (*key != '\0')
            action->setText(caption + "\t" + key);
    };
    add(actions_, "&Confirmar", &Window::confirm, "");
    add(actions_, "C&errar", &Window::reject, "Esc");
    if (kind == Kind::Form)
        add(actions_, "E&liminar", &Window::remove, "");
    else
        add(actions_, "&Refrescar", &Window::refresh, "F5");
    QMenu *view = menus_->addMenu("&Ver");
    add(view, "&Primero", &Window::first, "Ctrl+Inicio");
    add(view, "&Anterior", &Window::previous, "Ctrl+RePág");
    add(view, "&Siguiente", &Window::next, "Ctrl+AvPág");
    add(view, "&Ultimo", &Window::last, "Ctrl+Fin");
    if (kind == Kind::Form)
        add(view, "&Elegir", &Window::choose, "");
    add(menus_->addMenu("A&yuda"), "&Contenido", &Window::showHelp, "F1");
}

QPushButton *Window::addButton(const QString &caption, const std::function<void()> &run)
{
    QPushButton *button = makeButton(this, caption, run);
    button->setDefault(buttons_->count() == 1);
    buttons_->addWidget(button);
    return button;
}

QPushButton *Window::addStandardButtons(bool withDelete)
{
    QPushButton *confirm = addButton("&Confirmar", [this] { this->confirm(); });
    if (withDelete)
        addButton("E&liminar", [this] { remove(); });
    addButton("C&errar", [this] { reject(); });
    return confirm;
}

void Window::addNavigation(QHBoxLayout *row)
{
    const auto add = [&](const char *caption, const char *tip, void (Window::*run)()) {
        auto *button = new QPushButton(caption, this);
        button->setAutoDefault(false);
        button->setFocusPolicy(Qt::NoFocus);
        button->setToolTip(tip);
        button->setAccessibleName(tip);
        button->setFixedWidth(button->sizeHint().height() * 3 / 2);
        connect(button, &QPushButton::clicked, this, run);
        row->addWidget(button);
    };
    row->setSpacing(4);
    add("|<", "Primero", &Window::first);
    add("<", "Anterior", &Window::previous);
    add(">", "Siguiente", &Window::next);
    add(">|", "Ultimo", &Window::last);
    auto *list = new QPushButton("&Seleccionar", this);
    list->setAutoDefault(false);
    list->setFocusPolicy(Qt::NoFocus);
    connect(list, &QPushButton::clicked, this, &Window::choose);
    row->addSpacing(8);
    row->addWidget(list);
    row->addStretch(1);
}

void Window::addEvent(const WindowEvent &event)
{
    events_.push_back(event);
    QString caption = event.name.toLower();
    actions_->addAction(caption, this, event.run);
}

bool Window::command(const QString &identifier)
{
    static const std::vector<std::pair<const char *, void (Window::*)()>> standard{
        {"QZ_HELP", &Window::showHelp},   {"QZ_INDEX", &Window::showHelp},    {"QZ_CLOSE", &Window::reject},
        {"QZ_CONFIRM", &Window::confirm}, {"QZ_FIRST", &Window::first},       {"QZ_PREV", &Window::previous},
        {"QZ_NEXT", &Window::next},       {"QZ_LAST", &Window::last},         {"QZ_DELREC", &Window::remove},
        {"QZ_REFRESH", &Window::refresh}, {"QZ_SELECT", &Window::chooseField}};
    // What acts on the text of the control under the cursor.
    static const std::vector<std::pair<const char *, const char *>> editing{{"QZ_COPY", "copy"},
                                                                            {"QZ_CUT", "cut"},
                                                                            {"QZ_PASTE", "paste"},
                                                                            {"QZ_DELETE", "del"},
                                                                            {"QZ_SELECTALL", "selectAll"}};
    const auto is = [&](const QString &name) { return identifier.compare(name, Qt::CaseInsensitive) == 0; };
    for (const WindowEvent &event : events_)
        if (is(event.name))
            return event.run(), true;
    for (const auto &[name, run] : standard)
        if (is(name))
            return (this->*run)(), true;
    for (const auto &[name, slot] : editing)
        if (is(name))
            return focusWidget() != nullptr && QMetaObject::invokeMethod(focusWidget(), slot);
    if (is("QZ_STATUSBAR")) {
        status_->setVisible(!status_->isVisible());
        mode_->setVisible(status_->isVisible());
        return true;
    }
    if (is("QZ_EXIT")) {
        reject();
        QApplication::closeAllWindows();
        return true;
    }
    return false;
}

bool Window::key(QKeyEvent *event, QWidget *from)
{
    const bool control = event->modifiers() == Qt::ControlModifier;
    const auto run = [&](void (Window::*what)()) { return (this->*what)(), true; };
    switch (event->key()) {
    case Qt::Key_F1:
        return run(&Window::showHelp);
    case Qt::Key_F4:
        return event->modifiers() == Qt::NoModifier && run(&Window::chooseField);
    case Qt::Key_F5:
        return run(&Window::refresh);
    case Qt::Key_Home:
        return control && run(&Window::first);
    case Qt::Key_PageUp:
        return control && run(&Window::previous);
    case Qt::Key_PageDown:
        return control && run(&Window::next);
    case Qt::Key_End:
        return control && run(&Window::last);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (auto *button = qobject_cast<QPushButton *>(from))
            return button->click(), true;
        if (qobject_cast<QPlainTextEdit *>(from) != nullptr && event->modifiers() == Qt::NoModifier)
            return false; // a new line of the text
        return enter(from), true;
    default:
        return false;
    }
}

void Window::enter(QWidget *)
{
    confirm();
}

bool Window::work(const std::function<void()> &job, bool cancellable)
{
    QString failure;
    try {
        const ScreenProgress::Run run(
            this, [this](const QString &text) { say(text); }, cancellable);
        job();
        return true;
    } catch (const Cancelled &) {
    } catch (const std::exception &error) {
        failure = QString::fromUtf8(error.what());
    }
    if (!failure.isEmpty())
        tell(this, failure);
    return false;
}

void Window::say(const QString &text)
{
    status_->setText(text);
}

QString Window::said() const
{
    return status_->text();
}

void Window::sayEmpty(bool empty)
{
    static const QString noRows = "No hay registros que cumplan la condicion";
    if (empty || said() == noRows)
        say(empty ? noRows : QString());
}

void Window::showMode(const QString &word)
{
    mode_->setText(word);
}

void Window::showHelp()
{
    ::showHelp(this, tables_->folder(), help_);
}

void Window::reject()
{
    if (mayClose())
        QDialog::reject();
}
