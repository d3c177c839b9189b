// The attributes that act once, each time their skill lands on a living unit.
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/squad/TeamFighting.h"

namespace Game {
namespace {
float Rate(const MagicUse& use, std::size_t index) { return SchoolTools::Int2Rate(use.Plain(index)); }

float Seconds(const MagicUse& use, std::size_t index) { return SchoolTools::Int2Time(use.Plain(index)); }

float Metres(const MagicUse& use, std::size_t index) { return SchoolTools::Int2Distance(use.Plain(index)); }

// Returns the attribute's chance less the target's resistance against the skill's groups.
int ChanceOf(const MagicUse& use) {
    // The resistances of all the skill's groups are added up first. With a sum of 0.25, a chance
    // of 400 falls to 300; from a sum of 1 on, a positive chance becomes 0 or less.
    const float resistance = use.target.Parts().skills.SumOf(use.skill.baseInfo->EnhanceGroup).AntiRate;
    return SchoolTools::FloorToInt(static_cast<float>(use.Plain(0)) * (1 - resistance));
}

template <emDOTstate kind>
void AddDot(const MagicUse& use) {
    const int chance = ChanceOf(use);
    // Needs a launcher, as the roll is made with it. A failed roll is shown as resisted only if
    // resistance has lowered the chance; plain bad luck shows nothing.
    if (SchoolTools::DoRandom(*use.launcher, chance))
        use.target.Parts().dots.AddDot(kind, use.Plain(1), Rate(use, 2), *use.launcher, use.skill);
    else if (chance < use.Plain(0))
        use.target.Controller->ResistDotFloating(use.launcher->Controller, static_cast<int>(kind), use.skill.SkillId);
}

void AddSpecialState(const MagicUse& use) {
    // The state is the distance from magic_Frozen, so the ids from there on must keep the order of
    // emSpecialState. An id put in between would shift all the states after it.
    const auto state = static_cast<emSpecialState>(use.attribute.AttribType - magic_Frozen);
    const int chance = ChanceOf(use);
    // Shown only when resistance has used up a chance that was above 0. The call below is made in
    // either case, with the lowered chance.
    if (chance < 1 && use.Plain(0) > 0)
        use.target.Controller->ResistSpstFloatingInfo(use.launcher->Controller, state, use.skill.SkillId);
    use.target.AddSpecialState(state, chance, Seconds(use, 1), use.launcher, use.skill.SkillId);
}

void RecoverHP(const MagicUse& use) {
    // Multiplied in 64 bits, as 10,000,000 hit points times 500 wouldn't fit into an int. V1 is in
    // thousandths here: 250 of 8000 gives 2000.
    const auto ofMaximum = static_cast<int>(std::int64_t{use.target.MaxHitPoint()} * use.Plain(1) / 1000);
    // With V0 = 0, V1 is the number of points itself; any other V0 takes the share of the maximum.
    Regeneration::Heal(use.target, use.Plain(0) == 0 ? use.Plain(1) : ofMaximum, use.skill.SkillId);
}

void AddShield(const MagicUse& use) {
    // The shield belongs to the squad, so a unit without one gets nothing, nor does a unit whose
    // healing is forbidden.
    const auto squad = use.target.team.lock();
    if (squad && !use.target.HasSpecialState(emSpecialState::ForbiddenHP))
        squad->AddShieldEcAuto(static_cast<float>(use.Plain(0)), use.skill.SkillId);
}

void EraseLineBullet(const MagicUse& use) {
    const auto shape = static_cast<SkillCaster::EraseShape>(use.Plain(1));
    // V3 is a length only for a strip and is then converted like V2. For the other shapes it goes
    // on as the plain number.
    const float secondSize =
        shape == SkillCaster::EraseShape::Strip ? Metres(use, 3) : static_cast<float>(use.Plain(3));
    use.target.Parts().caster.TryEraseLineBullet(use.Plain(0), shape, Metres(use, 2), secondSize);
}

void FrozenBullet(const MagicUse& use) { use.target.Parts().caster.FrozenBullet(Metres(use, 0), Seconds(use, 1)); }

void AddSkillEnergy(const MagicUse& use) { use.target.AddSkillEnergy(use.Plain(0), Rate(use, 1)); }

void ReduceSkillCD(const MagicUse& use) {
    // V0 decides how V1 is read: as a share if it isn't 0, otherwise as a time. Moving skills are
    // left out when V2 is 0.
    const bool isRate = use.Plain(0) != 0;
    use.target.ReduceSkillCD(isRate ? Rate(use, 1) : Seconds(use, 1), isRate, /*ignoreMoveSkill=*/use.Plain(2) == 0);
}

void AddAmmo(const MagicUse& use) { use.target.Controller->AddCurrWeaponAmmo(use.Plain(0), Rate(use, 1)); }

void RecoverBreak(const MagicUse& use) {
    // Units without a break state are passed over.
    if (use.target.breakState) use.target.breakState->BreakRecoverByRate(Rate(use, 0));
}

void Dispel(const MagicUse& use) {
    // A positive V2 takes the place of V1, which is then not read at all. V0 is handed on in both
    // cases.
    if (use.Plain(2) > 0)
        use.target.Controller->DispelOneSkill(use.Plain(0), use.Plain(2));
    else
        use.target.Controller->DispelSkill(use.Plain(0), use.Plain(1));
}

void Voodoo(const MagicUse& use) {
    // Resistance lowers the chance as it does in AddDot, but a failure isn't shown.
    if (SchoolTools::DoRandom(*use.launcher, ChanceOf(use))) use.target.DoVoodoo(use.Plain(1));
}

constexpr KNpcAttribModifyFunc::Handler OneTimeAttributes[] = {
    {magic_DOT_Bleeding, AddDot<emDOTstate::Dot_Bleeding>},
    {magic_DOT_Burning, AddDot<emDOTstate::Dot_Burning>},
    {magic_DOT_Poisoning, AddDot<emDOTstate::Dot_Poisoning>},
    {magic_DOT_Pollute, AddDot<emDOTstate::DOT_Pollute>},
    {magic_DOT_Emp, AddDot<emDOTstate::DOT_Emp>},
    {magic_Frozen, AddSpecialState},
    {magic_Paralysis, AddSpecialState},
    {magic_Stun, AddSpecialState},
    {magic_Lock, AddSpecialState},
    {magic_Chaos, AddSpecialState},
    {magic_Blind, AddSpecialState},
    {magic_Weak, AddSpecialState},
    {magic_Fragile, AddSpecialState},
    {magic_Slow, AddSpecialState},
    {magic_ForbiddenHP, AddSpecialState},
    {magic_ForbiddenSkill, AddSpecialState},
    {magic_Overload, AddSpecialState},
    {magic_ForbiddenWeapon, AddSpecialState},
    {magic_RecoverHP, RecoverHP},
    {magic_AddShield, AddShield},
    {magic_EraseLineBullet, EraseLineBullet},
    {magic_FrozenBullet, FrozenBullet},
    {magic_AddSkillEnergy, AddSkillEnergy},
    {magic_ReduceSkillCD, ReduceSkillCD},
    {magic_AddAmmo, AddAmmo},
    {magic_RecoverBreak, RecoverBreak},
    {magic_Dispel, Dispel},
    {magic_Voodoo, Voodoo},
};
} // namespace

// One handler serves all the special states, because it works out the state from the attribute's
// id. AddDot has its kind as a template argument instead, so each row names its own.
std::span<const KNpcAttribModifyFunc::Handler> KNpcAttribModifyFunc::OneTimeHandlers() { return OneTimeAttributes; }
} // namespace Game
