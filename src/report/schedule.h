// A schedule: labelled lines in a frame, each with a value in one of a few columns at the right.
//
//     using namespace rank;
//     printSchedule(tables, output, {.document = "Cuadro I.1"}, {.columns = 2}, head,
//                   {{"G R U P O    I", Section},
//                    {"Monto en función de primas", Item, premiums},
//                    {"A = (X - Y) / X", Item, Cell(share).withDecimals(10)},
//                    {"CAPITAL MINIMO", Total, minimum}});
//
// The lines move closer to stay on one page as long as that reads well; else they take several.
#pragma once

#include "report/listing.h"

// A line's rank gives it its place, its look and its rules. A report may have ranks of its own.
struct Rank
{
    int indent = 0; // in steps
    bool bold = false;
    bool underlined = false;
    int column = -1; // of its value: 0 the first, -1 the last, -2 the last but one
    int extraHeight = 0;
    Shade shade = Shade::None;
    RowLook::Rule rule = RowLook::Rule::None; // above it
    bool ruleBelow = false;
    float pen = 1;

    bool operator==(const Rank &) const = default;
};

namespace rank {
inline constexpr Rank Plain{};
inline constexpr Rank Heading{.extraHeight = 3, .shade = Shade::Light, .rule = RowLook::Rule::Figures, .pen = 0.5F};
inline constexpr Rank Section{.bold = true, .extraHeight = 3, .shade = Shade::Light};
inline constexpr Rank Subheading{.indent = 1, .underlined = true, .column = -2, .extraHeight = 3};
inline constexpr Rank Item{.indent = 2, .column = 0};
inline constexpr Rank SubItem{.indent = 3, .column = 0};
inline constexpr Rank Result{.bold = true, .extraHeight = 7, .shade = Shade::Medium, .rule = RowLook::Rule::Last};
inline constexpr Rank Total{.extraHeight = 7, .shade = Shade::Medium, .rule = RowLook::Rule::Whole, .ruleBelow = true};
inline constexpr Rank Conclusion{.bold = true, .extraHeight = 7, .shade = Shade::Medium, .rule = RowLook::Rule::Whole};
} // namespace rank

struct ScheduleLine
{
    std::string label;
    Rank rank;
    Cell value = {};                // none: the line is a caption
    std::optional<int> column = {}; // where it isn't its rank's
    std::string notes = {};         // behind the label: "(3)(12)"
    std::string sign = {};          // at the right end of the label's room: "X  ="
};

struct Schedule
{
    int columns = 1;                      // of values
    std::vector<std::string> titles = {}; // over the labels, then over the columns
    std::string footnote = {};
};

void printSchedule(Tables &tables, Output &output, Sheet sheet, const Schedule &schedule, const Head &head,
                   const std::vector<ScheduleLine> &lines);
