/*
 * Decides which tags the players have earned at the end of a match. StatisticsTag loads the table
 * of tags on first use, takes a snapshot of the players' totals and then tests each tag that fits
 * the level against every player, adding those whose rules all hold. The rules read the totals
 * from static members of PlayerBaseData, so CacheBaseData has to run before them. The parsed table
 * stays in OrderByRarityCfg for later matches, and GetTagInfoById searches it too.
 */
#include "game/online/coop/OnlineTagMgr.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/records/Online.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/room/RoomPlayer.h"
#include <algorithm>

namespace Online {
using namespace Engine;
using Game::DamageStatistic, Game::Fight;
using enum TagRule;
REGISTER(OnlineTagMgr)

std::vector<PlayerBaseData> PlayerBaseData::baseData;

// Replaces the snapshot of the match before. The entries keep the order of statistics.players, so
// the player with index 1 is found at place 0.
void PlayerBaseData::CacheBaseData(const DamageStatistic& statistics) {
    baseData.clear();
    for (const DamageStatistic::Squad& squad : statistics.players)
        baseData.push_back({.totalMakeDmg = DamageStatistic::GetTotalDamage(squad),
                            .totalSufDmg = DamageStatistic::GetTotalInjured(squad),
                            .totalKillMon = DamageStatistic::GetTotalMonsterKillCount(squad)});

    AllPlayerMakeDmg = DamageStatistic::GetAllTotalDamage(statistics.players);
    AllPlayerSufDmg = DamageStatistic::GetAllTotalInjured(statistics.players);
    AllPlayerKillMon = DamageStatistic::GetAllTotalMonsterKillCount(statistics.players);
}

// The check at both ends lets callers pass index - 1 as it is: a player with index 0 asks for
// place -1 and gets zeros.
PlayerBaseData PlayerBaseData::At(int i) { return i >= 0 && i < std::ssize(baseData) ? baseData[i] : PlayerBaseData(); }

// A whole of 0 gives NaN, for which >=, > and < are all false. When nobody has dealt damage,
// neither MakeDmgREGT nor MakeDmgRLT holds, whatever its argument.
static float ShareOf(int part, int whole) {
    return whole != 0 ? static_cast<float>(part) / static_cast<float>(whole) : std::numeric_limits<float>::quiet_NaN();
}

float PlayerBaseData::GetDmgPre(int i) { return ShareOf(At(i).totalMakeDmg, AllPlayerMakeDmg); }

float PlayerBaseData::GetSufPre(int i) { return ShareOf(At(i).totalSufDmg, AllPlayerSufDmg); }

float PlayerBaseData::GetKillPre(int i) { return ShareOf(At(i).totalKillMon, AllPlayerKillMon); }

namespace {
constexpr const char* TablePath = "Pvp/LevelsTag.txt";
constexpr int TableHeaderLine = 2;

// The numbers stand in the order of the table's arguments and stay 0 where the kind takes fewer.
struct Rule {
    TagRule kind;
    int v = 0;
    int w = 0;
};

struct Tag {
    std::shared_ptr<TagInfo> row;
    // An empty list is not the same as none: it has no rule that could fail, so the tag goes to
    // every player in a fitting level.
    std::optional<std::vector<Rule>> rules; // without them it is never awarded
};

std::optional<std::vector<Tag>> OrderByRarityCfg;

// ---- The table

std::size_t ArgumentCount(TagRule kind) {
    // These kinds compare the players with each other. A number given to them, as in
    // {KillMonMax:0}, is accepted but not read.
    constexpr std::array Comparisons{KillMonMax, KillMonMin, MakeDmgRMax, MakeDmgRMin, SufferDmgRMax, SufferDmgRMin};
    if (std::ranges::find(Comparisons, kind) != Comparisons.end()) return 0;
    return kind == CastSkillEGT ? 2 : 1;
}

std::optional<Rule> ReadRule(const std::string& name, const std::vector<std::string>& arguments) {
    const auto kind = Text::Try<TagRule>(name);
    // The range check turns down count and values outside the named kinds. Surplus arguments are
    // ignored; missing ones make the rule invalid.
    if (!kind || *kind < KillMonEGT || *kind >= TagRule::count || arguments.size() < ArgumentCount(*kind)) return {};

    std::array<int, 2> numbers{};
    for (std::size_t i = 0; i < ArgumentCount(*kind); ++i) {
        const auto number = Text::Try<int>(arguments[i]);
        if (!number) return {};
        numbers[i] = *number;
    }
    return Rule{*kind, numbers[0], numbers[1]};
}

// One unreadable rule voids the whole row. The result is then no list rather than the rules read
// so far, which would award the tag on easier terms.
std::optional<std::vector<Rule>> ReadRules(const TagInfo& row) {
    std::vector<Rule> rules;
    for (const auto& [name, arguments] : row.Argument) {
        if (name.empty()) continue; // as in "{}"

        const auto rule = ReadRule(name, arguments);
        if (!rule) {
            Game::Logger::Error("{0}: tag {1}: \"{2}\" is no rule, or lacks a whole number.", TablePath, row.TagId,
                                name);
            return {};
        }
        rules.push_back(*rule);
    }
    return rules;
}

// Rows with the id 0 are dropped. A row for which Cell finds no Argument gets no rules and no log
// line, whereas "{}" gives an empty list.
std::vector<Tag> LoadCfg() {
    const auto table = Game::CsvFile::Load(TablePath, TableHeaderLine);
    const Game::RecordReader reader(table, TypeOf<TagInfo>());

    std::vector<Tag> tags;
    for (int line = 0; line < table.Count(); ++line) {
        const auto row = std::make_shared<TagInfo>();
        reader.Read(line, row.get());
        if (row->TagId != 0) tags.push_back({row, table.Cell(line, "Argument") ? ReadRules(*row) : std::nullopt});
    }
    // Rows that compare equal keep the order of the file, so the order of the awards is the same
    // in each run.
    std::ranges::stable_sort(tags, [](const Tag& a, const Tag& b) { return a.row->CompareTo(*b.row) < 0; });
    return tags;
}

// ---- The rules

PlayerBaseData TotalsOf(const RoomPlayer& player) { return PlayerBaseData::At(player.index - 1); }

// With the strict comparisons that Holds passes, a draw counts for nobody: at 4 kills each,
// neither player has KillMonMax or KillMonMin. A player without others passes every such test.
template <class Compare>
bool BeatsAllOthers(const RoomPlayer& player, int PlayerBaseData::*total, Compare beats) {
    return std::ranges::all_of(Fight::Players(), [&](const auto& other) {
        return other.get() == &player || beats(TotalsOf(player).*total, TotalsOf(*other).*total);
    });
}

// A player whose index lies outside the recorded squads has cast nothing. The statistics must
// exist, which StatisticsTag checks before any rule is tested.
int CastCount(const RoomPlayer& player, int skillId) {
    const DamageStatistic::Squads& squads = DamageStatistic::Ins()->players;
    const bool hasRecords = player.index >= 1 && player.index <= squads.size();
    return hasRecords ? DamageStatistic::GetSkillCastCount(squads[player.index - 1], skillId) : 0;
}

int LivingPartnerGirls(const RoomPlayer& player) {
    int girls = 0;
    for (const auto& other : Fight::Players())
        if (other.get() != &player) girls += other->team->AliveGirlCount;
    return girls;
}

// Turns a number of the table into a fraction: 750 becomes 0.75, and 2500 becomes 2.5.
float Thousandths(int value) { return static_cast<float>(value) / 1000; }

// Needs a current snapshot in PlayerBaseData and an existing GameMode, whatever the kind of the
// rule, because the values below are fetched before the switch.
bool Holds(const Rule& rule, const RoomPlayer& player) {
    const auto [kind, v, w] = rule;
    const PlayerBaseData totals = TotalsOf(player);
    const float damageShare = PlayerBaseData::GetDmgPre(player.index - 1);
    // The cast cuts off fractions, so 40.9 seconds count as 40.
    const int usedSeconds = static_cast<int>(Game::GameMode::instance->GameUsedTime());

    // clang-format off
    switch (kind) {
    case KillMonEGT:       return totals.totalKillMon >= v;
    case KillMonLT:        return totals.totalKillMon < v;
    case KillMonMax:       return BeatsAllOthers(player, &PlayerBaseData::totalKillMon, std::greater());
    case KillMonMin:       return BeatsAllOthers(player, &PlayerBaseData::totalKillMon, std::less());
    case MakeDmgEGT:       return totals.totalMakeDmg >= v;
    case MakeDmgLT:        return totals.totalMakeDmg < v;
    case MakeDmgREGT:      return damageShare >= Thousandths(v);
    case MakeDmgRLT:       return damageShare < Thousandths(v);
    case MakeDmgRMax:      return BeatsAllOthers(player, &PlayerBaseData::totalMakeDmg, std::greater());
    case MakeDmgRMin:      return BeatsAllOthers(player, &PlayerBaseData::totalMakeDmg, std::less());
    case SufferDmgEGT:     return totals.totalSufDmg >= v;
    case SufferDmgLT:      return totals.totalSufDmg < v;
    case SufferDmgRMax:    return BeatsAllOthers(player, &PlayerBaseData::totalSufDmg, std::greater());
    case SufferDmgRMin:    return BeatsAllOthers(player, &PlayerBaseData::totalSufDmg, std::less());
    // The wanted number of casts is in thousandths as well: with 2500, three casts are enough and
    // two are not.
    case CastSkillEGT:     return static_cast<float>(CastCount(player, v)) >= Thousandths(w);
    case RescueEGT:        return player.RescueTimes >= v;
    case BeRescueEGT:      return player.BeRescuedTimes >= v;
    case AutoFightEGT:     return player.AutoDuration >= v;
    case AutoFightREGT:    return ShareOf(player.AutoDuration, usedSeconds) > Thousandths(v);
    case FightTimeLT:      return usedSeconds < v;
    case FightTimeEGT:     return usedSeconds > v;
    case BeOppress:        return player.team->GetSuppressStatus(v);
    case Alive:            return player.team->AliveGirlCount >= v;
    case PartnerGirlAlive: return LivingPartnerGirls(player) < v;
    // ReadRule lets no rule of this kind through.
    case TagRule::count:   break;
    }
    // clang-format on
    return false;
}
} // namespace

// Later calls do nothing, so a change to the file after the first load goes unseen.
void OnlineTagMgr::Initialize() {
    if (!OrderByRarityCfg) OrderByRarityCfg = LoadCfg();
}

std::shared_ptr<TagInfo> OnlineTagMgr::GetTagInfoById(int tagId) {
    Initialize();
    // The search runs from the end, so the last of several rows with the same id wins.
    const auto last = std::find_if(OrderByRarityCfg->rbegin(), OrderByRarityCfg->rend(),
                                   [tagId](const Tag& tag) { return tag.row->TagId == tagId; });
    return last == OrderByRarityCfg->rend() ? nullptr : last->row;
}

void OnlineTagMgr::StatisticsTag() {
    const auto statistics = DamageStatistic::Ins();
    // Without statistics nobody gets a tag, and the table isn't loaded either.
    if (!statistics) return;

    Initialize();
    // Has to precede the loop, or Holds would judge by the totals of an earlier match, or by
    // zeros.
    PlayerBaseData::CacheBaseData(*statistics);
    const auto [level, difficulty] = LevelKey::Of(FightConfig::MapId);

    for (const auto& player : Fight::Players()) {
        const auto holds = [&](const Rule& rule) { return Holds(rule, *player); };
        for (const auto& [row, rules] : *OrderByRarityCfg)
            if (rules && row->CheckLevelDiff(level, difficulty) && std::ranges::all_of(*rules, holds))
                player->AddTags(row->TagId, row->Score);
    }
}
} // namespace Online
