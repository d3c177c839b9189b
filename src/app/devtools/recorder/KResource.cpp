/*
 * Gathers rows about one kind of resource in memory and hands them to a TableWriter in numbered
 * pieces. Save has to come last, as it writes the rows still held and the table of properties.
 */
#include "app/devtools/recorder/KResource.h"
#include "app/devtools/recorder/qTray.h"
#include "engine/io/Profiler.h"

namespace Morvane::test::autotest::Plugins {
using namespace Engine;

static constexpr std::string_view Header = "values\n";

KResource::KResource(const Kind& kind, std::string path, TableWriter& writer)
    : kind(kind), rootPath(std::move(path)), writer(writer) {}

void KResource::Append(const std::string& columns) {
    // Each piece starts with its own header, because Flush leaves the text empty.
    if (dataTab.empty()) dataTab = Header;
    dataTab += std::to_string(qTray::GetCurrentFrame()) + "@@" + columns + "\n";
    if (++lineCount == max_data_count) Flush();
}

void KResource::AddResource(const std::string& name, float kilobytes, int instanceID,
                            const std::function<std::string()>& describe) {
    if (describe) {
        // Kept by size and name, so describe runs once for each pair, however often the resource
        // is seen.
        auto& sameSize = propertysTab[kilobytes];
        if (!sameSize.Find(name)) sameSize[name] = describe();
    }
    AddRealData(name, kilobytes, instanceID);
}

void KResource::Flush() {
    // Without rows no file is written and no number is used up.
    if (lineCount == 0) return;
    writer.Write(Text::Format("{0}/{1}_{2}", rootPath, kind.name, textCount++), std::exchange(dataTab, {}));
    lineCount = 0;
}

void KResource::Save() {
    Flush();
    if (propertysTab.empty()) return;
    std::string table(Header);
    for (const auto& [size, names] : propertysTab)
        for (const auto& [name, columns] : names) table += Join(name, size, columns) + "\n";
    writer.Write(Text::Format("{0}/{1}Table", rootPath, kind.name), std::move(table));
    // A second Save doesn't write the same table again.
    propertysTab = {};
}

float GetResourceRuntimeMemorySizeKB(const Ref<Object>& resource) {
    return static_cast<float>(Profiler::MemoryOf(resource)) / 1024;
}
} // namespace Morvane::test::autotest::Plugins
