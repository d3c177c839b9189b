#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/combat/casts/ShotOrigin.h"
#include "game/combat/damage/DamageTypes.h"

namespace Game {
class FightSkillMagic;
class SchoolBulletBase;
struct BombingBaseInfo;
struct BulletBaseInfo;
struct FightSkillBaseInfo;

// One cast on its way through a SkillCaster.
struct Cast {
    std::shared_ptr<FightSkillMagic> skill;
    std::shared_ptr<DamageCompent> target; // may be null
    std::optional<Engine::Vec3> targetPos;
    ShotOrigin origin;
};

// Casts a unit's skills: checks them, does what their type says, and reports them. Sub-skills and bombs wait here for
// their time.
class SkillCaster {
  public:
    enum class Moment { Cast, Hit };
    enum class EraseShape { Sector = 1, Strip };

    explicit SkillCaster(DamageCompent& unit) : unit(unit) {}

    // ---- SkillCaster.cpp

    void Run(const Cast& cast, bool ignoreCooldown);
    // Casts the sub-skills and bombs that are due.
    void Step();
    // Drops the waiting casts of skills that have this attribute.
    void DropWaitingWith(int magicId);
    // Shakes and blurs the camera if the skill does so at this moment.
    void ShowCameraEffects(const FightSkillBaseInfo& row, Moment moment) const;
    void Summon(const FightSkillMagic& skill, std::uint16_t targetIndex, Engine::Vec3 position,
                std::uint16_t summonIndex);

    // ---- BulletCast.cpp

    // Returns false while the unit has placed as many bullets as the skill allows.
    bool HasRoomForBullets(const FightSkillMagic& skill) const;
    // With a chance in thousandths, sends the enemies' bullets in front of the unit away. The sizes are a sector's
    // metres and degrees, or a strip's length and width.
    void TryEraseLineBullet(int chance, EraseShape shape, float firstSize, float secondSize);
    // Holds the enemies' bullets around the unit.
    void FrozenBullet(float range, float seconds) const;

    float mineBonus = 0; // added to the damage rate of what is cast

  private:
    // A sub-skill or a bomb.
    struct WaitingCast {
        int ticksLeft = 0;
        int skillId = 0;
        std::shared_ptr<FightSkillMagic> parent; // gives the level
        std::weak_ptr<DamageCompent> target;
        std::optional<Engine::Vec3> targetPos;
    };

    bool MayCast(const FightSkillMagic& skill) const;
    bool StartCooldown(const FightSkillMagic& skill);
    bool IsFirstOfSquadDash();
    // Returns where the cast's shots or range attack started; nothing for other skills.
    std::optional<ShotPose> Dispatch(const Cast& cast);
    void CastState(const Cast& cast);
    void CastSummon(const Cast& cast);
    void CastBlink(const Cast& cast) const;
    void QueueSubSkills(const Cast& cast);
    void Announce(const FightSkillMagic& skill) const;

    std::optional<ShotPose> CastBullets(const Cast& cast); // BulletCast.cpp
    ShotPose CastOneBullet(const Cast& cast, const std::shared_ptr<BulletBaseInfo>& row, float angle);
    void StartBullet(SchoolBulletBase& bullet, const Cast& cast, float angle) const;
    void LimitBullets(const BulletBaseInfo& row, int newestKey, int limit);
    std::optional<ShotPose> CastRange(const Cast& cast); // RangeCast.cpp
    void CastBombing(const Cast& cast);                  // Bombing.cpp

    DamageCompent& unit;
    std::vector<WaitingCast> waiting;
    Engine::OrderedMap<int, std::vector<int>> DicBullets; // registry keys of live bullets by row, the oldest first
    std::optional<float> lastDashTime;
    int depth = 0; // casts of this unit that are running inside each other
};
} // namespace Game
