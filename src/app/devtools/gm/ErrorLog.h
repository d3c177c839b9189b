#pragma once
#include "engine/io/LogListener.h"
#include "engine/reflect/Describe.h"
#include <deque>
#include <mutex>
#include <set>
#include <string>

namespace Game {
// Passes each distinct error on to the game server, by way of the scripts, one in a second. Errors from before the
// login wait. It is off until a script switches it on, and works in players' packages, too.
class ErrorLog {
  public:
    static ErrorLog& Ins();

    bool IsOpen() const { return _open; }

    void SetOpen(bool bOpen);
    // Begins to collect errors, if the relay is on.
    void Initialize();
    // Sends the next error when it is due. Runs once a frame.
    void Update();
    // Any thread may call.
    void OnErrorCallBack(std::string_view content, std::string_view traceBack, Engine::Log::Kind type);

    DESCRIBE_CLASS(ErrorLog, ()) {
        MEMBERS(ErrorLog, intervalTime, Initialize, Update, OnErrorCallBack)
        d.Property("Ins", &ErrorLog::Ins);
        d.Property("bOpen", &ErrorLog::IsOpen, &ErrorLog::SetOpen);
    }

  private:
    std::string TakeNext();

    std::atomic<bool> _open = false;
    Engine::Log::Listener listener;
    bool isStarted = false;
    float intervalTime = 1; // seconds
    float lastTime = 0;     // game time

    std::mutex lock;                   // guards the two below
    std::deque<std::string> errorList; // not sent yet
    std::set<std::uint32_t> hashes;    // of all collected texts
};
} // namespace Game
