#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <memory>

class SchoolBaseController;
class SchoolPlayerController;

namespace Game {
struct MoveBaseInfo;
}

// Carries out a girl's dash: she rushes forward for a fixed time, or until she reaches the target, and may cast a skill
// at the end.
class MoveController : public Engine::Component {
  public:
    // Does nothing if the girl is dead or dashing already. The target may be null.
    void StartMove(const std::shared_ptr<Game::MoveBaseInfo>& info, const Engine::Ref<SchoolBaseController>& pTarget);
    // Ends a running dash and casts its end skill.
    void EndMove();

    bool IsMove() const { return curInfo != nullptr; }

    // Returns the speed at `t` seconds into the dash.
    float GetSpeend(float t) const;

    // Lets all girls pass through monsters, or stops that.
    static void IgnoreLayerCollision(bool ignore);
    // Fires the level triggers between two points, which the girl passes too fast for a contact.
    static void EnabledTriggerEvent(Engine::Collider& controller, Engine::Vec3 start, Engine::Vec3 end);

    DESCRIBE(MoveController, (Engine::Component), StartMove, EndMove, IsMove, GetSpeend, IgnoreLayerCollision)

  private:
    void Created() override;
    void Frame() override;
    void Destroyed() override;
    bool IsDead() const;
    void RunMove(float deltaTime);
    float Advance(float deltaTime);

    Engine::Ref<SchoolPlayerController> playerController;
    std::shared_ptr<Game::MoveBaseInfo> curInfo; // null while idle
    Engine::Ref<SchoolBaseController> target;
    float timeLeft = 0;
    float startTime = 0; // game time
    bool isFirstStep = false;
    float openingSpeed = 0;
    float endSpeed = 0;
    int baseLayer = 0; // the object's layer before the dash
};
