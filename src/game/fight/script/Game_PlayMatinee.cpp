/*
 * Plays a cut-scene as an action of the level and clears the screen for it. OnEnter hides the
 * players' objects, removes the chosen bullets and hands PlayCG the sequence with callbacks for
 * the skip and the boss's introduction; OnUpdate then drives PlayCG while `isPlaying` holds. The
 * skip callback and OnExit both lead to FinishAction, which undoes the hiding once. Online,
 * `skipCalls` is shared with PlayCG: a client passes its vote on through SyncMatinee, and the
 * server counts votes and skips when there are enough.
 */
#include "game/fight/script/Game_PlayMatinee.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/timeline/CutScene.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/fight/cutscenes/PlayCG.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/coop/SyncMatinee.h"
#include "game/online/room/RoomPlayer.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;
REGISTER(Game_PlayMatinee)

namespace {
constexpr float IntroductionSeconds = 2; // the room server waits so long in place of the screen
} // namespace

void Game_PlayMatinee::OnEnter() {
    skipNum = 0;
    // On this way out nothing has been hidden or started, and `isPlaying` has not been set, so
    // FinishAction has nothing to undo.
    if (CheckOnlineLevel()) return;
    Game_Base::OnEnter();

    isPlaying = true;
    ShowPlayers(false);
    if (isDestroyDrop) DropObject::FreeAll();
    RemoveBossBullets();

    skipCalls = FightConfig::IsOnline() ? std::make_shared<SkipCalls>() : nullptr;
    if (skipCalls) skipCalls->vote = {this, [this] { OnlineSkip(/*sCall=*/false); }};
    // The returned sequence is kept, because OnUpdate and FinishAction hand it back to PlayCG.
    sequence = PlayCG::Ins().PlayeCG({.sequence = sequence,
                                      .CG = CG,
                                      .sequenceCG = sequenceCG,
                                      .isHideMainCamera = isHideMainCamera,
                                      .isCullMainCamera = isCullMainCamera,
                                      .bHideSkipMovieMenu = bHideSkipMovieMenu,
                                      .isPauseBGMusicInBegin = isPauseBGMusicInBegin,
                                      .isResumeBGMusicInEnd = isResumeBGMusicInEnd,
                                      .needOpenBossDescripte = needOpenBossDescripte,
                                      .whenSkipped = {this, &Game_PlayMatinee::FinishAction},
                                      .introduceBoss = {this, &Game_PlayMatinee::SequenceEndCall},
                                      .skipCalls = skipCalls});
}

void Game_PlayMatinee::OnUpdate() {
    SkipIfAgreed(); // a player who has not voted may have left
    if (isPlaying)
        PlayCG::Ins().OnUpdate(sequence, transitionPreTime, *this, {this, &Game_PlayMatinee::SequenceEndCall});
}

void Game_PlayMatinee::OnExit() { FinishAction(); }

void Game_PlayMatinee::FinishAction() {
    Game_Base::FinishAction();
    // A skip and the later exit both come here; only the first call after OnEnter gets past this
    // line.
    if (!std::exchange(isPlaying, false)) return;
    PlayCG::Ins().OnDestroy(sequence);
    ShowPlayers(true);
}

// Shows again only what it has hidden, so that girls who are out of the fight stay out.
void Game_PlayMatinee::ShowPlayers(bool show) {
    if (FightConfig::IsOnlineClient()) UI_FightProxy::ShowUIFightPvp(show);
    // The list is emptied in the same step, so a further call finds nothing to show.
    for (const auto& object : std::exchange(hidden, {}))
        if (object) object->SetActive(true);
    if (show || FightConfig::IsServer()) return;

    const auto hide = [this](const Ref<SceneObject>& object) {
        // An object that is already off is not noted, or the end of the scene would switch it on.
        if (!object->IsSwitchedOn()) return;
        object->SetActive(false);
        hidden.push_back(object);
    };
    Fight::Ins->ForeachTeamMember([&](TeamMember& member) {
        const auto girl = member.playerController;
        if (girl->IsDead()) return;
        if (girl->hpComponent) hide(girl->hpComponent->Object());
        if (isHideGirl) hide(girl->Object());
    });
}

void Game_PlayMatinee::RemoveBossBullets() const {
    Fight::Ins->ForeachDamageCom([this](DamageCompent& unit) {
        if (unit.MonsterType != emMonsterType::Boss) return;
        for (const int skillId : FreeBossSkill) {
            SchoolBulletBase::RequestRemoveBullet(unit.Controller, skillId);
            // No unit is passed, so the patterns of this skill go whoever has shot them, but only
            // when a boss is present.
            BulletStormMgr::RemoveBySkillId(skillId);
        }
    });
}

void Game_PlayMatinee::SequenceEndCall() {
    if (!FightConfig::IsServer()) {
        Game::Lua::Call("UI.Open", "UI_Boss", BossIcon, BossName, Descripte1, Descripte2, eventName,
                        PlayCG::Ins().curCamInfo, PlayCG::GetCameras());
        return;
    }

    // The event name is copied and `this` is not captured, so the timer does not depend on the
    // action still being there.
    Timer::Add(IntroductionSeconds, [event = eventName] {
        GameMode::FsmSendEvent(event);
        GameMode::SetPause(false);
    });
}

void Game_PlayMatinee::OnlineSkip(bool sCall) {
    if (!isPlaying || !skipCalls) return;

    if (FightConfig::IsServer()) {
        ++skipNum;
        SkipIfAgreed();
    } else if (sCall && skipCalls->skip) {
        skipCalls->skip();
    } else {
        Online::SyncMatinee::Get()->OnSkip(StateId());
    }
}

void Game_PlayMatinee::SkipIfAgreed() {
    // With no vote there must be no skip: if no human player were left, 0 votes would otherwise be
    // enough for 0 players.
    if (!FightConfig::IsServer() || !skipCalls || skipNum == 0) return;
    // Votes are compared with the humans present now. Two humans and a robot need 2 votes; if one
    // human leaves, the single vote of the other is enough at the next update.
    if (skipNum < std::ranges::count(Fight::Players(), false, &Online::RoomPlayer::isRobot)) return;

    // The id is read before the skip, which can finish the action and so change the state.
    const int stateId = StateId();
    // The calls are taken out first, so that a vote that comes during the skip finds null and
    // returns.
    std::exchange(skipCalls, nullptr)->skip();
    Online::SyncMatinee::Get()->OnSkip(stateId);
}

int Game_PlayMatinee::StateId() const {
    return gameMode->roomAISync ? gameMode->roomAISync->StateToStateId(State()) : 0;
}
