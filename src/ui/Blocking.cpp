#include "ui/Blocking.h"
#include "engine/NotBuilt.h"

namespace Game {
void Blocking::Show(float, bool) { NOT_BUILT("keeps touches away from the screen"); }

void Blocking::Hide() { NOT_BUILT("lets touches through again"); }
} // namespace Game
