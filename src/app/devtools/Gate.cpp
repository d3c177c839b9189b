/*
 * Decides whether developer tools may run, from the package's settings alone. Allow and Admit both
 * ask AreAllowed and differ in what a refusal does: one logs it, the other removes the component.
 */
#include "app/devtools/Gate.h"
#include "core/Logger.h"
#include "engine/scene/Scene.h"
#include "game/package/PackageInfo.h"

namespace Game {
// The pointer is tested first, so the answer is no while there is no package information.
bool DevTools::AreAllowed() { return PackageInfo::Instance && !PackageInfo::Instance->isLocked; }

bool DevTools::Allow(std::string_view tool) {
    const bool isAllowed = AreAllowed();
    if (!isAllowed) Logger::Error("{0} is refused: this package has no developer tools.", tool);
    return isAllowed;
}

bool DevTools::Admit(Engine::Component& tool) {
    if (AreAllowed()) return true;
    // Switched off first, so the tool is disabled even if its destruction takes effect later.
    tool.SetEnabled(false);
    Engine::Scene::Destroy(Engine::Ref<Engine::Component>(tool));
    return false;
}
} // namespace Game
