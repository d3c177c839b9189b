/*
 * Compares the bytes that the room's records write with hand-written hex, and checks what reading
 * such bytes does to a running fight. A typical test changes a record as the server, compares its
 * body, then reads another body as a client. Bodies go straight to the record, without the version
 * check of StatusEntity::Dispatch. Changes that need a version must come before the first Read,
 * which switches the process to the client's role for the rest of the test.
 */
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "testing/fight/PartyTest.h"

using namespace Engine;
using namespace Online;
using Game::Fight, Game::GameMode;

namespace {
// Sets up a room of two players, in which Ann is player 2.
class RoomRecords : public Testing::PartyTest {
  protected:
    RoomRecords() {
        StartParty({.girls = 1, .seconds = 100});
        AddPlayer("Ann", {5, 0, 0}, /*girls=*/1);
        Room().killData->Init(Room());
        Room().occupyData->Init(Room());
        // Only the server stamps these records, so in another role the versions that the tests
        // expect would stay 0.
        PlayServer();
    }

    static BaseRoom& Room() { return *Fight::Ins->room; }

    static RoomStatus& Records() { return *Room().roomStatus; }

    // Acknowledging 0 asks for everything, as the first change gets version 1.
    static std::string Written(Status& record, std::uint32_t acknowledged = 0) {
        MemWrite write;
        record.WriteSince(acknowledged, write);
        return Text::Hex(write.GetBuffer());
    }

    // Applies a body as a client does.
    static void Read(Status& record, std::string_view body) {
        PlayClient();
        const Bytes bytes = Text::FromHex(Hex(body));
        MemReader reader(bytes);
        record.Read(reader);
    }
};

TEST_F(RoomRecords, TheClockCarriesTheServersBattleTime) {
    RoomStatusLeftTime& clock = Records().RoomLeftTime();
    clock.TryUpdate(59);
    // The same value again is no change, so the version stays at 1.
    clock.TryUpdate(59);
    EXPECT_EQ(clock.Version, 1);
    GameMode::GameTime = 2;
    // The battle time comes first, as a float: 00000040 is 2. Then 3B is 59 seconds left.
    EXPECT_EQ(Written(clock), Hex("00000040 3B000000"));

    Read(clock, "00008040 0A000000");
    EXPECT_EQ(GameMode::GameTime, 4);
    EXPECT_EQ(GameMode::instance->GameleftTime(), 10);
}

TEST_F(RoomRecords, TheStageHasBothCircles) {
    // In order: the stage, its time 1, the centre (2, 0, -2), the range 4, the target centre (0,
    // 0, 1), its range 0.5 and the remaining time -1.
    const std::string body = "03 0000803F 00000040 00000000 000000C0 00008040 00000000 00000000 0000803F 0000003F "
                             "000080BF";
    RoomStatusStage& stage = Records().RoomStage();
    stage.Update(EStageType::BattleGroundChange, 1, {2, 0, -2}, 4, {0, 0, 1}, 0.5f, -1);
    EXPECT_EQ(Written(stage), Hex(body));

    // Only the stage byte differs. Writing the record again shows that every field has survived
    // the reading.
    Read(stage, "00" + body.substr(2));
    EXPECT_EQ(Written(stage), Hex("00" + body.substr(2)));
}

TEST_F(RoomRecords, TheEndCarriesScoresAndTagsAndEndsOnlyWithAReason) {
    Player(1).AddTags(300, 5);
    Player(2).UpdateScore(256, ScoreType::Level);
    Records().RoomGameEnd().TryUpdate(1);
    // The reason is followed by all scores, 5 and 256, and only then by four tag bytes for each
    // player. Tag 300 keeps just its low byte: 300 - 256 = 44, or 2C.
    EXPECT_EQ(Written(Records().RoomGameEnd()), Hex("01000000 05000000 00010000 2C000000 00000000"));

    // The reason is -1 here, so scores and tags are applied but the level goes on.
    Read(Records().RoomGameEnd(), "FFFFFFFF 07000000 08000000 01020304 05000000");
    EXPECT_EQ(Player(2).Score(), 8);
    EXPECT_THAT(Player(1).showTags, testing::ElementsAre(1, 2, 3, 4));
    EXPECT_FALSE(GameMode::IsEnd());

    Read(Records().RoomGameEnd(), "01000000 07000000 08000000 00000000 00000000");
    EXPECT_TRUE(GameMode::instance->Successed());
}

TEST_F(RoomRecords, QueuesHoldWhatTheReceiverLacks) {
    RoomStatusAI& states = Records().RoomAI();
    // The second 3 repeats the last state queued and is dropped. 65539 is 0x10003, which would
    // equal 3 if only its low two bytes counted.
    for (const int id : {3, 3, 65539}) states.Update(id);
    EXPECT_EQ(Written(states), Hex("02 03000000 03000100"));
    EXPECT_EQ(Written(states, /*acknowledged=*/1), Hex("01 03000100"));
    // With the two already queued this makes 255 entries, one more than MaxQueuedEvents.
    for (int id = 0; id < 253; ++id) states.Update(id);
    EXPECT_EQ(states.stateIds.front().stateId, 65539) << "the 255th has pushed the first one out";

    auto& feed = Records().RoomStatusMsg();
    // Six kills against a limit of four leave the streaks 3 to 6.
    for (std::uint8_t streak = 1; streak <= 6; ++streak) feed.Send(1, streak, 2, 7, 8);
    EXPECT_EQ(Written(feed), Hex("04 0103020708 0104020708 0105020708 0106020708"));

    // Replaces the call into the UI with one that joins its arguments, so that the test can read
    // them.
    RunLua("UI.Call = function(...) shown = table.concat({...}, ' ') end");
    Read(feed, "01 0103020708");
    EXPECT_EQ(Eval("shown"), "UI_KillInfo OnKill 1 3 2 7 8");
}

TEST_F(RoomRecords, DestructiblesAreKnownByTheirPlace) {
    // x lies above z, both in centimetres: 150 * 65536 + 225 = 9830625. The height of 9 has no
    // influence.
    EXPECT_EQ(RoomStatusDestructible::GetId({1.5f, 9, 2.25f}), 9'830'625u);
    // A negative coordinate wraps within 15 bits: 32768 - 225 = 32543 in the lower half.
    EXPECT_EQ(RoomStatusDestructible::GetId({1.5f, 0, -2.25f}), 9'862'943u);
    EXPECT_EQ(RoomStatusDestructible::GetId({-1.5f, 0, 2.25f}), 2'137'653'473u);
    // The float product lies just below 29 and is cut, not rounded.
    EXPECT_EQ(RoomStatusDestructible::GetId({0, 0, 0.29f}), 28u);

    RoomStatusDestructible& record = Records().RoomDestructible();
    // The ids are 100, 200 and so on up to 30000. One body counts at most 255 of them, at eight
    // hex digits each.
    for (int i = 1; i <= 300; ++i) record.Update({0, 0, static_cast<float>(i)});
    EXPECT_THAT(Written(record), testing::AllOf(testing::StartsWith("FF64000000"), testing::SizeIs(2 + 255 * 8)));
    EXPECT_EQ(record.VersionOfBody(/*acknowledged=*/0), 255) << "so that the rest follows once this is acknowledged";
    EXPECT_EQ(Written(record, /*acknowledged=*/299), Hex("01 30750000"));
    EXPECT_EQ(record.VersionOfBody(/*acknowledged=*/299), 300);

    const auto crate = SpawnMonster(120, {0, 0, 9}).As<SchoolDestructibleController>();
    // Registered away from where it stands, so only the registered position can match id 100,
    // which is 64 in hex.
    RoomStatusDestructible::Register({0, 0, 1}, crate);
    // Nothing is registered here for id 1, and the reader still goes on to the next.
    Read(record, "02 01000000 64000000");
    EXPECT_TRUE(crate->isDead);
}

TEST_F(RoomRecords, TheScoresOfATeamFight) {
    const auto ann = Room().killData->GetPlayerData(2);
    // Player 2 with 3 kills and 4 deaths. The eight scores all differ, so two swapped fields would
    // show.
    const std::string entry = "02 03 04 01000000 02000000 03000000 04000000 05000000 06000000 07000000 1C000000";
    // The body announces two entries, but the second is only the index 9, which no player has.
    Read(Records().RoomStatusKillInfo(), "02" + entry + "09");
    EXPECT_THAT(
        (std::array{int{ann->killCount}, int{ann->deathCount}, ann->killScore, ann->damageScore, ann->survivalScore,
                    ann->kdScore, ann->killMaxScore, ann->mvpScore, ann->winScore, ann->totalScore}),
        testing::ElementsAre(3, 4, 1, 2, 3, 4, 5, 6, 7, 28))
        << "and an unknown player ends the body";
    // Player 1 was never read, so her 34 bytes after the index are zeros.
    EXPECT_EQ(Written(Records().RoomStatusKillInfo()), Hex("02 01" + std::string(68, '0') + entry));
}

TEST_F(RoomRecords, PickUpsAndCapturePoints) {
    RoomStatusGlobalSkill& pickUps = Records().RoomGlobalSkill();
    pickUps.time = 258;
    // Place 4 comes before 2 on purpose: the body below keeps this order.
    pickUps.skills = {{4, 1}, {2, 0}};
    pickUps.items = {{7, 1}};
    // Place 9 is empty, and setting fields directly stamps nothing, so the version is still 0.
    pickUps.RemoveSkill(9);
    EXPECT_EQ(pickUps.Version, 0);
    pickUps.RemoveItem(7);
    EXPECT_EQ(pickUps.Version, 1);
    EXPECT_EQ(Written(pickUps), Hex("00 0201 02 0401 0200 00"));
    // The refresh count stays 0, so this counts as a pick-up and not as a refresh.
    Read(pickUps, "00 0500 00 01 0302");
    EXPECT_TRUE(pickUps.skills.empty());
    EXPECT_EQ(pickUps.items.Get(3), 2);

    const auto point = Find("World")->Add<OccupyPoint>();
    // Two players, with point 0 current: player 1 is outside with 0, player 2 inside with 9. Then
    // one point with life 12 and the values 3 and 500 (F4010000), and the taken counts 1 and 2.
    const std::string body = "02 00 01 00 00000000 02 01 09000000 01 0C 03000000 F4010000 01 02";
    Read(Records().RoomStatusOccupyInfo(), body);
    EXPECT_EQ(Room().occupyData->GetPlayerData(2)->PointScore, 9);
    EXPECT_THAT(point->OccupyVal, testing::ElementsAre(3, 500));
    // The fraction is lost in writing, so the body equals the one read.
    point->Life = 12.7f;
    EXPECT_EQ(Written(Records().RoomStatusOccupyInfo()), Hex(body));
}

TEST_F(RoomRecords, ARoyaleKillIsAnnounced) {
    std::string heard;
    RoomStatusChicken::eventPlayerKilledOtherPeople.Add(
        [&](int kills, int alive, const auto& killer, const auto& victim) {
            heard = Text::Format("{0} {1} {2} {3}", kills, alive, killer, victim);
        });

    // No entity owns this record. That is enough for reading and writing, but stamping a change
    // would need the owner.
    RoomStatusChicken record;
    // Each name is a length byte and its characters: 01 41 is "A".
    Read(record, "02000000 05000000 01 41 01 42");
    EXPECT_EQ(heard, "2 5 A B");
    EXPECT_EQ(Written(record), Hex("02000000 05000000 01 41 01 42"));
}
} // namespace
