// What both programs do before their first window opens.
#pragma once

#include "screen/window.h"

class Program
{
public:
    Program(int &count, char **arguments, const QString &name);
    std::filesystem::path folder() const; // where it works: the one it was started in
    int run(Window &main);

private:
    QApplication application_;
};
