// What the windows that list accounts share: a grid of lines that are loaded at once.
#pragma once

#include "analyticbalance/analyticbalance.h"
#include "screen/gridsizes.h"
#include "screen/memorylines.h"
#include "screen/messages.h"
#include "screen/window.h"

class QLabel;

template <class Line> class AccountsWindow : public Window
{
public:
    void first() override { grid_.first(); }
    void previous() override { grid_.previous(); }
    void next() override { grid_.next(); }
    void last() override { grid_.last(); }

protected:
    using Columns = std::vector<typename MemoryLines<Line>::Column>;

    AccountsWindow(Window &opener, Columns columns, bool update)
        : Window(Kind::Panel, opener.tables(), &opener), rows_(std::move(columns), update),
          grid_(rows_.columns(), EditGrid::Enter::Down, rows_, *this)
    {
        setWindowFlag(Qt::WindowMaximizeButtonHint);
        showStatusLine();
        makeSizesDraggable(grid_);
        grid_.setFocus();
    }

    // Lists other lines. When they can't be read, those that are listed stay.
    bool list(const std::function<std::vector<Line>()> &read, bool cancellable)
    {
        if (!work([&] { rows_.lines = read(); }, cancellable))
            return false;
        const bool tooMany = rows_.rows() > GridModel::limit;
        if (tooMany)
            rows_.lines.resize(GridModel::limit);
        grid_.reload();
        sayEmpty(rows_.lines.empty());
        if (tooMany)
            tell(this, QString("Numero de lineas excedio el limite de %1").arg(GridModel::limit));
        return true;
    }

    const Line *current() { return rows_.at(grid_.row()); }

    MemoryLines<Line> rows_;
    EditGrid grid_;
};

// One in which amounts are typed. They stay in its lines until they are stored.
class AmountsWindow : public AccountsWindow<BalanceLine>
{
public:
    using Column = MemoryLines<BalanceLine>::Column;
    static Column codeColumn(const QString &caption);
    static Column nameColumn(const QString &caption);
    static Column amountColumn(const QString &caption, const QColor &colour = {});

    bool load(); // the stored lines; the cursor stays on its account
    void confirm() override { grid_.enter(); }
    void refresh() override;

protected:
    AmountsWindow(Window &opener, Filing filing, Columns columns, bool update);

    virtual std::vector<BalanceLine> storedLines() = 0;

    // Runs what stores amounts, and tells the texts that it returns. False when it failed.
    bool store(const std::function<std::vector<std::string>()> &job);
    bool mayDiscard(); // the typed amounts that aren't stored, if there are any
    std::ptrdiff_t unstored() const;
    bool eventFilter(QObject *watched, QEvent *event) override;

    const Filing filing_;
    const bool update_;

private:
    void showUnstored();

    bool foundNone_ = false; // at the last load
};

QLabel *boldLabel(const QString &text, QWidget *window);
