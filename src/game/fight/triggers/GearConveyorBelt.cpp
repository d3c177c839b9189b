/*
 * Carries what stands in its volume along its own forward axis. Contacts add and remove
 * passengers, each marked by a flag component that tells whether its unit has died; Frame drops
 * the stale ones and moves the rest. A horizontal belt uses one fixed speed and scrolls its
 * materials, while other types take a speed from the passenger's place in the box. Girls are also
 * kept in a second list, from which the squad's formation flags are set.
 */
#include "game/fight/triggers/GearConveyorBelt.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/utils/Utils.h"

using Engine::Collider;
using Engine::Ref;
using Engine::Vec3;

REGISTER(Game::GearConveyorBeltFlag, Game::GearConveyorBelt)

namespace Game {
namespace {
constexpr float ScrollPerMetre = 0.8f;

// Frozen or paralysed monsters are still carried along; only their state is left alone.
bool CanReact(const Ref<SchoolAICharacter>& monster) { return monster && !monster->IsFrozen && !monster->IsParalysis; }
} // namespace

void GearConveyorBeltFlag::Created() { controller = Object()->Get<SchoolBaseController>(); }

// An object without a controller, such as a prop, never counts as dead and rides until it leaves
// or is switched off.
bool GearConveyorBeltFlag::IsDead() const { return controller && controller->IsDead(); }

void GearConveyorBelt::Started() { InitMeshMaterals(); }

void GearConveyorBelt::InitMeshMaterals() {
    // Works on a copy, so the configured list does not grow by the renderers found below.
    auto renderers = meshRenderer;
    for (const ObjectRef& object : meshRendererObjects) {
        if (object) std::ranges::copy(object->AllBelow<Engine::MeshRenderer>(), std::back_inserter(renderers));
    }

    for (const auto& renderer : renderers) {
        if (renderer) std::ranges::copy(renderer->OwnMaterials(), std::back_inserter(meshMaterals));
    }
}

void GearConveyorBelt::SetShaderParameterValue(float value) {
    // Stores the new value and compares the old one in a single step, so the call in each frame
    // touches the materials only after a change.
    if (std::exchange(shownValue, value) == value) return;

    // The configured name has no leading underscore: "Speed" addresses "_Speed".
    const Engine::ValueName name("_" + sharderParameter);
    for (const auto& material : meshMaterals) {
        if (material && material->Has(name)) material->SetFloat(name, value);
    }
}

void GearConveyorBelt::Frame() {
    // What goes back to its pool on the belt never reports that it leaves.
    std::erase_if(passengers, [](const auto& one) { return !one || !one->Object()->IsActive() || one->IsDead(); });

    const bool isBelt = conveyorType == EConveyorType::ECT_Horizontal;
    if (isBelt) SetShaderParameterValue(speed * ScrollPerMetre);
    // Repeated in each frame while a single girl rides, so the flags keep matching the squad's
    // current members.
    if (isBelt && !passengers.empty() && girls.size() == 1 && girls.front()) KeepFormation(girls.front()->Team());

    for (const auto& passenger : passengers) {
        const ObjectRef& object = passenger->Object();
        // Off a horizontal belt, only the sign of `speed` matters: it picks the direction, and
        // CalcSpeed gives the amount.
        const float ownSpeed = isBelt ? speed : speed < 0 ? -CalcSpeed(object) : CalcSpeed(object);
        object->SetPosition(object->Position() + Object()->Forward() * ownSpeed * Engine::Time::Delta());
    }
}

float GearConveyorBelt::CalcSpeed(const ObjectRef& target) const {
    const auto box = Object()->Get<Engine::BoxCollider>();
    // Without a box, or with the limits swapped, passengers stay where they are.
    if (!box || minSpeed > maxSpeed) return 0;

    const float length = box->Size().z;
    const Vec3 front = Object()->Position() + Object()->Forward() * (length / 2);
    // The distance behind the front edge, with height ignored: 0 at the front, the full length at
    // the back. In a box 10 m long with speeds from 1 to 5, a passenger in the middle has a depth
    // of 5 and moves at 3, one at the back at 5.
    const float depth = Dot(BulletMath::Horizontal(front - target->Position()), Object()->Forward());
    return length > 0 ? Engine::Lerp(minSpeed, maxSpeed, depth / length) : minSpeed;
}

bool GearConveyorBelt::IsExistPassenger(const ObjectRef& object) const {
    return std::ranges::any_of(passengers, [&](const auto& one) { return one && one->Object() == object; });
}

// Only takes the object off the list; formation and monster states are left to PostExit.
void GearConveyorBelt::PreLeaveConveyor(const ObjectRef& object) {
    std::erase_if(passengers, [&](const auto& one) { return one && one->Object() == object; });
}

void GearConveyorBelt::ContactBegan(Collider& other) {
    // A second entry for the same object would move it twice per frame.
    if (!IsExistPassenger(other.Object())) PostEnter(other);
}

void GearConveyorBelt::ContactEnded(Collider& other) {
    if (IsExistPassenger(other.Object())) PostExit(other);
}

void GearConveyorBelt::PostEnter(Collider& other) {
    const ObjectRef& object = other.Object();
    // Bullets fly on undisturbed.
    if (object->Tag() == Tags::TAG_BULLET) return;

    if (const auto girl = object->Above<SchoolPlayerController>()) {
        Require(girl);
    } else if (const auto monster = object->Above<SchoolAICharacter>(); CanReact(monster)) {
        monster->SwitchFsmState(Tags::FSM_AI_TAKELIFT);
        // The turn is gradual, towards the way the belt runs.
        if (conveyorType == EConveyorType::ECT_Horizontal)
            monster->LookAtRotation(Object()->Rotation(), /*bMoment=*/false);
    }
    // Reuses a flag that the object already carries, so riding again does not pile them up.
    passengers.push_back(Utils::CheckandBindComponent<GearConveyorBeltFlag>(object, /*bEnable=*/true));
}

void GearConveyorBelt::Require(const Ref<SchoolPlayerController>& girl) {
    if (std::ranges::count(girls, girl) == 0) girls.push_back(girl);
    // Runs after the insertion, so a girl who arrives dead is dropped again, and the remaining
    // entries are not null when the front one is used.
    std::erase_if(girls, [](const auto& one) { return !one || one->IsDead(); });
    if (girls.size() == 1) KeepFormation(girls.front()->Team());
}

void GearConveyorBelt::PostExit(Collider& other) {
    const ObjectRef& object = other.Object();
    PreLeaveConveyor(object);

    const auto girl = object->Get<SchoolPlayerController>();
    // She has to be off the list before KeepFormation reads it, or she would still count as
    // riding.
    std::erase(girls, girl);
    // Without `bPostExit` only the lists are updated; a monster stays in the state it was given on
    // entering.
    if (!bPostExit) return;

    if (girl)
        KeepFormation(girl->Team());
    else if (const auto monster = object->Get<SchoolAICharacter>(); CanReact(monster))
        monster->SwitchFsmState(Tags::FSM_AI_THINK);
}

void GearConveyorBelt::KeepFormation(const std::shared_ptr<TeamFighting>& team) const {
    if (!team) return;
    // Those on the belt are released from formation and the others hold it. With one of three
    // girls aboard, she gets false and the other two true; once nobody rides, all get true.
    for (const auto& member : team->members)
        member->keepFormation = std::ranges::count(girls, member->playerController) == 0;
}
} // namespace Game
