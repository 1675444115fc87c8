// The window of the set-up program, and the rebuild of the indexes that both programs offer.
#pragma once

#include "screen/input.h"
#include "screen/window.h"

// Builds the indexes of all tables again, showing in a box what is being done. Closes every open
// table of the program; they open again by themselves. Only the wait for a table that another user has
// open can be cancelled, and that ends the program. False then, and when a table failed.
bool indices(Window &opener);

class SetupWindow : public Window
{
public:
    explicit SetupWindow(const std::filesystem::path &folder);

    void prepare(); // rebuilds the indexes and lists the companies
    void confirm() override;

private:
    void fillCompanies();

    Choice *entityType_;
    Choice *company_;
    Entry *reportDate_;
};
