#include "ui/Loading.h"
#include "engine/NotBuilt.h"

namespace Game {
void Loading::Hide() { NOT_BUILT("hides the loading screen"); }

void Loading::SetProgress(float) { NOT_BUILT("moves the progress bar"); }

void Loading::ReloadBg() { NOT_BUILT("loads the background picture again"); }
} // namespace Game
