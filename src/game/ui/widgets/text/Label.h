#pragma once
#include "engine/scene/Component.h"
#include <string>

namespace Game {
// Fills the text on its object from the language table, when it is created.
class Label : public Engine::Component {
  public:
    std::string key; // after "ui."

    void Created() override;

    DESCRIBE(Label, (Engine::Component), key)
};
} // namespace Game
