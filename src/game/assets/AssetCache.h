#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"
#include "game/assets/Assets.h"
#include <deque>
#include <optional>

namespace Game {
// What callers take prefabs for. It is kept and not interpreted.
DEFINE_ENUM(AssetType, int, Object, Text, Sprite, Texture, Prefab, Audio, Material, OnlyOne = 9, LimitMaxShow,
            AIStaticMesh, AISkeletalMesh, Monster, Effect, DropItem, PlayerSkill, Bullet, Vehicle)

// Reusable instances of prefabs, a pool for each prefab path. It belongs to the scene and ends with it.
class AssetCache : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // The pool of one prefab.
    struct Info {
        AssetType type = AssetType::Object;
        ObjectPtr root;                           // idle instances hang below it
        ObjectPtr templ;                          // the prefab; null if it couldn't be loaded
        SimpleDictionary<int, ObjectPtr> useList; // handed out, by instance id
        std::deque<ObjectPtr> unuseList;          // idle; the oldest goes out first
    };

    // What LoadObject does with the asset: None loads it, Always also holds it, and Not drops the one that is held.
    DEFINE_NESTED_ENUM(ObjectRef, int, None, Always, Not)

    static Engine::Ref<AssetCache> Ins;

    SimpleDictionary<std::string, std::shared_ptr<Info>> cacheList;        // by prefab path
    SimpleDictionary<int, std::string> objectPath;                         // of every instance, by its id
    SimpleDictionary<std::string, ObjectPtr> onlyList;                     // single instances, by prefab path
    SimpleDictionary<std::string, Engine::Ref<Engine::Object>> objectList; // held assets, by path

    static void Init();

    static bool IsInit() { return bool(Ins); }

    static ObjectPtr GetRoot() { return Ins->Object(); }

    // Hands out an instance; null when there is no such prefab. The path may be a short one.
    static ObjectPtr Alloc(std::string_view path, AssetType type, std::optional<Engine::Vec3> position = {},
                           std::optional<Engine::Rotation> rotation = {});
    // Takes an instance back. An object that no pool has made is destroyed.
    static void Free(const ObjectPtr& obj);

    // ---- These take full paths only.

    // Makes the pool with `count` idle instances, unless there is one.
    static void Cache(const std::string& path, AssetType type, int count);
    // Adds `n` idle instances; returns false if there is no pool, or it has `max` instances already.
    static bool Cache(const std::string& path, int n, int max);
    // Destroys all instances. Without `remove` the empty pool stays, and hands out nothing more.
    static void Destroy(const std::string& path, bool remove);
    // Destroys the idle instances, and the pool if none is handed out.
    static void DestroyFromCache(const std::string& path);
    static void Destroy();

    // Returns the single instance of a path.
    static ObjectPtr LoadOnly(const std::string& path);
    static ObjectPtr LoadOnly(const std::string& path, Engine::Vec3 position, Engine::Rotation rotation);

    template <class T>
    static Engine::Ref<T> LoadObject(const std::string& path, ObjectRef opt, bool showError = true) {
        return LoadObject(path, Engine::TypeOf<T>(), opt, showError).template As<T>();
    }

    static Engine::Ref<Engine::Object> LoadObject(const std::string& path, const Engine::Type& type, ObjectRef opt,
                                                  bool showError);

    static bool Has(const ObjectPtr& obj);
    static bool Has(const std::string& path);
    static std::string GetPath(const ObjectPtr& obj);

    void Destroyed() override;

    DESCRIBE_CLASS(AssetCache, (Engine::Component));

  private:
    using Pool = std::shared_ptr<Info>; // making an instance may change the list of pools

    static Pool Find(std::string_view path);
    static ObjectPtr TakeIdle(Info& pool);
    static ObjectPtr New(const ObjectPtr& templ, const std::string& path, const ObjectPtr& parent);
    static void Delete(const ObjectPtr& instance, bool remove);
};

// Checks asset paths against the rules by which content is packed into bundles.
class AssetBundleCheck {
  public:
    // Returns true if a rule allows the path. Logs an error if one forbids it.
    static bool Check(const std::string& path);

    DESCRIBE(AssetBundleCheck, (), Check)
};
} // namespace Game
