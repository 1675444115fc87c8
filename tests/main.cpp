// Runs the tests. Those of windows need the toolkit, which draws into memory here, on the smallest
// screen that every window must fit.
#include "screen/program.h"

#include <gtest/gtest.h>

int main(int count, char **arguments)
{
    if (qEnvironmentVariable("QT_QPA_PLATFORM", "offscreen") == "offscreen")
        qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" SCREEN);
    testing::InitGoogleTest(&count, arguments);
    const Program program(count, arguments, "tests");
    return RUN_ALL_TESTS();
}
