/*
 * Plays both ends of a player's input records in one process and checks the bytes between them. As
 * the client, a test updates a record and compares its body with hex text; as the server, it feeds
 * such text to the same record and looks at the player, the squad and the cast results. The order
 * of calls matters, because a record keeps its counters, pending entries and last step from one
 * call to the next.
 */
#include "game/config/records/Skills.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/status/LocalCallServer.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "testing/RecordTest.h"

using namespace Engine;
using namespace Online;
using testing::ElementsAre;
using testing::FloatEq;
using testing::IsEmpty;
using testing::SizeIs;

namespace {
// 1005 is 0x3ED, so it stands in the bodies as ED030000, lowest byte first.
constexpr int Throw = 1005; // Mira's skill
const std::string NotANumber = "0000C07F";

class LocalStatusTest : public Testing::RecordTest {
  protected:
    LocalStatusTest() {
        StartBattle();
        Testing::StepSeconds(0.2);
        WatchCasts(Girl());
    }

    static LocalStatus& Input() { return *Player().localStatus; }

    static const auto& Results() { return Player().playerStatus->PlayerServerCastSkillResult().Results; }

    // Mira throws forwards, asking for level 99 and a range of 64.
    static std::string ThrowEntry(const std::string& counter, const std::string& directionX = Zero) {
        // Nine values of four bytes, in the order in which ReadCast takes them: aim, skill, level,
        // range, move direction, girl and counter. That makes the 36 bytes that Read counts for an
        // entry.
        return directionX + One + "ED030000 63000000 00008042" + Zero + One + "00000000" + counter;
    }
};

TEST_F(LocalStatusTest, BodiesAreAsPeersExpectThem) {
    BeClient();
    Input().LocalMoveDir().Update({1, 0, 0});
    Input().LocalAttackDir().Update({0, 0, 1}, /*attacking=*/true);
    Input().LocalAutoController().Update(true);
    Input().LocalAutoSkill().Update(5);
    Input().LocalStillAutoAttackAim().Update(true);
    Input().LocalBaseInfo().UpdateGraphics(2);
    Input().LocalBaseInfo().UpdateBattleGroup(4001);
    Input().LocalBaseInfo().UpdateSystemHardware("PC");
    Input().LocalLookOther().Update(3);
    Input().localStatusSkipCG().Update(12);
    Input().LocalMovePos().Update({1, 2, 3});
    Input().localStatusSendEmotion().Update(258);

    // The numbers are LocalStatusType values and index the records. Type 7 holds no casts here, so
    // its body is just a count of zero. In type 6, 4001 is 0xFA1, and the text follows its length
    // byte.
    const std::pair<int, std::string> bodies[] = {
        {1, One + Zero + Zero},
        {2, Zero + Zero + One + "01"},
        {3, "01"},
        {4, "05000000"},
        {5, "01"},
        {6, "02000000 A10F0000 02 5043"},
        {7, "00"},
        {8, "03"},
        {10, "0C000000 01"},
        {11, One + Two + Three},
        {12, "0201"},
    };
    for (const auto& [type, body] : bodies) EXPECT_EQ(BodyOf(*Input().Records()[type]), Hex(body)) << "type " << type;
    EXPECT_FALSE(Player().team->outControMove) << "the server carries it out, not the client";

    BeServer();
    for (const auto& [type, body] : bodies) Receive(*Input().Records()[type], body);
    EXPECT_TRUE(Player().team->outControMove && Player().team->outControFire && Player().team->bAutoController);
    EXPECT_EQ(Player().AutoSkill(), 5);
    EXPECT_EQ(Player().SystemHardware(), "PC");
    EXPECT_EQ(Player().playerStatus->PlayerLook().whoId, 0) << "there is no player 3";
    EXPECT_EQ(Player().playerStatus->PlayerServerEmotion().Version, 0) << "there is no emotion 258";
}

TEST_F(LocalStatusTest, TheServerRefusesValuesThatNoClientSends) {
    BeServer();
    Receive(Input().LocalMoveDir(), NotANumber + Zero + One);
    // The first float is finite, about 1.7e38, but its square overflows to infinity, so looking
    // for NaN alone would not catch it.
    Receive(Input().LocalAttackDir(), "0000007F" + Zero + One + "01");
    Receive(Input().LocalMovePos(), NotANumber + Zero + Zero);
    // The graphics value is the largest int and ends as 15; the battle group is -2 and ends as 0.
    // The text announces 0x64 = 100 bytes: "a", a line feed, a comma, "b" and 96 times "w". Both
    // odd characters become underscores, and 64 characters remain.
    Receive(Input().LocalBaseInfo(), "FFFFFF7F FEFFFFFF 64 610A2C62" + std::string(2 * 96, '7'));

    EXPECT_EQ(Player().serverMoveDir, Vec3());
    EXPECT_EQ(Input().LocalAttackDir().dir, Vec3());
    EXPECT_EQ(Input().LocalMovePos().pos, Vec3());
    EXPECT_EQ(Player().GraphicsSetting(), 15);
    EXPECT_EQ(Player().BattleGroupId(), 0);
    EXPECT_EQ(Player().SystemHardware(), "a__b" + std::string(60, 'w'));

    Receive(Input().LocalMoveDir(), Zero + Three + Two);
    EXPECT_EQ(Player().serverMoveDir, Vec3::Forward) << "neither upwards nor faster";
}

TEST_F(LocalStatusTest, AClientPredictsACastAndRepeatsItUntilItIsAcknowledged) {
    BeClient();
    auto& record = Input().LocalCastSkill();
    record.Update(/*dir=*/{}, Throw, /*level=*/1, /*range=*/2, /*moveDir=*/{}, /*girlIdx=*/0);
    // The first cast has shut the gate, so this one must leave no entry; the range of 2 in the
    // expected bytes shows which cast was kept.
    record.Update(/*dir=*/{}, Throw, /*level=*/1, /*range=*/3, /*moveDir=*/{}, /*girlIdx=*/0);
    EXPECT_EQ(Girl()->tacticsSkillId, Throw);
    EXPECT_FALSE(Girl()->member->main_sync);

    const std::string entry = Zero + Zero + "ED030000 01000000" + Two + Zero + Zero + "00000000 01000000";
    EXPECT_EQ(BodyOf(record, record.Version - 1), Hex("01" + entry));
    // Acknowledging the newest version makes WriteSince drop the entry, so the check for an empty
    // list has to come after this one.
    EXPECT_EQ(BodyOf(record, record.Version), "00");
    EXPECT_THAT(record.skillList, IsEmpty());
}

TEST_F(LocalStatusTest, TheServerExecutesEachCastOnceByItsOwnValues) {
    BeServer();
    auto& record = Input().LocalCastSkill();
    const auto receiveInNextStep = [&](const std::string& body) {
        // Admit executes one request per girl in a step, so each body needs a new step to get an
        // answer of its own.
        Testing::StepSeconds(2 * Time::StepLength());
        Receive(record, body);
    };
    receiveInNextStep("01" + ThrowEntry("01000000", /*directionX=*/NotANumber));
    receiveInNextStep("01" + ThrowEntry("02000000", /*directionX=*/Three));
    // Counter 2 is a repeat and is skipped. Counter 3 is executed and refused. Counter 4 falls in
    // the same step, so it only moves the girl's counter to 4.
    receiveInNextStep("03" + ThrowEntry("02000000") + ThrowEntry("03000000") + ThrowEntry("04000000"));

    EXPECT_THAT(casts, ElementsAre(Throw));
    ASSERT_THAT(Results(), SizeIs(3)) << "a girl gets one answer in a step";
    EXPECT_FALSE(Results()[0].IsSuccess);
    EXPECT_EQ(Results()[0].dir, Vec2());
    EXPECT_TRUE(Results()[1].IsSuccess);
    EXPECT_EQ(Results()[1].level, 1);
    EXPECT_FLOAT_EQ(Results()[1].dir.Length(), 1);
    EXPECT_EQ(Results()[1].range, Girl()->fightingData->tacticalSkill1->aimCfg->Radius());
    EXPECT_FALSE(Results()[2].IsSuccess) << "it is cooling down";
    EXPECT_EQ(Girl()->member->main_syncVersion(), 4);

    // Resetting forgets the last counter and step, so counter 1 is new again and gets an answer
    // without a step in between.
    Input().Reset();
    Receive(record, "01" + ThrowEntry("01000000"));
    EXPECT_THAT(Results(), SizeIs(4)) << "a restarted client counts afresh";
}

TEST_F(LocalStatusTest, TheServerReportsEachDashAndRefusesOneWithoutACharge) {
    constexpr int Dash = Game::TeamFighting::MoveSkillId;
    BeServer();

    // The client asks for level 99, and in the name of the third girl, who takes no part and keeps her charges.
    Girl(2)->isEndGame = true;
    std::vector<bool> dashes;
    for (int counter = 1; counter <= 3; ++counter) {
        // The counter is pasted in as one digit, so this pattern holds only up to 9.
        Receive(Input().LocalCastSkill(),
                Text::Format("01 {0} {1} 644E0000 63000000 {1} {0} {1} 02000000 0{2}000000", Zero, One, counter));
        dashes.push_back(Results().back().IsSuccess);
        // A dash that happens is reported with the squad's own level; a refused one keeps the 99
        // that was asked for.
        EXPECT_EQ(Results().back().level, dashes.back() ? 1 : 99);
        Testing::StepSeconds(0.8);

        const auto& coolDowns = Player().playerStatus->PlayerCD().DicInfo;
        // The third dash is refused, yet its counter must be reported too, or the client's gate
        // would stay shut.
        EXPECT_EQ(std::ranges::find(coolDowns, Dash, &PlayerStatusCD::CDInfo::skillId)->syncVersion, counter);
    }
    EXPECT_THAT(dashes, ElementsAre(true, true, false));
}

TEST_F(LocalStatusTest, ACallReachesEveryHandlerOfItsKind) {
    auto& record = Input().CreateRecord<LocalCallServer>();
    std::vector<std::vector<float>> calls;
    for (int i = 0; i < 2; ++i)
        LocalCallServer::ServerRegisterCmd(MsgType::ChickenReplaceWeapon,
                                           [&](const MsgData& call) { calls.push_back(call.param); });

    BeClient();
    record.CallServer(MsgType::Test, {1});
    EXPECT_EQ(record.Version, 0) << "it was not announced";
    record.ClientRegisterCmd(MsgType::ChickenReplaceWeapon);
    record.CallServer(MsgType::ChickenReplaceWeapon, {1.234f, 5, 6, 7, 8});
    // Values travel as whole hundredths: 1.234 becomes 123, or 0x7B, and comes back as 1.23.
    const std::string values = "7B000000 F4010000 58020000 BC020000 20030000";
    EXPECT_EQ(BodyOf(record), Hex("02000000 05000000" + values));

    BeServer();
    // Announces 2147483647 values but brings none, and must not reach the handlers.
    Receive(record, "02000000 FFFFFF7F");
    Receive(record, "02000000 05000000" + values);
    // The handlers hold a reference to the local list of calls, so they are removed before it
    // goes; the same body then adds nothing.
    LocalCallServer::OnDestroy();
    Receive(record, "02000000 05000000" + values);
    const auto exchange = ElementsAre(FloatEq(1.23f), FloatEq(5), FloatEq(6), FloatEq(7), FloatEq(8));
    EXPECT_THAT(calls, ElementsAre(exchange, exchange));
}
} // namespace
