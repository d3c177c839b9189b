/*
 * Lends out copies of a template and takes them back for reuse. Spawn moves a copy from `unused`
 * to `used`, or makes one, and Free goes the other way. WaitFree parks a copy under a key without
 * taking it out of `used`; RebootSpawn picks it up again, or LateFrame frees it. The static
 * `pools` finds a pool by name until it is destroyed.
 */
#include "game/assets/Pool.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Game {
using namespace Engine;
REGISTER(Pool)

static constexpr Vec3 HidingPlace = {0, -10000, 0};

SimpleDictionary<std::string, Ref<Pool>> Pool::pools;

Ref<Pool> Pool::Get(const std::string& name) {
    const Ref<Pool>* pool = pools.Find(name);
    return pool ? *pool : nullptr;
}

Ref<Pool> Pool::Create(const std::string& name, const ObjectPtr& templ) {
    if (Get(name)) {
        Logger::Error("XPool.Create already has a pool named : {0}", name);
        return {};
    }

    ObjectPtr all = Scene::Find("Pool");
    if (!all) all = Scene::New("Pool");
    const auto pool = Scene::New("Pool_" + name, all)->Add<Pool>();
    pool->id = name;
    pool->templ = templ;
    // The template itself is switched off, so only its copies show.
    templ->SetActive(false);
    pools.Add(name, pool);
    return pool;
}

Ref<SceneObject> Pool::Spawn(const std::string& name) {
    if (!templ) return {};

    // The copy that has been back the longest goes out first. Destroyed ones are dropped on the
    // way.
    while (!unused.empty()) {
        const ObjectPtr object = unused.front();
        unused.pop_front();
        if (!object) continue; // others may have destroyed some

        used.Add(object.Id(), object);
        Show(object);
        return object;
    }

    // Directly below the parent: at the top of the scene a UI rectangle would lose its anchored position.
    const ObjectPtr object = Scene::Copy(templ, {.parent = templ->Parent()});
    if (!IsOptimizing) object->SetActive(true);
    used.Add(object.Id(), object);
    if (!name.empty()) object->SetName(name);
    return object;
}

void Pool::Show(const ObjectPtr& object) {
    if (IsOptimizing)
        object->SetLocalPosition({});
    else
        object->SetActive(true);
}

void Pool::Hide(const ObjectPtr& object) {
    if (IsOptimizing)
        object->SetPosition(HidingPlace);
    else
        object->SetActive(false);
}

// The copy returns to the template's parent, since its user may have moved it elsewhere. With the
// template gone it stays where it is.
void Pool::TakeBack(const ObjectPtr& object) {
    unused.push_back(object);
    if (templ) object->SetParent(templ->Parent());
}

void Pool::Free(const ObjectPtr& object) {
    Log::Guard("Pool.Free", [&] {
        Hide(object);
        // A parked copy may also be freed directly. Its entry has to go, or LateFrame would free
        // it a second time.
        wait.EraseIf([&](auto& entry) { return entry.second == object; });
        // Being in `used` is the proof that the copy is out. A second Free finds nothing there and
        // only warns, so a copy can't stand in `unused` twice.
        if (used.Remove(object.Id()))
            TakeBack(object);
        else
            Logger::Warn("{0} was not created by the pool {1}", object, id);
    });
}

void Pool::WaitFree(const std::string& key, const ObjectPtr& object) {
    object->SetActive(false);
    const ObjectPtr parked = wait.Get(key);
    // Parking the same copy again under its key changes nothing.
    if (parked == object) return;

    // The key has the new copy before the old one is freed, so the erasing in Free leaves the new
    // entry alone.
    wait[key] = object;
    if (parked) Free(parked);
}

Ref<SceneObject> Pool::RebootSpawn(const std::string& key) {
    const ObjectPtr parked = key.empty() ? nullptr : wait.Get(key);
    if (!parked) return Spawn();

    // The copy never left `used`, so giving it back needs no other bookkeeping.
    wait.erase(key);
    parked->SetActive(true);
    return parked;
}

void Pool::LateFrame() {
    if (wait.empty()) return;
    // Free erases from `wait`, which would disturb a loop over it. The entries are therefore moved
    // out first.
    const auto parked = std::exchange(wait, {});
    for (const auto& [key, object] : parked)
        if (object) Free(object);
}

void Pool::FreeAll() {
    // Parked copies are also in `used` and come back through the loop below.
    wait.clear();
    for (const ObjectPtr& object : std::exchange(used, {}).Values()) {
        if (!object) continue;
        Hide(object);
        TakeBack(object);
    }
}

void Pool::Destroyed() {
    // Only the lists are emptied here. The copies themselves aren't destroyed by this.
    used.Clear();
    unused.clear();
    if (Get(id) == Ref<Pool>(this)) pools.Remove(id); // it may belong to the next one already
}
} // namespace Game
