/*
 * Gives the cafe's figures their own overrides for the animation events of AnimatedFigure. An
 * event's argument comes as one string, not yet taken apart. Each body is a single NOT_BUILT with
 * a short text on its task.
 */
#pragma once
#include "engine/NotBuilt.h"
#include "game/effects/events/AnimatedFigure.h"

namespace Game {
// A figure of the cafe. The strings are the arguments of its animation events.
class NCafeAiChar : public AnimatedFigure {
  public:
    void AttachItems(const std::string& data) override { NOT_BUILT("attaches items at a bone"); }

    void RemoveAttachs(const std::string& data) override { NOT_BUILT("removes attached items"); }

    void HideAttachs(const std::string& data) override { NOT_BUILT("hides attached items"); }

    void RemoveAllAttach() override { NOT_BUILT("removes all attached items"); }

    void PickCoffeeCup(const std::string& data) override { NOT_BUILT("takes a cup into the hand"); }

    void AttachItemPlayAnim(const std::string& data) override { NOT_BUILT("plays a state on an attached item"); }

    void DropItem2Table(const std::string& sname) override { NOT_BUILT("puts an attached item down"); }
};

// Only this class overrides the dart events; another NCafeAiChar keeps what AnimatedFigure does
// for them.
class NCafeGirl : public NCafeAiChar {
  public:
    void DartsInit(const std::string& data) override { NOT_BUILT("puts a dart into her hand"); }

    void DartsThrow() override { NOT_BUILT("throws the dart at the board"); }

    void DartsTake() override { NOT_BUILT("collects the thrown darts"); }
};
} // namespace Game
