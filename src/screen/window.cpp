// The frame of every window.
#include "screen/window.h"

#include "screen/button.h"
#include "screen/help.h"
#include "screen/input.h"
#include "screen/look.h"
#include "screen/messages.h"
#include "screen/screenprogress.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QElapsedTimer>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTimer>
#include <QVBoxLayout>

namespace {

// Builds the frame that windows share and turns keys, menu items, buttons and named commands into
// calls of a Window's methods, most of them virtual. One KeyRouter on the application sees events
// ahead of their controls: it offers key presses to Window::key, keeps the last focused control in
// cursor_ and notes whether values are being entered. build makes menus, body, buttons and status
// bar; showing the window fits it to the screen and, where needed, puts the body into a scroll
// area. Work and its progress go through work or runStep.
void pressIn(QWidget *control, QKeyCombination keys)
{
    // sendEvent returns only when the key has been handled, so the event can live on the stack. It
    // passes the KeyRouter as a typed key does, but without the ShortcutOverride before it, so
    // entersValues stays as it was.
    QKeyEvent press(QEvent::KeyPress, keys.key(), keys.keyboardModifiers());
    if (control != nullptr)
        QApplication::sendEvent(control, &press);
}

// Whether it is an input or a grid that is typed into.
bool takesValues(const QWidget *control)
{
    const auto *grid = qobject_cast<const QAbstractItemView *>(control);
    // A grid without edit triggers only lists rows, so keys in it are not values. A null control
    // gives false, which click relies on for a control without a parent.
    return dynamic_cast<const Input *>(control) != nullptr ||
           (grid != nullptr && grid->editTriggers() != QAbstractItemView::NoEditTriggers);
}

// Whether a control, or one that it stands in, has its own use for the keys that lead from row to row.
bool movesItself(const QWidget *control)
{
    // Climbs through the parents, as the focus may be in an editor inside a grid that has the
    // property. It ends below the window, whose own property is not asked.
    return control != nullptr && !control->isWindow() &&
           (control->property("movesItself").toBool() || movesItself(control->parentWidget()));
}

} // namespace

// Sees each key, click and turn of the wheel before the control that it is for.
class KeyRouter : public QObject
{
public:
    static void install()
    {
        static QObject *installed = nullptr;
        // Compared with the current application, so that the filter is installed once for each
        // application object. The router belongs to that object and goes with it.
        if (installed != qApp)
            qApp->installEventFilter(new KeyRouter(qApp));
        installed = qApp;
    }

    static inline bool entersValues = false; // see isEnteringValues

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        // Keys and clicks also pass through objects that are no widgets, such as the native
        // window. The cast below needs a widget.
        if (!watched->isWidgetType())
            return false;
        auto *on = static_cast<QWidget *>(watched);
        switch (event->type()) {
        case QEvent::Wheel:
            return turnWheel(*on, *event);
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            return click(*on, *static_cast<QMouseEvent *>(event));
        case QEvent::ShortcutOverride: // comes before every key, also where that is an access key
            noteKey(*static_cast<QKeyEvent *>(event));
            return false;
        case QEvent::KeyPress:
            return press(*on, *static_cast<QKeyEvent *>(event));
        case QEvent::FocusIn:
            arrive(*on, *static_cast<QFocusEvent *>(event));
            return false;
        default:
            return false;
        }
    }

private:
    using QObject::QObject;

    // Over a closed drop-down or a counter it would change a value on the way to something else: it goes on to the
    // control around.
    static bool turnWheel(const QWidget &over, QEvent &event)
    {
        const bool changes = qobject_cast<const QComboBox *>(&over) || qobject_cast<const QAbstractSpinBox *>(&over);
        // Both are needed: the true that is returned keeps the event from the control, and the
        // ignored mark makes the toolkit offer it to the parent.
        if (changes)
            event.ignore();
        return changes;
    }

    // True for the second click of a double one, where the first has closed the calendar or the box that it met: it
    // would press what lies beneath.
    bool click(const QWidget &on, const QMouseEvent &click)
    {
        // The parent is asked too, because a grid receives its clicks on its viewport.
        entersValues = takesValues(&on) || takesValues(on.parentWidget());
        const QPoint at = click.globalPosition().toPoint();
        // Goes on from the last click when it is both soon enough and near enough. Before the
        // first click the timer is not valid.
        const bool goesOn = sinceClick_.isValid() && sinceClick_.elapsed() < QApplication::doubleClickInterval() &&
                            (at - clickedAt_).manhattanLength() < QApplication::startDragDistance();
        // The pointer is null when the window was deleted since, and the window is not visible
        // when it was merely closed. A click dropped here leaves the noted one as it is, so a
        // third is still compared with the first.
        if (goesOn && (clicked_ == nullptr || !clicked_->isVisible()))
            return true;
        clicked_ = on.window();
        clickedAt_ = at;
        sinceClick_.start();
        return false;
    }

    static void noteKey(const QKeyEvent &key)
    {
        // Shift, Ctrl and the like leave the flag alone, as they only prepare the key that
        // follows.
        const bool modifies = key.key() >= Qt::Key_Shift && key.key() <= Qt::Key_ScrollLock;
        const bool commands =
            isCommand(key) || key.key() == Qt::Key_Escape || (key.key() >= Qt::Key_F1 && key.key() <= Qt::Key_F35);
        if (!modifies)
            entersValues =
                !commands && QApplication::activePopupWidget() == nullptr && takesValues(QApplication::focusWidget());
    }

    // The keys that all windows understand go to the window before an input takes them.
    static bool press(QWidget &on, QKeyEvent &key)
    {
        Window *window = windowOf(on);
        // A key that no control took climbs to the window at last. It has been through key by then
        // and must not run its command twice.
        if (window == nullptr)
            return false;
        bringIntoView(*window, on);
        // Stays true when key fails with an exception, so that the control doesn't act on a key
        // whose command has broken off.
        bool taken = true;
        guarded(window, [&] { taken = window->key(&key, &on); });
        return taken;
    }

    static void arrive(QWidget &on, const QFocusEvent &event)
    {
        // The toolkit's own counters are typed over when a click leads to them, as inputs are.
        if (auto *number = qobject_cast<QAbstractSpinBox *>(&on); number != nullptr && !isBrief(event))
            QTimer::singleShot(0, number, &QAbstractSpinBox::selectAll); // after the click that brought the cursor
        Window *window = windowOf(on);
        if (window == nullptr)
            return;
        bringIntoView(*window, on);
        // The menu bar is left out, so that key can give the focus back to the control that had it
        // before the menus.
        if (&on != window->menus_)
            window->cursor_ = &on;
    }

    static Window *windowOf(const QWidget &control) // none for the window itself
    {
        return control.isWindow() ? nullptr : dynamic_cast<Window *>(control.window());
    }

    // All of it, as far as there is room: by itself the toolkit shows of a grid only the row with the cursor.
    static void bringIntoView(const Window &window, const QWidget &control)
    {
        QScrollArea *area = window.scrolled_;
        // Without a scroll area nothing needs to move. The buttons and the status bar lie outside
        // it and are always in sight.
        if (area == nullptr || !area->widget()->isAncestorOf(&control))
            return;
        const QRect place(control.mapTo(area->widget(), QPoint()), control.size());
        // The top left corner comes last and wins: of a control larger than the area the beginning
        // is shown.
        for (const QPoint corner : {place.bottomRight(), place.topLeft()})
            area->ensureVisible(corner.x(), corner.y(), fieldGap, fieldGap);
    }

    QPointer<QWidget> clicked_; // a window
    QPoint clickedAt_;
    QElapsedTimer sinceClick_;
};

bool isEnteringValues()
{
    return KeyRouter::entersValues;
}

// The tables stay with the caller and must outlive the window.
Window::Window(Kind kind, Tables &tables, QWidget *parent) : QDialog(parent), tables_(&tables)
{
    build(kind);
}

// ownTables_ is declared before tables_ and so is ready when its address is taken. Changing the
// order of these members would break that.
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
    // Every kind has the bar, but a main window's is empty here and its actions_ stays null.
    menus_ = new QMenuBar(this);
    frame->setMenuBar(menus_);

    const bool isMain = kind == Kind::Main; // its body reaches the edges
    if (!isMain)
        addMenus(kind);

    auto *inner = new QVBoxLayout;
    inner->setContentsMargins(isMain ? QMargins() : QMargins(windowMargin, partGap, windowMargin, partGap));
    inner->setSpacing(isMain ? 0 : partGap);
    frame->addLayout(inner, 1);
    body_ = new QVBoxLayout;
    body_->setSpacing(partGap);
    // letBodyScroll counts on the body being the first item here, with all the spare height.
    inner->addLayout(body_, 1);
    buttons_ = new QHBoxLayout;
    buttons_->setSpacing(fieldGap);
    // Pushes the buttons to the right. It is also the one item that addButton expects in the row
    // before the first button.
    buttons_->addStretch(1);
    inner->addLayout(buttons_);

    frame->addWidget(statusBar_ = makeStatusBar());
    // In a panel it is hidden until say or complain has a text, or showStatusLine is called.
    statusBar_->setVisible(kind != Kind::Panel);
}

QWidget *Window::makeStatusBar()
{
    auto *bar = new QWidget(this);
    auto *line = new QFrame(bar);
    line->setFrameShape(QFrame::HLine);
    line->setForegroundRole(QPalette::Midlight);
    for (QLabel **label : {&status_, &complaint_}) {
        *label = new QLabel(bar);
        (*label)->setTextFormat(Qt::PlainText);
        (*label)->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // a long text never widens the window
    }
    QPalette red = complaint_->palette();
    red.setColor(QPalette::WindowText, readable(0xc62828));
    complaint_->setPalette(red);
    // It shares its place with status_: complain shows one and hides the other, and a hidden label
    // takes no room in the layout.
    complaint_->hide();
    mode_ = new QLabel(bar);

    auto *panels = new QHBoxLayout;
    panels->setContentsMargins(windowMargin, 4, windowMargin, 5);
    panels->addWidget(status_, 1);
    panels->addWidget(complaint_, 1);
    panels->addWidget(mode_);
    auto *layout = new QVBoxLayout(bar);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(line);
    layout->addLayout(panels);
    return bar;
}

// By itself the toolkit would give a window no more than two thirds of the screen.
void Window::setVisible(bool visible)
{
    // Only on the way from hidden to shown. A call for a window in sight must not change its size.
    if (visible && !isVisible()) {
        const QSize room = screen()->availableSize() * 0.94;
        // A size that was set before is kept, else the layout's wish counts. It is taken before
        // letBodyScroll, after which the hint no longer tells what the body needs.
        const QSize wanted = testAttribute(Qt::WA_Resized) ? size() : sizeHint();
        // True when the smallest possible size exceeds the room in either direction. With a room
        // of 1200 x 670 and a minimum of 900 x 700, expanding gives 1200 x 700, which differs from
        // the room.
        const bool tooLarge = scrolled_ == nullptr && !isMaximized() && minimumSizeHint().expandedTo(room) != room;
        if (tooLarge)
            letBodyScroll();
        // The width of the scroll bar is added, so that the bar doesn't take it from the body and
        // call for a horizontal one as well.
        resize((wanted + QSize(tooLarge ? scrolled_->verticalScrollBar()->sizeHint().width() : 0, 0)).boundedTo(room));
    }
    QDialog::setVisible(visible);
}

// So the buttons and the status line stay on the screen.
void Window::letBodyScroll()
{
    // Noted first, because moving the controls to another parent can take the focus from them.
    QWidget *cursor = focusWidget();
    auto *inner = static_cast<QVBoxLayout *>(body_->parent());
    inner->removeItem(body_);
    // A layout that still has a parent can't be set on a widget.
    body_->setParent(nullptr);
    auto *area = new QScrollArea(this);
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidgetResizable(true);
    auto *content = new QWidget(area->viewport()); // never outside the window, which keeps the order of Tab
    content->setLayout(body_);
    body_->setContentsMargins({});
    // The layout must be in place by now: the scroll area would not show what is laid out in its
    // widget later.
    area->setWidget(content);
    inner->insertWidget(0, scrolled_ = area, 1);
    // Places everything at once, so that positions are right when the focus returns and the
    // control is brought into view.
    layout()->activate();
    if (cursor != nullptr)
        cursor->setFocus(Qt::TabFocusReason);
}

void Window::addMenus(Kind kind)
{
    actions_ = menus_->addMenu("&Acciones");
    // The command is a pointer to a virtual method, so the override of the actual window runs,
    // although this is called from the constructor of the base.
    const auto add = [this](QMenu *menu, const QString &caption, void (Window::*run)(), const char *key) {
        QAction *action = menu->addAction(caption, this, [this, run] { guarded(this, [&] { (this->*run)(); }); });
        // What follows the tab is only shown beside the caption and sets no shortcut. The keys
        // themselves are handled in key, so a change there needs one here too.
        if (*key != '\0')
            action->setText(caption + "\t" + key);
    };
    add(actions_, "&Confirmar", &Window::confirm, "");
    add(actions_, "C&errar", &Window::reject, "Esc");
    // Only the menus differ by kind: F5 calls refresh in a form as well, where it does nothing
    // unless overridden.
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
    // The count is 1 while only the stretch is there, so the first button becomes the default.
    // Something put into foot() earlier would change that.
    button->setDefault(buttons_->count() == 1);
    buttons_->addWidget(button);
    return button;
}

void Window::addHelpButton()
{
    QPushButton *button = addButton("Ayuda", [this] { showHelp(); });
    // Help must not become the default button, even when it is the first one added.
    button->setDefault(false);
    button->setIcon(QIcon(":/icons/Help.svg"));
    button->setToolTip("Ayuda");
}

void Window::addNavigation(QHBoxLayout *row)
{
    const auto add = [&](const char *caption, void (Window::*run)()) {
        QPushButton *button = makeButton(this, caption, [this, run] { (this->*run)(); });
        // The cursor stays in its field when one of these is clicked, and Tab passes them by.
        button->setFocusPolicy(Qt::NoFocus);
        row->addWidget(button);
        return button;
    };
    const auto addArrow = [&](const char *caption, const char *name, void (Window::*run)()) {
        QPushButton *button = add(caption, run);
        button->setToolTip(name);
        button->setAccessibleName(name);
        // A third wider than high, say 32 pixels for a height of 24, so that the four arrows are
        // equally wide.
        button->setFixedWidth(button->sizeHint().height() * 4 / 3);
    };
    row->setSpacing(fieldGap / 2);
    addArrow("|<", "Primero", &Window::first);
    addArrow("<", "Anterior", &Window::previous);
    addArrow(">", "Siguiente", &Window::next);
    addArrow(">|", "Ultimo", &Window::last);
    row->addSpacing(fieldGap);
    add("&Seleccionar", &Window::choose);
    row->addStretch(1);
}

void Window::addEvent(const WindowEvent &event)
{
    // Needs the menus of a form or a panel, as actions_ is null in a main window. The event is
    // kept twice: here for command to find by name, and in the menu item with its own copy of run.
    events_.push_back(event);
    actions_->addAction(event.name.toLower(), this, [this, run = event.run] { guarded(this, run); });
}

bool Window::command(const QString &identifier)
{
    const auto press = [this](QKeySequence::StandardKey keys) {
        // The focus is looked up when the command runs. The control gets the usual key for the
        // action and does with it what it would if it were typed; without a focus nothing happens.
        return [this, keys] { pressIn(focusWidget(), QKeySequence(keys)[0]); };
    };
    // The window's own events stand first, so one with the name of a common command replaces it.
    // As this is a copy, a command may add events while it runs.
    std::vector<WindowEvent> known = events_;
    known.insert(known.end(), {{"QZ_HELP", [this] { showHelp(); }},
                               {"QZ_CLOSE", [this] { reject(); }},
                               {"QZ_CONFIRM", [this] { confirm(); }},
                               {"QZ_EXIT", [this] { reject(), QApplication::closeAllWindows(); }},
                               {"QZ_INDEX", [this] { ::showHelp(this, tables_->folder(), 0); }},
                               {"QZ_FIRST", [this] { first(); }},
                               {"QZ_PREV", [this] { previous(); }},
                               {"QZ_NEXT", [this] { next(); }},
                               {"QZ_LAST", [this] { last(); }},
                               {"QZ_DELREC", [this] { remove(); }},
                               {"QZ_REFRESH", [this] { refresh(); }},
                               {"QZ_SELECT", [this] { chooseField(); }},
                               {"QZ_COPY", press(QKeySequence::Copy)},
                               {"QZ_CUT", press(QKeySequence::Cut)},
                               {"QZ_PASTE", press(QKeySequence::Paste)},
                               {"QZ_DELETE", press(QKeySequence::Delete)},
                               {"QZ_SELECTALL", press(QKeySequence::SelectAll)},
                               {"QZ_STATUSBAR", [this] { statusBar_->setVisible(statusBar_->isHidden()); }},
                               {"QZ_TOOLBAR", [] {}}});
    for (const WindowEvent &event : known)
        if (identifier.compare(event.name, Qt::CaseInsensitive) == 0)
            return guarded(this, event.run), true;
    return false;
}

bool Window::key(QKeyEvent *event, QWidget *from)
{
    // The toolkit keeps the keys in the bar when a menu was left: what is typed next would vanish. Esc only leaves it.
    if (from == menus_ && menus_->hasFocus() && QApplication::activePopupWidget() == nullptr && cursor_ != nullptr) {
        // With a menu title still active, Esc ends there. Any other key, or Esc without an active
        // title, is sent on to the control.
        const bool leaves = event->key() == Qt::Key_Escape && menus_->activeAction() != nullptr;
        cursor_->setFocus(Qt::MenuBarFocusReason);
        // The key comes back through the KeyRouter with cursor_ as its origin, so it doesn't enter
        // this branch again.
        if (!leaves)
            QApplication::sendEvent(cursor_, event);
        return true;
    }
    // Ctrl alone: with Shift as well, the keys are left to the control, for instance to select
    // text up to its end.
    const bool moves = event->modifiers() == Qt::ControlModifier && !movesItself(from);
    const auto run = [&](void (Window::*what)()) { return (this->*what)(), true; };
    switch (event->key()) {
    case Qt::Key_F1:
        return run(&Window::showHelp);
    case Qt::Key_F4:
        // Plain F4 only, so that Alt+F4 still reaches the system. It counts as taken even when the
        // focus is not on a Choice.
        return event->modifiers() == Qt::NoModifier && run(&Window::chooseField);
    case Qt::Key_F5:
        return run(&Window::refresh);
    case Qt::Key_Home:
        // False where the key is not meant for the window, so that the control receives it.
        return moves && run(&Window::first);
    case Qt::Key_PageUp:
        return moves && run(&Window::previous);
    case Qt::Key_PageDown:
        return moves && run(&Window::next);
    case Qt::Key_End:
        return moves && run(&Window::last);
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        // While the input holds, the key is swallowed and the cursor stays.
        if (const auto *input = dynamic_cast<Input *>(from); input != nullptr && input->holds())
            return true;
        // Going back may arrive as Backtab or as Tab with Shift, and both must give false for
        // forward. When tab returns false the toolkit moves the focus.
        return tab(from, event->key() == Qt::Key_Tab && !event->modifiers().testFlag(Qt::ShiftModifier));
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // Enter presses the button that has the focus, not the default one.
        if (auto *button = qobject_cast<QPushButton *>(from))
            return button->click(), true;
        // With a modifier, such as Ctrl+Enter, the key goes to enter even from a text of several
        // lines.
        if (qobject_cast<QPlainTextEdit *>(from) != nullptr && event->modifiers() == Qt::NoModifier)
            return false; // a new line of the text
        return enter(from), true;
    default:
        return false;
    }
}

void Window::chooseField()
{
    if (auto *choice = dynamic_cast<Choice *>(focusWidget()))
        choice->showPopup();
}

void Window::enter(QWidget *)
{
    confirm();
}

bool Window::work(const std::function<void()> &job, bool cancellable)
{
    return guarded(this, [&] {
        QString doing;
        try {
            // Each progress text is also kept in doing, so that the handlers can tell it from
            // other messages. run ends with the try block, before a handler touches the status
            // line.
            const ScreenProgress::Run run(
                this, [&](const QString &text) { say(doing = text); }, cancellable);
            job();
        } catch (const Cancelled &) {
            say("");
            throw;
        } catch (...) {
            // Clears only the progress text. A message that the job itself put there before it
            // failed stays to be read.
            if (said() == doing) // it is no longer done
                say("");
            throw;
        }
    });
}

// Three outcomes: true when the job is done, false when it failed and work has dealt with that,
// and Cancelled thrown when the user ended it.
bool Window::runStep(const std::function<void()> &job)
{
    bool cancelled = false;
    const bool done = work([&] {
        try {
            job();
        } catch (const Cancelled &) {
            // Noted here because work doesn't let the exception out. It is thrown on so that work
            // clears the status line, and once more below for the caller.
            cancelled = true;
            throw;
        }
    });
    if (cancelled)
        throw Cancelled();
    return done;
}

void Window::say(const QString &text)
{
    status_->setText(text);
    // An empty text clears the line but doesn't hide the bar again, so the window's layout doesn't
    // jump.
    if (!text.isEmpty())
        statusBar_->show();
}

void Window::complain(const QString &text)
{
    complaint_->setText(text);
    // The label is cut when the window is narrow, and the tip shows the whole text.
    complaint_->setToolTip(text);
    complaint_->setHidden(text.isEmpty());
    // What was said is only hidden and keeps its text, so it is there again when the complaint is
    // taken back.
    status_->setVisible(text.isEmpty());
    mode_->setVisible(text.isEmpty());
    if (!text.isEmpty())
        statusBar_->show();
}

QString Window::said() const
{
    // isHidden asks about the label alone. isVisible would also be false for a complaint made
    // before the window is shown.
    return (complaint_->isHidden() ? status_ : complaint_)->text();
}

void Window::sayEmpty(bool empty)
{
    static const QString noRows = "No hay registros que cumplan la condicion";
    // When rows appear, only this very message is taken back. Another text in the line stays.
    if (empty || status_->text() == noRows)
        say(empty ? noRows : QString());
}

void Window::showStatusLine()
{
    statusBar_->show();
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
    bool closes = true; // a failure on the way out must not lock the user in
    guarded(this, [&] { closes = mayClose(); });
    // Without the call to the base the window stays open. Esc and the close box also end up here,
    // so mayClose is asked for them too.
    if (closes)
        QDialog::reject();
}
