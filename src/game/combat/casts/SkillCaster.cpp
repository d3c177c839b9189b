/*
 * Takes a skill from the request to its aftermath. CastSkill fetches the skill as this unit has it
 * and gives it to Run, which tests limits and cool-down, acts by skill type, queues the follow-up
 * skills, plays sounds and camera effects and, on the server, records the cast for clients to
 * replay. Follow-ups wait in a list that Step counts down and feeds back into CastSkill, where
 * they meet the same limits but no cool-down. A summoned monster gets its details later, through a
 * callback.
 */
#include "game/combat/casts/SkillCaster.h"
#include "game/audio/SoundManager.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/Fight.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/units/DamageStatus.h"

namespace Game {
namespace {
using Online::FightConfig;

// Skills that cast each other without a pause, through bullets or events, stop here instead of overflowing the stack.
constexpr int MaxNestedCasts = 16;

// Returns true if only the room server casts the skill, and clients replay its record.
bool IsSynchronised(const DamageCompent& unit, int skillId) {
    // The list of exceptions wins: a skill on it is cast locally even if it would otherwise be
    // synchronised.
    return FightConfig::IsOnline() && FightConfig::IsSyncSkill(unit.Controller, skillId) &&
           !FightConfig::IsDontSyncSkills(skillId);
}

// What the summoner knows when its monster arrives.
struct Summoning {
    // May be empty by the time the monster arrives. The monster is still set up then, but no
    // summon is recorded in the room.
    Engine::Ref<SchoolBaseController> summoner;
    int skillId;
    int level;
    std::uint16_t targetIndex;
    Engine::Vec3 position;
    bool isElite;

    void operator()(const Engine::Ref<Engine::SceneObject>& object) const {
        const auto monster = object->Get<SchoolBaseController>();
        if (!monster) return;

        monster->SummonSkillId = skillId;
        monster->SummonFrom = summoner;
        monster->IsEliteSummon = isElite;
        // Counted on arrival and not on request, so a summon that brings no monster uses up
        // nothing.
        if (isElite) DamageConfig::Instance->AddEliteSummonNum();

        const auto& room = Fight::Ins->room;
        if (FightConfig::IsServer() && summoner && room && room->globalStatus)
            room->globalStatus->SummonEnemy(skillId, level, summoner->Index(), targetIndex, position, monster->Index());
    }
};
} // namespace

void SkillCaster::Run(const Cast& cast, bool ignoreCooldown) {
    const FightSkillMagic& skill = *cast.skill;
    // A copy of the reference, so that what the cast does to the unit's own field can't change
    // which controller is tested and used afterwards.
    const Engine::Ref<SchoolBaseController> controller = unit.Controller;
    // Read before the cast, which may draw random numbers, so that the record holds the offset
    // from which the cast began.
    const int seedOffset = unit.random.offset;

    // The limits come first because StartCooldown spends a use: a skill refused by MayCast must
    // not cost one. With ignoreCooldown the cool-down is neither tested nor started.
    if (!MayCast(skill) || (!ignoreCooldown && !StartCooldown(skill))) return;

    const ScopedValue nested(depth, depth + 1);
    const std::optional<ShotPose> shot = Dispatch(cast);
    // The cast may have cost the unit its controller. The follow-ups, sounds and record below all
    // belong to a living one.
    if (!controller) return;

    QueueSubSkills(cast);
    Announce(skill);

    if (!FightConfig::IsServer() || !IsSynchronised(unit, skill.SkillId)) return;
    // Skill types that yield no pose are recorded with the unit's own place and rotation after the
    // cast.
    const ShotPose pose = shot.value_or(ShotPose{unit.CurrPostion(), controller->Object()->Rotation()});
    unit.damageStatus->DamageCastSkill().Cast(
        {.SkillId = skill.SkillId,
         .Level = skill.Level,
         .TargetId = cast.target ? cast.target->Index : std::uint16_t{0},
         .Position = cast.targetPos,
         .SeedOffset = seedOffset,
         .BulletStormIdx = BulletStormMgr::GetSkillStromIdx(cast.origin.pattern),
         .SpawnPosition = pose.position,
         .SpawnRotation = pose.rotation,
         .ParentBulletRot = cast.origin.parentRotation.value_or(Engine::Rotation())});
}

bool SkillCaster::MayCast(const FightSkillMagic& skill) const {
    // Depth counts this unit's casts that are still running, so the cast that would be one too
    // many is refused while the outer ones finish normally.
    if (depth >= MaxNestedCasts) {
        Logger::Error("skill {0} is not cast: skills are casting each other in a circle", skill.SkillId);
        return false;
    }
    return unit.Controller->CheckSkillValidType(skill.baseInfo->ValidType) && skill.CheckCastLimit(unit) &&
           HasRoomForBullets(skill);
}

// Returns false if the skill is still cooling down.
bool SkillCaster::StartCooldown(const FightSkillMagic& skill) {
    SchoolBaseController& controller = *unit.Controller;
    const int skillId = skill.SkillId;

    // The AI keeps a monster's table cool-down, and casts one skill many times for one attack.
    if (!unit.PlayerController) {
        if (skill.CDTime() <= 0) return true;
        if (!controller.CheckSkillCD(skillId)) return false;

        // Reached only if the skill was ready, so a refused attempt doesn't start the countdown
        // afresh.
        controller.SkillCountdown(skillId, skill.CDTime());
        return true;
    }

    if (skill.CDTime() <= 0 && skill.baseInfo->CD.empty()) return true;

    // The skill's own time wins over the one from the table, which is asked only if the first is 0
    // or less.
    float seconds = skill.CDTime() > 0 ? skill.CDTime() : SkillData::GetSkillCD(skillId, skill.Level, &controller);
    if (seconds <= 0) return true;

    const bool isDash = skillId == DamageCompent::DashSkillId;
    if (const auto squad = unit.team.lock(); squad && isDash) {
        constexpr float MinRecovery = 0.1f;
        // With a squad rate of 0.8 and a recovery rate of 0.25, 4 seconds become 4 * 0.8 / 1.25 =
        // 2.56. The lower bound of the divisor keeps a recovery rate of -1 from dividing by zero.
        seconds *= std::max(squad->MinusEvadeRecoverRate, 0.0f) / std::max(1 + unit.evadeRecoverRate, MinRecovery);
    }

    const bool isShort = SkillCDDebuger::IsShortCD() && unit.CharacterCamp == ECharacterCamp::ECP_Player;
    const bool hasUse = controller.CheckSkillUseCount(skillId);
    // Worked out even if no use is left, because IsFirstOfSquadDash also notes the time of this
    // dash, by which the mates judge theirs.
    const bool spends = !isDash || IsFirstOfSquadDash();
    if (hasUse && spends) controller.RecordSkillUseCount(skillId, isShort ? SkillCDDebuger::ShortCDTime : seconds);
    // A dash goes ahead even without a use, since a mate may just have spent the last shared one.
    return hasUse || isShort || isDash;
}

// All girls cast the dash at about the same time, and share its uses: only the first of them spends one.
bool SkillCaster::IsFirstOfSquadDash() {
    constexpr float SameDashSeconds = 0.15f;

    const float now = Engine::Time::Now();
    // Noted by those who aren't first, too, so the window moves along: dashes of three girls at
    // 10.00, 10.10 and 10.20 count as one, though the last comes 0.20 seconds after the first.
    lastDashTime = now;

    const auto squad = unit.team.lock();
    return !squad || std::ranges::none_of(squad->members, [&](const auto& member) {
        const DamageCompent* mate = member ? SchoolBaseController::GetDamageCom(member->playerController) : nullptr;
        // The unit itself is skipped, as its time was set to now just above and would match at
        // once.
        if (!mate || mate == &unit) return false;

        const std::optional<float> time = mate->Parts().caster.lastDashTime;
        return time && now - *time < SameDashSeconds;
    });
}

// Bullets and range attacks return the pose they started from; the other types return nothing, and
// Run falls back on the unit's own. A type without a case does nothing here, but Run still queues
// its follow-ups and announces it.
std::optional<ShotPose> SkillCaster::Dispatch(const Cast& cast) {
    using enum emSkillType;
    const int skillId = cast.skill->SkillId;
    const int level = cast.skill->Level;

    switch (cast.skill->baseInfo->SkillType) {
    case emKSKILL_TYPE_PASSIVITYSTATE:
        CastState(cast);
        break;
    case emKSKILL_TYPE_DAMAGE:
        // Without a target the damage goes to the caster itself.
        unit.CastDamageSkill(skillId, level, cast.target ? cast.target.get() : &unit, 1 + mineBonus);
        break;
    case emKSKILL_TYPE_BULLET:
        return CastBullets(cast);
    case emKSKILL_TYPE_RANGE:
        return CastRange(cast);
    case emKSkILL_TYPE_BOMBING:
        CastBombing(cast);
        break;
    case emKSkILL_TYPE_SUMMON:
        CastSummon(cast);
        break;
    case emKSkILL_TYPE_BLINK:
        CastBlink(cast);
        break;
    case emKSkILL_TYPE_MOVE:
        if (const auto move = DamageConfig::Instance->GetMoveBaseInfo(skillId); move && unit.PlayerController)
            unit.PlayerController->MoveSkill(move, cast.target ? cast.target->Controller : nullptr);
        break;
    case emKSkILL_TYPE_BULLET_STORM:
        unit.CastBulletStorm(skillId, level, cast.target.get(), cast.targetPos);
        break;
    default:
        break;
    }
    return std::nullopt;
}

// A buff goes to the target if it may; otherwise to the caster, or to the girls that its team rule names.
void SkillCaster::CastState(const Cast& cast) {
    const int skillId = cast.skill->SkillId;

    ScratchComs receivers;
    if (cast.target && cast.target.get() != &unit && unit.CheckRelation(skillId, cast.target.get()))
        receivers->push_back(cast.target);
    else
        DamageCompentList::SkillAddTeamTarget(skillId, *receivers, unit, /*isRemove=*/false);

    for (const auto& receiver : *receivers) receiver->AddSkillState(skillId, cast.skill->Level, &unit);
}

void SkillCaster::CastSummon(const Cast& cast) {
    constexpr float MetresAhead = 1;
    if (FightConfig::IsOnlineClient()) return; // the server's own record brings the monster

    const bool isElite = cast.skill->baseInfo->ChildID < 1;
    // The elite limit is tested here and not in Summon, so a summon that comes in through
    // CallSummon isn't held up by it.
    if (isElite && !DamageConfig::Instance->CheckEliteSummonNum()) return;

    const Engine::Vec3 ahead = unit.CurrPostion() + unit.CurrForward() * (unit.CollideRadius() + MetresAhead);
    const std::uint16_t wantsServerIndex = FightConfig::IsServer() ? 1 : 0;
    Summon(*cast.skill, cast.target ? cast.target->Index : 0, cast.targetPos.value_or(ahead), wantsServerIndex);
}

// A skill that names no monster summons the helper that Skill/EliteSummon.txt gives its caster.
void SkillCaster::Summon(const FightSkillMagic& skill, std::uint16_t targetIndex, Engine::Vec3 position,
                         std::uint16_t summonIndex) {
    const bool isElite = skill.baseInfo->ChildID < 1;
    const int templateId =
        isElite ? DamageConfig::Instance->GetEliteSummonId(unit.TemplateID) : skill.baseInfo->ChildID;
    // A caster without a helper in the table summons nothing.
    if (templateId < 1) return;

    // The monster may arrive after this cast has ended, so the callback carries its own copies of
    // all it needs.
    const Summoning onArrival{unit.Controller, skill.SkillId, skill.Level, targetIndex, position, isElite};
    unit.Controller->Summon(templateId, skill.Level, position, unit.Controller->Object()->Rotation(), onArrival,
                            summonIndex);
}

void SkillCaster::CastBlink(const Cast& cast) const {
    const auto blink = DamageConfig::Instance->GetBlinkBaseInfo(cast.skill->SkillId);
    if (!blink) return;

    // A cast at oneself counts as having no target, or the unit would blink to itself.
    const auto target = cast.target && cast.target.get() != &unit ? cast.target->Controller : nullptr;
    // A homing blink with a target ignores the position. A blink that doesn't home prefers the
    // position, and goes forward if there is none.
    if (blink->IsHoming && target)
        unit.Controller->Blink2Target(*blink, target);
    else if (cast.targetPos)
        unit.Controller->BlinkTo(*blink, *cast.targetPos);
    else
        unit.Controller->Blink(*blink, unit.CurrForward(), target);
}

// Even those without a delay wait for the next step: a client that replays this cast must not cast them along with it,
// since the server sends their own records.
void SkillCaster::QueueSubSkills(const Cast& cast) {
    // The values come in pairs of a skill and its delay in steps: 501, 3, 502, 0 queues 501 for
    // the third step and 502 for the next one. A last value without a partner is ignored.
    const std::span<const int> pairs = cast.skill->Values(magic_SubSkillList);
    for (std::size_t i = 0; i + 1 < pairs.size(); i += 2)
        waiting.push_back({pairs[i], pairs[i + 1], cast.skill, cast.target, cast.targetPos});
}

void SkillCaster::Announce(const FightSkillMagic& skill) const {
    const FightSkillBaseInfo& row = *skill.baseInfo;
    if (!row.CastSound.empty()) SoundManager::PostEvent(row.CastSound, unit.Controller->Object());
    if (!row.CastFloatingMsg.empty()) unit.Controller->AddCastSkillFloating(row.CastFloatingMsg);
    ShowCameraEffects(row, Moment::Cast);

    if (const auto statistics = DamageStatistic::Ins())
        statistics->OnCastSkill(unit.Controller.Get(), skill.SkillId,
                                SchoolTools::FloorToInt(skill.GetWeaponDamagePower() * 1000));
    LevelAchieve::OnUseSkill(row.SkillEnergy);
}

// Each effect's row says whether it belongs to the cast or to the hit, so calling this at both
// moments shows it at one of them.
void SkillCaster::ShowCameraEffects(const FightSkillBaseInfo& row, Moment moment) const {
    if (!unit.Controller) return;

    const bool isHit = moment == Moment::Hit;
    const auto shake = row.CameraShakeId > 0 ? DamageConfig::Instance->GetSkillCameraShakeID(row.SkillId) : nullptr;
    if (shake && shake->NeedHit == isHit) unit.Controller->CameraShakeByInfo(shake, unit.CurrPostion());

    const auto blur = row.FakeMotionID > 0 ? DamageConfig::Instance->GetFakeMotionInfo(row.SkillId) : nullptr;
    if (blur && blur->NeedHit == isHit) unit.Controller->FakeMotion(blur);
}

// Counts down first and casts afterwards. A delay of 3 goes to 2, then 1, then Due, and is cast in
// the third step; delays of 1 or less are cast in the first. What these casts queue carries its
// plain delay and not the Due mark, so it waits for a later step and the loop comes to an end.
void SkillCaster::Step() {
    constexpr int Due = std::numeric_limits<int>::min();
    for (WaitingCast& cast : waiting) cast.ticksLeft = cast.ticksLeft > 1 ? cast.ticksLeft - 1 : Due;

    // Each cast may queue and drop others, so the search starts anew.
    for (auto due = std::ranges::find(waiting, Due, &WaitingCast::ticksLeft); due != waiting.end();
         due = std::ranges::find(waiting, Due, &WaitingCast::ticksLeft)) {
        // Taken out of the list before it is cast, because the cast can change the list and leave
        // both the iterator and a reference into it dangling.
        const WaitingCast cast = std::move(*due);
        waiting.erase(due);

        // The level is that of the skill that queued it. A target that has gone meanwhile becomes
        // null, and the skill is cast without one.
        unit.CastSkill(cast.skillId, cast.parent->Level, cast.target.lock().get(), cast.targetPos, /*IgnoreCD=*/true);
    }
}

void SkillCaster::DropWaitingWith(int magicId) {
    // The skill that queued the cast decides, not the waiting skill itself.
    std::erase_if(waiting, [&](const WaitingCast& cast) { return cast.parent->Has(magicId); });
}

void DamageCompent::CastSkill(int SkillId, int Level, DamageCompent* Target, std::optional<Vec3> TargetPos,
                              bool IgnoreCD, const ShotOrigin& origin) {
    if (!Controller) return;
    // An online client waits for the server's record of such a skill, and casts it when that
    // arrives as a replay.
    if (FightConfig::IsOnlineClient() && !origin.isReplay && IsSynchronised(*this, SkillId)) return;

    // The cast may lead to the unit's removal, and Run still uses the unit's parts afterwards.
    const auto keptAlive = shared_from_this();
    const Cast cast{GetSkillMagic(SkillId, Level), Target ? Target->shared_from_this() : nullptr, TargetPos, origin};
    if (cast.skill) parts->caster.Run(cast, IgnoreCD);
}

void DamageCompent::CastSkill(int SkillId, int Level, DamageCompent* Target, std::optional<Vec3> TargetPos,
                              bool IgnoreCD, std::optional<Engine::Rotation> ParentBulletRot) {
    CastSkill(SkillId, Level, Target, TargetPos, IgnoreCD, {.parentRotation = ParentBulletRot});
}

void DamageCompent::CastBulletStorm(int SkillId, int Level, DamageCompent*, std::optional<Vec3> TargetPos) {
    // The target plays no part: the pattern gets the position alone, and is created from the table
    // row without the unit's enchantments.
    if (const auto skill = DamageConfig::Instance->GetSkillBaseInfo(SkillId))
        BulletStormMgr::Creat(Controller, skill->ChildID, Level, nullptr, TargetPos, /*bSync=*/true);
}

// Goes straight to Summon, past the limits, the cool-down and the elite count, with the monster's
// index given by the caller.
void DamageCompent::CallSummon(int SkillId, int Level, std::uint16_t TargetIdx, std::uint16_t summonIdx,
                               Vec3 DamagePoint) {
    const auto keptAlive = shared_from_this();
    if (const auto skill = Controller ? GetSkillMagic(SkillId, Level) : nullptr)
        parts->caster.Summon(*skill, TargetIdx, DamagePoint, summonIdx);
}

void DamageCompent::AutoRemoveSubSKillOnChangeWeapon() { parts->caster.DropWaitingWith(magic_EndOnChangeWeapon); }

// Death ends running buffs as well as waiting casts, whereas a change of weapon drops waiting
// casts alone.
void DamageCompent::AutoRemoveSubSKillOnDeath() {
    parts->caster.DropWaitingWith(magic_EndOnDeath);
    parts->buffs.RemoveAllWith(magic_EndOnDeath);
}

void DamageCompent::AddMineExplodeDamByTime(float nTime) {
    // Whole seconds count, up to the cap: 3.7 seconds at 100 a second with a cap of 250 give 300,
    // cut to 250, which is a bonus of 0.25. A time of 0 or less clears the bonus, which otherwise
    // stays for later damage and range casts.
    const double bonus = std::min<double>(std::floor(nTime) * mineDamagePerSecond, mineDamageCap);
    parts->caster.mineBonus = nTime > 0 ? SchoolTools::Int2Rate(Engine::Cut(bonus)) : 0;
}
} // namespace Game
