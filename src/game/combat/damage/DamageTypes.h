#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include "game/config/records/Types.h"
#include <memory>
#include <optional>
#include <vector>

class SchoolBaseController;

// The outcome of a hit.
DEFINE_ENUM(emAtcResult, int, Unvalid, Hit, Miss, Crit, Deadly, Selfharm, Dot, DotCrit, DotPenetrate, DotPenetrateCrit,
            Shield_Hit, Shield_Dot, Shield_Crit, Rebound, Dot_Bleeding, Dot_Burning, Dot_Poisoning, Dot_Pollute,
            Dot_Emp, NewDotCrit)

// Timed states of a unit. StateAmont is their number.
DEFINE_ENUM(emSpecialState, int, Frozen, Paralysis, Stun, Lock, Chaos, Blind, Weak, Fragile, Slow, ForbiddenHP,
            ForbiddenSkill, Overload, ForbiddenWeapon, StateAmont)

// The kinds of damage over time.
DEFINE_ENUM(emDOTstate, int, None, Dot_Bleeding, Dot_Burning, Dot_Poisoning, DOT_Pollute, DOT_Emp)

// What one unit is to another. The four team entries are only flags of skills; Amount stands for "no unit".
DEFINE_ENUM(emCharacterRelation, int, Self, Friend, Enemy, Neutrally, Team, TeamAll, TeamFriend, TeamRandomFriend,
            Amount)

// One hit that a unit took.
struct OnTakeDamageInfo {
    int SkillId = 0;
    Engine::Ref<SchoolBaseController> Launcher; // may be null
    int Damage = 0;                             // what passed the shields, even beyond the unit's hit points
    int ShieldDamage = 0;                       // what the squad's shield took
    int breakDmg = 0;
    int MinusHp = 0; // hit points really lost
    emAtcResult Result{};
    emDamageAnim DamageAnim{};
    emAttributeType attributeType{};
    emWeaponType weaponType{};   // the launcher's
    emMonsterType monsterType{}; // the launcher's
    std::optional<Engine::Vec3> DamageDir;
    bool bKill = false;

    DESCRIBE(OnTakeDamageInfo, (), SkillId, Launcher, Damage, ShieldDamage, breakDmg, MinusHp, Result, DamageAnim,
             attributeType, weaponType, monsterType, DamageDir, bKill)
};

namespace Game {
class DamageCompent;

using DamageComs = std::vector<std::shared_ptr<DamageCompent>>;

inline constexpr int SpecialStateCount = static_cast<int>(emSpecialState::StateAmont);

// An empty list of units for the length of a scope. Its memory is reused, so a search allocates nothing.
//
//     ScratchComs found;
//     unit.FindPawnBySphere(*found, centre, range);
class ScratchComs {
  public:
    ScratchComs();
    ScratchComs(const ScratchComs&) = delete;
    ~ScratchComs();

    DamageComs& operator*() { return LstFindComs; }

    DamageComs* operator->() { return &LstFindComs; }

  private:
    DamageComs LstFindComs;
};

// A buff as screens show it.
struct KUIBuffNode {
    int SkillId = 0;
    int SkillLevel = 0;
    int Super = 0;      // stacks
    float TrueTime = 0; // its end on the game clock; 0 if it has none
    bool Valid = false; // false while its cast limits don't hold

    DESCRIBE(KUIBuffNode, (), SkillId, SkillLevel, Super, TrueTime, Valid)
};

// One special state of a unit.
struct KNpcSpecialState {
    float RestFrame = 0; // seconds left
    int skillId = 0;
    std::uint16_t launcherId = 0;
};

// A shield that a unit carries in front of itself.
struct WeaponShieldInfo {
    int MaxHp = 0;
    int CurrentHp = 0;
    int Index = 0;     // the weapon part that carries it
    int HurtAngle = 0; // width of the covered arc in degrees
    int DefenceVal = 0;
    emAttributeType attributeType = emAttributeType::Machine;
    EPawnMeshMaterialType MeshType = EPawnMeshMaterialType::EPMMT_META;
};

struct VoodooState {
    bool bInVoodoo = false;
    float time = 0; // its end on the game clock
};
} // namespace Game
