/*
 * Checks items, cards, weapons, runes and their script access against small tables. A test writes
 * its rows first and then calls Make, whose first call starts the services and initialises
 * ItemMgr; later calls only create items. Tests that ask for another detail than 9 use templates
 * that they do not add themselves. Many tests set public fields directly and then refresh the
 * item, as the fields do not do so on their own. Several refresh twice to show that bonuses do not
 * pile up.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/net/ServerStatus.h"
#include "game/online/FightConfig.h"
#include "testing/GameTest.h"

using namespace Game;
using testing::ElementsAre, testing::Field;

namespace {
class ItemTest : public Testing::GameTest {
  protected:
    // Adds the template genre-9-1-1.
    void AddTemplate(const std::string& table, int genre, std::vector<std::pair<std::string, std::string>> cells) {
        // The key columns are the same in each table, so rows of one genre in CharacterCard and
        // CardRefit describe the same card, and a test names just the columns it is about.
        cells.insert(cells.begin(),
                     {{"Genre", std::to_string(genre)}, {"Detail", "9"}, {"Particular", "1"}, {"Level", "1"}});
        AddRow("Item/" + table + ".txt", cells);
    }

    template <class Item>
    std::shared_ptr<Item> Make(int genre, int detail = 9) {
        // The flag is set as it is read, so the start happens once per test; the framework builds
        // a new fixture for each test.
        if (!std::exchange(isLoaded, true)) {
            StartServices();
            ItemMgr::Initialize();
        }
        return ItemMgr::CreateItemAs<Item>(genre, detail, 1, 1);
    }

    bool isLoaded = false;
};

TEST_F(ItemTest, AnExpiredItemCountsAsAbsent) {
    AddTemplate("ItemList", 5, {{"LimitTime", "60"}});
    const auto item = Make<BaseItem>(5);
    const auto now = static_cast<std::uint32_t>(ServerStatus::Timestamp());
    item->SetCount(3);

    // With a limit of 60 seconds, an item made 30 seconds ago still counts and one made 90 seconds
    // ago does not. The third time lies in the future: adding 60 to it in 32 bits would wrap round
    // to 58 and make the item look long expired.
    for (const auto& [created, count] : {std::pair(now - 30, 3u), {now - 90, 0u}, {UINT32_MAX - 1, 3u}}) {
        item->CreateTime = created;
        EXPECT_EQ(item->Count(), count) << created;
    }

    item->CreateTime = now - 90;
    // RealCount ignores the expiry, and CloseLimit then lifts it for Count as well.
    EXPECT_EQ(item->RealCount(), 3);
    item->CloseLimit = true;
    EXPECT_EQ(item->Count(), 3);
}

TEST_F(ItemTest, TheModelFollowsTheRarity) {
    AddTemplate("Weapon", 2, {{"Rarity", "2"}, {"SocketModel1", "1,70,3,71,5,72"}, {"SocketModel2", "5,70"}});
    const auto weapon = Make<WeaponItem>(2);
    // Rarity 2 is compared as 3, which reaches the thresholds 1 and 3 but not 5. The second list
    // starts at 5, so no model is chosen there.
    EXPECT_EQ(weapon->SocketModel1(), 71);
    EXPECT_EQ(weapon->SocketModel2(), 0);
}

TEST_F(ItemTest, ACardGrowsByLevelBreakthroughAndItsLatestRefit) {
    const auto card = Make<CharacterCard>(1, 1);
    card->SetLevel(11);
    EXPECT_EQ(card->Attack(), 130);

    card->SetBreakthroughLevel(2);
    EXPECT_EQ(card->Attack(), 155);
    EXPECT_EQ(card->TacticalSkill(), 1005);

    card->RefitNum = 1;
    card->RefreshLevelInfo();
    // The second refresh must leave the attack at 170; a bonus added on top of the previous result
    // would show here.
    card->RefreshLevelInfo();
    EXPECT_EQ(card->Attack(), 170);
    EXPECT_EQ(card->TacticalSkill(), 1007);
}

TEST_F(ItemTest, ACardsPassiveSkillRaisesItsAttackOnce) {
    AddRow("Skill/FightSkill.txt", {{"SkillId", "25900"}, {"ClassName", "Keen"}, {"SkillType", "1"}});
    AddFile("Setting/Skill/Json/Keen.json", R"({"Keen": {"Weapon_AddAtkRate": [50]}})");
    AddTemplate("CharacterCard", 1, {{"AttackDamage", "1000"}, {"PassiveSkill1", "25900"}});
    const auto card = Make<CharacterCard>(1);
    card->PassiveSkillLevel = 1;

    // The passive level is a plain field, so nothing changes until a refresh. The second one
    // guards against counting the bonus twice, which would give more than 1050.
    card->RefreshLevelInfo();
    card->RefreshLevelInfo();
    EXPECT_EQ(card->Attack(), 1050);
}

TEST_F(ItemTest, TheLastSyncRowThatIsReachedCounts) {
    AddTemplate("CharacterCard", 1, {{"AttackDamage", "1000"}});
    // The thresholds 10, 200 and 100 are out of order on purpose. At 250 all three are reached and
    // the last row counts, giving 3, although 200 is the higher threshold.
    AddTemplate("CardRefit", 1, {{"SyncAdd", "10,0,1,0,0;200,0,2,0,0;100,0,3,0,0"}});
    const auto card = Make<CharacterCard>(1);

    for (const auto& [syncRate, bonus] : {std::pair(5, 0), {10, 1}, {150, 3}, {250, 3}}) {
        card->SyncRate = syncRate;
        card->RefreshLevelInfo();
        EXPECT_EQ(card->Attack(), 1000 + bonus) << syncRate;
    }
}

TEST_F(ItemTest, TheLatestRefitOfASlotGivesItsSkill) {
    AddTemplate("CharacterCard", 1, {{"TacticalSkill", "1002"}});
    // Going from one refit to two keeps 1005, as the second entry, the one with a third number,
    // does not replace it; the third refit then brings 1008. The skill is read without a refresh
    // in between.
    AddTemplate("CardRefit", 1, {{"RefitSkill1", "1,1005"}, {"RefitSkill2", "1,1007,1"}, {"RefitSkill3", "1,1008"}});
    const auto card = Make<CharacterCard>(1);

    for (const auto& [refits, skill] : {std::pair(0, 1002), {1, 1005}, {2, 1005}, {3, 1008}}) {
        card->RefitNum = refits;
        EXPECT_EQ(card->TacticalSkill(), skill) << refits;
    }
}

TEST_F(ItemTest, PartsChangeAWeapon) {
    const auto weapon = Make<WeaponItem>(2, 2);
    const float power = weapon->Power();
    const auto barrel = Make<OriginalItem>(4, 1);
    barrel->Attack = 10000;
    // Large enough to push the rate below zero, so the expected 0 shows that it is held there.
    barrel->CritRate = -20000;
    barrel->OrgAffixType = {1};
    // Two numbers packed into one int, 5 in the upper 16 bits and 3 in the lower; the expected 8
    // points are their sum.
    barrel->OrgAffixLevel = {5 << 16 | 3};

    Online::FightConfig::_isOnline = true; // or the parts would come from the inventory
    weapon->parts = {barrel, nullptr, nullptr, nullptr};
    weapon->RefreshLevelInfo();
    EXPECT_FLOAT_EQ(weapon->Power(), 2 * power);
    EXPECT_FLOAT_EQ(weapon->BreakRate(), 0.5f);
    EXPECT_EQ(weapon->CritRate(), 0);
    EXPECT_THAT(weapon->GetAffixPoint(), ElementsAre(ElementsAre(1, 8)));
}

TEST_F(ItemTest, TheScreensShowAWeaponsAttributes) {
    AddTemplate("Weapon", 2, {{"AttackDamage", "1,80,11,100"}, {"AddCritRate", "125"}, {"TimeBetweenShots", "80"}});
    const auto weapon = Make<WeaponItem>(2);
    // Taken before the level rises. It is a value, so it still describes level 1 when it is
    // compared below.
    const EquipLevelInfo first = weapon->GetLevelInfo();
    weapon->SetLevel(11);

    const auto shown = weapon->GetItemUIAttribute();
    for (const auto& [name, text] :
         {std::pair("ATK", "100"), {"Defence", "-"}, {"CritRate", "12.5%"}, {"ATKSpeed", "2.5"}})
        EXPECT_EQ(shown.Get(name).Value, text) << name;
    // The short list leaves out the attack and the attack speed, and the defence too, whose dash
    // belongs to the full list.
    EXPECT_THAT(weapon->GetItemUISubAttribute(), ElementsAre(Field(&SkillDesc::Value, "Shots at once：1"),
                                                             Field(&SkillDesc::Value, "Critical hits：12.5%")));

    // The attack table gives 100 at level 11 and 80 at level 1. Attack comes first because the
    // weapon has no Hp line before it.
    const UIDetalAttribute attack = weapon->GetItemUIDetalAttribute(weapon->GetLevelInfo(), first).at(0);
    EXPECT_EQ(attack.Name + " " + attack.Val1 + " " + attack.Val2, "Attack 100 80");
}

TEST_F(ItemTest, APreviewLeavesTheWeaponAsItWas) {
    const auto weapon = Make<WeaponItem>(2, 2);
    const float power = weapon->Power();
    const float speed = weapon->ATKSpeed();
    const auto barrel = Make<OriginalItem>(4, 1);
    barrel->Attack = 10000;
    barrel->AttSpeed = 10000;

    // The expected values are built from figures read before the preview, and the same figures are
    // checked again afterwards, so a barrel left on the weapon would be noticed.
    EXPECT_THAT(weapon->GetPreviewInfo(barrel), ElementsAre(2 * power, 50, 2 * speed, 0.5f));
    EXPECT_EQ(weapon->Power(), power);
    EXPECT_EQ(weapon->ATKSpeed(), speed);
}

TEST_F(ItemTest, TheMagazineFollowsItsCapacity) {
    AddTemplate("Weapon", 2, {{"MaxAmmo", "20"}});
    const auto weapon = Make<WeaponItem>(2);

    // The capacity is 20 * rate / 1000. A full magazine is filled up to the new capacity, a partly
    // used one keeps its 10 rounds, and 15 rounds are cut to the 10 that fit.
    for (const auto& [held, rate, capacity, left] :
         {std::tuple(20, 1500, 30, 30), {10, 1500, 30, 10}, {15, 500, 10, 10}}) {
        // Brings the capacity back to 20 before the ammunition is set, so that no case depends on
        // the one before.
        weapon->SetAmmoRate(1000);
        weapon->CurrentAmmo = held;
        weapon->SetAmmoRate(rate);
        EXPECT_EQ(weapon->MaxAmmo, capacity);
        EXPECT_EQ(weapon->CurrentAmmo, left);
    }

    weapon->CurrentAmmo = 0;
    // The capacity is still 10 from the last case, so 0.1 is one shot. The first is held back and
    // the second makes it two, which arrive together.
    weapon->AddAmmo(0.1f);
    EXPECT_EQ(weapon->CurrentAmmo, 0); // exactly one shot is carried over
    weapon->AddAmmo(0.1f);
    EXPECT_EQ(weapon->CurrentAmmo, 2);
}

TEST_F(ItemTest, ARuneGrowsAndAddsItsRates) {
    AddTemplate("Rune", 3, {{"Rarity", "7"}, {"AttackDamage", "1,100,20,290"}});
    AddRow("Item/RuneBreakEffect.txt", {{"Rarity", "7"}, {"Effect2", "50,30,20,10"}});
    const auto rune = Make<RuneItem>(3);
    rune->SetLevel(10);
    // From 100 at level 1 to 290 at level 20 is 10 per level, so level 10 gives 100 + 9 * 10 =
    // 190. The next value after level 20 continues the line to 300.
    EXPECT_EQ(rune->AttackDamage(), 190);
    rune->SetLevel(20);
    EXPECT_EQ(rune->GetNextAttackDamage(), 300);

    rune->breakLevel = 2;
    rune->SetLevel(10);
    // Break level 2 reads Effect2, whose second number, 30, belongs to the attack.
    EXPECT_EQ(rune->AttackDamage(), 190 + 30);
    EXPECT_EQ(rune->AddHp(), 0) << "no bonus for a statistic that it lacks";

    rune->SubSkillID = {1, 2};
    rune->SubSkillLevel = {1, 1};
    // Only the first skill has the rate type, so the second adds nothing.
    rune->SubSkillType = {RuneItem::RateSkillType, 1};
    rune->RuneSkillGoIntoEffect();
    EXPECT_EQ(rune->runeMagic.fCritRate, 200);
    EXPECT_EQ(rune->runeMagic.fDodgeRate, 0);
    EXPECT_EQ(rune->GetRuneBreakLevelSkillInfo(1, 5).fCritRate, 200);
}

TEST_F(ItemTest, ScriptsPreviewAndChangeARune) {
    AddTemplate("Rune", 3, {{"Rarity", "7"}, {"AddHp", "100"}, {"Defense", "10"}});
    AddRow("Item/RuneBreakEffect.txt", {{"Rarity", "7"}, {"Effect1", "20,4,8,5"}, {"Effect5", "90,40,30,20"}});
    AddRow("Item/RuneSkillList.txt", {{"Id", "9"}, {"CritRate", "0,300,1,0,2,0,3,0,4,0"}});
    // The item itself is not used; the call starts the services that the script needs.
    Make<RuneItem>(3);
    RunLua("rune = Game.ItemMgr.CreateItem(3, 9, 1, 1)  rune.Level = 1");
    // Changes the loaded row itself, so later reads of skill 9 at break level 0 see the negative
    // rate, which must count as 0.
    ItemMgr::GetRuneSkillInfo(9, 0)->DodgeRate = -50; // in a table's list, '-' is a separator

    // The steps share one script state and must stay in order: the rate is 300 after the first
    // use, 600 after adding the same row again, and 0 once the cleared record is assigned. At
    // break level 5 there is no further effect and no skill row, so both results are 0.
    for (const auto& [step, expression, expected] : {
             std::tuple("", "rune:GetBreakEffect()", "8"), // of the defence, its last statistic
             {"rune:UseRuneSkill(9, 1)", "rune.runeMagic.fCritRate", "300.0"},
             {"", "rune.runeMagic.fDodgeRate", "0.0"},
             {"rates = rune:SetRuneMagic(rune.runeMagic, Game.ItemMgr.GetRuneSkillInfo(9, 0))", "rates.fCritRate",
              "600.0"},
             {"rates:Clear()  rune.runeMagic = rates", "rune.runeMagic.fCritRate", "0.0"},
             {"rune.SubSkillID = nil  rune:RuneSkillGoIntoEffect()", "#rune.SubSkillID", "0"},
             {"rune.breakLevel = 5", "rune:GetBreakEffect()", "0"},
             {"", "rune:GetRuneSkillInfo(9).fCritRate", "0.0"},
         }) {
        RunLua(step);
        EXPECT_EQ(Eval(std::string("tostring(") + expression + ")"), expected) << step << " " << expression;
    }
}

TEST_F(ItemTest, AnswersScripts) {
    Make<BaseItem>(5, 1);
    RunLua(R"(
        card, rifle = Game.ItemMgr.CreateItem(1, 1, 1, 1), Game.ItemMgr.CreateItem(2, 2, 1, 1)
        card.Level, card.CurrExp, card.Flag = 1, 50, 1
        card.bStoryNew = false
        rifle.Level = 60)");
    // With 50 experience at level 1, nothing is missing for level 1 and the negative sum is raised
    // to 0. For level 3 the rows of levels 2 and 3 count, less those 50.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"card.Flag", "3"},
             {"card.bNew", "true"},
             {"card.Hp", "400"},
             {"card.MoveSpeed", "500"},
             {"card.NeedExp", "100"},
             {"card:GetLevelNeedExp(1)", "0"},
             {"card:GetLevelNeedExp(3)", "320"},
             {"card.TemplateInfo.Pro", "1"},
             {"rifle.AttackDamage", "246"},
             {"rifle.MainSkill", "1003"},
             {"rifle.CurrentAmmo", "60"},
             {"rifle:GetEquipRune(6)", "0"},
             {"rifle:IsUISubAttribute('ATKSpeed')", "false"},
             {"rifle:IsUISubAttribute('CritRate')", "true"},
             {"rifle:GetEquipAttribute().ATK", "246"},
             {"Game.WeaponItem.GetWeaponTypeName(6)", "NULL"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
