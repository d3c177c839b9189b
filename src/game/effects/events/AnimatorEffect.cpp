/*
 * Spawns the effect objects of animation events, keeps them on their slots and takes them back.
 * CreateNew places an object, binds the component and registers it with the handler. LateFrame
 * then updates it until IsOver, after which it may linger with its particle loops off, is hidden,
 * and is released by a delayed DestroyEffect. The number in effectIndex is positive while a spawn
 * lives and -1 once it is released, which tells a late caller whether its spawn still exists. What
 * Created records about loops and animators is what each reuse restores.
 */
#include "game/effects/events/AnimatorEffect.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SimpleAnimation.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/effects/EffectPool.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorEvents.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::AssetCache;
using Game::EffectPool;
using Game::Logger;
using Game::Utils;
REGISTER(AnimatorEffect)

constexpr Vec3 ReleasedPosition{-100, 0, -100};
// An effectScale within this distance of 1 counts as unscaled: 1.005 leaves the particles alone,
// 1.05 doesn't.
constexpr float MinScaleChange = 0.01f;

static Vec3 SpawnPosition(const AnimatorEffectEvent& event, const SceneObject& slot) {
    return slot.ToWorld(event.offsetPosition());
}

static Rotation SpawnRotation(const AnimatorEffectEvent& event, const SceneObject& slot) {
    return slot.Rotation() * Rotation::FromAngles(event.offsetEuler());
}

// Spawning

static Ref<SceneObject> TakeFromCache(const std::string& path, Vec3 position, Rotation rotation) {
    Logger::Error("create effect without pool: {0}", path);
    const auto effect = AssetCache::Alloc(path, Game::AssetType::Effect, position, rotation);
    if (!effect) return {};

    // Objects already on one of these three layers keep their layer.
    const int layer = effect->Layer();
    if (layer != Game::Layers::Highlight && layer != Game::Layers::UI && layer != Game::Layers::UIEffect)
        Utils::setLayer(effect, Game::Layers::Effect, Game::Layers::Highlight);
    effect->SetActive(true);
    return effect;
}

// Picks one of three sources: the asset cache for isNotUsePool, a fresh copy of the prefab for
// doNotDestroy, which wins if both are set, and otherwise the pool.
Ref<SceneObject> AnimatorEffect::Instantiate(AnimatorEffectEvent& event, const ObjectPtr& slot,
                                             const ObjectPtr& model) {
    const Vec3 position = SpawnPosition(event, *slot);
    const Rotation rotation = SpawnRotation(event, *slot);
    if (event.isNotUsePool && !event.doNotDestroy) return TakeFromCache(event.GetEffectPath(), position, rotation);

    ObjectPtr effect;
    if (!event.doNotDestroy)
        effect = EffectPool::Spawn(event.prefabFilePath, position, rotation, /*isOptimize=*/false);
    else if (const auto prefab = Game::Assets::Load<SceneObject>(event.GetEffectPath(), Game::Assets::Way::Temp10))
        effect = Scene::Copy(prefab, {.position = position, .rotation = rotation});
    if (effect) return effect;

    // CreateNew silently turns down any path in this set. A failed copy for doNotDestroy isn't
    // entered, so it can be tried again.
    if (!event.doNotDestroy) nullObjects.Add(event.prefabFilePath);
    Logger::Error("AnimatorEffect error. con not find path: {0}  in {1}", event.prefabFilePath, model->Name());
    return {};
}

Ref<AnimatorEffect> AnimatorEffect::CreateNew(const std::shared_ptr<AnimatorEffectEvent>& effectEvent,
                                              AnimatorEventHandler& handler, int layerIndex, int stateNameHash,
                                              float createTime) {
    if (nullObjects.contains(effectEvent->prefabFilePath)) return {};

    const ObjectPtr slot = handler.GetSlotTransform(effectEvent->bornSlotName);
    if (!slot) {
        Logger::Error("[AnimatorEffectEvent]Failed to find slot({0}) in {1}", effectEvent->bornSlotName,
                      handler.Object()->Name());
        return {};
    }

    const ObjectPtr object = Instantiate(*effectEvent, slot, handler.Object());
    if (!object) {
        Logger::Info("[AnimatorEffect]Failed to instantiate object.");
        return {};
    }

    if (!ms_parent) ms_parent = Scene::New("AnimatorEffects");
    object->SetParent(ms_parent);
    // A pooled object may still carry the scale of its last event.
    object->SetLocalScale(Vec3::One);

    // A reused object already has the component, so every field that belongs to a single spawn
    // must be set anew below.
    const auto effect = Utils::CheckandBindComponent<AnimatorEffect>(object, true);
    effect->m_event = effectEvent;
    effect->m_handler = handler;
    effect->m_followParent = slot;
    effect->m_belongedLayerIndex = layerIndex;
    effect->m_belongedStateHash = stateNameHash;
    effect->m_createTime = createTime;
    effect->bornPosition = slot->Position();
    effect->bornAngles = slot->Angles();
    effect->disableLoopTime.reset();
    // Counting up first makes 1 the lowest number of a live spawn, which ResetCreateTime relies
    // on.
    effect->effectIndex = ++ms_effectIndex;
    handler.AddEffectRef(effect);

    // The order matters if the event has both isScale and isMulFollowScale. SetParticleScaler
    // multiplies by the slot's scale, and UpdateTransformInfo then starts again from the event's
    // scale. The other way round, a slot scale of 2 would count twice and give 4.
    effect->SetParticleScaler(/*isActive=*/true);
    effect->UpdateTransformInfo();
    effect->ResetAnimator(/*toPlay=*/true);
    return effect;
}

void AnimatorEffect::Created() {
    for (const auto& system : Object()->AllBelow<ParticleSystem>(Include::Inactive))
        particleSystemDatas.push_back({system, system->loops});
    for (const auto& animator : Object()->AllBelow<Animator>(Include::Inactive))
        animatorDatas.push_back({animator, animator->IsEnabled()});
    animations = Object()->AllBelow<SimpleAnimation>(Include::Inactive);
}

// The caller passes the number it got at the spawn. If it holds 7 and the object has since been
// respawned as 9, the call returns false and leaves the new effect alone.
bool AnimatorEffect::ResetCreateTime(int lastEffectIndex, float createTime) {
    if (lastEffectIndex != effectIndex || effectIndex < 1 || !m_handler) return false;

    m_createTime = createTime;
    disableLoopTime.reset();
    if (!Object()->IsActive()) {
        // It is moved before it is shown, so that it doesn't appear where it was hidden.
        UpdateTransformInfo();
        Object()->SetActive(true);
    }

    // Drops a DestroyEffect still pending from HideAndReleaseLater, which would otherwise end the
    // restarted effect.
    CancelCalls();
    RestoreLoops();
    ResetAnimator(/*toPlay=*/true);
    return true;
}

// Following

void AnimatorEffect::LateFrame() {
    // A lingering effect no longer follows its slot. If it ended at time 10 with a
    // setLoopDisappearTime of 2, it stays in place until 12.
    if (disableLoopTime) {
        if (Time::Now() >= *disableLoopTime) HideAndReleaseLater();
        return;
    }

    if (!IsOver()) {
        UpdateTransformInfo();
    } else if (m_event && m_event->setLoopDisappearTime > 0) {
        for (const ParticleData& data : particleSystemDatas)
            if (data.ps) data.ps->loops = false;
        disableLoopTime = Time::Now() + m_event->setLoopDisappearTime;
    } else {
        HideAndReleaseLater();
    }
}

// A duration of 0 or less sets no limit; with 3, an effect created at 10 is over at 13. An effect
// separate from its handler skips the handler's checks. The others end when the handler is gone,
// inactive or has its effects disabled, or, if the event asks for it, when the layer plays another
// state. The earlier test for a negative layer keeps that last query on a valid index.
bool AnimatorEffect::IsOver() const {
    if (!m_event) return true;
    if (m_event->duration > 0 && Time::Now() >= m_createTime + m_event->duration) return true;
    if (m_event->disappearIfStateChanged && m_belongedLayerIndex < 0) return true;
    if (m_event->isSeparateFromHandle) return false;
    if (!m_handler || !m_handler->Object()->IsActive() || m_handler->IsDisableAnimatorEffects()) return true;

    return m_event->disappearIfStateChanged &&
           m_handler->GetCurrentStateInfo(m_belongedLayerIndex).pathHash != m_belongedStateHash;
}

// World settings win over following, and with neither the effect keeps the pose it was spawned
// with.
void AnimatorEffect::UpdateTransformInfo() {
    if (!m_event || !m_followParent) return;

    if (m_event->isWorldRotate)
        Object()->SetAngles(m_event->offsetEuler());
    else if (m_event->isFollowRotation)
        FollowRotation();

    if (m_event->isWorldPosition)
        Object()->SetPosition(m_event->offsetPosition());
    else if (m_event->isFollowPosition)
        FollowPosition();

    if (!m_event->isScale) return;
    // The scale is set afresh before it is multiplied. Otherwise a slot scale of 2 would grow to 4
    // and 8 over the next frames.
    Object()->SetLocalScale(m_event->Scale());
    MultiplyFollowParentScaler();
}

namespace {
// Which axes of a position or of angles stay as they were.
struct AxisLocks {
    // With only y locked, Pick({1, 2, 3}, {4, 5, 6}) gives {4, 2, 6}.
    Vec3 Pick(Vec3 locked, Vec3 free) const {
        return {x ? locked.x : free.x, y ? locked.y : free.y, z ? locked.z : free.z};
    }

    bool x, y, z;
};
} // namespace

// Adds the turn that the offset causes to the slot's angles, or on locked axes to those it had at
// the spawn. A slot at y 90 with an offset of 30 gives a turn of 30 and a result of 120. With y
// locked and a spawn angle of 10, the offset is dropped there and the result stays 10.
void AnimatorEffect::FollowRotation() {
    const AxisLocks locks{m_event->isLockedRotationX, m_event->isLockedRotationY, m_event->isLockedRotationZ};
    const Vec3 slotAngles = m_followParent->Angles();
    const Rotation offset = Rotation::FromAngles(locks.Pick({}, m_event->offsetEuler()));
    const Vec3 turn = (m_followParent->Rotation() * offset).Angles() - slotAngles;
    Object()->SetAngles(locks.Pick(bornAngles, slotAngles) + turn);
}

// Works like FollowRotation, with the offset turned into a shift in world space. If the slot is
// tilted, an offset along a free axis can therefore still move the effect along a locked one.
void AnimatorEffect::FollowPosition() {
    const AxisLocks locks{m_event->isLockedPositionX, m_event->isLockedPositionY, m_event->isLockedPositionZ};
    const Vec3 slotPosition = m_followParent->Position();
    const Vec3 shift = m_followParent->ToWorld(locks.Pick({}, m_event->offsetPosition())) - slotPosition;
    Object()->SetPosition(locks.Pick(bornPosition, slotPosition) + shift);
}

void AnimatorEffect::MultiplyFollowParentScaler() {
    if (m_event->isMulFollowScale && m_followParent)
        Object()->SetLocalScale(Object()->LocalScale() * m_followParent->Scale());
}

// Needs m_event. The same test guards scaling and undoing, so whatever was scaled at the spawn is
// set back to 1 at the release.
void AnimatorEffect::SetParticleScaler(bool isActive) {
    const float scale = m_event->effectScale;
    if (scale > 0 && std::abs(scale - 1) > MinScaleChange)
        Utils::SetParticleScaler(Object(), isActive ? scale : 1, /*bUseScale=*/false);
    if (isActive) MultiplyFollowParentScaler();
}

// Only animators that were enabled when recorded are switched on, and animations already in the
// wanted state aren't restarted.
void AnimatorEffect::ResetAnimator(bool toPlay) {
    for (const AnimatorData& data : animatorDatas)
        if (data.an) data.an->SetEnabled(toPlay && data.enable);

    for (const auto& animation : animations) {
        if (!animation || !animation->playsByItself || animation->IsPlaying() == toPlay) continue;
        if (toPlay)
            animation->Play();
        else
            animation->Stop();
    }
}

void AnimatorEffect::RestoreLoops() {
    for (const auto& [system, loops] : particleSystemDatas) {
        if (!system || system->loops == loops) continue;

        // Systems whose flag was never changed don't get here and run on undisturbed. One that
        // gets its loop back may have run out meanwhile, so it is started again.
        system->loops = loops;
        if (!loops) continue;
        system->Simulate(system->Now() - Time::Delta(), /*withChildren=*/false, /*restarts=*/false);
        if (!system->IsPlaying()) system->Play();
    }
}

// Ending

void AnimatorEffect::HideAndReleaseLater() {
    // During the delay the handler still knows the effect, and ResetCreateTime can bring it back.
    // The call goes by name, so the string must match the method.
    Object()->SetActive(false);
    CallLater("DestroyEffect", m_event ? m_event->destroyDelay : 0);
}

void AnimatorEffect::DestroyEffect() {
    // A second release, such as DestroyAll after the delayed call, ends here.
    if (effectIndex < 0) return;

    effectIndex = -1;
    CancelCalls();
    if (m_handler) m_handler->RemoveEffectRef(this);
    m_handler = nullptr;

    const ObjectPtr object = Object();
    // An object that the pool didn't spawn is only hidden, not handed back.
    if (!EffectPool::IsSpawned(object)) {
        object->SetActive(false);
        return;
    }

    // HideAndReleaseLater may have hidden the object. Scale, loops and animators are put back
    // before it is freed, so that the next spawn starts from the prefab's state.
    object->SetActive(true);
    SetParticleScaler(/*isActive=*/false);
    RestoreLoops();
    ResetAnimator(/*toPlay=*/false);
    SetEnabled(false);

    if (m_event->isNotUsePool) {
        AssetCache::Free(object);
        Logger::Error("animator effect: {0} not use pool!!", object);
        return;
    }

    EffectPool::Free(object);
    object->SetPosition(ReleasedPosition);
}

void AnimatorEffect::DestroyAll() {
    if (!ms_parent) return;

    const auto children = ms_parent->Children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (const auto effect = (*child)->Get<AnimatorEffect>()) effect->DestroyEffect();
}

// With a duration of 3, times from 0 to 3 are shown, and -0.1 or 3.1 hides the effect; without a
// duration there is no upper end.
void AnimatorEffect::Simulate(float playbackTime) {
    SetEnabled(false);
    const bool isShown = m_event && playbackTime >= 0 && (m_event->duration <= 0 || playbackTime <= m_event->duration);
    Object()->SetActive(isShown);
    if (!isShown) return;

    RestoreLoops();
    if (!m_followParent) {
        Logger::Error("错误：bornTransform为空！");
        return;
    }
    // This uses the plain spawn offsets, so the event's axis locks and world settings play no part
    // in the preview.
    Object()->SetPosition(SpawnPosition(*m_event, *m_followParent));
    Object()->SetRotation(SpawnRotation(*m_event, *m_followParent));

    for (const AnimatorData& data : animatorDatas) {
        if (!data.an) continue;
        for (int layer = 0; layer < data.an->LayerCount(); ++layer)
            data.an->Play(data.an->Current(layer).pathHash, layer, playbackTime);
        // Speed 0 holds the pose just set.
        data.an->SetSpeed(0);
    }
    for (const auto& animation : animations)
        if (animation) animation->Sample(playbackTime);
    for (const ParticleData& data : particleSystemDatas)
        if (data.ps) data.ps->Simulate(playbackTime);
}
