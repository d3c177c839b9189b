#include "game/camera/FightingCamera.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
// The girl who leads a drag keeps a wider spacing at first, which then shrinks with each new direction.
constexpr float LeadSpacingFactor = 2;
constexpr float LeadSpacingDecay = 0.02f;

constexpr float DisplacedMetres = 0.05f;
constexpr float MaxCameraLeadMetres = 10;
} // namespace

Vec3 TeamFighting::CenterPosition() const { return center->Object()->Position(); }

void TeamFighting::SetMoveDirection(Vec3 tmpDirection) {
    const bool isDragging = IsNonZero(tmpDirection);
    isMoving = isDragging;
    if (ChangeFormation || Merge) {
        SteerAsOne(tmpDirection);
        return;
    }

    if (isDragging) {
        if (MoveTimeCount <= 0) ChooseFirstMover(tmpDirection);
        if (AliveGirlCount > 1) MoveTimeCount += Time::Delta();
    } else {
        MoveTimeCount = 0;
        ResetFirstMove();
        if (isChangedVector) ResetVector();
    }
    if (TimeCount > TimeCell) ResetVector();

    const bool isHeadStart = MoveTimeCount < DelayMoveTime;
    for (const Member& member : members) {
        if (!member->FollowsSquad()) continue;
        if (isHeadStart && isDragging && !member->FirstMove) continue; // she keeps her old direction

        if (member->FirstMove && isHeadStart) {
            member->ParaVectorStrength = LeadSpacingFactor;
            member->isChangedVector = true;
            isChangedVector = true;
        } else if (member->FirstMove && MoveTimeCount > DelayMoveTime && member->ParaVectorStrength >= 1) {
            member->ParaVectorStrength -= LeadSpacingDecay;
        }
        member->SetMoveDirection(tmpDirection);
    }
}

void TeamFighting::SteerAsOne(Vec3 direction) {
    for (const Member& member : members) {
        if (!member->FollowsSquad()) continue;

        if (!Merge || member->IsMaster)
            member->SetMoveDirection(direction);
        else
            member->MoveTo(CenterPosition());
    }
}

// The girl who stands most in that direction leads; of equals the last.
void TeamFighting::ChooseFirstMover(Vec3 direction) {
    Member first;
    float smallestAngle = 360;
    for (const Member& member : members) {
        if (!member->FollowsSquad() || !member->Object()->IsActive()) continue;

        const float angle = Angle(member->Position() - CenterPosition(), direction);
        if (angle > smallestAngle) continue;
        smallestAngle = angle;
        first = member;
    }
    if (!first) return;

    first->FirstMove = true;
    first->SetMoveFirst(true);
}

void TeamFighting::ResetVector() {
    for (const Member& member : members) {
        if (member->data->DisableTeamAttr() || !member->isChangedVector) continue;
        member->ParaVectorStrength = 1;
        member->isChangedVector = false;
        isChangedVector = false;
    }
}

void TeamFighting::ResetFirstMove() {
    for (const Member& member : members) member->FirstMove = false;
}

// An online client's squads follow the server's records, except its own while it reports positions.
bool TeamFighting::DecidesMovement() const {
    if (!FightConfig::IsOnlineClient()) return true;
    return IsLocalTeam() && roomPlayer.lock()->moveSyncType == Online::RoomPlayer::MoveSyncType::MovePos;
}

void TeamFighting::MoveMembers(float deltaTime, bool settled) {
    if (AliveGirlCount <= 1) {
        leader->addMoveDir = {};
        leader->DoMove(leader->moveDir, /*force=*/false);
        return;
    }

    for (int i = 0; i < memberCount(); ++i) { // by index, since a blink may set off triggers that change the squad
        const Member member = members[i];
        if (!member->IsOnField()) continue;

        if (IsOpenTeamVec || bAutoController || ChangeFormation || member->keepFormation) {
            member->UpdateTeamMemberVector();
            member->CheckMoveToTarget(target);
            member->AutoMove(deltaTime);
        } else if (settled && CloseTeamVecTime < 1 && member->GetDistance(member->lastPosition) > DisplacedMetres) {
            member->UpdateTeamMemberVector();
            IsOpenTeamVec = true;
        }
        if (CloseTeamVecTime > 0) --CloseTeamVecTime;
    }
}

bool TeamFighting::FormationOpenAndClose() {
    const auto team = GetLocalTeam();
    if (!team) return true;

    const bool wasActive = std::exchange(team->ChangeFormation, team->bTankMode && !team->TargetList.empty());
    TeamMember::SetTank(*team);
    if (!wasActive || team->ChangeFormation || team->isMoving) return true;

    team->IsOpenTeamVec = false;
    for (const Member& member : team->members) member->DoMove({}, /*force=*/true);
    return false;
}

void TeamFighting::UpdateCenterPosition() {
    if (AliveGirlCount < 1 || !leader) return;

    const auto carrier = std::ranges::find_if(members, [](const Member& member) { return member->IsMaster; });
    const Member& first = Merge && carrier != members.end() ? *carrier : leader;
    const Vec3 aboveLeader = first->Position() + Vec3{0, CenterHeight, 0};
    if (AliveGirlCount == 1 || Merge) {
        center->Object()->SetPosition(aboveLeader);
        return;
    }

    Vec3 sum;
    float count = 0;
    for (const Member& member : members) {
        if (!member->IsInFormation() || member->keepFormation || !member->playerController->IsCanMove()) continue;
        sum += member->Position();
        ++count;
    }
    center->Object()->SetPosition(count > 0 ? Vec3{sum.x / count, aboveLeader.y, sum.z / count} : leader->Position());
}

void TeamFighting::UpdateTeamTarget() {
    if (!FightConfig::IsOnline() || IsLocalTeam()) UpdateCameraTarget();

    const auto found = std::ranges::find_if(members, [](const Member& member) {
        return member->IsInFormation() && member->playerController->lastFindTargetTrans;
    });
    target = found == members.end() ? nullptr : (*found)->playerController->lastFindTargetTrans;
}

void TeamFighting::UpdateCameraTarget() {
    TargetList.clear();
    for (const Member& member : members) {
        if (member->IsInFormation() && member->curTarget && std::ranges::count(TargetList, member->curTarget) == 0)
            TargetList.push_back(member->curTarget);
    }
    if (!GameMode::instance || !GameMode::instance->fightCamera) return;

    const Vec3 middle = CenterPosition();
    Vec3 toTargets;
    for (const ObjectRef& enemy : TargetList) toTargets += enemy->Position() - middle;
    if (!TargetList.empty()) toTargets /= static_cast<float>(TargetList.size());

    FightingCamera& camera = *GameMode::instance->fightCamera;
    const float lead = std::min(toTargets.Length(), MaxCameraLeadMetres) * FightingCamera::CameraMovePara;
    camera.haveTarget = !TargetList.empty();
    camera.VectorSum = toTargets + middle;
    camera.boss = FarthestFrom(middle + toTargets.Normalized() * lead);
}

// Returns the girl or target that lies farthest from the point on the ground.
TeamFighting::ObjectRef TeamFighting::FarthestFrom(Vec3 point) const {
    ObjectRef farthest;
    float largest = 0;
    const auto consider = [&](const ObjectRef& object) {
        const Vec3 offset = object->Position() - point;
        const float squared = Vec2{offset.x, offset.z}.SquaredLength();
        if (squared <= largest) return;
        largest = squared;
        farthest = object;
    };

    for (const Member& member : members) {
        if (!member->IsInFormation()) continue;
        consider(member->Object());
        if (member->curTarget) consider(member->curTarget);
    }
    return farthest;
}

TeamFighting::ObjectRef TeamFighting::GetNearestTarget() const {
    ObjectRef nearest;
    float smallest = std::numeric_limits<float>::infinity();
    for (const ObjectRef& enemy : TargetList) {
        if (!enemy) continue;

        const float distance = Distance(enemy->Position(), CenterPosition());
        if (distance >= smallest) continue;
        smallest = distance;
        nearest = enemy;
    }
    return nearest;
}

TeamFighting::Member TeamFighting::FindNearestMember(Vec3 position) const {
    Member nearest;
    float smallest = std::numeric_limits<float>::infinity();
    for (const Member& member : members) {
        const float squared = (member->Position() - position).SquaredLength();
        if (member->data->DisableTeamAttr() || squared >= smallest) continue;
        smallest = squared;
        nearest = member;
    }
    return nearest;
}

Vec3 TeamFighting::GetAliveGirlForward() const {
    Vec3 sum;
    float count = 0;
    for (const Member& member : members) {
        if (!member->IsInFormation()) continue;
        sum += member->Object()->Forward();
        ++count;
    }
    if (count == 0) return {};

    const Vec3 mean = sum / count;
    return Near(mean, Vec3()) && leader ? leader->Object()->Forward() : mean;
}
} // namespace Game
