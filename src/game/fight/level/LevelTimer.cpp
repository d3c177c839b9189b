#include "game/fight/level/LevelTimer.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "game/fight/level/GameMode.h"
#include <algorithm>

namespace Game {
REGISTER(LevelTimer)

namespace {
struct Info {
    std::uint32_t id;
    float loop;
    float next; // when it is due, on GameMode::GameTime
    LevelTimer::Proc proc;
};

std::vector<Info> timers; // by rising id
std::uint32_t nextId = 1;

// Returns the first timer whose id is this one or above.
auto From(std::uint32_t id) { return std::ranges::lower_bound(timers, id, {}, &Info::id); }
} // namespace

std::uint32_t LevelTimer::Add(float delay, const Proc& proc) {
    if (delay > 0) return Add(delay, 0, proc);
    proc();
    return 0;
}

std::uint32_t LevelTimer::Add(float delay, float loop, const Proc& proc) {
    timers.push_back({nextId, loop, GameMode::GameTime + delay, proc});
    return nextId++;
}

void LevelTimer::Delete(std::uint32_t id) {
    if (const auto timer = From(id); timer != timers.end() && timer->id == id) timers.erase(timer);
}

void LevelTimer::ClearAll() { timers.clear(); }

// The walk goes by id, since callbacks add and delete timers.
void LevelTimer::OnFixedUpdate() {
    for (std::uint32_t below = nextId; From(below) != timers.begin();) {
        const auto timer = std::prev(From(below));
        below = timer->id;
        if (timer->next > GameMode::GameTime) continue;

        const Proc proc = timer->proc;
        if (timer->loop > 0)
            timer->next += timer->loop;
        else
            timers.erase(timer);
        Engine::Log::Guard("LevelTimer", proc);
    }
}
} // namespace Game
