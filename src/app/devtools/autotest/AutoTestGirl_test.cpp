/*
 * Plays the girl test in a real battle with shortened runs, and checks its order, its records, its
 * refusals and how it ends when its map is left. The fixture drives FixedUpdate just as a script
 * would and reads the test's static state, which is shared by all cases, so each case that plays a
 * run calls TestBegin first. Further cases check the text of the report, the squads of the level
 * auto-run and the skill test on units.
 */
#include "app/devtools/autotest/AutoTestGirl.h"
#include "app/devtools/autotest/AutoTestLevel.h"
#include "app/devtools/autotest/TestAction.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Items.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/online/room/RoomPlayer.h"
#include "testing/fight/BattleTest.h"
#include <set>

using namespace Engine;
using namespace Game;
using testing::ElementsAre, testing::Each, testing::HasSubstr, testing::StartsWith;

namespace {
constexpr int Slime = 101;

using Weapons = std::vector<std::shared_ptr<WeaponInfo>>; // by type

// Only the second of the four numbers varies, so Card(2) is the girl that the report shows as
// 1-2-1-1.
AutoTestGirl::CardRow Card(int girl) { return ItemMgr::FindCharacterCardByGDPL(1, girl, 1, 1); }

class GirlTestTest : public Testing::BattleTest {
  protected:
    // Plays the test with runs of two seconds, and returns the capacity of the squad's shield in each.
    static std::vector<int> PlayRuns() {
        // `types` includes the end mark, so there is more room than runs: three girls and three
        // entries give nine for six runs. After the last run the index is 6, which still has to
        // exist.
        std::vector<int> shields(AutoTestGirl::testGirls.size() * AutoTestGirl::types.size());
        const auto team = Fight::GetLocalTeam();
        const auto isOver = [&] {
            AutoTestGirl::FixedUpdate();
            // Comes after FixedUpdate, because the first step of a run sets the time to the full
            // 180 seconds.
            AutoTestGirl::leftTime = std::min(AutoTestGirl::leftTime, 2.f);
            // The number of finished runs is the index of the current one. Each step overwrites
            // the value, so what stays is the shield at the end of the run.
            shields.at(AutoTestGirl::result.size()) = team->maxShield;
            // CloseTest clears the flag after the last run, which is what ends the loop.
            return !AutoTestGirl::IsAutoGirlTest();
        };
        EXPECT_TRUE(Testing::StepUntil(isOver, 60));
        return shields;
    }

    static std::vector<std::string> Girls() {
        std::vector<std::string> names;
        for (const GirlTestData& run : AutoTestGirl::result) names.push_back(run.cardData->Name());
        return names;
    }
};
} // namespace

TEST_F(GirlTestTest, MeasuresEachGirlInEachMode) {
    using enum DataWrite::testType;
    // The battle is held back so that InitFightData can put the test's squad in place before the
    // players spawn.
    StartBattle({.starts = false});
    // The member is tested as well, so this makes three girls in two modes. Without weapon rows,
    // they all carry default weapons.
    AutoTestGirl::TestBegin({Card(2), Card(3)}, /*girlLevel=*/1, Slime, /*monLevel=*/1, /*monCount=*/1, /*timeScale=*/1,
                            Card(1), {simple_attack, invented_survival}, {});
    AutoTestGirl::SetIsAutoGirlTest(true);
    AutoTestGirl::InitFightData();
    GameMode::instance->SpawnPlayer();
    GameMode::instance->GameStart(/*fGameTime=*/100);

    const std::vector<int> shields = PlayRuns();
    const auto names = Girls();
    ASSERT_EQ(names.size(), 6u);
    EXPECT_THAT(names, ElementsAre(Card(1)->Name(), Card(2)->Name(), Card(3)->Name(), names[0], names[1], names[2]));
    // Runs 0 and 3 have the same girl in the lead. If girls who had been replaced still counted,
    // the shield would have grown by run 3.
    EXPECT_EQ(shields[0], shields[3]) << "each girl counts once";
    for (const GirlTestData& run : AutoTestGirl::result) {
        // The attack mode keeps the single monster asked for, which is immortal there and needs no
        // replacement. The survival mode raises the count to the three places of the line.
        EXPECT_EQ(run.monInfos.size(), run.type == simple_attack ? 1u : 3u);
        // The monsters are still alive when time runs out, so a length above zero shows that the
        // recording gave them an end.
        EXPECT_GT(run.monInfos.at(0).GetLiveTime(), 0);
    }
}

TEST_F(GirlTestTest, AFallenSquadEndsItsRun) {
    StartBattle({.seconds = 100});
    AutoTestGirl::TestBegin({Card(2)}, 1, Slime, 1, 1, 1, Card(1), {DataWrite::testType::simple_survival}, {});
    AutoTestGirl::SetIsAutoGirlTest(true);
    // The first step sets the run up and resets leftTime, so the 30 seconds have to be set after
    // it.
    AutoTestGirl::FixedUpdate();
    AutoTestGirl::leftTime = 30;
    AutoTestGirl::DealDie();
    // 180 seconds less the 30 that were left.
    EXPECT_EQ(AutoTestGirl::result.at(0).fightTime, 150);
    // With the member and one more card there are two girls, so the test moves to the second and
    // stays in its mode.
    EXPECT_EQ(AutoTestGirl::currGirlIdx, 1);

    EXPECT_FALSE(AutoTestGirl::CreateCardGroup({Card(1), Card(2)}));
}

TEST_F(GirlTestTest, RefusesWhatWouldNeverEnd) {
    StartAllSystems();
    const auto begin = [](const AutoTestGirl::CardRow& member, int monsters, float speed, std::size_t weapons) {
        AutoTestGirl::TestBegin({Card(2)}, 1, Slime, 1, monsters, speed, member, {}, Weapons(weapons));
    };
    // Six weapon entries are allowed even when they are all null, since an empty entry means the
    // default weapon.
    EXPECT_NO_THROW(begin(Card(1), 1, 1, 6));
    EXPECT_THROW(begin(nullptr, 1, 1, 6), Error);
    EXPECT_THROW(begin(Card(1), 1'000'000, 1, 6), Error);
    EXPECT_THROW(begin(Card(1), 1, 0, 6), Error);
    // One more than there are weapon types.
    EXPECT_THROW(begin(Card(1), 1, 1, 7), Error);
}

TEST_F(GirlTestTest, LeavingItsMapEndsTheTest) {
    StartBattle({.seconds = 100});
    // An empty list of girls is fine: the member alone is tested.
    AutoTestGirl::TestBegin({}, 1, Slime, 1, 1, /*timeScale=*/4, Card(1), {DataWrite::testType::simple_attack}, {});
    AutoTestGirl::SetIsAutoGirlTest(true);
    AutoTestGirl::FixedUpdate();
    EXPECT_EQ(Time::Scale(), 4);

    // Destroys the level while the test map isn't being loaded, which OnLeaveLevel takes as
    // leaving the test for good.
    Scene::DestroyNow(GameMode::instance->Object());
    EXPECT_FALSE(AutoTestGirl::IsAutoGirlTest());
    EXPECT_FALSE(GameMode::endOverride) << "the next level has a result again";
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(GirlTestTest, NobodyFallsOffItsMap) {
    StartAllSystems();
    Scene::LoadNow("Range");
    // Rays at this height from the middle of the map must meet something in all four directions
    // within 40 metres, so a girl who walks straight out is stopped.
    constexpr Vec3 knee{0, 0.5f, 0};
    for (const Vec3 way : {Vec3::Forward, Vec3::Right, Vec3{0, 0, -1}, Vec3{-1, 0, 0}})
        EXPECT_TRUE(Physics::Ray(knee, way, /*distance=*/40)) << way.x << " " << way.z;
}

TEST_F(GirlTestTest, TheReportHasATableForEachMode) {
    using enum DataWrite::testType;
    StartAllSystems();
    const auto girl = std::make_shared<PlayerStatisticInfo>();
    girl->girlName = Card(2)->Name();
    girl->totalDamage = 360;
    girl->weaponDamage = 300;
    girl->skillDamage = 50;
    girl->killMonsters = 2;
    girl->totalHeal = 90;
    // The same girl is entered twice, so the squad's damage is 2 * 360 = 720. Over 180 seconds
    // that makes 2 per second for the girl and 4 for the squad, the figures expected in the row
    // below.
    const GirlTestData attack{.type = simple_attack, .cardData = Card(2), .baseInfos = {girl, girl}, .fightTime = 180};
    GirlTestData survival = attack;
    survival.type = simple_survival;

    DataWrite::Initialize();
    // The results are passed with survival first, yet attack must lead the report: the list of
    // modes decides the order. The mode after the end mark must leave no table.
    const std::string report = DataWrite::write({survival, attack}, {simple_attack, simple_survival, end, simple});
    EXPECT_THAT(report, StartsWith("simple_attack\nGDPL\t角色名\t秒伤\t"));
    EXPECT_THAT(report, HasSubstr("\t队伍秒break\t\t个人总伤害\t"));
    EXPECT_THAT(report,
                HasSubstr("\n1-2-1-1\t" + girl->girlName +
                          "\t2\t0\t0\t\t\t\t4\t0\t\t360\t300\t50(60)\t0\t720\t0\t武器普攻:300/武器被动:0\t180\t4\t"));
    EXPECT_THAT(report, HasSubstr("\n\n\n\nsimple_survival\nGDPL\t"));
    EXPECT_THAT(report, HasSubstr(girl->girlName + "\t0\t1\t0\t1\t180\t\t0\t90\t0\t0\t\t180\t"));
    EXPECT_THAT(report, Not(HasSubstr("伤害构成\t总伤害\t秒伤"))) << "nothing comes after the end";
}

TEST_F(GirlTestTest, LevelsGetTheSquadOfTheirGroup) {
    StartBattle();
    AutoTestLevel::SetIsAutoTest(true);
    AutoTestLevel::Chapter = 2;
    AutoTestLevel::Difficult = 1;
    ASSERT_TRUE(AutoTestLevel::Ins()->InitFightData4AutoTest(/*petGuid=*/0, /*isAutoPet=*/false));
    const auto& squad = Fight::GetLocalPlayer()->fightData;
    ASSERT_EQ(squad.size(), 3u);
    // The level comes from the group of chapter 2 at difficulty 1, not from the card itself.
    EXPECT_EQ(squad[2]->mainCard->Level(), 12);
    // The third girl's captain is the first girl's card.
    EXPECT_EQ(squad[2]->captainCard, squad[0]->mainCard);
    EXPECT_EQ(squad[2]->baseShield, 3 * squad[2]->card->GetTotalShield());

    // No group has this chapter, so the call must log its error and return false, although the
    // squad from the call before is still there.
    AutoTestLevel::Chapter = 77;
    Testing::ExpectError("curGroup is null");
    EXPECT_FALSE(AutoTestLevel::Ins()->InitFightData4AutoTest(0, false)) << "not with the group of the last level";
    // With the PvP flag set, the same unknown chapter no longer prevents a squad.
    AutoTestLevel::SetIsPvpTest(true);
    EXPECT_TRUE(AutoTestLevel::Ins()->InitFightData4AutoTest(0, false));
}

TEST_F(GirlTestTest, UnitsTryTheirSkills) {
    RunLua("Game.TestAction.BeginTest()"); // without a level it only says so
    StartBattle({.screen = true});
    TestAction::BeginTest();

    // The first card is that of the first girl, and a new body casts two seconds after it has come.
    const auto before = Girl();
    EXPECT_TRUE(Testing::StepUntil([&] { return Girl() != before; }, 1));
    int skill = 0;
    // Added only now, because the test has just replaced the girl's body and a listener on the old
    // one would hear nothing of the new.
    Girl()->OnCastSkill.Add([&](int id) { skill = id; });
    // A set of template ids, so three monsters of one kind count once and the condition below asks
    // for three different kinds.
    std::set<int> monsters;
    EXPECT_TRUE(Testing::StepUntil(
        [&] {
            std::vector<Ref<SchoolAIController>> alive;
            DamageCompentList::Instance().GetControllerByBatchID(alive, "");
            for (const auto& monster : alive) monsters.insert(monster->TemplateId);
            return skill != 0 && monsters.size() >= 3;
        },
        60));
    EXPECT_EQ(skill, Card(1)->TacticalSkill);

    // After the end is flagged, five more seconds must bring no new girl, although the test
    // swapped her within one second at the start.
    GameMode::instance->isEnd = true;
    const auto last = Girl();
    Testing::StepSeconds(5);
    EXPECT_EQ(Girl(), last) << "the result shows the squad as it was";
}
