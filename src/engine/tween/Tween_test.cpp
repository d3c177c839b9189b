/*
 * Steps simulated frames by hand and checks what tweens write, call back and leave behind at exact
 * moments. Most tests glide the shared value, add callbacks that write words to heard, let time
 * pass and compare both with numbers worked out from the timeline. Heard empties the record, so
 * each check covers only what happened since the one before. Later tests move scene objects, reach
 * members by name, nest sequences, wait in a routine and drive a TweenAnimation component.
 */
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/time/Time.h"
#include "engine/tween/TweenAnimation.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
float value = 0;
int completed = 0;
std::string heard;

// Gives only the end; the start is read through the getter when the glide begins, so what value
// holds at that moment matters.
Tween Glide(float end, float seconds) {
    return Tween::To([] { return value; }, [](float v) { value = v; }, end, seconds);
}

// Each callback appends its own word, so a single string comparison checks which ones ran, how
// often and in what order.
Tween Counted(const Tween& tween) {
    return tween.OnPlay([] { heard += "play "; })
        .OnComplete([] { heard += "complete ", ++completed; })
        .OnRewind([] { heard += "rewind "; })
        .OnKill([] { heard += "kill "; });
}

std::string Heard() { return std::exchange(heard, {}); }

// Splits the time evenly: Pass(0.4f, 4) is four frames of 0.1 seconds. With the default it is one
// long frame, which may cross a delay, several loops or the end at once.
void Pass(float seconds, int frames = 1) { Testing::StepFrames(frames, static_cast<double>(seconds) / frames); }

struct Lamp : Component {
    Color color = Color::White;
    float volume = 0;
    int switched = 0;
    std::string label;
    std::vector<float> shades;

    // Computed from volume and undone by SetGlow, so gliding glow to 4 must leave volume at 2.
    float Glow() const { return volume * 2; }

    void SetGlow(float glow) { volume = glow / 2; }

    void Switch() { ++switched; }

    DESCRIBE_CLASS(Lamp, (Component)) {
        MEMBERS(Lamp, color, volume, label, shades, Switch)
        d.Property("glow", &Lamp::Glow, &Lamp::SetGlow);
    }
};
REGISTER(Lamp)

TEST(Ease, EveryWayLeadsFromStartToEnd) {
    for (const Enumerator& entry : DescribeEnumerators(static_cast<Ease*>(nullptr))) {
        const auto ease = static_cast<Ease>(entry.value);
        EXPECT_EQ(Eased(ease, 0), 0) << entry.name;
        EXPECT_EQ(Eased(ease, 1), 1) << entry.name;
        float before = 0, step = 0;
        // Compares 1000 neighbouring samples, so a gap between two pieces of a curve shows up as a
        // large step. Overshooting 0 or 1 is allowed, as only the change from sample to sample is
        // limited.
        for (int i = 1; i <= 1000; ++i) {
            const float now = Eased(ease, static_cast<float>(i) / 1000);
            step = std::max(step, std::abs(now - before));
            before = now;
        }
        EXPECT_LT(step, 0.05f) << entry.name << " jumps";
    }
    // The default is quadratic out: 1 - 0.5 * 0.5 = 0.75. InCubic gives 0.5 * 0.5 * 0.5 = 0.125.
    EXPECT_EQ(Eased(Ease::Default, 0.5f), 0.75f);
    EXPECT_EQ(Eased(static_cast<Ease>(6), 0.5f), 0.75f) << "quadratic out";
    EXPECT_EQ(Eased(Ease::InCubic, 0.5f), 0.125f);
    // Names are matched whatever their case, and both the text and the JSON form take a number as
    // well as a name.
    EXPECT_EQ(EaseNamed("inoutBACK"), static_cast<Ease>(28));
    EXPECT_EQ(EaseNamed("31"), Ease::InOutBounce);
    EXPECT_EQ(Json::Read<Ease>("\"inExpo\""), Ease::InExpo);
    EXPECT_EQ(Json::Read<Ease>("33"), Ease::InFlash);
}

TEST(Tween, GlidesFromItsFirstStartToExactlyTheEnd) {
    Tween tween = Counted(Glide(0.3f, 1).Ease(Ease::Linear).Delay(0.5f));
    EXPECT_TRUE(tween.IsPlaying());
    Pass(0.4f, 4);
    EXPECT_EQ(Heard(), "");
    // Changed during the delay: the start is read only when the delay is over. After 1 second in
    // all, half the glide is done: 0.1 + (0.3 - 0.1) * 0.5 = 0.2.
    value = 0.1f;
    Pass(0.6f, 6);
    EXPECT_NEAR(value, 0.2f, 1e-6f);
    EXPECT_NEAR(tween.Share(), 0.5f, 1e-6f);
    Pass(0.5f, 25);
    EXPECT_EQ(value, 0.3f);
    // Without Keep, a tween is removed once it completes, hence the kill. Its handle still answers
    // questions afterwards, but Restart does nothing.
    EXPECT_EQ(Heard(), "play complete kill ");
    EXPECT_FALSE(tween.IsPlaying());
    EXPECT_TRUE(tween.IsComplete());
    tween.Restart();
    Pass(1);
    EXPECT_EQ(Heard(), "") << "it was removed";
}

TEST(Tween, ZeroLengthEndsAtTheNextUpdate) {
    Counted(Glide(5, 0));
    Counted(Tween::Sequence());
    EXPECT_EQ(value, 0);
    // With game time standing still, both the glide and the empty sequence must still end, as they
    // have no length left to wait for.
    Time::SetScale(0);
    App::Step(0.02);
    EXPECT_EQ(value, 5);
    EXPECT_EQ(completed, 2);
}

TEST(Tween, GameTimeAndRealTime) {
    Time::SetScale(0.5f);
    float real = 0;
    Glide(1, 1).Ease(Ease::Linear);
    Tween::Run(0.0f, 1.0f, 1, [&](float v) { real = v; }).Ease(Ease::Linear).RealTime();
    // Half a second passes in real time, but only 0.25 seconds in game time at scale 0.5.
    Pass(0.5f, 5);
    EXPECT_NEAR(value, 0.25f, 1e-6f);
    EXPECT_NEAR(real, 0.5f, 1e-6f);
}

TEST(Tween, Loops) {
    struct Case {
        int count;
        LoopKind kind;
        float seconds, expected;
    };

    // A count of 0 plays once, a negative one has no end. Going to and fro, every second loop runs
    // back: after 1.25 seconds the value is 1 - 0.25 = 0.75, and two full loops end at 0. After
    // 9.75 seconds the tenth loop is on its way back, at 0.25.
    for (auto [count, kind, seconds, expected] :
         {Case{0, LoopKind::Restart, 1, 1}, Case{3, LoopKind::Restart, 2.25f, 0.25f}, Case{3, LoopKind::Restart, 9, 1},
          Case{2, LoopKind::ToAndFro, 1.25f, 0.75f}, Case{2, LoopKind::ToAndFro, 9, 0},
          Case{1879048191, LoopKind::Restart, 7.5f, 0.5f}, Case{-1, LoopKind::ToAndFro, 9.75f, 0.25f}}) {
        value = 0;
        Tween tween = Glide(1, 1).Ease(Ease::Linear).Loops(count, kind);
        Pass(seconds);
        EXPECT_NEAR(value, expected, 1e-5f) << count << " loops after " << seconds;
        tween.Complete();
        EXPECT_EQ(tween.IsPlaying(), count < 0) << "an endless one has no end to jump to";
        // The endless one would otherwise go on writing to value during later steps.
        tween.Kill();
    }
}

TEST(Tween, CallbacksMayStartAndEndTweens) {
    Testing::ExpectError("logged");
    Tween other = Counted(Glide(7, 1)).Keep();
    Tween again;
    // Starts one tween and completes another while the tweens are being updated. The second
    // Complete must change nothing, so completed is 1 below.
    Glide(3, 0.1f).OnComplete([&] {
        again = Glide(9, 0.1f);
        EXPECT_TRUE(again.IsPlaying());
        other.Complete();
        other.Complete();
        EXPECT_EQ(value, 7) << "inside the call";
    });
    Pass(0.1f);
    EXPECT_EQ(value, 7) << "what a callback starts has its first update in the next frame";
    EXPECT_EQ(completed, 1);
    Pass(0.1f);
    EXPECT_EQ(value, 9);
    // Kill(true) goes to the end before removing the tween. The exception from OnUpdate is logged
    // and must not keep OnComplete from running.
    Counted(Glide(0, 1)).OnUpdate([] { throw std::runtime_error("logged"); }).Kill(true);
    EXPECT_EQ(completed, 2);
}

TEST(Tween, BackwardsItRewindsAndDoesNotComplete) {
    // Keep leaves the tween alive after its end, so it can be turned round; that is why no kill is
    // heard.
    Tween opening = Counted(Glide(1, 1).Ease(Ease::Linear)).Keep();
    Pass(1);
    EXPECT_EQ(Heard(), "play complete ");
    opening.PlayBackwards();
    EXPECT_TRUE(opening.IsBackwards());
    Pass(0.5f);
    EXPECT_EQ(value, 0.5f);
    EXPECT_FALSE(opening.Done());
    Pass(0.5f);
    EXPECT_EQ(value, 0);
    // Done holds at whichever end the tween is heading for, here the start, where OnRewind runs in
    // place of OnComplete.
    EXPECT_TRUE(opening.Done());
    EXPECT_EQ(Heard(), "play rewind ");
    opening.Play();
    Pass(0.25f);
    EXPECT_EQ(value, 0.25f);
    opening.Pause();
    Pass(0.25f);
    EXPECT_EQ(value, 0.25f);
    // The value is set at once, and true makes the paused tween play on from there: 0.75 + 0.125 =
    // 0.875.
    opening.GoTo(0.75f, true);
    EXPECT_EQ(value, 0.75f);
    Pass(0.125f);
    EXPECT_EQ(value, 0.875f);
    opening.Rewind();
    EXPECT_EQ(value, 0);
    Pass(1);
    EXPECT_EQ(value, 0);
}

TEST(Tween, EndsInSilenceWithItsTarget) {
    auto door = Scene::New("Door");
    Counted(Tween::Move(door, {1, 0, 0}, 1));
    // Here the door is known only to the getter and the setter, not given as a target as in the
    // line above.
    Counted(Tween::To([=] { return door->Position(); }, [=](Vec3 p) { door->SetPosition(p); }, Vec3{}, 1));
    Pass(0.5f);
    // Throws away the two plays, so that the check below sees only what follows the destruction.
    Heard();
    Scene::DestroyNow(door);
    Pass(0.5f, 5);
    EXPECT_EQ(Heard(), "");
}

TEST(Tween, AnotherDeadReferenceInItsSetterIsLogged) {
    Testing::ExpectError("There is no Engine::SceneObject here");
    const Ref<SceneObject> door;
    Tween::Run(0.0f, 1, 1, [=](float) { door->Name(); });
    Pass(0.5f, 2);
}

TEST(Tween, ADeadReferenceInAnUpdateCallbackIsLoggedAndTheTweenCompletes) {
    Testing::ExpectError("There is no Engine::SceneObject here");
    const Ref<SceneObject> door;
    Counted(Glide(1, 1)).OnUpdate([=] { door->Name(); });
    // The callback fails in both frames, yet the tween reaches its end and completes once.
    Pass(1, 2);
    EXPECT_EQ(completed, 1);
}

TEST(Tween, SceneObjects) {
    auto object = Scene::New("Thing");
    Tween::Move(object, {2, 0, 0}, 1).Relative().Ease(Ease::Linear);
    // Set before the first update, so the relative move starts here: it leads from 1 to 3 in x and
    // stands at 2 halfway.
    object->SetPosition({1, 1, 1});
    // 270 degrees is the same as -90, so half of the shortest way is -45, which reads as 315.
    Tween::TurnLocal(object, Rotation::FromAngles(0, 270, 0), 1).Ease(Ease::Linear);
    Pass(0.5f);
    EXPECT_TRUE(Near(object->Position(), Vec3{2, 1, 1}));
    EXPECT_NEAR(object->Angles().y, 315, 0.01f) << "the shortest way";
    Tween::KillAll(object);
    // Spin glides the angles themselves and so makes both full turns: a quarter of 720 is 180.
    Tween::Spin(object, {0, 720, 0}, 1).From(Vec3{}).Ease(Ease::Linear);
    EXPECT_EQ(object->Angles().y, 0) << "a given start is put in place at once";
    Pass(0.25f);
    EXPECT_NEAR(object->Angles().y, 180, 0.01f);
    Tween::KillAll(object, true);

    object->SetPosition({});
    // With the current position as its start, the path has three sides of length 1; its middle is
    // halfway along the second. The tolerance leaves room for a rounded curve.
    Tween::Follow(object, {{1, 0, 0}, {1, 0, 1}, {0, 0, 1}}, 1).Ease(Ease::Linear);
    Pass(0.5f);
    EXPECT_TRUE((object->Position() - Vec3{1, 0, 0.5f}).Length() < 0.2f) << "half of the way, at an even speed";
    Pass(0.5f);
    EXPECT_EQ(object->Position(), (Vec3{0, 0, 1}));

    float farthest = 0;
    Tween::ShakeLocal(object, 1, {1, 1, 0}).OnUpdate([&] {
        farthest = std::max(farthest, Distance(object->Position(), Vec3{0, 0, 1}));
    });
    Pass(1, 50);
    EXPECT_GT(farthest, 0.5f);
    EXPECT_LE(farthest, 1.01f);
    EXPECT_EQ(object->Position(), (Vec3{0, 0, 1})) << "it ends where it began";
}

TEST(Tween, MembersByName) {
    auto lamp = Scene::New("Lamp")->Add<Lamp>();
    Tween::Member(lamp, "color.a", 0, 1);
    Tween::Member(lamp, "glow", 4, 1);
    // Tags take no time and é counts as one character: 0.4 of the five visible ones is "Hé", with
    // its closing tag already in place.
    Tween::Text(lamp, "label", "<b>Hé</b>llo", 1).Ease(Ease::Linear);
    Pass(0.4f);
    EXPECT_EQ(lamp->label, "<b>Hé</b>");
    Pass(0.6f);
    EXPECT_EQ(lamp->color, Color::White.WithAlpha(0));
    EXPECT_EQ(lamp->volume, 2);
    EXPECT_EQ(lamp->label, "<b>Hé</b>llo");
    // An unknown member, an unknown part of a colour, a text and a list: none of them can glide to
    // a number.
    for (auto name : {"colour", "color.x", "label", "shades"})
        EXPECT_THROW(Tween::Member(lamp, name, 0, 1), std::exception) << name;
    Tween::Member(lamp, "volume", 5, 1);
    Tween::CompleteAll(lamp->Object());
    EXPECT_EQ(lamp->volume, 5);
}

TEST(Tween, Sequences) {
    float first = 0, second = 0, third = 0;
    auto to = [](float& number, float seconds) {
        // number is itself a reference, so the lambda refers to the caller's variable and not to a
        // parameter that ends with this call.
        return Tween::Run(0.0f, 1.0f, seconds, [&](float v) { number = v; }).Ease(Ease::Linear);
    };
    // On the timeline, first runs from 0 to 1, second waits from 1 to 2 and runs until 3, and
    // third joins second's start and runs from 1 to 5. One loop is thus 5 seconds long; at 1.5,
    // third is at 0.5 / 4 = 0.125.
    Tween all = Counted(Tween::Sequence().Then(to(first, 1)).Then(Counted(to(second, 1).Delay(1))).Join(to(third, 4)));
    all.Keep().Loops(2);
    Pass(1.5f);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(1.0f, 0.0f, 0.125f));
    Pass(1);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(1.0f, 0.5f, 0.375f));
    EXPECT_EQ(Heard(), "play play ");
    // 5.25 seconds in all, 0.25 into the second loop, where second and third are back at their
    // start.
    Pass(2.75f);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(0.25f, 0.0f, 0.0f)) << "the second loop";
    EXPECT_EQ(Heard(), "complete ") << "of the inner tween";
    Pass(9);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(1.0f, 1.0f, 1.0f));
    EXPECT_EQ(Heard(), "play complete complete ");
    // From the end at 10 seconds back to 7.5, which is 2.5 into the second loop, so the values
    // match those of the first.
    all.PlayBackwards();
    Pass(2.5f);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(1.0f, 0.5f, 0.375f));
    Pass(9);
    EXPECT_EQ(std::tie(first, second, third), std::tuple(0.0f, 0.0f, 0.0f));
}

TEST(Tween, TheLatestStartWins) {
    Tween early = Glide(1, 0.1f).Paused();
    Glide(2, 0.1f);
    // Both tweens end in the same frame and write to value; early was made first but started last,
    // so its write comes last.
    early.Play();
    Pass(0.1f);
    EXPECT_EQ(value, 1);
}

TEST(Tween, ASequenceOutlivesTheTargetOfAMember) {
    auto door = Scene::New("Door");
    auto swing = Tween::Sequence().Then(Tween::Move(door, {1, 0, 0}, 1)).Then(Glide(1, 1));
    // The inner sequence lasts 2 seconds each way. The door is gone after 0.5, but its place in
    // the timeline stays: value reaches 1 at 2 seconds and is back at 0 at 4.
    Counted(Tween::Sequence().Join(swing.Loops(2, LoopKind::ToAndFro)));
    Pass(0.5f);
    Scene::DestroyNow(door);
    Pass(1.5f);
    EXPECT_EQ(value, 1);
    Pass(2);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(Heard(), "play complete kill ");
}

TEST(Tween, ARoutineWaitsForTheEnd) {
    float seen = -1;
    // seen is passed as a parameter because a coroutine keeps its parameters, while captures would
    // vanish with the temporary lambda.
    Start([](float& s) -> Routine {
        co_await Glide(1, 0.5f);
        s = value;
    }(seen));
    Pass(0.4f);
    EXPECT_EQ(seen, -1);
    Pass(0.2f, 2);
    EXPECT_EQ(seen, 1);
}

TEST(Tween, ScriptsCallItByName) {
    auto object = Scene::New("Thing");
    const Type& type = TypeOf<Tween>();
    const Value arguments[] = {object, Vec3{4, 0, 0}, 1.0f};
    // Move is static, so there is no object to call it on. The handle comes back inside a Value,
    // whose address then serves as the object for IsComplete.
    const Value tween = Invoke(*type.FindMethod("Move"), nullptr, arguments);
    Pass(1);
    EXPECT_EQ(object->Position().x, 4);
    auto* handle = const_cast<void*>(tween.Address());
    EXPECT_EQ(Invoke(*type.FindMethod("IsComplete"), handle, {}), Value(true));
}

TEST(TweenAnimation, StartsOverWithItsObject) {
    auto panel = Scene::New("Panel");
    auto lamp = panel->Add<Lamp>();
    auto animation = panel->Add<TweenAnimation>();
    animation->end = {4, 0, 0, 0};
    animation->ease = Ease::Linear;
    animation->onComplete.push_back({lamp, "Switch", {}});
    Pass(0.5f);
    EXPECT_EQ(panel->Position().x, 2);
    // Switching the object off and on puts it back at the start and plays again.
    panel->SetActive(false);
    panel->SetActive(true);
    EXPECT_EQ(panel->Position().x, 0);
    Pass(1);
    EXPECT_EQ(panel->Position().x, 4);
    EXPECT_TRUE(animation->IsComplete());
    EXPECT_EQ(lamp->switched, 1);
    animation->SetEnabled(false);
    animation->SetEnabled(true);
    EXPECT_EQ(panel->Position().x, 4) << "only the object starts it over";
    // True makes the current place the new start: from 4 to 8, half the time leads to 6.
    animation->SetEnd({8, 0, 0, 0}, true);
    animation->Restart();
    Pass(0.5f);
    EXPECT_EQ(panel->Position().x, 6);
    // The tween ends with its component, so the panel stays where it is.
    Scene::DestroyNow(animation);
    Pass(0.5f);
    EXPECT_EQ(panel->Position().x, 6);
}
} // namespace
