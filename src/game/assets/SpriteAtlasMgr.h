#pragma once
#include "core/SimpleDictionary.h"
#include "engine/bundle/SpriteAtlas.h"

namespace Game {
// Loads sprite atlases when a picture needs them, and gives single sprites by path.
class SpriteAtlasMgr {
  public:
    using AtlasPtr = Engine::Ref<Engine::SpriteAtlas>;
    using SpritePtr = Engine::Ref<Engine::Sprite>;
    static std::shared_ptr<SpriteAtlasMgr> Ins;

    SimpleDictionary<std::string, AtlasPtr> lstAtlas; // none where a load has failed

    void InitAtlasRequested(); // returns the pictures; not on the room server
    void OnAtlasRequested(std::string name, Engine::SpriteAtlas::Taker action);
    AtlasPtr GetAtlas(const std::string& name);
    static std::string GetAtlasPath(std::string_view name);
    static std::string GetAtlasName(std::string_view path); // empty for a path that has none
    SpritePtr LoadSprite(const std::string& path);
    SpritePtr LoadSprite(const std::string& atlasName, const std::string& picName);

    void Preload(const std::string& name) { GetAtlas(name); }

    void Unload(const std::string& name);
    void OnLoadingScene(); // unloads all but the loading screen's

    void ClearAll() { lstAtlas.Clear(); }

    DESCRIBE_CLASS(SpriteAtlasMgr, ()) {
        MEMBERS(SpriteAtlasMgr, Ins, InitAtlasRequested, GetAtlas, GetAtlasPath, GetAtlasName, Preload, Unload,
                OnLoadingScene, ClearAll)
        d.Member("LoadSprite", Engine::Overload<SpritePtr(const std::string&)>(&SpriteAtlasMgr::LoadSprite));
        d.Member("LoadSprite",
                 Engine::Overload<SpritePtr(const std::string&, const std::string&)>(&SpriteAtlasMgr::LoadSprite));
    }
};
} // namespace Game
