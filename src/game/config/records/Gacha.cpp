#include "game/config/records/Gacha.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"

REGISTER_AS(Game::GachaCatRate, "Game.GachaCat.GachaCatRate")
REGISTER_AS(Game::GachaDataDefGacha, "Game.GachaDataDef.Gacha")
REGISTER_AS(Game::GachaDataDefCardStarSeed, "Game.GachaDataDef.CardStarSeed")
REGISTER_AS(Game::GachaDataDefHedgeCardSeed, "Game.GachaDataDef.HedgeCardSeed")
REGISTER_AS(Game::GachaDataDefCard, "Game.GachaDataDef.Card")

// What the tables name.
namespace {
using Engine::TypeOf;
using Game::ContentNames, Game::ContentNeeds, Game::ContentTable, Game::Names;

const ContentTable drawn("Gacha/*Pool.txt", &TypeOf<Game::GachaDataDefCard>, "ID");
const ContentTable cats("Gacha/GachaCatRate.txt", &TypeOf<Game::GachaCatRate>, "Rarity");
const ContentNames pools("Setting/Gacha/*Pool.txt", {{"Rarity", Names::Between(1, 4)}});
const ContentNames cards("Setting/Gacha/CardPool.txt", {{"GDPLN", Names::ItemOf("Item/CharacterCard.txt")}});
const ContentNames weapons("Setting/Gacha/WeaponPool.txt", {{"GDPLN", Names::ItemOf("Item/Weapon.txt")}});
const ContentNeeds stageCamera("Resources/Prefabs/Gacha/Sence*.prefab", R"("name": "Camera")");
} // namespace

namespace Game {
bool GachaDataDefGacha::IsOpen(int time) const {
    const auto bounds = Engine::Text::Split(Engine::Text::Replace(Engine::Text::Replace(Time, "{", ""), "}", ""), ",");
    const auto start = Engine::Text::Try<int>(Engine::Text::Trim(bounds[0]));
    const auto end = bounds.size() > 1 ? Engine::Text::Try<int>(Engine::Text::Trim(bounds[1])) : std::nullopt;
    if (start && end) return *start < time && time < *end;

    Logger::Error("时间配置有误 蛋池ID：{0}， 时间：{1}", ID, Time);
    return false;
}
} // namespace Game
