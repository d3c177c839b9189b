/*
 * Each frame, casts a ray from the object along the light to the road and projects a square onto
 * the ground it hits. The corners stay in the component, which only marks a manager as dirty; the
 * manager reads them when it rebuilds its mesh. When a unit's projection fails, its corners are
 * cleared through FastShadowManager under the unit's index. A guide registers itself with
 * FastGuideManager instead, and also projects the markers that an event handed it earlier. The
 * guide flag is read in Created and Enabled, so it must be set before the component is enabled.
 */
#include "game/effects/shadows/FastShadowComponent.h"
#include "core/Logger.h"
#include "core/events/Events.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/shadows/FastGuideManager.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/LevelGuider.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::Events;
using Quad = FastShadowComponent::Quad;

namespace {
constexpr Vec3 Lift{0, 0.01f, 0};      // keeps the square clear of the ground
constexpr float GroundBackOff = 0.05f; // metres by which the plane is moved towards the light
constexpr float MaxSlopeDegrees = 70;
constexpr float CompassScale = 3; // of the square
constexpr float RingScale = 2.7f;
constexpr float MarkerScale = 0.7f;
constexpr int GuideId = -1;

// With the centre at the origin, forward +z, right +x and a half side of 0.7, the corners are
// (-0.7, 0, 0.7), (0.7, 0, 0.7), (0.7, 0, -0.7) and (-0.7, 0, -0.7).
Quad SquareAround(Vec3 centre, Vec3 forward, Vec3 right, float halfSide) {
    return {centre + (forward - right) * halfSide, centre + (forward + right) * halfSide,
            centre + (right - forward) * halfSide, centre - (forward + right) * halfSide};
}

// A shadow on a wall would be endless, so the steepest ground counts as a slope of 45 degrees.
Vec3 Flattened(Vec3 normal) {
    if (Angle(normal, Vec3::Up) <= MaxSlopeDegrees) return normal;
    // Making y as long as the horizontal part gives the 45 degrees: a wall's normal (1, 0, 0)
    // becomes (1, 1, 0), then about (0.71, 0.71, 0).
    normal.y = std::sqrt(normal.x * normal.x + normal.z * normal.z);
    return normal.Normalized();
}
} // namespace

void FastShadowComponent::Created() {
    using Quality = Game::GameQualityManager;
    // The same two settings make FastShadowManager::Manager() return null, so a unit's square
    // would have nobody to draw it.
    if (!m_isGuideType && (Quality::_RealShadow || Quality::_RealReflection)) SetEnabled(false);
}

void FastShadowComponent::Enabled() {
    if (m_isGuideType)
        Events::Register(Events::Type::OnUpdateFbGuideEnemy, {this, &FastShadowComponent::OnUpdateGuiderEnemy});
    // An empty list makes smr() collect the renderers afresh.
    arrMesh.clear();
}

// A figure is its skinned meshes, or its rigid ones where it has none.
void FastShadowComponent::CollectRenderers() {
    // Inactive objects are included because smr() doesn't collect again when a part is merely
    // switched on; it picks the visible ones at each call.
    const auto skinned = Object()->AllBelow<SkinnedMeshRenderer>(Include::Inactive);
    const auto rigid = Object()->AllBelow<MeshRenderer>(Include::Inactive);
    if (skinned.empty())
        arrMesh.assign(rigid.begin(), rigid.end());
    else
        arrMesh.assign(skinned.begin(), skinned.end());
}

void FastShadowComponent::Disabled() {
    if (!m_isGuideType) return;
    Events::Remove(Events::Type::OnUpdateFbGuideEnemy, {this, &FastShadowComponent::OnUpdateGuiderEnemy});
    if (const auto guides = FastGuideManager::_manager) guides->m_isDirty = true;
}

// Only the first renderer is checked to notice a changed model: the list is stale once that one is
// destroyed or no longer at or below this object.
Ref<Renderer> FastShadowComponent::smr() {
    // A pooled unit gets a new model for each life.
    if (arrMesh.empty() || !arrMesh.front() || !Object()->IsOrIsAbove(arrMesh.front()->Object())) CollectRenderers();
    const auto found =
        std::ranges::find_if(arrMesh, [](const auto& renderer) { return renderer && renderer->IsVisible(); });
    return found == arrMesh.end() ? nullptr : *found;
}

void FastShadowComponent::LateFrame() {
    if (Online::FightConfig::IsServer() || IsDisable) return;
    if (!m_isGuideType && !smr()) {
        // The flag starts as true and is swapped here, so the square is cleared once when the unit
        // goes out of sight and not again in each later frame.
        if (std::exchange(isVisible, false)) Hide();
        return;
    }
    // Set when the shadow is deleted from FastShadowManager, which stops the projection until it
    // is added again.
    if (!m_isGuideType && m_isNull) return;

    isVisible = true;
    if (!CalculateShadowGeometry()) {
        const auto unit = Object()->Get<SchoolBaseController>();
        if (!unit || !unit->HasDamageCom()) return;
        // Hide() finds the shadow by this index, so it is refreshed from the controller first.
        npcIndex = unit->Index();
        Hide();
    } else if (m_isGuideType) {
        FastGuideManager::Manager()->m_isDirty = true;
    } else if (const auto manager = FastShadowManager::Manager()) {
        manager->m_isDirty = true;
    }
}

void FastShadowComponent::Hide() {
    if (const auto manager = FastShadowManager::Manager()) manager->HideShadowSimple(npcIndex);
}

void FastShadowComponent::ClearGuide() {
    corners_guide_compass = {};
    corners_guide_compass_ext = {};
    corners_guide_enemy = {};
}

void FastShadowComponent::OnUpdateGuiderEnemy(Argument list, Argument friends, Argument, Argument) {
    const auto& objects = list.As<std::shared_ptr<Game::GuideMarkers>>()->all;
    // Switched-off markers still use up one of the six places. With eight markers, the sixth
    // switched off and two friends, five are kept and the enemy count is 5 - 2 = 3. The poses are
    // copied here and projected later, in ProjectAlong.
    enemyShowNum = 0;
    for (const Ref<SceneObject>& marker : objects | std::views::take(MaxMarkers))
        if (marker && marker->IsSwitchedOn())
            markers[enemyShowNum++] = {marker->Position(), marker->Forward(), marker->Right()};
    corners_guide_enemy_count = enemyShowNum - (friends ? friends.As<int>() : 0);
}

Ref<SceneObject> FastShadowComponent::SearchHierarchyForTransform(const Ref<SceneObject>& current,
                                                                  std::string_view name) {
    return Game::Utils::FindNameAllChild(current, name, /*includeInactive=*/true);
}

std::optional<Vec3> FastShadowComponent::LightDirection() {
    if (useLightSource && !lightSource) {
        Game::Logger::Warn("No light source object given using light direction vector.");
        // Falls back to lightDirection for good, so the warning isn't repeated in each frame.
        useLightSource = false;
    }
    if (useLightSource) {
        const Vec3 way = Object()->Position() - lightSource->Position();
        // An object exactly at the source gives no direction to normalise, and the projection
        // fails.
        return way == Vec3{} ? std::nullopt : std::optional(way.Normalized());
    }

    if (lightDirection == Vec3{}) {
        Game::Logger::Warn("Light Direction vector cannot be zero. assuming -y.");
        lightDirection = -Vec3::Up;
    }
    return lightDirection.Normalized();
}

bool FastShadowComponent::IsCulled(const Box& box) const {
    // A null camera means that nothing is culled. That is also the case without
    // isPerspectiveProjection, even if doVisibilityCulling is set.
    const Ref<Camera> camera = doVisibilityCulling && isPerspectiveProjection ? Camera::Main() : nullptr;
    return camera && !box.IsIn(camera->View());
}

bool FastShadowComponent::CalculateShadowGeometry() {
    const auto manager = FastShadowManager::_manager;
    // With ten or more shadows at the last rebuild, an unregistered one saves itself the ray. It
    // reports success, since false would make LateFrame try to hide it.
    if (!m_isGuideType && manager && manager->IsFull() && !manager->Contain(*this)) return true;

    const std::optional<Vec3> light = LightDirection();
    if (!light || maxProjectionDistance <= 0) return false;
    // The ray starts a metre above the object, so that ground level with its position is still
    // hit. That metre counts in hit.distance.
    const Hit hit =
        Physics::Ray(Object()->Position() + Vec3::Up, *light, maxProjectionDistance, Game::LayerMasks::Road);
    if (!hit || IsCulled({hit.point, Vec3::One * 2 * girth})) return false;

    // With a range of 100 and no hover height, a unit standing on the ground gets 1 - 1 / 100 =
    // 0.99, and a hit at 50 metres gives 0.5. A hover height above the distance gives more than 1,
    // hence the clamp.
    const float fade = 1 - (hit.distance - shadowHoverHeight) / maxProjectionDistance;
    if (fade < 0) return false;
    color.a = Clamp01(fade);

    normal = Flattened(hit.normal);
    // With light straight down on flat ground at y = 0, the plane lies at 0.05, and Lift brings
    // the square of ProjectAlong to 0.06.
    const Plane ground = Plane::Through(hit.point - *light * GroundBackOff, normal);
    const bool isUsable = useLightSource && isPerspectiveProjection ? ProjectFromLightSource(ground, hit.point)
                                                                    : ProjectAlong(ground, *light);
    // A guide is registered here, at each usable projection; a unit's shadow is registered from
    // outside, through FastShadowManager::AddShadowSimple.
    if (isUsable && m_isGuideType) FastGuideManager::Manager()->AddGuideSimple(GuideId, *this);
    return isUsable;
}

// Sends a ray from the source through each corner, so the square grows with the distance: a source
// 10 metres up and an object at 5 metres give about twice the size. On failure some corners may
// already be overwritten. The guide's compass and markers are filled only by ProjectAlong.
bool FastShadowComponent::ProjectFromLightSource(const Plane& ground, Vec3 hitPoint) {
    const Vec3 source = lightSource->Position();
    Box extent{hitPoint, {}};
    corners = SquareAround(Object()->Position(), Object()->Forward(), Object()->Right(), girth);
    for (Vec3& corner : corners) {
        const Ray ray{source, (corner - source).Normalized()};
        float distance = 0;
        if (!ground.Meets(ray, distance)) return false;
        corner = ray.At(distance);
        // The box grows from the hit point to hold all four corners, because the stretched square
        // can reach into view where the first, smaller box couldn't tell.
        extent = extent.Including({corner, {}});
    }
    return !IsCulled(extent);
}

bool FastShadowComponent::ProjectAlong(const Plane& ground, Vec3 light) {
    // Light that runs along the ground never meets the plane.
    if (Dot(ground.normal, light) == 0) return false;
    const auto project = [&](Vec3 point) {
        float distance = 0;
        // The result is ignored on purpose: the corners of a unit on the ground lie behind the
        // raised plane, and only the distance is needed to move them onto it.
        ground.Meets({point, light}, distance);
        return point + light * distance + Lift;
    };
    const auto projectSquare = [&](Vec3 forward, Vec3 right, float halfSide) {
        Quad square = SquareAround(Object()->Position(), forward, right, halfSide);
        for (Vec3& corner : square) corner = project(corner);
        return square;
    };

    corners = projectSquare(Object()->Forward(), Object()->Right(), girth);
    if (!m_isGuideType) return true;

    // The ring's corners lie towards -x, +z, +x and -z.
    const Rotation diagonal = Rotation::FromAngles({0, -45, 0});
    corners_guide_compass = projectSquare(Object()->Forward(), Object()->Right(), girth * CompassScale);
    // The ring is turned by world axes. With a girth of 0.7 its half side is 1.89, so its corners
    // lie about 2.67 metres from the centre.
    corners_guide_compass_ext = projectSquare(diagonal * Vec3::Forward, diagonal * Vec3::Right, girth * RingScale);
    // Cleared first, so that places beyond enemyShowNum don't keep squares of markers that are
    // gone.
    corners_guide_enemy = {};
    for (int i = 0; i < enemyShowNum; ++i) {
        const Marker& marker = markers[i];
        // Only the marker's centre is projected; the square keeps the marker's own axes. The
        // second Lift puts it above the compass and the ring.
        corners_guide_enemy[i] =
            SquareAround(project(marker.position) + Lift, marker.forward, marker.right, girth * MarkerScale);
    }
    return true;
}

// These names are what scripts can reach, such as corners_guide_enemy_count. The results are
// read-only and not saved, since the next projection overwrites them.
template <class Reader>
void FastShadowComponent::DescribeMembers(Reader& d) {
    MEMBERS(FastShadowComponent, maxProjectionDistance, girth, shadowHoverHeight, useLightSource, lightSource,
            lightDirection, isPerspectiveProjection, doVisibilityCulling, uvs, m_isGuideType, CalculateShadowGeometry,
            ClearShadow, ClearGuide, SearchHierarchyForTransform)
    d.Member("corners", &FastShadowComponent::corners, ReadOnly, NotSaved);
    d.Member("corners_guide_compass", &FastShadowComponent::corners_guide_compass, ReadOnly, NotSaved);
    d.Member("corners_guide_compass_ext", &FastShadowComponent::corners_guide_compass_ext, ReadOnly, NotSaved);
    d.Member("corners_guide_enemy_count", &FastShadowComponent::corners_guide_enemy_count, ReadOnly, NotSaved);
    d.Property("smr", &FastShadowComponent::smr);
    d.Member("color", &FastShadowComponent::color, ReadOnly, NotSaved);
    d.Member("normal", &FastShadowComponent::normal, ReadOnly, NotSaved);
}

REGISTER(FastShadowComponent)
