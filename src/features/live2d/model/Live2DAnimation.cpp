/*
 * Draws a girl by a flat skeleton and keeps her sprites and effects in step with it. Creation
 * gathers the sprites, finds the skeleton, hangs the effects on its bones and then applies the
 * drawing order. After that, each frame applies a changed order and moves the effects to their
 * bones.
 */
#include "features/live2d/model/Live2DAnimation.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "game/assets/Assets.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::Live2DEffectControl, Game::Live2DEffectControl::EffectData, Game::Live2DAnimation)

namespace Game {
void Live2DAnimation::Created() {
    // Each sprite's authored order is kept as an offset. The effects don't exist yet, so their
    // sprites stay out of this list.
    for (const auto& sprite : Object()->AllBelow<SpriteRenderer>()) spLayers.emplace_back(sprite, sprite->sortingOrder);
    skeleton = Object()->Below<Skeleton2D>();
    // Needs the skeleton found above, since an effect without its bone is dropped.
    if (const auto control = Object()->Below<Live2DEffectControl>()) EffectInit(control->effects);
    if (order > 0) SetOrder(order);
}

void Live2DAnimation::Frame() {
    if (order != _order) SetOrder(order);
    UpdateEffectPos();
}

void Live2DAnimation::SetLoop(bool value) {
    if (skeleton) skeleton->SetLoops(value);
}

void Live2DAnimation::Play(const std::string& animationName) {
    if (skeleton) skeleton->SetCurrent(animationName);
}

void Live2DAnimation::Play(const std::string&, const Callback<void()>& endCall) {
    // Callbacks pile up: after two calls, both run at each end.
    if (skeleton) skeleton->onPassEnd.Add([endCall](const std::string&) { endCall(); });
}

void Live2DAnimation::SetOrder(int n) {
    order = _order = n;
    if (skeleton)
        for (const auto& renderer : skeleton->Object()->AllBelow<Renderer>()) renderer->sortingOrder = n;
    // Runs second, so a sprite that also lies below the skeleton ends with its offset: an own
    // order of 2 at n = 10 gives 12.
    for (const auto& [sprite, ownOrder] : spLayers)
        if (sprite) sprite->sortingOrder = n + ownOrder;
}

Live2DAnimation::ObjectPtr Live2DAnimation::BoneNamed(const std::string& bone) {
    // A missing bone is cached as well, as null, so it is searched for only once. Callers must
    // have checked the skeleton.
    const auto [entry, isNew] = boneCache.try_emplace(bone);
    if (isNew) entry->second = skeleton->Bone(bone);
    return entry->second;
}

Vec3 Live2DAnimation::GetSocketPosition(const std::string& boneName) {
    if (!skeleton) return Object()->Position();
    if (const ObjectPtr bone = BoneNamed(boneName)) return bone->Position();
    Logger::Error("找不到骨骼: {0}，请跟美术同学确认名字是否正确", boneName);
    return skeleton->Object()->Position();
}

void Live2DAnimation::EffectInit(const std::vector<Live2DEffectControl::EffectData>& effects) {
    for (const auto& effect : effects) {
        const auto prefab = Assets::Load<SceneObject>(effect.effectPath, Assets::Way::Temp10);
        if (!prefab) {
            Logger::Error("找不到特效: {0}，请检查路径是否正确", effect.effectPath);
            // A faulty entry costs only its own effect; the rest are still made.
            continue;
        }
        if (!skeleton || !BoneNamed(effect.bornName)) {
            Logger::Error("找不到骨骼: {0}，请检查骨骼名是否正确", effect.bornName);
            continue;
        }
        // The holder follows the bone, while the copy inside keeps its scale and deviation.
        // Without the holder, moving to the bone would overwrite the deviation.
        const ObjectPtr holder = Scene::New(prefab->Name(), Object());
        const ObjectPtr instance = Scene::Copy(prefab, {.parent = holder});
        Utils::setLayer(instance, Object()->Layer());
        instance->SetLocalScale(Vec3::One * effect.scale);
        instance->SetLocalPosition(effect.deviation);
        effectMap[effect.bornName].push_back(holder);
    }
}

void Live2DAnimation::UpdateEffectPos() {
    for (const auto& [bone, holders] : effectMap)
        for (const ObjectPtr& holder : holders)
            if (holder) holder->SetPosition(GetSocketPosition(bone));
}

void Live2DAnimation::SetEffectActive(const std::string& bornName, bool act) {
    const auto found = effectMap.find(bornName);
    if (found == effectMap.end()) return;
    // Switches all effects on this bone. Hidden holders are still moved each frame, so they are in
    // place when shown again.
    for (const ObjectPtr& holder : found->second)
        if (holder) holder->SetActive(act);
}
} // namespace Game
