// A comic's frame with three girls, at 1280 by 720, shall cost at most 40 times copying its pixels.
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "testing/ComicTest.h"
#include <benchmark/benchmark.h>
#include <cstring>

using namespace Engine;

namespace {
void CopyPixels(benchmark::State& state) {
    // 921,600 pixels, as many as in a frame of 1280 by 720. The buffers are made before the loop,
    // so only the copying is timed.
    const std::vector<Color32> from(1280 * 720);
    std::vector<Color32> to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size() * sizeof(Color32));
        benchmark::DoNotOptimize(to.data());
    }
}

BENCHMARK(CopyPixels);

class Comic : public Testing::ComicTest {
  public:
    Comic() {
        // Called by hand, because here no test runner prepares the fixture. The comic then plays
        // for four seconds before anything is timed.
        SetUp();
        Play("call backdrop (Cartoon/schoolyard)\n story 1,1, 2,1, 3,1, 1   comic.morning.2");
        Testing::StepSeconds(4);
    }

  private:
    // The test framework declares it pure virtual; without a body the class couldn't be created.
    void TestBody() override {}
};

void ComicFrame(benchmark::State& state) {
    // Made on the first call and never deleted, so later calls go on with the same comic and no
    // teardown runs at exit.
    static Comic& comic = *new Comic;
    benchmark::DoNotOptimize(&comic);
    for (auto _ : state) {
        App::Step(0.02);
        benchmark::DoNotOptimize(RenderTexture::Screen().Pixels());
    }
}

BENCHMARK(ComicFrame);
} // namespace
