/*
 * Fills the records that publish one player's state. The PlayerStatus constructor creates them,
 * and their Update methods store the new values and raise the record's version. Cast results and
 * cool-downs also stamp that version on the single entry, so a record with many entries shows
 * which of them are new. The Reset methods put values back without raising a version.
 */
#include "online/status/PlayerStatus.h"
#include "engine/reflect/Register.h"
#include "fight/level/GameMode.h"
#include "online/bigmap/PlayerStatusRegion.h"
#include "online/room/RoomPlayer.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

REGISTER(PlayerStatus)

PlayerStatus::PlayerStatus(std::weak_ptr<RoomPlayer> owner)
    : StatusEntity(PlayerStatusType::Max), player(std::move(owner)) {
    CreateRecords<PlayerStatusShield, PlayerStatusOnline, PlayerStatusClientVersion, PlayerStatusAutoController,
                  PlayerStatusStillAutoAttackAim, PlayerStatusCastSkillResult, PlayerStatusLook, PlayerStatusRegion,
                  PlayerStatusECJump, PlayerStatusCD, PlayerStatusExp, PlayerStatusEmotion>();
}

std::uint16_t PlayerStatus::GetOwnerIndex() const {
    const auto owner = player.lock();
    return owner ? owner->index : 0;
}

// Defined here rather than in the class, because the header only forward-declares
// PlayerStatusRegion.
PlayerStatusRegion& PlayerStatus::playerStatusRegion() const { return Get<PlayerStatusRegion>(); }

void PlayerStatusShield::Update(float shield, int capacity) {
    // Unless one of the two values differs, the version stays as it is and no change is reported.
    if (current == shield && max == capacity) return;
    current = shield;
    max = capacity;
    UpdateVersion();
}

void PlayerStatusShield::Reset() {
    current = 0;
    max = 0;
}

// Expired results are dropped from the front only. That is enough because all entries get the same
// lifetime, so the oldest expires first as long as the battle time does not run backwards.
void PlayerStatusCastSkillResult::Update(int skillId, int level, Vec2 dir, float range, Vec2 moveDir, int girlIdx,
                                         bool bSuccess, bool IsAuto) {
    while (!Results.empty() && Results.front().EndTime < GameMode::GameTime) Results.pop_front();

    // The version rises before the entry is built, because the entry copies it.
    UpdateVersion();
    Results.push_back({.Version = Version,
                       .dir = dir,
                       .skillId = skillId,
                       .level = level,
                       .range = range,
                       .moveDir = moveDir,
                       .girlIdx = girlIdx,
                       .IsSuccess = bSuccess,
                       .IsAuto = IsAuto,
                       .EndTime = GameMode::GameTime + EventLifeSeconds});
}

void PlayerStatusECJump::Update(bool isJump, Vec3 endPos, float jumpTime, float gravity, int jumpId) {
    IsJump = isJump;
    JumpEndPos = endPos;
    AllJumpTime = jumpTime;
    Gravity = gravity;
    JumpId = jumpId;
    UpdateVersion();
}

void PlayerStatusECJump::Reset() {
    IsJump = false;
    JumpEndPos = {};
}

void PlayerStatusCD::Update(int skillId, float skillCd, int girlIdx, int syncVersion, int currUseCount) {
    UpdateVersion();
    // There is one entry per skill, so a new report overwrites the earlier one together with its
    // version.
    DicInfo.GetOrAdd(skillId) = {.Version = Version,
                                 .skillCD = skillCd,
                                 .currUseCount = currUseCount,
                                 .girlIdx = girlIdx,
                                 .syncVersion = syncVersion};
}

void PlayerStatusExp::Update(std::uint8_t newLevel, std::uint16_t newExp) {
    level = newLevel;
    exp = newExp;
    UpdateVersion();
}

void PlayerStatusExp::SetWeaponIdx(std::uint8_t index) {
    weaponIdx = index;
    UpdateVersion();
}

void PlayerStatusExp::Reset() {
    level = 0;
    exp = 0;
}

void PlayerStatusEmotion::Update(std::int16_t emotion) {
    id = emotion;
    // Without a running game mode there is no clock to read, and the time is 0.
    sendTime = GameMode::instance ? GameMode::instance->GameUsedTime() : 0;
    UpdateVersion();
}

void PlayerStatusEmotion::Reset() {
    id = 0;
    sendTime = 0;
}
} // namespace Online
