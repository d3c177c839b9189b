/*
 * Registers SchoolAIController and defines its methods as bodies that report their names to
 * NOT_BUILT and leave members and arguments alone. The targeting, damage, status and attack groups
 * do not call one another here, so a target handed to one setter has no influence on a later
 * query. Queries fall through to a value-initialised result, meaning false, zero or an empty
 * container, except for character, which returns a reference and throws instead.
 */
#include "engine/NotBuilt.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "fight/monsters/SchoolAIController.h"

REGISTER(SchoolAIController)

auto SchoolAIController::Init(int) -> void { NOT_BUILT("Init"); }

auto SchoolAIController::InitExtParams(const std::vector<AIData::FSpawnEnemyExtParam>&) -> void {
    NOT_BUILT("InitExtParams");
}

auto SchoolAIController::Clear() -> void { NOT_BUILT("Clear"); }

auto SchoolAIController::End() -> void { NOT_BUILT("End"); }

auto SchoolAIController::Enabled() -> void { NOT_BUILT("Enabled"); }

auto SchoolAIController::Started() -> void { NOT_BUILT("Started"); }

auto SchoolAIController::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolAIController::Disabled() -> void { NOT_BUILT("Disabled"); }

auto SchoolAIController::Destroyed() -> void { NOT_BUILT("Destroyed"); }

// Mirrors SchoolAICharacter::Controller: empty braces would bind the returned reference to a dying
// temporary, so this throws std::logic_error. Neither direction of the character and controller
// link yields an object from these bodies.
auto SchoolAIController::character() const -> const Engine::Ref<SchoolAICharacter>& {
    NOT_BUILT("character");
    throw std::logic_error("SchoolAIController::character is not built");
}

auto SchoolAIController::monLevel() const -> int {
    NOT_BUILT("monLevel");
    return {};
}

auto SchoolAIController::MoveVelocity() const -> float {
    NOT_BUILT("MoveVelocity");
    return {};
}

// The four game-event handlers share one signature, a const list of Engine::Value, so they can be
// bound to the same kind of callback. Keep the signatures in step when changing one. The list may
// be empty, so check its size before indexing.
auto SchoolAIController::NotifyGameStart(const std::vector<Engine::Value>&) -> void { NOT_BUILT("NotifyGameStart"); }

auto SchoolAIController::NotifyGirlDeath(const std::vector<Engine::Value>&) -> void { NOT_BUILT("NotifyGirlDeath"); }

auto SchoolAIController::OnGamePause(const std::vector<Engine::Value>&) -> void { NOT_BUILT("OnGamePause"); }

auto SchoolAIController::OnGameGoOn(const std::vector<Engine::Value>&) -> void { NOT_BUILT("OnGameGoOn"); }

auto SchoolAIController::OnEnterAIState(const Engine::Ref<Engine::MachineState>&) -> void {
    NOT_BUILT("OnEnterAIState");
}

auto SchoolAIController::FixAIState(const Engine::Ref<Engine::MachineState>&) -> void { NOT_BUILT("FixAIState"); }

// The record is a mutable reference, so edits made here are seen by the caller, and a temporary or
// const record cannot be passed. This body leaves it as it came. The shield variant takes its
// record as const.
auto SchoolAIController::OnTakeDamage(OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolAIController::OnWeaponShieldTakeDamage(const OnTakeDamageInfo&, float) -> void {
    NOT_BUILT("OnWeaponShieldTakeDamage");
}

auto SchoolAIController::OnAddHP(int, int, int) -> void { NOT_BUILT("OnAddHP"); }

auto SchoolAIController::OnHurt(emAtcResult) -> void { NOT_BUILT("OnHurt"); }

// The five status methods from Frozen to Stiff return false, which a caller reads as the status
// not having been applied. The matching Remove methods return nothing, so removal reports no
// outcome.
auto SchoolAIController::Frozen() -> bool {
    NOT_BUILT("Frozen");
    return {};
}

auto SchoolAIController::Paralysis() -> bool {
    NOT_BUILT("Paralysis");
    return {};
}

auto SchoolAIController::Stun() -> bool {
    NOT_BUILT("Stun");
    return {};
}

auto SchoolAIController::Chaos() -> bool {
    NOT_BUILT("Chaos");
    return {};
}

auto SchoolAIController::Stiff() -> bool {
    NOT_BUILT("Stiff");
    return {};
}

auto SchoolAIController::RemoveFrozen() -> void { NOT_BUILT("RemoveFrozen"); }

auto SchoolAIController::RemoveParalysis() -> void { NOT_BUILT("RemoveParalysis"); }

auto SchoolAIController::RemoveStun() -> void { NOT_BUILT("RemoveStun"); }

auto SchoolAIController::RemoveChaos() -> void { NOT_BUILT("RemoveChaos"); }

auto SchoolAIController::RemoveStiff() -> void { NOT_BUILT("RemoveStiff"); }

auto SchoolAIController::OnBreakDown() -> void { NOT_BUILT("OnBreakDown"); }

auto SchoolAIController::OnBreadDownOver() -> void { NOT_BUILT("OnBreadDownOver"); }

auto SchoolAIController::OnBreakRecover() -> void { NOT_BUILT("OnBreakRecover"); }

auto SchoolAIController::OnBreakReduce() -> void { NOT_BUILT("OnBreakReduce"); }

auto SchoolAIController::CanDeathAttack() const -> bool {
    NOT_BUILT("CanDeathAttack");
    return {};
}

auto SchoolAIController::IsInSpawnState() const -> bool {
    NOT_BUILT("IsInSpawnState");
    return {};
}

auto SchoolAIController::GetEliteSkills() const -> std::vector<int> {
    NOT_BUILT("GetEliteSkills");
    // An empty vector, which a range loop handles by doing nothing; indexing it or calling front()
    // is undefined.
    return {};
}

auto SchoolAIController::SelectBestTarget(ECharacterCamp) -> void { NOT_BUILT("SelectBestTarget"); }

auto SchoolAIController::SelectHostileTarget() -> void { NOT_BUILT("SelectHostileTarget"); }

// The list is both input and output, being a mutable reference. It is neither cleared nor
// extended: a caller that passes three controllers gets the same three back.
auto SchoolAIController::FindPriorityAttackObject(std::vector<Engine::Ref<SchoolBaseController>>&) -> void {
    NOT_BUILT("FindPriorityAttackObject");
}

auto SchoolAIController::SetCurrentTarget(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("SetCurrentTarget");
}

auto SchoolAIController::SetCurrentTargetTrans(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("SetCurrentTargetTrans");
}

auto SchoolAIController::AimSkillAt(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("AimSkillAt"); }

auto SchoolAIController::SetCurrentTargetServer(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("SetCurrentTargetServer");
}

auto SchoolAIController::IsTargetValid() -> bool {
    NOT_BUILT("IsTargetValid");
    // False regardless of what SetCurrentTarget was given, as no setter here stores a target.
    return {};
}

auto SchoolAIController::GetLastFindTargetTime() const -> float {
    NOT_BUILT("GetLastFindTargetTime");
    return {};
}

auto SchoolAIController::GetDistance(const Engine::Ref<Engine::SceneObject>&) const -> float {
    NOT_BUILT("GetDistance");
    // Zero is also a legitimate distance. A caller comparing it with a reach of 2.0 finds 0.0 <=
    // 2.0 true, whereas IsInRange answers false, so the two queries can disagree about the same
    // target.
    return {};
}

auto SchoolAIController::GetTargetCollideRadius(const Engine::Ref<Engine::SceneObject>&) const -> float {
    NOT_BUILT("GetTargetCollideRadius");
    return {};
}

auto SchoolAIController::IsInRange(int, AIData::EAISkillAtkObjType) -> bool {
    NOT_BUILT("IsInRange");
    return {};
}

auto SchoolAIController::GetStopDistance() const -> float {
    NOT_BUILT("GetStopDistance");
    // Gives 0.0, so a caller testing whether a distance is greater than this keeps going until the
    // distance reaches zero.
    return {};
}

// Results are meant to leave through the vector, as the return type is void. Nothing is appended,
// so anything found in it after the call was there before.
auto SchoolAIController::FindDropItem(std::vector<SchoolAIController::FoundDrop>&, float, int) -> void {
    NOT_BUILT("FindDropItem");
}

auto SchoolAIController::UpdateActiveAttack() -> void { NOT_BUILT("UpdateActiveAttack"); }

auto SchoolAIController::NotifyStartActiveAttack(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("NotifyStartActiveAttack");
}

auto SchoolAIController::SetActiveAttackState(const Engine::Ref<Engine::SceneObject>&, bool) -> void {
    NOT_BUILT("SetActiveAttackState");
}

// Takes its text as std::string, while the Notify methods below take views; a view has to be
// turned into a string explicitly before it can be passed.
auto SchoolAIController::Execute(const std::string&, int, Engine::Vec3, bool) -> void { NOT_BUILT("Execute"); }

// The position is optional, and an absent one differs from a present position at the origin. Test
// it before dereferencing; reading an empty optional with * is undefined.
auto SchoolAIController::CastDamage(int, std::optional<Engine::Vec3>, const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("CastDamage");
}

// The argument order differs from CastDamage: here the target controller comes second and the
// optional position last, while there the position precedes the scene object.
auto SchoolAIController::CastAt(int, const Engine::Ref<SchoolBaseController>&, std::optional<Engine::Vec3>) -> void {
    NOT_BUILT("CastAt");
}

auto SchoolAIController::CanActOnSelf(int) -> bool {
    NOT_BUILT("CanActOnSelf");
    return {};
}

auto SchoolAIController::SetFaceTarget(bool) -> void { NOT_BUILT("SetFaceTarget"); }

// This and the following Notify methods receive a non-owning view. Text that must survive the
// call, for example in a queue or a member, has to be copied into a string.
auto SchoolAIController::NotifyAttackEnemy(std::basic_string_view<char>) -> void { NOT_BUILT("NotifyAttackEnemy"); }

auto SchoolAIController::NotifyAttackEnemyAtSkill(std::basic_string_view<char>) -> void {
    NOT_BUILT("NotifyAttackEnemyAtSkill");
}

auto SchoolAIController::NotifyAttackEnemyEachFrameStart(std::basic_string_view<char>) -> void {
    NOT_BUILT("NotifyAttackEnemyEachFrameStart");
}

auto SchoolAIController::NotifyEnemyHideOrShowWeapon(std::basic_string_view<char>) -> void {
    NOT_BUILT("NotifyEnemyHideOrShowWeapon");
}

auto SchoolAIController::NotifyEffectHideOrShow(std::basic_string_view<char>) -> void {
    NOT_BUILT("NotifyEffectHideOrShow");
}

auto SchoolAIController::NotifyGameModeFsmEvent(std::basic_string_view<char>) -> void {
    NOT_BUILT("NotifyGameModeFsmEvent");
}

auto SchoolAIController::ListenToGame(bool) -> void { NOT_BUILT("ListenToGame"); }

auto SchoolAIController::WakeBatch(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("WakeBatch"); }

auto SchoolAIController::UpdateInvincible() -> void { NOT_BUILT("UpdateInvincible"); }

auto SchoolAIController::UpdatePacedAttack() -> void { NOT_BUILT("UpdatePacedAttack"); }

// Accepts the optional position as CastDamage does, but has no target parameter.
auto SchoolAIController::CastListedSkill(int, std::optional<Engine::Vec3>) -> void { NOT_BUILT("CastListedSkill"); }

auto SchoolAIController::PrefersPriorityCamps() -> bool {
    NOT_BUILT("PrefersPriorityCamps");
    return {};
}

// Returned by value, so the default-built Ref is valid to return; callers must handle a result
// that names no candidate.
auto SchoolAIController::NearestCandidate(bool) -> Engine::Ref<SchoolBaseController> {
    NOT_BUILT("NearestCandidate");
    return {};
}
