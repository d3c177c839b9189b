/*
 * Animates the look of bullets from start times noted when they are shown. SimpleBulletFeature
 * paints, spins and turns a mesh, and SimpleBulletScale sizes the object; Show resets both, so
 * that an object can serve for one shot after another. GetFadeOutTime starts the fades throughout
 * a bullet and returns the longest, and the frame callbacks then carry them out. SchoolChain works
 * apart from these and lays copies of a link between two ends.
 */
#include "game/combat/bullets/BulletVisuals.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include <unordered_map>

using Engine::Color;
using Engine::Ref;
using Engine::Rotation;
using Engine::Time;
using Engine::Vec3;

REGISTER(SimpleBulletFeature, SimpleBulletScale, Game::SchoolChain)

namespace {
constexpr int FirstBulletQueue = 3501;
constexpr float AlmostParallel = 0.999999f; // a cosine

// Gives each material of simple bullets a render queue of its own, so that bullets that look alike are drawn together.
void AssignRenderQueue(const Ref<Engine::Material>& material) {
    static std::unordered_map<int, int> renderQueueMap; // by instance id
    // Taken from the size before the insertion, so the first material gets 3501 and the second
    // 3502. For a known material try_emplace changes nothing and yields its old number.
    const int nextQueue = FirstBulletQueue + static_cast<int>(renderQueueMap.size());
    material->SetQueue(renderQueueMap.try_emplace(material.Id(), nextQueue).first->second);
}

// Returns how much of a span of time has passed, from 0 to 1. A span without length is over at once.
float SharePassed(float startTime, float seconds) {
    // For example, one second into a span of four gives 0.25. The check also avoids a division by
    // zero.
    return seconds > 0 ? Engine::Clamp01((Time::Now() - startTime) / seconds) : 1;
}
} // namespace

float SimpleBulletFeature::GetFadeOutTime(const Ref<Engine::SceneObject>& obj, bool isTimeEnd) {
    if (!obj) return 0;

    float seconds = 0;
    // The scale is looked up on the bullet's root alone, whereas the features are gathered from
    // the whole tree.
    if (const auto scale = obj->Get<SimpleBulletScale>(); scale && !isTimeEnd) {
        scale->StartFadeOut();
        seconds = std::max(seconds, scale->FadeOutTime);
    }
    return std::max(seconds, FadeOutBelow(*obj));
}

// Walks the tree itself, because a list of the features would be an allocation for every shot.
float SimpleBulletFeature::FadeOutBelow(const Engine::SceneObject& object) {
    // Cuts off the whole branch, so hidden parts neither fade nor prolong the bullet.
    if (!object.IsActive()) return 0;

    float seconds = 0;
    if (const auto feature = object.Get<SimpleBulletFeature>()) {
        feature->StartFadeOut();
        // May be negative for a feature without a fade; the maximum with 0 in GetFadeOutTime evens
        // that out.
        seconds = feature->FadeOutTime;
    }
    for (int i = 0; i < object.ChildCount(); ++i) seconds = std::max(seconds, FadeOutBelow(*object.Child(i)));
    return seconds;
}

void SimpleBulletFeature::StartFadeOut() {
    if (FadeOutTime <= 0) return;
    fadeOutStartTime = Time::Now();
    fadeOutAlpha = 1;
}

void SimpleBulletFeature::Show() {
    startTime = Time::Now();
    billboardAngle = 0;
    fadeOutStartTime.reset();
    fadeOutAlpha = 1;
    // The mesh still has the faded alpha of the previous shot, so it must be painted again at full
    // strength.
    if (FadeOutTime > 0 || (isCustomColor && !isUpdateColor)) Paint(customColor);
}

void SimpleBulletFeature::Created() {
    const auto holder = Object()->Get<Engine::MeshHolder>();
    if (!holder) {
        Game::Logger::Error("not find bullet MeshFilter");
        return;
    }

    mesh = holder->OwnMesh();
    if (mesh && (isCustomColor || isUpdateColor)) {
        // Noted before the first painting, because Paint overwrites the mesh's colours and needs
        // the loaded alpha each time.
        for (const Color color : mesh->data.colors) meshAlpha.push_back(color.a);
    }

    const auto renderer = Object()->Get<Engine::MeshRenderer>();
    if (renderer && renderer->SharedMaterial()) AssignRenderQueue(renderer->SharedMaterial());
}

void SimpleBulletFeature::Frame() {
    // Must precede the painting below, which multiplies by this value. A running gradient thus
    // fades too, and without one the last colour is painted again.
    if (fadeOutStartTime) fadeOutAlpha = 1 - SharePassed(*fadeOutStartTime, FadeOutTime);

    if (isUpdateColor && updateColorTime > 0)
        Paint(updateColor.At(SharePassed(startTime, updateColorTime)));
    else if (fadeOutStartTime)
        Paint(lastSetCol);

    if (rotateSpeed != Vec3{}) Spin();
}

void SimpleBulletFeature::BeforeDraw(Engine::Camera& camera) {
    const Engine::SceneObject& eye = *camera.Object();
    if (showType == SimpleBulletShowType::Billboard)
        Object()->SetForward(isShowBack ? eye.Forward() : -eye.Forward());
    else if (showType == SimpleBulletShowType::StretchedBillboard)
        FaceAlongAxis(eye.Position());
}

void SimpleBulletFeature::Paint(Color color) {
    if (!mesh) return;
    // Kept without the vertex and fade alpha, so that repainting it frame after frame doesn't
    // apply them repeatedly.
    lastSetCol = color;

    auto& colors = mesh->data.colors;
    colors.resize(mesh->Vertices().size());
    for (std::size_t i = 0; i < colors.size(); ++i) {
        const float ownAlpha = i < meshAlpha.size() ? meshAlpha[i] : 1;
        // For example, a colour alpha of 0.8 on a vertex of 0.5, halfway through the fade, gives
        // 0.2.
        colors[i] = Color{color.r, color.g, color.b, color.a * ownAlpha * fadeOutAlpha};
    }
}

void SimpleBulletFeature::Spin() {
    const Vec3 turn = rotateSpeed * Time::Delta();
    if (showType == SimpleBulletShowType::Normal) {
        Object()->SetAngles(Object()->Angles() + turn);
        return;
    }

    billboardAngle += showType == SimpleBulletShowType::Billboard ? turn.z : turn.x;
    // Keeps the angle above 0 and up to 360: 350 + 20 becomes 10. One correction is enough as long
    // as a frame turns by less than a full circle.
    if (billboardAngle <= 0)
        billboardAngle += 360;
    else if (billboardAngle > 360)
        billboardAngle -= 360;
}

void SimpleBulletFeature::FaceAlongAxis(Vec3 cameraPosition) {
    const auto parent = Object()->Parent();
    if (!parent) return;

    const Vec3 axis = isShowLeft ? -parent->Forward() : parent->Forward();
    const Vec3 toCamera = (cameraPosition - Object()->Position()).Normalized();
    const Vec3 view = isShowBack ? -toCamera : toCamera;
    const float cosine = Dot(axis, view);
    // Within about 0.08 degrees of the axis, almost nothing of the view is left across it to face
    // along, so the last rotation stays.
    if (std::abs(cosine) >= AlmostParallel) return;

    // Splits the view into a part along the axis and a part across it. With the axis (0, 0, 1) and
    // the view (0.6, 0, 0.8) the mesh faces (0.6, 0, 0).
    const Vec3 alongAxis = axis * cosine;
    const Vec3 facing = view - alongAxis;
    // `alongAxis` flips with the sign of the cosine. Swapping the operands cancels that, so the
    // mesh doesn't turn over when the camera passes from one end to the other.
    Object()->SetRotation(Rotation::Along(facing, cosine > 0 ? Cross(alongAxis, facing) : Cross(facing, alongAxis)));
    // SetRotation has just discarded the spin, which is why it is summed up separately and added
    // again here.
    if (billboardAngle != 0) Object()->SetAngles(Object()->Angles() + Vec3::Right * billboardAngle);
}

void SimpleBulletScale::StartFadeOut() {
    if (FadeOutTime <= 0) return;
    fadeOutStartTime = Time::Now();
    // Swelling starts from the current size, so a bullet that is still growing doesn't jump.
    oriFadeOutScale = Object()->LocalScale();
}

void SimpleBulletScale::Show() {
    Object()->SetLocalScale(oriScale);
    startTime = Time::Now();
    isScaleEnd = false;
    fadeOutStartTime.reset();
}

void SimpleBulletScale::Created() { oriScale = Object()->LocalScale(); }

void SimpleBulletScale::LateFrame() {
    // The fade takes precedence, because the curve would overwrite the same scale.
    if (fadeOutStartTime) {
        // With a final size of 1.5, half of the fade gives 1.25.
        const float swelling = 1 + (FadeOutSize - 1) * SharePassed(*fadeOutStartTime, FadeOutTime);
        Object()->SetLocalScale(oriFadeOutScale * swelling);
        return;
    }
    if (isScaleEnd || !(isXScale || isYScale)) return;

    const float share = SharePassed(startTime, ScaleTime);
    // Set before the last write: the curve's end value is still applied in this frame, and later
    // frames skip the work.
    isScaleEnd = share >= 1;
    const float factor = ScaleClip.At(share);
    const Vec3 factors{isXScale ? factor : 1, isYScale ? factor : 1, isXScale && isYScale ? factor : 1};
    Object()->SetLocalScale(factors * oriScale);
}

namespace Game {
float SchoolChain::Length() const {
    return ChainStart && ChainEnd ? Distance(ChainEnd->Position(), ChainStart->Position()) : 0;
}

// A length of 0 or less gives no links instead of a division by zero.
int SchoolChain::ObjCount() const { return ObjLen > 0 ? Engine::Round(Length() / ObjLen) : 0; }

void SchoolChain::Frame() {
    if (!LinkObject || !ChainStart || !ChainEnd) return;

    const int count = ObjCount();
    while (std::ssize(lstObj) < count) lstObj.push_back(Engine::Scene::Copy(LinkObject, {.parent = Object()}));

    const Vec3 end = ChainEnd->Position();
    const Vec3 direction = (ChainStart->Position() - end).Normalized();
    const Rotation roll = Rotation::About(Vec3::Right, AngleOffset);
    // The quarter turn lays the link's x axis along the chain, so that `roll`, which turns about
    // x, twists the links around the chain.
    Rotation rotation = Rotation::Along(direction) * Rotation::About(Vec3::Up, 90);
    for (int i = 0; i < std::ssize(lstObj); ++i) {
        Engine::SceneObject& link = *lstObj[i];
        // Surplus links are hidden and kept, ready for when the chain grows again.
        link.SetActive(i < count);
        if (i >= count) continue;

        link.SetPosition(end + direction * ObjLen * static_cast<float>(i));
        link.SetRotation(rotation);
        // The twist adds up: the third link is rolled by twice the offset.
        rotation = rotation * roll;
    }
}
} // namespace Game
