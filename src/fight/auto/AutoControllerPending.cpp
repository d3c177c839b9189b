/*
 * Registers AutoController and gives its members bodies that pass their own name to NOT_BUILT.
 * Nothing is stored between calls: the setters drop their arguments, and the update steps don't
 * call one another. Queries answer with false or an empty pointer, so a caller sees neither a
 * controller nor a skill.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "fight/auto/AutoController.h"

REGISTER(Game::AutoController)

auto Game::AutoController::Created() -> void { NOT_BUILT("Created"); }

auto Game::AutoController::OnFixedUpdate() -> void { NOT_BUILT("OnFixedUpdate"); }

auto Game::AutoController::OnLateUpdate() -> void { NOT_BUILT("OnLateUpdate"); }

// An empty Ref, so callers have to check it before reaching through it.
auto Game::AutoController::controller() const -> Engine::Ref<SchoolPlayerController> {
    NOT_BUILT("controller");
    return {};
}

// Both overloads report the same name, so the report alone doesn't tell whether objects or a point
// were passed.
auto Game::AutoController::SetNextMovePoint(const std::vector<Engine::Ref<Engine::SceneObject>>&, bool) -> void {
    NOT_BUILT("SetNextMovePoint");
}

auto Game::AutoController::SetNextMovePoint(std::optional<Engine::Vec3>) -> void { NOT_BUILT("SetNextMovePoint"); }

auto Game::AutoController::SetFollow(const Engine::Ref<Engine::SceneObject>&, float, float, bool) -> void {
    NOT_BUILT("SetFollow");
}

auto Game::AutoController::SetInCircle(Engine::Vec3, float, bool) -> void { NOT_BUILT("SetInCircle"); }

auto Game::AutoController::CancleSetInCircle() -> void { NOT_BUILT("CancleSetInCircle"); }

// False reads as "may not move" to a caller that asks before each step.
auto Game::AutoController::CanMove() const -> bool {
    NOT_BUILT("CanMove");
    return {};
}

auto Game::AutoController::NotifyOnVehicle(bool, const Engine::Ref<Engine::Component>&) -> void {
    NOT_BUILT("NotifyOnVehicle");
}

auto Game::AutoController::UpdateAttack() -> void { NOT_BUILT("UpdateAttack"); }

auto Game::AutoController::CanHitTarget(Engine::Vec3) const -> bool {
    NOT_BUILT("CanHitTarget");
    return {};
}

auto Game::AutoController::GetAvoidPoint() -> void { NOT_BUILT("GetAvoidPoint"); }

auto Game::AutoController::SetSkill() -> void { NOT_BUILT("SetSkill"); }

// A null pointer, which must not be dereferenced. It may be handed on to FireSkill or
// BeginReplacement, as neither looks at its argument.
auto Game::AutoController::girlSkill() const -> std::shared_ptr<Game::GirlSkill> {
    NOT_BUILT("girlSkill");
    return {};
}

// False whatever skill is given, null included.
auto Game::AutoController::FireSkill(const std::shared_ptr<Game::GirlSkill>&) -> bool {
    NOT_BUILT("FireSkill");
    return {};
}

auto Game::AutoController::CheckSkill() -> bool {
    NOT_BUILT("CheckSkill");
    return {};
}

auto Game::AutoController::CheckSkillType(int) const -> bool {
    NOT_BUILT("CheckSkillType");
    return {};
}

auto Game::AutoController::SkillReplace() -> void { NOT_BUILT("SkillReplace"); }

auto Game::AutoController::IsInCharge() const -> bool {
    NOT_BUILT("IsInCharge");
    return {};
}

auto Game::AutoController::UpdateMove() -> void { NOT_BUILT("UpdateMove"); }

auto Game::AutoController::Approach() -> void { NOT_BUILT("Approach"); }

// Answers false for every direction and length, so no step counts as free.
auto Game::AutoController::IsStepFree(Engine::Vec3, float) const -> bool {
    NOT_BUILT("IsStepFree");
    return {};
}

// False at any distance, which a caller reads as no enemy nearby.
auto Game::AutoController::HasEnemyWithin(float) const -> bool {
    NOT_BUILT("HasEnemyWithin");
    return {};
}

auto Game::AutoController::NeedsHealing(int) const -> bool {
    NOT_BUILT("NeedsHealing");
    return {};
}

// The skill is neither kept nor changed, so EndReplacement has nothing to put back.
auto Game::AutoController::BeginReplacement(const std::shared_ptr<Game::GirlSkill>&) -> void {
    NOT_BUILT("BeginReplacement");
}

auto Game::AutoController::EndReplacement() -> void { NOT_BUILT("EndReplacement"); }

auto Game::AutoController::OnReplacementTimeUp() -> void { NOT_BUILT("OnReplacementTimeUp"); }
