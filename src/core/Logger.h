#pragma once
#include "engine/text/Text.h"
#include <atomic>
#include <exception>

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

    // The logger knows neither config.txt nor the package settings; their owners install these functions.
    static inline int (*readConfiguredLevel)() = [] { return 0; };
    static inline bool (*keepsOnlyErrors)() = [] { return false; };

    // Takes over the configured level. Call it after config.txt has been read.
    static void Initialize();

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

    static void Assert(bool, std::string_view) {} // writes nothing

    DESCRIBE_CLASS(Logger, ()) {
        MEMBERS(Logger, Initialize)
        d.Property("nLevel", &Logger::GetLevel, &Logger::SetLevel);
        d.Property("maxAllow", &Logger::GetLevel, &Logger::SetLevel);
        const auto arguments = Engine::Defaults(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
        d.Member("Error", &Logger::FromScript<Level::Error>, arguments);
        d.Member("Warn", &Logger::FromScript<Level::Warning>, arguments);
        d.Member("Info", &Logger::FromScript<Level::Info>, arguments);
        d.Member("Debug", &Logger::FromScript<Level::Debug>, arguments);
        d.Member("Exception", &Logger::FromScript<Level::Exception>, arguments);
        d.Member(
            "Assert", +[](bool, std::string_view, V, V, V, V, V, V, V, V) {}, arguments);
    }

  private:
    using V = const Engine::Value&;
    static bool Passes(Level level);
    static void Write(Level level, std::string_view text, std::span<const Engine::Text::Argument> arguments);

    template <class... T>
    static void Put(Level level, std::string_view text, const T&... arguments) {
        if (!Passes(level)) return;
        const Engine::Text::Argument list[] = {arguments..., nullptr};
        Write(level, text, {list, sizeof...(T)});
    }

    template <Level level>
    static void FromScript(std::string_view text, V a, V b, V c, V d, V e, V f, V g, V h);

    static std::atomic<int> maxAllow;
};
} // namespace Game
