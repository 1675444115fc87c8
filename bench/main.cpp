// The start of every measurement of windows and rules:
//
//     measure_... [FOLDER]      a folder on the disk to be measured; else the current one
//
// Windows are drawn into memory, unless QT_QPA_PLATFORM names a display.
#include "bench.h"

#include "screen/program.h"

#include <iostream>

int main(int count, char **arguments)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const Program program(count, arguments, "measure");
    try {
        const Scratch folder(count > 1 ? arguments[1] : ".", "work");
        std::filesystem::copy(DELIVERED, folder);
        measure(folder);
        return 0;
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
