// Finding one's way in a grid of accounts: the search by code or words, by chapter and by amount, which
// is seen only while it is used; and in the status line, the accounts that the current one belongs to.
#pragma once

#include "screen/editgrid.h"

class QLabel;
class QStandardItemModel;
class QTreeView;

class AccountSearch : public QWidget
{
public:
    struct Columns // of the grid
    {
        int code, name;
        int amount = -1;
    };
    enum class Chapters { InOrder, ByName };

    AccountSearch(Window &window, EditGrid &grid, const GridSource &rows, Columns columns, Chapters chapters);

    void byAccount(const QString &start = {});
    void byChapter();
    void byAmount();
    void go(); // to what is sought; a miss keeps the user in the search
    // The same in passing, when the search is left otherwise. Nothing happens while nothing is sought.
    void goIfSought();
    void resume() { show(), goIfSought(); } // after the grid got other rows
    void close();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void addOffers();
    bool open(const QString &caption, Input *input);
    void offer();
    void showOffers();
    void fillChapters();
    QString above(int row) const; // the names of the accounts that it belongs to
    void sayAbove(int row);
    std::vector<int> matching(const QString &text) const;
    int withCode(const QString &code) const;
    int withAmount() const;
    int withAccount() const;
    int picked() const; // the row of the offer; -1 when none is
    bool maybeSlip() const;
    int sought() const; // its row
    bool tryRow(int row);
    void goTo(int row);

    Window &window_;
    EditGrid &grid_;
    const GridSource &rows_;
    const Columns columns_;
    const Chapters order_;
    QLabel *caption_;
    Entry *account_, *amount_;
    Choice *chapter_;
    Input *used_ = nullptr;
    QStandardItemModel *offered_ = nullptr;
    QTreeView *offers_ = nullptr;
    std::vector<int> found_; // the rows that are offered
    bool unasked_ = false;   // it began with a key that was typed into the grid
    int cameFrom_ = 0;       // a row
};
