// What scripts set for a level, and what they ask about the local squad.
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "game/account/Player.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Levels.h"
#include "game/config/settings/GameSetting.h"
#include "game/effects/screen/CameraInverseRender.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SpawnParams.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamFormation.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/utils/Utils.h"
#include <cmath>

namespace Game {
using namespace Engine;
REGISTER(GameMode, GameMode::SpecialSkillInfo, GameMode::ReplaceEnemyData, AIData::FSpawnEnemyParam)

std::vector<GameMode::SpecialSkillInfo> GameMode::specialSkill;
std::vector<int> GameMode::DeadGirlList;
std::shared_ptr<ChallengeAttribute> GameMode::challengeAttr;
std::optional<HideMonsterEffects> GameMode::challengeHideEff;
OrderedSet<int> GameMode::tacticalSkillIDSet;

// These values are mostly static and would otherwise carry over into the next level, so a new
// setting that belongs to one level needs a line here too.
void GameMode::ResetSettings() {
    levelType = 0;
    CurrLevelStar = 0;
    _MonLevel = 0;
    // GetDamageRate answers 1 for a base that isn't positive, so passing it this value scales
    // nothing.
    BaseZDL = -1;
    CurrSpawnType = emEnemySpawnType::EST_Normal;
    pauseTime = false;
    isChallengeCK = false;
    isTimeOverSuccess = false;
    forceSkipStory = false;
    DontAddShieldAuto = false;
    freezeShield = false;
    IsTestFightCountOpen = false;
    BossPriorityDistence = 0;
    specialSkill.clear();
    DeadGirlList.clear();
    challengeAttr = nullptr;
    challengeHideEff.reset();

    IsInOnlineLook = false;
    LookPlayerName.reset();
    // A shared_ptr: holding on to it would keep the old level's squad alive.
    followTeam = nullptr;
    lastMonsPos.reset();
    lastMonsRoa.reset();

    // These switches live in other classes but are set per level as well, CloseLevelSuppress for
    // one by CloseSuppress().
    SingleFighting::CloseLevelSuppress = false;
    SingleFighting::petNpcData = nullptr;
    TeamFighting::isPause = false;
    TeamFormation::clockwise = false;
    TeamFormation::leaderMoveStrength = 0;
    DamageCompent::PauseInvincible = false;
}

// The setting packs one flag per level type into a number. Passing levelType as both first and
// last position reads that single bit.
bool GameMode::IsAutoFight() { return Utils::LoadBits(GameSetting::Instance().AutoFight(), levelType, levelType) == 1; }

void GameMode::SetIsAutoFight(bool value) {
    // Reads the packed number, changes one bit and writes it back, so the choices for the other
    // level types survive.
    GameSetting& settings = GameSetting::Instance();
    settings.SetAutoFight(Utils::SetBits(settings.AutoFight(), levelType, levelType, value));
}

bool GameMode::IsSkipStory() {
    // forceSkipStory wins over the rest. Without it, the player's setting, a present Player::me
    // and a false isFirst are all required.
    return forceSkipStory || (GameSetting::Instance().StorySetting() && Player::me && !isFirst);
}

void GameMode::AddSpecialSkill(int skillId, int type, int level, int monId) {
    // The parameters come in another order than the fields, type before level, so the names keep
    // the two numbers from being swapped.
    specialSkill.push_back({.skillId = skillId, .level = level, .Type = type, .MonId = monId});
}

void GameMode::ApplySpecialSkills(TeamMember& girl) {
    // Loops over a copy, so an AddSpecialSkill made while a skill takes effect can't invalidate
    // the loop. Such an entry isn't applied in this pass.
    for (const SpecialSkillInfo& skill : std::vector(specialSkill))
        if (skill.Type == SpecialSkillInfo::ForGirls && skill.skillId > 0)
            girl.playerController->AddSkillState(skill.skillId, skill.level);
}

void GameMode::AddDeadGirl(int girlId) { DeadGirlList.push_back(girlId); }

void GameMode::CloseSuppress() { SingleFighting::CloseLevelSuppress = true; }

void GameMode::SetChallengeAttribute(int chapter, int index, int diff) {
    challengeAttr = LevelChallenge::GetChallengeAttribute(chapter, index, diff);
    challengeHideEff = LevelChallenge::GetHideEffects(chapter, index, diff);
}

void GameMode::SkillEnergyFull() {
    if (const auto leader = Fight::GetLocalLeader()) leader->DamageCom()->AddSkillEnergy(10, 1.1f);
}

int GameMode::CurrGirlID() const {
    const auto leader = Fight::GetLocalLeader();
    return leader ? leader->fightingData->GirlID : 0;
}

int GameMode::ZDL() {
    const auto leader = Fight::GetLocalLeader();
    return leader ? leader->fightingData->ZDL : 0;
}

// The weaker the squad is against the base, the higher the rate. With 2250 against 4500 the share
// is 0.5 and the exponent 1, giving 2; with 4500 against 9000 the exponent is 2, giving 4. A squad
// at or above the base gets 1.
float GameMode::GetDamageRate(int zdl, int baseZdl) {
    constexpr float PowerForEachDegree = 4500;
    const auto base = static_cast<float>(baseZdl);
    // A zdl below 1 counts as 1, which keeps the share above zero and the rate finite for a
    // positive base.
    const float share = std::min(static_cast<float>(std::max(zdl, 1)) / (base * 0.85f + base * 0.15f), 1.0f);
    return baseZdl > 0 ? 1 / std::pow(share, base / PowerForEachDegree) : 1;
}

std::vector<std::string> GameMode::GetTeamCards() {
    std::vector<std::string> cards;
    const auto team = Fight::GetLocalTeam();
    if (!team) return cards;

    // Empty places and girls without a main card are left out, so a position in the result needn't
    // match the place in the squad.
    for (const auto& girl : team->members)
        if (const auto card = girl && girl->data ? girl->data->mainCard : nullptr)
            cards.push_back(Text::Format("[{0}-{1}-{2}-{3}]", card->G(), card->D(), card->P(), card->L()));
    return cards;
}
} // namespace Game
