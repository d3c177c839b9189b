#pragma once
#include "core/SimpleDictionary.h"
#include "game/config/tables/Parser.h"
#include <string>
#include <string_view>

namespace Game {
// "config.txt": the system's switches and tuning values, by section and key. Names match exactly.
//
//     int level = Configure::Get("Game", "MaxPlayerLevel", 99);
class Configure {
  public:
    static void Initialize(); // reads the file anew
    // Gives a key this value for the rest of the run, whatever the file says: for switches of the command line.
    static void Override(std::string_view session, std::string_view key, std::string value);

    static const std::string* Find(std::string_view session, std::string_view key); // null when it isn't there
    static std::string Get(std::string_view session, std::string_view key, std::string_view otherwise = "");

    // A value that doesn't fit is logged and gives zero, not the default.
    template <class T>
        requires(!std::is_convertible_v<T, const char*>)
    static T Get(std::string_view session, std::string_view key, T otherwise) {
        const std::string* value = Find(session, key);
        return value ? Parser::As<T>(*value) : otherwise;
    }

    DESCRIBE_CLASS(Configure, ()) {
        using TextGet = std::string(std::string_view, std::string_view, std::string_view);
        d.Member("Get", Engine::Overload<TextGet>(&Configure::Get), Engine::Defaults(std::string()));
    }

  private:
    using Section = SimpleDictionary<std::string, std::string>;
    static void ReadValue(std::string_view line, int number, std::string_view section);
    static SimpleDictionary<std::string, Section> content;
    static SimpleDictionary<std::string, Section> overrides;
};
} // namespace Game
