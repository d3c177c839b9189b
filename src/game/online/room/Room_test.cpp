/*
 * Checks that a fight without a server behaves like a room with one player. Input and commands
 * take the same calls as online, but they are carried out on the spot, within the sending call,
 * and leave nothing waiting to be sent. The tests start a battle through the shared fixture and
 * look at the result from C++ or through script expressions.
 */
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightInput.h"
#include "game/online/commands/Command.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "testing/fight/BattleTest.h"

using namespace Online;
using Game::Fight;

namespace {
using OfflineRoom = Testing::BattleTest;

void Send(Command command, int number) {
    MessageBase::ToServer(command).WriteInt(number);
    MessageBase::_SendToServer();
}

TEST_F(OfflineRoom, HasOnePlayer) {
    // The count is made nonzero first, so the check fails unless StartBattle really resets the
    // shared statistics.
    RoomPlayer::deathCount = 3;
    StartBattle({.girls = 1});
    EXPECT_EQ(RoomPlayer::deathCount, 0) << "the last fight's statistics are gone";

    Scripts().SetGlobal("room", Fight::Ins->room);
    // Indexes start at 1, so 0 and 2 both lie just outside a room of one and must give nil instead
    // of an error.
    for (const auto& [expression, expected] : std::initializer_list<std::pair<std::string, std::string>>{
             {"room:FindPlayerByIndex(0)", "nil"},
             {"room:FindPlayerByIndex(2)", "nil"},
             {"room:FindPlayerByIndex(1) == Game.Fight.GetLocalPlayer()", "true"},
             {"room:FindPlayerByIndex(1).team.AliveGirlCount", "1"},
             {"room:GetAlivePlayersCount()", "1"},
             {"Online.FightConfig.IsSyncSkill(nil, 1)", "false"},
             {"Online.FightConfig.IsOpenGM and Game.Utils.IsEnableGM(true)", "true"},
         })
        EXPECT_EQ(Eval("tostring(" + expression + ")"), expected) << expression;
}

TEST_F(OfflineRoom, InputActsAtOnceAndLeavesNothingToSend) {
    StartBattle({.girls = 1});
    FightInput::SetMoveDirection({1, 0, 0});
    Testing::StepSeconds(1);
    // One second of movement along x should cover about 5 units; the tolerance leaves room for
    // getting under way.
    EXPECT_NEAR(Girl()->Object()->Position().x, 5, 0.5f);
    EXPECT_EQ(Fight::GetLocalPlayer()->localStatus->Version, 0);
}

TEST_F(OfflineRoom, ACommandRunsBeforeItsSendReturns) {
    static std::vector<int> heard;
    StartBattle({.girls = 0});
    MessageRegister::Register(Command::GM_Ping, [](RoomPlayer&, MemReader& reader) {
        // The reply is sent from inside the handler, before the handler reads its own number. Its
        // 2 is therefore recorded first, and the outer reader must still deliver 1 afterwards. Had
        // the inner dispatch cleared the dispatch flag, a 0 would be recorded instead.
        Send(Command::GM_PingRsp, 2);
        heard.push_back(MessageRegister::IsDispatch() ? reader.ReadInt() : 0);
        return true;
    });
    MessageRegister::Register(Command::GM_PingRsp, [](RoomPlayer&, MemReader& reader) {
        heard.push_back(reader.ReadInt());
        return true;
    });

    Send(Command::GM_Ping, 1);
    EXPECT_THAT(heard, testing::ElementsAre(2, 1));
    EXPECT_FALSE(MessageRegister::IsDispatch());

    // The expectation has to be set before the send, because the error for a command without a
    // handler is raised during the send itself.
    Testing::ExpectError("can not find cmd call");
    Send(Command::PlayerExit, 0);
}
} // namespace
