#include "ui/UI_Fade.h"
#include "engine/NotBuilt.h"

namespace Game {
void UI_Fade::Init() { NOT_BUILT("makes the overlay from UI/UI_Fade.prefab"); }

void UI_Fade::Display(bool) { NOT_BUILT("shows and hides the overlay"); }

void UI_Fade::UpdateColor(Engine::Color) { NOT_BUILT("colours the overlay"); }
} // namespace Game
