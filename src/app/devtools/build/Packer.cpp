#include "app/devtools/build/Packer.h"
#include "app/devtools/build/ContentFolder.h"
#include "app/devtools/build/NewStyle.h"
#include "app/devtools/build/OldStyle.h"
#include "app/devtools/build/Release.h"
#include "app/devtools/build/Signing.h"
#include "app/startup/bundles/BundleState.h"
#include "app/startup/bundles/StoredJson.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "core/text/TableText.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/Console.h"
#include "engine/io/FileLock.h"
#include "engine/io/Hash.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "game/package/PackageInfo.h"
#include <chrono>
#include <filesystem>
#include <link.h>
#include <mutex>

namespace Game::Packer {
using namespace Engine;

// What a package was made from, in its file "packed.json".
struct Origin {
    int version = 0;
    std::int64_t serial = 0;                     // of the signed lists
    int versionCode = PackageInfo().versionCode; // of the app, and the name of the server's folder

    // What the app was made from. A patch can't change any of it.
    std::string program;                          // hash of its bytes
    std::string programDate;                      // hash of its date and length: ./play reads it only if they change
    std::string key;                              // the public part
    std::string kind;                             // the style, and whether it is a release
    OrderedMap<std::string, std::string> builtIn; // hashes of the built-in files' bytes, by name

    // The program, key and style of the release with this version code, if there is one. Players' games can't use files
    // that were made for others.
    std::string released;

    // Hashes of the content's names, dates and lengths.
    std::string shipped; // when the app was made
    std::string served;  // when the server's files were

    DESCRIBE(Origin, (), version, serial, versionCode, program, programDate, key, kind, builtIn, released, shipped,
             served)
};
REGISTER(Origin)

namespace {
const std::string OriginFile = "/packed.json";

// The ending of the file beside the package that keeps the last hints. Players get a copy of the package.
const std::string HintsEnding = ".hints";

// Endings of the two folders and the file beside the package that packing makes and deletes. Nobody would name a copy
// like this.
const std::string NextEnding = ".being-packed";
const std::string LastEnding = ".being-replaced";
const std::string LockEnding = ".lock";

// While it exists, tables are read from the content that is being packed.
class Tables {
  public:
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

    Tables(const Tables&) = delete;

  private:
    static inline std::string folder;
};

// Returns a hash of `text` and of the names, times and lengths of these files.
std::string FingerprintOf(std::string text, const std::string& folder, const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        const std::string file = folder + "/" + name;
        text += Text::Format("{0} {1} {2}\n", File::LastWriteTicks(file), File::Length(file), name);
    }
    return Text::HexLower(Sha256(Text::BytesOf(text)));
}

// Returns the files that hold the program's code. Only the optimised build has all of it in one.
std::vector<std::string> ProgramFiles() {
    std::vector<std::string> files{"/proc/self/exe"};
    const auto addOurs = [](dl_phdr_info* loaded, std::size_t, void* list) {
        const std::string_view file = loaded->dlpi_name;
        if (file.ends_with("/libengine.so") || file.ends_with("/libgame.so"))
            static_cast<std::vector<std::string>*>(list)->emplace_back(file);
        return 0;
    };
    dl_iterate_phdr(addOurs, &files);
    return files;
}

// Returns what an app is made from now, but for the built-in files.
Origin AppOf(const Job& job, const SigningKey& key, const Origin& last) {
    const std::vector<std::string> files = ProgramFiles();
    Origin app{.programDate = FingerprintOf("", "", files),
               .key = Text::HexLower(key.Public()),
               .kind = Text::Format("{0} {1}", static_cast<int>(job.style), job.isRelease)};
    // A build machine may give all programs one date, and a mistaken one would lock players out.
    if (!job.isRelease && app.programDate == last.programDate) {
        app.program = last.program;
    } else {
        std::string hashes;
        for (const std::string& file : files) hashes += Text::HexLower(Sha256OfFile(file));
        app.program = Text::HexLower(Sha256(Text::BytesOf(hashes)));
    }
    return app;
}

bool HasApp(const std::string& package) { return File::Exists(package + "/app/bundles.key"); }

// Returns what the last package was made from. If its note is lost, nobody knows which program its players have, and
// the next app gets a number above all that are served.
Origin LastOrigin(const std::string& package) {
    if (const auto origin = ReadStoredJson<Origin>(package + OriginFile)) return *origin;

    Origin lost;
    for (const std::string& name : Folder::Subfolders(package + "/server", Folder::Depth::Direct, Folder::Names::Bare))
        if (const auto versionCode = Text::Try<int>(name)) {
            lost.versionCode = std::max(lost.versionCode, *versionCode);
            lost.released = "unknown";
        }
    return lost;
}

// Returns why a patch can't bring the last app up to date, or nothing if it can.
std::string WhyNewApp(const Job& job, const Origin& last, const Origin& now) {
    if (last.version == 0 || !HasApp(job.package)) return "there is none yet";
    if (job.anew) return "\"--anew\" asks for it";
    if (last.program != now.program) return "the program has changed";
    if (last.key != now.key) return "the signing key is another one, which the installed apps don't trust";
    if (last.kind != now.kind) return "the package is of another kind";
    for (const auto& [name, hash] : now.builtIn)
        if (last.builtIn.Get(name) != hash) return "it contains " + name + ", which has changed";
    return last.builtIn.size() == now.builtIn.size() ? "" : "a file that it contains is gone";
}

// Notes which app the package is for. Games that players have can't go on with files for another program, key or style,
// so then the next app gets a version code of its own. Other packages keep theirs, as those of ./play do.
void ChooseVersionCode(Origin& origin, const Job& job, const Origin& last) {
    const std::string app = Text::Format("{0} {1} {2}", origin.program, origin.key, static_cast<int>(job.style));
    const bool hasPlayers = !last.released.empty() || last.kind.ends_with(" True"); // older packages have only the kind
    const bool isForOthers = hasPlayers && last.released != app;
    origin.versionCode = last.versionCode + (isForOthers ? 1 : 0);
    if (job.isRelease)
        origin.released = app;
    else if (!isForOthers)
        origin.released = last.released;
}

// The time in milliseconds: a device refuses a list with a lower serial, also after the package's folder was deleted.
std::int64_t NextSerial(std::int64_t last) {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::max<std::int64_t>(last + 1, std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

// Old-style games take a server with the number that they have for an unchanged one. So the time counts here, too: late
// patches of earlier apps have other numbers than the new app, and so has what follows a packing that was killed when
// its files were served already.
int NextVersion(int last, std::int64_t serial) {
    constexpr std::int64_t Year2026 = 1767225600; // in seconds
    return std::max(last + 1, static_cast<int>(serial / 1000 - Year2026));
}

// Creates the folder of a file, and returns the file's path.
std::string WithFolder(std::string file) {
    Folder::Create(Path::FolderOf(file));
    return file;
}

void WriteApp(const ContentFolder& content, const SigningKey& key, const std::string& app) {
    File::Write(WithFolder(app + "/bundles.key"), Text::HexLower(key.Public()) + "\n");
    File::Write(WithFolder(app + "/Scenes/Empty.scene"), "[]\n"); // the game passes through it from scene to scene
    std::filesystem::create_directory_symlink("../app!assets", app + "/StreamingAssets");

    constexpr std::string_view AppPrefix = "app/";
    for (const std::string& name : content.AppFiles()) {
        const std::string target = name.starts_with(AppPrefix) ? name.substr(AppPrefix.size()) : name;
        File::Copy(content.Path() + "/" + name, WithFolder(app + "/" + target));
    }
}

constexpr std::string_view Platform = "local";

bool IsOfIntro(std::string_view film) {
    return film == Update::UpdaterIntroduce::MP4 || film == Update::UpdaterIntroduce::MP4PVSound;
}

EPackType PackTypeOf(Style style) { return style == Style::Small ? EPackType::Login : EPackType::AllIn; }

void WriteSettings(const Job& job, const Origin& origin, const std::string& shipped) {
    const Style style = job.style;
    PackageInfo settings;
    settings.disablegm = job.isRelease;
    settings.langType = LangType::en_US;
    settings.platform = Platform;
    settings.isNewPack = style == Style::New;
    settings.packType = PackTypeOf(style);
    settings.enableUpdate = true;
    settings.enableStartUpdate = true;
    settings.versionCode = origin.versionCode;
    settings.buildVersion = origin.version;
    settings.time = Text::Of(origin.serial);
    settings.Save(/*bHttps=*/true, shipped);
}

void WritePackage(const ContentFolder& content, const Job& job, const Origin& origin, const SigningKey& key,
                  const std::string& package) {
    const Style style = job.style;
    const std::string assets = package + "/app!assets/";
    const std::string shipped = assets + std::string(style == Style::New ? Update::BuildBundleDef::Bundles : "");
    const std::string server = package + "/server/" + VersionFolder(origin.versionCode);
    WriteApp(content, key, package + "/app");
    for (const std::string& film : content.Films())
        if (!IsOfIntro(film)) File::Copy(content.Path() + "/" + film, WithFolder(assets + film));

    Release release = Release::Of(content, origin.version);
    release.versionCode = origin.versionCode;
    if (style == Style::New) {
        NewStyle::Write(release, content, shipped, server);
    } else {
        release.AddSoundBundles(content);
        // The entry screen fetches its film before all else.
        for (const std::string& film : content.Films())
            if (IsOfIntro(film))
                File::Copy(content.Path() + "/" + film, WithFolder(server + std::string(Release::BundleFolder) + film));
        OldStyle::Write(release, shipped, server, {.packType = PackTypeOf(style)});
    }

    const SigningKey::ListHead head{.serial = origin.serial, .package = NameOf(style, origin.versionCode)};
    key.SignFolder(shipped, head);
    key.SignFolder(server + std::string(Release::BundleFolder), head,
                   server + std::string(Release::PlatformFolder) + "pack/");
    WriteSettings(job, origin, assets);
    File::Write(package + OriginFile, Json::Write(origin, {.indented = true}));
}

std::string WithoutSlash(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    return folder;
}

// The last package stays whole until the next one stands in its place.
void Replace(const std::string& package, const std::string& next) {
    const std::string old = package + LastEnding;
    Folder::Delete(old);
    if (Folder::Exists(package)) File::Move(package, old);
    try {
        File::Move(next, package);
    } catch (...) {
        if (Folder::Exists(old)) File::Move(old, package);
        throw;
    }
    Folder::Delete(old);
}

// A packing that was killed between the two moves of Replace has left the last package aside.
void PutBack(const std::string& package) {
    if (const std::string old = package + LastEnding; !Folder::Exists(package) && Folder::Exists(old))
        File::Move(old, package);
}

// Copies the server's folders of earlier apps, whose games go on with the last files that were made for them. Hard
// links save time and space where the disk has them.
void KeepEarlierFolders(const std::string& last, const std::string& next) {
    using std::filesystem::copy_options;
    constexpr copy_options AsTheyAre = copy_options::recursive | copy_options::copy_symlinks;
    for (const std::string& name : Folder::Subfolders(last, Folder::Depth::Direct, Folder::Names::Bare)) {
        const std::string target = next + "/" + name;
        if (Folder::Exists(target)) continue;

        std::error_code noLinks;
        std::filesystem::copy(last + "/" + name, target, AsTheyAre | copy_options::create_hard_links, noLinks);
        if (!noLinks) continue;
        Folder::Delete(target);
        std::filesystem::copy(last + "/" + name, target, AsTheyAre);
    }
}

// Takes over the addresses of the app, which the publisher has written into the last folder by hand.
void KeepPackageUrls(const std::string& last, const std::string& next) {
    const std::string file = std::string(Release::BundleFolder) + "apkurl.json";
    if (File::Exists(last + file)) File::Copy(last + file, next + file);
}

bool IsPackageOrEmpty(const std::string& folder) {
    const bool isEmpty = Folder::Files(folder).empty() && Folder::Subfolders(folder).empty();
    return isEmpty || HasApp(folder);
}

bool IsUpToDate(const Job& job, const Origin& last, const std::string& contentFingerprint) {
    const bool isServed = last.served == contentFingerprint && Folder::Exists(job.package + "/server");
    return isServed && (job.asPatch || last.shipped == contentFingerprint);
}

// Collects the mistakes in the content and the hints, in place of the log's own output. While one lives, every warning
// and error is a mistake, whoever logs it.
class Mistakes {
  public:
    Mistakes() {
        Log::SetPrintFilter([](Log::Kind) { return false; });
    }

    ~Mistakes() { Log::SetPrintFilter(nullptr); }

    Mistakes(const Mistakes&) = delete;

    std::vector<std::string> Lines() const {
        const std::lock_guard guard(lock);
        return {lines.begin(), lines.end()};
    }

    std::vector<std::string> Hints() const {
        const std::lock_guard guard(lock);
        return {hints.begin(), hints.end()};
    }

  private:
    // Returns an entry with paths as authors know them, and without a stack trace.
    static std::string ForAuthors(std::string_view entry) {
        for (const std::string_view heading : {"asset ", "routine : "}) // of what can't be read, or fails at the start
            if (entry.starts_with(heading)) entry.remove_prefix(heading.size());
        const std::string message(entry.substr(0, entry.find("\nstack traceback:")));
        // Assets and scripts are also read by their names within these folders.
        for (const std::string folder : {"Resources/", "Lua/"})
            if (File::Exists(Path::AppFolder() + "/" + folder + message.substr(0, message.find(':'))))
                return folder + message;
        return Text::Replace(Text::Replace(message, "Assets/_Game/AssetBundle/", "Resources/"), "Assets/_Game/", "");
    }

    mutable std::mutex lock;
    // Each once.
    OrderedSet<std::string> lines;
    OrderedSet<std::string> hints;

    const Log::Listener listener{[this](std::string_view text, auto, Log::Kind kind) {
        const std::lock_guard guard(lock);
        if (Log::IsHint())
            hints.Add(ForAuthors(text));
        else if (kind == Log::Kind::Warning || Log::IsFailure(kind))
            lines.Add(ForAuthors(text));
    }};
};

// The hints about a content, which are kept while its package is up to date. Its fingerprint is the file's first line,
// since a packing may have been killed before its package stood in place.
void KeepHints(const Job& job, const std::string& contentFingerprint, std::vector<std::string> hints) {
    const std::string file = job.package + HintsEnding;
    if (hints.empty()) {
        File::Delete(file);
        return;
    }
    hints.insert(hints.begin(), contentFingerprint);
    File::WriteLines(file, hints);
}

std::vector<std::string> KeptHints(const Job& job, const std::string& contentFingerprint) {
    const std::string file = job.package + HintsEnding;
    std::vector<std::string> lines;
    if (File::Exists(file)) lines = File::ReadLines(file);
    if (lines.empty() || lines[0] != contentFingerprint) return {};
    lines.erase(lines.begin());
    return lines;
}

void TellHints(const std::vector<std::string>& hints) {
    constexpr std::size_t ScreenLines = 24;
    for (const std::string& hint : hints) Engine::App::WriteLine("hint: " + hint);
    if (hints.size() > ScreenLines) Engine::App::WriteLine(Text::Format("These are {0} hints.", hints.size()));
}

// Tells the hints and the mistakes in the content, and throws if there are mistakes.
void Check(const Job& job, const Mistakes& mistakes, const std::string& data) {
    if (job.check) Log::Guard(job.content, [&] { job.check(job.content, data); }); // what it has told, counts
    Folder::Delete(data);
    TellHints(mistakes.Hints());
    const std::vector<std::string> lines = mistakes.Lines();
    if (lines.empty()) return;

    for (const std::string& line : lines) Engine::App::WriteLine("mistake: " + line);
    throw Error(Text::Format("{0} has {1} mistake{2}. Nothing was packed, and the last package stays as it was.",
                             job.content, lines.size(), lines.size() == 1 ? "" : "s"));
}

// Returns the number of assets.
std::size_t Pack(const Job& job, const SigningKey& key, const Origin& last, Origin origin) {
    const Mistakes mistakes;
    Path::SetFolders({.app = job.content}); // what is built into the app is read there
    std::optional<Tables> tables(job.content);
    const ContentFolder content(job.content);
    for (const std::string& name : content.AppFiles())
        origin.builtIn[name] = Text::HexLower(Sha256OfFile(job.content + "/" + name));
    const std::string whyNewApp = job.asPatch ? WhyNewApp(job, last, origin) : "it isn't a patch";
    const bool keepsApp = whyNewApp.empty();
    if (job.asPatch && !keepsApp) Engine::App::WriteLine("The app is made anew: " + whyNewApp + ".");
    origin.serial = NextSerial(last.serial);
    origin.version = NextVersion(last.version, origin.serial);
    origin.shipped = keepsApp ? last.shipped : origin.served;
    ChooseVersionCode(origin, job, last);

    const std::string next = job.package + NextEnding;
    Folder::Delete(next);
    try {
        WritePackage(content, job, origin, key, next);
        tables.reset();
        Check(job, mistakes, next + "/data");
        KeepHints(job, origin.served, mistakes.Hints());
        KeepEarlierFolders(job.package + "/server", next + "/server");
        KeepPackageUrls(job.package + "/server/" + VersionFolder(last.versionCode),
                        next + "/server/" + VersionFolder(origin.versionCode));
        if (keepsApp) {
            Replace(job.package + "/server", next + "/server");
            File::Move(next + OriginFile, job.package + OriginFile);
        } else {
            Replace(job.package, next);
        }
    } catch (...) {
        Folder::Delete(next); // the disk may be full
        throw;
    }
    Folder::Delete(next);
    if (origin.versionCode != last.versionCode)
        Engine::App::WriteLine(Text::Format("Installed games can't use the new app's files. They go on with their last "
                                            "ones, in {0}/server/{1}.",
                                            job.package, VersionFolder(last.versionCode)));
    return content.Assets().size();
}
} // namespace

std::string VersionFolder(int versionCode) { return Text::Format("{0:D5}/", versionCode); }

std::string NameOf(Style style, int versionCode) {
    constexpr std::string_view Names[] = {"old", "new", "small"};
    return Text::Format("{0} {1} {2}", versionCode, Platform, Names[static_cast<int>(style)]);
}

bool Run(const Job& wanted) {
    Job job = wanted;
    job.content = WithoutSlash(job.content);
    job.package = WithoutSlash(job.package);
    if (!Folder::Exists(job.content)) throw Error("There is no folder \"" + job.content + "\".");
    if (!IsPackageOrEmpty(job.package))
        throw Error("The folder \"" + job.package + "\" holds something other than a package: choose another one.");

    // Another packing waits, and then mostly finds nothing to do.
    if (const std::string parent = Path::FolderOf(job.package); !parent.empty()) Folder::Create(parent);
    const File::Lock lock(job.package + LockEnding, "Waiting for another packing into " + job.package + ".");
    PutBack(job.package);
    PutBack(job.package + "/server");

    // A new key would take all patches from the games that are installed.
    if (job.asPatch && HasApp(job.package) && !File::Exists(job.key))
        throw Error(Text::Format("There is no signing key {0}, so that {1} can't be patched. Name the key that it was "
                                 "packed with, or make a package to install anew: pack without \"--as-patch\".",
                                 job.key, job.package));
    const SigningKey key = SigningKey::FromFile(job.key);
    const Origin last = LastOrigin(job.package);
    Origin next = AppOf(job, key, last);
    next.served = FingerprintOf(next.program + next.key + next.kind, job.content, ContentFolder::FilesOf(job.content));
    if (!job.anew && IsUpToDate(job, last, next.served)) {
        TellHints(KeptHints(job, next.served));
        return false;
    }

    Engine::App::WriteLine("Packing " + job.content + " into " + job.package + ".");
    const auto start = std::chrono::steady_clock::now();
    const std::size_t assets = Pack(job, key, last, next);
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    Engine::App::WriteLine(Text::Format("Packed {0} assets in {1:0.0} s.", assets, time.count()));
    return true;
}
} // namespace Game::Packer
