// Filters above a grid: what is typed there says which rows are listed.
#pragma once

#include "screen/input.h"

#include <QFormLayout>
#include <QLabel>
#include <functional>

class Window;

struct Filter
{
    enum Test { Contains, AtLeast, Equals }; // an empty filter passes every row

    QString label;
    Mask mask;
    // What the filter is held against, as Input holds a value.
    std::function<QString(const AnyRow &)> value;
    Test test = Contains;
    bool anyCase = false;
    // F4 on the filter: picks its value from a list. The text beside it is the list's as well.
    std::function<void(Window &, QString &value, QString &text)> pick = nullptr;

    static Filter on(const QString &label, const AnyField &field, bool capitals = false);
};

class Filters : public QFormLayout
{
public:
    Filters(const std::vector<Filter> &filters, QWidget *window);

    // What is typed counts once it is taken, so that all rows of a list pass the same filters.
    bool changed() const { return typed() != taken_; }
    void take() { taken_ = typed(); }
    bool pass(const AnyRow &row) const;

    void choose(Window &window); // F4
    // Reloads a list when the user goes to it and has changed a filter.
    void reloadFor(QWidget *list, const std::function<void()> &reload);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Typed
    {
        Filter filter;
        Input *input;
        QLabel *picked; // the text that the list gave
    };
    std::vector<QString> typed() const;

    std::vector<Typed> filters_;
    std::vector<QString> taken_;
    std::function<void()> reload_;
};
