/*
 * Gives the royale stage classes method bodies that do no game work. Apart from the destructor,
 * each one hands its own name to NOT_BUILT and uses neither its parameters nor any member, which
 * is why the parameters are unnamed. The text holds the method without its class, so OnEnter reads
 * the same for all four stages that define it.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/RoyaleStages.h"

Online::SquareStage::~SquareStage() {}

auto Online::SquareStage::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto Online::SquareStage::OnBeginPlay() -> void { NOT_BUILT("OnBeginPlay"); }

auto Online::SquareStage::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Online::SquareStage::JoinPlayer(Online::RoomPlayer&) -> void { NOT_BUILT("JoinPlayer"); }

auto Online::SquareStage::OnQuit() -> void { NOT_BUILT("OnQuit"); }

auto Online::SquareStage::ResetPlayerPosition(Online::RoomPlayer&) const -> void { NOT_BUILT("ResetPlayerPosition"); }

auto Online::SquareStage::BeginPreLoad(int) -> Engine::Routine {
    NOT_BUILT("BeginPreLoad");
    // The co_return is what makes this function a coroutine. Without it the body would be an
    // ordinary function that ends without returning its Engine::Routine.
    co_return;
}

auto Online::SquareStage::CheckTime(int) -> Engine::Routine {
    NOT_BUILT("CheckTime");
    // Needed for the same reason as in BeginPreLoad: the Engine::Routine comes from the coroutine
    // itself, not from a return statement.
    co_return;
}

auto Online::SquareStage::CheckPlayerPositionSafe() const -> void { NOT_BUILT("CheckPlayerPositionSafe"); }

auto Online::BirthStage::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto Online::BirthStage::JoinPlayer(Online::RoomPlayer&) -> void { NOT_BUILT("JoinPlayer"); }

auto Online::BattleGroundChangeStage::OnEnter() -> void { NOT_BUILT("OnEnter"); }

auto Online::BattleGroundChangeStage::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto Online::BattleGroundChangeStage::ChickenKillManager(const Engine::Ref<SchoolBaseController>&,
                                                         const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("ChickenKillManager");
}

auto Online::BattleGroundChangeStage::InitGroundInfo() -> void { NOT_BUILT("InitGroundInfo"); }

auto Online::BattleGroundChangeStage::UpdateCircle() -> void { NOT_BUILT("UpdateCircle"); }

auto Online::BattleGroundChangeStage::HurtIfOutside(Online::RoomPlayer&) const -> void { NOT_BUILT("HurtIfOutside"); }

auto Online::BattleGroundChangeStage::CheckGameOver() -> void { NOT_BUILT("CheckGameOver"); }

auto Online::ChickenGameOverStage::OnEnter() -> void { NOT_BUILT("OnEnter"); }
