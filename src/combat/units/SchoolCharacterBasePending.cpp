/*
 * Registers SchoolCharacterBase and gives it, and its nested MatInfo and MatColorChange types,
 * bodies that go straight to NOT_BUILT with the method's own name. No body reads its arguments,
 * touches a member or calls another method of the class, so no state passes between them. Where a
 * result is due, a method that returns by value follows with empty braces, while the two that
 * return a reference throw std::logic_error instead.
 */
#include "combat/units/SchoolCharacterBase.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolCharacterBase)

auto SchoolCharacterBase::Created() -> void { NOT_BUILT("Created"); }

auto SchoolCharacterBase::Started() -> void { NOT_BUILT("Started"); }

auto SchoolCharacterBase::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolCharacterBase::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto SchoolCharacterBase::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto SchoolCharacterBase::Controller() const -> const Engine::Ref<SchoolBaseController>& {
    NOT_BUILT("Controller");
    // A reference result needs an object that outlives the call. Empty braces would bind it to a
    // temporary Ref destroyed on return, so this path throws and the caller never receives a
    // reference.
    throw std::logic_error("SchoolCharacterBase::Controller is not built");
}

auto SchoolCharacterBase::Init() -> void { NOT_BUILT("Init"); }

auto SchoolCharacterBase::PrepareDied(emAtcResult, emAttributeType, const OnTakeDamageInfo&, bool) -> void {
    NOT_BUILT("PrepareDied");
}

auto SchoolCharacterBase::DestroySelf() -> void { NOT_BUILT("DestroySelf"); }

auto SchoolCharacterBase::OnTakeDamage(const OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolCharacterBase::EnableShadowSimple(bool) -> void { NOT_BUILT("EnableShadowSimple"); }

auto SchoolCharacterBase::SwitchParent(const Engine::Ref<Engine::SceneObject>&) -> void { NOT_BUILT("SwitchParent"); }

auto SchoolCharacterBase::IsFlyArea() const -> bool {
    NOT_BUILT("IsFlyArea");
    // Empty braces make a bool false, so this path answers no whatever the character's state;
    // IsBoss and bShowLighting do the same.
    return {};
}

auto SchoolCharacterBase::IsBoss() const -> bool {
    NOT_BUILT("IsBoss");
    return {};
}

auto SchoolCharacterBase::animator() const -> const Engine::Ref<Engine::Animator>& {
    NOT_BUILT("animator");
    // Throws for the same reason as Controller. FindAnimator can do without a throw because it
    // returns its Ref by value and so can hand back a default-constructed one.
    throw std::logic_error("SchoolCharacterBase::animator is not built");
}

auto SchoolCharacterBase::PlayAnimation(const std::string&, int, float) -> void { NOT_BUILT("PlayAnimation"); }

// The four setters from here to SetTrigger take the name as a string_view, which need not end in a
// null character, so copy it before passing it to anything that expects a C string.
auto SchoolCharacterBase::SetBool(std::basic_string_view<char>, bool) -> void { NOT_BUILT("SetBool"); }

auto SchoolCharacterBase::SetInteger(std::basic_string_view<char>, int) -> void { NOT_BUILT("SetInteger"); }

auto SchoolCharacterBase::SetFloat(std::basic_string_view<char>, float) -> void { NOT_BUILT("SetFloat"); }

auto SchoolCharacterBase::SetTrigger(std::basic_string_view<char>) -> void { NOT_BUILT("SetTrigger"); }

auto SchoolCharacterBase::SetAnimtorSpeed(float) -> void { NOT_BUILT("SetAnimtorSpeed"); }

auto SchoolCharacterBase::DisableAnimatorEffects(bool) -> void { NOT_BUILT("DisableAnimatorEffects"); }

// The vector comes in by non-const reference, but this body does not touch it: a list of three
// entries still has three afterwards.
auto SchoolCharacterBase::MatInfo::AppendSlots(const Engine::Ref<Engine::Renderer>&,
                                               std::vector<SchoolCharacterBase::MatInfo>&) -> void {
    NOT_BUILT("AppendSlots");
}

auto SchoolCharacterBase::MatColorChange::SetDuration(float) -> void { NOT_BUILT("SetDuration"); }

auto SchoolCharacterBase::MatColorChange::sType() const -> std::basic_string_view<char> {
    NOT_BUILT("sType");
    // An empty string_view has length 0 and a null data pointer, so test its size or compare it
    // rather than reading through data().
    return {};
}

// The list is const here, so its entries can be read but not added or replaced, unlike in
// AppendSlots.
auto SchoolCharacterBase::MatColorChange::Excute(const std::vector<SchoolCharacterBase::MatInfo>&) -> void {
    NOT_BUILT("Excute");
}

auto SchoolCharacterBase::BuildCharacterMaterials() -> void { NOT_BUILT("BuildCharacterMaterials"); }

auto SchoolCharacterBase::SetEmissiveColor() -> void { NOT_BUILT("SetEmissiveColor"); }

auto SchoolCharacterBase::GetEmissiveIndex() const -> int {
    NOT_BUILT("GetEmissiveIndex");
    // Gives 0, an ordinary int that does not by itself tell a caller that no index was found.
    return {};
}

auto SchoolCharacterBase::ResetColor() -> void { NOT_BUILT("ResetColor"); }

auto SchoolCharacterBase::SetMatFreezingOn() -> void { NOT_BUILT("SetMatFreezingOn"); }

auto SchoolCharacterBase::SetMatFreezingOff() -> void { NOT_BUILT("SetMatFreezingOff"); }

auto SchoolCharacterBase::SetMatRimEnhanceOn() -> void { NOT_BUILT("SetMatRimEnhanceOn"); }

auto SchoolCharacterBase::SetMatRimEnhanceOff() -> void { NOT_BUILT("SetMatRimEnhanceOff"); }

auto SchoolCharacterBase::SetMatRimEnhanceScale(float) -> void { NOT_BUILT("SetMatRimEnhanceScale"); }

auto SchoolCharacterBase::ShowLighting(int, float) -> void { NOT_BUILT("ShowLighting"); }

auto SchoolCharacterBase::RefreshLightingDic(int) -> void { NOT_BUILT("RefreshLightingDic"); }

auto SchoolCharacterBase::DieHideLight() -> void { NOT_BUILT("DieHideLight"); }

auto SchoolCharacterBase::bShowLighting() const -> bool {
    NOT_BUILT("bShowLighting");
    return {};
}

auto SchoolCharacterBase::TryBindLightningEnd(int, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("TryBindLightningEnd");
}

auto SchoolCharacterBase::GetLightningEnd(int) -> std::optional<Engine::Vec3> {
    NOT_BUILT("GetLightningEnd");
    // An empty optional means no point, which a caller can tell apart from a real Vec3 at the
    // origin. Check has_value() first, since value() on it throws std::bad_optional_access.
    return {};
}

auto SchoolCharacterBase::NotifyShowLighting(const std::string&) -> void { NOT_BUILT("NotifyShowLighting"); }

auto SchoolCharacterBase::NotifyHideLighting() -> void { NOT_BUILT("NotifyHideLighting"); }

auto SchoolCharacterBase::NotifyHideLightingBySkillID(int, bool) -> void { NOT_BUILT("NotifyHideLightingBySkillID"); }

auto SchoolCharacterBase::NotifyChangeLightingWidthBySkillID(int, float, float) -> void {
    NOT_BUILT("NotifyChangeLightingWidthBySkillID");
}

auto SchoolCharacterBase::CreateHeadIcon() -> void { NOT_BUILT("CreateHeadIcon"); }

auto SchoolCharacterBase::SetBloodLayer(int, int, int) -> void { NOT_BUILT("SetBloodLayer"); }

auto SchoolCharacterBase::RegisterBloodIcon(bool, int) -> void { NOT_BUILT("RegisterBloodIcon"); }

auto SchoolCharacterBase::InitInfiniteHpInfo(int) -> void { NOT_BUILT("InitInfiniteHpInfo"); }

auto SchoolCharacterBase::UpdateHPShow() -> void { NOT_BUILT("UpdateHPShow"); }

auto SchoolCharacterBase::FindAnimator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("FindAnimator");
    return {};
}

auto SchoolCharacterBase::EnableShadowSimpleEvent(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("EnableShadowSimpleEvent");
}

auto SchoolCharacterBase::UpdateColorChanges() -> void { NOT_BUILT("UpdateColorChanges"); }

auto SchoolCharacterBase::UpdateLighting() -> void { NOT_BUILT("UpdateLighting"); }

auto SchoolCharacterBase::CheckLighting() -> void { NOT_BUILT("CheckLighting"); }
