// Turning a monster's body, or its turret.
#include "engine/time/Time.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/utils/Utils.h"

using namespace Engine;

constexpr float MinTurnDegrees = 1;
constexpr float TurretRate = 10; // of the remaining angle, a second

void SchoolAICharacter::LookAtPawn(const ObjectRef& trans, bool bMoment) {
    if (trans) LookAtPosition(trans->Position(), bMoment);
}

void SchoolAICharacter::LookAtPosition(Vec3 pos, bool bMoment) {
    // The zero vector stands for no target. Refusing also ends a smooth turn that is still under
    // way.
    if (pos == Vec3{} || stillStatic || Controller()->IsDestructible()) {
        bRotating = false;
        return;
    }

    desiredRotation = Headings::Facing(Object()->Position(), pos);
    if (bMoment)
        Object()->SetRotation(desiredRotation);
    else
        BeginTurn();
}

void SchoolAICharacter::LookAtRotation(Rotation rotation, bool bMoment) {
    desiredRotation = rotation;
    // Unlike LookAtPosition, this ignores stillStatic. A turn below one degree is dropped even
    // when it should be immediate.
    if (!BeginTurn() || !bMoment) return;

    Object()->SetRotation(desiredRotation);
    bRotating = false;
}

// Returns false if there is too little to turn.
bool SchoolAICharacter::BeginTurn() {
    // With a turret, beginRotation tracks where the turret faces and must not be overwritten with
    // the body's rotation.
    if (!rotateBoomTransfrom()) beginRotation = Object()->Rotation();
    beginTime = Time::Now();
    bRotating = Angle(beginRotation, desiredRotation) >= MinTurnDegrees;
    return bRotating;
}

void SchoolAICharacter::UpdateRotate() {
    if (!bRotating || _rotateBoomTransfrom) return;

    // The time is the same for any angle: at lerpTime 5 and scale 1 a turn takes 0.2 seconds and
    // is half done after 0.1.
    const float share = (Time::Now() - beginTime) * lerpTime * rotateSpeedScale;
    if (share <= 0.001f) return;
    bRotating = share < 1;
    Object()->SetRotation(Lerp(beginRotation, desiredRotation, Clamp01(share)));
}

const SchoolAICharacter::ObjectRef& SchoolAICharacter::rotateBoomTransfrom() {
    if (!_bRotateBoom || _rotateBoomTransfrom || !isInited) return _rotateBoomTransfrom;

    if (!rotateBoomName.empty()) _rotateBoomTransfrom = Game::Utils::SearchHierarchyForBone(Object(), rotateBoomName);
    // A failed search is remembered, so LateFrame doesn't repeat it every frame.
    _bRotateBoom = static_cast<bool>(_rotateBoomTransfrom);
    if (_bRotateBoom) {
        beginRotation = Object()->Rotation();
        rotateBoomEulerAngles = _rotateBoomTransfrom->LocalAngles();
    }
    return _rotateBoomTransfrom;
}

void SchoolAICharacter::LateFrame() {
    const ObjectRef& turret = rotateBoomTransfrom();
    if (!turret) return;

    // At 60 frames a second this covers a sixth of the remaining angle, so the turret slows as it
    // closes in.
    beginRotation = Slerp(beginRotation, desiredRotation, Time::Delta() * TurretRate);
    if (Angle(beginRotation, desiredRotation) < MinTurnDegrees) bRotating = false; // actions wait for the turn's end

    Vec3 angles = rotateBoomEulerAngles;
    float& turning = rotateAxis == 1 ? angles.x : rotateAxis == 3 ? angles.z : angles.y;
    // The bone's angle is relative to the body: heading 90 with the body at 30 gives 60, plus the
    // offset.
    turning = offsetRotate + beginRotation.Angles().y - Object()->Angles().y;
    turret->SetLocalAngles(angles);
}
