#pragma once
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"
#include <string>
#include <vector>

// Components that authors put on objects so that these sound without any code.
namespace Game {
// Plays and stops one sound event, without a place in the world, when an authored call says so.
class PlayAudioComponent : public Engine::Component {
  public:
    int audioKey = 0; // authored, but without effect
    std::string eventName;
    bool isStopInPointerUp = false;          // for buttons and toggles
    float fadeOutTimeStopInPointerUp = 0.5f; // seconds

    virtual void PlayAudio();
    // Fades the last sound out.
    void StopAudio();
    // Brings `eventName` into the form of the sound project. Returns whether that changed it.
    bool CorrectEventName();

  private:
    std::uint32_t playingId = 0;

    DESCRIBE(PlayAudioComponent, (Engine::Component), audioKey, eventName, isStopInPointerUp,
             fadeOutTimeStopInPointerUp, PlayAudio, StopAudio, CorrectEventName)
};

// Sounds when the control on its object is touched. A control that isn't interactable still sounds; a disabled one
// doesn't.
class ControlAudioPlayer : public PlayAudioComponent, public Engine::HandlesDown, public Engine::HandlesUp {
  public:
    DEFINE_NESTED_ENUM(EventType, int, PointerDown = 1, PointerUp, Click)

    EventType eventType = EventType::PointerUp;

    // Does nothing before the sound layer has started.
    void PlayAudio() override;

    void OnPointerDown(const std::shared_ptr<Engine::PointerData>&) override { PlayOn(EventType::PointerDown); }

    void OnPointerUp(const std::shared_ptr<Engine::PointerData>&) override;

  protected:
    // Takes the control to listen for, and logs an error if there is none.
    void SetControl(const Engine::Ref<Engine::Component>& control, std::string_view kind);
    void PlayOn(EventType happened);

  private:
    Engine::Ref<Engine::Component> btn;

    DESCRIBE(ControlAudioPlayer, (PlayAudioComponent), eventType)
};

class ButtonAudioPlayer : public ControlAudioPlayer, public Engine::HandlesClick {
  public:
    void Started() override;

    void OnPointerClick(const std::shared_ptr<Engine::PointerData>&) override { PlayOn(EventType::Click); }

    DESCRIBE(ButtonAudioPlayer, (ControlAudioPlayer))
};

class ToggleAudioPlayer : public ControlAudioPlayer {
  public:
    void Started() override;

    DESCRIBE(ToggleAudioPlayer, (ControlAudioPlayer))
};

// Plays a timed list of events on its object at each activation, and stops them when it is disabled.
class PostEventSoundInObject : public Engine::Component {
  public:
    struct Element {
        std::string eventName;
        float delayTime = 0;   // seconds after the activation
        float fadeoutTime = 0; // seconds
        std::uint32_t playingID = 0;

        DESCRIBE(Element, (), eventName, delayTime, fadeoutTime)
    };

    std::vector<Element> datas;
    std::string playEventWhenDiable; // plays to its end, without a place in the world

    void StopAll();
    void PlayDiableEvents();

    void Enabled() override;
    void Disabled() override;

  private:
    Engine::Routine EnumPostEvent();

    Engine::RoutineHandle playing;

    DESCRIBE(PostEventSoundInObject, (Engine::Component), datas, playEventWhenDiable, StopAll, PlayDiableEvents)
};
} // namespace Game

// Methods for the authored calls of tweens and animations.
class DotweenEventFunction : public Engine::Component {
  public:
    // An index names the event of that place or, beyond the events, the sound id of that place.
    std::vector<std::string> audioEvents;
    std::vector<int> audioKeys;

    void PlaySound(int idx, const Engine::Ref<Engine::SceneObject>& owner) const;
    void SetButtonInteractable(bool value) const;
    void ButtonInteractableTrue() const;
    void ButtonInteractableFalse() const;

  private:
    template <int index>
    void PlayAnywhere() const {
        PlaySound(index, nullptr);
    }

    template <int index>
    void PlayHere() const {
        PlaySound(index, Object());
    }

    DESCRIBE_CLASS(DotweenEventFunction, (Engine::Component)) {
        MEMBERS(DotweenEventFunction, audioEvents, audioKeys, PlaySound, SetButtonInteractable, ButtonInteractableTrue,
                ButtonInteractableFalse)
        d.Member("PlaySound0", &DotweenEventFunction::PlayAnywhere<0>);
        d.Member("PlaySound1", &DotweenEventFunction::PlayAnywhere<1>);
        d.Member("PlaySound2", &DotweenEventFunction::PlayAnywhere<2>);
        d.Member("PlaySound0_Multiple", &DotweenEventFunction::PlayHere<0>);
        d.Member("PlaySound1_Multiple", &DotweenEventFunction::PlayHere<1>);
        d.Member("PlaySound2_Multiple", &DotweenEventFunction::PlayHere<2>);
    }
};
