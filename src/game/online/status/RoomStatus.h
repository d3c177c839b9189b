#pragma once
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include "engine/math/Vec.h"
#include "engine/routine/Event.h"
#include "game/online/room/StageType.h"
#include "game/online/status/Status.h"
#include <deque>

class SchoolDestructibleController;

// What the room server decides for the whole room. The bodies of the team fight's records are in
// RoomStatusTeam.cpp.
namespace Online {
class KillData;
class OccupyData;

DEFINE_ENUM(RoomStatusType, std::uint8_t, None, LeftTime, AI, RoomStage, RoomChickenFight, GameEnd, Destructible,
            KillInfo, ShowMsg, GlobalSkill, OccupyInfo, Max)

// The level's remaining time. Each copy also sets the client's battle clock.
class RoomStatusLeftTime : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::LeftTime;

    void TryUpdate(int value) { Change(time, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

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

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::deque<Statu> stateIds; // oldest first
    int lastStateId = -1;

  private:
    void CheckInValid();
};

// The stage of the match, with the battle royale's safe circle and the one that it shrinks to.
class RoomStatusStage : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::RoomStage;

    void Update(EStageType stage, float time, Engine::Vec3 center, float range, Engine::Vec3 targetCenter,
                float targetRange, float changeRemainTime);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    EStageType stageType = EStageType::Ready;
    float stageTime = 0;
    Engine::Vec3 stageCenter;
    float stageRange = 0;
    Engine::Vec3 stageTargetCenter;
    float stageTargetRange = 0;
    float stageRemainChangeTime = 0;
};

// The end of the level, with every player's score and shown tags.
class RoomStatusGameEnd : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::GameEnd;

    void TryUpdate(int value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { reason = -1; }

    int reason = -1; // an emGameEndType, once the level has ended
};

// The destructibles that have been destroyed in a battle royale. Peers know each by its position.
class RoomStatusDestructible : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::Destructible;

    struct ID_Version {
        std::uint32_t ID = 0;
        std::uint32_t Version = 0;
    };

    // Returns the id of a place on the ground, to the centimetre.
    static std::uint32_t GetId(Engine::Vec3 pos);
    // Makes the object known under its position, in place of an earlier one there.
    static void Register(Engine::Vec3 pos, const Engine::Ref<SchoolDestructibleController>& controller);
    // Forgets all registered objects.
    static void Destory();

    // Records that the destructible at this position is destroyed.
    void Update(Engine::Vec3 pos);

    std::uint32_t VersionOfBody(std::uint32_t acknowledged) const override;
    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;

    std::vector<ID_Version> DeadList; // in the order of destruction
};

// The kills and scores of a team fight.
class RoomStatusKillInfo : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::KillInfo;

    void Update(std::shared_ptr<KillData> data);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    std::shared_ptr<KillData> killData;
};

// The latest kills of a team fight, for the clients' kill feed.
class RoomStatusMsg : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::ShowMsg;
    static constexpr std::size_t MaxResults = 4;

    struct Data {
        std::uint32_t Version = 0;
        std::uint8_t killerId = 0;   // a room index
        std::uint8_t killerC = 0;    // her kills in a row
        std::uint8_t deathId = 0;    // a room index
        std::uint8_t deathC = 0;     // her deaths in a row
        std::uint8_t deathKillC = 0; // the streak that this death has ended
    };

    void Send(std::uint8_t killId, std::uint8_t killC, std::uint8_t death, std::uint8_t deathC,
              std::uint8_t deathKillC);

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { Results.clear(); }

    std::deque<Data> Results; // oldest first
};

// The skills and items that lie on the map of a team fight.
class RoomStatusGlobalSkill : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::GlobalSkill;
    using ByPlace = Engine::OrderedMap<std::uint8_t, std::uint8_t>;

    // Call it after changing the fields.
    void Update() { UpdateVersion(); }

    // Do nothing if the place is empty.
    void RemoveSkill(std::uint8_t idx);
    void RemoveItem(std::uint8_t idx);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    ByPlace skills;                    // entries of the refresh's list of random skills
    ByPlace items;                     // item types
    std::uint16_t time = 0;            // the kills of both teams at the last refresh, which name that list
    std::uint8_t refeshSkillIndex = 0; // counts the refreshes
};

// The capture points of a team fight, and who stands on the current one.
class RoomStatusOccupyInfo : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::OccupyInfo;

    void Update(std::shared_ptr<OccupyData> data);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    std::shared_ptr<OccupyData> occupyData;
};

// A kill of a battle royale. The room entity leaves this record's slot empty: the mode reports kills by a command.
class RoomStatusChicken : public Status {
  public:
    static constexpr auto Slot = RoomStatusType::RoomChickenFight;

    void Update2Client(int killedNum, int survivorNum, std::string killerName, std::string victimName);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    // Raised on a client with the four fields.
    static Engine::Event<void(int, int, const std::string&, const std::string&)> eventPlayerKilledOtherPeople;

    int selfKilledNum = 0;
    int survivalPeopleNum = 0;
    std::string killer;
    std::string bekilled;
};

class RoomStatus : public StatusEntity {
  public:
    RoomStatus();

    RoomStatusLeftTime& RoomLeftTime() const { return Get<RoomStatusLeftTime>(); }

    RoomStatusAI& RoomAI() const { return Get<RoomStatusAI>(); }

    RoomStatusStage& RoomStage() const { return Get<RoomStatusStage>(); }

    RoomStatusGameEnd& RoomGameEnd() const { return Get<RoomStatusGameEnd>(); }

    RoomStatusDestructible& RoomDestructible() const { return Get<RoomStatusDestructible>(); }

    Online::RoomStatusKillInfo& RoomStatusKillInfo() const { return Get<Online::RoomStatusKillInfo>(); }

    Online::RoomStatusMsg& RoomStatusMsg() const { return Get<Online::RoomStatusMsg>(); }

    RoomStatusGlobalSkill& RoomGlobalSkill() const { return Get<RoomStatusGlobalSkill>(); }

    Online::RoomStatusOccupyInfo& RoomStatusOccupyInfo() const { return Get<Online::RoomStatusOccupyInfo>(); }

    DESCRIBE(RoomStatus, (StatusEntity))
};
} // namespace Online
