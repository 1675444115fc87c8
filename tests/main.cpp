// Runs the tests. Those of windows need the toolkit, which draws into memory here.
#include "screen/program.h"

#include <gtest/gtest.h>

int main(int count, char **arguments)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    testing::InitGoogleTest(&count, arguments);
    const Program program(count, arguments, "tests");
    return RUN_ALL_TESTS();
}
