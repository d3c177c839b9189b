// The real program as a publisher and her players use it, over several releases.
#include "engine/io/File.h"
#include "engine/io/Process.h"
#include "engine/text/Text.h"
#include "testing/Nginx.h"
#include <filesystem>
#include <gmock/gmock.h>

using namespace Engine;
using testing::HasSubstr;

namespace {
// Plays a publisher who packs into `shop`, which the server offers, and a player whose installed
// game is a copy of it. Each style works in a folder of its own, so the runs don't meet.
struct Releases : testing::TestWithParam<const char*> {
    const std::string base = Path::DataFolder() + "/" + GetParam();
    const std::string shop = base + "/shop"; // what the publisher packs and serves
    const std::string screens = base + "/content/Lua/Screens.lua";

    // Two programs that differ in one byte, but not in their dates and lengths.
    const std::string first = base + "/first/squad";
    const std::string second = base + "/second/squad";

    void SetUp() override {
        Folder::Create(base);
        CopyFolder("content", base + "/content");
        for (const std::string& program : {first, second}) {
            Folder::Create(Path::FolderOf(program));
            std::filesystem::copy_file(Path::FolderOf(Process::OwnProgram()) + "/squad", program); // with its rights
        }
        File::Append(first, "1");
        File::Append(second, "2");
        // Comes after both appends, since writing to a file changes its date.
        std::filesystem::last_write_time(second, std::filesystem::last_write_time(first));
    }

    // Deletes the target first. Otherwise files that only the older copy had would stay, and
    // copying over existing files would fail.
    static void CopyFolder(const std::string& from, const std::string& to) {
        Folder::Delete(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    }

    std::string Run(std::vector<std::string> command) const {
        Process program(std::move(command), base + "/told.txt");
        EXPECT_TRUE(program.Wait(std::chrono::minutes(2)));
        return File::ReadText(base + "/told.txt");
    }

    // Packs the content with a text that tells which release it is.
    std::string Pack(const std::string& program, const std::string& package, const std::string& text) const {
        // Starts from the original script rather than the copy, which no longer contains `There is
        // no screen` after the first call.
        File::Write(screens, Text::Replace(File::ReadText("content/Lua/Screens.lua"), "There is no screen", text));
        return Run({program, "pack", "--release", "--as-patch", "--style", GetParam(), "--content", base + "/content",
                    "--package", package, "--key", base + "/key"});
    }

    // Starts an installed game, which ends with that text as soon as it has logged in.
    std::string Play(const std::string& program, const std::string& package, const std::string& data) const {
        // No screen is called `none`, so the game reports that with the text that Pack has put
        // into the script. This shows which release's scripts are running.
        return Run({program, "--headless", "--screen", "none", "--package", package, "--data", base + data,
                    "--patch-server", server.Address()});
    }

    // Has to stay below `shop`, from which its folder is made. It is there before SetUp runs,
    // while the packages it serves come later.
    const Testing::Nginx server{shop + "/server"};
};

TEST_P(Releases, ANewProgramLocksNoInstalledGameOut) {
    const std::string phone = base + "/phone";
    Pack(first, shop, "Release 1");
    CopyFolder(shop, phone);
    Pack(first, shop, "Patch 1");
    EXPECT_THAT(Play(first, phone, "/data"), HasSubstr("Patch 1"));

    const std::string kept = base + "/kept";
    // Keeps the first program's package as it was before the second release. It serves below to
    // make a late patch for the old app, and at the end as the old app itself.
    CopyFolder(shop, kept);
    EXPECT_THAT(Pack(second, shop, "Release 2"), HasSubstr("in " + shop + "/server/10123/"));
    EXPECT_THAT(Play(first, phone, "/data"), HasSubstr("Patch 1"));

    Pack(first, kept, "Late patch");
    // Only the old app's folder goes back to the shop, so the second release beside it stays as it
    // is.
    CopyFolder(kept + "/server/10123", shop + "/server/10123");
    EXPECT_THAT(Play(first, phone, "/data"), HasSubstr("Late patch"));

    // Replaces the installed package but not `/data`, as an update of the app does.
    CopyFolder(shop, phone);
    EXPECT_THAT(Play(second, phone, "/data"), HasSubstr("Release 2")) << "over the data of the old app";
    Pack(second, shop, "Patch 2");
    EXPECT_THAT(Play(second, phone, "/data"), HasSubstr("Patch 2"));
    // The second program's patch must leave the old app's folder alone, which therefore still has
    // the size of the late patch in `kept`.
    EXPECT_EQ(Folder::Size(shop + "/server/10123"), Folder::Size(kept + "/server/10123")) << "it is served on";

    Folder::Delete(shop + "/server/10123");
    // The link's target is relative to the link's own folder, so whoever asks for 10123 gets what
    // lies in 10124. The old app then finds a release that isn't for its program, and has to tell
    // the player so. It starts with the unused data folder `/old`.
    std::filesystem::create_directory_symlink("10124", shop + "/server/10123");
    EXPECT_THAT(Play(first, kept, "/old"), HasSubstr("Please get the new version of the app."));
}

INSTANTIATE_TEST_SUITE_P(Styles, Releases, testing::Values("new", "old", "small"),
                         [](const auto& style) { return style.param; });
} // namespace
