/*
 * Gives scripts a narrow way into the running fight, its loading flag and its map ids, with the
 * state itself kept in Fight and FightConfig.
 */
#include "game/online/FightInterface.h"
#include "engine/reflect/Register.h"
#include "game/fight/level/Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"

namespace Online {
using Engine::Callback, Game::Fight;

REGISTER(FightInterface)

bool FightInterface::IsOneGirl() {
    return FightConfig::RoomType != emRoomType::Type3P9C && FightConfig::RoomType != emRoomType::TypeSingle;
}

void FightInterface::SetLoadingEnd() { FightConfig::IsLoadingEnd = true; }

bool FightInterface::IsInit() { return Fight::Ins->IsInit(); }

void FightInterface::SetFightStartCall(const Callback<void(int)>& call) { Fight::Ins->fightStartCall = call; }

// Level 3 at difficulty 2 becomes 196608 + 2 = 196610. The difficulty must lie within 0 to 65535,
// or its bits would run into the level's.
std::uint32_t FightInterface::LevelIdxToMapId(int levelId, int difficulty) {
    return static_cast<std::uint32_t>(levelId) << 16 | static_cast<std::uint32_t>(difficulty);
}

void FightInterface::MapIdToLevelIdx(std::uint32_t mapId, int& levelId, int& difficulty) {
    levelId = LevelKey::Of(mapId).id;
    difficulty = LevelKey::Of(mapId).difficulty;
}

void FightInterface::CheckUIStatus() {
    // Offline fights and the room server skip this check.
    if (FightConfig::IsOnlineClient()) Game::UI_FightProxy::CheckUIStatus();
}
} // namespace Online
