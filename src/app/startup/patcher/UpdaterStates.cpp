/*
 * Brings the installed bundles to the server's build, as states that share one UpdaterThread
 * through `owner`. The first state fills owner.remoteVersion, and the later ones dereference it
 * without a check, so none of them may be entered before it. Bundles are recorded in
 * owner.localVersion as they arrive, while needSaveVersion asks the main thread to save that
 * manifest. The build number moves only once all bundles are in. A damaged bundle sends control
 * back for a fresh manifest, up to a fixed number of checks.
 */
#include "app/startup/patcher/UpdaterStates.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/patcher/LookAhead.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/patcher/UpdaterThread.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/voice/AvaliableUpdate.h"
#include "core/LogAlways.h"
#include "engine/text/Json.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"

namespace Game::Update {
using namespace Engine;
using namespace std::chrono_literals;

// Each state calls this as its last step, so nothing depends on whether the next state is entered
// inside the call or after it.
void StateBase::Goto(Id next) const { owner.fsm->Goto(next); }

void StateBase::Finish() const { owner.fsm->Clear(); }

class StateDownloadRemoteVersion : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override {
        // Lives outside the lambda, so that the result of the successful attempt outlasts Persist.
        RemoteBuild remote;
        owner.Persist([&] {
            const bool isProved = TryDownload(remote);
            // Copied after each attempt, so that a tip shown between attempts tells the latest
            // reason.
            owner.failure = remote.failure;
            if (!isProved) SwitchUpdateServer();
            return isProved;
        });

        // Bundles can't bridge two different versions. A remote manifest that differs only in its
        // buildVersion passes here.
        if (remote.version->version != owner.localVersion->version) {
            owner.failure = UpdaterErrorCode::GotoDownloadApk;
            owner.ShowDownloadFailHint(); // this question has no end
        }
        // Stores the bytes as they were received. If that fails, the throw comes before
        // owner.remoteVersion is changed.
        if (!owner.Write(VersionControl::RemoteFileName, remote.bytes)) throw Error("the manifest can't be stored");
        owner.remoteVersion = remote.version;
        Goto(DownloadIntro);
    }

  private:
    // Makes one attempt at both files. If either is missing or the proof fails, the whole pair is
    // fetched again, so a manifest is never judged by the list of another attempt.
    bool TryDownload(RemoteBuild& remote) const {
        remote = {};
        const auto manifest = owner.Download({.url = UncachedUrl(VersionControl::FileName, owner.randomUrlTime)});
        if (!manifest) return false;
        // The view points into owner.buff, which the next Download reads into, so the bytes must
        // be copied out first.
        remote.bytes.assign(manifest->begin(), manifest->end());

        const auto list = owner.Download({.url = UncachedUrl(BundleTrust::FileName, owner.randomUrlTime)});
        // The manifest and the list count as zero bytes, because the shown total covers bundles
        // only.
        owner.CountDownloaded(0);
        if (!list) return false;

        owner.signedList.assign(list->begin(), list->end());
        return Log::Guard("checking the server's manifest", [&] { remote.Prove(*list, owner.localVersion.get()); });
    }
};

class StateDownloadIntro : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override {
        if (UpdaterIntroduce::IsEnable()) DownloadAll();
        // Set even if the intro is disabled or its list is empty, so that the main thread
        // refreshes the button in every case.
        owner.needUpdateGrey = true;
        Goto(DownloadPack);
    }

  private:
    // Fetches the wanted intro files one by one and unpacks the sound banks once at the end,
    // however many sound bundles came.
    void DownloadAll() const {
        Updater::status = Updater::Status::DownloadPack;
        bool needsSoundBanks = false;
        owner.introDownloadIdx = 0;
        for (const std::string& name : UpdaterIntroduce::lstFiles()) {
            owner.needUpdateGrey = true;
            if (IsWanted(name)) {
                needsSoundBanks |= IsSoundBundle(name);
                DownloadOne(name);
            }
            // Skipped files count too: with five names of which two are fetched, the index still
            // ends at 5.
            ++owner.introDownloadIdx;
        }

        // A download that throws leaves before this line, so the list is saved only after the
        // whole loop has succeeded.
        UpdaterIntroduce::resIntro.SaveRemoteFile();
        if (needsSoundBanks) UnpackSoundBanks();
    }

    static bool IsSoundBundle(const std::string& name) { return name.find("wwisedata/") != name.npos; }

    bool IsWanted(const std::string& name) const {
        if (!UpdaterIntroduce::resIntro.IsNeedDownload(name)) return false;
        if (!BundleTrust::Lists(name, owner.storage)) return false; // this build does without it
        if (!IsSoundBundle(name) || !owner.localVersion->ExistsBundle(name)) return true;

        // A sound bundle is skipped only if its hash is the same in both manifests and its
        // unpacked bank exists. With equal hashes but no bank it is fetched, so that there is
        // something to unpack.
        const bool isUnchanged = owner.localVersion->GetBundleHash(name) == owner.remoteVersion->GetBundleHash(name);
        return !isUnchanged || !UpdaterIntroduce::IsExistIntroduceWwiseBank(name);
    }

    void DownloadOne(const std::string& name) const {
        VersionControl& remote = *owner.remoteVersion;
        if (remote.ExistsBundle(name)) {
            owner.DownloadBundle(name, remote.GetBundleSize(name));
            owner.localVersion->TakeIndexesOf(remote);
            PatchSteps::RecordBundle(name, *owner.localVersion, remote);
        } else {
            // A name that the remote manifest lacks takes its size from the intro's own list and
            // isn't recorded in the local manifest. The message tells of that missing entry, not
            // of a failed download.
            owner.DownloadBundle(name, UpdaterIntroduce::resIntro.GetFileSize(name));
            LogAlways("can not find: {0}", name);
        }
    }

    void UnpackSoundBanks() const {
        using State = UpdaterThread::ThreadUnpackWwiseState;
        constexpr auto MaxWait = 50s;

        // A steady clock keeps the limit at 50 seconds even if the device's time is changed
        // meanwhile. After that the worker goes on without the banks' end.
        const auto deadline = std::chrono::steady_clock::now() + MaxWait;
        // Must come before the wait: the state may still be End from an earlier pass, which would
        // end the wait at once.
        owner.RequestUnpackWwiseInThread();
        owner.WaitWhile([&] {
            return owner.GetUnpackWwiseStateInThread() != State::End && std::chrono::steady_clock::now() < deadline;
        });
    }
};

class StateDownloadPack : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override {
        Updater::status = Updater::Status::DownloadPack;
        if (PatchSteps::NeedsPacks()) {
            ReportStart();
            if (const auto& packs = owner.remoteVersion->packInfo)
                DownloadPackFile(*packs);
            else
                Logger::Error("CalcDownloadCount info == null");
            ReportEnd();
            // Also reached without pack info, since the next state compares the manifests and
            // fetches what no pack brought. A pack that throws skips this line.
            UpdaterDB::SetUnpacked(UpdaterDB::Unpacked);
        }
        Goto(DownloadBundle);
    }

  private:
    void DownloadPackFile(const PackInfo& info) const {
        constexpr auto PackPause = 100ms;
        PackVoice& voice = *owner.flow.packVoice;
        PatchSteps::CountPacks(info, voice, *owner.flow.downloadProgress);

        bool isFirst = true;
        for (const int number : PatchSteps::MissingPacks(info)) {
            const PackFileInfo& pack = info.files.at(PackInfo::KeyOf(number));
            // A voice pack that is passed over isn't marked as done, so it doesn't pass for an
            // installed one.
            if (pack.isVoice && !voice.NeedUpdate()) continue;

            const PackBundleInfo written = owner.DownloadPack(number, pack);
            // Reports the first pack that was really downloaded. Voice packs that were passed over
            // don't use up the flag.
            if (std::exchange(isFirst, false)) owner.CacheAppFlysEventKR("gameevent_36", "gameevent_36");
            owner.ModifyLocalVerion(written.lstPackNode);
            // Marked only after the pack's bundles are in the local manifest. A run that stops
            // earlier leaves the pack unmarked.
            UpdaterDB::SetPackValue(number, UpdaterDB::PackDone);
            // The pause is also a point where a stopped worker leaves the loop, here with the
            // finished pack already marked.
            owner.Pause(PackPause);
            if (PatchSteps::IsSavedAfterPack(number)) owner.needSaveVersion = true;
        }
    }

    void ReportStart() const {
        owner.CacheAppFlysEventKR("gameevent_41", "gameevent_41");
        owner.CacheNRVEvent("download.start", "StartDownload", 0, "{}");
        owner.CacheAppFlysEventKR("af_update1", "AFInAppEventType.UPDATE");
    }

    void ReportEnd() const {
        owner.CacheAppFlysEventKR("gameevent_45", "gameevent_45");
        owner.CacheNRVEvent("download.finish", "FinishDownload", 0, "{}");
        owner.CacheAppFlysEventKR("af_update2", "AFInAppEventType.UPDATE");
        owner.CacheAdjustEventJP("ad_event_1", "");
    }
};

class StateDownloadBundle : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override {
        VersionControl& local = *owner.localVersion;
        VersionControl& remote = *owner.remoteVersion;
        const int completedBuild = UpdaterDB::GetCompletedBuildVersion();
        // Must be read before Install, which overwrites local.buildVersion. Zero means that no
        // completed build is recorded: with 0 stored and a local build of 120, lastBuild is 120.
        const int lastBuild = completedBuild != 0 ? completedBuild : local.buildVersion;

        Updater::status = Updater::Status::Downloading;
        CheckUpdate(local, remote);
        // Lets the main thread finish its part first. SaveLocalVersion refuses to save while
        // movies are queued, and no save happens while the intro movie plays, so this can last as
        // long as the movie.
        owner.WaitWhile([this] { return owner.needSaveVersion || owner.moviesToUnpack > 0; });

        Install(local, remote);
        // Follows Install, which throws on failure, so a build is never recorded as completed
        // without its manifest.
        if (completedBuild != remote.buildVersion) UpdaterDB::SetCompletedBuildVersion(remote.buildVersion);
        // A restart enters no further state, so the CRC check is left out in that case.
        if (NeedsRestart(lastBuild, remote.buildVersion))
            owner.RequestQuitGameUpdateCompleted(true);
        else
            Goto(CheckCRC);
    }

  private:
    void CheckUpdate(VersionControl& local, VersionControl& remote) const {
        Updater::avaliableUpdate.Clear();
        const UpdaterCommon::Difference difference = PatchSteps::BeginUpdate(local, remote);
        owner.currentDownloadBytes = 0;
        // With nothing to download the total is 1 rather than 0, so that a share computed from it
        // can't divide by zero.
        owner.needDownloadBytes = std::max<std::int64_t>(difference.needDownload, 1);

        if (!difference.needUpdate.empty()) {
            const std::string body = Json::Write(Json::Node::Object({{"version", remote.GetVersionString()}}));
            owner.CacheNRVEvent("hotfix.start", "StartHotfix", 0, body);
            const int saveInterval = PatchSteps::SaveInterval(difference.needUpdate.size());
            LookAhead ahead(difference.needUpdate, remote);
            for (int index = 0; const UpdateFileInfo& file : difference.needUpdate) {
                Update(file.fileName, local, remote, ahead);
                // The first file asks for a save at once, then every saveInterval-th: with an
                // interval of 10, those at index 0, 10 and 20.
                if (index++ % saveInterval == 0) owner.needSaveVersion = true;
            }
            owner.CacheNRVEvent("hotfix.finish", "FinishHotfix", 0, body);
        }
        Updater::avaliableUpdate.Init(difference.dicUpdateFlag, difference.dicUpdateSize);
    }

    // Records the bundle only after DownloadBundle has returned. If that throws, the local
    // manifest doesn't claim the new file.
    void Update(const std::string& fileName, VersionControl& local, VersionControl& remote, LookAhead& ahead) const {
        owner.DownloadBundle(fileName, remote.GetBundleSize(fileName), &ahead);
        PatchSteps::RecordBundle(fileName, local, remote);
    }

    static void Install(VersionControl& local, VersionControl& remote) {
        if (!PatchSteps::Install(local, remote, Updater::avaliableUpdate)) throw Error("the manifest can't be stored");

        // The main thread saves this manifest under the same lock, so it can't store the new build
        // number with the old version.
        const std::lock_guard guard(local);
        local.buildVersion = remote.buildVersion;
        local.version = remote.version;
        LogAlways("downbundle buildVersion:{0}", local.buildVersion);
    }

    // An unchanged build never needs a restart. With noRestartVersion 110 and a new build 120, a
    // last build of 100 restarts, while 115 does so only if the check runs on the entry scene. A
    // noRestartVersion of 0 turns the age rule off.
    bool NeedsRestart(int lastBuild, int newBuild) const {
        const auto& flow = owner.flow;
        Logger::Warn("IsCheckUpdateOnEntryScene:{0}  lastBuildVersion:{1} norestartversion:{2}",
                     flow.isCheckUpdateOnEntryScene, lastBuild, flow.noRestartVersion);

        const bool isTooOld = flow.noRestartVersion != 0 && lastBuild < flow.noRestartVersion;
        return lastBuild != newBuild && (flow.isCheckUpdateOnEntryScene || isTooOld);
    }
};

class StateCheckCRC : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override {
        Updater::status = Updater::Status::CheckBundleCRC;
        // Ends the loop of check and repair. If MaxChecks were 3, the fourth entry would go on
        // unchecked, with isChecked still false from the third.
        if (++owner.checkCRCTimes > PatchSteps::MaxChecks) {
            Goto(UnpackWwiseByBundle);
            return;
        }

        owner.isChecked = !Check(*owner.localVersion, *owner.remoteVersion);
        Goto(owner.isChecked ? UnpackWwiseByBundle : DownloadRemoteVersion);
    }

  private:
    // Returns true if a bundle has to be fetched again.
    bool Check(VersionControl& local, const VersionControl& remote) const {
        using PatchSteps::Health;
        constexpr auto MoviePause = 10ms;

        bool isAnyDamaged = false;
        owner.progress = 0;
        for (int checked = 0; auto& [name, node] : remote.abinfo) {
            const Health health = PatchSteps::CheckBundle(name, node, local, PatchSteps::Report::Damage);
            if (health == Health::NotChecked) continue;

            // The loop doesn't stop at the first damaged bundle, so one pass covers them all
            // before the states start over.
            isAnyDamaged |= health == Health::Damaged;
            if (++checked % PatchSteps::BundlesPerPause == 0) owner.Pause(Entry::IsMoviePlaying() ? MoviePause : 0ms);
            owner.progress = static_cast<float>(checked) / static_cast<float>(remote.abinfo.Count());
        }
        // Bundles that aren't checked don't advance the count but are part of the divisor. With
        // 200 of 1000 left out the loop ends at 0.8, and this line completes it.
        owner.progress = 1;
        return isAnyDamaged;
    }
};

// The sound banks themselves are unpacked by the main thread, once the worker has ended.
class StateUnpackWwiseByBundle : public StateBase {
  public:
    using StateBase::StateBase;

    void OnEnter() override { Finish(); }
};

// Only registers the states under their ids and enters none. They keep a reference to `owner`,
// which must outlive the machine.
void AddUpdaterStates(FsmMgr& fsm, UpdaterThread& owner) {
    fsm.AddState(std::make_shared<StateDownloadRemoteVersion>(owner), {}, StateBase::DownloadRemoteVersion);
    fsm.AddState(std::make_shared<StateDownloadIntro>(owner), {}, StateBase::DownloadIntro);
    fsm.AddState(std::make_shared<StateDownloadPack>(owner), {}, StateBase::DownloadPack);
    fsm.AddState(std::make_shared<StateDownloadBundle>(owner), {}, StateBase::DownloadBundle);
    fsm.AddState(std::make_shared<StateCheckCRC>(owner), {}, StateBase::CheckCRC);
    fsm.AddState(std::make_shared<StateUnpackWwiseByBundle>(owner), {}, StateBase::UnpackWwiseByBundle);
}
} // namespace Game::Update
