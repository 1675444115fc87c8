#include "analyticbalance/search.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QStringListModel>

namespace {

constexpr int offeredWidth = 620;

// As texts are compared: without regard to capitals and accents.
QString plain(const QString &text)
{
    QString letters;
    for (const QChar c : text.normalized(QString::NormalizationForm_D))
        if (!c.isMark())
            letters += c.toLower();
    return letters;
}

bool isCode(const QString &text)
{
    return std::all_of(text.begin(), text.end(), [](QChar c) { return c.isDigit() || c == '.'; });
}

} // namespace

AccountSearch::AccountSearch(Window &window, EditGrid &grid, const GridSource &rows, Columns columns, Chapters chapters)
    : QWidget(&window), window_(window), grid_(grid), rows_(rows), columns_(columns), order_(chapters)
{
    auto *line = new QHBoxLayout(this);
    line->setContentsMargins(0, 0, 0, 0);
    line->addWidget(caption_ = new QLabel(this));
    line->addWidget(account_ = new Entry(Picture::text(45), this));
    line->addWidget(chapter_ = new Choice({}, this));
    line->addWidget(amount_ = new Entry(Picture::number(15, 2), this));
    account_->setPlaceholderText("código o palabras del nombre");
    for (QWidget *input : {account_->widget(), chapter_->widget(), amount_->widget()})
        input->installEventFilter(this);

    offered_ = new QStringListModel(this);
    completer_ = new QCompleter(offered_, this);
    completer_->setCompletionMode(QCompleter::UnfilteredPopupCompletion);
    completer_->setMaxVisibleItems(16);
    completer_->setWidget(account_);
    connect(account_, &QLineEdit::textEdited, this, &AccountSearch::offer);
    connect(account_, &QLineEdit::returnPressed, this, &AccountSearch::go); // while accounts are offered
    connect(completer_, qOverload<const QModelIndex &>(&QCompleter::activated), this,
            [this](const QModelIndex &chosen) {
                if (isVisible())
                    goTo(found_[std::size_t(chosen.row())]);
            });
    connect(chapter_, &QComboBox::activated, this, &AccountSearch::go);
    hide();
}

void AccountSearch::open(const QString &caption, Input *input)
{
    if (!grid_.finish())
        return;
    cameFrom_ = std::max(0, grid_.row());
    window_.say({});
    caption_->setText(caption);
    used_ = input;
    for (QWidget *each : {account_->widget(), chapter_->widget(), amount_->widget()})
        each->setVisible(each == input->widget());
    show();
    input->widget()->setFocus(Qt::TabFocusReason);
}

void AccountSearch::byAccount(const QString &start)
{
    open("Buscar Nivel", account_);
    if (!start.isEmpty() && isVisible()) {
        account_->setText(start);
        offer();
    }
}

void AccountSearch::byChapter()
{
    if (chapter_->count() == 0)
        window_.work([this] { fillChapters(); });
    open("Buscar Capítulo", chapter_);
    if (isVisible())
        chapter_->showPopup();
}

void AccountSearch::byAmount()
{
    open("Buscar Monto", amount_);
}

void AccountSearch::fillChapters()
{
    std::vector<std::pair<QString, QString>> chapters;
    for (const auto &chapter : window_.tables().rows(GRUCTA::igructa))
        chapters.emplace_back(fromText(chapter[GRUCTA::GruCtaCtaC]), fromText(chapter[GRUCTA::GruCtaDes]));
    if (order_ == Chapters::ByName)
        std::stable_sort(chapters.begin(), chapters.end(),
                         [](const auto &a, const auto &b) { return plain(a.second) < plain(b.second); });
    chapter_->setChoices(chapters);
}

void AccountSearch::close()
{
    if (isHidden())
        return;
    hide();
    if (grid_.row() < 0)
        grid_.goTo(cameFrom_);
}

std::vector<int> AccountSearch::matching(const QString &text) const
{
    const QStringList words = plain(text).split(' ', Qt::SkipEmptyParts);
    std::vector<int> found;
    for (int row = 0; !words.empty() && row < rows_.rows(); ++row) {
        const QString name = isCode(text) ? QString() : plain(rows_.value(row, columns_.name));
        if (isCode(text) ? rows_.value(row, columns_.code).startsWith(text)
                         : std::all_of(words.begin(), words.end(), [&](const QString &w) { return name.contains(w); }))
            found.push_back(row);
    }
    return found;
}

void AccountSearch::offer()
{
    found_ = matching(account_->value());
    QStringList texts;
    for (const int row : found_)
        texts += rows_.value(row, columns_.code) + "   " + rows_.value(row, columns_.name);
    offered_->setStringList(texts);
    if (found_.empty())
        completer_->popup()->hide();
    else
        completer_->complete({0, 0, offeredWidth, account_->height()});
}

int AccountSearch::withCode(const QString &code) const
{
    for (int row = 0; !code.isEmpty() && row < rows_.rows(); ++row)
        if (rows_.value(row, columns_.code) == code)
            return row;
    return -1;
}

// The next one below the cursor, or from the top.
int AccountSearch::withAmount() const
{
    for (int i = 1; i <= rows_.rows(); ++i)
        if (const int row = (cameFrom_ + i) % rows_.rows(); rows_.value(row, columns_.amount) == amount_->value())
            return row;
    return -1;
}

// The account picked from those offered; else the one with this very code, or the first with these words.
int AccountSearch::withAccount() const
{
    const QModelIndex picked = completer_->popup()->currentIndex();
    if (completer_->popup()->isVisible() && picked.isValid())
        return found_[std::size_t(picked.row())];
    const QString text = account_->value();
    if (isCode(text))
        return withCode(text.isEmpty() || text.endsWith('.') ? text : text + '.');
    const std::vector<int> found = matching(text);
    return found.empty() ? -1 : found.front();
}

void AccountSearch::go()
{
    goTo(used_ == chapter_ ? withCode(chapter_->value()) : used_ == amount_ ? withAmount() : withAccount());
}

void AccountSearch::goTo(int row)
{
    window_.sayEmpty(row < 0);
    if (row < 0) { // nothing is current that the next amount could go to
        grid_.setCurrentIndex({});
        used_->widget()->setFocus();
        if (auto *entry = dynamic_cast<Entry *>(used_))
            entry->selectAll();
        return;
    }
    grid_.setFocus();
    grid_.goTo(row);
    grid_.scrollTo(grid_.currentIndex(), QAbstractItemView::PositionAtCenter);
    close();
}

bool AccountSearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Escape)
        return QWidget::eventFilter(watched, event);
    close();
    grid_.setFocus();
    return true;
}

// Tab leaves the search as Enter does.
bool AccountSearch::focusNextPrevChild(bool)
{
    go();
    return true;
}
