#include "game/fight/squad/TeamFormation.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"

namespace Game {
using namespace Engine;

namespace {
// A girl has strayed beyond the first distance from the centre. Her speed rises from there up to the second.
constexpr float StrayMetres = 2.5f;
constexpr float FullPursuitMetres = 4;
constexpr float MaxPursuitBonus = 0.5f;

constexpr float RingRadius = 0.1f;

float PursuitRate(float distance) {
    if (distance <= StrayMetres) return 1;
    if (distance > FullPursuitMetres) return 1 + MaxPursuitBonus;
    return 1 + (distance - StrayMetres) * MaxPursuitBonus / (FullPursuitMetres - StrayMetres);
}

// The tank formation doesn't end drags itself, so the lead ends when the girl stands.
void EndLead(TeamFighting& team, TeamMember& member, float distance) {
    team.ResetFirstMove();
    if (member.isChangedVector) team.ResetVector();
    if (distance < TeamMember::standardVectorStrength || team.AliveGirlCount <= 2) member.SetMoveFirst(false);
}

Vec2 GroundDirection(Vec3 v) { return Vec2{v.x, v.z}.Normalized(); }
} // namespace

void TeamFormation::CheckKeepFormation(TeamFighting& team) {
    for (const auto& member : team.members) {
        if (member->data->IsAssist) continue;

        const float distance = member->GetDistance();
        member->keepFormation = distance > StrayMetres;
        member->SetReturnToRank(!member->keepFormation);
        member->pursueSpeedRate = PursuitRate(distance);
        if (member->keepFormation && member->IsLeader()) team.ChangeLeader(&Check);
        if (team.ChangeFormation && member->MoveFirst() && !member->isMove) EndLead(team, *member, distance);
    }
}

bool TeamFormation::Check(const Ref<TeamMember>& member) {
    return member->IsOnField() && !member->keepFormation && member->returnToRank();
}

void TeamFormation::UpdateTeamMemberPosition(TeamFighting& team) {
    const Vec3 center = team.CenterPosition();
    if (team.AliveGirlCount == 1 || team.Merge) {
        for (const auto& member : team.members) member->MoveTo(center);
        return;
    }

    auto standing = team.members;
    std::erase_if(standing, [](const auto& member) { return member->playerController->CurrHitPoint() <= 0; });
    std::vector<float> angles;
    UpdateAngles(angles, static_cast<int>(standing.size()));

    const Vec3 toLeader = team.leader ? team.leader->Position() - center : Vec3();
    const float firstAngle = Atan2(toLeader.z, toLeader.x) * DegreesPerRadian;
    for (std::size_t slot = 0; slot < standing.size(); ++slot) {
        const Vec3 outward = Rotation::FromAngles(0, firstAngle + angles[slot], 0) * Vec3::Forward;
        standing[slot]->MoveTo(center + Vec3{outward.x, 0, outward.z} * RingRadius);
    }
}

void TeamFormation::UpdateAngles(std::vector<float>& list, int total) {
    list = {0};
    for (int slot = 1; slot < total; ++slot) list.push_back(static_cast<float>(360 * slot / total));
}

Vec3 TeamFormation::LeaderIsTank(const TeamMember& girl, Vec3 moveDir) {
    const TeamFighting& team = *girl.teamFighting;
    const auto nearest = team.GetNearestTarget();
    if (!nearest) return moveDir;

    const Vec3 center = team.CenterPosition();
    const Vec3 toGirl = girl.Position() - center;
    const Vec3 toTarget = nearest->Position() - center;
    if (toTarget.Length() < toGirl.Length()) return moveDir;

    if (girl.IsTank) clockwise = Cross(girl.Object()->Forward(), center).y < 0;
    const Vec3 outward = toGirl.Normalized();
    const Vec3 side = Rotation::About(team.center->Object()->Up(), clockwise ? 90 : -90) * outward;
    if (!girl.IsTank) return moveDir + side * leaderMoveStrength;

    leaderMoveStrength = Dot(GroundDirection(side), GroundDirection(toTarget));
    return moveDir + (side - outward) * leaderMoveStrength;
}
} // namespace Game
