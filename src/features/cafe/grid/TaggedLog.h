#pragma once
#include "engine/io/Log.h"
#include "engine/reflect/Value.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include <span>

namespace Game {
// The log lines of the decoration tools: a tag, the given values and the real time, separated by tabs.
class TaggedLog {
  public:
    template <class... T>
    static std::string Line(std::string_view tag, const T&... values) {
        const Engine::Text::Argument list[] = {values..., nullptr};
        return Join(tag, {list, sizeof...(T)});
    }

    // The same for scripts, which leave out the last arguments.
    static std::string LineOf(std::string_view tag, std::span<const Engine::Value> values);

  private:
    static std::string Join(std::string_view tag, std::span<const Engine::Text::Argument> values);
};
} // namespace Game
