// Lays bands onto pages, and draws what most pages have in common.
#include "report/report.h"

#include "tables/text.h"

#include <QDateTime>

namespace {

constexpr int headPitch = 19, headFoot = 11; // within the head's frame
constexpr Face titleFace{.points = 11, .bold = true}, subtitleFace{.points = 9.5F, .bold = true};

// A title that wraps counts once for each of its lines, plus 6 units of air; an empty one takes no
// room at all.
int heightOf(const std::string &title, Face face, Margins margins)
{
    return title.empty() ? 0 : int(linesOf(title, face, margins.right - margins.left).size()) * pitchOf(face) + 6;
}

} // namespace

// Numbering goes on from the output: with lastPage at 4, beginPage() raises it to 5 for the first
// page here.
Report::Report(Tables &tables, Output &output, Sheet sheet)
    : progress_(tables.progress()), output_(output), sheet_(std::move(sheet)), pageNumber_(output.lastPage)
{
    document_.name = sheet_.document;
    document_.file = sheet_.file.empty() ? sheet_.document : sheet_.file;
    document_.form = sheet_.form;
    document_.previewForm = sheet_.formInPreview ? sheet_.form : "";
    document_.landscape = sheet_.landscape;
    // The clock is read once, so date and time belong together and are the same on each page.
    const auto now = QDateTime::currentDateTime();
    date_ = now.toString("dd/MM/yy").toStdString();
    time_ = now.toString("HH:mm:ss").toStdString();
    progress_.say(output.status());
}

Report::~Report()
{
    // Cancelled must not leave a destructor, which would end the program.
    try {
        if (!ended_)
            progress_.say("");
    } catch (const Cancelled &) { // it is on its way out already
    }
}

void Report::heading(int height, Heading draw)
{
    headingHeight_ = height;
    drawHeading_ = std::move(draw);
}

Band Report::band(int height)
{
    // No page is open at first, so the first band opens one. After a page change the height isn't
    // checked again: a band higher than the usable room is still placed whole and runs past it.
    if (!fits(height)) {
        endPage();
        beginPage();
    }
    position_ += height;
    return Band(document_.pages.back(), position_ - height);
}

void Report::beginPage()
{
    const bool first = document_.pages.empty();
    // Before the new page is added, so that the notice of a cancel lands on the last page drawn.
    if (!first)
        stopIfCancelled();
    document_.pages.emplace_back();
    pageOpen_ = true;
    ++pageNumber_;
    position_ = sheet_.top;
    if (drawHeading_) {
        Band heading(document_.pages.back(), position_);
        drawHeading_(heading);
        position_ += headingHeight_;
    } else if (!first) {
        position_ = std::max(position_, margins().top); // clear of the edge, where no printer prints
    }
}

void Report::stopIfCancelled()
{
    try {
        progress_.step();
    } catch (const Cancelled &) {
        Band(document_.pages.back(), usableHeight())
            .text(0, width(), 13, "Programa cancelado por el usuario", {.bold = true}, Align::Centre);
        // band() has closed this page already, so the endPage() within print() draws no second
        // footer.
        print();
        throw;
    }
}

void Report::endPage()
{
    if (pageOpen_)
        drawFooter();
    pageOpen_ = false;
}

void Report::drawFooter()
{
    // With the sheet's defaults 6 * 13 = 78 units are kept free, and the footer's band begins 15
    // into them.
    Band footer(document_.pages.back(), usableHeight() + sheet_.footerOffset);
    const int left = margins().left, right = margins().right;
    if (sheet_.issued) {
        footer.text(left, left + 50, 10, "Emitido:");
        footer.text(left + 55, left + 110, 10, date_, {.bold = true});
        footer.text(left + 120, left + 180, 10, time_, {.bold = true});
    }
    if (!sheet_.pageLabel.empty()) {
        footer.text(right - 90, right - 30, 10, sheet_.pageLabel, {}, Align::Right);
        footer.text(right - 30, right, 10, std::to_string(pageNumber_), {.bold = true}, Align::Right);
    }
}

void Report::print()
{
    endPage();
    const bool empty = document_.pages.empty();
    if (!empty) {
        output_.print(document_);
        output_.lastPage = pageNumber_;
    }
    // Set before the last message, so that the destructor doesn't wipe it.
    ended_ = true;
    progress_.say(empty ? "No hay registros que cumplan la condicion" : "");
}

Head Head::blank() const
{
    Head head = *this;
    for (auto &line : head.lines)
        line.second.clear();
    return head;
}

int Head::height(Margins margins) const
{
    // Must follow the steps of draw(): three lines without titles give 3 * 19 + 11 + 12, that is
    // 80 below margins.top.
    const int titles = heightOf(title, titleFace, margins) + heightOf(subtitle, subtitleFace, margins);
    return margins.top + int(lines.size()) * headPitch + headFoot + (titles > 0 ? titles + 18 : 12);
}

void Head::draw(Band &band, Margins margins, int bottom, float pen) const
{
    constexpr int padding = 12;
    constexpr Face plain{.points = 9}, bold{.points = 9, .bold = true};
    const auto [left, right, top] = margins;
    int baseline = top;
    for (const auto &[label, value] : lines) {
        baseline += headPitch;
        const int labelWidth = label.empty() ? 0 : int(widthOf(withoutTrailingBlanks(label), plain)) + 8;
        band.text(left + padding, right - padding, baseline, label, plain);
        band.text(left + padding + labelWidth, right - padding, baseline, value, bold);
    }
    const int frameEnd = baseline + headFoot;
    band.box(left, top, right, frameEnd, pen);

    const int upper = heightOf(title, titleFace, margins), lower = heightOf(subtitle, subtitleFace, margins);
    // Where title and subtitle meet, chosen so that both together are centred. With the frame
    // ending at 100, bottom at 200, upper 40 and lower 20 this gives 160: the titles run from 120
    // to 180, with 20 free on either side.
    const int between = (frameEnd + bottom + upper - lower) / 2;
    band.paragraph(left, between - upper, right, between, title, titleFace);
    band.paragraph(left, between, right, between + lower, subtitle, subtitleFace);
}
