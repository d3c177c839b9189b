/*
 * Answers questions about the walkable ground by passing them to the one NavigationWorld. A path
 * or line query first snaps its start to a placed mesh, then asks the ground it landed on, so its
 * result depends on that first step. Placed meshes are known to callers by id alone and looked up
 * anew on each call, so a handle whose mesh is gone simply finds nothing.
 */
#include "engine/navigation/Navigation.h"
#include "engine/navigation/World.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Navigation, NavigationPath, NavigationPoint, StraightWay, NavigationTriangles, PlacedMesh)

static NavigationWorld& World() { return NavigationWorld::Get(); }

static NavigationWorld::Placed* Find(int id) {
    auto found = std::ranges::find(World().meshes, id, &NavigationWorld::Placed::id);
    return found == World().meshes.end() ? nullptr : &*found;
}

bool PlacedMesh::IsValid() const { return Find(id) != nullptr; }

void PlacedMesh::SetOwner(const Ref<Object>& owner) {
    if (auto* placed = Find(id)) {
        placed->owner = owner;
        placed->owned = static_cast<bool>(owner);
    }
}

Ref<Object> PlacedMesh::Owner() const {
    auto* placed = Find(id);
    return placed ? placed->owner : nullptr;
}

void PlacedMesh::Remove() {
    World().Remove(id);
    id = 0;
}

PlacedMesh Navigation::AddMesh(const Ref<NavigationMesh>& mesh, Vec3 position, Rotation rotation) {
    static int lastId = 0;
    PlacedMesh placed;
    // A mesh without a field gives a handle with id 0. Ids start at 1, so that handle is invalid
    // from the start.
    if (!mesh->Field()) return placed;
    World().Add({lastId + 1, std::make_shared<Ground>(mesh->Field(), position, rotation), mesh, {}, false});
    placed.id = ++lastId;
    return placed;
}

int Navigation::AreaOf(std::string_view name) {
    // Names of placed meshes come before the usual ones, so a mesh can give "Cafe" another number.
    // If several meshes name it, the first in the list wins.
    for (const auto& placed : World().meshes)
        if (placed.mesh)
            for (const auto& own : placed.mesh->Source().names)
                if (own.name == name) return own.area;
    static constexpr std::pair<std::string_view, int> usual[] = {
        {"Walkable", 0}, {"Fly_Monster", 3}, {"Auto", 4}, {"NewDorm", 5}, {"OldDorm", 6}, {"Cafe", 7}, {"Rest", 8}};
    for (auto [known, area] : usual)
        if (known == name) return area;
    return -1;
}

NavigationTriangles Navigation::Triangles() {
    NavigationTriangles all;
    for (const auto& placed : World().meshes) placed.ground->AddTriangles(all);
    return all;
}

static NavigationPoint PointAt(const NavigationWorld::Place& place) {
    if (!place) return {};
    return {place.Point(), 1u << place.ground->AreaOf(place.spot.poly)};
}

NavigationPoint Navigation::Nearest(Vec3 point, float radius, std::uint32_t mask) {
    return radius > 0 ? PointAt(World().Nearest(point, {radius, radius}, mask)) : NavigationPoint();
}

NavigationPoint Navigation::NearestEdge(Vec3 point, std::uint32_t mask) {
    auto place = World().Nearest(point, {30, 30}, mask);
    NavigationPoint nearest = PointAt(place);
    Vec3 aside = nearest.point - point;
    // Height is ignored here. The limit is a squared length: 1e-6 means one millimetre aside.
    if (!place || aside.x * aside.x + aside.z * aside.z > 1e-6f) return nearest; // beside the mesh it is an edge point
    auto edge = place.ground->NearestEdge(place.spot, mask);
    return edge ? NavigationPoint{*edge, nearest.area} : NavigationPoint();
}

StraightWay Navigation::Straight(Vec3 from, Vec3 to, std::uint32_t mask) {
    auto place = World().Nearest(from, PathEnds, mask);
    return place ? place.ground->Straight(place.spot, to, mask) : StraightWay{true, from};
}

PathState Navigation::FindPath(Vec3 from, Vec3 to, std::uint32_t mask, NavigationPath& path) {
    path.Clear();
    auto place = World().Nearest(from, PathEnds, mask);
    // The start may be empty here. The ground is only touched below when the state isn't None, so
    // Find has to give None for an empty start.
    const auto& way = World().Find(place, to, PathEnds, mask);
    path.state = way.state;
    if (way.state != PathState::None) place.ground->Corners(place.spot.point, way.end, way.polygons, path.corners);
    return path.state;
}
} // namespace Engine
