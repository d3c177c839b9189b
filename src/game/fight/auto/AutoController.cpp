/*
 * Runs one girl's automatic fight a physics step at a time. OnFixedUpdate first lets AutoMove walk
 * her, then UpdateAttack tries the tactical skill and after that looks for a target to attack,
 * circle or approach. The attack half steers only by leaving AutoMove a single destination or an
 * enemy to seek, which the movement half acts on in a later step. Both halves depend on
 * isMoveTarget, which keeps a scripted route from being given up for an enemy. SkillReplace is a
 * separate toggle that swaps the tactical skill, its button and the timer together. Created must
 * run first, since nearly everything here uses member or autoMove.
 */
#include "game/fight/auto/AutoController.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
REGISTER(AutoController)

namespace {
// Lengths are in metres.
constexpr float ApproachRadius = 25; // she heads for enemies within it
constexpr float NearEnemyRadius = 8; // a skill that hits nobody is still worth casting
constexpr float SkillCheckSeconds = 0.5f;

constexpr float ShotRadius = 0.4f;
constexpr float ShotHeight = 1;
constexpr std::size_t MaxShotHits = 10;

// The aim row gives the replacement time in ticks of this length, so 40 ticks last 2 s.
constexpr float TickSeconds = 0.05f;
constexpr float MaxReplacementWaitSeconds = 3;
constexpr float ReplacementMarginSeconds = 0.1f; // it is cast so long before it would end
} // namespace

// The agent getter and the movement orders dereference autoMove unchecked, so none of them may be
// called before this.
void AutoController::Created() {
    member = Object()->Get<TeamMember>();
    autoMove.emplace(member);
}

Ref<SchoolPlayerController> AutoController::controller() const { return member->playerController; }

// Either switch is enough: the squad's covers all its girls, while ForceAutoFight puts this girl
// alone under automatic control.
bool AutoController::IsInCharge() const {
    if (FightConfig::IsOnlineClient() || GameMode::Pause() || GameMode::IsEnd()) return false;
    return member->teamFighting->bAutoController || member->data->ForceAutoFight;
}

void AutoController::OnFixedUpdate() {
    if (!IsInCharge()) return;

    // These conditions hold back her steps only. UpdateAttack still runs, so a girl who may not
    // walk goes on fighting from where she stands.
    const bool mayMove = UI_FightProxy::MoveJoyIsActive() && !FightConfig::isTeamFight() && CanMove();
    if (mayMove && agent() && agent()->IsEnabled()) UpdateMove();
    // In a merged squad the master alone attacks.
    if (!member->teamFighting->Merge || member->IsMaster) UpdateAttack();
}

// Keeps an agent that has an object of its own at its parent's origin. If the agent sits on the
// girl's object, resetting the position would move the girl herself, hence the first comparison.
void AutoController::OnLateUpdate() {
    const Ref<NavigationAgent> nav = agent();
    if (nav && nav->Object() != Object() && nav->Object()->LocalPosition() != Vec3{})
        nav->Object()->SetLocalPosition({});
}

// ---- Moving

bool AutoController::CanMove() const { return member->data->ForceAutoFight || !member->teamFighting->outControMove; }

// The order of the cases matters. An assist girl may also have ForceAutoFight set, and must still
// keep to the nearest member instead of walking a route like a leader.
void AutoController::UpdateMove() {
    TeamFighting& team = *member->teamFighting;
    if (member->data->IsAssist)
        autoMove->UpdateAssistMove(Debug, team);
    else if (member->data->ForceAutoFight || autoMove->isLeader() || member->IsMaster)
        autoMove->UpdateLeaderMove(Debug, isFollow);
    else if (team.Merge)
        member->MoveTo(team.center->Object()->Position());
    else if (team.leader)
        autoMove->UpdateNormalMove(team.leader->Object(), isFollow);
}

void AutoController::SetNextMovePoint(const std::vector<ObjectRef>& points, bool bForceGo) {
    if (points.empty() || member->data->IsAssist) return;
    // While this is set, Approach does not turn aside for enemies. The callback clears it when the
    // last way point is reached, not at each point on the way.
    isMoveTarget = true;
    autoMove->MoveTo(points, bForceGo, {this, [this] { isMoveTarget = false; }});
}

void AutoController::SetNextMovePoint(std::optional<Vec3> point) { autoMove->RandomMove(point); }

// AutoMove::Clear does not call the end callback, so the flag has to be cleared here. Left set, it
// would keep her from approaching enemies.
void AutoController::ClearOld() {
    autoMove->Clear();
    isMoveTarget = false; // the route's end will never be reported
}

// This only stores the target and distances; isFollow must be set as well before a leader follows.
// For an assist girl, UpdateAssistMove overwrites all but bForceGo in each step.
void AutoController::SetFollow(const ObjectRef& aim, float maxDis, float minDis, bool bForceGo) {
    autoMove->followAim = aim;
    autoMove->maxDis = maxDis;
    autoMove->minDis = minDis;
    autoMove->followForce = bForceGo;
}

// The circle is enforced at the end of UpdateAttack. It also stops the leader from searching the
// level for hidden enemies, which would lead her out of it.
void AutoController::SetInCircle(Vec3 center, float range, bool isDraw) {
    ClearOld();
    circleCenterPoint = center;
    circleRange = range;
    isSetInCircleRange = true;
    isDrawCircle = isDraw;
}

void AutoController::CancleSetInCircle() {
    isSetInCircleRange = false;
    isDrawCircle = false;
}

void AutoController::NotifyOnVehicle(bool, const Ref<Component>&) {
    Logger::Error("机甲上的自动移动尚未实现，如果有需求，请联系程序");
}

// ---- Attacking

void AutoController::UpdateAttack() {
    // The skill goes first. CheckSkill returns true only if it fired and there is energy for
    // another cast; after any other cast the normal attack continues in this same step.
    if (!UI_FightProxy::CanFight() || CheckSkill()) return;

    SchoolPlayerController& girl = *controller();
    const auto target = girl.AutoFindTarget({}, girl.AutoAttackRadius(), 360, /*bAutoAmin=*/true);
    if (target && CanHitTarget(target->Object()->Position() - Object()->Position())) {
        // Ends a search for a hidden enemy, now that there is a target. A scripted route is
        // unaffected, because Seek ignores calls while way points remain.
        autoMove->Seek(std::nullopt);
        member->SetAttackStart({});
        currTarget = target->Object();
        if (target->IsDestructible())
            autoMove->RandomMove(std::nullopt);
        else
            GetAvoidPoint();
    } else {
        member->SetAttackEnd({});
        Approach();
    }

    // This comes last so that it overrides the destination chosen above. With a range of 3 m, a
    // girl 3.5 m from the centre is sent back to it, even if she has a target.
    if (isSetInCircleRange && Distance(circleCenterPoint, Object()->Position()) > circleRange)
        autoMove->RandomMove(circleCenterPoint);
}

void AutoController::Approach() {
    const auto enemy = controller()->AutoFindTarget({}, ApproachRadius, 360, /*bAutoAmin=*/true);
    if (enemy && !isMoveTarget) {
        autoMove->RandomMove(enemy->Object()->Position());
        return;
    }

    // Also reached when there is an enemy but she walks a scripted route. Dropping the single
    // destination matters then, since AutoMove would prefer it to a route that isn't forced.
    autoMove->RandomMove(std::nullopt);
    currTarget = nullptr;
    if (autoMove->isLeader() && !isFollow && !isSetInCircleRange) SeekHiddenEnemy();
}

// Or the squad would wait for a monster that waits behind a corner.
void AutoController::SeekHiddenEnemy() {
    // Distances are measured in a straight line, so the enemy chosen may not be the one with the
    // shortest way to it.
    constexpr float WholeLevelMetres = 1000;
    const Vec3 here = Object()->Position();

    std::optional<Vec3> nearest;
    for (const auto& enemy : controller()->FindPawnBySphere(here, WholeLevelMetres, emCharacterRelation::Enemy)) {
        const Vec3 place = enemy->Object()->Position();
        if (enemy->IsAlive() && !enemy->IsDestructible() && enemy->CanAutoAim &&
            (!nearest || Distance(place, here) < Distance(*nearest, here)))
            nearest = place;
    }
    // If no enemy qualified, this is empty and ends the previous search.
    autoMove->Seek(nearest);
}

bool AutoController::CanHitTarget(Vec3 dir) const {
    // Both sides are squared. With the default of 100, an offset of (6, 0, 8) is just within
    // range, and one of (6, 0, 8.1), about 101.6, is not.
    if (dir.SquaredLength() > _sqrDis) return false;
    // A zero offset has no direction to sweep along, so it counts as a hit.
    if (!FightConfig::isOccupy() || dir == Vec3{}) return true;

    std::array<Hit, MaxShotHits> hits;
    const int count = Physics::SphereAll(Object()->Position() + Vec3::Up * ShotHeight, ShotRadius, dir, dir.Length(),
                                         hits, static_cast<std::uint32_t>(LayerMasks::Default));
    // One collider that fails the check is enough to block the shot. With no hits, all_of returns
    // true and the way is free.
    return std::ranges::all_of(std::span(hits).first(count), [this](const Hit& hit) {
        return SchoolBulletBase::CheckColliderTag(controller(), *hit.collider);
    });
}

void AutoController::GetAvoidPoint() {
    if (!controller()->IsCanMove()) return;
    // Without a new point her present destination stays as it is.
    if (const auto point = sidestep.Try(*controller(), currTarget, SafeDis)) autoMove->RandomMove(*point);
}

// ---- The tactical skill

AutoController::SkillPtr AutoController::girlSkill() const {
    // Both parts are tested because the replacement record is kept for reuse after it has been
    // swapped out.
    return bReplaceSkill && replaceSkill ? replaceSkill : member->data->tacticalSkill1;
}

void AutoController::SetSkill() {
    if (FightConfig::IsServer()) return;

    for (const Ref<FightSkillAim>& button : UI_FightProxy::GetSkills()) {
        // The button is matched by the identity of the skill record, not by its id. If none
        // matches, the button found earlier is kept.
        if (!button || !button->skill || button->skill != girlSkill()) continue;
        skill = button;
        return;
    }
}

bool AutoController::FireSkill(const SkillPtr& girlSkill) {
    // Without a button, as on the server, the squad fires the skill directly.
    if (skill) return skill->FireSkill(/*isKeybord=*/false, std::nullopt, member->teamFighting);
    return member->teamFighting->FireSkill(girlSkill, /*bDraging=*/false, /*isKeybord=*/false);
}

bool AutoController::CheckSkill() {
    if ((!member->bAutoSkill && !member->data->IsAssist) || FightConfig::isTeamFight()) return false;
    checkSkillElapseTime += Time::StepLength();
    if (checkSkillElapseTime < SkillCheckSeconds) return false;
    // The time is reset before the remaining checks, so a refused attempt also waits the full half
    // second.
    checkSkillElapseTime = 0;

    const SchoolPlayerController& girl = *controller();
    if (!girl.CanControllerPlayer() || girl.IsDead() || !Object()->IsActive() || girl.ForbiddenTacticalSkill)
        return false;

    const SkillPtr tactical = girlSkill();
    // FireSkill stands last because it is the only condition with an effect; the others must hold
    // before it is tried.
    if (!tactical || tactical->IsCDTime() || !CheckSkillType(tactical->skillId) || !FireSkill(tactical)) return false;
    return member->teamFighting->CurEnergy >= tactical->maxEnergy;
}

bool AutoController::CheckSkillType(int skillId) const {
    if (skillId == SchoolBaseController::MoveSkillId || controller()->HasSpecialState(emSpecialState::ForbiddenSkill))
        return false;
    const auto aim = FightSkillAim::GetCfg(skillId);
    if (!aim) return false;

    switch (aim->AimType) {
    case ESkillAimType::Throw:
    case ESkillAimType::Line:
    case ESkillAimType::Fan:
    case ESkillAimType::Directional:
        return HasEnemyWithin(aim->AutoRadius());
    case ESkillAimType::Buff: {
        const auto magic = DamageConfig::Instance->GetSkillMagic(aim->SkillId, 1);
        // A healing skill is cast for a hurt girl even with no enemy about. Other buffs need an
        // enemy within 8 m.
        return magic && (NeedsHealing(*magic) || HasEnemyWithin(NearEnemyRadius));
    }
    case ESkillAimType::Place: {
        const std::vector<bool>& relations = DamageConfig::Instance->GetSkillRelation(skillId);
        const auto enemy = static_cast<std::size_t>(emCharacterRelation::Enemy);
        // A placed skill that affects enemies must reach one with its own radius. The size check
        // treats a relation list that is too short as not affecting enemies.
        return HasEnemyWithin(enemy < relations.size() && relations[enemy] ? aim->AutoRadius() : NearEnemyRadius);
    }
    default:
        return false;
    }
}

bool AutoController::HasEnemyWithin(float radius) const {
    const auto& enemies =
        controller()->FindPawnBySphere(Object()->Position(), radius, emCharacterRelation::Enemy, /*deathCanFind=*/true);
    return std::ranges::any_of(enemies, [](const auto& enemy) { return !enemy->IsDestructible(); });
}

// Returns true if the skill heals, and the girl has use for that.
bool AutoController::NeedsHealing(const FightSkillMagic& magic) const {
    using enum MagicAttributeType;
    const bool heals = magic.Has(magic_AddHpRecover1) || magic.Has(magic_AddHpRecover10) || magic.Has(magic_RecoverHP);

    const SchoolPlayerController& girl = *controller();
    return heals && girl.CurrHitPoint() < girl.MaxHitPoint() && !girl.HasSpecialState(emSpecialState::ForbiddenHP);
}

// Works as a toggle: while the replacement is active a call ends it, otherwise a call begins it if
// the aim row names one.
void AutoController::SkillReplace() {
    const SkillPtr current = girlSkill();
    if (!current || !current->aimCfg) return;

    if (bReplaceSkill)
        EndReplacement();
    else if (current->aimCfg->ReplaceSkill > 0)
        BeginReplacement(current);
}

void AutoController::BeginReplacement(const SkillPtr& baseSkill) {
    // The record is made once and used again by later swaps, so its cool-down and use count have
    // to be set anew below.
    if (!replaceSkill)
        replaceSkill = std::make_shared<GirlSkill>(baseSkill->aimCfg->ReplaceSkill, baseSkill->skillLevel,
                                                   baseSkill->girlidx, baseSkill);
    replaceSkill->team = baseSkill->team; // without a squad, a skill that costs energy is never ready

    if (const float cd = SkillData::GetSkillCD(replaceSkill->skillId, replaceSkill->skillLevel); cd > 0) {
        replaceSkill->curCD = cd;
        replaceSkill->currUseCount = 0;
        controller()->RecordSkillUseCount(replaceSkill->skillId, cd);
    }
    if (skill) skill->SetSkillInfo(replaceSkill, emAttributeType::Amont, baseSkill->girlidx);

    const float seconds = static_cast<float>(baseSkill->aimCfg->GetReplaceTime(baseSkill->skillLevel)) * TickSeconds;
    // Without a time the replacement stays until SkillReplace is called again.
    if (seconds > 0) replaceTimer = Timer::Add(seconds, {this, &AutoController::OnReplacementTimeUp});

    const bool endsSoon = seconds > 0 && seconds <= MaxReplacementWaitSeconds;
    // A replacement of 2 s may be cast automatically after 1.9 s. One of 11 s, or one without a
    // time, may be cast after 3 s.
    nextAutoCastTime = Time::Now() + (endsSoon ? seconds - ReplacementMarginSeconds : MaxReplacementWaitSeconds);
    bReplaceSkill = true;
}

void AutoController::EndReplacement() {
    if (skill) skill->SetSkillInfo(replaceSkill->orgSkill, emAttributeType::Amont, replaceSkill->girlidx);
    // A timer left running after an early swap would call SkillReplace again and bring the
    // replacement back.
    Timer::Delete(std::exchange(replaceTimer, 0));
    bReplaceSkill = false;
}

// A replacement with `OverCast` is fired once more, and that cast swaps it back.
void AutoController::OnReplacementTimeUp() {
    if (replaceSkill->orgSkill->aimCfg->OverCast) {
        if (skill) {
            skill->OnPointerUp(nullptr);
            skill->FireSkill(/*isKeybord=*/false);
            return;
        }
        // If the squad can't fire it, the replacement is swapped back below without a last cast.
        if (FireSkill(replaceSkill)) return;
    }
    SkillReplace();
}
} // namespace Game
