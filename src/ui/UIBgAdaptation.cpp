#include "ui/UIBgAdaptation.h"
#include "engine/NotBuilt.h"

Engine::Vec3 UIBgAdaptation::GetBgOffset(std::string_view) { return NOT_BUILT("looks the offset up in its table"); }
