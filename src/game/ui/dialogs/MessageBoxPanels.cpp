/*
 * Puts the small panels of the message layer on screen: two kinds of toast, an input box,
 * achievement pop-ups, a scrolling banner and the reconnect box; it also sets up a layer's canvas.
 * The entry points get their panel from MessagePanel and do nothing if that returns null. Toast
 * and banner texts are only queued at that moment, and UpdateMsg and UpdateDisplay must be called
 * again and again to bring them out. Toasts and pop-ups are copies from a pool and go back to it,
 * while the other panels are single objects that are switched on and off.
 */
#include "game/ui/dialogs/MessageBoxPanels.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiTweens.h"
#include "game/account/Player.h"
#include "game/assets/Pool.h"
#include "game/net/ReConnection.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Layers.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"
#include <algorithm>

REGISTER(Game::ToastPanel, Game::MessageBoxSimple, Game::MessageBoxFight, Game::MessageBoxInput,
         Game::MessageBoxAchieve, Game::MessageBoxBroadcast, Game::MessageBoxCommunication)

using namespace Engine;

namespace Game {
using Panels::Part;

static Ref<Pool> PoolOfTemplate(const std::string& name, const Ref<SceneObject>& panel) {
    const Ref<Pool> pool = Pool::Create(name, Part(panel, "Template"));
    pool->Object()->SetParent(panel, Keep::Local);
    return pool;
}

// The canvas is added before ResetCamera runs, because ChangeCamera fetches it without adding or
// checking it. For the same reason the other functions here need a layer that has been through
// SetUp.
void LayerCanvas::SetUp(SceneObject& layer, int sortingOrder) {
    constexpr float planeDistance = 30;
    const Ref<Canvas> canvas = layer.GetOrAdd<Canvas>();
    canvas->sortingOrder = sortingOrder;
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetPlaneDistance(planeDistance);
    ResetCamera(layer);
}

void LayerCanvas::ChangeCamera(SceneObject& layer, const Ref<Camera>& camera, int sceneLayer) {
    layer.Get<Canvas>()->SetCamera(camera);
    Utils::setLayer(layer, sceneLayer);
}

void LayerCanvas::ResetCamera(SceneObject& layer) { ChangeCamera(layer, CanvasCamera::Camera(), Layers::UI); }

void LayerCanvas::SetIsOverlay(SceneObject& layer, bool isOverlay) {
    layer.Get<Canvas>()->SetMode(isOverlay ? CanvasMode::Overlay : CanvasMode::Camera);
}

// Toasts

void ToastPanel::CreatePool(const std::string& name) { pool = PoolOfTemplate(name, Object()); }

void ToastPanel::Queue(const std::string& message, LastMessage& last, std::string_view autoTestFunction) {
    constexpr float minRepeatSeconds = 1;
    // A refused repeat doesn't renew the time: of requests every 0.4 s, those at 0, 1.2 and 2.4 s
    // get through. Only the latest text is compared, so "a", "b", "a" all pass. While game time
    // stands still, a repeat is refused however long it takes.
    if (message == last.text && Time::Now() - last.time < minRepeatSeconds) return;
    last = {message, Time::Now()};

    Logger::Info("{0}", message);
    if (RunState::isAutoTest) Lua::Call(autoTestFunction, message);
    waiting.push_back(message);
}

// Returns how much longer than a short text this one has to stand. Characters with more bytes take longer to read.
static float MoreReadingSeconds(const std::string& message) {
    constexpr std::size_t shortBytes = 25;
    constexpr float perByte = 0.06f, longest = 8;
    // The inner minimum keeps the unsigned subtraction from wrapping below zero for short texts.
    // With 60 bytes, 35 are beyond the limit and give 2.1 s; from 159 bytes on, the cap of 8 s
    // holds.
    const std::size_t beyond = message.size() - std::min(message.size(), shortBytes);
    return std::min(perByte * static_cast<float>(beyond), longest);
}

// A call places one text at most. The height is known only from a copy that has the text in it, so
// a copy is spawned first and handed back if it finds no room.
void ToastPanel::UpdateMsg() {
    if (waiting.empty() || !pool) return;

    // This comes before Spawn: if the pool hands out a used copy, that copy is active again, and
    // its old entry would go on blocking a place.
    std::erase_if(shown, [](const Shown& other) { return !other.toast || !other.toast->IsActive(); });
    const Ref<SceneObject> toast = pool->Spawn();
    Part<UiText>(toast, "Text")->SetText(waiting.front());
    const Ref<UiRect> rect = toast->GetOrAdd<UiRect>();
    const float height = rect->LaidOutSize().y;
    const std::optional<float> bottom = FindRoom(height);
    if (!bottom) {
        // The text stays at the head of the queue for the next call, so a shorter one behind it
        // can't overtake.
        pool->Free(toast);
        return;
    }

    const std::string message = std::move(waiting.front());
    waiting.pop_front();
    // Keeps the list sorted by lower edge, which FindRoom relies on.
    const auto above = std::ranges::upper_bound(shown, *bottom, {}, &Shown::bottom);
    shown.insert(above, {.toast = toast, .bottom = *bottom, .height = height});

    constexpr float firstMiddle = 24; // of a toast with one line, which stands where the panel's author has put it
    // Moving the pivot instead of the position lets every toast run the same Move and still stand
    // at its own height. With a height of 48, the first toast (bottom 0) gets 0.5, and one at
    // bottom 53 gets -29/48, which puts its lower edge 53 units higher.
    if (height > 0) rect->SetPivot({0.5f, (firstMiddle - *bottom) / height});
    toast->SetIndex(Object()->ChildCount()); // over the older ones
    const Times times = ShortTextTimes();
    // A simple toast of 60 bytes stands for 1.5 + 2.1 = 3.6 s and then fades for 1 s. The start
    // value of 1 matters for a reused copy, which its last fade left at 0.
    UiTween::Fade(toast->GetOrAdd<CanvasGroup>(), 0, times.fades)
        .From(1)
        .Delay(times.stands + MoreReadingSeconds(message))
        .Ease(Ease::InQuad)
        .RealTime()
        .OnComplete({pool, [pool = pool, toast] { pool->Free(toast); }});
    Move(toast);
}

// Returns the lowest place that a toast of this height fits into, or nothing if it has to wait for the older ones.
std::optional<float> ToastPanel::FindRoom(float height) const {
    constexpr float gap = 5;
    constexpr float mostHeight = 215; // up to the window's upper edge

    // Tries the gap below each toast from the bottom up, then the place above the highest. With
    // heights of 48 the places are 0, 53, 106 and 159; a fifth toast would end at 260 and has to
    // wait. Once the lowest has gone, 0 + 48 + 5 <= 53 gives its place away again.
    float bottom = 0;
    for (const Shown& other : shown) {
        if (bottom + height + gap <= other.bottom) return bottom;
        bottom = other.bottom + other.height + gap;
    }
    // An empty panel takes a toast of any height. Otherwise one higher than the limit would never
    // be placed and would hold up all those behind it.
    return shown.empty() || bottom + height <= mostHeight ? std::optional(bottom) : std::nullopt;
}

void MessageBoxSimple::Simple(const std::string& message) {
    static LastMessage last;
    // Returns before MessagePanel, so an empty text doesn't create the layer.
    if (message.empty()) return;
    if (const auto panel = MessagePanel<MessageBoxSimple>("PanelSimple"))
        panel->Queue(message, last, "AutoTest.OnDisplaySimple");
}

void MessageBoxSimple::Move(const Ref<SceneObject>& toast) const {
    constexpr Vec2 start{0, 75};
    constexpr Vec2 end{0, 160};
    UiTween::Move(toast->GetOrAdd<UiRect>(), end, /*seconds=*/0.3f).From(start).RealTime();
}

void MessageBoxFight::FightMsg(const std::string& message) {
    // Separate from the record in Simple, so the same text may appear as both kinds within a
    // second.
    static LastMessage last;
    if (message.empty()) return;
    if (const auto panel = MessagePanel<MessageBoxFight>("PanelFight"))
        panel->Queue(message, last, "AutoTest.OnDisplayFightMsg");
}

// The input box

void MessageBoxInput::Created() {
    // The handlers are added once and look up onSure when they run, so Input only has to replace
    // the stored action. Cancelling hides the box without calling it.
    Part<Button>(Object(), "ImgBG/PnlOptions/BtnSure")->OnClick().Add(this, &MessageBoxInput::Confirm);
    Part<Button>(Object(), "ImgBG/PnlOptions/BtnCancel")->OnClick().Add(this, [this] { Object()->SetActive(false); });
    Part<InputField>(Object(), "ImgBG/Input")->onEndEdit.Add(this, &MessageBoxInput::OnEndEdit);
    Object()->SetActive(false);
}

void MessageBoxInput::Input(const std::string& title, const std::string& hint,
                            const Callback<void(std::string)>& onSure) {
    const auto panel = MessagePanel<MessageBoxInput>("PanelInput");
    if (!panel) return;

    // There is one box: a request made while it is open takes it over, and the earlier action is
    // never called.
    panel->onSure = onSure;
    Part<UiText>(panel->Object(), "ImgBG/ImgTitleBG/Text")->SetText(title);
    Part<UiText>(panel->Object(), "ImgBG/Input/Placeholder")->SetText(hint);
    const auto field = Part<InputField>(panel->Object(), "ImgBG/Input");
    field->SetText("");
    panel->Object()->SetActive(true);
    if (const auto events = EventSystem::Current()) events->Select(field->Object()); // it takes typing at once
}

// The enter key confirms. The editing also ends when she merely taps something else.
void MessageBoxInput::OnEndEdit(std::string /*text*/) {
    // Confirm hides the box first, so an end of editing that follows from the hiding fails the
    // test for being active and can't confirm twice.
    if (Object()->IsActive() && Engine::Input::Typed().find('\n') != std::string::npos) Confirm();
}

// The box hides first, so that the action can ask again.
void MessageBoxInput::Confirm() {
    Object()->SetActive(false);
    onSure(Part<InputField>(Object(), "ImgBG/Input")->Text());
}

// Achievements

void MessageBoxAchieve::Created() { achievePool = PoolOfTemplate("msgbox_achieve", Object()); }

void MessageBoxAchieve::Achieve(const std::string& message) {
    if (const auto panel = MessagePanel<MessageBoxAchieve>("PanelAchieve"))
        panel->Start(panel->DisplayAchieve(message));
}

// The message is taken by value because the coroutine lives on after the caller's string may have
// gone.
Routine MessageBoxAchieve::DisplayAchieve(std::string message) {
    constexpr float popSeconds = 0.2f;
    constexpr float restSeconds = 3;

    const Ref<SceneObject> popUp = achievePool->Spawn();
    Part<UiText>(popUp, "BG/Text")->SetText(message);
    Tween::Scale(Part(popUp, "BG"), Vec3::One, popSeconds).From(Vec3{});
    // The wait starts together with the scaling, so the pop-up rests at full size for 3 of the 3.2
    // s.
    co_await Seconds(popSeconds + restSeconds);
    achievePool->Free(popUp);
}

// The banner

void MessageBoxBroadcast::Broadcast(const std::string& message, int weight, int times, float delay) {
    if (const auto panel = MessagePanel<MessageBoxBroadcast>("PanelBroadcast"))
        panel->broadcasts.push_back({message, weight, times, delay, Time::Real()});
}

void MessageBoxBroadcast::UpdateDisplay() {
    if (showing.IsRunning()) return;
    if (!broadcastsList.empty()) {
        Object()->SetActive(true);
        // The map sorts by descending weight and keeps equal weights in order of arrival, so the
        // first entry is the next to show.
        showing = Start(DisplayBroadcast(broadcastsList.extract(broadcastsList.begin()).mapped()));
    }
    // Also runs right after the last text of a batch was taken. The next batch may thus be fixed
    // while that text still scrolls, and a heavier one requested meanwhile comes after it.
    if (broadcastsList.empty()) QueueDueTexts();
}

void MessageBoxBroadcast::QueueDueTexts() {
    const float now = Time::Real();
    for (auto info = broadcasts.begin(); info != broadcasts.end();) {
        const bool isDue = now >= info->next;
        if (isDue) {
            broadcastsList.emplace(info->weight, info->message);
            // Counted from now, not from the missed time, so showings don't pile up while the
            // banner is busy. As the count is tested after it is lowered, a request with times 0
            // is still shown once.
            info->next = now + info->delay;
            --info->times;
        }
        info = isDue && info->times < 1 ? broadcasts.erase(info) : info + 1;
    }
}

Routine MessageBoxBroadcast::DisplayBroadcast(std::string message) {
    constexpr Vec2 start{-478, 0};
    constexpr float scrollSeconds = 5;
    constexpr float restSeconds = 0.5f;

    const Ref<UiText> label = Part<UiText>(Object(), "Mask/Text");
    label->SetText(message);
    label->Rect().SetAnchoredPosition(start);
    // The label's width is read only after a frame, when the layout has had the new text.
    co_await NextFrame();

    const float width = std::max(Part<UiRect>(Object(), "Mask")->Width(), label->Rect().Width());
    // Kept in a member so that Disabled can kill it when the banner is hidden in mid-scroll.
    scroll = UiTween::Move(label->Rect(), {-width, 0}, scrollSeconds).Ease(Ease::Linear);
    co_await scroll;
    co_await Seconds(restSeconds);
    Object()->SetActive(false);
}

// The reconnect box

void MessageBoxCommunication::Initialize() { MessagePanel<MessageBoxCommunication>("PanelCommunication"); }

void MessageBoxCommunication::Created() {
    Part<Button>(Object(), "ImgBG/PnlOptions/BtnOpt1")->OnClick().Add([] { Lua::Call("GameManager.ReLogin"); });
    Part<Button>(Object(), "ImgBG/PnlOptions/BtnOpt2")->OnClick().Add(&UNet::ReConnection::TryConnect);
    Object()->SetActive(false);
}

void MessageBoxCommunication::Disabled() { lastCloseTime = Time::Now(); }

void MessageBoxCommunication::ShowOrHideReconnect(bool isShow) {
    // An offline player's box is neither shown nor hidden, and Lua isn't told. Without a player
    // the call goes on.
    if (Player::me && Player::me->isOffline) return;
    Initialize();
    if (!ins) return;
    ins->Object()->SetActive(isShow);
    Lua::Call("RemindManager.ShowOrHideReconnect", isShow);
}

void MessageBoxCommunication::ShowReconnectSafe() {
    Initialize();
    // A box that is already open is left alone, so Lua doesn't get the same news again.
    if (!ins || IsReconnectShow()) return;
    if (Time::Now() - ins->lastCloseTime >= Utils::ShowOrHideReconnectSafeTime) ShowOrHideReconnect(true);
}

bool MessageBoxCommunication::IsReconnectShow() { return ins && ins->Object()->IsSwitchedOn(); }
} // namespace Game
