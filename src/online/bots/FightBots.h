#pragma once
#include "engine/scene/SceneObject.h"

namespace Game {
class IFightBot;

// Adds the bot of the room's mode to a girl on the room server. Returns null in modes without bots.
Engine::Ref<IFightBot> AddFightBot(Engine::SceneObject& girl);
} // namespace Game
