/*
 * Checks formations through the script interface, pairing Lua code with the text its results
 * should give. The fixture's helpers translate between a string of digits and a formation, so an
 * arrangement before and after a change can be read at a glance. The last test covers formations
 * built from the configuration table.
 */
#include "testing/AccountTest.h"

namespace {
class EquipSolutionTest : public Testing::AccountTest {
  protected:
    EquipSolutionTest() {
        // Four rows for one id are one more than a formation has groups, which makes
        // GetSolution(4) fail.
        for (int row = 0; row < 4; ++row) AddRow("Activities/MusicActivity/FixedFormation.txt", {{"SolutionId", "4"}});
    }

    // In the scripts' formations a digit is the girl who leads a group, and '-' an empty group.
    void SetUp() override {
        AccountTest::SetUp();
        // Strings count from 1 and groups from 0, hence the i - 1. The size follows the string, so
        // lists longer than three can be tested. Each call of card makes a new item, so the two 1s
        // in '121' are different cards of the same girl.
        RunLua(R"(function card(girl) return Game.ItemMgr.CreateItem(1, girl, 1, 1) end
                  function make(girls)
                      local made = Game.EquipSolution(5)
                      made:SetGroupSize(#girls)
                      for i = 1, #girls do
                          local girl = math.tointeger(tonumber(girls:sub(i, i)))
                          made:GetGroup(i - 1).MainCharacterCard = girl and card(girl)
                      end
                      return made
                  end
                  function show(made)
                      local girls = ''
                      made:ReadGroups():ForEach(function(group) girls = girls .. (group.MainCharacterCard and group.MainCharacterCard.D or '-') end)
                      return girls
                  end
                  function after(girls, change, ...) local made = make(girls) made[change](made, ...) return show(made) end)");
    }
};

TEST_F(EquipSolutionTest, RearrangesItsGroups) {
    // ClearMainCard gets a newly made card, which shows that the girl counts and not the item:
    // '121' loses its first group and keeps the excepted third. SetGroup is tried on five groups,
    // so index 4 is refused although it exists. Cloning the clone from itself must leave it
    // intact, and clearing one of its groups must not touch the source.
    Expect({{"after('-1-', 'ReadReasonableGroups'), after('1231', 'ReadReasonableGroups')", "1-- 1231"},
            {"after('123', 'SetCaptain', 2), after('1-3', 'SetCaptain', 1), after('123', 'SetCaptain', -1)",
             "312 1-3 123"},
            {"after('123', 'ChangePosition', 0, 2), after('12-', 'ChangePosition', 0, 2), after('123', "
             "'ChangePosition', -1, 3)",
             "321 12- 123"},
            {"after('-1-2', 'Fixed'), after('121', 'RemoveMainCard', 1), after('123', 'Remove', nil)", "12-- -2- 123"},
            {"local made = make('121') made:ClearMainCard(card(1), made:GetGroup(2)) return show(made)", "-21"},
            {"local made = make('12312') return made:SetGroup(3, Game.CardGroup()), made:SetGroup(4, "
             "Game.CardGroup()), made:SetGroup(0, nil)",
             "true false false"},
            {"local made = make('1231') made.Name = 'A' local copy = Game.EquipSolution.Copy(made) return show(copy), "
             "copy.Name, copy.Id",
             "123 nil 5"},
            {R"(local made, clone = make('12-3'), Game.EquipSolution(0)
                local wasEqual = clone:Clone(made):Clone(clone):IsEqual(made)
                clone:GetGroup(0):Clear() return wasEqual, clone:IsEqual(made), show(made))",
             "true false 12-3"}});
}

TEST_F(EquipSolutionTest, FindsAndRemovesItems) {
    // These names are global so that the cases below can use them. The function at checks for a
    // missing group first, because GetCardGroupIndex would answer 0 for it.
    RunLua(R"(made, deputy = make('12-'), card(3)
              weapon, rune = Game.ItemMgr.CreateItem(2, 1, 1, 1), Game.ItemMgr.CreateItem(3, 1, 1, 1)
              second = made:GetGroup(1)
              second:SetDeputyCharacterCard(2, deputy) second:SetRuneItem(1, rune) second.Weapon = weapon
              function at(group) return group and made:GetCardGroupIndex(group) end)");
    // The cases share one formation, so the look-ups stand before the removals. Girl 3 is a deputy
    // here, and GirlBeUsed counts main cards only.
    Expect({{"at(made:GetMainCardGroup(2)), at(made:GetMainCardGroup(second.MainCharacterCard)), "
             "at(made:GetMainCardGroup(nil))",
             "1 1 nil"},
            {"at(made:GetCardGroup(deputy)), at(made:GetRuneCardGroup(rune)), at(made:GetWeaponGroup(weapon)), "
             "made:GirlBeUsed(3)",
             "1 1 1 false"},
            {"made:GetDeputyCardGroupPos(second, deputy), made:GetDeputyCardGroupPos(nil, deputy)", "2 -1"},
            {"made:Remove(deputy) made:Remove(rune) made:Remove(weapon) return second:GetDeputyCardNum(), "
             "second:GetRuneItemNum(), second.Weapon",
             "0 0 nil"},
            {"made:Remove(second.MainCharacterCard) return show(made)", "1--"}});
}

TEST_F(EquipSolutionTest, AFixedFormationHasItemsOfItsOwnInEachSlot) {
    // Announced before the first case below asks for formation 4 and triggers the message.
    Testing::ExpectError("Fixed Formation Card Group count > 3, soulution id = 4");
    RunLua("fixed = Game.EquipManagerFixedFormation.Ins  first, second = fixed:GetSolution(1):GetGroup(0), "
           "fixed:GetSolution(1):GetGroup(1)");
    // Formation 2 shows that a formation without main cards is still returned, unlike the null for
    // ids 0 and 4. The weapon's single skill level appears in all five entries, and the rune's in
    // both of its skills.
    Expect({{"show(fixed:GetSolution(1)), show(fixed:GetSolution(2)), fixed:GetSolution(0), fixed:GetSolution(4)",
             "12- --- nil nil"},
            {"first.MainCharacterCard.Level, second:GetDeputyCharacterCard(0).Level, "
             "first.UseSkillCard.TacticalSkillLevel",
             "30 10 2"},
            {"first.Weapon.Level, join(first.Weapon.PassiveSkillLevel)", "30 2 2 2 2 2"},
            {"local rune = first:GetRuneItem(0) return rune.Level, join(rune.SubSkillLevel), rune.runeMagic.fDodgeRate",
             "10 3 3 50.0"}});
}
} // namespace
