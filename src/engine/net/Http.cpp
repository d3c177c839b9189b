/*
 * Carries replies from the thread of the transfers to the caller, in two ways. For HttpRequest, an
 * Exchange queues the bytes under a lock and posts an Update, which hands them on the main thread
 * to the sink, the caller's buffer or its own memory. Settings are accepted only before Send, and
 * Release drops the Exchange, after which using the request throws. The functions in Http instead
 * block the calling worker: a Call collects the body and signals its end to Run.
 */
#include "engine/net/Http.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/io/Worker.h"
#include "engine/net/Transfer.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <cstring>
#include <mutex>
#include <openssl/x509.h>
#include <utility>

namespace Engine {
REGISTER(HttpRequest)

// Bytes arrive on the thread of the transfers and wait until the main thread takes them, once a frame.
class HttpRequest::Exchange : public Transfer {
  public:
    // All of this belongs to the main thread.
    bool sent = false, aborted = false, done = false;
    // -1 in `expected` means that the length isn't known.
    std::int64_t received = 0, expected = -1;
    // The main thread's copy of the status, taken over in Update.
    int answer = 0;
    std::string failure;
    Bytes memory;
    std::int64_t maxBytes = MaxInMemoryBytes; // of `memory`
    // Not owned: the caller's memory must stay valid until the request is done or released.
    std::span<std::uint8_t> buffer;
    // Tells an empty buffer, for which a single byte is too much, from none at all.
    bool hasBuffer = false;
    std::shared_ptr<DownloadSink> sink;

    // The first reason wins, as later calls return at once. A transfer that worked but brought
    // status 404 fails here with "HTTP error 404".
    void Finish(std::string reason) {
        if (done) return;
        done = true;
        sink = nullptr;
        failure = std::move(reason);
        if (failure.empty() && answer >= 400) failure = "HTTP error " + std::to_string(answer);
    }

  private:
    static constexpr std::size_t MaxWaitingBytes = 8 << 20; // bytes; the server has to wait then

    Take OnData(std::string_view data) override {
        std::lock_guard guard(lock);
        // Checked before adding, so the queue can pass the limit by one piece. A refused piece
        // needs no post: a queue with bytes in it has an Update on its way, which empties it and
        // resumes the transfer.
        if (waiting.size() >= MaxWaitingBytes) {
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

    // Call it with the lock held. However many pieces arrive before the main thread gets to them,
    // `called` lets only one Update be posted. The post holds a reference, so the Exchange
    // outlives a Release until it has run.
    void CallMainThread() {
        statusNow = status;
        lengthNow = length;
        if (!std::exchange(called, true))
            App::Post([self = shared_from_this()] { static_cast<Exchange&>(*self).Update(); });
    }

    // Holds the lock only to take over the queue and the copied values. The receiver then runs
    // without it, and new bytes can be queued meanwhile.
    void Update() {
        Bytes data;
        bool last, resume;
        {
            std::lock_guard guard(lock);
            called = false;
            data.swap(waiting);
            last = ended;
            resume = std::exchange(paused, false);
            answer = statusNow;
            // The first known length stays. `announce` remembers that the sink has yet to hear of
            // it.
            if (expected < 0 && lengthNow >= 0) {
                expected = lengthNow;
                announce = true;
            }
        }
        // What arrives after an abort or a release is dropped.
        if (done || aborted) return;
        if (resume) Resume();
        try {
            // `error` is read only after the end was seen under the lock. Finish has to come
            // second, because Deliver stops as soon as `done` is set.
            Deliver(data, last && error.empty());
            if (last) Finish(error);
        } catch (const std::exception& problem) {
            // A sink that refuses or throws, or a reply that is too long, stops the transfer and
            // becomes the error text.
            Cancel();
            Finish(problem.what());
        }
    }

    void Deliver(BytesView data, bool complete) {
        const auto receiver = sink; // a receiver may release the request
        if (receiver && std::exchange(announce, false)) receiver->ReceiveContentLength(expected);
        // `done` is asked before each piece, since a receiver that releases the request must get
        // no more.
        while (!data.empty() && !done) {
            // With a largest piece of 1,000, 2,500 bytes go to a sink as 1,000, 1,000 and 500.
            // Without a sink they are taken at once.
            const auto piece = data.first(receiver ? std::min(receiver->largestPiece, data.size()) : data.size());
            const auto start = std::size_t(received);
            data = data.subspan(piece.size());
            // Counted before it is accepted, so `received` includes a piece that is then refused.
            received += std::int64_t(piece.size());
            if (receiver) {
                if (!receiver->ReceiveData(piece)) throw Error("the receiver refused the data");
            } else if (hasBuffer) {
                // Must precede the copy: with 8 bytes in a buffer of 10, a piece of 3 makes 11 and
                // throws before anything is written past the end.
                if (std::size_t(received) > buffer.size()) throw Error("the reply is longer than the buffer");
                std::ranges::copy(piece, buffer.subspan(start).begin());
            } else {
                if (received > maxBytes) throw Error("the reply is too long");
                memory.insert(memory.end(), piece.begin(), piece.end());
            }
        }
        if (receiver && complete && !done) receiver->CompleteContent();
    }

    // Used by the main thread alone, so it needs no lock.
    bool announce = false;
    std::mutex lock; // guards what follows
    Bytes waiting;
    bool called = false, paused = false, ended = false;
    int statusNow = 0;
    std::int64_t lengthNow = -1;
};

HttpRequest::HttpRequest(std::string address, Method method) : exchange(std::make_shared<Exchange>()) {
    exchange->address = std::move(address);
    exchange->post = method == Method::Post;
    exchange->cookies = true;
}

HttpRequest::~HttpRequest() { Release(); }

HttpRequest::Exchange& HttpRequest::Use() const {
    if (!exchange) throw MissingReference("the HTTP request was released");
    return *exchange;
}

// Setters go through this, so nothing changes while the other thread may be using it. Once it has
// returned, `exchange` can be used directly.
HttpRequest::Exchange& HttpRequest::Prepare() const {
    if (Use().sent) throw Error("the HTTP request was already sent: " + exchange->address);
    return *exchange;
}

void HttpRequest::SetHeader(const std::string& name, const std::string& value) { Prepare().AddHeader(name, value); }

void HttpRequest::SetBody(std::string body, const std::string& contentType) {
    // Goes first because it throws if the request was sent or released, before the body is
    // touched.
    SetHeader("Content-Type", contentType);
    exchange->body = std::move(body);
}

void HttpRequest::SetTimeout(int seconds) { Prepare().timeout = std::chrono::seconds(seconds); }

void HttpRequest::SetIdleTimeout(std::chrono::milliseconds time) { Prepare().idleTimeout = time; }

void HttpRequest::SetMaxBytes(std::int64_t bytes) { Prepare().maxBytes = bytes; }

void HttpRequest::SetBuffer(std::span<std::uint8_t> buffer) {
    Prepare().buffer = buffer;
    exchange->hasBuffer = true;
}

void HttpRequest::SetSink(std::shared_ptr<DownloadSink> sink) { Prepare().sink = std::move(sink); }

void HttpRequest::SetCertificateCheck(CertificateCheck check) { Prepare().certificateCheck = std::move(check); }

void HttpRequest::AddCertificateCheck(CertificateCheck check) {
    SetCertificateCheck(std::move(check));
    exchange->standardCheck = true;
}

void HttpRequest::Send() {
    Prepare().sent = true;
    exchange->Start();
}

// Update ignores the transfer from here on, so the posted Finish is what ends the request. It
// holds the Exchange itself and does no harm if a Release comes first.
void HttpRequest::Abort() {
    auto& now = Use();
    if (!now.sent || now.done || now.aborted) return;
    now.aborted = true;
    now.Cancel();
    App::Post([self = exchange] { self->Finish("the request was aborted"); });
}

void HttpRequest::Release() {
    if (!exchange) return;
    if (exchange->sent && !exchange->done) exchange->Cancel();
    exchange->Finish("the request was released"); // the sink must not go on another thread
    exchange = nullptr;
}

const std::string& HttpRequest::Address() const { return Use().address; }

bool HttpRequest::Done() const { return Use().done; }

std::int64_t HttpRequest::Received() const { return Use().received; }

const std::string& HttpRequest::ErrorText() const { return Use().failure; }

bool HttpRequest::NetworkError() const { return !Use().failure.empty() && !HttpError(); }

bool HttpRequest::HttpError() const { return Use().answer >= 400; }

int HttpRequest::Status() const { return Use().answer; }

// A finished request gives 1 even if its length was never known. While it runs, 50 of 200 bytes
// give 0.25.
float HttpRequest::Progress() const {
    const auto& now = Use();
    if (now.done && now.failure.empty()) return 1;
    return now.expected > 0 ? std::min(1.0f, float(now.received) / float(now.expected)) : 0;
}

BytesView HttpRequest::Body() const {
    const auto& now = Use();
    // Limited to the buffer's size, as `received` also counts the piece that didn't fit.
    return now.hasBuffer ? now.buffer.first(std::min(now.buffer.size(), std::size_t(now.received)))
                         : BytesView(now.memory);
}

std::string HttpRequest::Text() const { return Text::FromBytes(Body()); }

void HttpRequest::ForgetCookies() { Transfer::ForgetCookies(""); }

void HttpRequest::ForgetCookies(std::string_view address) {
    if (const auto scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    address = address.substr(0, address.find_first_of("/?#"));
    if (const auto user = address.rfind('@'); user != address.npos) address.remove_prefix(user + 1);
    address = address.substr(0, address.find(':'));
    if (!address.empty()) Transfer::ForgetCookies(std::string(address));
}

std::string CertificateKey(std::string_view certificate) {
    auto* data = reinterpret_cast<const unsigned char*>(certificate.data());
    // d2i_X509 moves the pointer it is given, hence the separate `data`. The key belongs to the
    // parsed certificate, so its bytes are copied before that is freed.
    const std::unique_ptr<X509, decltype(&X509_free)> parsed(d2i_X509(nullptr, &data, long(certificate.size())),
                                                             X509_free);
    const auto* key = parsed ? X509_get0_pubkey_bitstr(parsed.get()) : nullptr;
    return key ? std::string(reinterpret_cast<const char*>(key->data), std::size_t(key->length)) : "";
}

namespace Http {
namespace {
// The body grows on the thread of the transfers without a lock. That works because Run reads it
// only after the signal.
struct Call : Transfer {
    Reply reply;
    Signal ended;

    Take OnData(std::string_view data) override {
        if (reply.body.size() + data.size() > MaxInMemoryBytes) {
            error = "the reply is too long";
            return Take::Refuse;
        }
        reply.body.append(data);
        return Take::All;
    }

    void OnEnd() override { ended.Set(); }

    // Works once, as the reply is moved out. A status such as 500 is returned like any other, and
    // errors are thrown with the address in front.
    Reply Run() {
        Start();
        if (!ended.Wait()) {
            Cancel();
            throw Error(address + ": the worker was asked to stop");
        }
        if (!error.empty()) throw Error(address + ": " + error);
        reply.status = status;
        return std::move(reply);
    }
};

std::shared_ptr<Call> Make(const std::string& address, std::chrono::milliseconds timeout) {
    auto call = std::make_shared<Call>();
    call->address = address;
    call->timeout = timeout;
    return call;
}
} // namespace

Reply Get(const std::string& address, std::chrono::milliseconds timeout) { return Make(address, timeout)->Run(); }

Reply Post(const std::string& address, std::string body, const std::string& contentType,
           std::chrono::milliseconds timeout) {
    const auto call = Make(address, timeout);
    call->post = true;
    call->body = std::move(body);
    call->AddHeader("Content-Type", contentType);
    return call->Run();
}

Reply PostFile(const std::string& address, const std::string& path, std::chrono::milliseconds timeout) {
    const auto call = Make(address, timeout);
    call->bodyFile = path;
    call->followsRedirects = false;
    return call->Run();
}
} // namespace Http
} // namespace Engine
