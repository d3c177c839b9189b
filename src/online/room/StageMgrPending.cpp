/*
 * Holds placeholder bodies for the manager of a room's stages; apart from the empty constructor,
 * each passes its name to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/room/StageMgr.h"

Online::StageMgr::StageMgr() {}

auto Online::StageMgr::Init() -> void { NOT_BUILT("Init"); }

// Takes a share in the stage for the length of the call only: the body doesn't keep the pointer,
// so the caller's own share decides how long the stage lives.
auto Online::StageMgr::Register(Online::EStageType, std::shared_ptr<Online::BaseStage>) -> void {
    NOT_BUILT("Register");
}

auto Online::StageMgr::Goto(Online::EStageType) -> void { NOT_BUILT("Goto"); }

auto Online::StageMgr::PhysicsStep(float) -> void { NOT_BUILT("PhysicsStep"); }

auto Online::StageMgr::JoinPlayer(Online::RoomPlayer&) -> void { NOT_BUILT("JoinPlayer"); }

auto Online::StageMgr::BeginPlay() -> void { NOT_BUILT("BeginPlay"); }

auto Online::StageMgr::Publish() -> void { NOT_BUILT("Publish"); }
