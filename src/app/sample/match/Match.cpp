/*
 * Runs an online match as a set of processes and judges it by their exit codes and logs. The
 * constructor starts the players, and RunUntil then calls Serve again and again, which runs posted
 * work and passes on news from the room's log. Finish waits for the room and then for the players,
 * says the result, and compares the standings in each log with the room's. The calling thread has
 * to keep the match going through RunUntil or Finish, since nothing else here runs the posted
 * work.
 */
#include "app/sample/match/Match.h"
#include "app/sample/match/Scorekeeper.h"
#include "core/text/TableText.h"
#include "engine/bundle/Bundle.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/io/Post.h"
#include "engine/scene/App.h"
#include "game/assets/bundles/BundleEncrypt.h"
#include "game/online/FightInterface.h"
#include <algorithm>
#include <thread>

namespace Sample {
using namespace Engine;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Text::Format;

namespace {
// Each pass of Serve sleeps this long, so RunUntil checks its condition at most about 50 times a
// second.
constexpr auto ServePeriod = 20ms;
constexpr auto MaxLeavingTime = 60s; // for the players, once the room has ended

bool IsTeamFight(int level) { return level > Online::LevelKey::RoyaleId; }

std::string NameOf(int peer) { return peer == Match::Room ? "room" : Format("player{0}", peer); }

// Returns what a line of the room's log says, without the time and the room's id.
std::string_view EntryOf(std::string_view line) {
    // "[7] error: x" gives "error: x". A line without "] " is returned whole.
    const std::size_t idEnd = line.find("] ");
    return idEnd == line.npos ? line : line.substr(idEnd + 2);
}

bool IsFailure(std::string_view entry) { return entry.starts_with("error: ") || entry.starts_with("exception: "); }

bool HasFailures(std::string_view log) {
    return std::ranges::any_of(Text::Pieces(log, "\n"), [](std::string_view line) { return IsFailure(EntryOf(line)); });
}

// Returns true for what a spectator wants to know.
bool IsNews(std::string_view entry) {
    // These words may stand anywhere in the entry, as in "player 1 is offline", while a failure
    // has to begin it.
    constexpr std::string_view News[] = {"the fight begins", " is offline", " is online", "on player reconnect",
                                         "the level has ended"};
    return IsFailure(entry) ||
           std::ranges::any_of(News, [entry](std::string_view words) { return entry.find(words) != entry.npos; });
}

std::string Describe(const datadef::PvpResult& result) {
    if (const auto& royale = result.chickenHistory())
        return Format("rank {0}, {1} kills, {2} damage, score {3}", royale->rank(), royale->kill(), royale->damage(),
                      royale->score());
    const auto& feats = result.normalAchieve();
    return feats
               ? Format("{0} monsters in {1} s, score {2}", feats->totalKillCount(), feats->passTime(), feats->score())
               : "no result";
}

std::string Describe(const datadef::TeamFightHistory& history) {
    // A history without an achievement counts as lost.
    const bool hasWon = history.achieve() && history.achieve()->isWin();
    return Format("{0}, rank {1}, {2} kills, {3} damage, score {4}", hasWon ? "won" : "lost", history.rank(),
                  history.kill(), history.damage(), history.totalScore());
}
} // namespace

void Match::UseTables(const std::string& content, const std::string& package) {
    if (!content.empty()) {
        Path::SetFolders({.app = content});
        return;
    }

    // The source set below reads from this bundle long after the function has returned, so it has
    // to be static. With a content folder the function returns earlier and leaves it alone.
    static Ref<Bundle> tables;
    const std::string assets = package + "/app!assets/";
    const std::string newStyle = assets + "Build/setting.u";
    if (File::Exists(newStyle)) {
        tables = Bundle::Open(newStyle);
    } else {
        // The older package has its tables encrypted, so they are decrypted in memory and opened
        // from there.
        Bytes bytes = File::ReadBytes(assets + "setting.u");
        Game::BundleEncrypt::Decrypt(bytes);
        tables = Bundle::Open(std::move(bytes));
    }
    Game::TableText::SetSource([](std::string_view path) {
        const auto text = tables ? tables->Load<TextAsset>("Assets/_Game/SettingGen/" + std::string(path)) : nullptr;
        return text ? Text::FromBytes(text->Bytes()) : "";
    });
}

// Members are set up in the order of their declaration, so options is complete when ManagerOptions
// and Program read it. The vector begins with an empty pointer for each player, which Start fills.
Match::Match(Options given, Say say)
    : options(std::move(given)), say(std::move(say)), manager(gameServer, ManagerOptions()), players(options.players) {
    Folder::Create(options.folder);
    // Lines left in the folder by an earlier match would be taken for this one's, so the logs are
    // emptied before a process starts.
    for (int peer = Room; peer <= options.players; ++peer) File::Write(LogFile(peer), "");
    for (int player = 1; player <= options.players; ++player) Start(player);
}

std::string Match::LogFile(int peer) const { return Format("{0}/{1}.log", options.folder, NameOf(peer)); }

std::string Match::LogOf(int peer) const { return File::ReadText(LogFile(peer)); }

std::vector<std::string> Match::Program(int peer) const {
    std::vector<std::string> command = options.program;
    const int owner = peer == Room ? 1 : peer; // the room reads the patches that the first player has got
    command.push_back(Format("--data={0}/{1}", options.folder, NameOf(owner)));
    if (options.isTcp) command.push_back("--tcp");
    if (!options.isByHand) command.push_back("--short");
    return command;
}

Game::LocalManager::Options Match::ManagerOptions() const {
    Game::LocalManager::Options wanted{.players = options.players,
                                       .seed = options.seed,
                                       .roomCommand = Program(Room),
                                       .roomLog = LogFile(Room),
                                       .detour = options.detour};
    // Program has given what the room shares with the players; what follows is for the room alone.
    wanted.roomCommand.push_back("--server");
    if (options.hasTools) wanted.roomCommand.push_back("gm=1");
    return wanted;
}

void Match::Start(int player) {
    std::vector<std::string> command = Program(player);
    command.push_back(Format("--game-server=127.0.0.1:{0}", gameServer.Port()));
    command.push_back("--account=" + NameOf(player));
    command.push_back(Format("--join={0}", options.level));
    // With two players and isByHand, player 1 gets a window and player 2 none. Without isByHand,
    // nobody gets one.
    if (player > 1 || !options.isByHand) command.push_back("--headless");
    if (player == 1) command.insert(command.end(), options.firstPlayer.begin(), options.firstPlayer.end());
    if (player == 1 && !options.picture.empty()) command.push_back("--picture=" + options.picture);
    if (player == 1 && options.hasTools) command.push_back("--dev");
    if (player == 1 && !options.toolCommand.empty()) command.push_back("--gm=" + options.toolCommand);
    players[player - 1] = std::make_unique<Process>(command, LogFile(player));
}

void Match::Restart(int player) {
    // The old process has to go first, as the new one uses the same account, data folder and log.
    // A number without a player makes at() throw, 0 too, since -1 becomes a huge index.
    players.at(player - 1)->Kill();
    Start(player);
}

// Empty as long as the peer has not ended, which is not the same as the code 0.
std::optional<int> Match::ExitCode(int peer) {
    return peer == Room ? manager.RoomExitCode() : players[peer - 1]->ExitCode();
}

// A player who ends without having been in the room leaves the others waiting for ever.
bool Match::IsStuck() {
    const auto hasEnded = [](const auto& player) { return player->ExitCode().has_value(); };
    return !manager.HasStartedRoom() && std::ranges::any_of(players, hasEnded);
}

void Match::Serve() {
    std::this_thread::sleep_for(ServePeriod);
    App::RunPosted();

    const std::string log = LogOf(Room);
    // Takes whole lines only and leaves an unfinished one for a later pass. With saidBytes 0 and
    // the log "ab\ncd", end is 2 and saidBytes becomes 3; "cd" waits for its line break.
    for (std::size_t end; (end = log.find('\n', saidBytes)) != std::string::npos; saidBytes = end + 1) {
        const std::string_view entry = EntryOf(std::string_view(log).substr(saidBytes, end - saidBytes));
        if (IsNews(entry)) say("room: " + std::string(entry));
    }
}

bool Match::RunUntil(const std::function<bool()>& isDone) {
    while (!isDone()) {
        // Any exit code of the room ends the wait, even 0. The condition is asked once more, as
        // the room may have ended just after the loop asked it; Finish would otherwise take a good
        // end for a failure.
        if (IsStuck() || ExitCode(Room) || App::IsQuitting()) return isDone();
        Serve();
    }
    return true;
}

bool Match::Finish() {
    const bool hasRoomEnded = RunUntil([&] { return ExitCode(Room) == 0; });
    // One more pass, for what the room has logged or sent since the last one.
    Serve();
    SayResult();
    // After a failed room the players aren't waited for, and Judge reports those that still run.
    if (hasRoomEnded) AwaitPlayers();

    bool isWell = true;
    // &= calls Judge for every peer, where && would stop at the first bad one and hide the faults
    // of the rest.
    for (int peer = Room; peer <= options.players; ++peer) isWell &= Judge(peer);
    say(isWell ? "All peers agree." : "The logs are in " + options.folder + ".");
    return isWell;
}

// A person leaves when she likes.
void Match::AwaitPlayers() {
    // The furthest time there is serves as no limit.
    const auto end = options.isByHand ? Clock::time_point::max() : Clock::now() + MaxLeavingTime;
    const auto isPlaying = [](const auto& player) { return !player->ExitCode(); };
    while (std::ranges::any_of(players, isPlaying) && Clock::now() < end && !App::IsQuitting()) Serve();
}

void Match::SayResult() const {
    // The outcome and the reports are independent: a royale, for one, brings reports without an
    // outcome.
    if (manager.outcome) {
        say(Format("The manager got the outcome of level {0}: {1}.", manager.outcome->levelId(),
                   manager.outcome->success() ? "finished" : "failed"));
        for (const auto& entry : manager.outcome->players())
            if (entry->teamHistory())
                say(Format("  {0}: {1}", entry->players()->name(), Describe(*entry->teamHistory())));
    }
    if (IsTeamFight(options.level) || manager.results.empty()) return;

    say("The manager got these results:");
    for (const auto& report : manager.results)
        say(Format("  {0}: {1}", manager.AccountOf(report.roleId()), Describe(*report.result())));
}

// Says what is wrong with a peer, and returns true if nothing is.
bool Match::Judge(int peer) {
    const auto code = ExitCode(peer);
    // An empty code differs from 0 too, so this also catches a peer that still runs.
    if (code != 0) {
        say(code ? Format("{0} failed with code {1}.", NameOf(peer), *code) : NameOf(peer) + " has not ended.");
        // The room's failures have been said as news already, so its log isn't repeated.
        if (code && peer != Room) say(LogOf(peer));
        return false;
    }

    // A room can end with code 0 and still have logged errors.
    if (peer == Room && HasFailures(LogOf(Room))) {
        say("The room has logged errors.");
        return false;
    }

    // One who has given up needn't have standings that match the room's.
    if (Scorekeeper::HasGivenUp(LogOf(peer))) return true;

    const auto own = Scorekeeper::StandingsIn(LogOf(peer));
    const auto rooms = Scorekeeper::StandingsIn(LogOf(Room));
    if (own.empty()) say(NameOf(peer) + " has no standings.");

    bool agrees = !own.empty();
    // Each of the peer's lines has to be among the room's, in whatever order. Lines that only the
    // room has don't count against the peer. The room itself is compared with its own log, so it
    // can fail here only by having no standings.
    for (const std::string& line : own) {
        if (std::ranges::count(rooms, line) > 0) continue;
        say(Format("{0} differs from the room: {1}", NameOf(peer), line));
        agrees = false;
    }
    return agrees;
}
} // namespace Sample
