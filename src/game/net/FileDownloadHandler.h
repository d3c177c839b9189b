#pragma once
#include "engine/net/Http.h"

namespace Game {
// Takes a download into a buffer that many downloads share, one after the other.
class FileDownloadHandler : public Engine::DownloadSink {
  public:
    using Buffer = std::shared_ptr<Engine::Bytes>;

    explicit FileDownloadHandler(Buffer buffer, std::size_t largestPiece = 512 * 1024)
        : DownloadSink(largestPiece), downloadBuffer(std::move(buffer)) {}

    Engine::BytesView GetData() const { return *downloadBuffer; } // all of it; the request knows how much is new

    float GetProgress() const { return expected < 1 ? 0 : static_cast<float>(received) / static_cast<float>(expected); }

    void Reset() {
        received = 0;
        expected = 0;
    }

    void Destroy() { downloadBuffer.reset(); }

    void ReceiveContentLength(std::int64_t length) override { expected = length; }

    bool ReceiveData(Engine::BytesView data) override; // false when it doesn't fit

  private:
    Buffer downloadBuffer;
    std::int64_t received = 0;  // bytes
    std::int64_t expected = -1; // as announced; below 1 while unknown
};
} // namespace Game
