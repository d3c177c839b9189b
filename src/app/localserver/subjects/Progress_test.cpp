/*
 * Sends fights, finds, answers and draws to the local server and checks what the client then
 * knows. State() puts the values that a fight can change into one string, so that a single
 * comparison also catches a change that should not have happened. Tests that log in again show
 * that the values were kept and not merely shown. PoolTest reuses the fixture with a card pool of
 * a single row.
 */
#include "engine/text/Text.h"
#include "testing/LoggedInTest.h"

namespace {
class ProgressTest : public Testing::LoggedInTest {
  protected:
    // Returns gold, level, experience, best stars of the first two levels, and unread mails.
    std::string State() {
        return Eval(R"(table.concat({Game.Player.me.gold, Game.Player.me.level, Game.Player.me.exp,
            Progress.Stars(1), Progress.Stars(2), Game.EmailManager.GetUnReadMailNum()}, ' '))");
    }

    void EndLevel(int level, int stars, int coins) {
        Call("LevelEnd", "{\"level\": " + std::to_string(level) + ", \"stars\": " + std::to_string(stars) +
                             ", \"coins\": " + std::to_string(coins) + "}");
    }
};

TEST_F(ProgressTest, AWinBringsStarsGoldExperienceAndAWeaponOnce) {
    // The last 1 is an unread mail that she has before any fight, so the first wins raise it to 2
    // and 3.
    ASSERT_EQ(State(), "300 1 0 0 0 1");
    EndLevel(1, 0, 20);
    EXPECT_EQ(State(), "320 1 0 0 0 1") << "lost, but the coins are hers";
    EndLevel(1, 2, 100);
    // Two stars bring 40 + 2 * 20 = 80 experience, and the level's first win brings a mail.
    EXPECT_EQ(State(), "420 1 80 2 0 2");
    EndLevel(1, 1, 0);
    // One star brings 60 more: 80 + 60 = 140, less the 100 of level 1, leaves 40 on level 2. The
    // level had stars already, so no mail comes.
    EXPECT_EQ(State(), "420 2 40 2 0 2") << "the best stars stay, and the next level needs 100";
    EndLevel(2, 3, 0);
    const std::string last = "420 2 140 2 3 3";
    EXPECT_EQ(State(), last);

    // Each of the four reports has one number out of range: 4 stars, -1 stars, level 0 and -400
    // coins. They are refused before anything is paid, so the state may not move.
    Testing::AllowError("refuses LevelEnd");
    EndLevel(1, 4, 0);
    EndLevel(1, -1, 0);
    EndLevel(0, 3, 0);
    EndLevel(1, 3, -400);
    EXPECT_EQ(State(), last);

    ASSERT_TRUE(LogIn());
    EXPECT_EQ(State(), last);
    const std::string weapons = "#(function() local all = Game.EquipManager.NewItemList() "
                                "Game.EquipManager.GetAllEquip(all) return all end)()";
    const int before = Eval<int>(weapons);
    RunLua("local ids = {} for _, mail in ipairs(Account.Mails()) do ids[#ids + 1] = mail.id end "
           "Game.EmailManager.ClickGetMailItem(ids, false)");
    ASSERT_TRUE(Settle());
    // The first wins of levels 1 and 2 sent one weapon each, and taking all mails at once has to
    // bring exactly these two.
    EXPECT_EQ(Eval<int>(weapons), before + 2);
}

TEST_F(ProgressTest, AReportThatComesAgainBringsOnlyWhatIsNew) {
    const auto report = [&](int fight, int coins) {
        Call("LevelEnd",
             Engine::Text::Format(R"({{"fight": {0}, "level": 1, "stars": 3, "coins": {1}}})", fight, coins));
        return State();
    };
    // 300 + 100 gold. Three stars bring 100 experience, which just fills level 1 and leaves 0 on
    // level 2.
    const std::string won = "400 2 0 3 0 2";
    EXPECT_EQ(report(7, 100), won);
    EXPECT_EQ(report(7, 100), won);
    // Of the 120 coins 100 are paid already, so 20 are added. The stars of this fight were counted
    // before and bring no more experience.
    EXPECT_EQ(report(7, 120), "420 2 0 3 0 2") << "the last coins";
    // A new number pays its 120 coins in full and 100 experience, but level 1 has its stars, so
    // there is no second mail.
    const std::string wonAgain = "540 2 100 3 0 2";
    EXPECT_EQ(report(8, 120), wonAgain) << "another fight";
    EXPECT_EQ(report(7, 120), wonAgain) << "both come again after a reconnection";
    EXPECT_EQ(report(8, 120), wonAgain);
}

TEST_F(ProgressTest, AGirlWritesAfterTheFirstWinAndRemembersTheAnswer) {
    const auto answer = [&] { return Eval<int>("Game.PhoneMsgMgr.GetLetterNpcReplyInfo(1, 1, 1)"); };
    // The draw puts an entry beside the later letter, and the check at the end needs it to be
    // still there after the next login.
    Call("Draw", R"({"type": 1, "count": 1})");
    EndLevel(1, 1, 0);
    EndLevel(1, 3, 0);
    EXPECT_TRUE(Eval<bool>("Game.PhoneMsgMgr.CheckLetterUnRead()"));
    EXPECT_EQ(answer(), 0);

    Testing::AllowError("refuses AnswerLetter");
    // 99 is no possible answer and is refused, 12 is stored, and 11 is refused because the topic
    // has its answer.
    Call("AnswerLetter", R"({"girl": 1, "topic": 1, "answer": 99})");
    Call("AnswerLetter", R"({"girl": 1, "topic": 1, "answer": 12})");
    Call("AnswerLetter", R"({"girl": 1, "topic": 1, "answer": 11})");
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(answer(), 12);
    RunLua("draws = Game.LuaUtils.CreateListObject()  Game.GachaInfoMgr.GetGachaCardList(draws)");
    EXPECT_EQ(Eval("#draws"), "1") << "letters and draws come in one message";
}

TEST_F(ProgressTest, WhatLiesOnABoardBringsGoldOnceADay) {
    RunLua("found = ''  S2C.commands.Found = function(gold) found = found .. gold .. ' ' end");
    for (const char* thing : {"5", "5", "6"}) Call("Find", std::string("{\"thing\": ") + thing + "}");
    // Thing 5 brings 10, then 0 on the same day, and thing 6 brings its own 10: 300 + 20 = 320.
    EXPECT_EQ(Eval("found .. Game.Player.me.gold"), "10 0 10 320");
}

TEST_F(ProgressTest, ADrawCostsGoldAndNobodyDrawsWithout) {
    // The first draw leaves 300 - 200 = 100. The second can't be paid and has to leave the gold
    // alone.
    for (const char* expected : {"100", "100"}) { // a draw of ten costs 200
        Call("Draw", R"({"type": 1, "count": 10})");
        EXPECT_EQ(Eval("Game.Player.me.gold"), expected);
    }
    // Three cards from the start and ten drawn ones.
    EXPECT_EQ(Eval("#Account.Cards()"), "13");
    EXPECT_EQ(Eval<int>("Account.Cards()[13].PassiveSkillLevel"), 1) << "each card knows the skills of its row";
}

// With these rows alone in the cards' pool.
struct DrawRow {
    const char* name;
    const char* item;
    int gold;
    int cards;
};

class PoolTest : public ProgressTest, public testing::WithParamInterface<DrawRow> {
  protected:
    // The constructor runs before SetUp, so the file is added ahead of anything that is set up
    // there. With one row in the pool, every draw has to meet the item of the parameter.
    PoolTest() {
        AddFile("Setting/Gacha/CardPool.txt",
                std::string("INT\tSTR\tINT\tINT\n\t\t\t\nID\tGDPLN\tRate\tRarity\n1\t") + GetParam().item + "\t1\t1\n");
    }
};

TEST_P(PoolTest, SheOnlyPaysForCards) {
    Testing::AllowError("names no card");
    Call("Draw", R"({"type": 1, "count": 1})");
    EXPECT_EQ(Eval<int>("Game.Player.me.gold"), GetParam().gold);
    EXPECT_EQ(Eval<int>("#Account.Cards()"), GetParam().cards);
}

// A card costs 20 and makes four of three, whichever separator its row uses. A weapon or an
// unknown card leaves both the 300 gold and the three cards.
INSTANTIATE_TEST_SUITE_P(, PoolTest,
                         testing::Values(DrawRow{"Card", "1-2-1-1-1", 280, 4}, DrawRow{"Commas", "1,2,1,1,1", 280, 4},
                                         DrawRow{"Weapon", "2-1-2-2-1", 300, 3},
                                         DrawRow{"Unknown", "1-99-1-1-1", 300, 3}),
                         [](const auto& row) { return std::string(row.param.name); });
} // namespace
