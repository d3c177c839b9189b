/*
 * Fills the settings controller's tables from CSV files and one JSON file, and ties named points
 * to objects of the loaded scene. Plain tables go through one small helper; items, themes, girl
 * events and trainings have loaders of their own, because their rows are merged with shop data or
 * spread over columns that need unpacking. The configuration must be in place before the items,
 * which read it. The scene lookup is a separate call that needs both the points table and the
 * scene, so the initial load leaves it out.
 */
#include "core/Logger.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "game/config/Girl.h"
#include "game/config/records/Items.h"
#include "game/config/tables/JsonTable.h"
#include "game/config/tables/TableReaders.h"
#include "game/items/catalogue/ItemMgr.h"

// How the cafe's configuration and tables are read.
namespace Game {
using Engine::Text::Format, Engine::Text::Pieces;

namespace {
constexpr int NamesBelow = 2; // rows above the column names

template <class Key, class Row>
void LoadTable(NCafeSettingsController::Table<Key, Row>& into, std::string_view file,
               std::string_view keyColumn = "Id") {
    // Assigning replaces the whole table, so rows of an earlier load don't linger.
    into = CsvFile::Load<Key, Row>(file, keyColumn, NamesBelow);
}

// Returns nothing if there are too many or too few parts, or one that is no number.
template <class Number, std::size_t count>
std::optional<std::array<Number, count>> Numbers(std::string_view cell) {
    // For five numbers, "7,0,3,4,90" gives all five, while "7,0,3" fails on the count and
    // "7,0,x,4,90" on its third part. A cell is taken whole or not at all.
    const std::vector<std::string_view> parts = Pieces(cell, ",");
    if (parts.size() != count) return std::nullopt;
    std::array<Number, count> numbers;
    for (std::size_t i = 0; i < count; ++i) {
        const std::optional<Number> number = Engine::Text::Try<Number>(parts[i]);
        if (!number) return std::nullopt;
        numbers[i] = *number;
    }
    return numbers;
}
} // namespace

void NCafeSettingsController::OnInit() {
    // Must come before LoadItems, which reads SystemItems and MinNormalItemId from the
    // configuration.
    LoadConfigure();
    LoadItems();
    LoadThemes();
    LoadTable(guestTemplates, "NCafe/NCafeGuests.txt");
    LoadTable(points, "NCafe/NCafePoints.txt", "Name");
    LoadTable(suits, "NCafe/NCafeSuits.txt");
    LoadTable(cafeLevels, "NCafe/NCafeLevels.txt", "Level");
    LoadTable(resPaths, "NCafe/NCafeRes.txt", "Name");
    LoadTable(actions, "NCafe/NCafeActions.txt", "Name");
    LoadTable(itemTypeInfos, "NCafe/NCafeItemTypes.txt");
    LoadTable(hudTemplates, "NCafe/NCafeHUDs.txt", "Type");
    LoadTable(coffeeTemplates, "NCafe/CoffeeList.txt");
    LoadGirlEvents();
    LoadTable(petInfos, "NCafe/NCafePets.txt");
    LoadTable(renderSettings, "NCafe/NCafeRenderSettings.txt");
    ncafeCameraSettings = CsvFile::Load<NCafeCameraSetting>("NCafe/NCafeCameraSettings.txt", NamesBelow);
    LoadTable(ncafePointPos, "NCafe/NCafePos.txt", "ID");
    LoadTable(petFoodPos, "NPet/PetBornPos.txt");
    LoadTable(petModels, "NPet/PetInfo.txt");
    LoadTrainings();
    LoadTable(visitAwardDic, "NCafe/VisitAward.txt");
    LoadTable(visitMissionDic, "NCafe/VisitMission.txt", "MissionId");
}

void NCafeSettingsController::LoadConfigure() {
    // Starts from a fresh record, so a value from an earlier load can't survive where the JSON
    // leaves it out.
    configure = {};
    JsonTable::Fill("NCafe/Configure.json", configure);
}

// The shop's item of a piece of furniture has its icon, rarity and texts.
void NCafeSettingsController::LoadItems() {
    LoadTable(itemTemplates, "NCafe/NCafeItems.txt");
    for (const auto& [id, row] : itemTemplates) {
        // System items keep what their own table says, even if the shop has an item for them.
        if (std::ranges::count(configure.SystemItems, static_cast<std::uint32_t>(row->Type))) continue;
        const auto shopItem = ItemMgr::GetItemBaseInfoByNCafeItemId(static_cast<int>(id));
        if (!shopItem) continue;
        // An icon given in the table wins over the shop's; the level below, in contrast, is
        // overwritten by the shop's rarity.
        if (row->Icon.empty()) row->Icon = shopItem->IconId;
        row->Level = static_cast<std::uint32_t>(shopItem->RarityColor);
        // Items below the threshold take icon and level from the shop but keep their own texts, so
        // this check has to stay after those two steps.
        if (id < configure.MinNormalItemId) continue;
        row->Name = shopItem->DescriptionIndex;
        // Both are text keys built from one: a DescriptionIndex of "chair" gives the name "chair"
        // and the description "chair.desc".
        row->Desc = Format("{0}.desc", row->Name);
    }
}

void NCafeSettingsController::LoadThemes() {
    constexpr int MaxItems = 100;
    const CsvFile table = CsvFile::Load("NCafe/NCafeThemes.txt", NamesBelow);
    themeTemplates.clear();
    for (int row = 0; row < table.Count(); ++row) {
        const auto theme = std::make_shared<NCafeThemeTemplate>();
        theme->Id = table.Get<std::uint32_t>(row, "Id");
        theme->ThemeType = table.Get<std::string>(row, "ThemeType");
        theme->Name = table.Get<std::string>(row, "Name");
        theme->Explain = table.Get<std::string>(row, "Explain");
        theme->Icon = table.Get<std::string>(row, "Icon");
        theme->Area = table.Get<int>(row, "Area");
        theme->CanSell = table.Get<int>(row, "CanSell");
        theme->AddComfort = table.Get<int>(row, "AddComfort");
        theme->CoinGainRate = table.Get<int>(row, "CoinGainRate");
        for (int i = 0; i < MaxItems; ++i) {
            const auto cell = table.Cell(row, Format("Item{0}", i));
            // The columns run from Item0 to Item99 and end at the first absent or empty one: with
            // Item3 empty, Item4 is not read. A malformed cell is only skipped, and reading goes
            // on behind it.
            if (!cell || cell->empty()) break;
            const auto numbers = Numbers<std::uint32_t, 5>(*cell);
            if (!numbers) continue;
            const auto [id, parent, x, y, rotate] = *numbers;
            theme->Items.push_back(std::make_shared<NCafeThemeItem>(
                NCafeThemeItem{.Id = id, .ParentGuid = parent, .X = x, .Y = y, .Rotate = rotate}));
        }
        // If two rows share an Id, the later one replaces the earlier.
        themeTemplates.insert_or_assign(theme->Id, theme);
    }
}

void NCafeSettingsController::LoadGirlEvents() {
    const CsvFile table = CsvFile::Load("NCafe/NCafeGirlEvent.txt", NamesBelow);
    girlEventProbs.clear();
    for (int row = 0; row < table.Count(); ++row) {
        const auto event = std::make_shared<NCafeGirlEventProb>();
        event->EventType = table.Get<std::string>(row, "EventType");
        event->Default = table.Get<int>(row, "Default");
        // Each girl has a column named after her id, so girl 12 is read from "Girl12".
        for (const int girl : Girl::GirlIdList) event->GirlProb[girl] = table.Get<int>(row, Format("Girl{0}", girl));
        girlEventProbs.insert_or_assign(event->EventType, event);
    }
}

void NCafeSettingsController::LoadTrainings() {
    const CsvFile table = CsvFile::Load("Girl/TrainingGirl.txt", NamesBelow);
    ncafeOutdoorItems.clear();
    for (int row = 0; row < table.Count(); ++row) {
        const auto training = std::make_shared<NCafeTrainGirl>();
        training->trainpos = table.Get<int>(row, "Id");
        training->trainitem = table.Get<int>(row, "TrainItemID");
        training->modelId = table.Get<int>(row, "TrainModel");

        // Pairs of a girl and her model; what has no partner is left out.
        const std::vector<int> models = table.Get<std::vector<int>>(row, "TrainModelSpecial");
        // The list 3, 501, 4, 502, 5 maps 3 to 501 and 4 to 502 and drops the 5. Testing i + 1
        // against the size, rather than i against size - 1, keeps an empty list from wrapping
        // round below zero.
        for (std::size_t i = 0; i + 1 < models.size(); i += 2) training->specialModel[models[i]] = models[i + 1];
        // Rows with the same OutdoorID gather in one list, in the order of the table; the first of
        // them creates it.
        ncafeOutdoorItems[table.Get<int>(row, "OutdoorID")].push_back(training);
    }
}

void NCafeSettingsController::FindScenePoint() {
    // Drops the objects found in an earlier scene. A point whose object is missing now is logged
    // and gets no entry at all, rather than a null one.
    scenePoints.clear();
    for (const auto& [name, point] : points) {
        if (point->Path.empty()) continue;
        if (const ObjectPtr object = Engine::Scene::Find(point->Path, Engine::Include::Inactive))
            scenePoints[name] = object;
        else
            Logger::Error("NCafe: the scene lacks the object {0} of the point {1}", point->Path, name);
    }
}
} // namespace Game
