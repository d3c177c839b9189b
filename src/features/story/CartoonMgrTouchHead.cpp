/*
 * Lets the player pat a girl's head while a comic plays. OnLive2DTouchHead asks for it, and after
 * a short delay AllowPatting makes the girl touchable, shows the guide and the region and
 * registers what a finished, a broken-off and a continuing pat do. OnLive2DHeadTouched takes the
 * girl's touch flags back and sends the document the event TouchHead, for which a script can wait.
 */
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/views/GirlTouch.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "game/ui/CanvasCamera.h"

using namespace Engine;

namespace Game {
namespace {
constexpr float ArmingDelay = 0.5f; // seconds

void SetPattable(const CartoonMgr::Girl& girl, bool value) {
    girl->SetIsTouchable(value);
    girl->SetCanTouchHead(value);
    girl->SetOnlyTouchHead(value);
    girl->SetIsFromCartoon(value);
}
} // namespace

void CartoonMgr::OnLive2DTouchHead(const Girl& model) {
    if (!Ins || !Ins->touchHead || !model) return;
    // The comic may end, or another may begin, during the delay. The number of the play is taken
    // now and compared later, so a late timer can't arm patting in the wrong comic.
    const auto arm = [screen = Ins, play = Ins->plays, model] {
        if (screen->cartoon && screen->plays == play) screen->AllowPatting(model);
    };
    Timer::Add(ArmingDelay, {Ins, arm});
}

void CartoonMgr::AllowPatting(const Girl& model) {
    SetPattable(model, true);
    currTouchHeadL2D = model;
    const auto showGuide = [guide = touchHeadGuide](bool show) {
        if (guide) guide->Get<GirlTouchHeadGuide>()->Show(show);
    };
    showGuide(true);

    const GirlTouchHead::Finish finish{this, [this](const Girl& girl) {
                                           Game::Lua::Call("GirlLogic.HeadTouched", girl->girl(), 2);
                                           touchHeadRegion->SetActive(false);
                                       }};
    // Only a pat broken off part-way, such as at 0.5, gets the failing motion. At 0.1 or less, or
    // at a full 1, just the guide comes back.
    const GirlTouchHead::Cancel cancel{this, [showGuide, model](float gauge) {
                                           if (gauge > 0.1f && gauge < 1)
                                               model->PlayAction("touch_head_fail", /*force=*/false);
                                           showGuide(true);
                                       }};
    const GirlTouchHead::Update update{this, [showGuide](int) { showGuide(false); }};
    touchHead->Get<GirlTouchHead>()->RegisterEvent(model, finish, cancel, update, /*paramHeadShowFloorVal=*/0);
    touchHeadRegion->SetActive(true);

    const auto head = model->GetHeadScreenPoint();
    const ObjectPtr hand = touchHeadRegion->Child("Hand");
    Vec2 place;
    // The hand's place counts within its parent, so the parent's rect converts the screen point.
    // If the head, the hand or the conversion fails, the hand stays where it was.
    if (head && hand && hand->Parent()->Get<UiRect>()->ScreenToLocal(*head, CanvasCamera::Camera(), place))
        hand->Get<UiRect>()->SetAnchoredPosition(place);
}

void CartoonMgr::OnLive2DHeadTouched() {
    if (!Ins) return;
    if (currTouchHeadL2D) SetPattable(currTouchHeadL2D, false);
    if (const Document playing = Ins->cartoon) playing->OnEvent("TouchHead");
}
} // namespace Game
