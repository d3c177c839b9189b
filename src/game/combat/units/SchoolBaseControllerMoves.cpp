// Blinks, push-backs, pulls and conveyor drift.
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/skills/Tags.h"
#include "game/combat/units/UnitMath.h"
#include "game/config/records/Skills.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/MoveController.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"

using namespace Engine;
using namespace Game;
using UnitRef = SchoolBaseController::UnitRef;

namespace {
// All in metres.
constexpr float BlinkWallGap = 0.5f;
// Also used to set a pulled unit back down after a climb.
constexpr float LandingHeight = 0.15f; // above the road
constexpr float MaxPullClimb = 0.5f;
constexpr float MaxPushGoalOffset = 4; // from the end of a push to the navigation mesh
constexpr float PushEdgeGap = 0.4f;    // a push stops so far before the mesh's edge
constexpr float PushProbeGap = 0.2f;

// The square of 0.01 metres per second; a slower conveyor counts as standing still.
constexpr float MinSquaredConveyorSpeed = 0.0001f;
constexpr std::size_t MaxBlinkHits = 16;
constexpr int BlinkDirections = 8; // that a monster tries around its target

Vec3 AboveRoad(Vec3 point, float height) {
    SchoolTools::PutOnTerrain(point, LayerMasks::Road, height);
    return point;
}

// Paths that are only tested go here, so that their corners are allocated once.
NavigationPath& ScratchPath() {
    // Each search overwrites the last one, so callers may use the returned state but must not keep
    // the corners.
    static NavigationPath path;
    return path;
}

PathState PathBetween(Vec3 from, Vec3 to) {
    return Navigation::FindPath(from, to, Navigation::AllAreas, ScratchPath());
}

// Triggers and dropped items let a blink through, and so do bullets, whose collider may sit on the
// bullet's object or on a direct child of it.
bool StopsBlinks(const SceneObject& object) {
    if (object.Tag() == Tags::TAG_TRIGGER || object.Tag() == Tags::TAG_DROPITEM) return false;
    const auto parent = object.Parent();
    return !object.Get<SchoolBulletBase>() && !(parent && parent->Get<SchoolBulletBase>());
}

// Returns the first thing that a ball of the unit's radius meets when it rolls on from `start`.
Hit FindWall(Vec3 start, Vec3 forward, float distance, float radius) {
    const auto mask = static_cast<std::uint32_t>(LayerMasks::Default | LayerMasks::DiyWall | LayerMasks::Destructible);
    std::array<Hit, MaxBlinkHits> buffer;
    // The ball starts one radius behind `start`, so that a wall touching the unit is met on the
    // way and not overlapped from the outset. With radius 0.5 and distance 3 it rolls 3.5, and a
    // hit at 2 lies 1.5 ahead of the start. Hits within the first 0.5 are dropped as lying behind
    // it. Raising it by the radius keeps it from cutting into level ground.
    const int count = Physics::SphereAll(start - forward * radius + Vec3::Up * radius, radius, forward,
                                         radius + distance, buffer, mask, Triggers::Skip);

    for (const Hit& hit : std::span(buffer).first(static_cast<std::size_t>(count)))
        if (hit.distance > radius && StopsBlinks(*hit.collider->Object())) return hit;
    return {};
}

// Picks one of the listed angles with the unit's own random source; an empty list gives 0 and
// draws nothing.
float DrawHomingAngle(const BlinkBaseInfo& info, DamageCompent& unit) {
    if (info.HomingAngles.empty()) return 0;
    const int drawn = unit.random.Range(0, static_cast<int>(info.HomingAngles.size()));
    return static_cast<float>(info.HomingAngles[static_cast<std::size_t>(drawn)]);
}

// Returns where `unit` touches `target`, `angle` degrees off the target's facing.
Vec3 PlaceBeside(const SchoolBaseController& target, const SchoolBaseController& unit, float angle) {
    // An angle of 0 is right in front of the target and 180 behind its back. With radii of 0.5 and
    // 1, the centres end up 1.5 metres apart.
    const Vec3 side = target.Object()->Rotation() * Rotation::About(Vec3::Up, angle) * Vec3::Forward;
    return target.Object()->Position() + side * (unit.CollideRadius + target.CollideRadius);
}

// A monster blinks only where it could walk.
Routine DoBlink2Target(UnitRef monster, BlinkBaseInfo info, UnitRef target, float angle) {
    if (monster->navObstacle && monster->navObstacle->IsEnabled()) {
        monster->navObstacle->SetEnabled(false);
        co_await NextFrame(); // until the mesh has closed below the monster
        // The target can disappear during the frame of waiting.
        if (!target) co_return;
    }

    // Tries places 45 degrees apart, beginning with the drawn angle: 90, 135, 180 and so on. A
    // path that gets only part of the way does not count.
    for (int i = 0; i < BlinkDirections; ++i) {
        const Vec3 goal = PlaceBeside(*target, *monster, angle + 360.0f / BlinkDirections * static_cast<float>(i));
        if (PathBetween(monster->Object()->Position(), goal) != PathState::Complete) continue;
        monster->BlinkTo(info, goal);
        co_return;
    }
    // With none of the places within reach, the monster goes to the target's own position.
    monster->BlinkTo(info, target->Object()->Position());
}

// A partial path is enough here, unlike for a blink, but the straight line to the goal must be
// clear, because a push does not go round corners.
bool CanBePushedTo(const NavigationAgent& agent, Vec3 goal) {
    const NavigationPoint onMesh = Navigation::Nearest(goal, MaxPushGoalOffset);
    return agent.FindPath(onMesh ? onMesh.point : goal, ScratchPath()) != PathState::None &&
           !agent.Straight(goal).blocked;
}

bool HasGroundAhead(Vec3 position, Vec3 velocity, float radius) {
    const NavigationPoint edge = Navigation::NearestEdge(position);
    if (!edge) return false;

    const Vec3 toEdge = edge.point - position;
    // An edge stops the push only when the unit moves towards it, so a unit standing at an edge
    // can still be pushed away. With a radius of 0.5, this starts at 0.9 metres.
    if (toEdge.Length() <= radius + PushEdgeGap && Angle(toEdge, velocity) <= 90) return false;
    // Probes a little beyond the body, 0.7 metres ahead for a radius of 0.5.
    return PathBetween(position, position + velocity.Normalized() * (radius + PushProbeGap)) != PathState::None;
}
} // namespace

// Finds where a straight blink ends: at full distance, or before the first wall in the way. A unit
// with a navigation agent is then put on the nearest point of the mesh, if there is one within
// `distance`.
Vec3 SchoolBaseController::GetForwardPosition(Vec3 start, Vec3 forward, float distance) const {
    Vec3 end = AboveRoad(start, CollideRadius) + forward * distance;
    // Leaves room for the body and a gap: with a radius of 0.5, the end lies 1 metre before the
    // point of contact.
    if (const Hit wall = FindWall(start, forward, distance, CollideRadius))
        end = AboveRoad(wall.point, CollideRadius) - forward * (CollideRadius + BlinkWallGap);

    if (!navAgent) return end;
    const NavigationPoint onMesh = Navigation::Nearest(end, distance);
    return onMesh ? onMesh.point : end;
}

void SchoolBaseController::Blink(const BlinkBaseInfo& info, Vec3 baseForward, const UnitRef& target) {
    const int angle = info.Angle >= 1 && damageCom ? damageCom->random.Range(-info.Angle, info.Angle) : 0;
    const Vec3 direction = (Rotation::About(Vec3::Up, static_cast<float>(angle)) * baseForward).Normalized();
    Vec3 end = GetForwardPosition(Object()->Position(), direction, info.Distance);

    // Too close to the target, the end is worked out again from the target's centre, outwards in
    // the same direction. With MinDis 3, an end 1 metre away moves out to 3, or less if a wall is
    // in the way.
    if (target && info.MinDis > 0) {
        const Vec3 center = target->Object()->Position();
        if (Distance(end, center) < info.MinDis)
            end = GetForwardPosition(center, (end - center).Normalized(), info.MinDis);
    }
    BlinkTo(info, end);
}

// The order matters: the start effect and the start skill belong to the old place and must come
// before the move, the end effect after it.
void SchoolBaseController::BlinkTo(const BlinkBaseInfo& info, Vec3 targetPos) {
    ShowShortEff(info.StartEff, std::nullopt, /*scale=*/1);
    // The local copy keeps the component alive while the skill is cast. StartSkill holds a skill
    // and its level; a shorter list or an id of 0 casts nothing.
    if (const auto com = damageCom; com && info.StartSkill.size() >= 2 && info.StartSkill[0] > 0)
        com->CastSkill(info.StartSkill[0], info.StartSkill[1]);

    // Gets both ends of the jump, so it has to run while the unit is still at the old place.
    if (characterController()) MoveController::EnabledTriggerEvent(*mover, Object()->Position(), targetPos);
    Object()->SetPosition(AboveRoad(targetPos, LandingHeight));
    ShowShortEff(info.EndEff, std::nullopt, /*scale=*/1);
}

void SchoolBaseController::Blink2Target(const BlinkBaseInfo& info, const UnitRef& target) {
    if (!target || !damageCom) return;

    const float angle = DrawHomingAngle(info, *damageCom);
    // Monsters need a routine, since they may have to wait a frame for the mesh. Other units blink
    // at once, along a straight line that a wall can cut short.
    if (dynamic_cast<SchoolAIController*>(this)) {
        Start(DoBlink2Target(this, info, target, angle));
        return;
    }

    const Vec3 way = PlaceBeside(*target, *this, angle) - Object()->Position();
    BlinkTo(info, GetForwardPosition(Object()->Position(), way.Normalized(), way.Length()));
}

// Only prepares the push, which UpdatePushBack then carries out. A new push replaces a running
// one, and a negative distance moves the unit against `direction`.
void SchoolBaseController::BeRepeled(float distance, float seconds, Rotation direction, bool isNoExecuteOnline) {
    if (distance == 0 || seconds <= 0 || !isBeRepeled) return;
    if (isNoExecuteOnline && (IsOnline() || GetIsInEvadeState())) return;

    const Vec3 way = direction * (Vec3::Forward * distance);
    // Refused as a whole when the goal cannot be reached, rather than shortened.
    if (navAgent && navAgent->IsActive() && !CanBePushedTo(*navAgent, Object()->Position() + way)) return;
    BeRepeledTime = seconds;
    // For example, 3 metres in 0.5 seconds give a speed of 6.
    BeRepeledSpeed = OnGround(way / seconds);
}

void SchoolBaseController::UpdatePushBack() {
    if (characterController()) {
        // The mover has to be on to move the unit, and the obstacle off, because it would cut the
        // mesh that HasGroundAhead searches from this spot.
        mover->SetEnabled(true);
        if (navObstacle) navObstacle->SetEnabled(false);
        // The last step covers just the time that is left: with 0.01 seconds remaining in a frame
        // of 0.03, a third of a full step. So the frame rate does not lengthen the push. Where the
        // ground ends, the unit stands still while the time runs on.
        if (HasGroundAhead(Object()->Position(), BeRepeledSpeed, CollideRadius))
            mover->Move(BeRepeledSpeed * std::min(BeRepeledTime, Time::Delta()));
    }

    // A girl is rescued where the push has left her.
    BeRepeledTime -= Time::Delta();
    if (BeRepeledTime < 0 && PlayerController && IsDead() && Online::FightConfig::IsServer())
        PlayerController->member->DeathPos = Object()->Position();
}

void SchoolBaseController::DoMove(float distance, Vec3 targetPoint) {
    if (GetIsInEvadeState() || !characterController() || !mover->IsEnabled()) return;

    const Vec3 before = Object()->Position();
    mover->Move(OnGround(targetPoint - before).Normalized() * distance);
    const Vec3 after = Object()->Position();
    // The mover may climb onto things in its way. A rise of more than half a metre in one step
    // puts the unit back on the road, while smaller ones, such as slopes, are kept.
    if (after.y > before.y + MaxPullClimb) Object()->SetPosition(AboveRoad(after, LandingHeight));
}

void SchoolBaseController::SetConveyorSpeed(int speedX, int speedZ) {
    // The y part stays 0, so a conveyor carries units sideways but does not lift them.
    m_ConveyorSpeed = {SchoolTools::Int2Rate(speedX), 0, SchoolTools::Int2Rate(speedZ)};
}

bool SchoolBaseController::IsOnConveyor() const {
    return IsOnline() && m_ConveyorSpeed.SquaredLength() > MinSquaredConveyorSpeed;
}

void SchoolBaseController::UpdateConveyor() {
    if (IsOnConveyor() && characterController()) mover->Move(m_ConveyorSpeed * Time::Delta());
}
