/*
 * Stateless helpers for the decoration editors: they change the children or materials of scene
 * objects, compute with angles and cell ranges, and write tagged log lines. The functions for
 * scripts at the end take a fixed six values and leave it to TaggedLog to drop the unused ones.
 */
#include "features/cafe/grid/RoomDiyTools.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/utils/Utils.h"

REGISTER(Game::RoomDiyTools)

namespace Game {
using Engine::Rect, Engine::Vec2;

namespace {
float ToRadians(float degrees) { return degrees / 180 * Engine::Pi; }
} // namespace

void RoomDiyTools::SetChildTag(const ObjectPtr& object, const std::string& tag) {
    for (const ObjectPtr& child : object->Children()) child->SetTag(tag);
}

void RoomDiyTools::SetChildName(const ObjectPtr& object, const std::string& name) {
    for (const ObjectPtr& child : object->Children())
        if (!child->Name().starts_with("action_point")) child->SetName(name);
}

void RoomDiyTools::SetChildLayer(const ObjectPtr& object, int layer) { Utils::setLayer(object, layer); }

// For example, (3, 2) turned about (2, 2) by 90 degrees has the arm (1, 0), sine 1 and cosine 0,
// and so lands on (2, 3).
Vec2 RoomDiyTools::GetRotatedPoint(Vec2 point, Vec2 center, float angle) {
    const float sine = Engine::Sin(ToRadians(angle)), cosine = Engine::Cos(ToRadians(angle));
    const Vec2 arm = point - center;
    return {center.x + arm.x * cosine - arm.y * sine, center.y + arm.y * cosine + arm.x * sine};
}

// The turn is computed in floats, and the result becomes an SVector2 only at the end, so the
// centre may lie between cells.
SVector2 RoomDiyTools::GetRotatedPoint(SVector2 point, Vec2 center, float angle) {
    const Vec2 exact{static_cast<float>(point.x), static_cast<float>(point.y)};
    return SVector2(GetRotatedPoint(exact, center, angle));
}

// Equality counts, because the maxima belong to the ranges: 0 to 2 and 2 to 4 share cell 2,
// whereas 0 to 1 and 2 to 3 share none.
bool RoomDiyTools::RectOverlaps(const Rect& a, const Rect& b) {
    return a.XMax() >= b.xMin && a.xMin <= b.XMax() && a.YMax() >= b.yMin && a.yMin <= b.YMax();
}

bool RoomDiyTools::RectOverlaps(const Rect& a, int xMin, int yMin, int xMax, int yMax) {
    return a.XMax() >= xMin && a.xMin <= xMax && a.YMax() >= yMin && a.yMin <= yMax;
}

void RoomDiyTools::AddRenderQueue(const ObjectPtr& object, int add) {
    const auto renderer = object->Get<Engine::MeshRenderer>();
    if (!renderer) return;
    // Slots without a material are skipped. The value is added to the present queue, so calling
    // this with 5 and then with -5 restores the order.
    for (const Engine::Ref<Engine::Material>& material : renderer->OwnMaterials())
        if (material) material->SetQueue(material->Queue() + add);
}

Engine::Tween RoomDiyTools::DOPunchScale(const ObjectPtr& object) {
    constexpr float Amount = 0.15f, Seconds = 0.25f;
    object->SetLocalScale(Engine::Vec3::One);
    return Engine::Tween::PunchScale(object, {Amount, Amount, Amount}, Seconds, /*vibrations=*/2);
}

Vec2 RoomDiyTools::GetEllipsePos(float a, float b, float angle) {
    const float sine = Engine::Sin(ToRadians(angle)), cosine = Engine::Cos(ToRadians(angle));
    // This is the distance from the origin in the direction of the angle. With a = 4, b = 2 and 90
    // degrees it is 8 / 4 = 2, which gives the point (0, 2). Neither half axis may be 0.
    const float radius = a * b / Engine::Sqrt(a * a * sine * sine + b * b * cosine * cosine);
    return {radius * cosine, radius * sine};
}

Engine::Ref<Engine::Collider> RoomDiyTools::GetCollider(const ObjectPtr& object) {
    return object ? object->Below<Engine::Collider>(Engine::Include::Inactive) : nullptr;
}

void RoomDiyTools::PrintFromScript(V a, V b, V c, V d, V e, V f) {
    if (isDebugging) Engine::Log::Info(TaggedLog::LineOf(Tag, std::vector{a, b, c, d, e, f}));
}

void RoomDiyTools::WarnFromScript(V a, V b, V c, V d, V e, V f) {
    if (isDebugging) Engine::Log::Warning(TaggedLog::LineOf(Tag, std::vector{a, b, c, d, e, f}));
}

// Errors are written whether or not isDebugging is set.
void RoomDiyTools::ErrorFromScript(V a, V b, V c, V d, V e, V f) {
    Engine::Log::Error(TaggedLog::LineOf(Tag, std::vector{a, b, c, d, e, f}));
}
} // namespace Game
