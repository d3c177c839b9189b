/*
 * Registers LevelAttr and gives LevelChallenge and LevelAttr their method bodies, which pass the
 * method name to NOT_BUILT. LevelChallenge's lookups return null, empty or 0 for any arguments.
 * They read nothing that Initialize sets, so it need not run before them.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/level/LevelChallenge.h"

REGISTER(Game::LevelAttr)

auto Game::LevelChallenge::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::LevelChallenge::GetInfoByCID(int, int, int) -> std::shared_ptr<Game::ChapterChallengeLimitInfo> {
    NOT_BUILT("GetInfoByCID");
    return {};
}

auto Game::LevelChallenge::GetChallengeAttribute(int, int, int) -> std::shared_ptr<Game::ChallengeAttribute> {
    NOT_BUILT("GetChallengeAttribute");
    return {};
}

auto Game::LevelChallenge::GetHideEffects(int, int, int) -> std::vector<std::shared_ptr<Game::HideMonsterEffect>> {
    NOT_BUILT("GetHideEffects");
    return {};
}

auto Game::LevelChallenge::GetLimit(int, int, int) -> std::optional<std::vector<std::basic_string<char>>> {
    NOT_BUILT("GetLimit");
    // The type allows three answers: no value, an empty list, and a list with entries. {} gives
    // the first, so has_value() is false, whereas an optional holding an empty vector would make
    // it true.
    return {};
}

// Passing the pointer by const reference leaves its owner count alone. The const covers the
// pointer and not the ChallengeAttribute it points to.
auto Game::LevelChallenge::GetAttrData(const std::string&, const std::shared_ptr<Game::ChallengeAttribute>&)
    -> std::optional<std::vector<int>> {
    NOT_BUILT("GetAttrData");
    return {};
}

auto Game::LevelChallenge::GetAppointData(const std::string&, const std::shared_ptr<Game::ChallengeAttribute>&)
    -> std::optional<std::vector<std::basic_string<char>>> {
    NOT_BUILT("GetAppointData");
    return {};
}

auto Game::LevelChallenge::GetMonPoint(int) -> int {
    NOT_BUILT("GetMonPoint");
    return {};
}

auto Game::LevelChallenge::ChallengeModeBuffTakeEffect(Game::DamageCompent&) -> void {
    NOT_BUILT("ChallengeModeBuffTakeEffect");
}

auto Game::LevelChallenge::ChallengeHideEffective(Game::DamageCompent&) -> void { NOT_BUILT("ChallengeHideEffective"); }

auto Game::LevelAttr::SetAimRanges(float, float, float) -> void { NOT_BUILT("SetAimRanges"); }

auto Game::LevelAttr::Intialize(const std::vector<Engine::Value>&) -> void { NOT_BUILT("Intialize"); }

auto Game::LevelAttr::Created() -> void { NOT_BUILT("Created"); }

auto Game::LevelAttr::Destroyed() -> void { NOT_BUILT("Destroyed"); }
