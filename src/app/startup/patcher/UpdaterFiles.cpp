// What the per-frame updater offers to all updaters: writing files, and taking movies and sound banks out of bundles.
#include "app/startup/EntryMgr.h"
#include "app/startup/entry/WwiseResLoading.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/BundleWwise.h"
#include "core/LogAlways.h"
#include "engine/bundle/BundleFile.h"
#include "engine/bundle/Resources.h"
#include "engine/io/File.h"
#include "engine/net/Http.h"
#include "engine/time/Time.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;
using namespace Update;

namespace {
// It is shared by all sound steps, so that a waiting routine can tell a slow step from a stuck one
// without holding the step itself.
float lastSoundProgressTime = 0; // real time at which the running sound step last got on

// One sound step. It cleans up also when its routine is stopped.
class SoundStep {
  public:
    explicit SoundStep(bool canShow) : canShowProgress(canShow) {
        Updater::isUnpackingWwise = true;
        lastSoundProgressTime = Time::Real();
    }

    // A copy's destructor would clear isUnpackingWwise while the first step still works, and let
    // another one in.
    SoundStep(const SoundStep&) = delete;

    ~SoundStep() {
        if (isShown) WwiseResLoading::Destroy();
        Updater::isUnpackingWwise = false;
    }

    void Report(float pro, bool forceShow) {
        lastSoundProgressTime = Time::Real();
        // The exchange comes last, so isShown turns true only when the screen may and should show.
        // Show runs at most once per step, and later reports update the screen even without
        // `forceShow`.
        if (canShowProgress && forceShow && !std::exchange(isShown, true)) WwiseResLoading::Show();
        if (isShown) WwiseResLoading::SetProgress(std::clamp(Updater::progress.load(), 0.f, 1.f));
        Updater::progress = pro;
    }

  private:
    const bool canShowProgress;
    bool isShown = false;
};

Routine WaitForOtherSoundStep() {
    constexpr float PollSeconds = 0.2f;
    constexpr float MaxStallSeconds = 30;
    if (!Updater::isUnpackingWwise) co_return;

    LogAlways("isUnpackingWwise = true. please wait ...");
    // The limit counts from the last report, not from the start of the wait. A step that reports
    // every 10 seconds can hold this loop for minutes, while one that has been silent for 30
    // seconds no longer does.
    while (Updater::isUnpackingWwise && Time::Real() - lastSoundProgressTime < MaxStallSeconds)
        co_await Seconds(PollSeconds);
}

Routine UnpackSoundBanks(std::optional<Updater::Names> bundleNames, bool changedState, bool canShowProgress) {
    co_await Updater::UnloadUnusedAssetsSync();
    // The status is set before the wait, so sound loading is what shows even while another step
    // still holds the flag. Nothing here sets it back.
    if (changedState) Updater::status = Updater::Status::SoundLoading;
    co_await WaitForOtherSoundStep();

    // The step is made after the wait, because its constructor sets the flag that the wait looks
    // at; made earlier, this routine would wait for itself. The progress callback gets a weak
    // pointer, so this routine's frame owns the step, and its end runs the destructor.
    const auto step = std::make_shared<SoundStep>(canShowProgress);
    const auto writeFailFiles = std::make_shared<Updater::Names>();
    co_await BundleWwise::EnumDownloadAndPersistenceWwiseByBundle(
        {.bundleRoot = BundleWwise::Url(Dir::storage()),
         .isRemoveUpdateFile = true,
         .progressCall = {std::weak_ptr(step), &SoundStep::Report},
         .unloadUnusedAssets = true,
         .bundleNames = std::move(bundleNames),
         .writeFailFiles = writeFailFiles});
    if (!writeFailFiles->empty()) co_await BundleWwise::EnumUnpackFailInfoTip();
    if (changedState) co_await Updater::UnloadUnusedAssetsSync();
}

// Returns false if a movie can't be written. Bytes that are no bundle are logged, and hold none.
bool UnpackMovies(BytesView bytes) {
    try {
        const BundleFile bundle(bytes);
        for (const BundleFile::Entry& entry : bundle.Entries()) {
            // The asset's folder is dropped and the name put in lower case: "Video/Opening.bytes"
            // becomes "opening.mp4" directly in the data folder.
            const std::string name = Text::Lower(Path::StemOf(entry.path)) + ".mp4";
            // An empty entry is passed over, so it doesn't replace a movie that is already there
            // with an empty file.
            if (entry.length == 0) continue;
            // The first failed write ends the loop. Movies written before it stay.
            if (!PatchSteps::WriteBelow(Dir::storage(), name, bundle.Read(entry))) return false;

            Logger::Info("UnpackMP4FromBundle success:{0}", Dir::storage() + name);
        }
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return true;
    }
}
} // namespace

bool Updater::SaveLocalVersion() { return EntryMgr::Ins->localVersion()->SaveToStorage(); }

bool Updater::Write(const std::string& file, BytesView content, int size, int beginIdx) {
    Logger::Info("Write file: {0}, size: {1}", file, size > 0 ? size : std::ssize(content));
    return PatchSteps::WriteBelow(Dir::storage(), file, content, size, beginIdx);
}

bool Updater::SaveFile(const std::string& path, BytesView contents, int sizes, int beginIdx) {
    return BaseNode::SaveFile(path, contents, sizes, beginIdx);
}

// The check comes first and throws before anything touches the disk. The bundle is then written
// ahead of its movies, so a movie that can't be written leaves the bundle's own file in place.
void Updater::Store(const std::string& name, BytesView bytes, std::string_view hash) {
    PatchSteps::CheckDownload(name, bytes, hash);
    if (!Write(name, bytes) || !UnpackMP4FromBundle(name, bytes)) throw Error("it can't be written");
}

void Updater::DelFile(const std::string& file) { File::Delete(Path::Below(Dir::storage(), file)); }

std::string Updater::GetDirectoryName(std::string_view dir) { return UpdaterCommon::GetDirectoryName(dir); }

bool Updater::IsNeedUnpackMP4(std::string_view mp4BundleName) { return mp4BundleName.ends_with("__mp4_u.u"); }

// Nothing to do counts as success: "ui/title.u" returns true without being parsed, while
// "ui/title__mp4_u.u" is unpacked.
bool Updater::UnpackMP4FromBundle(std::string_view mp4BundleName, BytesView paramdata) {
    return !IsNeedUnpackMP4(mp4BundleName) || paramdata.empty() || UnpackMovies(paramdata);
}

// Unlike the other form, this one doesn't look at the name, so the caller chooses which bundles to
// pass. A file that can't be opened ends in the catch and returns false.
bool Updater::UnpackMP4FromBundle(const std::string& fileName) {
    try {
        // The temporary FileView lives until the end of this statement, which keeps the bytes
        // valid while UnpackMovies reads them.
        return UnpackMovies(FileView(Path::Below(Dir::storage(), fileName)).Bytes());
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}

Routine Updater::UnloadUnusedAssetsSync() {
    co_await Resources::UnloadUnused();
    HttpRequest::ForgetCookies();
}

// Where sound bundles aren't used, the routine still waits a frame, so `call` comes after a
// suspension in that case too. A routine that is stopped early doesn't reach `call`.
Routine Updater::EnumPersistenceWwiseByBundle(std::optional<Names> bundleNames, bool changedState, bool canShowProgress,
                                              Callback<void()> call) {
    if (BundleWwise::IsUseBundleWwise)
        co_await UnpackSoundBanks(std::move(bundleNames), changedState, canShowProgress);
    else
        co_await NextFrame();
    call();
}
} // namespace Game
