/*
 * Answers a null player when there is no fight or no room, and otherwise hands each request to
 * NOT_BUILT with a description.
 */
#include "fight/Fight.h"
#include "engine/NotBuilt.h"

namespace Game {
std::shared_ptr<Online::RoomPlayer> Fight::GetLocalPlayer() {
    if (!Ins || !Ins->room) return nullptr;
    return NOT_BUILT("finds the room's player who plays here");
}

bool Fight::SetObjState(const Engine::Ref<Engine::SceneObject>&, bool) {
    return NOT_BUILT("hides and shows units without switching them off");
}

void Fight::ReconnectRoom() { NOT_BUILT("connects to the room server again"); }
} // namespace Game
