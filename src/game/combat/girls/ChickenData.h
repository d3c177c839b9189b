#pragma once
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameEndType.h"

namespace Game {
class GirlSkill;
}

// How a girl's battle royale has gone.
struct SchoolPlayerController::ChickenRecordData {
    std::string startTime;
    int rank = 0; // 1 is the winner
    int killedPeopleNum = 0;
    int damageNum = 0;
    int totalScore = 0;
    int title = 0;
    Game::emGameEndType endType{};

    // Returns true if that changes the count. A result stays as it is.
    bool UpdateKills(int kills) {
        return endType == Game::emGameEndType::GET_Fighting && std::exchange(killedPeopleNum, kills) != kills;
    }

    void SetData(int newRank, int kills, int damage, int score, int titleId, Game::emGameEndType end) {
        *this = {startTime, newRank, kills, damage, score, titleId, end};
    }

    DESCRIBE(ChickenRecordData, (), startTime, rank, killedPeopleNum, damageNum, totalScore, title, endType)
};

// What she has picked up in it. Ids are those of the loot pool.
struct SchoolPlayerController::PlayerChickenItemData {
    static constexpr std::size_t MaxWeapons = 3; // with the default one
    static constexpr int NoSkill = -1;

    std::vector<int> listWeaponsPick; // the default weapon first
    std::vector<std::shared_ptr<Game::WeaponItem>> listWeaponItems;
    int weaponDefault = 0;
    int weaponIndexNow = 0;
    float lastChangeTime = -1; // when a client last asked to switch, in game time
    std::array<int, 2> listSkillsPick{NoSkill, NoSkill};
    std::array<std::shared_ptr<Game::GirlSkill>, 2> listGirlSkills;
    int bulletNumber = 0; // shared by all picked weapons
    int bulletNumberMax = 0;
    int dropItemBulletRecover = 0;
};

// The weapon on the ground that she could swap in; all zero if there is none.
struct SchoolPlayerController::PlayerChickenReplaceWeaponData {
    Engine::Vec3 weaponPos;
    int weaponGUID = 0;
    int weaponItemID = 0;
    int weaponMainItemID = 0; // the one that she held when she came near

    void SaveData(Engine::Vec3 position, int guid, int itemId, int mainItemId) {
        *this = {position, guid, itemId, mainItemId};
    }

    void Clear() { *this = {}; }

    bool operator==(const PlayerChickenReplaceWeaponData&) const = default;
};
