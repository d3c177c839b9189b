/*
 * Plays a small model frame by frame and checks which events fire, and what effects, messages and
 * scripts do as a result. MakeModel has to come first in a test, as it writes the files, starts
 * the services and creates the model and its handler. Timing tests then add Mark events, which
 * collect their letters in `fired`; effect tests go through PlayEffect and look at `effects`,
 * which grows with each spawn from the pool.
 */
#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/effects/EffectPool.h"
#include "game/effects/events/AnimatorEventData.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorEvents.h"
#include "game/effects/events/AnimatorsSender.h"
#include "game/ui/widgets/Panels.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// Appends its letter to a string.
struct Mark : AnimatorEventBase {
    void OnFire(AnimatorEventHandler&, int, int, float) override { *fired += name; }

    // Must be set before the event fires; AddMark points it at the fixture's string.
    std::string* fired = nullptr;
};

// A model with the states "rest", "once" and "round" (which loops), each one second long.
class AnimatorEventHandlerTest : public Testing::GameTest {
  protected:
    // The argument is a run of JSON objects separated by commas; an empty one gives the state an
    // empty list.
    void MakeModel(const std::string& eventsOfOnce = "") {
        // "rest" plays the looping clip but has no events, so tests can wait there.
        AddFile("Resources/Animators/Toy.controller", R"({
          "clips": [{"name": "once", "length": 1}, {"name": "round", "length": 1, "loop": true}],
          "layers": [{"name": "Base Layer", "start": "rest", "states": [
            {"name": "rest", "clip": "round"}, {"name": "once", "clip": "once"}, {"name": "round", "clip": "round"}]}]})");
        AddFile("Resources/Prefabs/Toy.prefab", R"({
          "components": [{"type": "Animator", "controller": "Animators/Toy"}, {"type": "AnimatorEventHandler"}],
          "children": [{"name": "FX_hand", "position": [0, 1, 0]}]})");
        AddFile("Resources/Prefabs/Particle/Glow.prefab", R"({"components": [{"type": "ParticleSystem"}]})");
        // The file bears the controller's name, by which the handler looks for its data.
        AddFile("Setting/AnimatorEvent/Toy.json", R"({"Base Layer.once": [)" + eventsOfOnce + "]}");
        StartServices();
        Game::AssetCache::Init();
        // Records spawns, not objects: one that is taken from the pool twice stands in the list
        // twice.
        Game::EffectPool::EventEffectPoolSpawn.Add(
            [this](const std::string&, const Ref<SceneObject>& effect) { effects.push_back(effect); });

        model = Game::Panels::Instantiate("Toy.prefab");
        handler = model->Get<AnimatorEventHandler>();
        // Lets the handler's Started run before a test plays anything.
        StepFrames();
    }

    // The model's state "once" begins with an effect at its hand that has these further fields.
    void PlayEffect(const std::string& fields) {
        MakeModel(R"({"type": "Effect", "prefabFilePath": "Particle/Glow", "bornSlotName": "FX_hand", )" + fields +
                  "}");
        Play("once");
        StepFrames(2);
        // A failure here ends this helper, not the test that called it.
        ASSERT_THAT(effects, testing::SizeIs(1));
    }

    // The reference stays valid while the handler's data holds the event. Marks due in the same
    // frame fire in the order in which they were added.
    Mark& AddMark(const std::string& state, char letter, float time) {
        const auto mark = std::make_shared<Mark>();
        mark->name = letter;
        mark->fired = &fired;
        mark->SetNormalizedTime(time);
        handler->animatorEventData()->AddEvent(Animation::Hash("Base Layer." + state), mark);
        return *mark;
    }

    void Play(std::string_view state) { model->Get<Animator>()->Play(state, 0, 0); }

    Ref<SceneObject> model;
    Ref<AnimatorEventHandler> handler;
    std::string fired;
    std::vector<Ref<SceneObject>> effects;
};

TEST_F(AnimatorEventHandlerTest, EachEventFiresOnceInAPass) {
    MakeModel();
    AddMark("once", 'a', 0);
    AddMark("once", 'b', 0.5f);
    AddMark("once", 'c', 1);
    // The model has one layer, so an event on layer 1 stays silent.
    AddMark("once", 'x', 0.5f).layer = 1;

    Play("once");
    StepSeconds(0.4);
    EXPECT_EQ(fired, "a");
    // The state is now far past its end, but without a loop it has a single pass, so nothing fires
    // twice. The event at 1 still belongs to that pass.
    StepSeconds(2);
    EXPECT_EQ(fired, "abc");

    Play("once");
    StepSeconds(0.6);
    EXPECT_EQ(fired, "abcab") << "entering the state again starts a new pass";
}

TEST_F(AnimatorEventHandlerTest, ALoopLosesNoEventAtAnyFrameRate) {
    MakeModel();
    AddMark("round", 'a', 0.05f);
    AddMark("round", 'b', 0.95f);

    // In 3.5 s, 'a' is due at 0.05, 1.05, 2.05 and 3.05, and 'b' at 0.95, 1.95 and 2.95. With the
    // longest frames, both fall between two updates and have to be caught up.
    for (const double frameSeconds : {0.01, 0.1, 0.25}) {
        Play("round");
        StepSeconds(3.5, frameSeconds);
        EXPECT_EQ(std::ranges::count(fired, 'a'), 4) << frameSeconds;
        EXPECT_EQ(std::ranges::count(fired, 'b'), 3) << frameSeconds;

        // Leaves the loop so that the next round enters it afresh, and drops whatever fired on the
        // way.
        Play("rest");
        StepFrames(2);
        fired.clear();
    }
}

TEST_F(AnimatorEventHandlerTest, LeavingAStateFiresOnlyWhatIsAskedFor) {
    MakeModel();
    AddMark("once", 'a', 0.8f);
    AddMark("once", 'b', 0.9f).SetTriggeredBeforeChangeState(true);
    // Leaves "once" near 0.5, before either mark is due, and returns what fired while emptying the
    // string for the next call.
    const auto firedOnLeaving = [this] {
        Play("once");
        StepSeconds(0.5);
        Play("rest");
        StepFrames(2);
        return std::exchange(fired, "");
    };

    handler->IsUpdateEventInStateEndFrame = true;
    // The mark at 0.9 asks to fire before a change and so is measured against the end of the
    // state; the one at 0.8 is measured against about 0.5.
    EXPECT_EQ(firedOnLeaving(), "b");
    handler->IsExcuteAllEventInChangeState = true;
    EXPECT_EQ(firedOnLeaving(), "ab");
}

TEST_F(AnimatorEventHandlerTest, NothingFiresWhileTheGameIsPaused) {
    MakeModel();
    AddMark("once", 'a', 0);
    Time::SetScale(0);
    Play("once");
    StepFrames(3);
    EXPECT_EQ(fired, "");

    // The paused updates did not note the new state, so the first running frame still sees it as
    // entered and fires the event at 0.
    Time::SetScale(1);
    StepFrames(2);
    EXPECT_EQ(fired, "a");
}

TEST_F(AnimatorEventHandlerTest, AnEffectFollowsItsSlotButForLockedAxesUntilItsTimeIsUp) {
    PlayEffect(R"("offsetPositionZ": 2, "isLockedPositionY": true, "duration": 0.5, "destroyDelay": 0.5)");
    // The slot moves to (5, 4, 0). The effect follows in x and keeps its offset of 2 in z, while
    // its locked y stays at 1, where the slot was at the start.
    model->SetPosition({5, 3, 0});
    StepFrames();
    EXPECT_THAT(effects[0]->Position(), IsNear({5, 1, 2}));

    // Beyond the duration of 0.5 s the effect is hidden; the next 0.6 s also cover the delay after
    // which it can be reused.
    StepSeconds(0.6);
    EXPECT_FALSE(effects[0]->IsActive());

    StepSeconds(0.6);
    Play("once");
    StepFrames(2);
    EXPECT_THAT(effects, testing::ElementsAre(effects[0], effects[0])) << "it has gone back to the pool";
    EXPECT_TRUE(effects[0]->IsActive());
}

TEST_F(AnimatorEventHandlerTest, AnEffectLingersAfterItsStateAndCanBeRevived) {
    PlayEffect(R"("disappearIfStateChanged": true, "setLoopDisappearTime": 1, "isNotAllowRepeat": true)");
    Play("rest");
    // The effect may outlast its state by 1 s: it still shows after 0.8 s and is gone after 1.2 s.
    StepSeconds(0.8);
    EXPECT_TRUE(effects[0]->IsActive());
    StepSeconds(0.4);
    EXPECT_FALSE(effects[0]->IsActive());

    // Playing the state again brings the same effect back, so no second spawn is recorded.
    Play("once");
    StepSeconds(12); // beyond the release that was planned
    EXPECT_THAT(effects, testing::SizeIs(1));
    EXPECT_TRUE(effects[0]->IsActive());
}

TEST_F(AnimatorEventHandlerTest, AnimatorsCanBeDrivenByHand) {
    MakeModel();
    const auto animator = model->Get<Animator>();
    const auto control = model->Add<AnimatorUpdateControl>();
    Play("round");
    StepFrames();
    const float before = animator->Current().share;
    // Half a second is half of the 1 s clip; the tolerance leaves room for the frame's own time.
    control->_sumSkippedTime = 0.5f;
    StepFrames();
    EXPECT_NEAR(animator->Current().share - before, 0.5f, 0.1f);

    Game::AnimatorsSender sender;
    // A root without an animator adds nothing to the sender.
    sender.InitAnimatorRoot(Scene::New("Arms"));
    EXPECT_TRUE(sender.GetAnimators().empty());
    sender.InitAnimatorRoot(model);
    sender.Play("once");
    // A quarter of a second moves the 1 s clip to share 0.25.
    sender.Update(0.25f);
    EXPECT_TRUE(animator->Current().Is("once"));
    EXPECT_NEAR(animator->Current().share, 0.25f, 0.01f);
}

TEST_F(AnimatorEventHandlerTest, TheManagerReadsAFileOnce) {
    MakeModel(R"({"type": "CameraShake", "time": 0.5, "shakeAmplitude": 2})");
    const auto manager = Scene::New("Manager")->Add<AnimatorEventManager>();
    EXPECT_EQ(AnimatorEventManager::Instance(), manager);
    const auto data = manager->Query("Toy");
    ASSERT_TRUE(data);
    // The same pointer shows that the second query did not read the file again.
    EXPECT_EQ(manager->Query("Toy"), data);
    EXPECT_FALSE(manager->Query("None"));

    Play("once"); // old files hold such shakes, which do nothing
    StepSeconds(0.8);
    AnimatorCameraShakeEvent shake, copy;
    shake.shakeAmplitude = 3;
    // Clone copies from its argument into the object it is called on.
    copy.Clone(shake);
    EXPECT_EQ(copy.shakeAmplitude, 3);
}

TEST_F(AnimatorEventHandlerTest, ScriptsSuppressEffects) {
    PlayEffect(R"("duration": 0)");
    RunLua("handler = Engine.Scene.Find('" + model->Name() + "'):Get('AnimatorEventHandler')");
    EXPECT_EQ(Eval("handler:GetSlotTransform('FX_hand').name"), "FX_hand");

    // Setting the property releases the effect that shows, and the replay afterwards must not
    // spawn another.
    RunLua("handler.IsDisableAnimatorEffects = true");
    Play("once");
    StepFrames(2);
    EXPECT_THAT(effects, testing::SizeIs(1));
    EXPECT_FALSE(effects[0]->IsActive());
}

TEST_F(AnimatorEventHandlerTest, MessagesReachTheirHandlerAndNoOtherMethod) {
    MakeModel(R"({"type": "Msg", "time": 0.1, "msgFunction": "CameraShake", "msgParams": "1|ignored"},
                 {"type": "Msg", "time": 0.1, "msgFunction": "OnFire"},
                 {"type": "Msg", "time": 0.2, "msgFunction": "NotifeActiveChildNode", "msgParams": "false"},
                 {"type": "Msg", "time": 0.4, "msgFunction": "MonsterEmissiveBlink", "msgParams": "0,three"},
                 {"type": "Msg", "time": 0.4, "msgFunction": "Destroyed"})");
    Testing::AllowError("Destroyed");
    Testing::ExpectError("0,three");

    Play("once");
    // The latest message is due at 0.4, so all five have fired by now.
    StepSeconds(0.5);
    EXPECT_TRUE(model->IsActive());
    // The message with "false" has switched off the child, while the model itself stays active.
    EXPECT_FALSE(model->Child("FX_hand")->IsActive());
}
} // namespace
