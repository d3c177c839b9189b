/*
 * Registers SchoolAICharacter and gives its methods bodies that hold no game logic: each passes
 * its own name to NOT_BUILT and touches neither members nor arguments. No state therefore passes
 * from one method to another here, and no order of calls is enforced. What follows NOT_BUILT
 * depends on the return type: void bodies simply end, value-returning ones give back a
 * value-initialised result, the three that return a reference throw std::logic_error, and the one
 * coroutine ends with co_return.
 */
#include "engine/NotBuilt.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "fight/monsters/SchoolAICharacter.h"

REGISTER(SchoolAICharacter)

auto SchoolAICharacter::Init() -> void { NOT_BUILT("Init"); }

auto SchoolAICharacter::Clear() -> void { NOT_BUILT("Clear"); }

auto SchoolAICharacter::DestroySelf() -> void { NOT_BUILT("DestroySelf"); }

auto SchoolAICharacter::End() -> void { NOT_BUILT("End"); }

auto SchoolAICharacter::Created() -> void { NOT_BUILT("Created"); }

auto SchoolAICharacter::Started() -> void { NOT_BUILT("Started"); }

auto SchoolAICharacter::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolAICharacter::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto SchoolAICharacter::Disabled() -> void { NOT_BUILT("Disabled"); }

// The result is a reference, so the empty braces used elsewhere would not do: they would bind it
// to a temporary that dies as the function returns, leaving the caller with a dangling reference.
// Throwing gives the compiler a path that needs no return value and the caller an exception to
// handle. A body that returns must refer to a Ref that outlives the call, such as a member.
auto SchoolAICharacter::Controller() const -> const Engine::Ref<SchoolAIController>& {
    NOT_BUILT("Controller");
    throw std::logic_error("SchoolAICharacter::Controller is not built");
}

auto SchoolAICharacter::AsyncLoadMesh() -> void { NOT_BUILT("AsyncLoadMesh"); }

auto SchoolAICharacter::ReplaceSkeletalModel(const Engine::Ref<Engine::SceneObject>&) -> void {
    NOT_BUILT("ReplaceSkeletalModel");
}

auto SchoolAICharacter::StartAILogic() -> void { NOT_BUILT("StartAILogic"); }

auto SchoolAICharacter::ShowPart(const Engine::Ref<Engine::SceneObject>&, bool) -> void { NOT_BUILT("ShowPart"); }

auto SchoolAICharacter::NotifyShowMesh(bool) -> void { NOT_BUILT("NotifyShowMesh"); }

auto SchoolAICharacter::NotifyShowWeapon(std::basic_string_view<char>) -> void { NOT_BUILT("NotifyShowWeapon"); }

auto SchoolAICharacter::NotifyHidenWeapon(std::basic_string_view<char>) -> void { NOT_BUILT("NotifyHidenWeapon"); }

// Returned by value, unlike Controller, so empty braces are valid and give the caller an
// Engine::Ref of its own, built from no state. The name arrives as a view, which need not end in a
// zero character; use its size rather than treating data() as a C string.
auto SchoolAICharacter::FindFsmStateByName(std::basic_string_view<char>) const -> Engine::Ref<Engine::MachineState> {
    NOT_BUILT("FindFsmStateByName");
    return {};
}

auto SchoolAICharacter::SwitchFsmState(std::basic_string_view<char>) -> void { NOT_BUILT("SwitchFsmState"); }

auto SchoolAICharacter::FinishFsmAction(bool, bool) -> void { NOT_BUILT("FinishFsmAction"); }

auto SchoolAICharacter::InBirth() const -> bool {
    NOT_BUILT("InBirth");
    // Value-initialised bool, hence false: a caller that branches on this takes its not-in-birth
    // path.
    return {};
}

auto SchoolAICharacter::NotifyDoJump() -> void { NOT_BUILT("NotifyDoJump"); }

auto SchoolAICharacter::DisableAllNav() -> void { NOT_BUILT("DisableAllNav"); }

auto SchoolAICharacter::DisableNavObstacle(bool) -> void { NOT_BUILT("DisableNavObstacle"); }

auto SchoolAICharacter::DisableCollision(bool) -> void { NOT_BUILT("DisableCollision"); }

auto SchoolAICharacter::IsEmptNpc() const -> bool {
    NOT_BUILT("IsEmptNpc");
    return {};
}

auto SchoolAICharacter::RaycastWithAround(Engine::Vec3) const -> bool {
    NOT_BUILT("RaycastWithAround");
    return {};
}

// The damage record is const here, whereas SchoolAIController::OnTakeDamage takes it by mutable
// reference. Changes to the record can be made on the controller's side but not through this
// parameter.
auto SchoolAICharacter::OnTakeDamage(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolAICharacter::OnWeaponShieldTakeDamage(const OnTakeDamageInfo&, float) -> void {
    NOT_BUILT("OnWeaponShieldTakeDamage");
}

// Frozen, Paralysis, Stun, Stiff and Chaos return nothing on the character, while the controller's
// methods of the same names return bool. Code that needs to know an outcome has to ask the
// controller.
auto SchoolAICharacter::Frozen() -> void { NOT_BUILT("Frozen"); }

auto SchoolAICharacter::Paralysis() -> void { NOT_BUILT("Paralysis"); }

auto SchoolAICharacter::Stun() -> void { NOT_BUILT("Stun"); }

auto SchoolAICharacter::Stiff() -> void { NOT_BUILT("Stiff"); }

auto SchoolAICharacter::Chaos() -> void { NOT_BUILT("Chaos"); }

auto SchoolAICharacter::RemoveFrozen() -> void { NOT_BUILT("RemoveFrozen"); }

auto SchoolAICharacter::RemoveParalysis() -> void { NOT_BUILT("RemoveParalysis"); }

auto SchoolAICharacter::RemoveStun() -> void { NOT_BUILT("RemoveStun"); }

auto SchoolAICharacter::RemoveStiff() -> void { NOT_BUILT("RemoveStiff"); }

auto SchoolAICharacter::RemoveChaos() -> void { NOT_BUILT("RemoveChaos"); }

auto SchoolAICharacter::OnBreakDown() -> void { NOT_BUILT("OnBreakDown"); }

auto SchoolAICharacter::OnBreadDownOver() -> void { NOT_BUILT("OnBreadDownOver"); }

auto SchoolAICharacter::OnBreakReduce() -> void { NOT_BUILT("OnBreakReduce"); }

auto SchoolAICharacter::OnBreakRecover() -> void { NOT_BUILT("OnBreakRecover"); }

// The result is a view and owns no characters, so whatever it points at must outlive the call;
// returning a view of a local string would dangle. Empty braces give a view of size 0 whose data()
// is null, so callers should test empty() before handing data() to anything that expects a C
// string.
auto SchoolAICharacter::GetHurtAnimName(emDamageAnim, bool) -> std::basic_string_view<char> {
    NOT_BUILT("GetHurtAnimName");
    return {};
}

auto SchoolAICharacter::GotoHurtState(emDamageAnim, bool, bool) -> void { NOT_BUILT("GotoHurtState"); }

auto SchoolAICharacter::GotoBreakState() -> void { NOT_BUILT("GotoBreakState"); }

auto SchoolAICharacter::FeignDeath() -> void { NOT_BUILT("FeignDeath"); }

auto SchoolAICharacter::PlayDestructibleChangeSound() -> void { NOT_BUILT("PlayDestructibleChangeSound"); }

auto SchoolAICharacter::OnHit(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnHit"); }

auto SchoolAICharacter::OnSkillHit(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnSkillHit"); }

auto SchoolAICharacter::OnCrit(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnCrit"); }

auto SchoolAICharacter::InitEliteSkill() -> void { NOT_BUILT("InitEliteSkill"); }

auto SchoolAICharacter::OnDeath(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnDeath"); }

// Takes three flags of the same type, so swapped arguments compile without complaint. The
// destructible character's method of this name takes two and is a separate signature.
auto SchoolAICharacter::NotifySuicide(bool, bool, bool) -> void { NOT_BUILT("NotifySuicide"); }

auto SchoolAICharacter::PrepareDied(emAtcResult, emAttributeType, const OnTakeDamageInfo&, bool) -> void {
    NOT_BUILT("PrepareDied");
}

auto SchoolAICharacter::Died(bool) -> void { NOT_BUILT("Died"); }

// Returns false and makes no call to DeathFlyComplete, so a caller cannot count on a completion
// following from this body.
auto SchoolAICharacter::DeathFly(const OnTakeDamageInfo&) -> bool {
    NOT_BUILT("DeathFly");
    return {};
}

auto SchoolAICharacter::DeathFlyComplete(bool) -> void { NOT_BUILT("DeathFlyComplete"); }

auto SchoolAICharacter::CheckFall() -> bool {
    NOT_BUILT("CheckFall");
    return {};
}

auto SchoolAICharacter::BuildCharacterMaterials() -> void { NOT_BUILT("BuildCharacterMaterials"); }

auto SchoolAICharacter::SetEmissiveColor() -> void { NOT_BUILT("SetEmissiveColor"); }

auto SchoolAICharacter::ResetColor() -> void { NOT_BUILT("ResetColor"); }

auto SchoolAICharacter::SetMatDissloveOn() -> void { NOT_BUILT("SetMatDissloveOn"); }

auto SchoolAICharacter::SetMatDissloveOff() -> void { NOT_BUILT("SetMatDissloveOff"); }

auto SchoolAICharacter::BeginBirthEff(int) -> void { NOT_BUILT("BeginBirthEff"); }

auto SchoolAICharacter::SetTmpLayer(bool) -> void { NOT_BUILT("SetTmpLayer"); }

// This overload adds a scene object in front of the flag. Both overloads hand NOT_BUILT the same
// string, so the reported name alone does not tell which of the two was called; the argument count
// does.
auto SchoolAICharacter::SetTmpLayer(const Engine::Ref<Engine::SceneObject>&, bool) -> void { NOT_BUILT("SetTmpLayer"); }

auto SchoolAICharacter::LookAtPawn(const Engine::Ref<Engine::SceneObject>&, bool) -> void { NOT_BUILT("LookAtPawn"); }

auto SchoolAICharacter::LookAtPosition(Engine::Vec3, bool) -> void { NOT_BUILT("LookAtPosition"); }

auto SchoolAICharacter::LookAtRotation(Engine::Rotation, bool) -> void { NOT_BUILT("LookAtRotation"); }

// Throws for the same reason as Controller: a reference result needs an object that outlives the
// call. The exception text carries the class name as well, which the string given to NOT_BUILT
// does not.
auto SchoolAICharacter::rotateBoomTransfrom() -> const Engine::Ref<Engine::SceneObject>& {
    NOT_BUILT("rotateBoomTransfrom");
    throw std::logic_error("SchoolAICharacter::rotateBoomTransfrom is not built");
}

auto SchoolAICharacter::IsLeftToServer() const -> bool {
    NOT_BUILT("IsLeftToServer");
    return {};
}

auto SchoolAICharacter::RememberPrefab() -> void { NOT_BUILT("RememberPrefab"); }

// Reads nothing saved by RememberPrefab, since that body stores nothing; calling the pair in
// either order has the same effect here.
auto SchoolAICharacter::RestorePrefab() -> void { NOT_BUILT("RestorePrefab"); }

auto SchoolAICharacter::RememberPart(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("RememberPart"); }

auto SchoolAICharacter::ScaleBone(std::basic_string_view<char>, Engine::Vec3) -> void { NOT_BUILT("ScaleBone"); }

auto SchoolAICharacter::LoadGirlModel() -> void { NOT_BUILT("LoadGirlModel"); }

auto SchoolAICharacter::LoadStaticModel() -> void { NOT_BUILT("LoadStaticModel"); }

auto SchoolAICharacter::LoadSkeletalModel() -> void { NOT_BUILT("LoadSkeletalModel"); }

auto SchoolAICharacter::CollectRenderers(const Engine::Ref<Engine::SceneObject>&, Engine::Include) -> void {
    NOT_BUILT("CollectRenderers");
}

auto SchoolAICharacter::ApplyLayerAndTag() -> void { NOT_BUILT("ApplyLayerAndTag"); }

auto SchoolAICharacter::FreeModels() -> void { NOT_BUILT("FreeModels"); }

auto SchoolAICharacter::ResetLife() -> void { NOT_BUILT("ResetLife"); }

auto SchoolAICharacter::RestartMachines() -> void { NOT_BUILT("RestartMachines"); }

// A Ref by value, default-built; a caller has to check that it holds an action before using it.
auto SchoolAICharacter::ActiveAction() const -> Engine::Ref<Engine::Action> {
    NOT_BUILT("ActiveAction");
    return {};
}

// Answers false for whatever name is passed. SwitchFsmState records nothing, so passing a name
// there and then asking for the same name here still gives false.
auto SchoolAICharacter::IsInState(std::basic_string_view<char>) const -> bool {
    NOT_BUILT("IsInState");
    return {};
}

auto SchoolAICharacter::ReactToHit(const OnTakeDamageInfo&) -> void { NOT_BUILT("ReactToHit"); }

// False means the hurt is not refused, and it is the answer for both values of the flag.
auto SchoolAICharacter::RefusesHurt(bool) const -> bool {
    NOT_BUILT("RefusesHurt");
    return {};
}

auto SchoolAICharacter::HaltAgent() -> void { NOT_BUILT("HaltAgent"); }

auto SchoolAICharacter::DoDamageAnimScale() -> void { NOT_BUILT("DoDamageAnimScale"); }

// The flag is passed by mutable reference, so it can carry a result back to the caller. This body
// never writes it: a caller that passes true still has true afterwards, and one that passes an
// uninitialised bool must not read it.
auto SchoolAICharacter::Immobilize(bool&) -> void { NOT_BUILT("Immobilize"); }

auto SchoolAICharacter::EndHeldHurt() -> void { NOT_BUILT("EndHeldHurt"); }

// Returns an owning string, unlike GetHurtAnimName, so the caller may keep the result without
// regard to where the text came from.
auto SchoolAICharacter::StanceAnimation() const -> std::basic_string<char> {
    NOT_BUILT("StanceAnimation");
    return {};
}

auto SchoolAICharacter::PlayStance() -> void { NOT_BUILT("PlayStance"); }

// The third reference-returning method, and it throws too. Since the result cannot express that no
// shield exists, except through the state of the Ref it names, callers need to be ready for the
// exception.
auto SchoolAICharacter::FindShield() -> const Engine::Ref<SchoolAICharacter_Shield>& {
    NOT_BUILT("FindShield");
    throw std::logic_error("SchoolAICharacter::FindShield is not built");
}

auto SchoolAICharacter::InitShield() -> void { NOT_BUILT("InitShield"); }

auto SchoolAICharacter::CastDeathSkills(const OnTakeDamageInfo&) -> void { NOT_BUILT("CastDeathSkills"); }

auto SchoolAICharacter::PlayEliteKillEffect() const -> void { NOT_BUILT("PlayEliteKillEffect"); }

auto SchoolAICharacter::DropLoot(const OnTakeDamageInfo&) -> void { NOT_BUILT("DropLoot"); }

auto SchoolAICharacter::ShowDeath(emAtcResult, emAttributeType, const OnTakeDamageInfo&) -> void {
    NOT_BUILT("ShowDeath");
}

// The first argument is a std::string, not a view as in ShowPart's neighbours that take names. A
// string_view does not convert to it implicitly, so a caller holding one has to build a string
// first.
auto SchoolAICharacter::Explode(const std::string&, const OnTakeDamageInfo&) -> void { NOT_BUILT("Explode"); }

auto SchoolAICharacter::CheckDeathState() -> Engine::Routine {
    NOT_BUILT("CheckDeathState");
    // This statement is what makes the function a coroutine; without it the body would be an
    // ordinary function that has to return an Engine::Routine. As a coroutine, NOT_BUILT runs when
    // the body is executed, which depends on how Routine starts its frames and need not be at the
    // moment of the call. The frame holds this as a plain pointer, so the character must outlive
    // any suspended frame that still uses it.
    co_return;
}

auto SchoolAICharacter::IsShieldMaterial(const Engine::Ref<Engine::Material>&) const -> bool {
    NOT_BUILT("IsShieldMaterial");
    return {};
}

auto SchoolAICharacter::SetDissolve(float) -> void { NOT_BUILT("SetDissolve"); }

auto SchoolAICharacter::DieDissolve() -> void { NOT_BUILT("DieDissolve"); }

auto SchoolAICharacter::AliveDissolve() -> void { NOT_BUILT("AliveDissolve"); }

auto SchoolAICharacter::BeginTurn() -> bool {
    NOT_BUILT("BeginTurn");
    // False on each call, so a loop that waits for a turn to begin would not end through this
    // result.
    return {};
}

auto SchoolAICharacter::UpdateRotate() -> void { NOT_BUILT("UpdateRotate"); }
