// The lines that the room server reports to its manager. Their fields are known by position, so their order,
// separators and fillers must stay as they are.
#include "engine/text/Text.h"
#include "game/combat/girls/ChickenData.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/TeamFightConfig.h"
#include "protocol/pvpproto/Loadout.h"
#include <cmath>

namespace Game {
using namespace Engine;
using Online::FightConfig, Online::RoomPlayer;
using Record = PlayerList::player;

namespace {
constexpr std::string_view Missing = "NULL";
constexpr int GirlsInLine = 3;

// The first field.
constexpr int OrdinaryLine = 4;
// Shared by the team fight and the battle royale, whose later fields differ. A reader has to tell
// them apart by the category at the start of the third field, 103 or 102.
constexpr int VersusLine = 6;

enum Category { Ordinary = 100, NineGirls = 101, BattleRoyale = 102, TeamFight = 103 };

// The first four match what CompleteType returns. WentOffline comes only from CompletionOf, which
// looks at the single player.
enum Completion { Won = 1, GaveUp = 2, Lost = 3, TimeOver = 4, WentOffline = 5 };

// A line that grows by fields.
class Line {
  public:
    // Reserves room up front, so that a line of usual length grows without repeated reallocation.
    Line() { text.reserve(1000); }

    // Turns each argument into text and appends it as one field. The comma fold runs from left to
    // right, so the fields stand in the order of the arguments: 4 and "NULL" give "4|NULL".
    template <class... T>
    void Add(const T&... fields) {
        (Append(Text::Of(fields)), ...);
    }

    // Moves the text out, so this has to be the last call on a line.
    std::string Take() { return std::move(text); }

  private:
    void Append(const std::string& field) {
        // Empty text marks the first field, which gets no separator. That field must therefore not
        // be blank, or the next one would lose its separator; the lines here start with a number.
        // Later fields may be blank.
        if (!text.empty()) text += '|';
        text += field;
    }

    std::string text;
};

template <class List>
std::string JoinOrMissing(const List& list, std::string_view separator) {
    // An empty list gives the filler instead of a blank field.
    return list.empty() ? std::string(Missing) : Text::Join(list, separator);
}

std::shared_ptr<Record> RecordOf(const RoomPlayer& player) {
    // The room player's index counts from 1 and the list from 0. An index outside the list gives
    // null, just as a missing log does.
    return LevelLog::Ins && LevelLog::players ? LevelLog::players->Item(player.index - 1) : nullptr;
}

// ---- The match

std::string LevelField(Category category) {
    // Category 101 with level 5 and difficulty 2 gives "101-5-2".
    const auto [level, difficulty] = Online::LevelKey::Of(FightConfig::MapId);
    return Text::Format("{0}-{1}-{2}", int{category}, level, difficulty);
}

Category OrdinaryCategory() {
    // Asked first, so a battle royale is reported as such whatever the room type is.
    if (FightConfig::isEC()) return BattleRoyale;
    return FightConfig::RoomType == Online::emRoomType::Type3P9C ? NineGirls : Ordinary;
}

Completion CompletionByEnd() {
    // Without a game mode the level counts as still being fought. That reason has no case of its
    // own, so it is reported as Lost, like a real defeat.
    switch (GameMode::instance ? GameMode::instance->currEndReson() : emGameEndType::GET_Fighting) {
    case emGameEndType::GET_Success:
        return Won;
    case emGameEndType::GET_TimeOver:
        return TimeOver;
    case emGameEndType::GET_EXIT:
        return GaveUp;
    default:
        return Lost;
    }
}

// Giving up outweighs being offline, and both outweigh the match's own result. A player who is
// offline when her team wins gets 5, not 1.
int CompletionOf(const RoomPlayer& player, Completion ifStayed) {
    if (player.isGiveUp) return GaveUp;
    return player.onlineState() == Online::OnlineState::Offline ? WentOffline : ifStayed;
}

int OfflineSeconds(const RoomPlayer& player) {
    // Part of a second counts as a whole one, and the result never exceeds the level's length. In
    // a level of 300 seconds, 12.2 seconds offline give 13, and 400 give 300.
    return std::min(LevelLog::LevelTime(), static_cast<int>(std::ceil(player.OfflineTime)));
}

// ---- The girls

int CastCount(const DamageStatistic::Girl& statistics, int skillId) {
    // Missing statistics and a skill without an entry both count as 0 casts.
    const auto* skill = statistics ? statistics->skills.Find(skillId) : nullptr;
    return skill ? skill->castCount : 0;
}

// Returns how often the girl in a slot has cast one of her skills.
int CastCount(const RoomPlayer& player, const Record& record, int slot, int LevelLog::GirlInfo::*skillId) {
    // Callers may pass a slot that the player does not have: the team fight line asks for slot 0
    // without looking at the list.
    if (slot >= std::ssize(record.girls) || !record.girls[slot]) return 0;
    // The member pointer picks which skill id to read from the girl's record; the count itself
    // comes from the damage statistics, not from the record's own cast counters.
    return CastCount(DamageStatistic::GetGirlInfoByIdx(player.index, slot), (*record.girls[slot]).*skillId);
}

int displacementSkillNum(const RoomPlayer& player, const Record& record) {
    // Takes the highest count of one girl, not the sum: 3, 7 and 5 casts give 7.
    int most = 0;
    for (int slot = 0; slot < std::ssize(record.girls); ++slot)
        most = std::max(most, CastCount(player, record, slot, &LevelLog::GirlInfo::displacementSkillID));
    return most;
}

// Adds a field for each girl, the squad's dashes, and the girls' deaths.
void AddGirls(Line& line, const RoomPlayer& player, const Record& record) {
    std::vector<int> deaths;
    for (int slot = 0; slot < std::ssize(record.girls); ++slot) {
        const auto girl = DamageStatistic::GetGirlInfoByIdx(player.index, slot);
        if (!girl) {
            line.Add("0-0-0-0");
            continue;
        }

        line.Add(Text::Format("{0}-{1}-{2}-{3}", CastCount(player, record, slot, &LevelLog::GirlInfo::SkillId_1),
                              girl->GetTacticalSkillDamage(), girl->fireCount, girl->weaponDamage));
        deaths.push_back(girl->DeathNum);
    }
    // Fills up to three girl fields, so that the fields behind them keep their positions in a
    // smaller squad.
    for (auto slot = std::ssize(record.girls); slot < GirlsInLine; ++slot) line.Add(Missing);

    // Brings the list to exactly three entries, with 0 for those added. A lone girl who died twice
    // gives "2;0;0".
    deaths.resize(GirlsInLine);
    line.Add(displacementSkillNum(player, record), Text::Join(deaths, ";"));
}

// ---- The loadout

template <class Item>
std::string Gdpl(const Item& item) {
    // The same form as in the log's own records, but read through the accessors of a protocol
    // message.
    return Text::Format("{0}-{1}-{2}-{3}", item.g(), item.d(), item.p(), item.l());
}

template <class Item>
bool HasAnyLevel(const std::shared_ptr<Item>& item) {
    // One of the two levels is enough for the item to count as present; a null item never does.
    return item && (item->has_level() || item->has_breaklevel());
}

template <class Item>
std::string ItemText(const Item& item, std::string_view missingLevel = "0") {
    // A level that was not sent is replaced by the caller's filler, separately for each of the
    // two. Item 1-2-3-4 at level 50 without a break level gives "1-2-3-4-50-0" by default.
    const auto level = [&](bool isSet, std::uint32_t value) {
        return isSet ? Text::Of(value) : std::string(missingLevel);
    };
    return Text::Format("{0}-{1}-{2}", Gdpl(item), level(item.has_level(), item.level()),
                        level(item.has_breaklevel(), item.breaklevel()));
}

// The two overloads let SlotsField treat deputies and runes alike.
std::string SlotText(const pvpproto::CardInfo& deputy) { return ItemText(deputy); }

std::string SlotText(const pvpproto::RuneInfo& rune) {
    std::string text = ItemText(rune);
    // The skills follow the break level, with no fixed number of them, so a rune's text varies in
    // length.
    for (const std::uint32_t skill : rune.skills()) text += "-" + Text::Of(skill);
    return text;
}

// Every slot but the first is preceded by its separator, also when those before it are empty.
template <class Item>
std::string SlotsField(std::initializer_list<std::shared_ptr<Item>> slots) {
    std::string text;
    for (const auto& item : slots) {
        // Stricter than HasAnyLevel: a break level alone does not fill a slot.
        if (!item || !item->has_level()) continue;
        // Compares addresses to recognise the first slot, so the loop has to take its items by
        // reference; a copy would never match. If only the second slot is filled, its text follows
        // a leading semicolon.
        if (&item != slots.begin()) text += ';';
        text += SlotText(*item);
    }
    return text.empty() ? std::string(Missing) : text;
}

std::shared_ptr<pvpproto::CardGroup> GroupOf(const RoomPlayer& player, int index) {
    const auto solution = player.playerInfo ? player.playerInfo->solution() : nullptr;
    // Null stands for no player info, no solution or fewer groups than asked for. AddCardGroup
    // turns each of these into fillers.
    return solution && index < solution->groups_size() ? solution->groups(index) : nullptr;
}

void AddCardGroup(Line& line, const std::shared_ptr<pvpproto::CardGroup>& group) {
    if (!group || !HasAnyLevel(group->maincard())) {
        // A missing group still takes up its four fields, so the next group starts where it
        // should.
        line.Add(Missing, Missing, Missing, Missing);
        return;
    }

    // The main card, weapon, deputies and runes, in that order. A level missing from the main card
    // reads 0, while one missing from the weapon reads "NULL".
    line.Add(
        ItemText(*group->maincard()),
        HasAnyLevel(group->weapon()) ? ItemText(*group->weapon(), Missing) : std::string(Missing),
        SlotsField({group->deputy1(), group->deputy2(), group->deputy3()}),
        SlotsField({group->rune1(), group->rune2(), group->rune3(), group->rune4(), group->rune5(), group->rune6()}));
}

// The team's power is left out without a loadout, which moves all later fields up by one.
void AddLoadout(Line& line, const RoomPlayer& player) {
    // Only missing player info drops the field. Info without a solution still writes a power of 0.
    if (const auto& info = player.playerInfo) line.Add(info->solution() ? info->solution()->teampower() : 0);
    // These are twelve fields, four for each of three groups, whether or not the groups exist.
    for (int i = 0; i < GirlsInLine; ++i) AddCardGroup(line, GroupOf(player, i));
}

std::string FirstMainCard(const RoomPlayer& player) {
    const auto girl = player.fightData.empty() ? nullptr : player.fightData[0];
    // Each step may be missing: the list may be empty, its first entry null, or the girl without a
    // card. All of them end in the filler.
    const auto card = girl && girl->card ? girl->card->GetMainCard() : nullptr;
    return card ? Text::Format("{0}-{1}-{2}-{3}", card->G(), card->D(), card->P(), card->L()) : std::string(Missing);
}

std::string ChosenWeapon(const RoomPlayer& player) {
    if (!player.growUpData) return std::string(Missing);
    // A weapon index unknown to the configuration gives an empty list and so the same filler as
    // missing growth data.
    const auto gdpl = Online::TeamFightConfig::Ins().GetWeaponGDPL(player.growUpData->weaponIndex);
    return JoinOrMissing(gdpl.value_or(std::vector<int>()), "-");
}
} // namespace

std::optional<std::string> LevelLog::GetGameEndLog(const RoomPlayer& roomPlayer) {
    const auto record = RecordOf(roomPlayer);
    if (!record) return std::nullopt;

    Line line;
    // Automatic time cannot exceed what semi-automatic time leaves of the level. With 300 seconds
    // in all, 200 semi-automatic and 150 automatic, 100 are reported. The inner maximum keeps the
    // rest from going below 0.
    const int autoSeconds = std::min(roomPlayer.AutoDuration, std::max(LevelTime() - roomPlayer.SemiDuration, 0));
    line.Add(OrdinaryLine, FightConfig::RoomId, LevelField(OrdinaryCategory()),
             CompletionOf(roomPlayer, CompletionByEnd()), LevelTime(), OfflineSeconds(roomPlayer),
             roomPlayer.SemiDuration, autoSeconds, roomPlayer.BattleGroupId());
    AddLoadout(line, roomPlayer);
    line.Add(record->TotalDamage, record->TotalShieldDamage, record->TotalHpDamage, record->TotalHeal);
    AddGirls(line, roomPlayer, *record);

    std::vector<int> rescuesOfGirls;
    // Needs the player's team. There is one entry for each member, not padded to three as the
    // deaths are.
    for (const auto& girl : roomPlayer.team->members) rescuesOfGirls.push_back(girl->BeRescuedTimes);
    line.Add(record->RescueTimes(), record->BeRescuedTimes(), Text::Join(rescuesOfGirls, ";"), roomPlayer.Score(),
             JoinOrMissing(roomPlayer.Tags, ";"));
    return line.Take();
}

std::optional<std::string> LevelLog::GameTeamBattleLog(const std::shared_ptr<Online::KillData::Data>& killData,
                                                       const RoomPlayer& roomPlayer) {
    const auto record = RecordOf(roomPlayer);
    // Without kill data there is no line at all, since most of its fields come from there.
    if (!record || !killData) return std::nullopt;

    Line line;
    const auto& growth = roomPlayer.growUpData;
    // The selected skills are joined by commas, unlike the lists between semicolons elsewhere. The
    // result after them is 1 for a win score of at least 1 and 2 for a lower one.
    line.Add(VersusLine, FightConfig::RoomId, LevelField(TeamFight), CompletionOf(roomPlayer, CompletionByEnd()),
             roomPlayer.battleLevel, growth ? JoinOrMissing(growth->lstSelectedSkills, ",") : std::string(Missing),
             killData->winScore >= 1 ? 1 : 2, LevelTime(), OfflineSeconds(roomPlayer));
    // Team 1 is reported as 2 and every other team as 1, while the kill count is looked up with
    // the unchanged id.
    line.Add(killData->rank, int{killData->killCount}, int{killData->deathCount}, roomPlayer.teamId == 1 ? 2 : 1,
             Online::KillData::Current().GetTeamKillCount(roomPlayer.teamId), FirstMainCard(roomPlayer));
    // The casts are those of the girl in the first slot alone, whereas the dashes are taken over
    // all slots.
    line.Add(record->TotalDamage, record->TotalHpDamage, record->TotalHeal, displacementSkillNum(roomPlayer, *record),
             CastCount(roomPlayer, *record, /*slot=*/0, &GirlInfo::SkillId_1));
    line.Add(killData->killScore, killData->survivalScore, killData->damageScore, killData->kdScore,
             killData->killMaxScore, killData->mvpScore, killData->winScore);
    line.Add(ChosenWeapon(roomPlayer), killData->PointScore, Online::OccupyData::Current().GetOccupyEfficiency());
    return line.Take();
}

std::optional<std::string> LevelLog::GetECGameEndLog(const RoomPlayer& roomPlayer) {
    const auto record = RecordOf(roomPlayer);
    if (!record) return std::nullopt;

    const auto& leader = roomPlayer.team->leader;
    // Without a leader or her record, the kills and score below are reported as 0. A leader is
    // expected to have a player controller.
    const auto result = leader ? leader->playerController->chickenRecordData : nullptr;
    const auto group = GroupOf(roomPlayer, 0);

    Line line;
    // Whoever neither gave up nor went offline is reported as Won, whatever her rank. The next
    // field tells the first place, as 0, from the others, as 1.
    line.Add(VersusLine, FightConfig::RoomId, LevelField(BattleRoyale), CompletionOf(roomPlayer, Won),
             roomPlayer.rank <= 1 ? 0 : 1, LevelTime(), OfflineSeconds(roomPlayer));
    // Without a main card the last field is blank, not "NULL". It still gets its separator, so
    // later fields do not move.
    line.Add(roomPlayer.rank, result ? result->killedPeopleNum : 0, result ? result->totalScore : 0,
             group && group->maincard() ? Gdpl(*group->maincard()) : "");
    // The last figure is the room player's own skill count, where the team fight line takes it
    // from the damage statistics.
    line.Add(record->TotalDamage, record->TotalHpDamage, record->TotalHeal, displacementSkillNum(roomPlayer, *record),
             roomPlayer.skillUseCount);
    return line.Take();
}
} // namespace Game
