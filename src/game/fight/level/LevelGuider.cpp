/*
 * Points the squad at its objectives and at distant units with markers around a compass. The two
 * events only store objectives; LateFrame then moves their markers and rebuilds the list of units
 * and the ring in each frame. Directions and distances are measured from the component's own
 * object, but markers are placed around the compass. Ring markers are copied when first needed,
 * then reused or hidden, and the whole set is dispatched with the number of friends among those
 * shown.
 */
#include "game/fight/level/LevelGuider.h"
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"

namespace Game {
using namespace Engine;
REGISTER(LevelGuider, GuideMarkers)

namespace {
constexpr float MinObjectiveDistance = 2; // metres
constexpr float ObjectiveRingScale = 1.5f;
constexpr float MaxSlopeDegrees = 70;
constexpr float MaxGroundDepth = 100; // metres

// The values of SchoolBaseController::UiderType; any other lets the camp decide.
enum UiderType { Hidden = 1, Friend = 2, Foe = 3 };

// An explicit Friend or Foe beats the camp, so a hostage with UiderType 3 counts as a foe.
// Otherwise every camp but the player's, the neutral one and the hostages' is hostile.
bool IsFoe(const SchoolBaseController& unit) {
    using enum ECharacterCamp;
    if (unit.UiderType == Foe || unit.UiderType == Friend) return unit.UiderType == Foe;
    const ECharacterCamp camp = unit.CharacterCamp();
    return camp != ECP_Player && camp != ECP_Neutrally && camp != ECP_Hostage;
}

// Lays the marker on the road below it. On a steep slope it leans by 45 degrees only.
void FitToGround(SceneObject& marker) {
    // The ray starts above the marker, so that a marker level with the road or slightly under it
    // still finds the surface. Without a hit the marker keeps its place and rotation.
    const Hit ground = Physics::Ray(marker.Position() + Vec3::Up, -Vec3::Up, MaxGroundDepth, LayerMasks::Road);
    if (!ground) return;

    Vec3 up = ground.normal;
    // Making the height equal to the horizontal length gives 45 degrees. A normal of (0.96, 0.28,
    // 0) leans by about 74 degrees and becomes (0.71, 0.71, 0).
    if (Angle(up, Vec3::Up) > MaxSlopeDegrees) up = Vec3{up.x, Vec2{up.x, up.z}.Length(), up.z}.Normalized();
    marker.SetPosition(ground.point);
    // The heading is derived from the marker's own right axis, so the marker must already face its
    // goal.
    marker.SetRotation(Rotation::Along(Cross(marker.Right(), up), up));
}
} // namespace

bool LevelGuider::IsGuideActive() { return !Online::FightConfig::IsServer() && !Online::FightConfig::isEC(); }

void LevelGuider::Created() {
    Instance = this;
    markers = std::make_shared<GuideMarkers>();
}

void LevelGuider::Enabled() {
    if (!IsGuideActive()) return;
    GlobalEvent::AddLuaEvent(eEventName::OnShowFbGuideIcon, {this, &LevelGuider::OnShowGuider});
    GlobalEvent::AddLuaEvent(eEventName::OnHideFbGuideIcon, {this, &LevelGuider::OnHideGuider});
}

// Does not ask IsGuideActive, so the handlers go even if its answer has changed since Enabled.
void LevelGuider::Disabled() {
    GlobalEvent::RemoveLuaEvent(eEventName::OnShowFbGuideIcon, {this, &LevelGuider::OnShowGuider});
    GlobalEvent::RemoveLuaEvent(eEventName::OnHideFbGuideIcon, {this, &LevelGuider::OnHideGuider});
}

// Surplus arguments are ignored, and with a single one the second objective stays as it was.
void LevelGuider::OnShowGuider(const Arguments& arguments) {
    for (std::size_t i = 0; i < std::min(arguments.size(), _target.size()); ++i)
        SetObjective(i, arguments[i].As<ObjectRef>());
}

// Number 1 clears only the first slot and 2 only the second. Any other number, like the 0 used for
// fewer than two arguments, clears both.
void LevelGuider::OnHideGuider(const Arguments& arguments) {
    const int number = arguments.size() >= 2 ? arguments[0].As<int>() : 0;
    if (number != 2) SetObjective(0, nullptr);
    if (number != 1) SetObjective(1, nullptr);
}

// Shows the marker at once, but the next LateFrame hides it again if the objective is within
// MinObjectiveDistance.
void LevelGuider::SetObjective(std::size_t index, const ObjectRef& objective) {
    _target[index] = objective;
    if (target) target->SetActive(false);
    if (index < targetModel.size()) targetModel[index]->SetActive(static_cast<bool>(objective));
}

void LevelGuider::LateFrame() {
    if (!IsGuideActive()) return;

    // An empty slot is hidden in each frame, which also covers markers whose objective was never
    // set.
    for (std::size_t i = 0; i < std::min(_target.size(), targetModel.size()); ++i) {
        if (_target[i])
            UpdateObjective(*_target[i], *targetModel[i]);
        else
            targetModel[i]->SetActive(false);
    }
    UpdateEnemy();
}

void LevelGuider::UpdateObjective(const SceneObject& objective, SceneObject& marker) {
    const Vec3 goal = objective.Position();
    const Vec3 way = goal - Object()->Position();
    marker.SetActive(way.Length() > MinObjectiveDistance);

    const Vec3 place = compass->Position() + way.Normalized() * _radius * ObjectiveRingScale;
    marker.SetPosition(place);
    // Looking at the goal from the marker's own height turns it only about the vertical. This must
    // come before FitToGround, which keeps the heading.
    marker.LookAt({goal.x, place.y, goal.z});
    FitToGround(marker);
}

// Lists the foes, the last one found first, and then the others.
void LevelGuider::CollectUnits() {
    units.clear();
    for (const ECharacterCamp camp : {ECharacterCamp::ECP_Enemy, ECharacterCamp::ECP_Hostage}) {
        unitsOfCamp.clear();
        DamageCompentList::Instance().OverlapCamp(unitsOfCamp, camp);
        // Foes go to the front because UpdateEnemy stops at maxWarnEnemy, which leaves the others
        // only the remaining places. Finding foes A and B and then hostage H gives B, A, H.
        for (const auto& unit : unitsOfCamp)
            if (unit && unit->IsAlive() && unit->UiderType != Hidden)
                units.insert(IsFoe(*unit) ? units.begin() : units.end(), unit);
    }
}

void LevelGuider::UpdateEnemy() {
    CollectUnits();

    std::vector<ObjectRef>& all = markers->all;
    int shown = 0;
    int friends = 0;
    for (const auto& unit : units) {
        if (shown >= maxWarnEnemy) break;
        const Vec3 goal = unit->Object()->Position();
        const Vec3 way = goal - Object()->Position();
        // Near units are passed over without using up a place. Both sides are squared, so a range
        // of 6 compares with 36.
        if (way.SquaredLength() < rangeForEnemy * rangeForEnemy) continue;

        if (shown == std::ssize(all)) all.push_back(Scene::Copy(enemyFlag, {.parent = Object()}));
        SceneObject& marker = *all[shown++];
        // The height is dropped to keep the ring level with the compass, while LookAt still tilts
        // the marker towards the unit's real height.
        marker.SetPosition(compass->Position() + Vec3{way.x, 0, way.z}.Normalized() * _radius);
        marker.LookAt(goal);
        marker.SetActive(true);
        if (!IsFoe(*unit)) ++friends;
    }

    for (std::size_t i = shown; i < all.size(); ++i) all[i]->SetActive(false);
    // Sent in each frame, even with nothing shown. The set also holds the hidden markers, so its
    // size is not the number of visible ones.
    Events::Dispatch(Events::Type::OnUpdateFbGuideEnemy, markers, friends);
}
} // namespace Game
