/*
 * Lets objects take their place, rotation or active state from other objects. Transforms are
 * written again in every frame, some in the late one, while the active state is passed on only
 * when SyncActive is enabled or disabled. References are tested before use, so an unset one just
 * skips that work.
 */
#include "game/ui/widgets/followers/Followers.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/audio/SoundListener.h"
#include "game/utils/RunState.h"

REGISTER(BindTransform, SyncPosAndRot, SyncActive, FreezeRotate, PointLine, Game::Dot)

using namespace Engine;

void BindTransform::Frame() {
    // Finding the object takes up a frame, so following starts in the next one. A new path has no
    // effect while obj is set.
    if (obj)
        Object()->SetPosition(obj->Position());
    else if (!TargetPath.empty())
        obj = Scene::Find(TargetPath);
}

void SyncPosAndRot::Syn() {
    if (!target) return;
    const auto factor = [this](emAxis one) { return axis == one || axis == emAxis::all ? axisOffsetScale : 1; };

    // With axis y and scale 2, a target at (1, 3, 5) gives (1, 6, 5).
    if (bSyncPos)
        Object()->SetPosition(target->Position() * Vec3{factor(emAxis::x), factor(emAxis::y), factor(emAxis::z)});
    if (bSyncRot) Object()->SetRotation(target->Rotation());
    if (bSyncSca) Object()->SetLocalScale(target->LocalScale());
}

void SyncActive::SetAllActive(bool active) {
    for (const Ref<SceneObject>& other : syncObjects)
        if (other) other->SetActive(active);
}

void FreezeRotate::Started() { orgRotate = isReset ? Rotation::Identity : Object()->Rotation(); }

void FreezeRotate::LateFrame() { Object()->SetRotation(orgRotate); }

void PointLine::Started() {
    if (!transTarget) transTarget = Object();
}

void PointLine::Frame() {
    constexpr float minLength = 0.01f;
    if (!transSource && !Game::RunState::IsServer()) transSource = SoundListener::Get()->Object();
    if (!transSource || !tranLine0 || !tranLine1 || !transTarget) return;

    const Vec3 start = tranLine0->Position();
    const Vec3 line = tranLine1->Position() - start;
    // For ends at x 0 and 10 and a source at x 4 this is 40 / 100 = 0.4. Ends that nearly coincide
    // count as one point, which avoids a division by zero.
    const float share =
        line.Length() > minLength ? Dot(transSource->Position() - start, line) / line.SquaredLength() : 0;
    transTarget->SetPosition(share >= 1 ? tranLine1->Position() : start + line * Clamp01(share));
}
