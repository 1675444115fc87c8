// The columns of a listing, fitted to the room between the margins and to what they hold.
#pragma once

#include "report/listing.h"

inline constexpr int cellPadding = 5;
inline constexpr int indentStep = 12;

struct Columns
{
    Columns(const Listing &listing, const std::vector<ListingRow> &rows, Margins margins);

    Face faceOf(const Cell &cell, const RowLook &look) const;

    std::vector<int> edges; // where each begins, and the last one ends
    Face face;              // the listing's, or a smaller one
};

std::string shown(const Decimal &figure, const Cell &cell, const ListingColumn &column);
