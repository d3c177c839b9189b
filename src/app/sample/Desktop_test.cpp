#include "app/sample/Desktop.h"
#include "engine/input/Input.h"
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/scene/Scene.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

using testing::HasSubstr;

// Runs the real program on a virtual display; Desktop_test.sh plays it.
TEST(Desktop, TheLevelIsWonWithMouseAndKeysInAWindow) {
    const std::string program = Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad";
    const std::string folder = Engine::Path::DataFolder();
    const int status = std::system(("xvfb-run -a src/app/sample/Desktop_test.sh " + program + " " + folder).c_str());
    const std::string told = Engine::File::ReadText(folder + "/told.txt");
    EXPECT_EQ(status, 0) << told;
    EXPECT_THAT(told, HasSubstr("Won after"));
}

TEST(Desktop, TheWheelPinchesAboutTheMouse) {
    Engine::Scene::New("Desktop")->Add<Sample::Desktop>();
    Engine::InputFeed::MoveMouse({640, 360});
    const auto gapAfter = [](float steps) {
        Engine::InputFeed::TurnWheel(steps);
        Testing::StepFrames(3);
        const auto& touches = Engine::Input::Touches();
        return touches.size() == 2 ? Engine::Distance(touches[0].position, touches[1].position) : 0;
    };
    const float narrow = gapAfter(1);
    const float wide = gapAfter(1);
    EXPECT_GT(narrow, 0);
    EXPECT_GT(wide, narrow);
    EXPECT_LT(gapAfter(-1), wide);
    Testing::StepSeconds(1);
    EXPECT_TRUE(Engine::Input::Touches().empty());
}
