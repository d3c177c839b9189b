/*
 * Tests playback of animation clips on scene objects, mostly through a fixture that reads a
 * controller from JSON text and puts an Animator on a small hierarchy. A test asks for a state or
 * sets a parameter, lets time pass with App::Step, Testing::StepFrames or Update, and then
 * compares state infos, object poses or recorded calls. Requests take effect at the next
 * evaluation, so a step of 0 is often needed before a check. The remaining tests cover mistakes in
 * controller text, the two simpler players and spring bones.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/SimpleAnimation.h"
#include "engine/animation/Skeleton2D.h"
#include "engine/animation/SpringBones.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;
using testing::Test;

namespace {
// The expected numbers below come from here. In "stand" the x of Hip rises evenly from 0 to 4 in
// two seconds, so it is twice the time within a pass; "attack" holds it at 10 for half a second.
// "Arms" names no start and so begins with "rest", which has no clip.
constexpr std::string_view girl = R"({
  "parameters": {"Pace": 1.0, "Count": 0, "Controling": false, "fire": "trigger"},
  "clips": [
    {"name": "stand", "length": 2, "loop": true,
     "bones": [{"name": "Hip", "position": [[0, 0, 0, 0], [2, 4, 0, 0]], "angles": [[0, 0, 90, 0]]}],
     "calls": [{"time": 0, "method": "Step", "argument": "left"}, {"time": 1, "method": "Step", "argument": "right"}]},
    {"name": "attack", "length": 0.5,
     "bones": [{"name": "Hip", "position": [[0, 10, 0, 0]]}],
     "members": [{"object": "Muzzle", "member": "localScale.x", "keys": [[0, 1], [0.5, 3]]}]},
    {"name": "wave", "length": 1, "calls": [{"time": 1, "method": "Step", "argument": "end"}]}
  ],
  "layers": [
    {"name": "Base Layer", "start": "stand",
     "states": [{"name": "stand", "clip": "stand"}, {"name": "attack", "clip": "attack", "speedBy": "Pace"},
                {"name": "empty"}, {"name": "once", "clip": "wave"}],
     "transitions": [{"from": "stand", "to": "attack", "when": ["fire", "!Controling", "Count > 2"]},
                     {"from": "attack", "to": "stand", "after": 1, "fade": 0.5}]},
    {"name": "Arms", "weight": 0.5, "states": [{"name": "rest"}, {"name": "wave", "clip": "wave"}]}
  ]
})";

// Shared by the tests of one run. SimplePlayers compares the whole list, so it must find it empty;
// CallsComeOnceInEachPass takes the entries out with std::exchange as it checks them.
std::vector<std::string> steps;

// Receives the calls of the clips: "method": "Step" is matched by name, which is why Step must be
// listed in DESCRIBE and the type registered. The foot is the call's "argument".
struct Feet : Component {
    void Step(std::string foot) { steps.push_back(foot); }
    DESCRIBE(Feet, (Component), Step)
};
REGISTER(Feet)

struct AnimatorTest : Test {
    // The members initialize each other in the order they are declared: hip needs object, muzzle
    // needs hip and animator needs object.
    Ref<AnimatorController> controller = AnimatorController::Read(girl, "Character/Girl.controller");
    // Hip lies two levels below the animated object, so the clips' plain names are found only by a
    // search through the descendants.
    Ref<SceneObject> object = Scene::New("Girl"), hip = Scene::New("Hip", Scene::New("Root", object)),
                     muzzle = Scene::New("Muzzle", hip);
    Ref<Animator> animator = object->Add<Animator>();

    AnimatorTest() { animator->SetController(controller); }
};

// A share counts passes of the clip, while a length is in seconds as they really pass, with the
// speed taken into account.
TEST_F(AnimatorTest, TellsTrueLengthsAndShares) {
    EXPECT_EQ(controller->Name(), "Girl");
    // The constant is too large for a signed int, so the cast turns it into the negative number
    // with the same bits.
    EXPECT_EQ(Animation::Hash("123456789"), static_cast<int>(0xCBF43926));
    StateInfo state = animator->Current();
    EXPECT_TRUE(state.Is("stand") && state.Is("Base Layer.stand") && !state.Is("Stand")) << "readable at once";
    EXPECT_TRUE(state.loops);
    EXPECT_EQ(state.length, 2);
    animator->SetSpeed(2);
    // 60 frames of 0.05 are 3 seconds, at speed 2 that is 6 seconds of a clip of 2, hence a share
    // of 3.
    Testing::StepFrames(60, 0.05);
    state = animator->Current();
    EXPECT_FLOAT_EQ(state.share, 3);
    // At speed 2 the reported length is 1 and not 2, so the product gives the clip's own length
    // again.
    EXPECT_EQ(state.length * animator->Speed(), 2);
    // A speed of 0 would make the length infinite if it were divided by; the clip's own length is
    // reported instead, and the share stays where it was.
    animator->SetSpeed(0);
    App::Step(1);
    EXPECT_FLOAT_EQ(animator->Current().share, 3);
    EXPECT_EQ(animator->Current().length, 2) << "finite";
    EXPECT_EQ(animator->CurrentClips(), std::vector<std::string>{"stand"});
    EXPECT_TRUE(animator->HasState(1, Animation::Hash("Arms.wave")));
}

TEST_F(AnimatorTest, WhatIsAskedShowsAtTheNextEvaluation) {
    animator->Play("attack");
    EXPECT_TRUE(animator->Current().Is("stand"));
    // An update of no time evaluates the request without moving the new state on.
    animator->Update(0);
    EXPECT_TRUE(animator->Current().Is("attack"));
    // 0.75 seconds of a clip of 0.5.
    App::Step(0.75);
    EXPECT_EQ(animator->Current().share, 1.5f) << "it grows past 1 without a loop";
    animator->Play("attack");
    App::Step(0);
    EXPECT_EQ(animator->Current().share, 1.5f) << "without a start it goes on";
    // A start given as the last argument sets the state back even when it is already playing,
    // unlike the call above without one.
    animator->Play(Animation::Hash("Base Layer.attack"), 0, 0);
    App::Step(0);
    EXPECT_EQ(animator->Current().share, 0);
    // Here the start is in seconds: 0.25 of 0.5 gives a share of 0.5.
    animator->PlaySeconds("attack", -1, 0.25f);
    App::Step(0);
    EXPECT_EQ(animator->Current().share, 0.5f);
    animator->Play("wave"); // on the first layer that has it
    animator->Play("");
    // Names are matched with their case, so this finds no state and "attack" keeps playing.
    animator->Play("Attack");
    App::Step(0.1);
    EXPECT_TRUE(animator->Current(1).Is("wave"));
    EXPECT_TRUE(animator->Current().Is("attack"));
}

// Fade takes its duration as a share of the current state's length, FadeSeconds in seconds. During
// a fade Current is still the old state and Next the new one; Next turns false when the fade is
// over.
TEST_F(AnimatorTest, Fades) {
    // A quarter of 2 seconds is 0.5 seconds, so the step of 0.25 below lands in the middle.
    animator->Fade("attack", 0.25f); // of two seconds
    EXPECT_FALSE(animator->Next());
    App::Step(0.25);
    EXPECT_TRUE(animator->Current().Is("stand"));
    EXPECT_TRUE(animator->Next().Is("attack"));
    EXPECT_EQ(animator->Next().share, 0.5f);
    // "stand" is at 0.25 seconds with x = 0.5 and "attack" is at 10; half of each makes 5.25.
    EXPECT_NEAR(hip->LocalPosition().x, (0.5f + 10) / 2, 1e-4f);
    App::Step(0.25);
    EXPECT_TRUE(animator->Current().Is("attack"));
    EXPECT_EQ(animator->Current().share, 1);
    EXPECT_FALSE(animator->Next());
    EXPECT_EQ(hip->LocalPosition().x, 10);
    EXPECT_EQ(muzzle->LocalScale().x, 3);
    animator->Fade("stand", 0);
    App::Step(0);
    EXPECT_TRUE(animator->Current().Is("stand"));
    // One second long, so after the step of 0.5 it is half done and "stand" has a share of 0.5 / 2
    // = 0.25, which it must keep when it becomes the target again.
    animator->FadeSeconds("attack", 1, 0);
    App::Step(0.5);
    animator->Fade("stand", 0.5f); // back again: it goes on where it is
    App::Step(0);
    EXPECT_TRUE(animator->Next().Is("stand"));
    EXPECT_EQ(animator->Next().share, 0.25f);

    // A fade that interrupts another one begins with the pose as it is.
    animator->Play("stand", 0, 0);
    App::Step(0);
    animator->FadeSeconds("attack", 1, 0);
    App::Step(0.5);
    // "stand" gives 1 at 0.5 seconds and "attack" 10, so about 5.5. A value above 3 proves that
    // both take part.
    const float blended = hip->LocalPosition().x;
    EXPECT_GT(blended, 3);
    // The target has no clip and so adds no pose of its own; any jump at the following step of 0
    // would come from losing the interrupted blend.
    animator->FadeSeconds("empty", 1, 0);
    App::Step(0);
    EXPECT_NEAR(hip->LocalPosition().x, blended, 1e-4f);
    App::Step(1);
    EXPECT_TRUE(animator->Current().Is("empty"));
}

// The way to "attack" needs "fire" set, "Controling" off and "Count" above 2, all at the same
// time. A trigger keeps its value until a transition uses it.
TEST_F(AnimatorTest, TransitionsFollowParameters) {
    animator->SetTrigger("fire");
    animator->SetBool("Controling", true);
    animator->SetInt("Count", 3);
    App::Step(0.1);
    EXPECT_TRUE(animator->Current().Is("stand"));
    animator->SetBool("Controling", false);
    App::Step(0.1);
    EXPECT_TRUE(animator->Current().Is("attack")) << "the trigger waited";
    // "speedBy" scales the state by this parameter: at 0.5 the clip of 0.5 seconds lasts 1, and a
    // step of 0.5 reaches the share 0.5.
    animator->SetFloat("Pace", 0.5f);
    App::Step(0.5);
    EXPECT_EQ(animator->Current().share, 0.5f);
    EXPECT_EQ(animator->Current().length, 1);
    // The share reaches 1, the "after" of the way back to "stand", so its fade begins.
    App::Step(0.5);
    EXPECT_TRUE(animator->Next().Is("stand"));
    App::Step(0.5);
    EXPECT_TRUE(animator->Current().Is("stand"));
    // "Count" is still 3 and "Controling" still false; just the missing trigger keeps "stand" in
    // place.
    App::Step(1);
    EXPECT_TRUE(animator->Current().Is("stand")) << "the trigger was used up";
    animator->Play("attack", 0, 1);
    animator->SetFloat("Pace", -1);
    // From a share of 1, 0.75 seconds backwards take off 0.75 / 0.5 = 1.5, which leaves -0.5.
    animator->Update(0.75f);
    EXPECT_EQ(animator->Current().share, -0.5f) << "backwards below 0";
}

// Switching the component off merely stops its time, while switching the object off and on starts
// the controller over with its first states and parameter values.
TEST_F(AnimatorTest, OffAndOnAgain) {
    animator->Play("attack");
    animator->SetInt("Count", 3);
    App::Step(0.1);
    animator->SetEnabled(false);
    App::Step(0.3);
    EXPECT_FLOAT_EQ(animator->Current().share, 0.2f) << "time stands still";
    animator->Update(0.1f);
    EXPECT_FLOAT_EQ(animator->Current().share, 0.4f) << "but for updates by hand";
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_TRUE(animator->Current().Is("stand")) << "also while the component is off";
    animator->Play("attack");
    animator->Update(0.1f);
    animator->SetEnabled(true);
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_TRUE(animator->Current().Is("stand"));
    EXPECT_EQ(animator->Current().share, 0);
    // Set to 3 above; the restart brought back the value from the controller text.
    EXPECT_EQ(animator->Int("Count"), 0);
    App::Step(1);
    // "stand" has moved Hip to x = 2 by now, so the zero after Rebind shows that the start pose
    // was put back.
    EXPECT_NE(hip->LocalPosition(), Vec3{});
    animator->Rebind();
    EXPECT_EQ(hip->LocalPosition(), Vec3{});
    EXPECT_EQ(animator->Current().share, 0);
    animator->SetController(nullptr);
    EXPECT_FALSE(animator->Current());
    EXPECT_FALSE(animator->IsReady());
    animator->SetController(controller);
    EXPECT_TRUE(animator->IsReady());
}

TEST_F(AnimatorTest, CallsComeOnceInEachPass) {
    object->Add<Feet>();
    // 3.5 seconds pass the call times 0, 1, 2 and 3: "left" at the start of each pass and "right"
    // in its middle.
    Testing::StepFrames(70, 0.05);
    using Names = std::vector<std::string>;
    EXPECT_EQ(std::exchange(steps, {}), (Names{"left", "right", "left", "right"}));
    // One long step from 3.5 to 7.5 crosses 4, 5, 6 and 7 and must leave out none of them.
    App::Step(4);
    EXPECT_EQ(std::exchange(steps, {}), (Names{"left", "right", "left", "right"}));
    // The call lies exactly at the end of a clip without a loop. It has to come, but not again
    // while time runs on for 2.5 seconds.
    animator->Play("once", 0);
    Testing::StepFrames(70, 0.05);
    EXPECT_EQ(std::exchange(steps, {}), Names{"end"});
}

TEST_F(AnimatorTest, OverridesAndCopies) {
    // The lambda resolves the name under "overrides" to the fixture's controller. The replaced
    // "attack" lasts 4 seconds instead of 0.5.
    Ref<AnimatorController> other = AnimatorController::Read(
        R"({"overrides": "Girl", "clips": [{"name": "attack", "length": 4}]})", "Girl_H.overrideController",
        [&](std::string_view name) { return name == "Girl" ? controller : nullptr; });
    ASSERT_TRUE(other);
    EXPECT_EQ(other->Name(), "Girl_H");
    auto copy = Scene::Copy(object)->Get<Animator>();
    EXPECT_TRUE(copy->Current().Is("stand"));
    copy->SetController(other);
    for (auto& one : {animator, copy}) one->Play("attack");
    // One second is a share of 1 / 0.5 = 2 in the original and 1 / 4 in the override, so replacing
    // the clip left the original as it was.
    App::Step(1);
    EXPECT_EQ(animator->Current().share, 2);
    EXPECT_EQ(copy->Current().share, 0.25f);
    EXPECT_EQ(copy->Current().length, 4);
}

// A mistake costs just the smallest entry around it: the misspelled name still leaves the clip
// "stand", the broken clip leaves the state "run" without a clip, and both transitions are
// dropped.
TEST(AnimatorController, ReportsMistakesAndLoadsTheRest) {
    Testing::ExpectError(".controller:");
    std::vector<std::string> errors;
    Log::Listener listener([&](std::string_view text, std::string_view, Log::Kind) { errors.emplace_back(text); });
    auto controller = AnimatorController::Read(R"({
      "clips": [{"name": "stand", "lenght": 2}, {"name": "broken", "length": "long"}],
      "layers": [{"states": [{"name": "stand", "clip": "stand"}, {"name": "run", "clip": "broken"}],
                  "transitions": [{"from": "stand", "to": "fly"}, {"from": "stand", "to": "run", "when": ["x > 1"]}]}]})",
                                               "a.controller");
    ASSERT_TRUE(controller);
    EXPECT_EQ(errors, (std::vector<std::string>{
                          "a.controller: clips[0].lenght: unknown name",
                          "a.controller: clips[1]: \"length\" has the wrong kind of value",
                          "a.controller: layers[0].states[1].clip: there is no clip \"broken\"",
                          "a.controller: layers[0].transitions[0]: there is no state \"fly\"",
                          "a.controller: layers[0].transitions[1]: there is no parameter \"x\"",
                      }));
    // Two states although the clip of "run" could not be read; otherwise the last transition would
    // have reported a missing state and not a missing parameter.
    EXPECT_EQ(controller->Graph()->layers[0].states.size(), 2u);
    // Text that cannot be parsed gives no controller at all and adds one error to the five above.
    EXPECT_FALSE(AnimatorController::Read("{", "b.controller"));
    EXPECT_EQ(errors.size(), 6u);
}

TEST_F(AnimatorTest, SimplePlayers) {
    // The players tried here move the same objects, so the fixture's animator has to go first.
    Scene::DestroyNow(animator);
    object->Add<Feet>();
    auto simple = object->Add<SimpleAnimation>();
    simple->clips = controller;
    simple->clip = "wave";
    App::Step(0.5);
    EXPECT_TRUE(simple->IsPlaying());
    App::Step(0.5);
    EXPECT_FALSE(simple->IsPlaying());
    EXPECT_EQ(steps, std::vector<std::string>{"end"});
    simple->clip = "stand";
    // Poses the objects at one second without a step of the app, giving x = 2.
    simple->Sample(1);
    EXPECT_EQ(hip->LocalPosition().x, 2);
    Scene::DestroyNow(simple);

    auto figure = object->Add<Skeleton2D>();
    figure->clips = controller;
    figure->bonePath = "Root";
    std::string ended;
    figure->onPassEnd.Add([&](std::string name) { ended += name + " "; });
    EXPECT_FALSE(figure->PlayedTime());
    figure->SetFade("stand", "attack", 1);
    figure->SetCurrent("stand");
    // "stand" ends at 2 and 4 seconds, so one step reports two passes. The played time does not
    // wrap, while the pose is that of 5 - 4 = 1 second.
    App::Step(5);
    EXPECT_EQ(ended, "stand stand ");
    EXPECT_EQ(figure->PlayedTime(), 5);
    EXPECT_EQ(figure->Bone("Hip")->Position().x, 2);
    figure->SetLoops(false);
    figure->SetCurrent("attack");
    App::Step(0.5);
    // Without loops "stand" is past its end at 5.5 seconds and holds x = 4; the fade of one second
    // is half done.
    EXPECT_NEAR(hip->LocalPosition().x, (4 + 10) / 2.0f, 1e-4f) << "half blended";
    App::Step(2);
    EXPECT_EQ(ended, "stand stand attack ");
    figure->SetCurrent("");
    EXPECT_FALSE(figure->PlayedTime());
}

TEST(SpringBones, SwingAfterAndComeToRest) {
    auto head = Scene::New("Head"), hair = Scene::New("Hair", head);
    Scene::New("Tip", hair)->SetLocalPosition({0, -1, 0});
    auto springs = head->Add<SpringBones>();
    springs->roots = {hair};
    // Lets the springs take up their rest pose before the head jumps.
    App::Step(0.02);
    head->SetPosition({0.5f, 0, 0});
    App::Step(0.02);
    EXPECT_LT(hair->Child(0)->Position().x, 0.4f) << "it stays behind";
    // Ten seconds, enough for the swinging to die down to within 0.01.
    Testing::StepFrames(500, 0.02);
    EXPECT_NEAR(hair->Child(0)->Position().x, 0.5f, 0.01f);
}
} // namespace
