/*
 * Registers the kill notices and defines their methods, including the kill and alive counts,
 * sliding lines and fades. Each body ends in NOT_BUILT; AddRoomKillTip does not go on to AddTips,
 * and AddTips does not ask MakeRoom for space.
 */
#include "combat/damage/DamageCompent.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/notices/KillTips.h"

REGISTER(KillTips)

auto KillTips::GetName(const std::string&) -> std::basic_string<char> {
    NOT_BUILT("GetName");
    return {};
}

auto KillTips::chickenPlayer() const -> std::shared_ptr<Game::DamageCompent> {
    NOT_BUILT("chickenPlayer");
    // The null pointer means no player, so callers have to check before use.
    return {};
}

auto KillTips::UpdateKilledCount(int) -> void { NOT_BUILT("UpdateKilledCount"); }

auto KillTips::UpdateAliveNum(int) -> void { NOT_BUILT("UpdateAliveNum"); }

auto KillTips::AddRoomKillTip(const Online::ChickenRoomKilledCommandData&) -> void { NOT_BUILT("AddRoomKillTip"); }

auto KillTips::AddTips(int, const std::string&, const std::string&) -> void { NOT_BUILT("AddTips"); }

auto KillTips::ReStart() -> void { NOT_BUILT("ReStart"); }

auto KillTips::KillAllAnim() -> void { NOT_BUILT("KillAllAnim"); }

auto KillTips::Created() -> void { NOT_BUILT("Created"); }

auto KillTips::Started() -> void { NOT_BUILT("Started"); }

auto KillTips::Enabled() -> void { NOT_BUILT("Enabled"); }

auto KillTips::Disabled() -> void { NOT_BUILT("Disabled"); }

auto KillTips::Frame() -> void { NOT_BUILT("Frame"); }

auto KillTips::Line(int) const -> const KillTips::TipsInfo& {
    NOT_BUILT("Line");
    // The method promises a reference to an existing line, and no index yields one, so it throws
    // for 0 as well as for -1.
    throw std::logic_error("KillTips::Line is not built");
}

auto KillTips::MakeRoom() -> float {
    NOT_BUILT("MakeRoom");
    // Zero, which as an offset would move nothing.
    return {};
}

auto KillTips::Slide(const KillTips::TipsInfo&, float) -> void { NOT_BUILT("Slide"); }

// Returns the Tween by value, value-initialised and not tied to the line passed in.
auto KillTips::Fade(const KillTips::TipsInfo&, float, float) -> Engine::Tween {
    NOT_BUILT("Fade");
    return {};
}
