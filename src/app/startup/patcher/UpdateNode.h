#pragma once
#include "app/startup/versions/BaseNode.h"

namespace Engine {
class Bundle;
}

namespace Game::Update {
// Runs the package's updater, then starts the asset loader and all systems anew on the patched bundles.
class UpdateNode : public BaseNode {
  public:
    static inline Engine::Ref<Engine::Bundle> bundleEntryBG; // the entry screen's background, which outlasts that

    void OnEnter() override;

    static void UnloadAllAssetBundles();
    // Unloads `bundleEntryBG`, once the entry screen has ended.
    static void DestroyTempData();

  private:
    static Engine::Routine DoEnter();
    static Engine::Routine RunUpdater();
    static void TearDown();
    static Engine::Routine OpenAssets();
};

// Releases what the update needed, and goes on to the login or back to the scripts.
class UpdateEndNode : public BaseNode {
  public:
    void OnEnter() override;
};
} // namespace Game::Update
