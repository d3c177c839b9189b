#pragma once
#include "engine/math/Rotation.h"
#include <memory>
#include <optional>

class BulletStorm;

namespace Game {
struct ShotPose {
    Engine::Vec3 position;
    Engine::Rotation rotation = Engine::Rotation::Identity;
};

// Where the shots of one cast start. What isn't set follows from the launcher's sockets.
struct ShotOrigin {
    std::optional<ShotPose> pose;
    float extraAngle = 0;                           // degrees by which each bullet is turned about its up axis
    std::optional<Engine::Rotation> parentRotation; // of the bullet that sets the cast off
    std::shared_ptr<BulletStorm> pattern;           // the running pattern that the bullets belong to
    bool isReplay = false; // a client repeats a cast of the room server; range attacks take the pose, too
};
} // namespace Game
