// Deposits and securities in financial institutions, and behind them the certificates of deposit, which are
// kept among the company securities.
#include "institutionsecurities/institutionsecurities.h"

#include "securities/forms.h"

#include <QRadioButton>
#include <QVBoxLayout>

namespace {

// One panel over two tables, VALIIF and VALEMPU. Each column pairs a field of the one with its
// counterpart in the other, and each row is edited by the function of its own table: `tvaliif` or
// `tobligne`. A new row has no table to go by, so `wnuevali` asks for its kind first, and a
// certificate then needs an instrument before its form opens.
constexpr char title[] = "Valores en Inst.Intermed.Financiera";
constexpr int help = 262413;

// Asks what kind of row is to be added.
class KindWindow : public Window
{
public:
    // The two buttons have the same parent, so Qt lets only one be checked at a time. One is
    // checked from the start, which is why `confirm` can accept without looking for an answer.
    KindWindow(Window &opener, bool certificate) : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Nuevo valor", help);
        auto *deposit = new QRadioButton("Cuenta bancaria, &depósito u otro valor", this);
        certificate_ = new QRadioButton("Cer&tificado de depósito", this);
        body()->addWidget(deposit);
        body()->addWidget(certificate_);
        addButton("&Confirmar", [this] { confirm(); });
        addButton("C&errar", [this] { reject(); });
        QRadioButton *first = certificate ? certificate_ : deposit;
        first->setChecked(true);
        first->setFocus();
    }

    bool certificate() const { return certificate_->isChecked(); }
    void confirm() override { accept(); }

private:
    QRadioButton *certificate_;
};

// False without an answer. `certificate` is proposed, and takes it.
bool wnuevali(Window &opener, bool &certificate)
{
    // The window is local and still exists after `exec`, so its button can be read. On a cancel
    // `certificate` keeps its value, and the next question proposes the same kind.
    KindWindow question(opener, certificate);
    if (question.exec() != QDialog::Accepted)
        return false;
    certificate = question.certificate();
    return true;
}

void addCertificate(Window &opener, const AnyRow &place)
{
    // Offers the instruments that `isCertificate` accepts, as of the filing's report date. Without
    // a choice no form opens and nothing is added.
    if (const auto instrument = chooseInstrument(opener, place.filing().reportDate, isCertificate))
        tobligne(opener, companySecurity(place, *instrument), Mode::Insert);
}

bool isDeposit(const AnyRow &row)
{
    // Compares the address of the table's definition, not a name.
    return &row.table() == VALIIF::definition;
}

} // namespace

DetailPanel wvaliif2(const DetailedAccount &of)
{
    // Builds a name column for each table and joins them. The same `name` field serves both; only
    // the field holding the code differs.
    const auto named = [&](const QString &caption, AnyField name, AnyField ofDeposit, AnyField ofCertificate) {
        return orOfCompany(nameColumn(caption, of.tables, name, {ofDeposit}),
                           nameColumn(caption, of.tables, name, {ofCertificate}));
    };
    Column admitted = orOfCompany(Column::of(" Admitido ", VALIIF::valiifadm), VALEMPU::ValEmpAdm);
    // The width of 11 is the length of the longer text, "No admitido".
    admitted.mask = {.width = 11, .choices = {{"S", "Admitido"}, {"N", "No admitido"}}};
    // `mutable` lets the closure keep `certificate` between calls: after a certificate has been
    // added, the next question proposes one again. It starts as false with each new panel. If the
    // question is cancelled, neither branch runs.
    const auto edit = [certificate = false](Window &opener, const AnyRow &row, Mode mode) mutable {
        if (mode != Mode::Insert)
            isDeposit(row) ? tvaliif(opener, row, mode) : tobligne(opener, row, mode);
        else if (wnuevali(opener, certificate))
            certificate ? addCertificate(opener, row) : tvaliif(opener, row, mode);
    };
    // The rows come from the same two indexes that `pimpviif` sums.
    return {
        .title = title,
        .help = help,
        .rows = {VALIIF::ivaliif4, VALEMPU::ivalemp5},
        .columns = {named(" Institución ", INSTITUC::insnom, VALIIF::InsId, VALEMPU::ValEmpInsI),
                    named(" Tipo Instrumento  ", TPOITRCA::TItNom, VALIIF::valiiftit, VALEMPU::valEmpTitI),
                    orOfCompany(Column::of(" Identif.valor  ", VALIIF::valiifid),
                                nameColumn("", of.tables, INSTRUME::ItrNom, {VALEMPU::OblItrId})),
                    orOfCompany(Column::of(" Fecha Const. o  Adq.  ", VALIIF::valiiffeca), VALEMPU::ValEmpFecA),
                    orOfCompany(Column::of(" Moneda  ", VALIIF::valiifmoni), VALEMPU::ValEmpMonI),
                    orOfCompany(Column::of(" Valor Realización MO  ", VALIIF::valiifvrmo), obligationValue.own),
                    orOfCompany(Column::of(" Valor Realización MN  ", VALIIF::valiifvrmn), obligationValue.national),
                    admitted},
        .total = of.total(pimpviif),
        .form = edit,
        .wording = securitiesWording,
    };
}
