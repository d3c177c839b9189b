// Hurt, death, control states, rides, the squad and the end of the game.
#include "core/events/Timer.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "testing/fight/GirlTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
// Puts special states on the girl straight through her damage component, so a test can freeze or
// stun her without an attacking unit.
class GirlStateTest : public GirlTest {
  protected:
    void Inflict(emSpecialState state, float seconds) {
        girl->DamageCom()->DoAddSpecialState(state, seconds, nullptr, PlainHit, /*serverCall=*/false);
    }
};

TEST_F(GirlStateTest, AHurtTakesControlForTheLengthOfItsAnimation) {
    Start();
    const auto slime = SpawnDummy(Slime, {0, 0, 20});

    Hit(girl, 210, slime, emDamageAnim::Normal);
    // The walk is tried for 0.3 s, and she must be able to move again within a further 0.3 s, so
    // this hurt may hold her for about 0.6 s at most.
    EXPECT_THAT(Walk(Vec3::Right, 0.3f), IsNear({}));
    EXPECT_TRUE(Plays("hurt"));
    ASSERT_TRUE(StepUntil([&] { return girl->IsCanMove(); }, 0.3));

    // The flight still plays 1.0 s after this hit, although a normal hurt arrives halfway through,
    // and it is over by 1.4 s. Weapon and control are checked together: both are gone during the
    // flight and both are back after it.
    Hit(girl, 10, slime, emDamageAnim::Fly);
    StepSeconds(0.5);
    Hit(girl, 10, slime, emDamageAnim::Normal);
    StepSeconds(0.5);
    EXPECT_TRUE(Plays("hurtFly")) << "a further hit doesn't interrupt the flight";
    EXPECT_FALSE(girl->CanControllerPlayer());
    EXPECT_FALSE(ShowsWeapon());

    StepSeconds(0.4);
    EXPECT_TRUE(girl->CanControllerPlayer());
    EXPECT_TRUE(ShowsWeapon());
}

TEST_F(GirlStateTest, ShowsOneHitEffectAtATime) {
    Start();
    WatchEffect("Particle/player/hit/player_hit_hurt");

    // Four calls at 0, 0.6, 1.2 and 1.8 s yield two effects, so a call made while the previous
    // effect is still showing must not spawn another.
    for (int hit = 0; hit < 4; ++hit) {
        girl->PlayHitEffect();
        StepSeconds(0.6);
    }
    EXPECT_EQ(spawned.size(), 2u);
}

TEST_F(GirlStateTest, ControlStatesHoldHerForTheirTime) {
    Start();
    using enum emSpecialState;

    // Each state lasts 0.5 s and is checked at 0.4 s and at 0.6 s, once before and once after its
    // end. It has to run out within its round, since a leftover state could block or replace the
    // next one.
    for (const emSpecialState state : {Frozen, Paralysis, Stun, Chaos}) {
        SCOPED_TRACE(Text::Of(state));
        const Vec3 start = PlaceOf(girl);
        Inflict(state, 0.5f);
        StepSeconds(0.4);
        EXPECT_FALSE(girl->CanControllerPlayer());
        EXPECT_EQ(girl->animator()->Speed(), state == Frozen || state == Paralysis ? 0 : 1);
        // Chaos is the one state of the four that moves her without input; under the others she
        // stays within half a metre of where she stood.
        EXPECT_EQ(Distance(PlaceOf(girl), start) > 0.5f, state == Chaos);

        StepSeconds(0.2);
        EXPECT_EQ(girl->animator()->Speed(), 1);
        // Walking for 0.2 s should take her about 1 m, which is her normal pace of 5 m/s, so no
        // slowdown outlasts the state.
        EXPECT_THAT(Walk(Vec3::Right, 0.2f), IsNear({1, 0, 0}, 0.15f));
    }
}

TEST_F(GirlStateTest, AStrongerStateReplacesAWeakerOne) {
    Start();
    // No time is stepped in this test, so none of the three can expire: Frozen has to push out
    // Stun, and Chaos, coming last, has to be refused.
    Inflict(emSpecialState::Stun, 5);
    Inflict(emSpecialState::Frozen, 5);
    Inflict(emSpecialState::Chaos, 5);

    EXPECT_TRUE(girl->isFrozen);
    EXPECT_FALSE(girl->isStun);
    EXPECT_FALSE(girl->isChaos);
}

TEST_F(GirlStateTest, AFallenGirlLeavesAndTheLastOneLosesTheLevel) {
    Start({.girls = 2});
    // The freeze would outlast her death, so the exit animation has to play in spite of it.
    Inflict(emSpecialState::Frozen, 5);

    Kill(girl);
    StepFrames(2);
    EXPECT_TRUE(Plays("ty_exchange_out"));
    EXPECT_EQ(girl->Team()->leader, Girl(1)->member);
    // She is switched off only after her exit, and the level goes on because the second girl is
    // still alive.
    ASSERT_TRUE(StepUntil([&] { return !girl->Object()->IsActive(); }, 3));
    EXPECT_FALSE(GameMode::IsEnd());

    girl = Girl(1);
    Kill(girl);
    // The second kill must change nothing: the count of living girls ends at 0 and doesn't drop
    // below it.
    Kill(girl);
    StepFrames(2);
    EXPECT_TRUE(Plays("die"));
    EXPECT_EQ(girl->Team()->AliveGirlCount, 0);
    Timer::DontUpdateScale = false; // as a script does that wants slow motion
    EXPECT_TRUE(StepUntil([] { return Time::Scale() < 0.5f; }, 1));
    EXPECT_TRUE(StepUntil(GameMode::IsEnd, 10));
}

TEST_F(GirlStateTest, OnAClientOnlyTheServerKillsHerAndSheLiesUntilSheIsRevived) {
    AddPrefab("Particle/other/scene/e_online_death_down");
    AddPrefab("Particle/other/scene/e_online_death_lying");
    Start({.girls = 2});
    Online::FightConfig::_isOnline = true;

    // Online, a lethal hit alone leaves her alive; it takes NotifyDeath, called below, to make her
    // fall.
    Kill(girl);
    EXPECT_TRUE(girl->IsAlive());

    girl->NotifyDeath({});
    ASSERT_TRUE(StepUntil([&] { return Plays("online_die_b"); }, 3));
    EXPECT_TRUE(girl->DeadEffect);
    EXPECT_FALSE(girl->characterController()->IsEnabled());
    EXPECT_EQ(girl->Team()->AliveGirlCount, 1);

    girl->Revive();
    // She comes back with half her hit points and counts as alive in her team again.
    EXPECT_EQ(girl->CurrHitPoint(), girl->MaxHitPoint() / 2);
    EXPECT_EQ(girl->Team()->AliveGirlCount, 2);
}

TEST_F(GirlStateTest, TheEndOfTheGameFreesHerForHerPose) {
    for (const auto& [reason, pose] :
         {std::pair(emGameEndType::GET_Success, "winner_girl1"), {emGameEndType::GET_TimeOver, "loser_girl1"}}) {
        Start();
        // The freeze lasts 60 s and the wait below at most 10 s, so an animator at speed 1 shows
        // that the end of the game lifted the freeze, not that it ran out.
        Inflict(emSpecialState::Frozen, 60);

        GameMode::instance->GameEnd(reason);
        ASSERT_TRUE(StepUntil([&] { return girl->IsGameOver(); }, 10));
        EXPECT_THAT(Walk(Vec3::Right, 0.2f), IsNear({}));
        EXPECT_TRUE(Plays(pose)) << pose;
        EXPECT_EQ(girl->animator()->Speed(), 1);
        EXPECT_EQ(girl->CharacterCamp(), ECharacterCamp::ECP_Neutrally);
        EXPECT_FALSE(ShowsWeapon());
    }
}

TEST_F(GirlStateTest, EveryWayOffAVehicleRestoresHer) {
    Start({.girls = 1, .scenery = R"({"name": "Mech", "template": "Prefabs/Machinery/Mech", "position": [0, 0, 9]})"});
    const auto mech = Find("Mech")->Get<VehicleBase>();
    mech->Init();

    // Getting off in the regular way takes time, hence the 2.1 s, while ResetState has to restore
    // everything at once, with no step before the checks. As the ways run in turn, the second
    // round also shows that the vehicle can be boarded again.
    const std::function<void()> ways[] = {[&] { girl->GetOffVehicle(), StepSeconds(2.1); },
                                          [&] { girl->ResetState(); }};
    for (const auto& getOff : ways) {
        ASSERT_TRUE(girl->GetOnVehicle(mech));
        EXPECT_EQ(girl->Object()->Parent(), mech->seatTrans);
        EXPECT_EQ(girl->CharacterCamp(), ECharacterCamp::ECP_Neutrally);
        // Boarding is refused while she already rides.
        EXPECT_FALSE(girl->GetOnVehicle(mech));
        StepFrames(2);

        getOff();
        EXPECT_EQ(girl->CharacterCamp(), ECharacterCamp::ECP_Player);
        EXPECT_TRUE(girl->characterController()->IsEnabled());
        EXPECT_TRUE(girl->CanControllerPlayer());
        EXPECT_TRUE(ShowsWeapon());
        EXPECT_EQ(body->animatorName, "Weapon_Pistol");
    }
}

TEST_F(GirlStateTest, AnInteractionKeepsHerBusyAndUnshakenUntilItIsEnded) {
    Start();
    ASSERT_TRUE(girl->NotifyPlayQTEStart());
    // The interaction is running, so a hit that would otherwise throw her into the air must not
    // even mark her as hurt.
    Hit(girl, 210, SpawnDummy(Slime, {0, 0, 20}), emDamageAnim::Fly);
    EXPECT_FALSE(girl->isHurt);
    EXPECT_FALSE(girl->NotifyPlayQTEStart());

    girl->NotifyPlayQTEEnd();
    StepSeconds(0.2);
    EXPECT_TRUE(girl->CanControllerPlayer());
    EXPECT_TRUE(ShowsWeapon());
}

TEST_F(GirlStateTest, AGirlWhoIsCalledInIsFreeAndArmed) {
    Start();
    // She is frozen when she is called in, so EnterPlaying has to clear the state as well as show
    // and enable her weapon.
    girl->Frozen();

    girl->fightingData->EnterPlaying();
    EXPECT_TRUE(ShowsWeapon());
    EXPECT_TRUE(girl->CurrentWeapon()->IsEnabled());
    EXPECT_NE(girl->Index(), 0);
    EXPECT_THAT(Walk(Vec3::Right, 0.2f), IsNear({1, 0, 0}, 0.15f));
}

TEST_F(GirlStateTest, ACastLimitAsksForAGirlOfHerOwnForEachPositiveValue) {
    Start({.girls = 2});

    // The team has two girls. {1, 1} fails because one girl can't serve two entries, while {2, 1}
    // shows that order doesn't matter. Negative values claim nobody: -1 passes twice in one list,
    // yet -3 alone fails, just as 3 does.
    const std::pair<std::vector<int>, bool> cases[] = {
        {{}, true},       {{2, 1}, true},  {{3}, false},  {{1, 1}, false},
        {{-1, -1}, true}, {{-1, 1}, true}, {{-3}, false}, {{1, -1000}, true},
    };
    for (const auto& [girlIds, isMet] : cases)
        EXPECT_EQ(girl->CheckTeamAtt(CastLimit_TeamCheckType::Girl, girlIds), isMet) << testing::PrintToString(girlIds);
}

TEST_F(GirlStateTest, ScriptsReachAGirlAndHerBody) {
    Start();
    Scripts().SetGlobal("girl", girl);

    // The rows run in order on the same girl and build on each other: the weapon and then the girl
    // are hidden, and ResetState has to undo both. The row with AnimEventSetRTPC expects exactly
    // one logged error, which TakeErrors also collects.
    const std::pair<const char*, std::function<bool()>> cases[] = {
        {"girl.AutoAttackRadius = 4", [&] { return girl->AutoAttackRadius() == 4; }},
        {"girl.character:HidenWeapon(true)", [&] { return !ShowsWeapon() && !body->isKeepHidenWeapon; }},
        {"girl.character:HidenSelf(true)", [&] { return girl->isHideRender; }},
        {"girl:ResetState()", [&] { return ShowsWeapon() && !girl->isHideRender; }},
        {"assert(girl:CanControllerPlayer() and not girl.IsSkill) girl:SetAttackEnd() girl:ChangeBullet()",
         [&] { return girl->isChangeBullet; }},
        {"girl:AnimEventSetRTPC('Pitch')", [] { return TakeErrors().size() == 1; }},
        {"girl.character.Model.name = 'Mine'", [&] { return body->Model()->Name() == "Mine"; }},
    };
    for (const auto& [statements, hasWorked] : cases) {
        RunLua(statements);
        EXPECT_TRUE(hasWorked()) << statements;
    }
}
} // namespace
