/*
 * Holds the AssistData bodies, which pass their method name to NOT_BUILT and change nothing in the
 * object. Results are the value-initialised form of the return type: a null pointer, an empty
 * string, 0 or false. Since the bodies share no state, Begin and End do not pair up here and
 * SetData has no effect on what the getters return.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/AssistData.h"

auto Game::AssistData::SetData(std::shared_ptr<Game::CardGroup>, unsigned long, std::string, int) -> void {
    NOT_BUILT("SetData");
}

auto Game::AssistData::AllocData() -> std::shared_ptr<Game::CardGroup> {
    NOT_BUILT("AllocData");
    // This is a null CardGroup pointer, so test it before dereferencing.
    return {};
}

auto Game::AssistData::FreeAll() -> void { NOT_BUILT("FreeAll"); }

auto Game::AssistData::GetCardData() -> std::basic_string<char> {
    NOT_BUILT("GetCardData");
    return {};
}

auto Game::AssistData::GetCardAtk() -> int {
    NOT_BUILT("GetCardAtk");
    return {};
}

auto Game::AssistData::GetAssistDamageData() -> std::basic_string<char> {
    NOT_BUILT("GetAssistDamageData");
    return {};
}

auto Game::AssistData::IsAssisting() -> bool {
    NOT_BUILT("IsAssisting");
    return {};
}

auto Game::AssistData::SetPlayerFightingData(std::shared_ptr<Game::PlayerFightingData>) -> void {
    NOT_BUILT("SetPlayerFightingData");
}

auto Game::AssistData::SetDebugPlayerFightingData(std::shared_ptr<Game::PlayerFightingData>) -> void {
    NOT_BUILT("SetDebugPlayerFightingData");
}

auto Game::AssistData::Begin() -> void { NOT_BUILT("Begin"); }

// Both Begin overloads pass the same text to NOT_BUILT, as both End overloads do, so that text
// does not tell which one ran.
auto Game::AssistData::Begin(const std::shared_ptr<Game::PlayerFightingData>&, bool) -> void { NOT_BUILT("Begin"); }

auto Game::AssistData::End() -> void { NOT_BUILT("End"); }

auto Game::AssistData::End(const std::shared_ptr<Game::PlayerFightingData>&, bool) -> void { NOT_BUILT("End"); }

auto Game::AssistData::OnDestroy() -> void { NOT_BUILT("OnDestroy"); }

auto Game::AssistData::AddDebugAssistData() -> void { NOT_BUILT("AddDebugAssistData"); }

auto Game::AssistData::GetNextDebugFightingData() -> std::shared_ptr<Game::PlayerFightingData> {
    NOT_BUILT("GetNextDebugFightingData");
    return {};
}

auto Game::AssistData::CallDebugAssist(Engine::Vec3) -> void { NOT_BUILT("CallDebugAssist"); }
