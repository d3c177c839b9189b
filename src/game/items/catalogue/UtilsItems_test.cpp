/*
 * Checks the item helpers through the script interface: a script builds a pistol and gives it
 * parts, then a table of expressions is evaluated and compared as text. Some expressions read the
 * pistol, so the script has to run first.
 */
#include "game/items/catalogue/ItemMgr.h"
#include "testing/GameTest.h"

namespace {
using UtilsItems = Testing::GameTest;

TEST_F(UtilsItems, BuildsPreviewsForScripts) {
    StartServices();
    Game::ItemMgr::Initialize();
    RunLua(R"(
        U = Game.Utils
        pistol = U.UpdateItemInfo(U.GetNewWeapon(2, 1, 1, 1, 1, 0), 50, 0, 7)
        U.GetPart(pistol, 500, 0, 0, 0, {1}, {12}, {11, 12, 13}))");
    // Results pass through tostring, so a null item reads as nil. The pistol was given passive
    // level 7 but has no second passive skill, hence 7 0; its three special skills make three
    // parts, with the attack in the first.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"U.GetNewCard(1, 1, 1, 1, 40, 0).BreakthroughLevel", "0"},
             {"U.GetNewCard(1, 1, 1, 1, 45, 0).BreakthroughLevel", "1"},
             {"U.GetNewCard(1, 1, 1, 1, 45, 0).TacticalSkillLevel", "1"},
             {"U.GetNewWeapon(2, 1, 1, 1, 70, 1).BreakthroughLevel", "3"},
             {"U.GetNewWeapon(2, 1, 1, 1, 70, 5).BreakthroughLevel", "5"},
             {"U.GetCCInfo(1, 1, 1, 1, 45, 0).BreakthroughLevel", "0"},
             {"U.GetCCInfo(2, 1, 1, 1, 45, 0)", "nil"},
             {"U.GetNewRune(3, 1, 1, 1, {}, 20, 1).AttackDamage", "33"},
             {"U.UpdateItemInfo(U.GetNewRune(3, 1, 1, 1, {}, 1, 0), 5, 0, 1)", "nil"},
             {"pistol.BreakthroughLevel", "3"},
             {"pistol.PassiveSkillLevel[0] .. ' ' .. pistol.PassiveSkillLevel[1]", "7 0"},
             {"#pistol.parts .. ' ' .. pistol.parts[0].Attack .. ' ' .. pistol.parts[2].SpAffixType", "3 500 13"},
             {"table.concat({U.SkillInfo2Id(5125, 0, 0)}, ' ')", "5 5"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}
} // namespace
