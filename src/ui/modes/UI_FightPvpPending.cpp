/*
 * Registers the cooperative and PvP screen and defines its methods, from lifecycle steps to chat,
 * emojis, missions and voice. Each body passes its method's name to NOT_BUILT and neither reads
 * its arguments nor calls a neighbour; Created, for one, does not run BindChat or AddTeamMates.
 * The two lookups at the end differ in how they answer: one throws, the other returns null.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/modes/UI_FightPvp.h"
#include "ui/modes/Voice.h"

// The macro stands outside namespace Game, so the type is spelled with its full name.
REGISTER(Game::UI_FightPvp)

auto Game::UI_FightPvp::NameColor(int) -> Engine::Color32 {
    NOT_BUILT("NameColor");
    // The index is not looked up in NameColors, whose three entries sit at 0 to 2, so an index of
    // 3 or -1 gives the same value-initialised colour as 0.
    return {};
}

auto Game::UI_FightPvp::InitMissions(int, int) -> void { NOT_BUILT("InitMissions"); }

auto Game::UI_FightPvp::UpdateAutoFight(bool, bool) -> void { NOT_BUILT("UpdateAutoFight"); }

auto Game::UI_FightPvp::OpenOccupyUI() -> void { NOT_BUILT("OpenOccupyUI"); }

auto Game::UI_FightPvp::UpdateLookStatus(std::pair<unsigned char, unsigned char>) -> void {
    NOT_BUILT("UpdateLookStatus");
}

auto Game::UI_FightPvp::GetMsg(int, const std::string&) -> void { NOT_BUILT("GetMsg"); }

auto Game::UI_FightPvp::GetEmoji(int, int) -> void { NOT_BUILT("GetEmoji"); }

auto Game::UI_FightPvp::ClearEmoji() -> void { NOT_BUILT("ClearEmoji"); }

auto Game::UI_FightPvp::Created() -> void { NOT_BUILT("Created"); }

auto Game::UI_FightPvp::Started() -> void { NOT_BUILT("Started"); }

auto Game::UI_FightPvp::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::UI_FightPvp::Disabled() -> void { NOT_BUILT("Disabled"); }

auto Game::UI_FightPvp::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::UI_FightPvp::BindMissions() -> void { NOT_BUILT("BindMissions"); }

auto Game::UI_FightPvp::BindChat() -> void { NOT_BUILT("BindChat"); }

auto Game::UI_FightPvp::AddTeamMates() -> void { NOT_BUILT("AddTeamMates"); }

auto Game::UI_FightPvp::AddQuickMessages() -> void { NOT_BUILT("AddQuickMessages"); }

auto Game::UI_FightPvp::AddEmojis() -> void { NOT_BUILT("AddEmojis"); }

auto Game::UI_FightPvp::ShowLevelName(int, int) -> void { NOT_BUILT("ShowLevelName"); }

auto Game::UI_FightPvp::JoinVoiceRoom() -> void { NOT_BUILT("JoinVoiceRoom"); }

// Taking a pointer to a Voice member function lets one binder serve different switches, provided
// each setter takes a single bool and returns void.
auto Game::UI_FightPvp::BindVoiceSwitch(std::basic_string_view<char>, void (Game::Voice::*)(bool)) -> void {
    NOT_BUILT("BindVoiceSwitch");
}

auto Game::UI_FightPvp::ToggleEmojiList() -> void { NOT_BUILT("ToggleEmojiList"); }

auto Game::UI_FightPvp::SendMsg(const std::string&) -> void { NOT_BUILT("SendMsg"); }

auto Game::UI_FightPvp::SendEmoji(int) -> void { NOT_BUILT("SendEmoji"); }

auto Game::UI_FightPvp::TakeMessageSlot() -> Game::UI_FightPvp::Msg& {
    NOT_BUILT("TakeMessageSlot");
    // A reference must bind to a real Msg and cannot be null, so the method leaves by exception
    // instead of returning.
    throw std::logic_error("Game::UI_FightPvp::TakeMessageSlot is not built");
}

// Null is the answer for every index, so callers need a check before using the panel.
auto Game::UI_FightPvp::FindPanel(int) const -> Game::PvpPlayerPanel* {
    NOT_BUILT("FindPanel");
    return {};
}
