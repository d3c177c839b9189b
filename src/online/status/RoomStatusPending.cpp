#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/status/RoomStatus.h"

auto Online::RoomStatusAI::Update(int) -> void { NOT_BUILT("Update"); }

auto Online::RoomStatusAI::Reset() -> void { NOT_BUILT("Reset"); }

auto Online::RoomStatusStage::Update(Online::EStageType, float, Engine::Vec3, float, Engine::Vec3, float, float)
    -> void {
    NOT_BUILT("Update");
}

auto Online::RoomStatusGameEnd::TryUpdate(int) -> void { NOT_BUILT("TryUpdate"); }

Online::RoomStatus::RoomStatus() : StatusEntity(RoomStatusType::Max) {}
