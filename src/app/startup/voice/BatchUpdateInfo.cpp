/*
 * Tracks the download of one pack: a file stays in the wait map until it succeeds, and a failure
 * only empties its slot, so the file still counts as missing. The pack is complete once the map is
 * empty.
 */
#include "app/startup/voice/BatchUpdateInfo.h"
#include "core/Logger.h"
#include "engine/net/Http.h"
#include "engine/reflect/Register.h"

namespace Game {
REGISTER(BatchUpdateInfo, BatchUpdateInfo::Info)

void BatchUpdateInfo::Info::CallStart(const std::string& url, RequestPtr request) {
    dicWaitPath[url] = std::move(request);
}

void BatchUpdateInfo::Info::CallFailed(const std::string& url) {
    if (RequestPtr* slot = dicWaitPath.Find(url)) slot->reset();
}

void BatchUpdateInfo::Info::CallSuccess(const std::string& url, std::int64_t bytes) {
    // A file this pack doesn't wait for, or one reported twice, must not add its bytes.
    if (!dicWaitPath.erase(url)) return;
    completedFilesBytes += bytes;
    if (!IsCompleted()) return;

    Logger::Warn("Download Completed: batchId={0}", id);
    completedFilesBytes = totalBytes; // whatever sizes were announced
    isDownloading = false;
}

void BatchUpdateInfo::Info::SetWaitNull() {
    for (auto& [file, request] : dicWaitPath) request.reset();
}

std::int64_t BatchUpdateInfo::Info::DownloadedBytes() const {
    std::int64_t bytes = completedFilesBytes;
    for (const auto& [file, request] : dicWaitPath)
        if (request && !request->Done()) bytes += request->Received();
    return std::min(bytes, totalBytes);
}
} // namespace Game
