/*
 * Switches the parts of the comic screen and answers scripts that ask about it. Panels leave
 * through their authored animation if they have one, and ShowAllUI keeps in isHidePnl which of
 * them to bring back. Static calls that need the screen look for Ins and, without it, do nothing
 * or give 0. Finished animations and closed windows are passed on to the document that plays.
 */
#include "core/Lua.h"
#include "engine/io/Settings.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/ui/widgets/layout/ScreenFit.h"

using namespace Engine;

namespace Game {
namespace {
constexpr int HidingStep = 1; // of a panel's authored animation
float oldTimeScale = 1;       // before speed mode
bool speedMode = false;

// Lets a panel play its way out, if it has one, before it is switched.
void PlayOut(const CartoonMgr::ObjectPtr& panel, bool isActiveThen) {
    const auto animation = panel->Get<UIMultipleAnimation>();
    if (!animation) {
        panel->SetActive(isActiveThen);
        return;
    }
    // An animation still under way is finished first and without its callbacks, so that an earlier
    // PlayOut can't switch the panel after this one has begun.
    animation->CompleteAll(/*withCallbacks=*/false);
    animation->Restart(HidingStep, {panel, [panel, isActiveThen] { panel->SetActive(isActiveThen); }},
                       /*isCompleteIsPlayingFromOthers=*/false, /*isRemoveAllEvents=*/true);
}
} // namespace

void CartoonMgr::ShowAllUI(bool bShow) {
    // wasShown is written while hiding and read while showing, so a panel that was off before
    // stays off afterwards.
    for (auto& [panel, wasShown] : isHidePnl) {
        if (!panel) continue;
        if (!bShow) {
            wasShown = panel->IsSwitchedOn();
            if (wasShown) PlayOut(panel, /*isActiveThen=*/false);
        } else if (wasShown) {
            if (const auto animation = panel->Get<UIMultipleAnimation>())
                animation->CompleteAll(/*withCallbacks=*/false);
            // Off and on again, so that the panel is enabled anew even if its way out was cut
            // short before switching it off.
            panel->SetActive(false);
            panel->SetActive(true);
        }
    }
    bHideAllUI = !bShow;
    Game::Lua::Call("UI.Call", "UI_Cartoon", "OnShowAllUI", bShow);
}

void CartoonMgr::ShowMenu(bool bShow) {
    if (pnlMenu && pnlMenu->IsSwitchedOn() != bShow) PlayOut(pnlMenu, bShow);
}

void CartoonMgr::RevertCameraMask() { world.camera.Show(true); }

void CartoonMgr::DisableCameraMask() { world.camera.Show(false); }

void CartoonMgr::SetApplyMatch(bool apply) {
    if (const auto fitter = Ins ? Ins->Object()->Get<AspectFitter>() : nullptr) fitter->SetApply(apply);
}

float CartoonMgr::GetMatchWidthOrHeight() {
    const auto scaler = Ins ? Ins->Object()->Get<CanvasScaler>() : nullptr;
    return scaler ? scaler->Match() : 0;
}

std::string CartoonMgr::GetName(const std::string& key) { return Localization::Get("story." + key); }

bool CartoonMgr::TryGetAudio(const std::string& name, std::uint32_t& id) const {
    id = cartoon ? cartoon->GetAudioKey(name) : 0;
    return id != 0;
}

void CartoonMgr::StopPlayVoice() {
    if (CurrVoice != 0) Audio::StopSound(CurrVoice);
}

void CartoonMgr::OnAnimationFinished(int id) {
    if (const Document playing = Ins ? Ins->cartoon : nullptr) playing->OnFinished(id);
}

void CartoonMgr::OnUiClosed(const std::string& name, const std::string& arg) {
    const Document playing = Ins ? Ins->cartoon : nullptr;
    if (!playing) return;
    // The exchange clears the flag even if no section is given, so a jump belongs to one closing
    // only. The event is sent with or without a jump.
    if (std::exchange(Ins->bGotoSectionWhenCloseUi, false) && !arg.empty()) playing->GotoSection(arg);
    playing->OnEvent(name);
}

bool CartoonMgr::SpeedMode() { return speedMode && CanSpeedMode; }

void CartoonMgr::SetSpeedMode(bool value) {
    // Speed mode can be left even while CanSpeedMode is off. A repeated value stops here: a second
    // switch-on would store the fast scale, such as 5, in oldTimeScale, and leaving would then
    // keep the game at 5.
    if ((value && !CanSpeedMode) || value == speedMode) return;
    speedMode = value;
    if (value) oldTimeScale = Time::Scale();
    Time::SetScale(value ? SpeedModeValue : oldTimeScale);
}

// What the player or a developer has chosen for all comics.
#define STORED_SWITCH(name, key)                                                                                       \
    bool CartoonMgr::name() { return Settings::GetInt(key) == 1; }                                                     \
    void CartoonMgr::Set##name(bool value) { Settings::SetInt(key, value ? 1 : 0); }
STORED_SWITCH(ShowLog, "ShowCartoonCmd")
STORED_SWITCH(HasSpeedMode, "CartoonHasSpeedMode")
STORED_SWITCH(ShowMousePosition, "CartoonShowMousePosition")
#undef STORED_SWITCH
} // namespace Game
