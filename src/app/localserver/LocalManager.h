#pragma once
#include "app/localserver/LocalServer.h"
#include "engine/io/Process.h"
#include "protocol/pvpproto/Room.h"

namespace Game {
// Stands in for the PvP manager. It queues the players of a local game server, starts a room server when there are
// enough, invites them, and keeps what the room reports. Robots fill up the squads of a co-operative match and the
// teams of a team fight. It works on the main thread, through Engine::App::RunPosted.
class LocalManager {
  public:
    struct Options {
        int players = 1;                         // people in a match
        bool servesOnce = true;                  // else whoever asks after a match gets another one
        std::uint32_t seed = 0;                  // of the matches; 0 draws one for each
        std::vector<std::string> roomCommand;    // starts a room server; the room's own keys are appended
        std::string roomLog;                     // the file for what that prints
        std::function<int(int roomPort)> detour; // returns another port for the invitations, such as a relay's
        // Hears the score that a player has reached.
        std::function<void(const std::string& account, int score)> onScore;
        // Takes the price of a revive. Returns false if the player has less. Without it revives are free.
        std::function<bool(const std::string& account, int price)> charge;
    };

    // The game server must outlive this object.
    LocalManager(LocalServer& gameServer, Options options);
    // Closes a room that still runs.
    ~LocalManager();

    // Returns what the player in a seat, counted from 0, fights with. Each seat is led by another girl.
    static std::shared_ptr<pvpproto::EquipSolution> Loadout(std::uint32_t mapId, std::uint32_t seat);

    bool HasStartedRoom() const { return room.has_value(); }

    // Returns the account of a seated player; empty if there is none of this role.
    std::string AccountOf(std::uint64_t roleId) const;
    // Asks the room server to end, as a process supervisor would.
    void TerminateRoom();
    // Returns the room server's exit code; null before its start and while it runs.
    std::optional<int> RoomExitCode();

    std::vector<pvpproto::VantroNotifyPvpResultInfo> results;    // of single players, as they came
    std::optional<pvpproto::VantroNotifyMgrFightResult> outcome; // a battle royale has none

  private:
    using Frame = LocalServer::Frame;
    using ClientHandler = void (LocalManager::*)(const std::string& account, const Frame& request);
    using RoomHandler = void (LocalManager::*)(const Frame& request);

    struct Seat {
        std::string account;
        pvpproto::PlayerInfo info;
        bool hasLeft = false;
    };

    void Listen();
    Seat* SeatOf(const std::string& account);
    bool IsRunning();
    bool HasPlayed();
    void ForgetMatch();
    void Withdraw(const std::string& account);
    void LeaveRoom(Seat& seat);
    int Robots() const;
    void TellScore(std::uint64_t roleId, int score) const;
    void SendToRoom(int id, const ProtoMessage& message);
    std::shared_ptr<pvpproto::PlayerList> Players() const;
    void StartRoom();
    void WatchStart(std::uint64_t startedRoom);
    void Invite(const Seat& seat, bool isReturning);

    // From clients.
    void Queue(const std::string& account, const Frame& request);
    void Unqueue(const std::string& account, const Frame& request);
    void Leave(const std::string& account, const Frame& request);
    void CheckRoom(const std::string& account, const Frame& request);
    void Rejoin(const std::string& account);

    // From the room server.
    void DescribeRoom(const Frame& request);
    void AnswerPing(const Frame& request);
    void AllowRevive(const Frame& request);
    void KeepResult(const Frame& request);
    void KeepOutcome(const Frame& request);
    void Dismiss(const Frame& request);

    LocalServer& gameServer;
    const Options options;
    const std::shared_ptr<LocalManager*> self; // posted work holds it weakly
    std::vector<Seat> seats;                   // the queue, and then the room's players
    std::uint32_t mapId = 0;
    std::uint32_t seed = 0;
    std::uint64_t roomId = 0;
    int invitationPort = 0;
    bool isOpen = false; // the room has its players, and its match hasn't ended
    bool isOver = false; // the match has ended
    LocalServer roomLink;
    std::optional<Engine::Process> room;
};
} // namespace Game
