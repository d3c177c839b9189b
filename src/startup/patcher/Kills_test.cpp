// Kills a patching process at random moments. For a long run: PATCH_KILLS=1000 test_startup_patcher
// --gtest_filter=*Kill*
#include "engine/io/File.h"
#include "startup/Dir.h"
#include "startup/versions/VersionControl.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include <csignal>
#include <random>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {
using namespace Engine;
using namespace Game;
using Clock = std::chrono::steady_clock;
using Kind = Testing::PatchTest::UpdaterKind;

// This process starts no download and reads no flag, so each child begins as a fresh start of the game does.
class Kills : public Testing::PatchTest, public testing::WithParamInterface<Kind> {
  protected:
    // Half of the bundles come in packs; the others are too large for one, and come singly.
    Files Build(char content) {
        constexpr int Bundles = 30;
        options = {.packType = EPackType::Login, .maxPackBytes = 100'000};
        Files files{{"lua.u", std::string(5'000, content)}};
        for (int i = 0; i < Bundles; ++i)
            files[Text::Format("folder{0}/{1}.u", i % 3, i)] = std::string(i % 2 ? 15'000 + i : 200'000 + i, content);
        return files;
    }

    // Leaves old copies of all bundles in the data folder, so that a half-written one would show.
    void Reinstall() {
        Folder::Delete(Dir::storage());
        for (auto& [name, text] : before) {
            Folder::Create(Path::FolderOf(Dir::storage() + name));
            File::Write(Dir::storage() + name, text);
        }
        File::Write(Dir::storage() + VersionControl::FileName, installedManifest);
    }

    // Patches in a child process, and kills that after `lifetime`. Returns true if it had ended by then.
    bool PatchInChild(const std::string& address, std::optional<Clock::duration> lifetime) {
        const pid_t child = fork();
        if (child == 0) {
            Connect(address, GetParam());
            const bool isDone = Patch() == UpdaterErrorCode::None;
            const std::vector<std::string> errors = Testing::TakeErrors();
            for (const std::string& error : errors) std::fprintf(stderr, "%s\n", error.c_str());
            _exit(isDone && errors.empty() ? 0 : 1);
        }

        if (lifetime) {
            std::this_thread::sleep_for(*lifetime);
            kill(child, SIGKILL);
        }
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFEXITED(status) ? WEXITSTATUS(status) == 0 : WTERMSIG(status) == SIGKILL);
        return WIFEXITED(status);
    }

    void ExpectWholeFiles() {
        for (auto& [name, text] : after) {
            const std::string stored = Stored(name);
            EXPECT_TRUE(stored == text || stored == before.at(name)) << name << " is neither old nor new";
        }
        EXPECT_EQ(StoredManifest()->abinfo.Count(), std::ssize(after));
    }

    void ExpectServersFiles() {
        for (auto& [name, text] : after) EXPECT_TRUE(Stored(name) == text) << name;
        EXPECT_EQ(StoredManifest()->buildVersion, release.version);
    }

    const Files before = Build('o');
    const Files after = Build('n');
    Bytes installedManifest;
};

INSTANTIATE_TEST_SUITE_P(, Kills, testing::Values(Kind::PerFrame, Kind::Threaded), testing::PrintToStringParamName());

TEST_P(Kills, TheNextStartGoesOn) {
    constexpr int MaxKillsInARow = 3;
    const char* wanted = std::getenv("PATCH_KILLS");
    const int killsWanted = wanted ? Text::To<int>(wanted) : MaxKillsInARow;

    Publish(before);
    InstallPackage();
    installedManifest = File::ReadBytes(Dir::storage() + VersionControl::FileName);
    Publish(after);
    Testing::Nginx server(served);

    Reinstall();
    const auto start = Clock::now();
    ASSERT_TRUE(PatchInChild(server.Address(), std::nullopt));
    std::uniform_int_distribution<Clock::rep> moments(0, (Clock::now() - start).count());
    std::mt19937 chance(std::random_device{}());

    for (int kills = 0; kills < killsWanted && !HasFailure();) {
        Reinstall();
        for (int inARow = 0; inARow < MaxKillsInARow; ++inARow, ++kills) {
            if (PatchInChild(server.Address(), Clock::duration(moments(chance)))) break;
            ExpectWholeFiles();
        }
        ASSERT_TRUE(PatchInChild(server.Address(), std::nullopt));
        ExpectServersFiles();
    }
}
} // namespace
