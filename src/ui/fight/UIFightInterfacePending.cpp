/*
 * Supplies linkable bodies for GirlSkill and UIFightInterface, and names GirlSkill and GirlInfo to
 * REGISTER. Apart from the GirlSkill constructor, which is empty, a call passes its method name to
 * NOT_BUILT. Queries then reach a value-initialised return. Health, monster and character updates
 * store nothing, so later queries do not reflect them.
 */
#include "config/records/Skills.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/TeamFighting.h"
#include "items/kinds/CharacterCard.h"
#include "items/kinds/WeaponItem.h"
#include "ui/fight/UIFightInterface.h"

// With no initialiser list and an empty body, members get only their default initialisers; a plain
// scalar without one is left indeterminate. The shared_ptr argument is released when the call
// ends, and constructing an object does not reach NOT_BUILT.
Game::GirlSkill::GirlSkill(int, int, int, std::shared_ptr<Game::GirlSkill>) {}

auto Game::GirlSkill::SetSkill(int, int) -> void { NOT_BUILT("SetSkill"); }

auto Game::GirlSkill::IsCDTime() const -> bool {
    NOT_BUILT("IsCDTime");
    return {};
}

auto Game::GirlSkill::EnergyRate() const -> float {
    NOT_BUILT("EnergyRate");
    return {};
}

auto Game::GirlSkill::EnterCD() -> void { NOT_BUILT("EnterCD"); }

auto Game::GirlSkill::OnlineEnterCD(bool) -> void { NOT_BUILT("OnlineEnterCD"); }

auto Game::UIFightInterface::ShowWarning(float) -> void { NOT_BUILT("ShowWarning"); }

auto Game::UIFightInterface::ShowWave(int, int, float) -> void { NOT_BUILT("ShowWave"); }

auto Game::UIFightInterface::SetMaxPrepareTime(float, float) -> void { NOT_BUILT("SetMaxPrepareTime"); }

auto Game::UIFightInterface::LoadSprite(const std::string&) -> Engine::Ref<Engine::Sprite> {
    NOT_BUILT("LoadSprite");
    return {};
}

// Returns a null shared_ptr for any index, so a caller must check before using the result.
auto Game::UIFightInterface::GetGirlInfo(int) const -> std::shared_ptr<Game::GirlInfo> {
    NOT_BUILT("GetGirlInfo");
    return {};
}

auto Game::UIFightInterface::SetCurFightGirlIdx(int) -> void { NOT_BUILT("SetCurFightGirlIdx"); }

auto Game::UIFightInterface::OnSwitchGirl(int, bool) -> void { NOT_BUILT("OnSwitchGirl"); }

auto Game::UIFightInterface::SetPlayer(const Engine::Ref<Engine::SceneObject>&, unsigned int) -> void {
    NOT_BUILT("SetPlayer");
}

auto Game::UIFightInterface::SetHpInfo(int, int) -> void { NOT_BUILT("SetHpInfo"); }

// The result is 0, and SetHpInfo does not change it because no value is stored.
auto Game::UIFightInterface::GetCurHp() -> int {
    NOT_BUILT("GetCurHp");
    return {};
}

// Both halves of the pair are unsigned char. With the usual eight-bit char they hold 0 to 255, so
// an int of 256 converted into one becomes 0.
auto Game::UIFightInterface::UpdateLookStatus(std::pair<unsigned char, unsigned char>) -> void {
    NOT_BUILT("UpdateLookStatus");
}

auto Game::UIFightInterface::RegisterMonster(const Engine::Ref<Engine::SceneObject>&, int, int, int, const std::string&,
                                             float, bool) -> void {
    NOT_BUILT("RegisterMonster");
}

auto Game::UIFightInterface::UpdateMonsterHp(int, float, int, int, float) -> void { NOT_BUILT("UpdateMonsterHp"); }

auto Game::UIFightInterface::RemoveMonster(int) -> void { NOT_BUILT("RemoveMonster"); }

auto Game::UIFightInterface::UpdateMonsterSkills(int, const std::vector<int>&) -> void {
    NOT_BUILT("UpdateMonsterSkills");
}

auto Game::UIFightInterface::SetBossHpActive(bool, int, const std::string&, int, const std::string&, const std::string&)
    -> void {
    NOT_BUILT("SetBossHpActive");
}

auto Game::UIFightInterface::UpdateBossHp(float, int, int, float, bool) -> void { NOT_BUILT("UpdateBossHp"); }

auto Game::UIFightInterface::ApplySwitchGirl(int) -> void { NOT_BUILT("ApplySwitchGirl"); }

// Gives 0.0f for any index, as GetMpPer does.
auto Game::UIFightInterface::GetHpPer(int) -> float {
    NOT_BUILT("GetHpPer");
    return {};
}

auto Game::UIFightInterface::GetMpPer(int) -> float {
    NOT_BUILT("GetMpPer");
    return {};
}

// Two types go into one REGISTER call, so the macro has to accept a list; the commas separate its
// arguments.
REGISTER(Game::GirlSkill, Game::GirlInfo)
