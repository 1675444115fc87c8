// The grid of every window: rows loaded by the screenful, from wherever they come.
#pragma once

#include "screen/input.h"

#include <QAbstractTableModel>
#include <QTableView>
#include <functional>
#include <optional>
#include <vector>

struct Column
{
    QString caption;
    Mask mask;
    // What a row shows here: a value as Input holds it.
    std::function<QString(const AnyRow &)> value;
    bool whole = false;    // gets room for its longest text, however long
    bool totalled = false; // makes the total below the grid; without such a one, the last amount does

    // A field of the row itself.
    static Column of(const QString &caption, const AnyField &field, bool capitals = false);
};

// For columns that show a field of another table's row, which these fields of the listed row name.
std::function<QString(const AnyRow &)> lookUp(Tables &tables, AnyTag tag, const std::vector<AnyField> &key,
                                              AnyField shown, const QString &otherwise = {});

// How wide a column must be for its caption and its widest values.
int columnWidthFor(const QFontMetrics &metrics, const QString &caption, const Mask &mask);

class GridModel : public QAbstractTableModel
{
public:
    static constexpr int limit = 10000;
    // Gives the next row, or nothing at the end.
    using NextRow = std::function<std::optional<AnyRow>()>;

    GridModel(std::vector<Column> columns, QObject *parent);

    void load(NextRow next); // again from the first row
    void loadAll();
    // Orders the rows, those of later loads too, by what a column holds.
    void sort(int column, Qt::SortOrder order) override;
    int sortedBy() const { return sortedBy_; }
    bool ascendsBy(int column) const { return sortedBy_ == column && order_ == Qt::AscendingOrder; }
    const AnyRow *row(int number) const;
    const std::vector<Column> &columns() const { return columns_; }
    const QString &longest(int column) const { return longest_[std::size_t(column)]; } // of the texts so far

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    bool canFetchMore(const QModelIndex &parent) const override;
    void fetchMore(const QModelIndex &parent) override;

    std::function<void(const QString &)> failed; // told why no more rows come

private:
    struct Line
    {
        AnyRow row;
        std::vector<QString> texts;
        std::size_t loaded; // its place as the rows came
    };
    void fetch(int count);
    void putInOrder();
    void guard(const std::function<void()> &job);

    std::vector<Column> columns_;
    std::vector<Line> lines_;
    std::vector<QString> longest_;
    NextRow next_;
    int sortedBy_ = -1; // column; -1: as the rows come
    Qt::SortOrder order_ = Qt::AscendingOrder;
};

class Grid : public QTableView
{
public:
    Grid(std::vector<Column> columns, QWidget *parent);

    // The cursor goes to the first row that is to be marked, if it is among those loaded; else to that at this place,
    // or to the first when there are fewer.
    using Marks = std::function<bool(const AnyRow &)>;
    void load(GridModel::NextRow next, int place = 0, const Marks &marks = nullptr);
    void sort(int column, Qt::SortOrder order);
    void sortByHeaders();      // a click on a column's caption orders the rows by it, another one turns them round
    void keepTotalledInView(); // that column stands at the right edge while it would lie beyond it
    const AnyRow *current() const;
    bool empty() const { return model_->rowCount() == 0; }

    void first();
    void previous();
    void next();
    void last();

    QSize sizeHint() const override;

    std::function<void()> chosen; // after a double click on a row

protected:
    void resizeEvent(QResizeEvent *event) override;
    void updateGeometries() override;
    void scrollContentsBy(int right, int down) override;

private:
    void go(int row);
    void fitColumns();
    void placeKept();

    GridModel *model_;
    std::vector<int> widths_;    // that show the columns' widest values whole
    bool dragged_ = false;       // the user has given them others
    QTableView *kept_ = nullptr; // shows one column once more
    int keptColumn_ = -1;
};
