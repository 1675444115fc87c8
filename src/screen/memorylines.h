// Lines held in memory, for an EditGrid: what each column shows of a line, and where a typed value
// goes, is a description.
#pragma once

#include "screen/editgrid.h"

template <class Line> class MemoryLines : public GridSource
{
public:
    struct Column
    {
        EditColumn look;
        std::function<QString(const Line &)> value;                              // as Input holds it
        std::function<void(Line &, const QString &)> typed = nullptr;            // none: only shown
        std::function<bool(const Line &)> closed = nullptr;                      // takes no input in this line
        std::function<Refusal(const Line &, const QString &)> refuses = nullptr; // keeps the user in the cell
    };

    // Without `update` nothing is typed into.
    explicit MemoryLines(std::vector<Column> columns, bool update = false)
        : update_(update), columns_(std::move(columns))
    {
    }

    std::vector<Line> lines;

    std::vector<EditColumn> columns() const
    {
        std::vector<EditColumn> looks;
        for (const Column &column : columns_)
            looks.push_back(column.look);
        return looks;
    }
    Line *at(int row) { return row >= 0 && row < rows() ? &lines[std::size_t(row)] : nullptr; }

    int rows() const override { return int(lines.size()); }
    QString value(int row, int column) const override
    {
        return columns_[std::size_t(column)].value(lines[std::size_t(row)]);
    }
    bool takesInput(int row, int column) const override
    {
        const Column &of = columns_[std::size_t(column)];
        return update_ && of.typed && !(of.closed && of.closed(lines[std::size_t(row)]));
    }
    Refusal put(int row, int column, const QString &value) override
    {
        const Column &of = columns_[std::size_t(column)];
        Line &line = lines[std::size_t(row)];
        const Refusal why = of.refuses ? of.refuses(line, value) : Refusal();
        if (!why)
            of.typed(line, value);
        return why;
    }

private:
    const bool update_;
    const std::vector<Column> columns_;
};
