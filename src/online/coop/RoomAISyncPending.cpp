#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/coop/RoomAISync.h"

auto Online::RoomAISync::CanRunState() -> bool {
    NOT_BUILT("CanRunState");
    return {};
}

auto Online::RoomAISync::RoomAIEnterState(const Engine::Action&) -> void { NOT_BUILT("RoomAIEnterState"); }
