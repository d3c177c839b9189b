/*
 * Makes cards and girls for tests and gives a finished squad to the local player. NewCard's result
 * goes into NewGirl, which answers a missing card with null, so a caller can chain the two and
 * check once. Deploy then replaces the player's fight data.
 */
#include "app/devtools/autotest/TestSquad.h"
#include "app/devtools/Gate.h"
#include "core/Lua.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
TestSquad::Card TestSquad::NewCard(int g, int d, int p, int l, int level) {
    const auto card = ItemMgr::CreateItemAs<CharacterCard>(g, d, p, l);
    if (!card) return nullptr;
    card->SetLevel(level);
    card->TacticalSkillLevel = 1;
    card->TacticalSkill2Level = 1;
    card->PassiveSkillLevel = 1;
    card->PassiveSkillLevel2 = 1;
    return card;
}

TestSquad::Girl TestSquad::NewGirl(const Card& card, const std::shared_ptr<WeaponItem>& weapon, int index, int& power,
                                   const Card& captain) {
    // Set first, so the caller reads 0 whenever no girl comes back.
    power = 0;
    if (!card || !weapon) return nullptr;

    const Girl girl = SingleFighting::BasicFightData(std::make_shared<CardGroup>(card, weapon), index, captain);
    // The script rates the card of the finished girl, so this has to follow BasicFightData.
    if (girl) power = Lua::Call<int>("FormationCommon.ComputePowerValue", girl->card);
    return girl;
}

void TestSquad::Deploy(std::vector<Girl> girls, int power) {
    if (!DevTools::Allow("A test squad")) return;
    const auto player = Fight::GetLocalPlayer();
    if (!player) throw Engine::Error("A test squad needs a fight: load the level first.");

    // Each girl gets the same power. The list must hold no null, and this has to come before the
    // list is moved away.
    for (const Girl& girl : girls) girl->ZDL = power;
    SingleFighting::SetIsSkillPointDown(false);
    player->fightData = std::move(girls);
    // An empty list asks for the fight's own test data instead.
    if (player->fightData.empty()) SingleFighting::Ins->TestFightingData(/*isFirstLevel=*/false);
    player->team->SetCurrShield(static_cast<float>(player->team->maxShield));
}
} // namespace Game
