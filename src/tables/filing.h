// The filing that a piece of work concerns. Its four parts always travel together.
#pragma once

#include "tables/date.h"

#include <string>

struct Filing
{
    std::string entityType; // "A" insurer, "M" mutual
    std::string company;
    Date reportDate;
    int transfer = 0;

    friend bool operator==(const Filing &, const Filing &) = default;
};
