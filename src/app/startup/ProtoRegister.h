#pragma once

namespace Game {
// Which messages go to whom. Answers that a sender waits for need no entry here.
class ProtoRegister {
  public:
    static inline bool IsInit = false;

    static void Initialize(); // once
    static void InitServer(); // the messages of the PvP lobby and of room servers
};
} // namespace Game
