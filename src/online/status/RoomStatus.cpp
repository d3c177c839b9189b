/*
 * Keeps the match state in records that RoomStatus creates at construction. An update stores its
 * values and calls UpdateVersion; the AI record calls it before queueing, because the queued entry
 * carries the new Version.
 */
#include "online/status/RoomStatus.h"
#include "engine/reflect/Register.h"

namespace Online {
using namespace Engine;

REGISTER(RoomStatus)

RoomStatus::RoomStatus() : StatusEntity(RoomStatusType::Max) {
    CreateRecords<RoomStatusLeftTime, RoomStatusAI, RoomStatusStage, RoomStatusGameEnd, RoomStatusDestructible,
                  Online::RoomStatusKillInfo, Online::RoomStatusMsg, RoomStatusGlobalSkill,
                  Online::RoomStatusOccupyInfo>();
}

void RoomStatusAI::Update(int stateId) {
    // The exchange stores the new id and yields the former one, so ids 4, 4, 5 queue just 4 and 5.
    if (std::exchange(lastStateId, stateId) == stateId) return;

    UpdateVersion();
    stateIds.push_back({Version, stateId});
    // A call adds one entry, so one pop from the old end offsets it.
    if (stateIds.size() > MaxQueuedEvents) stateIds.pop_front();
}

void RoomStatusAI::Reset() {
    stateIds.clear();
    // Clearing the queue alone would make the next Update drop a state equal to the one before the
    // reset.
    lastStateId = -1;
}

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

void RoomStatusGameEnd::TryUpdate(int value) {
    reason = value;
    UpdateVersion();
}
} // namespace Online
