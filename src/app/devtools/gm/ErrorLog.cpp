#include "app/devtools/gm/ErrorLog.h"
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/utils/Utils.h"

REGISTER(Game::ErrorLog)

namespace Game {
using namespace Engine;

namespace {
constexpr std::size_t MaxTexts = 1000;    // that wait; further errors are dropped
constexpr std::size_t MaxHashes = 100000; // then all count as new again
constexpr std::size_t MaxSentCharacters = 1000;
constexpr std::string_view OwnFailure = "failed to call server: function: LuaCall";

// The server's log is read by many.
std::string WithoutSecrets(const std::string& text) {
    static const Text::Regex secret(R"re((token|password|secret|sign|account)["']?\s*[=:]\s*["']?[^\s"'&,;]+)re",
                                    Text::Regex::AnyCase);
    return secret.Replace(text, "***");
}
} // namespace

// Never destroyed: worker threads may log to the very end.
ErrorLog& ErrorLog::Ins() {
    static ErrorLog& relay = *new ErrorLog;
    return relay;
}

void ErrorLog::SetOpen(bool bOpen) {
    _open = bOpen;
    if (bOpen) Initialize();
}

void ErrorLog::Initialize() {
    if (isStarted || !_open) return;
    isStarted = true;
    listener = Log::Listener([this](std::string_view content, std::string_view trace, Log::Kind type) {
        OnErrorCallBack(content, trace, type);
    });
}

void ErrorLog::OnErrorCallBack(std::string_view content, std::string_view traceBack, Log::Kind type) {
    if (type != Log::Kind::Error || !_open || content.starts_with(OwnFailure)) return;

    const std::string text = std::string(content) + ";" + std::string(traceBack);
    const std::lock_guard guard(lock);
    if (hashes.size() >= MaxHashes) hashes.clear();
    if (errorList.size() < MaxTexts && hashes.insert(Utils::CalcStringCRC32(text)).second) errorList.push_back(text);
}

std::string ErrorLog::TakeNext() {
    const std::lock_guard guard(lock);
    if (errorList.empty()) return {};
    std::string text = std::move(errorList.front());
    errorList.pop_front();
    return text;
}

void ErrorLog::Update() {
    if (!isStarted || !_open || !Player::me || Player::me->id == 0 || !Player::EntryFlag) return;
    if (Time::Now() <= lastTime + intervalTime) return;

    const std::string text = TakeNext();
    if (text.empty()) return;
    lastTime = Time::Now();
    const std::string sent = Text::Cut(Text::Replace(WithoutSecrets(text), "\n", "<br>"), 0, MaxSentCharacters);
    Game::Lua::Call("PlayerLogic.ClientError", Device::Facts().model, sent);
}
} // namespace Game
