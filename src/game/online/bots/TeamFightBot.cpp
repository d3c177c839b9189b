/*
 * Decides in each physics step whether the machine drives the squad, and where the girl walks.
 * Control is settled first; then UpdateMove stands still, goes on along the current path, or picks
 * a new destination and has WalkTo search a path to it. A destination is not reconsidered while
 * its path lasts, so she heads for where an enemy stood when the path was found.
 */
#include "game/online/bots/TeamFightBot.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "game/online/team/TeamStages.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
using Online::OccupyPoint;

REGISTER(TeamFightBot)

namespace {
constexpr float StrafeDistance = 3; // metres
constexpr float StrafeDegrees = 90;
constexpr float OccupyAgentRadius = 1;
} // namespace

void TeamFightBot::OnFixedUpdate() {
    if (GameMode::Pause() || GameMode::IsEnd() || !FightConfig::OpenBotAI) return;

    // Control is settled before the stage is checked, so a player who comes back gets her squad
    // even when no fight stage is running.
    const bool isInCharge = IsPlayerOffline() || Player()->isRobot;
    TakeControl(isInCharge);
    if (!isInCharge || !Online::BattleTeamFightingStage::Current()) return;

    const SchoolPlayerController& girl = *member->playerController;
    if (girl.CanControllerPlayer() && girl.IsCanMove()) UpdateMove();
}

// Switching the automatic control off also stops the girl and ends her attack.
void TeamFightBot::TakeControl(bool isInCharge) {
    TeamFighting& team = *member->teamFighting;
    // Called on a change only, since switching off in each step would keep stopping a girl whom
    // her player steers.
    if (team.bAutoController != isInCharge) team.SetAutoController(isInCharge);
    // The agent is null until WalkTo first needs it.
    if (agent) agent->SetEnabled(isInCharge);
}

// The old path was searched before her death and need not start where she stands now.
void TeamFightBot::OnRevive() { DropPath(); }

void TeamFightBot::UpdateMove() {
    // Outside the capture mode she shoots standing. The path is kept, so she walks on along it
    // once the firing ends.
    if (member->teamFighting->isFiring && !FightConfig::isOccupy()) {
        member->SetMoveDirection({});
        return;
    }
    if (IsOnPath()) {
        FollowPath();
        return;
    }

    DropPath();
    if (const auto destination = FightConfig::isOccupy() ? OccupyMoveLogic() : FindEnemy())
        WalkTo(*destination);
    else
        member->SetMoveDirection({});
}

void TeamFightBot::WalkTo(Vec3 destination) {
    // Without an agent nothing happens, and the next step tries again. The radius is set only when
    // the agent is fetched.
    if (!agent) {
        agent = member->playerController->navAgent;
        if (!agent) return;
        if (FightConfig::isOccupy()) agent->radius = OccupyAgentRadius;
    }
    if (agent->FindPath(destination, path) != PathState::None) BeginPath();
}

std::optional<Vec3> TeamFightBot::FindEnemy() const {
    const TeamFighting& team = *member->teamFighting;
    const Vec3 selfPos = team.leader->Position();

    std::optional<Vec3> nearest;
    for (const auto& player : Fight::Players()) {
        const Member& enemy = player->team->leader;
        if (player->teamId == team.TeamId || !enemy || enemy->IsDead()) continue;

        const Vec3 position = enemy->Position();
        // Squared lengths sort like the lengths themselves and need no root.
        if (!nearest || (position - selfPos).SquaredLength() < (*nearest - selfPos).SquaredLength()) nearest = position;
    }
    return nearest;
}

// Returns where the first enemy stood whose squad aims at this girl.
std::optional<Vec3> TeamFightBot::FindAttacker() const {
    for (const auto& player : Fight::Players()) {
        const TeamFighting& other = *player->team;
        if (player->teamId != member->teamFighting->TeamId && other.leader && other.target == member->playerController)
            return other.leader->lastPosition;
    }
    return std::nullopt;
}

// The order of the checks is the priority: enter the area, strafe while firing, meet an enemy,
// evade an attacker, else stand.
std::optional<Vec3> TeamFightBot::OccupyMoveLogic() {
    const auto point = Online::OccupyData::Current().GetCurOccupyPoint();
    if (!point) return std::nullopt;

    const Vec3 center = point->postion();
    if (!point->IsInPoint(Player()->index)) return center;
    if (member->teamFighting->isFiring) return leftAndRight();

    if (const auto enemy = FindEnemy()) {
        // The spot on the rim that faces the enemy. With the centre at x = 0, a radius of 10 and
        // an enemy at x = 30, it is x = 10, and she goes there only if 20 squared is below sqrDis.
        const Vec3 rim = center + (*enemy - center).Normalized() * OccupyPoint::Radius;
        if ((*enemy - rim).SquaredLength() < member->autoController->sqrDis()) return rim;
    }
    // The far side of the rim: an attacker at x = 30 sends her to x = -10 with that radius.
    if (const auto attacker = FindAttacker()) return center + (center - *attacker).Normalized() * OccupyPoint::Radius;
    return std::nullopt;
}

Vec3 TeamFightBot::leftAndRight() {
    // The exchange yields the old side and flips it, so the first call turns by 90 degrees, the
    // second by -90.
    const float degrees = std::exchange(runleft, !runleft) ? -StrafeDegrees : StrafeDegrees;
    return Object()->Position() + Headings::Turned(Object()->Forward(), degrees) * StrafeDistance;
}
} // namespace Game
