/*
 * Follows a loadout from the manager's message to the fight data. AddGirl extends the one loadout
 * that all invited players share, Invite sets the room type and runs RoomData::Init, and the tests
 * then look at RoomData::players or at what GirlsOf makes of an entry. Girls must be added before
 * Invite, because Init copies them into the entries. Each Invite replaces the room before it, so
 * one test can go through several modes.
 */
#include "game/config/settings/Configure.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomData.h"
#include "protocol/pvpproto/Room.h"
#include "testing/fight/BattleTest.h"

using namespace Online;
using enum emRoomType;
using testing::SizeIs;

namespace {
// Works for cards, weapons and runes alike, since their messages have the same setters for
// template and level.
template <class Info>
std::shared_ptr<Info> Item(RoomData::Gdpl id, std::uint32_t level = 1) {
    const auto item = std::make_shared<Info>();
    item->set_g(id[0]);
    item->set_d(id[1]);
    item->set_p(id[2]);
    item->set_l(id[3]);
    item->set_level(level);
    return item;
}

class RoomDataTest : public Testing::BattleTest {
  protected:
    // Adds a girl without a weapon to the loadout that all players have.
    pvpproto::CardGroup& AddGirl(std::uint32_t girl) {
        const auto group = std::make_shared<pvpproto::CardGroup>();
        group->set_maincard(Item<pvpproto::CardInfo>({1, girl, 1, 1}));
        loadout->add_groups(group);
        return *group;
    }

    // Server id 1 makes the players human, as 0 would mark robots. The room type is set before
    // Init, which chooses girls, robots and sides by it.
    void Invite(emRoomType type, int humans) {
        pvpproto::NotifyConnectToPvp message;
        message.set_players(std::make_shared<pvpproto::PlayerList>());
        for (int i = 1; i <= humans; ++i) {
            const auto player = std::make_shared<pvpproto::PlayerInfo>();
            player->set_index(i);
            player->set_serverid(1);
            player->set_solution(loadout);
            message.players()->add_list(player);
        }

        FightConfig::RoomType = type;
        RoomData::Init(message);
    }

    // One digit for each player in the order of the room, so "11222" is two players against three.
    static std::string Sides() {
        std::string sides;
        for (const auto& entry : RoomData::players) sides += std::to_string(entry->teamId);
        return sides;
    }

    // The place counts from 0, while a player's index counts from 1. A place beyond the room
    // throws.
    static auto GirlsOf(std::size_t place) { return RoomData::CreateFightingData(*RoomData::players.at(place)); }

    std::shared_ptr<pvpproto::EquipSolution> loadout = std::make_shared<pvpproto::EquipSolution>();
};

TEST_F(RoomDataTest, RobotsFillTheRoomByMode) {
    StartServices();
    AddGirl(1);

    // 5 / 2 = 2, so the odd player goes to side 2.
    Invite(TypeTeam, 5);
    EXPECT_EQ(Sides(), "11222");
    // The lone human is on side 2, with four robots against him and three beside him.
    Invite(TypeTeamOccupy, 1);
    EXPECT_EQ(Sides(), "21111222");

    Invite(TypeSurvival, 17);
    ASSERT_THAT(RoomData::players, SizeIs(20));
    EXPECT_FALSE(RoomData::players[16]->isRobot);
    EXPECT_TRUE(RoomData::players[17]->isRobot);
    // The first robot has place 17, and 17 % 4 = 1 picks the second of the robots' cards, whose d
    // is 4.
    EXPECT_EQ(RoomData::players[17]->GetGirl(), 4);
    EXPECT_EQ(RoomData::players[19]->index, 20);
}

TEST_F(RoomDataTest, TheRoomTypeSaysHowManyGirlsFight) {
    StartBattle({.girls = 0});
    for (const int girl : {0, 2, 1}) AddGirl(girl); // the first group is empty

    // The numbers are the girls listed in the entry and the girls that fight. Type3P3C already
    // stops listing after the first girl; Type9P9C lists both and lets one fight.
    for (const auto& [type, listed, fighting] : {std::tuple(Type3P3C, 1, 1), {Type3P9C, 2, 2}, {Type9P9C, 2, 1}}) {
        Invite(type, 1);
        EXPECT_THAT(RoomData::players[0]->members, SizeIs(listed));
        EXPECT_THAT(GirlsOf(0), SizeIs(fighting));
        EXPECT_EQ(GirlsOf(0)[0]->GirlID, 2);
    }
}

TEST_F(RoomDataTest, ALoadoutBecomesItemsNumbersAndSkills) {
    constexpr int Firework = 1005; // the first girl's tactical skill
    // Level type 101 is 100 plus the value of Type3P9C, the mode of this test. Buff 8 fits every
    // mode by its -2, but asks for role 5.
    AddRow("NPet/BuffList.txt", {{"Id", "7"}, {"Param1", "1100"}, {"LevelType", "101"}});
    AddRow("NPet/BuffList.txt", {{"Id", "8"}, {"Param1", "1102"}, {"LevelType", "-2"}, {"MemberPro", "5"}});
    StartBattle({.girls = 0});

    pvpproto::CardGroup& group = AddGirl(1);
    // The tactical skill stands in the third word on purpose: its level must be found by id and
    // not by place.
    group.maincard()->set_lv3(Firework * 1024 + 5);
    group.set_deputy3(Item<pvpproto::CardInfo>({1, 2, 1, 1}, 30));
    group.set_rune3(Item<pvpproto::RuneInfo>({3, 1, 1, 1}));
    // The message's level 0 must arrive as level 1.
    group.set_weapon(Item<pvpproto::WeaponInfo>({2, 1, 1, 1}, /*level=*/0));
    group.weapon()->set_part2(std::make_shared<pvpproto::WeaponPartInfo>());
    // Type 2 is CritRate and gets the 500; type 1, Attack, has no value left and becomes 0.
    group.weapon()->part2()->attributeType() = {2, 1}; // the second value is missing
    group.weapon()->part2()->add_attributeVal(500);
    loadout->fightBuffList() = {7, 8};
    loadout->set_teampower(1234);

    Invite(Type3P9C, 1);
    FightConfig::_isOnline = true;
    const auto girl = GirlsOf(0).at(0);
    FightConfig::_isOnline = false;

    EXPECT_EQ(girl->tacticalSkill1->skillLevel, 5);
    EXPECT_EQ(girl->Weapon->Level(), 1);
    ASSERT_THAT(girl->Weapon->parts, SizeIs(1));
    EXPECT_EQ(girl->Weapon->parts[0]->CritRate, 500);
    EXPECT_EQ(girl->card->GetDeputyCharacterCard(0)->Level(), 30) << "deputies close ranks";
    EXPECT_TRUE(girl->card->GetRuneItem(2)) << "runes keep their slot";
    // The group's total must exceed the hit points of the main card alone.
    EXPECT_GT(girl->baseHitPoint, girl->mainCard->Hp());
    // Buff 8 comes after buff 7 in the list, so had it been added, its skill 1102 would be the
    // last.
    EXPECT_EQ(girl->OtherSkills.back().Id, 1100) << "the other buff is for another role";
    EXPECT_EQ(girl->ZDL, 1234);
}

TEST_F(RoomDataTest, GirlsWithoutAWeaponDoNotShareTheDefaultOne) {
    StartBattle({.girls = 0});
    AddGirl(1);
    Invite(Type3P3C, 2);

    // Both players have the same girl and no weapon, so both get a copy of the same default
    // weapon.
    const auto weapon = GirlsOf(0).at(0)->Weapon;
    ASSERT_TRUE(weapon);
    EXPECT_NE(weapon, GirlsOf(1).at(0)->Weapon);
}

TEST_F(RoomDataTest, ARoyaleRobotHasAWholeMultipleOfTheHitPointsOrAShare) {
    StartBattle({.girls = 0});
    Game::Configure::Override("Online", "ec_base_hp", "100");
    AddGirl(1);
    Invite(TypeSurvival, 2);
    // Turns an invited human into a robot, so that the two differ in nothing else but their index.
    RoomData::players[1]->isRobot = true;

    // The rate must not touch the human.
    EXPECT_EQ(GirlsOf(0).at(0)->baseHitPoint, 100);
    // Of 100 hit points, 250 percent counts as the whole factor 2, 50 percent gives half, and 0 is
    // raised to 1.
    for (const auto& [rate, hitPoints] : {std::pair{"250", 200}, {"50", 50}, {"0", 1}}) {
        Game::Configure::Override("Online", "ECBotHpRate", rate);
        EXPECT_EQ(GirlsOf(1).at(0)->baseHitPoint, hitPoints) << rate;
    }
    // The loadout's tactical skill is not used in a battle royale.
    EXPECT_EQ(GirlsOf(0).at(0)->tacticalSkill1->skillId, 0);
    EXPECT_EQ(GirlsOf(0).at(0)->Weapon->P(), 9) << "the loot's default weapon";
}
} // namespace
