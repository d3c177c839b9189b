// Loading an inventory and finding its items, at several sizes, beside a plain hash map. Run it in the project's
// folder.
#include "app/startup/App.h"
#include "engine/io/File.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "protocol/gsproto/Player.h"
#include "testing/Content.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <mutex>
#include <unordered_map>

using Game::EquipManager;

namespace {
// 500 items make three pages, of 200, 200 and 100.
constexpr int ItemsPerPage = 200;
constexpr int Genres = 5; // cards, weapons, runes, parts and plain items, by turns

void StartGame() {
    Content::UseFolder(std::filesystem::absolute("content"), Engine::Path::DataFolder() + "/data");
    // The start is a routine that goes on over several frames, so the app is stepped until it is
    // done. The steps are of zero length, so no game time passes.
    const Engine::RoutineHandle start = Engine::Start(Game::App::InitSystems());
    while (!start.Done()) Engine::App::Step(0);
}

std::vector<gsproto::ItemNtf> Pages(int items) {
    static std::once_flag started;
    // The game starts once for the whole program, when a benchmark first asks for pages.
    std::call_once(started, StartGame);

    std::vector<gsproto::ItemNtf> pages;
    for (int i = 0; i < items; ++i) {
        // Every page states the number of items in the whole inventory, not its own.
        if (i % ItemsPerPage == 0) pages.emplace_back().set_itemnum(items);

        const auto item = pages.back().items().emplace_back(std::make_shared<gsproto::ItemInfo>());
        // Guids count from 1 while the genres go round, so genre 1, the cards, has guids 1, 6, 11
        // and so on. FindCards and PlainFind rely on this spacing.
        item->set_guid(i + 1);
        item->set_genre(i % Genres + 1);
        item->set_detail(1);
        item->set_particular(1);
        item->set_level(1);
        item->set_count(1);
        item->set_enhancelevel(20);
    }
    return pages;
}

void Load(const std::vector<gsproto::ItemNtf>& pages) {
    gsproto::PlayerNtf player;
    player.formationlist().emplace_back(std::make_shared<gsproto::FormationInfo>())->set_id(1);
    // The manager is a single instance that every round loads again, so each load begins with Init
    // and only then hands over the pages.
    EquipManager::Instance().Init(player);
    for (const auto& page : pages) EquipManager::Instance().InitItem(page);
}

// Asks for each card in turn.
void FindCards(benchmark::State& state, auto find) {
    std::uint32_t guid = 1;
    for (auto _ : state) {
        benchmark::DoNotOptimize(find(guid));
        // With 500 items the last card is 496; 501 would be too many, so the search begins again
        // at 1. Thus it asks only for guids that exist.
        guid = guid + Genres > state.range(0) ? 1 : guid + Genres;
    }
}

void InventoryLoad(benchmark::State& state) {
    const auto pages = Pages(static_cast<int>(state.range(0)));
    for (auto _ : state) Load(pages);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void InventoryFind(benchmark::State& state) {
    // Loaded before the loop, so only the finding is timed.
    Load(Pages(static_cast<int>(state.range(0))));
    FindCards(state, &EquipManager::GetCharacterCard);
}

void PlainFind(benchmark::State& state) {
    std::unordered_map<std::uint32_t, std::shared_ptr<int>> cards;
    // Just the cards' guids, 100 of them for 500 items, so both finds ask for the same numbers.
    for (std::uint32_t guid = 1; guid <= state.range(0); guid += Genres) cards[guid] = std::make_shared<int>();
    // Returns a copy of the shared pointer, so the count of its owners goes up and down in each
    // lookup.
    FindCards(state, [&](std::uint32_t guid) { return cards.at(guid); });
}
} // namespace

BENCHMARK(InventoryLoad)->Arg(500)->Arg(5000)->Arg(20000)->Unit(benchmark::kMillisecond);
BENCHMARK(InventoryFind)->Arg(500)->Arg(5000)->Arg(20000);
BENCHMARK(PlainFind)->Arg(500)->Arg(5000)->Arg(20000);
