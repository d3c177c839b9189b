/*
 * Plays team fights on a server or a client that runs inside the test, and checks kills, scores,
 * growth, drops, capture points and the frames exchanged. Server tests mostly begin with
 * StartFighting, act through Kill, Shoot, LevelUp or a client's frame, let time pass with Play and
 * read the outcome from KillData, RoomStatus or GrowUpData. Client tests play the server's part by
 * hand through Server(). Bodies of frames are written in hex, with the low byte of each number
 * first.
 */
#include "engine/random/Random.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/Leaders.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "game/online/team/TeamStages.h"
#include "game/online/units/DamageStatus.h"
#include "protocol/datadef/Records.h"
#include "protocol/gsproto/FightHistory.h"
#include "testing/fight/RoomTest.h"

namespace Online {
namespace {
using namespace Engine;
using Game::Fight;
using Game::GameMode;
using testing::Contains;
using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

// The state skill that a girl holds until the fighting stage begins.
constexpr int WaitingSkill = 90018;
constexpr float ReadySeconds = 10;

// Offers of the sample's weapons, as id << 16 | level.
constexpr int SharpShots = 3100 << 16 | 1;
// Offered again at later levels until it is chosen.
constexpr int CarriedOffer = 3101 << 16 | 1;
// Disappears from later levels once it is chosen.
constexpr int UniqueOffer = 3103 << 16 | 1;

// Players 1 and 2 are team 1, players 3 and 4 team 2.
class TeamFightTest : public Testing::RoomTest {
  protected:
    // Enters the fighting stage at once. Nobody gains experience by time.
    void StartFighting(int level = TeamLevel, int humans = 4, int robots = 0) {
        // Seeded before the start, so that whatever the start draws is repeatable too.
        Engine::Random::Seed(1);
        StartServer({.level = level, .humans = humans, .robots = robots});
        // The stage counts its first second as soon as it is entered, so this has to be 0 before
        // Goto.
        FightConfig::AddExpByTime = 0;
        Fight::Ins->stageMgr->Goto(EStageType::BattleTeamFighting);
    }

    static Ref<SchoolPlayerController> Girl(int player) { return LeaderOf(Player(player)); }

    static KillData::Data& Record(int player) { return *KillData::Current().GetPlayerData(player); }

    static RoomStatus& Records() { return *Fight::Ins->room->roomStatus; }

    static void Place(int player, Vec3 position) { Girl(player)->Object()->SetPosition(position); }

    // Counts a kill without anybody falling.
    void Kill(int killer, int victim) {
        // Only the records hear of this kill, so the victim stays on her feet and can be counted
        // again at once. The step afterwards lets the running stage see the new count before the
        // test looks at the result.
        KillData::Current().OnServerKill(Player(killer).shared_from_this(), Player(victim).shared_from_this());
        Play(StepLength);
    }

    // Goes through the real damage path with far more damage than a girl can take, so unlike in
    // Kill the victim falls and has to be revived.
    static void Shoot(int killer, int victim) {
        Girl(victim)->DamageCom()->DoTakeDamage(Girl(killer)->DamageCom().get(), 1001, emAtcResult::Hit, 10000);
    }

    static GrowUpData& Growth(int player) { return *Player(player).growUpData; }

    // The table holds the step from one level to the next, so adding one step raises a player by
    // one level. Past the last level the step is 0 and nothing is added.
    static void LevelUp(int player) {
        Player(player).AddExp(TeamFightConfig::Ins().GetLevelUpExp(Player(player).battleLevel + 1));
    }

    // Sends a command and returns the answer's body.
    std::string Ask(int player, Command request, std::string_view body, Command answer) {
        // Older frames are dropped first, or an earlier answer to the same command could be taken
        // for this one.
        Client(player).TakeFrames();
        Client(player).Send(request, body);
        return Await(Client(player), answer);
    }
};

TEST_F(TeamFightTest, TheTeamsWaitTenSecondsBehindTheBarrier) {
    // With two players each side gets one: player 2 starts on the far side here, not beside player
    // 1.
    StartServer({.level = TeamLevel, .humans = 2});
    const auto barrier = Scene::Find("Block");
    EXPECT_LT(Girl(1)->Object()->Position().z, -8);
    EXPECT_GT(Girl(2)->Object()->Position().z, 8);

    Play(ReadySeconds - 0.5);
    EXPECT_TRUE(barrier->IsActive() && Girl(1)->HasStateSkill(WaitingSkill));

    // This makes 10.1 seconds in all, a tenth of a second into the fight. The clock still shows
    // its full 300, yet the experience for one second has already been given.
    Play(0.6);
    EXPECT_FALSE(barrier->IsActive() || Girl(1)->HasStateSkill(WaitingSkill) || GameMode::IsEnd());
    EXPECT_EQ(GameMode::instance->GameleftTime(), 300);
    EXPECT_EQ(Player(1).battleExp, FightConfig::AddExpByTime) << "the first second is counted at once";
}

TEST_F(TeamFightTest, TheKillLimitEndsTheFightAndEverythingScores) {
    StartFighting();
    // A low limit, so that the third kill of one team decides the fight. Player 3 scores first to
    // have a streak of 1 that player 1 can end, and to give player 1 the one death that her ratio
    // needs.
    KillData::Current().MaxCount = 3;
    Kill(3, 1);
    Kill(1, 3);
    Kill(1, 4);
    EXPECT_THAT(Records().RoomStatusMsg().Results[1], FieldsAre(testing::_, 1, 1, 3, 1, 1))
        << "the feed tells the streak that has ended";
    // Gives a longest life of 4 whole seconds, at 2 points each; the fraction keeps the check away
    // from the edge of a second.
    Play(4.2);

    // The third kill of team 1 meets MaxCount, and the fight is over within this call, before any
    // further step. It is also player 1's third kill in a row, which earns the streak bonus of 50.
    Shoot(1, 3);
    ASSERT_TRUE(GameMode::instance->Successed());
    KillData::Current().UpdateScoreRank();
    const KillData::Data& best = Record(1);
    EXPECT_THAT((std::array{best.killScore, best.survivalScore, best.killMaxScore, best.mvpScore, best.winScore}),
                ElementsAre(3 * 100, 4 * 2, 50, 150, 300));
    // Three kills for one death.
    EXPECT_NEAR(best.kdScore, 3 * 0.1 * 200, 1);
    // 808 is the sum of the five scores above: 300 + 8 + 50 + 150 + 300.
    EXPECT_EQ(best.totalScore, 808 + best.kdScore + best.damageScore);
    // Winning and being the best are separate: each team has its own best player, so player 3 is
    // one although her team lost.
    EXPECT_TRUE(Record(2).success && !Record(2).isMVP && Record(3).isMVP && !Record(3).success);

    const int finalScore = Record(2).totalScore;
    Shoot(3, 2);
    Play(0.9);
    EXPECT_EQ(Record(2).deathCount, 0) << "a bullet that was still on its way";
    EXPECT_EQ(Record(2).totalScore, finalScore) << "the manager is told what the clients were";

    const auto entry = best.ToHistory(/*ok=*/true);
    EXPECT_TRUE(entry->rank() == 1 && entry->kill() == 3 && entry->achieve()->kill_c() == 3 && entry->g() == 1);
    EXPECT_EQ(entry->achieve()->kill_count_bq() + entry->achieve()->kill_count_sdq(), 3);
    // With ok false the score is left unset, which is not the same as a score of 0.
    EXPECT_FALSE(best.ToHistory(/*ok=*/false)->has_score());
}

TEST_F(TeamFightTest, ADrawGoesToTheTeamThatGotThereFirst) {
    StartFighting();
    KillData& kills = KillData::Current();
    kills.UpdateSuccess();
    EXPECT_FALSE(Record(1).success || Record(3).success) << "nobody wins without a kill";

    // Team 2 gets to one kill before team 1 does, so at 1 to 1 the win is theirs.
    Kill(3, 2);
    Kill(1, 4);
    kills.UpdateSuccess();
    EXPECT_TRUE(Record(3).success && Record(1).isMVP);

    Kill(2, 4);
    Kill(2, 4);
    // When time runs out the decision is made anew. It is now 3 to 1 for team 1, and player 2 has
    // two kills against player 1's one, so the marks of the earlier decision have to be taken back
    // and not just added to.
    GameMode::instance->NotifyGameLeftTime(0);
    EXPECT_TRUE(GameMode::instance->Successed() && Record(1).success && !Record(3).success);
    EXPECT_TRUE(Record(2).isMVP && !Record(1).isMVP) << "a second decision leaves one best player in a team";
}

TEST_F(TeamFightTest, APlayerGetsOnlyWhatSheWasOffered) {
    using enum Command;
    StartFighting();
    for (int level = 2; level <= 3; ++level) LevelUp(1);
    // At level 2 the offers are weapon indices. The order is fixed by hand because only the first
    // three, here 2, 0 and 4, are shown to the player.
    Growth(1).GetData(2)->lstRandom = {2, 0, 4, 1, 3};
    EXPECT_FALSE(Growth(1).GetData(3)) << "no skills before the weapon";
    // The answer reads: level 2, chosen value -1 for nothing yet, three offers, then 2, 0 and 4 as
    // four bytes each.
    EXPECT_EQ(Ask(1, ApplyGrowupDataReq, "02", ApplyGrowupDataRsp), "02FFFFFFFF03020000000000000004000000");

    Ask(1, ApplyGrowupSelectReq, "02 01000000", ApplyGrowupSelectRsp);
    EXPECT_EQ(Growth(1).weaponIndex, GrowUpData::NotChosen) << "the fourth offer was not shown";
    // Player 1, level 2, then skill 0 and skill level 0. An accepted weapon is answered with the
    // same zeros as a refusal; the weapon itself reaches the clients through PlayerExp.
    EXPECT_EQ(Ask(1, ApplyGrowupSelectReq, "02 02000000", ApplyGrowupSelectRsp), "01020000000000000000");
    EXPECT_EQ(Girl(1)->CurrWeapon()->WeaponType(), emWeaponType::SDQ);
    EXPECT_EQ(Player(1).playerStatus->PlayerExp().weaponIdx, 2);

    Growth(1).GetData(3)->lstRandom = {SharpShots, UniqueOffer};
    // Clears out what client 4 got about the weapon, so that the next answer it sees is the one
    // about the skill.
    Flush(Client(4));
    Client(4).TakeFrames();
    // 01001C0C is 0x0C1C0001, which is SharpShots: skill 3100 at level 1. The answer names the
    // player, the level and then the two parts of the offer separately.
    EXPECT_EQ(Ask(1, ApplyGrowupSelectReq, "03 01001C0C", ApplyGrowupSelectRsp), "01031C0C000001000000");
    EXPECT_EQ(Await(Client(4), ApplyGrowupSelectRsp), "01031C0C000001000000") << "everybody hears of it";
    EXPECT_TRUE(Girl(1)->HasStateSkill(3100));
    // UniqueOffer was on the list for level 3, but that level has had its choice, so the answer
    // carries zeros.
    EXPECT_EQ(Ask(1, ApplyGrowupSelectReq, "03 01001F0C", ApplyGrowupSelectRsp), "01030000000000000000") << "only once";
    Flush(Client(4));
    EXPECT_THAT(Client(4).Bodies(ApplyGrowupSelectRsp), testing::IsEmpty()) << "a refusal is the sender's own affair";
}

TEST_F(TeamFightTest, OffersAreCarriedOverOrUsedUp) {
    StartFighting();
    const auto choose = [](int player, int offer) {
        auto& growth = dynamic_cast<GrowUpServer&>(Growth(player));
        // Skills belong to a weapon, so GetData(3) is null until one is chosen. The first offer
        // serves, whichever it is.
        growth.OnSelectWeapon(growth.GetData(2)->lstRandom[0]);
        growth.GetData(3)->lstRandom = {offer};
        int skill = 0;
        int level = 0;
        growth.OnServerSelect(3, offer, skill, level);
    };
    // Player 1 reaches level 4 before she chooses anything, players 2 and 3 only level 3. This
    // tests both orders: a list that exists already has to be corrected, and a list made later has
    // to be right from the start.
    for (const int player : {1, 1, 1, 2, 2, 3, 3}) LevelUp(player);

    choose(1, UniqueOffer);
    EXPECT_THAT(Growth(1).GetData(4)->lstRandom, Not(Contains(UniqueOffer))) << "level 4 was prepared before";
    choose(2, UniqueOffer);
    LevelUp(2);
    // CarriedOffer is there although the test had replaced the list of level 3 by the unique offer
    // alone: what is carried does not depend on what was shown.
    EXPECT_THAT(Growth(2).GetData(4)->lstRandom, UnorderedElementsAre(3100 << 16 | 2, 3102 << 16 | 2, CarriedOffer));
    choose(3, CarriedOffer);
    LevelUp(3);
    EXPECT_THAT(Growth(3).GetData(4)->lstRandom, Not(Contains(CarriedOffer)));
}

TEST_F(TeamFightTest, TheServerChoosesForRobotsAndAbsentPlayers) {
    StartFighting(TeamLevel, /*humans=*/1, /*robots=*/1);
    Player(1).playerStatus->PlayerServerOnline().Update(OnlineState::Offline);
    for (const int player : {1, 2}) LevelUp(player);
    // At level 2 the robot gets her weapon at once, while the absent player still has time to come
    // back and choose.
    EXPECT_TRUE(Growth(1).weaponIndex < 0 && Growth(2).weaponIndex >= 0);

    for (const int player : {1, 2}) LevelUp(player);
    // The next level ends the wait for the absent player's weapon. Her skill of level 3 now stays
    // open in the same way, whereas the robot already has one.
    EXPECT_GE(Growth(1).weaponIndex, 0);
    EXPECT_TRUE(Growth(1).lstSelectedSkills.empty() && Growth(2).lstSelectedSkills.size() == 1);
}

TEST_F(TeamFightTest, EveryWeaponHitsAfterTheSwitch) {
    StartFighting(TeamLevel, /*humans=*/10);
    // Five lanes, 8 metres apart, with one girl of each team facing the other across 6 metres. The
    // enemies in the next lanes are 10 metres away, so each shooter has her own victim nearest.
    for (int player = 1; player <= 10; ++player)
        Place(player, {static_cast<float>((player - 1) % 5 * 8 - 16), 0, player <= 5 ? -3.0f : 3.0f});

    for (int weapon = 0; weapon < TeamFightConfig::ChoosableWeapons; ++weapon) {
        const int shooter = 1 + weapon;
        const int victim = 6 + weapon;
        // The attack begins with the first weapon and is not ended, so the switch happens in the
        // middle of it.
        Player(shooter).team->SetAttackStart({});
        Play(0.3);

        LevelUp(shooter);
        Growth(shooter).GetData(2)->lstRandom = {weapon};
        dynamic_cast<GrowUpServer&>(Growth(shooter)).OnSelectWeapon(weapon);
        // Lets shots of the old weapon land before the hit points are noted, so that the loss
        // measured below comes from the new one.
        Play(0.5);
        const int hitPoints = Girl(victim)->CurrHitPoint();
        for (int step = 0; step < 20; ++step) {
            Player(shooter).team->SetAttackStart({});
            Play(StepLength);
        }
        Player(shooter).team->SetAttackEnd({});
        EXPECT_LT(Girl(victim)->CurrHitPoint(), hitPoints) << weapon;
    }
}

TEST_F(TeamFightTest, TheShotThatEmptiesTheMagazineIsRefusedAndReloads) {
    StartFighting();
    int shots = 0;
    while (Growth(1).ServerWeaponShot()) ++shots;
    // A shot costs 3 of 120 before a weapon is chosen. After 39 shots 3 are left; the fortieth
    // would bring the count to 0, so it is refused and starts the reload instead.
    EXPECT_EQ(shots, 120 / 3 - 1);
    EXPECT_FALSE(Growth(1).ServerWeaponShot());
    EXPECT_EQ(Player(1).playerStatus->PlayerLook().whoId, 1) << "clients play one reload";

    Play(3);
    EXPECT_EQ(Growth(1).curAmmo, 120);

    // Shooting alone does not lead here, as the shot that would empty the magazine is refused. If
    // a refused shot at 0 led to no reload, she could never fire again.
    Growth(1).curAmmo = 0;
    EXPECT_FALSE(Growth(1).ServerWeaponShot());
    Play(3);
    EXPECT_EQ(Growth(1).curAmmo, 120) << "a reload that could not begin is made up for";
}

TEST_F(TeamFightTest, AGirlWhoFallsWhileReloadingComesBackWithAmmunitionAndHerSkills) {
    StartFighting();
    Girl(1)->AddSkillState(3100, 1);
    // Runs until a shot is refused, which means that the reload has begun and the death falls into
    // it.
    while (Growth(1).ServerWeaponShot()) {
    }
    Shoot(3, 1);

    // Long enough for the wait after a death and the revival. A shot has to succeed then, so the
    // interrupted reload may neither block her nor leave the magazine empty.
    Play(10);
    ASSERT_TRUE(Girl(1)->IsAlive());
    EXPECT_TRUE(Growth(1).ServerWeaponShot());
    EXPECT_TRUE(Girl(1)->HasStateSkill(3100));
}

TEST_F(TeamFightTest, ItemsDropOnTimeAndActOnWhoeverWalksIntoThem) {
    // Second 1 asks for nine items and second 3 for one. The file has to be added before the
    // start, which loads the tables.
    AddFile("Setting/Pvp/TeamFight/drop_item.txt", "a\nb\nTime\tType\tNum\n1\t1\t9\n3\t1\t1\n");
    StartFighting();
    const auto& items = Records().RoomGlobalSkill().items;
    // No time has been played: second 1 is counted on entering the stage, so its drop is there
    // already.
    EXPECT_EQ(items.size(), 4u) << "no more than there are places";

    // A wound that she survives, so that the item's healing can show.
    Girl(1)->DamageCom()->DoTakeDamage(Girl(3)->DamageCom().get(), 1001, emAtcResult::Hit, 200);
    const int hitPoints = Girl(1)->CurrHitPoint();
    // Items are known by the place where they lie, so standing on the third place takes the entry
    // with key 2 and leaves the others.
    Place(1, Scene::Find("ItemPlace")->Child(2)->Position());
    Play(1.5);
    EXPECT_TRUE(items.size() == 3 && !items.contains(std::uint8_t{2}));
    EXPECT_GT(Girl(1)->CurrHitPoint(), hitPoints);
    const auto& casts = Girl(1)->DamageCom()->damageStatus->DamageCastSkill().events;
    ASSERT_FALSE(casts.empty());
    EXPECT_LT(Distance(casts.back().SpawnPosition, Girl(1)->Object()->Position()), 2) << "where clients see it";

    // Out of the way, so that she picks up nothing more. Second 3 comes 2 seconds after the start:
    // later than the 1.5 played above and within the 2.5 reached here. Its one item takes the
    // place of the three still lying.
    Place(1, {0, 0, -11});
    Play(1);
    EXPECT_EQ(items.size(), 1u) << "a new drop replaces the old";
}

TEST_F(TeamFightTest, SkillsDropOnceAndCannotBePickedFromAfar) {
    StartFighting();
    const RoomStatusGlobalSkill& drops = Records().RoomGlobalSkill();
    Kill(1, 3);
    EXPECT_THAT(drops.skills, IsEmpty());
    // The row waits for 2 kills of both teams together, so one kill on each side is enough.
    Kill(3, 1);
    ASSERT_EQ(drops.skills.size(), 2u);
    EXPECT_NE(drops.skills.at(std::uint8_t{0}), drops.skills.at(std::uint8_t{1}));
    // A drop maps its place to an index in the row, not to a skill, so the skill has to be looked
    // up in the table.
    const int skill = TeamFightConfig::Ins().GetRandomSkill(2)->skills[drops.skills.at(std::uint8_t{0})].skillId;

    // Moves the girl on the server and then sends the request for place 0, so the server judges
    // the distance by its own position of her.
    const auto pickFrom = [&](float metres) {
        Place(1, Scene::Find("SkillPlace")->Child(0)->Position() - Vec3::Forward * metres);
        Client(1).Send(Command::ApplyPickSkill, "00");
        Flush(Client(1));
    };
    pickFrom(8);
    EXPECT_EQ(drops.skills.size(), 2u);
    pickFrom(2);
    EXPECT_EQ(Girl(1)->fightingData->tacticalSkill1->skillId, skill);

    // Goes past the row's time of 10 seconds. Had the row dropped again, the picked skill would be
    // replaced and two would lie there.
    Play(10);
    EXPECT_TRUE(drops.skills.size() == 1 && drops.refeshSkillIndex == 1) << "the row's time drops nothing more";
}

TEST_F(TeamFightTest, TwoOfThreePointsWin) {
    StartFighting(PointsLevel);
    OccupyData& points = OccupyData::Current();
    const auto first = points.GetCurOccupyPoint();
    first->Life = OccupyPoint::LifeSeconds;
    // Two girls of team 1 and one of team 2, all within the point. Each adds 3 a second for her
    // team, so two counted seconds give 12 and 6.
    for (const int player : {1, 2, 3}) Place(player, {static_cast<float>(player - 2) * 1.5f, 0, 0});
    Play(3.5);
    EXPECT_THAT(first->OccupyVal, ElementsAre(2 * 2 * 3, 2 * 3)) << "two seconds since the clock's first tick";

    // One short of full, so the next second completes the point. The team's score is kept apart
    // from this value: it goes from the 12 earned before to 14, whatever is written here.
    first->OccupyVal[0] = OccupyPoint::completeScore - 1;
    Play(1);
    EXPECT_EQ(points.GetTeamScore(1), 2 * 2 * 3 + 2) << "the filling second earns 2, and nobody after it counts";
    // belong counts teams from 0, while GetTeamScore counts them from 1; both mean team 1 here.
    EXPECT_TRUE(first->belong == 0 && first->players.empty() && points.curOccupyPointIndex == 1);

    // With equal values, the players inside decide. The fallen don't count.
    const auto second = points.GetCurOccupyPoint();
    for (const int player : {1, 3}) Place(player, second->postion() + Vec3::Right * static_cast<float>(player - 2));
    // Gives the point time to notice who stands inside before one of them falls.
    Play(2 * StepLength);
    Shoot(1, 3);
    // Equal values and no life left force a decision in the next step. Only player 1 still counts,
    // so team 1 gets its second point, and player 2 wins with her although she is not inside.
    second->OccupyVal = {};
    second->Life = 0;
    Play(StepLength);
    EXPECT_TRUE(GameMode::instance->Successed() && Record(2).success);
    EXPECT_THAT(points.GetOccupyEfficiency(), testing::MatchesRegex("3[0-9](\\.[0-9])?-0-0"));
}

TEST_F(TeamFightTest, AnswersScripts) {
    StartFighting(PointsLevel);
    Kill(1, 3);
    // These become globals of the script, which the claims below read.
    RunLua("kills, points = Game.Fight.Ins.room.killData, Game.Fight.Ins.room.occupyData; kills:SetData(4, 7, 2)");
    RunLua("growth = kills:GetPlayerData(1).player.growUpData");
    // The id 257 would become 1 if it were cut to a byte, so it must give nil and not player 1.
    // Reads without brackets are properties, such as points.Require.
    for (const char* claim : {
             "kills:GetTeamKillCount(1) == 1 and kills:GetTeamKillCount(2) == 7 and kills:GetPlayerCount() == 4",
             "kills:GetPlayerName(2) == 'Player 2' and kills:GetPlayerName(0) == nil and kills:GetPlayerData(257) == "
             "nil",
             "kills:GetPlayerData(1).kdValue == 10000 and kills:GetPlayerData(1):GetHeadframe() == 1",
             "kills:GetPlayerData(1):GetGirlId() == kills:GetPlayerData(1):ToHistory(false).d",
             "points.Require == 2 and points:GetTeamPointCount(3) == 0 and points:GetPreOccupyPoint() == nil",
             "points:GetNextOccupyPoint().postion.x == -13 and points:GetCurOccupyPoint():GetOccupyPer(1) == 0",
             "math.abs(points:GetBronPos(3).x + 1) < 0.01 and math.abs(points:GetBronPos(3).z - 11) < 0.01",
             "growth:GetData(2).value == -1 and growth:GetData(3) == nil and Online.GrowUpData.Limit == 3",
         })
        EXPECT_TRUE(Eval<bool>(claim)) << claim;
}

TEST_F(TeamFightTest, OnlyAGoodListReplacesTheHistory) {
    gsproto::TeamFightRepoUpdateNtf two;
    for (const int score : {10, 20}) {
        two.add_history(std::make_shared<datadef::TeamFightHistory>());
        two.history().back()->set_score(score);
    }
    // A code other than 0 marks a failed request, so even a filled list is ignored and there is
    // still no last entry.
    KillData::OnChickenHisUpdate(/*code=*/1, two);
    EXPECT_TRUE(Eval<bool>("Online.KillData.GetLastHistoryInfo() == nil"));

    KillData::OnChickenHisUpdate(/*code=*/0, two);
    // A successful but empty answer must not wipe out the list either.
    KillData::OnChickenHisUpdate(/*code=*/0, {});
    EXPECT_EQ(Eval<int>("Online.KillData.GetLastHistoryInfo().score"), 20);

    // The script makes the list and has it filled. Its entries count from 0, though # still gives
    // their number.
    RunLua("list = Online.KillData.NewHistoryList(); Online.KillData.GetAllHistoryInfo(list)");
    EXPECT_TRUE(Eval<bool>("#list == 2 and list[0].score == 10"));
}

TEST_F(TeamFightTest, AClientAsksUntilItIsAnsweredAndFollowsTheServersWeapon) {
    using enum Command;
    StartClient({.level = TeamLevel});
    const auto stateOf = [](int level) { return Growth(1).GetData(level)->state; };
    // Waits for the state because the frame takes time to arrive, then drops the client's requests
    // so far, so that a later check sees only what follows.
    const auto receive = [&](Command command, std::string_view body, int level, GrowUpData::EState expected) {
        Server().Send(command, body);
        Await([&] { return stateOf(level) == expected; });
        Server().TakeFrames();
    };

    Growth(1).OnLevelUp(3);
    // The server stays silent, so a second request for level 3 shows that the client repeats
    // itself.
    Await([&] { return std::ranges::count(Server().Bodies(ApplyGrowupDataReq), "03") >= 2; });
    receive(ApplyGrowupDataRsp, "02 FFFFFFFF 02 02000000 01000000", 2, GrowUpData::EState::WaitChoose);
    EXPECT_EQ(Eval("Game.Fight.Ins.room.killData.localGrowUpData:GetSkillName(2)"), "Shotgun");

    KillData::Current().OnSelect(2, 2);
    EXPECT_EQ(Girl(1)->CurrWeapon()->WeaponType(), emWeaponType::SDQ) << "at once";
    EXPECT_EQ(Await(Server(), ApplyGrowupSelectReq), "0202000000");
    // The answer to a weapon choice does not name the weapon, so the client takes it from the
    // player's status. That has to be set before the answer arrives.
    Player(1).playerStatus->PlayerExp().weaponIdx = 1;
    receive(ApplyGrowupSelectRsp, "01 02 00000000 00000000", 2, GrowUpData::EState::Complete);
    EXPECT_EQ(Girl(1)->CurrWeapon()->WeaponType(), emWeaponType::BQ) << "the server had chosen the rifle for her";

    receive(ApplyGrowupDataRsp, "03 FFFFFFFF 01 01001C0C", 3, GrowUpData::EState::WaitChoose);
    // Not on the list that the client has just got, so the server's part below refuses it with
    // zeros. The client then returns to asking for the data, and the new answer names 0x0C1C0001
    // as chosen, which gives her skill 3100.
    KillData::Current().OnSelect(3, UniqueOffer);
    receive(ApplyGrowupSelectRsp, "01 03 00000000 00000000", 3, GrowUpData::EState::ApplyData);
    receive(ApplyGrowupDataRsp, "03 01001C0C 01 01001C0C", 3, GrowUpData::EState::Complete);
    EXPECT_TRUE(Girl(1)->HasStateSkill(3100)) << "a refused choice is asked for again";

    // An answer about another player: player 2 gets skill 3102 at level 1, so that this client
    // sees her with it too.
    Server().Send(ApplyGrowupSelectRsp, "02 03 1E0C0000 01000000");
    Await([] { return Girl(2)->HasStateSkill(3102); });
}

TEST_F(TeamFightTest, AClientTellsTheTeamsApartAndOffersNoAutomaticControl) {
    StartClient({.level = TeamLevel});
    Play(0.5);
    const auto ringColor = [](int player) {
        ShaderValues values;
        Girl(player)->hpComponent->Object()->Get<Renderer>()->ReadOverrides(values);
        return values.GetColor("_TintColor1");
    };

    // Player 1 is the client's own and gets a ring more blue than red; player 2 is an enemy and
    // gets the reverse. The margin tests that they differ clearly without fixing the shades.
    EXPECT_GT(ringColor(1).b, ringColor(1).r + 0.3f);
    EXPECT_GT(ringColor(2).r, ringColor(2).b + 0.3f);
    EXPECT_FALSE(Eval<bool>("UI.GetWindowGameObject('UI_Fight'):Child('Top/Other/BtnAuto'):IsSwitchedOn()"));
}

TEST_F(TeamFightTest, AClientShowsDropsAndOffersAndReportsOnlyItsOwnSkillPicks) {
    StartClient({.level = TeamLevel});
    Fight::Ins->stageMgr->Goto(EStageType::BattleTeamFighting);
    const auto stage = BattleTeamFightingStage::Current();
    const auto lyingItems = [] { return Game::AssetCache::GetRoot()->AllBelow<OnlinePickItem>().size(); };
    stage->OnReceiveDropItemData({{0, 1}, {3, 1}, {200, 1}});
    EXPECT_EQ(lyingItems(), 2u) << "there is no place 200";
    // Each list is complete: what it does not name is removed, so only the item at place 3 is
    // left.
    stage->OnReceiveDropItemData({{3, 1}});
    EXPECT_EQ(lyingItems(), 1u);

    // Row 2 of the table: its first skill lies at place 0, its third at place 1.
    stage->OnReceiveDropSkillData(2, {{0, 0}, {1, 2}});
    // Another player's girl goes first, so a report of her pick would show up as 00 beside the
    // expected 01.
    Place(2, Scene::Find("SkillPlace")->Child(0)->Position());
    Place(1, Scene::Find("SkillPlace")->Child(1)->Position());
    Await(Server(), Command::ApplyPickSkill);
    EXPECT_THAT(Server().Bodies(Command::ApplyPickSkill), ElementsAre("01"));

    Growth(1).OnLevelUp(2);
    Server().Send(Command::ApplyGrowupDataRsp, "02 FFFFFFFF 03 02000000 01000000 04000000");
    Await([] { return static_cast<bool>(Scene::Find("UI_KillInfo/Offers")); });
    // The buttons count from 1, and a click sends the offered value and not the button's number:
    // the second offer is weapon 1.
    Scene::Find("UI_KillInfo/Offers/2")->Get<Button>()->Click();
    EXPECT_EQ(Await(Server(), Command::ApplyGrowupSelectReq), "0201000000");
}
} // namespace
} // namespace Online
