// Makes the folder that the system is delivered with. Run by the build: deliver FOLDER ROWS
#include "tables/delivery.h"

#include <iostream>

int main(int count, char **arguments)
{
    if (count != 3) {
        std::cerr << "usage: deliver FOLDER ROWS\n";
        return 2;
    }
    try {
        makeDelivery(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
