#pragma once
#include "engine/math/Vec.h"
#include "game/online/status/Status.h"

// What the room server decides about one player and every client shows.
namespace Online {
class PlayerStatusLoadout;
class PlayerStatusRegion;
class RoomPlayer;

DEFINE_ENUM(PlayerStatusType, std::uint8_t, None, Shield, Online, ClientVersion, AutoController, StillAutoAttackAim,
            CastSkill, Look, Region, Jump, Chicken, CD, Exp, Emotion, Max)
DEFINE_ENUM(OnlineState, std::uint8_t, Loading, Offline, Online)

// A record of a PlayerStatus. The room server writes it, and a client's Read applies it to the player's squad.
class PlayerRecord : public Status {
  protected:
    // Throws if she has left the room.
    RoomPlayer& Player() const;
};

class PlayerStatusShield : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Shield;

    void Update(float shield, int capacity);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    float current = 0;
    int max = 0;
};

class PlayerStatusOnline : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Online;

    void Update(OnlineState value) { Change(state, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { state = OnlineState::Loading; }

    OnlineState state = OnlineState::Loading;
};

// The newest version of the player's input that the server has applied.
class PlayerStatusClientVersion : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::ClientVersion;

    void UpdateNew(std::uint32_t value) { Change(version, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { version = 0; }

    std::uint32_t version = 0;
};

class PlayerStatusAutoController : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::AutoController;

    void Update(bool value) { Change(open, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { open = false; }

    bool open = false;
};

class PlayerStatusStillAutoAttackAim : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::StillAutoAttackAim;

    void Update(bool value) { Change(open, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { open = false; }

    bool open = false;
};

// How the casts of the last seconds went on the server.
class PlayerStatusCastSkillResult : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::CastSkill;

    struct SkillResult {
        std::uint32_t Version = 0;
        Engine::Vec2 dir;
        int skillId = 0;
        int level = 0;
        float range = 0;
        Engine::Vec2 moveDir;
        int girlIdx = 0;
        bool IsSuccess = false;
        bool IsAuto = false; // the server started the cast itself
        float EndTime = 0;   // battle time at which it expires

        bool operator==(const SkillResult&) const = default;
    };

    void Update(int skillId, int level, Engine::Vec2 dir, float range, Engine::Vec2 moveDir, int girlIdx, bool bSuccess,
                bool IsAuto);

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::vector<SkillResult> Results; // oldest first; on a client, those of the last body

  private:
    void Apply(const SkillResult& result) const;
    void CastSkill(const SkillResult& result) const;
    void CancelCast(const SkillResult& result) const;

    float lastReadTime = 0; // battle time
};

// Whom the player watches; in a team fight, a counter of forced reloads instead.
class PlayerStatusLook : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Look;

    void Update(std::uint8_t value) { Change(whoId, value); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { whoId = 0; }

    std::uint8_t whoId = 0;
};

// The squad has stepped on a jump pad.
class PlayerStatusECJump : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Jump;

    void Update(bool isJump, Engine::Vec3 endPos, float jumpTime, float gravity, int jumpId);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    bool IsJump = false;
    Engine::Vec3 JumpEndPos;
    float AllJumpTime = 0;
    float Gravity = 0;
    int JumpId = 0;
};

// The squad's cool-downs. They also reopen the client's cast gates.
class PlayerStatusCD : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::CD;

    struct CDInfo {
        std::uint32_t Version = 0;
        int skillId = 0;
        float skillCD = 0; // seconds left
        int currUseCount = 0;
        int girlIdx = 0;
        int syncVersion = 0;
    };

    void Update(int skillId, float skillCd, int girlIdx, int syncVersion, int currUseCount);

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;

    std::vector<CDInfo> DicInfo; // one for each skill of each girl

  private:
    void SetCdInfo(const CDInfo& info) const;
};

// Growth in a team fight.
class PlayerStatusExp : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Exp;

    static constexpr std::uint8_t NoWeapon = 255;

    void Update(std::uint8_t newLevel, std::uint16_t newExp);
    void SetWeaponIdx(std::uint8_t index);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::uint8_t level = 0;
    std::uint16_t exp = 0;
    std::uint8_t weaponIdx = NoWeapon;
};

class PlayerStatusEmotion : public PlayerRecord {
  public:
    static constexpr auto Slot = PlayerStatusType::Emotion;

    void Update(std::int16_t emotion);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::int16_t id = 0;
    float sendTime = 0; // the level's used time
};

class PlayerStatus : public StatusEntity {
  public:
    explicit PlayerStatus(std::weak_ptr<RoomPlayer> owner);

    std::uint16_t GetOwnerIndex() const override;

    PlayerStatusShield& PlayerServerShield() const { return Get<PlayerStatusShield>(); }

    PlayerStatusOnline& PlayerServerOnline() const { return Get<PlayerStatusOnline>(); }

    PlayerStatusClientVersion& PlayerClientVersion() const { return Get<PlayerStatusClientVersion>(); }

    PlayerStatusAutoController& PlayerAutoController() const { return Get<PlayerStatusAutoController>(); }

    PlayerStatusStillAutoAttackAim& PlayerStillAutoAttackAim() const { return Get<PlayerStatusStillAutoAttackAim>(); }

    PlayerStatusCastSkillResult& PlayerServerCastSkillResult() const { return Get<PlayerStatusCastSkillResult>(); }

    PlayerStatusLook& PlayerLook() const { return Get<PlayerStatusLook>(); }

    PlayerStatusRegion& playerStatusRegion() const;

    PlayerStatusECJump& PlayerJump() const { return Get<PlayerStatusECJump>(); }

    PlayerStatusLoadout& PlayerLoadout() const;

    PlayerStatusCD& PlayerCD() const { return Get<PlayerStatusCD>(); }

    PlayerStatusExp& PlayerExp() const { return Get<PlayerStatusExp>(); }

    PlayerStatusEmotion& PlayerServerEmotion() const { return Get<PlayerStatusEmotion>(); }

    std::weak_ptr<RoomPlayer> player;

    DESCRIBE(PlayerStatus, (StatusEntity))
};
} // namespace Online
