#pragma once
#include <chrono>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct curl_slist;

// What HttpRequest, Download and the blocking calls share: one exchange with a server. One thread runs all of them; the
// On... methods are called there.
namespace Engine {
class Transfer : public std::enable_shared_from_this<Transfer> {
  public:
    Transfer() = default;
    Transfer(const Transfer&) = delete;
    virtual ~Transfer() = default;

    // Settings, fixed once it is started.
    std::string address;
    bool post = false;
    void AddHeader(const std::string& name, const std::string& value);
    std::string body;
    std::string bodyFile; // sent instead of `body`, without a content type
    bool followsRedirects = true;
    std::chrono::milliseconds timeout{0};     // for everything; 0 means no limit
    std::chrono::milliseconds idleTimeout{0}; // while no bytes come; 0 means no limit
    std::function<bool(std::string_view)> certificateCheck;
    bool standardCheck = false; // goes before it
    bool cookies = false;       // takes part in the common cookies

    void Start();
    void Cancel(); // ends it soon, with an error
    void Resume(); // after Take::Later

    static void ForgetCookies(std::string host); // empty: of all hosts

  protected:
    static constexpr std::size_t MaxInMemoryBytes = std::size_t(1) << 30; // bytes of a reply that no sink or file takes
    enum class Take { All, Later, Refuse }; // Later: the same bytes come again after Resume
    virtual Take OnData(std::string_view data) = 0;
    virtual void OnEnd() = 0;

    int status = 0;
    std::int64_t length = -1; // of the reply, -1 when the server doesn't name it; known from the first OnData on
    std::string error;        // a string that OnData leaves here explains its refusal

  private:
    friend class Transfers;
    friend struct TransferCalls;
    std::vector<std::string> headers;
    void* easy = nullptr; // this and the next two live from its start to its end
    curl_slist* headerList = nullptr;
    std::FILE* upload = nullptr;
    std::chrono::steady_clock::time_point lastBytes;
};
} // namespace Engine
