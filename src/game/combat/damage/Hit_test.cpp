/*
 * Plays whole hits in a duel between a girl and a monster and checks what is left afterwards: hit
 * points, shields, gauges, statistics and labels. Most tests fire the girl's shot, which takes 400
 * from an ordinary monster, and the other numbers follow from that 400. Bite goes the other way,
 * with the monster's attack set to the damage wanted. Unit fields are changed after StartDuel,
 * once the units exist.
 */
#include "engine/scene/Scene.h"
#include "engine/ui/UiText.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/UnitParts.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/online/FightConfig.h"
#include "game/online/units/EventRecords.h"
#include "testing/Memory.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using Testing::StepSeconds;
using enum emAtcResult;

namespace {
bool IsShown(std::string_view text) {
    const auto labels = Engine::Scene::All<Engine::UiText>();
    return std::ranges::any_of(labels, [&](const auto& label) { return label->Text() == text; });
}

struct HitTest : Testing::DuelTest {
    const int shot = AddSkill(R"("Weapon": [500])");
    const int bite = AddSkill(R"("Weapon": [1000])", {{"SourceType", "4"}});

    static PlayerStatisticInfo& Statistics() { return *DamageStatistic::GetGirlInfoByIdx(0); }

    void Bite(int damage, int skillId) {
        // The bite has a power of 1000 thousandths, so the attack set here arrives as the damage.
        monster->nAllWeaponDamage = damage;
        monster->CastDamageSkill(skillId, 1, girl.get());
    }
};
} // namespace

TEST_F(HitTest, APlainHitDrawsNoRandomNumber) {
    StartDuel();
    // The offsets tell how far each unit's random numbers have been used. A chance of zero must
    // not use one up.
    const auto cursors = [&] { return std::pair(girl->random.offset, monster->random.offset); };
    const auto before = cursors();

    EXPECT_EQ(girl->CastDamageSkill(shot, 1, monster.get()), Hit);
    EXPECT_EQ(monster->currHitPoint(), 100'000 - 400);
    EXPECT_EQ(cursors(), before);
    EXPECT_EQ(Statistics().weaponDamage, 400);
    EXPECT_EQ(Statistics().fireCount, 1);
}

TEST_F(HitTest, AllocatesNothing) {
    hasScreen = true;
    StartDuel();
    // The first hits may allocate while lists and pools grow to their working size; only the later
    // ones are measured.
    for (int hit = 0; hit < 20; ++hit) DamageOf(shot);
    StepSeconds(3); // the numbers that floated up are back in their pool

    const std::size_t before = Testing::Allocations();
    // Shows that the counter works at all. If it stayed at 0, the comparison below would pass
    // without proving anything.
    ASSERT_GT(before, 0);
    for (int hit = 0; hit < 10; ++hit) DamageOf(shot);
    EXPECT_EQ(Testing::Allocations(), before);
}

TEST_F(HitTest, IsRefused) {
    const int invincible = AddBuff(R"("Invincible": [1])");
    const int single = AddSkill(R"("Weapon": [500], "DamageNumLimit": [1])");
    StartDuel();
    const Unit other = AddMonster(3);

    EXPECT_EQ(girl->CastDamageSkill(shot, 1, nullptr), Unvalid);
    EXPECT_EQ(other->CastDamageSkill(bite, 1, monster.get()), Unvalid) << "a friend";
    EXPECT_EQ(girl->CastDamageSkill(single, 1, monster.get()), Hit);
    // No time passes between the two casts, so both fall into the same second, which has room for
    // one target.
    EXPECT_EQ(girl->CastDamageSkill(single, 1, other.get()), Unvalid) << "one target too many";

    monster->AddSkillState(invincible, 1, monster.get());
    EXPECT_EQ(DamageOf(shot), 0);
}

TEST_F(HitTest, CountsCriticalHitsAndRestraint) {
    StartDuel();
    monster->myAttributeType = emAttributeType::Machine;
    // Against this attribute the shot is worth 0.7 of its 400.
    EXPECT_EQ(DamageOf(shot), 280);

    monster->myAttributeType = emAttributeType::Ghost;
    // 1000 thousandths make each hit critical, so the result doesn't hang on a roll.
    girl->critRate = 1000;
    girl->critDamageRate = 1.5f;
    // 400 * 1.3 for the favourable attribute * 1.5 for the critical hit is 780.
    EXPECT_EQ(DamageOf(shot), 780);
    EXPECT_EQ(girl->CastDamageSkill(shot, 1, monster.get()), Crit);
}

TEST_F(HitTest, IsDodgedAtMostThreeTimesInFour) {
    StartDuel();
    monster->dodgeRate = 5000;
    int misses = 0;
    for (int hit = 0; hit < 200; ++hit) misses += girl->CastDamageSkill(shot, 1, monster.get()) == Miss;
    // The cap of 750 in a thousand gives 150 misses in 200 hits; without it all 200 would miss.
    // The spread of such a count is about 6, so 25 leaves ample room for chance.
    EXPECT_NEAR(misses, 150, 25);
}

TEST_F(HitTest, BreaksAGaugeThatThenRefills) {
    StartDuel(GaugeMonster);
    const BreakState& gauge = *monster->breakState;
    // An unbroken gauge halves the 400. Each shot takes 50 off the gauge, so the second one breaks
    // it and the third does its full damage.
    EXPECT_EQ(DamageOf(shot), 200);
    EXPECT_EQ(gauge.currBreak, 50);
    EXPECT_EQ(DamageOf(shot), 200);
    EXPECT_TRUE(gauge.isBreakPause);
    EXPECT_EQ(DamageOf(shot), 400);
    EXPECT_EQ(Statistics().breakDamage, 100);
    // Still one, although the monster was hit again after its gauge broke.
    EXPECT_EQ(LevelAchieve::GetBreakDown(), 1);
    EXPECT_EQ(LevelLog::GetPlayerBreakDownTimes(), 1);

    StepSeconds(4);
    EXPECT_NEAR(gauge.currBreak, 50, 3);
    StepSeconds(1.1);
    DamageOf(shot);
    // The gauge is full again, and this hit takes nothing off it. A second later a hit costs it 50
    // as before.
    EXPECT_EQ(gauge.currBreak, 100);
    StepSeconds(1);
    DamageOf(shot);
    EXPECT_EQ(gauge.currBreak, 50);
}

TEST_F(HitTest, MeetsTheSquadsShieldFirst) {
    const int piercing = AddSkill(R"("Weapon": [1000], "Penetrate": [250])", {{"SourceType", "4"}});
    StartDuel();
    const auto left = [&] { return std::pair(static_cast<int>(squad->currShield()), girl->currHitPoint()); };

    SetShield(300);
    Bite(200, bite);
    EXPECT_EQ(left(), std::pair(100, 1000));
    Bite(250, bite);
    // The shield's last 100 points take their part of the 250, and the other 150 reach the girl.
    EXPECT_EQ(left(), std::pair(0, 850));
    EXPECT_EQ(Statistics().totalInjured, 450);
    EXPECT_EQ(Statistics().totalShieldInjured, 300);

    SetShield(300);
    Bite(200, piercing);
    // A quarter of the 200 passes the shield: 50 comes off the girl's 850 and 150 off the shield's
    // 300.
    EXPECT_EQ(left(), std::pair(150, 800));
}

TEST_F(HitTest, AWeaponShieldTakesAllFromTheFront) {
    StartDuel();
    monster->InitWeaponShieldHealth(600, 120, 0, /*defence=*/0, emAttributeType::Body, {});
    EXPECT_EQ(girl->CastDamageSkill(shot, 1, monster.get()), Shield_Hit);
    // This shot uses up what the first left of the 600 points, and the excess is lost. The next
    // one meets no shield and does its usual 400.
    EXPECT_EQ(DamageOf(shot), 0) << "nothing spills over";
    EXPECT_EQ(DamageOf(shot), 400);
}

TEST_F(HitTest, WeakensWhenRepeated) {
    const int repeated = AddSkill(R"("Weapon": [500], "RepeatDamageReduce": [200, 40, 0])");
    StartDuel();
    // Each hit is worth 0.8 of the one before, and half a second between them stays within the
    // window.
    for (const int damage : {400, 320, 256}) {
        EXPECT_EQ(DamageOf(repeated), damage);
        StepSeconds(0.5);
    }
    // Together with the last half second this makes 2.5 seconds without a hit, enough to end the
    // window and forget the count.
    StepSeconds(2);
    EXPECT_EQ(DamageOf(repeated), 400);
}

TEST_F(HitTest, SplashesOnce) {
    const int splash = AddSkill(R"("Weapon": [500], "Splash": [300, 500])");
    StartDuel();
    const Unit near = AddMonster(2.5f), far = AddMonster(5);
    // Exactly 400 also shows that the neighbour's share, half of the hit, doesn't splash back onto
    // the monster.
    EXPECT_EQ(DamageOf(splash), 400);
    EXPECT_EQ(near->currHitPoint(), 100'000 - 200);
    EXPECT_EQ(far->currHitPoint(), 100'000);
}

TEST_F(HitTest, KillsOnceAndDrainsEnergy) {
    StartDuel();
    monster->BaseHitPoint = 1000;
    monster->SetCurrHitPoint(300);
    monster->Parts().containingEnergy = 10;
    // Emptied first, so that the energy found below comes from this hit and kill alone.
    girl->skillEnergyInfo->UseCharge(girl->skillEnergyInfo->CurrEnergy());

    EXPECT_EQ(DamageOf(shot), 300);
    // The statistics count the full 400, though the monster had only 300 to lose.
    EXPECT_EQ(Statistics().totalDamage, 400);
    EXPECT_EQ(girl->skillEnergyInfo->CurrEnergy(), 3);
    // A dead monster refuses the next shot, which is why the kill is counted once.
    EXPECT_EQ(girl->CastDamageSkill(shot, 1, monster.get()), Unvalid);
    EXPECT_EQ(Statistics().killMonsters, 1);
    EXPECT_EQ(LevelAchieve::GetAWKillMonsterCount(), 1);
}

TEST_F(HitTest, FavoursTheLevelOverAWeakGirl) {
    StartDuel();
    PlayerFightingData& data = *Girl()->fightingData;
    data.ZDL = 5000;
    GameMode::BaseZDL = 10'000;
    // Has to follow both assignments, since the rate comes from comparing the two. At half the
    // level's number the girl's 400 drops to 101 and a bite of 100 grows to 392.
    data.UpdateDamageRate();

    EXPECT_EQ(DamageOf(shot), 101);
    Bite(100, bite);
    EXPECT_EQ(girl->currHitPoint(), 1000 - 392);
}

TEST_F(HitTest, AnOnlineClientLeavesTheOutcomeToTheServer) {
    const int rage = AddBuff(R"("AddDamage_r": [100])");
    hasScreen = true;
    StartDuel();
    // Less than the shot's 400, so offline this hit would kill.
    monster->SetCurrHitPoint(300);
    Online::FightConfig::_isOnline = true;
    Online::FightConfig::RoomType = Online::emRoomType::Type3P3C;

    EXPECT_EQ(girl->CastDamageSkill(shot, 1, monster.get()), Hit);
    EXPECT_EQ(monster->currHitPoint(), 300);
    EXPECT_EQ(LevelAchieve::GetAWKillMonsterCount(), 0);
    // The number floats up at once, while the hit points wait for the server's value.
    EXPECT_TRUE(Testing::StepUntil([] { return IsShown("400"); }, 1));
    monster->ServerHpSync(120);
    EXPECT_EQ(monster->currHitPoint(), 120);

    // A cast of its own leaves the buff to the server; only a replayed one adds it here.
    for (const bool isReplay : {false, true}) {
        monster->CastSkill(rage, 1, nullptr, std::nullopt, /*IgnoreCD=*/false, {.isReplay = isReplay});
        EXPECT_EQ(monster->HasBuff(rage), isReplay);
    }
    // The flag is static and would leave later tests online.
    Online::FightConfig::_isOnline = false;
}
