/*
 * Filters entries by level and package, fills in their arguments and hands them to the engine's
 * log. Calls from C++ and from scripts meet in Passes and Write.
 */
#include "core/Logger.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"

REGISTER(Game::Logger)

namespace Game {
// Everything passes until the configuration has been read.
std::atomic<int> Logger::maxAllow = static_cast<int>(Level::Assert);

void Logger::Initialize() {
    maxAllow = readConfiguredLevel();
    Info("--> set game log level : {0}", static_cast<Level>(GetLevel()));
}

bool Logger::Passes(Level level) {
    // Kinds are compared by number, so level 3 lets Info (3) through but drops Debug (4) and
    // Exception (5).
    if (maxAllow < static_cast<int>(level)) return false;
    return level == Level::Error || !keepsOnlyErrors();
}

void Logger::Write(Level level, std::string_view text, std::span<const Engine::Text::Argument> arguments) {
    std::string filled;
    // Without arguments a text keeps its braces, except for Debug. The string filled owns what
    // text then points to, so it must live until the write.
    if (!arguments.empty() || level == Level::Debug) text = filled = Engine::Text::FormatList(text, arguments);
    using Engine::Log::Kind;
    // Indexed by Level, so the order must follow the enumeration.
    static constexpr Kind kinds[] = {Kind::Log, Kind::Error, Kind::Warning, Kind::Log, Kind::Log, Kind::Exception};
    Engine::Log::Write(kinds[static_cast<int>(level)], text);
}

void Logger::Exception(const std::exception& error) {
    if (Passes(Level::Exception)) Engine::Log::Exception(error);
}

template <Logger::Level level>
void Logger::FromScript(std::string_view text, V a, V b, V c, V d, V e, V f, V g, V h) {
    if (!Passes(level)) return;
    const Engine::Value* const given[] = {&a, &b, &c, &d, &e, &f, &g, &h};
    // Omitted arguments arrive empty, so the empty ones at the end are cut off; an empty one
    // before a given one stays and keeps the numbering.
    std::size_t count = std::size(given);
    while (count > 0 && !given[count - 1]->HeldType()) --count;
    const Engine::Text::Argument arguments[] = {a, b, c, d, e, f, g, h};
    Write(level, text, {arguments, count});
}
} // namespace Game
