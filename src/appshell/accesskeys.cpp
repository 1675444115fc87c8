// The letters by which menu entries are chosen from the keyboard.
#include "appshell/mainwindow.h"

#include <QSet>

namespace {

// Where the key of a caption may stand, the best places first: a capital that begins a word, any
// beginning of a word, any letter or digit. The chapter that reports begin with says little.
std::vector<qsizetype> places(const QString &caption)
{
    const qsizetype dash = caption.indexOf(" - ");
    std::vector<qsizetype> capitals, beginnings, others;
    for (qsizetype i = 0; i < caption.size(); ++i) {
        if (!caption[i].isLetterOrNumber() || caption[i].unicode() > 127) // an accented letter may take two keys
            continue;
        const bool begins = i > dash && (i == 0 || !caption[i - 1].isLetterOrNumber());
        (!begins ? others : caption[i].isUpper() ? capitals : beginnings).push_back(i);
    }
    capitals.insert(capitals.end(), beginnings.begin(), beginnings.end());
    capitals.insert(capitals.end(), others.begin(), others.end());
    return capitals;
}

} // namespace

std::vector<QString> withAccessKeys(std::vector<QString> captions)
{
    QSet<QChar> taken;
    for (const QString &caption : captions)
        if (const qsizetype mark = caption.indexOf('&'); mark >= 0)
            taken.insert(caption[mark + 1].toLower());
    for (QString &caption : captions) {
        if (caption.contains('&'))
            continue;
        for (qsizetype place : places(caption)) {
            const QChar key = caption[place].toLower();
            if (taken.contains(key))
                continue;
            taken.insert(key);
            caption.insert(place, '&');
            break;
        }
    }
    return captions;
}
