#pragma once
#include "engine/scene/Component.h"
#include <string>

namespace Game {
// A girl or guest outside of fights, as her animation events know her. What a figure can't do does nothing.
class AnimatedFigure : public Engine::Component {
  public:
    virtual void AttachItems(const std::string& data) {}

    virtual void RemoveAttachs(const std::string& data) {}

    virtual void HideAttachs(const std::string& data) {}

    virtual void RemoveAllAttach() {}

    virtual void PickCoffeeCup(const std::string& data) {}

    virtual void AttachItemPlayAnim(const std::string& data) {}

    virtual void DropItem2Table(const std::string& sname) {}

    virtual void DartsInit(const std::string& data) {}

    virtual void DartsThrow() {}

    virtual void DartsTake() {}
};
} // namespace Game
