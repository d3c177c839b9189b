#pragma once
#include "engine/render/InstanceList.h"
#include "engine/render/Sprite.h"
#include "engine/routine/Event.h"

namespace Engine {
// Sprites by name, packed together. A picture that shows one doesn't hold the atlas: it asks for it when it first needs
// it, and the game loads it then.
class SpriteAtlas final : public Asset, public InstanceList<SpriteAtlas> {
  public:
    explicit SpriteAtlas(std::string name = {}) : Asset(std::move(name)) {}

    std::vector<Ref<Sprite>> sprites;
    Ref<Sprite> Find(std::string_view name) const; // or null

    using Taker = Callback<void(Ref<SpriteAtlas>)>;
    // Gives the atlas at once when it is loaded, else when someone responds to the event: perhaps never.
    static void Request(std::string_view name, const Taker& then);
    static Event<void(std::string, Taker)>& Requested();

  private:
    DESCRIBE(SpriteAtlas, (Asset), sprites, Find)
};
} // namespace Engine
