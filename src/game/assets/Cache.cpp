/*
 * Keeps loaded objects by key and lets them go once their time is up. Add, Get and ModifyUnload
 * all pass through Renew, which sets the entry's deadline from its way. PhysicsStep compares the
 * deadlines with the real time and gives overdue entries to Del, which raises onUnload before
 * removing them. UnloadAll takes its own path through the entries and doesn't raise that event.
 */
#include "game/assets/Cache.h"
#include "core/Logger.h"
#include "engine/bundle/Bundle.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/package/PackageInfo.h"

namespace Game {
REGISTER(Cache)

static constexpr float RetrySeconds = 5; // for a bundle that is still needed

// For example, a Temp5 entry used at 100 s gets a deadline of 105. WithScene and Never both get
// -1, which PhysicsStep skips.
void Cache::Renew(Content& content) {
    if (content.way == Unload::Temp5)
        content.free = Engine::Time::Real() + 5;
    else if (content.way == Unload::Temp10)
        content.free = Engine::Time::Real() + 10;
    else
        content.free = -1;
}

void Cache::Add(std::string_view key, Engine::Ref<Engine::Object> data, Unload way, std::int64_t size) {
    Content& content = contents.GetOrAdd(key);
    content = {.data = std::move(data), .way = way, .size = size};
    Renew(content);
}

Engine::Ref<Engine::Object> Cache::Get(std::string_view key) {
    Content* content = contents.Find(key);
    if (!content) return {};
    Renew(*content);
    return content->data;
}

bool Cache::ModifyUnload(std::string_view key, Unload way) {
    Content* content = contents.Find(key);
    if (!content) return false;
    content->way = way;
    Renew(*content);
    return true;
}

void Cache::Del(std::string_view key) {
    const Content* content = contents.Find(key);
    if (!content) return;
    const auto data = content->data;
    // A handler may change `contents`, so `content` isn't read again after this and the removal
    // goes by key.
    onUnload(std::string(key), data, /*withObjects=*/false);
    contents.Remove(key);
}

void Cache::PhysicsStep() {
    const float now = Engine::Time::Real();
    std::vector<std::string> due;
    for (auto& [key, content] : contents) {
        if (content.free <= 0 || content.free > now) continue;
        // A bundle due at 105 but still referenced is asked about again at 110. Its way stays the
        // same.
        if (Assets::CheckBundleRef(key))
            content.free = now + RetrySeconds;
        else
            due.push_back(key);
    }
    // Del removes from `contents`, so it has to wait until the loop over them has ended.
    for (const std::string& key : due) Del(key);
}

void Cache::UnloadAll(const Engine::OrderedSet<std::string>& keep) {
    if (keep.empty()) {
        contents.Clear();
        return;
    }

    const bool logs = PackageInfo::Instance && PackageInfo::Instance->openQtray;
    std::vector<std::string> unloaded;
    for (const auto& [key, content] : contents) {
        const auto bundle = content.data.As<Engine::Bundle>();
        // `keep` is matched against the bundle's own name, not the entry's key. Entries that hold
        // no bundle are dropped whatever `keep` says.
        if (bundle && keep.contains(bundle->Name())) {
            if (logs) Logger::Warn("提示，bundle 缓存池中存在不卸载的bundle: {0}", bundle->Name());
            continue;
        }

        unloaded.push_back(key);
        if (!bundle) continue;
        if (logs) Logger::Warn("UnloadAll - {0}", bundle->Name());
        Assets::UnloadBundle(bundle, /*unloadAllLoadedObjects=*/true);
    }
    for (const std::string& key : unloaded) contents.Remove(key);
}
} // namespace Game
