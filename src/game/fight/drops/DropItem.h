#pragma once
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// The last two exist only in records that DropOthers makes.
DEFINE_ENUM(DropType, int, Item, Coin, Energy, HP, Buff, CD, Shield, OtherItem, specialThiefItem)

// DropItem/DropEffect.txt by id: how a piece of loot looks and behaves.
struct DropEffect {
    int id = 0;
    float lifeTime = 10;      // seconds
    float warningTime = 4;    // it blinks from then on; with 0 it is collected instead of expiring
    float pickupDistance = 2; // metres
    std::string prefab = "Particle/Environment/e_box_dl.prefab";
    std::string pickupSound = "Item/daoju/daoju_pickup_ammo.wav";
    std::string pickupEffect;

    static void LoadAll();
    // Returns the table's record, which all its users share, or null.
    static std::shared_ptr<DropEffect> Find(int id);

    DESCRIBE(DropEffect, (), id, lifeTime, warningTime, pickupDistance, prefab, pickupSound, pickupEffect, LoadAll,
             Find)
};

// DropItem/DropItem.txt by id, or a record that DropOthers made: what a piece of loot gives.
struct DropItem {
    static constexpr int CoinTemplate[] = {15, 1, 1, 1};

    struct Attachment {
        float percent = 0;     // Energy, HP, Shield: a share of the maximum
        int buffer = 0;        // Buff: a skill
        float cdTime = 0;      // CD: seconds
        std::vector<int> gdpl; // items and coins: the item's template
        int count = 0;
        int way = 0; // where the reward comes from; only passed on
        bool drop = false;
        bool pick = false;

        bool IsCoin() const;

        DESCRIBE(Attachment, (), percent, buffer, cdTime, gdpl, count, way, drop, pick)
    };

    int id = 0;
    std::uint32_t Rarity = 0;
    DropType type = DropType::Item;
    int effId = 0;
    Attachment attachment;
    int actwait = 0;     // 1: not picked while a girl of the squad cannot act
    int monsteritem = 0; // other than 0: only monsters pick it

    std::shared_ptr<DropEffect> effect() const { return DropEffect::Find(effId); }

    static void LoadAll();
    // Logs an error and returns null when there is no such row.
    static std::shared_ptr<DropItem> Find(int id);

    DESCRIBE_CLASS(DropItem, ()) {
        MEMBERS(DropItem, id, Rarity, type, effId, attachment, actwait, monsteritem, LoadAll, Find)
        d.Property("effect", &DropItem::effect);
    }
};
} // namespace Game
