#pragma once
#include "engine/math/Rotation.h"
#include <functional>
#include <memory>
#include <optional>
#include <span>

namespace Game {
class DamageCompent;

// How one bullet homes, and on what.
struct HomingBulletInfo {
    // Reads a row's HomingParams for a bullet that starts now: delay, range, weight, random flag, and optionally
    // speed, fixed-point mode and random range. Returns nothing for fewer than four values.
    static std::optional<HomingBulletInfo> FromRow(std::span<const float> params);

    enum class Pick : bool { Nearest, Any };
    using Filter = std::function<bool(const DamageCompent&)>;

    // Returns a unit in range that the skill may affect, that can be aimed at and that passes the filter; or null.
    std::shared_ptr<DamageCompent> FindTarget(DamageCompent& launcher, Engine::Vec3 position, int skillId, Pick pick,
                                              const Filter& accepts = {}) const;
    bool HasBegun() const;
    bool HasLivingTarget() const;
    // Homes on `target`, which may be null, from now on. In fixed-point mode the aim point is fixed here.
    void SetTarget(const std::shared_ptr<DamageCompent>& target);
    // Returns the aim point: the fixed one, or the centre of the target's body.
    Engine::Vec3 CurrTargetPosition() const;
    // Returns the new facing of a bullet whose aim point lies at `toAim`. The turn tightens with each call.
    Engine::Vec3 Steer(Engine::Vec3 forward, Engine::Vec3 toAim, float deltaTime);

    float SpeedOr(float moveSpeed) const { return homingSpeed > 0 ? homingSpeed : moveSpeed; }

    float homingTime = 0;           // when homing begins, on the game clock
    float homingRange = 0;          // metres within which targets are found
    float homingWeight = 0;         // how fast it turns; negative turns at once
    float homingSpeed = -1;         // metres a second; the bullet's own speed unless above 0
    bool homingRandom = false;      // picks any target, and wanders while it has none
    bool prefersCastTarget = false; // starts with the target of the cast
    bool isHomingPosition = false;  // aims at where the target stood when it was picked
    bool isKeepMove = false;        // flies on after it has arrived
    float randomRange = 0;          // metres by which a fixed aim point is scattered

    std::weak_ptr<DamageCompent> homingTarget;
    Engine::Vec3 homingPosition;
    bool isArrive = false;
    float nextRandomTime = 0;   // when the wander takes a new turn
    Engine::Rotation randomQua; // the wander's turn in each frame
};
} // namespace Game
