#include "engine/net/Http.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/io/Worker.h"
#include "engine/net/Transfer.h"
#include <algorithm>
#include <cstring>
#include <curl/curl.h>
#include <mutex>
#include <openssl/x509.h>

namespace Engine {
// Bytes come on the thread of the transfers and wait for the main thread, which takes them once a frame.
class HttpRequest::Exchange : public Transfer {
  public:
    // The main thread's side.
    bool sent = false, done = false;
    std::int64_t received = 0, expected = -1;
    int answer = 0;
    std::string failure;
    Bytes memory;
    std::span<std::uint8_t> buffer;
    bool hasBuffer = false;
    std::shared_ptr<DownloadSink> sink;

    void Finish(std::string reason) {
        if (done) return;
        done = true;
        failure = std::move(reason);
        if (failure.empty() && answer >= 400) failure = "HTTP error " + std::to_string(answer);
        sink = nullptr;
    }

  private:
    static constexpr std::size_t mostWaiting = 8 << 20; // bytes; the server has to wait then

    Take OnData(std::string_view data) override {
        std::lock_guard guard(lock);
        if (waiting.size() >= mostWaiting) {
            paused = true;
            return Take::Later;
        }
        waiting.insert(waiting.end(), data.begin(), data.end());
        CallMainThread();
        return Take::All;
    }

    void OnEnd() override {
        std::lock_guard guard(lock);
        ended = true;
        CallMainThread();
    }

    void CallMainThread() {
        headStatus = status;
        headLength = length;
        if (!called) App::Post([self = shared_from_this()] { static_cast<Exchange&>(*self).Take_(); });
        called = true;
    }

    void Take_();
    void Deliver(BytesView data);
    void Store(BytesView data);

    std::mutex lock; // guards what follows
    Bytes waiting;
    bool called = false, paused = false, ended = false;
    int headStatus = 0;
    std::int64_t headLength = -1;
};
} // namespace Engine
