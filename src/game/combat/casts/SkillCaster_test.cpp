/*
 * Checks skill casting through the units' public calls: relations, area searches, delayed
 * sub-skills, cool-downs, squad energy and the sample skills. Some tests build their own skill
 * rows, and do so before StartDuel; the two sample tests cast fixed ids instead. What a cast does
 * at once is compared straight after it, while delayed effects need StepSeconds or StepUntil to
 * move the game on first. Damage is read as the hit points a unit is missing, so it adds up over
 * the casts of one test.
 */
#include "engine/text/Text.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/SingleFighting.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using testing::ElementsAre;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
struct CastTest : Testing::DuelTest {
    static int Lost(const Unit& unit) { return unit->MaxHitPoint() - unit->currHitPoint(); }
};
} // namespace

TEST_F(CastTest, KnowsFriendFromFoe) {
    StartDuel(PlainMonster, /*girls=*/2);
    const Unit other = AddMonster(3);

    using enum ECharacterCamp;
    using enum emCharacterRelation;
    EXPECT_EQ(girl->GetRelation(girl.get()), Self);
    EXPECT_EQ(girl->GetRelation(Girl(1)->DamageCom().get()), Friend);
    // Each row holds a camp, then the relation expected from the girl and from the monster. A
    // destructible is an enemy to both sides, and a neutral unit is neutral to both.
    for (const auto& [camp, toGirl, toMonster] :
         {std::tuple(ECP_Enemy, Enemy, Friend), std::tuple(ECP_Hostage, Friend, Enemy),
          std::tuple(ECP_Destructible, Enemy, Enemy), std::tuple(ECP_Neutrally, Neutrally, Neutrally)}) {
        other->CharacterCamp = camp;
        EXPECT_EQ(girl->GetRelation(other.get()), toGirl);
        EXPECT_EQ(monster->GetRelation(other.get()), toMonster);
    }
}

TEST_F(CastTest, FindsUnitsByShapeAndId) {
    StartDuel();
    const Unit right = AddMonster(6);
    DamageCompentList& list = DamageCompentList::Instance();
    DamageComs found;

    list.OverlapSphere(found, {1, 0, 25}, 2);
    EXPECT_THAT(found, ElementsAre(monster));
    list.OverlapAnnular(found, {0, 0, 25}, 6, 1);
    EXPECT_THAT(found, ElementsAre(right));
    // The sector starts at x = 3 and opens towards +x, so it reaches the unit on the right and
    // leaves out the monster behind its apex.
    list.OverlapSector(found, {3, 0, 25}, {1, 0, 0}, 5, 90);
    EXPECT_THAT(found, ElementsAre(right));
    list.OverlapRect(found, {0, 0, 10}, {0, 0, 1}, 20, 2);
    EXPECT_THAT(found, ElementsAre(monster));

    // The number is copied first because Remove sets Index back to 0; the lookup has to fail for
    // the old number.
    const auto index = right->Index;
    EXPECT_EQ(list.FindByIndex(index), right);
    list.Remove(right);
    EXPECT_EQ(list.FindByIndex(index), nullptr);
    EXPECT_EQ(right->Index, 0);
}

TEST_F(CastTest, CastsSubSkillsAfterTheirDelay) {
    const int second = AddSkill(R"("Weapon": [100])");
    const int first = AddSkill(R"("Weapon": [500], "SubSkillList": [10, )" + std::to_string(second) + "]");
    StartDuel();

    girl->CastSkill(first, 1, monster.get());
    // At 0.4 s only the first skill has landed, and 500 costs the monster 400 points. By 0.6 s the
    // sub-skill has come due and its 100 costs another 80, which makes 480.
    StepSeconds(0.4);
    EXPECT_EQ(Lost(monster), 400);
    StepSeconds(0.2);
    EXPECT_EQ(Lost(monster), 480);
}

// The further blows of a series have no muzzle, and what they set off must not start where they would.
TEST_F(CastTest, BulletsThatALaterBlowSetsOffStartAtTheirLauncher) {
    const int spark = AddSkill(R"("Weapon": [1])", {{"SkillType", "3"}, {"ChildID", "1"}});
    const int series = AddSkill(R"("Weapon": [1], "MultiAttack": [3, 4])");
    const int answer = AddAutoSkill(101, spark, {{"SourceSkillId", std::to_string(series)}});
    // The buff carries the automatic skill, which answers hits of `series` by casting `spark`, a
    // bullet skill.
    const int gift = AddBuff(Engine::Text::Format(R"("AutoSkill": [{0}, 1])", answer));
    StartDuel();
    girl->CastSkill(gift, 1);
    MoveGirl(0, {5, 0, 5});

    std::vector<float> distances;
    girl->Controller->OnSpawnBullet.Add([&](int) {
        const auto bullet = SchoolBulletBase::FindBullet(girl->Controller, spark);
        distances.push_back(Distance(bullet->Object()->Position(), girl->CurrPostion()));
        // Removing each bullet at once leaves no earlier spark for the next FindBullet to return.
        bullet->_Destroy();
    });
    girl->Controller->CastSkill(series, 1, monster->Controller);
    StepSeconds(1);
    // The size has to be checked as well, because Each also accepts an empty list and would pass
    // if no bullet had started.
    EXPECT_THAT(distances, testing::AllOf(testing::SizeIs(3), testing::Each(testing::Lt(2))));
}

TEST_F(CastTest, HoldsAMonsterOnlyToTheSkillsOwnCoolDown) {
    const int free = AddSkill(R"("Weapon": [100])", {{"CD", "100"}});
    const int held = AddSkill(R"("Weapon": [1000], "SkillCD": [20])");
    StartDuel();

    // Both casts of `free` land for 10 points each, so its CD column doesn't hold the monster. Of
    // the two `held` casts only the first lands, for 100, which makes 120. After 1.1 s its SkillCD
    // has run out and another 100 follows.
    for (const int skill : {free, free, held, held}) monster->CastSkill(skill, 1, girl.get());
    EXPECT_EQ(Lost(girl), 120);
    StepSeconds(1.1);
    monster->CastSkill(held, 1, girl.get());
    EXPECT_EQ(Lost(girl), 220);
}

TEST_F(CastTest, ChargesTheSquadsEnergy) {
    StartDuel();
    SkillEnergyInfo& energy = *girl->skillEnergyInfo;
    // Spending exactly what is there leaves the meter at 0, so whatever it holds ten seconds later
    // was charged by time.
    energy.UseCharge(energy.CurrEnergy());
    StepSeconds(10);
    EXPECT_GT(energy.CurrEnergy(), 0);

    // One point plus twice the maximum overshoots the meter, which has to stop at its maximum and
    // read as a ratio of 1.
    energy.AddEnergy(1, 2);
    EXPECT_EQ(energy.CurrEnergy(), SingleFighting::TeamMaxEnergy);
    EXPECT_EQ(energy.EnergePre(), 1);
}

TEST_F(CastTest, TheSampleSkillsDoWhatTheirTextsSay) {
    constexpr int Shot = 1001, Sweep = 1002, Firework = 1005, Beam = 1007, Cheer = 1008;
    hasScreen = true;
    StartDuel(PlainMonster, /*girls=*/2);
    const Unit mate = Girl(1)->DamageCom();
    monster->Controller->Object()->SetPosition(girl->CurrPostion() + girl->CurrForward() * 3);
    // The last argument ignores cool-downs, so the skills can follow each other without waiting.
    const auto cast = [&](int skill) { girl->CastSkill(skill, 1, monster.get(), monster->CurrPostion(), true); };

    cast(Sweep);
    EXPECT_TRUE(monster->HasSpecialState(emSpecialState::Stun));
    cast(Beam);
    EXPECT_TRUE(monster->HasSpecialState(emSpecialState::Fragile));

    mate->SetCurrHitPoint(500);
    cast(Cheer);
    // The skill heals the mate by 200 points, from 500 to 700, and also leaves a buff under its
    // own id on both girls.
    EXPECT_EQ(mate->currHitPoint(), 700);
    EXPECT_TRUE(girl->HasBuff(Cheer) && mate->HasBuff(Cheer));

    for (const int skill : {Shot, Firework}) {
        // The loss is read again for each skill, since the damage of earlier casts is still
        // counted in it. The hit may come after the cast, so up to a second is allowed for it.
        const int before = Lost(monster);
        cast(skill);
        EXPECT_TRUE(StepUntil([&] { return Lost(monster) > before; }, 1)) << skill;
    }
}

TEST_F(CastTest, TheSampleSquadBreaksTheBossWithItsPassiveSkillsOn) {
    constexpr int Boss = 110, Slime = 101, Shot = 1001, MomentumStack = 1011, Encouraged = 1013;
    StartBattle({.screen = true});
    const Unit shooter = Girl()->DamageCom(), boss = SpawnDummy(Boss, {0, 0, 25})->DamageCom();
    // CastDamageSkill resolves the hit directly, without a bullet in flight, so the loop needs no
    // steps. It ends at the break or after 30 hits.
    for (int shot = 0; shot < 30 && !boss->breakState->isBreakPause; ++shot)
        shooter->CastDamageSkill(Shot, 1, boss.get());
    EXPECT_TRUE(boss->breakState->isBreakPause);

    const Unit slime = SpawnDummy(Slime, {5, 0, 25})->DamageCom();
    // The second girl strikes, yet the stack is expected on the first one, whose passive skill
    // answers what her squad does.
    Girl(1)->DamageCom()->CastDamageSkill(Shot, 1, slime.get(), /*DamageRate=*/100);
    EXPECT_EQ(shooter->GetStateSkillLayer(MomentumStack), 1);
    EXPECT_TRUE(StepUntil([&] { return shooter->HasBuff(Encouraged); }, 2));

    const auto squad = shooter->team.lock();
    // One point more than the largest shield uses up even a full one, so the 150 points must have
    // been given back afterwards.
    shooter->DoTakeDamage(boss.get(), 0, emAtcResult::Hit, squad->maxShield + 1);
    EXPECT_TRUE(StepUntil([&] { return squad->currShield() >= 150; }, 0.5)) << "her second wind";
}
