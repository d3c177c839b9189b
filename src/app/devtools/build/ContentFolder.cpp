/*
 * Sorts a content folder's files into bundled assets, films, sound banks and files for the app,
 * and works out which assets need which others. The constructor lists the folder, places its
 * files, and only then runs a Reader over the finished asset map. The Reader loads assets through
 * the engine's store and notes what they ask for as references. Packed later uses these to write
 * whole paths, and BundlesOf follows them to the bundles an asset needs.
 */
#include "app/devtools/build/ContentFolder.h"
#include "app/startup/bundles/BundleTables.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/voice/BundleWwise.h"
#include "engine/Error.h"
#include "engine/bundle/AssetStore.h"
#include "engine/io/File.h"
#include "engine/reflect/Type.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/assets/bundles/BundleScene.h"
#include <algorithm>
#include <filesystem>

namespace Game {
using namespace Engine;
using Engine::Path::EndingOf;

constexpr std::string_view resources = "Assets/_Game/AssetBundle/", sceneEnding = ".scene";

// Reads every asset as the game does, and notes which others it asks for.
class ContentFolder::Reader final : public AssetStore {
  public:
    // The lower-case index must be complete before the first read, because reading one asset can
    // ask for any other.
    explicit Reader(OrderedMap<std::string, Asset>& all) : assets(all), self(*this) {
        for (auto& [path, asset] : assets) byLowerPath[Text::Lower(path)] = path;
        for (auto& [path, asset] : assets) Read(path);
    }

    ~Reader() override { EndAll(); }

    std::optional<Bytes> BytesOf(std::string_view path) override {
        const Asset* asset = assets.Find(path);
        return asset ? std::optional(File::ReadBytes(asset->file)) : std::nullopt;
    }

    // Learns who asks for what. A request for the asset being read is not noted, nor is one that
    // resolves to nothing. Otherwise the text as written becomes the key and the whole path its
    // value, and the found asset is read in turn.
    std::string StoredPath(std::string_view path, const Type& wanted) const override {
        const std::string found = Resolve(path, wanted);
        if (found.empty() || found == reading) return found;
        if (!reading.empty()) assets.at(reading).references.insert_or_assign(std::string(path), found);
        self.Read(found);
        return found;
    }

  private:
    void Read(const std::string& path) {
        // Marking the path before loading it ends cycles of references.
        if (!begun.Add(path)) return;
        // Requests made during a nested read belong to the inner asset, so the outer path is put
        // back afterwards.
        const std::string outer = std::exchange(reading, path);
        // Settings and scripts, placed under SettingGen and LuaGen, match neither branch and so
        // get no references.
        if (path.ends_with(sceneEnding)) {
            Assembly asTemplate(true); // no hook runs, and the objects stay in no scene
            TreeFile::ReadScene(File::ReadText(assets.at(path).file), path,
                                [&](std::string_view other, const Type& wanted) { return Load(other, wanted); });
        } else if (path.starts_with(resources) || !path.starts_with("Assets/_Game/"))
            Load(path, TypeOf<Object>());
        reading = outer;
    }

    // Ignores case and returns the asset map's own spelling, or nothing. For example
    // "X/Resources/UI/Panel" is first tried as it is, then cut after "/Resources/" (11 characters)
    // to "UI/Panel", tried as "Assets/_Game/AssetBundle/UI/Panel", and last with the endings that
    // suit the wanted type.
    std::string Resolve(std::string_view path, const Type& wanted) const {
        auto known = [&](const std::string& whole) { return byLowerPath.Get(Text::Lower(whole)); };
        if (auto found = known(std::string(path)); !found.empty()) return found;
        if (const auto root = path.rfind("/Resources/"); root != path.npos) path.remove_prefix(root + 11);
        const std::string whole = std::string(path.starts_with("Assets/") ? "" : resources).append(path);
        if (auto found = known(whole); !found.empty()) return found;
        for (std::string_view ending : AssetKind::EndingsOf(wanted))
            if (auto found = known(whole + std::string(ending)); !found.empty()) return found;
        return {};
    }

    OrderedMap<std::string, Asset>& assets;
    OrderedMap<std::string, std::string> byLowerPath;
    OrderedSet<std::string> begun;
    std::string reading;
    Reader& self; // finding an asset reads it
};

namespace {
struct Listing {
    std::vector<std::string> files;
    std::vector<std::string> others; // links that lead outside or to folders, pipes, devices
};

// Names are relative to the folder, which must come without a trailing slash because size() + 1
// skips the separator.
Listing List(const std::string& folder) {
    namespace fs = std::filesystem;
    Listing listing;
    // The final slash keeps a sibling such as "content2" from counting as inside "content".
    const std::string inside = fs::canonical(folder).native() + "/";
    for (auto at = fs::recursive_directory_iterator(folder); at != fs::recursive_directory_iterator(); ++at) {
        std::error_code error;
        if (at->path().filename().native().starts_with('.')) { // an editor's or the system's
            at.disable_recursion_pending();
            continue;
        }
        if (!at->is_symlink() && at->is_directory()) continue;

        // With an error code, a broken link yields an empty path instead of throwing, and so lands
        // in others.
        const bool isInside = !at->is_symlink() || fs::canonical(at->path(), error).native().starts_with(inside);
        const bool isFile = isInside && at->is_regular_file(error);
        (isFile ? listing.files : listing.others).push_back(at->path().native().substr(folder.size() + 1));
    }
    // Directory order is unspecified; sorting makes the order of placing repeatable, and with it
    // the spelling that CheckSpelling meets first.
    std::ranges::sort(listing.files);
    return listing;
}

// The packed game compares names in lower case, so a folder has one spelling.
void CheckSpelling(const std::vector<std::string>& files) {
    OrderedMap<std::string, std::string> known;
    for (const char* folder : {"AutoAudio", "Build", "Lua", "Raw", "Resources", "Scenes", "Setting", "app"})
        known[Text::Lower(folder)] = folder;

    for (const std::string& file : files) {
        const std::string folder = Path::FolderOf(file);
        // An earlier entry stays, so later files are held to the first spelling. The names above
        // come before any file: one in "lua" is reported against "Lua" even if no such folder
        // exists.
        const std::string& spelling = known.try_emplace(Text::Lower(folder), folder).first->second;
        if (spelling != folder) Log::Error(file + ": this folder is also called \"" + spelling + "\"");
    }
}
} // namespace

std::vector<std::string> ContentFolder::FilesOf(const std::string& folder) { return List(folder).files; }

ContentFolder::ContentFolder(std::string folder) : root(std::move(folder)) {
    if (!Folder::Exists(root)) throw Error("There is no folder \"" + root + "\".");
    const Listing listing = List(root);
    for (const std::string& name : listing.others) Log::Error(name + ": only files of the content folder are packed");
    CheckSpelling(listing.files);
    for (const std::string& name : listing.files) Place(name);
    // The constructor does all the work and leaves its results in assets, so the files must be
    // placed before this.
    Reader reader(assets);
}

std::string ContentFolder::SoundFolder() const { return root + "/" + BundleWwise::GetTwoLayerPlatformFolder(); }

bool ContentFolder::IsBuiltIn(std::string_view name) {
    constexpr std::string_view Starts[] = {"Scenes/Empty.scene",
                                           "Scenes/Entry.scene",
                                           "Scenes/OnlineServer.scene",
                                           "Resources/Texture/",
                                           "Resources/Prefabs/Entry/",
                                           "Resources/Prefabs/UI/UI_UpdateTip.prefab",
                                           "Resources/Materials/UiImageGreyRes.mat"};
    return std::ranges::any_of(Starts, [&](std::string_view start) { return name.starts_with(start); });
}

// Returns the own bundle of what the entry screen fetches before all else, or nothing.
static std::string IntroBundleOf(std::string_view resource) {
    if (resource == "Prefabs/Player/LaunchMovie.prefab") return Update::UpdaterIntroduce::NamePlayerMovie;
    if (resource == "Textures/BG/pv_bg.png") return Update::UpdaterIntroduce::NamePvBG;
    if (resource == "Textures/BG/bg_normal.png") return "bg/bg_normal_png.u";
    constexpr std::string_view Page = "Introduce/pic"; // then a number
    if (!resource.starts_with(Page)) return {};
    // "Introduce/pic7.png" has the stem "pic7"; without "pic" this leaves "7" to follow NamePic.
    return Update::UpdaterIntroduce::NamePic + Path::StemOf(resource).substr(3) + ".u";
}

void ContentFolder::Place(const std::string& name) {
    // Tested first, so that a built-in scene or resource gets no bundle.
    if (IsBuiltIn(name)) {
        appFiles.push_back(name);
        return;
    }
    if (name.starts_with("Raw/")) {
        films.push_back(name);
        return;
    }

    auto below = [&](std::string_view folder) { return name.starts_with(folder) ? name.substr(folder.size()) : ""; };
    // A path still empty after the branches below means that the file is not a bundled asset.
    std::string path, bundle;
    if (const auto table = below("Setting/"); !table.empty())
        path = "Assets/_Game/SettingGen/" + table;
    else if (const auto script = below("Lua/"); !script.empty())
        path = "Assets/_Game/LuaGen/" + script + (script.ends_with(".lua") ? ".txt" : "");
    else if (name.starts_with("Scenes/") && name.ends_with(sceneEnding)) {
        path = "Assets/_Game/" + name;
        bundle = BundleScene::GenerateBundleNameInBuildScene(Path::StemOf(name));
    } else if (const auto resource = below("Resources/"); resource.find('/') != resource.npos) {
        // The bundle follows the folder, so "Prefabs/Hero.prefab" goes into "prefabs.u". Intro
        // files have their own bundles, and other shaders share one.
        path = resource.starts_with("Assets/") ? resource : std::string(resources) + resource;
        bundle = IntroBundleOf(resource);
        if (bundle.empty())
            bundle = EndingOf(name) == ".shader" ? "shaders.u" : Text::Lower(Path::FolderOf(resource)) + ".u";
    }
    if (path.empty()) {
        if (const auto bank = below(BundleWwise::GetTwoLayerPlatformFolder()); !bank.empty())
            soundBanks.push_back(bank);
        else if (!name.starts_with("Build/"))
            appFiles.push_back(name);
        return;
    }
    if (bundle.empty()) bundle = Update::FixedBundleOf(path);
    assets[path] = {root + "/" + name, bundle};
}

Json::Node ContentFolder::ReadJson(const std::string& path) try {
    return Json::Parse(File::ReadText(path));
} catch (const Json::Error&) {

    return {};
}

// Replaces a text, at any depth, only when the whole of it equals a noted reference. The value of
// a "name" field stays, even if it reads like one.
static Json::Node WithWholePaths(const Json::Node& node, const OrderedMap<std::string, std::string>& references) {
    if (const auto text = node.TryText())
        if (const auto* whole = references.Find(*text)) return *whole;
    if (node.Is(Json::Kind::List)) {
        std::vector<Json::Node> items;
        for (auto& item : node.Items()) items.push_back(WithWholePaths(item, references));
        return Json::Node::List(std::move(items));
    }
    if (!node.Is(Json::Kind::Object)) return node;
    Json::Node::Members members;
    for (auto& [name, value] : node.Fields())
        members.try_emplace(name, name == "name" ? value : WithWholePaths(value, references));
    return Json::Node::Object(std::move(members));
}

Bytes ContentFolder::Packed(std::string_view path) const {
    const Asset& asset = assets.at(path);
    Bytes bytes = File::ReadBytes(asset.file);
    // This also holds for an asset without references, so binary files pass unchanged. Only a file
    // that asks for something by another spelling than its whole path is parsed and rewritten as
    // JSON.
    if (std::ranges::all_of(asset.references, [](auto& entry) { return entry.first == entry.second; })) return bytes;
    const std::string text = Json::Write(WithWholePaths(Json::Parse(Text::FromBytes(bytes)), asset.references));
    return {text.begin(), text.end()};
}

// Follows references through all levels, visiting an asset once, so cycles end. Assets in the own
// bundle add no entry but are still followed: if A and B are in "ui.u", A uses B and B uses C in
// "tex.u", the result for A is "tex.u", "ui.u".
std::vector<std::string> ContentFolder::BundlesOf(std::string_view path) const {
    OrderedSet<std::string> used{std::string(path)};
    std::vector<std::string> next{std::string(path)}, bundles;
    const std::string& own = assets.at(path).bundle;
    while (!next.empty()) {
        const Asset& asset = assets.at(next.back());
        next.pop_back();
        if (asset.bundle != own && std::ranges::find(bundles, asset.bundle) == bundles.end())
            bundles.push_back(asset.bundle);
        for (auto& [text, other] : asset.references)
            if (used.Add(other)) next.push_back(other);
    }
    // The own bundle comes last; the others stand in the order they were found, which is not
    // sorted by their needs among themselves.
    bundles.push_back(own);
    return bundles;
}
} // namespace Game
