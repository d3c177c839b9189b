#pragma once
#include "engine/scene/Component.h"
#include <memory>

namespace Game {
class CharacterCard;

// Dresses the card models of the awakening scene with a card's picture and the border of its rarity.
class CardAwakeAnim : public Engine::Component {
  public:
    // Shows `card`. A model stays as it is if the card's picture can't be loaded.
    void Show();

    void Created() override;
    void Destroyed() override;

    static inline Engine::Ref<CardAwakeAnim> Ins; // the one created last
    std::shared_ptr<CharacterCard> card;
    bool isCard = false; // the second model shows the card too, and is not replaced by the third object

    DESCRIBE(CardAwakeAnim, (Engine::Component), Ins, card, isCard, Show)

  private:
    Engine::Ref<Engine::SceneObject> Plane1;
    Engine::Ref<Engine::SceneObject> Plane2;
    Engine::Ref<Engine::SceneObject> Plane3;
};
} // namespace Game
