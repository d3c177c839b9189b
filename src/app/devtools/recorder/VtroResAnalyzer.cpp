/*
 * Samples the loaded resources at intervals, from an object that survives changes of scene.
 * StartRecord() makes a KResource for each kind, and all of them share one writer. Sample() runs
 * them in turn until Finish() takes the writer away.
 */
#include "app/devtools/recorder/VtroResAnalyzer.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"

REGISTER(Morvane::test::autotest::VtroResAnalyzer)

namespace Morvane::test::autotest {
using namespace Engine;

Ref<VtroResAnalyzer> VtroResAnalyzer::Instance() {
    if (!instance) {
        const Ref<SceneObject> object = Scene::New("VtroResAnalyzer");
        Scene::Survive(object);
        instance = object->Add<VtroResAnalyzer>();
    }
    return instance;
}

void VtroResAnalyzer::StartRecord(const std::string& path) {
    if (writer) return;
    RecordFolder::Check(path);
    writer = std::make_unique<TableWriter>();
    for (const auto& kind : Plugins::KResource::Kinds()) resourceList.emplace_back(kind, path, *writer);
    Start(Sample());
}

Routine VtroResAnalyzer::Sample() {
    while (writer) {
        for (Plugins::KResource& resource : resourceList) Log::Guard("resource sample", [&] { resource.Extract(); });
        co_await Seconds(RecInterval);
    }
}

void VtroResAnalyzer::StopRecord() {
    if (!writer) return;
    Finish();
    if (instance == Ref(this)) instance = nullptr;
    Scene::Destroy(Object());
}

void VtroResAnalyzer::Finish() {
    // The rest is saved first, and the list goes before the writer, since its entries refer to it.
    // Resetting the writer waits for its thread. Destroyed() may call this a second time, and then
    // finds nothing to do.
    for (Plugins::KResource& resource : resourceList) resource.Save();
    resourceList.clear();
    writer = nullptr;
}
} // namespace Morvane::test::autotest
