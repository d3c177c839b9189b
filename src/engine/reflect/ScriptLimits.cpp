/*
 * Keeps one record of script restrictions for each class, in a table shared by the whole program
 * and keyed by type. A ScriptLimits object holds no limits itself, only a pointer to its type, so
 * several objects for one class fill and read the same record. The chained setters create that
 * record at first use and add to it, while the queries never insert anything and treat a class
 * without a record as unrestricted.
 */
#include "engine/reflect/ScriptLimits.h"
#include <algorithm>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace Engine {
namespace {
using Places = std::unordered_map<std::string, std::uint32_t>; // a bit for each, by the method's name

struct Limits {
    bool isMadeByGame = false;
    std::vector<std::string> notNull;
    std::vector<std::string> nilIfEmpty;
    Places needed;
    Places unused;
};

std::unordered_map<std::type_index, Limits>& All() {
    // Being created at the first call, it is ready for static initializers in whatever order the
    // source files run them.
    static auto& all = *new std::unordered_map<std::type_index, Limits>; // filled while the program loads
    return all;
}

const Limits& Of(const std::type_info& type) {
    // One shared empty record, so a reference can be returned for an unknown class without adding
    // it to the table.
    static const Limits none;
    const auto found = All().find(type);
    return found == All().end() ? none : found->second;
}

void Add(Places& places, std::string_view method, std::initializer_list<int> added) {
    // Places {0, 2} give 1 | 4 = 5, and later calls for the same method add their bits. A place
    // must lie between 0 and 31 to fit the mask.
    for (const int place : added) places[std::string(method)] |= 1u << place;
}

std::uint32_t Find(const Places& places, std::string_view method) {
    const auto found = places.find(std::string(method));
    return found == places.end() ? 0 : found->second;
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

const ScriptLimits& ScriptLimits::NotNull(std::string_view method, std::initializer_list<int> parameters) const {
    // The key is the bare method name, so overloads share one mask.
    Add(All()[*type].needed, method, parameters);
    return *this;
}

const ScriptLimits& ScriptLimits::Unused(std::string_view method, std::initializer_list<int> places) const {
    Add(All()[*type].unused, method, places);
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

std::uint32_t ScriptLimits::NeededParameters(std::string_view method) const { return Find(Of(*type).needed, method); }

std::uint32_t ScriptLimits::UnusedPlaces(std::string_view method) const { return Find(Of(*type).unused, method); }
} // namespace Engine
