#pragma once
#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalManager.h"
#include "engine/io/Process.h"

namespace Sample {
// A whole online match on this machine: the stand-ins for the game server and the manager in this process, and a
// process of the program for the room server and for each player. None of them outlives this object.
class Match {
  public:
    struct Options {
        int level = 1; // of Pvp/Levels.txt
        int players = 2;
        bool isTcp = false;
        bool isByHand = false;                   // the first player is a person at a window
        std::string picture;                     // the PNG file for a frame of the first player's fight, if any
        bool hasTools = false;                   // the first player has the developers' tools, and the room heeds them
        std::string toolCommand;                 // runs once her fight has begun
        std::vector<std::string> program;        // starts the program, with the options that say where the content is
        std::vector<std::string> firstPlayer;    // more options for the first player
        std::string folder;                      // for the processes' logs and data
        std::uint32_t seed = 0;                  // 0 draws one
        std::function<int(int roomPort)> detour; // returns another port for the players to use, such as a relay's
    };

    using Say = std::function<void(std::string_view line)>;

    static constexpr int Room = 0; // among the peers; the players count from 1

    // Lets this process read the tables of the content that the match is played with: those in a folder, or if that is
    // empty, in a package.
    static void UseTables(const std::string& content, const std::string& package);

    // Starts the players, whose requests then start the room. `say` gets the room server's log as it grows.
    Match(Options options, Say say);

    // Serves the match until the condition holds. Returns false if the room ends before that, or can't begin.
    bool RunUntil(const std::function<bool()>& isDone);
    // Serves the match to its end, and says the result as the manager got it. Returns true if every process ended well
    // and each player's standings are the room's.
    bool Finish();

    // Kills a player's process and starts it again.
    void Restart(int player);
    // Returns what a peer has printed so far.
    std::string LogOf(int peer) const;

    Game::LocalManager& Manager() { return manager; }

  private:
    std::string LogFile(int peer) const;
    std::vector<std::string> Program(int peer) const;
    Game::LocalManager::Options ManagerOptions() const;
    void Start(int player);
    std::optional<int> ExitCode(int peer);
    bool IsStuck();
    void Serve();
    void AwaitPlayers();
    void SayResult() const;
    bool Judge(int peer);

    const Options options;
    const Say say;
    Game::LocalServer gameServer;
    Game::LocalAccounts accounts{gameServer};
    Game::LocalManager manager;
    std::vector<std::unique_ptr<Engine::Process>> players;
    std::size_t saidBytes = 0; // of the room's log
};
} // namespace Sample
