// The commands of a running fight: casts, deaths and revives, chat, and those for developers.
#include "core/Logger.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/online/FightConfig.h"
#include "game/online/FightDebug.h"
#include "game/online/commands/ChatCommands.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/commands/GmCommands.h"
#include "game/online/commands/ReviveCommands.h"
#include "game/online/commands/SkillCommands.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/KillData.h"
#include "testing/fight/PartyTest.h"
#include <thread>

using namespace Engine;
using namespace Online;
using Game::GameMode, Game::TeamFighting;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs, testing::StartsWith;

namespace {
// The party of these tests: player 1, who is there from the start, and Ann, who joins as player 2
// with two girls. A test picks its side with PlayServer or PlayClient, hands message bodies to the
// handlers through Receive, whose last argument is the sender, and reads what went out as hex text
// from TakeSent.
class FightCommands : public Testing::PartyTest {
  protected:
    FightCommands() {
        StartParty({.seconds = 100});
        AddPlayer("Ann", {8, 0, 0}, /*girls=*/2);
    }

    // Robots join after Ann, so the first becomes player 3 and the second player 4.
    static void AddRobot() { AddPlayer("Robot", {-8, 0, 0}, /*girls=*/1).isRobot = true; }

    static int Monsters() { return Game::DamageCompentList::Instance().GetControllerCountByBatchID(""); }
};

// Pins the wire format. Both ends read the fields by position, so a changed order or width in any
// of these messages must show up here.
TEST_F(FightCommands, HaveTheirBytes) {
    const SkillCastRequest cast{5, 2, {1, 0}, 2, {0, -1}, 1};
    // Ints and floats go out with the low byte first. The skill 5 becomes 05000000 and the
    // direction {1, 0} becomes 0000803F 00000000; then come the range 2, the second direction {0,
    // -1} and the final 1.
    const std::string castBytes = "05000000 02000000 0000803F 00000000 00000040 00000000 000080BF 01000000";
    const AIData::FSpawnEnemyParam monster{.Level = 3, .enemyID = 101};
    // The template id goes before the level, although the struct is filled the other way round
    // here: 101 is 65000000, then 3 is 03000000. The string at the end has its length in front.
    const std::string monsterBytes = "65000000 03000000 00000000 02 2D31";
    const std::string up = "00000000 0000803F 00000000";
    RoomPlayer& ann = Player(2);

    // A message to the server starts with its command byte. One to a client has the receiver's
    // room index in front of that, which is the 02 of Ann.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[&] { MessageCastSkill::SendToServer(cast, ann); }, "08" + castBytes},
        {[&] { MessageNotifyCastSkill::SendToClient(ann, Player(1), cast, Vec3::Up); },
         "02 17 01000000" + castBytes + up},
        {[&] { MessageNotifyReload::SendToClient(ann, 0.5f, 2); }, "02 07 0000003F 02000000"},
        {[&] { MessageNotifyFixAI::SendToClient(ann, 1, 2, 3, Vec3::Up, Rotation::Identity); },
         "02 24 01000000 02000000 03000000" + up + "00000000 00000000 00000000 0000803F"},
        {[&] { MessageNotifyDeath::SendToClient(ann, {.SkillId = 9}, 4); }, "02 0F 09000000 00000000 04000000"},
        {[&] { MessageNotifyRevive::SendToClient(ann, 4); }, "02 10 04000000"},
        {[&] { MessageNotifyIsInRevive::SendToClient(ann, 4, 2, Vec3::Up); }, "02 11 04000000 00000040" + up},
        {[&] { MessageNotifyEndRevive::SendToClient(ann, 4); }, "02 12 04000000"},
        {[&] { MessageNotifyTeamDead::SendToClient(ann, 1, 2); }, "02 13 01000000 00000040"},
        {[&] { MessageNotifyTeamAlreadyDead::SendToClient(ann, 1); }, "02 14 01000000"},
        {[&] { MessageNotifyTeamRevive::SendToServer(); }, "15"},
        {[&] { MessageDebugDeathAndRevive::SendToServer(-1, 1); }, "16 FFFFFFFF 01000000"},
        {[&] { MessageSendFightMsg::SendToServer("Hi"); }, "0C 02 4869"},
        {[&] { MessageSendFightEmoji::SendToServer(14); }, "0D 0E000000"},
        {[&] { MessageKillAllEnemy::SendToServer(); }, "25"},
        {[&] { MessageCallMonster::SendToServer(monster); }, "26" + monsterBytes},
        {[&] { MessageCallMonsterRsp::SendToClient(ann, monster, 4); }, "02 27" + monsterBytes + "04000000"},
        {[&] { MessagePing::SendToServer(7); }, "28 07000000"},
        {[&] { Receive(Command::GM_Ping, "07000000", 2); }, "02 29 07000000"},
        {[&] { MessagePassGame::SendToServer(true); }, "2A 01"},
        {[&] { MessagePauseGame::SendToServer(); }, "2B"},
        {[&] { MessageForbidEnemy::SendToServer(); }, "2C"},
        {[&] { MessageKillBot::SendToServer(2, 3); }, "2D 02 03000000"},
        {[&] { MessageGetOnlinePos::SendToServer(); }, "31"},
        {[&] { MessageOpenServerErr::SendToServer(); }, "32"},
        {[&] { MessageSetGameTime::SendToServer(60); }, "38 3C000000"},
        {[&] { MessageSetTeamBattleKillCount::SendToServer(5); }, "39 05000000"},
        {[&] { MessageShortCD::SendToServer(); }, "09 01"},
        {[&] { MessageNotifyShortCD::SendToClient(ann, true); }, "02 21 01"},
        {[&] { MessageNotifyDebugPosition::SendToClient(ann, 4, Vec3::Up, Vec3::Up); }, "02 20 04000000" + up + up},
    };
    // Each sender must produce exactly one packet, so a message that is sent twice fails as surely
    // as one with wrong bytes.
    for (const auto& [send, bytes] : cases) {
        send();
        EXPECT_THAT(TakeSent(), ElementsAre(Hex(bytes)));
    }
}

TEST_F(FightCommands, ACastIsCheckedAndReplayedForEachGirl) {
    // Builds a request in the field order of castBytes above. The level it claims is 63000000,
    // which is 99, so that the replay can show whether the server believed it.
    const auto cast = [](int skillId, const std::string& range) {
        return Hex(skillId) + "63000000 0000803F 00000000" + range + "0000803F 00000000 00000000";
    };
    PlayServer();
    // Each of these two casts has a single fault, the first its skill and the second its range, so
    // neither check can hide behind the other.
    Receive(Command::CastSkill, cast(2010, "0000803F"), 2);
    Receive(Command::CastSkill, cast(TeamFighting::MoveSkillId, "0000C07F"), 2);
    EXPECT_THAT(TakeSent(), IsEmpty()) << "a monster's skill, and a range that is no number";

    Receive(Command::CastSkill, cast(TeamFighting::MoveSkillId, "0000803F"), 2);
    const auto replays = TakeSent();
    // An assertion, since the lines below index into the list.
    ASSERT_THAT(replays, SizeIs(4)) << "two girls, two receivers";
    EXPECT_THAT(replays[0], StartsWith(Hex("01 17 02000000 644E0000 01000000"))) << "at the level that she has";

    PlayClient();
    // Twelve hex digits are six bytes: the receiver, the command and the caster's index. Cutting
    // them off and putting 1 in front turns Ann's replay into one cast by player 1, whose first
    // girl must then hold the skill.
    Receive(Command::NotifyCastSkill, "01000000" + replays[0].substr(12));
    EXPECT_EQ(Girl(0)->tacticsSkillId, TeamFighting::MoveSkillId);
    // No player 9 is in the room. The handler must still accept the message.
    EXPECT_TRUE(Receive(Command::NotifyCastSkill, "09000000" + replays[0].substr(12)));
}

// The robot is player 3 and must get no packets. The others both get each line, the sender
// included, with her index 02 added at the end. Emoji 15 is dropped while 14 passes.
TEST_F(FightCommands, ChatIsRelayedWithinLimits) {
    AddRobot();
    PlayServer();
    Receive(Command::SendFightMsg, "02 4869", 2);
    Receive(Command::SendFightEmoji, "0F000000", 2);
    Receive(Command::SendFightEmoji, "0E000000", 2);
    EXPECT_THAT(TakeSent(), ElementsAre(Hex("01 22 02 4869 02"), Hex("02 22 02 4869 02"), Hex("01 23 0E000000 02"),
                                        Hex("02 23 0E000000 02")));

    // The length prefix holds seven bits in each byte, lowest first: 48 + 106 * 128 + 1 * 16384 =
    // 30000, which matches the 30,000 bytes that follow.
    Receive(Command::SendFightMsg, "B0EA01" + std::string(2 * 30'000, 'F'), 2);
    // Two hex digits make a byte, and a character takes at most four bytes in UTF-8, so the
    // relayed packet has to stay below four times the limit.
    EXPECT_LT(TakeSent().at(0).size() / 2, 4u * MessageSendFightMsg::MaxCharacters);

    // No time passes within the loop. Five of the hundred emojis get through, each to two players,
    // which makes ten packets. Player 1 sends them because Ann has already been chatting in this
    // test.
    for (int i = 0; i < 100; ++i) Receive(Command::SendFightEmoji, "00000000", 1);
    EXPECT_THAT(TakeSent(), SizeIs(2 * 5));
    PlayClient();
    EXPECT_TRUE(Receive(Command::NotifyFightMsg, "02 4869 02")) << "without the screen";
}

TEST_F(FightCommands, AClientShowsDeathsAndRescues) {
    PlayClient();
    // Replaces the Lua function with one that sets a flag, so the test can tell whether the
    // handler called it.
    RunLua("PvpClient.TeamAlreadyDead = function() isLost = true end");
    const std::string unit = Hex(Girl(0)->Index());
    const auto shows = [](int girl, const char* part) { return Girl(girl)->DeadSave->save->Child(part)->IsActive(); };

    Receive(Command::NotifyDeath, "00000000 00000000" + unit);
    EXPECT_TRUE(Girl(0)->IsDead());
    Receive(Command::NotifyStartRevive, unit + "00002040 00000000 00000000 00000000");
    EXPECT_TRUE(shows(0, "Add"));
    EXPECT_EQ(Girl(0)->DeadSave->fill->FillShare(), 0.5f) << "2.5 of 5 seconds";
    Receive(Command::NotifyEndRevive, unit);
    EXPECT_FALSE(Girl(0)->DeadSave);

    // Only Girl(0) was reported dead, yet the message about the whole squad must give Girl(2) a
    // display as well. It shows the danger without the rescue mark, and reviving Girl(0) must take
    // it away again.
    Receive(Command::NotifyTeamDead, "01000000 00007041");
    EXPECT_TRUE(shows(2, "Danger") && !shows(2, "Add"));
    Receive(Command::NotifyRevive, unit);
    EXPECT_TRUE(Girl(0)->IsAlive());
    EXPECT_FALSE(Girl(2)->DeadSave);

    // Three squads in turn: 9 doesn't exist and is refused, 2 is Ann's and must not count as a
    // loss here, and 1 is the client's own.
    EXPECT_FALSE(Receive(Command::NotifyTeamAlreadyDead, "09000000"));
    Receive(Command::NotifyTeamAlreadyDead, "02000000");
    // The flag is still nil at this point; the comparison turns that into a plain false.
    EXPECT_FALSE(Eval<bool>("isLost == true"));
    Receive(Command::NotifyTeamAlreadyDead, "01000000");
    EXPECT_TRUE(Eval<bool>("isLost"));
}

TEST_F(FightCommands, AFallenSquadAsksOnceForItsPaidRevive) {
    PlayServer();
    RoomPlayer& ann = Player(2);
    EXPECT_FALSE(Receive(Command::NotifyTeamRevive, "", 2)) << "no level allows it";

    // The map id has 1 in its upper and 1 in its lower 16 bits, which is 65537. With it set, the
    // request that was refused above is accepted below.
    FightConfig::MapId = 1 << 16 | 1;
    // The body is a girl's place in the squad, or -1 for all of them, then 0 to kill or 1 to
    // revive. The squad counts as dead only once the second girl has fallen too.
    Receive(Command::DebugOnlineDead, "00000000 00000000", 2);
    EXPECT_FALSE(ann.team->IsTeamDead);
    Receive(Command::DebugOnlineDead, "01000000 00000000", 2);
    EXPECT_TRUE(ann.team->IsTeamDead);

    Receive(Command::NotifyTeamRevive, "", 2);
    Testing::StepSeconds(1.5);
    Receive(Command::NotifyTeamRevive, "", 2);
    EXPECT_TRUE(ann.team->NeedMoneyForLive) << "which holds the countdown";
    // This check comes 2.5 seconds after the first request and one second after the second.
    Testing::StepSeconds(1);
    EXPECT_FALSE(ann.team->NeedMoneyForLive);
    Receive(Command::NotifyTeamRevive, "", 2);
    // Three requests have arrived by now, and they count as one.
    EXPECT_EQ(ann.MoneyReviveCount, 1);

    Receive(Command::DebugOnlineDead, "FFFFFFFF 01000000", 2);
    EXPECT_EQ(ann.team->AliveGirlCount, 2);
    EXPECT_FALSE(ann.team->IsTeamDead);
    EXPECT_THAT(FightRevive::Ins->GetDeadList(), IsEmpty());
}

// The cases share one fight and run in order, so each builds on the state that the earlier ones
// left. The monster called first is the one killed next, the second pause undoes the first, and
// passing the game comes last because it ends the fight.
TEST_F(FightCommands, DevelopersCommandsNeedTheirSwitch) {
    AddRobot();
    AddRobot();
    PlayServer();
    // Receive without a sender speaks for player 1, whose index the kill-bot body has to repeat.
    // That body asks for one kill, so robot 3 falls while robot 4 lives. The last check steps time
    // itself, for up to 0.7, to outlast the half second before the level ends.
    const std::tuple<Command, const char*, std::function<bool()>> cases[] = {
        {Command::GM_CallMonster, "65000000 01000000 00000000 02 2D31", [] { return Monsters() == 1; }},
        {Command::GM_KillAllEnemy, "", [] { return Monsters() == 0; }},
        {Command::GM_KillBot, "01 01000000", [] { return Member(3, 0)->IsDead() && Member(4, 0)->IsAlive(); }},
        {Command::DebugOnlineDead, "FFFFFFFF 00000000", [] { return Player(1).team->AliveGirlCount == 0; }},
        {Command::GM_SetGameTime, "07000000", [] { return GameMode::instance->GameleftTime() == 7; }},
        {Command::GM_ForbidEnemy, "",
         [] { return FightConfig::IsTestMode && GameMode::instance->GameleftTime() > 3000; }},
        {Command::GM_SetTeamBattleKillCount, "63000000", [] { return KillData::Current().MaxCount == 99; }},
        {Command::ShortCD, "01", [] { return Game::SkillCDDebuger::IsShortCD(); }},
        {Command::DisplayOnlinePos, "", [] { return FightDebug::isOpen(); }},
        {Command::GM_PauseGame, "", [] { return Time::Scale() < 0.1f; }},
        {Command::GM_PauseGame, "", [] { return Time::Scale() == 1; }},
        {Command::GM_PassGame, "00", [] { return Testing::StepUntil([] { return GameMode::IsEnd(); }, 0.7); }},
    };
    FightConfig::MapId = 1 << 16 | 1;
    for (const auto& [command, body, hasActed] : cases) {
        // With the switch off the check must fail, and with it on it must hold. This also proves
        // that the effect wasn't there beforehand.
        for (const bool isOpen : {false, true}) {
            FightConfig::IsOpenGM = isOpen;
            Receive(command, body);
            EXPECT_EQ(hasActed(), isOpen) << Text::Of(command);
        }
    }
    EXPECT_EQ(GameMode::instance->currEndReson(), Game::emGameEndType::GET_Fail);
}

TEST_F(FightCommands, AClientFollowsTheDevelopersReports) {
    PlayClient();
    // Both messages arrive twice, yet there may be only one monster and one cube. The unit index
    // 39300000 is 12345, as the cube's name shows.
    for (int copy = 0; copy < 2; ++copy) {
        Receive(Command::GM_CallMonsterRsp, "65000000 01000000 00000000 02 2D31 39300000");
        Receive(Command::NotifyDebugPosition, "39300000 00000040 00000000 00000000 0000803F 00000000 00000000");
    }
    EXPECT_EQ(Monsters(), 1);
    ASSERT_EQ(Find("DebugCube")->ChildCount(), 1);
    EXPECT_EQ(Find("DebugCube")->Child(0)->Name(), "Cube_Slime_index_12345");
    EXPECT_EQ(Find("DebugCube")->Child(0)->Position().x, 2);

    FightDebug::End();
    Testing::StepFrames();
    EXPECT_EQ(Find("DebugCube")->ChildCount(), 0);
}

TEST_F(FightCommands, PositionsReachOnlyWhoAsked) {
    PlayServer();
    Receive(Command::DisplayOnlinePos, "", 2);
    for (int player : {1, 2}) MessageNotifyDebugPosition::SendAllUnits(Player(player));
    // Each alone would also pass on an empty list, hence the check that something was sent. 02 is
    // Ann and 20 the command, so a packet to player 1 would fail.
    EXPECT_THAT(TakeSent(), testing::AllOf(Not(IsEmpty()), testing::Each(StartsWith("0220"))));
    Receive(Command::DisplayOnlinePos, "", 2);
    EXPECT_FALSE(FightDebug::isOpen());
}

TEST_F(FightCommands, ServerErrorsReachOnlyWhoAsked) {
    PlayServer();
    Receive(Command::OpenServerErr, "", 2);
    // The thread is joined first, so the entry has been logged before the test looks. Nothing may
    // go out until Flush is called.
    std::thread([] { Game::Logger::Error("Oops"); }).join();
    EXPECT_THAT(TakeSent(), IsEmpty()) << "not from the thread that logs";
    MessageServerError::Flush();
    const auto sent = TakeSent();
    ASSERT_THAT(sent, ElementsAre(StartsWith("022E")));

    // The first four hex digits are the receiver and the command; the rest is the body as a client
    // reads it.
    const Bytes body = Text::FromHex(sent[0].substr(4));
    EXPECT_THAT(MemReader(body).ReadString(),
                testing::AllOf(StartsWith(R"({"content":"[From Server] : Oops","trace":)"),
                               testing::EndsWith(R"("type":"0"})")));
    // The same command again withdraws the request, and as Ann was the only one who asked, the
    // errors are off altogether.
    Receive(Command::OpenServerErr, "", 2);
    EXPECT_FALSE(MessageServerError::openServerError());

    PlayClient();
    Receive(Command::SendServerError, sent[0].substr(4));
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre("Oops"));
}
} // namespace
