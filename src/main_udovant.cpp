// The capture program: it works on the filing in force of the folder in which it is started.
#include "appshell/mainwindow.h"
#include "screen/program.h"

#include <QTimer>

int main(int count, char **arguments)
{
    Program program(count, arguments, "udovant");
    MainWindow window(program.folder());
    QTimer::singleShot(0, &window, [&window] { window.prepare(); });
    return program.run(window);
}
