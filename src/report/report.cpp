#include "report/report.h"

#include <QDateTime>

Report::Report(Tables &tables, Output &output, Sheet sheet)
    : progress_(tables.progress()), output_(output), sheet_(std::move(sheet)), pageNumber_(output.lastPage)
{
    document_.name = sheet_.document;
    document_.file = sheet_.file.empty() ? sheet_.document : sheet_.file;
    document_.form = sheet_.form;
    document_.landscape = sheet_.landscape;
    const auto now = QDateTime::currentDateTime();
    date_ = now.toString("dd/MM/yy").toStdString();
    time_ = now.toString("HH:mm:ss").toStdString();
    progress_.say("Imprimiendo...");
}

Report::~Report()
{
    if (!told_)
        progress_.say("");
}

void Report::heading(int height, Heading draw)
{
    headingHeight_ = height;
    drawHeading_ = std::move(draw);
}

void Report::keepTogether(int height)
{
    if (position_ + height > usable())
        endPage();
}

Band Report::band(int height)
{
    keepTogether(height);
    if (!pageOpen_) {
        document_.pages.emplace_back();
        pageOpen_ = true;
        ++pageNumber_;
        // A page that goes on without a heading keeps clear of the edge, where no printer prints.
        const bool goesOn = document_.pages.size() > 1 && !drawHeading_;
        position_ = goesOn ? std::max(sheet_.top, 2 * sheet_.lineHeight) : sheet_.top;
        if (drawHeading_) {
            Band heading(document_.pages.back(), position_);
            drawHeading_(heading);
            position_ += headingHeight_;
        }
    }
    position_ += height;
    return Band(document_.pages.back(), position_ - height);
}

void Report::endPage()
{
    if (pageOpen_)
        drawFooter();
    pageOpen_ = false;
}

void Report::drawFooter()
{
    Band footer(document_.pages.back(), usable() + sheet_.footerOffset);
    const int left = sheet_.footerLeft;
    const int right = sheet_.footerRight > 0 ? sheet_.footerRight : width() - left;
    if (sheet_.issued) {
        footer.text(left, left + 50, 10, "Emitido:");
        footer.text(left + 55, left + 110, 10, date_, {.bold = true});
        footer.text(left + 120, left + 180, 10, time_, {.bold = true});
    }
    if (!sheet_.pageLabel.empty()) {
        footer.text(right - 69, right - 39, 10, sheet_.pageLabel);
        footer.text(right - 39, right, 10, std::to_string(pageNumber_), {.bold = true}, Align::Right);
    }
}

void Report::print()
{
    endPage();
    if (document_.pages.empty()) {
        progress_.say("No hay registros que cumplan la condicion");
        told_ = true;
        return;
    }
    progress_.say("");
    output_.print(document_);
    output_.lastPage = pageNumber_;
}

std::string companyName(Tables &tables, const Filing &filing)
{
    const auto company = tables.find(EMPRESAS::iempresa, filing.entityType, filing.company);
    return company ? (*company)[EMPRESAS::empnomlar] : "";
}

void drawHeading(Band &band, int left, int top, int right, const Labelled &lines, float pen)
{
    constexpr int pitch = 20;
    int baseline = top + 19;
    for (const auto &[label, value] : lines) {
        const int after = left + 12 + (label.empty() ? 0 : int(widthOf(label, {.points = 9})) + 8);
        band.text(left + 12, right - 12, baseline, label, {.points = 9});
        band.text(after, right - 12, baseline, value, {.points = 9, .bold = true});
        baseline += pitch;
    }
    band.box(left, top, right, baseline - 10, pen);
}
