#include "fight/Fight.h"
#include "engine/NotBuilt.h"

namespace Game {
bool Fight::SetObjState(const Engine::Ref<Engine::SceneObject>&, bool) {
    return NOT_BUILT("hides and shows units without switching them off");
}
void Fight::ReconnectRoom() { NOT_BUILT("connects to the room server again"); }
} // namespace Game
