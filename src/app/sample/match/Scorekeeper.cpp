/*
 * Prints how each player stood when a level ended, and finds those lines again in a log. LateFrame
 * notices the end and stamps the time, then calls Print after the settling time; Quitting calls it
 * sooner if the process ends first. The static flags hasLevelEnded and hasPrinted keep both steps
 * from repeating. Heading and GivenUp are shared by the printing side and by StandingsIn and
 * HasGivenUp, so the two sides must agree on them.
 */
#include "app/sample/match/Scorekeeper.h"
#include "core/Logger.h"
#include "engine/io/Console.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/KillData.h"

REGISTER(Sample::Scorekeeper)

namespace Sample {
using namespace Engine;
using Game::GameMode, Online::FightConfig, Online::RoomPlayer, Text::Format;

namespace {
constexpr std::string_view Heading = "Standing of player ";
constexpr std::string_view GivenUp = "the player has given up";
// Kept below the server's 2 seconds so that LateFrame normally prints before the room ends, with
// Quitting as the fallback.
constexpr float SettlingSeconds = 1.5f; // the room server ends after 2

std::string HitPoints(const RoomPlayer& player) {
    std::vector<std::string> girls;
    // A fallen member keeps her place in the list, as in "350 / down / 120".
    for (const auto& girl : player.team->members)
        girls.push_back(girl->IsDead() ? "down" : Format("{0}", girl->playerController->DamageCom()->currHitPoint()));
    return Text::Join(girls, " / ");
}

std::string Standing(const RoomPlayer& player) {
    if (FightConfig::isEC()) return Format("rank {0}", player.team->leader->playerController->chickenRecordData->rank);
    if (!FightConfig::isTeamFight()) return Format("hit points {0}, score {1}", HitPoints(player), player.Score());

    const auto record = Online::KillData::Current().GetPlayerData(player.index);
    return Format("hit points {0}, {1} kills, {2} deaths, score {3}", HitPoints(player), record->killCount,
                  record->deathCount, record->totalScore);
}

// The room server's log has the time and the room's id in each line.
void Say(const std::string& line) {
    if (FightConfig::IsServer())
        Game::Logger::Info("{0}", line);
    else
        App::WriteLine(line);
}

// A battle royale goes on without a fallen player, who learns only her own rank.
bool IsKnown(const RoomPlayer& player) {
    // In a battle royale the server leaves out robots and a client prints just its own player; in
    // other modes everyone is printed.
    return !FightConfig::isEC() || (FightConfig::IsServer() ? !player.isRobot : player.IsLocalPlayer());
}
} // namespace

void Scorekeeper::Create() {
    const Ref<SceneObject> object = Scene::New("Scorekeeper");
    Scene::Survive(object);
    object->Add<Scorekeeper>();
}

std::vector<std::string> Scorekeeper::StandingsIn(std::string_view log) {
    std::vector<std::string> lines;
    // Cutting each line at the heading drops the time and the room's id: "21:05:13 [17] Standing
    // of player 2: rank 3" becomes "Standing of player 2: rank 3".
    for (const std::string_view line : Text::Pieces(log, "\n"))
        if (const std::size_t start = line.find(Heading); start != line.npos) lines.emplace_back(line.substr(start));
    return lines;
}

bool Scorekeeper::HasGivenUp(std::string_view log) { return log.find(GivenUp) != log.npos; }

void Scorekeeper::LateFrame() {
    if (!GameMode::instance || !GameMode::IsEnd()) return;
    // The exchange lets this block run on one frame only, so later frames don't move endTime.
    if (!std::exchange(hasLevelEnded, true)) {
        endTime = Time::Real();
        Say("the level has ended");
        if (!FightConfig::IsServer() && GameMode::instance->currEndReson() == Game::emGameEndType::GET_EXIT) {
            Say(std::string(GivenUp));
            // Counts as printed, so neither LateFrame nor Quitting adds standings from a match
            // that this client left early.
            hasPrinted = true;
        }
    }
    // Heals and late bullets would go on changing the numbers, which each peer prints at a moment of its own.
    if (FightConfig::IsServer()) Game::DamageCompent::PauseInvincible = true;
    // With an endTime of 40, the first frame at 41.5 or later prints.
    if (Time::Real() - endTime >= SettlingSeconds) Print();
}

void Scorekeeper::Quitting() {
    if (hasLevelEnded) Print(); // on a busy machine the room may end first
}

void Scorekeeper::Print() {
    if (std::exchange(hasPrinted, true)) return;
    for (const auto& player : Game::Fight::Players())
        if (IsKnown(*player)) Say(Format("{0}{1}: {2}", Heading, player->index, Standing(*player)));
}
} // namespace Sample
