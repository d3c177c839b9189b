#pragma once
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Game::DevTools {
// The rows of a panel's list. They are copies of the panel's own row, made when they are first needed.
using Rows = std::vector<Engine::Ref<Engine::SceneObject>>;

// Shows exactly so many rows, beside `pattern`, which may be the first of them.
void ShowRows(Rows& rows, Engine::Ref<Engine::SceneObject> pattern, std::size_t count);
} // namespace Game::DevTools
