#pragma once
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "testing/fight/BattleTest.h"

namespace Testing {
// A battle with round numbers, for skills that the test makes up. The girl has 1000 attack, 1000 hit points and no
// shield. The monster stands out of her range and does nothing; it has 100 attack, 250 defence and 100,000 hit points.
// All rates are neutral.
//
//     const int shot = AddSkill(R"("Weapon": [500])");
//     StartDuel();
//     EXPECT_EQ(DamageOf(shot), 400);
class DuelTest : public BattleTest {
  protected:
    using Cells = std::vector<std::pair<std::string, std::string>>;
    using Unit = std::shared_ptr<Game::DamageCompent>;

    // Monster templates. The second has a gauge of 100, lies broken for 3 s, refills in 2 s and is then safe for 1 s.
    static constexpr int PlainMonster = 990, GaugeMonster = 991;

    // These three go before StartDuel and return the new id. `magic` holds the members of a JSON object. Unless `cells`
    // says otherwise, the first makes a weapon skill that hits enemies, the second a passive one for the unit itself.
    int AddSkill(std::string_view magic, const Cells& cells = {});
    int AddBuff(std::string_view magic, const Cells& cells = {});
    int AddAutoSkill(int kind, int skillId, const Cells& cells = {});

    void StartDuel(int monsterTemplate = PlainMonster, int girls = 1);
    // Spawns a further monster like the first, `metres` to its right.
    static Unit AddMonster(float metres, int templateId = PlainMonster);
    void SetShield(int points);

    // Lets the girl hit the monster, and returns the hit points that it loses.
    int DamageOf(int skillId);

    bool hasScreen = false; // StartDuel opens the fight's panels
    std::string scenery;    // further objects of the level, as in BattleTest::Options
    Unit girl, monster;
    std::shared_ptr<Game::TeamFighting> squad;

  private:
    std::string magics;
    int lastId = 90000;
};
} // namespace Testing
