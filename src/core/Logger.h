#pragma once
#include "engine/text/Text.h"
#include <atomic>
#include <exception>
#include <vector>

namespace Engine {
class Value;
}

namespace Game {
// The game's log; any thread may write. What passes depends on "MaxLogLevel" of config.txt, and a package built without
// GM tools keeps only errors.
//
//     Logger::Warn("{0} has no model {1}", girl, path);
class Logger {
  public:
    DEFINE_NESTED_ENUM(Level, int, None, Error, Warning, Info, Debug, Exception, Assert)

    static void Initialize(); // after config.txt has been read
    static int GetLevel() { return maxAllow; }
    static void SetLevel(int level) { maxAllow = level; } // an entry needs at least its own kind's number

    template <class... T>
    static void Error(std::string_view text, const T&... arguments) {
        Put(Level::Error, text, arguments...);
    }
    template <class... T>
    static void Warn(std::string_view text, const T&... arguments) {
        Put(Level::Warning, text, arguments...);
    }
    template <class... T>
    static void Info(std::string_view text, const T&... arguments) {
        Put(Level::Info, text, arguments...);
    }
    template <class... T>
    static void Debug(std::string_view text, const T&... arguments) {
        Put(Level::Debug, text, arguments...);
    }
    static void Exception(const std::exception& error);

    DESCRIBE_CLASS(Logger, ()) {
        MEMBERS(Logger, Initialize)
        d.Property("nLevel", &Logger::GetLevel, &Logger::SetLevel);
        d.Property("maxAllow", &Logger::GetLevel, &Logger::SetLevel);
        d.Member("Error", &Logger::FromScript<Level::Error>);
        d.Member("Warn", &Logger::FromScript<Level::Warning>);
        d.Member("Info", &Logger::FromScript<Level::Info>);
        d.Member("Debug", &Logger::FromScript<Level::Debug>);
        d.Member("Exception", &Logger::FromScript<Level::Exception>);
    }

  private:
    static bool Passes(Level level);
    static void Write(Level level, std::string_view text, std::span<const Engine::Text::Argument> arguments);
    template <class... T>
    static void Put(Level level, std::string_view text, const T&... arguments) {
        if (!Passes(level)) return;
        const Engine::Text::Argument list[] = {arguments..., nullptr};
        Write(level, text, {list, sizeof...(T)});
    }
    template <Level level>
    static void FromScript(const std::string& text, const std::vector<Engine::Value>& arguments);

    static std::atomic<int> maxAllow;
};
} // namespace Game
