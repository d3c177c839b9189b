// Hits, heals, death and the control states.
#include "core/events/GameEvent.h"
#include "game/audio/PlayerAudioState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/units/LinkMgr.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/units/DamageStatus.h"
#include <limits>

using namespace Engine;
using namespace Game;
using Online::FightConfig;

namespace {
// Returns the unit's room player if it is a girl whose damage the level log counts.
std::shared_ptr<Online::RoomPlayer> LoggedPlayerOf(const Ref<SchoolBaseController>& unit) {
    // Callers read fightingData->Index without a check of their own, so a unit lacking that data
    // must be turned away here.
    if (!unit || !unit->IsMyself() || !unit->PlayerController || !unit->PlayerController->fightingData) return nullptr;
    return unit->PlayerController->RoomPlayer();
}

// Hits by a summon are credited to the unit that summoned it, under the summoning skill. The skill
// id has to be read first, because the second assignment replaces the launcher it comes from. The
// new launcher may be empty, so later steps check it again.
void CreditSummoner(OnTakeDamageInfo& info) {
    if (!info.Launcher || info.Launcher->SummonSkillId <= 0) return;
    info.SkillId = info.Launcher->SummonSkillId;
    info.Launcher = info.Launcher->SummonFrom;
}

void RecordHit(SchoolBaseController& victim, const OnTakeDamageInfo& info) {
    if (info.Damage > 0 || info.ShieldDamage > 0) {
        if (const auto player = LoggedPlayerOf(victim))
            LevelLog::OnHurt(player->index, info.Damage, info.ShieldDamage,
                             victim.PlayerController->fightingData->Index);
        // The victim's log keeps the two kinds of damage apart, while the attacker's gets the sum:
        // 30 damage and 20 on the shield are logged as 50 dealt.
        if (const auto player = LoggedPlayerOf(info.Launcher))
            LevelLog::OnDamage(player->index, info.Damage + info.ShieldDamage,
                               info.Launcher->PlayerController->fightingData->Index);
    }
    // Stands outside the damage check, so the statistics also receive hits that did nothing.
    if (const auto statistics = DamageStatistic::Ins())
        statistics->OnTakeDamage(info.Launcher.Get(), &victim, info.SkillId, info);
}

void CheerCriticalHit(const OnTakeDamageInfo& info) {
    if (info.Result != emAtcResult::Crit || !info.Launcher || !info.Launcher->IsMyself()) return;
    if (const auto& girl = info.Launcher->PlayerController)
        girl->PlayAudioFormPlayer(emPlayerAudioState::Crit, girl->Object());
}

// The squad still counts the member as alive here.
void AwaitRescue(TeamMember& member) {
    member.DeathPos = member.Object()->Position();
    Online::FightRevive::Ins->Add(&member);

    TeamFighting& team = *member.teamFighting;
    // The count of 1 is the dying member itself, so nobody else is left standing. The team is then
    // marked dead and its remaining time starts from the maximum.
    if (team.AliveGirlCount != 1) return;
    team.IsTeamDead = true;
    team.TeamRemainTime = TeamFighting::MaxTeamRemainTime();
}

// Tells the room server's clients of a death. The unit may have left the list, and lost its index with that.
void PublishDeath(SchoolBaseController& unit, std::uint16_t index, const OnTakeDamageInfo& info) {
    if (const auto member = unit.Object()->Get<TeamMember>()) AwaitRescue(*member);

    if (dynamic_cast<SchoolAIController*>(&unit)) {
        // Index 0 is sent when no launcher is known.
        const std::uint16_t killer = info.Launcher ? info.Launcher->Index() : 0;
        Fight::Ins->room->globalStatus->OnEnemyDeath(/*isKillSelf=*/false, index, killer, info.SkillId);
    }
    if (unit.PlayerController && unit.DamageCom()) unit.DamageCom()->damageStatus->GetStatusRevive().OnDeath();
}

void DieOfHit(SchoolBaseController& unit, const OnTakeDamageInfo& info) {
    if (FightConfig::IsOnlineClient()) {
        unit.SetCurrHitPoint(1); // its death comes from the server
        return;
    }

    const std::uint16_t index = unit.Index();
    unit.OnDeath(info);
    if (FightConfig::IsServer()) PublishDeath(unit, index, info);
}

void ShowHit(SchoolCharacterBase& body, const OnTakeDamageInfo& info) {
    // Damage taken wholly by the shield still shows, because the sum is tested. Hits without a
    // launcher, such as some may become after crediting the summoner, show nothing.
    if (info.Damage + info.ShieldDamage <= 0 || !info.Launcher || info.Result == emAtcResult::Unvalid) return;

    body.OnTakeDamage(info);
    body.OnHit(info);
    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(info.SkillId);
    // The reactions add up: a critical hit by a tactical skill triggers all four calls on the
    // body.
    if (skill && skill->SourceType == emSkillSourceType::emKSKILL_SOURCE_TACTICAL) body.OnSkillHit(info);
    if (info.Result == emAtcResult::Crit) body.OnCrit(info);
}

// Returns true if the camera may show the place of this unit's death at the end of the level.
bool MayBeLastMonster(SchoolBaseController& unit) {
    // A destructible answers with its own flag and never gets to the AI test below.
    if (const auto* destructible = dynamic_cast<SchoolDestructibleController*>(&unit))
        return destructible->needUpdateDeadPos;
    return dynamic_cast<SchoolAIController*>(&unit) != nullptr;
}
} // namespace

// The floating number is added before the summoner is credited, so it sees the original launcher,
// while the records, death and events after it see the summoner. The caller's info is changed in
// place. Death is handled before the hit is shown on the body, and the event goes out last.
void SchoolBaseController::OnTakeDamage(OnTakeDamageInfo& info) {
    AddQualityFloatingInfo(info);
    CreditSummoner(info);
    RecordHit(*this, info);
    CheerCriticalHit(info);

    // The kill flag alone is not enough; the unit must really be dead by now.
    if (info.bKill && IsDead()) DieOfHit(*this, info);
    if (baseCharacter()) ShowHit(*body, info);
    OnTakeDamageEvent(info);
}

// A hit on the weapon shield only shows its number. It is not recorded and cannot kill through
// this path.
void SchoolBaseController::OnWeaponShieldTakeDamage(const OnTakeDamageInfo& info, float) {
    AddQualityFloatingInfo(info);
}

// Positive amounts are heals. Zero and negative amounts are sent through OnTakeDamage as a hit the
// unit dealt to itself, provided it is alive.
void SchoolBaseController::OnAddHP(int amount, int overflow, int skillId) {
    if (amount <= 0) {
        // The smallest int has no positive counterpart, so it is raised by one before the sign is
        // flipped. An amount of -50 becomes a loss of 50, and the smallest int a loss of
        // 2147483647.
        const int lost = -std::max(amount, -std::numeric_limits<int>::max());
        OnTakeDamageInfo loss{.Launcher = this, .Damage = lost, .MinusHp = lost};
        if (IsAlive()) OnTakeDamage(loss);
        return;
    }

    ShowFloatingMsg(Text::Format("+{0}", amount), HUDFloatType::Heal);
    if (!PlayerController) {
        // This counts how often bosses are healed, not by how much, and only on the server.
        if (FightConfig::IsServer() && baseInfo && baseInfo->Type == emMonsterType::Boss)
            ++Online::RoomPlayer::bossHealTimes;
        return;
    }

    if (const auto statistics = DamageStatistic::Ins())
        statistics->OnAddHp(PlayerController.Get(), amount, overflow, skillId);
    // Only the server adds to the room player's total, and it adds the amount without the
    // overflow.
    if (const auto player = PlayerController->RoomPlayer(); player && FightConfig::IsServer())
        player->healCount += amount;
}

void SchoolBaseController::OnDeath(const OnTakeDamageInfo& info) {
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyKill, {UnitRef(this), info.Launcher});
    LinkMgr::DeadRemoveLine(damageCom.get());
    RemoveAllEffect();

    // The local copy keeps the component alive through these calls, even if one of them clears the
    // member.
    if (const auto com = damageCom) {
        com->AutoRemoveSubSKillOnDeath();
        com->LeaveSpiritLink();
        com->RemoveVoodoo();
    }
    if (IsEliteSummon) DamageConfig::Instance->SubEliteSummonNum();

    // The body may park the object at once.
    const Vec3 position = Object()->Position();
    const Rotation rotation = Object()->Rotation();
    const bool mayBeLast = GameMode::IsTestCameraAnim && MayBeLastMonster(*this);
    if (baseCharacter()) body->OnDeath(info);
    if (mayBeLast) GameMode::SetLastMonsPos(position, rotation);
}

// Applies a death decided elsewhere: shield and hit points are brought to 0 first, so that OnDeath
// runs on a unit whose values already match.
void SchoolBaseController::NotifyDeath(const OnTakeDamageInfo& info) {
    AnimByOnlineClient = true;
    if (damageCom) {
        // The team is held weakly and may be gone; a shield that is already broken needs no second
        // sync.
        if (const auto team = damageCom->team.lock(); team && !team->ShieldBreak) team->ServerShieldSync(0);
        damageCom->ServerHpSync(0);
    }
    OnDeath(info);
}

void SchoolBaseController::OnResurrection() { RefreshAllEffect(); }

void SchoolBaseController::AddHp(int amount) {
    if (const auto com = damageCom) com->AddHP(amount);
}

void SchoolBaseController::AddHPByPer(int percent) {
    if (const auto com = damageCom) com->AddHPByPer(percent);
}

void SchoolBaseController::SetCurrHitPoint(int hitPoints) {
    if (damageCom) damageCom->SetCurrHitPoint(hitPoints);
}

void SchoolBaseController::Resurrection(int hpPercent) {
    if (const auto com = damageCom) com->Resurrection(hpPercent);
}

// The four control states are ranked Frozen, Paralysis, Stun, Chaos. Each method clears the weaker
// states, refuses while a stronger one is active, and returns whether the new state may take hold.
// Frozen is the strongest, so it is refused only by death, and even then the others are cleared.
bool SchoolBaseController::Frozen() {
    RemoveParalysis();
    RemoveStun();
    RemoveChaos();
    return IsAlive();
}

// A frozen unit refuses before anything is removed, so a rejected attempt changes nothing.
bool SchoolBaseController::Paralysis() {
    if (HasSpecialState(emSpecialState::Frozen)) return false;
    RemoveStun();
    RemoveChaos();
    return IsAlive();
}

// A paralysed unit stays paralysed and is not stunned; one that is merely in chaos loses the chaos
// and can be stunned.
bool SchoolBaseController::Stun() {
    if (HasSpecialState(emSpecialState::Frozen) || HasSpecialState(emSpecialState::Paralysis)) return false;
    RemoveChaos();
    return IsAlive();
}

// The weakest state has nothing below it to clear, so this only tests.
bool SchoolBaseController::Chaos() {
    return !HasSpecialState(emSpecialState::Frozen) && !HasSpecialState(emSpecialState::Paralysis) &&
           !HasSpecialState(emSpecialState::Stun) && IsAlive();
}

// Without a damage component no state is ever reported, so the checks above let a new state
// through.
bool SchoolBaseController::HasSpecialState(emSpecialState state) const {
    return damageCom && damageCom->HasSpecialState(state);
}

// The time matters only when the effect starts; ending it ignores the value.
void SchoolBaseController::DoVoodoo(bool isVoodoo, int time) {
    if (!damageCom) return;
    if (isVoodoo)
        damageCom->DoVoodoo(time);
    else
        damageCom->RemoveVoodoo();
}
