#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
// The device's clipboard, as an object. Scripts know it as EditorBoard and AndroidBoard, too.
class IBoard {
  public:
    void SetText(const std::string& str);
    std::string GetText() const;

    DESCRIBE(IBoard, (), SetText, GetText)
};

// The device's clipboard, for scripts. What is copied may be an account, and so isn't logged.
class UniClipboard {
  public:
    static void SetText(const std::string& str);
    static std::string GetText();

    DESCRIBE(UniClipboard, (), SetText, GetText)
};
} // namespace Game
