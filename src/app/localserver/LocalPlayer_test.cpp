/*
 * Tests how LocalPlayers stores accounts, by saving them, altering the files and starting again on
 * the same folder. Start makes a fresh server each time, so whatever is found afterwards comes
 * from the files. Covered are a plain restart, damaged contents, a file that can't be read, and
 * files that were swapped or copied.
 */
#include "app/localserver/LocalPlayer.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "testing/Log.h"
#include <filesystem>
#include <gtest/gtest.h>

using Game::LocalPlayers, Game::LocalServer;

namespace {
// Bread's genre is the lowest that piles up, while each pistol stays an item of its own. The other
// parts of both templates are 1 by default.
constexpr Game::LocalPlayer::Template Bread{.genre = 5, .detail = 1};
constexpr Game::LocalPlayer::Template Pistol{.genre = 2, .detail = 1};

struct StoredAccounts : testing::Test {
    // What a server finds that begins with the folder as it is.
    std::unique_ptr<LocalPlayers> Start() {
        // This ends the previous server, whose records the earlier players refer to. Those players
        // must not be used any more, only replaced.
        server = std::make_unique<LocalServer>();
        return std::make_unique<LocalPlayers>(*server, folder);
    }

    const std::string folder = Engine::Path::DataFolder() + "/accounts";
    std::unique_ptr<LocalServer> server;
};

TEST_F(StoredAccounts, AreTheSameAfterARestartWhoeverComesFirst) {
    auto players = Start();
    // Another account comes first here, but not after the restart, so a role id that depended on
    // the order would differ.
    players->Get("tomo");
    auto& mika = players->Get("mika");
    const auto role = mika.record.roleid();
    mika.record.set_name("Mika");
    mika.Give(Bread, 2);
    mika.Give(Bread, 3);
    const auto pistol = mika.Give(Pistol);
    mika.Give(Pistol);
    // The pile holds 2 + 3 = 5, so 1 remains and the next call has to fail.
    EXPECT_TRUE(mika.Take(Bread, 4));
    EXPECT_FALSE(mika.Take(Bread, 2)) << "only one is left";
    mika.SetTask(3, 4, 5);
    players->Save();

    const std::string path = folder + "/" + std::to_string(role) + ".json";
    const std::string text = Engine::File::ReadText(path);
    Engine::File::Write(path, "{" + text.substr(text.find(R"("account")"))); // the first ones had no checksum

    players = Start();
    // The reference `mika` went with the old players, so she is looked up anew.
    auto& again = players->Get("mika");
    EXPECT_EQ(again.record.roleid(), role);
    EXPECT_EQ(again.record.name(), "Mika");
    EXPECT_EQ(again.Items().size(), 3u) << "bread in one pile, and two pistols";
    EXPECT_EQ(again.FindItem(pistol->guid())->genre(), 2u);
    EXPECT_EQ(again.Task(3, 4), 5);
}

TEST_F(StoredAccounts, AreWholeOrPutAsideWhateverHappensToTheirFiles) {
    auto players = Start();
    players->Get("mika").Give(Bread);
    players->Get("mika").SetTask(3, 4, 5);
    players->Save();
    const std::string path = Engine::Folder::Files(folder).at(0);
    const std::string whole = Engine::File::ReadText(path);

    std::vector<std::string> damaged{"", "{", whole.substr(0, 50), whole.substr(0, whole.size() - 1), whole + whole};
    // A step of 17 is two bytes and one bit: bit 17 is bit 1 of byte 2, bit 34 is bit 2 of byte 4.
    // All eight positions within a byte get their turn.
    for (std::size_t bit = 0; bit < whole.size() * 8; bit += 17) {
        damaged.push_back(whole);
        damaged.back()[bit / 8] ^= static_cast<char>(1 << bit % 8);
    }
    for (std::size_t i = 0; i < damaged.size(); ++i) {
        Testing::AllowError("is put aside");
        Engine::File::Write(path, damaged[i]);
        players = Start();
        // She had bread in the whole file, so being new shows that nothing of the damaged one was
        // taken in.
        EXPECT_TRUE(players->Get("mika").IsNew()) << damaged[i];
        EXPECT_TRUE(players->HasLost(players->Get("mika")));
        // Each round leaves one more file aside: the first is ".broken", the second ".broken2".
        const auto kept = Engine::File::ReadBytes(path + ".broken" + (i == 0 ? "" : std::to_string(i + 1)));
        EXPECT_EQ(std::string(kept.begin(), kept.end()), damaged[i]);
        EXPECT_FALSE(Engine::File::Exists(path));
    }
}

TEST_F(StoredAccounts, AreNotReplacedWhenTheyCannotBeRead) {
    auto players = Start();
    players->Get("mika").Give(Bread);
    players->Save();
    const std::string path = Engine::Folder::Files(folder).at(0);
    Engine::File::Move(path, path + ".kept");
    std::filesystem::create_symlink(path, path); // reading it fails, even for an administrator
    // The error has to come out of the constructor, instead of the file being put aside.
    EXPECT_THROW(Start(), Engine::Error);
}

TEST_F(StoredAccounts, FindTheirPlayersUnderAnyName) {
    auto players = Start();
    players->Get("mika").Give(Bread, 1);
    players->Get("tomo").Give(Bread, 2);
    players->Save();
    const auto paths = Engine::Folder::Files(folder);
    // Swaps the two names, so each account now lies under the other's role id.
    Engine::File::Move(paths[0], folder + "/a");
    Engine::File::Move(paths[1], paths[0]);
    Engine::File::Move(folder + "/a", paths[1]);

    players = Start();
    players->Get("mika").Give(Bread, 10);
    players->Get("ren").Give(Bread, 3);
    players->Save(); // harms no file of another player
    players = Start();
    // 1 from before the swap and 10 from after it, which shows that Save wrote to the file that
    // was loaded for her.
    EXPECT_EQ(players->Get("mika").Items().at(0)->count(), 11u);
    EXPECT_EQ(players->Get("tomo").Items().at(0)->count(), 2u);
    EXPECT_EQ(players->Get("ren").Items().at(0)->count(), 3u);

    Testing::ExpectError("It repeats");
    // Cuts off the 5 characters of ".json" to build a longer name, so the file that was copied is
    // loaded before its copy.
    Engine::File::Copy(paths[1], paths[0].substr(0, paths[0].size() - 5) + "-copy.json");
    players = Start();
    EXPECT_EQ(players->Get("tomo").Items().at(0)->count(), 2u);
}
} // namespace
