/*
 * Plays small timelines through the scripts' interface and checks both their effect and what
 * remains afterwards. Load writes a timeline and its prefab as files, Play starts them from Lua
 * with callbacks that count in global variables, and the tests then step time forward and compare.
 */
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/timeline/TimelineMgr.h"
#include "game/assets/Assets.h"
#include "testing/ComicTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct TimelineTest : ComicTest {
    // A prefab with a canvas and a camera, "Eye", that plays these tracks.
    void Load(const std::string& tracks) {
        AddFile("Resources/Timeline/Test.timeline", R"({"length": 2, "tracks": [)" + tracks + "]}");
        AddFile("Resources/Timeline/Test.prefab", R"({
            "components": [{"type": "Director", "timeline": "Timeline/Test.timeline"}], "children": [
              {"name": "Canvas", "components": [{"type": "UiRect"}, {"type": "Canvas"}]},
              {"name": "Eye", "components": [{"type": "Camera", "isParallel": true}]}]})");
    }

    void Play() {
        // The speed is noted inside the end callback, which shows that it is already back to
        // normal when the callback runs.
        RunLua("Game.TimelineMgr.Ins:Play('Test.prefab', function() began = (began or 0) + 1 end, "
               "function() ended = (ended or 0) + 1  scaleThen = Engine.Time.Scale() end)");
    }

    static Ref<Camera> Eye() { return Scene::Find("Eye")->Get<Camera>(); }
};

TEST_F(TimelineTest, ZoomsSlowsDownAndLeavesNothingBehind) {
    Load(R"({"type": "Game.Timeline.TL_Track", "object": "Eye", "clips": [
              {"type": "Game.Timeline.TL_CameraSizeClip", "start": 0, "length": 1, "From": 5, "To": 3}]},
            {"clips": [{"type": "Game.Timeline.TL_TimeScale", "start": 1, "length": 0.5, "From": 1, "To": 0.2}]})");
    // The second round would reveal what the first left behind, such as a doubled end callback or
    // another canvas camera.
    for (int play = 1; play <= 2; ++play) {
        Play();
        EXPECT_EQ(Camera::Main()->layers, 0) << "the world is hidden";
        StepSeconds(0.5);
        // Halfway through the first clip: 5 + (3 - 5) * 0.5 = 4.
        EXPECT_NEAR(Eye()->halfHeight, 4, 0.05);
        EXPECT_EQ(Scene::Find("Canvas")->Parent()->AllBelow<Camera>().size(), 2) << "its own and the canvas's";
        // The constant curve sets the speed to 0.2 as soon as the second clip begins.
        EXPECT_TRUE(StepUntil([] { return Time::Scale() < 0.3f; }, 20));
        EXPECT_TRUE(StepUntil([] { return !TimelineMgr::Ins()->currentPlayableDirector; }, 20));
        EXPECT_EQ(Eval<int>("ended"), play);
        EXPECT_EQ(Eval<float>("scaleThen"), 1);
        // With -1 every bit of the mask is set, so each layer is drawn again.
        EXPECT_EQ(Camera::Main()->layers, -1);
    }

    RunLua("Game.TimelineMgr.Ins:Play('None.prefab', nil, function() ended = ended + 1 end)");
    // Two from the loop and one from the prefab that doesn't exist.
    EXPECT_EQ(Eval<int>("ended"), 3) << "whoever waits for it goes on";
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("can not play timeline")));
}

TEST_F(TimelineTest, TheSampleUsesEveryKindOfClip) {
    std::set<std::string> kinds;
    const auto timeline =
        Assets::Load<Engine::Timeline>("Assets/_Game/AssetBundle/Timeline/Meeting.timeline", Assets::Way::Temp10);
    for (const auto& track : timeline->tracks)
        for (const auto& clip : track->clips) kinds.emplace(clip->DynamicType().Name());
    // One for each clip struct in TimelineClips.h; a new kind needs a clip in the sample and a
    // higher number here.
    EXPECT_EQ(kinds.size(), 11);
    RunLua("Game.TimelineMgr.Ins:Play('Meeting.prefab')");
    EXPECT_TRUE(StepUntil([] { return !TimelineMgr::Ins()->currentPlayableDirector; }, 40));
}
} // namespace
