#include "app/sample/Play.h"
#include "engine/bundle/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/screen/UI_Fight.h"
#include "testing/GameTest.h"
#include "testing/Memory.h"
#include <iostream>
#include <random>

using namespace Engine;

namespace {
// Presses, drags and lifts three fingers at random on the lower half of the screen, where the controls are.
class Monkey {
  public:
    explicit Monkey(unsigned seed) : random(seed) {}

    void Act() {
        if (random() % 4 != 0) return;
        const int finger = static_cast<int>(random() % 3);
        const Vec2 place{float(random() % Screen::Width()), float(random() % (Screen::Height() / 2))};
        const auto feed = std::array{&InputFeed::Press, &InputFeed::Move, &InputFeed::Lift}[random() % 3];
        feed(finger, place);
    }

  private:
    std::mt19937 random;
};

struct Footprint {
    int objects = 0;
    std::size_t heapBytes = 0;
};

class Soak : public Testing::GameTest {
  protected:
    // Random input for some seconds; then every fourth pair of levels is played to its end, and the others are left.
    static void Play(int round) {
        ASSERT_TRUE(Sample::EnterLevel(1 + round % 2, /*seed=*/round + 1));
        Monkey monkey(round);
        for (int frame = 0; frame < 300; ++frame) {
            monkey.Act();
            Testing::StepFrames(1, 1.0 / 30);
        }
        InputFeed::Clear();
        if (round / 2 % 4 != 3) return;

        Game::UI_Fight::RequestAutoFight(true);
        EXPECT_TRUE(Sample::RunLevel([] {}, [](const std::string&) {}));
    }

    static Footprint Leave() {
        Scene::LoadNow("Empty");
        Testing::StepSeconds(30, 0.5); // until timed caches are empty
        Resources::UnloadUnused();
        Testing::StepFrames(2);
        const std::vector<std::string> log = Testing::TakeErrors();
        EXPECT_THAT(log, testing::IsEmpty());
        (void)Testing::TakeLog();

        Footprint footprint{.heapBytes = Testing::HeapBytes()};
        Object::ForEachLive([&](Object&) { ++footprint.objects; });
        return footprint;
    }
};

// For a long run by hand: SQUAD_SOAK_LEVELS=200 build/checked/test_sample --gtest_filter='Soak.*'
TEST_F(Soak, LevelAfterLevelLeavesNothingBehind) {
    const char* wanted = std::getenv("SQUAD_SOAK_LEVELS");
    const int rounds = wanted ? std::atoi(wanted) : 4;
    StartAllSystems();

    Footprint warm;
    Footprint last;
    for (int round = 0; round < rounds; ++round) {
        SCOPED_TRACE(round);
        Play(round);
        last = Leave();
        if (round < rounds / 2) warm = last;
        if (wanted)
            std::cout << "level " << round + 1 << ": " << last.objects << " objects, " << last.heapBytes / 1024
                      << " KB\n";
    }
    EXPECT_LE(last.objects, warm.objects + warm.objects / 50);
    EXPECT_LE(last.heapBytes, warm.heapBytes + warm.heapBytes / 10);
}
} // namespace
