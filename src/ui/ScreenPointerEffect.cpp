#include "ui/ScreenPointerEffect.h"
#include "engine/NotBuilt.h"

namespace Game {
void ScreenPointerEffect::ShowEff(Engine::Vec2) { NOT_BUILT("shows the touch effect once"); }
} // namespace Game
