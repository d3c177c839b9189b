#pragma once
#include "testing/GameTest.h"
#include "testing/fight/Peer.h"

namespace Online {
class RoomPlayer;
class ServerRoom;
} // namespace Online

namespace pvpproto {
struct PlayerList;
}

namespace Testing {
// One side of an online room in a level of the sample game, started as the game starts it. Scripted peers play the
// other side over real sockets.
//
//     StartServer({.level = TeamLevel, .humans = 2, .robots = 4});
//     Client(2).Send(Command::SendFightEmoji, "03000000");
//     EXPECT_THAT(Await(Client(1), Command::NotifyFightEmoji), …);
//     Play(10);
class RoomTest : public GameTest {
  protected:
    // Rows of Pvp/Levels.txt.
    static constexpr int CoopLevel = 1;
    static constexpr int RoyaleLevel = 100;
    static constexpr int TeamLevel = 103;
    static constexpr int PointsLevel = 104;

    static constexpr float StepLength = 0.05f; // seconds

    struct Options {
        int level = CoopLevel;
        int humans = 2; // they have the first indexes; a client is the first of them
        int robots = 0; // besides those that the mode adds
        bool tcp = false;
        bool gm = false;     // the room server takes developers' commands
        bool managed = true; // false leaves the room to its test roster, without codes
    };

    // This process becomes the room server. Returns when its port is open, before its first step. A further call of
    // any of these four replaces the room by a new one for the same side.
    void OpenServer(const Options& options);
    // The same, but returns when all humans have joined and the fight has begun. The room must be a managed one.
    void StartServer(const Options& options);
    // This process becomes a client. Returns when it has its socket, before its first step.
    void OpenClient(const Options& options);
    // The same, but returns when it has loaded the level and has been told that the fight has begun.
    void StartClient(const Options& options);
    // Lets the first players report to the open room server that they have loaded, and waits for the fight to begin.
    void JoinHumans(int humans);
    // Loads the level as a client's scripts do on its invitation.
    static void LoadClientsLevel();

    // Returns the peer that plays a human's client; it connects at the first call.
    Peer& Client(int index);

    // Returns the peer that plays the room server.
    Peer& Server() { return *peers.at(0); }

    // Returns a further client on a socket of its own.
    static Peer Connect(int index, std::uint32_t code);

    static std::uint32_t CodeOf(int index) { return 0xC0DE0000 + index; }

    static std::uint32_t MapIdOf(int level);
    // Returns the players as a manager sends them. A human's role id is her index.
    static std::shared_ptr<pvpproto::PlayerList> Roster(const Options& options);
    static Engine::Endpoint RoomAddress();
    static Online::RoomPlayer& Player(int index);
    static Online::ServerRoom& Room();

    // Runs physics steps for this time. The peers stay online, and forget what they have received.
    void Play(double seconds);
    // Runs physics steps until the condition holds, which may wait for a socket. Throws if it never does.
    static void Await(const std::function<bool()>& condition);
    // Waits until the peer has such a command among the frames that it hasn't taken, and returns the first one's body.
    static std::string Await(Peer& peer, Online::Command command);
    // Waits until the peer has got a status record with these bytes.
    static void AwaitRecord(Peer& peer, std::string_view bytes);
    // Waits until the room server has dealt with all that this client has sent. It forgets what it has received before.
    static void Flush(Peer& client);

  private:
    void StartGame(const Options& options);

    std::map<int, std::unique_ptr<Peer>> peers; // by index; the server has 0
};
} // namespace Testing
