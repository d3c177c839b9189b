#pragma once
#include "app/startup/voice/BatchUpdate.h"

namespace Game {
// What the scripts can ask of the voice downloader, BatchUpdate, which the first call creates. An unknown pack counts
// as empty and complete; so do all on the room server, which never creates it. Byte counts end at 2^31 - 1.
class LuaWwiseUpdate {
  public:
    // One pack.
    static std::shared_ptr<BatchUpdate::Info> GetInfo(int id);
    static int GetTotalBytes(int id);
    static int GetDownloadedBytes(int id);
    static bool IsDownloading(int id);
    static bool IsCompleted(int id);
    static bool IsPause(int id);
    static bool IsNewAsset(int id);
    static std::string GetAuditionEvent(int id);

    // All packs.
    static bool IsCompletedAll();
    static bool HaveDownloadable();
    static bool HaveNewAsset();
    // Adds or removes a function that is called once a frame for each pack that is being downloaded.
    static void SetProgressCallback(bool add, const BatchUpdate::ProgressCall& call);

    // The download list.
    static void AddToDownloadlist(int id);
    static void RemoveFromDownloadlist(int id);
    static void SetPauseDownload(bool pause);
    static void CancelDownload();
    static bool IsDownloading();
    static bool IsUnpacking();
    static int GetDownloadingTotalSize();
    static int GetDownloadCompletedSize();
    static void CheckAndOpenUI();

    // Returns true on mobile data.
    static bool Is3G4G();
    static void SetIgnoreUpdateFlag(bool flag, const BatchUpdate::ResultCall& done);

    DESCRIBE_CLASS(LuaWwiseUpdate, ()) {
        MEMBERS(LuaWwiseUpdate, GetInfo, GetTotalBytes, GetDownloadedBytes, IsCompleted, IsPause, IsNewAsset,
                GetAuditionEvent, IsCompletedAll, HaveDownloadable, HaveNewAsset, SetProgressCallback,
                AddToDownloadlist, RemoveFromDownloadlist, SetPauseDownload, CancelDownload, IsUnpacking,
                GetDownloadingTotalSize, GetDownloadCompletedSize, CheckAndOpenUI, Is3G4G)
        d.Member("IsDownloading", Engine::Overload<bool()>(&LuaWwiseUpdate::IsDownloading));
        d.Member("IsDownloading", Engine::Overload<bool(int)>(&LuaWwiseUpdate::IsDownloading));
        d.Member("SetIgnoreUpdateFlag", &LuaWwiseUpdate::SetIgnoreUpdateFlag,
                 Engine::Defaults(BatchUpdate::ResultCall()));
    }
};
} // namespace Game
