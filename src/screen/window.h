// The frame of every window: its menus, buttons, keys and status line, and the commands that all
// windows understand. A window answers the commands that mean something to it.
#pragma once

#include "tables/tables.h"

#include <QApplication>
#include <QDialog>
#include <QPointer>
#include <functional>
#include <memory>
#include <vector>

class QAction;
class QHBoxLayout;
class QLabel;
class QMenu;
class QMenuBar;
class QPushButton;
class QScrollArea;
class QVBoxLayout;

// A command of a window's own: it stands in the "Acciones" menu and answers to its name.
struct WindowEvent
{
    QString name; // as menus and other objects call it
    std::function<void()> run;
};

class Window : public QDialog
{
public:
    enum class Kind { Form, Panel, Main }; // a main window has menus of its own

    // A window works in the tables of the one that opens it.
    Window(Kind kind, Tables &tables, QWidget *parent);
    // One that stays open beside the others has tables of its own.
    Window(Kind kind, const std::filesystem::path &folder, QWidget *parent);
    ~Window() override;

    Tables &tables() { return *tables_; }

    // Runs the command with this identifier, letter case ignored. False when the window has none.
    virtual bool command(const QString &identifier);

    // Long or failing work: shows its progress, lets Esc end it, and names what went wrong. True
    // when it came to its end.
    bool work(const std::function<void()> &job, bool cancellable = true);
    // The same for a caller that must tell a cancel from a failure: Cancelled goes on to it.
    bool runStep(const std::function<void()> &job);

    void say(const QString &text);      // in the status line, which a panel shows once there is something to read
    void complain(const QString &text); // there too, in red and in front of what is said; empty takes it back
    QString said() const;
    void sayEmpty(bool empty); // whether a list has no rows
    void showHelp();
    int helpTopic() const { return help_; }
    bool scrolls() const { return scrolled_ != nullptr; } // its body, since the screen is too small for it

    virtual void confirm() {}
    virtual void remove() {}
    virtual void refresh() {}
    virtual void first() {}
    virtual void previous() {}
    virtual void next() {}
    virtual void last() {}
    virtual void choose() {}                                                 // a row from the table's selection list
    virtual void chooseField();                                              // a value for the field under the cursor
    virtual void enter(QWidget *from);                                       // the Enter key in an input
    virtual bool tab(QWidget * /*from*/, bool /*forward*/) { return false; } // false: as the toolkit does
    virtual bool mayClose() { return true; }

    void reject() override; // Esc, "Cerrar" and the close box
    void setVisible(bool visible) override;

    // Brings forward the window of this kind that is open beside the main window, or opens one.
    template <class W, class... Arguments> static W &openOnce(const Arguments &...arguments)
    {
        for (QWidget *window : QApplication::topLevelWidgets()) {
            if (auto *open = dynamic_cast<W *>(window); open != nullptr && open->isVisible()) {
                open->raise();
                open->activateWindow();
                return *open;
            }
        }
        auto *window = new W(arguments...);
        window->setAttribute(Qt::WA_DeleteOnClose);
        window->show();
        return *window;
    }

protected:
    void setTopic(const QString &title, int help); // the window's title and its topic in the help
    QVBoxLayout *body() { return body_; }
    // Buttons stand below the body, from left to right. The first is the default one.
    QPushButton *addButton(const QString &caption, const std::function<void()> &run);
    QHBoxLayout *foot() { return buttons_; } // their row, which never scrolls; what is inserted at 0 stands at its left
    void addHelpButton();
    void addEvent(const WindowEvent &event);
    void addNavigation(QHBoxLayout *row); // |< < > >|
    void showStatusLine();                // from the start, where it would soon appear and move everything
    void showMode(const QString &word);
    QMenuBar *menus() { return menus_; }
    QMenu *actions() { return actions_; }

private:
    friend class KeyRouter;
    void build(Kind kind);
    void addMenus(Kind kind);
    QWidget *makeStatusBar();
    void letBodyScroll();
    bool key(QKeyEvent *event, QWidget *from);

    std::unique_ptr<Tables> ownTables_;
    Tables *tables_;
    int help_ = 0;
    QMenuBar *menus_ = nullptr;
    QPointer<QWidget> cursor_; // what had the keys last, apart from the menus
    QMenu *actions_ = nullptr;
    QVBoxLayout *body_ = nullptr;
    QHBoxLayout *buttons_ = nullptr;
    QWidget *statusBar_ = nullptr;
    QScrollArea *scrolled_ = nullptr; // around the body, on a screen that is too small for it
    QLabel *status_ = nullptr;
    QLabel *complaint_ = nullptr;
    QLabel *mode_ = nullptr;
    std::vector<WindowEvent> events_;
};

// Whether the last key or click was one of somebody who enters values. Else it called a command: a menu, a button, an
// access key, Esc or a function key.
bool isEnteringValues();
