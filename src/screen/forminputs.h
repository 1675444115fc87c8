// The inputs of a form: where they stand, the row that they show, and what was typed over it.
#pragma once

#include "screen/form.h"

class QGridLayout;

class FormInputs
{
public:
    // `takesInput` says it of each field.
    FormInputs(Window &window, std::vector<FormField> fields, AnyRow row,
               const std::function<bool(const FormField &)> &takesInput);

    QLayout *layOut(bool below); // the fields above or below the lines; none when there are none

    std::size_t size() const { return places_.size(); }
    Input &operator[](std::size_t place) { return *places_[place].input; }
    const FormField &field(std::size_t place) const { return places_[place].field; }
    std::optional<std::size_t> placeOf(const QObject *widget) const;
    std::size_t placeOf(const AnyField &field) const;
    bool editable(std::size_t place) const { return places_[place].editable && !places_[place].hidden; }
    void setHidden(std::size_t place, bool hidden);    // with its label; what was typed there still counts
    std::size_t editableFrom(std::size_t place) const; // size() when none follows
    void closeKey();                                   // its fields take no more input
    std::size_t keyEnd() const;                        // the place behind the last key field

    const AnyRow &row() const { return row_; } // as it was read, or a new one
    void show(const AnyRow &row);
    void showUnderChanges(const AnyRow &row); // what the user has changed stays as it is
    AnyRow typed() const;                     // the row with the changes that can be taken
    bool changed() const;                     // keys don't count
    bool keyChanged() const;
    bool wouldOverwrite(const AnyRow &row); // what somebody else has changed since the user's row was read

    Refusal refusal(std::size_t place); // of what stands there, by its mask and the row that it names
    Refusal untold(std::size_t place, const Refusal &warning); // nothing when the user has just had this one
    void deriveAll();                                          // shows anew what follows from the other values

private:
    struct Place
    {
        FormField field;
        Input *input;
        bool offered;        // to the user, in the form's mode
        bool editable;       // and just now
        QString loaded = {}; // the value before the user came
        Refusal warned = {};
        bool hidden = false;

        bool changed() const { return input->value() != loaded || !input->problem().isEmpty(); }
    };

    void add(FormField field, const std::function<bool(const FormField &)> &takesInput);
    QLayout *layOut(std::span<const Place> places, bool below);
    void setEditable(Place &place, bool editable);
    QString valueIn(const AnyRow &row, const AnyField &field);
    Refusal derive(Place &place);

    Window &window_;
    std::vector<Place> places_;
    AnyRow row_;
};
