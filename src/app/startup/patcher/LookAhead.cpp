#include "app/startup/patcher/LookAhead.h"
#include "app/startup/patcher/MyWebClient.h"
#include "app/startup/versions/PatchRequest.h"
#include "app/startup/versions/PatchSteps.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/io/Worker.h"

namespace Game::Update {
void LookAhead::AskForMore() {
    for (; !waiting.empty() && inFlight.size() < MaxInFlight; waiting = waiting.subspan(1)) {
        const std::string& name = waiting.front().fileName;
        const std::int64_t size = manifest.GetBundleSize(name);
        if (size > MaxFileBytes || PatchSteps::IsStored(name, size)) continue;

        const std::string url = UpdateUrl(name);
        Logger::Info("download:{0}", url);
        Request& request = inFlight.emplace_back();
        request.name = name;
        request.download.timeout = MyWebClient::timeout;
        request.download.maxBytes = size;
        request.download.StartInMemory(url);
    }
}

std::optional<Engine::Bytes> LookAhead::Take(const std::string& name) {
    if (inFlight.size() <= MaxInFlight / 2) AskForMore();
    if (inFlight.empty() || inFlight.front().name != name) return std::nullopt;

    Engine::Download& download = inFlight.front().download;
    while (!download.Wait(MyWebClient::timeout))
        if (Engine::Worker::Stopping()) return std::nullopt;

    std::optional<Engine::Bytes> bytes;
    if (download.ErrorText().empty()) bytes = download.TakeBytes();
    inFlight.pop_front();
    return bytes;
}
} // namespace Game::Update
