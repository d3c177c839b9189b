/*
 * Gives Lua scripts one flat set of static functions over assets, atlases, scenes, UI events and
 * the device. Many forward a single call. The logic that lives here chooses how long an asset
 * stays loaded, ties copies to the bundle of their template, and turns path and class names into
 * component lists. The class holds no state: loaded things are tracked by Assets, AssetsUnload and
 * SpriteAtlasMgr, so a load and its matching remove must name the same path or atlas.
 * DescribeMembers at the end lists the names under which scripts find the methods.
 */
#include "game/scripting/LuaUtils.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "engine/ui/EventTrigger.h"
#include "game/Hooks.h"
#include "game/assets/AssetCache.h"
#include "game/assets/AssetsUnload.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/config/settings/Configure.h"
#include "game/net/Net.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

REGISTER(Game::LuaUtils)

namespace Game {
using Engine::Ref, Engine::Sprite, Engine::Texture;
using Way = Cache::Unload;

// Lets a loader give up with null before it asks the asset code, and logs the reason. LoadSprite
// with one argument and LoadMaterial use it; the other loaders here pass an empty path on.
static bool HasPath(const std::string& path) {
    if (path.empty()) Logger::Error("path is null");
    return !path.empty();
}

LuaUtils::ObjectPtr LuaUtils::LoadPrefab(const std::string& path) {
    return Assets::Load<Engine::SceneObject>(path, Way::Temp10);
}

LuaUtils::TexturePtr LuaUtils::LoadTexture2D(const std::string& path) {
    const TexturePtr texture = Assets::Load<Texture>(path, Way::WithScene);
    // Only a texture that did load is recorded. It is recorded under its path, which is also what
    // RemoveTexture2D is called with.
    if (texture) AssetsUnload::AddTextures(path, texture);
    return texture;
}

void LuaUtils::RemoveTexture2D(const std::string& path) { AssetsUnload::RemoveTexture2D(path); }

LuaUtils::SpritePtr LuaUtils::LoadSprite(const std::string& path) {
    if (!HasPath(path)) return {};
    // A sprite packed into an atlas has to come from the atlas manager, any other is an asset of
    // its own. The path alone decides which, so scripts need not know how a picture is packed.
    return Dir::IsPackedSprite(path) ? SpriteAtlasMgr::Ins->LoadSprite(path) : Assets::Load<Sprite>(path, Way::Temp10);
}

LuaUtils::SpritePtr LuaUtils::LoadSprite(const std::string& atlas, const std::string& sprite) {
    return SpriteAtlasMgr::Ins->LoadSprite(atlas, sprite);
}

void LuaUtils::RemoveSprite(const std::string& path) { AssetsUnload::RemoveSprite(path); }

std::string LuaUtils::LoadText(const std::string& path) { return Assets::LoadText(path); }

Ref<Engine::Material> LuaUtils::LoadMaterial(const std::string& path) {
    if (!HasPath(path)) return {};
    return AssetCache::LoadObject<Engine::Material>(path, AssetCache::ObjectRef::Always);
}

std::optional<std::string> LuaUtils::LoadLua(const std::string& path) {
    const auto script = Lua::Load(path);
    // The log line and the nullopt go together: a caller can tell a missing script from one that
    // has text, and need not log it again.
    if (!script) Logger::Error("failed to load asset: {0}", path);
    return script ? std::optional(Engine::Text::FromBytes(*script)) : std::nullopt;
}

// Makes a sprite whose rectangle spans the full texture, in pixels: one of 1280 by 720 gives {0,
// 0, 1280, 720}. The size is read at once, so the texture must not be null.
static Ref<Sprite> Whole(const Ref<Texture>& texture) {
    return new Sprite(texture, {0, 0, float(texture->Width()), float(texture->Height())});
}

LuaUtils::SpritePtr LuaUtils::GetSprite(const std::string& path) { return Whole(LoadTexture2D(path)); }

void LuaUtils::SetRendererSprite(const ObjectPtr& object, const std::string& path) {
    // When the load fails, the renderer keeps the sprite it had. The object must already carry a
    // SpriteRenderer, as none is added here.
    if (const TexturePtr texture = LoadTexture2D(path)) object->Get<Engine::SpriteRenderer>()->sprite = Whole(texture);
}

std::string LuaUtils::GetConfigure(const std::string& section, const std::string& key, const std::string& otherwise) {
    return Configure::Get(section, key, otherwise);
}

void LuaUtils::PreloadAtlas(const std::string& atlas) { SpriteAtlasMgr::Ins->Preload(atlas); }

void LuaUtils::RemoveSpriteAtlas(const std::string& atlas) { SpriteAtlasMgr::Ins->Unload(atlas); }

bool LuaUtils::ExistFile(const std::string& path) {
    // A path that starts with "Assets" is used as it stands; any other is taken to lie in the
    // settings folder, so "team.txt" becomes SettingPath + "team.txt".
    return Engine::File::Exists(path.starts_with("Assets") ? path : std::string(Dir::SettingPath) + path);
}

std::uint32_t LuaUtils::GetFileCRC(const std::string& path) {
    // The ending picks the folder: "Session.lua" is read from "Assets/_Game/Lua/Session.lua",
    // anything else from the settings folder. Unlike in ExistFile, a leading "Assets" makes no
    // difference.
    const std::string folder = path.ends_with(".lua") ? "Assets/_Game/Lua/" : std::string(Dir::SettingPath);
    const Engine::Bytes bytes = Engine::File::ReadBytes(folder + path);
    // EF BB BF is the UTF-8 byte-order mark. The size is tested first because three bytes are
    // read; an empty file or one of two bytes counts as having no mark.
    const bool hasMark = bytes.size() > 2 && bytes[0] == 0xEF && bytes[1] == 0xBB && bytes[2] == 0xBF;
    return Utils::CalcCRC32(bytes, static_cast<int>(bytes.size()), hasMark ? 3 : 0, 0);
}

LuaUtils::ObjectPtr LuaUtils::InstantiateFromAB(const ObjectPtr& source) {
    const ObjectPtr copy = Engine::Scene::Copy(source);
    // Registers the copy against its source. DestroyABObject undoes this, so a copy made here
    // should end there and not by a bare Scene::Destroy.
    Assets::AddObjectRef(source, copy);
    return copy;
}

void LuaUtils::DestroyABObject(const ObjectPtr& object) {
    if (!object) return;
    // The reference is given back while the object still exists, because Assets is handed the
    // object itself to do so.
    Assets::DecObjectRef(object);
    Engine::Scene::Destroy(object);
}

void LuaUtils::SetUnloadWithScene(const ObjectPtr& object) { Assets::ChangeBundleUnload(object, Way::WithScene); }

std::string LuaUtils::BundleRefInfo() { return Assets::GetBundleRefInfo(); }

void LuaUtils::AddEventTrigger(const ObjectPtr& object, int type, const EventHandler& handler) {
    // The trigger component is added on the first call and shared by later ones on the same
    // object. The number from the script is cast without a range check, so it has to be a value of
    // UiEventKind.
    object->GetOrAdd<Engine::EventTrigger>()->Add(static_cast<Engine::UiEventKind>(type), handler);
}

void LuaUtils::ClearChild(const ObjectPtr& parent) {
    // Runs from the last child to the first, so a child that leaves the list at once doesn't shift
    // those still to come. Three children are visited as 2, 1, 0; counting up could skip one.
    for (int i = parent->ChildCount() - 1; i >= 0; --i) Engine::Scene::Destroy(parent->Child(i));
}

void LuaUtils::TweenComplete(const Engine::Tween& tween) { tween.Complete(); }

void LuaUtils::GetComponentList(const ObjectPtr& root, const std::vector<std::string>& list, Objects& comps) {
    comps.clear();
    // A last name without a partner is ignored: five names give the pairs at 0 and 2. Writing i +
    // 1 on the left also keeps an empty list out of the loop, where size() - 1 would wrap around
    // to a huge number.
    for (std::size_t i = 0; i + 1 < list.size(); i += 2) {
        const std::string &path = list[i], &type = list[i + 1];
        const ObjectPtr found = root->Child(path);
        if (!found) {
            Logger::Error("can not find transform {0} in {1}", path, root);
            if (!type.empty()) Logger::Error("can not get component {0} in {1}", type, found);
        }
        // A path that isn't found still adds a null, so pair k is always entry k of the result.
        // For example, {"A", "", "B", "Engine.SpriteRenderer"} gives the object A at 0 and the
        // renderer of B at 1.
        if (!found || type.empty())
            comps.emplace_back(found);
        else
            comps.emplace_back(found->Get(type));
    }
}

void LuaUtils::UIResNormalization(const ObjectPtr& ui) { Hooks::calls->CheckScreen(ui); }

void LuaUtils::OpenUrl(const std::string& url) { Engine::Device::OpenAddress(url); }

void LuaUtils::Disconnect() { UNet::Net::Disconnect(); }

bool LuaUtils::IsAndroid() { return Utils::IsAndroid(); }

bool LuaUtils::IsIphone() { return Utils::IsIOS(); }

void LuaUtils::GC() { Lua::GC(); }

bool LuaUtils::IsPackFirstLevel() {
    // While there is no package info the answer is false.
    return PackageInfo::Instance && PackageInfo::Instance->packType == EPackType::FirstLevel;
}

// Both forms of LoadSprite are described apart from the MEMBERS lists, because the bare name of an
// overloaded method is ambiguous; Overload picks one by its signature. A further overload needs a
// line of its own in the same way.
template <class Reader>
void LuaUtils::DescribeMembers(Reader& d) {
    MEMBERS(LuaUtils, CreateListObject, CreateStringList, CreateIntList, CreateUIntList, CreateComponentList,
            CreateStringDictionary, LoadPrefab, LoadTexture2D, RemoveTexture2D, RemoveSprite, LoadText, LoadMaterial,
            LoadLua, GetSprite, SetRendererSprite, GetConfigure, PreloadAtlas, RemoveSpriteAtlas, ExistFile, GetFileCRC,
            LoadSubFiles, OpenFile, InstantiateFromAB, DestroyABObject, SetUnloadWithScene, BundleRefInfo)
    MEMBERS(LuaUtils, AddEventTrigger, ClearChild, TweenComplete, GetComponentList, UIResNormalization, OpenUrl,
            Disconnect, IsAndroid, IsIphone, GC, IsPackFirstLevel)
    d.Member("LoadSprite", Engine::Overload<SpritePtr(const std::string&)>(&LuaUtils::LoadSprite));
    d.Member("LoadSprite", Engine::Overload<SpritePtr(const std::string&, const std::string&)>(&LuaUtils::LoadSprite));
}
} // namespace Game
