/*
 * Shows the words of a girl in the one bubble of the game, which follows her until her voice ends
 * or its time is up. The static calls find the text, have the script screen opened, whose Created
 * sets Ins, and hand over to UpdateShow. Frame then moves the bubble, turns pages and closes it. A
 * null target means that there is nothing to do.
 */
#include "features/live2d/views/UI_VoiceBubble.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/model/Live2DModel.h"
#include "game/audio/Audio.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/maps/Map.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include <algorithm>

using namespace Engine;

REGISTER(Game::UI_VoiceBubble, Game::UI_VoiceBubble::VoiceBuddleOffSet)

namespace Game {
constexpr float PageSeconds = 5;
// Girl 8 with suit 17 has the key 80017. Suits must stay below this number, or the keys of two
// girls could meet.
constexpr int GirlKey = 10000;
constexpr int PagesStyle = 2;

void UI_VoiceBubble::Created() {
    Ins = this;
    canvas = Canvas::Of(Object());
    right = std::make_unique<BubblePanel>(Panels::Part(Object(), "Panel/Region"));
    left = std::make_unique<BubblePanel>(Panels::Part(Object(), "Panel/RegionLeft"));
    // The table is static and outlives the component, so rows of an earlier opening are dropped
    // first.
    VoiceBuddleOffSetTb.clear();
    for (const auto& row : CsvFile::Load<UI_VoiceBubbleVoiceBuddleOffSetT>("Live2D/l2dVoiceBubble.txt", /*header=*/2))
        VoiceBuddleOffSetTb[row->GirlIndex * GirlKey + row->DressIndex] = {row->OffsetX, row->OffsetY, row->MapId};
}

void UI_VoiceBubble::Destroyed() {
    // A newer bubble may have taken the place already, and it must not be cleared by the older
    // one.
    if (Ins == Ref(this)) Ins = nullptr;
}

bool UI_VoiceBubble::Open() {
    // The script creates the screen, and Created sets Ins. If that didn't happen, the result is
    // false.
    if (!Ins || !Ins->Object()->IsActive()) Lua::Call("UI.Open", "UI_VoiceBubble");
    return static_cast<bool>(Ins);
}

// A text may have a place of its own.
Vec2 UI_VoiceBubble::OffsetFor(const Live2DModel& model, const std::string& key) {
    if (const auto own = Lua::Call<std::string>("GirlCommon.GetMsgKeyOffset", key); !own.empty())
        return Parser::As<Vec2>(own);
    const auto* offset = VoiceBuddleOffSetTb.Find(model.girl * GirlKey + model.suit);
    // A row for maps 3 and 5 gives no offset on map 4.
    const bool isHere = offset && (offset->MapId.empty() || std::ranges::count(offset->MapId, Map::id()));
    return isHere ? Vec2{offset->OffsetX, offset->OffsetY} : Vec2{};
}

void UI_VoiceBubble::Show(std::string key, const ModelPtr& model, std::uint64_t audioId, bool bRight) {
    if (!model || Live2DMgr::DisableVoiceBubble() || !GameSetting::Instance().BubbleSetting()) return;
    // "Play_Hello" becomes "Hello", and its text is looked up as "girl_voice.Hello".
    key = Text::Replace(key, "Play_", "");
    const std::string textKey = "girl_voice." + key;
    const bool isJapanese = Localization::GetLang() == LangType::ja_JP;
    const std::string text = isJapanese ? "" : Localization::Get(textKey);
    // Without a text, which includes Japanese in every case, the script gets a key with suit and
    // motion, such as "girl_voice.Hello_17_idle". Without a current motion nothing is shown.
    if (text.empty()) {
        if (model->curMotion)
            Lua::Call("GirlCommon.ShowL2DMsg", model,
                      Text::Format("{0}_{1}_{2}", textKey, model->suit, model->curMotion->name));
        return;
    }
    if (!Open()) return;
    Ins->UpdateShow(text, key, model, audioId, bRight);
}

void UI_VoiceBubble::ShowMsg(const std::string& key, const ModelPtr& model, bool bRight) {
    const std::string text = Localization::Get(key);
    if (!model || text.empty() || !Open()) return;
    Ins->UpdateShow(text, key, model, /*voice=*/0, bRight);
}

void UI_VoiceBubble::Hide(const ModelPtr& model) {
    if (Ins && model && Ins->target == model) ForceHide();
}

void UI_VoiceBubble::ForceHide() {
    if (!Ins) return;
    // Cleared before the screen closes, so that Frame does nothing more for this girl.
    Ins->target = nullptr;
    Lua::Call("UI.Close", "UI_VoiceBubble");
}

void UI_VoiceBubble::UpdateShow(const std::string& text, const std::string& key, const ModelPtr& model,
                                std::uint64_t voice, bool bRight) {
    constexpr int aboveCards = 101;
    constexpr int aboveGirl = 5; // sorting orders
    const Vec2 offset = OffsetFor(*model, key);
    OffsetX = offset.x;
    OffsetY = offset.y;
    const auto facade = model->Interface.lock();
    // A girl on layer 5 gets her bubble at 10.
    if (canvas) canvas->sortingOrder = facade && facade->IsHCard() ? aboveCards : model->layer() + aboveGirl;
    target = model;
    audioId = voice;
    showTime = 0;
    isEnd = false;
    isRight = bRight;
    right->SetActive(bRight);
    left->SetActive(!bRight);
    // Panel() picks the side by isRight, which therefore has to be set first.
    hasPages = Panel().UpdateShow(text) == PagesStyle;
    // Forgetting the last position forces a new placement, since offset or side may have changed
    // while she stood still.
    lastTargetPosition.reset();
    UpdatePosition();
}

void UI_VoiceBubble::UpdatePosition() {
    const Vec3 place = target->Object()->Position();
    const auto& camera = CanvasCamera::Camera();
    // Without a camera the position isn't remembered, so the next frame tries again.
    if (lastTargetPosition == place || !camera) return;
    lastTargetPosition = place;
    const Vec2 local = Panels::LocalPoint(Panel().parent, camera->WorldToScreen(place).XY());
    Panel().root->GetOrAdd<UiRect>()->SetAnchoredPosition(local + Vec2{OffsetX, OffsetY});
}

void UI_VoiceBubble::Frame() {
    if (!target) return;
    UpdatePosition();
    // A voice decides the end by itself. Without one, a short text ends after its five seconds,
    // while a text with pages stays until it is hidden or replaced.
    if (audioId != 0 ? !Audio::IsPlaying(audioId) : isEnd) {
        ForceHide();
        return;
    }
    showTime += Time::Delta();
    if (showTime < PageSeconds) return;
    showTime = 0;
    if (hasPages)
        Panel().GotoNext(); // the last one stays
    else
        isEnd = true;
}
} // namespace Game
