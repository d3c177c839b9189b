/*
 * Keeps the units of a fight in a map by id, for lookups, and in a list by order of registration,
 * for whatever walks all units; the two must change together. Add and AddByServer pick an id and
 * go through List, while Remove and Clear undo it. A listed unit's Index is never 0. The area
 * queries work through Collect, which drops the dead and ignored and hands the shape test a ground
 * offset and a radius.
 */
#include "game/combat/damage/DamageCompentList.h"
#include "engine/io/Log.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/UnitParts.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"

namespace Game {
namespace {
using Engine::Vec2;
using Online::FightConfig;

Vec2 OnGround(Engine::Vec3 point) { return {point.x, point.z}; }

// Fills `found` with the living units for which `isInside(offset from the centre, radius)` holds.
void Collect(DamageComs& found, const DamageComs& units, Engine::Vec3 center, bool withIgnored, auto isInside) {
    found.clear();
    for (const auto& unit : units) {
        if (unit->IsDead() || (!withIgnored && DamageCompentList::IsIgnore(*unit))) continue;
        if (isInside(OnGround(unit->CurrPostion() - center), unit->CollideRadius())) found.push_back(unit);
    }
}

Engine::Ref<SchoolAIController> MonsterOfBatch(const DamageCompent& unit, std::string_view batchId) {
    const auto monster = unit.IsDead() ? nullptr : unit.Controller.As<SchoolAIController>();
    return monster && (batchId.empty() || monster->BatchId == batchId) ? monster : nullptr;
}

void AddMembers(DamageComs& units, const TeamFighting& squad, auto isWanted) {
    for (const auto& member : squad.members) {
        const auto girl = member && member->playerController ? member->playerController->DamageCom() : nullptr;
        if (girl && isWanted(*girl)) units.push_back(girl);
    }
}
} // namespace

DamageCompentList& DamageCompentList::Instance() {
    // Never destroyed: units that the engine destroys at exit still take themselves out.
    static auto* const list = new DamageCompentList;
    return *list;
}

void DamageCompentList::Clear() {
    ComDic.clear();
    // Both containers are empty before the first OnRemove runs, so a Remove called from inside it
    // finds no entry and returns.
    const DamageComs dropped = std::exchange(ComList, {});
    for (const Unit& unit : dropped) unit->OnRemove();

    index = 0;
    serverIndex = LastLocalId;
}

void DamageCompentList::Add(const Unit& newCom) {
    // The counter moves even if List then refuses the unit. Local ids end at LastLocalId and
    // server ids start right above, so the two counters can't meet.
    if (index < LastLocalId)
        List(newCom, ++index);
    else
        Logger::Error("a level can't have more than {0} local units", LastLocalId);
}

void DamageCompentList::AddByServer(const Unit& newCom, std::uint16_t index) {
    if (FightConfig::IsOnlineClient())
        List(newCom, index);
    else if (serverIndex < std::numeric_limits<std::uint16_t>::max())
        List(newCom, ++serverIndex);
    else
        Logger::Error("the level has used up its unit ids");
}

void DamageCompentList::List(const Unit& unit, std::uint16_t id) {
    if (!unit) return;
    // The last test catches a unit that is already listed under another id. A stale id left by
    // Clear passes, since the map then holds nothing or another unit there.
    if (id == 0 || ComDic.contains(id) || FindByIndex(unit->Index) == unit) {
        Logger::Error("unit id {0} is refused: it is taken, or the unit has one", id);
        return;
    }

    unit->Index = id;
    ComDic.emplace(id, unit);
    ComList.push_back(unit);
    unit->OnAdd();
}

void DamageCompentList::Remove(const Unit& delCom) {
    // A unit from before Clear still has its old id, which may be another unit's by now.
    const Unit unit = delCom;
    if (!unit || FindByIndex(unit->Index) != unit) return;

    // With the map entry gone first, a nested Remove of the same unit from OnRemove returns at the
    // check above. The id stays on the unit until the room is told, then 0 marks it as unlisted.
    ComDic.erase(unit->Index);
    unit->OnRemove();
    std::erase(ComList, unit);
    if (FightConfig::IsServer() && Fight::Ins->room) Fight::Ins->room->OnRemoveNpc(*unit);
    unit->Index = 0;
}

DamageCompentList::Unit DamageCompentList::FindByIndex(std::uint16_t index) const {
    const auto found = ComDic.find(index);
    return found == ComDic.end() ? nullptr : found->second;
}

DamageCompentList::Unit DamageCompentList::FindByMonsterId(int monsterId) const {
    // Girls and vehicles number their templates by themselves.
    const auto found = std::ranges::find_if(
        ComList, [&](const Unit& unit) { return unit->IsMonster() && unit->MonsterTemplateId() == monsterId; });
    return found == ComList.end() ? nullptr : *found;
}

DamageCompentList::Unit DamageCompentList::FindNearestTarget(const DamageCompent& self, Vec3 position, int,
                                                             emCharacterRelation rel) const {
    Unit nearest;
    float least = std::numeric_limits<float>::max();
    for (const Unit& unit : ComList) {
        if (self.GetRelation(unit.get()) != rel) continue;

        // Height counts here, unlike in the Overlap queries. On a tie the unit registered first
        // stays.
        const float squaredDistance = (unit->CurrPostion() - position).SquaredLength();
        if (squaredDistance >= least) continue;

        least = squaredDistance;
        nearest = unit;
    }
    return nearest;
}

void DamageCompentList::GetControllerByBatchID(std::vector<Engine::Ref<SchoolAIController>>& Coms,
                                               std::string_view batchID) const {
    Coms.clear();
    for (const Unit& unit : ComList)
        if (const auto monster = MonsterOfBatch(*unit, batchID)) Coms.push_back(monster);
}

int DamageCompentList::GetControllerCountByBatchID(std::string_view batchID) const {
    const auto isOfBatch = [&](const Unit& unit) { return MonsterOfBatch(*unit, batchID) != nullptr; };
    return static_cast<int>(std::ranges::count_if(ComList, isOfBatch));
}

void DamageCompentList::OverlapCamp(std::vector<Engine::Ref<SchoolBaseController>>& Coms, ECharacterCamp camp) const {
    Coms.clear();
    for (const Unit& unit : ComList)
        if (unit->CharacterCamp == camp && unit->IsAlive()) Coms.push_back(unit->Controller);
}

void DamageCompentList::OverlapSphere(DamageComs& Coms, Vec3 Center, float Range, bool FindAll) const {
    Collect(Coms, ComList, Center, FindAll, [&](Vec2 offset, float radius) {
        // A negative reach would turn positive when squared: with Range -5 and radius 1 it is -4,
        // and units up to 4 away would match.
        const float reach = Range + radius;
        return reach >= 0 && offset.SquaredLength() <= reach * reach;
    });
}

void DamageCompentList::OverlapAnnular(DamageComs& Coms, Vec3 Center, float Range, float nThick) const {
    Collect(Coms, ComList, Center, /*withIgnored=*/false, [&](Vec2 offset, float radius) {
        const float outer = Range + radius + nThick / 2;
        // With Range 10, radius 1 and nThick 2 a unit may be 8 to 12 away. For a small Range the
        // limit would fall below 0, and its square would cut out units near the centre.
        const float inner = std::max(Range - radius - nThick / 2, 0.0f);
        return offset.SquaredLength() >= inner * inner && offset.SquaredLength() <= outer * outer;
    });
}

void DamageCompentList::OverlapSector(DamageComs& Coms, Vec3 Center, Vec3 Forward, float Range, float Angle) const {
    const auto isInOpening = [&](Vec2 offset) { return Engine::Angle(OnGround(Forward), offset) < Angle / 2; };

    // This settles distance, death and IsIgnore, so only direction is left to test: an Angle of 90
    // admits offsets less than 45 degrees from Forward.
    OverlapSphere(Coms, Center, Range);
    std::erase_if(Coms, [&](const Unit& unit) {
        const Vec2 offset = OnGround(unit->CurrPostion() - Center);
        const Vec2 toEdge{unit->CollideRadius(), 0};
        return !isInOpening(offset) && !isInOpening(offset + toEdge) && !isInOpening(offset - toEdge);
    });
}

void DamageCompentList::OverlapRect(DamageComs& Coms, Vec3 Center, Vec3 Forward3, float Length, float Wide,
                                    int IgnoreIndex) const {
    const Vec2 forward = OnGround(Forward3).Normalized();
    // A quarter turn of forward, so that two dot products split an offset. For forward (0, 1),
    // offset (2, 5) is 5 along and 2 across; Length 6, Wide 2 and radius 1 allow 7 and 2, so the
    // unit is in.
    const Vec2 across{forward.y, -forward.x};
    // A Forward3 that points straight up or down leaves no ground direction; both dot products
    // would then be 0 and units at any distance would pass.
    const bool hasDirection = forward != Vec2{};

    Collect(Coms, ComList, Center, /*withIgnored=*/false, [&](Vec2 offset, float radius) {
        const float along = Dot(offset, forward);
        return hasDirection && along >= -radius && along <= Length + radius &&
               std::abs(Dot(offset, across)) <= Wide / 2 + radius;
    });
    // Listed units never have id 0, so the default IgnoreIndex drops nobody.
    std::erase_if(Coms, [&](const Unit& unit) { return unit->Index == IgnoreIndex; });
}

bool DamageCompentList::IsIgnore(const DamageCompent& target) {
    return target.CharacterCamp == ECharacterCamp::ECP_Enemy && DamageConfig::Instance &&
           std::ranges::count(DamageConfig::Instance->IgnoreMonsterID, target.MonsterTemplateId()) > 0;
}

void DamageCompentList::OnFixedUpdate() {
    // A step may remove any unit, so the pass walks a copy: nobody is skipped or stepped twice.
    ScratchComs units;
    *units = Instance().ComList;

    for (auto unit = units->rbegin(); unit != units->rend(); ++unit) {
        const Engine::Ref<SchoolBaseController> controller = (*unit)->Controller;
        // Remove zeroes the id, so a unit taken out earlier in this pass is passed over although
        // the copy still holds it. Units added meanwhile wait for the next pass.
        if ((*unit)->Index == 0 || !controller) continue;

        Engine::Log::Guard("the step of a unit", [&] {
            if (controller->Object()->IsSwitchedOn())
                controller->OnFixedUpdate();
            else
                (*unit)->StepAtRest();
        });
    }
}

void DamageCompentList::SkillAddTeamTarget(int SkillId, DamageComs& player, DamageCompent& Launcher, bool isRemove) {
    using enum emCharacterRelation;
    player.clear();
    const std::vector<bool>& flags = DamageConfig::Instance->GetSkillRelation(SkillId);
    if (flags.empty()) return;

    const auto has = [&](emCharacterRelation flag) -> bool { return flags[static_cast<std::size_t>(flag)]; };
    const auto squad = Launcher.team.lock();
    if (!squad || !(has(TeamAll) || has(TeamFriend) || has(TeamRandomFriend))) {
        // Without a squad or a squad flag the launcher alone gets the buff; on removal the list
        // stays empty.
        if (!isRemove) player.push_back(Launcher.shared_from_this());
        return;
    }

    // Removal takes the whole squad, the dead and the launcher included, since the draw below
    // isn't recorded and a girl may have died after she got the buff. When adding, the launcher
    // counts only with TeamAll. For launcher A with living B and C, TeamRandomFriend alone
    // collects B and C, then drops B.
    AddMembers(player, *squad, [&](const DamageCompent& girl) {
        return isRemove || (girl.IsAlive() && (has(TeamAll) || &girl != &Launcher));
    });

    // The draw always yields 0, but peers count on it moving the cursor.
    if (!isRemove && !has(TeamAll) && !has(TeamFriend) && player.size() >= 2)
        player.erase(player.begin() + Launcher.random.Range(0, 1));
}
} // namespace Game
