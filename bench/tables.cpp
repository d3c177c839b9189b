// Loading a large table into records beside merely splitting the same text into cells.
#include "engine/text/Text.h"
#include "game/config/records/Items.h"
#include "game/config/records/Units.h"
#include "game/config/tables/CsvFile.h"
#include <benchmark/benchmark.h>
#include <malloc.h>

namespace {
// Memory stays with the program, so that no side pays for getting it from the system anew each time.
[[maybe_unused]] const bool kept = mallopt(M_MMAP_MAX, 0) && mallopt(M_TRIM_THRESHOLD, -1);

// `row` with each "#" filled by the row's number.
std::string MakeTable(std::string_view names, std::string_view row) {
    // The column names form the first line, and that line break is followed by the rows.
    std::string text = std::string(names) + "\n";
    // Rows are numbered from 0 to 99999, so a column that is just "#" has no duplicates and can
    // serve as the key of a map.
    for (int i = 0; i < 100'000; ++i) text += Engine::Text::Replace(row, "#", std::to_string(i)) + "\n";
    return text;
}

// Row 7 becomes 7, 100, 250, 1000, 20000, 17, 27, 37, 47: the "#" is replaced as text, so "1#"
// puts a 1 before the number and adds nothing.
const std::string levels = MakeTable("Lv\tNeedExp1\tNeedExp2\tNeedExp3\tNeedExp4\tSumExp1\tSumExp2\tSumExp3\tSumExp4",
                                     "#\t100\t250\t1000\t20000\t1#\t2#\t3#\t4#");
// Mixes numbers, fractions, paths and a cell with a comma, "101,102", which stays one cell because
// tabs separate the columns. Row 7 names monster_7.prefab and icon_7.
const std::string monsters =
    MakeTable("ID\tStrengthID\tType\tMoveSpeed\tModelScale\tPassiveSkill\tPrefabPath\tIcon\tsight\tatkRange\tCanRolled",
              "#\t12\t2\t350\t1.25\t101,102\tMonster/Prefab/monster_#.prefab\ticon_#\t12.5\t3\t1");

// The lower bound for the loaders: cells are views into the text, with no conversion to numbers or
// records. The text must outlive them.
void Split(const std::string& text) {
    std::vector<std::vector<std::string_view>> rows;
    for (std::string_view line : Engine::Text::Pieces(text, "\n")) rows.push_back(Engine::Text::Pieces(line, "\t"));
    benchmark::DoNotOptimize(rows.data());
}

template <class Record>
void List(const std::string& text) {
    // The loaded records are a temporary that lives until the end of this statement, so freeing
    // them is timed too, as Split's rows are.
    benchmark::DoNotOptimize(Game::CsvFile::Load<Record>(text, 0, true).data());
}

template <class Record>
void Map(const std::string& text, const char* key) {
    // `key` names the column whose int value becomes the key of the map, such as "Lv" or "ID".
    benchmark::DoNotOptimize(Game::CsvFile::Load<int, Record>(text, key, 0, true).size());
}

void Table(benchmark::State& state, auto work) {
    // The tables are built before main as constants of the namespace, so only the work on them is
    // timed.
    for (auto _ : state) work();
}
} // namespace

BENCHMARK_CAPTURE(Table, SplitNumbers, [] { Split(levels); })->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Table, ListOfNumbers, [] { List<Game::ItemExpInfo>(levels); })->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Table, MapOfNumbers, [] { Map<Game::ItemExpInfo>(levels, "Lv"); })->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Table, SplitMonsters, [] { Split(monsters); })->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Table, ListOfMonsters, [] {
    List<Game::MonsterTemplateInfo>(monsters);
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Table, MapOfMonsters, [] {
    Map<Game::MonsterTemplateInfo>(monsters, "ID");
})->Unit(benchmark::kMillisecond);
