/*
 * Runs both ends of the status commands in one process and compares the bytes they exchange as hex
 * text. Records are changed through their own methods, Sync returns the bodies that would go out,
 * and Process hands a body to the receiving code with Player() as its sender. A room that notes
 * commands instead of sending them replaces the fight's own. Stamping and receiving depend on the
 * role, so a test picks it with BeServer or BeClient first.
 */
#include "game/online/bigmap/PlayerStatusRegion.h"
#include "game/online/commands/Command.h"
#include "game/online/room/ClientRoom.h"
#include "game/online/status/GlobalStatus.h"
#include "game/online/status/LocalCallServer.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/status/StatusSync.h"
#include "game/online/units/DamageStatus.h"
#include "testing/Memory.h"
#include "testing/RecordTest.h"
#include <random>

using namespace Engine;
using namespace Online;
using Game::Fight;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {
// Keeps the bodies of the commands that would be sent.
struct RecordingRoom : ClientRoom {
    RecordingRoom() : ClientRoom(/*isLocal=*/true) {}

    // Cuts the one byte that precedes a body here, where SendToPlayer cuts two, so that expected
    // texts begin with the body.
    void SendMsg(ByteSpan command) override { sent.push_back(Text::Hex(command.subspan(1))); }

    void SendToPlayer(ByteSpan command, RoomPlayer&) override {
        if (records) sent.push_back(Text::Hex(command.subspan(2)));
    }

    std::vector<std::string> sent;
    bool records = true;
};

class StatusSyncTest : public Testing::RecordTest {
  protected:
    StatusSyncTest() {
        StartBattle({.girls = 1});
        Girl()->DamageCom()->damageStatus->Reset();

        // Copies the state of the running fight before the room is replaced; after the next line
        // the source would be the recording room itself.
        static_cast<BaseRoom&>(*room) = *Fight::Ins->room;
        Fight::Ins->room = room;
        // The server drops both the input and the acknowledgements of a player who is still
        // loading.
        Player().LoadingEnd = true;
        BeServer();
    }

    static DamageStatus& Unit() { return *Girl()->DamageCom()->damageStatus; }

    std::vector<std::string> Sync(StatusType type, std::uint32_t acknowledged, StatusEntity& entity,
                                  RoomPlayer& receiver = Player()) {
        MessageSyncStatus::Sync(receiver, type, acknowledged, entity);
        return std::exchange(room->sent, {});
    }

    static bool Process(const std::string& body, MessageRegister::ProcessCall handler = &MessageSyncStatus::Process) {
        const Bytes bytes = Text::FromHex(Hex(body));
        MemReader reader(bytes);
        return handler(Player(), reader);
    }

    const std::shared_ptr<RecordingRoom> room = std::make_shared<RecordingRoom>();
};

TEST_F(StatusSyncTest, SendsWhatIsNewerThanTheAcknowledgement) {
    Unit().GetStatusHp().Update(7);
    Unit().GetStatusMoveDir().Update({1, 0, 0});
    // The record keeps just its newest state: 480 replaces 7, and its version goes from 1 to 3.
    // The full body is then 6 + 19 + 11 = 36 bytes, hex 24.
    Unit().GetStatusHp().Update(480);
    const std::string moveDir = "1300 01 02000000" + One + Zero + Zero;
    const std::string hitPoints = "0B00 05 03000000 E0010000";

    EXPECT_THAT(Sync(StatusType::Damage, 0, Unit()), ElementsAre(Hex("2400 00 0100 02" + moveDir + hitPoints)));
    EXPECT_THAT(Sync(StatusType::Damage, 2, Unit()), ElementsAre(Hex("1100 00 0100 01" + hitPoints)));
    EXPECT_THAT(Sync(StatusType::Damage, 3, Unit()), IsEmpty());

    // Asks again from version 2, for which this step has encoded bytes already. The entity's
    // version, now 4 instead of 3, keeps them from being reused.
    Unit().GetStatusHp().Update(1);
    EXPECT_THAT(Sync(StatusType::Damage, 2, Unit()), ElementsAre(Hex("1100 00 0100 01 0B00 05 04000000 01000000")))
        << "a change between two receivers of one step";
}

TEST_F(StatusSyncTest, OnlyItsOwnerGetsTheRegionRecord) {
    const auto other = RoomPlayer::Create();
    PlayerStatus& status = *Player().playerStatus;
    status.playerStatusRegion().UpdateVersion();

    // The order matters: when the other player asks again, the owner's bytes are cached for the
    // same step and version, so mixing up the two kinds of receiver would show in the last line.
    EXPECT_THAT(Sync(StatusType::PlayerServer, 0, status, *other), IsEmpty());
    EXPECT_THAT(Sync(StatusType::PlayerServer, 0, status), SizeIs(1));
    EXPECT_THAT(Sync(StatusType::PlayerServer, 0, status, *other), IsEmpty());
}

TEST_F(StatusSyncTest, AClientSkipsOldAndUnknownRecordsAndAcknowledgesTheNewest) {
    BeClient();
    EXPECT_TRUE(Process("1100 00 0100 01  0B00 05 05000000 E0010000"));
    // Version 4 is older than the 5 just applied, type 0B is unknown and passed over by its size,
    // and type 06 still sets the offset to hex 25 = 37. The whole body counts as received, up to
    // version 7.
    EXPECT_TRUE(
        Process("2600 00 0100 03  0B00 05 04000000 07000000  0A00 0B 06000000 AABBCC  0B00 06 07000000 25000000"));
    EXPECT_EQ(Girl()->CurrHitPoint(), 480);
    EXPECT_EQ(Girl()->DamageCom()->random.offset, 37);

    EXPECT_TRUE(Process("1100 00 6300 01  0B00 05 09000000 01000000")) << "no such unit";
    EXPECT_TRUE(Process("1100 09 0100 01  0B00 05 09000000 01000000")) << "no such kind";
    Testing::AllowError("sync status error");
    // It claims 12 bytes where 11 remain. Process returns before it raises a version, so the
    // acknowledgement below stays at 7 instead of 9.
    EXPECT_FALSE(Process("1100 00 0100 01  0C00 05 09000000 01000000")) << "the record is longer than the body";

    MessageVersion::SendToServer(room->statusVersion);
    EXPECT_THAT(room->sent, ElementsAre(Hex("01 01000000 07000000")));
}

TEST_F(StatusSyncTest, ManyAcknowledgementsGoInParts) {
    BeClient();
    for (int index = 1; index <= 255; ++index) room->statusVersion.GetOrAdd(index) = 1;

    MessageVersion::SendToServer(room->statusVersion);
    EXPECT_THAT(room->sent, ElementsAre(SizeIs(2 * (1 + 254 * 8)), SizeIs(2 * (1 + 8))));
}

TEST_F(StatusSyncTest, TheServerTakesOnlyTheSendersInputAndTrueAcknowledgements) {
    const std::string aims = "01 0800 05 03000000 01";
    const auto& acknowledged = Player().playerStatus->PlayerClientVersion().version;
    // Refused in turn for another player's index, for a kind that clients may not write, and for a
    // sender who is loading. Process returns true for these, so only the state shows the refusal.
    Process("0E00 01 0200" + aims);
    Process("0E00 02 0100" + aims);
    Player().LoadingEnd = false;
    Process("0E00 01 0100" + aims);
    EXPECT_FALSE(Player().playerStatus->PlayerStillAutoAttackAim().open);
    EXPECT_EQ(acknowledged, 0);

    Player().LoadingEnd = true;
    Process("0E00 01 0100" + aims);
    EXPECT_TRUE(Player().playerStatus->PlayerStillAutoAttackAim().open);
    EXPECT_EQ(acknowledged, 3);

    EXPECT_FALSE(Process("1600 01 0100 02  0800 05 04000000 01  0800 05 05000000 00")) << "one type twice";
    EXPECT_TRUE(Player().playerStatus->PlayerStillAutoAttackAim().open);

    Unit().GetStatusHp().Update(1);
    Unit().GetStatusHp().Update(2);
    // Of the three versions for unit 1, 2 is taken, 1 is older and 3 isn't reached yet. No unit
    // has the index hex 63.
    Process("05 01000000 02000000  01000000 01000000  01000000 03000000  63000000 01000000  FFFFFFFF 00000000",
            &MessageVersion::Process);
    EXPECT_EQ(Player().GetStatusVersion(StatusType::Damage, 1), 2);
    EXPECT_EQ(Player().GetStatusVersion(StatusType::Damage, 0x63), 0);
}

TEST_F(StatusSyncTest, ALongLogGoesInBatchesAndWithoutRemovedUnits) {
    GlobalStatus log;
    log.StartFight();
    log.SpawnEnemy(/*stateIdx=*/3, /*spawnIdx=*/1, /*dmgIdx=*/10001);
    log.SummonEnemy(/*skillid=*/9, /*level=*/2, /*launcherIdx=*/1, /*targetIdx=*/0, /*point=*/{}, /*summonIdx=*/10002);
    log.OnEnemyDeath(/*isKillSelf=*/false, /*death=*/10001, /*killerId=*/1, /*skillId=*/5);
    log.MatineeSkip(4);
    const std::string start = "0800 01 01000000 01";
    const std::string spawn = "1100 02 02000000 03000000 01000000 1127";
    const std::string summon = "2100 03 03000000 09000000 02000000 0100 0000 1227" + Zero + Zero + Zero;
    const std::string rest = "1000 04 04000000 00 1127 0100 05000000  0B00 05 05000000 04000000";
    EXPECT_THAT(Sync(StatusType::Global, 0, log), ElementsAre(Hex("5B00 04 0000 05" + start + spawn + summon + rest)));

    log.RemoveEnemy(10001);
    log.RemoveEnemy(10002);
    EXPECT_THAT(Sync(StatusType::Global, 0, log), ElementsAre(Hex("2900 04 0000 03" + start + rest)));

    // These events get versions 6 to 305. The first body stops after 255 of them, at version 260,
    // and the next carries the remaining 45.
    for (int i = 0; i < 300; ++i) log.MatineeSkip(i);
    EXPECT_THAT(Sync(StatusType::Global, 5, log), ElementsAre(SizeIs(2 * (6 + 255 * 11))));
    EXPECT_THAT(Sync(StatusType::Global, 260, log), ElementsAre(SizeIs(2 * (6 + 45 * 11))));
}

TEST_F(StatusSyncTest, EachEventOfTheLogIsAppliedOnceInAnyOrder) {
    App::SetServer(false);
    FightConfig::_isOnline = false;
    const auto slime = SpawnDummy(Slime, {0, 0, 9});
    const std::string death = "1600 04 0000 01  1000 04 02000000 00" + IndexOf(slime) + "0100 00000000";
    const std::string start = "0E00 04 0000 01  0800 01 01000000 01";
    int starts = 0;

    BeClient();
    // The death with version 2 comes before the start with version 1, so a check against the
    // entity's newest version alone would lose the start. The second round repeats both.
    for (const std::string& body : {death, start, death, start}) {
        Fight::Ins->fightStartCall = [&](int) { ++starts; };
        EXPECT_TRUE(Process(body));
    }
    EXPECT_EQ(starts, 1);
    EXPECT_TRUE(slime->IsDead());
    EXPECT_EQ(room->globalStatus->Version, 2);
}

// A body has one call only, so this also shows that a cut-off record loses nothing.
TEST_F(StatusSyncTest, InputSurvivesLossDuplicationAndReordering) {
    constexpr int Calls = 40;
    const auto onServer = Player().localStatus;
    LocalStatus onClient(Player().weak_from_this());
    onServer->CreateRecord<LocalCallServer>();
    auto& calls = onClient.CreateRecord<LocalCallServer>();
    calls.ClientRegisterCmd(MsgType::Test);

    std::vector<int> received;
    // Sent as 3.7, a call counts as 3 only if its fraction is dropped on the way; an intact 3.7
    // would round to 4 here.
    LocalCallServer::ServerRegisterCmd(MsgType::Test,
                                       [&](const MsgData& call) { received.push_back(int(call.param[0] + 0.5f)); });

    std::mt19937 chance(1);
    std::vector<std::string> inFlight;
    std::uint32_t acknowledged = 0;
    for (int step = 0; step < 1000; ++step) {
        BeClient();
        if (step < Calls) {
            calls.CallServer(MsgType::Test, {float(step) + 0.7f});
            onClient.LocalAutoSkill().Update(step);
        }
        // Each body is lost, sent once or sent twice. After a loss, the next step encodes again
        // whatever is newer than the acknowledgement.
        for (const std::string& body : Sync(StatusType::PlayerLocal, acknowledged, onClient))
            inFlight.insert(inFlight.end(), /*copies=*/chance() % 3, body);

        BeServer();
        std::ranges::shuffle(inFlight, chance);
        // Delivers in shuffled order and leaves up to three bodies in flight, which may arrive
        // steps later, after newer ones.
        for (; inFlight.size() > chance() % 4; inFlight.pop_back()) Process(inFlight.back());
        if (chance() % 2) acknowledged = Player().playerStatus->PlayerClientVersion().version;
    }

    EXPECT_THAT(received,
                testing::ElementsAreArray(std::views::iota(0, Calls).begin(), std::views::iota(0, Calls).end()));
    EXPECT_EQ(Player().AutoSkill(), Calls - 1);
    EXPECT_EQ(acknowledged, onClient.Version);
}

TEST_F(StatusSyncTest, ASteadyStepAllocatesNothing) {
    room->records = false;
    const auto allocationsOfStep = [&](int step) {
        Time::BeginFrame(0.05);
        const std::size_t before = Testing::Allocations();
        Game::GameMode::GameTime += 1;
        Unit().GetStatusPosition().Update({float(step), 0, 0});
        Unit().DamageMosPosAndAnim().UpdatePos({float(step), 0, 0}, Vec3::Forward);
        Unit().GetStatusAI().Update(step, 0, {}, Rotation::Identity);
        Player().playerStatus->PlayerCD().Update(/*skillId=*/1005, float(step), 0, 0, 0);
        MessageSyncStatus::SyncRoomTo(Player());
        return Testing::Allocations() - before;
    };

    // The first ten rounds may still allocate while lists and buffers grow to their lasting size.
    for (int step = 0; step < 10; ++step) allocationsOfStep(step);
    for (int step = 10; step < 300; ++step) ASSERT_EQ(allocationsOfStep(step), 0);
}
} // namespace
