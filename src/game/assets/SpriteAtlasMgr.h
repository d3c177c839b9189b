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

    SimpleDictionary<std::string, AtlasPtr> lstAtlas; // by name; null where a load has failed

    // Serves the engine's requests for atlases from now on. Does nothing on the room server.
    void InitAtlasRequested();
    void OnAtlasRequested(std::string name, Engine::SpriteAtlas::Taker action);

    AtlasPtr GetAtlas(const std::string& name);
    static std::string GetAtlasPath(std::string_view name);
    // Returns the atlas of a sprite's path; an empty name for a path that has none.
    static std::string GetAtlasName(std::string_view path);
    SpritePtr LoadSprite(const std::string& path);
    SpritePtr LoadSprite(const std::string& atlasName, const std::string& picName);

    void Preload(const std::string& name) { GetAtlas(name); }

    void Unload(const std::string& name);
    // Unloads all atlases but the loading screen's.
    void OnLoadingScene();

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
