#pragma once
#include "engine/math/Vec.h"
#include "online/room/StageType.h"
#include "online/status/Status.h"
#include <deque>

// The state of the match, which the room server decides.
namespace Online {
DEFINE_ENUM(RoomStatusType, std::uint8_t, None, LeftTime, AI, RoomStage, RoomChickenFight, GameEnd, Destructible,
            KillInfo, ShowMsg, GlobalSkill, OccupyInfo, Max)

class RoomStatusLeftTime : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::LeftTime;

    void TryUpdate(int value) { Change(time, value); }

    void Reset() override { time = 0; }

    int time = 0; // seconds
};

// The states that the level's machines have entered.
class RoomStatusAI : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::AI;

    struct Statu {
        std::uint32_t Version = 0;
        int stateId = 0;
    };

    // Queues the state, unless it is the last one queued.
    void Update(int stateId);
    void Reset() override;

    std::deque<Statu> stateIds;
    int lastStateId = -1;
};

// The stage of the match, with the battle royale's safe circle and the one that it shrinks to.
class RoomStatusStage : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::RoomStage;

    void Update(EStageType stage, float time, Engine::Vec3 center, float range, Engine::Vec3 targetCenter,
                float targetRange, float changeRemainTime);

    EStageType stageType = EStageType::Ready;
    float stageTime = 0;
    Engine::Vec3 stageCenter;
    float stageRange = 0;
    Engine::Vec3 stageTargetCenter;
    float stageTargetRange = 0;
    float stageRemainChangeTime = 0;
};

class RoomStatusGameEnd : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::GameEnd;

    void TryUpdate(int value);

    void Reset() override { reason = -1; }

    int reason = -1; // an emGameEndType, once the level has ended
};

class RoomStatus : public StatusEntity {
  public:
    RoomStatus();

    RoomStatusLeftTime& RoomLeftTime() const { return Get<RoomStatusLeftTime>(); }

    RoomStatusAI& RoomAI() const { return Get<RoomStatusAI>(); }

    RoomStatusStage& RoomStage() const { return Get<RoomStatusStage>(); }

    RoomStatusGameEnd& RoomGameEnd() const { return Get<RoomStatusGameEnd>(); }

    DESCRIBE(RoomStatus, (StatusEntity))
};
} // namespace Online
