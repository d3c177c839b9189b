#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "game/online/room/StageMgr.h"
#include "game/online/team/Pickups.h"
#include "game/online/team/TeamFightConfig.h"

// The stages of a team fight. They run on every peer; the room server decides, and clients follow its records.
namespace Online {
// The squads wait at their places, while the room server counts ten seconds down.
class BattleTeamReadyStage : public BaseStage, public std::enable_shared_from_this<BattleTeamReadyStage> {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Spawns each squad at the next child of "Group1" or "Group2" below `bronPlace`.
    static void SpawnPlayer(const ObjectRef& bronPlace);
    // Spawns each squad beside her team's revive point of the first capture point.
    static void OccupySpawnPlayer(const ObjectRef& bronPlace);
    // Returns the children in order; none for a null parent.
    static std::vector<ObjectRef> GetChilds(const ObjectRef& parent);

    void JoinPlayer(RoomPlayer& player) override;
    void OnFightStart() override;

    bool ShowTimeWarning() const override { return false; }

    DESCRIBE(BattleTeamReadyStage, (BaseStage), SpawnPlayer, OccupySpawnPlayer, GetChilds)

  private:
    void OnCountdownOver();
};

// The fight itself. Each second the room server gives experience, and drops the items and skills that are due.
class BattleTeamFightingStage : public BaseStage, public std::enable_shared_from_this<BattleTeamFightingStage> {
  public:
    using Drops = Engine::OrderedMap<std::uint8_t, std::uint8_t>; // by place

    // Returns the running fight's stage if it is this one, and else null.
    static std::shared_ptr<BattleTeamFightingStage> Current();

    void OnEnter() override;
    void OnQuit() override;
    void JoinPlayer(RoomPlayer& player) override;

    // On the room server. Replaces the skills on the map by those of a row of the random skills, once for each row.
    void TryDropSkill(std::uint16_t key);
    // Gives her the skill at a place, unless it is gone.
    void C2S_OnPickSkill(RoomPlayer& player, std::uint8_t place);
    // The same for a pick that her client reports, if she is near enough.
    void OnPickSkillRequest(RoomPlayer& player, std::uint8_t place);

    // On a client: show what the room server has lying on the map.
    void OnReceiveDropItemData(const Drops& items);
    void OnReceiveDropSkillData(std::uint16_t key, const Drops& skills);

    int second = 0; // counted on the room server

    DESCRIBE(BattleTeamFightingStage, (BaseStage), second, TryDropSkill, C2S_OnPickSkill)

  private:
    void OnSecond();

    void TryDropItem(int dueSecond);
    void SpawnItem(std::uint8_t place, int type);
    void OnPickItem(std::uint8_t place, SchoolPlayerController& girl);
    void C2S_OnPickItem(RoomPlayer& player, std::uint8_t place);

    void TryDropSkillByTime(int dueSecond);
    void OnSpawnSkillObject(std::uint8_t place, const TeamFightConfig::RandomSkill::SkillData& skill);
    void OnPickSkill(std::uint8_t place, SchoolPlayerController& girl);

    PickupPlaces itemPlaces;
    PickupPlaces skillPlaces;
    std::vector<std::shared_ptr<TeamFightConfig::DropItemData>> tempDropItems;
    Engine::OrderedSet<int> lstRefreshSkills; // the rows that have dropped
    std::uint32_t secondTimer = 0;
};

// No fight gets here: it ends with its level.
class BattleTeamEndStage : public BaseStage {
    DESCRIBE(BattleTeamEndStage, (BaseStage))
};
} // namespace Online
