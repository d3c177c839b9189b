#include "engine/text/Text.h"
#include "game/maps/Map.h"
#include "testing/ScriptFuzzer.h"
#include "testing/fight/BattleTest.h"

// Scripts may call anything with anything; the worst that may happen is a script error. The tests make the same few
// calls each time, until classes are added; FUZZ_SECONDS=3600 FUZZ_SEED=7 makes others, and more of them.
namespace {
const char* Chosen(const char* variable, const char* usual) {
    const char* set = std::getenv(variable);
    return set ? set : usual;
}

class OddArgumentsTest : public Testing::BattleTest {
  protected:
    static void Fuzz() {
        const auto seed = Engine::Text::Try<std::uint32_t>(Chosen("FUZZ_SEED", "")).value_or(1);
        const auto seconds = Engine::Text::Try<float>(Chosen("FUZZ_SECONDS", "")).value_or(2);
        for (const auto& [statements, what] : Testing::ScriptFuzzer(seed).Run(seconds))
            ADD_FAILURE() << statements << "\n" << what << "\n    with FUZZ_SEED=" << seed;
    }
};
} // namespace

TEST_F(OddArgumentsTest, DoNoHarmInTheMenu) {
    StartAllSystems();
    ASSERT_TRUE(Game::Map::Load(1));
    Testing::StepFrames(20);
    Fuzz();
}

TEST_F(OddArgumentsTest, DoNoHarmInABattle) {
    StartBattle({.screen = true});
    SpawnDummy(101, {0, 0, 6});
    Testing::StepSeconds(1);
    Fuzz();
}
