#include "app/localserver/LocalPlayer.h"
#include "engine/io/File.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using Game::LocalPlayers, Game::LocalServer;

namespace {
constexpr Game::LocalPlayer::Template Bread{.genre = 5, .detail = 1};
constexpr Game::LocalPlayer::Template Pistol{.genre = 2, .detail = 1};

struct StoredAccounts : testing::Test {
    // What a server finds that begins with the folder as it is.
    std::unique_ptr<LocalPlayers> Start() {
        server = std::make_unique<LocalServer>();
        return std::make_unique<LocalPlayers>(*server, folder);
    }

    const std::string folder = Engine::Path::DataFolder() + "/accounts";
    std::unique_ptr<LocalServer> server;
};

TEST_F(StoredAccounts, AreTheSameAfterARestartWhoeverComesFirst) {
    auto players = Start();
    players->Get("tomo");
    auto& mika = players->Get("mika");
    const auto role = mika.record.roleid();
    mika.record.set_name("Mika");
    mika.Give(Bread, 2);
    mika.Give(Bread, 3);
    const auto pistol = mika.Give(Pistol);
    mika.Give(Pistol);
    EXPECT_TRUE(mika.Take(Bread, 4));
    EXPECT_FALSE(mika.Take(Bread, 2)) << "only one is left";
    mika.SetTask(3, 4, 5);
    players->Save();

    players = Start();
    auto& again = players->Get("mika");
    EXPECT_EQ(again.record.roleid(), role);
    EXPECT_EQ(again.record.name(), "Mika");
    EXPECT_EQ(again.Items().size(), 3u) << "bread in one pile, and two pistols";
    EXPECT_EQ(again.FindItem(pistol->guid())->genre(), 2u);
    EXPECT_EQ(again.Task(3, 4), 5);
}

TEST_F(StoredAccounts, PutADamagedFileAside) {
    auto players = Start();
    players->Get("mika").Give(Bread);
    players->Save();
    const std::string file = Engine::Folder::Files(folder).at(0);
    Engine::File::Write(file, Engine::File::ReadText(file).substr(0, 50));

    Testing::ExpectError("is put aside");
    EXPECT_TRUE(Start()->Get("mika").Items().empty());
    EXPECT_TRUE(Engine::File::Exists(file + ".broken"));
}
} // namespace
