// Long work with a person in front of the screen: it shows what is being done, and Esc ends it
// after a question. Windows start such work through Window::work, never otherwise.
#pragma once

#include "tables/progress.h"

#include <QElapsedTimer>
#include <QObject>
#include <QString>
#include <functional>
#include <optional>

class ScreenProgress : public QObject, public Progress
{
public:
    static ScreenProgress &instance();

    void say(std::string_view text) override;
    void step() override;
    void waitFor(std::string_view table) override;

    // Where texts are shown while something else doesn't take them, such as a wait box.
    using Show = std::function<void(const QString &)>;

    // A run of the program. While one lives the user can only cancel; texts go to `show`.
    class Run
    {
    public:
        Run(QWidget *window, Show show, bool cancellable = true);
        ~Run();
        Run(const Run &) = delete;

    private:
        QWidget *window_;
        Show show_;
        bool cancellable_;
        bool escape_;
    };

    // A box that asks the user something in the middle of a run gets his keys and clicks.
    class Pause
    {
    public:
        Pause();
        ~Pause();
        Pause(const Pause &) = delete;

    private:
        bool paused_;
    };

    bool running() const { return depth_ > 0; }
    bool working() const { return running() && !paused_; }
    void setPatient(bool patient) { patient_ = patient; } // else a wait for another user ends as if cancelled
    void loseDisplay() { blind_ = true; }                 // work goes on without a look at it

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    ScreenProgress() = default;
    void look(); // at the keyboard, and lets the windows draw themselves
    void show(); // the last text said

    QWidget *window_ = nullptr;
    Show show_;
    std::optional<QString> unshown_; // thousands of texts a second needn't all be shown
    bool cancellable_ = true;
    bool escape_ = false;
    bool paused_ = false;
    bool patient_ = true;
    bool blind_ = false;
    int depth_ = 0;
    QElapsedTimer sinceStart_;
    QElapsedTimer sinceLook_;
};
