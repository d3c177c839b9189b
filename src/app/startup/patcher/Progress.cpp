#include "app/startup/patcher/Progress.h"
#include "app/startup/versions/UpdaterDB.h"
#include "core/Logger.h"
#include "engine/net/Http.h"

namespace Game::Update {
void Progress::UpdateWww(std::shared_ptr<Engine::HttpRequest> request, std::int64_t size) {
    curWww = request;
    curBundleSize = size;
}

std::int64_t Progress::CurrentDownloadSize() const {
    try {
        const auto request = curWww.lock();
        if (!request || !request->ErrorText().empty()) return AlreadyDownload;
        return AlreadyDownload + static_cast<std::int64_t>(request->Progress() * static_cast<float>(curBundleSize));
    } catch (const std::exception& error) { // the request was released
        Logger::Exception(error);
        return AlreadyDownload;
    }
}

void Progress::Clear() {
    AlreadyDownload = 0;
    NeedDownload = 0;
    UpdateWww(nullptr, 0);
}

void PackVoice::SetNeedUpdate(bool value) {
    _needUpdate = value;
    UpdaterDB::SetPackVoice(value);
}

void PackVoice::Clear() {
    Size = 0;
    _needUpdate = UpdaterDB::GetPackVoice() != 0;
    CanShow = true;
}
} // namespace Game::Update
