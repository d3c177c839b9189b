/*
 * Turns a picture's path into a sprite cut from an atlas. The path's last folder names the atlas,
 * GetAtlas loads it or takes it from lstAtlas, and the file's stem names the sprite in it. The
 * engine's own requests for atlases reach the same GetAtlas through a handler. Both ways need the
 * asset loader to be initialised, and log an error otherwise. The loader's asynchronous load of
 * packed sprites doesn't use atlases: it opens the folder's sheet and caches all of its sprites at
 * once.
 */
#include "game/assets/SpriteAtlasMgr.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/Hooks.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/MissingAsset.h"
#include "game/config/tables/ContentNames.h"
#include "game/package/Dir.h"
#include "game/utils/RunState.h"

namespace Game {
using namespace Engine;
REGISTER(SpriteAtlasMgr)

static const ContentNames sheets("Resources/*.spriteatlas", {{"", Names::File("Resources/{0}")}});

std::shared_ptr<SpriteAtlasMgr> SpriteAtlasMgr::Ins = std::make_shared<SpriteAtlasMgr>();

void SpriteAtlasMgr::InitAtlasRequested() {
    if (RunState::IsServer()) return;
    // Removing first keeps the handler registered once however often this runs; a second one would
    // answer each request twice.
    SpriteAtlas::Requested().Remove(Ins, &SpriteAtlasMgr::OnAtlasRequested);
    SpriteAtlas::Requested().Add(Ins, &SpriteAtlasMgr::OnAtlasRequested);
}

// The taker is called only with a loaded atlas. If the hook returns true, the loader isn't ready
// or the load fails, it gets no call, not even one with null.
void SpriteAtlasMgr::OnAtlasRequested(std::string name, SpriteAtlas::Taker action) {
    if (Hooks::calls->CheckPicture(name, "")) return;
    if (!Assets::IsInit()) {
        Logger::Error("资源加载尚未初始化，无法加载图集:{0}", name);
        return;
    }
    if (const auto atlas = GetAtlas(name)) action(atlas);
}

Ref<SpriteAtlas> SpriteAtlasMgr::GetAtlas(const std::string& name) {
    if (const AtlasPtr* known = lstAtlas.Find(name)) return *known;

    const auto atlas = Assets::Load<SpriteAtlas>(GetAtlasPath(name), Assets::Way::WithScene);
    // A failed load is stored as well, so the same name isn't tried again until Unload or ClearAll
    // drops the entry.
    lstAtlas.Add(name, atlas);
    return atlas;
}

std::string SpriteAtlasMgr::GetAtlasPath(std::string_view name) {
    // "Common" becomes "UI/Common/Common.spriteatlas" under Textures, while the folder of "Num"
    // lies directly under Textures.
    std::string_view folder = "UI/";
    if (name == "Num") folder = "";
    if (name == "UI_CommonD") folder = "UI/Dynamic/";
    return Text::Format("Assets/_Game/AssetBundle/Textures/{0}{1}/{1}.spriteatlas", folder, name);
}

std::string SpriteAtlasMgr::GetAtlasName(std::string_view path) {
    // Pictures at any depth under Num share one atlas. Elsewhere the last folder decides:
    // "UI/Common/ok.png" gives "Common".
    if (path.starts_with("Num") || path.starts_with("Assets/_Game/AssetBundle/Textures/Num")) return "Num";
    const auto pieces = Text::Pieces(path, "/", Text::Empty::Drop);
    return pieces.size() < 2 ? "" : std::string(pieces[pieces.size() - 2]);
}

Ref<Sprite> SpriteAtlasMgr::LoadSprite(const std::string& path) {
    if (Assets::IsInit()) return LoadSprite(GetAtlasName(path), Path::StemOf(path));
    Logger::Error("资源加载尚未初始化，无法加载图片:{0}", path);
    return {};
}

Ref<Sprite> SpriteAtlasMgr::LoadSprite(const std::string& atlasName, const std::string& picName) {
    if (!Assets::IsInit()) {
        Logger::Error("资源加载尚未初始化，无法加载图片:{0} - {1}", atlasName, picName);
        return {};
    }

    const auto atlas = atlasName.empty() ? nullptr : GetAtlas(atlasName);
    if (!atlas) {
        Logger::Error("can not load atlas: {0}", atlasName);
        return {};
    }

    // Asked only once the atlas is there. If the answer is true, the caller gets no sprite and
    // nothing is logged here.
    if (Hooks::calls->CheckPicture(atlasName, picName)) return {};
    const auto sprite = atlas->Find(picName);
    if (!sprite) Logger::Error("can not load sprite: {0} in atlas: {1}", picName, atlasName);
    return sprite;
}

void SpriteAtlasMgr::Unload(const std::string& name) {
    const std::string path = GetAtlasPath(name);
    // If the entry stayed, the next GetAtlas would return it and never load the atlas again.
    lstAtlas.Remove(name);
    Assets::UnloadBundle<SpriteAtlas>(path, AssetsUnload::UnloadAllLoadedObjects());
}

void SpriteAtlasMgr::OnLoadingScene() {
    // Entries of failed loads go as well, so a scene change gives those names another try.
    for (const std::string& name : lstAtlas.Keys())
        if (name != "UI_Loading") Unload(name);
}

// The asset loader's sprites

Ref<Sprite> Assets::LoadSprite(std::string_view path) {
    if (path.empty()) {
        Logger::Error("path is null");
        return {};
    }
    return Dir::IsPackedSprite(path) ? SpriteAtlasMgr::Ins->LoadSprite(std::string(path))
                                     : Load<Sprite>(path, Way::Temp10);
}

// The sprites of a folder are parts of one sheet. One of them brings in all.
Routine Assets::LoadPackedSpriteAsnc(std::string path, Then<Sprite> then, Way way) {
    if (path.empty()) co_return then({});
    if (!IsInit()) {
        Logger::Error("--> Assets.Load<T> can NOT be called before Assets.Initialize");
        co_return then({});
    }

    // Held across the waits below, to tell whether the loader that began this still exists and is
    // still the current one.
    const Ref<Assets> self = ins;
    const std::string bundlePath = BundlePath(path, TypeOf<Sprite>());
    if (auto found = self->cache->Get<Sprite>(bundlePath)) co_return then(found);

    const std::string folder = Path::FolderOf(bundlePath);
    // The sheet is named after its folder: for "UI/Common/ok.png" it is "UI/Common/Common.png".
    const std::string sheet = folder + "/" + Path::NameOf(folder) + ".png";
    const std::string name = self->version->GetBundleNameByFileName(sheet);
    if (name.empty()) {
        Logger::Error("failed to load asset: {0}{1}", path, MissingAsset::Source(path));
        co_return then({});
    }

    float start = Time::Real();
    co_await self->LoadBundleAsync(name, sheet, way);
    if (bDebugShowLoadTime) Logger::Info("Assets.Load bundle {0} times = {1}", name, Time::Real() - start);
    const auto bundle = self && self == ins ? self->Opened(name) : nullptr;
    if (!bundle) {
        Logger::Error("--> Assets.Load<T> failed to load bundle {0} for packed sprite : {1}", name, bundlePath);
        co_return then({});
    }

    start = Time::Real();
    const auto request = bundle->LoadAllLater<Sprite>(sheet);
    co_await request;
    if (!self) co_return then({});

    Ref<Sprite> wanted;
    // Each sprite is cached under the path by which it would be asked for, so a later request for
    // a neighbour ends at the cache lookup above.
    for (const Ref<Sprite>& sprite : request->result) {
        if (sprite->Name() == Path::StemOf(bundlePath)) wanted = sprite;
        self->cache->Add(folder + "/" + sprite->Name() + ".png", sprite, way);
    }
    if (bDebugShowLoadTime) Logger::Info("Asset.Load(ab) file {0}, use time {1}", bundlePath, Time::Real() - start);
    if (!wanted) Logger::Info("Asset.Load(ab) file {0} is null", bundlePath);
    then(wanted);
}
} // namespace Game
