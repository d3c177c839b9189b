/*
 * Moves the mask panels of the guide, reports presses and watches whether a control stands still.
 * Scripts set the callbacks, and Frame serves them. The movements in and out share one sequence:
 * the way out is the way in played backwards, so a new movement in replaces what can be reversed.
 */
#include "game/ui/dialogs/UI_Guide.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

REGISTER(Game::UI_Guide)

using namespace Engine;

namespace Game {
constexpr float MaxStillDistance = 0.1f;

// Joins the names from the root down, such as "Canvas/Buy".
static std::string FullPath(const SceneObject& object) {
    return object.Parent() ? FullPath(*object.Parent()) + "/" + object.Name() : object.Name();
}

void UI_Guide::Created() { Ins = this; }

void UI_Guide::Destroyed() { seq.Kill(); }

void UI_Guide::SetGuideActive(bool active) {
    // Showing needs an earlier hide through this method, and hiding needs a guide that is switched
    // on. A hide that finds the guide off leaves isActive true, so the matching show won't open it
    // either.
    if (!Ins || (active ? isActive : !IsEnable())) return;
    isActive = active;
    Lua::Call("UI.Call", "UI_Guide", "SetShowOrHide", active);
}

bool UI_Guide::IsEnable() { return Ins && Ins->Object()->IsSwitchedOn(); }

bool UI_Guide::IsInForceGuide() {
    const Ref<SceneObject> mask = Ins ? Ins->Object()->Child("PanelMask") : nullptr;
    const Ref<CanvasGroup> group = mask ? mask->Get<CanvasGroup>() : nullptr;
    // A mask that is still fading doesn't count, as its alpha is below 1.
    return group && group->alpha == 1;
}

void UI_Guide::PlayInAnimation(Vec2 posLeft, Vec2 posRight, Vec2 posTop, Vec2 posBottom, const Action& pAnimationEnd) {
    const std::pair<std::string_view, Vec2> moves[] = {{"PanelMask/ImgLeft", posLeft},
                                                       {"PanelMask/ImgRight", posRight},
                                                       {"PanelMask/ImgTop", posTop},
                                                       {"PanelMask/ImgBottom", posBottom}};
    // Killing the old sequence also drops its end callback. The new one is kept after it
    // completes, because PlayOutAnimation needs it to play backwards.
    seq.Kill();
    seq = Tween::Sequence().Keep().OnComplete(pAnimationEnd);
    for (const auto& [path, place] : moves)
        seq.Join(UiTween::Move(Panels::Part<UiRect>(Object(), path), place, fTime).Ease(Ease::OutQuad));
}

void UI_Guide::PlayOutAnimation(const Action& pAnimationEnd) {
    // With some of the movement played, the callback waits for the rewind. Otherwise there is
    // nothing to reverse and it is called at once.
    if (seq.Share() > 0) {
        seq.OnRewind(pAnimationEnd).PlayBackwards();
        return;
    }

    seq.Kill(); // the panels have not moved, or are back already
    pAnimationEnd();
}

void UI_Guide::SetPointerDownCall(const Callback<void(bool)>& pCall, const std::string& path) {
    pOnPointerDown = pCall;
    pOnPointerDownPath = path;
}

void UI_Guide::ClearPointerDownCall() { pOnPointerDown = nullptr; }

bool UI_Guide::IsClickThisUI(const std::string& path) const {
    // Every path ends with an empty one, so without this check any object under the pointer would
    // count as a hit.
    if (path.empty()) return false;
    return std::ranges::any_of(Utils::GetPointerUIObject(),
                               [&](const UiHit& hit) { return hit.object && FullPath(*hit.object).ends_with(path); });
}

void UI_Guide::SetUIStaticTimeCall(const Action& pCall, const Ref<SceneObject>& GuideButton) {
    UIStaticTime = pCall;
    guideButton = GuideButton;
    // Forgets the previous control's position and count, so that the new control is never compared
    // with the old one.
    oldPos.reset();
    FrameCount = StillFrames;
}

void UI_Guide::ClearUIStaticTimeCall() { SetUIStaticTimeCall(nullptr, nullptr); }

void UI_Guide::Frame() {
    if (pOnPointerDown && Input::PointerDown()) pOnPointerDown(IsClickThisUI(pOnPointerDownPath));
    if (UIStaticTime && guideButton) WatchButton();
}

// Compares positions once per StillFrames calls: the first call stores the position, the third
// compares. If the control has moved by 0.1 or more, its new position starts the next round.
void UI_Guide::WatchButton() {
    const Vec3 position = guideButton->Position();
    if (!oldPos) oldPos = position;
    if (--FrameCount > 0) return;

    FrameCount = StillFrames;
    if (Distance(*std::exchange(oldPos, position), position) >= MaxStillDistance) return;
    // The state is reset before the callback, which may set another control or clear the watch;
    // nothing here overwrites that afterwards.
    oldPos.reset();
    UIStaticTime();
}
} // namespace Game
