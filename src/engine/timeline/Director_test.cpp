/*
 * Plays a timeline of three usable clips and compares the hooks that the director calls with lists
 * worked out by hand. Each Mark makes a behaviour that writes its id, the hook and the bound
 * object's name into the global `notes`, which TakenNotes hands over and empties. The timeline's
 * text also holds mistakes on purpose, whose messages the fixture collects while it reads.
 */
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/timeline/Director.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
std::vector<std::string> notes;

std::vector<std::string> TakenNotes() { return std::exchange(notes, {}); }

struct Mark : TimelineClip {
    std::string id;

    struct Behaviour : TimelineBehaviour {
        std::string id;

        void Tell(std::string_view what) {
            notes.push_back(id + " " + std::string(what) + (Bound() ? " " + Bound()->Name() : ""));
        }

        void OnGraphStart() override { Tell("start"); }

        void OnPlay() override { Tell("play"); }

        // In rounded tenths of a second, so that the lists need no comparison of fractions: 0.5
        // becomes "5".
        void OnProcess() override { Tell(std::to_string(std::lround(LocalTime() * 10))); }

        void OnPause() override { Tell("pause"); }

        void OnGraphStop() override { Tell("stop"); }

        void OnDestroy() override { Tell("destroy"); }
    };

    std::shared_ptr<TimelineBehaviour> Make() override {
        // A new behaviour for each call, since Build asks again for every run.
        auto made = std::make_shared<Behaviour>();
        made->id = id;
        return made;
    }
    DESCRIBE(Mark, (TimelineClip), id)
};
// Lets the timeline's text name Mark as the type of a clip.
REGISTER(Mark)

struct DirectorTest : testing::Test {
    Ref<SceneObject> object = Scene::New("Story");
    Ref<Director> director = object->Add<Director>();
    // Declared before the listener, which writes into it: members are built in this order and
    // destroyed in the reverse one.
    std::vector<std::string> logged;
    Log::Listener listener{[this](std::string_view text, std::string_view, Log::Kind) { logged.emplace_back(text); }};

    DirectorTest() {
        Scene::New("Door", object);
        // "Marc" and the negative length cost their clips. The misspelt "lenght" costs just the
        // field, so that clip stays, with the default length.
        director->SetTimeline(Timeline::Read(R"({"tracks": [
            {"object": "Door", "clips": [{"type": "Mark", "id": "a", "start": 0, "length": 1}]},
            {"clips": [{"type": "Mark", "id": "b", "start": 1.1, "length": 0.1}, {"type": "Marc"},
                       {"type": "Mark", "length": -1}, {"type": "Mark", "id": "c", "start": 1.9, "lenght": 3}]}]})",
                                             "Story/one.timeline"));
    }
};

TEST_F(DirectorTest, PlaysEveryClipAndStopsOnce) {
    Testing::ExpectError("Story/one.timeline");
    EXPECT_THAT(logged,
                ElementsAre(HasSubstr("one.timeline: tracks[1].clips[1]: There is no TimelineClip class \"Marc\""),
                            HasSubstr("tracks[1].clips[2]: a clip can't"),
                            HasSubstr("tracks[1].clips[3].lenght: there is no such field")));
    // The last clip starts at 1.9 and has the default length of 1; the misspelt 3 doesn't count.
    EXPECT_EQ(director->Length(), 2.9);
    int stops = 0;
    director->whenStopped.Add([&](Ref<Director> stopped) {
        notes.push_back("stopped");
        // Restarts from within the notice, but just once; otherwise the Stop at the end would
        // leave a new run playing.
        if (++stops == 1) stopped->Play(); // pools do that
    });
    director->Play();
    EXPECT_THAT(TakenNotes(), ElementsAre("a start Door", "b start", "c start"));
    Testing::StepFrames(4, 0.5);
    // The frames show 0, 0.5, 1.0 and 1.5, as the first one doesn't advance. At 1.0 the first clip
    // is over, yet it is processed at its full length before it is paused.
    EXPECT_THAT(TakenNotes(), ElementsAre("a play Door", "a 0 Door", "a 5 Door", "a 10 Door", "a pause Door", "b play",
                                          "b 1", "b pause"))
        << "b lies between two frames";
    App::Step(0.5);
    director->Pause();
    App::Step(0.5);
    director->Resume();
    // The frame at 2.0 lies 0.1 into the clip. The step during the pause neither calls a hook nor
    // moves the time.
    EXPECT_THAT(TakenNotes(), ElementsAre("c play", "c 1", "c pause"));
    Testing::StepFrames(2, 0.5);
    // The clip is entered anew at 2.5. The next frame would be at 3.0 but is held at 2.9, the end,
    // which brings the stop. The notes of the second run follow "stopped", so the first one was
    // fully taken down before.
    EXPECT_THAT(TakenNotes(),
                ElementsAre("c play", "c 6", "c 10", "c pause", "a stop Door", "b stop", "c stop", "a destroy Door",
                            "b destroy", "c destroy", "stopped", "a start Door", "b start", "c start"));
    EXPECT_TRUE(director->IsPlaying());
    director->Stop();
    // Does nothing and gives no notice, as the director is already stopped.
    director->Stop();
    EXPECT_EQ(stops, 2);
}
} // namespace
