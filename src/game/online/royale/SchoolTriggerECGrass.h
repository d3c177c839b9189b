#pragma once
#include "engine/scene/Component.h"

class SchoolPlayerController;

namespace Online {
// A patch of grass, in which a girl hides from those outside. Its object has a trigger collider.
class SchoolTriggerECGrass : public Engine::Component {
  public:
    // Shows or hides a living girl for the local player. One whose squad is firing is always shown.
    static void ChangePlayerRender(SchoolPlayerController& unit, bool canSee);
    static void EnableShadowSimple(SchoolPlayerController& unit, bool isEnable);
    // Gives a living girl the see-through material of the grass, or her own back.
    static void ChangeMat(SchoolPlayerController& unit, bool isInGrass);

    int GrassId() const;
    void ChangePlayerState(SchoolPlayerController& unit, bool isIn) const;

    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    DESCRIBE(SchoolTriggerECGrass, (Engine::Component))

  private:
    static void ChangeGrassState(SchoolPlayerController& unit);
};
} // namespace Online
