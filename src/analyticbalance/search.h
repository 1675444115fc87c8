// The search in a grid of accounts: by code or words of the name, by chapter, by amount. It is seen
// only while it is used.
#pragma once

#include "screen/editgrid.h"

class QCompleter;
class QLabel;
class QStringListModel;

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
    void close();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    void open(const QString &caption, Input *input);
    void offer();
    void fillChapters();
    std::vector<int> matching(const QString &text) const;
    int withCode(const QString &code) const;
    int withAmount() const;
    int withAccount() const;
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
    QStringListModel *offered_;
    QCompleter *completer_;
    std::vector<int> found_; // the rows that are offered
    int cameFrom_ = 0;       // a row
};
