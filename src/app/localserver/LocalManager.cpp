/*
 * Brings players into matches by standing between two servers: gameServer, which the clients use,
 * and roomLink, which the room process calls. Handlers on both only post work to the main thread,
 * where the match's state changes. A request takes a seat, the last seat needed starts the
 * process, and its call opens the room and sends the invitations. The room's reports then end the
 * match, whose seats and results stay until it is forgotten. Reports are compared with roomId, so
 * that late ones from an earlier room are dropped.
 */
#include "app/localserver/LocalManager.h"
#include "app/localserver/StartingTeam.h"
#include "engine/io/Log.h"
#include "engine/io/Post.h"
#include "engine/net/Socket.h"
#include "game/config/records/Items.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/online/FightInterface.h"
#include "protocol/gsproto/Player.h"
#include "protocol/pvpproto/Ids.h"
#include "protocol/pvpproto/Lobby.h"
#include <random>

namespace Game {
using namespace pvpproto;
using Engine::Text::Format;

namespace {
constexpr char Loopback[] = "127.0.0.1";
constexpr char RoomAccount[] = "room";          // what the room server's session is called
constexpr std::uint32_t SkillWordFactor = 1024; // a card names a skill as id * 1024 + level
constexpr int TeamFightSeats = 6;
constexpr int CooperativeSquads = 3;

// The lowest bit is set, so the result is never 0: a roomId of 0 means no room, and a seed of 0 in
// the options asks for a drawn one.
std::uint32_t RandomCode() { return std::random_device()() | 1; }

// Returns a port that nobody uses at this moment, over TCP or UDP.
int FreePort() {
    // Port 0 lets the system choose a TCP port, whose number is then tried over UDP. If that
    // fails, another is drawn. Both sockets are closed on return, so the port is free but not
    // reserved.
    while (true) {
        const Engine::Listener tcp{Engine::Endpoint(Loopback, 0)};
        try {
            return Engine::UdpClient(tcp.Local()).Local().port;
        } catch (const Engine::SocketError&) { // taken over UDP
        }
    }
}

// Serves cards and weapons, which are both identified by four numbers. The last of these, l, is
// not the same as level, which is StartingLevel for each item.
template <class Item>
std::shared_ptr<Item> StartingItem(int genre, int detail, int particular, int level) {
    auto item = std::make_shared<Item>();
    item->set_g(static_cast<std::uint32_t>(genre));
    item->set_d(static_cast<std::uint32_t>(detail));
    item->set_p(static_cast<std::uint32_t>(particular));
    item->set_l(static_cast<std::uint32_t>(level));
    item->set_level(StartingLevel);
    return item;
}

// Returns how a card names a skill.
std::uint32_t SkillWord(int skillId) { return static_cast<std::uint32_t>(skillId) * SkillWordFactor + 1; }

std::shared_ptr<pvpproto::CardGroup> StartingGroup(const OfflineTeam& girl) {
    auto group = std::make_shared<pvpproto::CardGroup>();
    group->set_maincard(StartingItem<CardInfo>(girl.Genre, girl.Detail, girl.Particular, girl.Level));
    // A skill with the id 5 would be named 5 * 1024 + 1 = 5121, as these skills have level 1.
    group->maincard()->set_lv1(SkillWord(girl.TacticalSkill));
    group->maincard()->set_lv2(SkillWord(girl.PassiveSkill1));
    // With any other count of numbers, such as none, the group gets no weapon.
    if (const std::vector<int>& id = girl.Weapon; id.size() == 4)
        group->set_weapon(StartingItem<WeaponInfo>(id[0], id[1], id[2], id[3]));
    return group;
}

// Ids below RoyaleId are co-operative and RoyaleId itself is the battle royale; Robots() takes
// those above as team fights.
bool IsCooperative(std::uint32_t mapId) { return Online::LevelKey::Of(mapId).id < Online::LevelKey::RoyaleId; }

// Returns the score in the log of a co-operative match: the last field but one. A lost one is reported nowhere else.
int ScoreIn(const std::string& log) {
    // The log 1|2|130|3 has four fields, so the score is fields[2], which is 130. A log with fewer
    // than two fields, or with no number in that place, gives 0.
    const std::vector<std::string> fields = Engine::Text::Split(log, "|");
    return fields.size() < 2 ? 0 : Engine::Text::Try<int>(fields[fields.size() - 2]).value_or(0);
}

// From any thread. The work is dropped if the manager is gone by then.
void PostTo(const std::weak_ptr<LocalManager*>& manager, std::function<void(LocalManager&)> work) {
    // The check is made when the work runs, not when it is posted. The lock keeps only the pointer
    // alive and not the manager, so the manager must be destroyed on the thread that runs the
    // work.
    Engine::App::Post([manager, work = std::move(work)] {
        if (const auto alive = manager.lock()) work(**alive);
    });
}
} // namespace

// The seat rotates the team, which must not be empty. In a team of 4, seat 5 starts at index 5 % 4
// = 1, goes on with 2, 3 and 0 in a co-operative match, and has girl 2, since girls are counted
// from 1. Elsewhere only the first group is taken along.
std::shared_ptr<EquipSolution> LocalManager::Loadout(std::uint32_t mapId, std::uint32_t seat) {
    const auto team = StartingTeam();
    auto loadout = std::make_shared<EquipSolution>();
    for (std::size_t i = 0; i < (IsCooperative(mapId) ? team.size() : 1); ++i)
        loadout->add_groups(StartingGroup(*team[(seat + i) % team.size()]));
    loadout->set_girl(static_cast<int>(seat % team.size()) + 1);
    return loadout;
}

LocalManager::LocalManager(LocalServer& gameServer, Options options)
    : gameServer(gameServer), options(std::move(options)), self(std::make_shared<LocalManager*>(this)) {
    // Runs in the body, when self and the other members exist, since requests may come from here
    // on.
    Listen();
}

// Work that is still posted after this does nothing, because self goes with the manager.
LocalManager::~LocalManager() { SendToRoom(CMD_NOTIFY_CLOSE_VANTRO_ROOM, VantroNotifyCloseRoom()); }

void LocalManager::Listen() {
    // A new request needs an entry in one of these tables. Client handlers also get the account;
    // room handlers don't, as there is one room at a time.
    constexpr std::pair<int, ClientHandler> FromClients[] = {
        {CMD_APPLY_BEGIN_MATCH_REQ, &LocalManager::Queue},
        {CMD_APPLY_END_MATCH_REQ, &LocalManager::Unqueue},
        {CMD_APPLY_EXIT_FIGHT_ROOM_REQ, &LocalManager::Leave},
        {CMD_APPLY_CHECK_ROOM_REQ, &LocalManager::CheckRoom},
    };
    constexpr std::pair<int, RoomHandler> FromRoom[] = {
        {CMD_VANTRO_CONNECT_TO_PVP_REQ, &LocalManager::DescribeRoom},
        {CMD_VANTRO_PING_REQ, &LocalManager::AnswerPing},
        {CMD_VANTRO_REVIVE_REQ, &LocalManager::AllowRevive},
        {CMD_NOTIFY_PVP_RESULT, &LocalManager::KeepResult},
        {CMD_VANTRO_NOTIFY_MGR_FIGHT_RESULT_AND_APPLY_CREATE_ROOM, &LocalManager::KeepOutcome},
        {CMD_VANTRO_GAME_END_REQ, &LocalManager::Dismiss},
    };

    // Held weakly, because gameServer outlives the manager and keeps these handlers.
    const std::weak_ptr weak = self;
    for (const auto& entry : FromClients) {
        gameServer.On(entry.first, [weak, handler = entry.second](LocalServer::Session& session, const Frame& request) {
            // A request before the login has no account to seat and is ignored. The account is
            // copied, so the work no longer needs the session.
            if (session.isLoggedIn) PostTo(weak, std::bind(handler, std::placeholders::_1, session.account, request));
        });
    }
    gameServer.OnLoggedIn([weak](LocalServer::Session& session) {
        PostTo(weak, [account = session.account](LocalManager& manager) { manager.Rejoin(account); });
    });
    for (const auto& entry : FromRoom) {
        roomLink.On(entry.first, [weak, handler = entry.second](LocalServer::Session& session, const Frame& request) {
            // Whatever the room sends first gives its session the name that SendToRoom uses. This
            // comes before the work is posted, so that the handler's answer finds the session.
            session.account = RoomAccount;
            session.isLoggedIn = true;
            PostTo(weak, std::bind(handler, std::placeholders::_1, request));
        });
    }
}

std::optional<int> LocalManager::RoomExitCode() { return room ? room->ExitCode() : std::nullopt; }

std::string LocalManager::AccountOf(std::uint64_t roleId) const {
    const auto found = std::ranges::find(seats, roleId, [](const Seat& seat) { return seat.info.roleId(); });
    return found == seats.end() ? "" : found->account;
}

void LocalManager::TerminateRoom() {
    if (room) room->Terminate();
}

// The exit code is asked too, because a room that crashes sends no farewell and leaves isOpen set.
bool LocalManager::IsRunning() { return isOpen && !RoomExitCode(); }

// Returns true if the last match is over for everybody, though its room may take some more seconds to end.
bool LocalManager::HasPlayed() {
    // Without a room nothing has been played, however many are queued. The last condition also
    // holds when there are no seats.
    return room && (isOver || RoomExitCode() || std::ranges::all_of(seats, &Seat::hasLeft));
}

// Leaves mapId, seed and invitationPort as they are, since they are written again before the next
// room starts.
void LocalManager::ForgetMatch() {
    if (room) room->Kill();
    room.reset();
    seats.clear();
    results.clear();
    outcome.reset();
    roomId = 0; // what its room has still sent is for nobody
    isOpen = false;
    isOver = false;
}

// Ends a player's search, or takes her out of her match. Does nothing while a room starts for her and others.
void LocalManager::Withdraw(const std::string& account) {
    Seat* seat = SeatOf(account);
    if (!seat || HasPlayed()) return;

    // An open room is told that she goes. Before that, a lone player takes the whole match with
    // her, even a room that is just starting. Of several, she gives up only her own seat, and only
    // while no room has been started.
    if (isOpen)
        LeaveRoom(*seat);
    else if (seats.size() == 1)
        ForgetMatch();
    else if (!room)
        std::erase_if(seats, [&](const Seat& other) { return other.account == account; });
}

void LocalManager::LeaveRoom(Seat& seat) {
    // Set before the order is built, so that the last to leave counts herself. Of two players, the
    // first sends ShouldClose as false and the second as true.
    seat.hasLeft = true;
    ApplyExitFightRoomReq order;
    order.set_roleId(seat.info.roleId());
    order.set_roomId(roomId);
    order.set_ShouldClose(std::ranges::all_of(seats, &Seat::hasLeft));
    SendToRoom(CMD_APPLY_EXIT_FIGHT_ROOM_REQ, order);
}

int LocalManager::Robots() const {
    // One player gets 3 - 1 = 2 robots; four get max(-1, 0) = 0.
    if (IsCooperative(mapId)) return std::max(CooperativeSquads - options.players, 0);
    if (Online::LevelKey::Of(mapId).id == Online::LevelKey::RoyaleId) return 0; // the room has its own
    // One player gets max(5, 1) = 5 robots. Above six seats only an odd number is evened out:
    // seven players get max(-1, 1) = 1.
    return std::max(TeamFightSeats - options.players, options.players % 2);
}

void LocalManager::TellScore(std::uint64_t roleId, int score) const {
    if (options.onScore) options.onScore(AccountOf(roleId), score);
}

// The pointer must not be kept while seats are added, removed or sorted.
LocalManager::Seat* LocalManager::SeatOf(const std::string& account) {
    const auto found = std::ranges::find(seats, account, &Seat::account);
    return found == seats.end() ? nullptr : &*found;
}

void LocalManager::SendToRoom(int id, const ProtoMessage& message) { roomLink.PushTo(RoomAccount, id, message); }

std::shared_ptr<PlayerList> LocalManager::Players() const {
    auto players = std::make_shared<PlayerList>();
    const int robots = Robots();
    // These are copies, so Invite can clear the codes in its list while the seats keep theirs.
    for (const Seat& seat : seats) players->add_list(std::make_shared<PlayerInfo>(seat.info));
    for (int i = 1; i <= robots; ++i) {
        // No serverid is set here, unlike for people in StartRoom, and that makes these robots.
        players->add_list(std::make_shared<PlayerInfo>());
        players->list().back()->set_name(Format("Robot {0}", i));
    }

    // Numbering by position gives people the same index that StartRoom has put in their seats,
    // because they come first and in the same order. Loadout counts from 0 instead.
    for (int i = 0; i < players->list_size(); ++i) {
        players->list(i)->set_index(i + 1);
        players->list(i)->set_solution(Loadout(mapId, i));
    }
    return players;
}

void LocalManager::StartRoom() {
    std::ranges::sort(seats, {}, &Seat::account); // the same order in each run, whoever asked first
    std::uint32_t index = 0;
    for (Seat& seat : seats) {
        seat.info.set_index(++index);
        seat.info.set_code(RandomCode());
        seat.info.set_serverid(1); // 0 makes a robot
    }
    roomId = RandomCode();
    seed = options.seed ? options.seed : RandomCode();
    const int port = FreePort();
    // The room itself always listens on port; only the clients are sent to the detour.
    invitationPort = options.detour ? options.detour(port) : port;

    std::vector<std::string> command = options.roomCommand;
    // Each of these two lines adds one argument that holds several pairs, not one argument for
    // each pair.
    command.push_back(Format("pvp_server_ip={0} pvp_server_port={1}", Loopback, roomLink.Port()));
    command.push_back(Format("room_id={0} server_ip={1} server_port={2}", roomId, Loopback, port));
    // If no process comes of this, room stays empty and WatchStart turns the players away at once.
    Engine::Log::Guard("starting a room", [&] { room.emplace(command, options.roomLog); });
    WatchStart(roomId);
}

// A room that ends before it has called tells nobody, so its players hear it from here. Looks again in each frame.
void LocalManager::WatchStart(std::uint64_t startedRoom) {
    // The watch ends when the room has called, or when its match was forgotten and roomId has
    // changed.
    if (isOpen || roomId != startedRoom) return;
    if (room && !room->ExitCode()) {
        // Waiting in a loop would block the main thread, which has to handle the room's call.
        PostTo(self, [startedRoom](LocalManager& manager) { manager.WatchStart(startedRoom); });
        return;
    }

    ApplyBeginMatchRsp refusal;
    refusal.set_mapId(mapId);
    refusal.set_ret(ERR_NOTEXIST);
    // Queue has already answered these players with 0, so this second response takes that back.
    for (const Seat& seat : seats) gameServer.PushTo(seat.account, CMD_APPLY_BEGIN_MATCH_RSP, refusal);
    // A room that has exited stays set. A manager that serves once therefore refuses all later
    // requests, while another forgets the room at the next one.
    seats.clear();
}

void LocalManager::Invite(const Seat& seat, bool isReturning) {
    NotifyConnectToPvp invitation;
    invitation.set_roomId(roomId);
    invitation.set_mapid(mapId);
    invitation.set_seed(seed);
    invitation.set_players(Players());
    for (const auto& player : invitation.players()->list()) player->clear_code(); // each knows only her own

    invitation.set_ip(Loopback);
    invitation.set_port(invitationPort);
    invitation.set_myidx(seat.info.index());
    invitation.set_code(seat.info.code());
    invitation.set_reconnect(isReturning);
    gameServer.PushTo(seat.account, CMD_NOTIFY_CONNECT_TO_PVP, invitation);
}

// ---- From clients

void LocalManager::Queue(const std::string& account, const Frame& request) {
    const std::uint32_t wanted = request.As<ApplyBeginMatchReq>().mapId();
    if (!options.servesOnce) {
        if (wanted != mapId) Withdraw(account); // the match that was asked for last counts
        // Must follow Withdraw: if she was the last in her match, everybody has left it now, and a
        // new queue can begin.
        if (HasPlayed()) ForgetMatch();
    }

    const Seat* seat = SeatOf(account);
    const bool isSeated = seat && !seat->hasLeft && !HasPlayed();
    // A newcomer gets in only before a room is started. The first in an empty queue chooses the
    // map, and others must want the same one.
    const bool isAdmitted = isSeated || (!room && (seats.empty() || wanted == mapId));
    ApplyBeginMatchRsp answer;
    answer.set_mapId(wanted);
    answer.set_ret(isAdmitted ? 0 : ERR_REG_TOO_MUCH);
    gameServer.PushTo(account, CMD_APPLY_BEGIN_MATCH_RSP, answer);
    // If the room is still starting, this does nothing, and DescribeRoom invites her later.
    if (isSeated) Rejoin(account); // she has come back to the menu, and her match goes on
    if (!isAdmitted || isSeated) return;

    mapId = wanted;
    // The reference is good only until seats changes, so it is filled before StartRoom sorts them.
    PlayerInfo& info = seats.emplace_back(Seat{account}).info;
    gameServer.Do([&] {
        const gsproto::PlayerNtf& player = gameServer.Player(account);
        info.set_roleId(player.roleid());
        info.set_name(player.name());
        info.set_level(player.level());
    });
    if (std::ssize(seats) >= options.players) StartRoom();
}

void LocalManager::Unqueue(const std::string& account, const Frame&) {
    Withdraw(account);
    // Looked up after Withdraw, which may have erased the seat. She is still in only while a room
    // starts for her and others, and then gets the error.
    const Seat* seat = SeatOf(account);
    ApplyEndMatchRsp answer;
    answer.set_ret(!seat || seat->hasLeft || HasPlayed() ? 0 : ERR_ALREADY_EXIST);
    gameServer.PushTo(account, CMD_APPLY_END_MATCH_RSP, answer);
}

void LocalManager::Leave(const std::string& account, const Frame&) {
    // Answered in any case, even if she has no seat or the room is gone.
    gameServer.PushTo(account, CMD_APPLY_EXIT_FIGHT_ROOM_RSP, ApplyExitFightRoomRsp());
    Seat* seat = SeatOf(account);
    if (seat && IsRunning()) LeaveRoom(*seat);
}

// Any answer means that there is no room.
void LocalManager::CheckRoom(const std::string& account, const Frame&) {
    if (!IsRunning()) gameServer.PushTo(account, CMD_APPLY_CHECK_ROOM_RSP, pvpproto::CheckRoom());
}

void LocalManager::Rejoin(const std::string& account) {
    const Seat* seat = SeatOf(account);
    if (!seat || seat->hasLeft || !IsRunning()) return;

    VantroPlayerReconnect order;
    order.set_playerIdx(seat->info.index());
    // The room hears of her return before the invitation is sent that lets her connect.
    SendToRoom(CMD_NOTIFY_VANTROSERVER_RECONNECT, order);
    Invite(*seat, /*isReturning=*/true);
}

// ---- From the room server

// No message says that the room's port is open: clients try until it is.
void LocalManager::DescribeRoom(const Frame& request) {
    auto answer = request.As<VantroApplyConnectToPvp>();
    // The exchange opens the room and tells whether it was open before, so a repeated call invites
    // nobody twice. The id is compared first, so another room's call can't open this one.
    if (answer.roomId() != roomId || std::exchange(isOpen, true)) return;

    answer.set_mapid(mapId);
    answer.set_seed(seed);
    // Unlike in an invitation, the codes stay in this list.
    answer.set_players(Players());
    SendToRoom(CMD_VANTRO_CONNECT_TO_PVP_RSP, answer);
    for (const Seat& seat : seats) Invite(seat, /*isReturning=*/false);
}

void LocalManager::AnswerPing(const Frame&) { SendToRoom(CMD_VANTRO_PING_RSP, VantroPingRsp()); }

void LocalManager::AllowRevive(const Frame& request) {
    const auto wish = request.As<VantroReviveReq>();
    if (wish.roomId() != roomId) return;

    VantroReviveRsp answer;
    answer.set_roleId(wish.roleId());
    // Asking charge already takes the money, so it must be asked just once for each wish.
    answer.set_success(!options.charge || options.charge(AccountOf(wish.roleId()), wish.money()));
    SendToRoom(CMD_VANTRO_REVIVE_RSP, answer);
}

void LocalManager::KeepResult(const Frame& request) {
    const auto report = request.As<VantroNotifyPvpResultInfo>();
    if (report.roomId() != roomId) return;

    // Kept even if it has no result part; only the scores below need one.
    results.push_back(report);
    if (!report.has_result()) return;

    // The normal score counts only in co-operative matches. Team scores are taken from teamHistory
    // in KeepOutcome.
    if (const auto& royale = report.result()->chickenHistory())
        TellScore(report.roleId(), royale->score());
    else if (const auto& feats = report.result()->normalAchieve(); feats && IsCooperative(mapId))
        TellScore(report.roleId(), feats->score());
}

void LocalManager::KeepOutcome(const Frame& request) {
    const auto report = request.As<VantroNotifyMgrFightResultAndCreateRoom>();
    if (report.roomId() != roomId || !report.has_Result()) return;

    outcome = *report.Result();
    // From here on nobody is invited back, though the process may still run.
    isOpen = false;
    isOver = true;
    for (const auto& player : outcome->players()) {
        if (!player->players()) continue;
        // Without a team history, the log is read only for a lost match and a ret other than 0. A
        // score from a won one would risk being told twice.
        if (player->teamHistory())
            TellScore(player->players()->roleId(), player->teamHistory()->totalScore());
        else if (!outcome->success() && player->ret() != 0)
            TellScore(player->players()->roleId(), ScoreIn(player->log()));
    }
}

void LocalManager::Dismiss(const Frame& request) {
    const auto farewell = request.As<VantroGameEnd>();
    if (farewell.roomId() != roomId) return;

    // Also done here, because a battle royale sends no outcome that would have ended the match.
    isOpen = false;
    isOver = true;
    SendToRoom(CMD_VANTRO_GAME_END_RSP, farewell);
}
} // namespace Game
