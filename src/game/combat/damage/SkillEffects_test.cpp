// Skills that move, summon and revive units, or act on bullets and other skills, each cast by a real unit.
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/squad/TeamMember.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using Engine::Vec3;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
constexpr int Slime = 101, Charger = 103;
constexpr int Spit = 2011; // a bullet that flies 5 metres a second for 3 s

struct SkillEffectTest : Testing::DuelTest {
    // Adds a skill without attributes whose effect is the row `childId` of its type's table.
    int AddSkillOfType(emSkillType type, int childId) {
        // Table fields are text, so the enum goes in as its number.
        return AddSkill(R"("DamageAnimTime": [0])",
                        {{"SkillType", std::to_string(static_cast<int>(type))}, {"ChildID", std::to_string(childId)}});
    }

    // Works on a copy of the list, so erasing leaves the real one alone. Each living unit in it
    // must have a Controller, which is read unchecked.
    static DamageComs SummonsOf(const Unit& summoner) {
        DamageComs summons = DamageCompentList::Instance().ComList;
        std::erase_if(summons, [&](const Unit& unit) {
            return unit->IsDead() || unit->Controller->SummonFrom != summoner->Controller;
        });
        return summons;
    }

    // Leaves height out, so a unit that stands a little above or below the expected point still
    // matches.
    static float GroundDistance(Vec3 a, Vec3 b) { return Distance(Vec3{a.x, 0, a.z}, Vec3{b.x, 0, b.z}); }

    // Goes through DoTakeDamage, so shields, death and its callbacks run as in a fight. Skill 0
    // belongs to no table, and the amount is far beyond the shields and hit points used here. An
    // invincible unit would survive it.
    void Kill(const Unit& unit) { unit->DoTakeDamage(monster.get(), 0, emAtcResult::Hit, 1'000'000); }
};
} // namespace

TEST_F(SkillEffectTest, BlinksAndMovesCarryTheCaster) {
    using enum emSkillType;
    AddRow("Skill/Blink.txt", {{"Id", "90"}, {"Distance", "5"}});
    AddRow("Skill/Blink.txt", {{"Id", "91"}, {"IsHoming", "1"}, {"HomingAngles", "0"}});
    // A speed of 10 for 0.5 s makes 5 metres, as far as the blink of row 90.
    AddRow("Skill/Move.txt", {{"Id", "90"}, {"Speed", "10"}, {"Time", "0.5"}});
    const int blink = AddSkillOfType(emKSkILL_TYPE_BLINK, 90);
    const int homing = AddSkillOfType(emKSkILL_TYPE_BLINK, 91);
    const int move = AddSkillOfType(emKSkILL_TYPE_MOVE, 90);
    StartDuel();

    // The order counts, as each cast starts where the earlier ones left the units. She goes from 0
    // to 5 and then to 10, and on to (-8, -8), where the monster's homing blink finds her. The
    // monster is then sent to (10, 10), where her own homing blink follows. Ends beside a unit get
    // a wide tolerance, because the side is not fixed.
    const struct {
        const char* what;
        Unit caster;
        int skill;
        Unit target;
        std::optional<Vec3> point;
        Vec3 end;
        float tolerance;
    } casts[] = {
        {"forward", girl, blink, nullptr, {}, {0, 0, 5}, 0.1f},
        {"a move of speed times time", girl, move, nullptr, {}, {0, 0, 10}, 0.6f},
        {"to a point", girl, blink, nullptr, Vec3{-8, 0, -8}, {-8, 0, -8}, 0.1f},
        {"a monster forward", monster, blink, nullptr, {}, {0, 0, 20}, 0.1f},
        {"a monster beside her", monster, homing, girl, {}, {-8, 0, -8}, 2.5f},
        {"a monster to a point", monster, blink, girl, Vec3{10, 0, 10}, {10, 0, 10}, 0.1f},
        {"beside the monster", girl, homing, monster, {}, {10, 0, 10}, 2.5f},
    };

    for (const auto& [what, caster, skill, target, point, end, tolerance] : casts) {
        caster->CastSkill(skill, 1, target.get(), point);
        // One second outlasts the move of 0.5 s, so the next cast starts from rest.
        StepSeconds(1);
        EXPECT_LT(GroundDistance(caster->CurrPostion(), end), tolerance) << what;
    }
}

TEST_F(SkillEffectTest, BombsFallOnUnitsInTurnOrOnAll) {
    const int bomb = AddSkill(R"("Weapon": [500])");

    // Three bombs fall. In turn they hit the monster, the near one and the monster again, which
    // makes 800 and 400. On all, each of the two takes three times 400, which makes 1200.
    const struct {
        const char* castType;
        std::pair<int, int> lost; // a bomb deals 400
    } rules[] = {{"1", {800, 400}}, {"3", {1200, 1200}}};

    std::vector<int> skills;
    for (const auto& rule : rules) {
        // Row ids follow the number of skills made so far: 90 for the first rule, 91 for the
        // second.
        const int row = 90 + static_cast<int>(skills.size());
        AddRow("Skill/Bombing.txt", {{"Id", std::to_string(row)},
                                     {"Range", "5"},
                                     {"BombSkill", std::to_string(bomb)},
                                     {"MinBombNum", "3"},
                                     {"TimeInterval", "4"},
                                     {"CastType", rule.castType}});
        skills.push_back(AddSkillOfType(emSkillType::emKSkILL_TYPE_BOMBING, row));
    }
    StartDuel();
    // With a Range of 5 around the target, the one at 3 is within reach and the one at 9 must stay
    // unhurt.
    const Unit near = AddMonster(3), far = AddMonster(9);
    // Returns what the unit has lost and fills it up again, so that the next rule is measured from
    // full hit points.
    const auto heal = [](const Unit& unit) {
        const int lost = unit->MaxHitPoint() - unit->currHitPoint();
        unit->SetCurrHitPoint(unit->MaxHitPoint());
        return lost;
    };

    for (std::size_t i = 0; i < skills.size(); ++i) {
        girl->CastSkill(skills[i], 1, monster.get());
        StepSeconds(0.6);
        EXPECT_EQ(std::pair(heal(monster), heal(near)), rules[i].lost) << rules[i].castType;
        EXPECT_EQ(heal(far), 0);
    }
}

TEST_F(SkillEffectTest, ASummonsDamageIsItsSummoners) {
    const int summon = AddSkillOfType(emSkillType::emKSkILL_TYPE_SUMMON, Slime);
    const int bite = AddSkill(R"("Weapon": [1000])", {{"Relation", ""}});
    StartDuel();

    girl->CastSkill(summon, 1, nullptr, Vec3{9, 0, 20});
    // Has to be an ASSERT: front() on an empty list below would be undefined behaviour.
    ASSERT_TRUE(StepUntil([&] { return SummonsOf(girl).size() == 1; }, 1));
    const Unit helper = SummonsOf(girl).front();
    EXPECT_EQ(helper->TemplateID, Slime);
    EXPECT_LT(GroundDistance(helper->CurrPostion(), {9, 0, 20}), 0.5f);

    helper->CastDamageSkill(bite, 1, monster.get());
    // The loss is read from the monster, so the test holds whatever the damage formula yields.
    const int lost = monster->MaxHitPoint() - monster->currHitPoint();
    EXPECT_GT(lost, 0);
    // The damage is booked under the skill that summoned the helper, not under the bite that dealt
    // it, and to the girl at index 0.
    EXPECT_EQ(DamageStatistic::GetGirlInfoByIdx(0)->skills[summon].totalDamage, lost);
}

TEST_F(SkillEffectTest, EliteSummonsAreLimitedInEachLevel) {
    AddRow("Skill/EliteSummon.txt", {{"SummonId", std::to_string(Slime)}, {"NpcTemplateIds", "990"}});
    const int summon = AddSkillOfType(emSkillType::emKSkILL_TYPE_SUMMON, 0);
    StartDuel();
    // A limit of two lets the first two casts below add a unit each, while the third leaves the
    // count at 2.
    DamageConfig::Instance->ClientEliteSummonMaxNum = 2;

    // Reads `monster` anew at each call, so it follows the new monster that is put there after the
    // level change.
    const auto summonsAfterCast = [&] {
        monster->CastSkill(summon, 1);
        StepSeconds(0.2);
        return SummonsOf(monster).size();
    };
    for (const std::size_t alive : {1, 2, 2}) EXPECT_EQ(summonsAfterCast(), alive);

    // One of two dies, which leaves one, and the next cast brings the number back to 2.
    Kill(SummonsOf(monster).front());
    EXPECT_EQ(summonsAfterCast(), 2u) << "a death makes room";

    // The two summons of the first level would fill the limit if they still counted, and the new
    // monster's cast would then yield 0 instead of 1.
    StartBattle({.girls = 1});
    monster = AddMonster(0);
    EXPECT_EQ(summonsAfterCast(), 1u) << "those of the last level don't count";
}

TEST_F(SkillEffectTest, APatternFiresAtHerUntilItEnds) {
    constexpr int Spiral = 3000; // rings of 8 bullets for 3 s
    const int pattern = AddSkillOfType(emSkillType::emKSkILL_TYPE_BULLET_STORM, Spiral);
    StartDuel();
    MoveGirl(0, {0, 0, 22});
    // The base has to rise along with the current hit points: a wound starts from no more than the
    // maximum, so the first hit would otherwise cut her back. With this much she outlives the
    // pattern.
    girl->BaseHitPoint = 100'000;
    girl->SetCurrHitPoint(100'000);

    monster->CastSkill(pattern, 1, girl.get());
    StepSeconds(3.5);
    const int fired = monster->BulletIndex;
    // About ten rings of 8 bullets, give or take one ring.
    EXPECT_NEAR(fired, 80, 8);
    EXPECT_LT(girl->currHitPoint(), 100'000);

    // Another second without a new bullet shows that the pattern has ended and is not merely
    // between two rings.
    StepSeconds(1);
    EXPECT_EQ(monster->BulletIndex, fired);
}

// The squad is girls 1 and 2, with weapons of types 1 and 2.
TEST_F(SkillEffectTest, CastLimitsAskForTheSquad) {
    // The order of the ids doesn't matter, but all of them must be there: [2, 1] holds and [1, 3]
    // fails. [1, 1] fails because one girl can't fill two places. Two limits in one skill must
    // both hold, so the last row fails on its weapon.
    const std::pair<std::string, bool> limits[] = {
        {R"("CastLimit_TeamGirl": [2, 1])", true},
        {R"("CastLimit_TeamGirl": [1, 3])", false},
        {R"("CastLimit_TeamGirl": [1, 1])", false},
        {R"("CastLimit_TeamWeapon": [1])", true},
        {R"("CastLimit_TeamWeapon": [5])", false},
        {R"("CastLimit_TeamAttribute": [7])", false},
        {R"("CastLimit_TeamClass": [9])", false},
        {R"("CastLimit_TeamGirl": [1], "CastLimit_TeamWeapon": [5])", false},
    };
    std::vector<std::pair<int, int>> skills;
    // Each limit goes on a shot and on a buff, since being hit by a cast and receiving a state are
    // separate paths that must give the same answer.
    for (const auto& [limit, holds] : limits)
        skills.emplace_back(AddSkill(limit + R"(, "Weapon": [500])"), AddBuff(limit));
    StartDuel(PlainMonster, /*girls=*/2);

    for (std::size_t i = 0; i < skills.size(); ++i) {
        const auto& [limit, holds] = limits[i];
        const auto [shot, buff] = skills[i];
        // Read anew for each row, as earlier shots have already hurt the monster.
        const int before = monster->currHitPoint();
        girl->CastSkill(shot, 1, monster.get());
        girl->AddSkillState(buff, 1, girl.get());

        EXPECT_EQ(monster->currHitPoint() < before, holds) << limit;
        EXPECT_EQ(girl->HasBuff(buff), holds) << limit;
    }
}

TEST_F(SkillEffectTest, VoodooKeepsItsLaterEndAndEndsWithDeath) {
    // The second number sets the length: 40 lasts 2 s, being still on after 1.9 s and gone after
    // 2.1 s. By the same measure 10 lasts 0.5 s.
    const int longer = AddSkill(R"("Voodoo": [1000, 40])"), shorter = AddSkill(R"("Voodoo": [1000, 10])");
    StartDuel();

    DamageOf(longer);
    // The shorter one lands last and must not replace the later end of the longer.
    DamageOf(shorter);
    StepSeconds(1.9);
    EXPECT_TRUE(monster->voodooState.bInVoodoo);
    StepSeconds(0.2);
    EXPECT_FALSE(monster->voodooState.bInVoodoo);

    DamageOf(longer);
    // No time passes between the death and the check, so the state can't have run out by itself.
    Kill(monster);
    EXPECT_FALSE(monster->voodooState.bInVoodoo);
}

TEST_F(SkillEffectTest, DispelTakesEliteSkillsAway) {
    const int first = AddBuff(R"("DefenceValue": [10])"), second = AddBuff(R"("DefenceValue": [20])");
    const int anyOne = AddSkill(R"("Dispel": [1000, 1])");
    const int thatOne = AddSkill(R"("Dispel": [1000, 0, )" + std::to_string(first) + "]");
    for (const int skill : {first, second})
        AddRow("Skill/EliteSkillAllConfig.txt", {{"SkillId", std::to_string(skill)}, {"SkillType", "1"}});
    StartDuel();

    // Spawns a fresh elite that brings both skills and makes it `monster`, the unit that DamageOf
    // strikes. The wait lets it leave its spawn state first.
    const auto spawnElite = [&](float x) {
        const auto elite = SpawnMonster({.enemyID = Charger,
                                         .charType = AIData::EAICharType::EACT_Elite,
                                         .randomSkillIds = std::to_string(first) + "," + std::to_string(second),
                                         .IsBornedStartAi = false},
                                        {x, 0, 25});
        EXPECT_TRUE(StepUntil([&] { return !elite->IsInSpawnState(); }, 5));
        monster = elite->DamageCom();
    };
    // Adds two bools, so the result is the number of buffs still on it: 0, 1 or 2.
    const auto buffs = [&] { return monster->HasBuff(first) + monster->HasBuff(second); };

    spawnElite(4);
    ASSERT_EQ(buffs(), 2);
    // Five casts and still only one of the two buffs is gone, so the limit holds across casts and
    // not just within one.
    for (int cast = 0; cast < 5; ++cast) DamageOf(anyOne);
    EXPECT_EQ(buffs(), 1) << "at most one";

    spawnElite(8);
    DamageOf(thatOne);
    // The dispelled skill is cast again on purpose: taking it away must also bar it, while the
    // second skill stays untouched.
    monster->Controller->CastSkill(first, 1);
    EXPECT_FALSE(monster->HasBuff(first)) << "nor can it be cast again";
    EXPECT_TRUE(monster->HasBuff(second));
}

// The monster stands 8 metres in front of her and spits; she answers when the bullet is about 4 metres away.
TEST_F(SkillEffectTest, BulletsAreErasedOrHeld) {
    // At 5 metres a second the bullet needs 1.6 s for the 8 metres. She answers at 0.7 s, when it
    // has flown 3.5, and the checks come at 2.2 s and 4.7 s. An erased bullet misses both. One
    // held for 2 s arrives at about 3.6 s, between the two. A reach of 600 gets to it and 150 does
    // not.
    const struct {
        const char* what;
        int skill;
        bool isHitInTime;
        bool isHitAtAll;
    } answers[] = {
        {"a sector", AddBuff(R"("EraseLineBullet": [1000, 1, 600, 90])"), false, false},
        {"a circle", AddBuff(R"("EraseLineBullet": [1000, 1, 600, 360])"), false, false},
        {"a strip", AddBuff(R"("EraseLineBullet": [1000, 2, 600, 200])"), false, false},
        {"too short", AddBuff(R"("EraseLineBullet": [1000, 1, 150, 90])"), true, true},
        {"no chance", AddBuff(R"("EraseLineBullet": [0, 1, 600, 90])"), true, true},
        {"held for 2 s", AddBuff(R"("FrozenBullet": [600, 40])"), false, true},
    };

    StartDuel();
    MoveGirl(0, {0, 0, 17});

    for (const auto& [what, skill, isHitInTime, isHitAtAll] : answers) {
        // Every answer starts from the same hit points, so a hit from an earlier row can't be
        // mistaken for a new one.
        girl->SetCurrHitPoint(1000);
        monster->CastSkill(Spit, 1, girl.get());
        StepSeconds(0.7);
        girl->CastSkill(skill, 1);

        StepSeconds(1.5);
        EXPECT_EQ(girl->currHitPoint() < 1000, isHitInTime) << what;
        StepSeconds(2.5);
        EXPECT_EQ(girl->currHitPoint() < 1000, isHitAtAll) << what;
    }
}

TEST_F(SkillEffectTest, ARaisedGirlFightsAndFallsAgain) {
    StartDuel(PlainMonster, /*girls=*/2);
    SetShield(300);

    // The three cases differ in how long she has been dead and in who raises her; the result must
    // be the same: 500 hit points, two girls alive and the shield back.
    const struct {
        const char* what;
        float secondsDead;
        std::function<void()> raise;
    } revivals[] = {
        {"while she falls", 0.1f, [] { Girl()->Resurrection(50); }},
        {"when she has left the field", 5, [] { Girl()->Resurrection(50); }},
        {"by a heal", 5, [] { Girl()->member->Revive(); }},
    };

    int deaths = 0;
    for (const auto& [what, secondsDead, raise] : revivals) {
        SCOPED_TRACE(what);
        Kill(girl);
        EXPECT_EQ(LevelAchieve::GetPlayerDeath(), ++deaths);
        // Her death takes her out of the count and the squad's maximum shield falls from 300 to 0,
        // until she is raised.
        EXPECT_EQ(std::pair(squad->AliveGirlCount, squad->maxShield), std::pair(1, 0));

        StepSeconds(secondsDead);
        raise();
        EXPECT_EQ(girl->currHitPoint(), 500);
        EXPECT_EQ(std::pair(squad->AliveGirlCount, squad->maxShield), std::pair(2, 300));

        // Hit points alone don't show that she can act, so the squad attacks for 3 s and her
        // bullet count has to grow.
        const int shots = girl->BulletIndex;
        squad->SetAttackStart(Vec3::Forward);
        StepSeconds(3);
        squad->SetAttackEnd({});
        EXPECT_GT(girl->BulletIndex, shots);
    }

    // After three revivals a last death must still count: with both girls down the level ends.
    Kill(girl);
    Kill(Girl(1)->DamageCom());
    EXPECT_TRUE(StepUntil(GameMode::IsEnd, 10));
}

TEST_F(SkillEffectTest, FightSettingsGoBackWhenTheLevelEndsThoughTheUnitIsStillHeld) {
    const int roomy = AddBuff(R"("AddSkillEnergyMax": [0, 30])");
    StartDuel();
    girl->CastSkill(roomy, 1);
    // 100 and the 30 that the buff adds.
    ASSERT_EQ(SingleFighting::TeamMaxEnergy, 130);

    // `girl` still holds the unit of the old level here, so the setting must go back by the
    // level's end and not wait for the unit to be destroyed.
    StartBattle({.girls = 1});
    EXPECT_EQ(SingleFighting::TeamMaxEnergy, 100);
    // Lets go of the old unit. Were the 30 taken off a second time now, the maximum would fall to
    // 70.
    girl = nullptr;
    EXPECT_EQ(SingleFighting::TeamMaxEnergy, 100);
}
