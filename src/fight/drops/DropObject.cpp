/*
 * Gives DropObject one program-wide map, whose entries keep their DropItem values alive.
 */
#include "fight/drops/DropObject.h"

namespace Game {
Engine::OrderedMap<Engine::Ref<DropObject>, std::shared_ptr<DropItem>> DropObject::InsDic;
} // namespace Game
