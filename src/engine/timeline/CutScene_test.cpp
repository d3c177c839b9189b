/*
 * Plays a small cut-scene and compares the hooks it calls, in order, with lists worked out by
 * hand. The events are Notes, which write each hook into the global `calls`; Taken hands the list
 * over and empties it, so a check sees just what came since the one before. The fixture builds the
 * scene from text, and a case moves it by frames, by Update or by SkipTo.
 */
#include "engine/Error.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/timeline/CutScene.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;

namespace {
std::vector<std::string> calls;

std::vector<std::string> Taken() { return std::exchange(calls, {}); }

// Its `react` lets a case do something from inside a hook, such as throwing or moving the scene.
struct Note : CutSceneEvent {
    std::function<void(const std::string&)> react;

    void Tell(std::string what) {
        // Written down before `react` runs, so a hook that throws still shows in the list.
        calls.push_back(Object()->Name() + " " + what);
        if (react) react(what);
    }

    void OnFire() override { Tell("fire"); }

    // Cut to two decimals: 0.5 becomes "0.500000" and then "0.50".
    void OnProcess(float sinceFire) override { Tell(std::to_string(sinceFire).substr(0, 4)); }

    void OnEnd() override { Tell("end"); }

    void OnStop() override { Tell("stop"); }

    void OnUndo() override { Tell("undo"); }
    DESCRIBE(Note, (CutSceneEvent))
};
// Needed so that the scene text can name "Note" as a component type.
REGISTER(Note)

struct CutSceneTest : testing::Test {
    Ref<SceneObject> root;
    Ref<CutScene> scene;
    int finished = 0;

    // The events stand in the text out of their order in time, and one has no time, so the list
    // has to be sorted and filtered. The event at 3 belongs to the inner cut-scene and must not
    // appear among the outer one's calls.
    CutSceneTest() {
        TreeFile::ReadScene(R"({"name": "Intro", "components": [{"type": "CutScene", "length": 4}], "children": [
            {"name": "Boss", "components": [{"type": "CutSceneTimeline", "affected": "/Intro"}], "children": [
              {"name": "b", "components": [{"type": "Note", "fireTime": 1}]},
              {"name": "a", "components": [{"type": "Note", "fireTime": 0.5, "length": 1}]},
              {"name": "never", "components": [{"type": "Note"}]}]},
            {"name": "Inner", "components": [{"type": "CutScene"}], "children": [
              {"name": "c", "components": [{"type": "Note", "fireTime": 3}]}]}]})",
                            "intro.scene", {});
        root = Scene::Find("Intro");
        scene = root->Get<CutScene>();
        scene->whenFinished.Add([this](Ref<CutScene>) { ++finished; });
    }

    Ref<Note> Event(std::string_view name) { return root->Child("Boss")->Child(name)->Get<Note>(); }
};

TEST_F(CutSceneTest, RunsItsEventsInOrderAndEndsOnce) {
    scene->Play();
    Testing::StepFrames(4, 0.5);
    // The frames reach 0.5, 1, 1.5 and 2. At 1.5 the first event gets its full length and then its
    // end; the last frame has nothing to do.
    EXPECT_THAT(Taken(), ElementsAre("a fire", "a 0.00", "b fire", "a 0.50", "a 1.00", "a end"));
    EXPECT_EQ(scene->RunningTime(), 2);
    // Held at the length of 4, without a notice: the next update finds the scene at its end and
    // gives it.
    scene->SkipTo(14);
    EXPECT_EQ(finished, 0);
    scene->Update(0.001f);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(scene->IsPlaying());
    EXPECT_EQ(scene->RunningTime(), 4);
    App::Step(0.5);
    scene->Update(1);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(scene->Children().size(), 1u);
    EXPECT_EQ(scene->Children()[0]->Length(), 3) << "until its last event";
}

TEST_F(CutSceneTest, SkipsForthAndBack) {
    scene->SkipTo(3);
    // One leap over the whole event processes it once, at its full length.
    EXPECT_THAT(Taken(), ElementsAre("a fire", "b fire", "a 1.00", "a end"));
    scene->SkipTo(0.75f);
    // 0.75 lies 0.25 into the event that began at 0.5, which runs again without firing; the one at
    // 1 is undone.
    EXPECT_THAT(Taken(), ElementsAre("b undo", "a 0.25"));
    scene->Stop();
    // The other event was undone before and waits, so it gets no stop.
    EXPECT_THAT(Taken(), ElementsAre("a stop"));
    EXPECT_EQ(scene->RunningTime(), 0);
    scene->Update(1);
    EXPECT_THAT(Taken(), ElementsAre()) << "it is stopped";
    EXPECT_EQ(finished, 0);
}

TEST_F(CutSceneTest, BearsWhatItsEventsDo) {
    Testing::ExpectError("a mistake");
    EXPECT_EQ(Event("a")->AffectedObject(), root);
    Event("a")->react = [&](const std::string& what) {
        if (what == "fire") throw Error("a mistake");
        // Moves the scene from inside a hook: the inner move to 2 does the rest, and the outer one
        // must add nothing after it.
        if (what == "0.00") scene->SkipTo(2);
    };
    Event("b")->SetAffectedObject(nullptr);
    scene->destroysAtEnd = true;
    scene->Play();
    scene->Update(0.5f);
    EXPECT_THAT(Taken(), ElementsAre("a fire", "a 0.00", "b fire", "a 1.00", "a end"));
    // Both events share a timeline, so what was set through one shows in the other.
    EXPECT_FALSE(Event("a")->AffectedObject());
    // 0.5 s at rate 10 leads from 2 to 7, beyond the end at 4, so a single step finishes the scene
    // and destroys its object.
    scene->SetRate(10);
    App::Step(0.5);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(root);
}
} // namespace
