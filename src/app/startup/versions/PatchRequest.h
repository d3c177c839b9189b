#pragma once
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "engine/io/Bytes.h"
#include "engine/routine/Routine.h"
#include <functional>
#include <memory>
#include <string>

namespace Engine {
class HttpRequest;
}

namespace Game {
class VersionControl;
}

namespace Game::Update {
class Progress;

// Returns a file's name as it stands in an address.
std::string NameInUrl(std::string_view name);
// Returns the address of a file in the patch server's bundle folder.
std::string UpdateUrl(std::string_view name);
// The same with a number from 1 to 99,999 that gets past caches.
std::string UncachedUrl(std::string_view name, int number);
int DrawUrlNumber();
// Goes on to the package's next patch server.
void SwitchUpdateServer();

// One request of the main thread. It fails when it stalls, and also when its reply turns out to be of no use:
//
//     PatchRequest request(url);
//     co_await request.Send();
//     if (!request.Use([&](BytesView bytes) { … may throw … })) Logger::Error("…", request.Url(), request.Error());
class PatchRequest {
  public:
    enum class Into { Memory, SharedBuffer };

    explicit PatchRequest(std::string url, Into into = Into::Memory);
    // A POST of JSON.
    PatchRequest(std::string url, std::string json);

    // Lets `progress` follow it, as a download of so many bytes.
    void ShowIn(Progress& progress, std::int64_t size) const;
    Engine::Routine Send();
    // Hands the reply to `use`. Returns false if there is none, or if that throws.
    bool Use(const std::function<void(Engine::BytesView)>& use);

    const std::string& Url() const;

    const std::string& Error() const { return error; }

    // Returns what has been received, also after a failure.
    Engine::BytesView Bytes() const;

  private:
    std::shared_ptr<Engine::HttpRequest> request;
    std::shared_ptr<Engine::Bytes> buffer; // null when the request keeps the reply itself
    std::string error;
};

// The server's manifest, with the signed list that vouches for it and for all files of its build.
class RemoteBuild {
  public:
    std::shared_ptr<VersionControl> version;                     // null until both have come and are proved
    Engine::Bytes bytes;                                         // the manifest as it was served
    UpdaterErrorCode failure = UpdaterErrorCode::DownloadFailed; // what to tell the player while `version` is null

    // Fetches both. A failure is logged, and chooses the next patch server.
    Engine::Routine Download();
    // Reads `bytes` and takes the list over, unless the manifest is for another package version than the local one, if
    // any. Throws if the list is unsigned, outdated or for another package, doesn't vouch for the manifest, or that is
    // damaged. Any thread may call.
    void Prove(Engine::BytesView signedList, const VersionControl* local);
};
} // namespace Game::Update
