/*
 * Settles nested layouts by rebuilding the whole tree several times. Begin puts the component on
 * the object if needed and starts Process, which lets Foreach both rebuild and measure the
 * nesting.
 */
#include "game/ui/widgets/layout/RebuildLayout.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Layout.h"

REGISTER(Game::RebuildLayout)

using namespace Engine;

namespace Game {
void RebuildLayout::Begin(const Ref<SceneObject>& obj) {
    if (!obj->Get<UiRect>()) {
        Logger::Error("failed to RebuildLayout. can not find RectTransform");
        return;
    }
    if (!obj->IsActive()) return; // it is laid out when it is shown

    const Ref<RebuildLayout> host = obj->GetOrAdd<RebuildLayout>();
    host->Start(host->Process());
}

Routine RebuildLayout::Process() {
    // The condition itself does the rebuilding. Two nested layouts give three passes: one at once
    // and one after each of two frame ends.
    for (int pass = 0; pass < Foreach(*Object(), 0); ++pass) co_await EndOfFrame();
}

int RebuildLayout::Foreach(const SceneObject& object, int depth) {
    const Ref<UiRect> rect = object.Get<UiRect>();
    // An object without a rectangle ends the descent, so layouts below it are not rebuilt.
    if (!rect) return depth;
    if (object.Get<LayoutElement>() || object.Get<LineLayout>() || object.Get<ContentFitter>()) {
        Layout::Rebuild(*rect);
        ++depth;
    }

    int deepest = depth;
    for (int i = 0; i < object.ChildCount(); ++i) deepest = std::max(deepest, Foreach(*object.Child(i), depth));
    return deepest;
}
} // namespace Game
