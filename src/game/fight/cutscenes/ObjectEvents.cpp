/*
 * Timeline events that create, show, move, scale and signal scene objects, or change a material.
 * Many fall back on the affected object, which ZvAffectedObject and ZvSpawnPrefabEvent can
 * replace, so their place on the timeline decides what later events act on. Those that undo their
 * work store the old state in OnFire and call SetPending, and Revert restores it, for some only if
 * a flag asks for it.
 */
#include "game/fight/cutscenes/ObjectEvents.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SpringBones.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Loaders.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::AssetCache;
using Game::Logger;

REGISTER(ZvCreatePlayObject, ZvAffectedObject, ZvShowing, ZvActiveObject, ZvActiveObjectByPath, ZvActiveObjectByTag,
         ZvFollowToObjectEvent, ZvLookAtObject, ZvScaleEvent, ZvScaleObject, ZvSpawnObject, ZvSpawnPrefabEvent,
         ZvObjectSendMessage, ZvMaterialParam)

void ZvCreatePlayObject::OnFire() {
    const ObjectPtr girl =
        Game::Utils::GetPlayerModel(girlId, headPath, bodyPath, hairPath, weaponPath1, weaponPath2, animPath, animHair);
    if (!girl) return;
    girl->SetParent(parentRoot, Keep::Local);
    // The local values are set after SetParent, so they count from `parentRoot` and replace what
    // the model brought along.
    girl->SetLocalPosition(localPosition);
    girl->SetLocalAngles(localRotate);
    girl->SetLocalScale(localScale);
    for (const auto& animator : girl->AllBelow<Animator>()) animator->Update(0); // into its first pose
    if (addAnimatorEventHander) Game::Utils::CheckandBindComponent<AnimatorEventHandler>(girl, /*bEnable=*/true);
    // Includes inactive parts, so that bones on a hidden part don't start to swing once it is
    // shown.
    if (isIgnoreDynamicBone)
        for (const auto& bones : girl->AllBelow<SpringBones>(Include::Inactive)) bones->SetEnabled(false);
}

void ZvAffectedObject::OnFire() {
    if (ident.empty()) {
        Note("ZvAffectedObject ident is empty");
        return;
    }
    ObjectPtr found;
    // The map goes first, so an object registered there wins over one of the same name in the
    // scene. If both fail, the affected object stays as it was.
    if (!CG_ObjectMap::Get().getObject(ident, found)) found = Scene::Find(ident);
    if (!found) {
        Note("ZvAffectedObject can't find object. ident: " + ident);
        return;
    }
    rawAffectedObject = AffectedObject();
    SetAffectedObject(found);
    SetPending();
}

void ZvAffectedObject::Revert() { SetAffectedObject(rawAffectedObject); }

// Showing and hiding

void ZvShowing::Show(const ObjectPtr& object, bool show) {
    // Null is accepted here, so callers can pass the result of a search without a test of their
    // own.
    if (!object) return;
    // The state has to be noted before SetActive changes it.
    before.emplace_back(object, object->IsSwitchedOn());
    object->SetActive(show);
    SetPending();
}

void ZvShowing::Revert() {
    // The list is emptied as it is taken, so a second Revert without a new Show changes nothing.
    for (const auto& [object, wasShown] : std::exchange(before, {}))
        if (object) object->SetActive(wasShown);
}

void ZvActiveObject::OnFire() {
    if (!target) target = AffectedObject();
    if (!target) return;
    const ObjectPtr object = useParentNode ? target->Parent() : target;
    if (object)
        Show(object, active);
    else
        Logger::Error("{0}: ActiveObject's parent is null. when useParentNode == true", target->Name());
}

// "Root/Arm/Hand" also finds parts that are hidden, as long as the root isn't.
ZvEvent::ObjectPtr ZvActiveObjectByPath::Find(const std::string& path) const {
    // Tries the whole path, then the root by name with the rest below it, then the path below the
    // affected object. For "Root/Arm/Hand" the slash is at 4, so "Root" is searched in the scene
    // and "Arm/Hand" below it. A path that begins with a slash skips the second way, as its root
    // would have no name.
    if (const ObjectPtr whole = Scene::Find(path)) return whole;
    const std::size_t slash = path.find('/');
    if (slash != std::string::npos && slash > 0) {
        const ObjectPtr root = Scene::Find(path.substr(0, slash));
        const ObjectPtr part = root ? root->Child(path.substr(slash + 1)) : nullptr;
        if (part) return part;
    }
    const ObjectPtr affected = AffectedObject();
    return affected ? affected->Child(path) : nullptr;
}

void ZvActiveObjectByPath::OnFire() {
    if (actives.size() != objectPaths.size()) Log::Error("ZvActiveObjectByPath");
    // Stops at the shorter list: with three paths and two flags, the third object is left alone.
    for (std::size_t i = 0; i < std::min(actives.size(), objectPaths.size()); ++i)
        Show(Find(objectPaths[i]), actives[i]);
}

void ZvActiveObjectByPath::Revert() {
    if (isReset) ZvShowing::Revert();
}

void ZvActiveObjectByTag::OnFire() {
    // A tag replaces the authored `targets`; without one they are used as they are.
    if (!targetsTagName.empty()) targets = Scene::AllTagged(targetsTagName);
    for (const ObjectPtr& object : targets) Show(object, active);
}

void ZvActiveObjectByTag::Revert() {
    if (isReset) ZvShowing::Revert();
}

// Moving, turning and scaling

void ZvFollowToObjectEvent::OnFire() {
    // Cleared first, so that after an early return OnProcess and Revert don't act on the object of
    // an earlier firing.
    mover = nullptr;
    if (!destObject) {
        Note(Describe() + ": there is no target");
        return;
    }
    if (!sourObject) sourObject = AffectedObject();
    mover = sourObject && useParentNode ? sourObject->Parent() : sourObject;
    if (!mover) {
        Logger::Error("{0}: there is nothing to move", Describe());
        return;
    }
    rawPosition = mover->Position();
    rawRotation = mover->Rotation();
    SetPending();
}

void ZvFollowToObjectEvent::OnProcess(float sinceFire) {
    if (!mover || !destObject) return;
    // The share grows with the time since firing and applies to what is left of the way, not to
    // the whole. At speed 10 it is 0.5 after 0.05 s and 1 after 0.1 s.
    const float share = speed * sinceFire;
    mover->SetPosition(Lerp(mover->Position(), destObject->Position(), share));
    mover->SetRotation(Lerp(mover->Rotation(), destObject->Rotation(), Clamp01(share)));
}

void ZvFollowToObjectEvent::Revert() {
    if (!reset || !mover) return;
    mover->SetPosition(rawPosition);
    mover->SetRotation(rawRotation);
}

void ZvLookAtObject::OnFire() {
    const ObjectPtr object = AffectedObject();
    if (!object || !faceObject) return;
    object->LookAt(faceObject->Position());
    // Drops the pitch and roll that LookAt gave: angles of (20, 90, 0) become (0, 90, 0), so the
    // object stays upright.
    if (onlyYaw) object->SetAngles({0, object->Angles().y, 0});
}

void ZvScaleEvent::OnFire() {
    // The tween carries on from here by itself, so this event needs no OnProcess; it stores no old
    // scale either.
    if (targetTransform) Tween::Scale(targetTransform, Vec3::One * scale, time);
}

void ZvScaleObject::OnFire() {
    if (!scaleObject) scaleObject = AffectedObject();
}

void ZvScaleObject::OnProcess(float sinceFire) {
    // The curve gives the scale itself, not a factor on the former one: a value of 2 sets (2, 2,
    // 2) whatever it was.
    if (scaleObject) scaleObject->SetLocalScale(Vec3::One * scaleCurve.At(sinceFire));
}

// Making and removing

void ZvSpawnObject::Revert() {
    if (autoDestroy) Scene::Destroy(self);
}

void ZvSpawnPrefabEvent::OnFire() {
    if (assetPath.empty()) {
        Logger::Info("{0}: there is no prefab", Describe());
        return;
    }
    if (assetType == EAssetType::EAT_MAX) {
        Logger::Error("Invalid asset type.. check it");
        return;
    }
    if (!spawnTransform) {
        Logger::Error("Invalid transform target.");
        return;
    }
    self =
        AssetCache::Alloc(assetPath, Game::AssetType::Effect, spawnTransform->Position(), spawnTransform->Rotation());
    if (!self) {
        Logger::Error("{0}: can't make {1}", Describe(), assetPath);
        return;
    }
    // Keep::World holds the effect at the place it was made while its parent changes.
    self->SetParent(asChildren ? spawnTransform : spawnTransform->Parent(), Keep::World);
    if (!asChildren) SetAffectedObject(self);
}

void ZvSpawnPrefabEvent::OnEnd() {
    // Only hides the effect; it is not destroyed here.
    if (self) self->SetActive(false);
}

// Messages and materials

void ZvObjectSendMessage::OnFire() {
    if (!target) target = AffectedObject();
    if (!target) return;
    // The type decides which field is sent; whatever is neither String nor Int sends the float.
    target->Send(FuncName, eParamType == ParamType::String ? Value(stringParam)
                           : eParamType == ParamType::Int  ? Value(intParam)
                                                           : Value(floatParam));
}

void ZvMaterialParam::OnFire() {
    // Assigned on each firing, so without a mesh it becomes null and the other two methods do
    // nothing.
    mat = mesh ? mesh->SharedMaterial() : nullptr;
    if (!mat) return;
    matValue = mat->GetFloat(matname);
    SetPending();
}

void ZvMaterialParam::OnProcess(float sinceFire) {
    // The curve runs over 0 to 1, not over seconds: with `fullTime` 3.5, 1.75 s reads it at 0.5,
    // and later times stay at 1. A `fullTime` of 0 takes 1 at once, which avoids dividing by zero.
    if (mat) mat->SetFloat(matname, startCurve.At(fullTime > 0 ? Clamp01(sinceFire / fullTime) : 1));
}

void ZvMaterialParam::Revert() {
    if (mat && bReset) mat->SetFloat(matname, matValue);
}
