// A patch of 2,000 small files from nginx, beside curl fetching and writing the same files over one connection. Neither
// forces them onto the disk. The patch is all of it: the version check, the signature, and the final check of all
// files.
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/scene/App.h"
#include "game/package/Dir.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include <benchmark/benchmark.h>
#include <thread>

using namespace Engine;
using namespace std::chrono_literals;

namespace {
using Kind = Testing::PatchTest::UpdaterKind;

constexpr int FileCount = 2'000;
constexpr int FileBytes = 4'096;
constexpr int FolderCount = 20;

double SecondsOf(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

class Setup : public Testing::PatchTest {
  public:
    Setup() {
        for (int i = 0; i < FileCount; ++i)
            files[Text::Format("folder{0}/{1}.u", i % FolderCount, i)] = Text::PadLeft(Text::Of(i), FileBytes);
        Publish({});
        InstallPackage();
        installedManifest = Stored("version.data");
        Publish(files);

        const std::string bundles = server.Address() + serverBundles.substr(served.size());
        std::string list;
        for (auto& [name, text] : files)
            list += Text::Format("url = \"{0}{1}\"\noutput = \"{2}{1}\"\n", bundles, name, Game::Dir::storage());
        File::Write(served + "curl.txt", list);
    }

    double TimeCurl() {
        Reinstall();
        return SecondsOf([&] {
            Process curl({"curl", "--silent", "--fail", "--create-dirs", "--config", served + "curl.txt"});
            if (curl.Wait(5min) != 0) throw Error("curl has failed");
        });
    }

    // The per-frame updater needs a frame for each file, so its frames follow each other at once.
    double TimePatch(Kind kind) {
        Reinstall();
        Connect(server.Address(), kind);
        Game::Logger::SetLevel(static_cast<int>(Game::Logger::Level::None));
        const double seconds = SecondsOf([&] {
            for (const RoutineHandle patch = Start(CheckAndUpdate()); !patch.Done();) {
                App::Step(Testing::FrameSeconds);
                if (kind == Kind::Threaded) std::this_thread::sleep_for(1ms);
            }
        });

        for (auto& [name, text] : files)
            if (Stored(name) != text) throw Error("the patch has left out " + name);
        return seconds;
    }

  private:
    void TestBody() override {}

    // The last folder is only moved away: deleting it would keep the disk busy during the next run.
    void Reinstall() {
        File::Move(Path::DataFolder(), Path::DataFolder() + Text::Of(++installations));
        Folder::Create(Game::Dir::storage());
        File::Write(Game::Dir::storage() + "version.data", installedManifest);
    }

    int installations = 0;
    Files files;
    std::string installedManifest;
    Testing::Nginx server{served};
};

void Patch(benchmark::State& state, Kind kind) { // "ratio" is at most 1.3
    static Setup setup;
    double curlSeconds = 0;
    double patchSeconds = 0;
    for (auto _ : state) {
        curlSeconds += setup.TimeCurl();
        const double seconds = setup.TimePatch(kind);
        patchSeconds += seconds;
        state.SetIterationTime(seconds);
    }
    state.counters["curl_ms"] = benchmark::Counter(curlSeconds * 1000, benchmark::Counter::kAvgIterations);
    state.counters["ratio"] = patchSeconds / curlSeconds;
}

BENCHMARK_CAPTURE(Patch, Threaded, Kind::Threaded)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Patch, PerFrame, Kind::PerFrame)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
} // namespace
