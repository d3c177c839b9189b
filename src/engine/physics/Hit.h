#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"

namespace Engine {
class Collider;

struct Hit {
    Vec3 point, normal; // on the surface that was hit
    float distance = 0;
    Ref<Engine::Collider> collider; // leads to its object and body

    explicit operator bool() const { return static_cast<bool>(collider); }
    DESCRIBE(Hit, (), point, normal, distance, collider)
};
} // namespace Engine
