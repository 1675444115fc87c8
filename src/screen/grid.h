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
    Picture picture;
    // What a row shows here: a value as Input holds it.
    std::function<QString(const AnyRow &)> value;

    // A field of the row itself.
    static Column of(const QString &caption, const AnyField &field, bool capitals = false);
};

class GridModel : public QAbstractTableModel
{
public:
    static constexpr int limit = 10000;
    // Gives the next row, or nothing at the end.
    using NextRow = std::function<std::optional<AnyRow>()>;

    GridModel(std::vector<Column> columns, QObject *parent);

    void load(NextRow next); // again from the first row
    void loadAll();
    const AnyRow *row(int number) const;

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
    };
    void fetch(int count);

    std::vector<Column> columns_;
    std::vector<Line> lines_;
    NextRow next_;
};

class Grid : public QTableView
{
public:
    Grid(std::vector<Column> columns, QWidget *parent);

    void load(GridModel::NextRow next);
    const AnyRow *current() const;
    bool empty() const { return model_->rowCount() == 0; }

    void first();
    void previous();
    void next();
    void last();

    QSize sizeHint() const override;

    std::function<void()> chosen; // after a double click on a row

private:
    void go(int row);

    GridModel *model_;
    int wanted_ = 0; // width that shows all columns whole
};
