#pragma once
#include "game/combat/damage/DamageTypes.h"
#include <string_view>
#include <unordered_map>

class SchoolAIController;

namespace Game {
// Every unit of the running fight, by the 16-bit id under which all peers know it.
//
// The Overlap… queries work on the ground plane, widen their shape by each unit's radius, and leave out the dead and
// the ignored (IsIgnore). Whatever fills a list empties it first.
class DamageCompentList {
  public:
    using Vec3 = Engine::Vec3;
    using Unit = std::shared_ptr<DamageCompent>;

    static DamageCompentList& Instance();

    // Drops all units without telling them or the room, and starts the ids afresh.
    void Clear();
    // Lists the unit under the next local id, from 1. Both log an error and refuse when no id is left, or it is taken.
    void Add(const Unit& newCom);
    // Lists the unit under the next server id, from 10001; an online client uses `index` instead.
    void AddByServer(const Unit& newCom, std::uint16_t index);
    void Remove(const Unit& delCom);

    // Each returns null if there is no such unit.
    Unit FindByIndex(std::uint16_t index) const;
    Unit FindByMonsterId(int monsterId) const;
    Unit FindNearestTarget(const DamageCompent& self, Vec3 position, int skillId, emCharacterRelation rel) const;

    // The living monsters of a spawn batch; all of them for an empty id.
    void GetControllerByBatchID(std::vector<Engine::Ref<SchoolAIController>>& Coms, std::string_view batchID) const;
    int GetControllerCountByBatchID(std::string_view batchID) const;
    // The living units of a camp, ignored ones included.
    void OverlapCamp(std::vector<Engine::Ref<SchoolBaseController>>& Coms, ECharacterCamp camp) const;

    // `FindAll` keeps ignored units.
    void OverlapSphere(DamageComs& Coms, Vec3 Center, float Range, bool FindAll = false) const;
    // A band of width `nThick` along the circle.
    void OverlapAnnular(DamageComs& Coms, Vec3 Center, float Range, float nThick) const;
    // `Angle` is the whole opening in degrees.
    void OverlapSector(DamageComs& Coms, Vec3 Center, Vec3 Forward, float Range, float Angle) const;
    // `Center` is the middle of the near edge.
    void OverlapRect(DamageComs& Coms, Vec3 Center, Vec3 Forward3, float Length, float Wide, int IgnoreIndex = 0) const;

    // Returns true for enemies that the combat constants hide from area queries.
    static bool IsIgnore(const DamageCompent& target);
    // Steps every active unit, the newest first.
    static void OnFixedUpdate();
    // Fills `player` with the units that get, or lose, the launcher's squad-wide buff.
    static void SkillAddTeamTarget(int SkillId, DamageComs& player, DamageCompent& Launcher, bool isRemove);

    DamageComs ComList; // in the order of registration; read only

  private:
    static constexpr std::uint16_t LastLocalId = 10000;

    void List(const Unit& unit, std::uint16_t id);

    std::unordered_map<std::uint16_t, Unit> ComDic;
    std::uint16_t index = 0;
    std::uint16_t serverIndex = LastLocalId;
};
} // namespace Game
