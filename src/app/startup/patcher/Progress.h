#pragma once
#include <atomic>
#include <cstdint>
#include <memory>

namespace Engine {
class HttpRequest;
}

namespace Game::Update {
// How far a download has come, in bytes. Any thread may use the two counts; the request belongs to the main thread.
class Progress {
  public:
    std::atomic<std::int64_t> AlreadyDownload = 0; // of the finished files
    std::atomic<std::int64_t> NeedDownload = 0;

    // Notes the request in flight, or null, and how long its file is.
    void UpdateWww(std::shared_ptr<Engine::HttpRequest> request, std::int64_t size);
    // Returns the finished bytes and the share of the request in flight.
    std::int64_t CurrentDownloadSize() const;
    void Clear();

  private:
    std::weak_ptr<Engine::HttpRequest> curWww;
    std::int64_t curBundleSize = 0;
};

// The player's choice about the voice packs of the first download. Any thread may use it.
class PackVoice {
  public:
    std::atomic<std::int64_t> Size = 0; // bytes of those still to come
    std::atomic<bool> CanShow = false;  // the dialog may offer the choice

    bool NeedUpdate() const { return _needUpdate; }

    // Also stores the choice for later runs.
    void SetNeedUpdate(bool value);
    // Goes back to the stored choice, with nothing counted yet.
    void Clear();

  private:
    std::atomic<bool> _needUpdate = true;
};
} // namespace Game::Update
