// Keeps what reports would have printed, to look at.
#pragma once

#include "report/output.h"

struct Printed : Output
{
    void print(const Document &document) override { documents.push_back(document); }

    // The texts on that line of a page on which this one stands, from left to right, with "|"
    // between them; nothing when no text begins so.
    std::string line(std::string_view start, std::size_t page = 0) const;

    // The texts that are squeezed, run into another one or stand outside the margins.
    std::vector<std::string> blemishes() const;

    std::vector<Document> documents;
};
