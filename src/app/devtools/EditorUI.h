#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
// The dialogs of the authoring environment. In the game they do nothing.
class EditorUI {
  public:
    static void DialogError(const std::string& title, const std::string& message, const std::string& dialogKey) {}

    DESCRIBE(EditorUI, (), DialogError)
};
} // namespace Game
