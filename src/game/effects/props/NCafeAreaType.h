#pragma once
#include "engine/reflect/Describe.h"

namespace Game {
// The parts of the cafe that the camera can show.
DEFINE_ENUM(NCafeAreaType, int, Player, Cafe, Rest, CafeEditor, RestEditor, Outdoor, Dorm, DormEditor)
} // namespace Game
