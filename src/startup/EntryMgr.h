#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include "engine/routine/Routine.h"
#include "startup/versions/BaseNode.h"
#include <memory>
#include <string_view>

namespace Game {
class ScenePath;
}

namespace Game::Update {
class BuildBundleMgr;

// The way from the first scene into the game: notice, login, version check and patch.
class EntryMgr {
  public:
    static inline std::shared_ptr<EntryMgr> Ins;    // none before and after
    bool isCheckResource = false;                   // the update looks at every file
    std::shared_ptr<BuildBundleMgr> buildBundleMgr; // of a new-style package

    static ENodeType curType() { return Ins && Ins->node ? Ins->node->type : ENodeType::None; }

    const std::shared_ptr<BaseNode>& GetCurNode() const { return node; }

    void Goto(ENodeType type);
    // Returns true if the package downloads bundles while the game is played.
    static bool IsOpenUpdaterWhilePlaying();
    // Checks the bundles that were downloaded meanwhile.
    Engine::Routine VerifyDownloads();

    // Whether the stored bytes of a scrambled bundle are those of the current version; nothing known means yes.
    static bool CheckBundleCRC(std::string_view name, Engine::BytesView bytes);
    // Returns the sum over the checksums of those bundles, which the login sends.
    static std::uint32_t GetCRCValue();
    static const ScenePath& sceneBundleDef(); // loaded when first asked for

  private:
    std::shared_ptr<BaseNode> node;
};
} // namespace Game::Update
