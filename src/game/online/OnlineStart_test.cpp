// A client is invited into a room while it still stands in a level.
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineProto.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "protocol/pvpproto/Room.h"
#include "testing/fight/RoomTest.h"

using namespace Online;
using Game::Fight, Game::GameMode;

namespace {
class Invitation : public Testing::RoomTest {
  protected:
    // Invites the client as the second player, and returns the name of the function that the scripts then run.
    std::string Invite(int level, bool isReturning) {
        RunLua(R"(PvpClient.OnInvitation = nil -- she accepts each at once
                  for _, name in ipairs {'Loading', 'OpenBattleMatch'} do
                      PvpClient[name] = function() called = name end
                  end)");

        pvpproto::NotifyConnectToPvp invitation;
        invitation.set_mapid(MapIdOf(level));
        invitation.set_players(Roster({.level = level}));
        invitation.set_ip(RoomAddress().Address());
        invitation.set_port(RoomAddress().port);
        invitation.set_myidx(2);
        invitation.set_code(CodeOf(2));
        invitation.set_reconnect(isReturning);
        Game::OnlineProto::NotifyConnectToPvp(/*code=*/0, invitation);
        return Eval("called");
    }

    // Scripts may show a screen before they load, and the old level runs on behind it.
    void ExpectToEnter(bool isReturning) {
        const auto room = Fight::Ins->room;
        Play(2);
        LoadClientsLevel();
        Await(Server(), isReturning ? Command::ReconnectLoadingEnd : Command::LoadingEnd);

        EXPECT_EQ(Fight::Ins->room, room);
        EXPECT_TRUE(FightConfig::IsOnlineClient());
        ASSERT_TRUE(Fight::GetLocalLeader());
        EXPECT_EQ(Fight::GetLocalPlayer()->index, 2);

        Fight::Ins->StartFight(/*time=*/60);
        Play(1);
        EXPECT_TRUE(GameMode::IsBegin());
    }
};

TEST_F(Invitation, TheOldLevelEndsOnlyItsOwnFight) {
    struct Case {
        int level;
        bool isReturning;
        const char* script;
    };

    StartClient({});
    for (const auto [level, isReturning, script] : {Case{CoopLevel, true, "Loading"},
                                                    {TeamLevel, false, "OpenBattleMatch"},
                                                    {PointsLevel, true, "Loading"},
                                                    {RoyaleLevel, false, "Loading"},
                                                    {CoopLevel, false, "Loading"}}) {
        SCOPED_TRACE(level);
        Server().TakeFrames();
        EXPECT_EQ(Invite(level, isReturning), script);
        ExpectToEnter(isReturning);
    }
}

TEST_F(Invitation, BreaksOffAnOfflineLevel) {
    constexpr int RooftopMap = 101;
    OpenClient({});
    Fight::End();
    Game::Map::Load(RooftopMap);
    Await(&GameMode::IsBegin);
    Play(5); // until monsters are at the squad

    Invite(TeamLevel, /*isReturning=*/false);
    ExpectToEnter(/*isReturning=*/false);
}
} // namespace
