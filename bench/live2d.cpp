// The menu with one girl, updated and painted, shall cost at most 40 times copying a frame's pixels.
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "game/maps/Map.h"
#include "testing/GameTest.h"
#include <benchmark/benchmark.h>
#include <cstring>

using namespace Engine;

namespace {
void CopyFrame(benchmark::State& state) {
    // As many pixels as a frame of 1280 by 720 has. Both buffers are made before the loop, so that
    // the copying alone is timed.
    const std::vector<Color32> from(1280 * 720);
    std::vector<Color32> to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size() * sizeof(Color32));
        benchmark::DoNotOptimize(to.data());
    }
}

BENCHMARK(CopyFrame);

struct Menu : Testing::GameTest {
    Menu() {
        StartAllSystems();
        Game::Map::ReleaseLuaCB(); // this menu opens by itself
        Scene::New("Map")->Add<Game::Map>();
        // A frame passes between adding the map and running the script that opens the panels.
        Testing::StepFrames();
        // The girl arrives through a callback, which needn't run before Load returns. The second
        // of frames after the script gives her time to appear before the measuring starts.
        RunLua(R"(
            for _, name in ipairs {'UI_GirlRoom', 'UI_Girl'} do Game.CanvasCamera.ShowPanel(UI.Open(name)) end
            Game.Live2DMgr.Load(1, 1, function(girl)
                girl:Init()
                girl:SetOffsetType('ui_main')
                girl.orderInLayer = 1
                girl:SetIdelType(true, '')
            end))");
        Testing::StepSeconds(1);
    }

    // The test framework requires a body, though nothing here runs it as a test.
    void TestBody() override {}
};

void MenuFrame(benchmark::State& state) {
    // Built on the first call, before the loop, and never deleted, so that later calls measure the
    // same open menu.
    static Menu& menu = *new Menu;
    benchmark::DoNotOptimize(menu);
    for (auto _ : state) {
        Testing::StepFrames();
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels().data()); // paints it
    }
}

BENCHMARK(MenuFrame);
} // namespace
