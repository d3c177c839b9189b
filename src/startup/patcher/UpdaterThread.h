#pragma once
#include "engine/routine/Callback.h"
#include "startup/patcher/IUpdaterBase.h"
#include <atomic>
#include <memory>

namespace Game {
class VersionControl;
}

namespace Game::Update {
// Brings the bundles of an old-style package up to date on a worker thread, so that the entry screen can play its
// intro.
class UpdaterThread : public IUpdaterBase, public std::enable_shared_from_this<UpdaterThread> {
  public:
    using Completion = Engine::Callback<void(std::shared_ptr<VersionControl>)>;

    // What the entry screen shows.
    std::atomic<float> progress = 0; // of the CRC check, 0 to 1
    std::atomic<std::int64_t> needDownloadBytes = 0;
    std::atomic<int> introDownloadIdx = 0; // the intro file that is being fetched; their number once all are in

    UpdaterThread();
    ~UpdaterThread() override;

    // Returns that of the entry flow's manager, or null.
    static std::shared_ptr<UpdaterThread> Get();

    static constexpr bool IsOptimizeWifiDownload() { return true; }

    void Begin(std::int64_t totalBytes, Completion pEnd);
    void OnUpdate() override;
    void Destroy();
    bool IsValid() const;
    std::int64_t CurrentDownloadBytes() const;
    void RequestUpdateThreadPriority(bool isLowest);
};
} // namespace Game::Update
