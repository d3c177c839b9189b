#pragma once
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include <functional>
#include <memory>
#include <string>

namespace Game {
class VersionControl;
struct PackInfo;
} // namespace Game

namespace Game::Update {
class Progress;

DEFINE_ENUM(ENodeType, int, None, Logo, Notice, Login, UnpackTempFile, CheckUpdate, Update, UpdateEnd, Max)

// What a version check has found.
struct PatchCheck {
    enum class Result {
        NotMade, // the package or the server does without updates
        UpToDate,
        Patch,      // there is something to download
        NewPackage, // the server's content is for another package, which must be installed first
    };

    Result result = Result::NotMade;
    std::int64_t bytes = 0; // of the patch, at least 1
    std::string packageUrl; // where to get the new package
};

// One step of the entry flow, and the version checks that the steps share. Each request to the server sets its
// `isDone`; its caller repeats it until then:
//
//     co_await RunUntilDone(DownloadCRCFile);
//
// One that fails has asked the player, or paused for longer with each failure in a row, before it ends. All of them
// need the entry flow's manager.
class BaseNode {
  public:
    using VersionCall = Engine::Callback<void(std::shared_ptr<VersionControl>)>;

    static inline bool IsCheckUpdateOnEntryScene = false; // the check runs during play

    ENodeType type = ENodeType::None;

    virtual ~BaseNode() = default;

    virtual void OnEnter() {}

    static Progress& progress();

    // Replaces a file in one step by `sizes` bytes from `beginIdx` on; 0 means all. Makes its folder, and stores a
    // "__mp4.u" as ".mp4". Returns false after a logged failure. Any thread may call.
    static bool SaveFile(const std::string& path, Engine::BytesView contents, int sizes = 0, int beginIdx = 0);
    // Returns the name under which SaveFile stores a file.
    static std::string StoredName(std::string_view name);

    // Passes on the manifest of the data folder; calls nothing when there is none that can be read.
    static Engine::Routine LoadLocalVersion(VersionCall loadVersion);
    // Makes sure that the manager has it. Without one the player is told, and the next start sets the folder up anew.
    static Engine::Routine RequireLocalVersion();
    // Passes on the server's manifest; calls nothing when that fails or isn't signed.
    static Engine::Routine DownloadRemoteVersion(VersionCall call);

    // Fetches the manager's `minimal`. With `dontShowTip` a failure counts as done, too.
    static Engine::Routine DownloadMiniVersionFiles(bool dontShowTip, bool& isDone);
    // Asks the check-update service for the manager's `serverminimal` and the patch servers.
    static Engine::Routine DownloadVersionList(bool dontShowTip, bool& isDone);
    // Fetches the checksums of the protected bundles into `serverminimal`.
    static Engine::Routine DownloadCRCFile(bool& isDone);
    // Finds a new package, at the app's download page if the server names no address.
    static Engine::Routine GetDownloadApkurl(PatchCheck& check);
    // Fetches `minimal` and the remote manifest, unless the manager has them. Gives up at the first failure.
    static Engine::Routine CheckRemoveVersion();

    // Compares what is installed with what the server has. The bytes of a patch are in progress().NeedDownload, too.
    static Engine::Routine UpdateDownloadSize(PatchCheck& check);
    // Counts the packs of the first run that are still to come.
    static std::int64_t CalcDownloadCount(const PackInfo& info);
    // Marks and counts the downloaded bundles whose files are gone.
    static void CheckFileStatus();
    // Returns true if the server wants no update.
    static bool IsIgnore();

    // Repeats a request until it sets its argument.
    static Engine::Routine RunUntilDone(std::function<Engine::Routine(bool& isDone)> request);
    // The whole check, in the way that the package is set to.
    static Engine::Routine UpdateCheckStatus(PatchCheck& check);
    // The check during play, which leads on to the new package or the update.
    static Engine::Routine CheckUpdateOnEntryScene();
    // Asks before a download that isn't over Wi-Fi.
    static Engine::Routine ShowDownloadTip();
    // Tells the player, for the rest of this run, that a new package is needed. OK opens its address.
    static void ShowNewPackageTip(const std::string& packageUrl);
    // Does so in an update, when the server's files have become those of a new package meanwhile.
    static Engine::Routine EndForNewPackage();

  private:
    static constexpr int MaxSilentFailures = 10; // in a row, before the player is asked

    enum class Asking { Never, NowAndThen };

    // Waits longer with each failure in a row, or tells the player instead.
    static Engine::Routine PauseAfterFailure(Asking asking);
    static Engine::Routine UpdateDownloadSizeNew(PatchCheck& check);
    static Engine::Routine UpdateDownloadSizeOld(PatchCheck& check);
    static Engine::Routine GetRemoteVersionFilesSize(PatchCheck& check);

    static inline int failuresInARow = 0;
};
} // namespace Game::Update
