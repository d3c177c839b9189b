/*
 * Carries the state of a whole room from the server to the clients: the clock, the level's
 * machines, the stage, the end, destroyed objects and kills. Records of single values send their
 * latest state, while those that queue entries send what a receiver has not acknowledged. Each
 * Read takes the fields in the order they were written and then drives the running game.
 * Destructibles are found through a shared table, so they must be registered before a body names
 * them.
 */
#include "game/online/status/RoomStatus.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/CircleMesh.h"
#include "game/online/status/Entries.h"
#include "game/online/status/LocalStatus.h"
#include <unordered_map>

namespace Online {
using namespace Engine;
using Game::Fight, Game::GameMode;
REGISTER(RoomStatus)

RoomStatus::RoomStatus() : StatusEntity(RoomStatusType::Max) {
    CreateRecords<RoomStatusLeftTime, RoomStatusAI, RoomStatusStage, RoomStatusGameEnd, RoomStatusDestructible,
                  Online::RoomStatusKillInfo, Online::RoomStatusMsg, RoomStatusGlobalSkill,
                  Online::RoomStatusOccupyInfo>();
}

// ---- The clock

void RoomStatusLeftTime::Write(MemWrite& write) {
    write.WriteFloat(GameMode::GameTime);
    write.WriteInt(time);
}

void RoomStatusLeftTime::Read(MemReader& reader) {
    // The client's battle clock is set to the server's. Other records measure ages on it, such as
    // the gap between two bodies of cast results.
    GameMode::GameTime = Plausible(reader.ReadFloat());
    time = Plausible(reader.ReadInt());
    if (GameMode::instance) GameMode::instance->NotifyGameLeftTime(time);
}

// ---- The level's machines

void RoomStatusAI::Update(int stateId) {
    // Stores the state and compares it in one step, so only a change is queued: 3, 3, 5 queues 3
    // and 5.
    if (std::exchange(lastStateId, stateId) == stateId) return;

    UpdateVersion();
    stateIds.push_back({Version, stateId});
    CheckInValid();
}

// Drops the oldest states beyond the limit. A receiver that is further behind than that misses
// them.
void RoomStatusAI::CheckInValid() {
    while (stateIds.size() > MaxQueuedEvents) stateIds.pop_front();
}

void RoomStatusAI::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    WritePendingEntries(write, acknowledged, stateIds, [&](const Statu& entry) { write.WriteInt(entry.stateId); });
}

void RoomStatusAI::Read(MemReader& reader) {
    for (int left = reader.ReadByte(); left > 0; --left) {
        const int stateId = reader.ReadInt();
        // Queued states are entered one after another, so the machine also passes through those in
        // between. Without a sync object the id is still taken from the body, then dropped.
        if (const auto sync = RoomAISync::Current()) sync->GotoNextState(stateId);
    }
}

void RoomStatusAI::Reset() {
    stateIds.clear();
    lastStateId = -1;
}

// ---- The stage

void RoomStatusStage::Update(EStageType stage, float time, Vec3 center, float range, Vec3 targetCenter,
                             float targetRange, float changeRemainTime) {
    stageType = stage;
    stageTime = time;
    stageCenter = center;
    stageRange = range;
    stageTargetCenter = targetCenter;
    stageTargetRange = targetRange;
    stageRemainChangeTime = changeRemainTime;
    UpdateVersion();
}

void RoomStatusStage::Write(MemWrite& write) {
    write.WriteByte(static_cast<std::uint8_t>(stageType));
    write.WriteFloat(stageTime);
    write.WriteVec3(stageCenter);
    write.WriteFloat(stageRange);
    write.WriteVec3(stageTargetCenter);
    write.WriteFloat(stageTargetRange);
    write.WriteFloat(stageRemainChangeTime);
}

void RoomStatusStage::Read(MemReader& reader) {
    stageType = static_cast<EStageType>(reader.ReadByte());
    stageTime = Plausible(reader.ReadFloat());
    stageCenter = Plausible(reader.ReadVec3());
    stageRange = PlausibleLength(reader.ReadFloat());
    stageTargetCenter = Plausible(reader.ReadVec3());
    stageTargetRange = PlausibleLength(reader.ReadFloat());
    stageRemainChangeTime = Plausible(reader.ReadFloat());

    // The circle's values are stored in each stage but reach the circle only in
    // BattleGroundChange, after Goto has been called, and only if the local player has a circle.
    if (const auto stages = Fight::Ins->stageMgr) stages->Goto(stageType);
    const auto local = Fight::GetLocalPlayer();
    if (stageType == EStageType::BattleGroundChange && local && local->BattleGroundCirCle)
        local->BattleGroundCirCle->UpdateInfo(stageCenter, stageRange, stageTargetCenter, stageTargetRange,
                                              stageRemainChangeTime);
}

// ---- The end

void RoomStatusGameEnd::TryUpdate(int value) {
    reason = value;
    UpdateVersion();
}

void RoomStatusGameEnd::Write(MemWrite& write) {
    write.WriteInt(reason);
    // No count or index is sent, so both ends need the same players in the same order, with
    // equally many tags each. All scores come before all tags. A tag goes out as one byte and must
    // fit 0 to 255.
    for (const auto& player : Fight::Players()) write.WriteInt(player->Score());
    for (const auto& player : Fight::Players())
        for (const int tag : player->showTags) write.WriteByte(static_cast<std::uint8_t>(tag));
}

void RoomStatusGameEnd::Read(MemReader& reader) {
    reason = reader.ReadInt();
    for (const auto& player : Fight::Players()) player->LastScore = Plausible(reader.ReadInt());
    for (const auto& player : Fight::Players())
        for (int& tag : player->showTags) tag = reader.ReadByte();

    // Comes last, so that scores and tags are in place when the game ends. A reason of 0 or less
    // ends nothing.
    if (reason > 0 && GameMode::instance)
        GameMode::instance->GameEnd(static_cast<Game::emGameEndType>(reason), /*isOrder=*/true);
}

// ---- Destructibles

namespace {
// The count of ids in a body is a single byte.
constexpr std::size_t MaxIdsInBody = 255;

std::unordered_map<std::uint32_t, Ref<SchoolDestructibleController>> DestructibleList;

// Peers must agree on every bit: the product has double precision, and a negative one wraps around.
std::uint32_t Centimetres(float metres) {
    // The cast drops the fraction: 0.29f becomes 28, where a single-precision product would round
    // to 29 and give another id. -1.5 becomes -150, which wraps to 0xFFFFFF6A.
    return static_cast<std::uint32_t>(static_cast<std::int32_t>(static_cast<double>(metres) * 100));
}
} // namespace

std::uint32_t RoomStatusDestructible::GetId(Vec3 pos) {
    std::uint32_t id = Centimetres(pos.x) << 16;
    if (pos.x < 0) id += 0x8000'0000;
    if (pos.z < 0) id |= 0x8000;
    return id + Centimetres(pos.z);
}

void RoomStatusDestructible::Register(Vec3 pos, const Ref<SchoolDestructibleController>& controller) {
    DestructibleList[GetId(pos)] = controller;
}

// The table is static, so the objects of an ended level stay in it until this is called.
void RoomStatusDestructible::Destory() { DestructibleList.clear(); }

void RoomStatusDestructible::Update(Vec3 pos) {
    UpdateVersion();
    DeadList.push_back({GetId(pos), Version});
}

std::uint32_t RoomStatusDestructible::VersionOfBody(std::uint32_t acknowledged) const {
    // Names the version that the body really reaches. With 300 ids pending the first body holds
    // 255, and its acknowledgement must leave the other 45 pending. The limit has to be the one
    // that WriteSince uses.
    return LastVersionThatFits(*this, acknowledged, DeadList, MaxIdsInBody);
}

void RoomStatusDestructible::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    const auto writeId = [&](const ID_Version& entry) { write.WriteUInt(entry.ID); };
    WritePendingEntries(write, acknowledged, DeadList, writeId, MaxIdsInBody);
}

void RoomStatusDestructible::Read(MemReader& reader) {
    for (int left = reader.ReadByte(); left > 0; --left) {
        const auto found = DestructibleList.find(reader.ReadUInt());
        if (found != DestructibleList.end() && found->second) found->second->destroy();
    }
}

// ---- A kill of the battle royale

Event<void(int, int, const std::string&, const std::string&)> RoomStatusChicken::eventPlayerKilledOtherPeople;

void RoomStatusChicken::Update2Client(int killedNum, int survivorNum, std::string killerName, std::string victimName) {
    selfKilledNum = killedNum;
    survivalPeopleNum = survivorNum;
    killer = std::move(killerName);
    bekilled = std::move(victimName);
    UpdateVersion();
}

void RoomStatusChicken::Write(MemWrite& write) {
    write.WriteInt(selfKilledNum);
    write.WriteInt(survivalPeopleNum);
    write.WriteString(killer);
    write.WriteString(bekilled);
}

void RoomStatusChicken::Read(MemReader& reader) {
    selfKilledNum = Plausible(reader.ReadInt());
    survivalPeopleNum = Plausible(reader.ReadInt());
    killer = reader.ReadString();
    bekilled = reader.ReadString();
    eventPlayerKilledOtherPeople(selfKilledNum, survivalPeopleNum, killer, bekilled);

    const auto local = Fight::GetLocalPlayer();
    // The event above is raised on each client that reads the kill; the rewarded cast below is for
    // the killer's own client, recognised by the player's name.
    if (!local || !local->localStatus || local->Name != killer) return;

    // A failed lookup or cast is logged and does not escape from Read, as the kill itself has
    // already been announced.
    try {
        const int rewardSkill = Game::Configure::Get("Online", "ec_killPeople_SkillID", 0);
        local->localStatus->LocalCastSkill().Update({}, rewardSkill, /*level=*/1, /*range=*/1, {}, /*girlIdx=*/0);
    } catch (const std::exception& error) {
        Game::Logger::Warn("error 报错：客户端杀人者释放技能：{0}", error.what());
    }
}
} // namespace Online
