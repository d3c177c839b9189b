#include "app/startup/patcher/MyWebClient.h"

namespace Game::Update {
void MyWebClient::Begin(const std::string& url, const std::string& path, std::int64_t maxBytes) {
    lastCheckTime = Clock::now();
    download.maxBytes = maxBytes;
    download.onProgress = [this, report = pDownloadProgress](std::int64_t received) {
        lastCheckTime = Clock::now();
        if (report) report(received);
    };
    download.Start(url, path);
}
} // namespace Game::Update
