/*
 * Registers AI_Base and AI_FixedUpdate and gives their members bodies that report their own name
 * to NOT_BUILT. Members that return a value then give an empty one: false, 0 or a default object.
 * Those that return a reference throw std::logic_error instead. No member reads its arguments or
 * changes the object's state.
 */
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "fight/ai/AI_Base.h"

REGISTER(AI_Base)
REGISTER(AI_FixedUpdate)

auto AI_Base::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto AI_Base::OnExit() -> void { NOT_BUILT("OnExit"); }

// Once NOT_BUILT returns, the answer is false, as it is for the other yes-or-no members here.
auto AI_Base::IsCanExecuteLogic() -> bool {
    NOT_BUILT("IsCanExecuteLogic");
    return {};
}

// Gives 0 for every object, which a caller comparing it with a range would take for a target right
// here.
auto AI_Base::GetDistance(const Engine::Ref<Engine::SceneObject>&) const -> float {
    NOT_BUILT("GetDistance");
    return {};
}

auto AI_Base::GetDistance(Engine::Vec3) const -> float {
    NOT_BUILT("GetDistance");
    return {};
}

auto AI_Base::GetSrqDistance(Engine::Vec3) const -> float {
    NOT_BUILT("GetSrqDistance");
    return {};
}

// A reference needs an object that outlives the call. Returning {} would bind it to a temporary
// that is already gone, hence the exception.
auto AI_Base::controller() const -> const Engine::Ref<SchoolAIController>& {
    NOT_BUILT("controller");
    throw std::logic_error("AI_Base::controller is not built");
}

auto AI_Base::character() const -> const Engine::Ref<SchoolAICharacter>& {
    NOT_BUILT("character");
    throw std::logic_error("AI_Base::character is not built");
}

auto AI_Base::CheckLogic() -> bool {
    NOT_BUILT("CheckLogic");
    return {};
}

auto AI_Base::DefersToServer() -> bool {
    NOT_BUILT("DefersToServer");
    return {};
}

auto AI_Base::WaitsForServer() -> bool {
    NOT_BUILT("WaitsForServer");
    return {};
}

auto AI_Base::OnLaterEnter() const -> void { NOT_BUILT("OnLaterEnter"); }

// Returned by value, so an empty Ref is possible here where controller() has to throw. Callers
// have to check it before use.
auto AI_Base::animator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("animator");
    return {};
}

auto AI_Base::characterController() const -> Engine::Ref<Engine::CharacterMover> {
    NOT_BUILT("characterController");
    return {};
}

auto AI_Base::nav() const -> const Engine::Ref<Engine::NavigationAgent>& {
    NOT_BUILT("nav");
    throw std::logic_error("AI_Base::nav is not built");
}

auto AI_Base::Target() const -> const Engine::Ref<Engine::SceneObject>& {
    NOT_BUILT("Target");
    throw std::logic_error("AI_Base::Target is not built");
}

auto AI_Base::Position() const -> Engine::Vec3 {
    NOT_BUILT("Position");
    return {};
}

auto AI_Base::CurrentAnimation() const -> Engine::StateInfo {
    NOT_BUILT("CurrentAnimation");
    return {};
}

// The reference is not const and can't bind to a temporary at all, so throwing is the way out.
auto AI_Base::SharedRandom() const -> Online::Random& {
    NOT_BUILT("SharedRandom");
    throw std::logic_error("AI_Base::SharedRandom is not built");
}

auto AI_Base::IsLocked() const -> bool {
    NOT_BUILT("IsLocked");
    return {};
}

auto AI_Base::HasEnabledAgent() const -> bool {
    NOT_BUILT("HasEnabledAgent");
    return {};
}

auto AI_Base::SetAgentEnabled(bool) const -> void { NOT_BUILT("SetAgentEnabled"); }

auto AI_FixedUpdate::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto AI_FixedUpdate::Enter() -> void { NOT_BUILT("Enter"); }
