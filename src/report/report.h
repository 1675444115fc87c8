// What every report shares: bands that are never split across pages, a heading and a footer on
// each page, numbers that run on from report to report.
//
//     Report report(tables, output, {.document = "Bienes de Uso", .landscape = true});
//     const auto rows = ...;                 // compute first: a cancel then leaves no page
//     for (const auto &row : rows)
//         report.band(19).text(...);
//     report.print();
#pragma once

#include "report/output.h"
#include "tables/tables.h"

#include <functional>

// What one report says of its pages.
struct Sheet
{
    std::string document; // its name
    std::string file;     // proposed for a file of it; blank: the same name
    bool landscape = false;
    std::string form = landscape ? "APAISADO" : "VERTICAL";
    int lineHeight = 13;
    int reservedLines = 6; // kept free for the footer
    int top = 0;           // where a page's first band stands

    // The footer: when the report was issued, and the page's number.
    bool issued = true;
    std::string pageLabel = "Página";
    int footerOffset = 15;
    int footerLeft = 48;
    int footerRight = 0; // 0: as far from its edge as the left
};

class Report
{
public:
    using Heading = std::function<void(Band &)>;

    Report(Tables &tables, Output &output, Sheet sheet);
    ~Report();
    Report(const Report &) = delete;

    // The heading of the pages that begin from now on; without arguments they have none.
    void heading(int height = 0, Heading draw = {});

    // Room for a band: on this page, or on a new one when it doesn't fit here.
    Band band(int height);
    void keepTogether(int height); // what follows, so high, stands on one page
    void endPage();                // what follows stands on a new page

    int position() const { return position_; } // where the next band would stand
    int pageNumber() const { return pageNumber_; }
    int width() const { return document_.width(); }
    const std::string &date() const { return date_; } // of issue, "31/03/15"
    const std::string &time() const { return time_; }

    // Hands the pages to the output. Nothing is printed before; when there are none, the user is told.
    void print();

private:
    int usable() const { return document_.height() - sheet_.reservedLines * sheet_.lineHeight; }
    void drawFooter();

    Progress &progress_;
    Output &output_;
    Sheet sheet_;
    Document document_;
    std::string date_, time_;
    int pageNumber_;
    int position_ = 0;
    bool pageOpen_ = false;
    bool told_ = false;
    int headingHeight_ = 0;
    Heading drawHeading_;
};

// The company's long name; blank when it isn't known.
std::string companyName(Tables &tables, const Filing &filing);

// The framed block at the head of most reports: labels, each followed by its value in bold.
using Labelled = std::vector<std::pair<std::string, std::string>>;
void drawHeading(Band &band, int left, int top, int right, const Labelled &lines, float pen = 1);
