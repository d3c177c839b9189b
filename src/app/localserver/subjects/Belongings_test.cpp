#include "testing/LoggedInTest.h"

namespace {
class FormationTest : public Testing::LoggedInTest {
  protected:
    // Returns the leader's card, weapon, first helper and first rune, by guid.
    std::string Leader() {
        return Eval(R"((function()
            local group, guids = Game.EquipManager.GetCardGroup(1, 0), {}
            for _, get in ipairs {function() return group.MainCharacterCard end, function() return group.Weapon end,
                                  function() return group:GetDeputyCharacterCard(0) end,
                                  function() return group:GetRuneItem(0) end} do
                local item = get()
                guids[#guids + 1] = item and item.Guid or 0
            end
            return table.concat(guids, ' ')
        end)())");
    }

    void Lead(const std::string& groups) { Call("UpdateFormation", R"({"id": 1, "groups": [)" + groups + "]}"); }
};

TEST_F(FormationTest, KeepsHelpersAndRunesAndRefusesWhatIsNotThere) {
    ASSERT_EQ(Leader(), "1 2 0 0") << "a girl, and then her weapon";
    const int rune = Eval<int>("(function() local all = Game.EquipManager.NewItemList() "
                               "Game.EquipManager.GetAllRunes(all, 0) return all[0].Guid end)()");
    const std::string runes = R"("runes": [)" + std::to_string(rune) + "]";
    Lead(R"({"card": 3, "weapon": 4, "deputies": [5], )" + runes + R"(}, {"card": 1, "weapon": 2})");
    const std::string kept = "3 4 5 " + std::to_string(rune);
    EXPECT_EQ(Leader(), kept);

    Testing::AllowError("refuses UpdateFormation");
    for (const std::string refused : {
             R"({"card": 1, "weapon": 2, "deputies": [1]})",
             R"({"card": 1, "weapon": 2}, {"card": 3, "weapon": 2})",
             R"({"card": 0, "weapon": 2}, {"card": 1})",
             R"({"card": 1, "weapon": 3})",
             R"({"card": 1, "deputies": [3, 5, 0, 0]})",
             R"({"card": 999})",
             "",
         }) {
        Lead(refused);
        EXPECT_EQ(Leader(), kept) << refused;
    }
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Leader(), kept);
}
} // namespace
