/*
 * Shows a portrait with a line of text and a call sound, and for a girl's message hides them again
 * after a given time. Say ends the timer and sound of the previous line before it fills in the new
 * one. Schedule therefore has to come after Say, which would otherwise cancel the new timer.
 */
#include "game/hud/notices/FightMsg.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/audio/Audio.h"
#include "game/config/settings/Localization.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/materials/UIScanlineImage.h"

namespace Game {
using namespace Engine;
REGISTER(FightDialogue, FightMsg)

void FightDialogue::FindParts() {
    imgIcon = Hud::Part<Image>(Object(), "ImgHead");
    txtStr = Hud::Part<UiText>(Object(), "Text");
    dianbo = imgIcon->Object()->Get<UIScanlineImage>();
}

void FightDialogue::Say(const std::string& text, const std::string& picture, bool isDisturbed) {
    HangUp();
    Object()->SetActive(true);
    if (!txtStr) FindParts(); // it has never been visible, as below a hidden part of the screen

    soundId = Audio::PlaySound("Play_S_Story_Love_Phone4_Short");
    txtStr->SetText(text);
    if (!picture.empty()) Hud::SetPicture(imgIcon, picture);
    if (dianbo) dianbo->SetEnabled(isDisturbed);
}

void FightDialogue::Schedule(float seconds, const Callback<void()>& then) { timerId = Timer::Add(seconds, then); }

void FightDialogue::CancelTimer() {
    // An id of 0 means that no timer is set. Clearing it here keeps a repeated call from deleting
    // the same timer twice.
    if (timerId != 0) Timer::Delete(std::exchange(timerId, 0));
}

void FightDialogue::StopSound() {
    if (soundId != 0) Audio::StopSound(std::exchange(soundId, 0));
}

void FightDialogue::HangUp() {
    CancelTimer();
    StopSound();
}

void FightMsg::ShowMsg(const std::string& key, float time) {
    std::string picture;
    std::string shake;
    // This call also fills in `picture` and `shake`. Any text in `shake` turns the disturbance on.
    const std::string text = Localization::GetGirlMsg(key, picture, shake);
    Say(text, picture, /*isDisturbed=*/!shake.empty());
    Schedule(time, {this, &FightMsg::Hide});
}

void FightMsg::Hide() {
    StopSound();
    Object()->SetActive(false);
}

// The effect is switched off with the object, so it does not carry over to the next time the
// object is shown.
void FightMsg::Disabled() {
    if (dianbo) dianbo->SetEnabled(false);
}
} // namespace Game
