/*
 * Defines the members of FightInput and FightInterface as bodies that pass their own name to
 * NOT_BUILT. Parameters are unnamed and go unread, so no direction, skill or callback is kept.
 * Where a result is due, a value-initialised one follows the call, and it is reached only if
 * NOT_BUILT returns.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/FightInput.h"

// Nothing to set here: isListening starts out true through its initialiser in the class.
Online::FightInput::FightInput() {}

Online::FightInput::~FightInput() {}

auto Online::FightInput::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Online::FightInput::SetMoveDirection(Engine::Vec3) -> void { NOT_BUILT("SetMoveDirection"); }

auto Online::FightInput::SetAttackStart(Engine::Vec3) -> void { NOT_BUILT("SetAttackStart"); }

auto Online::FightInput::SetAttackEnd(Engine::Vec3) -> void { NOT_BUILT("SetAttackEnd"); }

auto Online::FightInput::SetCastSkillInfo(int, int, Engine::Vec2, float, const std::shared_ptr<SkillAimCfg>&,
                                          Engine::Vec2, int, const std::shared_ptr<Online::RoomPlayer>&) -> void {
    NOT_BUILT("SetCastSkillInfo");
}

auto Online::FightInterface::IsOneGirl() -> bool {
    NOT_BUILT("IsOneGirl");
    // Yields false, which callers read as a full squad for each player.
    return {};
}

auto Online::FightInterface::SetLoadingEnd() -> void { NOT_BUILT("SetLoadingEnd"); }

auto Online::FightInterface::IsInit() -> bool {
    NOT_BUILT("IsInit");
    return {};
}

// The callback is neither stored nor called, so a caller must not wait for it.
auto Online::FightInterface::SetFightStartCall(const Engine::Callback<void(int)>&) -> void {
    NOT_BUILT("SetFightStartCall");
}

auto Online::FightInterface::LevelIdxToMapId(int, int) -> unsigned int {
    NOT_BUILT("LevelIdxToMapId");
    // Yields 0 for any level and difficulty.
    return {};
}

// Leaves both output references untouched, so a caller sees whatever it put there before.
auto Online::FightInterface::MapIdToLevelIdx(unsigned int, int&, int&) -> void { NOT_BUILT("MapIdToLevelIdx"); }

auto Online::FightInterface::CheckUIStatus() -> void { NOT_BUILT("CheckUIStatus"); }
