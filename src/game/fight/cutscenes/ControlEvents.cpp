/*
 * Timeline events that reach beyond their own object: they replay or slow another cut-scene, hide
 * squads, call the scripts and signal state machines. The events that change a cut-scene's time or
 * rate store the old value in OnFire before they call SetPending, and Revert writes it back. They
 * do nothing without a `sequence`, and the script calls are skipped on the server.
 */
#include "game/fight/cutscenes/ControlEvents.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

using namespace Engine;
using Online::FightConfig;

REGISTER(ZvPlaySequencePartEvent, ZvSetPlaybackRateEvent, ZvSetPlaybackRateCurveEvent, ZvPlayerVisible, ZvCallLuaFun,
         ZvOpenUIEvent, ZvStateMachineEventBroadcastAll, ZvPlayerGetoffVehicle, ZvGuideEvent)

// Returns whether the event has a cut-scene to steer, and logs it if not.
static bool HasScene(const CutScenePtr& sequence, const CutSceneEvent& event) {
    if (!sequence) Game::Logger::Warn("{0} has no sequence", event.Describe());
    return static_cast<bool>(sequence);
}

void ZvPlaySequencePartEvent::OnFire() {
    if (!HasScene(sequence, *this)) return;
    // Must be read before SetRunningTime overwrites it, since Revert returns to this time.
    preRunningTime = sequence->RunningTime();
    sequence->SetRunningTime(beginTime);
    sequence->Play();
    sequence->SkipTo(beginTime);
    SetPending();
}

void ZvPlaySequencePartEvent::OnEnd() {
    if (!HasScene(sequence, *this)) return;
    sequence->Stop();
    sequence->Update(0);
}

void ZvPlaySequencePartEvent::Revert() {
    if (!sequence) return;
    sequence->SetRunningTime(preRunningTime);
    sequence->SkipTo(preRunningTime);
}

void ZvSetPlaybackRateEvent::OnFire() {
    if (!HasScene(sequence, *this)) return;
    prevPlaybackRate = sequence->Rate();
    sequence->SetRate(playbackRate);
    SetPending();
}

void ZvSetPlaybackRateEvent::Revert() {
    if (sequence) sequence->SetRate(prevPlaybackRate);
}

// A curve may dip below zero, and the rate is then held at 0: -0.5 becomes 0, while 0.2 passes
// unchanged.
void ZvSetPlaybackRateCurveEvent::SetRate(float rate) const {
    if (sequence) sequence->SetRate(std::max(0.0f, rate));
}

void ZvSetPlaybackRateCurveEvent::OnFire() {
    if (!sequence) return;
    prevPlaybackRate = sequence->Rate();
    SetPending();
}

void ZvSetPlaybackRateCurveEvent::OnProcess(float sinceFire) { SetRate(rateCurve.At(sinceFire)); }

// Applies the value of the last key, whatever time the last OnProcess saw. With the default curve
// that is the key at 2 s, so the rate ends at 1.
void ZvSetPlaybackRateCurveEvent::OnEnd() { SetRate(rateCurve.At(rateCurve.LastTime())); }

void ZvSetPlaybackRateCurveEvent::Revert() { SetRate(prevPlaybackRate); }

void ZvPlayerVisible::OnFire() {
    if (!Game::Fight::Ins) return;
    std::vector<std::shared_ptr<Game::TeamFighting>> squads;
    // Online a player may have no team yet still adds an entry here, which is why the loop below
    // skips nulls.
    if (FightConfig::IsOnline())
        for (const auto& player : Game::Fight::Players()) squads.push_back(player->team);
    else
        squads.push_back(Game::Fight::GetLocalTeam());
    for (const auto& squad : squads) {
        if (!squad) continue;
        squad->HidenSelf(hidePlayer, influencesGuide, /*isAllRender=*/true, /*paramHideSelfWeight=*/2);
        squad->HidenWeapon(hideWeapon, /*isKeepHide=*/false);
    }
}

// The room server's scripts know neither windows nor functions of a client.
void ZvCallLuaFun::OnFire() {
    if (!luaTable.empty() && !luaFun.empty() && !FightConfig::IsServer())
        Game::Lua::Call(luaTable + "." + luaFun, param1, param2);
}

void ZvOpenUIEvent::OnFire() {
    if (ui.empty() || FightConfig::IsServer()) return;
    // The window's name goes first and the arguments follow in their order. With `ui` "A" and args
    // "x" and the time marker, the script gets "A", "x" and the running time as text.
    std::vector<Value> all{Value(ui)};
    for (const std::string& argument : args) {
        const bool isTime = Text::EqualInAnyCase(argument, SequenceRunningTime);
        all.emplace_back(isTime ? Text::Of(Sequence()->RunningTime()) : argument);
    }
    Game::Lua::Call("UI.Open", std::span<const Value>(all));
    SetPending();
}

void ZvOpenUIEvent::Revert() {
    if (isCloseInFinish) Game::Lua::Call("UI.Close", ui);
}

void ZvStateMachineEventBroadcastAll::OnFire() {
    if (!eventName.empty()) StateMachine::SendAll(eventName);
}
