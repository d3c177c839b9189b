/*
 * Turns a content folder into a signed package. Run compares a fingerprint of key, program and
 * content with the one kept in packed.txt; if they differ, or on demand, Package writes a whole
 * new folder beside the old one, and Replace swaps it in. The steps of Package build on each
 * other: the bundles fill the states and numbers that the dependency and scene tables use, the
 * version file sums up tables already on disk, and the signature comes last. Tables feeds the
 * content's own tables to the readers while Run lasts.
 */
#include "devtools/build/Packer.h"
#include "assets/BundleTrust.h"
#include "config/records/Levels.h"
#include "config/tables/TableReaders.h"
#include "core/TableText.h"
#include "devtools/build/ContentFolder.h"
#include "devtools/build/Signing.h"
#include "engine/Error.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "startup/PackageInfo.h"
#include "startup/bundles/BuildBundleMgr.h"
#include "startup/bundles/BuildBundleStage.h"
#include "startup/maps/ScenePath.h"
#include <atomic>
#include <chrono>
#include <zlib.h>

namespace Game::Packer {
using namespace Engine;
using namespace Update;
using Def = BuildBundleDef;

// The checksum starts from 0, so empty input gives 0. zlib returns an unsigned long, of which only
// 32 bits are used.
static std::uint32_t Crc(BytesView bytes) { return static_cast<std::uint32_t>(crc32_z(0, bytes.data(), bytes.size())); }

namespace {
class Package {
  public:
    // Keeps a reference to the content, which must outlive the package. The field app has to stay
    // declared before build, as build is made from it. In appends names directly, so build has to
    // end with a slash.
    Package(const ContentFolder& from, std::string target, int number)
        : content(from), app(target + "/app"), build(app + "!assets/" + std::string(Def::Bundles)), version(number) {}

    // The order matters: WriteBundles fills states, ids and made for the steps after it,
    // WriteVersion reads files that the steps before it wrote, and a file changed after SignFolder
    // would no longer fit the signature.
    void Write(const SigningKey& key) {
        WriteApp(key);
        WriteBundles();
        WriteDependencies();
        WriteScenes();
        WriteVersion();
        key.SignFolder(build, version);
    }

  private:
    std::string In(std::string_view name) const { return std::string(build).append(name); }

    void WriteApp(const SigningKey& key) {
        File::Write(Made(app + "/bundles.key"), Text::HexLower(key.Public()) + "\n");
        File::Write(Made(app + "/Scenes/Empty.scene"), "[]\n"); // the game passes through it from scene to scene
        // Files below app/ lose that prefix and others keep their path: "app/a.txt" becomes
        // "a.txt" in the app folder, while "Resources/tip.txt" stays "Resources/tip.txt" there.
        for (auto& name : content.AppFiles())
            File::Copy(content.Path() + "/" + name,
                       Made(app + "/" + (name.starts_with("app/") ? name.substr(4) : name)));
    }

    // Creates the folder of a file and hands the path back, so that the call can wrap the target
    // of a write or a copy.
    static std::string Made(std::string file) {
        Folder::Create(Path::FolderOf(file));
        return file;
    }

    void WriteBundles() {
        OrderedMap<std::string, std::vector<std::string>> bundles;
        // Naming a key is enough to create its empty list, so these four are written even if no
        // asset belongs to them.
        for (auto name : {"lua.u", "shaders.u", "first_shader.u", "setting.u"})
            bundles[name]; // the game opens them first
        for (auto& [path, asset] : content.Assets()) bundles[asset.bundle].push_back(path);
        // Has to run before the loop over made, which puts the generated tables into setting.u.
        MakeSceneTables();
        for (auto& [path, text] : made) bundles["setting.u"].push_back(path);

        std::size_t done = 0;
        for (auto& [name, files] : bundles) {
            BundleWriter writer(name);
            for (auto& path : files) {
                // A path is either generated or from the content, never both, because
                // MakeSceneTables skips the paths that the content has.
                const std::string* text = made.Find(path);
                text ? writer.Add(path, Text::BytesOf(*text)) : writer.Add(path, content.Packed(path));
            }
            const Bytes bytes = writer.Finish();
            File::Write(Made(In(name)), bytes);
            auto state = std::make_shared<BundleState>();
            state->bundleID = name;
            state->crc = Crc(bytes);
            // Both sizes are the length of the file as written, in bytes.
            state->size = state->unpackSize = std::ssize(bytes);
            state->version = version;
            states.push_back(state);
            App::WriteLine(Text::Format("{0} of {1}  {2}: {3} files, {4:0.0} KB", ++done, bundles.size(), name,
                                        files.size(), bytes.size() / 1024.0));
        }
        // The other tables refer to bundles by the numbers that ids gives for these names, so
        // Numbers may be called only after this.
        std::vector<std::string> names;
        for (auto& state : states) names.push_back(state->bundleID);
        ids.Init(std::move(names));
    }

    void MakeSceneTables() {
        ScenePath paths;
        Json::Node::Members inBundles;
        for (auto& [path, asset] : content.Assets())
            if (path.ends_with(".scene")) {
                paths.sceneToPaths[Path::StemOf(path)] = path;
                inBundles[path] = 0;
            }
        // A table that the content brings itself wins over the generated one.
        auto add = [&](std::string_view name, std::string text) {
            const std::string path = "Assets/_Game/SettingGen/" + std::string(name);
            if (!content.Assets().contains(path)) made[path] = std::move(text);
        };
        add("Map/ScenePath.txt", Json::Write(paths));
        add("BundleScene.txt",
            Json::Write(Json::Node::Object({{"dicBundleScene", Json::Node::Object(std::move(inBundles))},
                                            {"buildinPkgScenes", Json::Node::List({"Scenes/Empty.scene"})}})));
    }

    // Keeps the order of the names, on which WriteDependencies relies.
    std::vector<int> Numbers(const std::vector<std::string>& names) const {
        std::vector<int> numbers;
        for (auto& name : names) numbers.push_back(ids.GetBundleIdxByName(name));
        return numbers;
    }

    void WriteDependencies() const {
        BundleDepend::Map depend;
        for (auto& [path, asset] : content.Assets()) {
            // The last bundle of the list is taken as the asset's own and the others as what it
            // depends on: the numbers 3, 7, 5 become bundle 5 with the dependencies 3 and 7. The
            // list must not be empty.
            BundleDepend::Data data{-1, Numbers(content.BundlesOf(path))};
            data.bundle = data.bundleDepends.back();
            data.bundleDepends.pop_back();
            // Assets are looked up by key alone, so two paths with the same key can't both be
            // kept.
            if (!depend.try_emplace(BundleDepend::KeyOf(path), std::move(data)).second)
                throw Error("The asset " + path + " needs another name: its key is taken.");
        }
        for (auto& [path, text] : made)
            depend.try_emplace(BundleDepend::KeyOf(path), BundleDepend::Data{ids.GetBundleIdxByName("setting.u")});

        // A table that is found by listing its folder is asked for by the lower-case name that bundles keep.
        for (auto& [path, asset] : content.Assets()) {
            // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole path
            // counts as the name. Only the name is lowered: "Setting/Items.json" is also entered
            // as "Setting/items.json". This is a second pass so that such an alias can't take the
            // key of a real asset; where the key exists already, try_emplace leaves it alone.
            const std::size_t nameAt = path.rfind('/') + 1;
            const std::string listed = path.substr(0, nameAt) + Text::Lower(path.substr(nameAt));
            const BundleDepend::Data data = depend.at(BundleDepend::KeyOf(path));
            if (path.ends_with(".json")) depend.try_emplace(BundleDepend::KeyOf(listed), data);
        }
        Check(BundleDepend::SaveDepend(In(Def::BundleDependName), depend));
        Check(BundleStateListSeriallizer::SaveToBinaryFile(states, In(Def::BundleStateName)));
        Check(BundleStateListSeriallizer::SaveToBinaryFile(states, In(Def::BundleStateFirst)));
        File::Write(In(Def::BundleID), Json::Write(ids, {.indented = true}));
    }

    static void Check(bool isWritten) {
        if (!isWritten) throw Error("The package can't be written."); // the log has said why
    }

    // Which bundles a scene or a map needs, and what belongs to the first download.
    void WriteScenes() const {
        SceneIdsReadable names;
        // Scenes are entered by their lower-case stem, "Arena.scene" as "arena"; the lookup for
        // the maps below lowers its name to match.
        for (auto& [path, asset] : content.Assets())
            if (path.ends_with(".scene")) names.list[Text::Lower(Path::StemOf(path))] = content.BundlesOf(path);
        for (auto& [id, map] : FileMapBaseInfoReader::LoadFile()) {
            // A map needs the bundles of its scene and those of its prefab, each once: a, b and b,
            // c give a, b, c. The entry's name is the map's id as text. A map for which neither is
            // found gets no entry.
            OrderedSet<std::string> all;
            for (auto& name : names.GetBundlesByName(Text::Lower(map->scene))) all.Add(name);
            const std::string root = "Assets/_Game/AssetBundle/Prefabs/Map/" + map->prefab + ".prefab";
            if (content.Assets().contains(root))
                for (auto& name : content.BundlesOf(root)) all.Add(name);
            if (!all.empty()) names.list[Text::Of(id)].assign(all.begin(), all.end());
        }
        SceneIds::Map numbers;
        for (auto& [name, bundles] : names.list) numbers[name] = Numbers(bundles);
        Check(SceneIds::Save(numbers, In(Def::SceneToBundleIDName)));

        // SaveMapStages takes its folders from these static fields, so they are set before the
        // call. It also needs names with the maps already entered.
        BuildBundleStage::Configuration = content.Path() + "/Build/";
        BuildBundleStage::Content = content.Path() + "/Resources/";
        BuildBundleStage::Output = build;
        BuildBundleStage::SaveMapStages(&states, &names);
    }

    void WriteVersion() const {
        VersionData data{version, version, PackageInfo().versionCode};
        for (auto name : {Def::BundleDependName, Def::SceneToBundleIDName, Def::BundleID, Def::BundleStateName}) {
            // Sizes and checksums are taken from the files on disk, so whatever writes these four
            // must have finished.
            const Bytes bytes = File::ReadBytes(In(name));
            data.files.push_back({std::string(name), std::ssize(bytes), Crc(bytes)});
        }
        File::Write(In(Def::VersionFileName), Json::Write(data, {.indented = true}));
    }

    const ContentFolder& content;
    std::string app, build;
    int version;
    // One state for each bundle, in the order in which WriteBundles wrote them.
    BundleStateAll::States states;
    BundleIds ids;
    OrderedMap<std::string, std::string> made; // tables that the build adds, by path
};

// The tables of the packed content, for the readers.
class Tables {
  public:
    // The source captures nothing and finds its folder through the static field, so only one
    // Tables should exist at a time. A path is accepted with or without the setting prefix:
    // "Assets/_Game/Setting/Map/a.txt" and "Map/a.txt" both read "Setting/Map/a.txt" of the
    // content. A missing file reads as empty text.
    explicit Tables(const std::string& content) {
        folder = content + "/Setting/";
        TableText::SetSource([](std::string_view path) {
            constexpr std::string_view setting = "Assets/_Game/Setting/";
            if (path.starts_with(setting)) path.remove_prefix(setting.size());
            const std::string file = folder + std::string(path);
            return File::Exists(file) ? File::ReadText(file) : "";
        });
    }

    ~Tables() { TableText::SetSource(nullptr); }

    // The destructor of a copy would remove the source while the first object still needs it.
    Tables(const Tables&) = delete;

  private:
    static inline std::string folder;
};
} // namespace

// All that the package depends on: a new build of the program may read the content in another way.
static std::string StateOf(const std::string& content, const SigningKey& key) {
    // Each file adds a line with its time, length and path. The contents aren't read, so saving a
    // file unchanged is enough for a new build, and so is a file that is added, removed or
    // renamed.
    std::string state = Text::HexLower(key.Public()) + "\n";
    auto add = [&](const std::string& file) {
        state += Text::Format("{0} {1} {2}\n", File::LastWriteTicks(file), File::Length(file), file);
    };
    // On Linux this path leads to the program that is running.
    add("/proc/self/exe");
    for (auto& name : ContentFolder::FilesOf(content)) add(content + "/" + name);
    return state;
}

// Gives 0 if there is no package yet. Run adds 1, so the first package gets version 1 and the one
// after version 7 gets 8.
static int LastVersion(const std::string& package) {
    const std::string file = package + "/app!assets/" + BuildBundleMgr::ConstFiles[3];
    return File::Exists(file) ? Json::Parse(File::ReadText(file))["CurVersion"].Or(0) : 0;
}

// Run appends ".new" and ".old" to the package's path; after a slash these would name folders
// inside the package. A lone "/" is kept.
static std::string WithoutSlash(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    return folder;
}

// The last package stays whole until the next one stands in its place.
static void Replace(const std::string& package, const std::string& next) {
    const std::string old = package + ".old";
    Folder::Delete(old);
    if (!Folder::Exists(package)) return File::Move(next, package);
    // The old package steps aside first and is moved back if the new one can't take its place; the
    // error still reaches the caller.
    File::Move(package, old);
    try {
        File::Move(next, package);
    } catch (...) {
        File::Move(old, package);
        throw;
    }
    Folder::Delete(old);
}

bool Run(const Job& wanted) {
    const Job job{WithoutSlash(wanted.content), WithoutSlash(wanted.package), wanted.key, wanted.anew};
    const auto start = std::chrono::steady_clock::now();
    if (!Folder::Exists(job.content)) throw Error("There is no folder \"" + job.content + "\".");
    const SigningKey key = SigningKey::FromFile(job.key);
    // Taken before the content is read, so that a file changed during the packing makes the next
    // run pack again.
    const std::string stateFile = job.package + "/packed.txt", state = StateOf(job.content, key);
    if (!job.anew && File::Exists(stateFile) && File::ReadText(stateFile) == state) return false;

    // Replace deletes what was in the folder, so one without packed.txt is accepted only if it is
    // empty.
    if (!File::Exists(stateFile) && !(Folder::Files(job.package).empty() && Folder::Subfolders(job.package).empty()))
        throw Error("The folder \"" + job.package + "\" holds something else than a package: choose another one.");

    App::WriteLine("Packing " + job.content + " into " + job.package + ".");
    std::atomic<int> mistakes = 0; // of the content; the log tells each
    // Every message of a kind other than Log counts as one mistake. Mistakes don't stop the
    // packing; their number is told at the end.
    const Log::Listener listener([&](auto, auto, Log::Kind kind) { mistakes += kind != Log::Kind::Log; });
    // Stands before the Package is written, since WriteScenes reads the map table.
    const Tables tables(job.content);
    const ContentFolder content(job.content);
    const std::string next = job.package + ".new";
    // Leftovers of a run that was broken off must not get into the new package.
    Folder::Delete(next);
    try {
        Package(content, next, LastVersion(job.package) + 1).Write(key);
        // Written after all else, so only a complete package carries the state that lets a later
        // run skip the work.
        File::Write(next + "/packed.txt", state);
        Replace(job.package, next);
    } catch (...) {
        Folder::Delete(next); // the disk may be full
        throw;
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    App::WriteLine(Text::Format("Packed {0} assets in {1:0.0} s{2}.", content.Assets().size(), time.count(),
                                mistakes ? Text::Format(", with {0} mistakes", mistakes.load()) : ""));
    return true;
}
} // namespace Game::Packer
