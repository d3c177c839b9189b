#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/damage/MagicDefine.h"
#include "game/combat/skills/SkillRecords.h"
#include <memory>
#include <span>

namespace Game {
class SchoolBulletBase;
struct FightSkillBaseInfo;

// One skill at one level: its magic attributes as plain numbers. DamageConfig makes each once and all units share it,
// so nobody changes it.
class FightSkillMagic {
  public:
    using Magics = Engine::OrderedMap<int, KMagicAttrib>; // by MagicAttributeType, in table order

    FightSkillMagic(int skillId, int level, Magics magics);

    const int SkillId;
    const int Level;
    const Magics WholeMagic;
    const std::shared_ptr<FightSkillBaseInfo> baseInfo; // the skill's row; never null for what DamageConfig returns

    bool IsValid() const { return SkillId != 0 && Level != 0; }

    // Returns the attribute, or null.
    const KMagicAttrib* Find(int magicId) const { return WholeMagic.Find(magicId); }

    bool Has(int magicId) const { return Find(magicId) != nullptr; }

    // Returns an attribute's values; empty if the skill lacks it.
    std::span<const int> Values(int magicId) const;
    // Returns one value of an attribute, or `otherwise` if there is no such value.
    int Value(int magicId, std::size_t index = 0, int otherwise = 0) const;

    // Returns the damage rate of a hit; for a skill without direct damage that of its damage over time; else 0.
    float GetWeaponDamagePower() const;
    // These three return seconds, and 0 without their attribute.
    float CDTime() const; // replaces the row's cool-down when above 0
    float GetDamageTimeLimit() const;
    float GetDamageAnimTime() const;

    bool RangeHitNearest() const { return Has(magic_RangeHitNearest); }

    // Returns the further shots of a skill that attacks at least twice.
    std::optional<CastMulSKillInfo> GetCastMulSKillInfo(const DamageCompent* Launcher,
                                                        const Engine::Ref<SchoolBaseController>& Target,
                                                        std::optional<Engine::Vec3> TargetPos) const;
    // Returns true if the launcher's squad is made up as the skill demands.
    bool CheckCastLimit(const DamageCompent& launcher) const;

    // ---- For bullets

    struct Scatter {
        int Angle = 0; // degrees over which the bullets spread
        int Amount = 1;
    };

    struct Piercing {
        int maxPiercing = 0;
        int piercingRate = 0; // thousandths
        float addDamage = 0;
        float maxDamageRate = 1;
    };

    struct PiercingCrit {
        int pieAddCrit = 0;
        int pieAddCritMax = 0;
    };

    struct BlackHole {
        float Range = 0;    // metres
        float Velocity = 0; // metres a second
        bool stopMove = false;
    };

    struct Growth {
        float growRate = 0;
        float maxGrowRate = 0;
    };

    Scatter GetBulletScatter() const;
    Piercing GetBulletPieringInfo() const;
    PiercingCrit GetBulletPieringCrit() const;
    BlackHole GetBlackBulletInfo() const;
    Growth GetGrowBulletInfo() const;
    float GetEnergyShieldHPRate() const;
    bool CheckBulletDestroySkillCanCast() const;
    // Lets a line bullet circle its launcher if the skill says so.
    void CheckRoundBullet(SchoolBulletBase& bullet) const;

    std::span<const int> MagicAttribArr() const { return Values(magic_DetonateBullet); }
};
} // namespace Game
