/*
 * Connects scene objects with sounds: controls play on pointer events, an object plays a timed
 * list while it is shown, and tween callbacks play by index. The components keep the playing id of
 * what they started and swap it for 0 when they stop it, so that no sound is stopped twice through
 * the same id. DotweenEventFunction keeps no id and leaves its sounds to run.
 */
#include "game/audio/SoundComponents.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/audio/Audio.h"
#include "game/audio/EventTools.h"
#include "game/audio/SoundListener.h"
#include "game/audio/SoundManager.h"
#include <numeric>

REGISTER(Game::PlayAudioComponent, Game::ControlAudioPlayer, Game::ButtonAudioPlayer, Game::ToggleAudioPlayer,
         Game::PostEventSoundInObject, Game::PostEventSoundInObject::Element, DotweenEventFunction)

using namespace Engine;

namespace Game {
void PlayAudioComponent::PlayAudio() {
    if (!eventName.empty()) playingId = SoundManager::PostEvent(eventName);
}

void PlayAudioComponent::StopAudio() {
    if (playingId == 0) return;
    SoundManager::StopPlayingID(std::exchange(playingId, 0), SoundManager::Milliseconds(fadeOutTimeStopInPointerUp));
}

bool PlayAudioComponent::CorrectEventName() {
    // The new name is worked out from the old one before the exchange replaces it.
    const std::string before = std::exchange(eventName, AkWwiseVerification::GenerateValidEventName(eventName));
    return eventName != before;
}

void ControlAudioPlayer::PlayAudio() {
    if (SoundListener::IsInitialized()) PlayAudioComponent::PlayAudio();
}

void ControlAudioPlayer::OnPointerUp(const std::shared_ptr<PointerData>&) {
    // Stopping comes first; otherwise a sound that is meant to start on release would be stopped
    // right away, as both share playingId.
    if (isStopInPointerUp) StopAudio();
    PlayOn(EventType::PointerUp);
}

void ControlAudioPlayer::SetControl(const Ref<Component>& control, std::string_view kind) {
    btn = control;
    if (!btn)
        Log::Error(Text::Format("{0} has a {1}AudioPlayer component, however, it's not a {1} object.", Object()->Name(),
                                kind));
}

void ControlAudioPlayer::PlayOn(EventType happened) {
    if (happened == eventType && btn && btn->IsEnabled()) PlayAudio();
}

void ButtonAudioPlayer::Started() { SetControl(Object()->Get<Button>(), "Button"); }

void ToggleAudioPlayer::Started() { SetControl(Object()->Get<Toggle>(), "Toggle"); }

void PostEventSoundInObject::Enabled() { playing = Start(EnumPostEvent()); }

void PostEventSoundInObject::Disabled() {
    StopAll();
    PlayDiableEvents();
}

Routine PostEventSoundInObject::EnumPostEvent() {
    std::vector<std::size_t> order(datas.size());
    std::iota(order.begin(), order.end(), 0);
    // Sorts indices, so datas keeps its authored order; entries with equal delays start in that
    // order.
    std::ranges::stable_sort(order, {}, [this](std::size_t index) { return datas[index].delayTime; });

    const float start = Time::Now();
    for (const std::size_t index : order) {
        // Delays count from the start and not from the previous entry: with 2 and 5 seconds, the
        // second wait is about 3. Late frames therefore don't add up.
        const float wait = start + datas.at(index).delayTime - Time::Now();
        if (wait > 0) co_await Seconds(wait);
        // Looked up only after the wait, so that no reference into datas is held while the routine
        // sleeps.
        Element& element = datas.at(index);
        element.playingID = SoundManager::PostEvent(element.eventName, Object());
    }
}

void PostEventSoundInObject::StopAll() {
    // The routine ends first, so that no waiting entry can start after the ids have been cleared.
    playing.Stop();
    for (Element& element : datas)
        SoundManager::StopPlayingID(std::exchange(element.playingID, 0),
                                    SoundManager::Milliseconds(element.fadeoutTime), FadeCurve::Exp1);
}

void PostEventSoundInObject::PlayDiableEvents() {
    if (!App::IsQuitting()) SoundManager::PostEvent(playEventWhenDiable);
}
} // namespace Game

void DotweenEventFunction::PlaySound(int idx, const Ref<SceneObject>& owner) const {
    if (idx < 0) return;
    // Events take precedence: audioKeys is used only for places past the end of audioEvents, with
    // the same index and not one counted from there. An index beyond both lists plays nothing.
    if (idx < std::ssize(audioEvents))
        Game::Audio::PlaySound(audioEvents[idx], owner);
    else if (idx < std::ssize(audioKeys))
        Game::Audio::PlaySound(audioKeys[idx], owner);
}

void DotweenEventFunction::SetButtonInteractable(bool value) const {
    if (const auto button = Object()->Get<Button>()) button->SetInteractable(value);
}

void DotweenEventFunction::ButtonInteractableTrue() const {
    Game::Logger::Info("ButtonInteractableTrue");
    SetButtonInteractable(true);
}

void DotweenEventFunction::ButtonInteractableFalse() const {
    Game::Logger::Info("ButtonInteractableFalse");
    SetButtonInteractable(false);
}
