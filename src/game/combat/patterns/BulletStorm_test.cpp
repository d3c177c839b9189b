/*
 * Runs bullet patterns through a real battle and judges them by the marker bullets they leave
 * behind. A test first adds its rows to the pattern table, then starts the battle, starts patterns
 * through BulletStormMgr, steps the clock and reads the number, place or yaw of the bullets.
 * Markers outlive the patterns, so a test that plays several in turn clears them in between. The
 * later tests cover pooling, the death of a caster, sync indices in online fights, Lua calls and
 * the preview component.
 */
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/patterns/BulletStorm.h"
#include "game/combat/patterns/BulletStormMgr.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Engine::Text::Of;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using Testing::IsNear;
using testing::SizeIs;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
constexpr Vec3 Centre{0, 5, 0}; // above everything that bullets could touch

struct Patterns : Testing::BulletTest {
    // Adds a pattern that lasts a second and casts one group, unless the cells say otherwise. Returns its id.
    int AddPattern(int bulletSkill, const Cells& cells) {
        // The delay of 9 s is longer than the life of 1 s, so one group is cast unless a test
        // shortens the delay.
        Cells row = {{"Id", Of(++lastPattern)},
                     {"LifeTime", "1"},
                     {"BulletSkillId", Of(bulletSkill)},
                     {"GroupDelay", "9"},
                     {"GroupNum", "1"}};
        // The caller's cells follow the defaults, so a column named twice relies on the later cell
        // winning.
        row.insert(row.end(), cells.begin(), cells.end());
        AddRow("Skill/BulletStorm.txt", row);
        return lastPattern;
    }

    // With a life of 9 s and no speed, a marker still shows where and at what angle it was cast
    // when the pattern is long over.
    int AddMarker(const std::string& speed = "0") { return AddShot({.life = 9, .move = speed, .prefab = ""}); }

    // Starts a pattern of the first girl at `Centre`, heading along z.
    std::shared_ptr<BulletStorm> Start(int pattern) {
        // One anchor serves the whole test. Its place is set again at each start because a test
        // may have moved it.
        if (!anchor) anchor = Engine::Scene::New("Anchor");
        anchor->SetPosition(Centre);
        return BulletStormMgr::Creat(Girl(), pattern, /*nLevel=*/1, anchor, std::nullopt, /*bSync=*/false);
    }

    // Patterns go first; one that still ran could cast new bullets after the old ones were
    // removed.
    static void EndAll(int skill) {
        BulletStormMgr::RemoveBySkillId(skill);
        Game::SchoolBulletBase::RequestRemoveBullet(Girl(), skill);
    }

    int lastPattern = 900;
    ObjectRef anchor;
};
} // namespace

TEST_F(Patterns, SpreadTheirGroups) {
    const int marker = AddMarker();

    // Four groups over 90 degrees start half the range to the left, at -45 or 315, and are 90 / 3
    // = 30 apart. Without a range they share the full circle, 360 / 4 = 90 apart. A single group
    // ignores the range and gets 20 + 5 = 25. A pattern turning at 100 degrees a second has done
    // one step of 0.01 s by its first cast, hence 1, then 40 more per 0.4 s.
    struct {
        Cells cells;
        std::vector<int> yaws;
        int pattern = 0;
    } cases[] = {
        {{{"GroupNum", "4"}, {"AngleRange", "90"}}, {315, 345, 15, 45}},
        {{{"GroupNum", "4"}, {"AngleRange", "100"}}, {310, 343, 16, 49}}, // whole steps of 33 degrees
        {{{"GroupNum", "4"}}, {0, 90, 180, 270}},
        {{{"AngleRange", "90"}, {"SelfRotaAngle", "20"}, {"AngleOffset", "5"}}, {25}},
        {{{"GroupDelay", "0.4"}, {"SelfRotaSpeed", "100"}}, {1, 41, 81}},
        {{{"GroupDelay", "0.4"}, {"EventCfg", "Time,Less,0.5,MoveAngle,None,30,-1,0.3"}}, {30, 60, 60}},
    };

    for (auto& one : cases) one.pattern = AddPattern(marker, one.cells);
    StartBattle({.girls = 1});

    for (const auto& one : cases) {
        Start(one.pattern);
        // Longer than the life of 1 s, so the pattern has to end by itself before the count of
        // running ones is checked.
        StepSeconds(1.2);
        std::vector<int> yaws;
        // The remainder brings a yaw such as 359.7, which rounds to 360, back to 0.
        for (const BulletRef& bullet : BulletsOf(marker))
            yaws.push_back(Engine::Round(bullet->Object()->Angles().y) % 360);
        EXPECT_THAT(yaws, ElementsAreArray(one.yaws)) << one.pattern;
        EXPECT_EQ(BulletStormMgr::RunningCount(), 0);
        EndAll(marker);
    }
}

TEST_F(Patterns, KeepTheirTimeline) {
    AddFile("Resources/Prefabs/Sign.prefab", "{}");
    const int marker = AddMarker();
    const std::pair<std::string, std::string> start{"StartEffect", "Sign"}, warning{"WarningEffect", "Sign"},
        cast{"CastEffect", "Sign"};
    // The row holds the cast delay before the warning delay, while the parameters follow the order
    // in which the effects play. Counted from 0, the parts are 4 for start, 5 for cast and 11 for
    // warning.
    const auto delays = [](float start, float warning, float cast) {
        return std::pair("AddArgs", Engine::Text::Format("||||{0}|{1}||||||{2}", start, cast, warning));
    };

    // In the warning case both groups show their warning at once, 2 effects. The cast effects
    // follow after 0.4 s, making 4 by the look at 0.5 s, and the bullets 0.2 s later, so the look
    // at 0.7 s is the first to find 2.
    struct {
        const char* what;
        Cells cells;
        std::vector<int> bullets; // cast by 0.1 s, 0.3 s … 0.9 s
        std::vector<int> effects;
        int pattern = 0;
    } cases[] = {
        {"plain", {{"GroupDelay", "0.1"}}, {1, 3, 5, 7, 9}, {0, 0, 0, 0, 0}},
        {"two groups skipped",
         {{"GroupDelay", "0.2"}, {"EventCfg", "Time,Equal,0.1,StopSpawnNum,Set,2"}},
         {1, 1, 1, 2, 3},
         {0, 0, 0, 0, 0}},
        {"the whole first group waits for the start effect",
         {{"GroupNum", "3"}, {"GroupDelay", "0.4"}, start, delays(0.4f, 0, 0)},
         {0, 0, 3, 3, 6},
         {1, 1, 1, 1, 1}},
        {"warning, then cast effect, then bullets",
         {{"GroupNum", "2"}, warning, cast, delays(0, 0.4f, 0.2f)},
         {0, 0, 0, 2, 2},
         {2, 2, 4, 4, 4}},
        {"all three in turn", {start, warning, cast, delays(0.2f, 0.2f, 0.2f)}, {0, 0, 0, 1, 1}, {1, 2, 3, 3, 3}},
        {"a warning alone delays but isn't shown", {warning, delays(0, 0.4f, 0)}, {0, 0, 1, 1, 1}, {0, 0, 0, 0, 0}},
        {"no effect, no delay", {{"GroupDelay", "0.4"}, delays(0.4f, 0.4f, 0.4f)}, {1, 1, 2, 2, 3}, {0, 0, 0, 0, 0}},
    };

    for (auto& one : cases) one.pattern = AddPattern(marker, one.cells);
    StartBattle({.girls = 1});
    // The handler shares ownership of the counter, so the counter stays valid for as long as the
    // handler is registered.
    const auto signs = std::make_shared<int>();
    Game::EffectPool::EventEffectPoolSpawn.Add(
        [signs](const std::string& path, const ObjectRef&) { *signs += path == "Sign.prefab"; });

    for (const auto& one : cases) {
        *signs = 0;
        Start(one.pattern);
        for (std::size_t i = 0; i < one.bullets.size(); ++i) {
            // The looks fall midway between multiples of 0.2 s, away from the moments at which
            // most casts are due.
            StepSeconds(i == 0 ? 0.1 : 0.2);
            EXPECT_THAT(BulletsOf(marker), SizeIs(one.bullets[i])) << one.what << ", look " << i;
            EXPECT_EQ(*signs, one.effects[i]) << one.what << ", look " << i;
        }
        // At 0.9 s the pattern is still running, so it must be ended here or it would cast into
        // the next case.
        EndAll(marker);
    }
}

TEST_F(Patterns, PlayOutAlikeAtAnyFrameRateAndAfterDays) {
    const int marker = AddMarker("10");
    const int pattern = AddPattern(marker, {{"GroupDelay", "0.03"},
                                            {"Radius", "2"},
                                            {"SelfRotaSpeed", "90"},
                                            {"EventCfg", "Time,Equal,0,MoveSpeed,Set,3"}});
    StartBattle({.girls = 1});
    const auto play = [&](double frameSeconds) {
        Start(pattern);
        StepSeconds(1, frameSeconds);
        std::vector<Vec3> places;
        for (const BulletRef& bullet : BulletsOf(marker)) places.push_back(bullet->Object()->Position());
        EndAll(marker);
        return places;
    };

    const std::vector<Vec3> smooth = play(0.01);
    // A frame of 0.125 s spans about four groups. A bullet placed a whole frame late would be
    // 0.375 off even at speed 3, far beyond the tolerance of 0.06.
    const std::vector<Vec3> jerky = play(0.125);
    // The first group is cast in the first step, and 33 more follow at 0.03 s intervals within the
    // second.
    ASSERT_THAT(smooth, SizeIs(34));
    ASSERT_THAT(jerky, SizeIs(34));
    for (std::size_t i = 0; i < smooth.size(); ++i) EXPECT_THAT(jerky[i], IsNear(smooth[i], 0.06f)) << i;

    // Only the clock runs on, for four days.
    for (int i = 0; i < 4 * 24 * 360; ++i) {
        // 34560 frames of 10 s make 345600 s. A float of that size moves in steps of 0.03125,
        // coarser than the group delay, so a pattern timed by one would lose count. The inner loop
        // uses up the steps without updating the scene.
        Engine::Time::BeginFrame(10);
        while (Engine::Time::NextStep()) {
        }
    }
    EXPECT_THAT(play(0.02), SizeIs(34));
}

TEST_F(Patterns, CarryTheirBulletsOnlyWhileTheyRun) {
    const int marker = AddMarker();
    const int wheel =
        AddPattern(marker, {{"Radius", "2"}, {"SelfRotaSpeed", "100"}, {"AddArgs", "True|False|0|True|0|0|SpawnRota"}});
    const int sprint = AddPattern(marker, {{"EventCfg", "Time,Equal,0,LineBulletSpeed,Set,4"}});
    StartBattle({.girls = 1});

    Start(wheel);
    StepSeconds(0.1);
    anchor->SetPosition(Centre + Vec3::Up);
    // After 0.92 s at 100 degrees a second the wheel has turned about 92 degrees. The 2 degrees
    // too many shift a bullet at radius 2 by 0.07, within the tolerance.
    StepSeconds(0.82);
    const ObjectRef carried = BulletsOf(marker).at(0)->Object();
    EXPECT_THAT(carried->Position(), IsNear(Centre + Vec3{2, 1, 0}, 0.1f)) << "a quarter turn, and lifted";

    // This passes the pattern's life of 1 s, so the place is noted after the bullet was let go.
    StepSeconds(0.2);
    const Vec3 left = carried->Position();
    // Starting also puts the anchor back down to Centre, which would drag the old bullet along if
    // it were still attached.
    Start(sprint); // in the object of the first
    StepSeconds(0.5);
    EXPECT_EQ(carried->Position(), left);
    // Speed 4 for 0.5 s gives 2 along z. Index 1 is the new bullet, since the first marker is
    // still alive.
    EXPECT_THAT(BulletsOf(marker).at(1)->Object()->Position(), IsNear(Centre + Vec3{0, 0, 2}, 0.1f));
}

TEST_F(Patterns, ABulletsOwnPatternEndsWithIt) {
    const int marker = AddMarker();
    // The trail could run for 9 s, but the comet lives 0.9 s, which leaves time for casts at about
    // 0, 0.2, 0.4, 0.6 and 0.8 s. The last is made when the comet, at speed 10, is near z = 8.
    const int trail = AddPattern(marker, {{"LifeTime", "9"}, {"GroupDelay", "0.2"}, {"AddArgs", "True"}});
    const int comet = AddShot({.life = 0.9f, .move = "10", .cells = {{"BindStorm", Of(trail) + ",12345"}}});
    StartBattle({.girls = 1});

    Fire(comet);
    StepSeconds(2);
    ASSERT_THAT(BulletsOf(marker), SizeIs(5));
    EXPECT_NEAR(BulletsOf(marker)[4]->Object()->Position().z, 8, 0.5f);
    EXPECT_EQ(BulletStormMgr::RunningCount(), 0);
}

TEST_F(Patterns, TheSamplesSpiralHurtsTheSquadUntilItsCasterDies) {
    constexpr int spiral = 3000;
    constexpr int orb = 3001;
    StartBattle();
    for (int i = 0; i < 3; ++i) CountHitsOn(Girl(i));
    const auto monster = SpawnTarget({0, 0, 4});

    monster->CastSkill(spiral, 1);
    StepSeconds(2);
    EXPECT_GT(HitsOn(Girl(0), orb) + HitsOn(Girl(1), orb) + HitsOn(Girl(2), orb), 0);

    // BulletIndex stands in for the number of casts: if it stays the same after the death, nothing
    // more was cast.
    const int cast = monster->DamageCom()->BulletIndex;
    monster->SetCurrHitPoint(0);
    StepSeconds(0.9);
    EXPECT_EQ(monster->DamageCom()->BulletIndex, cast);
}

TEST_F(Patterns, AClientThatMissedAStartTakesOverTheServersIndex) {
    const int marker = AddMarker();
    const int pattern = AddPattern(marker, {});
    StartBattle({.girls = 1});
    const auto monster = SpawnTarget({0, 0, 5});
    const auto start = [&] {
        return BulletStormMgr::Creat(monster, pattern, 1, nullptr, std::nullopt, /*bSync=*/true);
    };
    const auto named = [&](int index) { return BulletStormMgr::GetStromByIdx(index, *monster->DamageCom(), marker); };
    EXPECT_EQ(BulletStormMgr::GetSkillStromIdx(start()), -1) << "offline";

    Online::FightConfig::_isOnline = true;
    // This gets index 0, so the offline start before it used up none.
    const auto first = start();
    EXPECT_EQ(named(0), first);
    EXPECT_EQ(named(1), nullptr) << "the start of 1 was missed";

    // Only one online start came before this one here, yet a record that names 2 must find it, and
    // the next start must then get 3.
    const auto third = start();
    EXPECT_EQ(named(2), third);
    EXPECT_EQ(named(0), first);
    EXPECT_EQ(BulletStormMgr::GetSkillStromIdx(start()), 3);

    BulletStormMgr::RemoveBySkillId(marker);
    // Nothing runs any more, so the lookup fails, but it still moves the counter: the next start
    // gets 6 rather than 4.
    EXPECT_EQ(named(6), nullptr);
    EXPECT_EQ(BulletStormMgr::GetSkillStromIdx(start()), 6) << "the counter has caught up";
    // The flag is static and would leak into later tests. The checks above are EXPECTs, which
    // don't return early, so this line is reached when one fails.
    Online::FightConfig::_isOnline = false;
}

TEST_F(Patterns, BadRowsScriptsAndThePreview) {
    const int marker = AddMarker();
    const int good = AddPattern(marker, {{"LifeTime", "0.5"}});
    const int bad = AddPattern(marker, {{"AddArgs", "True|True|high"}});
    // Announced before StartBattle, because the error is logged while the table loads.
    Testing::ExpectError("pattern " + Of(bad));
    StartBattle({.girls = 1});

    const auto create = [](int id) { return "BulletStormMgr.Creat(nil, " + Of(id) + ", 1, nil, nil, false)"; };
    EXPECT_TRUE(Eval<bool>(create(bad) + " == nil"));
    // The variable is a Lua global, so the later snippets can still reach the pattern.
    RunLua("storm = " + create(good));
    StepSeconds(0.1);
    RunLua("BulletStormMgr.Remove(storm); BulletStormMgr.Remove(nil)");
    EXPECT_TRUE(Eval<bool>("storm.isNeedDel"));
    EXPECT_THAT(BulletsOf(marker), IsEmpty()) << "it had no launcher";

    const auto preview = Engine::Scene::New("Preview")->Add<BulletStormShowCom>();
    // The component is switched off until Id is set, since enabling it is what starts the pattern.
    preview->SetEnabled(false);
    preview->Id = good;
    preview->SetEnabled(true);
    // With a life of 0.5 s the preview starts at about 0, 0.5 and 1.0 s, giving three bullets. The
    // third run is still going at 1.4 s, so disabling has to end it.
    StepSeconds(1.4);
    preview->SetEnabled(false);
    EXPECT_THAT(BulletsOf(marker), SizeIs(3));
    EXPECT_EQ(BulletStormMgr::RunningCount(), 0);
}
