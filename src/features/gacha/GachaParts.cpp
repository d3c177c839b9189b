/*
 * Small helpers with which the rooms place prefabs, measure clips, switch objects and shake
 * cameras. They accept a missing object or component and answer with null, 0, false or no effect,
 * so callers needn't check first.
 */
#include "features/gacha/GachaParts.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/camera/CameraEffects.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::GachaShakes)

namespace Game::GachaParts {
using namespace Engine;

ObjectPtr Put(const std::string& path, const ObjectPtr& parent) {
    const ObjectPtr copy = Panels::Instantiate(path);
    if (copy) Utils::SetParent(parent, copy, /*bReset=*/true, /*bNotScale=*/false);
    return copy;
}

float FirstClipSeconds(const ObjectPtr& object) {
    const auto animator = object ? object->Get<Animator>() : nullptr;
    const auto controller = animator ? animator->Controller() : nullptr;
    return controller && controller->ClipCount() > 0 ? static_cast<float>(controller->Clip(0).length) : 0;
}

void SetActive(const ObjectPtr& object, bool isActive) {
    if (object) object->SetActive(isActive);
}

bool Start(const Shake& shake, const ObjectPtr& camera) {
    const auto shaker = camera ? camera->Get<ShakeCamera>() : nullptr;
    // A disabled shaker counts as none; the weapon room then leaves out the vibration too.
    if (!shaker || !shaker->IsEnabled()) return false;

    // Shake takes no arguments, so the values must be in place before it. They replace those set
    // on the component and stay there.
    shaker->shakeStrength = shake.strength;
    shaker->shakeCameraTime = shake.seconds;
    shaker->shakeVibrato = shake.vibrato;
    shaker->shakeRandomness = shake.randomness;
    shaker->Shake();
    return true;
}
} // namespace Game::GachaParts
