/*
 * Keeps interface widgets above characters and items of the cafe. SetFollower stores the guid of
 * the thing to follow, and LateFrame finds its scene object, then converts its position to the
 * canvas through PlaceOverCafe. The text and icon widgets fill in their content, while clicks on
 * event icons go to the scripts. The progress widget adds a countdown against the server's time
 * and tells the scripts when it ends.
 */
#include "features/cafe/view/NCafeHUD.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/cafe/ai/NCafeAIController.h"
#include "features/cafe/characters/NCafeCharacterController.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/scene/NCafeSceneController.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "features/cafe/view/NCafeCameraController.h"
#include "features/cafe/view/NCafeHUDController.h"
#include "game/net/ServerStatus.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
REGISTER(NCafeHUDBase, NCafeHUDText, NCafeHUDIcon, NCafeHUDVigor, NCafeHUDEventIcon, NCafeHUDGirlEvent,
         NCafeHUDProgress)

void NCafeHUDBase::Created() {
    thisRect = Object()->Get<UiRect>();
    animtion = Object()->Get<UIMultipleAnimation>();
    if (NCafeManager::Scene) NCafeManager::Scene->RegisiterSceneChange({this, &NCafeHUDBase::OnAreaChange});
}

// Takes back what Created registered, so that a change of area doesn't call a widget that is gone.
void NCafeHUDBase::Destroyed() {
    if (animtion) animtion->KillAll(/*isComplete=*/false);
    if (NCafeManager::Scene) NCafeManager::Scene->UnRegisiterSceneChange({this, &NCafeHUDBase::OnAreaChange});
}

void NCafeHUDBase::OnAreaChange(NCafeAreaType) {
    // A widget that follows nothing keeps its present state.
    if (follower != 0) Object()->SetActive(NCafeManager::Hud->GetIsObjShowHud(follower));
}

// The guid 0 means that nothing is followed, and LateFrame then leaves the widget where it is. For
// another guid the remembered object is dropped, so the next LateFrame looks up the new one.
void NCafeHUDBase::SetFollower(std::uint32_t guid, Vec3 newOffset) {
    follower = guid;
    if (guid == 0) return;
    offset = newOffset;
    followerTrans = nullptr;
    if (MoveRect) Object()->SetParent(MoveRect->Object(), Keep::Local);
}

// The callback is left to the animation if that accepts it. A widget that is inactive or has no
// animation calls it at once, so the caller isn't kept waiting.
void NCafeHUDBase::HideHud(const Callback<void()>& callback) {
    constexpr int HideGroup = 1;
    const bool willTell =
        animtion && Object()->IsActive() && animtion->SetCallbackComplete(0, callback, /*isRemoveAllEvents=*/true);
    if (willTell)
        animtion->RestartGroup(HideGroup);
    else if (callback)
        callback();
}

// Tries the guid as an actor first and then as an item. A girl is followed at her hair bone, or at
// her own object if the bone isn't found. Null means that there is nothing to follow yet, and
// LateFrame asks again in the next frame.
NCafeHUDBase::Node NCafeHUDBase::FindFollowed() const {
    if (const auto actor = NCafeManager::Ai->GetObject(follower)) {
        const bool isGirl = actor->Type() == NCafeAIType::CafeGirl;
        const Node head = isGirl ? Utils::SearchHierarchyForBone(actor->Object(), "hair_socket") : Node();
        return head ? head : actor->Object();
    }
    const auto item = NCafeManager::Data->GetItem(follower);
    return NCafeManager::Utils->IsInSceneAndActive(item) ? item->Pool->Obj : Node();
}

void NCafeHUDBase::LateFrame() {
    if (follower == 0) return;
    if (!followerTrans) followerTrans = FindFollowed();
    if (followerTrans) PlaceOverCafe(thisRect, MoveRect, followerTrans->Position() + offset);
}

void PlaceOverCafe(const Ref<UiRect>& widget, const Ref<UiRect>& outer, Vec3 point) {
    constexpr Vec2 OutOfSight{-100000, -100000};
    const auto& camera = NCafeManager::Camera->MainCamera;
    const auto canvas = outer ? Canvas::Of(outer->Object()) : Ref<Canvas>();
    if (!widget || !camera || !canvas) return;

    const Vec3 screen = camera->WorldToScreen(point);
    Vec2 local = OutOfSight;
    // A point behind the camera would be projected to a mirrored place, so it isn't converted and
    // the widget goes far off the screen. If the conversion of a visible point fails, the widget
    // keeps its last position.
    if (screen.z <= 0 || outer->ScreenToLocal(screen.XY(), canvas->EventCamera(), local))
        widget->SetAnchoredPosition(local);
}

void NCafeHUDText::SetContent(const std::string& data) {
    if (Message) Message->SetText(data);
}

void NCafeHUDIcon::SetContent(const std::string& data) {
    if (!Icon) return;
    Icon->SetSprite(LuaUtils::LoadSprite(data));
    // This icon takes the size of each new picture; the event icon below keeps the size it has.
    Icon->TakeSpriteSize();
}

void NCafeHUDEventIcon::SetContent(const std::string& data) {
    if (Icon) Icon->SetSprite(LuaUtils::LoadSprite(data));
}

void NCafeHUDEventIcon::Started() {
    if (button) button->OnClick().Add({this, &NCafeHUDEventIcon::OnClick});
}

void NCafeHUDEventIcon::OnClick() { Lua::Call("Trigger.OnClick", "NCafeRandomEventClick", Object()); }

void NCafeHUDGirlEvent::OnClick() { Lua::Call("Trigger.OnClick", "NCafePaoPaoClick", Object(), hudType); }

void NCafeHUDProgress::SetFollower(std::uint32_t guid, Vec3 offset) {
    NCafeHUDBase::SetFollower(guid, offset);
    // The base class has already stored the 0, so all that is left is to hide the widget.
    if (guid == 0) {
        Object()->SetActive(false);
        return;
    }
    const auto girl = NCafeManager::Character->GetChar(guid).As<NCafeGirl>();
    if (!girl) {
        Logger::Error("[NCafeHUDProgress.SetFollower] Can't find girl, guid={0}", guid);
        return;
    }
    // Without TrainInfo both times are 0, which LateFrame treats as finished.
    endtime = girl->TrainInfo ? girl->TrainInfo->EndTime : 0;
    totoltime = girl->TrainInfo ? girl->TrainInfo->TotalTime : 0;
    // Each new follower may announce its end once.
    ShowFinish = false;
}

void NCafeHUDProgress::ShowEffect() {
    if (!StartEffect) return;
    constexpr float Seconds = 1;
    SetShow(StartEffect, true);
    Timer::Add(Seconds, {this, [this] { SetShow(StartEffect, false); }});
}

void NCafeHUDProgress::LateFrame() {
    if (follower == 0) return;
    NCafeHUDBase::LateFrame();

    const auto left = static_cast<int>(endtime - ServerStatus::Timestamp());
    // With an end at 1000 and the server at 940, 60 seconds are left. If totoltime is 240, the
    // slider shows 0.75 and the text 00:01:00.
    const bool isDone = left < 1;
    if (TimeText) SetShow(TimeText->Object(), !isDone);
    if (Slider) SetShow(Slider->Object(), !isDone);
    SetShow(CompleteEffect, isDone);
    if (isDone) {
        // The flag is set by the same step that tests it, so the scripts hear of the end once and
        // not in each frame.
        if (!std::exchange(ShowFinish, true)) Lua::Call("GirlLogic.TimeEndTrain");
        return;
    }
    if (TimeText) TimeText->SetText(GetTimeStr(left));
    // A total of 0 can't be divided by, so the slider then stays as it is.
    if (Slider && totoltime > 0) Slider->SetValue(1 - static_cast<float>(left) / static_cast<float>(totoltime));
}

void NCafeHUDProgress::SetShow(const Node& obj, bool show) {
    // LateFrame calls this in each frame, so SetActive is used just when the state really changes.
    if (obj && obj->IsSwitchedOn() != show) obj->SetActive(show);
}

// For example, 3725 seconds become 01:02:05. Less than one second gives an empty text.
std::string NCafeHUDProgress::GetTimeStr(int second) {
    if (second < 1) return "";
    const auto twoDigits = [](int number) { return Text::PadLeft(std::to_string(number % 100), 2, '0'); };
    return twoDigits(second / 3600) + ":" + twoDigits(second / 60 % 60) + ":" + twoDigits(second % 60);
}
} // namespace Game
