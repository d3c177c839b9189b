/*
 * Tests buffs, states, auras and automatic skills in a running duel, through the damage, speed and
 * hit points that come out. The first tests each follow one rule with worked numbers, based on a
 * plain shot that takes 400 hit points. Later ones build a buff for each lasting attribute and
 * check that nothing stays behind after removal, death, reuse of a body, a new level or switching
 * off. The last plays random casts that set off one another and checks limits after each round.
 * Skills and buffs are defined before StartDuel, and 20 ticks make a second.
 */
#include "engine/render/MeshRenderer.h"
#include "game/combat/buffs/KNpcAttribModifyFunc.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/UnitParts.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/squad/TeamMember.h"
#include "testing/fight/DuelTest.h"
#include <random>

using namespace Game;
using Testing::StepSeconds;

namespace {
struct BuffTest : Testing::DuelTest {
    const int shot = AddSkill(R"("Weapon": [500])");

    // The unit is its own launcher, so the buff lands as a friendly one and its cast limits are
    // checked against the unit itself.
    static void Buff(const Unit& unit, int skillId, int level = 1) { unit->AddSkillState(skillId, level, unit.get()); }

    // Counts from the maximum, so it gives the total loss since the start as long as nothing heals
    // the monster or changes its maximum.
    int Lost() const { return monster->MaxHitPoint() - monster->currHitPoint(); }

    std::vector<std::pair<std::string_view, int>> AddAllBuffs(std::string_view more);
};
} // namespace

// The casts come at 0, 1, 2 and 3 seconds. The fourth adds no stack but renews the 5 seconds, so
// the buff ends at 8. The checks stand at 7.9 and 8.1, on both sides of it. Three stacks of 100
// thousandths turn 400 into 520.
TEST_F(BuffTest, StacksAndRunsOut) {
    const int rage = AddBuff(R"("AddDamage_r": [100], "Statetime": [100], "Superposition": [3])");
    StartDuel();
    for (int second = 0; second < 4; ++second) {
        Buff(girl, rage);
        StepSeconds(1);
    }
    StepSeconds(3.9);
    EXPECT_EQ(girl->GetStateSkillLayer(rage), 3);
    EXPECT_EQ(DamageOf(shot), 520);

    StepSeconds(0.2);
    EXPECT_FALSE(girl->HasBuff(rage));
    EXPECT_EQ(DamageOf(shot), 400);
}

// The value rises from 10 at level 1 to 50 at level 5, so level 4 gives 40. The level 3 that comes
// after it would give 30 if it were let in.
TEST_F(BuffTest, KeepsTheHigherLevel) {
    const int armour = AddBuff(R"("DefenceValue": [[[1, 10], [5, 50]]])");
    StartDuel();
    for (const int level : {2, 4, 3}) Buff(girl, armour, level);
    EXPECT_EQ(girl->DefenceValue, 40);
}

// The maximum is (1000 + 200) * 1.1 + 50 = 1370: the flat part is added first, then the rate, and
// the last part is not multiplied. Healing 100 from 1300 goes 30 over it.
TEST_F(BuffTest, RaisesTheMaximumAndHeals) {
    const int sturdy = AddBuff(R"("AddHPMaxVal": [200], "AddHPMaxVal_r": [100], "AddHPMaxVal_ult": [50])");
    StartDuel();
    Buff(girl, sturdy);
    girl->SetCurrHitPoint(1300);
    girl->AddHP(100);
    EXPECT_EQ(girl->currHitPoint(), 1370);
    EXPECT_EQ(DamageStatistic::GetGirlInfoByIdx(0)->totalHpRecover, 100);
    EXPECT_EQ(DamageStatistic::GetGirlInfoByIdx(0)->totalHpOverflow, 30);
    // The achievement counts only the healing that landed, 100 - 30 = 70, so 71 is out of reach.
    EXPECT_TRUE(LevelAchieve::IsReachStarGold(39, 70));
    EXPECT_FALSE(LevelAchieve::IsReachStarGold(39, 71));

    girl->RemoveStateSkillEffect(sturdy, false);
    // The hit points follow the lower maximum in a later step, not within the removal itself.
    StepSeconds(0.1);
    EXPECT_EQ(girl->currHitPoint(), 1000);
}

// The cast itself does no damage. The burn lasts 60 ticks, which are 3 seconds, and takes 80 in
// each of them, so the fourth second adds nothing.
TEST_F(BuffTest, BurnsOnceASecond) {
    const int fire = AddSkill(R"("DOT_Burning": [1000, 60, 100])");
    StartDuel();
    EXPECT_EQ(DamageOf(fire), 0);
    // This moves the checks 0.1 seconds past the full seconds, so that none of them falls on the
    // moment of a burn.
    StepSeconds(0.1);
    for (const int lost : {80, 160, 240, 240}) {
        StepSeconds(1);
        EXPECT_EQ(Lost(), lost);
    }
    EXPECT_EQ(LevelAchieve::GetSpecifiedMonState(13), 1);
}

// One state sits on the attacker and the other on the target, and the plain 400 becomes 350 only
// if the hit reads both sides.
TEST_F(BuffTest, WeakAndFragileEnterTheFormula) {
    StartDuel();
    girl->AddSpecialState(emSpecialState::Weak, 1000, 5, monster.get(), shot);
    monster->AddSpecialState(emSpecialState::Fragile, 1000, 5, girl.get(), shot);
    EXPECT_EQ(DamageOf(shot), 350);
}

TEST_F(BuffTest, AStunIsFollowedByImmunity) {
    const int stun = AddSkill(R"("Stun": [1000, 30])");
    StartDuel();
    const auto isStunned = [&] { return monster->HasSpecialState(emSpecialState::Stun); };

    DamageOf(stun);
    StepSeconds(1.4);
    EXPECT_TRUE(isStunned());
    EXPECT_EQ(monster->MoveSpeed(), 0);
    StepSeconds(0.2);
    EXPECT_FALSE(isStunned());

    StepSeconds(1.4);
    DamageOf(stun);
    EXPECT_FALSE(isStunned());
    StepSeconds(0.6);
    DamageOf(stun);
    EXPECT_TRUE(isStunned());
}

TEST_F(BuffTest, AWeakerStateCannotHideBehindAStrongerOne) {
    StartDuel();
    const auto add = [&](const Unit& unit, emSpecialState state, float seconds) {
        unit->DoAddSpecialState(state, seconds, girl.get(), /*skillId=*/0, /*serverCall=*/false);
    };
    for (const Unit& unit : {monster, girl}) {
        add(unit, emSpecialState::Frozen, 0.5f);
        // The stun would outlast the ice by far, yet it is refused while the ice holds.
        add(unit, emSpecialState::Stun, 8);
        EXPECT_FALSE(unit->HasSpecialState(emSpecialState::Stun)) << "the ice holds it already";

        // Now the ice has melted. The refused stun must have left nothing behind that keeps this
        // new one from landing.
        StepSeconds(0.6);
        add(unit, emSpecialState::Stun, 1);
        EXPECT_TRUE(unit->HasSpecialState(emSpecialState::Stun));
        EXPECT_EQ(unit->MoveSpeed(), 0);
    }
}

// The merge is carried by the first girl and then by the second, and ends once by removal and once
// by the carrier's death. Its 400 ticks are 20 seconds, so it doesn't run out during the test. The
// third girl is hidden both times, because she never carries it.
TEST_F(BuffTest, AMergedSquadWalksAndFightsInOneBodyUntilItsCarrierFalls) {
    const int merge = AddBuff(R"("GirlMerge": [1], "Statetime": [400])");
    StartDuel(PlainMonster, /*girls=*/3);
    const auto isHidden = [](int index) { return Girl(index)->isMerge; };

    for (const int carrier : {0, 1}) {
        SCOPED_TRACE(carrier);
        const Unit unit = Girl(carrier)->DamageCom();
        Buff(unit, merge);
        EXPECT_TRUE(isHidden(2));
        EXPECT_FALSE(isHidden(carrier));

        const float start = Girl(carrier)->Object()->Position().x;
        // The direction is set again before each frame. Afterwards all three girls must have moved
        // along, the hidden ones too, or they would reappear far from the carrier.
        for (int frame = 0; frame < 50; ++frame) {
            squad->SetMoveDirection(Engine::Vec3::Right);
            Testing::StepFrames();
        }
        squad->SetMoveDirection({});
        for (int index = 0; index < 3; ++index)
            EXPECT_NEAR(Girl(index)->Object()->Position().x, start + 4.5f, 1.5f) << "girl " << index;

        if (carrier == 0) unit->RemoveStateSkillEffect(merge, false);
    }

    const auto carrier = Girl(1);
    // The damage is far above her hit points, so the carrier falls. The merge has to end with her,
    // and the others must be visible again.
    carrier->DamageCom()->DoTakeDamage(monster.get(), 0, emAtcResult::Hit, 1'000'000);
    StepSeconds(0.5);
    EXPECT_FALSE(squad->Merge);
    EXPECT_FALSE(isHidden(0) || isHidden(2));
}

// The aura repeats every 10 ticks and its buff lasts 20, so a unit in reach stays slowed without a
// gap. The slowing by 500 thousandths turns a speed of 2 into 1.
TEST_F(BuffTest, AnAuraReachesThoseNearby) {
    const int slow = AddBuff(R"("AddMoveSpeedRate": [-500], "Statetime": [20])", {{"Relation", "Friend"}});
    const int aura = AddBuff(R"("AddAura": [400, 10, )" + std::to_string(slow) + ", -1]");
    StartDuel();
    const Unit near = AddMonster(3), far = AddMonster(8);

    Buff(monster, aura);
    StepSeconds(3);
    EXPECT_EQ(near->MoveSpeed(), 1);
    EXPECT_EQ(far->MoveSpeed(), 2);

    monster->RemoveStateSkillEffect(aura, false);
    // Ending the aura doesn't take back the buffs it has given. The last one runs out within a
    // second, so 1.1 seconds are enough.
    StepSeconds(1.1);
    EXPECT_EQ(near->MoveSpeed(), 2);
}

TEST_F(BuffTest, AnAutomaticSkillKeepsItsCoolDownCountAndSource) {
    const int other = AddSkill(R"("Weapon": [500])");
    const int echo = AddSkill(R"("Weapon": [100])");
    const int onHit = AddAutoSkill(
        101, echo, {{"MinPerCastTime", "20"}, {"MaxCastCount", "2"}, {"SourceSkillId", std::to_string(shot)}});
    StartDuel();
    girl->AddAutoSkill(onHit, 1);

    // The automatic skill names the shot as its source, so a different skill with the same damage
    // gets no answer.
    EXPECT_EQ(DamageOf(other), 400);
    // An answer adds 80 to the 400. The second shot of a round falls into the cool-down of 20
    // ticks, and the wait of 1.2 seconds ends it. In the third round the limit of 2 casts is used
    // up.
    for (const int first : {480, 480, 400}) {
        EXPECT_EQ(DamageOf(shot), first);
        EXPECT_EQ(DamageOf(shot), 400);
        StepSeconds(1.2);
    }
}

TEST_F(BuffTest, AutomaticSkillsOfOneKindAnswerEachOtherButNotThemselves) {
    const int echo = AddSkill(R"("Weapon": [100])");
    const int last = AddSkill(R"("Weapon": [10])");
    const int onShot = AddAutoSkill(101, echo, {{"SourceSkillId", std::to_string(shot)}});
    const int onEcho = AddAutoSkill(101, last, {{"SourceSkillId", std::to_string(echo)}});
    const int onAny = AddAutoSkill(101, last);
    StartDuel();
    for (const int answer : {onEcho, onShot}) girl->AddAutoSkill(answer, 1);
    // The shot brings the echo for 80, and the echo brings the last skill for 8. Both answers
    // belong to the same trigger, so one has to be able to fire while the other is still casting.
    EXPECT_EQ(DamageOf(shot), 400 + 80 + 8);

    girl->AddAutoSkill(onAny, 1);
    // The skill without a source answers the first 8 with the same skill. If it also answered its
    // own cast, the sum would go beyond 16.
    EXPECT_EQ(DamageOf(last), 8 + 8);
}

TEST_F(BuffTest, ASquadSharesAGlobalCoolDownAndGetsItsCastsBack) {
    const int echo = AddSkill(R"("Weapon": [100])");
    const int onHit = AddAutoSkill(
        101, echo, {{"GlobalCD", "1"}, {"MinPerCastTime", "20"}, {"MaxCastCount", "1"}, {"RefreshCountTime", "60"}});
    StartDuel(PlainMonster, /*girls=*/2);
    const Unit mate = Girl(1)->DamageCom();
    for (const Unit& unit : {girl, mate}) unit->AddAutoSkill(onHit, 1);

    mate->CastDamageSkill(shot, 1, monster.get());
    EXPECT_EQ(Lost(), 480);
    EXPECT_EQ(DamageOf(shot), 400) << "her mate's cool-down holds her too";
    StepSeconds(2);
    EXPECT_EQ(DamageOf(shot), 400) << "and has spent her cast";
    StepSeconds(1.2);
    EXPECT_EQ(DamageOf(shot), 480);
}

// The first 400 stay below the threshold of 700, and the second hit brings the sum to 800. The
// buff of 1000 thousandths comes after that hit, so only the third one is doubled.
TEST_F(BuffTest, AnAutomaticSkillWaitsForDamage) {
    const int rage = AddBuff(R"("AddDamage_r": [1000])");
    const int afterDamage = AddAutoSkill(105, rage, {{"ExtParam1", "700"}, {"ExtParam2", "2"}});
    StartDuel();
    girl->AddAutoSkill(afterDamage, 1);
    for (const int damage : {400, 400, 800}) {
        EXPECT_EQ(DamageOf(shot), damage);
        StepSeconds(0.1);
    }
}

// The units share the average of their rates, not of their points. One stands at 20,000 of 100,000
// and the other at 333 of 333, which makes 60 percent for both: 60,000 and 200.
TEST_F(BuffTest, LinkedUnitsShareTheirHealth) {
    const int link = AddBuff(R"("SpiritLink": [0, 1, 0, 0])");
    StartDuel();
    const Unit small = AddMonster(3);
    // The base is lowered first, so that 333 is the full health of this unit. An odd maximum also
    // shows how the shared rate is rounded.
    small->BaseHitPoint = 333;
    small->SetCurrHitPoint(333);
    monster->SetCurrHitPoint(20'000);

    Buff(monster, link);
    Buff(small, link);
    ASSERT_TRUE(Testing::StepUntil([&] { return small->currHitPoint() != 333; }, 0.2));
    EXPECT_EQ(small->currHitPoint(), 200);
    EXPECT_NEAR(monster->currHitPoint(), 60'000, 1);
}

// The first hit leaves the linked monster's gauge at 50, and the one that joins later takes this
// value over from its own full gauge. The second hit breaks both. The girl must be named as the
// breaker of the late one too, though she never hit it.
TEST_F(BuffTest, LinkedUnitsBreakTogether) {
    const int link = AddBuff(R"("SpiritLink": [0, 1, 1, 1])");
    StartDuel(GaugeMonster);
    const Unit late = AddMonster(3, GaugeMonster);

    Buff(monster, link);
    DamageOf(shot);
    Buff(late, link);
    EXPECT_EQ(late->breakState->currBreak, 50) << "it joins with the lowest gauge";

    DamageOf(shot);
    EXPECT_TRUE(Testing::StepUntil([&] { return late->breakState->isBreakPause; }, 0.2));
    EXPECT_EQ(late->breakState->lastbreaker.lock(), girl);
}

// A buff for each lasting attribute. `more` are further attributes.
std::vector<std::pair<std::string_view, int>> BuffTest::AddAllBuffs(std::string_view more) {
    const std::string autoSkill = std::to_string(AddAutoSkill(101, shot)) + ", 1";
    // These attributes read their values as ids, types or switches, so the general values would
    // not fit them.
    const std::map<int, std::string> valuesOf{
        {magic_AutoSkill, autoSkill},          {magic_AutoSkill2, autoSkill},
        {magic_AutoSkill3, autoSkill},         {magic_AutoBuffByEvEn, autoSkill},
        {magic_AddAura, "100, 20, 1013, 1"},   {magic_Enchant, "1, 1"},
        {magic_SpecialEnchant, "1, 1"},        {magic_ChangeWeaponSkill, "1003, 1004, 1, 0"},
        {magic_ChangeWeapon, "2, 2, 1, 1, 1"}, {magic_GroupEnhance, "1, 0, 137"}};
    std::vector<std::pair<std::string_view, int>> buffs;
    for (const auto& [id, name] : MagicDefine::Instance().All()) {
        // One-time attributes leave nothing to take back, so they don't belong in these tests.
        if (!KNpcAttribModifyFunc::IsLasting(id)) continue;
        const std::string values = valuesOf.contains(id) ? valuesOf.at(id) : "1, 137, 1, 1";
        buffs.emplace_back(name, AddBuff("\"" + std::string(name) + "\": [" + values + "], " + std::string(more)));
    }
    // Guards against a filter that lets hardly anything through, which would leave the tests below
    // with nothing to check.
    EXPECT_GT(buffs.size(), 70u);
    AddFile("Resources/Assets/Materials/soaked.mat", R"({"shader": "Standard"})");
    return buffs;
}

TEST_F(BuffTest, EveryAttributeLeavesTheNumbersAsTheyWere) {
    const auto buffs = AddAllBuffs(R"("Superposition": [3])");
    // Uneven values give the sums something to round. An attribute that is taken back by reversing
    // its arithmetic, and not by a new calculation, would then leave a difference.
    const int odd = AddBuff(R"("AddDamage_r": [333], "TakeDamageRate": [-71], "AddMoveSpeedRate": [19])");
    StartDuel(GaugeMonster, /*girls=*/2);

    for (const Unit& unit : {girl, monster}) {
        const auto numbers = [&] {
            // The table keeps its entries when they become empty, so the skills inside are counted
            // and not the entries.
            std::size_t autoSkills = 0;
            for (const auto& [kind, casts] : unit->GetAutoCastList()) autoSkills += casts->lstSkills.size();
            return std::tuple(UnitStats(*unit), unit->weaponSkill, unit->weapon, unit->SkillEnchants, autoSkills,
                              unit->weaponShieldInfo.has_value(), unit->SpiritLinkSkillId, unit->GetAddATKBySelfBuff(),
                              unit->GetDamageBySelfBuff(), unit->Controller->IsCanHitPointToZero, squad->maxShield,
                              squad->MinusEvadeRecoverRate, squad->Merge, SingleFighting::TeamMaxEnergy);
        };
        Buff(unit, odd);
        for (const auto& [name, buff] : buffs) {
            const auto before = numbers();
            // Four casts against a limit of 3 stacks: one removal has to take back all three, and
            // the fourth must not have counted.
            for (int stack = 0; stack < 4; ++stack) Buff(unit, buff);
            EXPECT_EQ(unit->GetStateSkillLayer(buff), 3) << name;
            unit->RemoveStateSkillEffect(buff, false);
            EXPECT_TRUE(numbers() == before) << name << " as a buff";

            unit->UseItemAttribute(buff, 1, /*IsEnd=*/false);
            unit->AddWeaponAttribute(buff, 1, /*bWeaponOnly=*/false);
            // Ending the item has to undo both calls above, the one for the item and the one for
            // the weapon.
            unit->UseItemAttribute(buff, 1, /*IsEnd=*/true);
            EXPECT_TRUE(numbers() == before) << name << " from an item";
        }
    }
}

// A monster's body goes back to the pool and serves the next one.
TEST_F(BuffTest, NoAttributePassesToTheNextMonster) {
    // With -1 the buffs never run out by themselves, so only the dismissal of the monster can end
    // them.
    const auto buffs = AddAllBuffs(R"("Statetime": [-1])");
    StartDuel();
    const auto state = [](const Unit& unit) {
        const SchoolBaseController& body = *unit->Controller;
        std::vector<Engine::Ref<Engine::Material>> materials;
        for (const auto& renderer : body.Object()->AllBelow<Engine::SkinnedMeshRenderer>())
            materials.push_back(renderer->SharedMaterial());
        return std::tuple(body.IsCanHitPointToZero, body.AnimatorMagicVal1, body.AnimatorMagicVal2,
                          body.AnimatorMagicVal3, unit->weaponShieldInfo.has_value(), UnitStats(*unit), materials);
    };
    const auto dismiss = [](const Unit& unit) {
        unit->Controller.As<SchoolAIController>()->character()->NotifySuicide(/*inSuicide=*/false,
                                                                              /*isDestoryImmediately=*/true,
                                                                              /*forceDestroy=*/true);
        StepSeconds(0.1);
    };

    const Unit first = AddMonster(3);
    const auto fresh = state(first);
    const auto body = first->Controller;
    dismiss(first);
    for (const auto& [name, buff] : buffs) {
        const Unit holder = AddMonster(3);
        // If another body came back, the comparison would pass without testing anything.
        ASSERT_EQ(holder->Controller, body) << "it comes from the pool";
        Buff(holder, buff);
        dismiss(holder);

        const Unit next = AddMonster(3);
        EXPECT_TRUE(state(next) == fresh) << name;
        // The numbers don't show whether the body can still be killed. The hit makes sure that an
        // attribute which prevents death has not stayed with it.
        next->DoTakeDamage(girl.get(), 0, emAtcResult::Hit, 1'000'000);
        EXPECT_TRUE(next->IsDead()) << name;
        dismiss(next);
    }
}

TEST_F(BuffTest, AFallenGirlsBuffsEndAtTheirTime) {
    // Two ticks are 0.1 seconds, so a buff ends within the 0.3 seconds that follow the fall. It
    // has to run out on a girl who is already down.
    const auto buffs = AddAllBuffs(R"("Statetime": [2])");
    StartDuel(PlainMonster, /*girls=*/2);
    const Unit mate = Girl(1)->DamageCom();
    const auto numbers = [&] {
        // These are the squad's and the first girl's values, which a buff on the mate can change
        // from outside. Here a leftover would harm the girls who still stand.
        return std::tuple(squad->maxShield, squad->MinusEvadeRecoverRate, squad->Merge, SingleFighting::TeamMaxEnergy,
                          girl->BaseHitPoint, girl->SeepRate, Girl(0)->isMerge, DropOthers::drophprate);
    };
    const auto fall = [&] {
        mate->DoTakeDamage(monster.get(), 0, emAtcResult::Hit, 1'000'000);
        StepSeconds(0.3);
    };

    fall();
    // Taken while the mate is down, because the later comparisons are made in that state too.
    const auto before = numbers();
    for (const auto& [name, buff] : buffs) {
        if (name == "Invincible" || name == "Immortal") continue; // with these she can't fall
        mate->Resurrection(100);
        StepSeconds(0.1);
        Buff(mate, buff);
        fall();
        EXPECT_FALSE(mate->HasBuff(buff)) << name;
        EXPECT_TRUE(numbers() == before) << name;
    }
}

// The level is entered twice in the same way, once after a plain duel and once after a level with
// all the buffs on. Any difference must come from values that outlive a level.
TEST_F(BuffTest, NoAttributePassesToTheNextLevel) {
    const auto buffs = AddAllBuffs(R"("Statetime": [-1])");
    StartDuel();
    const auto enter = [this] {
        StartBattle({.girls = 2});
        // The fixture still points to the squad and girl of the level before, so both are looked
        // up again.
        squad = Fight::GetLocalTeam();
        girl = Girl()->DamageCom();
        return std::tuple(UnitStats(*girl), UnitStats(*Girl(1)->DamageCom()), Girl()->GetCurrentWeaponGDPL(),
                          squad->maxShield, squad->MinusEvadeRecoverRate, squad->Merge, SingleFighting::TeamMaxEnergy,
                          DropOthers::drophprate, girl->SkillEnchants, Girl()->GetMaxAmmo());
    };
    const auto fresh = enter();
    for (const auto& [name, buff] : buffs) Buff(girl, buff);
    // Gives the buffs a step to work before the level is left.
    StepSeconds(0.1);
    EXPECT_TRUE(enter() == fresh);
}

// Scenes switch units off and on again, and so does the squad with girls who rest.
TEST_F(BuffTest, AUnitThatIsSwitchedOffAndOnKeepsItsBuffsOnce) {
    const auto buffs = AddAllBuffs(R"("Statetime": [-1])");
    StartDuel(GaugeMonster, /*girls=*/2);
    for (const int index : {0, 1}) {
        const auto controller = index == 0 ? monster->Controller : Girl(1).As<SchoolBaseController>();
        const auto numbers = [&] {
            // The unit is asked for anew each time, so the test holds even if switching the object
            // off and on gives the controller another one.
            const Unit unit = controller->DamageCom();
            return std::tuple(UnitStats(*unit), squad->maxShield, squad->MinusEvadeRecoverRate, squad->Merge,
                              SingleFighting::TeamMaxEnergy, DropOthers::drophprate);
        };
        const auto fresh = numbers();
        for (const auto& [name, buff] : buffs) {
            if (name == "GirlMerge") continue; // ends with its carrier
            Buff(controller->DamageCom(), buff);
            const auto buffed = numbers();
            controller->Object()->SetActive(false);
            StepSeconds(0.1);
            controller->Object()->SetActive(true);
            StepSeconds(0.1);
            // A buff that is applied again on switching on would count twice here, and one that is
            // lost would be missing.
            EXPECT_TRUE(numbers() == buffed) << name << " after " << index;
            controller->DamageCom()->RemoveStateSkillEffect(buff, false);
            // The removal must also lead back to the start. This shows an effect that was renewed
            // without its old part being taken back.
            EXPECT_TRUE(numbers() == fresh) << name << " ended after " << index;
        }
    }
}

// Automatic skills answer hits, kills and ending buffs with further hits, buffs and heals, so all of it nests.
TEST_F(BuffTest, SurvivesRandomNestedEvents) {
    const Cells anyone{{"Relation", ""}};
    std::vector<int> skills{
        AddSkill(R"("Weapon": [900], "Splash": [3000, 500])", anyone),
        AddSkill(R"("Weapon": [300], "DOT_Poisoning": [1000, 40, 800], "Stun": [500, 5])", anyone),
        AddSkill(R"("Weapon": [200], "Frozen": [500, 8], "Fragile": [1000, 10], "RecoverHP": [1, 300])", anyone),
        AddBuff(R"("AddHPMaxVal_r": [-300], "Superposition": [3], "Statetime": [6])", anyone),
        AddBuff(R"("AddHPMaxVal": [700], "AddShieldMax": [50], "AddHpRecover1": [90], "Statetime": [25])", anyone),
        AddBuff(R"("SpiritLink": [0, 1, 1, 1], "Statetime": [15])", anyone),
    };
    skills.push_back(
        AddBuff(R"("Statetime": [9], "AddAura": [3000, 3, )" + std::to_string(skills[3]) + ", 1]", anyone));
    // These four triggers are her hit, a hit on her, a kill and an ended buff. Each gets three
    // answers, which can raise such triggers again, so the chains feed themselves.
    for (int kind = 101; kind <= 104; ++kind) {
        for (const int answer : {skills[0], skills[1], skills[4]}) {
            const int autoSkill = AddAutoSkill(kind, answer, {{"CastPercent", "300"}});
            skills.push_back(
                AddBuff(R"("Statetime": [12], "AutoSkill": [)" + std::to_string(autoSkill) + ", 1]", anyone));
        }
    }
    StartDuel(GaugeMonster, /*girls=*/3);
    girl->nInvincible = 1; // the level goes on

    // The fixed seed gives the same choices in each run, so a failure can be repeated. One more or
    // one fewer call to random() shifts all that come after it.
    std::mt19937 random(7);
    const auto pick = [&](const auto& list) { return list[random() % list.size()]; };
    const DamageComs& units = DamageCompentList::Instance().ComList;
    for (int round = 0; round < 3000; ++round) {
        // Adds at most one monster a round, so the field fills up again gradually after kills.
        if (units.size() < 7) {
            const Unit fresh = SpawnMonster({.enemyID = GaugeMonster, .DontDropHE = true, .IsBornedStartAi = false},
                                            {static_cast<float>(random() % 9), 0, 20})
                                   ->DamageCom();
            fresh->BaseHitPoint = 3000;
        }

        // Both are held by copies, since either may die and leave the list while the cast is
        // running.
        const Unit actor = pick(units), target = pick(units);
        switch (random() % 8) {
        case 0:
            Testing::StepFrames(3);
            break;
        case 1:
            target->RemoveAllSkillState(actor.get());
            break;
        case 2:
            // The round picks the second or third girl in turn; the first one is invincible and
            // needs no revival.
            if (const auto mate = Girl(1 + round % 2); mate->IsDead()) mate->Resurrection(50);
            break;
        default:
            // Five of the eight cases end here, so most rounds cast. Cool-downs are ignored, or
            // many of these casts would do nothing.
            actor->CastSkill(pick(skills), 1, target.get(), {}, /*IgnoreCD=*/true);
        }

        for (const Unit& unit : units) {
            // Checked after each round, so that a failure points to the event that caused it. The
            // hit points must not be negative, and the rate must not pass 1000 even just after a
            // maximum has fallen.
            ASSERT_GE(unit->currHitPoint(), 0);
            ASSERT_LE(unit->currHpRate(), 1000);
        }
    }
    // The checks above would also hold in a level where nothing happens. These counts make sure
    // that monsters and girls really fell.
    EXPECT_GT(LevelAchieve::GetAWKillMonsterCount(), 3);
    EXPECT_GT(LevelAchieve::GetPlayerDeath(), 3);

    // A maximum that has just fallen takes the hit points along in the next step.
    const auto isWithinMaximum = [](const Unit& unit) { return unit->currHitPoint() <= unit->MaxHitPoint(); };
    EXPECT_TRUE(Testing::StepUntil([&] { return std::ranges::all_of(units, isWithinMaximum); }, 0.5));
}
