#pragma once
#include <map>
#include <string>

namespace Game {
// The root of the client.
class App {
  public:
    static inline bool isInited = false; // the first scene has started

    // Called by the map of each scene. The first one starts the entry flow, every later one is entered.
    static void Start();

    // Tell the channel of an event for the attribution of advertisements; the second only in Korea and the USA.
    static void AppFlysEvent(const std::string& eventname, const std::map<std::string, std::string>& eventfields);
    static void AppFlysEventKR(const std::string& eventname, const std::string& field);
};
} // namespace Game
