#pragma once
#include "engine/Object.h"
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

class SchoolPlayerController;

namespace Online {
class RoomPlayer;

// What a room player gains during a team fight: a weapon at level 2, and a skill at each level after it. She chooses
// each from a few offers that the room server draws. The magazine of a team fight is kept here, too.
class GrowUpData : public std::enable_shared_from_this<GrowUpData> {
  public:
    static constexpr int Limit = 3; // offers that a player sees
    static constexpr int WeaponLevel = 2;
    static constexpr int NotChosen = -1;

    // What a client waits for: the offers, the player's choice, the server's confirmation.
    DEFINE_NESTED_ENUM(EState, int, None, ApplyData, WaitChoose, WaitSync, Complete)

    // The offers of one level.
    struct Data {
        void DoRandom();
        // Returns the offers that the player gets to see.
        std::span<const int> Shown() const;

        std::vector<int> lstRandom; // weapon indexes, or skill id << 16 | skill level
        int value = NotChosen;
        EState state = EState::None;

        DESCRIBE(Data, (), lstRandom, value, state, DoRandom)
    };

    // Makes the kind that this process needs.
    static std::shared_ptr<GrowUpData> Create(std::weak_ptr<RoomPlayer> owner);

    explicit GrowUpData(std::weak_ptr<RoomPlayer> owner);
    virtual ~GrowUpData() = default;

    virtual void OnLevelUp(int level) {}

    virtual void OnReviveComplete() {}

    std::shared_ptr<Data> GetData(int level) const { return datas.Get(level); }

    // Puts the weapon of weaponIndex into the leader's hands.
    void SwitchWeapon();
    // Describe an offer: a weapon until one is chosen, and a skill afterwards.
    std::string GetSkillName(int info) const;
    std::string GetSkillIconPath(int info) const;

    // Pays for one shot on the room server. Returns false from the shot that empties the magazine until it is
    // refilled, and sees that the leader reloads.
    bool ServerWeaponShot();
    // Refills the magazine.
    void OnChangeBulletEnd();
    // End a reload that the leader's death has cut off; the second also refills.
    void OnReviveEndClient();
    void OnReviveEnd();

    std::weak_ptr<RoomPlayer> player;
    Engine::OrderedMap<int, std::shared_ptr<Data>> datas; // by level
    int weaponIndex = NotChosen;
    int curAmmo;
    int curAmmoPer; // for one shot

    // On the room server.
    int curLevel = 0;                           // the highest level whose offers are prepared
    int maxLevel = 0;                           // the highest level reached
    std::vector<std::string> lstSelectedSkills; // their ids, for the result log

    DESCRIBE_CLASS(GrowUpData, ());

  protected:
    // Throws if a script has kept the growth longer than its player.
    std::shared_ptr<RoomPlayer> Owner() const;
    // Returns null if the squad has no leader.
    Engine::Ref<SchoolPlayerController> Leader() const;
    Data& GetOrAddData(int level);
};

// Asks the room server for the offers and reports the choices, both until it is answered.
class GrowUpClient : public GrowUpData {
  public:
    using GrowUpData::GrowUpData;

    void OnLevelUp(int level) override;
    // Sends the requests that are open.
    void CheckState();
    // Takes the offers of a level, with the value chosen there or NotChosen.
    void OnReceiveData(std::uint8_t level, int value, std::vector<int> offers);
    // Takes the player's choice. A weapon is in her hands at once.
    void OnClientSelect(std::uint8_t level, int value);
    void OnWaitSyncEnd(std::uint8_t level);
    // Asks for the level's offers again, unless it is settled.
    void OnSelectRefused(std::uint8_t level);
    // Takes the weapon that she has on the room server.
    void OnSelectWeaponByServer(std::uint8_t index);
    // Returns offer `i` of a level, or 0.
    int GetSkillInfo(int level, int i) const;

    DESCRIBE(GrowUpClient, (GrowUpData), CheckState, OnReceiveData, OnClientSelect, OnWaitSyncEnd,
             OnSelectWeaponByServer, GetSkillInfo)

  private:
    std::uint32_t updaterTimer = 0;
};

// Draws the offers and applies the choices. It chooses for robots itself.
class GrowUpServer : public GrowUpData {
  public:
    using GrowUpData::GrowUpData;

    void OnLevelUp(int level) override;
    // Prepares the skill offers of a level.
    void InitLevelData(int level);
    // These refuse a second choice, and one that the player was not offered. A refused skill gives id and level 0.
    bool OnSelectWeapon(int index); // returns false for a choice that isn't hers, or that she has made
    void OnServerSelect(std::uint8_t level, int value, int& skillId, int& skillLevel);

    DESCRIBE(GrowUpServer, (GrowUpData), InitLevelData, OnSelectWeapon, OnServerSelect)

  private:
    bool MayChoose(int level, int value) const;
    void OfferWeapons();
    void GiveRandomWeapon();
    void GiveWeapon(int index);
    void PrepareReachedLevels();
    void RemoveChosenUnique(Data& offers) const;

    std::vector<int> globalSkill; // offers that are carried over to later levels
    std::vector<int> uniqueSkill; // unique offers that she has chosen
    Engine::OrderedSet<int> allUniqueSkill;
};
} // namespace Online
