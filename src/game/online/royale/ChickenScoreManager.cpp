/*
 * Looks up the points for rank, kills and damage in one table and the title for a rank in another.
 * The three score methods share FindPoints and log what they find, while GetChickenScore adds them
 * up and cuts the sum to a ceiling from the same table. Lookups go through Loaded(), which fills
 * the tables at the first call, so callers need no order.
 */
#include "game/online/royale/ChickenScoreManager.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Online.h"
#include "game/config/tables/CsvFile.h"
#include "game/online/FightConfig.h"

namespace Online {
using Game::CsvFile;
REGISTER(ChickenScoreManager)

namespace {
// The ceiling looks up the winner's damage points with this value, so a damage range has to reach
// it; without one, damage adds 0 to the ceiling.
constexpr int BestDamage = 9'999'999;

struct Tables {
    Engine::OrderedMap<int, std::shared_ptr<ChickenScoreConfig>> scores;
    Engine::OrderedMap<int, std::shared_ptr<ChickenTitleConfig>> titles;
};

std::optional<Tables> tables;

const Tables& Loaded() {
    if (!tables) ChickenScoreManager::LoadConfigAll();
    return *tables;
}

bool IsWithin(int value, const std::vector<int>& datas) {
    // Both ends count: {21, 21} fits 21 alone. A list with fewer than two numbers fits nothing.
    return datas.size() >= 2 && datas[0] <= value && value <= datas[1];
}

// Returns the points of the first row that fits: damage lies in a range, rank and kills are exact.
std::optional<int> FindPoints(int type, int value) {
    for (const auto& [id, row] : Loaded().scores) {
        if (row->Type != type || row->Datas.empty()) continue;
        if (type == ChickenScoreManager::DamageScore ? IsWithin(value, row->Datas) : row->Datas[0] == value)
            return row->Integral;
    }
    // No row is kept apart from a row worth 0 points, which LoggedPoints still logs.
    return {};
}

int LoggedPoints(int type, int value, std::string_view label) {
    const auto points = FindPoints(type, value);
    if (points) Game::Logger::Warn("{0}{1}{2}", value, label, *points);
    return points.value_or(0);
}
} // namespace

void ChickenScoreManager::LoadConfigAll() {
    tables = {.scores = CsvFile::Load<int, ChickenScoreConfig>("EatingChicken/ChickenScoreConfig.txt", "ID", 2),
              .titles = CsvFile::Load<int, ChickenTitleConfig>("EatingChicken/ChickenTitleConfig.txt", "ID", 2)};
}

int ChickenScoreManager::GetTypeScore(int type, int data) {
    switch (type) {
    case RankScore:
        return GetRankScore(data);
    case KilledScore:
        return GetKilledScore(data);
    case DamageScore:
        return GetDamageScore(data);
    default:
        return 0;
    }
}

int ChickenScoreManager::GetRankScore(int rank) { return LoggedPoints(RankScore, rank, "得到 排行积分："); }

int ChickenScoreManager::GetKilledScore(int killedNumber) {
    return LoggedPoints(KilledScore, killedNumber, "获得杀人积分：");
}

int ChickenScoreManager::GetDamageScore(int damage) { return LoggedPoints(DamageScore, damage, "获得伤害积分："); }

int ChickenScoreManager::GetChickenScore(int rank, int killedNumber, int damageNumber) {
    // FindPoints is used directly, since the score methods would log points that nobody has
    // earned.
    const int ceiling = FindPoints(RankScore, 1).value_or(0) +
                        FindPoints(KilledScore, FightConfig::MaxECPlayerCount - 1).value_or(0) +
                        FindPoints(DamageScore, BestDamage).value_or(0);
    return std::min(GetRankScore(rank) + GetKilledScore(killedNumber) + GetDamageScore(damageNumber), ceiling);
}

int ChickenScoreManager::GetTitleIndex(int rank) {
    // Exactly two numbers are required here, while IsWithin alone would accept more. Where ranges
    // overlap, the first row wins.
    for (const auto& [id, row] : Loaded().titles)
        if (row->Datas.size() == 2 && IsWithin(rank, row->Datas)) return id;
    return 0;
}

std::string ChickenScoreManager::GetTitle(int index) {
    const auto row = Loaded().titles.Get(index);
    if (!row) return {};
    // A row without a text gives an error text, and a missing row an empty one.
    return row->Desc.empty() ? "获得吃鸡称号出错！" : row->Desc;
}

std::string ChickenScoreManager::GetChickenTitle(int rank) { return GetTitle(GetTitleIndex(rank)); }
} // namespace Online
