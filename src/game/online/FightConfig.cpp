/*
 * Turns MapId into a level row and that row into the room type, on which the co-operative settings
 * and the team fight checks depend. Init does this once per fight and keeps the row, so MapId has
 * to be set before it runs. Tables and id lists are read from files or settings on first use and
 * stay in memory across fights until DestroyAllConfig. Destroy drops just the current row.
 */
#include "game/online/FightConfig.h"
#include "engine/net/Network.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/maps/Map.h"
#include "game/online/FightInterface.h"
#include "game/online/team/TeamFightConfig.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::Configure;

namespace {
constexpr int DefaultServerPort = 33322;
// Counted from 0: the column names stand in the third line, below the types and the descriptions.
constexpr int TableHeaderLine = 2;

// The room type of each Type in the table of levels, from 1.
constexpr std::array LevelRoomTypes{emRoomType::Type3P3C,     emRoomType::Type3P9C, emRoomType::Type9P9C,
                                    emRoomType::TypeSurvival, emRoomType::TypeTeam, emRoomType::TypeTeamOccupy};

// An empty optional means not read yet, which differs from a table that was read and has no rows;
// the latter isn't loaded again.
template <class Row>
using Table = std::optional<std::vector<std::shared_ptr<Row>>>;
using IdList = std::optional<std::vector<int>>;

// Each of these is read on first use.
struct Loaded {
    Table<PvpLevelInfo> levels;
    Table<PvpLevelCondition> conditions;
    Table<CardPosInfo> cardPositions;
    IdList syncSkills;
    IdList dontSyncSkills;
    IdList reviveCosts;
} loaded;

std::shared_ptr<PvpLevelInfo> currentLevelInfo;

// The returned reference points into `loaded`, so it must not be kept past DestroyAllConfig. The
// path matters only for the first read, so each table needs to be passed with the same path
// everywhere.
template <class Row>
const std::vector<std::shared_ptr<Row>>& Rows(Table<Row>& table, std::string_view path) {
    if (!table) table = Game::CsvFile::Load<Row>(path, TableHeaderLine);
    return *table;
}

// As with Rows, the key counts only on the first read. A missing setting gives an empty list,
// which is kept too.
const std::vector<int>& Setting(IdList& list, std::string_view key) {
    if (!list) list = Configure::Get("Online", key, std::vector<int>());
    return *list;
}
} // namespace

template <class Reader>
void FightConfig::DescribeMembers(Reader& d) {
    MEMBERS(FightConfig, Init, Destroy, DestroyAllConfig, GetServerIP, GetServerPort, IsSyncSkill, IsDontSyncSkills,
            GetPvpLevelInfoById, GetCurrentInfo, GetPvpLevelConditionsById, GetCardPos, GetReviveCost)
    MEMBERS(FightConfig, RoomType, MapId, DefaultLevel, DefaultDiff, LevelType, LevelSuppressCount, roomSeed,
            playerSeed, OpenBotAI, AddExpByTime, AddExpByKill, SolutionBegin, SolutionEnd, TeamFightSolutionId)
    MEMBERS(FightConfig, RoomId, MGRId, IsPublic, CODE, ServerIp, ServerPort, PvpServerIP, PvpServerPort, IsLoadingEnd,
            IsServerLoadingEnd, IsWaitReconnect, BeginReconnectTime, IsOpenGM, IsShowLog, IsTestMode, TestOffline,
            SendPacketLossRate, RecvPacketLossRate, SendDelayTime)
    PROPERTIES(FightConfig, IsServer, IsServerStart, IsServerBuild, IsOnline, IsOnlineClient, isFromEntry, isEC,
               isTeamFight, isOccupy, HasPvpServerIp, UseTCP)
    d.Constant("MaxECPlayerCount", MaxECPlayerCount);
    d.Constant("MaxMsgLength", MaxMsgLength);
    d.Constant("OnlineChapterId", OnlineChapterId);
}

REGISTER(FightConfig, OneCardInfo)
SCRIPT_LIMITS(FightConfig).NilIfEmpty({"GetServerIP"});

void FightConfig::Init() {
    // On the room server the flag keeps whatever value it had.
    if (!IsServer()) IsOpenGM = Game::Utils::IsEnableGM();
    BeginReconnectTime = 0;
    IsLoadingEnd = false;

    // GetCurrentInfo returns the kept row if there is one, so without this reset a new fight would
    // get the level of the one before.
    currentLevelInfo = nullptr;
    currentLevelInfo = GetCurrentInfo();
    // MapId 0 or a level that isn't in the table ends here, with the experience rates and
    // TeamFightConfig left as they were.
    if (!currentLevelInfo) {
        RoomType = emRoomType::Type3P9C;
        return;
    }

    const int type = currentLevelInfo->Type;
    // Types count from 1 and the array from 0: Type 6 takes element 5, TypeTeamOccupy. A Type
    // outside 1 to 6 leaves RoomType unchanged.
    if (type >= 1 && type <= std::ssize(LevelRoomTypes)) RoomType = LevelRoomTypes[type - 1];
    AddExpByTime = Configure::Get("Pvp2", "add_exp_by_time", 0);
    AddExpByKill = Configure::Get("Pvp2", "add_exp_by_kill", 0);
    TeamFightConfig::Ins().Init();
}

void FightConfig::Destroy() { currentLevelInfo = nullptr; }

void FightConfig::DestroyAllConfig() {
    // Rows are shared pointers, so currentLevelInfo and rows that callers still hold stay valid.
    loaded = {};
    TeamFightConfig::Ins().Clear();
}

// Each language has its own switch, its name in lower case after "use_tcp_". Without an entry the
// answer is false.
bool FightConfig::UseTCP() {
    const std::string language = Text::Format("{0}", Game::Localization::GetLang());
    return Configure::Get("Online", "use_tcp_" + Text::Lower(language), false);
}

std::string FightConfig::GetServerIP() {
    if (!ServerIp.empty()) return ServerIp;
    const std::string own = Network::OwnAddress();
    return own.empty() ? "127.0.0.1" : own; // a machine without a network can still play against itself
}

int FightConfig::GetServerPort() { return ServerPort < 1 ? DefaultServerPort : ServerPort; }

bool FightConfig::IsSyncSkill(const Ref<SchoolBaseController>& launcher, int skillId) {
    // A launcher that isn't a player's controller is synchronised whatever the skill; the list
    // decides for players and for a null launcher.
    if (launcher && !launcher.As<SchoolPlayerController>()) return true;
    return std::ranges::count(Setting(loaded.syncSkills, "sync_skills"), skillId) > 0;
}

bool FightConfig::IsDontSyncSkills(int skillId) {
    return std::ranges::count(Setting(loaded.dontSyncSkills, "dont_sync_skills"), skillId) > 0;
}

std::shared_ptr<PvpLevelInfo> FightConfig::GetPvpLevelInfoById(int id, int diff) {
    for (const auto& level : Rows(loaded.levels, "Pvp/Levels.txt"))
        if (level->Id == id && level->Diff == diff) return level;
    return nullptr;
}

std::shared_ptr<PvpLevelInfo> FightConfig::GetCurrentInfo() {
    // Once Init has kept a row, a change of MapId has no effect here until the next Init or
    // Destroy. Before that, each call searches the table and keeps nothing.
    if (currentLevelInfo || MapId == 0) return currentLevelInfo;

    // MapId 196610 is 3 << 16 | 2, so it splits into level 3 and difficulty 2.
    const auto [level, difficulty] = LevelKey::Of(MapId);
    return GetPvpLevelInfoById(level, difficulty);
}

std::vector<std::shared_ptr<PvpLevelCondition>> FightConfig::GetPvpLevelConditionsById(int id, int diff) {
    std::vector<std::shared_ptr<PvpLevelCondition>> found;
    for (const auto& condition : Rows(loaded.conditions, "Pvp/LevelsCondition.txt"))
        if (condition->LevelId == id && condition->difficult == diff) found.push_back(condition);
    return found;
}

std::optional<OneCardInfo> FightConfig::GetCardPos(std::string_view path, bool IsSingle) {
    for (const auto& row : Rows(loaded.cardPositions, "Pvp/GirlCardPos.txt")) {
        // The first row with this path wins. Its single or its multiple layout is then used whole,
        // and an unknown path gives no value.
        if (row->TexPath != path) continue;
        if (IsSingle) return OneCardInfo{Game::Parser::As<Vec2>(row->SingleOffset), row->SingleScale, row->SingleZ};
        return OneCardInfo{Game::Parser::As<Vec2>(row->MulOffset), row->MulScale, row->MulZ};
    }
    return std::nullopt;
}

int FightConfig::GetReviveCost(int times) {
    const std::vector<int>& costs = Setting(loaded.reviveCosts, "revive_cost");
    if (times < 1 || costs.empty()) return 0;
    // Past the end of the list the last price goes on: with 10,20,40 the first revive costs 10,
    // and the third and fifth both cost 40.
    return times <= std::ssize(costs) ? costs[times - 1] : costs.back();
}

float FightConfig::GetCoopSetting(std::string_view key, float otherwise) {
    // The room type is itself the index below: Type3P3C is 0 and Type3P9C is 1, so their places in
    // the enum must match the order of the setting's values. Other room types, and lists with
    // fewer than two values, get `otherwise`.
    if (RoomType != emRoomType::Type3P3C && RoomType != emRoomType::Type3P9C) return otherwise;

    const auto values = Configure::Get("Online", key, std::vector<float>());
    return values.size() < 2 ? otherwise : values[static_cast<int>(RoomType)];
}
} // namespace Online
