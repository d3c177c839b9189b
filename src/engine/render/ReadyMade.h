#pragma once
#include "engine/scene/SceneObject.h"

namespace Engine {
class Mesh;

// Objects of size 1 with a mesh, a renderer and a collider; the capsule is 2 high.
DEFINE_ENUM(ReadyMade, int, Cube, Capsule, Sphere)
Ref<SceneObject> NewReadyMade(ReadyMade kind);
Ref<Mesh> MeshOf(ReadyMade kind); // shared by all
} // namespace Engine
