#pragma once
#include "app/devtools/recorder/KResource.h"
#include "engine/scene/Component.h"

namespace Morvane::test::autotest {
// Notes all loaded resources twice a second of game time, while a recording runs.
class VtroResAnalyzer final : public Engine::Component {
  public:
    float RecInterval = 0.5f; // seconds

    static Engine::Ref<VtroResAnalyzer> Instance(); // makes it

    // Writes tables into a recording's folder. Throws if it is another one.
    void StartRecord(const std::string& path);
    // Returns when all tables are written. The next start makes a new analyzer.
    void StopRecord();

    void Destroyed() override { Finish(); }

  private:
    Engine::Routine Sample();
    void Finish();

    static inline Engine::Ref<VtroResAnalyzer> instance;
    std::unique_ptr<TableWriter> writer; // while it samples
    std::vector<Plugins::KResource> resourceList;

    DESCRIBE(VtroResAnalyzer, (Engine::Component), RecInterval, Instance, StartRecord, StopRecord)
};
} // namespace Morvane::test::autotest
