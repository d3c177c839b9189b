/*
 * Plays comics in a full game and lets tests watch them through Lua. SetUp opens the comic screen
 * and defines the Lua helpers that look at it, so it has to come before Play. Play writes its
 * lines to a new settings file and hands over to PlayFile, whose end callback counts in ends and
 * skips. Tests then use Comes to wait for a state and Touch to tap.
 */
#include "testing/ComicTest.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/script/Lua.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "game/combat/skills/Tags.h"
#include "game/maps/Map.h"

namespace Testing {
using namespace Engine;

void ComicTest::SetUp() {
    StartAllSystems();
    Game::Map::ReleaseLuaCB(); // the sample would open its menu
    Scene::New("Map")->Add<Game::Map>();
    const auto world = Scene::New("World");
    world->SetTag(std::string(Game::Tags::TAG_MAINCAMER));
    world->Add<Camera>();
    RunLua(R"(
        UI.Open('UI_Cartoon')
        screen = Game.CartoonMgr.Ins
        function named(name)
            local objects = screen:GetCartoonNow():GetObject(name)
            return #objects > 0 and objects[0] or nil
        end
        function ui(path) return Engine.Scene.Find('UI_Cartoon/' .. path, 1) end
        function text(object) return object:Get('Engine.UiText').text end)");
}

void ComicTest::Play(const std::string& lines) {
    // Counts on through the whole run, so the names go test/1, test/2 and so on and no two calls
    // share a file.
    static int number = 0;
    const std::string name = "test/" + std::to_string(++number);
    AddFile("Setting/Cartoon/" + name + ".txt", "section start\n" + lines + "\n");
    PlayFile(name);
}

void ComicTest::PlayFile(const std::string& name) {
    const auto screen = Scene::All<Game::CartoonMgr>().at(0);
    // Captures the fixture, which therefore has to outlive the comic.
    const auto ended = [this](int times) {
        ++ends;
        skips = times;
    };
    screen->Play({name}, ended, /*pPreloadEnd=*/{}, /*force=*/false);
    StepFrames();
}

// A Lua error counts as "not yet", and each try clears the one before. If an object turns up on
// the third try, problem ends empty; if the last try still raises an error, its text fails the
// test. An expression that merely stays false fails nothing here, so the caller has to check the
// result.
bool ComicTest::Comes(const std::string& expression, double maxSeconds) {
    std::string problem; // an object may still be missing
    const auto isTrue = [&] {
        try {
            problem.clear();
            return Eval<bool>(expression);
        } catch (const LuaError& error) {
            problem = error.what();
            return false;
        }
    };
    const bool hasCome = StepUntil(isTrue, maxSeconds);
    EXPECT_EQ(problem, "");
    return hasCome;
}

void ComicTest::Touch() {
    constexpr double betweenTouches = 0.25;
    // Waiting first keeps touches in a row at least a quarter of a second apart.
    StepSeconds(betweenTouches);
    const Vec2 place = Screen::Size() * 0.5f;
    InputFeed::Press(0, place);
    // Steps between press and lift so that the game gets to see the finger down.
    StepFrames();
    InputFeed::Lift(0, place);
    StepFrames();
}
} // namespace Testing
