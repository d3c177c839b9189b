/*
 * Fights short battles with one girl and checks which pieces fall, when they fall, and what
 * picking them up does. The fixture starts the battle and empties the script function that fills
 * the level's drop list, so the entries a test counts are those it adds. Pieces come from DropMgr
 * or DropOthers, time passes in steps, and the results are read from DropObject::InsDic, which
 * holds the lying pieces, from the girl's values or from the reports. Table rows and expected
 * errors are set up before Start.
 */
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "testing/Near.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

namespace {
constexpr int Slime = 101;
constexpr int Boss = 110;
constexpr int Coin = 1;
constexpr int Health = 3;
constexpr int Energy = 4;
constexpr int Shield = 5;
// Out of the girl's reach, so a piece dropped here lies until it expires, is collected or is taken
// by the test.
constexpr Vec3 FarAway{20, 0, 20};

struct Drops : BattleTest {
    void Start() {
        StartBattle({.girls = 1});
        RunLua("function LevelManager.LoadDropOthers() end");
    }

    // Returns the piece just dropped by taking the last one in InsDic, which relies on the map
    // keeping the order of insertion. The count of 1 and the missing offset give one piece exactly
    // at `position`.
    static Ref<DropObject> Put(int dropId, Vec3 position) {
        DropMgr::Drop(position, dropId, 1, /*useOffset=*/false);
        Ref<DropObject> last;
        for (const auto& [piece, item] : DropObject::InsDic) last = piece;
        return last;
    }

    // Returns the drop ids of the lying pieces, and removes them.
    static std::vector<int> TakeLying() {
        // The ids are read before FreeAll ends the pieces. Because the floor is empty afterwards,
        // each call reports only what fell since the call before.
        std::vector<int> ids;
        for (const auto& [piece, item] : DropObject::InsDic) ids.push_back(item->id);
        DropObject::FreeAll();
        return ids;
    }
};

TEST_F(Drops, CoinsAreSplitAndAllCounted) {
    Start();
    // A copy, not a reference: it shows whether a large coin drop writes another model's name into
    // the row that all coin drops share.
    const std::string tablesModel = DropEffect::Find(1)->prefab;
    DropMgr::Drop({}, Coin, 250);
    EXPECT_GE(DropObject::InsDic.begin()->first->count, 200);
    EXPECT_EQ(DropEffect::Find(1)->prefab, tablesModel);

    StepSeconds(2.4);
    EXPECT_EQ(DropMgr::GetAllPickedCoin(), 0) << "coins wait 2.5 s";
    StepSeconds(5);
    // The first piece holds at least 200 of the 250 coins and the rest lie in others, yet the
    // report must add them up again under one drop id.
    EXPECT_EQ(Eval("Game.DropMgr.SerializePicked()"), R"([{"dropId":1,"count":250}])");
}

TEST_F(Drops, EachKindHasItsEffect) {
    // Type 4 gives its picker the state skill named by `attachment`, here 1100.
    AddRow("DropItem/DropItem.txt", {{"id", "20"}, {"type", "4"}, {"effId", "3"}, {"attachment", "1100"}});
    Start();
    const auto team = Fight::GetLocalTeam();

    const struct {
        int dropId;
        std::function<float()> value;
    } cases[] = {
        {Health, [] { return static_cast<float>(Girl()->CurrHitPoint()); }},
        {Energy, [] { return Girl()->GetSkillEnergyRate(); }},
        {Shield, [&] { return team->currShield(); }},
        {20, [] { return Girl()->HasStateSkill(1100) ? 1.0f : 0.0f; }},
    };

    for (const auto& [dropId, value] : cases) {
        // Health, energy and shield are lowered first, since a full value could not rise and the
        // pickup would go unnoticed.
        Girl()->SetCurrHitPoint(1);
        Girl()->UseSkillEnergy(100);
        team->SetCurrShield(1);
        const auto piece = Put(dropId, Girl()->Object()->Position());
        // Stops just short of the pickup, so that `before` is read at most 0.1 s ahead of it and
        // slow changes during the wait do not count as the effect.
        StepSeconds(0.96);

        const float before = value();
        ASSERT_TRUE(StepUntil([&] { return piece->isPicked; }, 0.1));
        EXPECT_GT(value(), before + 0.2f) << dropId;
    }
}

TEST_F(Drops, APieceBlinksAndExpiresOrIsCollected) {
    Start();
    const auto pack = Put(Health, FarAway);
    const auto renderer = pack->Object()->Below<MeshRenderer>();
    // Ends 0.1 s before the warning starts, when the piece must still be shown steadily. The
    // blinking is then awaited in the next second.
    StepSeconds(DropEffect::Find(3)->warningTime - 0.1, 0.05);
    EXPECT_TRUE(renderer->IsEnabled());
    EXPECT_TRUE(StepUntil([&] { return !renderer->IsEnabled(); }, 1));
    EXPECT_TRUE(StepUntil([&] { return DropObject::InsDic.empty(); }, 5));
    EXPECT_FALSE(pack->isPicked);

    // The expired piece is used again, so its picked flag and its renderer, which blinking may
    // have left off, have to be reset.
    EXPECT_EQ(Put(Health, {40, 0, 0}), pack);
    StepFrames();
    EXPECT_TRUE(pack->isPicked && renderer->IsEnabled()) << "what falls off the floor goes to the squad";

    Put(Coin, FarAway);
    GameMode::instance->GameEnd(emGameEndType::GET_Success);
    EXPECT_TRUE(StepUntil([] { return DropMgr::GetAllPickedCoin() == 1; }, 3));
}

TEST_F(Drops, MonstersPickTheirOwnPiecesAndShowTheWay) {
    AddRow("DropItem/DropItem.txt",
           {{"id", "20"}, {"type", "4"}, {"effId", "3"}, {"attachment", "1100"}, {"monsteritem", "1"}});
    Start();
    const auto slime = SpawnDummy(Slime, {0, 0, 10});
    const auto items = std::make_shared<DropLine::Items>();
    // Inserted as 0, 9, 4 while the line is expected to run 0, 4, 9: the order has to come from
    // the distances stored as values, not from the insertion.
    for (const float x : {0.0f, 9.0f, 4.0f}) (*items)[Put(20, {x, 0, 0})] = x;

    const auto renderer = Scene::New("Line")->Add<LineRenderer>();
    const auto line = slime->Object()->Add<DropLine>();
    line->Init(renderer->Object(), renderer, /*height=*/0, slime, items);
    line->SetStartItemAndItemDic(items->begin()->first);
    StepSeconds(2);
    EXPECT_THAT(renderer->points,
                ElementsAre(IsNear({0, 0, 10}, 0.1f), IsNear({0, 0, 0}), IsNear({4, 0, 0}), IsNear({9, 0, 0})));
    EXPECT_THAT(DropObject::InsDic, SizeIs(3)) << "the girl stands on one";

    // Without this flag the slime leaves pieces alone. With it, the state skill goes to the slime
    // that picked the piece, not to the girl.
    slime->DamageCom()->canPick = true;
    Put(20, slime->Object()->Position());
    EXPECT_TRUE(StepUntil([&] { return slime->HasStateSkill(1100); }, 2));
}

// The entry marked true falls at each death, the others at the death given by their last number,
// whatever order they were added in. Death 1 gives shield and health, death 2 shield and energy.
// The limit of 2 keeps death 3 empty, although an entry waits for it.
TEST_F(Drops, APoolServesItsDeathsInOrder) {
    Start();
    const auto slime = SpawnDummy(Slime, FarAway)->character();
    RunLua(R"(local Drops = Game.DropMgr
              Drops.SetMonsterDropLimit(0, 2)
              Drops.AddMonsterDrop(0, 5, 1, true)
              Drops.AddMonsterDrop(0, 4, 1, false, 2)
              Drops.AddMonsterDrop(0, 3, 1, false, 1)
              Drops.AddMonsterDrop(0, 3, 1, false, 3))");
    for (const auto& expected : std::vector<std::vector<int>>{{Shield, Health}, {Shield, Energy}, {}}) {
        DropMgr::OnMonsterDeath(*slime, {});
        EXPECT_EQ(TakeLying(), expected);
    }
}

// Eight deaths share 4 drops, so one falls in every 2 deaths. The 100 coins fill the only batch as
// 3 entries, the second coin call finds no batch left and adds 0, and the item takes the fourth
// place.
TEST_F(Drops, TheListIsSpreadOverTheDeathsAndReported) {
    Start();
    const auto slime = SpawnDummy(Slime, FarAway)->character();
    RunLua(R"(local Others = Game.DropOthers
              function LevelManager.LoadDropOthers()
                  added = {Others.AddItem(15, 1, 1, 1, 100, 7), Others.AddItem(15, 1, 1, 1, 5, 7), Others.AddItem(4, 3, 2, 1, 6, 8)}
              end
              Others.SetItemCount(1, 1)
              Others.ResetStaticDropMo(8))");
    EXPECT_EQ(Eval("table.concat(added, ' ')"), "3 0 1") << "4 drops: 1 item, and 3 entries for the only coin batch";

    // Checked after each pair of deaths, which leaves open which of the two drops.
    for (int deaths = 2; deaths <= 8; deaths += 2) {
        DropOthers::OnMonsterDeath(*slime);
        DropOthers::OnMonsterDeath(*slime);
        EXPECT_EQ(DropOthers::haddrop, deaths / 2);
    }
    StepSeconds(7, 0.05);
    EXPECT_THAT(DropOthers::GetPicked(), ElementsAre(ElementsAre(15, 1, 1, 1, 100, 7), ElementsAre(4, 3, 2, 1, 6, 8)));

    DropOthers::ResetStaticDropMo(1);
    EXPECT_THAT(DropOthers::droptime, IsEmpty()) << "the schedule of the level before";
}

// Does by hand what ResetStaticDropMo would: counts, list, then schedule. Six drops over 4
// monsters give one each with 2 left over, and these go to the first two deaths: 2, 2, 1, 1.
TEST_F(Drops, WithMoreDropsThanMonstersTheFirstDeathsDropMore) {
    Start();
    const auto slime = SpawnDummy(Slime, FarAway)->character();
    DropOthers::monstercount = 4;
    DropOthers::SettbOthersCount(6);
    for (int i = 0; i < 6; ++i) DropOthers::AddItem(4, 3, 2, 1, 1, 0);
    DropOthers::Getwhendrop();

    for (const std::size_t pieces : {2, 2, 1, 1}) {
        DropOthers::OnMonsterDeath(*slime);
        EXPECT_THAT(TakeLying(), SizeIs(pieces));
    }
}

TEST_F(Drops, OnlineTheCommonestDropsFirst) {
    Start();
    const auto slime = SpawnDummy(Slime, FarAway)->character();
    DropOthers::SettbOthersCount(2);
    DropOthers::AddItem(2, 1, 1, 1, 1, 0); // of rarity 2
    DropOthers::AddItem(2, 1, 2, 2, 1, 0); // of rarity 1
    // The flag is static, so it is put back right after the sort; otherwise later tests would run
    // as online fights.
    Online::FightConfig::_isOnline = true;
    DropOthers::ReSortOthers();
    Online::FightConfig::_isOnline = false;

    DropOthers::DropOne(*slime);
    ASSERT_THAT(DropObject::InsDic, SizeIs(1));
    EXPECT_THAT(DropObject::InsDic.begin()->second->attachment.gdpl, ElementsAre(2, 1, 2, 2));
}

TEST_F(Drops, PacksComeByChanceAndOnceFromAWoundedBoss) {
    Start();
    const auto slime = SpawnDummy(Slime, FarAway)->character();
    // 99 and 0 are the two ends of the scale, so neither draw is left to chance.
    RunLua("Game.DropOthers.Setdrophprd(99) Game.DropOthers.Setdropenrd(0)");
    DropOthers::OnMonsterDeathHE(*slime, nullptr);
    EXPECT_THAT(TakeLying(), ElementsAre(Health));

    const auto boss = SpawnMonster({.enemyID = Boss, .IsBornedStartAi = false}, -FarAway);
    // At 61 per cent the boss is still too healthy, at 60 the pack falls, and at 10 nothing more
    // comes because it has had its one pack.
    for (const auto& [perCent, packs] : {std::pair{61, 0u}, {60, 1u}, {10, 0u}}) {
        boss->SetCurrHitPoint(boss->MaxHitPoint() * perCent / 100);
        DropOthers::CheckHealth(*boss->character());
        EXPECT_THAT(TakeLying(), SizeIs(packs)) << perCent;
    }
}

// Row 20 has an unknown type and row 21 names an effect that does not exist. Each must be reported
// by its number, and dropping either must leave no piece.
TEST_F(Drops, BrokenRowsAreNamed) {
    AddRow("DropItem/DropItem.txt", {{"id", "20"}, {"type", "7"}});
    AddRow("DropItem/DropItem.txt", {{"id", "21"}, {"type", "3"}, {"effId", "99"}});
    for (const char* error : {"type error for id : 20", "can not find drop item: 20", "Missing drop id : 20",
                              "DropEffect.txt has no row 99"})
        ExpectError(error);
    Start();
    RunLua("Game.DropMgr.Drop(Engine.Vec3(), 20, 1) Game.DropMgr.Drop(Engine.Vec3(), 21, 1)");
    EXPECT_THAT(TakeLying(), IsEmpty());
}
} // namespace
