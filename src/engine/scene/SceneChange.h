#pragma once
#include "engine/routine/Event.h"

namespace Engine {
// Raised when a scene takes the place of all others: they have ended, and the new one isn't built yet.
Event<void()>& WhenSceneReplaced();
} // namespace Engine
