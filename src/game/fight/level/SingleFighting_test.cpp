/*
 * Runs small battles to check how the local squad is put together and how it then behaves. The
 * tests of the list put cards into the formation, rows into the tables or a lent girl into
 * AssistData, build the fighting data and read it back in order. The others act on spawned girls
 * and monsters and compare the result with what the current fight interface reports. The assist
 * tests also step time or move the pointer, so the order of setup, start and action matters in
 * them.
 */
#include "core/events/Events.h"
#include "engine/render/Camera.h"
#include "game/account/Player.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SingleUIInterface.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/room/RoomPlayer.h"
#include "game/package/PackageInfo.h"
#include "game/ui/widgets/Panels.h"
#include "testing/fight/BattleTest.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre;

namespace {
// Fixture for tests that build or inspect the squad's data. It adds shortcuts to a running battle,
// so its helpers that read the squad need one to have been started.
struct SquadSetUp : BattleTest {
    static SingleFighting& Squad() { return *SingleFighting::Ins; }

    static std::shared_ptr<CardGroup> GroupOf(int girl) {
        // The card and the weapon take the same girl number, so GroupOf(3) yields an entry whose
        // GirlID is 3.
        const auto card = ItemMgr::CreateItemAs<CharacterCard>(1, girl, 1, 1);
        const auto weapon = ItemMgr::CreateItemAs<WeaponItem>(2, girl, 1, 1);
        card->SetLevel(1);
        weapon->SetLevel(1);
        return std::make_shared<CardGroup>(card, weapon);
    }

    // Returns one value of each entry of the local player's list.
    static std::vector<int> Each(int PlayerFightingData::*value) {
        // Taking a pointer to a member lets one helper read GirlID, Index or ZDL in list order.
        std::vector<int> values;
        for (const auto& girl : Fight::GetLocalPlayer()->fightData) values.push_back((*girl).*value);
        return values;
    }
};

TEST_F(SquadSetUp, AFormationsGapsAreClosedAndItsPowerShared) {
    StartBattle({.girls = 0});
    // A fixed power of 100 for a group keeps the expected sums independent of the item tables.
    RunLua("function FormationCommon.ComputePowerValue(group) return 100 end");
    Player::me = std::make_shared<Player>();
    // Groups 0 and 2 are filled and group 1 stays empty; that is the gap which must not show up in
    // Index.
    GroupOf(3)->Copy(Player::me->CurrentEquipSolution()->GetGroup(0));
    GroupOf(1)->Copy(Player::me->CurrentEquipSolution()->GetGroup(2));
    AssistData::SetData(GroupOf(2), 7, "Lender", 0);

    Squad().InitFightingData(0, false);
    EXPECT_THAT(Each(&PlayerFightingData::GirlID), ElementsAre(3, 1, 2));
    EXPECT_THAT(Each(&PlayerFightingData::Index), ElementsAre(0, 1, 2));
    // Both girls of the formation carry 200, twice the stubbed 100, and the lent girl behind them
    // adds and carries nothing.
    EXPECT_THAT(Each(&PlayerFightingData::ZDL), ElementsAre(200, 200, 0));
}

TEST_F(SquadSetUp, ASealDoesNotOutlastItsFight) {
    StartBattle({.girls = 1});
    const auto lent = GroupOf(2);
    // The weapon is sealed to a girl of the running battle. Fighting data made afterwards from the
    // same group must come with an unsealed weapon.
    lent->Weapon->Seal(Girl());
    EXPECT_FALSE(SingleFighting::BasicFightData(lent, 1, nullptr)->Weapon->bSealed());
}

TEST_F(SquadSetUp, ARowWithoutItsWeaponIsNamedAndLeftOut) {
    // The first row names a weapon that the tables do not have, the second a complete girl. The
    // survivor must get index 0, not keep the 1 of her row.
    AddFile("Setting/team.txt", "INT\nGenre\tDetail\tParticular\tLevel\tWeapon\tHp\n"
                                "1\t1\t1\t1\t2,9,9,9\t100\n"
                                "1\t2\t1\t1\t2,2,1,1\t100\n");
    AllowError("道具不见了"); // the item table's own complaint
    // Both messages are announced before StartBattle, because building the squad is what reports
    // them.
    ExpectError("girl 1-1-1-1 is left out: the item tables lack her weapon");
    StartBattle();
    EXPECT_THAT(Each(&PlayerFightingData::GirlID), ElementsAre(2));
    EXPECT_THAT(Each(&PlayerFightingData::Index), ElementsAre(0));
}

TEST_F(SquadSetUp, APetJoinsAsAGirlOrAsAMonster) {
    // Writes the whole file anew, so a later call replaces the pet's row instead of adding a
    // second one.
    const auto petRow = [&](const std::string& cells) {
        AddFile("Setting/Pet/PetConfig.txt", "\t\n\t\nId\tGDPL\tWeaponList\tPetNpcId\n1\t" + cells + "\n");
    };
    // This row has a card and a weapon but 0 as its PetNpcId, so the pet joins as a girl.
    petRow("1,1,1,1\t2,1,1,1,0\t0");
    StartBattle({.girls = 0});
    AssistData::SetData(GroupOf(2), 7, "Lender", 0);
    Squad().InitFightingData(/*petGuid=*/5, /*isAutoPet=*/true);
    // Index jumps from 2 to 4, so it cannot be used as a position in this list of five.
    EXPECT_THAT(Each(&PlayerFightingData::Index), ElementsAre(0, 1, 2, 4, 5)) << "the assist girl's differs";

    // With card and weapon empty and 101 as the PetNpcId, the pet is a monster instead.
    petRow("\t\t101");
    Squad().InitFightingData(5, true);
    // Level 9 is asked for, but a monster with the pet's id must come at level 1.
    EXPECT_EQ(SpawnMonster({.Level = 9, .enemyID = 101}, {0, 0, 9})->monLevel(), 1) << "the pet's level";
}

TEST_F(SquadSetUp, HitPointsShieldAndDeaths) {
    StartBattle();
    // Going through Lua also covers the binding that scripts use for these two methods.
    RunLua(
        "Game.SingleFighting.Ins:SetHitPoint({50, 33, 100, 7}, true) Game.SingleFighting.Ins:SetHitShield(30, true)");
    EXPECT_EQ(Girl(0)->CurrHitPoint(), Girl(0)->MaxHitPoint() / 2);
    EXPECT_EQ(Fight::GetLocalTeam()->currShield(), Fight::GetLocalTeam()->maxShield * 3 / 10);
    EXPECT_FLOAT_EQ(UIFightInterface::Current->GetHpRate(0), 0.5f);

    // She has to die before the healing below, which must leave her dead.
    Girl(1)->DamageCom()->DoTakeDamage(nullptr, 1001, emAtcResult{}, 99999);
    // Girl 0 stands at half, so 50 per cent of her maximum fills her up exactly.
    SingleFighting::AddHPByPer(50);
    EXPECT_EQ(Girl(0)->CurrHitPoint(), Girl(0)->MaxHitPoint());
    EXPECT_FALSE(UIFightInterface::Current->IsGirlAlive(1));
    EXPECT_EQ(Squad().PlayerDeadCount(), 1);
}

TEST_F(SquadSetUp, TheScreenFindsTheNearestEnemy) {
    StartBattle({.girls = 1});
    // The enemies stand 8 and 6 from the origin and the hostage only 2. The one at 6 must win
    // within 10, and within 4 there is only the hostage, who does not count.
    SpawnDummy(101, {0, 0, 8});
    const auto near = SpawnDummy(101, {6, 0, 0});
    SpawnMonster({.enemyID = 101, .CharacterCamp = ECharacterCamp::ECP_Hostage}, {-2, 0, 0});
    EXPECT_EQ(UIFightInterface::Current->GetNearestEnemyInRange(10), near->Object());
    EXPECT_FALSE(UIFightInterface::Current->HasEnemyInRange(4));
}

TEST_F(SquadSetUp, TheAssistGirlComesOnceForTwentySeconds) {
    StartBattle({.girls = 0});
    // The hook supplies the lent girl while the second battle loads, so that she is spawned with
    // the squad, behind the one girl of its own.
    Map::onLoading = [](const auto&) { AssistData::SetData(GroupOf(3), 7, "Lender", 0); };
    StartBattle({.girls = 1, .screen = true});
    const auto assist = Girl(1);
    EXPECT_EQ(AssistData::GetCardData(), "1-3-1-1-1-0");
    EXPECT_FALSE(assist->Object()->IsActive());
    // She is a member of the team already, yet has no record on the screen, hence a count of 1.
    EXPECT_EQ(UIFightInterface::Current->GetGirlsCount(), 1);

    int ends = 0;
    Events::Register(Events::Type::OnAssistEnd, [&](auto&, auto&, auto&, auto&) { ++ends; });
    AssistData::Begin();
    const auto slime = SpawnDummy(101, {0, 0, 5});
    // After 15 seconds she must still be there; the 9 further down bring the total to 24, past her
    // twenty.
    StepSeconds(15, 0.05);
    EXPECT_TRUE(AssistData::IsAssisting());
    EXPECT_TRUE(slime->IsDead()) << "she fights by herself";

    StepSeconds(9, 0.05);
    // A second Begin must neither bring her back nor raise the end event again.
    AssistData::Begin();
    EXPECT_FALSE(AssistData::IsAssisting() || assist->Object()->IsActive());
    EXPECT_EQ(ends, 1);
}

using DebugAssist = HudTest;

TEST_F(DebugAssist, ComesWhereHerPortraitIsDroppedButWithinEightMetres) {
    AddRow("team.txt", {{"Genre", "1"}, {"Detail", "2"}, {"Particular", "1"}, {"CCLevel", "1"}, {"Weapon", "2,2,1,1"}});
    StartBattle({.girls = 0});
    // Both switches are set before StartFight, so that they already hold when the fight and its
    // screen are made.
    PackageInfo::Instance->disablegm = false;
    AssistData::OpenDebugAssist = true;
    StartFight({.girls = 1});
    const std::string panel = "UI_Fight/Top/SupportDebug";
    // Her controller is fetched before the drop, because afterwards the next girl is a different
    // one or none.
    const auto assist = AssistData::GetNextDebugFightingData()->controller;
    EXPECT_EQ(PictureOf(panel + "/Bg/Icon"), "icon_girl_02");

    Press(panel);
    // Drag takes an offset, so the panel's own point is subtracted from the target. The target
    // lies 9 metres out, and the girl must appear at 8.
    Drag(Camera::Main()->WorldToScreen({9, 0, 0}).XY() - Panels::ScreenPoint(Window(panel)));
    Lift();
    EXPECT_TRUE(assist->Object()->IsActive());
    EXPECT_NEAR(assist->Object()->Position().x, 8, 0.2);
    EXPECT_FALSE(IsShown(panel)) << "she was the only one";
}
} // namespace
