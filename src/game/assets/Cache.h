#pragma once
#include "core/SimpleDictionary.h"
#include "engine/containers/OrderedSet.h"
#include "engine/routine/Event.h"
#include "engine/scene/Component.h"
#include <cstdint>
#include <string>
#include <string_view>

namespace Game {
// Loaded bundles or assets by name. What hasn't been used for its time is let go, unless the asset loader still needs
// the bundle of that name.
class Cache : public Engine::Component {
  public:
    // When a bundle or asset is let go: 5 or 10 seconds after its last use, or not by time. Each load names its way.
    DEFINE_NESTED_ENUM(Unload, int, Temp5, Temp10, WithScene, Never)

    struct Content {
        Engine::Ref<Engine::Object> data;
        Unload way = Unload::Temp10;
        float free = -1; // the real time at which it is let go; -1 for never
        std::int64_t size = 0;
    };

    SimpleDictionary<std::string, Content> contents;
    // Raised before an entry goes, by time or by Del.
    Engine::Event<void(std::string key, Engine::Ref<Engine::Object> data, bool withObjects)> onUnload;

    // `size` counts bytes, for the developers' panel.
    void Add(std::string_view key, Engine::Ref<Engine::Object> data, Unload way, std::int64_t size = 0);

    // Returns the entry; null if there is none of this class. Every use begins the time anew.
    template <class T>
    Engine::Ref<T> Get(std::string_view key) {
        return Get(key).template As<T>();
    }

    Engine::Ref<Engine::Object> Get(std::string_view key);
    bool ModifyUnload(std::string_view key, Unload way);
    void Del(std::string_view key);
    // Unloads every bundle but the named ones, with all that was loaded from it. Without names, only forgets the
    // entries.
    void UnloadAll(const Engine::OrderedSet<std::string>& keep = {});

    DESCRIBE(Cache, (Engine::Component), ModifyUnload, Del)

  private:
    static void Renew(Content& content);
    void PhysicsStep() override;
};
} // namespace Game
