// What the room server makes of a finished match: the players' tags, and the lines for its manager.
#include "game/combat/girls/ChickenData.h"
#include "game/config/records/Online.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/OnlineTagMgr.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "protocol/pvpproto/Loadout.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using namespace Online;
using Game::DamageStatistic, Game::GameMode, Game::LevelLog;

namespace {
// Its cast count is the 6 that all three kinds of log line are expected to contain.
constexpr int DashSkill = Game::TeamFighting::MoveSkillId;

// Each test calls Play itself, which leaves it room to add files before the match starts.
class MatchResults : public Testing::PartyTest {
  protected:
    // Two players in level 1 at difficulty 2, after 40 seconds.
    void Play() {
        // The match lasts 100 seconds, and 60 are reported as left below, which makes the 40 used
        // seconds that the expected values build on.
        StartParty({.girls = 2, .seconds = 100});
        AddPlayer("Ann", {5, 0, 0}, /*girls=*/1);
        PlayServer();
        LevelLog::severInit();
        // The level sits above the lower 16 bits and the difficulty in them, so this is level 1 at
        // difficulty 2.
        FightConfig::MapId = 1 << 16 | 2;
        // Too large for 32 bits, so a log line that narrowed the id would fail the comparison.
        FightConfig::RoomId = 5'000'000'000;
        GameMode::instance->NotifyGameLeftTime(60);
    }

    // Players count from 1 and girls from 0. The reference leads into the live statistics, so a
    // test sets up a result by writing to it; the girl must exist.
    static Game::PlayerStatisticInfo& Statistics(std::uint8_t player, int girl = 0) {
        return *DamageStatistic::GetGirlInfoByIdx(player, girl);
    }
};

// Each case becomes one row of the table, and the flag tells whether player 1 earns its tag. With
// 750 of 1000 damage her share is 0.75, so MakeDmgREGT:750 and MakeDmgRLT:751 both hold. Rules
// joined in one case must hold together: RescueEGT:1 alone is met, but not beside BeRescueEGT:1.
TEST_F(MatchResults, ATagNeedsAllItsRules) {
    const std::pair<const char*, bool> cases[] = {
        {"{}", true},
        {"", false},
        {"{KillMonEGT:4}", true},
        {"{KillMonLT:4}", false},
        {"{KillMonMax:0}", false}, // a draw
        {"{KillMonMin:0}", false},
        {"{MakeDmgEGT:750;MakeDmgLT:751}", true},
        {"{MakeDmgREGT:750;MakeDmgRLT:751;MakeDmgRMax:0}", true},
        {"{MakeDmgRMin:0}", false},
        {"{SufferDmgEGT:10;SufferDmgLT:11;SufferDmgRMin:0}", true},
        {"{SufferDmgRMax:0}", false},
        {"{CastSkillEGT:{77,2500}}", true},
        {"{CastSkillEGT:{77,3001}}", false},
        {"{RescueEGT:1}", true},
        {"{RescueEGT:1;BeRescueEGT:1}", false},
        {"{AutoFightEGT:20;AutoFightREGT:499}", true},
        {"{AutoFightREGT:500}", false},
        {"{FightTimeLT:41;FightTimeEGT:39}", true},
        {"{FightTimeEGT:40}", false},
        {"{Alive:2;PartnerGirlAlive:2}", true},
        {"{PartnerGirlAlive:1}", false},
        {"{Luck:1}", false},
        {"{CastSkillEGT:77}", false},
    };
    std::string table = "\t.\n\t.\nTagId\tArgument\tRarity\tDiffs\n99\t{}\t0\t1,3\n";
    std::vector<int> earned;
    // Ids start at 1 because the loader drops rows with the id 0.
    for (int id = 1; const auto& [rules, holds] : cases) {
        table += Text::Format("{0}\t{1}\t{2}\t2\n", id, rules, -id);
        // The rarity is -id, so later rows are awarded first; inserting at the front builds the
        // same order.
        if (holds) earned.insert(earned.begin(), id);
        ++id;
    }
    // Has to be in place before StatisticsTag, which loads the table only once.
    AddFile("Setting/Pvp/LevelsTag.txt", table);
    Play();

    // Equal kills make the draw that neither KillMonMax nor KillMonMin accepts.
    Statistics(1).killMonsters = Statistics(2).killMonsters = 4;
    Statistics(1).totalDamage = 750;
    Statistics(2).totalDamage = 250;
    Statistics(1).totalInjured = 10;
    Statistics(2).totalInjured = 11;
    // Three casts reach 2500 thousandths but not 3001.
    Statistics(1).skills[77].castCount = 3;
    Player(1).RescueTimes = 1;
    Player(1).AutoDuration = 20;
    OnlineTagMgr::StatisticsTag();

    EXPECT_EQ(Player(1).Tags, earned);
    // "Luck" names no rule, and CastSkillEGT needs two numbers. The row with an empty cell is not
    // awarded either, but causes no error.
    EXPECT_THAT(Testing::TakeErrors(), testing::SizeIs(2)) << "the last two rows";
    // Going through Eval also covers the script's view of the class, where the null for an unknown
    // id arrives as nil.
    EXPECT_EQ(Eval<int>("Online.OnlineTagMgr.GetTagInfoById(3).Rarity"), -3);
    EXPECT_EQ(Eval("tostring(Online.OnlineTagMgr.GetTagInfoById(0))"), "nil");
}

// The brackets go and the commas split. A condition without an argument still gives a list of one
// element, not an empty list.
TEST(PvpLevelCondition, SplitsItsArguments) {
    EXPECT_THAT(PvpLevelCondition{.Argument1 = "[1,22,3]"}.DscArg(), testing::ElementsAre("1", "22", "3"));
    EXPECT_THAT(PvpLevelCondition().DscArg(), testing::ElementsAre(""));
}

// The four numbers appear in the log lines joined by dashes, as in 1-2-3-4 for genre 1. Without a
// level the field stays unset, which is different from a level of 0.
template <class Item>
std::shared_ptr<Item> MakeItem(std::uint32_t genre, std::optional<std::uint32_t> level) {
    const auto item = std::make_shared<Item>();
    item->set_g(genre);
    item->set_d(2);
    item->set_p(3);
    item->set_l(4);
    if (level) item->set_level(*level);
    return item;
}

// Fills one group only and leaves several of its fields unset, so that the expected line shows
// both written values and the placeholders for absent ones.
std::shared_ptr<pvpproto::PlayerInfo> SparseLoadout() {
    const auto rune = MakeItem<pvpproto::RuneInfo>(3, 7);
    rune->set_breaklevel(1);
    rune->add_skills(81);
    rune->add_skills(82);

    const auto group = std::make_shared<pvpproto::CardGroup>();
    group->set_maincard(MakeItem<pvpproto::CardInfo>(1, 30));
    group->set_weapon(MakeItem<pvpproto::WeaponInfo>(2, 20));
    // Having no level, this card is left out of the line: nothing stands before the semicolon that
    // separates the two deputies.
    group->set_deputy1(MakeItem<pvpproto::CardInfo>(1, std::nullopt));
    group->set_deputy2(MakeItem<pvpproto::CardInfo>(1, 5));
    group->set_rune1(rune);

    const auto info = std::make_shared<pvpproto::PlayerInfo>();
    info->set_solution(std::make_shared<pvpproto::EquipSolution>());
    info->solution()->set_teampower(900);
    info->solution()->add_groups(group);
    return info;
}

// Formats the same player again and again while the test adds to her data, so the later lines also
// contain what was set for the earlier ones. Most inputs differ from each other, which makes a
// swapped column visible.
TEST_F(MatchResults, TheLinesForTheManager) {
    Play();
    RoomPlayer& player = Player(1);
    auto& record = *LevelLog::players->Item(0);
    record.TotalDamage = 11;
    record.TotalShieldDamage = 12;
    record.TotalHpDamage = 13;
    record.TotalHeal = 14;
    Statistics(1, 0).skills[record.girls.at(0)->SkillId_1].castCount = 2;
    Statistics(1, 0).fireCount = 8;
    Statistics(1, 0).weaponDamage = 9;
    Statistics(1, 1).skills[DashSkill].castCount = 6;
    Statistics(1, 1).DeathNum = 1;
    Member(1, 1)->BeRescuedTimes = player.BeRescuedTimes = 1;
    // Expected as 13, so a started second counts in full.
    player.OfflineTime = 12.2f;
    player.SemiDuration = 10;
    // The line is expected to show 30 instead of 35, which is what the 40 used seconds leave
    // beside the 10 of SemiDuration.
    player.AutoDuration = 35;
    // The two scores appear as their sum, 150, and the ids as the list 7;8.
    player.AddTags(7, 70);
    player.AddTags(8, 80);

    const std::string noGroup = "NULL|NULL|NULL|NULL|";
    const std::string start = "4|5000000000|100-1-2|3|40|13|10|30|0|";
    const std::string end = "11|12|13|14|2-0-8-9|0-0-0-0|NULL|6|0;1;0|0|1|0;1|150|7;8";
    EXPECT_EQ(Eval("Game.LevelLog.GetGameEndLog(Game.Fight.GetLocalPlayer())"),
              start + noGroup + noGroup + noGroup + end);

    // Set only after the first comparison, which needs a player without a loadout.
    player.playerInfo = SparseLoadout();
    const std::string group = "1-2-3-4-30-0|2-2-3-4-20-NULL|;1-2-3-4-5-0|3-2-3-4-7-1-81-82|";
    EXPECT_EQ(LevelLog::GetGameEndLog(player), start + "900|" + group + noGroup + noGroup + end);

    player.rank = 1;
    player.skillUseCount = 5;
    // Longer than the match itself; the expected lines show 40, the used time.
    player.OfflineTime = 130;
    Girl()->chickenRecordData = std::make_shared<SchoolPlayerController::ChickenRecordData>();
    Girl()->chickenRecordData->SetData(1, /*kills=*/3, 0, /*score=*/66, 0, {});
    EXPECT_EQ(LevelLog::GetECGameEndLog(player), "6|5000000000|102-1-2|1|0|40|40|1|3|66|1-2-3-4|11|13|14|6|5");

    player.teamId = 1;
    player.isGiveUp = true;
    // Init has to come first, as the entry for player 1 is fetched from this data right after.
    KillData::Current().Init(*Game::Fight::Ins->room);
    const auto kills = KillData::Current().GetPlayerData(1);
    kills->killCount = 4;
    kills->survivalScore = 21;
    kills->damageScore = 22;
    kills->winScore = 23;
    EXPECT_EQ(LevelLog::GameTeamBattleLog(kills, player), "6|5000000000|103-1-2|2|1|NULL|1|40|40|0|4|0|2|4|" +
                                                              record.girls[0]->MainCardGdpl +
                                                              "|11|13|14|6|2|0|21|22|0|0|0|23|NULL|0|NULL");

    // Player indexes start at 1, so there is no record for 0 and no line. This comes last because
    // the player is unusable afterwards.
    player.index = 0;
    EXPECT_EQ(LevelLog::GetGameEndLog(player), std::nullopt);
}
} // namespace
