// Data-entry forms: one row of one table. A form is a description; its keys, modes, checks, locks
// and questions are the same for all.
#pragma once

#include "screen/input.h"
#include "screen/window.h"

#include <optional>
#include <string>

class Form;
class QGridLayout;

enum class Mode { Insert, Update, Delete, Display };
Mode modeNamed(const std::string &name); // "INS", "UPD", "DLT", "DSP"

// Why something is refused; nothing when it isn't.
using Refusal = std::optional<QString>;

// The row of another table that a value names. It must be there: "No existe Monedas."
struct Named
{
    AnyTag tag;
    const char *table = "";                                   // as users know it
    std::vector<AnyField> key = {};                           // fields of the form; the field itself when empty
    std::vector<std::pair<std::size_t, AnyField>> shown = {}; // which of the form's fields shows which of its own
    bool optional = false;                                    // an empty value names nothing
};

struct FormField
{
    enum Use { Key, Typed, Shown };

    QString label;
    AnyField field = {}; // where the value is stored; none for a text that is only looked up
    Use use = Typed;
    bool closed = false;  // a key that the opener gives
    Picture picture = {}; // as the field is stored, unless given
    bool capitals = false;
    bool beside = false; // stands beside the field before it
    std::optional<Named> names = {};
    // A value that follows from the others. It is stored where it has a field.
    std::function<QString(Tables &, const AnyRow &)> shown = nullptr;
    std::function<Refusal(Form &)> check = nullptr; // when the cursor passes, and before storing
    std::function<void(Form &)> pick = nullptr;     // F4: a value from a list
};

struct FormDescription
{
    QString title;
    int help;
    const TableDefinition *table;
    std::vector<FormField> fields;
    int fixedParts = 0;      // so many parts of the key stay as the opener gave them
    bool navigation = false; // shows |< < > >| and "Seleccionar"
    bool mayDelete = true;
    std::function<std::optional<AnyRow>(Form &)> choose = nullptr; // a row from the selection list
    std::function<Refusal(Form &)> keyAccepted = nullptr;          // the row is known and held, or it is new
    std::function<Refusal(Form &, AnyRow &)> beforeStore = nullptr;
    std::function<void(Form &, const AnyRow &, Mode)> afterStore = nullptr; // also after a delete
    // Why a row can't be deleted, such as other tables that need it; empty when it can.
    std::function<std::string(Tables &, const AnyRow &)> inUse = nullptr;
};

class Form : public Window
{
public:
    // In automatic mode (none given) the key decides: a row that exists is changed, another one
    // inserted. `start` holds the key, as far as it is known, and values for a new row.
    Form(Window &opener, const FormDescription &description, const AnyRow &start, std::optional<Mode> mode = {});
    // One that stays open beside the main window.
    Form(const std::filesystem::path &folder, QWidget *parent, const FormDescription &description);

    // Shows the row. False when there is nothing to stay open for: the user knows why.
    virtual bool start();
    void runModal();

    Mode mode() const { return mode_; }
    AnyRow typedRow() const; // with what stands in the fields
    Input &input(std::size_t field) { return *inputs_[field]; }
    Input &input(const AnyField &field);

    void confirm() override;
    void remove() override;
    void first() override;
    void previous() override;
    void next() override;
    void last() override;
    void choose() override;
    void chooseField() override;
    void enter(QWidget *from) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool focusNextPrevChild(bool next) override;

    // For forms with lines below their row.
    virtual void rowShown() {}
    virtual void rowStored() { goTo(0); }
    virtual QString deleteQuestion() const { return "Realmente desea eliminar estos datos? "; }
    virtual Refusal deleteLines() { return {}; }
    const AnyRow &row() const { return row_; }
    void goTo(std::size_t field); // or to the next one that takes input
    bool takesInput() const;      // any of its fields

private:
    void build();
    void addField(FormField &field, QGridLayout &grid);
    bool editable(std::size_t field) const;
    bool keyGiven() const;
    std::optional<std::size_t> fieldOf(const QObject *widget) const;

    bool pass(std::size_t from, std::size_t to);
    Refusal refusal(std::size_t field);
    Refusal findNamed(std::size_t field);
    Refusal derive(std::size_t field);
    void deriveAll();
    Refusal acceptKey();
    bool mayDropChanges();
    bool changed() const;

    void showRow(const AnyRow &row, Mode mode);
    void setMode(Mode mode);
    AnyRows allowed(); // the rows that this form may show
    void moveTo(const AnyRows &rows);
    void store();
    Refusal deletable(AnyRow &row);
    void runDelete();

    FormDescription description_;
    std::vector<Input *> inputs_;
    std::vector<QString> loaded_; // the values as they were shown first
    const AnyRow start_;
    AnyRow row_; // as it was read; new in insert mode
    Mode mode_ = Mode::Insert;
    const bool automatic_;
    std::string acceptedKey_; // checked, and its row locked
    std::optional<RowLock> lock_;
    std::size_t current_ = 0;
    bool checking_ = false;
};
