// The beams that a body draws for its skills. They may lie on a weapon model, and be destroyed with that.
#include "engine/animation/Animator.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/combat/units/UnitMath.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;

namespace {
constexpr int AllSkills = -1;
constexpr float NoFlyTime = -1;

void LightingHide(const Ref<SchoolLightning>& beam) {
    if (!beam) return;
    beam->pEnd.reset();
    beam->Hide();
}
} // namespace

// Ties one beam below the body to each skill. AllSkills rebuilds the whole table and hides its
// beams. A single skill keeps the present entries and, if no beam carries its number, takes over a
// spare one.
void SchoolCharacterBase::RefreshLightingDic(int skillId) {
    if (skillId == AllSkills) Lightings.clear();

    Ref<SchoolLightning> spare;
    for (const auto& beam : Object()->AllBelow<SchoolLightning>()) {
        if (beam->SkillID == 0 || Lightings.contains(beam->SkillID)) {
            // A free beam makes a better spare than one that serves another skill.
            if (beam->SkillID == 0 || !spare || spare->SkillID != 0) spare = beam;
            continue;
        }
        Lightings[beam->SkillID] = beam;
        // Hidden only in a full rebuild. A refresh for one skill may run while beams of other
        // skills are showing.
        if (skillId == AllSkills) LightingHide(beam);
    }

    if (skillId == AllSkills || Lightings.contains(skillId) || !spare) return;
    // The number is written into the beam as well, so a later rebuild ties it to its new skill.
    spare->SkillID = skillId;
    Lightings[skillId] = spare;
}

void SchoolCharacterBase::ShowLighting(int skillId, float flyTime) {
    if (Online::FightConfig::IsServer()) return;

    // A beam that is gone or busy may have a twin.
    if (const auto bound = Lightings.Get(skillId); !bound || !bound->Object()->IsActive() || bound->bShow) {
        // The old entry must go first, since the refresh skips a skill that is already in the
        // table.
        Lightings.erase(skillId);
        RefreshLightingDic(skillId);
    }
    const auto beam = Lightings.Get(skillId);
    // The beam found may be one that is already showing, and that one is left as it is.
    if (!beam || beam->bShow) return;

    beam->Show();
    // The start must be set before GetLightningEnd, which reads it and returns nothing without it.
    // A negative socket index keeps the start that the beam has.
    if (beam->UseBulletSocketIdx >= 0) beam->tStart = Controller()->GetSpawnBulletTransform(beam->UseBulletSocketIdx);
    beam->pEnd = GetLightningEnd(skillId);
    beam->SetFlyTime(flyTime);
    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, 1);
    beam->isLightingBindRange = magic && magic->RangeHitNearest();
}

void SchoolCharacterBase::NotifyShowLighting(const std::string& text) {
    const std::vector<std::string> parts = Text::Split(text, ",");
    // "900,0.2" shows the beam of skill 900 with a fly time of 0.2, while "900" alone passes
    // NoFlyTime.
    ShowLighting(Text::To<int>(EntryOr(parts, 0)), parts.size() > 1 ? Text::To<float>(parts[1]) : NoFlyTime);
}

std::optional<Vec3> SchoolCharacterBase::GetLightningEnd(int skillId) {
    const auto beam = Lightings.Get(skillId);
    if (!beam || !beam->tStart) return std::nullopt;
    const Vec3 start = beam->tStart->Position();

    if (const auto& target = beam->LightingBindTarget; target && target->IsAlive() && !target->IsDestructible()) {
        // Without the height the beam runs level: from (0, 1, 0) to a target at (3, 0, 4) it ends
        // at (3, 1, 4). The body is turned to the target as well, each time the end is computed.
        const Vec3 way = OnGround(target->Object()->Position() - start);
        Object()->SetForward(way);
        return start + way;
    }

    const float reach = SkillData::GetSkillHitDistance(skillId, 1);
    if (reach <= 0) return std::nullopt;
    const Vec3 forward = beam->tStart->Forward();
    // With no living target, the beam follows its start's forward for the distance that the ray
    // test returns.
    return start + forward * Controller()->RangeDamageRayTest(start, forward, reach, skillId);
}

bool SchoolCharacterBase::bShowLighting() const {
    // An entry can outlive its beam, so the loops over the table test each one before use.
    for (const auto& [skillId, beam] : Lightings)
        if (beam && beam->bShow) return true;
    return false;
}

void SchoolCharacterBase::UpdateLighting() {
    for (const auto& [skillId, beam] : Lightings)
        if (beam) beam->pEnd = GetLightningEnd(skillId);
}

void SchoolCharacterBase::CheckLighting() {
    for (const auto& [skillId, beam] : Lightings)
        if (beam) beam->Check(Controller(), skillId);
}

void SchoolCharacterBase::DieHideLight() {
    for (const auto& [skillId, beam] : Lightings)
        if (beam) beam->Hide();
}

void SchoolCharacterBase::NotifyHideLighting() {
    if (!bShowLighting()) return;
    for (const auto& [skillId, beam] : Lightings) LightingHide(beam);
}

void SchoolCharacterBase::NotifyHideLightingBySkillID(int skillId, bool force) {
    // Without force, it is enough that some beam is showing, not necessarily the one of this
    // skill.
    if (force || bShowLighting()) LightingHide(Lightings.Get(skillId));
}

void SchoolCharacterBase::NotifyChangeLightingWidthBySkillID(int skillId, float rate, float last) {
    const auto beam = Lightings.Get(skillId);
    // The first argument scales with the current animation: a length of 2 and a rate of 0.5 pass
    // 1.
    if (beam && animator()) beam->SetLightWidth(animator()->Current().length * rate, last);
}

void SchoolCharacterBase::TryBindLightningEnd(int skillId, const Ref<SchoolBaseController>& lastHit) {
    const auto beam = Lightings.Get(skillId);
    // ShowLighting sets the flag when it shows the beam. An empty lastHit unties the beam, and
    // GetLightningEnd goes back to the ray test.
    if (beam && beam->isLightingBindRange) beam->LightingBindTarget = lastHit;
}
