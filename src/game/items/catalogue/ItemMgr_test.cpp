/*
 * Checks the catalogue against the tables of the test set-up: the class of items made, the
 * handling of duplicate, missing and short rows, and the answers that Lua gets. Tests that need
 * extra rows or expect an error while loading arrange that first and call Load afterwards, since
 * the tables are read at that moment.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/GameTest.h"

using namespace Game;

namespace {
class CatalogueTest : public Testing::GameTest {
  protected:
    // Called by each test itself and not during set-up, which leaves room to add rows before the
    // tables are read.
    void Load() {
        StartServices();
        ItemMgr::Initialize();
    }
};

TEST_F(CatalogueTest, MakesAnItemOfTheTemplatesClass) {
    Load();
    EXPECT_TRUE(ItemMgr::CreateItemAs<CharacterCard>(1, 1, 1, 1));
    EXPECT_TRUE(ItemMgr::CreateItemAs<WeaponItem>(2, 1, 1, 1));
    EXPECT_TRUE(ItemMgr::CreateItemAs<RuneItem>(3, 1, 1, 1));
    EXPECT_TRUE(ItemMgr::CreateItemAs<OriginalItem>(4, 1, 1, 1));
    // The template exists but isn't equipment, so the cast in CreateItemAs gives null.
    EXPECT_FALSE(ItemMgr::CreateItemAs<EquipItem>(5, 1, 1, 1));

    // The same id as 5-1-1-1, written in packed form with 16 bits for each part.
    const auto bread = ItemMgr::CreateItem(0x0005'0001'0001'0001);
    EXPECT_EQ(bread->TemplateInfo(), ItemMgr::GetItemInfo(5, 1, 1, 1));
    EXPECT_EQ(bread->Count(), 0);
}

TEST_F(CatalogueTest, LogsAnUnknownTemplateOnlyWhenItIsWanted) {
    Load();
    EXPECT_FALSE(ItemMgr::IsItemExist(7, 8, 9, 10));
    EXPECT_THAT(Testing::TakeErrors(), testing::IsEmpty());

    // The same id as above, but this time the lookup goes through GetItemInfo, which logs once.
    EXPECT_FALSE(ItemMgr::CreateItem(7, 8, 9, 10));
    EXPECT_THAT(Testing::TakeErrors(), testing::SizeIs(1));
}

TEST_F(CatalogueTest, KeepsTheFirstOfTwoTemplates) {
    // The duplicate is reported during Load, so the expectation has to be in place before it.
    Testing::ExpectError("2-1-1-1");
    AddRow("Item/Weapon.txt", {{"Genre", "2"}, {"Detail", "1"}, {"Particular", "1"}, {"Level", "1"}, {"Rarity", "5"}});
    Load();
    // Rarity 2 comes from the row that was there before; the added row has 5.
    EXPECT_EQ(ItemMgr::GetEquipBaseInfo(2, 1, 1, 1)->Rarity, 2);
}

TEST_F(CatalogueTest, SkipsARuneSkillWithTooFewNumbers) {
    Testing::ExpectError("CritRate needs 10 numbers");
    // Two numbers where ten are needed, so id 8 is dropped while id 9 after it still loads.
    AddRow("Item/RuneSkillList.txt", {{"Id", "8"}, {"CritRate", "0,100"}});
    AddRow("Item/RuneSkillList.txt", {{"Id", "9"}, {"CritRate", "0,1,1,2,2,3,3,4,4,5"}});
    Load();
    EXPECT_FALSE(ItemMgr::GetRuneSkillInfo(8, 0));
    // Break level 4 reads the second number of the fifth pair, 4,5.
    EXPECT_EQ(ItemMgr::GetRuneSkillInfo(9, 4)->CritRate, 5);
    EXPECT_FALSE(ItemMgr::GetRuneSkillInfo(9, 5));
}

TEST_F(CatalogueTest, AnswersScripts) {
    Load();
    // The second call passes nil for a girl who has two cards, so an absent handler must not raise
    // an error.
    RunLua(R"(Items, cards = Game.ItemMgr, 0
              Items.ForeachGrilCardBaseInfo(2, function(card) cards = cards + 1 end)
              Items.ForeachGrilCardBaseInfo(2, nil))");
    // Some values follow from others: levels 1 and 2 need 100 and 150 experience of type 1, hence
    // 250 as the sum at level 3, and level 4 is the first that needs none.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"Items.GetItemInfo(2, 3, 1, 1):StrID()", "2-3-1-1"},
             {"Items.GetItemInfo(2, 3, 1, 1).ColorFlag", "2"},
             {"Items.GetItemInfo(2, 3, 1, 1).MainSkill", "1004"},
             {"Items.GetItemInfo(2, 3, 1, 1).DeputySkill", "0"},
             {"Items.GetItemInfo(3, 1, 1, 1).ExpType", "4"},
             {"Items.GetEquipBaseInfo(1, 1, 1, 1)", "nil"},
             {"Items.GetItemExp(2, 1)", "150"},
             {"Items.GetItemSumExp(3, 1)", "250"},
             {"Items.GetItemExp(9, 1)", "-1"},
             {"Items.GetExpInfo(1):GetNeedExp(6)", "-1"},
             {"Items.GetItemExpMaxLevel(1)", "4"},
             {"Items.GetRuneSuitInfo(1).memberCount", "2"},
             {"Items.GetCardBreakEffectByType(3, 2, 1)", "25"},
             {"Items.GetCardBreakEffectByType(3, 0, 1)", "0"},
             {"Items.GetCardBreakEffectByType(3, 6, 1)", "0"},
             {"Items.GetAffix(1):GetSkillLevel(11)", "2"},
             {"Items.GetAffix(1):GetSkillLevel(21)", "0"},
             {"Items.GetAffix(1):GetMaxLevel()", "2"},
             {"Items.FindCharacterCardByGirlModel(2, 1).TacticalSkill", "1008"},
             {"cards", "2"},
             {"Items.getItemConfig()[Items.GetTemplateId(2, 3, 1, 1)].MainSkill", "1004"},
             {"Items.GetCharacterCardCollectCardCount()", "3"},
             {"Items.CreateItem(1, 2, 1, 1).WeaponType", "2"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
