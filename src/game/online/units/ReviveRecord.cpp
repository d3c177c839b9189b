// DamageStatusRevive: how a client shows a girl's fall, rescue and revival.
#include "core/LogAlways.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/animation/Animator.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/GSetting.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/online/FightConfig.h"
#include "game/online/link/MemStream.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/CombatRecords.h"

namespace Online {
using namespace Engine;
using Game::Def, Game::HUD_Hp;
using GirlRef = Ref<SchoolPlayerController>;

namespace {
constexpr int DownedSkillId = 5431;

// For how long the effects show.
constexpr float FallSeconds = 3;
constexpr float GetUpSeconds = 3.5f;
constexpr float ReviveCircleSeconds = 1.5f;
constexpr float BurstSeconds = 4;

// After the squad's time has run out.
constexpr float BurstDelaySeconds = 0.5f;
// Counted from the same moment as the burst's delay, so she vanishes 1 second into the burst,
// which shows for 4.
constexpr float VanishDelaySeconds = 1.5f;

// ---- Effects

void PlayEffect(SchoolPlayerController& girl, int id, float seconds) {
    // Nothing keeps the result, so the Clear functions can't end this effect early.
    girl.PlayOnlineEffect(Def::GetPath(id), seconds, /*isFree=*/true);
}

// The caller must store the result in one of the girl's effect fields, because FreeEffect on that
// field is what returns it to the pool.
Ref<SceneObject> PlayKeptEffect(SchoolPlayerController& girl, int id) {
    return girl.PlayOnlineEffect(Def::GetPath(id), /*seconds=*/0, /*isFree=*/false);
}

// Nulls the field too, so a second call does nothing and the pool doesn't get the same object
// twice.
void FreeEffect(Ref<SceneObject>& effect) {
    if (effect) Game::EffectPool::Free(effect);
    effect = nullptr;
}

// The old ring is freed first, because its field would otherwise lose the handle when the new one
// is stored.
void ReplaceRing(SchoolPlayerController& girl, int id) {
    DamageStatusRevive::ClearReviveEffect(girl);
    FreeEffect(girl.DeadEffect1);
    girl.DeadEffect1 = PlayKeptEffect(girl, id);
}

// ---- The marker over a fallen girl. Without the HUD there is none.

enum class Marker { Rescue, Danger };

void ShowMarker(SchoolPlayerController& girl, Marker kind, float seconds) {
    // A marker is made once and then reused, so later calls only change its kind and time. The
    // next line checks again because there may still be none.
    if (!girl.DeadSave && HUD_Hp::ins) HUD_Hp::ins->InstantiateGirlSave(girl, girl.Object()->Position());
    if (!girl.DeadSave || !girl.DeadSave->save) return;

    Game::DeadSave& marker = *girl.DeadSave;
    marker.InitAdd(kind == Marker::Rescue);
    // For a rescue this is the time it has lasted, and for a countdown the time that is left.
    marker.nowTime = seconds;
    if (const auto part = marker.save->Child("Add")) part->SetActive(kind == Marker::Rescue);
    if (const auto part = marker.save->Child("Danger")) part->SetActive(kind == Marker::Danger);
}

void RemoveMarker(SchoolPlayerController& girl) {
    if (HUD_Hp::ins) HUD_Hp::ins->DestroyDeadSave(girl);
}

// Reaches only the markers that exist at this moment. ShowRescue and ShowCountdown make the girl's
// own marker first, so hers is included.
void FreezeCountdowns(const Game::TeamFighting& squad, bool isFrozen) {
    for (const auto& member : squad.members)
        if (const auto& marker = member->playerController->DeadSave) marker->DontChangeTime = isFrozen;
}

// Spares the markers with IsAdd set, so one girl's rise doesn't hide the rescue of another.
void RemoveCountdowns(const Game::TeamFighting& squad) {
    for (const auto& member : squad.members)
        if (const auto& marker = member->playerController->DeadSave; marker && !marker->IsAdd)
            RemoveMarker(*member->playerController);
}

// ---- The states

void TellScripts(const SchoolPlayerController& girl, std::string_view function) {
    // Each girl's record calls this for itself. When a whole local squad changes state, the script
    // function runs once for each girl and must bear the repetition.
    if (girl.InLocalTeam()) Game::Lua::Call(function);
}

void ClearAway(SchoolPlayerController& girl) {
    RemoveMarker(girl);
    DamageStatusRevive::ClearReviveEffect(girl);
    DamageStatusRevive::ClearDeadEffect(girl);
}

// The unit need not be a girl; for others only the last two steps run. Read calls this before
// Show, so the effects of the state are added after the fall has begun.
void ShowDeath(Game::DamageCompent& unit) {
    // She is switched off for the first second of a squad's revival, and her death drops the step that ends that.
    if (const auto& girl = unit.PlayerController; girl && girl->member->IsInRevive) girl->Object()->SetActive(true);

    unit.Controller->NotifyDeath({});
    unit.CastSkill(DownedSkillId, 1);
}

void ShowRescue(SchoolPlayerController& girl, bool isSquadDown, float seconds) {
    ShowMarker(girl, Marker::Rescue, seconds);
    if (isSquadDown) FreezeCountdowns(*girl.Team(), /*isFrozen=*/true);

    // Another copy with this state may follow, so the running effect is freed before it is played
    // anew.
    DamageStatusRevive::ClearReviveEffect(girl);
    // Keeps the ring that Dead or TeamDead has left. One is played here only if there is none, for
    // example because those copies were lost.
    if (!girl.DeadEffect1)
        girl.DeadEffect1 = PlayKeptEffect(girl, isSquadDown ? Def::online_team_circle : Def::online_single_circle);
    girl.IsInRescue =
        PlayKeptEffect(girl, isSquadDown ? Def::online_team_circle_rescuing : Def::online_single_circle_rescuing);

    if (isSquadDown) TellScripts(girl, "PvpClient.TeamFallDown");
}

void ShowCountdown(SchoolPlayerController& girl, ReviveState previous, float secondsLeft) {
    ShowMarker(girl, Marker::Danger, secondsLeft);
    // Further copies of TeamDead only set the marker's time again and leave the ring running.
    // After MulRevive, ReplaceRing also ends the rescue effect, and the squad's countdowns go on.
    if (previous != ReviveState::TeamDead) ReplaceRing(girl, Def::online_team_circle);
    if (previous == ReviveState::MulRevive) FreezeCountdowns(*girl.Team(), /*isFrozen=*/false);
    TellScripts(girl, "PvpClient.TeamFallDown");
}

void StandUp(SchoolPlayerController& girl) {
    // The last step of ShowTimeUp may have switched her off.
    girl.Object()->SetActive(true);
    girl.member->OnlineRevive(/*IsTeam=*/false);
    ClearAway(girl);
    PlayEffect(girl, Def::online_death_getup, GetUpSeconds);
    // One girl on her feet ends the countdown for the whole squad.
    RemoveCountdowns(*girl.Team());
    TellScripts(girl, "PvpClient.TeamStandUp");
}

// Runs once for each girl of the squad. A step that concerns the whole squad must therefore bear
// repetition, as clearing the flag does, or be tied to one girl, as the count is tied to the first
// member.
void ReviveWithSquad(SchoolPlayerController& girl) {
    const auto squad = girl.Team();
    ClearAway(girl);
    squad->NeedMoneyForLive = false;
    girl.member->OnlineRevive(/*IsTeam=*/true);

    // Each girl's record tells of the one revival that was paid for.
    if (girl.member == squad->members.front()) ++girl.RoomPlayer()->MoneyReviveCount;
    TellScripts(girl, "PvpClient.TeamStandUp");
}

// ---- The developers' preview

constexpr float PreviewStepSeconds = 5;

// Measures the animation that is current at the time of the call, so it has to follow
// PlayAnimation.
Seconds TwoPasses(const SchoolPlayerController& girl) { return Seconds(2 * girl.animator()->Current().length); }

Routine Preview(GirlRef girl, bool isSquad) {
    // Has no end of its own. The "continue" below still flips isSquad, so a start with false shows
    // a single rescue, then a squad's, then a single one again.
    for (SchoolPlayerCharacter& body = *girl->character;; isSquad = !isSquad) {
        body.ChangeHeadAnimatorController(Def::GetPath(Def::Body_Die));
        body.PlayAnimation("online_die_a");
        PlayEffect(*girl, Def::online_death_down, FallSeconds);
        co_await TwoPasses(*girl);

        girl->DeadEffect = PlayKeptEffect(*girl, Def::online_death_lying);
        girl->DeadEffect1 = PlayKeptEffect(*girl, isSquad ? Def::online_team_circle : Def::online_single_circle);
        if (!isSquad) ShowMarker(*girl, Marker::Rescue, Game::TeamMember::NeedRescueTime() / 2);
        body.PlayAnimation("online_die_b");
        co_await Seconds(PreviewStepSeconds);

        girl->IsInRescue =
            PlayKeptEffect(*girl, isSquad ? Def::online_team_circle_rescuing : Def::online_single_circle_rescuing);
        co_await Seconds(PreviewStepSeconds);

        body.PlayAnimation("online_die_c");
        DamageStatusRevive::ClearDeadEffect(*girl);
        DamageStatusRevive::ClearReviveEffect(*girl);
        if (isSquad) RemoveMarker(*girl);
        PlayEffect(*girl, Def::online_death_getup, GetUpSeconds);
        co_await TwoPasses(*girl);

        body.ChangeHeadAnimatorController(isSquad ? Def::GetPath(Def::Body_Die) : "");
        co_await Seconds(PreviewStepSeconds);
        if (!isSquad) continue;

        PlayEffect(*girl, Def::online_revive_circle, ReviveCircleSeconds);
        // The animation starts 1.5 - 0.5 = 1 second after the circle, and the burst 0.5 seconds
        // later, just as the circle ends. The last wait of 5 - 1.5 = 3.5 seconds brings this part
        // to 5 seconds.
        co_await Seconds(ReviveCircleSeconds - BurstDelaySeconds);
        body.PlayAnimation("online_revive");
        co_await Seconds(BurstDelaySeconds);
        PlayEffect(*girl, Def::online_revive, BurstSeconds);
        co_await Seconds(PreviewStepSeconds - ReviveCircleSeconds);
    }
}
} // namespace

void DamageStatusRevive::Update(ReviveState newState, float rescueTime, float remainTime) {
    state = newState;
    RescueTime = rescueTime;
    RemainTime = remainTime;
    // There is no comparison with the old values, so a call with equal ones counts as a change
    // too.
    UpdateVersion();
}

void DamageStatusRevive::OnDeath() {
    isDeath = true;
    UpdateVersion();
}

void DamageStatusRevive::OnRevive() {
    isDeath = false;
    UpdateVersion();
}

void DamageStatusRevive::Write(MemWrite& write) {
    write.WriteInt(static_cast<int>(state));
    write.WriteFloat(RescueTime);
    write.WriteFloat(RemainTime);
    write.WriteBool(isDeath);
}

void DamageStatusRevive::Read(MemReader& reader) {
    // The old state and the old flag are kept because the steps below depend on the change and not
    // just on the new values. All four fields are read before any step acts, since Show needs the
    // times as well.
    const ReviveState previous = std::exchange(state, static_cast<ReviveState>(reader.ReadInt()));
    RescueTime = Plausible(reader.ReadFloat());
    RemainTime = Plausible(reader.ReadFloat());
    const bool wasDead = std::exchange(isDeath, reader.ReadBool());

    // Without this, a girl revived within 1.5 seconds of the squad's end would be switched off
    // after her revival. If the new state is TeamAlreadyDead again, Show starts the delays afresh.
    CancelDelayedSteps();
    // Only the change from living to dead counts, so a repeated copy doesn't make her die twice.
    if (isDeath && !wasDead) ShowDeath(*Unit());

    // The copies between her fall and her rise may all have been lost, so the state alone doesn't tell. In a team
    // fight it never changes at all.
    const bool hasRisen = wasDead && !isDeath;
    const auto girl = Girl();
    if (!girl) return;

    // A fall in a team fight goes on to Show as well. There the state is still Alive, which shows
    // nothing for a girl who is dead.
    if (hasRisen && FightConfig::isTeamFight())
        girl->member->OnlineRevive(/*IsTeam=*/true);
    else
        Show(*girl, previous, hasRisen);
}

void DamageStatusRevive::Show(SchoolPlayerController& girl, ReviveState previous, bool hasRisen) {
    // If the flag is cleared while the state is still SingleRevive, that copy doesn't stand her
    // up. The next one, with Alive, finds hasRisen false, but the state has changed and she lives,
    // so she stands up then. A repeated copy of Alive meets neither condition.
    const bool standsUp = hasRisen || (state != previous && !isDeath);
    switch (state) {
    case ReviveState::Dead:
        // This state can also follow a rescue that was broken off, so the rescue effect and the
        // marker have to go while a ring stays.
        ReplaceRing(girl, Def::online_single_circle);
        RemoveMarker(girl);
        break;
    case ReviveState::Alive:
        if (standsUp) StandUp(girl);
        break;
    case ReviveState::SingleRevive:
    case ReviveState::MulRevive:
        ShowRescue(girl, /*isSquadDown=*/state == ReviveState::MulRevive, RescueTime);
        break;
    case ReviveState::TeamDead:
        ShowCountdown(girl, previous, RemainTime);
        break;
    case ReviveState::TeamAlreadyDead:
        ShowTimeUp(girl);
        break;
    case ReviveState::TeamAlive:
        if (standsUp) ReviveWithSquad(girl);
        break;
    case ReviveState::DebugEffect:
        Game::LogAlways("DebugEffect");
        DebugEffect(girl);
        break;
    }
}

void DamageStatusRevive::ShowTimeUp(SchoolPlayerController& girl) {
    ClearAway(girl);
    girl.Team()->NeedMoneyForLive = true;
    TellScripts(girl, "PvpClient.TeamAlreadyDead");

    // The steps run after this call has returned, so they capture the Ref by value.
    const GirlRef fallen = &girl;
    const auto burst = [fallen] { PlayEffect(*fallen, Def::online_revive, BurstSeconds); };
    const auto vanish = [fallen] { fallen->Object()->SetActive(false); };
    // Overwrites the stored timers without deleting them. Read has cancelled them before it calls
    // Show, and any other path to here must do the same.
    delayedSteps = {Game::Timer::Add(BurstDelaySeconds, {fallen, burst}),
                    Game::Timer::Add(VanishDelaySeconds, {fallen, vanish})};
}

void DamageStatusRevive::CancelDelayedSteps() {
    // The member is emptied as it is read, so a second call finds nothing to delete. An entry of 0
    // stands for no timer.
    for (const std::uint32_t timer : std::exchange(delayedSteps, {}))
        if (timer != 0) Game::Timer::Delete(timer);
}

// The timers go first, so that a step from the earlier life can't hide the unit in the next one.
// The effects on the girl are not touched here.
void DamageStatusRevive::Reset() {
    CancelDelayedSteps();
    state = ReviveState::Alive;
    isDeath = false;
    RescueTime = 0;
    RemainTime = Game::TeamFighting::MaxTeamRemainTime();
}

void DamageStatusRevive::ClearReviveEffect(SchoolPlayerController& controller) { FreeEffect(controller.IsInRescue); }

void DamageStatusRevive::ClearDeadEffect(SchoolPlayerController& controller) {
    FreeEffect(controller.DeadEffect);
    FreeEffect(controller.DeadEffect1);
}

// Needs a running fight, as Ins is not checked. Members without a controller are skipped, and
// markers stay.
void DamageStatusRevive::ClearPlayerAllEffect() {
    Game::Fight::Ins->ForeachTeamMember([](Game::TeamMember& member) {
        if (!member.playerController) return;
        ClearReviveEffect(*member.playerController);
        ClearDeadEffect(*member.playerController);
    });
}

void DamageStatusRevive::DebugEffect(SchoolPlayerController& controller) {
    controller.Start(Preview(&controller, /*isSquad=*/false));
}

void DamageStatusRevive::DebugTeamEffect(SchoolPlayerController& controller) {
    controller.Start(Preview(&controller, /*isSquad=*/true));
}
} // namespace Online
