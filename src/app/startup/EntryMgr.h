#pragma once
#include "app/startup/versions/BaseNode.h"
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <array>
#include <memory>
#include <string_view>

namespace Game {
class FileDownloadHandler;
class ScenePath;
class VersionControl;
struct ServerVersionMinimal;
struct VersionMinimal;
} // namespace Game

namespace Game::Update {
class BuildBundleMgr;
class UpdaterThread;
class PackVoice;
class Progress;

// The entry flow: the way from the first scene to the logged-in game, as nodes of which one is current.
//
//     Notice -> [Update -> UpdateEnd] -> Login -> CheckUpdate -> [Update] -> UpdateEnd
//
// The manager outlives the scenes, hosts the nodes' routines and keeps what they share.
class EntryMgr : public Engine::Component {
  public:
    static constexpr std::size_t BUFFERSIZE = 35 * 1024 * 1024; // bytes of the shared download buffer

    static Engine::Ref<EntryMgr> Ins;
    static inline bool IsUpdaterDebug = false; // the intro and the threaded updater, whatever the package says

    bool isCheckResource = false;                   // the scripts asked the update to look at every file
    std::shared_ptr<BuildBundleMgr> buildBundleMgr; // of a new-style package
    std::shared_ptr<VersionControl> remoteVersion;
    std::shared_ptr<VersionMinimal> minimal;             // from "miniVersion.json"
    std::shared_ptr<ServerVersionMinimal> serverminimal; // from the check-update service
    std::shared_ptr<PackVoice> packVoice;                // never null
    std::shared_ptr<Progress> downloadProgress;          // never null
    std::shared_ptr<UpdaterThread> updateThread;         // never null

    // Creates the manager, unless there is one.
    static void Init();
    static void Destroy();
    // Forgets both version records and the scenes' paths.
    static void DestroyData();

    // Runs a step without which the game can't go on. If that throws, the player is told to start the game again, and a
    // room server ends.
    static Engine::Routine Guarded(Engine::Routine step);

    // Enters a node, unless it is the current one. A type without a node is an error and changes nothing.
    void Goto(ENodeType type);

    const std::shared_ptr<BaseNode>& GetCurNode() const { return curNode; }

    ENodeType GetCurNodeType() const { return curNode ? curNode->type : ENodeType::None; }

    static ENodeType curType() { return Ins ? Ins->GetCurNodeType() : ENodeType::None; }

    const std::shared_ptr<VersionControl>& localVersion() const { return _localVersion; }

    void SetLocalVersion(std::shared_ptr<VersionControl> version);
    // Returns the build below which a patch needs a restart; 0 if the server has named none.
    int GetNoRestartVersion() const;

    // Returns true if an old-style package is patched by the threaded updater.
    static bool IsOpenUpdaterThread();
    // Returns true if the package downloads bundles while the game is played.
    static bool IsOpenUpdaterWhilePlaying();
    // Checks the bundles that were downloaded meanwhile.
    Engine::Routine VerifyDownloads();

    // Returns the scenes' paths, which are loaded when first asked for.
    static const ScenePath& sceneBundleDef();

    // These compare the scrambled bundles with the server's CRCs; what either side doesn't know counts as a match. That
    // finds accidents: against forgery there is BundleTrust. The first also records the CRC.
    static bool CheckBundleCRC(std::string_view bundleName, Engine::BytesView data);
    static bool IsCRCOK();
    // Expects the bundles of a manifest that has just been installed. The version check may have learned the CRCs of an
    // earlier release.
    void ExpectBundlesOf(const VersionControl& installed) const;
    // Returns a sum over the recorded CRCs, for the login. Any client can compute it, so it proves nothing.
    static std::uint32_t GetCRCValue();

    // The buffer that the patchers' downloads share, one at a time. It is allocated when first needed.
    static void InitDownloadBuffer();
    static std::shared_ptr<Engine::Bytes> GetDownloadBuffer();
    static std::shared_ptr<FileDownloadHandler> AllocDownloadHandler();
    static void DestroyDownloadCache();

    void Created() override;
    void Started() override;
    void Frame() override;
    void Quitting() override;
    void Destroyed() override;

    DESCRIBE(EntryMgr, (Engine::Component))

  private:
    void Register(ENodeType type, std::shared_ptr<BaseNode> node);
    // Returns the server's CRC of a bundle, or null.
    static const std::string* ExpectedCRC(std::string_view bundleName);

    static Engine::OrderedMap<std::string, std::string> lastHashCode; // in the order first loaded

    std::array<std::shared_ptr<BaseNode>, static_cast<std::size_t>(ENodeType::Max)> flows;
    std::shared_ptr<BaseNode> curNode;
    std::shared_ptr<VersionControl> _localVersion;
};
} // namespace Game::Update
