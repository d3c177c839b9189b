#pragma once
#include "engine/NotBuilt.h"
#include "game/effects/events/AnimatedFigure.h"

namespace Game {
// The figure of the player in the music game. The strings are the arguments of its animation events.
class GMusicPlayer : public AnimatedFigure {
  public:
    void AttachItems(const std::string& data) override { NOT_BUILT("attaches items at a bone"); }

    void RemoveAttachs(const std::string& data) override { NOT_BUILT("removes attached items"); }

    void HideAttachs(const std::string& data) override { NOT_BUILT("hides attached items"); }

    void RemoveAllAttach() override { NOT_BUILT("removes all attached items"); }
};
} // namespace Game
