/*
 * Checks through a real battle how the order of the girls, the shared pause and each girl's own
 * cool-down decide who comments on a kill.
 */
#include "engine/sound/Banks.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/sound/LevelSound.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using namespace Testing;
using Game::LevelSound;

namespace {
struct LevelSoundTest : BattleTest {
    // Lets each of some girls report a kill within one step, and returns the lines that begin.
    static std::vector<std::string> LinesAfterKills(std::initializer_list<int> girls) {
        for (const int girl : girls) LevelSound::Ins().KillMonster(Girl(girl), nullptr);
        StepSeconds(0.1);

        std::vector<std::string> lines;
        for (const Sound::Playing& sound : Sound::AllPlaying())
            if (sound.name.ends_with("_Kill")) lines.push_back(sound.name);
        return lines;
    }
};
} // namespace

TEST_F(LevelSoundTest, OneGirlSpeaksAtATimeAndThenRestsLongerThanTheOthers) {
    using testing::ElementsAre;
    AddFile("Setting/Feature/PlayerAudioInfoList.txt",
            "INT\tINTARR2\tINT\tSTR\nsituation\tper cent\tweight\tline\n"
            "State\tTriggerProbability\tCallProbability\tAudioPath\n6\t100\t1\tKill\n");
    StartBattle({.girls = 2});
    StepSeconds(4);

    // The second girl reports first, yet the first one speaks, because squad order decides.
    EXPECT_THAT(LinesAfterKills({1, 0}), ElementsAre("Play_Vo_Girl01_Kill"));
    StepSeconds(4);
    // The shared pause is over by now, but her own is not. As no line starts, no new shared pause
    // begins, and the second girl can speak right afterwards.
    EXPECT_THAT(LinesAfterKills({0}), ElementsAre());
    EXPECT_THAT(LinesAfterKills({0, 1}), ElementsAre("Play_Vo_Girl02_Kill"));
}
