// Asks which part of the balance to print.
#include "analyticbalance/windows.h"
#include "screen/list.h"
#include "tables/text.h"

#include <QCheckBox>
#include <QFormLayout>
#include <QVBoxLayout>

namespace {

// Lets the user tick everything or name one account, typed or picked from a list, and hands the
// answer back once the window is closed. An empty string stands for everything, no value for
// nothing asked, and other text is the account itself. The box and the field exclude each other by
// the handlers in ChapterWindow, and where both are set the box wins.
const ListDescription chapters{
    .title = "Elegir capítulo",
    .help = 262218,
    .order = GRUCTA::igructa,
    .filters = {Filter::on("Capítulo", GRUCTA::GruCtaDes)},
    .columns = {Column::of("Cuenta", GRUCTA::GruCtaCtaC), Column::of("Capítulo", GRUCTA::GruCtaDes)},
};

class ChapterWindow : public Window
{
public:
    explicit ChapterWindow(Window &opener) : Window(Kind::Panel, opener.tables(), &opener)
    {
        setTopic("Seleccionar capitulo a imprimir", 262218);
        all_ = new QCheckBox("Imprimir &todo", this);
        body()->addWidget(all_);
        chapter_ = new Entry(Mask::text(20), this);
        chapter_->setPlaceholderText("F4 para elegir");
        auto *fields = new QFormLayout;
        fields->addRow("Seleccionar capítulo", chapter_);
        body()->addLayout(fields);
        connect(all_, &QCheckBox::toggled, this, [this](bool all) {
            if (all)
                chapter_->clear();
        });
        chapter_->installEventFilter(this);
        addButton("&Confirmar", [this] { accept(); });
        addEvent({"ELEGIR CAP", [this] { chooseField(); }});
        all_->setFocus();
    }

    void confirm() override { accept(); }
    void chooseField() override
    {
        // With the focus on the box there is no field to choose for, so the list stays closed.
        if (focusWidget() == all_)
            return;
        // An empty answer means that no row was chosen; what the field held is then kept.
        if (const std::string chosen = wseleccc(*this); !chosen.empty())
            chapter_->setValue(fromText(chosen));
    }

    // Every way of closing keeps what is asked for.
    std::optional<std::string> chapter() const
    {
        if (all_->isChecked())
            return "";
        const std::string typed(trimmed(toText(chapter_->value())));
        return typed.empty() ? std::nullopt : std::optional(typed);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        // A click into the field unticks the box, so that typing there counts.
        if (event->type() == QEvent::MouseButtonPress)
            all_->setChecked(false);
        return Window::eventFilter(watched, event);
    }

private:
    QCheckBox *all_;
    Entry *chapter_;
};

} // namespace

std::optional<std::string> wpedirca(Window &opener)
{
    ChapterWindow window(opener);
    window.exec();
    return window.chapter();
}

std::string wseleccc(Window &opener)
{
    const auto chapter = chooseRow(opener, chapters);
    // The account goes back, not the description shown beside it.
    return chapter ? chapter->text(GRUCTA::GruCtaCtaC) : std::string();
}
