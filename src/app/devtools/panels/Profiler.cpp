/*
 * Times the handlers of room commands and sums up the cost of each command. InterceptInfo runs a
 * handler and passes its duration to Statistics4cs, which updates the entry for that command's id
 * and the overall total. The figures are static and add up until Init clears them.
 */
#include "app/devtools/panels/Profiler.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/fight/level/GameMode.h"
#include "game/online/commands/Command.h"
#include <chrono>

REGISTER(Game::ConsumptionInfo, Game::Profiler)

namespace Game {
ConsumptionInfo::ConsumptionInfo(std::string name, int count, float maxTime, float minTime, float time)
    : FunctionName(std::move(name)), Count(count), MaxTime(maxTime), MinTime(minTime), Time(time) {}

void Profiler::Init() {
    ccDic.clear();
    csDic.clear();
    totalFrameOfServer = totalFrameOfClient = 0;
    totalTimeOfcc = totalTimeOfcs = 0;
}

void Profiler::Statistics4cs(int type, float time) {
    totalFrameOfClient = GameMode::FrameCount();

    if (const auto* known = csDic.Find(type); !known) {
        const std::string name = Engine::Text::Format("{0}", static_cast<Online::Command>(type));
        // The first call counts as longest and shortest at once. If 0.05 is followed by 0.02, the
        // entry holds 2 calls, 0.07 in all, 0.05 and 0.02.
        csDic[type] = std::make_shared<ConsumptionInfo>(name, time);
    } else if (!*known) {
        Logger::Error("字典中统计到空的协议信息，请检查函数的逻辑是否正确");
        return;
    } else {
        ConsumptionInfo& info = **known;
        info.Time += time;
        info.MaxTime = std::max(info.MaxTime, time);
        info.MinTime = std::min(info.MinTime, time);
        ++info.Count;
    }
    totalTimeOfcs += time;
}

void Profiler::InterceptInfo(Online::Command command, Online::RoomPlayer& player, Online::MemReader& reader,
                             const Handler& handler) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    handler(player, reader);
    // Reached only when the handler returns; one that throws leaves no record.
    Statistics4cs(static_cast<int>(command), std::chrono::duration<float>(Clock::now() - start).count());
}
} // namespace Game
