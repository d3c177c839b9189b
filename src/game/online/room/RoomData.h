#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

namespace Game {
class CharacterCard;
class PlayerFightingData;
} // namespace Game

namespace pvpproto {
struct CardGroup;
struct NotifyConnectToPvp;
struct PlayerInfo;
struct PlayerList;
struct VantroApplyConnectToPvp;
} // namespace pvpproto

namespace Online {
// The players of the next online fight with their loadouts, as the manager has sent them, followed by the robots that
// fill the room. Every peer makes the same room from it.
class RoomData {
  public:
    using Gdpl = std::array<std::uint32_t, 4>;       // an item's template
    using SkillWords = std::array<std::uint32_t, 4>; // each is a skill's id times 1024, plus its level

    struct DeputyData {
        Gdpl card{};
        std::uint32_t level = 0;
        std::uint32_t breakLevel = 0;
        SkillWords skillInfo{};
    };

    // All zero for an empty slot. The three lists are equally long.
    struct RuneData {
        Gdpl rune{};
        std::uint32_t level = 0;
        std::uint32_t breakLevel = 0;
        std::vector<int> skills;
        std::vector<int> skilllevels;
        std::vector<int> skillTypes;
    };

    struct WeaponPart {
        int Attack = 0;
        int CritRate = 0;
        int AttSpeed = 0;
        int Break = 0;
        std::vector<int> AffixType;
        std::vector<int> AffixLevel;
    };

    // One girl.
    struct TeamMember {
        // The group must have a main card; whatever else it lacks stays zero.
        static TeamMember Init(const pvpproto::CardGroup& group);

        Gdpl mainCard{};
        Gdpl weapon{}; // genre 0 stands for the default weapon of her card
        std::vector<DeputyData> deputylst;
        std::array<RuneData, 4> runelst;
        std::vector<WeaponPart> partLst;
        std::optional<std::array<std::uint32_t, 3>> suit; // body, hair, cloak
        std::uint32_t mainCardLevel = 1;
        std::uint32_t mainbreakLevel = 0;
        std::uint32_t mainCardSyncRate = 0;
        std::uint32_t mainCardRefitNum = 0;
        std::uint32_t weaponLevel = 1;
        std::uint32_t weaponbreakLevel = 0;
        SkillWords skillInfo{};
    };

    struct PlayerData {
        int GetHeadFrame() const;
        // Returns the girl who is shown for the player.
        int GetGirl() const;

        std::vector<TeamMember> members;
        std::uint8_t index = 0; // from 1
        bool isRobot = false;
        int teamId = 0;                             // 1 or 2 in a team fight
        std::shared_ptr<pvpproto::PlayerInfo> info; // never null
    };

    using Players = std::vector<std::shared_ptr<PlayerData>>;

    static inline Players players;

    // Take players and seed from the manager's message: to a client, and to the room server. FightConfig must know the
    // room's type by then.
    static void Init(const pvpproto::NotifyConnectToPvp& message);
    static void Init(const pvpproto::VantroApplyConnectToPvp& message);
    // Makes the roster of a room without a manager: one human and five robots.
    static void Init();

    // Fills a battle royale with robots. In a team fight it assigns the sides, and adds robots for a lone player.
    static void ECAddBot();
    // Leaves every player one girl, with the loadout that all start a team fight with.
    static void ResetTeamFightData();
    // Replaces the list's content by the players of a side.
    static void GetPlayersByTeam(Players& list, int teamId);

    // Makes the items, numbers and skills of a player's girls (RoomDataFighting.cpp). A girl whose card doesn't exist
    // is left out.
    static std::vector<std::shared_ptr<Game::PlayerFightingData>> CreateFightingData(const PlayerData& entry);
    // Sets the levels of the card's skills that the words name, and all others to 1.
    static void InitCardSkillInfo(Game::CharacterCard& card, const SkillWords& skillInfo);

  private:
    static void Init(const pvpproto::PlayerList* list);
};
} // namespace Online
