/*
 * Holds one stage per type and runs the current one: Goto switches it, and PhysicsStep adds to its
 * time, updates it and, on the server, publishes its state to the room status. A publish follows a
 * Goto, or a second without one. Until a first stage has been entered, steps, joins and the start
 * of play do nothing.
 */
#include "game/online/room/StageMgr.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/royale/ChickenDropManager.h"
#include "game/online/royale/RoyaleStages.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/TeamStages.h"

namespace Online {
using Game::GameMode;

REGISTER(StageMgr, BaseStage)

namespace {
constexpr float PublishPeriodSeconds = 1;

// Puts the battle royale's loot out and passes on.
class ResourseStage : public BaseStage {
    void OnEnter() override {
        if (FightConfig::IsServer()) ChickenDropManager::ins().OnStart();
        Mgr().Goto(EStageType::Birth);
    }
};
} // namespace

// Every type below Max gets a stage, as Goto uses the slot without a null check; a new type needs
// its line here.
StageMgr::StageMgr() {
    using enum EStageType;
    Register(Ready, std::make_shared<BaseStage>());
    Register(Resourse, std::make_shared<ResourseStage>());
    Register(Square, std::make_shared<SquareStage>());
    Register(Birth, std::make_shared<BirthStage>());
    Register(BattleGroundChange, std::make_shared<BattleGroundChangeStage>());
    Register(GameOver, std::make_shared<ChickenGameOverStage>());
    Register(BattleTeamReady, std::make_shared<BattleTeamReadyStage>());
    Register(BattleTeamFighting, std::make_shared<BattleTeamFightingStage>());
    Register(BattleTeamEnd, std::make_shared<BattleTeamEndStage>());

    if (FightConfig::IsOnlineClient() || !FightConfig::IsOnline()) Init();
}

void StageMgr::Init() { Goto(FightConfig::isTeamFight() ? EStageType::BattleTeamReady : EStageType::Ready); }

void StageMgr::Register(EStageType type, std::shared_ptr<BaseStage> stage) {
    stage->Id = type;
    stage->mgr = this;
    stages.at(static_cast<std::size_t>(type)) = std::move(stage);
}

void StageMgr::Goto(EStageType type) {
    const auto slot = static_cast<std::size_t>(type);
    // A negative type becomes a huge number in the cast, so this one comparison catches both ends.
    if (slot >= stages.size()) {
        Game::Logger::Error("无法找到阶段: {0}", type);
        return;
    }

    dirty = true;
    const auto next = stages[slot];
    if (next == curStage) return;

    if (curStage) curStage->OnQuit();
    // Must be set before OnEnter, which may call Goto itself: Resourse goes on to Birth inside
    // that call, and a later assignment would put Resourse back.
    curStage = next;
    next->OnEnter();
}

void StageMgr::PhysicsStep(float deltaTime) {
    if (!curStage || !GameMode::instance) return;

    curStage->time += deltaTime;
    curStage->OnUpdate();
    // OnUpdate comes first, so a stage that it goes to is published in the same step.
    if (FightConfig::IsServer() && (dirty || GameMode::GameTime - lastSyncTime >= PublishPeriodSeconds)) Publish();
}

void StageMgr::Publish() {
    const auto& room = Game::Fight::Ins->room;
    // dirty stays set, so the next step tries again.
    if (!room) return;

    lastSyncTime = GameMode::GameTime;
    dirty = false;
    const BaseStage& stage = *curStage;
    room->roomStatus->RoomStage().Update(stage.Id, stage.time, stage.GroundCenter, stage.GroundRange,
                                         stage.TargetCenter, stage.TargetRange, stage.ChangeRemainTime);
}

void StageMgr::JoinPlayer(RoomPlayer& player) {
    if (curStage) curStage->JoinPlayer(player);
}

void StageMgr::BeginPlay() {
    if (curStage) curStage->OnBeginPlay();
}
} // namespace Online
