// Filters above a grid, side by side: what is typed there says which rows are listed.
#pragma once

#include "screen/heading.h"
#include "screen/input.h"

#include <QGridLayout>
#include <QLabel>
#include <functional>

class Window;

struct Filter
{
    // An empty filter passes every row. What a text contains is sought without regard to capitals and accents.
    enum Test { Contains, AtLeast, Equals };

    QString label;
    Mask mask;
    // What the filter is held against, as Input holds a value.
    std::function<QString(const AnyRow &)> value;
    Test test = Contains;
    // F4 on the filter: picks its value from a list. The text beside it is the list's as well.
    std::function<void(Window &, QString &value, QString &text)> pick = nullptr;

    static Filter on(const QString &label, const AnyField &field, bool capitals = false);
};

class Filters : public QGridLayout
{
public:
    // `fixed` are labels with values that all rows share; they stand first.
    Filters(const std::vector<Filter> &filters, QWidget *window, const Heading &fixed = {});

    // What is typed counts once it is taken, which each key does, so that all rows of a list pass the same filters.
    bool changed() const { return typed() != taken_; }
    void take();
    bool pass(const AnyRow &row) const;
    bool names(const AnyRow &row) const; // whether what is typed in the list itself is this row's code

    void choose(Window &window); // F4
    // Reloads a list when the user goes to it and has changed a filter. What he types in the list itself
    // goes to a filter, and counts at once.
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
    void add(const QString &label, QWidget *field, QWidget *beside = nullptr);
    std::vector<QString> typed() const;
    Typed *filterFor(QChar first);
    Typed *roomFor(QChar next); // in the filter being typed, or behind it
    bool typeThrough(QKeyEvent &key);
    void narrow(); // the list, while a filter is being typed

    std::vector<Typed> filters_;
    Typed *typing_ = nullptr; // the one that gets the list's keys
    std::vector<QString> taken_;
    bool narrowing_ = false;
    std::function<void()> reload_;
};
