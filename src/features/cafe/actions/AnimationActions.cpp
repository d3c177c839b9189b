// Animations, expressions and turns on the spot, and the girls' training.
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "features/cafe/ai/NCafeGuest.h"
#include "features/cafe/characters/NCafeGirl.h"
#include "features/cafe/data/NCafeDataController.h"
#include "features/cafe/frame/NCafeManager.h"
#include "features/cafe/items/NCafeItem.h"
#include "features/cafe/items/NCafePoolController.h"
#include "features/cafe/pets/NCafePet.h"
#include "features/cafe/settings/NCafeSettingsController.h"
#include "features/cafe/train/TrainControllers.h"
#include "features/cafe/utils/NCafeUtilsController.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/config/records/Features.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
constexpr float MaxWaitSeconds = 10; // for an animation

// States end differently for those who sit on the floor, or serve somebody there.
std::string WithSeat(const Ref<NCafeAiChar>& actor, std::string state) {
    // An actor who is neither guest nor girl keeps the bare name.
    if (const auto guest = actor.As<NCafeGuest>()) return state + NCafeManager::Utils->GetGuestSeatType(guest);
    if (const auto girl = actor.As<NCafeGirl>()) return state + NCafeManager::Utils->GetGirlUpCoffeeType(girl);
    return state;
}
} // namespace

// Starts a state on the actor's animator, at once or after a delay. Without isAnimCompleteFinish
// it finishes while being entered; otherwise OnUpdate() watches the animator until the state has
// been seen and is over, or until the time to wait is used up.
class NCafeFSMS_PlayAnim : public NCafeFSMS_Base {
  public:
    Bindable<std::string> AnimationName;
    Bindable<bool> CheckSeatType = false; // the state's name ends in "_floor" where he sits there
    Bindable<bool> IsImediately = false;
    Bindable<float> CrossFadeTime = 0.3f;        // a share of the state that is left
    Bindable<float> DelayTimePlay = 0.0f;        // seconds
    Bindable<bool> isAnimCompleteFinish = false; // finishes when it has been played, and not at once
    MachineEvent finishEvent;

    void OnUpdate() override {
        if (!isPlaying) return;
        const auto& animator = Character->Anim();
        // Without an animator nothing ever counts as seen, so only the time limit can end the
        // wait.
        const StateInfo state = animator ? animator->Current() : StateInfo();
        const bool isCurrent = animator && state.Is(animName);
        // wasSeen is the value from before this frame, while isAnimPlaying stays true from the
        // first sighting on. So the frame that first shows the state isn't yet judged by its
        // share.
        const bool wasSeen = std::exchange(isAnimPlaying, isAnimPlaying || isCurrent);
        untilGivenUp -= Time::Delta();
        // Once seen, the state is over when another one is current or its share reaches 1. Before
        // that only the limit counts: with a delay of 2 seconds, untilGivenUp starts at 12 and the
        // wait ends after 12 seconds.
        if (wasSeen ? !isCurrent || state.share >= 1 : untilGivenUp <= 0) End();
    }

    DESCRIBE(NCafeFSMS_PlayAnim, (NCafeFSMS_Base), AnimationName, CheckSeatType, IsImediately, CrossFadeTime,
             DelayTimePlay, isAnimCompleteFinish, finishEvent)

  protected:
    void Enter() override {
        // The flags are set anew on each entry, since an earlier run may have left isAnimPlaying
        // true.
        isAnimPlaying = false;
        isPlaying = isAnimCompleteFinish.Get();
        // The delay is added because the animation can't be seen before it has passed.
        untilGivenUp = DelayTimePlay.Get() + MaxWaitSeconds;
        PlayAnimation(AnimationName.Get());
        if (!isPlaying) End();
    }

    // After the delay, whatever the actor does by then.
    void PlayAnimation(const std::string& name) {
        animName = CheckSeatType.Get() ? WithSeat(Character, name) : name;
        // Holds copies and not `this`: the timer may fire when this state has long finished or its
        // bound values have changed.
        const auto play = [actor = Character, state = animName, isJump = IsImediately.Get(),
                           fade = CrossFadeTime.Get()] {
            actor->AnimatorDo([&](Animator& animator) {
                if (isJump)
                    animator.Play(state, Animator::AnyLayer, /*start=*/0);
                else
                    animator.Fade(state, fade);
            });
        };
        // Leaving the state doesn't delete this timer; its number isn't kept.
        Timer::Add(DelayTimePlay.Get(), {Character, play});
    }

  private:
    void End() {
        // Cleared before Finish() and Send(), so that it can't overwrite what a new entry set off
        // by them would put here, and OnUpdate() doesn't end the state a second time.
        isPlaying = false;
        Finish();
        Send(finishEvent);
    }

    std::string animName;       // with the ending
    bool isPlaying = false;     // its end is awaited
    bool isAnimPlaying = false; // it has been seen
    float untilGivenUp = 0;     // seconds; his animator may not have it
};

// Mixes others into an animation, now and then.
class NCafeFSMS_PlayAnimTrain final : public NCafeFSMS_PlayAnim {
  public:
    struct InsertAnimationInfo {
        std::string AnimationName;
        int Probability = 0; // its weight
        float PlayTime = 0;  // seconds until the first animation goes on

        DESCRIBE(InsertAnimationInfo, (), AnimationName, Probability, PlayTime)
    };

    float Intervaltime = 0; // seconds; 0 for never
    std::vector<InsertAnimationInfo> Animations;

    // The 0 left in TimeID does more than forget the timer: a pending return to the first
    // animation checks it and then does nothing.
    void OnExit() override { Timer::Delete(std::exchange(TimeID, 0)); }

    DESCRIBE(NCafeFSMS_PlayAnimTrain, (NCafeFSMS_PlayAnim), Intervaltime, Animations)

  private:
    void Enter() override {
        // The base starts the main animation; the timer below only adds the interruptions.
        NCafeFSMS_PlayAnim::Enter();
        if (Intervaltime > 0)
            TimeID = Timer::Add(Intervaltime, Intervaltime, {this, &NCafeFSMS_PlayAnimTrain::RandomPlayAnimation});
    }

    // Draws one of Animations, plays it, and brings the main animation back after PlayTime. Both
    // starts go through PlayAnimation() and so wait for DelayTimePlay: with a delay of 1 and a
    // PlayTime of 5, the insert starts after 1 second and the main one after 6, which still leaves
    // it 5 seconds.
    void RandomPlayAnimation() {
        std::vector<int> weights;
        // Kept in the order of Animations, as the drawn number is used as an index into it.
        for (const auto& one : Animations) weights.push_back(one.Probability);
        const int drawn = NCafeUtilsController::DrawByWeight(weights);
        // A negative number means that nothing was drawn, so this turn is left out.
        if (drawn < 0 || !Character) return;
        const InsertAnimationInfo& insert = Animations[static_cast<std::size_t>(drawn)];
        PlayAnimation(insert.AnimationName);
        Timer::Add(insert.PlayTime, {this, [this] {
                                         // TimeID is 0 once the state has been left; without this
                                         // check the old animation would break into whatever the
                                         // actor does next.
                                         if (Character && TimeID != 0) PlayAnimation(AnimationName.Get());
                                     }});
    }

    std::uint32_t TimeID = 0;
};

// Finishes when an animation has come so far.
class NCafeFSMS_WaitAnim final : public NCafeFSMS_Timed {
  public:
    Bindable<std::string> Anim;
    Bindable<float> Time = 0.95f; // its share
    Bindable<bool> CheckSeatType = false;

    // Looks at the animator each frame and finishes when the awaited state is current and far
    // enough along. With 0.95, an animation of 2 seconds is enough after about 1.9. The base's
    // update runs first and keeps the limit that Begin() gives.
    void OnUpdate() override {
        NCafeFSMS_Timed::OnUpdate();
        const auto& animator = Character->Anim();
        // There is nothing to compare without an animator, so the wait is left to the limit.
        if (!animator) return;
        const std::string name = Anim.Get();
        const StateInfo state = animator->Current();
        if (state.Is(CheckSeatType.Get() ? WithSeat(Character, name) : name) && state.share >= Time.Get()) Finish();
    }

    DESCRIBE(NCafeFSMS_WaitAnim, (NCafeFSMS_Timed), Anim, Time, CheckSeatType)

  private:
    float Begin() override { return MaxWaitSeconds; }
};

// Animates the furniture that he uses, and shows or hides parts of it.
class NCafeFSMS_InteractiveObjPlayAnim final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> animName = std::string();
    Bindable<float> DelayTimePlay = 0.0f; // seconds
    std::vector<Bindable<std::string>> needActiveNames;
    Bindable<bool> isActive;

    DESCRIBE(NCafeFSMS_InteractiveObjPlayAnim, (NCafeFSMS_Instant), animName, DelayTimePlay, needActiveNames, isActive)

  private:
    // Shows or hides the named parts at once and delays only the animation. An actor who uses no
    // item, or whose item has no object, is passed over without a message.
    void Run() override {
        const auto& item = Character->InteractiveItem;
        const auto object = item && item->Pool ? item->Pool->Obj : Ref<SceneObject>();
        if (!object) return;
        // Gathered before the delay, so each one is checked again when the timer fires: it may be
        // gone by then.
        const auto animators = object->AllBelow<Animator>();
        for (const auto& name : needActiveNames)
            if (const auto part = Utils::SearchHierarchyForBone(object, name.Get())) part->SetActive(isActive.Get());
        Timer::Add(DelayTimePlay.Get(), {object, [animators, state = animName.Get()] {
                                             for (const auto& animator : animators)
                                                 if (animator) animator->Fade(state, 0);
                                         }});
    }
};

// Gives a girl's face another look for a while.
class NCafeFSMS_PlayerExpression final : public NCafeFSMS_Instant {
  public:
    int EyeID = 0;
    int MouthID = 0;
    float DelayTime = 0; // seconds
    float ContinuedTime = 0;
    bool Is_Debug_Print = false;

    DESCRIBE(NCafeFSMS_PlayerExpression, (NCafeFSMS_Instant), EyeID, MouthID, DelayTime, ContinuedTime, Is_Debug_Print)

  private:
    // Adds a look to the girl's face, switches to it after DelayTime and takes it away again
    // later. For an actor who isn't a girl, or has no PlayerExpression, nothing happens.
    void Run() override {
        const auto face = As<NCafeGirl>() ? Object()->Get<PlayerExpression>() : Ref<PlayerExpression>();
        if (!face) return;
        // Only a hint in the log; the look is added all the same.
        if (DelayTime < 0 || ContinuedTime <= 0) Logger::Debug("Lattice：NCafeFSMS_PlayerExpression 参数可能不规范");

        const auto look = NewOneExpression(face->GetNewExpressionID());
        face->AddOneExpression(look);
        // The timers share ownership of the look and copy the settings, so they don't need this
        // state any more.
        Timer::Add(DelayTime, {face, [face, look, seconds = ContinuedTime, tells = Is_Debug_Print] {
                                   if (tells) MessageBox::Simple("表情ID：" + std::to_string(look->Id));
                                   face->ConditionChangeExpression(look->Type, seconds);
                               }});
        // One second longer than the look lasts, so that it isn't deleted while shown: with a
        // delay of 1 and 3 seconds of showing, it starts at 1, ends at 4 and is deleted at 5.
        Timer::Add(DelayTime + ContinuedTime + 1, {face, [face, look] { face->DeleteOneExpression(look); }});
    }

    std::shared_ptr<ItemExpressionInfo> NewOneExpression(int id) const {
        auto look = std::make_shared<ItemExpressionInfo>();
        // Id and Type are the same new number; Run() later asks for the look by its Type.
        look->Id = look->Type = id;
        look->ActionFrame = 1;
        look->IsCover = true;
        look->continueTime = {-1};
        look->FaceId1 = EyeID;
        look->MouthId1 = MouthID;
        // Only the first face and mouth get time; the second and third get 0 below.
        look->faceTime1 = look->mouthTime1 = {ContinuedTime};
        look->faceTime2 = look->faceTime3 = look->mouthTime2 = look->mouthTime3 = {0};
        return look;
    }
};

// Turns a girl to the wall that she cleans, until an event comes.
class NCafeFSMS_GirlFaceToWall final : public NCafeFSMS_Base {
  public:
    float Speed = 10;

    // Goes a share of the remaining angle each frame, fast at first and then ever slower. At 50
    // frames a second, a Speed of 10 gives 10 * 0.02 = 0.2 of it. Nothing here calls Finish(), so
    // the turning goes on until the state is left.
    void OnUpdate() override { Object()->SetRotation(Slerp(Object()->Rotation(), target, Speed * Time::Delta())); }

    DESCRIBE(NCafeFSMS_GirlFaceToWall, (NCafeFSMS_Base), Speed)

  private:
    void Enter() override {
        Vec3 angles = Object()->Angles();
        // Only the turn about the upright axis is replaced; the other two angles stay. Wall 1
        // gives -90 degrees and wall 2 gives -180.
        angles.y = static_cast<float>(-90 * Character->GetCleanWallIndex());
        target = Rotation::FromAngles(angles);
    }

    Rotation target;
};

// Goes round a point, until an event comes.
class NCafeFSMS_MoveRotateAround final : public NCafeFSMS_Base {
  public:
    Bindable<std::string> PointName;
    Bindable<bool> UseTrainPoint = true; // round a girl's training place instead
    Bindable<float> AngleSpeed = 72.0f;  // degrees a second

    // Moves the actor along a circle about the center and keeps the face in the direction of
    // travel. 72 degrees a second make a full round in 5 seconds, and a negative speed goes the
    // other way round.
    void OnUpdate() override {
        if (!center) {
            Finish(); // it has been taken away
            return;
        }
        const float speed = AngleSpeed.Get();
        Object()->TurnAround(center->Position(), Vec3::Up, speed * Time::Delta());
        // Taken after the move, so that the facing fits the new place and not the last one.
        const Vec3 outwards = Object()->Position() - center->Position();
        // A quarter turn makes the outward direction one along the circle. For a negative speed it
        // is reversed first, or the actor would go backwards.
        Object()->SetForward(Rotation::About(Vec3::Up, 90) * (speed < 0 ? -outwards : outwards));
    }

    DESCRIBE(NCafeFSMS_MoveRotateAround, (NCafeFSMS_Base), PointName, UseTrainPoint, AngleSpeed)

  private:
    void Enter() override {
        // Cleared first, so that a failed search can't leave the center of an earlier run in use.
        center = nullptr;
        if (UseTrainPoint.Get()) {
            const auto girl = As<NCafeGirl>();
            const auto start = girl ? girl->GetTrainStartPoint() : Ref<SceneObject>();
            // The center is the parent of the start point; the point itself lies on the way round.
            if (start) center = start->Parent();
            if (!center) Logger::Error("[NCafeFSMS_MoveRotateAround] 场景中查找不到特训点");
        } else {
            center = NCafeManager::Settings->ScenePoint(PointName.Get(), /*flag=*/1);
            if (!center) Logger::Error("[NCafeFSMS_MoveRotateAround] 场景中查找不到目标, name={0}", PointName.Get());
        }
        if (!center) Finish();
    }

    Ref<SceneObject> center;
};

// Turns a girl as her training wants it.
class NCafeFSMS_TrainSetSmoothLookTarget final : public NCafeFSMS_Base {
  public:
    float RorateSpeed = 10;

    // Takes over the target's rotation; where the target stands doesn't matter. At 50 frames a
    // second and a speed of 10, a fifth of the angle goes each frame: 90 degrees become 72, then
    // 57.6, and after about 20 frames 1 is left.
    void OnUpdate() override {
        if (!target) {
            Finish();
            return;
        }
        constexpr float Close = 1; // degrees
        Object()->SetRotation(Slerp(Object()->Rotation(), target->Rotation(), RorateSpeed * Time::Delta()));
        // The steps shrink with the angle, so waiting for an exact match could take very long.
        if (Angle(Object()->Rotation(), target->Rotation()) <= Close) Finish();
    }

    DESCRIBE(NCafeFSMS_TrainSetSmoothLookTarget, (NCafeFSMS_Base), RorateSpeed)

  private:
    void Enter() override {
        const auto girl = As<NCafeGirl>();
        const auto start = girl ? girl->GetTrainStartPoint() : Ref<SceneObject>();
        // Without a girl, a start point or this child the target stays empty, and the first
        // OnUpdate() finishes the state.
        target = start ? start->Child("P2") : Ref<SceneObject>();
    }

    Ref<SceneObject> target;
};

// None is what a new AnimData starts with, and SetOn() sets nothing for it.
DEFINE_ENUM(AnimDataType, int, None, INT, BOOL, FLOAT)

// A parameter of an animator.
struct AnimData {
    std::string identify;
    AnimDataType type = AnimDataType::None;
    float value = 0;

    // One float carries the value for all three types. As a BOOL anything but 0 is true, even 0.5;
    // as an INT it goes through Cut() first.
    void SetOn(Animator& animator) const {
        if (type == AnimDataType::INT) animator.SetInt(identify, Cut(value));
        if (type == AnimDataType::BOOL) animator.SetBool(identify, value != 0);
        if (type == AnimDataType::FLOAT) animator.SetFloat(identify, value);
    }

    DESCRIBE(AnimData, (), identify, type, value)
};

// Sets parameters of the actor's animator and, if asked, the weight of one layer.
class NCafeFSMS_SetAnimParm final : public NCafeFSMS_Instant {
  public:
    std::vector<AnimData> parms;
    int layer = 0; // above 0: gets the weight
    float weight = 0;

    DESCRIBE(NCafeFSMS_SetAnimParm, (NCafeFSMS_Instant), parms, layer, weight)

  private:
    void Run() override {
        Character->AnimatorDo([this](Animator& animator) {
            // Layer 0 means that no weight is wanted, and a number past the last layer is ignored:
            // an animator with 2 layers takes only layer 1 here.
            if (layer > 0 && layer < animator.LayerCount()) animator.SetLayerWeight(layer, weight);
            for (const AnimData& data : parms) data.SetOn(animator);
        });
    }
};

// Starts an animation and stays for a fixed time, without looking at how far the animation has
// come.
class NCafeFSMS_PlayAnimByTime final : public NCafeFSMS_Timed {
  public:
    std::string AnimationName;
    float PlayTime = 6; // seconds

    DESCRIBE(NCafeFSMS_PlayAnimByTime, (NCafeFSMS_Timed), AnimationName, PlayTime)

  private:
    // Does the work of entering, and its result is the number of seconds to stay.
    float Begin() override {
        Character->AnimatorDo([this](Animator& animator) { animator.Fade(AnimationName, 0); });
        return PlayTime;
    }
};

// Like NCafeFSMS_PlayAnimByTime, but the time to stay is drawn between MinTime and MaxTime on each
// entry.
class NCafeFSMS_PlayAnimByRandomTime final : public NCafeFSMS_Timed {
  public:
    std::string AnimationName;
    float MinTime = 0; // seconds
    float MaxTime = 0;

    DESCRIBE(NCafeFSMS_PlayAnimByRandomTime, (NCafeFSMS_Timed), AnimationName, MinTime, MaxTime)

  private:
    float Begin() override {
        // Without an animator nothing is played, but the drawn time is still waited for.
        if (const auto& animator = Character->Anim()) animator->Fade(AnimationName, 0);
        return Random::Float(MinTime, MaxTime);
    }
};

// Animates the furniture of a girl's event.
class NCafeFSMS_PlayItemAnim final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> name;

    DESCRIBE(NCafeFSMS_PlayItemAnim, (NCafeFSMS_Instant), name)

  private:
    // Finds the item by the id that the girl keeps for her event. An actor who isn't a girl does
    // nothing.
    void Run() override {
        const auto girl = As<NCafeGirl>();
        if (!girl) return;
        const auto item = NCafeManager::Data->GetItem(girl->ItemEventGuid);
        // The last line of this method goes through item, Pool and Obj without checks of its own,
        // so it must stay behind this one.
        if (!NCafeManager::Utils->IsInSceneAndActive(item)) {
            const bool isHidden = NCafeManager::Utils->IsYulanMode(); // a previewed theme stands in its place
            if (!isHidden) Logger::Error("播放物件动画时，未找到物件");
            return;
        }
        if (const auto animator = item->Pool->Obj->Get<Animator>()) animator->Fade(name.Get(), 0);
    }
};

// The ball game.

class NCafeFSMS_JIPPAnimCulling final : public NCafeFSMS_Instant {
  public:
    // The mode stays on the animator afterwards; nothing in this class puts the former one back.
    Bindable<CullingMode> cullMode = CullingMode::AlwaysAnimate;

    DESCRIBE(NCafeFSMS_JIPPAnimCulling, (NCafeFSMS_Instant), cullMode)

  private:
    void Run() override {
        Character->AnimatorDo([this](Animator& animator) { animator.cullingMode = cullMode.Get(); });
    }
};

// The base of those that do nothing for who doesn't play.
class NCafeFSMS_JIPP : public NCafeFSMS_Instant {
  protected:
    // Called only for a girl who has a game, so neither argument needs a check for null in the
    // derived classes.
    virtual void Play(TrainJiPPController& game, const Ref<NCafeGirl>& girl) = 0;

  private:
    // Final, so that a derived class can't go round the two checks; it overrides Play() instead.
    void Run() final {
        const auto girl = As<NCafeGirl>();
        const auto game = girl ? girl->TryGetJipp() : Ref<TrainJiPPController>();
        if (game) Play(*game, girl);
    }

    DESCRIBE_CLASS(NCafeFSMS_JIPP, (NCafeFSMS_Instant)) {}
};

// Joins the girl to the game that she already refers to.
class NCafeFSMS_JIPPStart final : public NCafeFSMS_JIPP {
    void Play(TrainJiPPController& game, const Ref<NCafeGirl>& girl) override { game.AddGirls(girl); }

    DESCRIBE_CLASS(NCafeFSMS_JIPPStart, (NCafeFSMS_JIPP)) {}
};

// Hands the girl over too, so that the game knows whose round it is.
class NCafeFSMS_JIPPNewRound final : public NCafeFSMS_JIPP {
    void Play(TrainJiPPController& game, const Ref<NCafeGirl>& girl) override { game.NewRound(girl); }

    DESCRIBE_CLASS(NCafeFSMS_JIPPNewRound, (NCafeFSMS_JIPP)) {}
};

// Animates the machine that plays against her.
class NCafeFSMS_JIPPCallJiWaAnim final : public NCafeFSMS_JIPP {
  public:
    Bindable<std::string> AnimName;

    DESCRIBE(NCafeFSMS_JIPPCallJiWaAnim, (NCafeFSMS_JIPP), AnimName)

  private:
    // Does nothing when she has no partner or the partner has no animator. Starting at 0 plays the
    // animation from its beginning.
    void Play(TrainJiPPController& game, const Ref<NCafeGirl>& girl) override {
        const auto partner = game.GetPairJiWa(girl);
        const auto animator = partner ? partner->Get<Animator>() : Ref<Animator>();
        if (animator) animator->Play(AnimName.Get(), Animator::AnyLayer, /*start=*/0);
    }
};

// Starts any other training.
class NCafeFSMS_TrainRelativeStart final : public NCafeFSMS_Instant {
  public:
    Bindable<std::string> animName;

    DESCRIBE(NCafeFSMS_TrainRelativeStart, (NCafeFSMS_Instant), animName)

  private:
    // Asks the girl for her own training, so the same state serves different ones. Without a girl
    // or a training nothing starts.
    void Run() override {
        const auto girl = As<NCafeGirl>();
        const auto training = girl ? girl->GetTrainController() : Ref<TrainBaseController>();
        if (training) training->StartTrain(girl, animName.Get());
    }
};

// Besides the states, the list names the shared base NCafeFSMS_JIPP and the structs AnimData and
// InsertAnimationInfo, which are held in described fields. A new described type belongs here too.
REGISTER(NCafeFSMS_PlayAnim, NCafeFSMS_PlayAnimTrain, NCafeFSMS_PlayAnimTrain::InsertAnimationInfo, NCafeFSMS_WaitAnim,
         NCafeFSMS_InteractiveObjPlayAnim, NCafeFSMS_PlayerExpression, NCafeFSMS_GirlFaceToWall,
         NCafeFSMS_MoveRotateAround, NCafeFSMS_TrainSetSmoothLookTarget, AnimData, NCafeFSMS_SetAnimParm,
         NCafeFSMS_PlayAnimByTime, NCafeFSMS_PlayAnimByRandomTime, NCafeFSMS_PlayItemAnim, NCafeFSMS_JIPPAnimCulling,
         NCafeFSMS_JIPP, NCafeFSMS_JIPPStart, NCafeFSMS_JIPPNewRound, NCafeFSMS_JIPPCallJiWaAnim,
         NCafeFSMS_TrainRelativeStart)
