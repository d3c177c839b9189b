#pragma once
#include "game/combat/bullets/SchoolBulletBase.h"

class SchoolPlayerController;

namespace Engine {
struct Hit;
}

namespace Game {
struct StateEffect;

// The instant shot of a girl's weapon. In its first frame it hits the first unit or obstacle within her auto-attack
// radius, tells her weapon where that was, and ends.
class SchoolRaycastBullet : public SchoolBulletBase {
  public:
    void Frame() override;

  private:
    void DoRaycast(SchoolPlayerController& girl);
    // Handles one collider on the way. Returns true if the shot stops there.
    bool StopsAt(const Engine::Hit& hit);
    // Returns true if the unit took the shot, even as a miss.
    bool TakeDamage(const UnitRef& sbcTarget);
    void ShowEffect(EPawnMeshMaterialType type, const UnitRef& target);
    void ShowHitObstructEffect(const Engine::Ref<Engine::Collider>& col);
    // Returns the skill's own effect row, for skills that show it in place of the bullet's hit effects.
    std::shared_ptr<StateEffect> SkillEffect() const;

    Vec3 hitPos; // of the hit being handled; zero for a collider that the shot starts in

    DESCRIBE(SchoolRaycastBullet, (SchoolBulletBase))
};
} // namespace Game
