#pragma once
#include "engine/io/Log.h"
#include "engine/text/Json.h"
#include <algorithm>
#include <initializer_list>

namespace Engine::Json {
// Reads an authored file piece by piece: a mistake is logged with file, place and reason, and ends its own piece only.
//
//     JsonFile file("Doors.json");
//     file.Each(root["doors"], "doors", [&](const Node& node, const std::string& place) { … });
class JsonFile {
  public:
    explicit JsonFile(std::string_view fileName) : name(fileName) {}

    [[noreturn]] static void Fail(const std::string& reason) { throw Error(reason); }

    void Report(std::string_view place, std::string_view reason) const {
        Log::Error(name + ": " + std::string(place) + (place.empty() ? "" : ": ") + std::string(reason));
    }

    template <class Work>
    bool Within(const std::string& place, Work&& work) const {
        try {
            work();
            return true;
        } catch (const std::exception& error) {
            Report(place, error.what());
            return false;
        }
    }

    // The entries of a list, with their places: "states[2]". A missing list has none.
    template <class Work>
    void Each(const Node& list, const std::string& place, Work&& work) const {
        if (list && !list.Is(Kind::List)) return Report(place, "a list belongs here");
        for (std::size_t i = 0; i < list.Items().size(); ++i) {
            const std::string here = place + "[" + std::to_string(i) + "]";
            Within(here, [&] { work(list[i], here); });
        }
    }

    // Tells of names that mean nothing here.
    void Known(const Node& node, const std::string& place, std::initializer_list<std::string_view> names) const {
        if (!node.Is(Kind::Object)) Fail("an object belongs here");
        for (const auto& [key, value] : node.Fields())
            if (std::ranges::find(names, key) == names.end())
                Report(place.empty() ? key : place + "." + key, "unknown name");
    }

    template <class T>
    static T Get(const Node& node, std::string_view key, T otherwise) {
        const Node& member = node[key];
        if (!member) return otherwise;
        if (auto value = member.Try<T>()) return *std::move(value);
        Fail("\"" + std::string(key) + "\" has the wrong kind of value");
    }

    const std::string& Name() const { return name; }

  private:
    std::string name;
};

// A new object of the class that "type" names, which has to be `base` or derived from it.
Ref<Object> MakeObject(const Node& node, const Type& base);
// A described field by its name; throws when there is none or the value doesn't fit.
const Field& ReadMember(const Node& value, Object& object, std::string_view name);
} // namespace Engine::Json
