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
#include "engine/io/Console.h"
#include "engine/io/Hash.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "game/package/PackageInfo.h"
#include <atomic>
#include <chrono>
#include <filesystem>

namespace Game::Packer {
using namespace Engine;

// What a package was made from, in its file "packed.json". The three strings are hashes of files' names and times.
struct Origin {
    int version = 0;
    std::int64_t serial = 0; // of the signed lists
    std::string app;         // the program, the key, the style and the built-in files
    std::string shipped;     // the content, when the app was made
    std::string served;      // ... and when the server's files were

    DESCRIBE(Origin, (), version, serial, app, shipped, served)
};
REGISTER(Origin)

namespace {
const std::string OriginFile = "/packed.json";

// Endings of the two folders beside the package that packing makes and deletes. Nobody would name a copy like this.
const std::string NextEnding = ".being-packed";
const std::string LastEnding = ".being-replaced";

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

// Returns a hash of the key, the package's kind and this program, since another build may read the content in another
// way.
std::string ToolsOf(const Job& job, const SigningKey& key) {
    const std::string kind = Text::Format("{0} {1}", static_cast<int>(job.style), job.isRelease);
    return FingerprintOf(Text::HexLower(key.Public()) + kind, "/proc/self", {"exe"});
}

// The time in milliseconds: a device refuses a list with a lower serial, also after the package's folder was deleted.
std::int64_t NextSerial(std::int64_t last) {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::max<std::int64_t>(last + 1, std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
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
    settings.buildVersion = origin.version;
    settings.time = Text::Of(origin.serial);
    settings.Save(/*bHttps=*/true, shipped);
}

void WritePackage(const ContentFolder& content, const Job& job, const Origin& origin, const SigningKey& key,
                  const std::string& package) {
    const Style style = job.style;
    const std::string assets = package + "/app!assets/";
    const std::string shipped = assets + std::string(style == Style::New ? Update::BuildBundleDef::Bundles : "");
    const std::string server = package + "/server/" + VersionFolder();
    WriteApp(content, key, package + "/app");
    for (const std::string& film : content.Films())
        if (!IsOfIntro(film)) File::Copy(content.Path() + "/" + film, WithFolder(assets + film));

    Release release = Release::Of(content, origin.version);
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

    const SigningKey::ListHead head{.serial = origin.serial, .package = NameOf(style)};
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

bool IsPackageOrEmpty(const std::string& folder) {
    const bool isEmpty = Folder::Files(folder).empty() && Folder::Subfolders(folder).empty();
    return isEmpty || File::Exists(folder + "/app/bundles.key");
}

bool IsUpToDate(const Job& job, const Origin& last, const std::string& contentFingerprint) {
    const bool isServed = last.served == contentFingerprint && Folder::Exists(job.package + "/server");
    return isServed && (job.asPatch || last.shipped == contentFingerprint);
}

// Returns the number of assets.
std::size_t Pack(const Job& job, const SigningKey& key, const Origin& last, const std::string& contentFingerprint) {
    const Tables tables(job.content);
    const ContentFolder content(job.content);
    const std::string app = FingerprintOf(ToolsOf(job, key), job.content, content.AppFiles());
    const bool keepsApp = job.asPatch && !job.anew && app == last.app;
    const Origin origin{.version = last.version + 1,
                        .serial = NextSerial(last.serial),
                        .app = app,
                        .shipped = keepsApp ? last.shipped : contentFingerprint,
                        .served = contentFingerprint};

    const std::string next = job.package + NextEnding;
    Folder::Delete(next);
    try {
        WritePackage(content, job, origin, key, next);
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
    return content.Assets().size();
}
} // namespace

std::string VersionFolder() { return Text::Of(PackageInfo().versionCode) + "/"; }

std::string NameOf(Style style) {
    constexpr std::string_view Names[] = {"old", "new", "small"};
    return Text::Format("{0} {1} {2}", PackageInfo().versionCode, Platform, Names[static_cast<int>(style)]);
}

bool Run(const Job& wanted) {
    Job job = wanted;
    job.content = WithoutSlash(job.content);
    job.package = WithoutSlash(job.package);
    if (!Folder::Exists(job.content)) throw Error("There is no folder \"" + job.content + "\".");
    if (!IsPackageOrEmpty(job.package))
        throw Error("The folder \"" + job.package + "\" holds something other than a package: choose another one.");

    const SigningKey key = SigningKey::FromFile(job.key);
    const Origin last = ReadStoredJson<Origin>(job.package + OriginFile).value_or(Origin());
    const std::string fingerprint = FingerprintOf(ToolsOf(job, key), job.content, ContentFolder::FilesOf(job.content));
    if (!job.anew && IsUpToDate(job, last, fingerprint)) return false;

    App::WriteLine("Packing " + job.content + " into " + job.package + ".");
    const auto start = std::chrono::steady_clock::now();
    std::atomic<int> mistakes = 0; // of the content; the log tells each
    const Log::Listener listener([&](auto, auto, Log::Kind kind) {
        if (kind == Log::Kind::Warning || Log::IsFailure(kind)) ++mistakes;
    });
    const std::size_t assets = Pack(job, key, last, fingerprint);

    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    App::WriteLine(Text::Format("Packed {0} assets in {1:0.0} s{2}.", assets, time.count(),
                                mistakes ? Text::Format(", with {0} mistakes", mistakes.load()) : ""));
    return true;
}
} // namespace Game::Packer
