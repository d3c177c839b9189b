/*
 * Gives the world-point lookups of BigWorldPoints bodies that are not built yet. Each hands its
 * own name to NOT_BUILT, ignores its arguments, and then returns an empty result if it has one. No
 * point data is read or stored here, so the order of calls makes no difference.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/bigmap/BigWorldPoints.h"

REGISTER(Game::BigWorldPoints)

auto Game::BigWorldPoints::GetPoint(Game::BigWorldPoints::PointType) -> std::optional<Engine::Vec3> {
    NOT_BUILT("GetPoint");
    // An empty optional, which a caller can tell apart from a real point at the origin.
    return {};
}

auto Game::BigWorldPoints::GetPoint_NoRe(Game::BigWorldPoints::PointType) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetPoint_NoRe");
    return {};
}

auto Game::BigWorldPoints::GetPointTrans(Game::BigWorldPoints::PointType) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetPointTrans");
    return {};
}

auto Game::BigWorldPoints::GetOneRandomWaitPoint(bool) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetOneRandomWaitPoint");
    return {};
}

auto Game::BigWorldPoints::GetPointTypeTransform(Game::BigWorldPoints::PointType) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetPointTypeTransform");
    return {};
}

auto Game::BigWorldPoints::GetAllPathPoints() -> std::vector<Engine::Ref<Engine::SceneObject>> {
    NOT_BUILT("GetAllPathPoints");
    // An empty vector, so a loop over the result simply runs zero times.
    return {};
}

auto Game::BigWorldPoints::GetAllCircleCenter() -> std::vector<Engine::Ref<Engine::SceneObject>> {
    NOT_BUILT("GetAllCircleCenter");
    return {};
}

// The array parameter has no name, so the caller's four points keep whatever they held before the
// call.
auto Game::BigWorldPoints::GetFourMapPoint(std::array<Engine::Vec3, 4>&) -> void { NOT_BUILT("GetFourMapPoint"); }

auto Game::BigWorldPoints::Created() -> void { NOT_BUILT("Created"); }

auto Game::BigWorldPoints::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::BigWorldPoints::FindGroup(Game::BigWorldPoints::PointType) -> Game::BigWorldPoints::Group* {
    NOT_BUILT("FindGroup");
    // This is a null pointer, so test it before use.
    return {};
}

auto Game::BigWorldPoints::GroupToDrawFrom(Game::BigWorldPoints::PointType) -> Game::BigWorldPoints::Group* {
    NOT_BUILT("GroupToDrawFrom");
    return {};
}
