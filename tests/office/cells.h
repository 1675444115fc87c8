// A workbook as LibreOffice reads it, whatever the language of the machine.
#pragma once

#include "office/document.h"

#include <QFile>
#include <QStandardPaths>
#include <QXmlStreamReader>

inline bool libreOfficeIsInstalled()
{
    return !QStandardPaths::findExecutable("soffice").isEmpty();
}

// A line for each row, a word for each cell that holds something: "text" 2015-03-31 -1.5 =formula
inline std::string cellsOf(const std::filesystem::path &workbook)
{
    QFile file(QString::fromStdString(convertDocument(workbook, "fods", Progress::silent()).value()));
    file.open(QIODevice::ReadOnly);
    QString cells;
    for (QXmlStreamReader xml(&file); !xml.atEnd(); xml.readNext()) {
        if (xml.isEndElement() && xml.name() == u"table-row")
            cells += '\n';
        const QXmlStreamAttributes cell = xml.attributes();
        if (!xml.isStartElement() || xml.name() != u"table-cell" || !cell.hasAttribute("office:value-type"))
            continue;
        if (cell.hasAttribute("table:formula"))
            cells += '=';
        if (cell.value("office:value-type") == u"string")
            cells += '"' + xml.readElementText(QXmlStreamReader::IncludeChildElements).trimmed() + "\" ";
        else
            cells += cell.value("office:value").toString() + cell.value("office:date-value").toString() + ' ';
    }
    return cells.trimmed().toStdString();
}
