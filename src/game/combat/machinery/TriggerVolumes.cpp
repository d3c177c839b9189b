/*
 * Decides which contacts count for touch volumes, and runs a saw that travels between two points.
 * The volumes filter by kind of visitor: entering needs an armed volume, leaving a disarmed one.
 * The saw's work is split: the routine Move shifts the blade and its sparks, Frame spins it, and
 * ContactLasts deals damage. Move and Frame share the current target, which also sets the sense of
 * the spin.
 */
#include "game/combat/machinery/TriggerVolumes.h"
#include "core/Logger.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/machinery/Gears.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/monsters/SchoolAICharacter.h"

using Engine::Collider;
using Engine::Time;
using Engine::Vec3;

REGISTER(Game::SchoolTriggerBase, Game::SchoolTriggerInvalidArea, Game::SchoolTriggerIntrigueChainsaw)

namespace Game {
using enum ETouchPawnType;

namespace {
constexpr float SawHitIntervalSeconds = 0.1f;
constexpr float SparkOffsetMetres = 0.5f;
} // namespace

std::string_view TouchTag(ETouchPawnType type) {
    switch (type) {
    case ETPT_Player:
    case ETPT_Team:
        return Tags::TAG_PLAYER;
    case ETPT_NPC:
        return Tags::TAG_NPC;
    case ETPT_Enemy:
        return Tags::TAG_AI;
    case ETPT_Destructible:
        return Tags::TAG_Destructible;
    case ETPT_Audio:
        return Tags::TAG_BULLETTHROUGH;
    default:
        return {};
    }
}

bool SchoolTriggerBase::CanDealEnterEvent(const Collider& other) const {
    if (bNeverBeTriggered || !bEnabled) return false;

    const bool knowsKind =
        touchBy == ETPT_Player || touchBy == ETPT_NPC || touchBy == ETPT_Enemy || touchBy == ETPT_Audio;
    // The other kinds are refused even though TouchTag knows tags for some of them.
    return knowsKind && other.Object()->Tag() == TouchTag(touchBy);
}

bool SchoolTriggerBase::CanDealExitEvent(const Collider& other) const {
    // With maxTriggerTimes 2, exits pass at a triggerCount of 0 or 1 and are refused from 2 on.
    if (bNeverBeTriggered || bEnabled || (maxTriggerTimes > 0 && triggerCount >= maxTriggerTimes)) return false;

    if (touchBy == ETPT_Enemy) return static_cast<bool>(other.Object()->Get<SchoolAICharacter>());
    return touchBy == ETPT_Player || touchBy == ETPT_NPC || touchBy == ETPT_Audio;
}

// The method is looked up by its name, so a rename has to change this string as well.
void SchoolTriggerBase::EnableTrigger() { CallLater("RealEnableTrigger", reTriggerDelay); }

void SchoolTriggerBase::DisableTrigger(bool bInValue) {
    Object()->SetActive(bInValue);
    bNeverBeTriggered = bInValue;
}

void SchoolTriggerIntrigueChainsaw::Started() {
    if (!StartPoint || !EndPoint) {
        Logger::Error("[SchoolTriggerIntrigueChainsaw] start point or end point is null");
        return;
    }

    attackController = Object()->Get<SchoolAttackGearBase>();
    bMoveStartPoint = bFirstMoveStartPoint;
    // Taken once, so the sparks keep this direction even if the object turns later.
    sparkOffset = Object()->Right() * SparkOffsetMetres;
    Start(Move());
}

Engine::Routine SchoolTriggerIntrigueChainsaw::Move() {
    co_await Engine::NextFrame();

    while (Chainsaw && StartPoint && EndPoint) {
        const bool hasArrived = Travel();
        for (const auto& [sparks, offset] :
             {std::pair(effectLeft, sparkOffset), std::pair(effectRight, -sparkOffset)}) {
            if (!sparks) continue;
            sparks->SetActive(true);
            sparks->SetPosition(Chainsaw->Position() + offset);
        }

        // The target flips before the pause, so Frame already spins the blade the other way while
        // it waits.
        if (hasArrived) bMoveStartPoint = !bMoveStartPoint;
        co_await Engine::Seconds(hasArrived ? stopTime : 0);
    }
}

bool SchoolTriggerIntrigueChainsaw::Travel() {
    const Vec3 way = (bMoveStartPoint ? StartPoint : EndPoint)->Position() - Chainsaw->Position();
    const float pathLength = Distance(StartPoint->Position(), EndPoint->Position());
    // The speed comes from the whole path, so it stays even: 6 m in a MoveTime of 2 s gives 0.06 m
    // for a frame of 0.02 s. With 0.04 m left, the blade moves just that far and has arrived. A
    // MoveTime of 0 or less jumps to the target at once.
    const float step = MoveTime > 0 ? pathLength / MoveTime * Time::Delta() : way.Length();

    Chainsaw->SetPosition(Chainsaw->Position() + way.Normalized() * std::min(step, way.Length()));
    return step >= way.Length();
}

void SchoolTriggerIntrigueChainsaw::Frame() {
    roate = Engine::Wrap(roate + (bMoveStartPoint ? -RotationSpeed : RotationSpeed), 360);
    if (Chainsaw) Chainsaw->SetLocalRotation(Engine::Rotation::About(Vec3::Forward, roate));
}

void SchoolTriggerIntrigueChainsaw::ContactLasts(Collider& other) {
    // The interval holds for the saw as a whole, not for each girl. After a hit at 2.00 s, a
    // contact at 2.08 s is ignored and one at 2.12 s counts.
    if (!attackController || Time::Now() - lastAttackTime <= SawHitIntervalSeconds) return;
    const auto unit = other.Object()->Get<SchoolBaseController>();
    if (!unit || other.Object()->Tag() != Tags::TAG_PLAYER) return;

    // Set only after the checks, so that contacts with other objects don't use up the interval.
    lastAttackTime = Time::Now();
    attackController->NotifyCastDamage(unit);
}

void SchoolTriggerIntrigueChainsaw::Destroyed() {
    Engine::Scene::Destroy(effectLeft);
    Engine::Scene::Destroy(effectRight);
}
} // namespace Game
