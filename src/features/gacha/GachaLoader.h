#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <memory>
#include <string>

namespace Game {
// Brings the rooms of the draws into the present scene: that of the cards (GachaCamera), and that of the weapons
// (WQGachaCamera).
class GachaLoader : public std::enable_shared_from_this<GachaLoader> {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static GachaLoader& ins(); // made at the first use
    // Forgets the loader; what it has loaded stays.
    static void Clear();

    std::string newJsk; // paths in place of the usual ones
    std::string newJsk_dy;
    std::string light; // the object that lights the room of the cards; "null" is none, empty the usual one

    void LoadJSK();
    void LoadWQK();

    DESCRIBE_CLASS(GachaLoader, ()) {
        MEMBERS(GachaLoader, newJsk, newJsk_dy, light, LoadJSK, LoadWQK, Clear)
        d.Property("ins", &GachaLoader::ins);
    }

  private:
    void ChooseLight();

    static inline std::shared_ptr<GachaLoader> instance;
    Engine::OrderedMap<std::string, ObjectPtr> prefabs; // pooled parts of the cards' room, by path
    ObjectPtr orgLight;
};
} // namespace Game
