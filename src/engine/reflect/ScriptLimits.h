#pragma once
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <typeinfo>

// Says what scripts can't do with a class, or needn't mind. It stands beside the class's REGISTER:
//
//     REGISTER(Girl)
//     SCRIPT_LIMITS(Girl).MadeByGame().NotNull({"weapon"}).NotNull("Marry", {0}).Unused("Greet", {1});
#define SCRIPT_LIMITS(Class) ENGINE_SCRIPT_LIMITS_AT(Class, __COUNTER__)
#define ENGINE_SCRIPT_LIMITS_AT(Class, number) ENGINE_SCRIPT_LIMITS_NAMED(Class, number)
#define ENGINE_SCRIPT_LIMITS_NAMED(Class, number)                                                                      \
    [[maybe_unused]] static const ::Engine::ScriptLimits scriptLimits##number = ::Engine::ScriptLimits(typeid(Class))

namespace Engine {
class ScriptLimits {
  public:
    explicit ScriptLimits(const std::type_info& type) : type(&type) {}

    // Scripts use such objects, but can neither make them nor add them as components, nor leave gaps in lists of them.
    const ScriptLimits& MadeByGame() const;
    // Scripts can replace what these fields point at, but not by nil.
    const ScriptLimits& NotNull(std::initializer_list<std::string_view> fields) const;
    // Scripts can't pass nil for these parameters, counted from 0, nor leave them out.
    const ScriptLimits& NotNull(std::string_view method, std::initializer_list<int> parameters) const;
    // Scripts may pass arguments at these places, counted from 0, that have no effect and that the method lacks.
    const ScriptLimits& Unused(std::string_view method, std::initializer_list<int> places) const;
    // Scripts get nil for an empty string or list from these methods: Lua would count it as true.
    const ScriptLimits& NilIfEmpty(std::initializer_list<std::string_view> methods) const;

    bool IsMadeByGame() const;
    bool CanBeNull(std::string_view field) const;
    // Return a bit for each place.
    std::uint32_t NeededParameters(std::string_view method) const;
    std::uint32_t UnusedPlaces(std::string_view method) const;
    bool IsNilIfEmpty(std::string_view method) const;

  private:
    const std::type_info* type;
};
} // namespace Engine
