/*
 * Turns the plain integers of a skill's magic attributes into the rates, times and small structs
 * that casting and bullets work with. Each getter looks its attribute up in WholeMagic, by way of
 * Find, Has or Value, and converts the numbers with SchoolTools where they need a unit. A skill
 * without the attribute gets a neutral answer, not an error. The getters keep no state; only the
 * constructor reaches outside the object, to tell DamageConfig about bullets that both pierce and
 * reflect.
 */
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/bullets/FlyingBullets.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/GameConfig.h"

namespace Game {
FightSkillMagic::FightSkillMagic(int skillId, int level, Magics magics)
    : SkillId(skillId), Level(level), WholeMagic(std::move(magics)),
      baseInfo(GameConfig::GetFightSkillBaseInfo(skillId)) {
    // Has reads WholeMagic here, because `magics` has already been moved from. Without a
    // DamageConfig instance the skill is still built, just not registered.
    if (Has(magic_PieringBullet) && Has(magic_BulletReflect) && DamageConfig::Instance)
        DamageConfig::Instance->AddPieringReboundSkill(skillId);
}

// The span owns nothing: it must not outlive this object, or the caller's copy of the values.
std::span<const int> FightSkillMagic::Values(int magicId) const {
    const KMagicAttrib* attribute = Find(magicId);
    return attribute ? attribute->Values : std::span<const int>();
}

int FightSkillMagic::Value(int magicId, std::size_t index, int otherwise) const {
    const KMagicAttrib* attribute = Find(magicId);
    return attribute ? attribute->At(index, otherwise) : otherwise;
}

float FightSkillMagic::GetWeaponDamagePower() const {
    // Direct damage wins even when its rate is 0; damage over time is then not looked at.
    if (Has(magic_Weapon)) return SchoolTools::Int2Rate(Value(magic_Weapon));

    // The order decides for a skill with several of these: bleeding and burning together give the
    // rate of bleeding. The rate is the third value here, not the first as for magic_Weapon.
    for (const int dot : {magic_DOT_Bleeding, magic_DOT_Burning, magic_DOT_Poisoning, magic_DOT_Pollute})
        if (Has(dot)) return SchoolTools::Int2Rate(Value(dot, 2));
    return 0;
}

float FightSkillMagic::CDTime() const { return SchoolTools::Int2Time(Value(magic_SkillCD)); }

float FightSkillMagic::GetDamageTimeLimit() const { return SchoolTools::Int2Time(Value(magic_DamageTimeLimit)); }

float FightSkillMagic::GetDamageAnimTime() const { return SchoolTools::Int2Time(Value(magic_DamageAnimTime)); }

std::optional<CastMulSKillInfo> FightSkillMagic::GetCastMulSKillInfo(const DamageCompent*,
                                                                     const Engine::Ref<SchoolBaseController>& Target,
                                                                     std::optional<Engine::Vec3> TargetPos) const {
    const KMagicAttrib* attack = Find(magic_MultiAttack);
    // The first value counts all shots, so 0 and 1 mean there is nothing to repeat.
    if (!attack || attack->At(0) < 2) return std::nullopt;

    CastMulSKillInfo plan;
    plan.SKillId = SkillId;
    plan.SkillLevel = Level;
    // The first shot is not part of the plan: a value of 3 leaves 2 further ones.
    plan.AtkTimes = attack->At(0) - 1;
    plan.DelayTime = SchoolTools::Int2Time(attack->At(1));
    // The counter starts at one whole delay, not at 0.
    plan.TimeCount = plan.DelayTime;
    plan.IsStopOnDeath = Has(magic_EndOnDeath);
    plan.Target = Target;
    plan.TargetPos = TargetPos;
    plan.angleAdd = attack->At(2);
    plan.bRandom = attack->At(3) == 1;
    return plan;
}

// Each limit the skill carries must hold, and the first that fails ends the check. A launcher
// without a controller fails any limit, but passes a skill that has none.
bool FightSkillMagic::CheckCastLimit(const DamageCompent& launcher) const {
    using enum CastLimit_TeamCheckType;
    static constexpr std::pair<int, CastLimit_TeamCheckType> Limits[] = {{magic_CastLimit_TeamClass, Class},
                                                                         {magic_CastLimit_TeamAttribute, Attribute},
                                                                         {magic_CastLimit_TeamWeapon, Weapon},
                                                                         {magic_CastLimit_TeamGirl, Girl}};

    for (const auto& [magicId, check] : Limits) {
        const KMagicAttrib* limit = Find(magicId);
        if (limit && !(launcher.Controller && launcher.Controller->CheckTeamAtt(check, limit->Values))) return false;
    }
    return true;
}

FightSkillMagic::Scatter FightSkillMagic::GetBulletScatter() const {
    // Without the attribute this is one bullet at angle 0, the same as a default Scatter.
    return {Value(magic_BulletScatter, 0), Value(magic_BulletScatter, 1, /*otherwise=*/1)};
}

FightSkillMagic::Piercing FightSkillMagic::GetBulletPieringInfo() const {
    const KMagicAttrib* piercing = Find(magic_PieringBullet);
    if (!piercing) return {};

    // The size is tested instead of giving At a fallback, since Int2Rate would convert that
    // fallback too and the result would no longer be a plain 1.
    const float maxDamageRate = piercing->Values.size() > 3 ? SchoolTools::Int2Rate(piercing->At(3)) : 1;
    // A missing second value stands for 1000 thousandths, the full rate. A skill without the
    // attribute has returned above with a rate of 0.
    return {piercing->At(0), piercing->At(1, /*otherwise=*/1000), SchoolTools::Int2Rate(piercing->At(2)),
            maxDamageRate};
}

FightSkillMagic::PiercingCrit FightSkillMagic::GetBulletPieringCrit() const {
    return {Value(magic_PieringBulletAddCrit, 0), Value(magic_PieringBulletAddCrit, 1)};
}

FightSkillMagic::BlackHole FightSkillMagic::GetBlackBulletInfo() const {
    return {SchoolTools::Int2Float(Value(magic_BlackBullet, 0)), SchoolTools::Int2Float(Value(magic_BlackBullet, 1)),
            Value(magic_BlackBullet, 2) == 1};
}

FightSkillMagic::Growth FightSkillMagic::GetGrowBulletInfo() const {
    return {SchoolTools::Int2Rate(Value(magic_GrowBullet, 0)), SchoolTools::Int2Rate(Value(magic_GrowBullet, 1))};
}

float FightSkillMagic::GetEnergyShieldHPRate() const { return SchoolTools::Int2Rate(Value(magic_SetEnergyShieldHP)); }

bool FightSkillMagic::CheckBulletDestroySkillCanCast() const {
    // The attribute can only forbid: without it the cast is allowed, with it the first value must
    // be above 0.
    return !Has(magic_CheckBulletDestroySkill) || Value(magic_CheckBulletDestroySkill) > 0;
}

void FightSkillMagic::CheckRoundBullet(SchoolBulletBase& bullet) const {
    const KMagicAttrib* round = Find(magic_RoundBullet);
    // Bullets of other classes fail the cast and stay as they are, so callers may pass any bullet.
    auto* line = round ? dynamic_cast<SchoolLineBullet*>(&bullet) : nullptr;
    if (!line) return;

    line->isRoundBullet = true;
    // Only the radius is converted to a distance; the turning speed is taken as the number stands.
    line->radius = SchoolTools::Int2Distance(round->At(0));
    line->palstance = static_cast<float>(round->At(1));
}
} // namespace Game
