/*
 * Registers the component and gives Started and MoveTo bodies that describe their job to
 * NOT_BUILT; the position goes unread.
 */
#include "online/bigmap/BigWorldLoader.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(Game::BigWorldLoader)

namespace Game {
void BigWorldLoader::Started() { NOT_BUILT("reads the map's cells, and loads those around its object"); }

void BigWorldLoader::MoveTo(Engine::Vec3) { NOT_BUILT("loads the cells around the position"); }
} // namespace Game
