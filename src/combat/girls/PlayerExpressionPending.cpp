/*
 * Registers PlayerExpression and defines its lifecycle hooks, its list operations on
 * ItemExpressionInfo and the nested Sequence. No body reads or writes a member, so adding an entry
 * does not make a later lookup find it. Methods with a result fall back to the value-initialised
 * form of their return type after NOT_BUILT.
 */
#include "combat/girls/PlayerExpression.h"
#include "combat/girls/SchoolPlayerCharacter.h"
#include "config/records/Features.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"

REGISTER(Game::PlayerExpression)

auto Game::PlayerExpression::Created() -> void { NOT_BUILT("Created"); }

auto Game::PlayerExpression::Enabled() -> void { NOT_BUILT("Enabled"); }

auto Game::PlayerExpression::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::PlayerExpression::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::PlayerExpression::GirlIndex() const -> int {
    NOT_BUILT("GirlIndex");
    // The 0 is also a legal first index, so a caller that uses it as a subscript must still check
    // that its container is not empty.
    return {};
}

auto Game::PlayerExpression::animator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("animator");
    // Hands back a default-constructed Ref, not one tied to an animator.
    return {};
}

auto Game::PlayerExpression::ConditionChangeExpression(int, float) -> void { NOT_BUILT("ConditionChangeExpression"); }

auto Game::PlayerExpression::ResetExpression() -> void { NOT_BUILT("ResetExpression"); }

auto Game::PlayerExpression::ChangeExpression() -> void { NOT_BUILT("ChangeExpression"); }

auto Game::PlayerExpression::ResumeExpression() -> Engine::Routine {
    NOT_BUILT("ResumeExpression");
    // This statement makes the function a coroutine and so lets it produce an Engine::Routine
    // without a return. When the body runs, at the call or on a later resume, depends on the
    // promise type of Routine.
    co_return;
}

auto Game::PlayerExpression::FaceExpression(int, int) -> void { NOT_BUILT("FaceExpression"); }

auto Game::PlayerExpression::MouthExpression(int, int) -> void { NOT_BUILT("MouthExpression"); }

auto Game::PlayerExpression::ContianType(int) const -> bool {
    NOT_BUILT("ContianType");
    return {};
}

auto Game::PlayerExpression::GetExpression(int) -> std::shared_ptr<Game::ItemExpressionInfo> {
    NOT_BUILT("GetExpression");
    // A null shared_ptr; test it before dereferencing.
    return {};
}

auto Game::PlayerExpression::GetNewExpressionID() const -> int {
    NOT_BUILT("GetNewExpressionID");
    // Two calls in a row both give 0, so the result cannot serve as a unique key.
    return {};
}

auto Game::PlayerExpression::AddOneExpression(const std::shared_ptr<Game::ItemExpressionInfo>&) -> void {
    NOT_BUILT("AddOneExpression");
}

auto Game::PlayerExpression::DeleteOneExpression(const std::shared_ptr<Game::ItemExpressionInfo>&) -> bool {
    NOT_BUILT("DeleteOneExpression");
    // False comes back even for an entry that was just passed to AddOneExpression, since that
    // method keeps nothing.
    return {};
}

auto Game::PlayerExpression::Sequence::HasRunOut() const -> bool {
    NOT_BUILT("HasRunOut");
    // The answer stays false however often Advance is called, so a loop that waits for true needs
    // another way to end.
    return {};
}

auto Game::PlayerExpression::Sequence::Advance() -> int {
    NOT_BUILT("Advance");
    return {};
}

auto Game::PlayerExpression::AnimationTriigerExpression() -> void { NOT_BUILT("AnimationTriigerExpression"); }

auto Game::PlayerExpression::FaceExpressionChange() -> void { NOT_BUILT("FaceExpressionChange"); }

auto Game::PlayerExpression::MouthExpressionChange() -> void { NOT_BUILT("MouthExpressionChange"); }

// The string_view does not own its text; the caller's buffer has to stay alive for the length of
// the call.
auto Game::PlayerExpression::ShowPicture(std::basic_string_view<char>, int, int) -> void { NOT_BUILT("ShowPicture"); }

auto Game::PlayerExpression::PlayParticle(int) -> void { NOT_BUILT("PlayParticle"); }

auto Game::PlayerExpression::StopTimer() -> void { NOT_BUILT("StopTimer"); }
