#pragma once
#include "app/devtools/recorder/TableWriter.h"
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include "engine/text/Text.h"
#include <functional>
#include <span>

namespace Morvane::test::autotest::Plugins {
// The samples of one kind of resource. Each sample adds a line for every object to a table, and a table that is full
// goes to the writer as "Mesh_1", "Mesh_2" … What an object is like is noted once for each name and size, and goes to
// "MeshTable" at the end.
class KResource {
  public:
    static constexpr int max_data_count = 10000; // lines of a table

    struct Kind {
        std::string_view name;
        void (*extract)(KResource& samples);
    };

    static std::span<const Kind> Kinds();

    KResource(const Kind& kind, std::string rootPath, TableWriter& writer);

    void Extract() { kind.extract(*this); }

    void Save(); // what hasn't been written yet

    // Adds a line to the table, beginning with the recorder's frame.
    template <class... T>
    void AddRealData(const T&... columns) {
        Append(Join(columns...));
    }

    // Adds a line for an object, and what it is like if that isn't known yet.
    void AddResource(const std::string& name, float kilobytes, int instanceID,
                     const std::function<std::string()>& describe = {});

    template <class... T>
    static std::string Join(const T&... columns) {
        return Engine::Text::Join(std::vector<std::string>{Engine::Text::Of(columns)...}, "@@");
    }

  private:
    void Append(const std::string& columns);
    void Flush();

    const Kind& kind;
    const std::string rootPath;
    TableWriter& writer;
    int textCount = 1; // number of the next table
    std::string dataTab;
    int lineCount = 0;                                                                    // in the table
    Engine::OrderedMap<float, Engine::OrderedMap<std::string, std::string>> propertysTab; // by size, then by name
};

float GetResourceRuntimeMemorySizeKB(const Engine::Ref<Engine::Object>& resource); // 0 for null
} // namespace Morvane::test::autotest::Plugins
