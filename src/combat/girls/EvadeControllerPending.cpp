/*
 * Registers EvadeController and defines its lifecycle, click and movement handlers. The handlers
 * do not call one another or write a member; each passes its name to NOT_BUILT, and the queries
 * then give false or 0 whatever was called before.
 */
#include "combat/girls/EvadeController.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

// The name is unqualified because the class sits in the global namespace.
REGISTER(EvadeController)

auto EvadeController::Created() -> void { NOT_BUILT("Created"); }

auto EvadeController::Frame() -> void { NOT_BUILT("Frame"); }

auto EvadeController::onClickHandler() -> bool {
    NOT_BUILT("onClickHandler");
    // The empty braces value-initialise the bool to false; the return keeps control from running
    // off the end of a non-void function, which would be undefined behaviour.
    return {};
}

auto EvadeController::evadeComHandler() -> void { NOT_BUILT("evadeComHandler"); }

auto EvadeController::IsCanHandleEvade() const -> bool {
    NOT_BUILT("IsCanHandleEvade");
    return {};
}

auto EvadeController::GetIsExitTime() const -> bool {
    NOT_BUILT("GetIsExitTime");
    return {};
}

auto EvadeController::cleadEvadeState() -> void { NOT_BUILT("cleadEvadeState"); }

auto EvadeController::StartMoveHandler(const std::string&) -> void { NOT_BUILT("StartMoveHandler"); }

auto EvadeController::EndMoveHandler() -> void { NOT_BUILT("EndMoveHandler"); }

auto EvadeController::CastEvadeSkill(const std::string&) -> void { NOT_BUILT("CastEvadeSkill"); }

auto EvadeController::PlayingEvade() const -> int {
    NOT_BUILT("PlayingEvade");
    // Gives 0 on each call, with no link to CastEvadeSkill, which records nothing.
    return {};
}

auto EvadeController::ReportProgress(int) -> void { NOT_BUILT("ReportProgress"); }
