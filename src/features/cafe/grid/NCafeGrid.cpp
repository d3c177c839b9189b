/*
 * Makes the grid of a cafe piece out of a plain cell grid, and shifts a floor's grid to suit the
 * item that is selected.
 */
#include "features/cafe/grid/NCafeGrid.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/utils/NCafeUtilsController.h"

REGISTER(Game::NCafeGrid)

namespace Game {
NCafeGrid::NCafeGrid(const CellGrid& cells) : CellGrid(cells) {
    if (const auto renderer = Mesh->Object()->Get<Engine::MeshRenderer>()) renderer->receivesShadows = false;
}

void NCafeGrid::UpdatePosition(const NCafeItemPtr& item, const NCafeItemPtr& my) const {
    if (!item || !Mesh || !NCafeManager::Utils->IsFloor(my)) return;
    const bool isCarpet = NCafeManager::Utils->IsCarptet(item);
    const Engine::Vec3 aboveCarpets{0, NCafeManager::Settings->GridOffsetCarpetY(), 0};
    // Both are local to the floor's object. For a carpet, x and z are 0 and only the height comes
    // from the settings.
    Mesh->Object()->SetLocalPosition(isCarpet ? aboveCarpets : my->Template->InnerOffset);
}
} // namespace Game
