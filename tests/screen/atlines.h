// A desk from which the forms with lines of a filing are opened.
#pragma once

#include "screen/headerform.h"
#include "screen/lists.h"

class AtLines : public AtList
{
protected:
    explicit AtLines(Date reportDate = Date(31, 3, 2015)) : filing{"A", "0001", reportDate, 0}
    {
        add(tables, Row<ENTREGAS>().set(filing));
    }

    void inForm(const std::function<void(Window &, const Filing &)> &open, const std::function<void(HeaderForm &)> &use)
    {
        User::in([&] { open(desk, filing); }, [&](Window &form) { use(dynamic_cast<HeaderForm &>(form)); });
    }

    // What a line shows, from left to right.
    static std::string line(HeaderForm &form, int row)
    {
        const EditGrid &grid = form.lines().grid();
        QStringList texts;
        for (int column = 0; column < grid.model()->columnCount(); ++column)
            if (!grid.isColumnHidden(column))
                texts << grid.model()->index(row, column).data().toString();
        return toText(texts.join('|'));
    }
    static std::string cursorIn(HeaderForm &form) // the caption of its column
    {
        const EditGrid &grid = form.lines().grid();
        return toText(grid.model()->headerData(grid.currentIndex().column(), Qt::Horizontal).toString().simplified());
    }
    int stamp() { return other.find(ENTREGAS::ientreg1, filing).value()[ENTREGAS::infulttrf]; }

    const Filing filing;
};
