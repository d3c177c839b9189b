// Kills a patching process at random moments.
#include "app/startup/versions/VersionControl.h"
#include "engine/io/File.h"
#include "game/package/Dir.h"
#include "testing/Kills.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"

namespace {
using namespace Engine;
using namespace Game;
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

    bool PatchFrom(const std::string& address) {
        Connect(address, GetParam());
        return Patch() == UpdaterErrorCode::None;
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
    Publish(before);
    InstallPackage();
    installedManifest = File::ReadBytes(Dir::storage() + VersionControl::FileName);
    Publish(after);
    Testing::Nginx server(served);

    Testing::KillAtRandom({.reinstall = [&] { Reinstall(); },
                           .patch = [&] { return PatchFrom(server.Address()); },
                           .expectWhole = [&] { ExpectWholeFiles(); },
                           .expectDone = [&] { ExpectServersFiles(); }});
}
} // namespace
