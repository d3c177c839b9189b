#pragma once
#include "engine/scene/SceneObject.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
class DamageCompent;
struct ChallengeAttribute;
struct ChapterChallengeLimitInfo;

// A buff that monsters get without the player being told.
struct HideMonsterEffect {
    int SkillId = 0;
    int level = 1;
    int monId = 0; // the monster template; 0 for all

    // Reads "3001", "3001L2" or "3001L2M101"; throws for anything else.
    static HideMonsterEffect Parse(std::string_view text);

    DESCRIBE(HideMonsterEffect, (), SkillId, level, monId)
};

using HideMonsterEffects = std::vector<std::shared_ptr<HideMonsterEffect>>;

// The challenge rules of chapter levels: limits on the squad, which scripts apply, buffs for girls and monsters, and
// what each monster scores. Queries return null for a level without a row, and throw for a cell that does not parse.
class LevelChallenge {
  public:
    static inline int MaxScore = 0; // caps the monster points of the level

    // Loads both tables.
    static void Initialize();

    static std::shared_ptr<ChapterChallengeLimitInfo> GetInfoByCID(int chapter, int index, int diff);
    static std::shared_ptr<ChallengeAttribute> GetChallengeAttribute(int chapter, int index, int diff);
    static std::optional<HideMonsterEffects> GetHideEffects(int chapter, int index, int diff);
    // Returns "kind_value" for each limit, with the kind as its number: a team buff gives "1_2005L1".
    static std::optional<std::vector<std::string>> GetLimit(int chapter, int index, int diff);
    static std::optional<std::vector<int>> GetAttrData(const std::string& key,
                                                       const std::shared_ptr<ChallengeAttribute>& attribute);
    static std::optional<std::vector<std::string>> GetAppointData(const std::string& key,
                                                                  const std::shared_ptr<ChallengeAttribute>& attribute);
    // Returns 0 for a monster without a row.
    static int GetMonPoint(int monId);

    // Put the running level's buffs, and its hidden monster effects, on a new unit.
    static void ChallengeModeBuffTakeEffect(DamageCompent& unit);
    static void ChallengeHideEffective(DamageCompent& unit);

    DESCRIBE(LevelChallenge, (), MaxScore, Initialize, GetInfoByCID, GetChallengeAttribute, GetHideEffects, GetLimit,
             GetAttrData, GetAppointData, GetMonPoint, ChallengeModeBuffTakeEffect, ChallengeHideEffective)
};

// Sets the girls' ranges of automatic aiming when the level starts. Distances are metres; 0 leaves one as it is.
class LevelAttr : public Engine::Component {
  public:
    bool setPlayerAutoAimRange = false;
    float autoAttackRadius = 0;
    float AutoAttackRadiusDist = 0;
    float SafeDistence = 0; // that automatic control keeps from enemies

    // Applies these ranges to all squads.
    static void SetAimRanges(float radius, float radiusDist, float safeDistance);

    void Intialize(const std::vector<Engine::Value>& arguments);
    void Created() override;
    void Destroyed() override;

    DESCRIBE(LevelAttr, (Engine::Component), setPlayerAutoAimRange, autoAttackRadius, AutoAttackRadiusDist,
             SafeDistence, Intialize)
};
} // namespace Game
