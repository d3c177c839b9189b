/*
 * Gives the actions of a monster's state machine their common ground. OnEnter and OnExit call
 * Enter and Exit only when the object has both a controller and a character, and the helpers for
 * distance, motion and animation then read the monster through these two without checking them
 * again. Both references are looked up on first use and kept; a failed lookup is tried again.
 * AnimationWatch and AI_FixedUpdate note the current frame when they start, so that nothing from
 * before an entry counts towards it.
 */
#include "game/fight/ai/AI_Base.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/FightConfig.h"
#include "game/online/coop/NpcAISync.h"
#include "game/utils/Utils.h"

using namespace Engine;
using Online::NpcAISync;
REGISTER(AI_Base, AI_FixedUpdate)

const Ref<SchoolAIController>& AI_Base::controller() const {
    if (!cachedController && Object()) cachedController = Object()->Get<SchoolAIController>();
    return cachedController;
}

const Ref<SchoolAICharacter>& AI_Base::character() const {
    if (!cachedCharacter && Object()) cachedCharacter = Object()->Get<SchoolAICharacter>();
    return cachedCharacter;
}

void AI_Base::OnEnter() {
    if (controller() && character())
        Enter();
    else
        EnterWithoutMonster();
}

void AI_Base::OnExit() {
    if (controller() && character()) Exit();
}

bool AI_Base::IsCanExecuteLogic() { return character() && controller() && controller()->IsAlive(); }

bool AI_Base::CheckLogic() {
    if (IsCanExecuteLogic()) return true;
    // FinishAction is virtual, so an override's cleanup also runs when the entry itself is
    // refused. It must cope with an action that has set up nothing yet.
    FinishAction();
    return false;
}

bool AI_Base::DefersToServer() {
    if (SchoolBaseController::CanRunAI(nullptr)) return false;
    Send(NpcAISync::OnWaitServer);
    FinishAction();
    return true;
}

bool AI_Base::WaitsForServer() {
    if (!Online::FightConfig::IsOnlineClient()) return false;
    Send(NpcAISync::OnWaitServer);
    return true;
}

void AI_Base::OnLaterEnter() const { controller()->OnEnterAIState(State()); }

float AI_Base::GetDistance(const Ref<SceneObject>& inTransform) const {
    return controller()->GetDistance(inTransform ? inTransform : Target());
}

float AI_Base::GetDistance(Vec3 point) const { return Sqrt(GetSrqDistance(point)); }

float AI_Base::GetSrqDistance(Vec3 point) const { return Headings::Flat(point - Position()).SquaredLength(); }

Ref<Animator> AI_Base::animator() const { return character()->animator(); }

Ref<CharacterMover> AI_Base::characterController() const { return controller()->characterController(); }

const Ref<NavigationAgent>& AI_Base::nav() const { return character()->navAgent; }

const Ref<SceneObject>& AI_Base::Target() const { return controller()->currentTarget(); }

Vec3 AI_Base::Position() const { return character()->Object()->Position(); }

StateInfo AI_Base::CurrentAnimation() const {
    const Ref<Animator>& player = character()->animator();
    return player ? player->Current() : StateInfo{};
}

Online::Random& AI_Base::SharedRandom() const {
    return controller()->HasDamageCom() ? controller()->DamageCom()->random : Game::Utils::GetRandom(nullptr);
}

bool AI_Base::IsLocked() const { return controller()->HasSpecialState(emSpecialState::Lock); }

bool AI_Base::HasEnabledAgent() const { return nav() && nav()->IsEnabled(); }

void AI_Base::SetAgentEnabled(bool isEnabled) const {
    if (nav()) nav()->SetEnabled(isEnabled);
}

void AI_Base::SendAgentTo(Vec3 goal) const {
    // Needs an agent, as nav() isn't checked here. A refused goal clears the path so that the
    // agent doesn't go on towards the former one.
    if (!nav()->SetDestination(goal)) nav()->ClearPath();
}

bool AI_Base::HasAgentArrived() const {
    // A stopped agent stands still too, so it is ruled out: arrived means free to walk, yet at
    // rest on a complete path.
    return HasEnabledAgent() && nav()->Path() == PathState::Complete && !nav()->IsStopped() && !nav()->IsWalking();
}

void AI_Base::TurnToYaw(float yaw, bool isAtOnce) const {
    const Vec3 angles = Object()->Angles();
    character()->LookAtRotation(Rotation::FromAngles(angles.x, yaw, angles.z), isAtOnce);
}

void AnimationWatch::Start() {
    startFrame = Time::Frame();
    wasSeen = false;
}

bool AnimationWatch::HasBegun(const StateInfo& playing, std::string_view state) {
    // Started in frame 50, the watch ignores that frame; once the state shows in a later one,
    // wasSeen stays true even after the animator moves on. IsOver needs this to tell a state that
    // was left from one not reached yet.
    if (!wasSeen) wasSeen = Time::Frame() != startFrame && playing.Is(state);
    return wasSeen;
}

bool AnimationWatch::IsOver(const StateInfo& playing, std::string_view state, float endShare) {
    return HasBegun(playing, state) && (playing.share > endShare || !playing.Is(state));
}

void AI_FixedUpdate::Enter() {
    CheckLogic();
    lastCheckFrame = Game::GameMode::FrameCount();
}

void AI_FixedUpdate::OnUpdate() {
    const int now = Game::GameMode::FrameCount();
    // If the count went from 100 to 103 since the last update, this runs three steps. IsActive is
    // asked before each one, because a step may finish the action.
    for (int step = lastCheckFrame; step < now && IsActive(); ++step) OnFixedUpdate();
    lastCheckFrame = now;
}
