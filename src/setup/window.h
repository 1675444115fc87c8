// The window of the set-up program.
#pragma once

#include "screen/input.h"
#include "screen/window.h"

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
