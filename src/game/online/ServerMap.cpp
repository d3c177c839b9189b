#include "game/online/ServerMap.h"
#include "core/Lua.h"
#include "game/camera/FightingCamera.h"
#include "game/config/records/Online.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/OnlineStart.h"
#include "game/ui/dialogs/Loading.h"

namespace Game {
using Engine::Text::Format;
using Online::FightConfig, Online::OnlineStart;

namespace {
void OnPreloaded(int levelSeconds) {
    try {
        GameMode::instance->SpawnPlayer();
    } catch (const std::exception& error) {
        OnlineStart::Abort(Format("The squads can't be spawned: {0}", error.what()));
        return;
    }

    Loading::Hide();
    AssetPreload::BeginAsyncLoad();
    Online::FightInterface::SetFightStartCall([levelSeconds](int) { GameMode::instance->GameStart(levelSeconds); });
    FightConfig::IsServerLoadingEnd = true;
}

void PrepareLevel(const Online::PvpLevelInfo& level) {
    GameMode::levelType = FightConfig::LevelType;
    GameMode::instance->fightCamera->InitCamera();
    AssetPreload::SetChapterId();

    GameMode::SetMonLevel(level.EnemyLevel);
    SingleFighting::SetMonsterStrengthType(level.MonsterStrength);
    GameMode::BaseZDL = level.CloseLevelSuppress != 0 ? -1 : level.BaseZDL;
    AssetPreload::DO([seconds = level.LevelTime] { OnPreloaded(seconds); });
}
} // namespace

void ServerMap::Loading(std::uint32_t mapId) {
    if (!FightConfig::IsServer()) {
        Lua::Call("PvpClient.Loading", mapId);
        return;
    }

    const auto [id, difficulty] = Online::LevelKey::Of(mapId);
    const auto level = FightConfig::GetCurrentInfo();
    if (!level)
        OnlineStart::Abort(Format("Pvp/Levels.txt has no level {0} of difficulty {1}.", id, difficulty));
    else if (!Map::Load(level->MapId))
        OnlineStart::Abort(Format("Map {0} of level {1} can't be loaded.", level->MapId, id));
}

void ServerMap::OnLoading(const Info& info) { Game::Loading::Show(info); }

void ServerMap::OnEnter(const Info&) {
    if (Map::scene() == "OnlineServer") {
        Game::Loading::Hide();
        OnlineStart::StartServer();
    } else if (const auto level = FightConfig::GetCurrentInfo(); level && GameMode::instance) {
        PrepareLevel(*level);
    } else {
        OnlineStart::Abort(Format("Map {0} is no level of a room.", Map::id()));
    }
}

void ServerMap::OnReady(const Info&) { Game::Loading::Hide(); }
} // namespace Game
