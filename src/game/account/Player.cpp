/*
 * Keeps the local player's state and applies the server's messages to it. Login fills the shared
 * `me` object and rebuilds the girls; after that the On... handlers store what the server reports
 * and notify the scripts through events or direct Lua calls. Girls, task values and the collection
 * live in file-wide tables outside `me`, so they have lifetimes of their own: a logout clears the
 * tasks, the next login the girls, and a change of role the collection. Task changes are stored
 * here first and then sent through KeptRequests, which Login tells to repeat.
 */
#include "game/account/Player.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/Hooks.h"
#include "game/account/GachaInfoMgr.h"
#include "game/account/Login.h"
#include "game/account/PetMgr.h"
#include "game/account/social/CommentManager.h"
#include "game/account/social/EmailManager.h"
#include "game/account/social/PhoneMsgMgr.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/Girl.h"
#include "game/config/records/Items.h"
#include "game/config/records/Levels.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/EquipManager.h"
#include "game/maps/MapList.h"
#include "game/net/KeptRequests.h"
#include "game/online/royale/ChickenInfoMgr.h"
#include "game/online/team/KillData.h"
#include "game/utils/CrashUtils.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using Engine::OrderedMap;
using Proto::NonNull;

namespace {
// Keys into moneyLst. They have to equal the ids that the server sends with each amount, or the
// getters below return 0.
enum Money {
    Vigour = 1,
    FreeGold = 2,
    FreeDiamond = 3,
    IosDiamond = 12,
    Power = 13,
    PaidGold = 17,
    AndroidDiamond = 18
};

// Kinds of change that OnPlayerDataChange can apply; it logs other numbers and goes on.
enum UpdateType { LevelUpdate = 1, ExpUpdate = 2, HeadFrameUpdate = 5, ClubUpdate = 6 };

constexpr int DefaultHeadFrame = 1;
constexpr int DefaultModel = 1;
constexpr int DefaultMainGirl = 7;
constexpr int MaxTaskId = 0xFFFF; // of groups and tasks; SetTask stops one short of it

// Outlives `me`: Logout leaves it alone, and Login clears it before storing the new list.
Player::GirlMap girls;
// Values by TaskKey, holding both what the server reported and what was set here.
OrderedMap<std::uint32_t, int> taskData;
OrderedMap<std::uint32_t, int> zareData;
// Empty until the first login and kept over a logout, so that Login can tell a reconnection from a
// change of role.
std::optional<std::uint64_t> lastRoleId;

// The file is loaded on the first call and the table is kept from then on.
const OrderedMap<int, std::shared_ptr<PlayerCfg>>& LevelTable() {
    static const auto table = CsvFile::Load<int, PlayerCfg>("Player/PlayerExp.txt", "Level", /*header=*/2);
    return table;
}

// The member pointer picks the column, so that one lookup serves both needExp and LevelMaxSpirit.
int OfLevel(int level, int PlayerCfg::*value) {
    const auto row = LevelTable().Get(level);
    return row ? (*row).*value : -1;
}

// Checks both ids at once: the smaller must not be negative, the larger not above the limit. For 3
// and 70000 with a limit of 65535, the larger fails and the pair is refused.
bool AreTaskIds(int groupId, int taskId, int maxId) {
    return std::min(groupId, taskId) >= 0 && std::max(groupId, taskId) <= maxId;
}

// Puts the group in the upper 16 bits and the task in the lower: group 2 and task 5 give 131072 +
// 5 = 131077. Check the ids with AreTaskIds first, as a larger task id would spill into the group.
std::uint32_t TaskKey(std::uint32_t groupId, std::uint32_t taskId) { return groupId << 16 | taskId; }

// Stores a task value and adds it to the request. Returns false if its ids are refused.
bool ChangeTask(const TaskVar& var, int maxId, gsproto::TaskValueChangeReq& request) {
    if (!AreTaskIds(var.group, var.id, maxId)) {
        Logger::Error("set task error. {0} {1}", var.group, var.id);
        return false;
    }

    const auto task = std::make_shared<gsproto::TaskInt>();
    task->set_id(TaskKey(var.group, var.id));
    task->set_value(var.value);
    request.add_task(task);
    // Uses the same packed id as the request, so a later report from the server overwrites this
    // very entry in StoreTasks.
    taskData[task->id()] = var.value;
    return true;
}

// Reduces the answer to accepted or not by its code. A refusal doesn't put the old value back into
// taskData.
void SendTasks(const gsproto::TaskValueChangeReq& request, const Player::TaskHandler& handler) {
    const auto onAnswer = [handler](std::uint16_t code, const gsproto::TaskValueChangeRsp&) { handler(code == 0); };
    UNet::KeptRequests::Send<gsproto::TaskValueChangeRsp>(gsproto::CMD_TASK_CHANGE_REQ, request, onAnswer);
}

// Merges the reported values into the table; tasks that the list doesn't mention keep theirs.
void StoreTasks(const std::vector<std::shared_ptr<gsproto::TaskInt>>& tasks) {
    for (const auto& task : NonNull(tasks)) taskData[task->id()] = task->value();
}

std::shared_ptr<Girl> StoreGirl(const gsproto::GirlInfo& record) {
    const int id = static_cast<int>(record.girlid());
    auto& girl = girls[id];
    // An existing object is overwritten in place, so whoever already holds the pointer sees the
    // new values. The assignment below replaces the whole record, not just single fields.
    if (!girl) girl = std::make_shared<Girl>();

    *girl = {.Id = id,
             .Level = record.level(),
             .Exp = record.exp(),
             .ModelId = record.modelid(),
             .Mood = record.moodvalue(),
             .Vigor = record.vigor(),
             .Flag = record.flag()};
    return girl;
}

void FillFrom(const gsproto::PlayerNtf& data, Player& player) {
    player.name = data.name();
    // A missing level counts as 1, whereas one that was sent is taken as it is, even 0.
    player.level = data.has_level() ? data.level() : 1;
    player.exp = data.exp();
    player.fightpower = data.fightpower();
    player.headframe = data.has_headframe() ? data.headframe() : DefaultHeadFrame;
    player.registerTime = data.register_time();
    player.starttime = data.starttime();
    player.chatchannel = data.chatchannelid();
    player.clubid = data.clubid();
    // After a reconnection `me` is still the object of the earlier session, so a team from then
    // has to be dropped here.
    player.teamid = 0;
    for (const auto& money : NonNull(data.moneyinfo())) player.moneyLst[money->id()] = money->curnum();
    player.InitPlayerLevelData(data.levellist());
}

// Forgets what outlives a logout, so that scripts can count on it after a reconnection, but must not reach another
// role.
void ForgetLastRole() {
    // Dropping `me` makes Login create a fresh object, so the old role's money and chosen
    // equipment solution don't carry over.
    if (Player::me) Player::Logout();
    // Needed separately, because Logout clears the tasks but not the collection.
    Player::ClearZareState();
    EmailManager::Instance() = {};
    PhoneMsgMgr::Instance() = {};
    PetMgr::Instance() = {};
    GachaInfoMgr::Instance() = {};
    CommentManager::Instance() = {};
    EquipManager::ClearWorkingCopies();
    ChickenInfoMgr::chickenHisInfo.clear();
    Online::KillData::Clear();
}

void ChangeLevel(Player& player, int level) {
    // The new level is stored before the script and the login module are told. Only a rise is
    // announced: 11 to 12 passes 11 and 12, while an equal or lower level is just stored.
    const int oldLevel = std::exchange(player.level, level);
    if (level <= oldLevel) return;

    Lua::Call("PlayerLogic.AddLevelUpMsg", oldLevel, level);
    Login::OnPlayerLevelUp();
}

void ChangeClub(Player& player, std::uint64_t club) {
    // Compares the new club with the old one, so clubid may only be assigned at the end. From 0 to
    // 5 reports joining and from 5 to 0 leaving; a direct change from 5 to 7 reports neither.
    if (club != 0 && player.clubid == 0) Lua::Call("ClubCommon.NotifyJoinClub", club);
    if (club == 0 && player.clubid != 0) Lua::Call("ClubCommon.NotifyByKick");
    player.clubid = club;
}

// Two amounts that each fit an int may not do so together.
int Total(int a, int b) { return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{a} + b, INT_MIN, INT_MAX)); }
} // namespace

template <class Reader>
void Player::DescribeMembers(Reader& d) {
    using Engine::ReadOnly;
    d.Member("me", &Player::me, ReadOnly);
    d.Member("id", &Player::id, ReadOnly);
    d.Member("account", &Player::account, ReadOnly);
    d.Member("name", &Player::name, ReadOnly);
    d.Member("isOffline", &Player::isOffline, ReadOnly);
    d.Member("level", &Player::level, ReadOnly);
    d.Member("exp", &Player::exp, ReadOnly);
    d.Member("fightpower", &Player::fightpower, ReadOnly);
    d.Member("headframe", &Player::headframe, ReadOnly);
    d.Member("registerTime", &Player::registerTime, ReadOnly);
    d.Member("starttime", &Player::starttime, ReadOnly);
    MEMBERS(Player, EntryFlag, chatchannel, clubid, teamid, currentEquipSolutionId, levelList)

    PROPERTIES(Player, vigour, dianli, freeGold, payGold, gold, freeDiamond, payIosDiamond, payAndroidDiamond,
               payDiamond, diamond, needExp, LevelMaxSpirit, MaxLevel, CurrentEquipSolution, Girls, CurrGirlIndex)
    d.Property("MainGirlId", &Player::MainGirlId, &Player::SetMainGirlId);

    MEMBERS(Player, Initialize, Login, Logout, OnOfflineLogin, InitFrame, GetMoney, InitPlayerLevelData,
            GetPlayerLevelData, GetGirl, GetGirlModelId, ForeachGirl, GetTask, GetTaskValue, SetTasks, ClearTask,
            GetZareState, GetAllZareState, ClearZareState, SendChatMessage, SendRename, CallServer, DoFilterMessage)
    d.Member("SetTask", &Player::SetTask, Engine::Defaults(TaskHandler()));
    // Default arguments aren't part of a function's pointer type, so the optional handler has to
    // be stated again for the scripts.
    d.Member("SetTaskValue", &Player::SetTaskValue, Engine::Defaults(TaskHandler()));

    MEMBERS(Player, OnPlayerDataChange, OnGirlUpdate, OnMoneyChange, OnChapterChange, OnTaskValueSyncRsp,
            OnTaskValueChangedRsp, OnZareListSyncRsp, OnZareDataSyncRsp, OnZareListCleanRsp, OnReciveChatMessageRsp,
            OnReciveChatMessage, OnCallClient)
}

REGISTER(Player)

void Player::Initialize() { Girl::LoadConfig(); }

void Player::Login(const std::string& account, std::uint64_t pid, const gsproto::PlayerNtf& data) {
    // Must come before `me` is touched. Role 5 logging in again keeps what is left of its session;
    // role 8 after it has that cleared first. On the very first login there is nothing to compare.
    if (lastRoleId && *lastRoleId != pid) ForgetLastRole();
    lastRoleId = pid;

    if (!me) me = std::make_shared<Player>();
    me->id = pid;
    me->account = account;
    me->isOffline = false;
    FillFrom(data, *me);
    CrashUtils::SetRoleId(pid);
    EquipManager::Instance().Init(data);

    // The list of the login is complete, so the girls are rebuilt from it; without a list the
    // player has none.
    girls.clear();
    if (data.girllist())
        for (const auto& girl : NonNull(data.girllist()->girls())) StoreGirl(*girl);
    EntryFlag = true;

    // Comes after the player and girls are filled in, so that whatever runs from here on finds the
    // state of the new login.
    UNet::KeptRequests::Repeat();
    Hooks::calls->OnLogin(pid);
    GameSetting::Instance().ReadSetting();
}

// Code that still holds a copy of the pointer keeps the object alive, as OnPlayerDataChange relies
// on.
void Player::Logout() {
    ClearTask();
    me = nullptr;
}

// Always creates a new object, whose id stays 0, and leaves lastRoleId as it was.
void Player::OnOfflineLogin() {
    me = std::make_shared<Player>();
    me->name = "主角";
    me->isOffline = true;
    girls[1] = std::make_shared<Girl>(Girl{.Id = 1, .Level = 1, .ModelId = DefaultModel});
}

void Player::InitFrame() {
    if (me) me->headframe = DefaultHeadFrame;
}

int Player::vigour() const { return GetMoney(Vigour); }

int Player::dianli() const { return GetMoney(Power); }

int Player::freeGold() const { return GetMoney(FreeGold); }

int Player::payGold() const { return GetMoney(PaidGold); }

// The sum is clamped, not wrapped: two amounts of 2000000000 give 2147483647.
int Player::gold() const { return Total(freeGold(), payGold()); }

int Player::freeDiamond() const { return GetMoney(FreeDiamond); }

int Player::payIosDiamond() const { return GetMoney(IosDiamond); }

int Player::payAndroidDiamond() const { return GetMoney(AndroidDiamond); }

int Player::payDiamond() const { return Total(payIosDiamond(), payAndroidDiamond()); }

int Player::diamond() const { return Total(freeDiamond(), payDiamond()); }

int Player::needExp() const { return OfLevel(level, &PlayerCfg::Exp); }

int Player::LevelMaxSpirit() const { return OfLevel(level, &PlayerCfg::Spirit); }

// Looks at each row, so the order of the table doesn't matter; an empty table gives -1.
int Player::MaxLevel() const {
    int highest = -1;
    for (const auto& [rowLevel, row] : LevelTable()) highest = std::max(highest, rowLevel);
    return highest;
}

void Player::InitPlayerLevelData(const std::shared_ptr<gsproto::LevelList>& levels) {
    // Clears before the null check, so a login without a list leaves no stars of the previous one.
    levelList.clear();
    if (!levels) return;
    // If an id occurs twice, the first entry stays, unlike in OnChapterChange, where the later one
    // wins.
    for (const auto& entry : NonNull(levels->levels())) levelList.try_emplace(entry->id(), entry->star());
}

bool Player::GetPlayerLevelData(int chapter, int index, int difficulty) const {
    // A map without an entry counts as 0 stars, so it gives false just like one entered with 0.
    return levelList.Get(MapList::GetMapId(chapter, index, difficulty)) > 0;
}

std::shared_ptr<EquipSolution> Player::CurrentEquipSolution() const {
    return EquipManager::GetEquipSolution(currentEquipSolutionId);
}

const Player::GirlMap& Player::Girls() const { return girls; }

std::shared_ptr<Girl> Player::GetGirl(int girlId) const { return girls.Get(girlId); }

int Player::GetGirlModelId(int girlId) const {
    const auto girl = GetGirl(girlId);
    return girl ? static_cast<int>(girl->ModelId) : DefaultModel;
}

// The copy shares the girl objects, so one that is removed during the loop stays alive for the
// handler, and one that is added isn't visited.
void Player::ForeachGirl(const Engine::Callback<void(std::shared_ptr<Girl>)>& handler) {
    for (const auto& [girlId, girl] : GirlMap(girls)) // a copy, since the handler may change them
        if (Girl::IsGirl(girlId) && std::ranges::count(Girl::GirlIdList, girlId) > 0) handler(girl);
}

int Player::MainGirlId() { return Engine::Settings::GetInt("MainGirlId", DefaultMainGirl); }

void Player::SetMainGirlId(int girlId) { Engine::Settings::SetInt("MainGirlId", girlId); }

int Player::GetTask(int groupId, int taskId) {
    // The ids are checked before they are packed, as a negative one would turn into a large
    // unsigned number. A refused pair reads as 0, just like a task that was never set.
    return AreTaskIds(groupId, taskId, MaxTaskId) ? taskData.Get(TaskKey(groupId, taskId)) : 0;
}

void Player::SetTask(int groupId, int taskId, int value, const TaskHandler& handler) {
    gsproto::TaskValueChangeReq request;
    // With refused ids nothing is stored or sent, and the handler isn't called.
    if (!ChangeTask({groupId, taskId, value}, MaxTaskId - 1, request)) return;

    SendTasks(request, handler);
}

void Player::SetTasks(const std::vector<TaskVar>& vars) {
    gsproto::TaskValueChangeReq request;
    // Collects the changes in one request. A refused entry is logged and left out, while the
    // others still go through.
    for (const TaskVar& var : vars) ChangeTask(var, MaxTaskId, request);
    SendTasks(request, {});
}

void Player::ClearTask() { taskData.clear(); }

int Player::GetZareState(std::uint32_t zareId) const { return zareData.Get(zareId); }

// The ids alone tell the whole state, because OnZareDataSyncRsp stores no value but 1.
std::vector<std::uint32_t> Player::GetAllZareState() const {
    std::vector<std::uint32_t> ids;
    for (const auto& [zareId, state] : zareData) ids.push_back(zareId);
    return ids;
}

void Player::ClearZareState() { zareData.clear(); }

void Player::OnPlayerDataChange(std::uint16_t code, const gsproto::PlayerDataNtf& message) {
    const auto player = me; // a script may log him out meanwhile
    const int count = message.updatetype_size();
    // Types and values are parallel lists. With fewer values than types the whole message is
    // ignored, since reading on would run past the end; surplus values do no harm.
    if (code != 0 || !player || count == 0 || message.updatevalue_size() < count) return;

    for (int i = 0; i < count; ++i) {
        // Values travel as 64 bits for the sake of the club id; the other kinds are narrowed to
        // int below.
        const std::int64_t value = message.updatevalue(i);
        switch (message.updatetype(i)) {
        case LevelUpdate:
            ChangeLevel(*player, static_cast<int>(value));
            break;
        case ExpUpdate:
            player->exp = static_cast<int>(value);
            break;
        case HeadFrameUpdate:
            player->headframe = static_cast<int>(value);
            break;
        case ClubUpdate:
            ChangeClub(*player, static_cast<std::uint64_t>(value));
            break;
        default:
            Logger::Error("玩家零散数据改变:{0} : {1}", message.updatetype(i), value);
        }
    }
    // Raised once after all changes are applied, so scripts see the final state and not one event
    // for each field.
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyPlayerDataChange);
}

void Player::OnGirlUpdate(std::uint16_t code, const gsproto::GirlDataNtf& message) {
    if (code != 0 || !message.girl()) return;
    // The event carries the stored object itself, not a copy. This works without `me`, since the
    // girls are kept outside it.
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyGirlDataChange, {StoreGirl(*message.girl())});
}

void Player::OnMoneyChange(std::uint16_t code, const gsproto::MoneyUpdateNtf& message) {
    const auto& money = message.info();
    if (code != 0 || !money || !me) return;

    // The message holds the new amount, not the difference: 500 followed by 480 leaves 480. It is
    // stored before the event and the script call, so both find the current amount.
    me->moneyLst[money->id()] = money->curnum();
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyMoneyChange, {money->id()});
    Lua::Call("NotificationSetting.CheckEnergyRecover");
}

void Player::OnChapterChange(std::uint16_t code, const gsproto::ChapterUpdateNtf& message) {
    if (code != 0 || !me) return;
    // Adds or overwrites only the maps in the message; the stars of the others stay.
    for (const auto& entry : NonNull(message.info())) me->levelList[entry->id()] = entry->star();
}

void Player::OnTaskValueSyncRsp(std::uint16_t code, const gsproto::TaskValueSyncRsp& message) {
    // The server's values win over those that SetTask stored in advance.
    if (code == 0) StoreTasks(message.arr());
}

void Player::OnTaskValueChangedRsp(std::uint16_t code, const gsproto::TaskValueChangeRsp& message) {
    if (code == 0) StoreTasks(message.task());
}

void Player::OnZareListSyncRsp(std::uint16_t code, const gsproto::ZareList& message) {
    // Hands the code on with each entry, so the check in OnZareDataSyncRsp also covers the list,
    // and an error stores nothing.
    for (const auto& entry : NonNull(message.zaredata())) OnZareDataSyncRsp(code, *entry);
}

void Player::OnZareDataSyncRsp(std::uint16_t code, const gsproto::ZareData& message) {
    // The entry's presence in the message is what unlocks it; a repeated entry changes nothing.
    if (code == 0) zareData[message.zareid()] = 1;
}

void Player::OnZareListCleanRsp(std::uint16_t code, const gsproto::ZareListClean&) {
    if (code == 0) ClearZareState();
}
} // namespace Game
