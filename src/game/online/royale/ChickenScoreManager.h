#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Online {
// Turns a battle royale's rank, kills and damage into a score and a title, by two tables that are read on first use.
// What has no row scores 0.
class ChickenScoreManager {
  public:
    enum ScoreKind { RankScore = 1, KilledScore, DamageScore };

    static void LoadConfigAll();

    // `type` is a ScoreKind.
    static int GetTypeScore(int type, int data);
    static int GetRankScore(int rank);
    static int GetKilledScore(int killedNumber);
    static int GetDamageScore(int damage);
    // Returns the sum of the three, but no more than that of a winner who has killed all others.
    static int GetChickenScore(int rank, int killedNumber, int damageNumber);

    // Returns the id of a rank's title, or 0.
    static int GetTitleIndex(int rank);
    // Return the text of a title, by its id and by a rank; empty if there is none.
    static std::string GetTitle(int index);
    static std::string GetChickenTitle(int rank);

    DESCRIBE_CLASS(ChickenScoreManager, ()) {
        MEMBERS(ChickenScoreManager, LoadConfigAll, GetTypeScore, GetRankScore, GetKilledScore, GetDamageScore,
                GetChickenScore, GetTitleIndex, GetTitle, GetChickenTitle)
        d.Member("GetChickenTitleIndex", &ChickenScoreManager::GetTitleIndex);
    }
};
} // namespace Online
