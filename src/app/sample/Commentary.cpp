#include "app/sample/Commentary.h"
#include "core/Lua.h"
#include "engine/machine/StateMachine.h"
#include "engine/time/Time.h"
#include "game/config/records/Units.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"

namespace Sample {
using namespace Engine;
using Game::eEventName, Game::GameMode, Game::GlobalEvent;

Commentary::Commentary(Say sayLine)
    : say(std::move(sayLine)), killHandler([this](const Game::EventArguments& arguments) { OnKill(arguments); }) {
    GlobalEvent::add(eEventName::OnNotifyKill, killHandler);
}

Commentary::~Commentary() { GlobalEvent::remove(eEventName::OnNotifyKill, killHandler); }

void Commentary::OnKill(const Game::EventArguments& arguments) {
    if (const auto monster = arguments.at(0).As<Ref<Component>>().As<SchoolAIController>())
        ++kills[monster->GetMonsterTemplate()->ComName];
}

void Commentary::Listen() {
    const auto& machines = GameMode::instance->gameFsm;
    states.resize(machines.size(), "Waiting");
    for (std::size_t i = 0; i < machines.size(); ++i) {
        const std::string state = machines[i]->ActiveName();
        if (state == std::exchange(states[i], state)) continue;
        TellKills();
        Tell(state);
    }

    const auto squad = Game::Fight::GetLocalTeam(); // null if the fight has ended before its level
    if (!squad) return;

    const auto& girls = squad->members;
    isDown.resize(girls.size());
    for (std::size_t i = 0; i < girls.size(); ++i) {
        if (girls[i]->IsDead() && !isDown[i]) Tell(Text::Format("Girl {0} is down.", i + 1));
        isDown[i] = girls[i]->IsDead();
    }
}

void Commentary::Finish() {
    TellKills();
    say(Game::Lua::Call<std::string>("LevelManager.Summary"));
}

void Commentary::TellKills() {
    if (kills.empty()) return;

    std::vector<std::string> counts;
    for (const auto& [name, count] : std::exchange(kills, {})) counts.push_back(Text::Format("{0} x {1}", count, name));
    Tell("Defeated: " + Text::Join(counts, ", "));
}

void Commentary::Tell(const std::string& what) const {
    const float seconds = static_cast<float>(GameMode::FrameCount()) * Time::StepLength();
    say(Text::PadLeft(Text::Format("{0:0.00}", seconds), 6) + " s  " + what);
}
} // namespace Sample
