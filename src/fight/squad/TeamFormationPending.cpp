/*
 * Gives TeamFormation bodies that report their names through NOT_BUILT and leave teams, members
 * and angles as they were.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "fight/squad/TeamFormation.h"

auto Game::TeamFormation::CheckKeepFormation(Game::TeamFighting&) -> void { NOT_BUILT("CheckKeepFormation"); }

auto Game::TeamFormation::Check(const Engine::Ref<Game::TeamMember>&) -> bool {
    NOT_BUILT("Check");
    return {};
}

auto Game::TeamFormation::UpdateTeamMemberPosition(Game::TeamFighting&) -> void {
    NOT_BUILT("UpdateTeamMemberPosition");
}

// The vector is taken by non-const reference so that results can go back through it. It is not
// modified here: its size and values stay as the caller set them.
auto Game::TeamFormation::UpdateAngles(std::vector<float>&, int) -> void { NOT_BUILT("UpdateAngles"); }

// Answers with a Vec3, not the yes or no its name suggests.
auto Game::TeamFormation::LeaderIsTank(const Game::TeamMember&, Engine::Vec3) -> Engine::Vec3 {
    NOT_BUILT("LeaderIsTank");
    return {};
}
