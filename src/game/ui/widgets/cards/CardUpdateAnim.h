#pragma once
#include "engine/reflect/Value.h"
#include "engine/scene/Component.h"
#include <memory>

namespace Engine {
class Material;
}

namespace Game {
class CharacterCard;

// Presents a card's enhancement or breakthrough: the big card, up to four materials flying into it, and their effects.
class CardUpdateAnim : public Engine::Component {
  public:
    static constexpr int Enhancement = 2;
    static constexpr int Breakthrough = 3;

    // Shows `count` icons, whose paths are in `lst`. Any other type than the two above plays no animation.
    void PlayAnim(const std::shared_ptr<CharacterCard>& card, int type, int count,
                  const std::vector<Engine::Value>& lst);

    void Created() override;
    void Disabled() override;

  private:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    void ShowCard(const CharacterCard& card) const;
    void ShowIcon(const ObjectPtr& slot, const std::string& path);
    ObjectPtr AddEffect(std::string_view name, const ObjectPtr& parent);

    ObjectPtr bigCard;
    ObjectPtr iconRow;
    std::vector<ObjectPtr> Items; // the row's slots
    ObjectPtr effParent;
    Engine::Ref<Engine::Material> cardMaterial;
    Engine::Ref<Engine::Material> iconMaterial;
    std::vector<ObjectPtr> effs; // they go back to their pools when it is disabled

    DESCRIBE_CLASS(CardUpdateAnim, (Engine::Component)); // in the source
};
} // namespace Game
