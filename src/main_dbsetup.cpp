// The set-up program: it prepares the working folder in which it is started.
#include "screen/program.h"
#include "setup/window.h"

#include <QTimer>

int main(int count, char **arguments)
{
    Program program(count, arguments, "dbsetup");
    SetupWindow window(program.folder());
    QTimer::singleShot(0, &window, [&window] { window.prepare(); });
    return program.run(window);
}
