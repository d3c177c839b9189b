#pragma once
#include "engine/NotBuilt.h"
#include "engine/scene/Component.h"

namespace Game {
// A figure of the cafe. The strings are the arguments of its animation events.
class NCafeAiChar : public Engine::Component {
  public:
    void AttachItems(const std::string& data) { NOT_BUILT("attaches items at a bone"); }

    void RemoveAttachs(const std::string& data) { NOT_BUILT("removes attached items"); }

    void HideAttachs(const std::string& data) { NOT_BUILT("hides attached items"); }

    void RemoveAllAttach() { NOT_BUILT("removes all attached items"); }

    void PickCoffeeCup(const std::string& data) { NOT_BUILT("takes a cup into the hand"); }

    void AttachItemPlayAnim(const std::string& data) { NOT_BUILT("plays a state on an attached item"); }

    void DropItem2Table(const std::string& sname) { NOT_BUILT("puts an attached item down"); }
};

class NCafeGirl : public NCafeAiChar {
  public:
    void DartsInit(const std::string& data) { NOT_BUILT("puts a dart into her hand"); }

    void DartsThrow() { NOT_BUILT("throws the dart at the board"); }

    void DartsTake() { NOT_BUILT("collects the thrown darts"); }
};
} // namespace Game
