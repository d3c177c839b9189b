#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/navigation/Navigation.h"
#include "engine/routine/Routine.h"
#include "engine/scene/SceneObject.h"
#include <string>

namespace Game {
// Places an instance of a prefab below itself when the scene begins.
class PrefabLoader : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(PositionType, int, WordPosition, LocalPosition)

    std::string prefabPath;
    PositionType positionType{};
    Engine::Vec3 position;
    std::string prefabLayer;     // that the instance is moved to
    int prefabAddOrderLayer = 0; // is added to the drawing order of its sprites
    Engine::Ref<Engine::SceneObject> obj;

    void Created() override;
    void Started() override;

    DESCRIBE(PrefabLoader, (Engine::Component), prefabPath, positionType, position, prefabLayer, prefabAddOrderLayer,
             obj)
};

// Attaches an instance of a prefab as soon as the asset loader is ready.
class AttachObject : public Engine::Component {
  public:
    std::string objPath; // of the prefab
    std::string objName; // empty for the prefab's own
    Engine::Vec3 objLocalPosition;
    Engine::Vec3 objLocalRotate; // degrees
    std::string layerName;
    bool useRootLayer = false;                   // the layer of `parentRoot`
    Engine::Ref<Engine::SceneObject> parentRoot; // this object when there is none
    bool disableWhenDone = true;
    bool unLoadBundleInDestroy = false; // the prefab's bundle goes with the instance
    Engine::Ref<Engine::SceneObject> obj;
    float beginTime = 0; // real time

    void Created() override;
    void Enabled() override;
    Engine::Ref<Engine::SceneObject> InstantiateAsset(const Engine::Ref<Engine::SceneObject>& templ);

    DESCRIBE(AttachObject, (Engine::Component), objPath, objName, objLocalPosition, objLocalRotate, layerName,
             useRootLayer, parentRoot, disableWhenDone, unLoadBundleInDestroy, obj, InstantiateAsset)

  private:
    // Returns false while the asset loader isn't ready.
    bool Attach();
    Engine::Routine EnumAttach();
};

// Adds a navigation mesh where it stands, while it is enabled.
class PrefabNavMesh : public Engine::Component {
  public:
    Engine::Ref<Engine::NavigationMesh> m_NavMeshData;
    Engine::PlacedMesh m_NavMeshDataInstance;

    void Enabled() override;
    void Disabled() override;

    DESCRIBE(PrefabNavMesh, (Engine::Component), m_NavMeshData)
};
} // namespace Game

// Objects by key, for cut-scenes.
class CG_ObjectMap : public std::enable_shared_from_this<CG_ObjectMap> {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static std::shared_ptr<CG_ObjectMap> mInstance;

    Engine::OrderedMap<std::string, ObjectPtr> objectMap;

    static CG_ObjectMap& Get();
    static bool Create();

    void setObject(const std::string& key, const ObjectPtr& object);
    // Returns true if the key is known; its object may have been destroyed.
    bool getObject(const std::string& key, ObjectPtr& object) const;

    void reset() { objectMap.clear(); }

    void Destroy() { objectMap.clear(); }

    DESCRIBE(CG_ObjectMap, (), mInstance, objectMap, Get, Create, setObject, getObject, reset, Destroy)
};
