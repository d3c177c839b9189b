// The level actions that play an animation or a sound.
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/fight/script/Game_Base.h"

using namespace Engine;
using namespace Game;

// Plays a state of an object's animator. With a `finishEvent` it waits for the state's end.
class Game_PlayAnimator final : public Game_Base {
  public:
    ObjectParameter gameObject; // the machine's own unless set
    Bindable<std::string> animStateName;
    MachineEvent finishEvent;
    bool stopOnExit = false; // freezes the pose when the state is left

    void OnEnter() override {
        bPlaySuccess = false;
        const auto target = animStateName.Get().empty() ? nullptr : ObjectOr(gameObject);
        animator = target ? FindAnimator(*target) : nullptr;
        if (target && !animator) Logger::Warn("Missing animation component!");

        if (animator) {
            animator->SetSpeed(1);
            animator->Play(animStateName.Get());
        }
        if (!animator || !finishEvent) FinishAction();
    }

    void OnUpdate() override {
        if (animator && !IsOver()) return;
        FinishAction();
        Send(finishEvent);
    }

    void OnExit() override {
        if (stopOnExit && animator) animator->SetSpeed(0);
    }

    DESCRIBE(Game_PlayAnimator, (Game_Base), gameObject, animStateName, finishEvent, stopOnExit)

  private:
    static constexpr float EndShare = 0.95f;

    static Ref<Animator> FindAnimator(const SceneObject& target) {
        if (const auto own = target.Get<Animator>()) return own;
        for (const auto& child : target.Children())
            if (const auto found = child->Get<Animator>()) return found;
        return target.Below<Animator>();
    }

    bool IsOver() {
        const std::string name = animStateName.Get();
        if (!animator->HasState(0, StateKey(name).hash)) {
            Logger::Error("{0}: {1} has no state \"{2}\".", Describe(), animator, name);
            return true;
        }

        const StateInfo playing = animator->Current();
        if (!playing.Is(name)) return bPlaySuccess;
        bPlaySuccess = true;
        return playing.share > EndShare;
    }

    Ref<Animator> animator;
    bool bPlaySuccess = false; // the state has been seen playing
};

// Plays a sound. With a `delayTime` it waits so long, and stops the sound when the state is left.
class Game_PlaySound final : public Game_Base {
  public:
    ObjectParameter target;
    int SoundID = 0;
    std::string WwiseEventName; // goes before the id
    float delayTime = 0;

    void OnEnter() override {
        Game_Base::OnEnter();
        elapesExitTime = 0;
        if (WwiseEventName.empty())
            audioID = Audio::PlaySound(SoundID, target.Get());
        else
            playingId = SoundManager::PostEvent(WwiseEventName, target.Get());
        if (delayTime <= 0) FinishAction();
    }

    void OnUpdate() override {
        elapesExitTime += Time::Delta();
        if (elapesExitTime >= delayTime) FinishAction();
    }

    void OnExit() override {
        if (elapesExitTime <= 0) return;
        if (playingId != 0) SoundManager::StopPlayingID(std::exchange(playingId, 0));
        if (audioID != 0) Audio::StopSound(std::exchange(audioID, 0));
    }

    DESCRIBE(Game_PlaySound, (Game_Base), target, SoundID, WwiseEventName, delayTime)

  private:
    Audio::PlayingId audioID = 0;
    std::uint32_t playingId = 0;
    float elapesExitTime = 0;
};

REGISTER(Game_PlayAnimator, Game_PlaySound)
