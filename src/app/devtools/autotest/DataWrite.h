#pragma once
#include "game/fight/results/DamageStatistic.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
struct CharacterCardItemBaseInfo;
struct GirlTestData;

// Writes the results of the girl test (AutoTestGirl): a table for each mode with a row for each girl, its columns
// separated by tabs.
class DataWrite {
  public:
    // The modes of the girl test; `end` closes a list of them.
    DEFINE_NESTED_ENUM(testType, int, simple, simple_attack, invented_attack, simple_survival, invented_survival, end)

    using Results = std::vector<GirlTestData>;
    using DelegateFunc = std::string (*)(const GirlTestData& result, const PlayerStatisticInfo& info);

    // Prepares the row writers.
    static void Initialize();
    // Writes the report to a file of this name in the folder "AutoTest".
    static void Generate(const std::string& customPath, const Results& data, const std::vector<testType>& types);
    // Returns the report. Initialize must have run.
    static std::string write(const Results& data, const std::vector<testType>& types);
    // Returns the rows of one mode.
    static std::string ForeachData(const Results& data, testType type, DelegateFunc row);

    // Return one row.
    static std::string SimpleAttack(const GirlTestData& testData, const PlayerStatisticInfo& info);
    static std::string SimpleSurvival(const GirlTestData& testData, const PlayerStatisticInfo& info);

    // Returns "[a,b,c]", or nothing for an empty list.
    static std::string StrArrToStr(const std::vector<std::string>& arr);

    static std::vector<DelegateFunc> WriteFn; // by mode; null for one without rows

    // The column titles, by mode. One that begins with a tab leaves a column free.
    static const std::vector<std::vector<std::string>>& Header();

  private:
    DESCRIBE_CLASS(DataWrite, ()) {
        MEMBERS(DataWrite, Initialize, Generate, write, SimpleAttack, SimpleSurvival, StrArrToStr)
        d.Property("header", &DataWrite::Header);
    }
};

// One run of the girl test: a girl in one mode. Scripts know it as Game.AutoTestGirl.GirlTestData.
struct GirlTestData {
    DataWrite::testType type{};
    std::shared_ptr<CharacterCardItemBaseInfo> cardData;
    std::vector<std::shared_ptr<PlayerStatisticInfo>> baseInfos; // of the squad, the tested girl first
    std::vector<MonsterStatisticInfo> monInfos;
    float fightTime = 0; // seconds

    DESCRIBE(GirlTestData, (), type, cardData, baseInfos, monInfos, fightTime)
};
} // namespace Game
