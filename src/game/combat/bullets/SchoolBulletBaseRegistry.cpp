/*
 * Keeps the live bullets in one registry, chooses the component for a kind of movement and answers
 * searches by key, launcher or area. AddToBulletList gives a bullet a fresh key and stores it in
 * bulletIndex, which RemoveFromBulletList needs to find the entry again. Keys rise and are not
 * reused, so an old key can't lead to a later shot of the same object. OverlapSector and
 * OverlapRect fill the same vector, so a result holds until the next area search.
 */
#include "engine/scene/Scene.h"
#include "game/combat/bullets/BulletMath.h"
#include "game/combat/bullets/FlyingBullets.h"
#include "game/combat/bullets/PlacedBullets.h"
#include "game/combat/bullets/SchoolHookBullet.h"
#include "game/combat/bullets/SchoolRayBullet.h"
#include "game/combat/bullets/SchoolRaycastBullet.h"
#include "game/combat/bullets/SchoolStandBullet.h"

using BulletMath::Horizontal;
using Engine::Vec3;

namespace Game {
namespace {
using BulletRef = SchoolBulletBase::BulletRef;

constexpr float SectorMarginMetres = 0.5f;

// The live bullets, in the order of their keys. A removed one leaves a gap until gaps are the majority, so that a shot
// neither allocates nor shifts the list.
class Registry {
  public:
    int Add(const BulletRef& bullet) {
        // Appending rising keys keeps the entries sorted, which the binary search in FindEntry
        // depends on.
        entries.push_back({++lastKey, bullet});
        return lastKey;
    }

    void Remove(int key) {
        Entry* entry = FindEntry(key);
        // An entry emptied earlier must not be counted as a gap twice, or Count would come out too
        // low.
        if (!entry || entry->bullet.Id() == 0) return;

        entry->bullet = nullptr;
        // Of four entries, two may be gaps; the third removal makes 6 > 4 and shrinks the list to
        // one entry. Erasing keeps the order of the rest.
        if (++gaps * 2 <= entries.size()) return;
        std::erase_if(entries, [](const Entry& one) { return !one.bullet; });
        gaps = 0;
    }

    BulletRef Find(int key) {
        const Entry* entry = FindEntry(key);
        return entry ? entry->bullet : nullptr;
    }

    // Replaces the list's content with the bullets that pass the test.
    void Collect(std::vector<BulletRef>& found, auto test) const {
        found.clear();
        for (const Entry& entry : entries) {
            if (entry.bullet && test(*entry.bullet)) found.push_back(entry.bullet);
        }
    }

    int Count() const { return static_cast<int>(entries.size() - gaps); }

  private:
    struct Entry {
        int key;
        BulletRef bullet;
    };

    // The pointer is good until the list next grows or shrinks.
    Entry* FindEntry(int key) {
        const auto found = std::ranges::lower_bound(entries, key, {}, &Entry::key);
        return found != entries.end() && found->key == key ? &*found : nullptr;
    }

    std::vector<Entry> entries;
    std::size_t gaps = 0;
    // Raised before use, so the first key handed out is 2.
    int lastKey = 1;
};

Registry dicBullet;
std::vector<BulletRef> findBullets;

// Fills a list of its own instead of findBullets, so an area search made while a caller walks
// through it can't change it.
std::vector<BulletRef> BulletsOf(const SchoolBulletBase::UnitRef& launcher, int skillId) {
    std::vector<BulletRef> found;
    dicBullet.Collect(found, [&](const auto& one) { return one.Launcher == launcher && one.SkillID == skillId; });
    return found;
}

// Gives each class a plain function of the same signature, so that the table below can hold them
// all.
template <class Kind>
BulletRef Add(Engine::SceneObject& object) {
    return object.Add<Kind>();
}

constexpr std::pair<emBulletMoveType, BulletRef (*)(Engine::SceneObject&)> Kinds[] = {
    {emBulletMoveType::Stand, &Add<SchoolStandBullet>},
    {emBulletMoveType::Line, &Add<SchoolLineBullet>},
    {emBulletMoveType::FixedLanding, &Add<SchoolFixedLandingBullet>},
    {emBulletMoveType::Climb, &Add<SchoolClimbBullet>},
    {emBulletMoveType::Hook, &Add<SchoolHookBullet>},
    {emBulletMoveType::Ray, &Add<SchoolRayBullet>},
    {emBulletMoveType::EnergyShield, &Add<SchoolEnergyShieldBullet>},
    {emBulletMoveType::Taunt, &Add<SchoolTauntBullet>},
    {emBulletMoveType::Custom, &Add<SchoolCustomBullet>},
    {emBulletMoveType::FixedArrow, &Add<SchoolFixedArrowBullet>},
    {emBulletMoveType::Jump, &Add<SchoolJumpBullet>},
    {emBulletMoveType::Dragon, &Add<SchoolDragonBullet>},
    {emBulletMoveType::FixedTime, &Add<SchoolFixedTimeBullet>},
    {emBulletMoveType::TriggerStand, &Add<SchoolTriggerStandBullet>},
    {emBulletMoveType::Raycast, &Add<SchoolRaycastBullet>},
    {emBulletMoveType::FixedSpeed, &Add<SchoolFixedSpeedBullet>},
};
} // namespace

BulletRef SchoolBulletBase::GetOrAdd(Engine::SceneObject& object, emBulletMoveType moveType) {
    if (const auto bullet = object.Get<SchoolBulletBase>()) {
        // A bullet with no noted kind is accepted for any movement.
        if (bullet->addedFor.value_or(moveType) == moveType) return bullet;
        // Removed at once, because its successor is added to the same object a few lines below.
        Engine::Scene::DestroyNow(bullet); // skills of several kinds share the prefab
    }

    const auto kind = std::ranges::find(Kinds, moveType, [](const auto& entry) { return entry.first; });
    // A movement without a row in the table gets the base class itself.
    const BulletRef added = kind == std::end(Kinds) ? object.Add<SchoolBulletBase>() : kind->second(object);
    added->addedFor = moveType;
    return added;
}

bool SchoolBulletBase::AddToBulletList(const BulletRef& bullet) {
    if (!bullet) return false;

    // A bullet that is still listed gives up its old key first; otherwise it would be found under
    // two keys and counted twice.
    RemoveFromBulletList(bullet);
    bullet->bulletIndex = dicBullet.Add(bullet);
    return true;
}

void SchoolBulletBase::RemoveFromBulletList(const BulletRef& bullet) {
    if (bullet) dicBullet.Remove(bullet->bulletIndex);
}

int SchoolBulletBase::BulletCount() { return dicBullet.Count(); }

BulletRef SchoolBulletBase::FindInBulletList(int paramIndex) {
    const BulletRef bullet = dicBullet.Find(paramIndex);
    // A bullet marked as destroyed may still be listed, but is not handed out.
    return bullet && !bullet->bIsDstroy ? bullet : nullptr;
}

BulletRef SchoolBulletBase::FindBullet(const UnitRef& bController, int skillId) {
    const auto bullets = BulletsOf(bController, skillId);
    // The list follows the keys, so this is the one registered first.
    return bullets.empty() ? nullptr : bullets.front();
}

bool SchoolBulletBase::RequestRemoveBullet(const UnitRef& bController, int skillId) {
    // By key, since a destroy skill may end one of the others and give its object to a new shot.
    std::vector<int> keys;
    for (const BulletRef& bullet : BulletsOf(bController, skillId)) keys.push_back(bullet->bulletIndex);

    for (const int key : keys) {
        // A key whose bullet has left the list in the meantime finds nothing and is passed over.
        if (const BulletRef bullet = dicBullet.Find(key)) bullet->_Destroy();
    }
    // Tells whether there were bullets to remove when the call began.
    return !keys.empty();
}

const std::vector<BulletRef>& SchoolBulletBase::OverlapSector(Vec3 Center, Vec3 Forward, float Range, float Angle) {
    // The opening is split evenly: an angle of 90 reaches 45 degrees to either side.
    const auto isInOpening = [&](Vec3 offset) { return Engine::Angle(Horizontal(Forward), offset) < Angle / 2; };

    dicBullet.Collect(findBullets, [&](const SchoolBulletBase& bullet) {
        // Height is dropped, so a bullet far above the centre still counts.
        const Vec3 offset = Horizontal(bullet.Object()->Position() - Center);
        if (bullet.bIsDstroy || offset.Length() > Range + SectorMarginMetres) return false;

        const Vec3 margin = Vec3::Right * SectorMarginMetres;
        // Trying the offset half a metre to either side lets in bullets that just miss the edge:
        // at x 3.4, z 3 the angle is about 49 degrees, but at x 2.9 it is 44, inside an opening of
        // 90. A full circle needs no test of direction.
        return Angle >= 360 || isInOpening(offset) || isInOpening(offset + margin) || isInOpening(offset - margin);
    });
    return findBullets;
}

const std::vector<BulletRef>& SchoolBulletBase::OverlapRect(Vec3 Center, Vec3 Forward3, float Length, float Wide) {
    // Both axes are horizontal and of length 1, so the dot products below are metres and height
    // has no influence.
    const Vec3 forward = Horizontal(Forward3).Normalized();
    const Vec3 right = Cross(Vec3::Up, forward);

    dicBullet.Collect(findBullets, [&](const SchoolBulletBase& bullet) {
        const Vec3 offset = bullet.Object()->Position() - Center;
        const float ahead = Dot(offset, forward);
        // The centre is the middle of the near edge: the area runs forward by the whole length,
        // but only half the width to each side.
        return ahead >= 0 && ahead <= Length && std::abs(Dot(offset, right)) <= Wide / 2;
    });
    return findBullets;
}
} // namespace Game
