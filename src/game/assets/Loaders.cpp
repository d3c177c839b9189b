/*
 * Components that bring prefabs and navigation meshes into a scene, and a shared map of objects by
 * key. PrefabLoader sets up the asset cache if nobody has, then places its instance when it
 * starts. AttachObject tries at creation and, while the loader isn't ready, again each frame
 * through a routine. PrefabNavMesh ties its mesh to being enabled. The object map is made on first
 * use and belongs to a static pointer.
 */
#include "game/assets/Loaders.h"
#include "core/Logger.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/assets/AssetsUnload.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(PrefabLoader, AttachObject, PrefabNavMesh, CG_ObjectMap)

static constexpr float QuietSeconds = 1; // after which a missing prefab is an error

void PrefabLoader::Created() {
    if (AssetCache::IsInit()) return;
    AssetCache::Init(); // the scene was started on its own
    Assets::Initialize(/*manifest=*/nullptr, /*then=*/{}, /*moment=*/true);
}

void PrefabLoader::Started() {
    // An instance from Alloc is used as it is. Only without one is the prefab loaded and copied.
    obj = AssetCache::Alloc(prefabPath, AssetType::Prefab);
    if (!obj) {
        const auto prefab = AssetCache::LoadObject<SceneObject>(prefabPath, AssetCache::ObjectRef::Always);
        if (!prefab) {
            Logger::Error("{0}: there is no template {1}", Object(), prefabPath);
            return;
        }
        obj = Scene::Copy(prefab);
    }

    // The local scale is read before the change of parent and written back after it, so the
    // instance keeps the scale it came with.
    const Vec3 scale = obj->LocalScale();
    obj->SetParent(Object());
    obj->SetLocalScale(scale);
    if (positionType == PositionType::LocalPosition)
        obj->SetLocalPosition(position);
    else if (positionType == PositionType::WordPosition)
        obj->SetPosition(position);
    Utils::ChangeLayer(obj, prefabLayer, /*isContainChilds=*/true);
    Utils::SetSpriteRenderAddOrderInLayer(obj, prefabAddOrderLayer, /*isContainChilds=*/true);
}

void AttachObject::Created() {
    // Attach measures its quiet time from here, so this has to be set before the first try.
    beginTime = Time::Real();
    if (!parentRoot) parentRoot = Object();
    if (IsActive()) Attach();
}

void AttachObject::Enabled() {
    // With an instance in place, enabling again does nothing. Without one, for example after a
    // missing prefab, it starts a new round of tries.
    if (!obj) Start(EnumAttach());
}

Routine AttachObject::EnumAttach() {
    while (!Attach()) co_await NextFrame();
}

Ref<SceneObject> AttachObject::InstantiateAsset(const Ref<SceneObject>& templ) {
    if (!templ) return {};

    const auto instance = Scene::Copy(templ, {.parent = parentRoot});
    instance->SetName(objName.empty() ? templ->Name() : objName);
    instance->SetLocalPosition(objLocalPosition);
    instance->SetLocalAngles(objLocalRotate);
    return instance;
}

// True means that trying can stop, not that there is an instance: an empty path and a missing
// prefab also return true.
bool AttachObject::Attach() {
    if (obj || objPath.empty()) return true;
    if (!Assets::IsInit()) return false;

    const auto templ = Assets::Load<SceneObject>(objPath, Assets::Way::Temp10);
    if (!templ) {
        // With a beginning at 20 s, a prefab missing at 20.5 passes silently and one missing at
        // 21.5 is logged.
        if (Time::Real() - beginTime > QuietSeconds) Logger::Error("Assets.Load " + objPath + " fail");
        return true;
    }

    obj = InstantiateAsset(templ);
    if (!layerName.empty()) {
        const int layer = Layers::Number(layerName);
        if (layer < 0) Logger::Error("layer error.");
        Utils::setLayer(obj, layer);
    }
    // This comes after the named layer, so the root's layer wins when both are set.
    if (useRootLayer && parentRoot) Utils::setLayer(obj, parentRoot->Layer());
    // Reached only with a prefab found. After a failed load the component stays enabled.
    if (disableWhenDone) SetEnabled(false);
    if (unLoadBundleInDestroy)
        obj->Add<UnloadBundleInDestroy>()->SetUnloadBundle(objPath, /*paramUnloadAllLoadedObjecgs=*/true);
    return true;
}

void PrefabNavMesh::Enabled() {
    if (m_NavMeshDataInstance || !m_NavMeshData) return;
    // The place is read at this moment, from the object that carries the component.
    m_NavMeshDataInstance = Navigation::AddMesh(m_NavMeshData, Object()->Position(), Object()->Rotation());
    m_NavMeshDataInstance.SetOwner(this);
}

void PrefabNavMesh::Disabled() {
    m_NavMeshDataInstance.Remove();
    // The emptied handle lets the next Enabled pass its first test and add the mesh again, where
    // the object stands by then.
    m_NavMeshDataInstance = {};
}
} // namespace Game

std::shared_ptr<CG_ObjectMap> CG_ObjectMap::mInstance;

CG_ObjectMap& CG_ObjectMap::Get() {
    if (!mInstance) mInstance = std::make_shared<CG_ObjectMap>();
    return *mInstance;
}

bool CG_ObjectMap::Create() {
    Get();
    return true;
}

void CG_ObjectMap::setObject(const std::string& key, const ObjectPtr& object) {
    // A null object leaves an earlier entry under the key untouched.
    if (!object) return;

    // A different name under a known key is logged, yet the new object still takes the key. One
    // with the same name replaces the old one silently.
    if (const ObjectPtr raw = objectMap.Get(key); raw && raw->Name() != object->Name())
        Game::Logger::Error("[CG] CG_ObjectMap has comflict key: " + key + " rawObject: " + raw->Name() +
                            " newObject: " + object->Name());
    objectMap.erase(key);
    objectMap[key] = object;
}

bool CG_ObjectMap::getObject(const std::string& key, ObjectPtr& object) const {
    const ObjectPtr* found = objectMap.Find(key);
    // `object` is written in either case, so an unknown key clears what the caller had in it.
    object = found ? *found : nullptr;
    return found;
}
