// Actions that turn or place a monster directly, without its navigation agent.
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/effects/EffectPool.h"
#include "game/fight/ai/AI_Base.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Game::Utils;
using Headings::Facing;

// Turns the monster through an angle. Nothing but the end of the turn finishes it.
struct AI_CustomRotate final : AI_Base {
    float rotateAngle = 0; // degrees, positive to the right
    float speed = 10;      // degrees a second
    bool moment = false;   // jumps to the end
    bool BFirstLookTarget = false;

    // Enter fixes endYaw once, and OnUpdate advances its own yaw instead of reading the object's,
    // so a heading set elsewhere during the turn doesn't change where it ends.
    float yaw = 0;
    float endYaw = 0;

    void Enter() override {
        // FinishAction is empty in this type, so an angle of 0 has to end through Finish.
        if (rotateAngle == 0) {
            Finish();
            return;
        }

        // The angle then counts from the direction of the target instead of the present heading:
        // -90 leaves the target on the monster's right. Without a target the present heading
        // counts.
        if (BFirstLookTarget && Target()) Object()->SetForward(Target()->Position() - Position());
        yaw = Object()->Angles().y;
        endYaw = yaw + rotateAngle;
        TurnToYaw(yaw, /*isAtOnce=*/true);
    }

    void OnUpdate() override {
        // While the character is rotating by other means no step is taken. The turn keeps its yaw
        // and goes on from there afterwards.
        if (character()->bRotating) return;

        // At 10 degrees a second a frame of 0.02 seconds turns 0.2 degrees, so a turn of 90 takes
        // about nine seconds.
        yaw = moment ? endYaw : Headings::Towards(yaw, endYaw, speed * Time::Delta());
        TurnToYaw(yaw, /*isAtOnce=*/true);
        // The exact comparison needs the last step to land on endYaw itself. A step that only came
        // close would keep the action open.
        if (yaw == endYaw) Finish();
    }

    // Left empty so that a call from outside can't cut the turn short. Enter and OnUpdate
    // therefore call Finish directly.
    void FinishAction() override {}

    DESCRIBE(AI_CustomRotate, (AI_Base), rotateAngle, speed, moment, BFirstLookTarget)
};

// Turns the monster towards a named object of the level.
struct AI_LookAtPiont final : AI_Base {
    static constexpr float MinRotateSpeed = 0.001f;

    std::string piontName;
    float rotateSpeed = 0; // of the remaining angle, a second; 0 turns at once

    Rotation targetRotation;

    void Enter() override {
        if (!CheckLogic()) return;

        const Ref<SceneObject> point = piontName.empty() ? nullptr : Scene::Find(piontName);
        // Only a slow turn stays open for OnUpdate. Its goal is computed once, so a point that
        // moves later isn't followed.
        if (point && rotateSpeed > MinRotateSpeed) {
            targetRotation = Facing(Position(), point->Position());
            return;
        }

        // A missing or unnamed point turns nothing, and the action still finishes, so the state
        // isn't held up.
        if (point) Object()->SetForward(Headings::Flat(point->Position() - Position()));
        FinishAction();
    }

    // Each frame covers a share of what remains: at rotateSpeed 2 and 0.02 seconds that is 4%, so
    // 90 degrees shrink to 86.4, then to about 82.9. The steps get ever smaller, which is why the
    // end is judged by nearness and not by equality.
    void OnUpdate() override {
        if (Near(Object()->Rotation(), targetRotation))
            FinishAction();
        else
            Object()->SetRotation(Slerp(Object()->Rotation(), targetRotation, Time::Delta() * rotateSpeed));
    }

    DESCRIBE(AI_LookAtPiont, (AI_Base), piontName, rotateSpeed)
};

// Turns the monster towards its target, and says whether it got there in time.
struct AI_RotateLookatTarget final : AI_Base {
    // Closer than this counts as facing the target, so the last degrees are not turned.
    static constexpr float FacingDegrees = 10;

    MachineEvent yesEvent, noEvent;
    float rotateSpeed = 1; // of the remaining angle, a second
    std::string animState;
    float rotateLimitTime = 5; // seconds

    float elapsTime = 0;

    void Enter() override {
        if (!CheckLogic()) return;
        // The count must restart with each entry, or time spent in an earlier one would use up the
        // limit.
        elapsTime = 0;
        if (!animState.empty()) character()->PlayAnimation(animState);
    }

    void OnUpdate() override {
        elapsTime += Time::Delta();
        // The time limit is tested before the angle, so a monster that would face its target only
        // after the limit still reports noEvent. A target exactly at the origin counts as none.
        if (elapsTime > rotateLimitTime || !Target() || Target()->Position() == Vec3{})
            Report(noEvent);
        else
            LookTarget(*Target());
    }

    // The direction is computed anew in each frame, so a moving target is followed. At rotateSpeed
    // 1 a gap of 60 degrees falls below 10 after about 1.8 seconds, well within the default limit
    // of 5.
    void LookTarget(const SceneObject& target) {
        const Rotation facing = Facing(Position(), target.Position());
        if (Angle(Object()->Rotation(), facing) < FacingDegrees)
            Report(yesEvent);
        else
            Object()->SetRotation(Lerp(Object()->Rotation(), facing, Time::Delta() * rotateSpeed));
    }

    void Report(const MachineEvent& outcome) {
        Send(outcome);
        FinishAction();
    }

    DESCRIBE(AI_RotateLookatTarget, (AI_Base), yesEvent, noEvent, rotateSpeed, animState, rotateLimitTime)
};

// Moves the monster straight to, or in circles round, an object or another monster. The agent stays off afterwards.
class AI_MoveByCustom final : public AI_Base {
  public:
    AIData::MoveType moveType = AIData::MoveType::Line;
    AIData::PointInfo point;
    float radius = 0;            // of the circle, or how far short of the point a line ends
    Bindable<Vec3> lockRotation; // angles that the monster takes on entry
    float speed = 1;             // metres a second on a line, degrees a second on a circle
    bool UseTime = false;        // a line takes MoveTime seconds instead
    float MoveTime = 0;
    Vec2 centerOffset;
    int circleCount = 1;
    AIData::Axis axisRotate = AIData::Axis::x;
    std::string animState;

    void OnUpdate() override {
        // This comes first because both kinds of step read the centre's position.
        if (IsCentreGone()) {
            FinishAction();
            return;
        }

        // Repeated in each frame, so that an agent switched on again meanwhile doesn't compete
        // with the positions set here.
        SetAgentEnabled(false);
        if (moveType == AIData::MoveType::Circle)
            StepOnCircle();
        else if (moveType == AIData::MoveType::Line)
            StepOnLine();
    }

  protected:
    void Enter() override {
        if (!UpdateTarget()) {
            FinishAction();
            return;
        }

        if (!animState.empty()) character()->PlayAnimation(animState);
        if (lockRotation.IsSet()) Object()->SetAngles(lockRotation.Get());
        // For a timed line, speed is overwritten on entry from the distance at that moment: 6
        // metres in 3 seconds give 2 metres a second. If the centre moves, the real duration
        // differs. A MoveTime of 0 or less gives a speed so high that the first step arrives.
        if (moveType == AIData::MoveType::Circle)
            BeginCircle();
        else if (UseTime)
            speed = MoveTime > 0 ? Distance(Position(), LineGoal()) / MoveTime : std::numeric_limits<float>::max();
        SetAgentEnabled(false);
    }

  private:
    // A path wins over a monster id. In that case centreMonster is cleared, so one left from an
    // earlier entry can't end the move through IsCentreGone.
    bool UpdateTarget() {
        const bool isMonster = point.path.empty() && point.monsterId > 0;
        centreMonster = isMonster ? Game::DamageCompentList::Instance().FindByMonsterId(point.monsterId) : nullptr;
        centre = centreMonster ? centreMonster->TransController() : nullptr;
        if (!point.path.empty()) centre = Scene::Find(point.path);
        return static_cast<bool>(centre);
    }

    // A monster that was removed alive has lost its index, and its object lies far off in the pool.
    bool IsCentreGone() const {
        return !centre || (centreMonster && (centreMonster->IsDead() || centreMonster->Index == 0));
    }

    // The goal lies on the line from the centre to the monster, radius metres from the centre.
    // From 10 metres away with radius 2 the monster walks 8; from 1 metre away it backs off by 1.
    Vec3 LineGoal() const { return centre->Position() + (Position() - centre->Position()).Normalized() * radius; }

    void StepOnLine() {
        const Vec3 way = LineGoal() - Position();
        const float step = speed * Time::Delta();
        // The last step is cut to the remaining way, so the monster doesn't overshoot: with 0.06
        // metres left and a step of 0.1 it moves 0.06 and finishes.
        const bool arrives = step >= way.Length();
        Object()->SetPosition(Position() + (arrives ? way : way.Normalized() * step));
        if (arrives) FinishAction();
    }

    void BeginCircle() {
        const Vec3 offset = Position() - centre->Position();
        totalAngle = 0;
        if (axisRotate == AIData::Axis::y)
            curAngle = Atan2(offset.z - centerOffset.y, offset.x) * DegreesPerRadian;
        else if (axisRotate == AIData::Axis::x)
            curAngle = Atan2(offset.y - centerOffset.y, offset.z) * DegreesPerRadian;
        else
            Game::Logger::Error("not implement.");
    }

    void StepOnCircle() {
        const float step = speed * Time::Delta();
        curAngle += step;
        // The absolute value lets a negative speed circle the other way and still reach the end.
        totalAngle += std::abs(step);

        // The distance comes from radius, not from where the monster stood, so the first step puts
        // it on the circle at once.
        const float along = radius * Cos(curAngle * Degree);
        const float across = radius * Sin(curAngle * Degree);
        if (axisRotate == AIData::Axis::y)
            Object()->SetPosition(centre->Position() + Vec3{along, centerOffset.y, across});
        else if (axisRotate == AIData::Axis::x)
            Object()->SetPosition(centre->Position() + Vec3{centerOffset.x, centerOffset.y + along, across});
        else
            Game::Logger::Error("not implement.");

        // A circleCount below 1 counts as one circle. Two circles at 90 degrees a second last 8
        // seconds.
        if (totalAngle >= 360.0f * static_cast<float>(std::max(circleCount, 1))) FinishAction();
    }

    Ref<SceneObject> centre;
    // Stays null when the centre is a named object; then only the object itself is checked.
    std::shared_ptr<Game::DamageCompent> centreMonster;
    float curAngle = 0;   // degrees
    float totalAngle = 0; // degrees since the entry

    DESCRIBE(AI_MoveByCustom, (AI_Base), moveType, point, radius, lockRotation, speed, UseTime, MoveTime, centerOffset,
             circleCount, axisRotate, animState)
};

// Lets the monster vanish and reappear at a point of the level, between two optional animations.
class AI_Blink final : public AI_Base {
  public:
    std::string aimName;        // a path below the object of the level's first state machine
    bool isFace2Player = false; // offline only; otherwise it takes the point's rotation
    float randomRange = 0;      // metres
    std::string beforeStateName, afterStateName;
    std::string localEffPath, localEffPos, localSound; // where it leaves; the position is a bone
    std::string aimEffPath, aimEffPos, aimSound;       // where it arrives
    float delTime = 1;                                 // seconds that the effects last

    void OnUpdate() override {
        if (controller()->isBreak()) FinishAction();

        const StateInfo playing = CurrentAnimation();
        // The same test serves both phases: hasBlinked tells which animation must play to its end,
        // and so whether the blink or the finish comes next.
        if (!watch.IsOver(playing, hasBlinked ? afterStateName : beforeStateName, 1)) return;
        if (hasBlinked)
            FinishAction();
        else
            Blink();
    }

  protected:
    void Enter() override {
        if (!CheckLogic()) return;

        aim = FindAim();
        if (!aim) {
            Game::Logger::Error("AI_Blink: the level has no point \"{0}\".", aimName);
            FinishAction();
            return;
        }

        // Taken on entry, so the departure effect appears where the bone was before the first
        // animation moved it.
        lastPos = BonePosition(localEffPos);
        point = aim->Position();
        if (randomRange > 0) {
            point.x += SharedRandom().Range(-randomRange, randomRange);
            point.z += Random::Float(-randomRange, randomRange);
        }

        // Must be reset before Blink, which sets it. Reset afterwards, OnUpdate would take the
        // monster for one that has yet to blink.
        hasBlinked = false;
        if (beforeStateName.empty())
            Blink();
        else
            Play(beforeStateName);
    }

  private:
    // Gives null without a game mode or a first state machine; Enter then logs the same error as
    // for an unknown name and finishes.
    Ref<SceneObject> FindAim() const {
        const auto& level = Game::GameMode::instance;
        if (!level || level->gameFsm.empty() || !level->gameFsm.front()) return nullptr;
        return level->gameFsm.front()->Object()->Child(aimName);
    }

    // Falls back to the monster's own position if the name is empty or the bone isn't found.
    Vec3 BonePosition(const std::string& name) const {
        const Ref<SceneObject> bone = name.empty() ? nullptr : Utils::SearchHierarchyForBone(Object(), name);
        return bone ? bone->Position() : Position();
    }

    void Play(const std::string& state) {
        character()->CheckAnimationState(state);
        character()->PlayAnimation(state);
        // One watch serves both animations, so it starts anew with each.
        watch.Start();
    }

    void Present(const std::string& sound, const std::string& effectPath, Vec3 position, Rotation rotation) const {
        if (!sound.empty()) Game::Audio::PlaySound(sound, Object());

        const auto effect = effectPath.empty() ? nullptr : Game::EffectPool::Spawn(effectPath, position, rotation);
        if (!effect) return;
        // Effects come from a pool, so the scale is set whatever an earlier use has left.
        effect->SetLocalScale(Vec3::One);
        // The action doesn't wait for this; the effect may outlast it.
        Game::EffectPool::Free(effect, delTime);
    }

    // The order matters: the departure is presented before the position changes, and the arrival
    // after it, so that BonePosition finds the bone at the new place.
    void Blink() {
        hasBlinked = true;
        Present(localSound, localEffPath, lastPos, Rotation::Identity);

        Object()->SetPosition(point);
        if (!isFace2Player)
            Object()->SetRotation(aim->Rotation());
        else if (const auto team = Game::Fight::GetLocalTeam();
                 team && team->leader && !Online::FightConfig::IsOnline())
            Object()->LookAt(team->leader->Position());
        Present(aimSound, aimEffPath, BonePosition(aimEffPos), aim->Rotation());

        // If both animation names are empty, the whole blink, finish included, happens within
        // Enter.
        if (afterStateName.empty())
            FinishAction();
        else
            Play(afterStateName);
    }

    Ref<SceneObject> aim;
    Vec3 point;
    Vec3 lastPos;
    bool hasBlinked = false;
    AnimationWatch watch;

    DESCRIBE(AI_Blink, (AI_Base), aimName, isFace2Player, localEffPath, localEffPos, aimEffPath, aimEffPos, randomRange,
             beforeStateName, afterStateName, delTime, localSound, aimSound)
};

REGISTER(AI_CustomRotate, AI_LookAtPiont, AI_RotateLookatTarget, AI_MoveByCustom, AI_Blink)
