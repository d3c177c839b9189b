/*
 * Registers SchoolPlayerCharacter and defines its model, equipment, animator and material methods.
 * They are independent of one another here: InitModelPath, CreateModel, MergeMeshes and
 * FinishModel each pass their name to NOT_BUILT and start no further step. Methods that return a
 * Ref or a bool then give a default-constructed value, while PlayerController, which returns a
 * reference, throws.
 */
#include "combat/girls/SchoolPlayerCharacter.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolPlayerCharacter)

auto SchoolPlayerCharacter::ModelInfo::BodyController(const std::string&) -> Engine::Ref<Engine::AnimatorController> {
    NOT_BUILT("BodyController");
    // A default-constructed Ref is returned for whatever string is passed, as the parameter is
    // unnamed and not looked at.
    return {};
}

auto SchoolPlayerCharacter::Created() -> void { NOT_BUILT("Created"); }

auto SchoolPlayerCharacter::Enabled() -> void { NOT_BUILT("Enabled"); }

auto SchoolPlayerCharacter::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolPlayerCharacter::Disabled() -> void { NOT_BUILT("Disabled"); }

// Returns a const reference, so the caller gets no copy of its own and relies on the referred Ref
// staying alive. That is why this method cannot end the way its neighbours do.
auto SchoolPlayerCharacter::PlayerController() const -> const Engine::Ref<SchoolPlayerController>& {
    NOT_BUILT("PlayerController");
    // Returning empty braces here would bind the reference to a temporary that dies at the return.
    // Throwing std::logic_error leaves the function without yielding a reference, so callers need
    // not test the result but may have to handle the exception.
    throw std::logic_error("SchoolPlayerCharacter::PlayerController is not built");
}

auto SchoolPlayerCharacter::InitModelPath(int) -> void { NOT_BUILT("InitModelPath"); }

auto SchoolPlayerCharacter::ChangePlayer(bool) -> void { NOT_BUILT("ChangePlayer"); }

auto SchoolPlayerCharacter::InitMemberMesh() -> void { NOT_BUILT("InitMemberMesh"); }

auto SchoolPlayerCharacter::InitPlayerMesh() -> void { NOT_BUILT("InitPlayerMesh"); }

auto SchoolPlayerCharacter::CallFirnd(int) -> void { NOT_BUILT("CallFirnd"); }

// Three strings of the same type stand side by side, so swapping two of them still compiles; check
// the argument order at the call.
auto SchoolPlayerCharacter::GirlTransformer(const std::string&, const std::string&, const std::string&) -> void {
    NOT_BUILT("GirlTransformer");
}

auto SchoolPlayerCharacter::ChangeHair(const std::string&) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("ChangeHair");
    // Unlike ChangeCloak, this method has a result: a default-constructed Ref, which the caller
    // should test before using it as a scene object.
    return {};
}

auto SchoolPlayerCharacter::ChangeCloak(const std::string&) -> void { NOT_BUILT("ChangeCloak"); }

auto SchoolPlayerCharacter::ChangePendant() -> void { NOT_BUILT("ChangePendant"); }

auto SchoolPlayerCharacter::ChangeWeapon() -> void { NOT_BUILT("ChangeWeapon"); }

auto SchoolPlayerCharacter::HideModel(bool) -> void { NOT_BUILT("HideModel"); }

auto SchoolPlayerCharacter::HidenWeapon(bool, bool) -> void { NOT_BUILT("HidenWeapon"); }

// Bools convert to int and back without an error, so a misplaced argument among these four would
// go unnoticed by the compiler.
auto SchoolPlayerCharacter::HidenSelf(bool, bool, bool, int) -> void { NOT_BUILT("HidenSelf"); }

// The optional keeps "no value given" apart from 0.0f: std::nullopt and an optional holding zero
// are different arguments. The hair and cloak counterparts have no such parameter.
auto SchoolPlayerCharacter::ChangeHeadAnimatorController(const std::string&, std::optional<float>) -> void {
    NOT_BUILT("ChangeHeadAnimatorController");
}

auto SchoolPlayerCharacter::ChangeHairAnimatorController(const std::string&) -> void {
    NOT_BUILT("ChangeHairAnimatorController");
}

auto SchoolPlayerCharacter::ChangeCloakAnimatorController(const std::string&) -> void {
    NOT_BUILT("ChangeCloakAnimatorController");
}

auto SchoolPlayerCharacter::ChangeAnimators(const Game::AnimPath&) -> void { NOT_BUILT("ChangeAnimators"); }

auto SchoolPlayerCharacter::CanChangeAnimator(const std::string&) const -> bool {
    NOT_BUILT("CanChangeAnimator");
    // False for each name asked about, so code that asks before calling PlayAnimation or
    // ChangeAnimators takes its negative branch.
    return {};
}

auto SchoolPlayerCharacter::OnEvadeComChangeWeaponHandler() -> void { NOT_BUILT("OnEvadeComChangeWeaponHandler"); }

auto SchoolPlayerCharacter::PlayAnimation(const std::string&, int, float) -> void { NOT_BUILT("PlayAnimation"); }

auto SchoolPlayerCharacter::OnTakeDamage(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolPlayerCharacter::BuildCharacterMaterials() -> void { NOT_BUILT("BuildCharacterMaterials"); }

auto SchoolPlayerCharacter::SetEmissiveColor() -> void { NOT_BUILT("SetEmissiveColor"); }

auto SchoolPlayerCharacter::ResetColor() -> void { NOT_BUILT("ResetColor"); }

// Both the vector and the colour are passed by value, so the caller's objects stay as they were.
// SetMatFlashLightDisable takes neither.
auto SchoolPlayerCharacter::SetMatFlashLightEnable(Engine::Vec3, Engine::Color) -> void {
    NOT_BUILT("SetMatFlashLightEnable");
}

auto SchoolPlayerCharacter::SetMatFlashLightDisable() -> void { NOT_BUILT("SetMatFlashLightDisable"); }

auto SchoolPlayerCharacter::ChangePlayerExpression(int) -> void { NOT_BUILT("ChangePlayerExpression"); }

auto SchoolPlayerCharacter::NotifyPlayerAttackEnemyAtSkill(int, int) -> void {
    NOT_BUILT("NotifyPlayerAttackEnemyAtSkill");
}

auto SchoolPlayerCharacter::NotifyRemoveStateSkillEffect(const std::string&) -> void {
    NOT_BUILT("NotifyRemoveStateSkillEffect");
}

auto SchoolPlayerCharacter::FindAnimator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("FindAnimator");
    // The method is const and stores no result, so repeated calls give equal, default-constructed
    // values.
    return {};
}

auto SchoolPlayerCharacter::CreateModel(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("CreateModel"); }

// The two objects share one type, so the compiler cannot catch them being swapped. Both come by
// const reference, which does not let this function reseat the caller's Refs.
auto SchoolPlayerCharacter::MergeMeshes(const Engine::Ref<Engine::SceneObject>&,
                                        const Engine::Ref<Engine::SceneObject>&, bool) -> void {
    NOT_BUILT("MergeMeshes");
}

auto SchoolPlayerCharacter::FinishModel() -> void { NOT_BUILT("FinishModel"); }

auto SchoolPlayerCharacter::AttachWeaponModels() -> void { NOT_BUILT("AttachWeaponModels"); }

auto SchoolPlayerCharacter::DeattachEquip(std::basic_string_view<char>) -> void { NOT_BUILT("DeattachEquip"); }

auto SchoolPlayerCharacter::CollectWeaponMaterials() -> void { NOT_BUILT("CollectWeaponMaterials"); }

// Const on the method means the character's own non-mutable members cannot be assigned here.
auto SchoolPlayerCharacter::SyncAnim(const Engine::Ref<Engine::Animator>&) const -> void { NOT_BUILT("SyncAnim"); }

// An empty vector is a legal argument, and the compiler does not check how many values it holds;
// code that indexes into it must check the size first.
auto SchoolPlayerCharacter::SetLayerToHighlight(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("SetLayerToHighlight");
}

auto SchoolPlayerCharacter::SetLayerBack(const std::vector<Engine::Value>&) -> void { NOT_BUILT("SetLayerBack"); }
