// The search in a grid of accounts.
#include "analyticbalance/search.h"

#include "tables/text.h"

#include <QHBoxLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QStandardItemModel>
#include <QTimer>
#include <QTreeView>

namespace {

constexpr std::size_t mostOffered = 200;
constexpr int offersInView = 16;
constexpr int leastLetters = 3; // of a search that nobody asked for

QString plain(const QString &text)
{
    return fromText(searchable(toText(text)));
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
    line->addWidget(account_ = new Entry(Mask::text(45), this));
    line->addWidget(chapter_ = new Choice({}, this));
    line->addWidget(amount_ = new Entry(Mask::number(15, 2), this));
    chapter_->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    account_->setPlaceholderText("código o palabras del nombre");
    for (QWidget *input : {account_->widget(), chapter_->widget(), amount_->widget()})
        input->installEventFilter(this);

    addOffers();
    connect(chapter_, &QComboBox::activated, this, &AccountSearch::go);
    hide();

    grid.searchTyped = [this](const QString &start) { byAccount(start); };
    connect(grid.selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this](const QModelIndex &current) {
        if (!current.isValid())
            return;
        sayAbove(current.row());
        close();
    });
}

// The list of the accounts that fit what has been typed so far. It lies over the grid. As a window of its own it
// would seize the keyboard, and keys that were typed ahead would go astray.
void AccountSearch::addOffers()
{
    offered_ = new QStandardItemModel(0, 3, this);
    offers_ = new QTreeView(&window_);
    offers_->hide();
    offers_->setModel(offered_);
    offers_->setFocusPolicy(Qt::NoFocus);
    offers_->setEditTriggers(QTreeView::NoEditTriggers);
    offers_->setHeaderHidden(true);
    offers_->setRootIsDecorated(false);
    offers_->setUniformRowHeights(true);
    offers_->setTextElideMode(Qt::ElideLeft);
    offers_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    offers_->header()->setResizeContentsPrecision(50);
    offers_->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    connect(account_, &QLineEdit::textEdited, this, &AccountSearch::offer);
    connect(offers_, &QTreeView::clicked, this,
            [this](const QModelIndex &chosen) { goTo(found_[std::size_t(chosen.row())]); });
}

bool AccountSearch::open(const QString &caption, Input *input)
{
    if (!grid_.finish())
        return false;
    if (grid_.row() >= 0)
        cameFrom_ = grid_.row();
    window_.say({});
    caption_->setText(caption);
    used_ = input;
    for (QWidget *each : {account_->widget(), chapter_->widget(), amount_->widget()})
        each->setVisible(each == input->widget());
    show();
    input->widget()->setFocus(Qt::TabFocusReason);
    return true;
}

void AccountSearch::byAccount(const QString &start)
{
    if (open("Buscar Nivel", account_)) {
        unasked_ = !start.isEmpty();
        account_->setValue(start);
        account_->end(false);
        offer();
    }
}

void AccountSearch::byChapter()
{
    if (chapter_->count() == 0)
        window_.work([this] { fillChapters(); });
    if (open("Buscar Capítulo", chapter_))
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
    chapter_->setMaxVisibleItems(chapter_->count());
}

void AccountSearch::close()
{
    if (isHidden())
        return;
    offers_->hide();
    grid_.setFocus();
    hide();
    if (grid_.row() < 0)
        grid_.goTo(cameFrom_);
}

// An account stands below those whose codes begin its own.
QString AccountSearch::above(int row) const
{
    QStringList names;
    QString code = rows_.value(row, columns_.code);
    while (--row >= 0 && code.count('.') > 1) {
        if (const QString other = rows_.value(row, columns_.code); other != code && code.startsWith(other)) {
            names.prepend(rows_.value(row, columns_.name));
            code = other;
        }
    }
    return names.join("  ›  ");
}

// The nearest ones, where there isn't room for all: the end of the status line tells what isn't stored.
void AccountSearch::sayAbove(int row)
{
    const int room = window_.width() * 3 / 4;
    window_.say(window_.fontMetrics().elidedText(above(row), Qt::ElideLeft, room));
}

// Many accounts are named alike, so words also count in the names above an account: "pagados
// incendio". Accounts that have all words in their own name come first.
std::vector<int> AccountSearch::matching(const QString &text) const
{
    const QStringList words = plain(text).split(' ', Qt::SkipEmptyParts);
    const auto wordsIn = [&](const QString &names) {
        return std::ranges::count_if(words, [in = plain(names)](const QString &word) { return in.contains(word); });
    };
    std::vector<int> found, further;
    for (int row = 0; !words.empty() && row < rows_.rows(); ++row) {
        const QString name = rows_.value(row, columns_.name);
        if (isCode(text) ? rows_.value(row, columns_.code).startsWith(text) : wordsIn(name) == words.size())
            found.push_back(row);
        else if (!isCode(text) && wordsIn(name) > 0 && wordsIn(name + ' ' + above(row)) == words.size())
            further.push_back(row);
    }
    found.insert(found.end(), further.begin(), further.end());
    return found;
}

void AccountSearch::offer()
{
    found_ = matching(account_->value().trimmed());
    found_.resize(std::min(found_.size(), mostOffered));
    offered_->setRowCount(0);
    for (const int row : found_) {
        auto *place = new QStandardItem(above(row));
        place->setForeground(palette().placeholderText());
        offered_->appendRow({new QStandardItem(rows_.value(row, columns_.code)),
                             new QStandardItem(rows_.value(row, columns_.name)), place});
    }
    found_.empty() ? offers_->hide() : showOffers();
}

// From the input towards the grid, as far as that has room.
void AccountSearch::showOffers()
{
    QApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest); // the search may have appeared just now
    const auto placeOf = [this](const QWidget &part) { return QRect(part.mapTo(&window_, QPoint()), part.size()); };
    const QRect input = placeOf(*account_), grid = placeOf(grid_);
    const int rows = std::min(int(found_.size()), offersInView);
    const int height = std::min(rows * offers_->sizeHintForRow(0) + 2 * offers_->frameWidth(), grid.height());
    const int top = input.top() > grid.top() ? input.top() - height : input.bottom() + 1;
    offers_->setGeometry(input.left(), top, grid.right() + 1 - input.left(), height);
    offers_->raise();
    offers_->show();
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

int AccountSearch::picked() const
{
    const QModelIndex offer = offers_->currentIndex();
    return offers_->isVisible() && offer.isValid() ? found_[std::size_t(offer.row())] : -1;
}

// A letter among amounts that are typed blind: a jump would send the following ones to other accounts.
bool AccountSearch::maybeSlip() const
{
    const QString text = account_->value().trimmed();
    const auto letters = std::ranges::count_if(text, [](QChar c) { return c.isLetter(); });
    return used_ == account_ && unasked_ && picked() < 0 && !isCode(text) && letters < leastLetters;
}

// The account picked from those offered; else the one with this very code, or the first with these words.
int AccountSearch::withAccount() const
{
    if (picked() >= 0)
        return picked();
    const QString text = account_->value().trimmed();
    if (isCode(text))
        return withCode(text);
    const std::vector<int> found = matching(text);
    return found.empty() ? -1 : found.front();
}

void AccountSearch::go()
{
    if (used_ == account_ && account_->value().isEmpty())
        return close();
    const Refusal why = used_->refusal(); // which takes back what was said of an earlier text
    if (why && used_ != account_)
        return;
    if (!maybeSlip())
        return goTo(sought());
    account_->hold("Para buscar escriba tres letras o elija una cuenta");
    account_->selectAll();
}

void AccountSearch::goIfSought()
{
    if (isVisible() && maybeSlip())
        close();
    else if (isVisible() && !used_->value().isEmpty() && (used_ != amount_ || amount_->isModified()))
        tryRow(sought());
}

int AccountSearch::sought() const
{
    return used_ == chapter_ ? withCode(chapter_->value()) : used_ == amount_ ? withAmount() : withAccount();
}

bool AccountSearch::tryRow(int row)
{
    if (row < 0) {
        window_.sayEmpty(true);
        grid_.setCurrentIndex({}); // no row that the next amount could go to
        return false;
    }
    grid_.goTo(row);
    grid_.scrollTo(grid_.currentIndex(), QAbstractItemView::PositionAtCenter);
    sayAbove(row);
    close();
    return true;
}

void AccountSearch::goTo(int row)
{
    if (tryRow(row))
        return;
    show();
    used_->widget()->setFocus();
    if (auto *entry = dynamic_cast<Entry *>(used_); entry != nullptr && !offers_->isVisible())
        entry->selectAll();
}

// In the inputs: Enter and Tab go to what is sought, Esc goes back, and the arrows pick among the offers.
bool AccountSearch::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusOut && !isBrief(*static_cast<QFocusEvent *>(event))) {
        offers_->hide();
        // Afterwards: a click on a row goes to that row, and ends the search.
        if (static_cast<QFocusEvent *>(event)->reason() == Qt::MouseFocusReason)
            QTimer::singleShot(0, this, &AccountSearch::goIfSought);
    }
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0;
    const bool arrow = key == Qt::Key_Up || key == Qt::Key_Down || key == Qt::Key_PageUp || key == Qt::Key_PageDown;
    if (key == Qt::Key_Escape)
        close();
    else if (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Tab)
        go();
    else if (arrow && offers_->isVisible())
        QApplication::sendEvent(offers_, event);
    else
        return QWidget::eventFilter(watched, event);
    return true;
}
