/*
 * Reads the table of scene paths from JSON text. The table is assigned only after a full read, so
 * an error leaves it empty.
 */
#include "startup/maps/ScenePath.h"
#include "core/TableText.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"

namespace Game {
REGISTER(ScenePath)

ScenePath ScenePath::Load() {
    ScenePath table;
    Engine::Log::Guard("ScenePath.txt", [&] {
        table = Engine::Json::Read<ScenePath>(TableText::Load("Assets/_Game/Setting/Map/ScenePath.txt"))
                    .value_or(ScenePath());
    });
    return table;
}
} // namespace Game
