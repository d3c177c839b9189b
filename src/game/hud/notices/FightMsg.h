#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Image;
class UiText;
} // namespace Engine

namespace Game {
class UIScanlineImage;

// A portrait and a line of text that come in like a phone call and stay for a time.
class FightDialogue : public Engine::Component {
  public:
    void Created() override { FindParts(); }

    void Destroyed() override { HangUp(); }

    DESCRIBE(FightDialogue, (Engine::Component))

  protected:
    // Shows a line in place of the present one. An empty `picture` keeps the portrait.
    void Say(const std::string& text, const std::string& picture, bool isDisturbed);
    void Schedule(float seconds, const Engine::Callback<void()>& then);
    void CancelTimer();
    void StopSound();

    // Cancels the timer and stops the sound.
    void HangUp();

    Engine::Ref<Engine::Image> imgIcon;
    Engine::Ref<Engine::UiText> txtStr;
    Engine::Ref<UIScanlineImage> dianbo; // disturbs the portrait; may be null

  private:
    void FindParts();

    std::uint32_t timerId = 0;
    std::uint64_t soundId = 0;
};

// One message of a girl, from "GirlMsg.txt".
class FightMsg : public FightDialogue {
  public:
    void ShowMsg(const std::string& key, float time);

    void Delete() { HangUp(); }

    void Disabled() override;

    DESCRIBE(FightMsg, (FightDialogue), ShowMsg, Delete)

  private:
    void Hide();
};
} // namespace Game
