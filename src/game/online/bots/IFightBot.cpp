/*
 * Holds what the bots of both modes share: choosing the bot for a mode, binding it to a girl and
 * walking her along a path corner by corner. A subclass computes the path, calls BeginPath, and
 * then calls FollowPath in each step while IsOnPath holds.
 */
#include "game/online/bots/IFightBot.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/ECBotController.h"
#include "game/online/bots/TeamFightBot.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
constexpr float CornerReachedDistance = 1; // metres
constexpr float ProgressDistance = 2;
constexpr float MaxStuckSeconds = 3;
} // namespace

template <class Reader>
void IFightBot::DescribeMembers(Reader& d) {
    // Both overloads go by one name, so the signature must be spelled out to pick each.
    d.Member("SetMember", Overload<void(const Member&)>(&IFightBot::SetMember));
    d.Member("SetMember", Overload<void(const Member&, const std::vector<int>&, int)>(&IFightBot::SetMember));
    MEMBERS(IFightBot, OnFixedUpdate, OnRevive, PathFindMove)
    PROPERTIES(IFightBot, IsPlayerOffline)
}

REGISTER(IFightBot)

Ref<IFightBot> IFightBot::AddTo(SceneObject& girl) {
    if (FightConfig::isEC()) return girl.Add<ECBotController>();
    if (FightConfig::isTeamFight()) return girl.Add<TeamFightBot>();
    return nullptr;
}

void IFightBot::SetMember(const Member& girl) {
    member = girl;
    path.Clear();
    PrePos = girl->Position();
}

std::shared_ptr<Online::RoomPlayer> IFightBot::Player() const {
    // The squad holds its player weakly, so the player can be gone while the bot still runs.
    auto player = member->teamFighting->roomPlayer.lock();
    if (!player) throw Error("the bot's squad has no room player");
    return player;
}

bool IFightBot::IsPlayerOffline() const { return Player()->onlineState() == Online::OnlineState::Offline; }

bool IFightBot::IsOnPath() const { return !NowMoveEnd && NowMoveId < path.corners.size(); }

void IFightBot::FollowPath() {
    PrePos = member->Position();
    // Needs IsOnPath to be true, as the index is not checked here. Reaching the last corner raises
    // it to the number of corners, which ends the path.
    const Vec3 toCorner = path.corners[NowMoveId] - PrePos;
    if (toCorner.Length() > CornerReachedDistance)
        member->SetMoveDirection(toCorner);
    else
        ++NowMoveId;

    // Progress is measured from a fixed mark, not from step to step, so a girl who circles within
    // 2 metres of it for over 3 seconds also counts as stuck.
    if (Distance(PrePos, lastProgressPos) >= ProgressDistance) {
        lastProgressPos = PrePos;
        HasAtSamePosTime = 0;
        return;
    }
    HasAtSamePosTime += Time::StepLength();
    if (HasAtSamePosTime > MaxStuckSeconds) NowMoveEnd = true;
}

void IFightBot::BeginPath() {
    NowMoveEnd = false;
    NowMoveId = 0;
    // Without a fresh mark and clock, time spent stuck on the last path would count against this
    // one.
    lastProgressPos = member->Position();
    HasAtSamePosTime = 0;
}

void IFightBot::DropPath() {
    path.Clear();
    NowMoveEnd = true;
    NowMoveId = 0;
}
} // namespace Game
