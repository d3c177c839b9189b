/*
 * Defines the methods of the screen that holds player, monster, boss and assist health bars, with
 * the markers for fallen players. Each ends in NOT_BUILT, and no bar is created or stored, so the
 * update and remove methods find nothing to work on. Searches return null for that reason, while
 * AddPlayerBar throws because it promises a reference. The update methods are not called from
 * _Update.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "ui/overlay/HUD_Hp.h"

// AssistTimer and BossBar get their full definitions above the constructor and destructor, so that
// a unique_ptr member to either could be destroyed there.
class Game::AssistTimer {};

class Game::BossBar {};

auto Game::DeadSave::InitAdd(bool) -> void { NOT_BUILT("InitAdd"); }

Game::HUD_Hp::HUD_Hp() {}

Game::HUD_Hp::~HUD_Hp() {}

// The camera is taken by value and the rectangle by const reference. None of them is read, so an
// empty camera gives the same Vec2 as a real one.
auto Game::HUD_Hp::GetAnchor(const Engine::Ref<Engine::UiRect>&, Engine::Ref<Engine::Camera>, Engine::Vec3,
                             Engine::Vec3) -> Engine::Vec2 {
    NOT_BUILT("GetAnchor");
    return {};
}

// Gives 0 for every input, so 0.1 and 0.9 land in the same partition.
auto Game::HUD_Hp::Partition(float) -> int {
    NOT_BUILT("Partition");
    return {};
}

auto Game::HUD_Hp::_Update() -> void { NOT_BUILT("_Update"); }

auto Game::HUD_Hp::InitPlayerHp(int) -> void { NOT_BUILT("InitPlayerHp"); }

auto Game::HUD_Hp::InitTeamFightPlayerHp(int) -> void { NOT_BUILT("InitTeamFightPlayerHp"); }

auto Game::HUD_Hp::InitAssistHp(int) -> void { NOT_BUILT("InitAssistHp"); }

auto Game::HUD_Hp::ShowHp(int) -> void { NOT_BUILT("ShowHp"); }

auto Game::HUD_Hp::HideHp(int) -> void { NOT_BUILT("HideHp"); }

auto Game::HUD_Hp::ImmediatelyHideHp(int) -> void { NOT_BUILT("ImmediatelyHideHp"); }

// The controller is a reference and so cannot be null, but the returned object reference is empty
// and has to be tested. DestroyDeadSave has no object from here to remove.
auto Game::HUD_Hp::InstantiateGirlSave(SchoolPlayerController&, Engine::Vec3) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("InstantiateGirlSave");
    return {};
}

auto Game::HUD_Hp::DestroyDeadSave(SchoolPlayerController&) -> void { NOT_BUILT("DestroyDeadSave"); }

// The id is not stored, so MonsterBarOf with the same id returns null afterwards.
auto Game::HUD_Hp::RegisterMonster(const Engine::Ref<Engine::SceneObject>&, int, int, int, const std::string&, float,
                                   bool) -> void {
    NOT_BUILT("RegisterMonster");
}

auto Game::HUD_Hp::UpdateMonsterHp(int, float, int, int, float) -> void { NOT_BUILT("UpdateMonsterHp"); }

auto Game::HUD_Hp::UpdateMonsterSkills(int, const std::vector<int>&) -> void { NOT_BUILT("UpdateMonsterSkills"); }

auto Game::HUD_Hp::ChangeIcon(int, const std::string&, const std::string&) -> void { NOT_BUILT("ChangeIcon"); }

auto Game::HUD_Hp::RemoveMonster(int) -> void { NOT_BUILT("RemoveMonster"); }

auto Game::HUD_Hp::SetBossHpActive(bool, int, const std::string&, int, const std::string&, const std::string&) -> void {
    NOT_BUILT("SetBossHpActive");
}

auto Game::HUD_Hp::UpdateBossHp(float, int, int, float, bool) -> void { NOT_BUILT("UpdateBossHp"); }

auto Game::HUD_Hp::ChangeBossIcon(const std::string&, const std::string&) -> void { NOT_BUILT("ChangeBossIcon"); }

auto Game::HUD_Hp::Created() -> void { NOT_BUILT("Created"); }

auto Game::HUD_Hp::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::HUD_Hp::AddPlayerBar(int, const Engine::Ref<Engine::SceneObject>&) -> Game::PlayerBar& {
    NOT_BUILT("AddPlayerBar");
    // There is no bar to bind the reference to, so the call leaves by exception and a caller
    // cannot go on to fill in the bar.
    throw std::logic_error("Game::HUD_Hp::AddPlayerBar is not built");
}

// Null stands for no bar at that index. The pointer is raw, so the caller would not own what it
// points to.
auto Game::HUD_Hp::PlayerBarAt(int) const -> Game::PlayerBar* {
    NOT_BUILT("PlayerBarAt");
    return {};
}

// Takes the same kind of monster id as the update methods and is const, so looking up a bar cannot
// create one.
auto Game::HUD_Hp::MonsterBarOf(int) const -> Game::MonsterBar* {
    NOT_BUILT("MonsterBarOf");
    return {};
}

// The camera is passed in, as in UpdatePlayerBars, rather than looked up in each of them.
auto Game::HUD_Hp::UpdateDeadSaves(const Engine::Ref<Engine::Camera>&) -> void { NOT_BUILT("UpdateDeadSaves"); }

auto Game::HUD_Hp::UpdatePlayerBars(const Engine::Ref<Engine::Camera>&) -> void { NOT_BUILT("UpdatePlayerBars"); }

auto Game::HUD_Hp::RefreshTeamFightHp() -> void { NOT_BUILT("RefreshTeamFightHp"); }
