#pragma once
#include <string>

namespace Game {
// What the updaters remember from one run to the next: in the file "updatersave.data" where the threaded updater is
// used, else in the player's settings. Every setter saves at once. Any thread may call, once Initialize has returned.
class UpdaterDB {
  public:
    static constexpr const char* Unpacked = "unpack"; // GetUnpacked() once all packs of the first run are in
    static constexpr int PackDone = 2;                // GetPackValue() of an unpacked pack

    static void Initialize();
    // Forgets these flags and all other settings of the player, too.
    static void ClearAll();

    static int GetPackValue(int index);
    static void SetPackValue(int index, int value);

    static bool IsPackDone(int index) { return GetPackValue(index) >= 1; }

    static std::string GetUnpacked();
    static void SetUnpacked(const std::string& value);

    static bool IsUnpacked() { return GetUnpacked() == Unpacked; }

    static int GetUnpackVersion();
    static void SetUnpackVersion();

    // 1 if the player wants the voice packs, else 0.
    static int GetPackVoice();
    static void SetPackVoice(int value);

    // The version of the installed bundles, as the login sends it.
    static std::string GetBuildVersion();
    static void SetBuildVersion(const std::string& value);

    // Whether the last update ended with a clean check of all bundles.
    static bool IsCheckCRC();
    static void SetCheckCRCOK(bool isOk);

    // Whether the protected bundles have had their one check at start-up.
    static bool HasCheckCRC();
    static void SetHasCheckCRC();

    // Whether optional bundles are fetched like all others.
    static bool IsIgnoreUpdateFlag();
    static void SetIgnoreUpdateFlag(bool ignore);

    // The state of the entry screen's permission prompts.
    static int GetCheckPermissionFlag();
    static void SetCheckPermissionFlag(int flag);

    // The build of the last completed update; 0 before the first.
    static int GetCompletedBuildVersion();
    static void SetCompletedBuildVersion(int build);
};
} // namespace Game
