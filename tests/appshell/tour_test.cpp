// A tour of the whole capture program: every command is raised and every account's detail is opened, on an empty
// and a filled filing of each period in which some object has another version.
// With the environment variable TOUR_PICTURES, a picture of each window is saved in the folder that it names.
#include "appshell/mainwindow.h"

#include "balancewindow/balancewindow.h"
#include "example/example.h"
#include "refdata/refdata.h"
#include "report/preview.h"
#include "screen/help.h"
#include "screen/user.h"
#include "setup/setup.h"
#include "workfolder.h"

#include <QAbstractButton>
#include <QFileDialog>
#include <QRegularExpression>
#include <QScreen>
#include <fstream>
#include <set>

namespace {

// What the system may tell a user who has done nothing wrong.
const QStringList notices{
    "No existen (registros|datos)",
    "No hay (ninguna impresora|errores)|No se encontró la impresora",
    "(Trabaje|Imprima) las Notas|Las Notas a Los Estados|Error al abrir el archivo:.*doc no existe",
    "Finalizó el proceso de marcar",
    "ATENCIÓN: Esta opción|Está a punto de perder",
    "No coincide el importe declarado",
    "Desde el 31/3/2003|Esta cuenta no admite valores nuevos",
    "Capital Mínimo calculado = [1-9]",
    "Los importes del archivo reemplazan|Se canceló la importación",
    "Debe configurar el tipo de sesión",
    "Se alcanzó el nro.máximo de meses",
};
// And what it may tell of a filing in which nothing was entered.
const QStringList lacks{
    "No hay datos para generar",
    "Debe calcular(se)? el Capital Mínimo",
    "Error: la empresa tiene que tener al menos una rama",
};
// And of a detail row whose codes name nothing.
const QStringList strays{R"(No existe \w+\.$)", "No hay tipo de cambio de la moneda"};

// Commands that need show nothing: the first never does, the others print no page without data.
const QStringList quiet{"Id_reconstuir_indices"};
const QStringList quietWhenEmpty{"Id_i4iii__determinacin_del_coeficiente_de_reaseguro",
                                 "Id_iv2__reaseguros_y_coaseguros", "Id_iv4__estado_de_cobertura"};

// What these access keys mean in every window, and never anything else.
const std::pair<QString, QString> accessKeys[] = {{"Alt+C", "Confirmar"}, {"Alt+E", "Cerrar"}, {"Alt+L", "Eliminar"}};

// ---- A filled filing of any date

bool ofFilings(const TableDefinition &table)
{
    return std::ranges::count(table.fields, Role::ReportDate, &FieldDefinition::role) > 0;
}

// The example's row, as it would stand in another filing. None where that lacks its account.
std::optional<AnyRow> moved(const AnyRow &row, const Filing &to, const std::map<std::string, Date> &versions)
{
    const TableDefinition &table = row.table();
    const Date from = row.filing().reportDate;
    const int months = (to.reportDate.year() - from.year()) * 12 + to.reportDate.month() - from.month();
    AnyRow copy(table);
    copy.takeLike(row);
    for (int field = 0; field < std::ssize(table.fields); ++field) {
        const FieldDefinition &is = table.fields[std::size_t(field)];
        if (is.kind == Kind::Day && row.date(field) == from) {
            copy.setDate(field, to.reportDate);
        } else if (is.meaning == "year" && table.fields[std::size_t(field) + 1].meaning == "month") {
            const Date month = Date(1, row.whole(field + 1), row.whole(field)).plusMonths(months);
            copy.setWhole(field, month.year());
            copy.setWhole(field + 1, month.month());
        }
    }
    copy.setFiling(to);
    if (const int code = table.field("ImpCtaCod"); code >= 0) {
        const auto version = versions.find(row.text(code));
        if (version == versions.end())
            return {};
        copy.setDate(table.field("ImpCtaFecD"), version->second);
    }
    return copy;
}

// Gives the example to another company and date, and then takes it away.
void moveExample(Tables &tables, const Filing &to)
{
    const Filing example = filingInForce(tables).value();
    std::map<std::string, Date> versions;
    for (const auto &[account, entry] : wholeChart(tables))
        if (inForce(entry, to.reportDate))
            versions[account.code] = account.from;
    Group group(tables);
    for (const TableDefinition &table : catalogue) {
        if (!ofFilings(table))
            continue;
        for (const AnyRow &row : tables.rows(KeyStart({&table, 0}))) {
            if (row.filing().company != example.company)
                continue;
            if (const auto copy = moved(row, to, versions))
                group.add(OpenTable::Change::Kind::Insert, *copy);
            group.add(OpenTable::Change::Kind::Remove, row);
        }
    }
    group.commit();
}

// Puts a row of sevens, whose codes name nothing, behind every account that still has none.
void fillDetails(Tables &tables, const Filing &filing)
{
    Group group(tables);
    for (const BalanceLine &line : allLines(tables, filing)) {
        const DescribePanel panel = detailRoute(filing, line.account.code, line.detail).panel;
        if (panel == nullptr || line.detail == 'M' || !line.detailTotal.isZero())
            continue;
        const TableDefinition &table = *panel({tables, filing, line.account}).rows.front().table;
        AnyRow row(table);
        for (int field = 0; field < std::ssize(table.fields); ++field) {
            const Kind kind = table.fields[std::size_t(field)].kind;
            kind == Kind::Day      ? row.setDate(field, filing.reportDate)
            : kind == Kind::Number ? row.setWhole(field, 7)
                                   : row.setText(field, "7");
        }
        row.setFiling(filing);
        row.setText(table.field("ImpCtaCod"), line.account.code);
        row.setDate(table.field("ImpCtaFecD"), line.account.from);
        group.add(OpenTable::Change::Kind::Insert, row);
    }
    group.commit();
}

// ---- The tourist

struct Period
{
    Date reportDate;
    bool filled;
};

class Tour : public testing::TestWithParam<Period>
{
protected:
    Tour()
    {
        std::ofstream(folder / "QZPRN.INI") << "IMPRESORA=ninguna\n"; // nothing reaches a real one
        qunsetenv("VERTICAL");
        qunsetenv("APAISADO");
        Tables tables(folder);
        if (GetParam().filled) {
            makeExample(folder);
            moveExample(tables, filing);
        }
        piniciar(tables, filing);
        if (GetParam().filled)
            fillDetails(tables, filing);
    }

    // Does something, and looks into every window that it opens. Whether any did, or a box.
    bool visit(const QString &name, const std::function<void()> &action)
    {
        SCOPED_TRACE(name.toStdString());
        const int before = seen_;
        const auto lookAround = [&] {
            for (QWidget *window : QApplication::topLevelWidgets())
                if (isNew(window))
                    return lookInto(*window, name);
        };
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, lookAround);
        look.start();
        action();
        look.stop();
        lookAround(); // one that stays open beside the main window
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return seen_ > before;
    }

    void raiseAll(MainWindow &window, const std::vector<Command> &commands)
    {
        for (const Command &command : commands) {
            raiseAll(window, command.submenu);
            const QString name = fromText(std::string(command.identifier));
            if (name.isEmpty() || name == "Qz_exit" || !command.concern.holds(window.session()))
                continue;
            EXPECT_TRUE(command.object.ready(window.session())) << command.identifier;
            const bool answered = visit(name, [&] { window.command(name); });
            const bool mayBeQuiet = quiet.contains(name) || (!GetParam().filled && quietWhenEmpty.contains(name));
            EXPECT_TRUE(answered || mayBeQuiet) << command.identifier << " showed nothing";
        }
    }

    const WorkFolder folder;
    const Filing filing{"A", "0002", GetParam().reportDate, 0};
    std::set<const QWidget *> inHand;
    QStringList allowed = GetParam().filled ? notices : notices + lacks;

private:
    // While the program works, only what waits for the user counts.
    bool isNew(const QWidget *window) const
    {
        const bool waits = dynamic_cast<const PreviewWindow *>(window) || dynamic_cast<const QFileDialog *>(window);
        return window->isVisible() && window->inherits("QDialog") && !inHand.contains(window) &&
               (waits || !ScreenProgress::instance().running());
    }

    void lookInto(QWidget &window, const QString &name)
    {
        ++seen_;
        inHand.insert(&window);
        const QPixmap picture = window.grab(); // draws all of it
        if (const QString pictures = qEnvironmentVariable("TOUR_PICTURES"); !pictures.isEmpty())
            picture.save(pictures + "/" + name + ".png");
        const QSize screen(1366, 768);
        EXPECT_EQ(window.screen()->size(), screen);
        EXPECT_EQ(window.size().boundedTo(screen), window.size());
        if (const auto *own = dynamic_cast<Window *>(&window)) {
            EXPECT_FALSE(own->scrolls()) << window.windowTitle().toStdString() << " is too large for the screen";
            EXPECT_TRUE(help_.contains(QString("<a name=\"%1\">").arg(own->helpTopic())))
                << "no help for " << window.windowTitle().toStdString() << ", " << own->helpTopic();
        }
        for (const auto *button : window.findChildren<QAbstractButton *>())
            checkAccessKey(button->text());
        if (auto *list = dynamic_cast<WorkWindow *>(&window))
            for (const QString command : {"nuevo", "QZ_CONFIRM", "modificar", "visualizar"})
                visit(name + "-" + command, [&] { list->command(command); });
        EXPECT_TRUE(window.close());
        inHand.erase(&window);
    }

    static void checkAccessKey(const QString &caption)
    {
        for (const auto &[key, meaning] : accessKeys)
            EXPECT_EQ(QKeySequence::mnemonic(caption).toString() == key, QString(caption).remove('&') == meaning)
                << caption.toStdString();
    }

    bool hear(const QString &text)
    {
        ++seen_;
        EXPECT_TRUE(text.contains(QRegularExpression("^(" + allowed.join('|') + ")"))) << text.toStdString();
        return text.startsWith("Descarta");
    }

    int seen_ = 0;
    const QString help_ = helpText(folder);
    const Answers answers_{[this](const QString &text) { return hear(text); }};
};

TEST_P(Tour, EveryCommandAndEveryDetailOpens)
{
    MainWindow window(folder);
    inHand.insert(&window);
    window.show();
    window.prepare();
    ASSERT_EQ(window.session().filing, filing);
    raiseAll(window, menus());
    if (GetParam().filled)
        allowed += strays;
    for (const BalanceLine &line : allLines(window.tables(), filing)) {
        const QString code = fromText(line.account.code);
        const bool opened = visit(code, [&] { openDetail(window, filing, line, true); });
        EXPECT_TRUE(opened || line.detail == ' ') << line.account.code;
    }
}

std::vector<Period> periods()
{
    const Date dates[] = {{31, 3, 2002}, {30, 9, 2002}, {31, 12, 2002}, {31, 3, 2003},  {30, 6, 2003},
                          {30, 9, 2003}, {31, 3, 2004}, {31, 12, 2004}, {30, 6, 2006},  {31, 3, 2007},
                          {30, 9, 2009}, {30, 9, 2010}, {30, 9, 2011},  {31, 12, 2012}, {30, 9, 2026}};
    std::vector<Period> all;
    for (const Date date : dates)
        for (const bool filled : {false, true})
            all.push_back({date, filled});
    return all;
}

void PrintTo(const Period &period, std::ostream *out)
{
    *out << (period.filled ? "filled_" : "empty_") << period.reportDate.stored();
}

INSTANTIATE_TEST_SUITE_P(Periods, Tour, testing::ValuesIn(periods()), testing::PrintToStringParamName());

} // namespace
