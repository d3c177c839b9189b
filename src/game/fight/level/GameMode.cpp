// The level's creation, start, clock and clean-up.
#include "game/fight/level/GameMode.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/device/Device.h"
#include "engine/io/Settings.h"
#include "engine/render/ImageEffect.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/audio/SoundManager.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/buffs/SpiritLink.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/combat/skills/SkillEffectFilter.h"
#include "game/config/GlobalLevelArgConfig.h"
#include "game/effects/EffectPool.h"
#include "game/effects/events/AnimatorEffect.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/LevelTimer.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SingleUIInterface.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/PvpServer.h"
#include "game/online/ServerDebug.h"
#include "game/online/bigmap/RegionManager.h"
#include "game/online/commands/GmCommands.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/BattleRoyale.h"
#include "game/online/team/TeamStages.h"
#include "game/ui/CanvasCamera.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

// Set by Created and emptied halfway through Destroyed, so code that runs outside a level finds it
// null.
Ref<GameMode> GameMode::instance;

namespace {
constexpr int NeverSleep = -1;
// Counted in physics steps, so the time between pings follows the length of a step.
constexpr int StepsBetweenPings = 200;

bool AllowsGmTools() { return FightConfig::IsServer() ? FightConfig::IsOpenGM : Utils::IsEnableGM(); }

void PrepareGirl(TeamMember& girl) {
    DamageCompent& combat = *girl.playerController->DamageCom();
    combat.InitGirlSkill(girl.teamFighting.get(), girl.data.get());
    // Filled after InitGirlSkill, so that a maximum changed by her skills is the one that counts.
    combat.SetCurrHitPoint(combat.MaxHitPoint());
    // Each girl takes the next draw from the room's generator, so the order in which the girls are
    // walked decides who gets which offset.
    combat.random.offset = GameMode::DrawRandomOffset();

    if (FightConfig::IsServer()) {
        // On the room server the tactical skills start on cooldown; a girl may lack either of
        // them.
        for (const auto& skill : {girl.data->tacticalSkill1, girl.data->tacticalSkill2})
            if (skill) skill->EnterCD();
    }
    GameMode::ApplySpecialSkills(girl);
}
} // namespace

GameMode::GameMode() : damageStatistic(std::make_shared<DamageStatistic>()) {}

GameMode::~GameMode() = default;

void GameMode::Created() {
    if (FightConfig::IsServer()) {
        // The stages are initialised before `instance` is set, so they cannot reach this level
        // through it yet.
        if (Fight::Ins->stageMgr) Fight::Ins->stageMgr->Init();
        Online::ServerDebug::StartGameEndTimer();
    }

    instance = this;
    // Remembered so that Destroyed can tell whether the current fight is still the one this level
    // belonged to.
    ownRoom = Fight::Ins->room;
    fightCamera = Object()->Get<FightingCamera>();
    // This dispatches OnEnterScene at once, so `instance`, the room and the camera have to be set
    // before it.
    BindEvent(true);

    SchoolPlayerController::checkFallMode = SchoolPlayerController::CheckFallMode::Normal;
    tacticalSkillIDSet.clear();
    LevelAchieve::Init();
    SingleFighting::Ins->ResetWeaponAttack();

    // The former setting is kept in outTime, and Destroyed puts it back.
    outTime = std::exchange(Device::Facts().screenSleep, NeverSleep);
    if (AllowsGmTools()) Object()->GetOrAdd<SkillCDDebuger>();
    CanvasCamera::SetBlurCameraEnabled(false);
}

// Registers or removes the two listeners and announces that the scene is entered or left. Both
// directions build the handlers from the same object and methods, so that what was added can be
// found again for removal.
void GameMode::BindEvent(bool bind) {
    const GameEventHandler endLevel(this, &GameMode::OnSetGameEndDebuger);
    const GameEventHandler createInterface(this, &GameMode::NotifyPlayerInitComplete);
    if (bind) {
        GlobalEvent::add(eEventName::OnSetGameEndDebuger, endLevel);
        GlobalEvent::add(eEventName::OnNotifyPlayerInitComplete, createInterface);
    } else {
        GlobalEvent::remove(eEventName::OnSetGameEndDebuger, endLevel);
        GlobalEvent::remove(eEventName::OnNotifyPlayerInitComplete, createInterface);
    }

    // A listener that fails must not leave the level half set up or half cleared.
    Log::Guard("GameMode", [&] { GlobalEvent::dispatch(bind ? eEventName::OnEnterScene : eEventName::OnLeaveScene); });
}

void GameMode::OnSetGameEndDebuger(const Arguments& parm) {
    if (parm.empty()) return;

    // The argument is a result code: 0 means success, and any other number, such as 1, means
    // failure. An online client does not end the level here but sends the result to the server.
    const bool isSuccess = parm[0].As<int>() == 0;
    if (FightConfig::IsOnlineClient())
        Online::MessagePassGame::SendToServer(isSuccess);
    else
        GameEnd(isSuccess ? emGameEndType::GET_Success : emGameEndType::GET_Fail);
}

void GameMode::NotifyPlayerInitComplete(const Arguments& parm) {
    if (parm.empty()) return;

    // The first argument must be a leader that is not null; SpawnPlayer dispatches the event only
    // when it has one.
    const auto leader = parm[0].As<Ref<SchoolBaseController>>();
    SingleUIInterface::Create()->SetPlayer(leader->Object(), leader->Index());
}

// ---- The start

void GameMode::SpawnPlayer() {
    // Read again because the room may have been created or replaced since Created, as when a room
    // server had to wait for its manager.
    ownRoom = Fight::Ins->room;
    if (!bronPlace) bronPlace = Object();
    if (FightConfig::IsOnline())
        SpawnOnlineSquads();
    else
        SpawnOfflineSquad();

    // The leader exists only once the squads have spawned. Without a local player, as on the room
    // server, the event is not sent and so no interface is created by it.
    if (const auto leader = Fight::GetLocalLeader())
        GlobalEvent::dispatch(eEventName::OnNotifyPlayerInitComplete, {leader});
    if (!FightConfig::IsOnlineClient()) LevelLog::Init();
    fightCamera->BindInput();
    if (FightConfig::isEC()) Fight::Ins->regionManager->init();
    if (FightConfig::isEC() && FightConfig::IsServer()) Online::BattleRoyale::RecordStartTime();
    // Comes last because it starts the room and, in the isEC mode, moves on to the first stage,
    // which needs squads and regions in place.
    Fight::Begin();
}

void GameMode::SpawnOfflineSquad() {
    const auto player = Fight::GetLocalPlayer();
    if (!player) throw Error("GameMode.SpawnPlayer needs a fight: call SingleFighting.InitFightingData first.");

    // Removes the dead girls from the player's own list, not from a copy. With one of three girls
    // in DeadGirlList two spawn; with all three the next line throws.
    std::erase_if(player->fightData, [](const auto& girl) { return Utils::IsContains(DeadGirlList, girl->GirlID); });
    if (player->fightData.empty()) throw Error("GameMode.SpawnPlayer: the squad has no girl.");

    fightCamera->playerTrans = player->team->SpawnPlayer(player->fightData, bronPlace, -1)->Object();
    damageStatistic->Init();
}

void GameMode::SpawnOnlineSquads() {
    const auto players = Fight::Players();
    if (FightConfig::isOccupy()) {
        Online::BattleTeamReadyStage::OccupySpawnPlayer(bronPlace);
    } else if (FightConfig::isTeamFight()) {
        Online::BattleTeamReadyStage::SpawnPlayer(bronPlace);
    } else {
        // Birth points are drawn to match the number of players in the isEC mode; otherwise the
        // children of bronPlace serve in order. With three children and four players, the first
        // three get one each and the fourth spawns at bronPlace itself.
        const auto places =
            FightConfig::isEC() ? Online::BattleRoyale::DrawBirthPoints(players.size()) : bronPlace->Children();
        for (std::size_t i = 0; i < players.size(); ++i)
            players[i]->team->SpawnPlayer(players[i]->fightData, i < places.size() ? places[i] : bronPlace,
                                          static_cast<int>(i));
    }

    // The room server has no local team, so its camera follows the first player's squad. Without
    // players this falls through to the local team, which may be null.
    const auto followed = FightConfig::IsServer() && !players.empty() ? players[0]->team : Fight::GetLocalTeam();
    if (followed && followed->center) fightCamera->playerTrans = followed->center->Object();
    if (FightConfig::IsServer() && !players.empty()) damageStatistic->Init();
    // Walks the members of the teams, so it has to wait until the last squad has spawned.
    Fight::Ins->OnSpawnPlayerEnd();
}

void GameMode::GameStart(int fGameTime) {
    // Tested here as well as in the other overload, because otherwise a second call would restart
    // the clock of a running level.
    if (isBegin) return;
    StartLeftTime(fGameTime);
    GameStart();
}

void GameMode::GameStart() {
    if (isBegin) return;

    const auto stages = Fight::Ins->stageMgr;
    GlobalLevelArgConfig::Load();
    if (stages) stages->BeginPlay();
    // Without an account player the level counts as a first clear, and the script is not asked.
    isFirst = !Player::me || Lua::Call<bool>("LevelManager.IsFirstBlood");
    // Listeners run while isBegin is still false and before the counters below are reset, so a
    // score set by one of them would be lost.
    GlobalEvent::dispatch(eEventName::OnNotifyGameStart);

    Score = 0;
    _frameCount = 0;
    renderFrame = 0;
    SpawnMonsFailCount = 0;
    AnimFailCount = 0;
    isBegin = true;
    NotifyGameLogic();

    AddBlurOptimized();
    // The effect is added now but stays switched off until something enables it.
    if (const auto blur = GetBlur()) blur->SetEnabled(false);
    UNet::ReConnection::IsSettled = false;
    UNet::ReConnection::IsSendCalled = false;

    // In the GirlsFightGirls mode this step is left out, so skills, hit points and random offsets
    // are not prepared here.
    if (!FightConfig::GirlsFightGirls()) Fight::Ins->ForeachTeamMember(PrepareGirl);
    LevelSound::Ins().PlayStartVoice();
    if (Settings::GetInt("StartStatistic", 0) == 1) SoundManager::AudioAsset.clear();

    if (!FightConfig::IsServer()) {
        if (const auto player = Fight::GetLocalPlayer()) player->SetAutoSkill(SingleFighting::AutoSkill());
        Lua::Call("GameManager.DestroyCartoon");
    }
    UI_FightProxy::StartFight();
    // The current stage is looked up only now, after BeginPlay may have changed it, and is told
    // last, when girls and interface are ready.
    if (stages && stages->curStage) stages->curStage->OnFightStart();
}

int GameMode::DrawRandomOffset() {
    constexpr int MaxOffset = 10'000'000;
    // Without a room there is no shared generator, and everyone gets offset 0.
    return Fight::Ins->room ? Fight::Ins->room->random.Range(0, MaxOffset) : 0;
}

// ---- Steps and frames

void GameMode::PhysicsStep() {
    // The length is stored before anything else runs, so that the fight and whatever reads the
    // field during this step use the same value.
    fixedDeltaTime = Time::StepLength();
    GameTime += fixedDeltaTime;
    ++_frameCount;

    if (TeamFighting::IsOpen) Fight::Ins->FixedUpdate(fixedDeltaTime);
    SpiritLinkMgr::FixedUpdate();
    LevelTimer::OnFixedUpdate();
    DamageCompentList::OnFixedUpdate();
    // The counter has already been raised, so pings fall on steps 200, 400 and so on, counted anew
    // from GameStart. Without a manager connection there is none.
    if (_frameCount % StepsBetweenPings == 0 && Fight::Ins->pvpServer) Online::PvpServer::Ping();
}

void GameMode::Frame() {
    // Frames are sampled only while a level with a time limit is running, which keeps waiting and
    // result screens out of the log.
    if (_gameTotalTime > 0 && !isEnd) SampleFrameRate();
    LevelAchieve::LowestHp();
    BulletStormMgr::Update();
    Fight::Ins->Update(Time::Delta());

    // The camera follows the local centre, so this shows the spectated squad.
    const auto team = followTeam ? Fight::GetLocalTeam() : nullptr;
    // Written after Fight::Update, so it overrides a move made there in the same frame. Both
    // squads need a centre.
    if (team && team->center && followTeam->center)
        team->center->Object()->SetPosition(followTeam->center->Object()->Position());
}

void GameMode::SampleFrameRate() {
    ++renderFrame;
    deltaFrameTime += Time::Delta();
    if (deltaFrameTime < 1) return;

    // The remainder is carried over instead of dropped. Frames of 0.4 seconds reach 1.2 on the
    // third, which reports 3 and keeps 0.2. After a single frame of 2.5 seconds 1.5 remain, so the
    // next frame reports again, with a count of 1.
    deltaFrameTime -= 1;
    LevelLog::OnUpdateFps(std::exchange(renderFrame, 0));
}

void GameMode::LateFrame() {
    // Shares the IsOpen condition with the physics step, whereas Frame updates the fight
    // regardless of it.
    if (TeamFighting::IsOpen) Fight::Ins->LateUpdate();
}

// ---- The clean-up

void GameMode::Destroyed() {
    // Goes first because it dispatches OnLeaveScene, whose listeners can still reach the level,
    // its units and the fight.
    BindEvent(false);
    ResetSettings();
    _frameCount = 0;
    triggers.clear();
    destructibleList.clear();
    LevelTimer::ClearAll();
    Device::Facts().screenSleep = outTime;
    CanvasCamera::SetBlurCameraEnabled(true);

    SchoolBaseController::OnGameModeDestroy();
    Hooks::calls->LeaveLevel();
    DamageCompentList::Instance().Clear();
    if (DamageConfig::Instance) DamageConfig::Instance->ClearEliteSummonNum();
    ClearLinks();
    // From here on the clean-up steps find no current level.
    instance = nullptr;

    // An online client may already have set up its next fight when the old level is destroyed. The
    // room then differs from the one remembered, and ending the fight would tear down the new one.
    // Offline and on the server the level always owns the fight.
    const bool ownsFight = !FightConfig::IsOnlineClient() || Fight::Ins->room == ownRoom.lock();
    if (ownsFight) SingleFighting::OnDestroy();
    AssetCache::Destroy();
    LevelAchieve::Destroy();
    AssistData::OnDestroy();
    AnimatorEffect::nullObjects.clear();
    Utils::ClearTempData();
    // Ends the fight only after the caches and the assist girl's data have been cleared, so those
    // steps still run with the room and its configuration present.
    if (ownsFight) Fight::End();
    UIFightInterface::Current = nullptr;

    MoveController::IgnoreLayerCollision(false);
    // Like the drop counter below, this is static and outlives the level, so the next one would
    // inherit a changed value.
    SchoolPlayerController::checkFallMode = SchoolPlayerController::CheckFallMode::Normal;
    AutoController::Clear();
    DropOthers::haddrop = 0;
    DropOthers::InitDrop();
    EffectPool::DestroyAll();
    BulletStormMgr::Clear();
    SkillEffectFilter::ins().Reset();
    UNet::ReConnection::roomClose = false;
}
} // namespace Game
