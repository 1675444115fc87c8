// Reads ".xlsx": XML files in a ZIP archive, whose check sums tell a damaged one.
#include "office/sheet.h"

#include <QDir>
#include <QXmlStreamReader>
#include <memory>
#include <zip.h>

// Follows the archive's parts in the order in which they refer to each other: relations give the
// files of the sheets, the workbook tells which sheet is current and how days count, and shared
// texts are gathered before the cells that name them by position. walk() unpacks a part and calls
// back at each element; readCell() and textIn() read on to the end of theirs, so that walk()
// resumes behind it. Values go straight into the SheetValues given, and what can't be read ends in
// Damaged.
class SheetValues::NewFormat
{
public:
    NewFormat(SheetValues &sheet, std::string_view file, Progress &progress)
        : sheet_(sheet), progress_(progress), largestPart_(largestPartOf(file))
    {
        // The 0 leaves the bytes with the caller: they are neither copied nor freed, and must
        // outlive this object.
        zip_source_t *source = zip_source_buffer_create(file.data(), file.size(), 0, nullptr);
        archive_.reset(zip_open_from_source(source, ZIP_RDONLY, nullptr));
        if (archive_ == nullptr) {
            // Only a successful opening hands the source over to the archive; after a failed one
            // it is still ours to free.
            zip_source_free(source);
            throw Damaged();
        }
    }

    void read()
    {
        std::map<QString, QString> sheets; // their files, by the names under which the workbook knows them
        QString texts;
        std::vector<QString> tabs;
        std::size_t current = 0;
        walk("xl/_rels/workbook.xml.rels", [&](QXmlStreamReader &xml) {
            const QString type = attribute(xml, u"Type"), target = attribute(xml, u"Target");
            // A target with a leading slash counts from the root of the archive, others from "xl":
            // "/xl/worksheets/sheet1.xml" and "worksheets/sheet1.xml" are the same file.
            const QString file = QDir::cleanPath(target.startsWith('/') ? target.mid(1) : "xl/" + target);
            if (type.endsWith("/worksheet"))
                sheets[attribute(xml, u"Id")] = file;
            else if (type.endsWith("/sharedStrings"))
                texts = file;
        });
        walk("xl/workbook.xml", [&](QXmlStreamReader &xml) {
            if (const QString mode = attribute(xml, u"date1904"); mode == "1" || mode == "true")
                sheet_.from1904_ = true;
            if (xml.name() == u"workbookView")
                current = attribute(xml, u"activeTab").toUInt();
            else if (xml.name() == u"sheet")
                tabs.push_back(sheets[attribute(xml, u"id")]);
        });
        // Falls back to the first worksheet; if there is none, the index equals the size and is
        // refused below.
        if (current >= tabs.size() || tabs[current].isEmpty()) // a chart
            current = std::size_t(std::ranges::find_if_not(tabs, &QString::isEmpty) - tabs.begin());
        if (current == tabs.size())
            throw Damaged();
        if (!texts.isEmpty())
            walk(texts, [this](QXmlStreamReader &xml) {
                if (xml.name() == u"si")
                    texts_.push_back(sheet_.keep(textIn(xml)));
            });
        walk(tabs[current], [this](QXmlStreamReader &xml) {
            if (xml.name() == u"row")
                beginRow(attribute(xml, u"r"));
            else if (xml.name() == u"c")
                readCell(xml);
        });
    }

private:
    // The limits of the format, 1,048,576 rows and 16,384 columns.
    static constexpr int lastRow = 1 << 20, lastColumn = 1 << 14;

    // Real sheets pack to a twentieth or so; one that is made to fill the memory, to a thousandth.
    static qsizetype largestPartOf(std::string_view file)
    {
        // A file of 1 MB may have parts of up to 104 MB; from 1.96 MB on the cap of 200 MB holds.
        // This bounds each part, not their sum.
        return std::min<qsizetype>(4'000'000 + 100 * std::ssize(file), 200'000'000);
    }

    QByteArray unpacked(const QString &name)
    {
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t *)> file(
            zip_fopen(archive_.get(), name.toUtf8(), ZIP_FL_NOCASE), zip_fclose);
        QByteArray bytes;
        char block[16384];
        // Becomes 0 only when a part was read to its end. It stays -1 for a missing part, turns
        // negative on a read error or a wrong check sum, and stays positive when the size limit
        // stops the loop.
        zip_int64_t size = -1;
        while (file != nullptr && bytes.size() < largestPart_ &&
               (size = zip_fread(file.get(), block, sizeof block)) > 0)
            bytes.append(block, size);
        if (size != 0)
            throw Damaged();
        return bytes;
    }

    // Stops at the start of every element of a file.
    void walk(const QString &name, const std::function<void(QXmlStreamReader &)> &visit)
    {
        QXmlStreamReader xml(unpacked(name));
        for (; !xml.atEnd(); progress_.step()) {
            if (xml.readNext() == QXmlStreamReader::DTD) // no workbook has one, and its entities swell a text
                throw Damaged();
            if (xml.isStartElement())
                visit(xml);
        }
        // The loop ends at an error just as at the proper end, so only this tells them apart.
        if (xml.hasError())
            throw Damaged();
    }

    static QString attribute(const QXmlStreamReader &xml, QStringView name) // in whatever name space
    {
        for (const QXmlStreamAttribute &held : xml.attributes())
            if (held.name() == name)
                return held.value().toString();
        return {};
    }

    // It may stand in runs of different looks.
    static QString textIn(QXmlStreamReader &xml, bool inRun = false)
    {
        // Starts on the element that holds the text and returns at its end. Phonetic hints have
        // elements of their own, which are skipped with the text inside. A run within a run is
        // skipped too, so the recursion goes one level deep at most.
        QString text;
        while (xml.readNextStartElement()) {
            if (xml.name() == u"t")
                text += xml.readElementText();
            else if (xml.name() == u"r" && !inRun)
                text += textIn(xml, true);
            else
                xml.skipCurrentElement();
        }
        return text;
    }

    // Rows and cells without an address follow the one before.
    void beginRow(const QString &address)
    {
        // The column goes back to 0, so that a first cell without an address lands in column 1. An
        // address that is no number becomes 0 and is refused.
        cell_ = {address.isEmpty() ? cell_.first + 1 : address.toInt(), 0};
        if (cell_.first < 1 || cell_.first > lastRow)
            throw Damaged();
    }

    void readCell(QXmlStreamReader &xml)
    {
        const QString address = attribute(xml, u"r"), type = attribute(xml, u"t");
        int column = 0;
        // Letters are digits to the base 26, from A = 1: in "AB12" A gives 1 and B makes it 1 * 26
        // + 2 = 28. Three letters reach past the last column, and stopping there keeps the sum
        // from overflowing. The row comes from beginRow() alone.
        for (const QChar letter : address.left(3))
            if (letter >= 'A' && letter <= 'Z')
                column = column * 26 + letter.unicode() - 'A' + 1;
        cell_.second = column > 0 ? column : cell_.second + 1;
        if (cell_.second > lastColumn)
            throw Damaged();

        std::optional<QString> held;
        bool formula = false;
        while (xml.readNextStartElement()) {
            formula |= xml.name() == u"f";
            if (xml.name() == u"v")
                held = xml.readElementText();
            else if (xml.name() == u"is")
                held = textIn(xml);
            else
                xml.skipCurrentElement();
        }
        // A cell with nothing but a look is left out, so it doesn't count for lastRow(). A formula
        // saved without a result becomes "#ERROR" rather than pass for an empty cell, which
        // figure() would give as 0.
        if (formula || (held && !held->isEmpty()))
            sheet_.cells_.insert_or_assign(cell_, held ? valueOf(type, *held) : Value(noValue));
    }

    Value valueOf(const QString &type, const QString &held) const
    {
        bool good = false;
        if (type == "s") {
            const std::size_t number = held.toUInt(&good);
            if (!good || number >= texts_.size())
                throw Damaged();
            return texts_[number];
        }
        if (type == "str" || type == "inlineStr")
            return sheet_.keep(held);
        // Keeps the date of "2024-03-05T00:00:00", which is its first ten characters.
        if (type == "d")
            return sheet_.keep(held.left(10));
        const double number = held.toDouble(&good);
        // Truth values and errors have types of their own and end as "#ERROR", even where the
        // content reads as a number, such as the "1" of a true.
        return good && (type.isEmpty() || type == "n") ? Value(number) : Value(noValue);
    }

    SheetValues &sheet_;
    Progress &progress_;
    const qsizetype largestPart_;
    // Discarding closes the archive without writing anything back.
    std::unique_ptr<zip_t, void (*)(zip_t *)> archive_{nullptr, zip_discard};
    std::vector<std::string_view> texts_; // the shared ones
    std::pair<int, int> cell_;            // the last one read
};

void SheetValues::readXlsx(std::string_view bytes, Progress &progress)
{
    NewFormat(*this, bytes, progress).read();
}
