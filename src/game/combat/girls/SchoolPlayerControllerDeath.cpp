// How a girl is hurt, dies, and gets up again.
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "core/events/Timer.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/render/MeshRenderer.h"
#include "game/audio/PlayerAudioState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/GirlStates.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/settings/Configure.h"
#include "game/effects/EffectPool.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/SchoolTriggerECGrass.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/TeamFightConfig.h"
#include "game/online/units/DamageStatus.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;
using Online::KillData;
using SpecialAni = Online::DamageStatusSpecialAni::State;

namespace {
constexpr const char* DeathAnimator = "Character/Player/AnimatorController/Player_Body/Body_Die.controller";
// GirlID is padded to two digits, so girl 7 reads the controller from Girl07_Hair.
constexpr const char* HairAnimControPath =
    "Character/Player/AnimatorController/Player_Hair/Girl{0:D2}_Hair/Body_Die_H.controller";
constexpr const char* HitEffect = "Particle/player/hit/player_hit_hurt.prefab";
constexpr const char* FallEffect = "Particle/other/scene/e_online_death_down.prefab";
constexpr const char* LyingEffect = "Particle/other/scene/e_online_death_lying.prefab";
constexpr float FallEffectSeconds = 3;
// The share of full hit points that ReviveHp falls back on when the room type or the configuration
// offers no rate of its own.
constexpr float DefaultReviveHp = 0.5f;

// The last girl falls in slow motion.
constexpr int LastFallShakeId = 43;
constexpr float LastFallTimeScale = 0.3f;
// Counted on the real clock, since the call asks for real time; the slowed game clock would
// stretch it.
constexpr float LastFallRealSeconds = 2.5f;
constexpr float LastFallSlowestShare = 0.2f;

void ShowHitPoints(const SchoolPlayerController& girl) {
    if (UIFightInterface::Current) UIFightInterface::Current->SetHpInfo(girl.CurrHitPoint(), girl.MaxHitPoint());
}

// Does nothing except on the room server, so the hurt methods can call it without asking where
// they run.
void PublishAnimation(const SchoolPlayerController& girl, SpecialAni state) {
    if (FightConfig::IsServer()) girl.DamageCom()->damageStatus->DamageSpecialAni().UpdatePlayerState(state);
}

// The squad still counts her as alive here.
void PlayDeath(SchoolPlayerController& girl) {
    SchoolPlayerCharacter& body = *girl.character;
    body.HidenWeapon(true);
    body.ChangeHeadAnimatorController(DeathAnimator);
    body.ChangeHairAnimatorController(Text::Format(HairAnimControPath, girl.fightingData->GirlID));

    if (FightConfig::IsOnline()) {
        // A girl who falls while hidden in grass is made visible on clients first.
        if (FightConfig::isEC() && FightConfig::IsOnlineClient() && girl.IsInGrass)
            Online::SchoolTriggerECGrass::ChangePlayerRender(girl, /*canSee=*/true);
        body.PlayAnimation("online_die_a");
        girl.PlayOnlineEffect(FallEffect, FallEffectSeconds, /*isFree=*/true);
        return;
    }

    // DealDie calls this before OnGirlDeath, so the count includes her. With 2, another girl is
    // still standing and she plays the exchange animation; with 1, she is the last, and the camera
    // shake and slow motion follow.
    const int aliveGirls = girl.Team()->AliveGirlCount;
    body.PlayAnimation(aliveGirls >= 2 ? "ty_exchange_out" : "die");
    if (aliveGirls != 1) return;
    girl.CameraShakeById(LastFallShakeId);
    Timer::SetTimeScale(LastFallTimeScale, LastFallRealSeconds, /*bLerp=*/true, LastFallSlowestShare,
                        /*IsUseRealTime=*/true);
}

void CountDeath(SchoolPlayerController& girl) {
    if (const auto statistics = DamageStatistic::Ins()) statistics->OnDeath(&girl);
    LevelAchieve::OnPlayerDeath();
    if (const auto player = girl.RoomPlayer()) LevelLog::OnPlayerDeath(player->index);
}

// Replaces the client's own idea of where she fell with the server's record, if one has arrived.
// The ground under her is looked up again in either case.
void LieDownAtServerPosition(SchoolPlayerController& girl) {
    const Online::DamageStatusPosition& record = girl.DamageCom()->damageStatus->GetStatusPosition();
    if (record.hasSync) girl.Object()->SetPosition(record.position);
    girl.member->RefreshUnderfooting();
}

void EndLevel(emGameEndType reason) {
    if (GameMode::instance) GameMode::instance->GameEnd(reason);
}

// On the room server: what a girl's death means for the match.
void JudgeDeath(const SchoolPlayerController& girl) {
    // DealDie calls this after the squad's OnGirlDeath, so the counts read here are meant to leave
    // her out already.
    if (FightConfig::isOccupy()) {
        Online::OccupyData::Current().OnPlayerDeath(*girl.RoomPlayer());
    } else if (FightConfig::isTeamFight()) {
        // When she died of a hit, DieOfHit has already handed the kill to KillData, so this
        // question takes her death into account.
        if (!KillData::Current().IsGameOver()) return;
        KillData::Current().UpdateSuccess();
        EndLevel(emGameEndType::GET_Success);
    } else {
        ++Online::RoomPlayer::deathCount;
        // One squad with a living girl keeps the level going: counts of 0 and 2 continue, 0 and 0
        // end it. Players without a squad don't hold the end back.
        const auto hasGirlAlive = [](const auto& player) { return player->team && player->team->AliveGirlCount > 0; };
        if (std::ranges::none_of(Fight::Players(), hasGirlAlive)) EndLevel(emGameEndType::GET_PlayerDied);
    }
}

// The kill has to be recorded before DealDie, because that ends in JudgeDeath, which asks KillData
// whether the match is over. A launcher without a player behind it still counts as a death, with a
// null killer.
void DieOfHit(SchoolPlayerController& girl, const Ref<SchoolBaseController>& launcher) {
    const auto killer = launcher ? launcher->PlayerController : nullptr;
    if (FightConfig::isTeamFight())
        KillData::Current().OnServerKill(killer ? killer->RoomPlayer() : nullptr, girl.RoomPlayer());
    girl.DealDie();

    // Credit comes after the death is fully dealt with. Poison is considered only when no player
    // stands behind the hit.
    if (!FightConfig::isEC()) return;
    if (killer)
        killer->KilledPlayer(girl);
    else if (const auto poison = launcher.As<SchoolPoisonController>())
        girl.OnDieadByPoison(poison);
}

// In a team fight her squad comes back by itself. A client, which may have heard of her death late, only counts down:
// her revive record raises her there.
void ScheduleRespawn(const SchoolPlayerController& girl) {
    const int seconds = Online::TeamFightConfig::cfg_death_wait_time;
    // The check for the end of the match sits inside the callback because the match may end during
    // the wait. The callback keeps the squad member rather than the reference to the girl.
    const auto respawn = [member = girl.member] {
        if (!GameMode::IsEnd()) member->OnlineRevive(/*IsTeam=*/true);
    };

    if (!FightConfig::IsOnlineClient())
        Timer::Add(static_cast<float>(seconds), {girl.member, respawn});
    else if (girl.InLocalTeam())
        Game::Lua::Call("UI.Call", "UI_KillInfo", "BeginRevive", seconds);
}

// A rescue (isTeam false) brings her back weak: the skill starts a full cool-down without charges,
// and hit points are a share of the maximum, so 1000 at 0.5 gives 500. A team revive gives full
// charges, full hit points and a refilled shield.
void RestoreOnServer(SchoolPlayerController& girl, bool isTeam) {
    const auto& skill = girl.fightingData->tacticalSkill1;
    const auto& moveSkill = girl.fightingData->tacticalSkill2;
    TeamFighting& team = *girl.Team();
    // Raised before anything else, as the shield refill below is worked out from the new maximum.
    // A rescue raises the maximum too but leaves the current shield alone.
    team.maxShield += girl.member->ActualShield;

    if (!isTeam) {
        if (skill) girl.SetSkillInfo(skill->maxCD, /*count=*/0);
        girl.SetCurrHitPoint(Cut(static_cast<float>(girl.MaxHitPoint()) * SchoolPlayerController::ReviveHp()));
        return;
    }

    if (skill) girl.SetSkillInfo(/*seconds=*/0, skill->maxUseCount);
    if (moveSkill) girl.SetMoveSkillCD(moveSkill->maxUseCount, /*seconds=*/0);
    girl.SetCurrHitPoint(girl.MaxHitPoint());
    // One point below the maximum and not below zero: 300 gives 299, while 0 stays 0.
    team.SetCurrShield(static_cast<float>(std::max(team.maxShield - 1, 0)));
    // Sent after both shield values are set, so the record carries the new pair.
    girl.RoomPlayer()->playerStatus->PlayerServerShield().Update(team.currShield(), team.maxShield);
}

// Shows likely values, unless the server's own have arrived: it won't repeat them.
void RestoreOnClient(SchoolPlayerController& girl, bool isTeam) {
    DamageCompent& unit = *girl.DamageCom();
    const int likely = isTeam ? girl.MaxHitPoint() : girl.MaxHitPoint() / 2;
    // A server value of zero or less counts as not arrived. For a maximum of 901, a rescue shows
    // 450 by integer division, unless the server has already sent, say, 270.
    unit.ServerHpSync(unit.ServerHitPoint > 0 ? unit.ServerHitPoint : likely);
    // The server publishes a shield record only for a team revive, so after a rescue the client
    // sets the zero itself.
    if (!isTeam) girl.Team()->ServerShieldSync(0);

    if (girl.InLocalTeam()) {
        UI_Fight::PlayerReborn(girl.member->GetIdInTeam(), isTeam);
        GameMode::SetOnlineLook(false);
        Logger::Info("PlayerReborn");
    }
    girl.member->RefreshUnderfooting();
}
} // namespace

// The base class goes first, so that the display and the check for standing up see the result of
// the heal.
void SchoolPlayerController::OnAddHP(int amount, int overflow, int skillId) {
    SchoolBaseController::OnAddHP(amount, overflow, skillId);
    if (const auto player = RoomPlayer()) LevelLog::OnHeal(player->index, amount, fightingData->Index);
    ShowHitPoints(*this);
    StandUpIfRaised();
}

void SchoolPlayerController::OnResurrection() { StandUpIfRaised(); }

// Offline, a fallen girl who is given hit points is back at once, where she fell. Online that is the room's decision.
void SchoolPlayerController::StandUpIfRaised() {
    // Without isDealDead she hasn't been through DealDie, so an ordinary heal of a living girl
    // stops here. So does one that leaves her dead.
    if (FightConfig::IsOnline() || !isDealDead || IsDead()) return;

    isDieing = false;
    DealRevive();
    IsHide = false;
    // CheckDeathAnimation switches the object off offline once the fall has played; this undoes
    // it.
    Object()->SetActive(true);
    ResetState();
    RefreshAllEffect();
    ShowHitPoints(*this);

    const auto team = Team();
    team->maxShield += member->ActualShield;
    team->initMaxShield += member->ActualShield;
    team->OnGirlRevive(member);
    if (InLocalTeam()) UI_Fight::PlayerReborn(member->GetIdInTeam(), /*IsTeam=*/false);
    // DealDie switched the agent off. It comes back only for a squad under automatic control;
    // otherwise it stays off.
    if (navAgent) navAgent->SetEnabled(team->bAutoController);
}

void SchoolPlayerController::OnTakeDamage(OnTakeDamageInfo& info) {
    SchoolBaseController::OnTakeDamage(info);
    ShowHitPoints(*this);
    // Damage to hit points and shield is added up: 0 and 5 goes on, 0 and 0 ends here without
    // reaction or death check.
    if (info.Damage + info.ShieldDamage < 1) return;

    const bool isClient = FightConfig::IsOnlineClient();
    if (isClient && FightConfig::isTeamFight()) {
        if (const auto record = KillData::Current().GetPlayerData(RoomPlayer()->index)) record->OnTakeDamage();
    }
    if (SchoolTools::CheckActRes(info.Result)) {
        character->OnTakeDamage(info);
        DealTakeDamage(info);
    }
    // isDealDead keeps further hits on a fallen girl from dealing her death twice. A client
    // doesn't conclude a death from its own hit points here.
    if (IsDead() && !isDealDead && !isClient) DieOfHit(*this, info.Launcher);
}

void SchoolPlayerController::DealTakeDamage(const OnTakeDamageInfo& info) {
    if (IsDead()) return;
    PlayAudioFormPlayer(emPlayerAudioState::Hurt, Object());

    // These states block only the hurt animation; the sound above has already played. Clients
    // don't choose an animation here either, since the server publishes its choice through
    // PublishAnimation.
    const bool isBusy = isSkill || isFrozen || isParalysis || isStun || bQTE || isHurt || isMerge;
    if (info.DamageAnim == emDamageAnim::Null || isBusy || !IsSpeedAnimator() || FightConfig::IsOnlineClient()) return;
    if (info.DamageAnim == emDamageAnim::Fly)
        OnPlayerHurtFly();
    else
        OnPlayerHurt();
}

// Unlike OnPlayerHurtFly, this doesn't set isHurt, so a light hurt doesn't by itself block the
// reaction to the next hit.
void SchoolPlayerController::OnPlayerHurt() {
    ResetState();
    isCanMove = false;
    character->PlayAnimation("hurt");
    OnlineRecoveryNormalState();
    PublishAnimation(*this, SpecialAni::PlayerHurt);
}

void SchoolPlayerController::OnPlayerHurtFly() {
    ResetState();
    isCanMove = false;
    // Makes DealTakeDamage treat her as busy, so more hits don't restart the flight while this is
    // set.
    isHurt = true;
    character->HidenWeapon(true);
    character->PlayAnimation("hurtFly");
    OnlineRecoveryNormalState();
    PublishAnimation(*this, SpecialAni::PlayerHurtFly);
    if (FightConfig::IsServer()) ++RoomPlayer()->flyTimes;
}

void SchoolPlayerController::PlayHitEffect() {
    const ObjectRef& last = hitEeffectGameObject;
    // One hit effect at a time: a new one waits until the last is inactive or parked at the pool's
    // reset position.
    if (last && last->IsActive() && last->Position() != EffectPool::resetPos) return;

    // The mover's centre gives the height: feet at 1.0 and a centre at 0.8 put the effect at 1.8.
    const Vec3 middle = Object()->Position() + Vec3::Up * characterController()->Center().y;
    hitEeffectGameObject = EffectPool::Spawn(HitEffect, middle, Object()->Rotation());
    if (hitEeffectGameObject) EffectPool::Free(hitEeffectGameObject, /*delayTime=*/1);
}

// A way into DealDie that skips DieOfHit, and with it the kill record and the killer's credit made
// there.
void SchoolPlayerController::NotifyDeath(const OnTakeDamageInfo& info) {
    SchoolBaseController::NotifyDeath(info);
    DealDie();
}

// The order matters: running states end first, PlayDeath needs the squad's count from before
// OnGirlDeath, and JudgeDeath needs the one from after it.
void SchoolPlayerController::DealDie() {
    PlayAudioFormPlayer(emPlayerAudioState::Die, Object());
    RemoveControlStates();
    character->DieHideLight();
    for (const SkillInfo& skill : fightingData->OtherSkills) DamageCom()->RemoveTeamBuff(skill.Id);
    EndEvadeAndDash();
    ResetState();
    PlayDeath(*this);

    isDieing = true;
    // Marks the death as dealt with. OnTakeDamage and StandUpIfRaised rely on it, and Revive
    // clears it.
    isDealDead = true;
    isServerMove = false;

    const auto team = Team();
    team->DeathShield(this);
    CountDeath(*this);
    GameMode::FsmSendEvent("OnPlayerDeath");
    team->OnGirlDeath(member);

    if (FightConfig::IsOnlineClient()) LieDownAtServerPosition(*this);
    if (navAgent) navAgent->SetEnabled(false);
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyGirlDeath, {GirlRef(this)});
    if (FightConfig::IsServer()) JudgeDeath(*this);
}

void SchoolPlayerController::CheckDeathAnimation() {
    const StateInfo state = animator() ? animator()->Current() : StateInfo();
    const bool isDeathState = state.nameHash == GirlStates::Die || state.nameHash == GirlStates::Leave ||
                              (state.nameHash == GirlStates::FallOnline && FightConfig::IsOnline());
    // The share passes 1 once the animation has played through, so at exactly 1 she still waits.
    // Without an animator the empty state is tested instead.
    if (!isDeathState || state.share <= 1) return;

    isDieing = false;
    // Online, the level isn't ended from here; JudgeDeath has already decided that on the server.
    if (FightConfig::IsOnline()) {
        onPlayerDie();
        return;
    }

    // The lead passes on at each death, so a dead leader was the last girl.
    Object()->SetActive(false);
    const Ref<TeamMember> leader = Team()->leader;
    // A missing leader or the death of a pet ends the level as well.
    if (!leader || leader->playerController->IsDead() || member->IsPet()) EndLevel(emGameEndType::GET_PlayerDied);
}

// Online, she lies where she fell until she is rescued; in fights between players she vanishes.
void SchoolPlayerController::onPlayerDie() {
    const bool vanishes = FightConfig::GirlsFightGirls();
    character->HidenSelf(vanishes);
    character->HidenWeapon(vanishes);
    if (const auto skin = character->Model()->Get<SkinnedMeshRenderer>()) skin->SetEnabled(!vanishes);

    // If she has hit points again by the time the fall is over, she gets neither the lying pose
    // nor its effect.
    if (IsDead()) {
        // Where she waits for rescue, the effect isn't handed back by timer but stays reachable
        // through DeadEffect. Where she vanishes, it is freed after a second.
        DeadEffect = PlayOnlineEffect(LyingEffect, /*seconds=*/1, /*isFree=*/vanishes);
        character->PlayAnimation("online_die_b");
    }
    characterController()->SetEnabled(false);
    if (vanishes) FastShadowManager::DeleteShadowSimple(*this);
    // Called once the fall has played, so the waiting time runs from here and not from the fatal
    // hit.
    if (FightConfig::isTeamFight()) ScheduleRespawn(*this);
}

Routine SchoolPlayerController::ShowTombstone() {
    co_await Seconds(DamageConfig::Instance->SchoolBattleTombstoneDelay);
    Object()->SetActive(false);
}

// Returns null anywhere but on an online client, and also when the pool yields nothing, so callers
// must allow for that. With isFree false, the effect is left for the caller to release.
Ref<SceneObject> SchoolPlayerController::PlayOnlineEffect(const std::string& path, float seconds, bool isFree) {
    if (!FightConfig::IsOnlineClient()) return nullptr;

    const ObjectRef effect = EffectPool::Spawn(path, Object()->Position(), Object()->Rotation());
    if (!effect) return nullptr;
    // As a child of her object, the effect moves along with her.
    effect->SetParent(Object());
    if (isFree && effect->IsSwitchedOn()) EffectPool::Free(effect, seconds);
    return effect;
}

float SchoolPlayerController::ReviveHp() {
    const auto rates = Configure::Get("Online", "SingleReviveHp", std::vector<float>());
    // Both rates must be present: a list with a single entry is ignored, even for the room type
    // that would read the first.
    if (rates.size() < 2) return DefaultReviveHp;

    switch (FightConfig::RoomType) {
    case Online::emRoomType::Type3P3C:
        return rates[0];
    case Online::emRoomType::Type3P9C:
        return rates[1];
    default:
        return DefaultReviveHp;
    }
}

void SchoolPlayerController::Revive(bool isTeam) {
    if (!FightConfig::IsOnline()) return;

    const auto team = Team();
    // The server restores skills, hit points and shield before the shared steps below; a client
    // then fills in its display through RestoreOnClient.
    if (FightConfig::IsServer()) RestoreOnServer(*this, isTeam);
    team->initMaxShield += member->ActualShield;
    // A rescued girl returns with the squad's shield marked as broken, a team revive with it
    // whole.
    team->ShieldBreak = !isTeam;
    if (FightConfig::IsOnlineClient()) RestoreOnClient(*this, isTeam);

    // Lets OnTakeDamage deal her death again the next time her hit points run out.
    isDealDead = false;
    team->OnGirlRevive(member);
}

void SchoolPlayerController::AfterRevive() { UI_FightProxy::OnResurrection(Team().get()); }

void SchoolPlayerController::ReviveEnd() {
    isRevive = false;
    isServerMove = false;
    moveDirection = {};
    member->SetMoveDirection({});
    // Reads and clears the request in one step, so a weapon change that was put off is carried out
    // once.
    if (std::exchange(fightingData->needChangeWeapon, false)) character->ChangeWeapon();
}
