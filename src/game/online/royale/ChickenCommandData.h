#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>

namespace Online {
class MemReader;
class MemWrite;

DEFINE_ENUM(ChickenCommandType, int, None, PickItem, EnterWeapon, ExitWeapon, ReplaceWeapon, WeaponShot, ChangeWeapon,
            CastChickenSkill, KilledCount, RoomBeKilled, PlayerDie)

// The body of a battle-royale command. Each class writes its fields in the order of their declaration.
struct ChickenCommandData {
    // Returns an empty body of the type's class, or null if it has none.
    static std::unique_ptr<ChickenCommandData> Create(ChickenCommandType type);

    virtual ~ChickenCommandData() = default;

    virtual void Write(MemWrite& writer) const = 0;
    virtual void Read(MemReader& reader) = 0;

    // Throws if the body is of another class.
    template <class T>
    const T& As() const {
        return dynamic_cast<const T&>(*this);
    }
};

// A command about one player.
struct ChickenPlayerCommandData : ChickenCommandData {
    int playerIndex = 0;

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// PickItem
struct ChickenItemCommandData : ChickenPlayerCommandData {
    int itemID = 0; // of the loot pool

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// EnterWeapon, ExitWeapon, ReplaceWeapon
struct ChickenReplaceWeaponCommandData : ChickenPlayerCommandData {
    Engine::Vec3 weaponPos; // of the weapon on the ground
    int weaponGUID = 0;
    int weaponItemID = 0;
    int weaponMainItemID = 0; // the weapon in hand

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// WeaponShot
struct ChickenWeaponShotCommandData : ChickenPlayerCommandData {
    int bulletNumber = 0; // left after the shot

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// ChangeWeapon
struct ChickenChangeWeaponCommandData : ChickenPlayerCommandData {};

// CastChickenSkill
struct ChickenCastSkillCommandData : ChickenPlayerCommandData {
    int skillIndex = 0; // the slot that is used up

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// KilledCount
struct ChickenSelfKilledCountData : ChickenPlayerCommandData {
    int killedCount = 0;

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// RoomBeKilled
struct ChickenRoomKilledCommandData : ChickenCommandData {
    int survivalPeopleNum = 0;
    std::string killer;
    std::string bekilled;

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};

// PlayerDie: a player's result, be it a death or the win.
struct ChickenRecordCommandData : ChickenPlayerCommandData {
    int dieType = 0; // an emGameEndType
    int rank = 0;
    int killedPeopleNum = 0;
    int damageNum = 0;
    int totalScore = 0;
    int title = 0;

    void Write(MemWrite& writer) const override;
    void Read(MemReader& reader) override;
};
} // namespace Online
