// An account's comment: the reference to the notes that the statements print beside it.
#include "analyticbalance/accountswindow.h"
#include "analyticbalance/windows.h"

#include <QFormLayout>
#include <QLabel>
#include <QVBoxLayout>

namespace {

constexpr int usualWidth = 25; // of a comment; one that came from elsewhere may be longer

class CommentWindow : public Window
{
public:
    CommentWindow(Window &opener, const Filing &filing, const BalanceLine &account, const QString &comment, bool update)
        : Window(Kind::Panel, opener.tables(), &opener), filing_(filing), account_(account), update_(update)
    {
        setTopic("Editar Comentarios a las Notas", 262363);
        body()->addWidget(boldLabel(fromText(account.name), this));
        comment_ = new Entry(Mask::text(std::max(usualWidth, int(comment.size()))), this);
        comment_->setValue(comment);
        comment_->setReadOnly(!update);
        auto *fields = new QFormLayout;
        fields->addRow("Comentario:", comment_);
        body()->addLayout(fields);
        addButton("&Confirmar", [this] { confirm(); });
        addButton("C&errar", [this] { reject(); });
        comment_->setFocus(Qt::TabFocusReason);
    }

    void confirm() override
    {
        if (const QString problem = comment_->problem(); !problem.isEmpty())
            return tell(this, problem);
        const auto store = [this] { pactcome(tables(), filing_, account_.account, toText(comment_->value())); };
        if (!update_ || work(store, false))
            accept();
    }

private:
    const Filing filing_;
    const BalanceLine account_;
    const bool update_;
    Entry *comment_;
};

} // namespace

void weditarc(Window &balance, const Filing &filing, const BalanceLine &account, bool update)
{
    const auto &[code, from] = account.account;
    std::optional<Row<BALANCE>> line;
    if (balance.work([&] { line = balance.tables().find(BALANCE::ibalanc2, filing, code, from); }))
        CommentWindow(balance, filing, account, line ? fromText((*line)[BALANCE::impnotcom]) : "", update).exec();
}
