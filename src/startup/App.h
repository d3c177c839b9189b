#pragma once

namespace Game {
// The root of the client.
class App {
  public:
    static inline bool isInited = false; // the first scene has started

    // Called by the map of each scene. The first one starts the entry flow, every later one is entered.
    static void Start();
};
} // namespace Game
