/*
 * Registers DelayShow, DelayShowNew and DelayShowItem for reflection and defines methods for the
 * first two. Each method passes its name to NOT_BUILT, and Remove also returns a value. No list of
 * objects or delays is kept by these bodies.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/widgets/lists/DelayShow.h"

// DelayShow and its nested Data share one REGISTER; the other two classes have one each.
REGISTER(Game::DelayShow, Game::DelayShow::Data)
REGISTER(Game::DelayShowNew)
REGISTER(Game::DelayShowItem)

auto Game::DelayShow::Add(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("Add"); }

auto Game::DelayShow::Remove(const Engine::Ref<Engine::SceneObject>&) -> bool {
    NOT_BUILT("Remove");
    // Past NOT_BUILT the result is false for each object asked about.
    return {};
}

auto Game::DelayShow::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::DelayShow::SetDataTransformsActive(bool) -> void { NOT_BUILT("SetDataTransformsActive"); }

auto Game::DelayShow::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::DelayShow::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::DelayShow::SortAndRun() -> void { NOT_BUILT("SortAndRun"); }

auto Game::DelayShow::ShowDue() -> void { NOT_BUILT("ShowDue"); }

auto Game::DelayShowNew::StartDelayShow() -> void { NOT_BUILT("StartDelayShow"); }

// DelayShow::Clear passes the same text, as the class is not part of it.
auto Game::DelayShowNew::Clear() -> void { NOT_BUILT("Clear"); }

auto Game::DelayShowNew::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::DelayShowNew::Hide(const Engine::Ref<Engine::SceneObject>&, float) -> void { NOT_BUILT("Hide"); }

auto Game::DelayShowNew::Restore(unsigned long) -> void { NOT_BUILT("Restore"); }

auto Game::DelayShowNew::RestoreAll() -> void { NOT_BUILT("RestoreAll"); }

// This hook and the one after it share a signature, taking the Ref by value and an int, so
// swapping the two would still compile.
auto Game::DelayShowNew::OnBeforeUpdateItemIndex(Engine::Ref<Engine::SceneObject>, int) -> void {
    NOT_BUILT("OnBeforeUpdateItemIndex");
}

auto Game::DelayShowNew::OnAfterUpdateItemIndex(Engine::Ref<Engine::SceneObject>, int) -> void {
    NOT_BUILT("OnAfterUpdateItemIndex");
}
