/*
 * Turns scene components into what the navigation world works with: boxes, triangles, links and
 * placed meshes. Obstacles and links enter themselves in the world's lists while enabled and leave
 * them when disabled; the world then reads them frame by frame and calls Refresh on an obstacle
 * before it looks at its shape and whether it cuts. A surface places the mesh it was given or else
 * one built from the solid colliders below its object. Colliders become shapes in world space,
 * each with the number of its area.
 */
#include "engine/navigation/NavigationObstacle.h"
#include "engine/Error.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/World.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/TriangleSource.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include <algorithm>
#include <cmath>

namespace Engine {
REGISTER(NavigationObstacle, NavigationLink, NavigationSurface, NavigationArea)
using Block = NavigationSource::Block;

// A negative scale mirrors an object but doesn't shrink it, so sizes are taken without their sign:
// a size of 2 at scale -3 is 6 metres.
static Vec3 Absolute(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

static Block BlockOf(const SceneObject& object, Vec3 center, Vec3 size, int area = 0) {
    constexpr float MaxMetres = 1e5f; // covers any mesh; with much larger numbers, the cells couldn't be counted
    const Vec3 scaled = Absolute(size * object.Scale());
    const Vec3 limited{std::min(scaled.x, MaxMetres), std::min(scaled.y, MaxMetres), std::min(scaled.z, MaxMetres)};
    return {object.ToWorld(center), limited, object.Rotation(), area};
}

Block NavigationObstacle::Shape() const { return BlockOf(*Object(), center, size); }

// The shape is taken here so that the first Refresh has something to compare with. An obstacle put
// elsewhere right after it was added then counts as moved once, which doesn't keep it from
// cutting.
void NavigationObstacle::Enabled() {
    NavigationWorld::Get().obstacles.push_back(this);
    shape = Shape();
    moves = cuts = false;
}

void NavigationObstacle::Disabled() { std::erase(NavigationWorld::Get().obstacles, this); }

void NavigationObstacle::Refresh() {
    const bool movedBefore = moves;
    Block now = Shape();
    moves = now != shape;
    shape = now;
    // One that was only put elsewhere cuts there at once. One that moves frame by frame would have the mesh made anew
    // each time.
    auto agent = carving ? Object()->Get<NavigationAgent>() : nullptr;
    // It takes moves in two frames running to end the cut. Moved once: moves is true, movedBefore
    // false, so it cuts at the new place. Moved again in the next frame: both are true and the cut
    // goes, until a frame finds the shape unchanged.
    cuts = carving && !(moves && movedBefore) && !(agent && agent->IsWalking());
}

void NavigationLink::Enabled() { NavigationWorld::Get().links.push_back(this); }

void NavigationLink::Disabled() { std::erase(NavigationWorld::Get().links, this); }

// Round shapes become two crossed boxes.
static void AddRound(const SceneObject& object, Vec3 center, float radius, float height, int axis, int area,
                     std::vector<Block>& blocks) {
    Vec3 scale = Absolute(object.Scale());
    float sizes[] = {scale.x, scale.y, scale.z};
    // The larger scale across the axis counts. A radius of 0.5 at scale 1 gives boxes 0.92 wide,
    // whose corners reach 0.65 from the middle while their sides stay at 0.46.
    float width = 2 * 0.92f * std::abs(radius) * std::max(sizes[(axis + 1) % 3], sizes[(axis + 2) % 3]);
    // A shape is at least as long as it is wide. A sphere comes with height 0 and so becomes two
    // cubes.
    float length = std::max(width, std::abs(height) * sizes[axis]);
    Vec3 along = axis == 0 ? Vec3::Right : axis == 1 ? Vec3::Up : Vec3::Forward;
    Vec3 size = Vec3{width, width, width} + along * (length - width);
    for (float turn : {0.0f, 45.0f})
        blocks.push_back({object.ToWorld(center), size, object.Rotation() * Rotation::About(along, turn), area});
}

static void AddTriangles(const MeshCollider& collider, int area, std::vector<NavigationSource::Triangle>& triangles) {
    const auto* mesh = dynamic_cast<const TriangleSource*>(collider.Mesh().Get());
    if (!mesh) return;
    auto corners = mesh->Corners();
    auto indices = mesh->Triangles();
    const SceneObject& object = *collider.Object();
    Vec3 scale = object.Scale();
    // One or three negative scales turn triangles inside out, two don't: {-1, 1, 1} has a negative
    // product, {-1, -1, 1} a positive one. Swapping two corners below makes them face the right
    // way again.
    bool mirrored = scale.x * scale.y * scale.z < 0;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        auto corner = [&](std::size_t k) {
            // As an unsigned number, a negative index would be huge, so the one comparison catches
            // both ends.
            auto index = static_cast<std::size_t>(indices[i + k]);
            if (index >= corners.size()) throw Error("a mesh collider's triangles don't fit its corners");
            return object.ToWorld(corners[index]);
        };
        triangles.push_back({corner(0), corner(mirrored ? 2 : 1), corner(mirrored ? 1 : 2), area});
    }
}

static void AddCollider(const Collider& collider, int area, NavigationSource& source) {
    const SceneObject& object = *collider.Object();
    if (auto* box = dynamic_cast<const BoxCollider*>(&collider))
        source.blocks.push_back(BlockOf(object, box->Center(), box->Size(), area));
    else if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider))
        AddRound(object, sphere->Center(), sphere->Radius(), 0, 1, area, source.blocks);
    else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider))
        AddRound(object, capsule->Center(), capsule->Radius(), capsule->Height(), Clamp(capsule->Axis(), 0, 2), area,
                 source.blocks);
    else if (auto* mesh = dynamic_cast<const MeshCollider*>(&collider))
        AddTriangles(*mesh, area, source.triangles);
}

// An object without an area is 0. An unknown name is reported and its negative number passed on;
// "Blocked" is negative on purpose and so not reported.
static int AreaOf(const SceneObject& object) {
    auto area = object.Above<NavigationArea>();
    if (!area) return 0;
    int number = Navigation::AreaOf(area->area);
    if (number < 0 && area->area != "Blocked")
        Log::Error(object.Describe() + ": there is no navigation area \"" + area->area + "\"; nobody walks there.");
    return number;
}

// Colliders on bodies that aren't fixed are left out, since they could move away from the mesh.
// The source is gathered before own is touched, so an error from a collider leaves the earlier
// mesh as it was. On an inactive surface this only makes the mesh; Enabled places it later.
void NavigationSurface::Build() {
    NavigationSource source{.settings = settings};
    for (auto& collider : Object()->AllBelow<Collider>()) {
        auto body = collider->InBody();
        if (collider->IsEnabled() && !collider->IsTrigger() && (!body || body->IsFixed()))
            AddCollider(*collider, AreaOf(*collider->Object()), source);
    }
    if (!own) own = new NavigationMesh(Object()->Name());
    own->SetSource(std::move(source));
    if (IsActive()) Place();
}

void NavigationSurface::Place() {
    placed.Remove();
    // Colliders are measured in the world, so their mesh stays where they stood.
    if (mesh)
        placed = Navigation::AddMesh(mesh, Object()->Position(), Object()->Rotation());
    else if (own)
        placed = Navigation::AddMesh(own);
}

// Enabling again places the mesh made earlier. Colliders that changed meanwhile count only after
// another Build.
void NavigationSurface::Enabled() {
    if (!mesh && !own)
        Build();
    else
        Place();
}

void NavigationSurface::Disabled() { placed.Remove(); }

// Only the mesh made here is destroyed; the one in mesh was given from outside and may be in use
// elsewhere.
void NavigationSurface::Destroyed() {
    if (own) Scene::DestroyNow(own);
}
} // namespace Engine
