/*
 * Defines the kill counter in two classes: FightKill, which belongs to a team and receives kill
 * notices, and FightKillAni, which shows the number. The link between them would be Display, which
 * returns an empty reference, so a kill notice does not reach ShowKill. Both count queries return
 * 0.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/notices/FightKill.h"

// The weak_ptr parameter does not keep the team alive. The result is null, so a caller must test
// it before calling FixedUpdate or Destroy on it.
auto Game::FightKill::Create(std::weak_ptr<Game::TeamFighting>) -> std::shared_ptr<Game::FightKill> {
    NOT_BUILT("Create");
    return {};
}

auto Game::FightKill::Destroy() -> void { NOT_BUILT("Destroy"); }

auto Game::FightKill::FixedUpdate(float) -> void { NOT_BUILT("FixedUpdate"); }

auto Game::FightKill::OnNotifyKillMonsterSuccess(const std::vector<Engine::Value>&) -> void {
    NOT_BUILT("OnNotifyKillMonsterSuccess");
}

auto Game::FightKill::Display() const -> Engine::Ref<Game::FightKillAni> {
    NOT_BUILT("Display");
    return {};
}

auto Game::FightKillAni::GetSkillCount() -> int {
    NOT_BUILT("GetSkillCount");
    return {};
}

auto Game::FightKillAni::KillCount() const -> int {
    NOT_BUILT("KillCount");
    return {};
}

auto Game::FightKillAni::ShowKill() -> void { NOT_BUILT("ShowKill"); }

auto Game::FightKillAni::ShowTimeLeft(float) -> void { NOT_BUILT("ShowTimeLeft"); }

auto Game::FightKillAni::UpdateNumShow() -> void { NOT_BUILT("UpdateNumShow"); }

auto Game::FightKillAni::TryBeginTweening() -> void { NOT_BUILT("TryBeginTweening"); }

auto Game::FightKillAni::EndTweening() -> void { NOT_BUILT("EndTweening"); }

auto Game::FightKillAni::OnPunchComplete() -> void { NOT_BUILT("OnPunchComplete"); }

auto Game::FightKillAni::Started() -> void { NOT_BUILT("Started"); }

auto Game::FightKillAni::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::FightKillAni::HideOrShowNums(int) -> void { NOT_BUILT("HideOrShowNums"); }

auto Game::FightKillAni::LayOut(int) -> void { NOT_BUILT("LayOut"); }

auto Game::FightKillAni::SetBlinkAlpha(float) -> void { NOT_BUILT("SetBlinkAlpha"); }

// Only FightKill is registered here; FightKillAni is not.
REGISTER(Game::FightKill)
