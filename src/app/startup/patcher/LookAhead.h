#pragma once
#include "app/startup/versions/UpdaterCommon.h"
#include "engine/io/Bytes.h"
#include "engine/net/Download.h"
#include <deque>
#include <optional>

namespace Game::Update {
// Asks for the next few small bundles of a patch while the worker checks and writes the current one, since for a small
// file the wait for the answer takes longer than the transfer. It tries once; what fails is left to the usual download.
class LookAhead {
  public:
    // The files and the manifest must outlive this.
    LookAhead(std::span<const UpdateFileInfo> files, const VersionControl& remote) : waiting(files), manifest(remote) {}

    // Call it for each file, in order. Returns its bytes, not yet checked; null if it is large, stored or has failed.
    std::optional<Engine::Bytes> Take(const std::string& name);

  private:
    static constexpr std::size_t MaxInFlight = 8;
    static constexpr std::int64_t MaxFileBytes = 256 * 1024;

    struct Request {
        std::string name;
        Engine::Download download;
    };

    void AskForMore();

    std::span<const UpdateFileInfo> waiting;
    const VersionControl& manifest;
    std::deque<Request> inFlight;
};
} // namespace Game::Update
