#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Online {
class MemReader;
class RoomPlayer;
enum class Command : std::uint8_t;
} // namespace Online

namespace Game {
// What one room command has cost. Times are in seconds.
struct ConsumptionInfo {
    std::string FunctionName;
    int Count = 0;
    float MaxTime = 0;
    float MinTime = 0;
    float Time = 0; // all calls together
    float AvgTime4Frame = 0;
    float AvgCount4Frame = 0;

    ConsumptionInfo() = default;
    ConsumptionInfo(std::string name, int count, float maxTime, float minTime, float time);

    ConsumptionInfo(std::string name, float time) : ConsumptionInfo(std::move(name), 1, time, time, time) {}

    DESCRIBE_CLASS(ConsumptionInfo, ()) {
        MEMBERS(ConsumptionInfo, FunctionName, Count, MaxTime, MinTime, Time, AvgTime4Frame, AvgCount4Frame)
        d.Constructor(Engine::Takes<std::string, int, float, float, float>{});
        d.Constructor(Engine::Takes<std::string, float>{});
    }
};

// Counts the room commands of a fight. It starts anew with each fight, and stays readable afterwards.
class Profiler {
  public:
    using Table = Engine::OrderedMap<int, std::shared_ptr<ConsumptionInfo>>;
    using Handler = std::function<bool(Online::RoomPlayer& player, Online::MemReader& reader)>;

    static inline bool isOpen = true;
    static inline Table ccDic; // nothing fills it
    static inline Table csDic; // by the command's id
    static inline std::int64_t totalFrameOfServer = 0;
    static inline std::int64_t totalFrameOfClient = 0; // the fight's frame at the last command
    static inline float totalTimeOfcc = 0;
    static inline float totalTimeOfcs = 0;

    static void Init();
    static void Statistics4cs(int type, float time);
    // Runs a handler and records how long it took.
    static void InterceptInfo(Online::Command command, Online::RoomPlayer& player, Online::MemReader& reader,
                              const Handler& handler);

    static Table& GetClientData() { return csDic; }

    DESCRIBE(Profiler, (), isOpen, ccDic, csDic, totalFrameOfServer, totalFrameOfClient, totalTimeOfcc, totalTimeOfcs,
             Init, Statistics4cs, GetClientData)
};
} // namespace Game
