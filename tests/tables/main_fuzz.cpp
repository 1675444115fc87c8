// Damages table, memo and index files at random and uses what is left. The store may refuse it with
// a TableError, never crash, hang or read what isn't there: build this with -DSANITIZE=ON.
//
//     fuzz [SECONDS [SEED]]      with a seed, tries that one damage only
#include "agreement.h"
#include "tables/tables.h"

#include <chrono>
#include <cstring>
#include <fstream>
#include <iostream>
#include <random>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using Files = std::vector<std::pair<std::filesystem::path, std::string>>;

// fill takes only the date from it and numbers its companies "0" to "29", so the TRANSFER row that
// useTable inserts with "0001" has a company of its own.
const Filing filing{"A", "0001", Date(31, 3, 2015), 0};

// Leaves something of each kind to damage: of the 30 TRANSFER rows every fifth is removed again,
// so 6 deleted rows lie among 24 live ones, with texts of 0, 20, 40 and so on up to 580 bytes.
void fill(const std::filesystem::path &folder)
{
    for (const TableDefinition *table : {TRANSFER::definition, PLANCTA::definition})
        OpenTable::create(folder, *table);
    Tables tables(folder);
    for (int i = 0; i < 30; ++i) {
        auto row = Row<TRANSFER>().set({"A", std::to_string(i), filing.reportDate, 0});
        row.set(TRANSFER::infnottxt, std::string(std::size_t(i * 20), 'x')).set(TRANSFER::sivdvehvig, i);
        tables.insert(row);
        if (i % 5 == 0)
            tables.remove(row);
    }
    Group accounts(tables);
    for (int i = 0; i < 300; ++i)
        accounts.insert(Row<PLANCTA>().set(PLANCTA::basctacod, std::to_string(i)).set(PLANCTA::basctasec, i));
    accounts.commit();
}

// Keeps the whole files in memory under their full paths, so that tryDamage can put them all back
// before each damage.
Files readAll(const std::filesystem::path &folder)
{
    Files files;
    for (const auto &entry : std::filesystem::directory_iterator(folder)) {
        std::ifstream in(entry.path(), std::ios::binary);
        files.emplace_back(entry.path(), std::string(std::istreambuf_iterator<char>(in), {}));
    }
    // A directory is listed in no certain order. Sorted, the same seed picks the same file in
    // another run.
    std::sort(files.begin(), files.end());
    return files;
}

// Most damage goes where it hurts: into headers, and into numbers that say how much there is.
void damage(std::string &bytes, std::minstd_rand &random)
{
    // Gives 0 to end - 1. An end of 0 counts as 1 and gives 0, which spares a division by zero.
    const auto below = [&](std::size_t end) { return std::size_t(random()) % std::max<std::size_t>(end, 1); };
    for (std::size_t times = 1 + below(4); times > 0 && !bytes.empty(); --times) {
        // One place in three lies anywhere, the others in the first 32 or the first 600 bytes. The
        // file isn't empty here, so the place is always inside it.
        const std::size_t place =
            below(3) == 0 ? below(bytes.size()) : below(std::min<std::size_t>(bytes.size(), below(2) == 0 ? 32 : 600));
        // At least one byte, and never beyond the end: at place 998 of 1000 bytes, at most 2.
        const std::size_t size = std::min(bytes.size() - place, 1 + below(below(3) == 0 ? 300 : 4));
        switch (below(6)) {
        case 0:
            bytes.resize(below(bytes.size()));
            break;
        case 1:
            bytes.append(below(3000), char(random()));
            break;
        case 2:
            std::memset(&bytes[place], below(2) == 0 ? 0 : 0xFF, size);
            break;
        case 3:
            // The two stretches may overlap, hence memmove. When size is the whole file, below(0)
            // gives 0 and the bytes stay as they are.
            std::memmove(&bytes[place], &bytes[below(bytes.size() - size)], size);
            break;
        default:
            for (std::size_t i = 0; i < size; ++i)
                bytes[place + i] = char(random());
        }
    }
}

// Reads every row along every tag, forwards and backwards, then inserts, changes and removes one.
// A TableError may end this at any point and is left to tryDamage.
void useTable(Tables &tables, const TableDefinition &table)
{
    // With -1 no field matches, and all are read with shown.
    const int memo = table.hasMemo() ? TRANSFER::infnottxt.index : -1;
    for (int tag = 0; tag < int(table.tags.size()); ++tag) {
        const AnyRows rows = tables.rows(KeyStart({&table, tag}));
        for (const AnyRows &way : {rows, rows.backward()})
            for (const AnyRow &row : way)
                for (int field = 0; field < int(table.fields.size()); ++field)
                    field == memo ? tables.memo(row, field) : row.shown(field);
    }
    AnyRow row(table);
    row.setFiling(filing);
    tables.insert(row);
    // Damage may leave the tag without a row even after the insert.
    if (auto first = tables.rows(KeyStart({&table, 0})).first()) {
        if (memo >= 0)
            first->setMemo(memo, "Otras notas");
        first->setText(1, "Z");
        tables.save(*first);
        tables.remove(*first);
    }
}

void tryDamage(const std::filesystem::path &folder, const Files &files, unsigned seed)
{
    for (const auto &entry : std::filesystem::directory_iterator(folder))
        std::filesystem::remove(entry);
    // Every choice below comes from this generator, so the seed alone brings the same damage back.
    std::minstd_rand random(seed);
    // main counts its seeds up by one, and the first number is 48271 times the seed, modulo 2^31 -
    // 1: seeds 1 and 2 would begin with 48271 and 96542.
    random.discard(3);
    // This file is surely damaged, each other one with a chance of one in eight.
    const std::size_t damaged = random() % files.size();
    for (std::size_t i = 0; i < files.size(); ++i) {
        std::string bytes = files[i].second;
        if (i == damaged || random() % 8 == 0)
            damage(bytes, random);
        // The temporary stream is closed at the end of the statement, before anything opens the
        // table.
        std::ofstream(files[i].first, std::ios::binary) << bytes;
    }
    alarm(20); // nothing may take so long
    for (const TableDefinition *table : {TRANSFER::definition, PLANCTA::definition})
        for (int again = 0; again < 2; ++again) {
            try {
                // Ends with this block, because rebuildIndex waits for whoever still has the table
                // open.
                Tables tables(folder);
                useTable(tables, *table);
            } catch (const TableError &) {
            }
            try {
                rebuildIndex(folder, *table, true, Progress::silent());
                // After a rebuild that succeeded, index and rows must agree. The logic_error isn't
                // caught here, so it ends the process and main sees a status other than 0.
                const std::string wrong = disagreement(folder, *table);
                if (!wrong.empty() && wrong.find("twice") == std::string::npos) // rows themselves may have become alike
                    throw std::logic_error(wrong);
            } catch (const TableError &) {
            }
        }
    // Without this the alarm would go on into the next damage. One that does go off kills the
    // process, which main counts as a failure too.
    alarm(0);
}

} // namespace

int main(int count, char **arguments)
{
    const int seconds = count > 1 ? std::atoi(arguments[1]) : 10;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("fuzz" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    fill(folder);
    const Files files = readAll(folder);
    // The work happens in processes of their own; they say here what they are at.
    auto *seed = static_cast<unsigned *>(
        mmap(nullptr, sizeof(unsigned), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    *seed = count > 2 ? unsigned(std::atoi(arguments[2])) : std::random_device()();
    const unsigned first = *seed;
    const auto until = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    int status = 0;
    do {
        // The seed lies in memory shared with the child, which counts it up after each damage
        // survived. When the child dies, it still names the damage that killed it.
        if (const pid_t process = fork(); process == 0) {
            for (int i = 0; i < (count > 2 ? 1 : 100) && std::chrono::steady_clock::now() < until; ++i, ++*seed)
                tryDamage(folder, files, *seed);
            // Leaves without the exit handlers and the output buffers that the child got from its
            // parent.
            _exit(0);
        } else {
            waitpid(process, &status, 0);
        }
    } while (status == 0 && count <= 2 && std::chrono::steady_clock::now() < until);
    std::filesystem::remove_all(folder);
    if (status != 0)
        std::cerr << "damage " << *seed << " broke the store\n";
    else
        std::cout << *seed - first << " damaged tables, none broke the store\n";
    return status == 0 ? 0 : 1;
}
