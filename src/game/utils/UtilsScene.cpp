/*
 * Moves, copies, finds and destroys objects in the scene tree, and sets their layers. The searches
 * and the layer changes walk down from the object given, and a branch that is refused is skipped
 * with all below it. ClearChild builds on the bone search and on Destroy. The last two functions
 * start animations and swap the effect shown under an object.
 */
#include "engine/animation/Animator.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/effects/GameobjectLayer.h"
#include "game/utils/Extension.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using Engine::Scene;

// bNotScale counts only together with bReset; without bReset the local values are not touched
// here.
void Utils::SetParent(const ObjectPtr& parent, const ObjectPtr& self, bool bReset, bool bNotScale) {
    self->SetParent(parent);
    if (!bReset) return;
    self->SetLocalPosition({});
    self->SetLocalRotation(Engine::Rotation::Identity);
    self->SetLocalScale(Vec3::One);
    if (!bNotScale) return;
    // With the local scale at one, this is the scale that comes from the parents. Its inverse
    // cancels it: under a parent of (2, 2, 4) the local scale becomes (0.5, 0.5, 0.25). No axis
    // may be zero.
    const Vec3 scale = self->Scale();
    self->SetLocalScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
}

// Without a parent the copy goes beside the original. Scale and position are reset, but rotation
// is not.
Utils::ObjectPtr Utils::Clone(const ObjectPtr& obj, const ObjectPtr& parent, bool active) {
    const ObjectPtr copy = Scene::Copy(obj);
    copy->SetParent(parent ? parent : obj->Parent());
    copy->SetActive(active);
    copy->SetLocalScale(Vec3::One);
    copy->SetLocalPosition({});
    return copy;
}

void Utils::ClearChild(const std::string& socketName, const ObjectPtr& parentTrans) {
    const ObjectPtr target = socketName.empty() ? parentTrans : SearchHierarchyForBone(parentTrans, socketName);
    if (!target) return;
    // The list is kept before the children are detached. Detaching makes the target empty at once,
    // while the destruction itself may take effect later in the frame.
    const auto children = target->Children();
    target->DetachChildren();
    for (const ObjectPtr& child : children) Destroy(child);
}

// Returns whether there was something to destroy, so calling it on null is harmless.
bool Utils::Destroy(const Engine::Ref<Engine::Object>& obj) {
    if (!obj) return false;
    Scene::Destroy(obj);
    return true;
}

bool Utils::DestroyImmediate(const ObjectPtr& obj) {
    if (!obj) return false;
    Scene::DestroyNow(obj);
    return true;
}

Utils::ObjectPtr Utils::SearchHierarchyForBone(const ObjectPtr& current, std::string_view name) {
    return current ? FindBone(current, name) : nullptr;
}

// Goes depth first and tests an object before its children, so the first branch with a match wins.
// Without includeInactive, an inactive object hides its whole branch, even if a match lies below
// it.
Utils::ObjectPtr Utils::FindNameAllChild(const ObjectPtr& parent, std::string_view name, bool includeInactive) {
    if (!parent || (!includeInactive && !parent->IsActive())) return {};
    if (parent->Name() == name) return parent;
    for (const ObjectPtr& child : parent->Children())
        if (ObjectPtr found = FindNameAllChild(child, name, includeInactive)) return found;
    return {};
}

// Climbs to the root and joins the names on the way back, which gives "root/a/b". The object must
// not be null.
std::string Utils::GetGameObjectPath(const ObjectPtr& transform) {
    const ObjectPtr parent = transform->Parent();
    return parent ? GetGameObjectPath(parent) + "/" + transform->Name() : transform->Name();
}

// Where `stops` says so, an object and all below it stay as they are.
template <class Stops>
static void SetLayerUnless(const Utils::ObjectPtr& go, int layer, const Stops& stops) {
    if (!go || stops(*go)) return;
    go->SetLayer(layer);
    for (const Utils::ObjectPtr& child : go->Children()) SetLayerUnless(child, layer, stops);
}

// An empty ignore list still leaves out branches under a GameobjectLayer, since the list overload
// checks for that too.
void Utils::setLayer(const ObjectPtr& go, int layer) { setLayer(go, layer, std::vector<int>()); }

void Utils::setLayer(const ObjectPtr& go, int layer, int ignoreLayer) {
    setLayer(go, layer, std::vector<int>{ignoreLayer});
}

void Utils::setLayer(const ObjectPtr& go, int layer, const std::vector<int>& listIgnoreLayer) {
    // A layer of -1 means "leave everything as it is".
    if (layer != -1)
        SetLayerUnless(go, layer, [&](const Engine::SceneObject& object) {
            return object.Get<GameobjectLayer>() || IsContains(listIgnoreLayer, object.Layer());
        });
}

// With names given, they alone stop the walk and a GameobjectLayer does not. An empty list falls
// back to the overload without names, where it does.
void Utils::setLayer(const ObjectPtr& go, int layer, const std::vector<std::string>& ignoreSetLayer) {
    if (ignoreSetLayer.empty()) return setLayer(go, layer);
    SetLayerUnless(go, layer,
                   [&](const Engine::SceneObject& object) { return IsContains(ignoreSetLayer, object.Name()); });
}

void Utils::ChangeLayer(const ObjectPtr& trans, std::string_view layerName, bool isContainChilds) {
    const int layer = Engine::Layers::Number(layerName);
    // An unknown layer name is logged and changes nothing.
    if (layer < 0)
        Engine::Log::Error("ChangeLayer错误：要修改的层级不存在！");
    else if (isContainChilds)
        trans->SetLayerBelow(layer);
    else
        trans->SetLayer(layer);
}

void Utils::DoAnimatorPlay(const Engine::Ref<Engine::Animator>& _animator, const std::string& stateName, int layer,
                           float normalizedTime) {
    if (!_animator) return;
    // Exactly -1 stands for "no start time given" and picks the Play call without one.
    if (normalizedTime == -1)
        _animator->Play(stateName, layer);
    else
        _animator->Play(stateName, layer, normalizedTime);
}

void Utils::BorderEffInit(const ObjectPtr& pool, const std::string& effName, float effSize) {
    // The old effects go back to the cache first, so the new one does not pile up on them. An
    // empty name therefore just clears the pool.
    for (const ObjectPtr& child : pool->Children()) AssetCache::Free(child);
    const ObjectPtr effect = effName.empty() ? nullptr : AssetCache::Alloc(effName, AssetType::Effect);
    if (!effect) return;
    effect->SetParent(pool);
    effect->SetLocalPosition({});
    // A size of zero or less means normal size.
    effect->SetLocalScale(effSize > 0 ? Vec3::One * effSize : Vec3::One);
}

} // namespace Game
