/*
 * Each member of SchoolTriggerJump here passes its own name to NOT_BUILT and leaves its arguments
 * and the object as they are.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/triggers/SchoolTriggerJump.h"

REGISTER(SchoolTriggerJump)

auto SchoolTriggerJump::LaunchVelocity(Engine::Vec3, Engine::Vec3, float, float) -> Engine::Vec3 {
    NOT_BUILT("LaunchVelocity");
    // Value-initializes the vector, whatever the two positions and two numbers passed in.
    return {};
}

auto SchoolTriggerJump::ShowCDEff(int, bool) -> void { NOT_BUILT("ShowCDEff"); }

auto SchoolTriggerJump::Started() -> void { NOT_BUILT("Started"); }

auto SchoolTriggerJump::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto SchoolTriggerJump::ContactBegan(Engine::Collider&) -> void { NOT_BUILT("ContactBegan"); }

auto SchoolTriggerJump::Launch(SchoolPlayerController&) -> void { NOT_BUILT("Launch"); }

auto SchoolTriggerJump::UpdateJumpInfo(SchoolTriggerJump::JumpInfo&) const -> void { NOT_BUILT("UpdateJumpInfo"); }
