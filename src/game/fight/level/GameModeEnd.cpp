// The level's countdown and its end.
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/audio/Audio.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/buffs/SpiritLink.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/units/LinkMgr.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelTimer.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/modes/VehicleButtons.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/PvpServer.h"
#include "game/online/coop/OnlineTagMgr.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/units/CombatRecords.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig, Online::PvpServer;
using enum emGameEndType;

namespace {
// Counts the level's time down and ends the level at most once. StartLeftTime sets the total and
// starts a timer whose ticks run CountSecond; this hands the lowered time to NotifyGameLeftTime,
// which calls GameEnd at zero unless the current stage forbids it. GameEnd records the reason,
// applies the challenge rules and stops the level, then continues in EndOnServer, endOverride or
// EndOnClient. A client shows its result from a delayed timer, while the server delays only its
// closing notices. A repeated end is recognised by _currEndReson, and isEnd silences the ticks.
constexpr int NoTimeShown = -1;
constexpr int HomeMapId = 2;
// The fight's result goes out after this time and the end of the game after twice as long, so that
// the result comes first.
constexpr float ServerReportSeconds = 1;
constexpr float DefeatDelaySeconds = 0.15f;

// Applies the challenge rules that turn a defeat into a success.
emGameEndType EffectiveReason(emGameEndType reason) {
    if (reason == GET_TimeOver && (GameMode::isChallengeCK || GameMode::isTimeOverSuccess)) return GET_Success;
    if (reason == GET_PlayerDied && GameMode::isChallengeCK) return GET_Success;
    return reason;
}

// After these ends the result waits for the camera's shot of the last monster.
bool WaitsForCamera(emGameEndType reason) { return reason == GET_Success || reason == GET_TimeOver; }

// Squads without bAutoController are skipped here; ShowResult releases the controls later through
// StopControls.
void StopAutomaticControl(TeamFighting& team) {
    if (!team.bAutoController) return;

    for (const auto& girl : team.GetAliveMemberList()) {
        girl->SetMoveDirection({});
        girl->SetAttackEnd({});
    }
}

void ShowSpawnCheckDialog() {
    const auto goHome = [] { Lua::Call("Map.LoadById", HomeMapId); };
    MessageBox::Dialog(Localization::Get("ui.tips"), Localization::Get("ui.level.checkmon"),
                       Localization::Get("ui.sure"), goHome);
}

// The time-out of a team fight is settled by captured places or by kills, so the level then ends
// as a success and not as a time-out.
void DecideTeamFight() {
    if (FightConfig::isOccupy())
        Online::OccupyData::Current().UpdateSuccess();
    else
        Online::KillData::Current().UpdateSuccess();
}

void StopControls() {
    FightJoystick::StopMove();
    FightJoystick::StopAttack();
    FightVehicleWeapon::OnFireStop();
    GameMode::ShakeCameraCancel();
    SchoolLightning::GameEndHide();
    AssistData::End();
}

void TellMap(bool hasWon) {
    const DamageConfig& config = *DamageConfig::Instance;
    if (!FightConfig::isEC()) Audio::PlayMusic(hasWon ? config.SoundMissionSuccess : config.SoundMissionFail);

    if (!Map::current) return;
    if (hasWon)
        Map::current->PassGame();
    else
        Map::current->FailedGame();
}
} // namespace

// ---- The countdown

void GameMode::SetPause(bool value) {
    // Clearing the flag does not wake a level whose total time is 0, because IsPaused also looks
    // at the total.
    if (instance) instance->_pause = value;
}

// Total and rest start out equal, so IsGameBegin stays false until the first tick. With 180, three
// ticks leave 177 and GameUsedTime returns 3. Both 0 and NoTimeLimit run without a timer.
void GameMode::StartLeftTime(int fGameTime) {
    _gameTotalTime = fGameTime;
    UI_FightProxy::ShowGameTime(fGameTime);
    _gameLeftTime = fGameTime;
    if (fGameTime > 0)
        ReCreateGameTimer(1);
    else
        StopCountdown();
}

// The old timer goes first, so that two never count at once. An online client gets no timer, so
// nothing here counts down on its side.
void GameMode::ReCreateGameTimer(float delay) {
    StopCountdown();
    if (!FightConfig::IsOnlineClient()) _timerLeft = LevelTimer::Add(delay, 1, {this, &GameMode::CountSecond});
}

// The id is set to 0 before the deletion, so a repeated stop does not pass on a stale id.
void GameMode::StopCountdown() { LevelTimer::Delete(std::exchange(_timerLeft, 0)); }

void GameMode::CountSecond() {
    // A tick that falls into a pause is dropped and not made up for later.
    if (_pause || pauseTime || isEnd) return;

    NotifyGameLeftTime(_gameLeftTime - 1);
    if (const auto& room = Fight::Ins->room) room->roomStatus->RoomLeftTime().TryUpdate(_gameLeftTime);
}

void GameMode::NotifyGameLeftTime(int time) {
    _gameLeftTime = time;
    UI_FightProxy::ShowGameTime(time);
    if (time > 0) return;

    // Reached with 0 or less: the tick that finds 1 second left sets 0 and goes on here. A
    // negative time is treated like 0.
    StopCountdown();
    const auto stages = Fight::Ins->stageMgr;
    // When the current stage declines the time warning, the level goes on without a countdown, and
    // neither GameEnd nor TimeUp is called.
    if (stages && stages->curStage && !stages->curStage->ShowTimeWarning()) return;

    // On an online client this GameEnd carries no order and so does not end the level. In a team
    // fight the server alone decides, and a client only shows that time is up.
    if (!FightConfig::isTeamFight()) {
        GameEnd(GET_TimeOver);
    } else if (FightConfig::IsServer()) {
        DecideTeamFight();
        GameEnd(GET_Success);
    }
    UI_FightProxy::TimeUp();
}

// The total is left alone, so a level of 180 seconds is not taken for a paused one and simply runs
// on without a limit.
void GameMode::RemoveGameLeftTime() {
    StopCountdown();
    _gameLeftTime = 0;
    UI_FightProxy::ShowGameTime(NoTimeShown);
}

// Unlike RemoveGameLeftTime, this keeps the seconds left and the display, so GameUsedTime stands
// still at its last value.
void GameMode::GMCloseTimeLimit() {
    if (instance) instance->StopCountdown();
}

// ---- The end

void GameMode::SetStage(int value) {
    if (!instance) return;
    instance->stage = value;
    AssetPreload::OnNextStage(value);
}

void GameMode::OnExit() {
    // The order flag is needed because an online client would otherwise refuse to end.
    if (instance) instance->GameEnd(GET_EXIT, /*isOrder=*/true);
}

void GameMode::GameEnd(emGameEndType reason, bool isOrder) {
    if (FightConfig::IsOnlineClient()) {
        // Happens at each call on an online client, even if the end is then refused for want of an
        // order.
        Online::DamageStatusRevive::ClearPlayerAllEffect();
        if (!isOrder) return;
    }
    if (isGameEnded()) return;

    SchoolPlayerController::CheckFallOffSetting();
    Assets::TryShowResWarning();
    Logger::Info("game end: {0}", reason);
    LevelAchieve::SetBossLeftHp();
    LevelAchieve::SetMonsterLeftHp();
    CanvasCamera::SetBlurCameraEnabled(true);

    // Set early, so that a nested call of GameEnd returns at once and SpawnEnemy lets no more
    // monsters in.
    _currEndReson = reason;
    if (reason == GET_PlayerDied) LevelSound::Ins().PlayMissionFailedVoiceByDead();
    // From here on `reason` is the effective one. With isChallengeCK a death goes on as
    // GET_Success, while Successed() still returns false.
    reason = EffectiveReason(reason);
    SetStage(stage + 1);
    isEnd = true;

    // On this path no result is shown and no OnNotifyGameEnd is sent; the dialog's button leads
    // out of the level. Further ticks do nothing, since isEnd is already set.
    if (reason == GET_Success && HasFailedSpawnCheck()) {
        ShowSpawnCheckDialog();
        return;
    }
    // Must stay behind HasFailedSpawnCheck, which reads this flag.
    Utils::IsMissionSuccess = false;

    Fight::Ins->ForeachTeam(StopAutomaticControl);
    StopCountdown();
    Utils::SetActMonsterParameter(0, 0, /*Recovery=*/false);
    GameFsmEnd();

    // The server is asked first, so endOverride has no effect there.
    if (FightConfig::IsServer())
        EndOnServer(reason);
    else if (endOverride)
        endOverride(reason);
    else
        EndOnClient(reason);
}

// A level whose monsters could not be created must not count as won.
bool GameMode::HasFailedSpawnCheck() const {
    const bool isChecked = !Utils::IsMissionSuccess && Utils::ExitNeedCheckMon && Utils::IsCheckMonsFail &&
                           Localization::GetLang() == LangType::zh_CN && !FightConfig::IsOnline();
    // One failure is enough: 9 monsters created and 1 failed does not pass, and neither does a
    // level that created none.
    return isChecked && (SpawnMonsFailCount > 0 || SpawnMonsSuccessCount == 0);
}

void GameMode::EndOnServer(emGameEndType reason) {
    // The room ends in any case, even if a report is too long to be sent.
    const bool hasWon = reason == GET_Success;
    Timer::Add(2 * ServerReportSeconds, &PvpServer::NotifyPvpGameEnd);
    // Copies its values and does not use `this`, so it does not need the level to exist a second
    // later.
    Timer::Add(ServerReportSeconds, [hasWon, given = _currEndReson] {
        Logger::Warn("game mode end {0}", given);
        if (!FightConfig::isEC()) PvpServer::NotifyFightResultAndCreateRoom(hasWon);
    });

    if (!FightConfig::isEC()) {
        Online::RoomPlayer::SetBaseLevelScore();
        Online::OnlineTagMgr::StatisticsTag();
        Fight::Ins->room->roomStatus->RoomGameEnd().TryUpdate(static_cast<int>(reason));
        if (hasWon)
            Fight::Ins->ForeachPlayer([](Online::RoomPlayer& player) {
                // Guarded player by player, so that one failed report does not cost the others
                // theirs.
                Log::Guard("a player's result", [&] { PvpServer::NotifyPvpResult(player); });
            });
    }
    GlobalEvent::dispatch(eEventName::OnNotifyGameEnd, {reason});
}

void GameMode::EndOnClient(emGameEndType reason) {
    LevelLog::GameEnd(reason);
    if (!FightConfig::IsOnline()) Log::Guard("LevelManager.WriteLog", [] { Lua::Call("LevelManager.WriteLog"); });

    // Covers the camera's way there and back, with a tenth of a second to spare.
    const float cameraSeconds = FightingCamera::MoveToTime + FightingCamera::ReturnTime + 0.1f;
    // Counted in real time, so that a changed time scale cannot stretch the wait. ShowResult puts
    // the scale back to 1 for the same reasons that wait for the camera.
    Timer::Add(WaitsForCamera(reason) ? cameraSeconds : DefeatDelaySeconds,
               {this, [this, reason] { ShowResult(reason); }}, /*bUseRealtime=*/true);
}

void GameMode::ShowResult(emGameEndType reason) {
    const bool hasWon = reason == GET_Success;
    if (WaitsForCamera(reason)) Time::SetScale(1);
    StopControls();
    Log::Guard("the map's result", [&] { TellMap(hasWon); });

    // Static, so it would otherwise carry over into the next level.
    lastMonsPos.reset();
    // After this, KillAllEnemy and the other functions that walk this list find no units.
    DamageCompentList::Instance().Clear();
    ClearLinks();

    // A time-out that the challenge rules turned into a success does get the end view, since
    // `reason` is the effective one.
    if (reason != GET_TimeOver) Log::Guard("the camera's end view", [&] { fightCamera->LookAtCamera(hasWon); });
    GlobalEvent::dispatch(eEventName::OnNotifyGameEnd, {reason});
}

void GameMode::ClearLinks() {
    LinkMgr::Clear();
    SpiritLinkMgr::Clear();
}
} // namespace Game
