/*
 * Moves the sample's characters and starts its scene script. A Hunter keeps its prey and each
 * frame passes the prey's position to the NavigationAgent, while a Dodger runs each jump as a
 * routine and raises `landed` at its end.
 */
#include "sample/Actors.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"

using namespace Engine;

namespace Sample {
REGISTER(Hunter, Dodger, SceneScript)

void Hunter::Follow(Ref<SceneObject> who) { prey = who; }

// Clearing the prey comes with stopping the agent, because Frame would otherwise send it off
// again.
void Hunter::Rest() {
    prey = nullptr;
    if (auto agent = Object()->Get<NavigationAgent>()) agent->SetStopped(true);
}

void Hunter::Frame() {
    if (!prey) return;
    auto agent = Object()->Get<NavigationAgent>();
    // A new destination is set only once the prey has left the old one, which spares a search for
    // a path each frame.
    if (agent && !Near(agent->Destination(), prey->Position())) agent->SetDestination(prey->Position());
}

void Dodger::Dodge() {
    // The clip goes by threes and the side by twos: jumps 0, 1, 2, 3 play Evade1, 2, 3, 1 and go
    // left, right, left, right.
    if (auto animator = Object()->Get<Animator>()) animator->Play(Text::Format("Evade{0}", jumps % 3 + 1));
    // To the left and to the right by turns, as seen from the middle of the arena.
    Vec3 side = jumps++ % 2 == 0 ? Vec3{-1, 0, 0.2f} : Vec3{1, 0, -0.2f};
    Start(Jump(side.Normalized()));
}

Routine Dodger::Jump(Vec3 direction) {
    auto mover = Object()->Get<CharacterMover>();
    // Counts down time rather than frames, so the length of a jump hardly depends on the frame
    // rate.
    for (float left = seconds; left > 0; left -= Time::Delta()) {
        if (mover) mover->Move(direction * (speed * Time::Delta()));
        co_await NextFrame();
    }
    landed();
}

void SceneScript::Started() {
    if (!Game::Lua::IsInit()) return;
    Game::Lua::Call("require", script + ".lua");
    Game::Lua::Call(script + ".Start");
}
} // namespace Sample
