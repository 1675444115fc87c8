// Data-entry forms: one row of one table. A form is a description; its keys, modes, checks, locks
// and questions are the same for all.
//
// Enter and Tab check the field that they leave; a refused field keeps the cursor. Behind the last
// field, or with "Confirmar", all fields are checked and the row is stored.
//
// The row on screen is either browsed or claimed.
// - Browsed, it is only shown. So it is when the form has come to it, and while the cursor is in its key.
// - The first step that ends behind the key claims the row that the key names: a stored one is read again and held
//   against other users, else a new one begins. Only then does the description's `keyAccepted` run.
// - The claim lasts until the cursor goes back into the key, the form goes to another row, or it is done with this
//   one. A refused claim leaves the row browsed.
// What was typed belongs to the row on screen, claimed or not: only another row replaces it, after a question.
//
//     opened                    the key is     storing leads to            "Eliminar"
//     without a mode            typed          the row; a new one: blank   deletes, and shows the next row
//     the same, for one row     the opener's   the row                     deletes, and begins anew
//     to insert                 typed          the next new row            only moves the cursor
//     to update                 the opener's   the opener                  only moves the cursor
//     to delete                 the opener's   -                           asks at once, and closes
//     to display                the opener's   -                           -
//
// On a row that isn't stored, "Eliminar" only moves the cursor, however the form was opened.
#pragma once

#include "screen/heading.h"
#include "screen/input.h"
#include "screen/window.h"

#include <optional>
#include <string>

class Form;
class FormInputs;
class RowBefore;

enum class Mode { Insert, Update, Delete, Display };

Refusal refusalOf(const std::string &why); // nothing when `why` is empty
Refusal outOfRange(const QString &label);  // for a value that isn't among those allowed

// The row of another table that a value names. It must be there: "No existe Monedas."
struct Named
{
    AnyTag tag;
    const char *table = "";         // as users know it
    std::vector<AnyField> key = {}; // fields of the form; the field itself when empty
    bool optional = false;          // an empty value names nothing
};

// A value that follows from a row, as Input holds it.
using Derived = std::function<QString(Tables &, const AnyRow &)>;
// A field of the row of another table whose primary key these fields hold; empty when there is none.
Derived lookedUp(AnyField shown, std::vector<AnyField> key);

struct FormField
{
    enum Use { Key, Typed, Shown };

    QString label;
    AnyField field = {}; // where the value is stored; none for one that is only shown
    Use use = Typed;
    bool closed = false; // a key that the opener gives
    Mask mask = {};      // as the field is stored, unless given
    bool capitals = false;
    bool beside = false;    // stands beside the field before it; with a label, in a second column
    bool below = false;     // stands below the form's lines, as their total does
    bool newColumn = false; // it and those that follow stand to the right of all before it
    bool strong = false;    // in bold, as a sum among its parts
    // A part of the amount above it. A form that has parts is laid out as a ledger: captions, parts, wholes, and
    // beside those that name a `command` its button.
    bool part = false;
    QString command = {};
    std::optional<Named> names = {};
    Derived shown = nullptr;                          // kept up while the user types; stored where it has a field
    std::function<Refusal(Form &)> check = nullptr;   // when the cursor passes, and before storing
    std::function<Refusal(Form &)> warning = nullptr; // told once, where `check` would refuse
    std::function<void(Form &)> pick = nullptr;       // F4: a value from a list
    // It takes input only while this holds of what is typed; else it shows what the row has.
    std::function<bool(Tables &, const AnyRow &)> openWhile = nullptr;
    std::vector<FormField> followers = {}; // come with it, as a name with its code
};

FormField lookedUpField(const QString &label, AnyField shown, std::vector<AnyField> key); // see lookedUp
FormField beside(FormField field);

// Something of a form's own to do: a button, and an entry of the menu. Not in display mode.
struct FormCommand
{
    QString name; // of the entry and of the command
    QString caption;
    std::function<void(Form &)> run;
};

struct FormDescription
{
    QString title;
    int help;
    const TableDefinition *table;
    std::vector<FormField> fields;
    int fixedParts = 0;                     // so many parts of the key stay as the opener gave them,
    std::vector<AnyField> fixedFields = {}; // and so do these fields: other rows are out of reach
    bool navigation = false;                // shows |< < > >| and "Seleccionar"
    bool mayDelete = true;
    bool hasHelpButton = true;
    bool hasCloseButton = true;                                    // else one of its commands is the way out
    std::function<std::optional<AnyRow>(Form &)> choose = nullptr; // a row from the selection list
    std::function<Refusal(Form &)> keyAccepted = nullptr;          // a row is claimed
    std::function<void()> keyReleased = nullptr;                   // and no longer
    std::function<Refusal(Form &, AnyRow &)> beforeStore = nullptr;
    std::function<QString(Tables &, const AnyRow &)> deletesToo = nullptr; // said in the question; empty: nothing
    std::function<void(Form &, const AnyRow &)> beforeDelete = nullptr;    // the user has agreed
    // What follows from the stored row, also from a deleted one. It may fail or be cancelled: then the row is put back,
    // and nothing is stored. So it writes in one step; where it takes several, `restored` lets them follow the old row.
    std::function<void(Form &, const AnyRow &, Mode)> afterStore = nullptr;
    std::function<void(Form &, const AnyRow &)> restored = nullptr;
    // Why a row can't be deleted, such as other tables that need it; empty when it can.
    std::function<std::string(Tables &, const AnyRow &)> inUse = nullptr;
    std::vector<FormCommand> commands = {};
    Heading heading = {};
    bool shared = false; // its row must be free, but isn't held: other forms stand on it too
    // Reads what the derived values need of the tables, so that no key waits for it. It runs whenever a row is
    // shown, and after each command.
    std::function<void(Tables &)> reread = nullptr;
};

class Form : public Window
{
public:
    // In automatic mode (none given) the key decides: a row that exists is changed, another one
    // inserted. `start` holds the key, as far as it is known, and values for a new row.
    Form(Window &opener, const FormDescription &description, const AnyRow &start, std::optional<Mode> mode = {});
    // One that stays open beside the main window.
    Form(const std::filesystem::path &folder, QWidget *parent, const FormDescription &description);
    ~Form() override;

    // Shows the row. False when there is nothing to stay open for: the user knows why.
    virtual bool start();
    void runModal();

    Mode mode() const { return mode_; }
    AnyRow typedRow() const; // with what stands in the fields
    Input &input(std::size_t field);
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
    bool tab(QWidget *from, bool forward) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

    // What a form with lines below its row does otherwise.
    virtual bool mayMove(); // to another row; the cursor goes to the first field, where its key is typed
    virtual void rowShown() {}
    virtual void rowStored(const AnyRow &row, Mode mode);
    virtual QString deleteQuestion();
    virtual void deleteRow(AnyRow &row);

    FormInputs &inputs() { return *inputs_; }
    QPushButton *deleteButton() { return deleteButton_; } // may be none; hidden where the mode was given
    bool automatic() const { return automatic_; }
    void showRow(const AnyRow &row, Mode mode);
    Refusal stayOn(const AnyRow &stored); // shows it, held, to be changed
    bool mayDropChanges();                // asks, if there are any
    void sayMode(Mode mode);
    void goTo(std::size_t field); // or to the next one that takes input
    // Runs a step of the form and tells the user what it refuses.
    bool attempt(const std::function<Refusal()> &step);
    bool busy() const { return busy_; } // with such a step

private:
    struct Claim
    {
        std::string key;
        std::optional<RowLock> lock; // none while the row is new, or shared
    };

    void build();
    QLayout *layOutFields();
    void run(const FormCommand &command);
    bool oneRow() const;
    bool keyGiven() const;
    bool keyComesLast() const;
    void setMode(Mode mode);

    bool begin();
    bool pass(std::size_t from, std::size_t to);
    Refusal checkField(std::size_t field);
    Refusal checkFields(std::size_t &field, std::size_t to);

    bool isShown(const AnyRow &row) const;
    bool claimStands(const AnyRow &keyed);
    Refusal claim();
    Refusal takeStored(AnyRow found, std::optional<RowLock> &lock);
    Refusal takeNew(const AnyRow &typed);
    Refusal replaceShown(const AnyRow &row, Mode mode);
    void release();

    AnyRow newRow(const AnyRow &key) const;
    AnyRow blankRow() const;
    bool withinReach(const AnyRow &row) const;
    AnyRows allRows();
    std::optional<AnyRow> firstOf(const AnyRows &rows, const AnyRow *except = nullptr) const;
    void moveTo(const AnyRows &rows, const AnyRow *except = nullptr);
    void step(const AnyRows &rows);
    bool pastLastRow() const { return automatic_ && mode_ == Mode::Insert; }
    void store();
    void follow(RowBefore &before, const AnyRow &row, Mode mode);
    void runDelete();

    const FormDescription description_;
    std::unique_ptr<FormInputs> inputs_;
    QPushButton *deleteButton_ = nullptr;
    AnyRow start_;
    Mode mode_ = Mode::Insert;
    const bool automatic_;
    std::optional<Claim> claim_; // none while the row is browsed
    std::size_t current_ = 0;    // the field with the cursor
    bool busy_ = false;
};
