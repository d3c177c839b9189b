/*
 * Carries one player's squad, connection and score through a fight. Create ties the squad and the
 * status objects to the player, and OnServerInit adds the link to the room and the frame that
 * collects outgoing commands. In each fixed step the squad moves first; on an online server the
 * connection state of a human player is then judged from lastBreathTime, held input is repeated
 * and the queued frame is sent. Incoming messages renew lastBreathTime, while Reconnect and
 * OnLoadingEnd bracket the time in which a returning client loads and may be silent.
 */
#include "game/online/room/RoomPlayer.h"
#include "core/Logger.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/time/Time.h"
#include "game/config/records/Online.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/commands/DebugCommands.h"
#include "game/online/coop/OnlineTagMgr.h"
#include "game/online/link/Complaints.h"
#include "game/online/link/Frame.h"
#include "game/online/room/ServerRoom.h"
#include "game/online/royale/CircleMesh.h"
#include "game/online/status/LocalStatus.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/status/StatusSync.h"
#include "game/online/team/GrowUpData.h"
#include "game/online/team/TeamFightConfig.h"
#include "protocol/pvpproto/Loadout.h"
#include <numeric>

namespace Online {
using namespace Engine;
using Game::GameMode, Game::Logger;

namespace {
constexpr float MaxSilenceSeconds = 5;
constexpr float MaxReturnSeconds = 35; // for a client that returns to load the level
// The room server runs 20 frames per second, so there one sample stands for one second, which is
// the unit of AutoDuration and SemiDuration.
constexpr int StepsPerSample = 20;

bool IsLevelPaused() { return GameMode::Pause() || GameMode::pauseTime; }
} // namespace

// AutoSkill is registered with its setter instead of its field, so a write through reflection also
// reaches the squad's members and the local status.
template <class Reader>
void RoomPlayer::DescribeMembers(Reader& d) {
    MEMBERS(RoomPlayer, team, playerStatus, localStatus, index, teamId, Name, Icon, address, isRobot, Ready, LoadingEnd,
            fightData, moveSyncType, OfflineTime, LastScore, Tags, showTags, battleLevel, battleExp, DpsRate, GetName)
    MEMBERS(RoomPlayer, growUpData, AutoDuration, SemiDuration, RescueTimes, BeRescuedTimes, PayReviveTimes,
            MoneyReviveCount, IsInMoneyRevive, rank, skillUseCount, moveSkillUseCount, healCount, isGiveUp, delayTime)
    PROPERTIES(RoomPlayer, IsLocalPlayer, RoleId, GraphicsSetting, BattleGroupId, SystemHardware, onlineState, Score)
    d.Property("AutoSkill", &RoomPlayer::AutoSkill, &RoomPlayer::SetAutoSkill);
}

REGISTER(RoomPlayer)
SCRIPT_LIMITS(RoomPlayer).MadeByGame().NotNull({"team", "playerStatus", "localStatus"});

std::shared_ptr<RoomPlayer> RoomPlayer::Create() {
    auto player = std::make_shared<RoomPlayer>();
    player->team = std::make_shared<Game::TeamFighting>();
    player->team->roomPlayer = player;
    player->BattleGroundCirCle = std::make_shared<Game::CircleMeshMgr>();
    player->playerStatus = std::make_shared<PlayerStatus>(player);
    // This has to come after make_shared: InitPlayerClientStatus uses weak_from_this, which yields
    // an empty pointer for an object that no shared_ptr owns yet.
    if (FightConfig::IsServer()) player->InitPlayerClientStatus();
    return player;
}

void RoomPlayer::InitPlayerClientStatus() {
    if (!localStatus) localStatus = std::make_shared<LocalStatus>(weak_from_this());
}

void RoomPlayer::OnInit() {
    visibles.clear();
    if (FightConfig::isTeamFight()) growUpData = GrowUpData::Create(weak_from_this());
}

void RoomPlayer::Update(float deltaTime) { team->Update(deltaTime); }

void RoomPlayer::LateUpdate() { team->LateUpdate(); }

void RoomPlayer::FixedUpdate(float deltaTime) {
    team->FixedUpdate(deltaTime);
    UpdateLogData();
    // Robots have no client, so the checks for silence, the repeated input and the frames below
    // would mean nothing for them.
    if (!FightConfig::IsOnline() || !FightConfig::IsServer() || isRobot) return;

    // The connection state is settled first, because the automatic control and the sending below
    // both depend on it in the same step.
    UpdateOnlineStatus(deltaTime);
    UpdateAutoFightStatus(deltaTime);
    if (onlineState() == OnlineState::Online && LoadingEnd) {
        UpdateMove();
        MessageSyncStatus::SyncRoomTo(*this);
        MessageNotifyDebugPosition::SendAllUnits(*this);
    }
    SendCurrentFrameToClient();
}

void RoomPlayer::UpdateLogData() {
    // Only time under automatic control is sampled. One set bit among the first three is enough to
    // count as automatic: a mask of 0b010 adds to AutoDuration, while 0b1000 adds to SemiDuration.
    if (IsLevelPaused() || GameMode::FrameCount() % StepsPerSample != 0 || !team->bAutoController) return;

    if (autoSkill & FirstThreeGirls)
        ++AutoDuration;
    else
        ++SemiDuration;
}

void RoomPlayer::UpdateOnlineStatus(float deltaTime) {
    if (onlineState() == OnlineState::Loading) {
        // returnDeadline starts at the largest float, so a first load never times out here; only
        // Reconnect sets a real limit. A client that reconnects at 100 s is taken as loaded at 135
        // s at the latest. OnLoadingEnd then renews lastBreathTime, so she counts as offline only
        // after 5 more silent seconds.
        if (Time::Real() < returnDeadline) return;
        OnLoadingEnd(); // if she has left again, her silence will tell
    }

    const bool isSilent = Time::Real() - lastBreathTime > MaxSilenceSeconds;
    SetOnline(!isSilent);
    // This counts from the moment she is found silent, not from her last frame, and a single step
    // in which she is heard sets it back to 0. The room adds up no separate absences when it
    // decides to close.
    accumulationOfflineTime = isSilent ? accumulationOfflineTime + deltaTime : 0;
}

// In a battle royale, a bot plays for her while she is offline.
void RoomPlayer::SetOnline(bool isOnline) {
    const OnlineState state = isOnline ? OnlineState::Online : OnlineState::Offline;
    // UpdateOnlineStatus calls this in each step, so without the early return the log and the bot
    // would be touched 20 times a second.
    if (state == onlineState()) return;

    Logger::Info("player {0} is {1}", index, isOnline ? "online" : "offline");
    playerStatus->PlayerServerOnline().Update(state);
    if (FightConfig::isEC() && team->leader && team->leader->ECBotControl)
        team->leader->ECBotControl->SetEnabled(!isOnline);
}

void RoomPlayer::UpdateAutoFightStatus(float deltaTime) {
    if (onlineState() == OnlineState::Offline && FightConfig::isFromEntry()) {
        if (!team->bAutoController) team->SetAutoController(true);
        // This is cleared in every offline step, not only when automatic control is switched on,
        // so that a value set in between doesn't last.
        team->outControMove = false;
        // Unlike accumulationOfflineTime, this total isn't reset when she returns, and it stands
        // still while the game is paused.
        if (!GameMode::Pause()) OfflineTime += deltaTime;
    }
    // The flag is copied in every step, online or not, so changes made to it outside this method
    // are picked up too.
    playerStatus->PlayerAutoController().Update(team->bAutoController);
}

// Input that is held arrives only once, so the server repeats it in every step.
void RoomPlayer::UpdateMove() {
    // With MovePos the last reported position is executed again. Otherwise the applied direction
    // is repeated, but a zero direction is not, so a player who has let go of the stick gets no
    // new move order from here.
    if (moveSyncType == MoveSyncType::MovePos)
        localStatus->LocalMovePos().Exec();
    else if (!Near(serverMoveDir, Vec3()))
        team->SetMoveDirection(serverMoveDir);

    const LocalStatusAttackDir& attack = localStatus->LocalAttackDir();
    if (attack.isAttacking) team->SetAttackStart(attack.dir);
}

void RoomPlayer::OnServerInit(const std::shared_ptr<ServerRoom>& serverRoom) {
    room = serverRoom;
    // The frame exists only after this call. AppendCommand and SendCurrentFrameToClient do nothing
    // without it, so commands for a player who isn't set up on the server are ignored.
    frame = std::make_shared<Frame>(/*isClient=*/false);
}

void RoomPlayer::SetAddress(const Endpoint& endPoint) {
    address = endPoint;
    if (FightConfig::IsOpenGM && MayComplain()) Logger::Info("set ip address: {0} {1}", Name, endPoint);
}

void RoomPlayer::AppendCommand(std::span<const std::uint8_t> command) {
    if (!frame) return;
    // The check comes before the append, because sending also empties the frame: the command that
    // would not fit becomes the first one of the next frame.
    if (frame->IsFullFor(command)) SendCurrentFrameToClient();
    frame->AppendCommand(command);
}

// What was queued for an offline client is dropped.
void RoomPlayer::SendCurrentFrameToClient() {
    if (!frame || !frame->HasData()) return;

    const auto serverRoom = room.lock();
    // A loading client still gets her frames; only the offline state holds them back. The room is
    // held weakly, so once it is gone the frame is emptied without being sent.
    if (serverRoom && onlineState() != OnlineState::Offline) serverRoom->SendFrame(frame->Ready(), *this);
    frame->Reset();
}

bool RoomPlayer::IsLocalPlayer() const { return index == Game::Fight::Ins->LocalPlayerIndex; }

std::uint64_t RoomPlayer::RoleId() const { return playerInfo ? playerInfo->roleId() : 0; }

// The room server has no texts, so it names its robots by the key.
std::string RoomPlayer::GetName() const { return Name == "ui.ECRobot.name" ? Text::Format("robot{0}", index) : Name; }

// Without localStatus, as for remote players on a client, -1 marks the setting as unknown.
int RoomPlayer::GraphicsSetting() const { return localStatus ? localStatus->LocalBaseInfo().GraphicsSetting : -1; }

int RoomPlayer::BattleGroupId() const { return localStatus ? localStatus->LocalBaseInfo().BattleGroupId : 0; }

std::string RoomPlayer::SystemHardware() const {
    return localStatus ? localStatus->LocalBaseInfo().SystemHardware : "";
}

void RoomPlayer::SetAutoSkill(std::uint32_t mask) {
    autoSkill = mask;
    // Each member gets the whole mask, not her own bit. Assist members are left out and keep their
    // setting.
    for (const auto& member : team->members)
        if (!member->data->IsAssist) member->ReflashAutoSkill(mask);
    if (FightConfig::IsOnlineClient() && team->IsLocalTeam() && localStatus) localStatus->LocalAutoSkill().Update(mask);
}

OnlineState RoomPlayer::onlineState() const { return playerStatus->PlayerServerOnline().state; }

void RoomPlayer::OnReceiveClientMsg() {
    lastBreathTime = Time::Real();
    // Only Offline is changed here. A message that arrives in the Loading state renews the time
    // but leaves the state alone, so a returning client isn't treated as online before her level
    // is loaded.
    if (onlineState() == OnlineState::Offline) SetOnline(true);
}

void RoomPlayer::OnLoadingEnd() {
    // The exchange sets the flag and returns its old value, so repeated reports have no effect.
    // Reconnect has to clear the flag, or the end of the second load would go unnoticed and the
    // state would stay at Loading.
    if (std::exchange(LoadingEnd, true)) return;

    Logger::Warn("on player loading end: {0}", index);
    lastBreathTime = Time::Real();
    if (FightConfig::IsServer()) SetOnline(true);
}

void RoomPlayer::Reconnect() {
    LoadingEnd = false;
    returnDeadline = Time::Real() + MaxReturnSeconds;
    playerStatus->PlayerServerOnline().Update(OnlineState::Loading);
    // The reset must precede the Exec calls at the end, since they apply what localStatus then
    // holds. Done the other way round, they would repeat the old input.
    if (localStatus) localStatus->Reset();
    statusVersion.Clear();
    playerStatus->PlayerClientVersion().Reset();
    Logger::Warn("on player reconnect: {0}", index);

    // Her new process sends only changes, so it would never let go of the sticks that the old one held.
    if (!localStatus || !team->leader) return;
    localStatus->LocalMoveDir().Exec();
    localStatus->LocalAttackDir().Exec();
}

std::uint32_t RoomPlayer::GetStatusVersion(StatusType type, int ownerIndex) const {
    return statusVersion.Get(type, ownerIndex);
}

int RoomPlayer::Score() const {
    return FightConfig::IsServer() ? std::accumulate(scores.begin(), scores.end(), 0) : LastScore;
}

// The enum value is the slot. The array has one slot for each value before count, and at() throws
// for anything beyond them.
void RoomPlayer::UpdateScore(int value, ScoreType type) { scores.at(static_cast<std::size_t>(type)) += value; }

void RoomPlayer::UpdateAllScore(int value, ScoreType type) {
    for (const auto& player : Game::Fight::Players()) player->UpdateScore(value, type);
}

void RoomPlayer::SetBaseLevelScore() {
    const auto level = FightConfig::GetCurrentInfo();
    if (!level) return;

    const auto& usualScores = OnlineTagMgr::DifficultyScore;
    // Difficulties count from 1 and the table from 0, so difficulty 1 reads entry 0 and the
    // highest valid difficulty equals the table's size. The range is checked even if the level has
    // a BaseScore of its own, which then takes precedence over the table.
    if (level->Diff < 1 || level->Diff > std::ssize(usualScores)) {
        Logger::Error("SetBaseLevelScore error: {0}", level->Diff - 1);
        return;
    }
    UpdateAllScore(level->BaseScore >= 1 ? level->BaseScore : usualScores[level->Diff - 1], ScoreType::Difficulty);
}

void RoomPlayer::AddTags(int tagId, int score) {
    // The number of tags held so far is the next free slot, so the tag must be appended last. With
    // two tags held, the third goes to showTags[2]; a fifth is recorded in Tags but neither shown
    // nor scored.
    if (Tags.size() < showTags.size()) {
        showTags[Tags.size()] = tagId;
        UpdateScore(score, ScoreType::Tag);
    }
    Tags.push_back(tagId);
}

void RoomPlayer::ResetRoomStatistics() {
    bossHealTimes = 0;
    deathCount = 0;
    killMonsterNum.Clear();
}

void RoomPlayer::AddExp(int value) {
    battleExp += value;
    const int needed = TeamFightConfig::Ins().GetLevelUpExp(battleLevel + 1);
    // A requirement of 0 means that there is no further level, and experience just piles up.
    // Otherwise the surplus is carried over: with 80 held, 50 gained and 100 needed, she rises one
    // level and keeps 30.
    if (needed == 0 || needed > battleExp) return;

    battleExp -= needed;
    ++battleLevel;
    if (growUpData) growUpData->OnLevelUp(battleLevel);
    playerStatus->PlayerExp().Update(static_cast<std::uint8_t>(battleLevel), static_cast<std::uint16_t>(battleExp));
}
} // namespace Online
