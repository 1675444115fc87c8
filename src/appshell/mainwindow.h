// The window from which the capture program is worked; desk.h is its face.
#pragma once

#include "appshell/commands.h"
#include "screen/window.h"

class Desk;

class MainWindow : public Window
{
public:
    explicit MainWindow(const std::filesystem::path &folder);

    void prepare(); // finds the filing in force, once the window is there
    const Session &session() const { return session_; }

    bool command(const QString &identifier) override;
    void refresh() override;
    bool mayClose() override;

private:
    void fill(QMenu &menu, const std::vector<Command> &commands);
    void addButtons();
    void showSession();
    bool stillInForce(const std::string &consequence);

    Session session_;
    std::vector<std::pair<QAction *, const Command *>> items_; // of the menus
    std::vector<std::pair<QAction *, const Command *>> buttons_;
    Desk *desk_;
};

// Captions with an access key in each, no two alike. A key that is marked already stays.
std::vector<QString> withAccessKeys(std::vector<QString> captions);
