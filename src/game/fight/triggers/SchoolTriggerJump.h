#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <vector>

class SchoolPlayerController;

// A jump pad of online fights. The room server launches the girl who steps on it and tells the clients, on which her
// whole squad jumps. Offline it does nothing.
class SchoolTriggerJump : public Engine::Component {
  public:
    static constexpr int MaxPads = 5; // in one level

    int Id = 0;          // below MaxPads; clients find the pad by it
    float CDTime = 5;    // seconds of cool-down after a jump
    float NowCDTime = 5; // what is left of it
    Engine::Vec3 LandPos;
    float Gravity = -10;
    float AllJumpTime = 2; // seconds

    // Returns the velocity that takes a body from `from` to `to` in `seconds`, which must be above 0. The server and
    // the clients both jump by it.
    static Engine::Vec3 LaunchVelocity(Engine::Vec3 from, Engine::Vec3 to, float seconds, float gravity);
    // On a client: hides the "ready" effect of a pad for its cool-down, or shows it again.
    static void ShowCDEff(int Id, bool IsInCD);

    void Started() override;
    void PhysicsStep() override;
    void ContactBegan(Engine::Collider& other) override;

  private:
    struct JumpInfo {
        Engine::Ref<SchoolPlayerController> playerController;
        Engine::Vec3 velocity;
        bool jumpEnd = false;
    };

    void Launch(SchoolPlayerController& girl);
    void UpdateJumpInfo(JumpInfo& info) const;

    Engine::Ref<Engine::SceneObject> CanJumpEff;
    std::vector<JumpInfo> JumpList;

    DESCRIBE(SchoolTriggerJump, (Engine::Component), Id, CDTime, NowCDTime, LandPos, Gravity, AllJumpTime, ShowCDEff)
};
