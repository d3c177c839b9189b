#include "core/Logger.h"
#include "config/Configure.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "startup/PackageInfo.h"

REGISTER(Game::Logger)

namespace Game {
// Everything passes until the configuration has been read.
std::atomic<int> Logger::maxAllow = static_cast<int>(Level::Assert);

void Logger::Initialize() {
    maxAllow = Configure::Get("Game", "MaxLogLevel", 0);
    Info("--> set game log level : {0}", static_cast<Level>(GetLevel()));
}

bool Logger::Passes(Level level) {
    if (maxAllow < static_cast<int>(level)) return false;
    return level == Level::Error || !PackageInfo::Instance || !PackageInfo::Instance->disablegm;
}

void Logger::Write(Level level, std::string_view text, std::span<const Engine::Text::Argument> arguments) {
    std::string filled;
    if (!arguments.empty() || level == Level::Debug) text = filled = Engine::Text::FormatList(text, arguments);
    if (level == Level::Error)
        Engine::Log::Error(text);
    else if (level == Level::Warning)
        Engine::Log::Warning(text);
    else
        Engine::Log::Info(text);
}

void Logger::Exception(const std::exception& error) {
    if (Passes(Level::Exception)) Engine::Log::Exception(error);
}

template <Logger::Level level>
void Logger::FromScript(std::string_view text, const Engine::Value& a, const Engine::Value& b, const Engine::Value& c,
                        const Engine::Value& d) {
    if (!Passes(level)) return;
    const Engine::Text::Argument arguments[] = {a, b, c, d};
    Write(level, text, {arguments, d ? 4u : c ? 3u : b ? 2u : a ? 1u : 0u});
}
} // namespace Game
