#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {
// Receives the body of a reply on the main thread, piece by piece. It outlives the request and can serve another.
class DownloadSink {
  public:
    explicit DownloadSink(std::size_t largestPiece = 65536) : largestPiece(largestPiece) {}

    virtual ~DownloadSink() = default;

    virtual void ReceiveContentLength(std::int64_t length) {} // comes first, if the server names it

    virtual bool ReceiveData(BytesView data) = 0; // false ends the request with an error

    virtual void CompleteContent() {} // all has come

    const std::size_t largestPiece;
};

// One request to a server, made and asked on the main thread. Also reads "file://" addresses and files inside the app's
// package. It changes only at the start of a frame, and so never ends in the frame that sends it.
class HttpRequest {
  public:
    enum class Method { Get, Post };
    // Gets the server's certificate in DER form. It runs on another thread: capture copies of what it needs.
    using CertificateCheck = std::function<bool(std::string_view certificate)>;

    explicit HttpRequest(std::string address, Method method = Method::Get);
    ~HttpRequest(); // releases

    void SetHeader(const std::string& name, const std::string& value);
    void SetBody(std::string body, const std::string& contentType);
    void SetTimeout(int seconds);                        // for the whole request; 0 means no limit
    void SetIdleTimeout(std::chrono::milliseconds time); // counts only while no bytes come
    void SetMaxBytes(std::int64_t bytes);                // of a reply that is kept in memory; a longer one is an error
    void SetBuffer(std::span<std::uint8_t> buffer);      // takes the reply's body; a longer one is an error
    void SetSink(std::shared_ptr<DownloadSink> sink);    // takes the reply's body
    void SetCertificateCheck(CertificateCheck check);    // replaces the standard validation
    void AddCertificateCheck(CertificateCheck check);    // … comes after it
    void Send();                                         // once
    void Abort();                                        // it ends with an error in the next frame
    void Release(); // cancels it, and forgets the reply; every other call is an error from then on

    const std::string& Address() const;
    bool Done() const;
    float Progress() const; // 0 to 1; 0 while the length isn't known
    std::int64_t Received() const;
    const std::string& ErrorText() const; // not empty, whatever failed
    bool NetworkError() const;            // failed otherwise than by the server's answer
    bool HttpError() const;               // status 400 and above
    int Status() const;                   // 0 without an answer, and for files
    BytesView Body() const;               // empty when a sink took it
    std::string Text() const;             // without a byte-order mark

    static void ForgetCookies();
    static void ForgetCookies(std::string_view address);

    DESCRIBE(HttpRequest, (), SetHeader, SetBody, SetTimeout, Send, Abort, Release, Address, Done, Progress, Received,
             ErrorText, NetworkError, HttpError, Status, Text)

  private:
    class Exchange;
    Exchange& Use() const;
    Exchange& Prepare() const;
    std::shared_ptr<Exchange> exchange;
};

// The raw public key of a certificate in DER form; empty when it can't be read.
std::string CertificateKey(std::string_view certificate);

// Calls that wait, for worker threads. They return the reply whatever its status is; no connection, a time-out and a
// worker that is asked to stop meanwhile are errors.
namespace Http {
struct Reply {
    int status = 0;
    std::string body;
};

inline constexpr std::chrono::milliseconds defaultTimeout{100'000};

Reply Get(const std::string& address, std::chrono::milliseconds timeout = defaultTimeout);
Reply Post(const std::string& address, std::string body, const std::string& contentType,
           std::chrono::milliseconds timeout = defaultTimeout);
// Sends the file's bytes, and no content type. A redirect isn't followed: its status is returned.
Reply PostFile(const std::string& address, const std::string& path, std::chrono::milliseconds timeout = defaultTimeout);
} // namespace Http
} // namespace Engine
