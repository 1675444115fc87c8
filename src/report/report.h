// What every report shares: bands that are never split across pages, a heading and a footer on
// each page, numbers that run on from report to report. Most reports are a schedule
// (schedule.h) or a listing (listing.h); the others draw their bands themselves:
//
//     Report report(tables, output, {.document = "Bienes de Uso", .landscape = true});
//     const auto rows = ...;                 // compute first: a cancel then leaves no page
//     for (const auto &row : rows)
//         report.band(19).text(...);
//     report.print();
//
// output.h says where the pages go, printrun.h prints several reports in one run.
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
    std::string form = landscape ? "APAISADO" : "VERTICAL"; // names the printer
    bool formInPreview = true;                              // also the one that the preview proposes
    int lineHeight = 13;
    int reservedLines = 6; // kept free for the footer
    int top = 0;           // where a page's first band stands

    // The footer: when the report was issued, and the page's number.
    bool issued = true;
    std::string pageLabel = "Página"; // blank: no number
    int footerOffset = 15;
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

    // Room for a band: on this page, or on a new one when it doesn't fit here. Between two pages the
    // user may cancel: those drawn are printed then, the last one says so, and Cancelled goes on.
    Band band(int height);
    bool fits(int height) const { return pageOpen_ && position_ + height <= usableHeight(); } // on this page
    void endPage(); // what follows stands on a new one

    int width() const { return document_.width(); }
    Margins margins() const { return marginsOf(sheet_.landscape); }
    int position() const { return position_; } // of the next band
    int usableHeight() const { return document_.height() - sheet_.reservedLines * sheet_.lineHeight; }
    int pageNumber() const { return pageNumber_; }
    const std::string &date() const { return date_; } // of issue, "31/03/15"
    const std::string &time() const { return time_; }

    // Hands the pages to the output. Nothing is printed before; when there are none, the user is told.
    void print();

private:
    void beginPage();
    void drawFooter();
    void stopIfCancelled();

    Progress &progress_;
    Output &output_;
    Sheet sheet_;
    Document document_;
    std::string date_, time_;
    int pageNumber_;
    int position_ = 0;
    bool pageOpen_ = false;
    bool ended_ = false;
    int headingHeight_ = 0;
    Heading drawHeading_;
};

// How most reports begin: a frame with labels, each followed by its value in bold, and titles below it.
struct Head
{
    std::vector<std::pair<std::string, std::string>> lines;
    std::string title = {};
    std::string subtitle = {};

    Head blank() const;                // the labels without their values
    int height(Margins margins) const; // from the top of the page

    // At the top of a page, so that the titles stand in the middle of the room down to `bottom`.
    void draw(Band &band, Margins margins, int bottom, float pen = 1) const;
};
