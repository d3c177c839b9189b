/*
 * Checks the records of a unit from both ends: as server, the bytes written after updates; as
 * client, what those bytes do to a girl or a monster. Bodies are hex strings with the low byte
 * first, and One, Two and Three stand for floats in them. The fixture starts a battle with one
 * girl and a boss, clears their records and sets the battle time to 0, so that versions, orders
 * and end times can be foretold. The last test drives DamageOnline frame by frame instead.
 */
#include "engine/animation/Animator.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/online/units/DamageOnline.h"
#include "game/online/units/DamageStatus.h"
#include "testing/RecordTest.h"

using namespace Engine;
using namespace Online;
using Game::GameMode;
using testing::ElementsAre;
using Testing::IsNear;

namespace {
constexpr int Shout = 900; // a buff

class DamageStatusTest : public Testing::RecordTest {
  protected:
    DamageStatusTest() {
        AddBuff(Shout);
        // The mixed line ends and the blank line test the parsing. Names count from 1 and the
        // blank line takes no number: attack is 1, bMove 2, bDeath 3 and blendSpeed 4 in the
        // bodies below.
        AddFile("Setting/Pvp/AnimNameList.txt", "attack\r\nbMove\n\nbDeath\rblendSpeed");
        StartBattle({.girls = 1});
        boss = SpawnDummy(Boss, {0, 0, 9});
        // Starting the battle may have filled records; without these resets the expected bodies
        // would depend on it.
        Of(boss).Reset();
        Of(Girl()).Reset();
        // An event ends EventLifeSeconds after it is queued, so from 0 its end time is written as
        // Three.
        GameMode::GameTime = 0;
    }

    static DamageStatus& Of(const UnitRef& unit) { return *unit->DamageCom()->damageStatus; }

    // A cast of Shout with seed 37 and without a target.
    static std::string CastEntry(const std::string& order, const std::string& endTime = Three) {
        // In order: skill 900, the order, level 1, target 0, no position, seed 37, pattern -1, the
        // spawn rotation, a parent rotation of four zeros, the spawn position and the end time.
        return "84030000" + order + "01 0000 00 25000000 FFFFFFFF" + Unturned + Zero + Zero + Zero + Zero + One + Two +
               Three + endTime;
    }

    static inline const std::string Unturned = "00000000 00000000 00000000 0000803F";

    Ref<SchoolAIController> boss;
};

// Runs one table both ways: the server must write exactly these bodies, and a client that receives
// them must show their effects.
TEST_F(DamageStatusTest, BodiesAreAsPeersExpectThem) {
    BeServer();
    DamageStatus& girl = Of(Girl());
    girl.GetStatusMoveDir().Update({1, 0, 0});
    girl.GetAttackDir().Update(Vec3::Forward);
    girl.GetStatusPosition().Update({1, 2, 3});
    girl.GetStatusRotation().TryUpdate({0, 1, 0, 0});
    girl.GetStatusHp().Update(480);
    girl.GetStatusRandom().Update(37);
    girl.GetStatusBreak().Update(2, /*isDown=*/true);
    girl.GetStatusTarget().Update(boss->Index(), 0);
    // 258 is 0x0102 and so is written 0201, which would reveal swapped bytes.
    girl.GetStatusTarget().UpdateCache(258);
    girl.GetStatusAI().Update(/*stateIdx=*/4, /*randomOffset=*/37, {1, 2, 3}, Rotation::Identity);
    girl.GetStatusRevive().Update(ReviveState::Alive, /*rescueTime=*/1, /*remainTime=*/2);
    girl.DamageSpecialAni().UpdatePlayerState(DamageStatusSpecialAni::State::PlayerHurtFly);
    girl.DamageSpecialState().Update(emSpecialState::Slow, /*secondsLeft=*/2, /*skillId=*/9, /*launcher=*/258);
    girl.DamageCastSkill().Cast({.SkillId = Shout,
                                 .Level = 300,
                                 .SeedOffset = 37,
                                 .SpawnPosition = {1, 2, 3},
                                 .SpawnRotation = Rotation::Identity});
    girl.DamageAutoSkill().Update(/*idx=*/5, /*autoSkillId=*/6, /*castCount=*/-1, /*nextCastTime=*/2, 258, 37);
    girl.DamageStatusSkills().Add(1005);

    const std::pair<int, std::string> bodies[] = {
        {1, One + Zero + Zero},
        {2, Zero + Zero + One + "01"},
        {3, One + Two + Three},
        {4, Zero + One + Zero + Zero},
        {5, "E0010000"},
        {6, "25000000"},
        {7, Two + "01"},
        {8, IndexOf(boss) + "0000 0201"},
        {9, "01 0100 04000000 25000000" + One + Two + Three + Unturned + Three},
        {10, "01000000" + One + Two + "00"},
        {13, "01"},
        {14, "01 0100 08 01" + Two + "09000000 0201"},
        {15, "01" + CastEntry("0100")},
        {16, "01 0100 05000000 06000000 FFFFFFFF 0201 25000000" + Two + Three},
        {17, "01 ED030000"},
    };
    // The type number serves as the index of the record.
    for (const auto& [type, body] : bodies) EXPECT_EQ(BodyOf(*girl.Records()[type]), Hex(body)) << "type " << type;

    BeClient();
    // Removes the values set above, so that the checks below can only pass through the received
    // bodies.
    girl.Reset();
    for (const auto& [type, body] : bodies) Receive(*girl.Records()[type], body);
    EXPECT_EQ(Girl()->DamageCom()->CurrPostion(), (Vec3{1, 2, 3}));
    EXPECT_TRUE(girl.GetAttackDir().isAttack);
    EXPECT_EQ(Girl()->CurrHitPoint(), 480);
    EXPECT_EQ(Girl()->findTargets[0], boss);
    EXPECT_TRUE(Girl()->isHurt);
    EXPECT_TRUE(Girl()->HasSpecialState(emSpecialState::Slow));
    EXPECT_TRUE(Girl()->DamageCom()->HasBuff(Shout));
}

TEST_F(DamageStatusTest, EveryParameterOfAMonsterTravelsUntilItIsAcknowledged) {
    BeServer();
    auto& record = Of(boss).DamageMosPosAndAnim();
    record.UpdateSpeed(2);
    record.UpdateBool("bMove", true);
    record.UpdateBool("bDeath", false);
    // A repeated value makes no new entry, and neither does a name that is missing from the list;
    // the body therefore has six entries.
    record.UpdateBool("bDeath", false);
    record.UpdateBool("unlisted", true);
    record.UpdateFloat("blendSpeed", 3);
    record.UpdateAnim("attack", /*layer=*/0, /*normalizeTime=*/1);
    record.UpdatePos({1, 0, 3}, Vec3::Right);
    const std::string pose = "00" + One + Zero + Three + One + Zero + Zero;
    // Entries go by kind, not by time of update: the speed was set first but comes last, as kind
    // 6. The state entry reads kind 1, name 1, layer 0, time 1.
    const std::string body = "06" + pose + "01 01 00000000" + One + "03 02 01  03 03 00  05 04" + Three + "06" + Two;
    EXPECT_EQ(BodyOf(record), Hex(body));

    record.UpdateInt("bMove", -2);
    record.UpdateTrigger("attack");
    // The six accepted updates above took versions 1 to 6, with the pose last. After an
    // acknowledged 5 there remain the pose, the int as version 7 and the trigger as version 8.
    EXPECT_EQ(BodyOf(record, /*acknowledged=*/5), Hex("03" + pose + "02 02 FEFFFFFF  04 01"));

    // The version just before the attack trigger, so both triggers are still pending.
    const std::uint32_t beforeTriggers = record.Version - 1;
    record.UpdateTrigger("bMove");
    EXPECT_EQ(BodyOf(record, beforeTriggers), Hex("02  04 01  04 02"));
    // Now the two earlier triggers have outlived their time, and only the new one is sent though
    // neither was acknowledged.
    GameMode::GameTime += EventLifeSeconds + 1;
    record.UpdateTrigger("bDeath");
    EXPECT_EQ(BodyOf(record, beforeTriggers), Hex("01  04 03")) << "old triggers are displaced";

    BeClient();
    Of(boss).Reset();
    Receive(record, body);
    EXPECT_THAT(boss->Object()->Position(), IsNear({1, 0, 3}));
    EXPECT_THAT(boss->Object()->Forward(), IsNear(Vec3::Right));
    EXPECT_EQ(boss->baseCharacter()->animator()->Speed(), 2);

    Testing::ExpectError("failed to reader PosAndAnim.");
    // Kind 7 is one past the last kind in use, so reading ends with an error.
    Receive(record, "02 07");
}

TEST_F(DamageStatusTest, AStateThatComesAgainWithTheNextPoseIsNotRestarted) {
    BeClient();
    const auto animator = boss->baseCharacter()->animator();
    // Lets time pass, sends the same pose and state again, and tells whether attack has started
    // over: its share played must then be smaller than before the message.
    const auto restartsAfter = [&](float seconds) {
        Testing::StepSeconds(seconds);
        const float played = animator->Current().share;
        Receive(Of(boss).DamageMosPosAndAnim(),
                "02 00" + Zero + Zero + Three + Zero + Zero + One + "01 01 00000000" + Zero);
        // Lets the animator take up the state without moving time on.
        animator->Update(0);
        return animator->Current().Is("attack") && animator->Current().share < played;
    };

    EXPECT_TRUE(restartsAfter(0.1f));
    // A repeat 0.1 s after the start leaves the state running; one that comes 0.4 s later starts
    // it again.
    EXPECT_FALSE(restartsAfter(0.1f));
    EXPECT_TRUE(restartsAfter(0.4f));
}

TEST_F(DamageStatusTest, AMonsterGlidesToNearPosesAndJumpsToFarOnes) {
    BeClient();
    auto& record = Of(boss).DamageMosPosAndAnim();
    const auto placeAfter = [&](const std::string& x) {
        Receive(record, "01 00" + x + Zero + Zero + Zero + Zero + One);
        record.SlerpMove();
        return boss->Object()->Position().x;
    };

    EXPECT_EQ(placeAfter(Zero), 0);
    // One frame closes a share of 15 * Delta of the 1 m gap. The next pose is too far off for
    // that, so the boss lands on 3 exactly.
    EXPECT_FLOAT_EQ(placeAfter(One), 15 * Time::Delta());
    EXPECT_EQ(placeAfter(Three), 3);
}

TEST_F(DamageStatusTest, EachCastIsReplayedOnceWhileItIsFresh) {
    BeClient();
    const auto replays = [&](const std::string& body) {
        // Removes the buff of the last replay, so that finding it afterwards proves a new one.
        boss->DamageCom()->RemoveStateSkillEffect(Shout, /*isFloating=*/false);
        Receive(Of(boss).DamageCastSkill(), body);
        return boss->DamageCom()->HasBuff(Shout);
    };

    EXPECT_TRUE(replays("01" + CastEntry("FEFF"))) << "the first order is taken as it comes";
    // FDFF is 65533 and FEFF is 65534; neither is later than the 65534 already taken.
    EXPECT_FALSE(replays("02" + CastEntry("FDFF") + CastEntry("FEFF")));
    // 65534 is skipped as known, while 0 counts as later because orders have 16 bits.
    EXPECT_TRUE(replays("02" + CastEntry("FEFF") + CastEntry("0000"))) << "orders wrap around";
    EXPECT_FALSE(replays("01" + CastEntry("0000")));

    GameMode::GameTime = 2.5f;
    // Order 1 would be new, but its end time of 2 lies before the battle time of 2.5.
    EXPECT_FALSE(replays("01" + CastEntry("0100", /*endTime=*/Two)));
}

TEST_F(DamageStatusTest, QueuedEventsExpireAndNeverOutgrowABody) {
    BeServer();
    auto& record = Of(boss).GetStatusAI();
    for (int state = 0; state < 300; ++state) record.Update(state, 0, {}, Rotation::Identity);
    // Orders run from 1 to 300 and the newest 254 are kept, so the first one sent is 300 - 254 + 1
    // = 47, or 0x2F.
    EXPECT_TRUE(BodyOf(record).starts_with(Hex("FE 2F00"))) << "254, from the 47th";

    GameMode::GameTime = EventLifeSeconds + 0.1f;
    // Writing drops expired events by itself, without a new one being queued, and leaves a count
    // of 0.
    EXPECT_EQ(BodyOf(record), "00");
}

TEST_F(DamageStatusTest, SpecialStatesApplyWhicheverCameFirst) {
    BeClient();
    auto& record = Of(Girl()).DamageSpecialState();
    const std::string forThreeSeconds = "01" + Three + "00000000 0000";
    GameMode::GameTime = 1;
    // State 5 comes with order 2 before state 8 with order 1. Both must apply, so a later order of
    // one state may not hold back another.
    Receive(record, "02  0200 05" + forThreeSeconds + "0100 08" + forThreeSeconds);
    // The end time of 3 less the battle time of 1.
    EXPECT_EQ(Girl()->DamageCom()->GetSpecialState(emSpecialState::Blind).RestFrame, 2);
    EXPECT_TRUE(Girl()->HasSpecialState(emSpecialState::Slow));

    // A state that has ended is sent without end time, skill and launcher.
    Receive(record, "01  0300 08 00");
    EXPECT_FALSE(Girl()->HasSpecialState(emSpecialState::Slow));

    Testing::ExpectError("failed to reader Special State.");
    // 0D is 13, one past the last index of the 13 states.
    Receive(record, "01  0400 0D 00");
}

TEST_F(DamageStatusTest, TheGaugeBreaksAndRecoversWithItsFlag) {
    BeClient();
    const Game::BreakState& gauge = *boss->DamageCom()->breakState;
    std::vector<std::pair<float, bool>> seen;
    // At the moment of the break the gauge shows 0 whatever value came along; later values are
    // shown as received, and the pause ends with the flag.
    for (const std::string& body : {Three + "00", Two + "01", One + "01", Two + "00"}) {
        Receive(Of(boss).GetStatusBreak(), body);
        seen.emplace_back(gauge.currBreak, gauge.isBreakPause);
    }
    EXPECT_THAT(seen, ElementsAre(std::pair(3, false), std::pair(0, true), std::pair(1, true), std::pair(2, false)));
}

TEST_F(DamageStatusTest, AGirlIsSteeredToTheServersPosition) {
    BeClient();
    const auto girl = Girl();
    DamageOnline driver(*girl->DamageCom());
    // Puts her back at the origin, so that the server's position is also her distance. The frames
    // only set her direction and speed; they do not walk her.
    const auto drive = [&](Vec3 serverPosition, Vec3 serverDir, int frames = 1) {
        girl->Object()->SetPosition({});
        Of(girl).GetStatusPosition().hasSync = true;
        Of(girl).GetStatusPosition().position = serverPosition;
        Of(girl).GetStatusMoveDir().dir = serverDir;
        for (int i = 0; i < frames; ++i) driver.OnUpdate();
    };
    // Keeps the server from counting as silent until the time is moved on below.
    Player().LastRecvMsgTime = GameMode::GameTime;

    // 0.3 m is within the arrival distance of 0.35 m, 0.4 m is not.
    drive({0.3f, 0, 0}, {});
    EXPECT_FALSE(girl->isServerMove);
    drive({0.4f, 0, 0}, {});
    EXPECT_TRUE(girl->isServerMove);

    drive({1, 0, 0}, Vec3::Right);
    EXPECT_EQ(girl->teamAdditionSpeed, 0.9f) << "a new direction";
    drive({1, 0, 0}, Vec3::Right, /*frames=*/10);
    // The point aimed at is 1 m ahead of the server's position, hence 2 m away.
    EXPECT_EQ(girl->teamAdditionSpeed, 2 * 0.25f + 0.75f);
    drive({1, 0, 0}, Vec3::Right, /*frames=*/14);
    // 2 * 0.75 + 0.25 would be 1.75, so this is the upper limit.
    EXPECT_EQ(girl->teamAdditionSpeed, 1.5f) << "steady for 1.2 s";

    // With 0.05 s a frame this makes 3.75 s, still within the limit. The next ten frames bring it
    // to 4.25 s, as the timer runs on between the calls.
    drive({5, 0, 0}, {}, /*frames=*/75);
    EXPECT_EQ(PlaceOf(girl), Vec3());
    drive({5, 0, 0}, {}, /*frames=*/10);
    EXPECT_EQ(PlaceOf(girl).x, 5) << "too far off for over 4 s";

    // Just over the 0.35 s of silence that are allowed.
    GameMode::GameTime += 0.4f;
    drive({1, 0, 0}, Vec3::Right);
    EXPECT_EQ(girl->teamAdditionSpeed, 0.75f) << "the server is silent, so she follows the joystick";

    Game::Fight::Ins->LocalPlayerIndex = 2;
    // She now belongs to another squad, for which height is ignored: 2.9 m on the ground is
    // tolerated despite the 9 m above, 3.1 m is not.
    drive({2.9f, 9, 0}, {});
    EXPECT_EQ(PlaceOf(girl), Vec3());
    drive({3.1f, 0, 0}, {});
    EXPECT_EQ(PlaceOf(girl).x, 3.1f) << "another squad's girl is placed at once";
}
} // namespace
