/*
 * Defines static members of GameMode, which are shared by its instances and outlive them, so their
 * contents carry over from one GameMode object to the next until something clears them.
 */
#include "fight/level/GameMode.h"

namespace Game {
Engine::Ref<GameMode> GameMode::instance;
std::vector<GameMode::SpecialSkillInfo> GameMode::specialSkill;
std::vector<int> GameMode::DeadGirlList;
std::shared_ptr<ChallengeAttribute> GameMode::challengeAttr;
std::vector<std::shared_ptr<HideMonsterEffect>> GameMode::challengeHideEff;
Engine::OrderedSet<int> GameMode::tacticalSkillIDSet;
std::shared_ptr<TeamFighting> GameMode::followTeam;
} // namespace Game
