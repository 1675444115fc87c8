// Measures texts, breaks them into lines and paints pages.
#include "report/page.h"

#include <QFont>
#include <QFontMetricsF>
#include <QPainter>
#include <algorithm>
#include <array>
#include <map>

namespace {

// Text is set in a unit so fine that screen and paper get the same widths, and then drawn smaller.
constexpr int fine = 12;
// Comes to 16, because 12 * 96 is taken first and then divided by 72. With 96 / 72 first, the
// whole division would give 1 and the fonts would be a quarter too small.
constexpr int finePerPoint = fine * 96 / 72;

struct SetFace
{
    QFont font;
    QFontMetricsF metrics;
    // Zero stands for not measured yet. It is mutable because setFace() hands its faces out as
    // const.
    mutable std::array<double, 256> advances = {}; // of the Latin-1 characters, once they were asked for

    // Without kerning a text is as wide as its characters, and adding is far quicker than setting it.
    double advance(char16_t character) const
    {
        if (character >= advances.size())
            return metrics.horizontalAdvance(QChar(character));
        if (advances[character] == 0)
            advances[character] = metrics.horizontalAdvance(QChar(character));
        return advances[character];
    }
    double advance(QStringView text) const
    {
        double sum = 0;
        for (const QChar character : text)
            sum += advance(character.unicode());
        return sum;
    }
};

QFont fontOf(Face face)
{
    // The first of each list has the widths that the layouts count on; the others come near.
    const QStringList wide{"Liberation Sans", "Arial", "Nimbus Sans", "Helvetica"};
    const QStringList narrow{"Liberation Sans Narrow", "Arial Narrow", "Nimbus Sans Narrow", "Helvetica Narrow"};
    QFont font(face.narrow ? narrow : wide);
    font.setPixelSize(qRound(face.points * finePerPoint));
    font.setBold(face.bold);
    font.setItalic(face.italic);
    font.setKerning(false); // it would swallow the blank in "DEL ACTIVO"
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

const SetFace &setFace(Face face)
{
    // The references handed out stay good, since a map doesn't move its entries when others are
    // added.
    static std::map<int, SetFace> known;
    // The size goes above three bits for the styles: 8 points bold give 128 * 8 + 4 = 1028.
    // Underlining is left out because Band::text() draws it as a rule and the font is the same.
    const int key = qRound(face.points * finePerPoint) * 8 + face.bold * 4 + face.italic * 2 + face.narrow;
    auto at = known.find(key);
    if (at == known.end()) {
        const QFont font = fontOf(face);
        at = known.emplace(key, SetFace{font, QFontMetricsF(font)}).first;
    }
    return at->second;
}

QString qString(std::string_view text)
{
    return QString::fromUtf8(text.data(), qsizetype(text.size()));
}

void paintText(const Page::Text &text, QPainter &painter)
{
    const SetFace &face = setFace(text.face);
    const auto [from, to] = extentOf(text);
    const double width = widthOf(text.text, text.face);
    painter.setFont(face.font);
    painter.save();
    // The origin moves to where the text starts, so that the squeeze below narrows it towards that
    // point and not towards the page's edge. A text 120 wide in a room of 100 is scaled by 100 /
    // 120, its height unchanged.
    painter.translate(from * fine, double(text.baseline) * fine);
    if (to - from < width)
        painter.scale((to - from) / width, 1);
    painter.drawText(QPointF(0, 0), qString(text.text));
    painter.restore();
}

QColor colourOf(Shade shade)
{
    const int grey = shade == Shade::Light ? 242 : shade == Shade::Medium ? 224 : 192;
    return {grey, grey, grey};
}

// How much of a text one line takes, blanks at its end not counted.
qsizetype fitting(QStringView text, const SetFace &face, double width, qsizetype most)
{
    const auto fits = [&](qsizetype count) { return count <= most && face.advance(text.first(count)) <= width; };
    if (fits(text.size()))
        return text.size();
    qsizetype good = 0;
    // The text up to each blank is tried, and the last one that fits wins. Of "DEL ACTIVO FIJO",
    // with room for ten characters, this takes 10 and leaves the blank to the caller.
    for (qsizetype at = text.indexOf(u' '); at >= 0; at = text.indexOf(u' ', at + 1)) {
        if (!fits(at))
            break;
        good = at;
    }
    if (good > 0)
        return good;
    // No blank to break at, so the word itself is cut. At least one character is taken even if it
    // is too wide, or linesOf() would never come to an end.
    for (good = 1; good < text.size() && fits(good + 1);)
        ++good;
    return good;
}

} // namespace

void Band::text(int left, int right, int baseline, std::string_view text, Face face, Align align)
{
    if (text.empty())
        return;
    page_->texts.push_back({left, right, top_ + baseline, face, align, std::string(text)});
    if (face.underlined) { // lower than the font's own line, which runs through the letters
        // The line runs under the text as drawn, not across its whole room. rule() adds top_
        // itself, so it gets the baseline as it came in.
        const auto [from, to] = extentOf(page_->texts.back());
        rule(qRound(from), baseline + 3, qRound(to), baseline + 3, 0.5F);
    }
}

void Band::paragraph(int left, int top, int right, int bottom, std::string_view text, Face face, Align align)
{
    // There is at least one line, even for an empty text, so size() - 1 below can't wrap round.
    const auto lines = linesOf(text, face, right - left);
    const double pitch = pitchOf(face);
    const double capital = face.points * 96 / 72 * 0.72;
    // Centred is the block from the top of the first line's capitals to the last baseline. Two
    // lines of 8 points between 0 and 40: pitch 12, capital 7.68, so (40 - 12 + 7.68) / 2 = 17.84,
    // and 10.16 stay free above and below.
    double baseline = (top + bottom - pitch * double(lines.size() - 1) + capital) / 2;
    for (const auto &line : lines) {
        this->text(left, right, qRound(baseline), line, face, align);
        baseline += pitch;
    }
}

void Band::rule(int x1, int y1, int x2, int y2, float pen)
{
    page_->rules.push_back({x1, top_ + y1, x2, top_ + y2, pen});
}

void Band::box(int left, int top, int right, int bottom, float pen)
{
    page_->boxes.push_back({left, top_ + top, right, top_ + bottom, pen});
}

void Band::fill(int left, int top, int right, int bottom, Shade shade)
{
    if (shade != Shade::None)
        page_->fills.push_back({left, top_ + top, right, top_ + bottom, shade});
}

int pitchOf(Face face)
{
    return qRound(face.points * 96 / 72 * 1.15);
}

double widthOf(std::string_view text, Face face)
{
    const SetFace &set = setFace(face);
    double sum = 0;
    for (const char byte : text) {
        // A byte with the high bit set is part of a longer UTF-8 character, so the sum so far is
        // dropped and the whole text is decoded and measured.
        if (byte & 0x80)
            return set.advance(qString(text)) / fine;
        sum += set.advance(char16_t(byte));
    }
    return sum / fine;
}

std::pair<double, double> extentOf(const Page::Text &text)
{
    const double room = text.right - text.left;
    const double width = std::min(widthOf(text.text, text.face), room);
    const double before = text.align == Align::Left    ? 0
                          : text.align == Align::Right ? room - width
                                                       : (room - width) / 2;
    return {text.left + before, text.left + before + width};
}

std::vector<std::string> linesOf(std::string_view text, Face face, int width, int most)
{
    const bool plain = std::ranges::none_of(text, [](unsigned char byte) { return byte < ' '; });
    // Bytes are compared with a limit on characters. As UTF-8 never has fewer bytes than
    // characters, this can only send a text the long way, not let too long a one through.
    if (plain && std::ssize(text) <= most && widthOf(text, face) <= width)
        return {std::string(text)};
    // The pair goes first, or each would turn into two line ends.
    const QString whole = qString(text).replace("\r\n", "\n").replace("\r", "\n").replace("\t", "    ");
    std::vector<std::string> lines;
    for (QStringView rest : QStringView(whole).split(u'\n')) {
        do {
            const auto taken = fitting(rest, setFace(face), double(width) * fine, most);
            lines.push_back(rest.first(taken).toString().toStdString());
            rest = rest.sliced(taken);
            // Blanks at the break belong to neither line; those at the start of a paragraph stay.
            while (rest.startsWith(u' '))
                rest = rest.sliced(1);
        } while (!rest.isEmpty());
    }
    return lines;
}

void paint(const Page &page, QPainter &painter)
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing, false); // straight rules stay crisp
    for (const auto &fill : page.fills)
        painter.fillRect(fill.left, fill.top, fill.right - fill.left, fill.bottom - fill.top, colourOf(fill.shade));
    painter.setBrush(Qt::NoBrush);
    for (const auto &box : page.boxes) {
        painter.setPen(QPen(Qt::black, double(box.pen), Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
        painter.drawRect(box.left, box.top, box.right - box.left, box.bottom - box.top);
    }
    for (const auto &rule : page.rules) {
        painter.setPen(QPen(Qt::black, double(rule.pen), Qt::SolidLine, Qt::FlatCap));
        painter.drawLine(rule.x1, rule.y1, rule.x2, rule.y2);
    }
    painter.setPen(Qt::black);
    painter.setRenderHint(QPainter::TextAntialiasing);
    // Only now, as fills, boxes and rules are in page units while paintText() counts in the fine
    // one.
    painter.scale(1.0 / fine, 1.0 / fine);
    for (const auto &text : page.texts)
        paintText(text, painter);
    painter.restore();
}
