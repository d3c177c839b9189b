/*
 * Checks how a group weighs and cuts its items' statistics, how its deputy slots close up, and
 * what scripts see of it. The fixture adds its own attackers to the item tables, with attack
 * values that let the shares be worked out by hand; other tests use the sample's cards and runes.
 * Each test starts with a new, empty group and must give it a main card before the setters accept
 * anything.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/GameTest.h"

using namespace Game;
using testing::ElementsAre;

namespace {
class CardGroupTest : public Testing::GameTest {
  protected:
    CardGroupTest() {
        AddAttacker("CharacterCard", 1, 1000, emAttributeType::Body);
        AddAttacker("CharacterCard", 1, 100, emAttributeType::Body);
        AddAttacker("CharacterCard", 1, 100, emAttributeType::Machine);
        AddAttacker("CharacterCard", 1, 333, emAttributeType::Machine);
        AddAttacker("Rune", 3, 101, emAttributeType::Body);
        // The rows above have to be in the tables before the services start and the catalogue is
        // initialized.
        StartServices();
        ItemMgr::Initialize();
    }

    // Adds the template genre-9-attack-(attribute + 1).
    void AddAttacker(const std::string& table, int genre, int attack, emAttributeType attribute) {
        AddRow("Item/" + table + ".txt", {{"Genre", std::to_string(genre)},
                                          {"Detail", "9"},
                                          {"Particular", std::to_string(attack)},
                                          {"Level", std::to_string(static_cast<int>(attribute) + 1)},
                                          {"AttributeType", std::to_string(static_cast<int>(attribute))},
                                          {"AttackDamage", std::to_string(attack)}});
    }

    // Meant for the combinations that the constructor adds. The attribute is part of the key,
    // which keeps the two cards with attack 100 apart.
    template <class Item>
    static std::shared_ptr<Item> Attacker(int genre, int attack, emAttributeType attribute) {
        return ItemMgr::CreateItemAs<Item>(genre, 9, attack, static_cast<int>(attribute) + 1);
    }

    // Each girl of the sample has an attribute of her own.
    static CardGroup::Card Card(int girl) {
        const auto card = ItemMgr::CreateItemAs<CharacterCard>(1, girl, 1, 1);
        card->SetLevel(60);
        return card;
    }

    const std::shared_ptr<CardGroup> group = std::make_shared<CardGroup>();
};

TEST_F(CardGroupTest, ItemsOfTheMainAttributeCountMore) {
    const auto rune = ItemMgr::CreateItemAs<RuneItem>(3, 1, 1, 1);
    rune->SetLevel(20);
    rune->runeMagic.fCritRate = 500;
    // Comes first: the setters below ignore deputies and runes as long as there is no main card.
    group->MainCharacterCard = Card(1);
    group->SetDeputyCharacterCard(0, Card(1));
    group->SetDeputyCharacterCard(1, Card(2));
    group->SetRuneItem(0, rune);

    EXPECT_EQ(group->GetDeputyAttack(), 223 + 148); // 36 % of 620 and 30 % of 496
    EXPECT_EQ(group->GetRuneAttack(), 34);          // 120 % of 29
    EXPECT_EQ(group->GetTotalAttack(), 620 + 371 + 34);
    EXPECT_FLOAT_EQ(group->GetTotalCritRate(), 0.05f);
}

TEST_F(CardGroupTest, EachShareIsCutToAWholeNumber) {
    using enum emAttributeType;
    group->MainCharacterCard = Attacker<CharacterCard>(1, 1000, Body);
    // Assigned directly, which skips the setter's check and leaves the group with two deputy slots
    // instead of three.
    group->DeputyCharacterCards = {Attacker<CharacterCard>(1, 100, Body), Attacker<CharacterCard>(1, 100, Machine)};
    EXPECT_EQ(group->GetTotalAttack(), 1000 + 36 + 30);

    // 30 % of 333 is 99.9, which is cut and not rounded.
    group->DeputyCharacterCards = {Attacker<CharacterCard>(1, 333, Machine)};
    EXPECT_EQ(group->GetDeputyAttack(), 99);

    group->SetRuneItem(0, Attacker<RuneItem>(3, 101, Body));
    group->GetRuneItem(0)->SetLevel(1);
    // 120 % of 101 is 121.2.
    EXPECT_EQ(group->GetRuneAttack(), 121);
    // The rune stays in its slot but now counts with factor 1, so 121 falls back to 101.
    group->MainCharacterCard = nullptr;
    EXPECT_EQ(group->GetRuneAttack(), 101);
}

TEST_F(CardGroupTest, DeputiesCloseUpOnlyFromRightBehind) {
    const auto a = Card(1), b = Card(2), c = Card(3);
    group->SetDeputyCharacterCard(0, a);
    EXPECT_EQ(group->GetDeputyCardNum(), 0); // there is no main card

    group->MainCharacterCard = Card(1);
    group->DeputyCharacterCards = {a, b, c};
    group->RemoveFromDeputyCard(a);
    EXPECT_THAT(group->DeputyCharacterCards, ElementsAre(b, c, nullptr));

    // The empty slot right behind `a` keeps `c` where it is.
    group->DeputyCharacterCards = {a, nullptr, c};
    group->RemoveFromDeputyCard(a);
    EXPECT_THAT(group->DeputyCharacterCards, ElementsAre(nullptr, nullptr, c));
}

TEST_F(CardGroupTest, AnswersScripts) {
    RunLua(R"(
        card = Game.ItemMgr.CreateItem(1, 3, 1, 1)
        card.Level = 1
        group = Game.CardGroup(card, Game.ItemMgr.CreateItem(2, 3, 1, 1))
        group.Weapon.Level = 1
        twin = Game.CardGroup(Game.ItemMgr.CreateItem(1, 3, 1, 1), group.Weapon))");
    // The twin has the same weapon object but a main card of its own from the same template, so
    // IsEqual is false. The main card comes from the catalogue and not from the inventory, so
    // GetInitCard returns the group itself.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"group:GetTotalAttack()", "42"},
             {"group:GetTotalShield()", "190"},
             {"group:GetMoveSpeed()", "500"},
             {"group:GetDeputyCharacterCard(0)", "nil"},
             {"group:GetDeputyIdx(card)", "-1"},
             {"group:IsEqual(group:Copy(nil))", "true"},
             {"group:IsEqual(twin)", "false"},
             {"group:GetInitCard() == group", "true"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
