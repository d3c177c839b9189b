/*
 * Supplies linkable bodies for FightSkillAim: pointer input, dragging, casting, cooldown display
 * and state checks. A call passes its method name to NOT_BUILT and, where a result is declared,
 * reaches a value-initialised return. That means false for a bool, 0.0f for an angle, null for a
 * shared_ptr and no value for an optional. The methods do not call one another, so no order
 * between them is enforced here.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/controls/FightSkillAim.h"

// The trailing underscore is part of the method name and is kept in the text given to NOT_BUILT,
// so a search for that text must include it.
auto Game::FightSkillAim::On_JoystickCastSkill_(int, int, Engine::Vec2, float, std::shared_ptr<SkillAimCfg>,
                                                Engine::Vec2, int, std::shared_ptr<Online::RoomPlayer>) -> void {
    NOT_BUILT("On_JoystickCastSkill_");
}

// Empty braces make a null shared_ptr, so a caller has to test the result before reading the
// configuration through it.
auto Game::FightSkillAim::GetCfg(int, bool) -> std::shared_ptr<SkillAimCfg> {
    NOT_BUILT("GetCfg");
    return {};
}

auto Game::FightSkillAim::OnPointerDown(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnPointerDown"); }

auto Game::FightSkillAim::OnDrag(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnDrag"); }

auto Game::FightSkillAim::OnPointerUp(std::shared_ptr<Engine::PointerData>) -> void { NOT_BUILT("OnPointerUp"); }

// The optional vector lets a caller pass no vector at all, which differs from passing one whose
// components are zero. The result is false.
auto Game::FightSkillAim::FireSkill(bool, std::optional<Engine::Vec2>, std::shared_ptr<Game::TeamFighting>) -> bool {
    NOT_BUILT("FireSkill");
    return {};
}

auto Game::FightSkillAim::CheckInCancelRegion(const std::shared_ptr<Engine::PointerData>&) const -> bool {
    NOT_BUILT("CheckInCancelRegion");
    return {};
}

auto Game::FightSkillAim::GetLocalPosition(const std::shared_ptr<Engine::PointerData>&) const -> Engine::Vec2 {
    NOT_BUILT("GetLocalPosition");
    return {};
}

auto Game::FightSkillAim::GetAngle() const -> float {
    NOT_BUILT("GetAngle");
    return {};
}

auto Game::FightSkillAim::UpdateOrginal() -> void { NOT_BUILT("UpdateOrginal"); }

auto Game::FightSkillAim::ECisSkill() const -> bool {
    NOT_BUILT("ECisSkill");
    return {};
}

// The skill is passed by const reference, so the call itself adds no owner; the caller's
// shared_ptr has to stay alive for its duration.
auto Game::FightSkillAim::SetSkillInfo(const std::shared_ptr<Game::GirlSkill>&, emAttributeType, int) -> void {
    NOT_BUILT("SetSkillInfo");
}

auto Game::FightSkillAim::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Game::FightSkillAim::OnFightUpdate(float) -> void { NOT_BUILT("OnFightUpdate"); }

auto Game::FightSkillAim::EnterCD() -> void { NOT_BUILT("EnterCD"); }

auto Game::FightSkillAim::EndCD() -> void { NOT_BUILT("EndCD"); }

auto Game::FightSkillAim::SetEnergyCount(int, float) -> void { NOT_BUILT("SetEnergyCount"); }

auto Game::FightSkillAim::SetCannotUseSkill(bool) -> void { NOT_BUILT("SetCannotUseSkill"); }

auto Game::FightSkillAim::TeamBeForceControl() const -> bool {
    NOT_BUILT("TeamBeForceControl");
    return {};
}

auto Game::FightSkillAim::BanSkill() -> void { NOT_BUILT("BanSkill"); }

auto Game::FightSkillAim::OpenSkill() -> void { NOT_BUILT("OpenSkill"); }

auto Game::FightSkillAim::SetFillEff(bool) -> void { NOT_BUILT("SetFillEff"); }

auto Game::FightSkillAim::SetForbiddenEffectShow(bool) -> void { NOT_BUILT("SetForbiddenEffectShow"); }

auto Game::FightSkillAim::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightSkillAim::Started() -> void { NOT_BUILT("Started"); }

auto Game::FightSkillAim::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::FightSkillAim::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::FightSkillAim::FocusChanged(bool) -> void { NOT_BUILT("FocusChanged"); }

auto Game::FightSkillAim::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::FightSkillAim::IsSealed() const -> bool {
    NOT_BUILT("IsSealed");
    return {};
}

// Not const, unlike IsSealed, so it cannot be called through a const FightSkillAim.
auto Game::FightSkillAim::AcceptsPress() -> bool {
    NOT_BUILT("AcceptsPress");
    return {};
}

auto Game::FightSkillAim::AimFromCaster() -> void { NOT_BUILT("AimFromCaster"); }

// Returns false, so a caller that goes on only after a true result stops here.
auto Game::FightSkillAim::BeginDrag(Engine::Vec2) -> bool {
    NOT_BUILT("BeginDrag");
    return {};
}

auto Game::FightSkillAim::DragTo(Engine::Vec2, bool) -> void { NOT_BUILT("DragTo"); }

auto Game::FightSkillAim::DragOffset() const -> Engine::Vec2 {
    NOT_BUILT("DragOffset");
    return {};
}

auto Game::FightSkillAim::EndSlowPlay() -> void { NOT_BUILT("EndSlowPlay"); }

auto Game::FightSkillAim::Cast() -> void { NOT_BUILT("Cast"); }

auto Game::FightSkillAim::ReleaseFire() -> void { NOT_BUILT("ReleaseFire"); }

auto Game::FightSkillAim::KeepFiring() -> void { NOT_BUILT("KeepFiring"); }

auto Game::FightSkillAim::HandToBattleRoyaleScreen() -> void { NOT_BUILT("HandToBattleRoyaleScreen"); }

auto Game::FightSkillAim::FindParts() -> void { NOT_BUILT("FindParts"); }

auto Game::FightSkillAim::ShowAttribute(emAttributeType) -> void { NOT_BUILT("ShowAttribute"); }

auto Game::FightSkillAim::RefreshCooldown() -> void { NOT_BUILT("RefreshCooldown"); }

auto Game::FightSkillAim::ShowReady(bool) -> void { NOT_BUILT("ShowReady"); }

auto Game::FightSkillAim::ShowCooling() -> void { NOT_BUILT("ShowCooling"); }

auto Game::FightSkillAim::SetFill(float, float) -> void { NOT_BUILT("SetFill"); }

// Empty braces give an optional with no value, which is not the same as one holding false. Testing
// the result directly asks only whether a value is present: an optional holding false would still
// pass such a test. Check for presence first, then read the bool.
auto Game::FightSkillAim::IsBlocked() const -> std::optional<bool> {
    NOT_BUILT("IsBlocked");
    return {};
}
