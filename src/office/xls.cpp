// Reads ".xls": a small file system of sectors, in which one stream holds the workbook as a row of records.
// It is done here because the library at hand gives a formula's cell as empty, which would pass for 0.
#include "office/sheet.h"

#include <QString>
#include <bit>
#include <vector>

class SheetValues::OldFormat
{
public:
    OldFormat(SheetValues &sheet, std::string_view file, Progress &progress)
        : sheet_(sheet), progress_(progress), stream_(workbookIn(file))
    {
    }

    void read()
    {
        next_ = readGlobals();
        if (nextRecord() != Begin)
            throw Damaged();
        for (int depth = 1; depth > 0; progress_.step()) { // a chart stands inside with a beginning and an end
            const Type type = nextRecord();
            depth += (type == Begin) - (type == End);
            if (depth == 1)
                readCells(type);
        }
    }

private:
    enum Type : std::uint16_t {
        Formula = 0x06,
        End = 0x0A,
        DateMode = 0x22,
        Password = 0x2F,
        Continued = 0x3C,
        Window = 0x3D,
        SheetPlace = 0x85,
        ShortNumbers = 0xBD,
        RichText = 0xD6,
        SharedTexts = 0xFC,
        SharedText = 0xFD,
        Number = 0x203,
        Text = 0x204,
        TruthOrError = 0x205,
        FormulaText = 0x207,
        ShortNumber = 0x27E,
        Begin = 0x809,
    };

    static std::string_view part(std::string_view bytes, std::size_t place, std::size_t size)
    {
        if (place > bytes.size() || size > bytes.size() - place)
            throw Damaged();
        return bytes.substr(place, size);
    }

    static std::uint64_t whole(std::string_view bytes, std::size_t place, std::size_t size)
    {
        std::uint64_t value = 0;
        int shift = -8;
        for (const char byte : part(bytes, place, size))
            value |= std::uint64_t(std::uint8_t(byte)) << (shift += 8);
        return value;
    }

    // ---- The sectors

    static constexpr std::uint64_t lastSector = 0xFFFFFFFA; // higher numbers are marks

    // The sectors that `links` leads through, one behind the other. The file's last one may be short.
    static std::string chain(std::string_view sectors, std::size_t size, std::string_view links, std::uint64_t sector)
    {
        std::string bytes;
        for (; sector <= lastSector; sector = whole(links, sector * 4, 4)) {
            if (sector * size >= sectors.size() || bytes.size() >= sectors.size()) // outside, or in a circle
                throw Damaged();
            bytes += sectors.substr(sector * size, size);
        }
        return bytes;
    }

    static std::string workbookIn(std::string_view file)
    {
        constexpr std::size_t entrySize = 128, smallSector = 64;
        constexpr std::string_view name("W\0o\0r\0k\0b\0o\0o\0k\0\0", 17);
        if (!file.starts_with("\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1"))
            throw Damaged();
        const std::size_t size = whole(file, 30, 2) == 12 ? 4096 : 512;
        const std::string_view sectors = part(file, size, file.size() - size);

        std::string places(part(file, 76, 436)), links; // of the sectors that hold the links
        for (auto more = whole(file, 68, 4); more <= lastSector && places.size() < file.size();) {
            places += part(sectors, more * size, size - 4);
            more = whole(sectors, (more + 1) * size - 4, 4);
        }
        for (std::size_t i = 0; i < whole(file, 44, 4) && links.size() < file.size(); ++i)
            links += part(sectors, whole(places, i * 4, 4) * size, size);

        const auto stream = [&](std::uint64_t first) { return chain(sectors, size, links, first); };
        const std::string entries = stream(whole(file, 48, 4));
        std::size_t entry = entrySize;
        while (part(entries, entry, name.size()) != name)
            entry += entrySize;
        const std::uint64_t first = whole(entries, entry + 116, 4), length = whole(entries, entry + 120, 4);
        const bool small = length < whole(file, 56, 4); // those lie inside the first entry's stream
        const std::string bytes =
            small ? chain(stream(whole(entries, 116, 4)), smallSector, stream(whole(file, 60, 4)), first)
                  : stream(first);
        return std::string(part(bytes, 0, length));
    }

    // ---- The records

    Type nextRecord()
    {
        const auto type = Type(whole(stream_, next_, 2));
        if (type == 0) // a disk gives zeros for what it has lost
            throw Damaged();
        rest_ = part(stream_, next_ + 4, whole(stream_, next_ + 2, 2));
        next_ += 4 + rest_.size();
        return type;
    }

    // What has no room in one record goes on in the next. Whether it does so here.
    bool goesOn()
    {
        if (!rest_.empty())
            return false;
        if (nextRecord() != Continued)
            throw Damaged();
        return true;
    }

    std::uint64_t take(std::size_t size)
    {
        goesOn();
        const std::uint64_t value = whole(rest_, 0, size);
        rest_.remove_prefix(size);
        return value;
    }

    void skip(std::uint64_t size)
    {
        while (size-- > 0)
            take(1);
    }

    std::string_view takeText()
    {
        constexpr std::uint64_t wide = 1, phonetic = 4, styled = 8;
        const std::uint64_t length = take(2);
        std::uint64_t flags = take(1);
        std::uint64_t extras = flags & styled ? take(2) * 4 : 0;
        extras += flags & phonetic ? take(4) : 0;
        QString text;
        for (std::uint64_t i = 0; i < length; ++i) {
            if (goesOn())
                flags = take(1);
            text += QChar(char16_t(take(flags & wide ? 2 : 1)));
            if (text.back().isNull()) // lost, too
                throw Damaged();
        }
        skip(extras);
        return sheet_.keep(text);
    }

    // Thirty bits of a whole or a floating number, perhaps in hundredths.
    double takeShortNumber()
    {
        const std::uint64_t bits = take(4);
        const double number = bits & 2 ? std::int32_t(bits) >> 2 : std::bit_cast<double>(bits >> 2 << 34);
        return bits & 1 ? number / 100 : number;
    }

    // Each stands there once: several empty ones are zeros that the disk gave.
    void readSharedTexts()
    {
        constexpr std::string_view empty("\0\0\0", 3);
        int empties = 0;
        for (std::uint64_t count = take(8) >> 32; count > 0; --count) {
            empties += rest_.starts_with(empty);
            if (empties > 1)
                throw Damaged();
            texts_.push_back(takeText());
        }
    }

    // What all sheets share. Returns the place of the current one.
    std::size_t readGlobals()
    {
        if (nextRecord() != Begin || take(2) != 0x600) // the version of 1997
            throw Damaged();
        std::vector<std::size_t> tabs; // a chart's is 0
        std::size_t current = 0;
        for (Type type; (type = nextRecord()) != End;) {
            if (type == Password)
                throw Damaged();
            if (type == DateMode)
                sheet_.from1904_ = take(2) != 0;
            if (type == Window)
                current = whole(rest_, 10, 2);
            if (type == SheetPlace)
                tabs.push_back(whole(rest_, 5, 1) == 0 ? whole(rest_, 0, 4) : 0);
            if (type == SharedTexts)
                readSharedTexts();
        }
        if (current >= tabs.size() || tabs[current] == 0)
            current =
                std::size_t(std::ranges::find_if(tabs, [](std::size_t place) { return place != 0; }) - tabs.begin());
        if (current == tabs.size())
            throw Damaged();
        return tabs[current];
    }

    void readCells(Type type)
    {
        if (type == FormulaText)
            return put(takeText());
        const auto ofCells = {Formula, ShortNumbers, RichText, SharedText, Number, Text, TruthOrError, ShortNumber};
        if (std::ranges::count(ofCells, type) == 0)
            return;
        cell_.first = int(take(2)) + 1;
        cell_.second = int(take(2)) + 1;
        if (type == ShortNumbers) {
            for (; rest_.size() >= 6; ++cell_.second)
                put(takeValue(ShortNumber));
        } else {
            put(takeValue(type));
        }
    }

    Value takeValue(Type type)
    {
        skip(2); // its look
        switch (type) {
        case ShortNumber:
            return takeShortNumber();
        case Text:
        case RichText:
            return takeText();
        case SharedText:
            if (const std::uint64_t number = take(4); number < texts_.size())
                return texts_[number];
            throw Damaged();
        case Number:
        case Formula: {
            constexpr std::uint64_t noNumber = 0xFFFF, emptyText = 3; // another text follows in its own record
            const std::uint64_t bits = take(8);
            if (bits >> 48 != noNumber)
                return std::bit_cast<double>(bits);
            return std::string_view((bits & 0xFF) == emptyText ? "" : noValue);
        }
        default:
            return noValue;
        }
    }

    void put(Value value) { sheet_.cells_.insert_or_assign(cell_, value); }

    SheetValues &sheet_;
    Progress &progress_;
    const std::string stream_;
    std::size_t next_ = 0;                // the place of the next record
    std::string_view rest_;               // of the one at hand
    std::vector<std::string_view> texts_; // the shared ones
    std::pair<int, int> cell_;            // the last one named
};

void SheetValues::readXls(std::string_view bytes, Progress &progress)
{
    OldFormat(*this, bytes, progress).read();
}
