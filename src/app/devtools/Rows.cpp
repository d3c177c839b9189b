/*
 * Fits a panel's list to a number of rows. Missing ones are cloned beside the pattern, and surplus
 * ones are hidden and kept for later, so `rows` never shrinks.
 */
#include "app/devtools/Rows.h"
#include "game/utils/Utils.h"

namespace Game {
void DevTools::ShowRows(Rows& rows, Engine::Ref<Engine::SceneObject> pattern, std::size_t count) {
    while (rows.size() < count) rows.push_back(Utils::Clone(pattern, pattern->Parent(), /*active=*/true));
    // With 5 rows and a count of 3, rows 0 to 2 are shown and 3 and 4 hidden.
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->SetActive(i < count);
}
} // namespace Game
