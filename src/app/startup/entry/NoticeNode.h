#pragma once
#include "app/startup/EntryMgr.h"
#include "engine/containers/OrderedSet.h"
#include <vector>

namespace Game::Update {
// The first node. While the entry screen shows its notices, it loads the package settings, prepares the writable
// folder, opens the assets and looks for a patch. It goes on to the update, or else starts the subsystems and then the
// login; outside the entry scene, and on the room server, it ends the entry flow and enters the current map.
class NoticeNode : public BaseNode {
  public:
    using Names = std::vector<std::string>;

    // The bundles of an old-style package that always lie in the writable folder.
    static inline const Names CheckBundles = {"lua.u", "setting.u"};

    static inline bool IsStartUpdate = false; // the running update began here, before the login

    void OnEnter() override;

    // The entry screen has finished its permission prompts, and its notices.
    void SetPermissionEnd() { isPermissionEnd = true; }

    void SetNoticeEnd() { isNoticeEnd = true; }

    bool IsNoticeEnd() const { return isNoticeEnd; }

    static bool IsEntryScene();
    // Replaces the hashes of CheckBundles in a manifest by the CRCs of the files that are there.
    Engine::Routine CheckCRC(std::shared_ptr<VersionControl> ctrl);

    // The first run of a package (NoticeNodeFirstRun.cpp)

    // Returns true if the app has never started before.
    static bool IsFirstStartup();
    // Brings the writable folder in line with the package, and chooses the patch server. While the folder can't be
    // written, it asks the player and tries again; what the package lacks is repeated at the next start.
    Engine::Routine OnInit();
    // Returns true if the writable folder has the files that an old-style package can't start without,
    // undamaged.
    static bool CheckFileIntegrity();
    // Copies shipped files into the writable folder. The names of those that fail are added to `failed`.
    static Engine::Routine CopyFiles(Names files, Names& failed);
    // Deletes the writable copy of a bundle that is not among CheckBundles.
    static void DeleteBundle(const std::string& name);

  private:
    Engine::Routine DoEntry();
    static void InitThirdSdkByPlatform();
    static Engine::Routine InitAssets();
    static Engine::Routine InitAssetsNew();
    Engine::Routine WaitForNotices();
    Engine::Routine CheckStartVersion(PatchCheck& check);
    Engine::Routine AskCheckUpdateService();
    Engine::Routine BeginStartUpdate();
    Engine::Routine SkipStartUpdate(bool changedUpdate);
    static Engine::Routine EnumPlayMusic();
    Engine::Routine DoClientInit();
    static Engine::Routine DoServerInit();

    Engine::Routine TryInit();
    Engine::Routine OnInitOldPack();
    static Engine::Routine OnInitNewPack();
    static Engine::Routine InstallBundleStates();
    Engine::Routine RunFirstEntry();
    Engine::Routine CopyFromStreamingAsset(VersionControl& local, Names& failed);
    // Marks the bundles of the package's manifest that must be fetched, and deletes outdated copies of shipped ones.
    void Reconcile(VersionControl& local, const VersionControl* persistVersion);

    bool isPermissionEnd = false;
    bool isNoticeEnd = false;
    bool hasInstalled = false;                        // TryInit has succeeded
    bool hasCheckBundle = false;                      // CheckBundles were marked for fetching in this run
    Engine::OrderedSet<std::string> streamingBundles; // those that the package ships; known after a first run
};
} // namespace Game::Update
