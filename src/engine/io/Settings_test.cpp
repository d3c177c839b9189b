/*
 * Checks that settings survive the process, and what happens when the file is broken, unreadable,
 * unwritable or another program's. The store lives as long as its process and fixes its path at
 * first use, so the other runs are played by child processes of EXPECT_EXIT. The test's own
 * process sets its data folder before it first asks for a setting, and then reads what the child
 * has left.
 */
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

// Serves as key and as value. It holds the characters that are escaped, and also a real backslash
// before an n, which must not come back as a line end.
static const std::string awkward = "tab\t, line\r\n, back\\slash\\n, 中文, \"quotes\"";

// Another process writes the settings into this folder, and ends.
static std::string WrittenByAnotherRun(bool withSave) {
    const std::string folder = Path::DataFolder() + "/run";
    // std::_Exit skips the exit handlers, so that file can only come from Save; std::exit runs
    // them, and they have to do the saving.
    EXPECT_EXIT(
        {
            Path::SetFolders({.data = folder});
            Settings::SetInt("int", -2147483647 - 1);
            Settings::SetFloat("float", 0.1f);
            Settings::SetText(awkward, awkward);
            Settings::SetText("long", std::string(100000, 'x'));
            Settings::SetInt("gone", 1);
            Settings::Delete("gone");
            if (withSave) Settings::Save();
            withSave ? std::_Exit(0) : std::exit(0);
        },
        testing::ExitedWithCode(0), "");
    return folder;
}

TEST(Settings, OutliveTheRun) {
    for (bool withSave : {false, true}) {
        const std::string folder = WrittenByAnotherRun(withSave);
        EXPECT_TRUE(File::Exists(folder + "/settings.txt"));
        // Only after the last child has ended, since the child's folder is derived from the data
        // folder set here.
        if (withSave) Path::SetFolders({.data = folder});
    }
    EXPECT_EQ(Settings::GetInt("int"), -2147483647 - 1);
    EXPECT_EQ(Settings::GetFloat("float"), 0.1f);
    EXPECT_EQ(Settings::GetText(awkward), awkward);
    EXPECT_EQ(Settings::GetText("long").size(), 100000u);
    EXPECT_FALSE(Settings::Has("gone"));
}

TEST(Settings, ReachTheDiskWhileTheGameRuns) {
    App::Step(0.1);
    Settings::SetInt("int", 5);
    // Nothing calls Save here: the steps themselves must bring the change to the disk.
    for (int i = 0; i < 3; ++i) App::Step(1);
    EXPECT_EQ(File::ReadText(Path::DataFolder() + "/settings.txt"), "i\tint\t5\n");
}

TEST(Settings, DefaultsAndBrokenLines) {
    // In turn: a number with a rest, an empty line, one without tabs, a good one, and a float
    // without digits or line end. The bad ones must not cost the good one.
    File::Write(Path::DataFolder() + "/settings.txt", "i\tbad\t12x\n\nnonsense\ni\tgood\t7\nf\tcut\t");
    EXPECT_EQ(Settings::GetInt("good"), 7);
    EXPECT_FALSE(Settings::Has("bad"));
    EXPECT_FALSE(Settings::Has("cut"));
    EXPECT_EQ(Settings::GetInt("none"), 0);
    EXPECT_EQ(Settings::GetInt("none", 5), 5);
    // The key exists but holds an int, so asking for a text gives the default. Setting a text then
    // changes its kind.
    EXPECT_EQ(Settings::GetText("good", "otherwise"), "otherwise");
    Settings::SetText("good", "text");
    EXPECT_EQ(Settings::GetText("good"), "text");
    Settings::DeleteAll();
    EXPECT_FALSE(Settings::Has("good"));
}

TEST(Settings, OfAnotherProgramStay) {
    const std::string folder = WrittenByAnotherRun(/*withSave=*/true);
    // The child sees its own change in memory, although neither Save nor its exit may write it.
    // The parent then finds the old text on the disk.
    EXPECT_EXIT(
        {
            Path::SetFolders({.data = folder});
            Settings::StopSaving();
            Settings::SetText("long", "changed");
            Settings::Save();
            std::exit(Settings::GetText("long") == "changed" ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
    Path::SetFolders({.data = folder});
    EXPECT_EQ(Settings::GetText("long").size(), 100000u);
}

TEST(Settings, ThatCantBeReadJustNowAreNotReplaced) {
    const std::string folder = Path::DataFolder() + "/run";
    Folder::Create(folder);
    std::filesystem::create_symlink("/proc/self/mem", folder + "/settings.txt"); // reading it fails
    // The value still works in memory, and the failed read must show up in the child's error
    // output.
    EXPECT_EXIT(
        {
            Path::SetFolders({.data = folder});
            Settings::SetInt("int", 1);
            Settings::Save();
            std::exit(Settings::GetInt("int") == 1 ? 0 : 1);
        },
        testing::ExitedWithCode(0), "reading the settings");
}

// By then the containers of the main thread are gone.
TEST(Settings, ThatCannotBeSavedAreLoggedWhenTheRunEnds) {
    // The setting comes before the folder of the same name, so the Store starts without a file to
    // read and it is the write at the exit that fails.
    const std::string folder = Path::DataFolder() + "/run";
    EXPECT_EXIT(
        {
            Path::SetFolders({.data = folder});
            new Log::Listener([](auto, auto, auto) {}); // lives to the very end
            Settings::SetInt("int", 1);
            Folder::Create(folder + "/settings.txt");
            std::exit(0);
        },
        testing::ExitedWithCode(0), "saving the settings");
}
