// Loading a large table into records beside merely splitting the same text into cells.
#include "config/CsvFile.h"
#include "config/records/Features.h"
#include "config/records/Items.h"
#include "config/records/Units.h"
#include "engine/text/Text.h"
#include <benchmark/benchmark.h>

namespace {
// `row` with each "#" filled by the row's number.
std::string Table(std::string_view names, std::string_view row) {
    std::string text = std::string(names) + "\n";
    for (int i = 0; i < 100'000; ++i) text += Engine::Text::Replace(row, "#", std::to_string(i)) + "\n";
    return text;
}
const std::string levels = Table("Lv\tNeedExp1\tNeedExp2\tNeedExp3\tNeedExp4\tSumExp1\tSumExp2\tSumExp3\tSumExp4",
                                 "#\t100\t250\t1000\t20000\t1#\t2#\t3#\t4#");
const std::string monsters =
    Table("ID\tStrengthID\tType\tMoveSpeed\tModelScale\tPassiveSkill\tPrefabPath\tIcon\tsight\tatkRange\tCanRolled",
          "#\t12\t2\t350\t1.25\t101,102\tMonster/Prefab/monster_#.prefab\ticon_#\t12.5\t3\t1");

void Split(benchmark::State& state, const std::string& text) {
    for (auto _ : state) {
        std::vector<std::vector<std::string_view>> rows;
        for (std::string_view line : Engine::Text::Pieces(text, "\n")) rows.push_back(Engine::Text::Pieces(line, "\t"));
        benchmark::DoNotOptimize(rows.data());
    }
}
template <class Record>
void LoadList(benchmark::State& state, const std::string& text) {
    for (auto _ : state) benchmark::DoNotOptimize(Game::CsvFile::Load<Record>(text, 0, true).data());
}
template <class Record>
void LoadByKey(benchmark::State& state, const std::string& text, const char* key) {
    for (auto _ : state) benchmark::DoNotOptimize(Game::CsvFile::Load<int, Record>(text, key, 0, true).size());
}
} // namespace

BENCHMARK_CAPTURE(Split, Numbers, levels)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadList<Game::ItemExpInfo>, Numbers, levels)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadByKey<Game::ItemExpInfo>, Numbers, levels, "Lv")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Split, Monsters, monsters)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadList<Game::MonsterTemplateInfo>, Monsters, monsters)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadByKey<Game::MonsterTemplateInfo>, Monsters, monsters, "ID")->Unit(benchmark::kMillisecond);
