#pragma once
#include "app/devtools/autotest/AutoTestData.h"
#include "app/devtools/panels/Profiler.h"
#include <ostream>
#include <string>
#include <vector>

namespace Game {
// Writes the developers' reports. Only WriteTable writes anything.
class WriteLog {
  public:
    using ErrorsByGroup = Engine::OrderedMap<std::shared_ptr<AutoTestData::Group>, std::vector<std::string>>;

    static inline std::string path;

    static void Init(const std::string& newPath) {}

    static void Write(const std::string& content, const std::string& customPath) {}

    static void WriteAutoTestErrLog(const std::string& customPath, const ErrorsByGroup& errors) {}

    static void WriteProfilerLog(const std::string& customPath) {}

    // Writes a table of the commands, the costliest first, and empties `data`.
    static void WriteTable(std::ostream& writer, const std::string& title, Profiler::Table& data,
                           std::int64_t totalFrame, float totalTime);

    DESCRIBE(WriteLog, (), path, Init, Write, WriteAutoTestErrLog, WriteProfilerLog)
};
} // namespace Game
