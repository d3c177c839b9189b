// Who is whose friend, and whom a unit finds around itself.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
namespace {
using Online::FightConfig;
using enum emCharacterRelation;

// The camps boiled down to sides. Players and Monsters fight each other, AgainstAll is hostile
// even to its own kind, and Neutral has no enemies.
enum class Side { Neutral, Players, Monsters, AgainstAll };

// A camp that is not listed counts as Neutral, so a new one stays out of every fight until it gets
// a case here.
Side SideOf(ECharacterCamp camp) {
    switch (camp) {
    case ECharacterCamp::ECP_Player:
    case ECharacterCamp::ECP_Pet:
    case ECharacterCamp::ECP_Hostage:
        return Side::Players;
    case ECharacterCamp::ECP_Enemy:
        return Side::Monsters;
    case ECharacterCamp::ECP_Destructible:
    case ECharacterCamp::ECP_ChaosEvil:
        return Side::AgainstAll;
    default:
        return Side::Neutral;
    }
}

// Under isEC two squads are rivals as soon as they are different objects. Otherwise the TeamId
// decides, so two squads with the same id are allies. A unit without a squad is nobody's rival.
bool AreRivalGirls(const DamageCompent& one, const DamageCompent& other) {
    if (!FightConfig::GirlsFightGirls()) return false;

    const auto squad = one.team.lock();
    const auto otherSquad = other.team.lock();
    if (!squad || !otherSquad) return false;
    return FightConfig::isEC() ? squad != otherSquad : squad->TeamId != otherSquad->TeamId;
}

bool AreSquadMates(const DamageCompent& one, const DamageCompent& other) {
    const auto squad = one.team.lock();
    // The first test matters: two units without a squad would otherwise compare null with null and
    // pass for mates.
    return squad && squad == other.team.lock();
}

// Where a battle royale is decided, only the leaders of the squads in the searcher's sync range are found.
void FindSquadLeaders(DamageComs& coms, const Online::RoomPlayer* searcher, Engine::Vec3 center, float range) {
    coms.clear();
    for (const auto& player : Fight::Players()) {
        // Without a searcher every squad counts. The searcher is let through by identity, so it
        // need not be listed in its own sync range.
        const bool isInRange =
            !searcher || searcher == player.get() || searcher->PlayersInSyncRange.ContainsKey(player->index);
        const TeamFighting* squad = player->team.get();
        if (!isInRange || !squad || squad->AliveGirlCount < 1 || !squad->center || !squad->leader) continue;
        // The distance is taken to the squad's centre although its leader is what gets returned. A
        // squad at exactly `range` is left out.
        if (Distance(squad->center->Object()->Position(), center) >= range) continue;

        if (const auto& girl = squad->leader->playerController; girl && girl->HasDamageCom())
            coms.push_back(girl->DamageCom());
    }
}

void KeepRelation(DamageComs& coms, const DamageCompent& unit, DamageCompent::Relation relation) {
    // Without a relation the list stays as it is.
    if (relation) std::erase_if(coms, [&](const auto& other) { return unit.GetRelation(other.get()) != *relation; });
}
} // namespace

emCharacterRelation DamageCompent::GetRelation(const DamageCompent* Target) const {
    if (!Target || !Target->Controller) return Amount;
    // An Index of 0 identifies nobody, so two units that both have 0 are not taken for the same
    // one.
    if (Target == this || (Index != 0 && Target->Index == Index)) return Self;

    const Side own = SideOf(CharacterCamp);
    const Side other = SideOf(Target->CharacterCamp);
    // Neutral is settled before enmity, so an AgainstAll unit and a neutral one leave each other
    // alone, while two AgainstAll units reach the next line and are enemies.
    if (own == Side::Neutral || other == Side::Neutral) return Neutrally;
    if (own != other || own == Side::AgainstAll) return Enemy;
    return AreRivalGirls(*this, *Target) ? Enemy : Friend;
}

bool DamageCompent::CheckRelation(int SkillId, const DamageCompent* Target) const {
    if (!Target) return true;

    const std::vector<bool>& flags = DamageConfig::Instance->GetSkillRelation(SkillId);
    const auto allows = [&](emCharacterRelation relation) {
        const auto index = static_cast<std::size_t>(relation);
        // The flags may be fewer than the relations; one beyond their end is not allowed.
        return index < flags.size() && flags[index];
    };

    const emCharacterRelation relation = GetRelation(Target);
    if (allows(relation)) return true;
    // The team flags only widen what counts as a friend. With Team alone set, a friend of the same
    // squad passes, a friend from another squad fails, and so does the caster itself, which needs
    // the Self flag.
    if (relation != Friend) return false;
    return std::ranges::any_of(std::array{Team, TeamAll, TeamFriend, TeamRandomFriend}, allows) &&
           AreSquadMates(*this, *Target);
}

void DamageCompent::FindPawnBySphere(DamageComs& coms, Vec3 Center, float Range, Relation relation) const {
    if (FightConfig::isEC() && !FightConfig::IsOnlineClient())
        FindSquadLeaders(coms, roomPlayer.lock().get(), Center, Range);
    else
        DamageCompentList::Instance().OverlapSphere(coms, Center, Range);
    KeepRelation(coms, *this, relation);
}

void DamageCompent::FindPawnBySphere(DamageComs& coms, Vec3 Center, float Range, int SkillID) const {
    // The search runs without a relation because the skill's flags may allow several at once; they
    // sort the result afterwards.
    FindPawnBySphere(coms, Center, Range);
    std::erase_if(coms, [&](const auto& other) { return !CheckRelation(SkillID, other.get()); });
}

void DamageCompent::FindPawnByRect(DamageComs& coms, Vec3 Center, Vec3 Forward3, float Length, float Wide,
                                   Relation relation) const {
    // Unlike the sphere, the rectangle asks the list of units in every mode and is not narrowed to
    // squad leaders.
    DamageCompentList::Instance().OverlapRect(coms, Center, Forward3, Length, Wide);
    KeepRelation(coms, *this, relation);
}
} // namespace Game
