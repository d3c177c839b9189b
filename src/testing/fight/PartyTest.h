#pragma once
#include "game/online/commands/Command.h"
#include "testing/fight/HudTest.h"

namespace Game {
class TeamMember;
}

namespace Testing {
// A battle of several players in a room without a link. The test chooses which side this process plays, hands it
// commands, and looks at those that it sends. Bytes are written in hexadecimal, with any spaces.
//
//     StartParty();
//     AddPlayer("Ann", {5, 0, 0});
//     PlayServer();
//     Receive(Command::GM_Ping, "07000000", /*player=*/2);
//     EXPECT_THAT(TakeSent(), ElementsAre(Hex("02 29 07000000")));
class PartyTest : public HudTest {
  protected:
    // Starts the battle with the local player, whose index is 1.
    void StartParty(const Options& options);

    void StartParty() { StartParty(Options()); }

    // Adds a player with the first `girls` rows of team.txt, and returns her.
    static Online::RoomPlayer& AddPlayer(const std::string& name, Engine::Vec3 position, int girls = 3);
    static Online::RoomPlayer& Player(int index);
    static Engine::Ref<Game::TeamMember> Member(int playerIndex, int place);

    static void PlayServer();
    static void PlayClient();

    // Runs a command's handler, and returns its result.
    static bool Receive(Online::Command command, std::string_view body, int player = 1);
    // Returns the commands sent since the last call, to the server and to any client, as Hex returns them.
    static std::vector<std::string> TakeSent();
    // Returns the text without its spaces.
    static std::string Hex(std::string_view spaced);
    // Returns the four bytes of an int.
    static std::string Hex(int value);
};
} // namespace Testing
