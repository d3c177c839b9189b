/*
 * Declares the records of one player's published state and PlayerStatus, the entity that holds
 * them. Each record class names its place with Slot, and the accessors of PlayerStatus fetch it by
 * type. Records with a single value hand it to Change, while those with several fields set them
 * together and raise the version once, so a reader sees a consistent set. Cast results and
 * cool-downs hold many entries, each with a version of its own.
 */
#pragma once
#include "core/SimpleDictionary.h"
#include "engine/math/Vec.h"
#include "online/status/Status.h"
#include <deque>

// What the room server decides about one player and every client shows.
namespace Online {
// A forward declaration is enough for the reference that playerStatusRegion returns.
class PlayerStatusRegion;
class RoomPlayer;

// The order gives each kind its number, so a name put in the middle shifts all later ones. Max
// must stay last, since PlayerStatus passes it to its base as the bound.
DEFINE_ENUM(PlayerStatusType, std::uint8_t, None, Shield, Online, ClientVersion, AutoController, StillAutoAttackAim,
            CastSkill, Look, Region, Jump, Chicken, CD, Exp, Emotion, Max)
DEFINE_ENUM(OnlineState, std::uint8_t, Loading, Offline, Online)

class PlayerStatusShield : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Shield;

    void Update(float shield, int capacity);
    void Reset() override;

    // A float measured against the whole number in max; Update reports a change in either.
    float current = 0;
    int max = 0;
};

class PlayerStatusOnline : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Online;

    void Update(OnlineState value) { Change(state, value); }

    void Reset() override { state = OnlineState::Loading; }

    // A player counts as Loading until the first Update, and again after a Reset.
    OnlineState state = OnlineState::Loading;
};

// The newest version of the player's input that the server has applied.
class PlayerStatusClientVersion : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::ClientVersion;

    void UpdateNew(std::uint32_t value) { Change(version, value); }

    void Reset() override { version = 0; }

    std::uint32_t version = 0;
};

// On the server, LocalStatusAutoController::Exec copies the player's switch into this record.
class PlayerStatusAutoController : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::AutoController;

    void Update(bool value) { Change(open, value); }

    void Reset() override { open = false; }

    bool open = false;
};

// Set by LocalStatusStillAutoAttackAim::Exec, which offline runs directly from that record's
// Update.
class PlayerStatusStillAutoAttackAim : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::StillAutoAttackAim;

    void Update(bool value) { Change(open, value); }

    void Reset() override { open = false; }

    bool open = false;
};

// How the casts of the last seconds went on the server.
class PlayerStatusCastSkillResult : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::CastSkill;

    struct SkillResult {
        // The record's version when the entry was added, so later entries have higher ones.
        std::uint32_t Version = 0;
        // For a cast sent by a client this is already in world x and z, as is moveDir.
        Engine::Vec2 dir;
        int skillId = 0;
        int level = 0;
        float range = 0;
        Engine::Vec2 moveDir;
        int girlIdx = 0;
        // A refused cast is listed as well, with false here.
        bool IsSuccess = false;
        bool IsAuto = false; // the server started the cast itself
        float EndTime = 0;   // battle time at which it expires
    };

    void Update(int skillId, int level, Engine::Vec2 dir, float range, Engine::Vec2 moveDir, int girlIdx, bool bSuccess,
                bool IsAuto);

    void Reset() override { Results.clear(); }

    // Oldest first: Update appends at the back and removes expired entries from the front. Nothing
    // expires between two updates, so compare EndTime with the battle time when reading.
    std::deque<SkillResult> Results;
};

// Whom the player watches; in a team fight, a counter of forced reloads instead.
class PlayerStatusLook : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Look;

    void Update(std::uint8_t value) { Change(whoId, value); }

    void Reset() override { whoId = 0; }

    std::uint8_t whoId = 0;
};

// The squad has stepped on a jump pad.
class PlayerStatusECJump : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Jump;

    // Raises the version on every call, even if the values repeat, so two equal jumps in a row are
    // both reported.
    void Update(bool isJump, Engine::Vec3 endPos, float jumpTime, float gravity, int jumpId);
    void Reset() override;

    bool IsJump = false;
    Engine::Vec3 JumpEndPos;
    float AllJumpTime = 0;
    float Gravity = 0;
    int JumpId = 0;
};

// The squad's cool-downs. They also reopen the client's cast gates.
class PlayerStatusCD : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::CD;

    struct CDInfo {
        std::uint32_t Version = 0;
        float skillCD = 0; // seconds left
        int currUseCount = 0;
        int girlIdx = 0;
        int syncVersion = 0;
    };

    void Update(int skillId, float skillCd, int girlIdx, int syncVersion, int currUseCount);

    // The key is the skill alone, so a later report for the same skill replaces the earlier one,
    // its girlIdx included.
    SimpleDictionary<int, CDInfo> DicInfo; // by skill id
};

// Growth in a team fight.
class PlayerStatusExp : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Exp;

    // The largest value of the byte, which leaves 0 to 254 for real weapon indices.
    static constexpr std::uint8_t NoWeapon = 255;

    void Update(std::uint8_t newLevel, std::uint16_t newExp);
    // Raises the version by itself, so a weapon change needs no new level or experience.
    void SetWeaponIdx(std::uint8_t index);
    void Reset() override;

    std::uint8_t level = 0;
    std::uint16_t exp = 0;
    std::uint8_t weaponIdx = NoWeapon;
};

class PlayerStatusEmotion : public Status {
  public:
    static constexpr auto Slot = PlayerStatusType::Emotion;

    // Does not compare with the last emotion, so sending the same one twice counts as two changes.
    void Update(std::int16_t emotion);
    void Reset() override;

    std::int16_t id = 0;
    float sendTime = 0; // the level's used time
};

// Holds the published records of one player. The accessors are const yet return mutable
// references, so code with a const PlayerStatus can still update a record. They find a record by
// its type, so a new record class must also be added to CreateRecords in the constructor.
class PlayerStatus : public StatusEntity {
  public:
    explicit PlayerStatus(std::weak_ptr<RoomPlayer> owner);

    // Gives 0 once the player has been destroyed.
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

    PlayerStatusCD& PlayerCD() const { return Get<PlayerStatusCD>(); }

    PlayerStatusExp& PlayerExp() const { return Get<PlayerStatusExp>(); }

    PlayerStatusEmotion& PlayerServerEmotion() const { return Get<PlayerStatusEmotion>(); }

    // Weak, so the status does not keep its player alive; lock it and test the result before use.
    std::weak_ptr<RoomPlayer> player;

    DESCRIBE(PlayerStatus, (StatusEntity))
};
} // namespace Online
