/*
 * Turns a camera's pose and lens into matrices, and those into screen positions and rays. The view
 * volume, WorldToScreen and ScreenToWorld all start from WorldToCamera and Projection, so a matrix
 * set by hand reaches them all. Rendering is handed to Drawing::Draw.
 */
#include "engine/render/Camera.h"
#include "engine/reflect/Register.h"
#include "engine/render/Drawing.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"

namespace Engine {
REGISTER(Camera)

Ref<Camera> Camera::current;
bool Camera::invertsCulling = false;

Ref<Camera> Camera::Main() {
    Ref<Camera> main;
    ForEachActive([&](Camera& camera) {
        if (!main && camera.Object()->Tag() == "MainCamera") main = camera;
    });
    return main;
}

int Camera::All(std::vector<Ref<Camera>>& into) {
    into.clear();
    ForEachActive([&](Camera& camera) { into.push_back(camera); });
    // Cameras of equal depth keep the order in which ForEachActive gave them.
    std::ranges::stable_sort(into, {}, [](const Ref<Camera>& camera) { return camera->depth; });
    return static_cast<int>(into.size());
}

int Camera::Width() const { return target ? target->Width() : Screen::Width(); }

int Camera::Height() const { return target ? target->Height() : Screen::Height(); }

float Camera::Aspect() const {
    return aspect > 0 ? aspect : static_cast<float>(Width()) / static_cast<float>(std::max(Height(), 1));
}

float Camera::ViewAngle() const {
    if (aspect > 0 || Aspect() >= fullAspect) return fieldOfView;
    // Keeps the width seen at fullAspect and solves for the height. With fieldOfView 60,
    // fullAspect 2 and a square target, Tan(30°) * 2 = 1.155 is half the width at distance 1; its
    // angle of 49.1° doubles to 98.2°.
    return 2 * Atan2(Tan(fieldOfView / 2 * Degree) * fullAspect, Aspect()) / Degree;
}

static constexpr Matrix FlipZ{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1}};

Matrix Camera::WorldToCamera() const {
    if (worldToCamera) return *worldToCamera;
    Rotation back = Object()->Rotation().Inverse();
    // The inverse of the pose, without scale. From (1, 2, -10), unturned, the point (1, 2, 0)
    // becomes (0, 0, 10), which FlipZ makes (0, 0, -10).
    return FlipZ * Matrix::Pose(back * Object()->Position() * -1.0f, back);
}

Matrix Camera::Projection() const {
    if (projection) return *projection;
    float width = halfHeight * Aspect();
    // The lens matrices want z to grow forwards, so FlipZ undoes the flip in WorldToCamera. A
    // projection set by hand skips this and must take -z as forwards.
    return (isParallel ? Matrix::Orthographic(-width, width, -halfHeight, halfHeight, near, far)
                       : Matrix::Perspective(ViewAngle(), Aspect(), near, far)) *
           FlipZ;
}

ViewVolume Camera::View() const { return ViewVolumeOf(Projection() * WorldToCamera()); }

Vec3 Camera::WorldToScreen(Vec3 point) const {
    Vec3 seen = WorldToCamera().Point(point), place = Projection().ProjectedPoint(seen);
    return {(place.x + 1) / 2 * float(Width()), (place.y + 1) / 2 * float(Height()), -seen.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    // Where the projection puts x and y at this depth, solved for them.
    Matrix p = Projection();
    float z = -point.z, across = point.x / float(Width()) * 2 - 1, up = point.y / float(Height()) * 2 - 1;
    float w = p(3, 2) * z + p(3, 3);
    // Multiplying out the division by the projected w leaves a * x + b * y = c, and likewise d * x
    // + e * y = f; both are solved by determinants.
    float a = p(0, 0) - across * p(3, 0), b = p(0, 1) - across * p(3, 1), c = across * w - p(0, 2) * z - p(0, 3);
    float d = p(1, 0) - up * p(3, 0), e = p(1, 1) - up * p(3, 1), f = up * w - p(1, 2) * z - p(1, 3);
    float whole = a * e - b * d;
    return WorldToCamera().Inverse().Point({(c * e - b * f) / whole, (a * f - c * d) / whole, z});
}

Ray Camera::ScreenToRay(Vec2 point) const {
    Vec3 start = ScreenToWorld({point.x, point.y, near}), next = ScreenToWorld({point.x, point.y, near + 1});
    return {start, (next - start).Normalized()};
}

void Camera::Render() { Render({}); }

void Camera::Render(const Ref<Shader>& replacement, const std::string& tag) {
    if (!App::IsServer()) Drawing::Draw(*this, {replacement, tag, invertsCulling}, true);
}

// What it has drawn for a texture stays there.
void Camera::Disabled() {
    // A painting that was put off does nothing once its camera is gone, so Pixels has it done now.
    if (target && !App::IsServer()) target->Pixels();
}
} // namespace Engine
