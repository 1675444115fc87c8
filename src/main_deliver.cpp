// Makes the folder that the system is delivered with, and fills a copy of it with an example. Run by
// the build and by ./run.
#include "example/example.h"
#include "tables/delivery.h"

#include <iostream>

int main(int count, char **arguments)
{
    if (count != 3) {
        std::cerr << "usage: deliver FOLDER ROWS\n       deliver --example FOLDER\n";
        return 2;
    }
    try {
        if (std::string_view(arguments[1]) == "--example")
            makeExample(arguments[2]);
        else
            makeDelivery(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception &e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
