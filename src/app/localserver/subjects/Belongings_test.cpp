/*
 * Plays a logged-in client against the local server, largely through Lua, and checks what the
 * player has after each step. The formation test sends one valid change and then several that must
 * be refused. The account tests keep accounts in a folder and move the player from server to
 * server, with files damaged or the disk full in between.
 */
#include "engine/io/File.h"
#include "testing/FullDisk.h"
#include "testing/LoggedInTest.h"
#include <optional>

namespace {
class FormationTest : public Testing::LoggedInTest {
  protected:
    // Returns the leader's card, weapon, first helper and first rune, by guid.
    std::string Leader() {
        // The getters are functions because ipairs stops at the first nil, so an empty slot would
        // cut the list short. Each missing item yields 0.
        return Eval(R"((function()
            local group, guids = Game.EquipManager.GetCardGroup(1, 0), {}
            for _, get in ipairs {function() return group.MainCharacterCard end, function() return group.Weapon end,
                                  function() return group:GetDeputyCharacterCard(0) end,
                                  function() return group:GetRuneItem(0) end} do
                local item = get()
                guids[#guids + 1] = item and item.Guid or 0
            end
            return table.concat(guids, ' ')
        end)())");
    }

    void Lead(const std::string& groups) { Call("UpdateFormation", R"({"id": 1, "groups": [)" + groups + "]}"); }
};

TEST_F(FormationTest, KeepsHelpersAndRunesAndRefusesWhatIsNotThere) {
    ASSERT_EQ(Leader(), "1 2 0 0") << "a girl, and then her weapon";
    const int rune = Eval<int>("(function() local all = Game.EquipManager.NewItemList() "
                               "Game.EquipManager.GetAllRunes(all, 0) return all[0].Guid end)()");
    const std::string runes = R"("runes": [)" + std::to_string(rune) + "]";
    Lead(R"({"card": 3, "weapon": 4, "deputies": [5], )" + runes + R"(}, {"card": 1, "weapon": 2})");
    const std::string kept = "3 4 5 " + std::to_string(rune);
    EXPECT_EQ(Leader(), kept);

    // In order: the leader as her own helper, one weapon for two girls, no leader, a card as
    // weapon, four helpers, an unknown guid, and no groups. Each must leave the formation as it
    // was.
    Testing::AllowError("refuses UpdateFormation");
    for (const std::string refused : {
             R"({"card": 1, "weapon": 2, "deputies": [1]})",
             R"({"card": 1, "weapon": 2}, {"card": 3, "weapon": 2})",
             R"({"card": 0, "weapon": 2}, {"card": 1})",
             R"({"card": 1, "weapon": 3})",
             R"({"card": 1, "deputies": [3, 5, 0, 0]})",
             R"({"card": 999})",
             "",
         }) {
        Lead(refused);
        EXPECT_EQ(Leader(), kept) << refused;
    }
    // A new login shows that the server kept the formation, not only the client.
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Leader(), kept);
}

// The player on one server after the other, each of which finds the accounts that the last has kept.
class KeptAccountTest : public Testing::LoggedInTest {
  protected:
    void MoveToNextServer() {
        // The keeper was built on the server, so it has to go before emplace destroys the old one.
        keeper.reset();
        next.emplace();
        keeper.emplace(*next, folder);
        RunLua("Account.LogIn('mika', '127.0.0.1', " + std::to_string(next->Port()) + ")");
        ASSERT_TRUE(Testing::WaitUntil([&] { return Eval("Account.state") == "in"; }));
        // Fills CafeServer.state, which State reads.
        Call("Cafe", "{}");
    }

    // Returns her cards, gold, girls, girls in the cafe, and the latest mail.
    std::string State() {
        return Eval(R"(table.concat({#Account.Cards(), Game.Player.me.gold, #Game.Player.me.Girls,
            #CafeServer.state.girls, Account.Mails()[1].title}, ' '))");
    }

    const std::string folder = Engine::Path::DataFolder() + "/accounts";
    std::optional<Game::LocalServer> next;
    std::optional<Game::LocalAccounts> keeper;
};

// Whatever happened to her account, she has what a new player gets.
TEST_F(KeptAccountTest, ADamagedOneLeadsToANewPlayerWhoIsTold) {
    MoveToNextServer();
    Call("LevelEnd", R"({"level": 1, "stars": 3, "coins": 100})");
    // The 400 gold are the 300 of a new player and the 100 from the level.
    const std::string kept = "3 400 6 3 mail.firstWin.title";
    ASSERT_EQ(State(), kept);

    const std::string path = folder + "/" + Eval("Game.Player.me.id") + ".json";
    const Engine::Bytes whole = Engine::File::ReadBytes(path);
    // Each round flips one bit in a fresh copy: at the start, at a quarter, in the middle and near
    // the end.
    for (const std::size_t place : {std::size_t(0), whole.size() / 4, whole.size() / 2, whole.size() - 3}) {
        Engine::Bytes damaged = whole;
        damaged[place] ^= 4;
        Engine::File::Write(path, damaged);
        Testing::ExpectError("is put aside");
        MoveToNextServer();
        EXPECT_EQ(State(), "3 300 6 3 mail.lost.title");
    }
    Engine::File::Write(path, whole);
    MoveToNextServer();
    EXPECT_EQ(State(), kept);
}

TEST_F(KeptAccountTest, SheIsToldWhileHerProgressCantBeSaved) {
    MoveToNextServer();
    RunLua("warnings = 0  S2C.commands.Unsaved = function() warnings = warnings + 1 end");
    {
        const Testing::FullDisk full(100);
        for (int i = 0; i < 2; ++i) Call("LevelEnd", R"({"level": 1, "stars": 0, "coins": 100})");
    }
    Testing::ExpectError("can't write");
    // Two changes went unsaved, yet she is told once.
    EXPECT_EQ(Eval<int>("warnings"), 1);

    const auto saved = [&] { return Engine::File::ReadBytes(folder + "/" + Eval("Game.Player.me.id") + ".json"); };
    const Engine::Bytes old = saved();
    // Time passes without another change, so the server itself must try again to save.
    Testing::StepSeconds(6);
    EXPECT_NE(saved(), old) << "there is room again";
    MoveToNextServer();
    // 300 to begin with and twice 100, so the coins of both levels survived the full disk.
    EXPECT_EQ(Eval<int>("Game.Player.me.gold"), 500);
}
} // namespace
