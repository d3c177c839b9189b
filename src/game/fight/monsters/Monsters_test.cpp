/*
 * Plays monsters through a running sample battle, from birth through targeting, casts, hurts and
 * effects to death and the return to the pool. The fixture holds the current monster, its body and
 * the list of skills it has cast; SpawnSample puts another monster in their place. Many tests
 * spawn again after a death, because a new life must show no trace of the last. Time is advanced
 * by the Step functions, so the waits between hits are part of what is checked. Extra tables and
 * files have to be added before StartBattle.
 */
#include "engine/animation/Animator.h"
#include "engine/physics/CharacterMover.h"
#include "engine/random/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/BreakState.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/monsters/SchoolAICharacter_Shield.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "testing/fight/MonsterTest.h"

using namespace Engine;
using enum ECharacterCamp;
using AIData::EAICharType;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
// Templates and skills of the sample.
constexpr int Slime = 101;
constexpr int Spitter = 102;
constexpr int Charger = 103;
constexpr int Vendor = 110;
constexpr int Crate = 120;
constexpr int Enraged = 1100;
constexpr int Guarded = 1102;
constexpr int Spit = 2011;
constexpr int Ram = 2012;

class MonstersTest : public Testing::MonsterTest {
  protected:
    // Takes a monster of the sample in place of the test's own.
    void SpawnSample(const AIData::FSpawnEnemyParam& param, Vec3 position = Home) {
        monster = SpawnMonster(param, position);
        body = monster->character();
        // Whatever was cast during the spawn itself is dropped from the record.
        casts.clear();
        // Older listeners go first, so that each cast is recorded once.
        monster->OnCastSkill.Clear();
        monster->OnCastSkill.Add([this](int skillId) { casts.push_back(skillId); });
    }

    // A monster that has gone back to the pool no longer has its damage component.
    bool IsInPool() const { return !monster->HasDamageCom(); }

    // Reads the override of the first material slot, since the flash leaves the shared material as
    // it is.
    Color Flash() const {
        ShaderValues values;
        body->renderers.at(0)->ReadOverrides(values, 0);
        return values.GetColor("_Emissive");
    }
};

TEST_F(MonstersTest, TheSampleMonstersHuntHurtAndDieInEveryLife) {
    StartBattle({.girls = 1});
    int hitsTaken = 0;
    Girl()->OnTakeDamageEvent.Add([&](const OnTakeDamageInfo&) { ++hitsTaken; });

    // Three kinds come twice, so their second life can show what the first has left behind.
    for (const int kind : {Slime, Spitter, Charger, Vendor, Slime, Spitter, Charger}) {
        SCOPED_TRACE(kind);
        hitsTaken = 0;
        SpawnSample({.enemyID = kind}, {3, 0, 12});
        EXPECT_TRUE(body->InBirth());
        EXPECT_TRUE(StepUntil([&] { return hitsTaken > 0; }, 15));

        Hit(10000);
        EXPECT_THAT(StateName(), testing::StartsWith("Death"));
        // Death is visible at once, but the body needs time for its end before the pool takes it
        // back.
        EXPECT_TRUE(StepUntil([&] { return IsInPool(); }, 4));
        StepSeconds(3); // its bullets end
    }
}

TEST_F(MonstersTest, NoRunOfInterruptionsLeavesAMonsterStuck) {
    StartBattle({.girls = 1});
    // Keeps the girl alive through all eight lives; without her the monsters would have nobody to
    // attack at the end.
    Girl()->IsCanHitPointToZero = false;
    const auto addEffect = [&] {
        // The upper end is excluded, as the draw from the list of interruptions below also relies
        // on, so Blind itself is never picked.
        const auto state = static_cast<emSpecialState>(Random::Int(0, static_cast<int>(emSpecialState::Blind)));
        monster->DamageCom()->DoAddSpecialState(state, Random::Float(0, 1), Girl()->DamageCom().get(), 0, false);
    };
    const auto breakGuard = [&] {
        // Not each kind need have a gauge; for one without it this interruption does nothing.
        if (const auto& gauge = monster->DamageCom()->breakState)
            gauge->BreakReduce(1e6f, Girl()->DamageCom().get(), 0);
    };
    // Listing addEffect twice gives it two chances in six.
    const std::function<void()> interruptions[] = {
        addEffect,
        addEffect,
        breakGuard,
        [&] { Hit(1, static_cast<emDamageAnim>(Random::Int(0, 5))); },
        [&] { monster->Stiff(); },
        [&] { monster->NotifyStartActiveAttack(Girl()->Object()); },
    };

    // Eight lives over four kinds: each kind has two turns.
    for (int life = 0; life < 8; ++life) {
        const int kind = std::array{Slime, Spitter, Charger, Vendor}[life % 4];
        SpawnSample({.enemyID = kind, .DontDropHE = true}, {2, 0, 5});
        for (int i = 0; i < 8; ++i) {
            // Between 0 and 19 frames pass, so interruptions may also fall on the same frame.
            StepFrames(Random::Int(0, 20));
            interruptions[Random::Int(0, std::ssize(interruptions))]();
        }

        StepSeconds(1);
        // Reaching any attacking state proves that it has recovered. The limit of 12 seconds
        // leaves room for the last effects to end and for the walk to the girl.
        EXPECT_TRUE(
            StepUntil([&] { return StateName() == "Attack" || StateName() == "Stomp" || StateName() == "Fans"; }, 12))
            << "life " << life << " of " << kind << " stays in " << StateName();
        // One more interruption just before the removal makes the life end in a disturbed state,
        // which the next one must not inherit.
        interruptions[Random::Int(0, std::ssize(interruptions))]();
        body->DestroySelf();
    }
}

// One monster is asked for its best target again and again while a single condition changes
// between the questions, so the order of the steps matters.
TEST_F(MonstersTest, TargetsGoByPriorityThenByDistance) {
    StartBattle({.girls = 2});
    MoveGirl(1, {0, 0, 3});
    // The hostage has no batch and doesn't start its AI, so it stays where it is, in the far
    // corner.
    const auto hostage =
        SpawnMonster({.enemyID = Slime, .CharacterCamp = ECP_Hostage, .IsBornedStartAi = false}, {25, 0, 25});
    const auto choice = [&] {
        monster->SelectBestTarget(ECP_Player);
        return monster->currentTargetBC();
    };

    Spawn({.PriorityAttackCamp = ECP_Hostage});
    EXPECT_EQ(choice(), hostage) << "even beyond its sight";
    monster->priorityAttackBatchId = "others";
    EXPECT_EQ(choice(), Girl(1)) << "the hostage is of another batch";

    monster->priorityAttackBatchId.clear();
    Hit(210);
    EXPECT_EQ(choice(), Girl(1)) << "below 80 % it forgets the priority";
    monster->bLockPriorityAttackCamp = true;
    EXPECT_EQ(choice(), hostage);

    // Without a priority camp only the distance counts, and Girl 1 is the nearest.
    monster->priorityAttackCamp.clear();
    Girl(1)->CanAutoAim = false;
    EXPECT_FALSE(choice()) << "the nearest can't be aimed at, and it looks no further";
}

TEST_F(MonstersTest, ItTurnsToAnotherGirlWhenItsOwnDies) {
    StartBattle({.girls = 2});
    Spawn();
    monster->SetCurrentTarget(Girl(1));
    // Fills the cached target as well, so that both references to the dying girl are put to the
    // test.
    monster->AimSkillAt(Girl(1)->Object());

    Girl(1)->DamageCom()->DoTakeDamage(monster->DamageCom().get(), Ram, emAtcResult::Hit, 1000000);
    // A cached target that outlived her would leave the pending skill aimed at a corpse.
    EXPECT_FALSE(monster->cachedTarget());
    EXPECT_EQ(monster->currentTargetBC(), Girl(0));
}

TEST_F(MonstersTest, DistancesEndAtTheFaceOfABox) {
    StartBattle({.girls = 0});
    Spawn();
    const auto box = Scene::New("Box");
    box->Add<BoxCollider>()->SetSize({2, 1, 4});

    // The box is 4 m deep, so the face towards the monster lies 2 m from the centre. The quarter
    // turn brings the 2 m wide side round, whose half is 1 m.
    EXPECT_NEAR(monster->GetDistance(box), 6 - 2, 0.001f);
    box->SetAngles({0, 90, 0});
    EXPECT_NEAR(monster->GetDistance(box), 6 - 1, 0.001f);
}

TEST_F(MonstersTest, PassiveMonstersWakeByBatchOrWhenTheLeaderComesNear) {
    StartBattle({.girls = 1});
    const AIData::FSpawnEnemyParam passive{.enemyID = Slime, .IsActiveAttack = false};
    const auto mate = SpawnMonster(passive, {6, 0, 6}, "A");
    const auto stranger = SpawnMonster(passive, {-6, 0, 6}, "B");
    // It shares batch A with the mate, so a hit on it has to wake the mate and leave the stranger
    // of batch B passive.
    Spawn(passive, "A");
    StepSeconds(1);
    EXPECT_THAT(mate->Object()->Position(), IsNear({6, 0, 6}, 0.01f));

    Hit(1);
    StepSeconds(1);
    EXPECT_EQ(mate->character()->mainPms->ActiveName(), "Chase");
    EXPECT_FALSE(stranger->IsActiveAttack);

    // Only the range changes here: the stranger has neither been hit nor had a batch mate woken.
    stranger->ActiveAIAtkRange = 9;
    StepFrames();
    EXPECT_TRUE(stranger->IsActiveAttack);
}

TEST_F(MonstersTest, AnimationEventsCastAndSwitchParts) {
    StartBattle({.girls = 1});
    Spawn();
    monster->AimSkillAt(Girl()->Object());

    // The unreadable id is skipped and the unknown name after the semicolon is reported, yet 2011
    // and 1100 are both cast.
    Testing::ExpectError("[NotifyAttackEnemyAtSkill] can not find: Nowhere");
    monster->NotifyAttackEnemyAtSkill("2011,x,1100;Nowhere");
    EXPECT_THAT(casts, ElementsAre(Spit, Enraged));

    casts.clear();
    monster->Execute("crouch", Ram, {}, /*bUseDefaultTar=*/false);
    monster->NotifyAttackEnemyEachFrameStart("crouch");
    // Waits well beyond the animation, so casts that went on after its end would push the count
    // past the tolerance.
    StepSeconds(2);
    EXPECT_NEAR(casts.size(), 7, 1) << "every 0.1 s of an animation of 0.7 s";

    const auto lamp = body->Object()->Child("Lamp");
    // The name alone hides the part, and the suffix ":0" shows it again.
    monster->NotifyEffectHideOrShow("Lamp");
    EXPECT_FALSE(lamp->IsActive());
    monster->NotifyEffectHideOrShow("Lamp:0");
    EXPECT_TRUE(lamp->IsActive());
}

TEST_F(MonstersTest, EntrancesEndOnTheGround) {
    // Supplies the states and triggers that the two entrances use; Landed is the trigger that
    // leads back to standing.
    AddFile("Resources/Animators/Minion.controller", R"({
        "parameters": {"Landed": "trigger", "clamberend": "trigger"},
        "layers": [{"name": "Base Layer", "start": "stand", "states": [{"name": "stand"}, {"name": "Jump"}, {"name": "Clamber"}],
                    "transitions": [{"to": "stand", "when": ["Landed"]}]}]})");
    StartBattle({.girls = 0});

    SpawnSample({.enemyID = TestMonster, .birthWay = AIData::EEnemyBirthWay::EEBW_Jump}, {0, 5, 6});
    ASSERT_TRUE(StepUntil([&] { return body->isBirthComplete; }, 2));
    // A fall from 5 m takes about a second, so a horizontal speed of 1 m/s carries z from 6 to
    // about 5.
    EXPECT_THAT(body->BirthPosition, IsNear({0, 0, 5}, 0.15f)) << "a fall of a second at 1 m/s";

    SpawnSample({.enemyID = TestMonster, .birthWay = AIData::EEnemyBirthWay::EEBW_Clamber}, {6, 0, 0});
    StepSeconds(2);
    // After two seconds it still hangs a metre up: this entrance goes on only with NotifyDoJump,
    // which the test calls itself.
    EXPECT_NEAR(Position().y, 1, 0.05f);
    body->NotifyDoJump();
    ASSERT_TRUE(StepUntil([&] { return body->isBirthComplete; }, 2));
    EXPECT_NEAR(Position().y, 0, 0.1f);
}

TEST_F(MonstersTest, HitsInterruptItByTheirKind) {
    StartBattle({.girls = 1});
    SpawnSample({.enemyID = TestMonster});
    Hit(1, emDamageAnim::Left);
    EXPECT_FALSE(body->IsInHurt) << "a birth refuses the hurt, and leaves no trace of it";
    ASSERT_TRUE(StepUntil([&] { return StateName() == "Idle"; }, 2));

    // This kind of hit leaves the state alone and shows only in the flash.
    Hit(1, emDamageAnim::Normal);
    EXPECT_EQ(StateName(), "Idle");
    EXPECT_EQ(Flash(), (Color{1, 0, 0, 1}));
    // Just longer than the 0.2 s that a flash lasts by default.
    StepSeconds(0.25);
    EXPECT_EQ(Flash().r, 0);

    Hit(1, emDamageAnim::Left);
    StepSeconds(0.3);
    Hit(1, emDamageAnim::Right);
    // Now 0.6 s have passed since the first hit but only 0.3 s since the second, so a hurt that
    // hadn't been restarted would be over.
    StepSeconds(0.3);
    EXPECT_TRUE(Plays("right") && body->IsInHurt) << "the second hit starts the 0.4 s over";
    // Still the state before the first hit; the second one must not store Hurt as the state to
    // remember.
    EXPECT_EQ(body->HurtLastStateName, "Idle");
    // Brings the time since the second hit to 0.5 s, past the 0.4 s of the clip.
    StepSeconds(0.2);
    EXPECT_EQ(StateName(), "Think");

    body->ignoredDamageAnims = {emDamageAnim::Fly};
    Hit(1, emDamageAnim::Fly);
    EXPECT_EQ(StateName(), "Think");

    body->mainPms->SetEnabled(false);
    Hit(1, emDamageAnim::Left);
    EXPECT_FALSE(body->IsInHurt) << "nothing would end a hurt that the machine has missed";
}

TEST_F(MonstersTest, ASkillsHurtTimeStretchesTheAnimation) {
    AddFile("Setting/Skill/Json/Test.json", R"({"LongHurt": {"DamageAnimTime": [30]}})");
    AddRow("Skill/FightSkill.txt", {{"SkillId", "900"}, {"ClassName", "LongHurt"}, {"SkillType", "2"}});
    StartBattle({.girls = 1});
    Spawn();

    // The hit is built by hand to name skill 900, whose ClassName leads to the LongHurt entry
    // above.
    body->OnTakeDamage({.SkillId = 900, .Launcher = Girl(), .Damage = 1, .DamageAnim = emDamageAnim::Left});
    StepSeconds(1.3);
    EXPECT_EQ(StateName(), "Hurt") << "the clip alone takes 0.4 s";
    // The hurt has to end between 1.3 and 1.6 seconds after the hit.
    StepSeconds(0.3);
    EXPECT_EQ(StateName(), "Think");
}

TEST_F(MonstersTest, EffectsHoldItUntilTheyEnd) {
    struct Effect {
        emSpecialState state;
        std::string heldIn;
        float animationSpeed;
    };

    StartBattle({.girls = 1});
    for (const Effect& effect :
         {Effect{emSpecialState::Frozen, "Hurt", 0}, Effect{emSpecialState::Paralysis, "Hurt", 0},
          Effect{emSpecialState::Stun, "Hurt", 1}, Effect{emSpecialState::Chaos, "Chaos", 3}}) {
        SCOPED_TRACE(static_cast<int>(effect.state));
        Spawn();
        monster->SetCurrentTarget(Girl());
        // Sets it walking first, so that the effect has to interrupt a movement.
        Run(R"({"type": "AI_Move"})");
        StepSeconds(0.1);

        monster->DamageCom()->DoAddSpecialState(effect.state, 3, Girl()->DamageCom().get(), 0, /*serverCall=*/false);
        // The effect lasts 3 s. It is looked at after 2.8 s, when it must still hold, and again
        // after 3.2 s, when it must be gone.
        StepSeconds(2.8);
        EXPECT_EQ(StateName(), effect.heldIn);
        EXPECT_EQ(body->animator()->Speed(), effect.animationSpeed);
        EXPECT_THAT(Position(), IsNear(Home, 2.1f));

        StepSeconds(0.4);
        EXPECT_EQ(StateName(), "Think");
        // A speed of 0 or 3 left over from the effect would spoil the later animations.
        EXPECT_EQ(body->animator()->Speed(), 1);
        body->DestroySelf();
    }
}

TEST_F(MonstersTest, TheBossBreaksRecoversAndGrowsAngry) {
    StartBattle({.girls = 1, .screen = true});
    SpawnSample({.enemyID = Vendor, .charType = EAICharType::EACT_Boss}, {0, 0, 12});
    ASSERT_TRUE(StepUntil([&] { return body->isBirthComplete; }, 2));

    // Takes the whole gauge at once, which is what breaks the guard.
    monster->DamageCom()->breakState->BreakReduce(monster->maxBreak(), Girl()->DamageCom().get(), 0);
    // Even a hit that would throw it must not end the break: four seconds later it is still in
    // that state.
    Hit(600, emDamageAnim::Fly);
    StepSeconds(4);
    EXPECT_EQ(StateName(), "Break");
    EXPECT_TRUE(Plays("break"));

    EXPECT_TRUE(StepUntil([&] { return monster->HasStateSkill(Enraged); }, 6));
    EXPECT_TRUE(StepUntil([&] { return std::ranges::count(casts, 2031) > 0; }, 2)) << "the spiral";
}

TEST_F(MonstersTest, CorpsesGoInTheirOwnWays) {
    StartBattle({.girls = 1});
    const auto killWith = [&](emAtcResult result, emWeaponType weapon) {
        // OnDeath is called directly to choose the result and the weapon, so the health has to be
        // emptied by hand.
        monster->AddHPByPer(-100);
        body->OnDeath(
            {.SkillId = 1001, .Launcher = Girl(), .Result = result, .weaponType = weapon, .DamageDir = Vec3::Forward});
    };

    SpawnSample({.enemyID = Slime});
    killWith(emAtcResult::Crit, emWeaponType::Null);
    EXPECT_FALSE(body->skeletalModel->IsActive()) << "a critical hit bursts it";
    StepSeconds(1.1);
    EXPECT_TRUE(IsInPool());

    Spawn();
    killWith(emAtcResult::Hit, emWeaponType::Null);
    StepSeconds(0.3);
    EXPECT_TRUE(Plays("death"));
    // The corpse must not stand in the way of the living while it plays its death.
    EXPECT_FALSE(monster->characterController()->IsEnabled());
    StepSeconds(0.5);

    // Removes the corpse before its time, while its own removal may still be due. The two seconds
    // after the next spawn would let a leftover call strike the new life.
    body->NotifySuicide(true, false, /*forceDestroy=*/true);
    Spawn();
    StepSeconds(2);
    EXPECT_TRUE(monster->IsAlive() && Plays("stand")) << "the removal of the last life is forgotten";
}

TEST_F(MonstersTest, HeavyWeaponsThrowTheCorpse) {
    // The row sets a distance of 3, from which the landing point 3 m ahead of Home follows.
    AddFile("Setting/Skill/NpcDeathFly.txt", "INT\tINT\tFLOAT\n\t\t\nWeaponType\tRandom\tDistance\n3\t100\t3\n");
    StartBattle({.girls = 1});
    Spawn();

    monster->AddHPByPer(-100);
    body->OnDeath({.SkillId = 1001, .Launcher = Girl(), .weaponType = emWeaponType::SDQ, .DamageDir = Vec3::Forward});
    EXPECT_EQ(StateName(), "DeathFly");
    StepSeconds(1);
    EXPECT_THAT(Position(), IsNear(Home + Vec3{0, 0, 3}, 0.2f));
    StepSeconds(1);
    EXPECT_TRUE(IsInPool());

    Spawn();
    // The next life must be back on the monsters' layer, whatever the throw did to it.
    EXPECT_EQ(body->Object()->Layer(), Game::Layers::Monster);
}

TEST_F(MonstersTest, AFlyingMonsterFalls) {
    // The platform is 0.1 m thick around a height of 4, so its top is at 4.05. Its layer isn't one
    // that FreeFall looks for, which lets the body drop through to the real ground.
    StartBattle(
        {.girls = 1, .scenery = R"({"name": "Sky", "layer": "DiyFloor", "position": [0, 4, 6], "scale": [8, 0.1, 8],
        "components": [{"type": "BoxCollider"}, {"type": "NavigationArea", "area": "Fly_Monster"}]})"});
    Spawn();
    body->Object()->SetPosition({0, 4.05f, 6});

    Hit(1000);
    // At gravity 10 a drop of 4.05 m takes about 0.9 s, so it has landed before the 1.5 s limit of
    // the fall could end it in the air.
    StepSeconds(1.2);
    EXPECT_NEAR(Position().y, 0, 0.01f);
    EXPECT_TRUE(StepUntil([&] { return IsInPool(); }, 1));
}

TEST_F(MonstersTest, EliteSkillsFireByTheirType) {
    // Adds a skill that the monster casts on itself, so that no cast depends on a target's
    // distance, along with its elite row.
    const auto addElite = [&](int id, int type, std::vector<std::pair<std::string, std::string>> cells = {}) {
        const std::string skill = std::to_string(id);
        AddRow("Skill/FightSkill.txt",
               {{"SkillId", skill}, {"ClassName", "Plain"}, {"SkillType", "1"}, {"Relation", "Self"}});
        cells.insert(cells.begin(), {{"SkillId", skill}, {"SkillType", std::to_string(type)}});
        AddRow("Skill/EliteSkillAllConfig.txt", cells);
    };
    constexpr int AtBirth = 901, Combo = 902, Late = 903, AtDeath = 904, ThirdHit = 905, WhenLow = 906;
    addElite(AtBirth, 1);
    addElite(Combo, 3, {{"AdditionalSkillIds", "1100,1102"}, {"AdditionalSkillWaitTime", "1"}});
    addElite(Late, 2, {{"DelayTime", "100"}});
    addElite(AtDeath, 4);
    addElite(ThirdHit, 5, {{"ExtParam1", "3"}});
    addElite(WhenLow, 6, {{"HpLimit", "0,0.5"}});
    // Gives the sample's own skill 1100 an elite row too, since ids without one are ignored.
    AddRow("Skill/EliteSkillAllConfig.txt", {{"SkillId", "1100"}, {"SkillType", "1"}});
    StartBattle({.girls = 1});

    Spawn({.randomSkillIds = "902"});
    EXPECT_THAT(monster->GetEliteSkills(), IsEmpty()) << "only elites have them";
    body->DestroySelf();

    Spawn({.charType = EAICharType::EACT_Elite, .randomSkillIds = "1100"});
    EXPECT_TRUE(monster->HasStateSkill(Enraged)) << "cast at birth";
    body->DestroySelf();

    Spawn({.charType = EAICharType::EACT_Elite, .randomSkillIds = "901,0,x,902,903,904,905,906,902"});
    // The 0, the x and the second 902 have been dropped, and the order of the list is kept.
    EXPECT_THAT(monster->GetEliteSkills(), ElementsAre(AtBirth, Combo, Late, AtDeath, ThirdHit, WhenLow));
    EXPECT_THAT(casts, IsEmpty()) << "the cycle waits for a target";

    monster->SetCurrentTarget(Girl());
    // Combo comes at once, its follow-ups after about 1 and 2 s, then 2 s of rest, and Combo again
    // after about 4 s. Late isn't due for 100 s.
    StepSeconds(4.5);
    EXPECT_THAT(std::exchange(casts, {}), ElementsAre(Combo, Enraged, Guarded, Combo));

    // Combo's second round still has its follow-ups ahead; they must stop together with the
    // cycle's own casts.
    body->RemoveEliteIcone({Combo});
    // The third hit meets both conditions: 3 is a multiple of ExtParam1, and the health has come
    // down to the range from 0 to 0.5.
    for (int hit = 0; hit < 3; ++hit) Hit(200, emDamageAnim::Null, emAtcResult::Crit);
    StepSeconds(5);
    EXPECT_THAT(std::exchange(casts, {}), ElementsAre(ThirdHit, WhenLow));

    // As the fourth hit it isn't a multiple of 3, so only the skill for death is left to answer.
    Hit(1000);
    EXPECT_THAT(casts, ElementsAre(AtDeath));
    // A cast at death keeps the corpse for longer; the pooled body must get its usual delay of 1
    // back.
    EXPECT_EQ(body->delayDestroy, 30);
    body->DestroySelf();
    EXPECT_EQ(body->delayDestroy, 1);
}

TEST_F(MonstersTest, AShieldBreaksAtHalfAndThenChangesBuffs) {
    StartBattle({.girls = 1});
    Spawn();
    const auto shield = Scene::New("Shield", body->Object())->Add<SchoolAICharacter_Shield>();
    shield->OriginalShield = Scene::New("Intact", shield->Object());
    shield->BrokenShield = Scene::New("Broken", shield->Object());
    shield->Broken_AddBuff = {Enraged};
    shield->Broken_DelBuff = {Guarded};
    shield->Init(*body, Vec3::One);
    // Given beforehand, so that its removal can be seen when the shield is gone.
    monster->AddSkillState(Guarded, 1);

    const auto shownAt = [&](float health) {
        body->OnWeaponShieldTakeDamage({}, health);
        return std::pair(shield->OriginalShield->IsActive(), shield->BrokenShield->IsActive());
    };
    // Exactly half still shows the intact shield; it takes less than that to show the broken one.
    // The buffs change only at zero.
    EXPECT_EQ(shownAt(0.5f), std::pair(true, false));
    EXPECT_EQ(shownAt(0.4f), std::pair(false, true));
    EXPECT_FALSE(monster->HasStateSkill(Enraged));
    EXPECT_EQ(shownAt(0), std::pair(false, false));
    EXPECT_TRUE(monster->HasStateSkill(Enraged) && !monster->HasStateSkill(Guarded));
}

TEST_F(MonstersTest, ATurretTurnsInPlaceOfTheBody) {
    StartBattle({.girls = 0});
    SpawnSample({.enemyID = TestMonster}, {0, 0, -6});
    body->rotateBoomName = "Lamp";
    body->offsetRotate = 90;

    body->LookAtPosition({9, 0, -6}, /*bMoment=*/false);
    StepSeconds(1.5);
    EXPECT_EQ(Yaw(), 0);
    // The point lies at a heading of 90 degrees and offsetRotate adds another 90, while the body
    // itself keeps its heading of 0.
    EXPECT_NEAR(body->Object()->Child("Lamp")->LocalAngles().y, 180, 0.1f);
    EXPECT_FALSE(body->bRotating);
}

TEST_F(MonstersTest, ModelsReturnToThePoolAsTheyCame) {
    StartBattle({.girls = 0});
    SpawnSample({.enemyID = TestMonster}, {6, 0, 0});
    body->rotateBoomName = "Lid";
    const auto model = body->skeletalModel;
    // These are held from before the swap, because the old model is examined after it has left the
    // body.
    const auto lid = model->Child("Body/Lid");
    const auto knob = model->Child("Body/Knob");

    StepSeconds(1);
    EXPECT_LT(Angle(lid->LocalRotation(), Rotation::Identity), 1) << "a turret rests until it is told to turn";
    // Turns the lid and hides the knob, two changes that the model must lose before anyone else
    // receives it.
    body->LookAtPosition({6, 0, 9}, /*bMoment=*/false);
    body->ShowPart(knob, false);
    StepSeconds(1);

    Run(R"({"type": "AI_ChangeSkeletalMesh", "newMeshPath": "Monster/Models/Slime", "oldMeshName": "Spitter"})");
    StepSeconds(0.2);
    EXPECT_LT(Angle(lid->LocalRotation(), Rotation::Identity), 1);
    EXPECT_TRUE(knob->IsSwitchedOn());

    // The named child doesn't exist, so the swap can't find a model to replace. What it adds must
    // still be gone in the next life.
    Run(R"({"type": "AI_ChangeSkeletalMesh", "newMeshPath": "Monster/Models/Charger", "oldMeshName": "no such child"})");
    body->DestroySelf();
    Spawn();
    EXPECT_THAT(body->Object()->AllBelow<Animator>(), testing::SizeIs(1)) << "no model of the last life is left";
}

TEST_F(MonstersTest, ACrateOfTheSceneLeavesAWreck) {
    StartBattle(
        {.girls = 1, .scenery = R"({"name": "Crate", "template": "Prefabs/Monster/Crate", "position": [0, 0, 4]})"});
    // This crate came with the scenery and wasn't spawned, so the fixture has to look it up.
    monster = Find("Crate")->Get<SchoolAIController>();
    body = monster->character();
    StepSeconds(0.5);
    EXPECT_EQ(monster->TemplateId, Crate);
    EXPECT_EQ(body->Object()->Layer(), Game::Layers::Destructible);
    EXPECT_TRUE(body->staticModel->IsActive() && !body->skeletalModel->IsActive());

    Hit(1000);
    // Longer than the 2 s after which the animator is put to rest; the wreck must still be there.
    StepSeconds(3);
    EXPECT_TRUE(!body->staticModel && body->skeletalModel->IsActive());
    EXPECT_EQ(body->Object()->Tag(), "BulletThrough");
    EXPECT_FALSE(body->Object()->Get<BoxCollider>()->IsEnabled());
}

TEST_F(MonstersTest, ARoyaleClientBreaksCratesOnlyOnTheServersWord) {
    StartBattle({.girls = 1});
    SpawnSample({.enemyID = Crate});
    // Set only after the spawn, so the crate is born in an ordinary battle and this program counts
    // as a royale client from here on.
    Online::FightConfig::RoomType = Online::emRoomType::TypeSurvival;

    // MayBreakHere refuses this death, so the intact model stays until destroy is called.
    body->OnDeath({});
    EXPECT_TRUE(body->staticModel);
    monster.As<SchoolDestructibleController>()->destroy();
    EXPECT_FALSE(body->staticModel || body->Object()->Get<BoxCollider>()->IsEnabled());
}

TEST_F(MonstersTest, ScriptsReachIt) {
    StartBattle({.girls = 1});
    Spawn({.Level = 7}, "wave");
    body->Object()->SetName("Scripted");
    // Monster and body are left global so that the expressions evaluated later can reach them.
    RunLua(R"(local object = Engine.Scene.Find("Scripted")
              monster, body = object:Get("SchoolAIController"), object:Get("SchoolAICharacter")
              monster:SelectBestTarget(0)
              body:SwitchFsmState("Yes"))");

    // The order matters: the last case drops the target that an earlier one reads.
    const std::pair<const char*, const char*> cases[] = {
        {"monster.BatchId", "wave"},
        {"tostring(monster.monLevel)", "7"},
        {"monster.currentTarget.tag", "Player"},
        {"body.mainPms:ActiveName()", "Yes"},
        {"tostring(monster:SetCurrentTarget(nil) or monster:IsTargetValid())", "false"},
    };
    for (const auto& [expression, expected] : cases) EXPECT_EQ(Eval(expression), expected) << expression;
}
} // namespace
