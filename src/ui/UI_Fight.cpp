#include "ui/UI_Fight.h"
#include "engine/NotBuilt.h"

namespace Game {
void UI_Fight::ClearOnOffFireState() { NOT_BUILT("releases the fire button"); }
} // namespace Game
