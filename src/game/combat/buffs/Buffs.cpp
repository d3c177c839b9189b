/*
 * Keeps the buffs on a unit: adds and stacks them, shows them, ends them and answers questions
 * about them. AddSkillState checks whether a buff may land and passes it to Buffs::Add, which
 * updates the entry, its display and its lasting effect. Time, a removed launcher, a changed
 * weapon or a direct call lead to Remove, which undoes all three and then raises the trigger for
 * ended buffs. That trigger may cast skills that change the same list, so the loops here never
 * rely on iterators across such a call.
 */
#include "game/combat/buffs/Buffs.h"
#include "core/events/GameEvent.h"
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/DamageEvent.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/level/GameMode.h"

namespace Game {
namespace {
// Game time is a sum of float steps and may fall just short of an end time. With this slack the
// buff ends in that step and not one step later.
constexpr float SlackSeconds = 0.001f;

void ShowStateEffect(SchoolBaseController& unit, const std::string& path, const StateEffect& look) {
    const std::vector<float>& angles = look.EffRotation;
    // Fewer than three angles mean that no rotation is given at all, which differs from a rotation
    // of zero.
    const auto rotation =
        angles.size() < 3 ? std::nullopt : std::optional(Engine::Rotation::FromAngles(angles[0], angles[1], angles[2]));
    unit.AddShowEffect(path, look.EffPos, look.EffSocket, look.LockRotation, look.DelayDestroyTime, look.DontHide,
                       /*stateEff=*/true, look.Replay != 0, rotation);
}
} // namespace

// Returns a shared pointer so that a caller can hold the buff while it is taken out of the list.
std::shared_ptr<Buffs::Buff> Buffs::Get(int skillId) const {
    const auto found = std::ranges::find(buffs, skillId, [](const auto& buff) { return buff->skill->SkillId; });
    return found == buffs.end() ? nullptr : *found;
}

const Buffs::Buff* Buffs::Find(int skillId) const { return Get(skillId).get(); }

void Buffs::Add(const std::shared_ptr<FightSkillMagic>& skill, DamageCompent& launcher, bool isInit) {
    std::shared_ptr<Buff> buff = Get(skill->SkillId);
    // With level 4 in place, level 3 changes nothing, not even the end time. An equal or higher
    // level replaces the skill and starts the time again.
    if (buff && skill->Level < buff->skill->Level && !DamageConfig::Instance->IsIgnoreLevelBuffs(skill->SkillId))
        return;

    const bool isNew = !buff;
    if (isNew) buff = buffs.emplace_back(std::make_shared<Buff>());

    const int stacksBefore = buff->stacks;
    const int maxStacks = std::max(skill->Value(magic_Superposition), 1);
    // Without the attribute this is -1, which means no end; endTime 0 then marks the buff as
    // endless. A value of 100 ticks gives 5 seconds.
    const int ticks = skill->Value(magic_Statetime, 0, /*otherwise=*/-1);
    buff->skill = skill;
    buff->launcher = launcher.weak_from_this();
    // Restoring a buff that is already there keeps its stacks, while a normal cast adds one. At
    // the limit of 3 a further cast stays at 3 but still renews the time.
    buff->stacks = std::min(isInit && !isNew ? stacksBefore : stacksBefore + 1, maxStacks);
    buff->duration = ticks < 0 ? 0 : SchoolTools::Int2Time(ticks);
    buff->endTime = ticks < 0 ? 0 : Engine::Time::Now() + buff->duration;
    buff->isValid = true;

    const bool hasGrown = buff->stacks > stacksBefore;
    Show(*buff, /*showsText=*/hasGrown && !isInit);
    Apply(*buff);
    if (hasGrown && GlobalEvent::hasEvent(eEventName::OnBuffLevel))
        GlobalEvent::DispatchLuaEvent(eEventName::OnBuffLevel, {skill->SkillId, !launcher.team.expired()});
}

// The effect is told the state that should hold, not a change. Without a skill it has nothing to
// apply, so an invalid buff and a removed one go through the same path.
void Buffs::Apply(Buff& buff) {
    const bool acts = buff.isValid && !buff.isRemoved;
    buff.effect.Set(unit, {acts ? buff.skill : nullptr, buff.stacks, LastingEffect::Source::Buff, buff.launcher});
}

void Buffs::Show(Buff& buff, bool showsText) {
    if (!unit.Controller) return;

    SchoolBaseController& controller = *unit.Controller;
    FightSkillBaseInfo& row = *buff.skill->baseInfo;
    if (const auto look = row.stateEffectInf()) {
        const std::string path = row.GetStateEffLevel(buff.stacks);
        // The path can change with the stacks, so the old effect is taken down before the new one
        // goes up. The same path is left running unless the row asks for a replay.
        if (path != buff.shownEffect || look->Replay != 0) {
            if (!buff.shownEffect.empty()) controller.RemoveShowEffect(buff.shownEffect);
            if (!path.empty()) ShowStateEffect(controller, path, *look);
            buff.shownEffect = path;
        }
    }

    if (std::ranges::count(DamageConfig::Instance->Girl5BuffId, row.SkillId) > 0)
        unit.Parts().states.HideEffect(emSpecialState::Chaos);
    if (!row.HeadImage.empty()) controller.AddHeadImage(row.HeadImage);
    if (showsText) controller.ShowBufFloat(row.SkillId, /*isAdd=*/true);
    if (!row.BuffIcon.empty()) DamageEvent::DoAddSkillState(controller, row.BuffIcon, row.SkillId, buff.stacks);
}

void Buffs::Hide(Buff& buff, bool showsText) {
    if (!unit.Controller) return;

    SchoolBaseController& controller = *unit.Controller;
    const FightSkillBaseInfo& row = *buff.skill->baseInfo;
    // The path is cleared as it is read, so a later Show of this buff would not take the effect
    // for one that is still up.
    if (!buff.shownEffect.empty()) controller.RemoveShowEffect(std::exchange(buff.shownEffect, {}));
    if (!row.HeadImage.empty()) controller.RemoveHeadImage(row.HeadImage);
    if (showsText) controller.ShowBufFloat(row.SkillId, /*isAdd=*/false);
    if (!row.BuffIcon.empty()) DamageEvent::RemoveSkillState(controller, row.SkillId);
}

void Buffs::Remove(int skillId, bool showsText) {
    const std::shared_ptr<Buff> buff = Get(skillId);
    if (!buff) return;

    // Ending a buff can set off casts that reach this unit, so it is held until the end.
    const auto keptAlive = unit.shared_from_this();
    // The buff leaves the list before anything else happens. Code that runs during the steps below
    // no longer finds it, and a cast that adds the same skill makes a new entry. The local pointer
    // keeps the old one alive for Hide and Apply.
    std::erase(buffs, buff);
    buff->isRemoved = true;
    Hide(*buff, showsText);
    Apply(*buff);
    unit.DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_BUFF_REMOVED, &unit, skillId, &unit);
}

// A removal may add and remove other buffs. The number of removals is bounded, since it may also bring its own back.
void Buffs::RemoveWhere(auto isGone) {
    const auto keptAlive = unit.shared_from_this();
    for (std::size_t left = buffs.size(); left > 0; --left) {
        // The search starts from the front each time, because Remove may have changed the list in
        // any place.
        const auto found = std::ranges::find_if(buffs, [&](const auto& buff) { return isGone(*buff); });
        if (found == buffs.end()) return;

        Remove((*found)->skill->SkillId, /*showsText=*/true);
    }
}

void Buffs::RemoveAllWith(int magicId) {
    RemoveWhere([&](const Buff& buff) { return buff.skill->Has(magicId); });
}

void Buffs::RemoveAllFrom(const DamageCompent* launcher) {
    // A launcher that no longer exists locks to null and so doesn't match a living one.
    RemoveWhere([&](const Buff& buff) { return buff.launcher.lock().get() == launcher; });
}

void Buffs::Step() {
    if (buffs.empty()) return;

    const float now = Engine::Time::Now() + SlackSeconds;
    RemoveWhere([&](const Buff& buff) { return buff.endTime != 0 && now >= buff.endTime; });
}

// Switches buffs on and off as their cast limits come to hold or fail, for example after a change
// of weapon. A buff that is switched off keeps its place, its stacks and its running time. The
// loop goes by index and holds each buff, since Apply may change the list.
void Buffs::CheckCastLimits() {
    for (std::size_t place = 0; place < buffs.size(); ++place) {
        const std::shared_ptr<Buff> buff = buffs[place];
        const auto launcher = buff->launcher.lock();
        // If the launcher is gone or has no controller, the limits are checked against the unit
        // that carries the buff.
        const bool holds = buff->skill->CheckCastLimit(launcher && launcher->Controller ? *launcher : unit);
        if (std::exchange(buff->isValid, holds) != holds) Apply(*buff);
    }
}

void Buffs::Refresh() {
    // The copy keeps the loop and its buffs valid if a refresh adds or removes some.
    for (const std::shared_ptr<Buff>& buff : std::vector(buffs)) buff->effect.Refresh(unit);
}

void DamageCompent::AddSkillState(int SkillId, int Level, DamageCompent* Launcher, bool isInit) {
    const auto keptAlive = shared_from_this();
    const auto launcher = Launcher ? Launcher->shared_from_this() : keptAlive;
    const auto skill = launcher->GetSkillMagic(SkillId, Level);
    if (!skill || !launcher->CheckRelation(SkillId, this) || !skill->CheckCastLimit(*launcher)) return;
    if (!Controller->CheckSkillValidType(skill->baseInfo->ValidType)) return;

    // This has to be read before Add, after which the buff is there in any case. Restoring a buff
    // that the unit still has must not repeat its one-time attributes.
    const bool landsAnew = !isInit || !HasStateSkill(SkillId);
    parts->buffs.Add(skill, *launcher, isInit);
    if (landsAnew) KNpcAttribModifyFunc::ApplyOnce(*launcher, *this, *skill);
}

void DamageCompent::RemoveStateSkillEffect(int SkillId, bool isFloating) { parts->buffs.Remove(SkillId, isFloating); }

void DamageCompent::RemoveAllSkillState(const DamageCompent* Launcher) {
    // Without this check, null would match the buffs whose launchers no longer exist.
    if (Launcher) parts->buffs.RemoveAllFrom(Launcher);
}

void DamageCompent::RemoveTeamBuff(int SkillId) {
    ScratchComs girls;
    DamageCompentList::SkillAddTeamTarget(SkillId, *girls, *this, /*isRemove=*/true);
    for (const auto& girl : *girls) girl->RemoveStateSkillEffect(SkillId, /*isFloating=*/false);
}

void DamageCompent::AutoRemoveBuffByChangeWeapon() { parts->buffs.RemoveAllWith(magic_EndOnChangeWeapon); }

void DamageCompent::CheckAllStateNode() {
    const auto keptAlive = shared_from_this();
    parts->skills.ReadWeapon();
    parts->buffs.CheckCastLimits();
}

bool DamageCompent::HasStateSkill(int skillId) const { return parts->buffs.Find(skillId) != nullptr; }

int DamageCompent::GetStateSkillLayer(int skillId) const {
    const Buffs::Buff* buff = parts->buffs.Find(skillId);
    return buff ? buff->stacks : 0;
}

float DamageCompent::GetStateTime(int skillId) const {
    const Buffs::Buff* buff = parts->buffs.Find(skillId);
    // Both a missing buff and an endless one give 0, so a caller who must tell them apart needs
    // HasStateSkill as well.
    return buff && buff->endTime != 0 ? std::max(buff->endTime - Engine::Time::Now(), 0.0f) : 0;
}

float DamageCompent::GetStateTotalTime(int skillId) const {
    const Buffs::Buff* buff = parts->buffs.Find(skillId);
    return buff ? buff->duration : 0;
}

bool DamageCompent::CheckExistActiveBuff() const {
    return std::ranges::any_of(parts->buffs.All(), [](const auto& buff) {
        return GameMode::tacticalSkillIDSet.contains(buff->skill->SkillId);
    });
}

std::vector<KUIBuffNode> DamageCompent::GetBuffLst() const {
    std::vector<KUIBuffNode> nodes;
    for (const auto& buff : parts->buffs.All())
        nodes.push_back({buff->skill->SkillId, buff->skill->Level, buff->stacks, buff->endTime, buff->isValid});
    return nodes;
}

// Finds the entry for this pair or appends an empty one. The reference points into a vector, so it
// holds only until another pair is added.
ChangeDamageBySelfBuffInfo& DamageCompent::GetChangeDamageBySelfBuffInfo(int skillId, int buffId) {
    auto& bonuses = parts->buffs.stackBonuses;
    const auto found =
        std::ranges::find_if(bonuses, [&](const auto& one) { return one.skillId == skillId && one.buffId == buffId; });
    return found != bonuses.end() ? *found : bonuses.emplace_back(ChangeDamageBySelfBuffInfo{skillId, buffId});
}

// The bonuses are in thousandths for each stack: 3 stacks with 50 each give 1.15. Stacks are
// counted at the time of the call, so a buff that has ended adds nothing.
float DamageCompent::GetAddATKBySelfBuff() const {
    int sum = 0;
    for (const auto& bonus : parts->buffs.stackBonuses)
        if (bonus.addAtk > 0) sum += GetStateSkillLayer(bonus.buffId) * bonus.addAtk;
    return 1 + static_cast<float>(sum) / 1000;
}

// Each bonus has its own limit, applied before the sum. With 4 stacks of 100 and a limit of 300,
// the factor is 0.7 and not 0.6.
float DamageCompent::GetDamageBySelfBuff() const {
    int sum = 0;
    for (const auto& bonus : parts->buffs.stackBonuses)
        if (bonus.minusDamage > 0)
            sum += std::min(bonus.minusDamage_max, GetStateSkillLayer(bonus.buffId) * bonus.minusDamage);
    return 1 - static_cast<float>(sum) / 1000;
}
} // namespace Game
