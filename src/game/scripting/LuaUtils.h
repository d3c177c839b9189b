#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Value.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Engine {
class Material;
class Sprite;
class Texture;
class Tween;
struct UiEventData;
} // namespace Engine

namespace Game {
// Short methods for scripts: loading and screens; app/scripting/LuaUtils.cpp adds the way through the start. A load
// that fails gives null, and the log tells why.
class LuaUtils {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using SpritePtr = Engine::Ref<Engine::Sprite>;
    using TexturePtr = Engine::Ref<Engine::Texture>;
    using Objects = std::vector<Engine::Ref<Engine::Object>>; // scene objects and components

    static std::vector<Engine::Value> CreateListObject() { return {}; }

    static std::vector<std::string> CreateStringList() { return {}; }

    static std::vector<int> CreateIntList() { return {}; }

    static std::vector<std::uint32_t> CreateUIntList() { return {}; }

    static Objects CreateComponentList() { return {}; }

    static Engine::OrderedMap<std::string, std::string> CreateStringDictionary() { return {}; }

    // Templates, texts and single sprites are let go ten seconds after their last use, textures with the scene.
    static ObjectPtr LoadPrefab(const std::string& path);
    static TexturePtr LoadTexture2D(const std::string& path);
    static void RemoveTexture2D(const std::string& path);
    static SpritePtr LoadSprite(const std::string& path); // also of an atlas
    static SpritePtr LoadSprite(const std::string& atlas, const std::string& sprite);
    static void RemoveSprite(const std::string& path);
    static std::string LoadText(const std::string& path);
    static Engine::Ref<Engine::Material> LoadMaterial(const std::string& path); // kept for the rest of the run
    static std::optional<std::string> LoadLua(const std::string& path);
    static SpritePtr GetSprite(const std::string& path); // a new one over a whole texture, which must exist
    static void SetRendererSprite(const ObjectPtr& object, const std::string& path);
    static std::string GetConfigure(const std::string& section, const std::string& key, const std::string& otherwise);
    static void PreloadAtlas(const std::string& atlas);
    static void RemoveSpriteAtlas(const std::string& atlas);

    // In the project folder, which only developers have.
    static bool ExistFile(const std::string& path);
    static std::uint32_t GetFileCRC(const std::string& path); // without a byte-order mark

    static std::vector<Engine::Value> LoadSubFiles(const std::string& root, const std::string& extension) { return {}; }

    static void OpenFile(const std::string& path) {}

    // A copy keeps its template's bundle open until it is destroyed here.
    static ObjectPtr InstantiateFromAB(const ObjectPtr& source);
    static void DestroyABObject(const ObjectPtr& object);
    static void SetUnloadWithScene(const ObjectPtr& object);
    static std::string BundleRefInfo();

    using EventHandler = Engine::Callback<void(std::shared_ptr<Engine::UiEventData>)>;
    static void AddEventTrigger(const ObjectPtr& object, int type, const EventHandler& handler);
    static void ClearChild(const ObjectPtr& parent);
    static void TweenComplete(const Engine::Tween& tween);
    // Pairs of a path below the root and a class name, which is empty for the object itself. Each pair gives one entry.
    static void GetComponentList(const ObjectPtr& root, const std::vector<std::string>& list, Objects& comps);
    static void UIResNormalization(const ObjectPtr& ui);

    static void OpenUrl(const std::string& url);
    static void Disconnect();
    static bool IsAndroid();
    static bool IsIphone();
    static void GC();

    static bool IsPackFirstLevel();

    DESCRIBE_CLASS(LuaUtils, ()); // in the source
};
} // namespace Game
