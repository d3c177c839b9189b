#pragma once
#include <cstdint>

namespace Game::Update {
// A download of bundles that runs in the background.
class BuildBundleDownload {
  public:
    std::int64_t needDownloadBytes = 0;
    std::int64_t currentDownloadBytes = 0; // of the finished files
    std::int64_t tempDownloadBytes = 0;    // of the file in progress

    std::int64_t CurrentDownloadBytes() const { return currentDownloadBytes + tempDownloadBytes; }
};
} // namespace Game::Update
