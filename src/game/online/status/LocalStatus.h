#pragma once
#include "engine/math/Vec.h"
#include "game/online/status/Status.h"
#include <deque>
#include <map>
#include <string>

namespace Game {
class TeamMember;
}

// A player's input. Offline each change is carried out at once; an online client sends it to the room server, which
// carries it out there.
namespace Online {
class RoomPlayer;

DEFINE_ENUM(LocalStatusType, std::uint8_t, None, MoveDir, AttackDir, AutoController, AutoSkill, StillAutoAttackAim,
            BaseInfo, CastSkill, Look, Chicken, SkipCG, MovePos, SendEmotion, Max)

// A record of a LocalStatus. Its Read runs on the room server, and trusts nothing.
class LocalRecord : public ClientStatus {
  protected:
    // Throws if she has left the room.
    RoomPlayer& Player() const;
};

class LocalStatusMoveDir : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::MoveDir;

    void Update(Engine::Vec3 value);
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { dir = {}; }

    Engine::Vec3 dir;
};

class LocalStatusAttackDir : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::AttackDir;

    void Update(Engine::Vec3 direction, bool attacking);
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    Engine::Vec3 dir;
    bool isAttacking = false;
};

// Whether the squad fights by itself.
class LocalStatusAutoController : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::AutoController;

    void Update(bool value);
    // Sends the value without carrying it out. Refused in a team fight.
    void ForceUpdate(bool value);
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { isAuto = false; }

    bool isAuto = false;
};

class LocalStatusAutoSkill : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::AutoSkill;

    void Update(std::uint32_t value);
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { skill = 0; }

    std::uint32_t skill = 0; // a bit for each girl whose skill is cast automatically
};

// Whether the girls aim by themselves while the fire stick is held.
class LocalStatusStillAutoAttackAim : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::StillAutoAttackAim;

    void Update(bool value);
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { isAuto = false; }

    bool isAuto = false;
};

// Facts about the player's device and loadout, for the logs.
class LocalStatusBaseInfo : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::BaseInfo;

    void UpdateGraphics(int value) { Change(GraphicsSetting, value); }

    void UpdateBattleGroup(int value) { Change(BattleGroupId, value); }

    void UpdateSystemHardware(const std::string& value) { Change(SystemHardware, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    int GraphicsSetting = -1;
    int BattleGroupId = 0;
    std::string SystemHardware;
};

// Skill casts. An online client casts at once, as a prediction, and shuts the girl's gate until the server has
// answered.
class LocalStatusCastSkill : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::CastSkill;

    struct SkillInfo {
        std::uint32_t Version = 0;
        Engine::Vec2 dir; // x and z in the world
        int skillId = 0;
        int level = 0;
        float range = 0;
        Engine::Vec2 moveDir;
        int girlIdx = 0;
        int syncVersion = 0; // the girl's cast counter after this cast, or the squad's for the move skill
    };

    // Casts for the local squad. The directions are as the controls give them.
    void Update(Engine::Vec2 dir, int skillId, int level, float range, Engine::Vec2 moveDir, int girlIdx);
    // Casts on a player's squad (the local one, if null). Returns true if the cast happened.
    static bool Cast(int skillId, Engine::Vec2 dir, int level, float range, Engine::Vec2 moveDir, int girlIdx,
                     std::shared_ptr<RoomPlayer> player);

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;
    std::uint32_t VersionOfBody(std::uint32_t acknowledged) const override;
    void Reset() override;

    std::deque<SkillInfo> skillList;

  private:
    // The last request that the room server has taken for one gate.
    struct LastRequest {
        int syncVersion = 0; // an entry arrives again with each later one, until the client has the acknowledgement
        float stepTime = -1;
    };

    void Predict(SkillInfo cast);
    void Admit(const SkillInfo& cast, Game::TeamMember& girl);
    void Execute(SkillInfo cast, Game::TeamMember& girl);
    static void OnTeamBattleCastSkillSuccess(const RoomPlayer& player);

    std::map<int, LastRequest> lastCasts; // by girl
    LastRequest lastMove;
};

// Whom a player watches after her squad has fallen.
class LocalStatusLookOther : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::Look;

    void Update(std::uint8_t who) { Change(whoId, who); }

    void Reconnect() { Update(0); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { whoId = 0; }

    std::uint8_t whoId = 0; // a room index; 0 for nobody
};

// A vote to skip the cut-scene of a level state.
class LocalStatusSkipCG : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::SkipCG;

    void Update(int state);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { stateIdx = 0; }

    int stateIdx = 0;
    std::uint8_t playerIdx = 0; // the server goes by the record's owner instead

  private:
    std::vector<int> votedStates; // on the room server
};

// Where the client has its squad's centre.
class LocalStatusMovePos : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::MovePos;

    void Update(Engine::Vec3 value);
    // On the server, steers the squad towards the reported position.
    void Exec();

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { pos = {}; }

    Engine::Vec3 pos;
    Engine::Vec3 ClientDir; // from the report before
    float time = 0;         // real time of the last report
    bool HasClientInPut = false;
};

class LocalStatusSendEmotion : public LocalRecord {
  public:
    static constexpr auto Slot = LocalStatusType::SendEmotion;

    void Update(int value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { data = 0; }

    std::int16_t data = 0;
};

class LocalStatus : public StatusEntity {
  public:
    explicit LocalStatus(std::weak_ptr<RoomPlayer> owner);

    std::uint16_t GetOwnerIndex() const override;

    LocalStatusMoveDir& LocalMoveDir() const { return Get<LocalStatusMoveDir>(); }

    LocalStatusAttackDir& LocalAttackDir() const { return Get<LocalStatusAttackDir>(); }

    LocalStatusAutoController& LocalAutoController() const { return Get<LocalStatusAutoController>(); }

    LocalStatusAutoSkill& LocalAutoSkill() const { return Get<LocalStatusAutoSkill>(); }

    LocalStatusStillAutoAttackAim& LocalStillAutoAttackAim() const { return Get<LocalStatusStillAutoAttackAim>(); }

    LocalStatusBaseInfo& LocalBaseInfo() const { return Get<LocalStatusBaseInfo>(); }

    LocalStatusCastSkill& LocalCastSkill() const { return Get<LocalStatusCastSkill>(); }

    LocalStatusLookOther& LocalLookOther() const { return Get<LocalStatusLookOther>(); }

    LocalStatusSkipCG& localStatusSkipCG() const { return Get<LocalStatusSkipCG>(); }

    LocalStatusMovePos& LocalMovePos() const { return Get<LocalStatusMovePos>(); }

    LocalStatusSendEmotion& localStatusSendEmotion() const { return Get<LocalStatusSendEmotion>(); }

    std::weak_ptr<RoomPlayer> player;

    DESCRIBE(LocalStatus, (StatusEntity))
};
} // namespace Online
