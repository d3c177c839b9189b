/*
 * Counts the whole seconds in which the player gives no input, and asks the fight's screen for
 * automatic fighting when the count reaches a limit from the configuration. PhysicsStep watches
 * the level's clock and calls Checking when the second changes, while the events of the joystick,
 * the attack and the skill casts set the count back to zero in between. Handle sits beside the
 * fight camera and looks through the connected gamepads once as it starts.
 */
#include "game/hud/controls/FightAutoCheck.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/camera/FightingCamera.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/screen/UI_Fight.h"

namespace Game {
using namespace Engine;
REGISTER(FightAutoCheck, Handle, Keyboard)

bool FightAutoCheck::isAutoFighting() const { return GameMode::IsAutoFight(); }

void FightAutoCheck::ResetData() {
    noControlTime = 0;
    oldTime = 0;
}

void FightAutoCheck::OnPlayerControl(Vec2) { noControlTime = 0; }

void FightAutoCheck::Enabled() {
    // Kept in a field because Disabled must hand the same listener back to the event; a lambda
    // made anew there would match nothing.
    castListener = {this, [this](auto&&...) { noControlTime = 0; }};
    FightSkillAim::On_JoystickCastSkill.Add(castListener);
    FightJoystick::onMove.Add(this, &FightAutoCheck::OnPlayerControl);
    FightJoystick::onFight.Add(this, &FightAutoCheck::OnPlayerControl);
    ResetData();
}

void FightAutoCheck::Disabled() {
    FightSkillAim::On_JoystickCastSkill.Remove(castListener);
    FightJoystick::onMove.Remove(this, &FightAutoCheck::OnPlayerControl);
    FightJoystick::onFight.Remove(this, &FightAutoCheck::OnPlayerControl);
}

void FightAutoCheck::Started() {
    // A limit of 0 would equal the count that Checking holds at 0 during automatic fighting, and
    // so would ask in each second.
    intervalTime = std::max(Configure::Get("SingleFight", "autoFight_check_time", DefaultIdleSeconds), 1);
    ResetData();
}

void FightAutoCheck::PhysicsStep() {
    if (!isOpen) {
        Scene::Destroy(this);
        return;
    }

    if (isAutoFighting()) noControlTime = 0;
    const int second = Cut(GameMode::GameTime);
    // Many steps fall within one second, and only the first that sees a new value counts. A clock
    // that jumps from 7 to 10 adds one, not three.
    if (std::exchange(oldTime, second) != second) Checking();
}

// It asks once in each idle period, since a refusal shows a message.
void FightAutoCheck::Checking() {
    noControlTime = isAutoFighting() ? 0 : noControlTime + 1;
    if (noControlTime == intervalTime) UI_Fight::RequestAutoFight(true);
}

void Handle::Init() {
    if (GameMode::instance && GameMode::instance->fightCamera)
        GameMode::instance->fightCamera->Object()->GetOrAdd<Handle>();
}

void Handle::Started() {
    handleInput = std::ranges::any_of(Device::Facts().gamepads,
                                      [](const std::string& name) { return name.find("Xbox") != name.npos; });
}
} // namespace Game
