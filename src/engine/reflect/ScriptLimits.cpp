#include "engine/reflect/ScriptLimits.h"
#include <algorithm>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace Engine {
namespace {
struct Limits {
    bool isMadeByGame = false;
    std::vector<std::string> notNull;
    std::vector<std::string> nilIfEmpty;
    std::unordered_map<std::string, std::uint32_t> unused;
};

std::unordered_map<std::type_index, Limits>& All() {
    static auto& all = *new std::unordered_map<std::type_index, Limits>; // filled while the program loads
    return all;
}

const Limits& Of(const std::type_info& type) {
    static const Limits none;
    const auto found = All().find(type);
    return found == All().end() ? none : found->second;
}
} // namespace

const ScriptLimits& ScriptLimits::MadeByGame() const {
    All()[*type].isMadeByGame = true;
    return *this;
}

const ScriptLimits& ScriptLimits::NotNull(std::initializer_list<std::string_view> fields) const {
    std::vector<std::string>& notNull = All()[*type].notNull;
    notNull.insert(notNull.end(), fields.begin(), fields.end());
    return *this;
}

const ScriptLimits& ScriptLimits::Unused(std::string_view method, std::initializer_list<int> places) const {
    for (const int place : places) All()[*type].unused[std::string(method)] |= 1u << place;
    return *this;
}

const ScriptLimits& ScriptLimits::NilIfEmpty(std::initializer_list<std::string_view> methods) const {
    std::vector<std::string>& nilIfEmpty = All()[*type].nilIfEmpty;
    nilIfEmpty.insert(nilIfEmpty.end(), methods.begin(), methods.end());
    return *this;
}

bool ScriptLimits::IsMadeByGame() const { return Of(*type).isMadeByGame; }

bool ScriptLimits::CanBeNull(std::string_view field) const { return std::ranges::count(Of(*type).notNull, field) == 0; }

bool ScriptLimits::IsNilIfEmpty(std::string_view method) const {
    return std::ranges::count(Of(*type).nilIfEmpty, method) > 0;
}

std::uint32_t ScriptLimits::UnusedPlaces(std::string_view method) const {
    const auto& unused = Of(*type).unused;
    const auto found = unused.find(std::string(method));
    return found == unused.end() ? 0 : found->second;
}
} // namespace Engine
