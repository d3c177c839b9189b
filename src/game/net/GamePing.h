#pragma once
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace Game {
// How long the mirrors of the server list take to answer, in whole milliseconds. A negative time is a failure: -1 for
// no answer, and in the background -11 for any other status than 200.
//
// Ranges hold both ends; an end below 0 or past the list is that of the list.
class GamePing {
  public:
    using Urls = std::span<const std::string>;
    using Times = std::vector<std::int64_t>;

    // These wait, up to 5 seconds for each mirror.
    static float PostUrl(const std::string& url);
    static std::vector<float> GetPing(Urls urls, int minRange = 0, int maxRange = -1);
    static Times GetServerListPingTime(Urls serverlist, int minRange = 0, int maxRange = -1);

    // These ask all mirrors at once and call back on the main thread, in a later frame.
    static void PostUrlAsync(const std::string& url, std::function<void(float)> callPing);
    static void GetPingAysnc(Urls urls, std::function<void(std::vector<float>)> call, int minRange = 0,
                             int maxRange = -1);
    static void GetServerListPingTimeAsync(Urls serverlist, std::function<void(Times)> callCompleted, int minRange = 0,
                                           int maxRange = -1);
};
} // namespace Game
