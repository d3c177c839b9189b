/*
 * Owns the loaded pattern rows, the list of started patterns and the pool they come from. Creat
 * starts a pattern and needs Init first; Update frees the ended ones and steps the rest. Stopping
 * a pattern only marks it, so it can be done during a cast. In online fights, GetStromByIdx
 * matches the server's index to a local pattern. BulletStormShowCom plays one pattern for the
 * local team's leader and can repeat it.
 */
#include "game/combat/patterns/BulletStormMgr.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/patterns/BulletStorm.h"
#include "game/config/records/Skills.h"
#include "game/config/tables/TableReaders.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"

using Engine::Ref;
using Online::FightConfig;

REGISTER(BulletStormMgr, BulletStormShowCom)

namespace {
using StormPtr = std::shared_ptr<BulletStorm>;

struct Row {
    // Shared with the patterns started from it, so they keep their row even after the table is
    // dropped.
    std::shared_ptr<const BulletStormCfg> cfg;
    std::vector<BulletStormEvent> AllEvents;
};

std::optional<std::unordered_map<int, Row>> allCgfs; // nothing until it is loaded
std::vector<StormPtr> allStorms;                     // in the order of their starts; ended ones go in the next update
Online::ObjectPool<BulletStorm> stormPool;

bool IsSynchronised(const Ref<SchoolBaseController>& launcher, int bulletSkill) {
    return FightConfig::IsOnline() && launcher && launcher->DamageCom() &&
           FightConfig::IsSyncSkill(launcher, bulletSkill) && !FightConfig::IsDontSyncSkills(bulletSkill);
}

// Returns the newest running pattern that passes the test, or null.
StormPtr FindNewest(auto test) {
    const auto found = std::find_if(allStorms.rbegin(), allStorms.rend(),
                                    [&](const StormPtr& storm) { return storm->IsRunning() && test(*storm); });
    return found == allStorms.rend() ? nullptr : *found;
}
} // namespace

void BulletStormMgr::Init() {
    Clear();
    allCgfs.emplace();

    for (const auto& [id, cfg] : Game::FileBuletStormMgrReader::LoadFile()) {
        // Caught for each row, so that one with unreadable arguments is left out and the others
        // still load.
        try {
            cfg->ReadAddArgs();
            (*allCgfs)[id] = {cfg, BulletStormEvent::CreatAllEvents(std::exchange(cfg->EventCfg, {}))};
        } catch (const Engine::Error& error) {
            Game::Logger::Error("Skill/BulletStorm.txt, pattern {0}: AddArgs can't be read: {1}", id, error.what());
        }
    }
}

void BulletStormMgr::FInit() {
    Clear();
    allCgfs.reset();
}

bool BulletStormMgr::isInit() { return allCgfs.has_value(); }

StormPtr BulletStormMgr::Creat(const Ref<SchoolBaseController>& launcher, int nId, int nLevel,
                               const Ref<Engine::SceneObject>& bindTarget, std::optional<Engine::Vec3> pos,
                               bool bSync) {
    // Callers must expect null, both before Init and for an unknown id.
    if (!allCgfs || !allCgfs->contains(nId)) return nullptr;

    const Row& row = allCgfs->at(nId);
    const StormPtr storm = stormPool.Alloc();
    storm->OnStart(launcher, row.cfg, row.AllEvents, nLevel, bindTarget, pos);
    // Comes after OnStart, because skillId reads the row that it sets. Indexes count up per
    // launcher; a pattern that is not synchronised keeps -1.
    if (bSync && IsSynchronised(launcher, storm->skillId()))
        storm->syncIndex = launcher->DamageCom()->BulletStormVersion++;

    allStorms.push_back(storm);
    return storm;
}

void BulletStormMgr::Update() {
    // Done before the walk, when none of the patterns is being stepped by it.
    std::erase_if(allStorms, [](const StormPtr& storm) {
        if (!storm->isNeedDel()) return false;
        stormPool.Free(storm);
        return true;
    });

    // A pattern's casts may start further patterns, which are updated in the same walk.
    for (std::size_t i = 0; i < allStorms.size(); ++i) {
        // A copy, not a reference: a cast may add to allStorms, which can move its elements, or
        // clear it, and the pattern must outlast its own Update.
        const StormPtr storm = allStorms[i];
        Engine::Log::Guard("bullet pattern", [&] { storm->Update(); });
    }
}

void BulletStormMgr::Remove(const StormPtr& bs) {
    if (bs) bs->Stop();
}

void BulletStormMgr::RemoveBySkillId(int skillId) {
    for (const StormPtr& storm : allStorms) {
        // Stop leaves the list as it is, so the walk stays valid; the next Update removes the
        // pattern.
        if (storm->skillId() == skillId) storm->Stop();
    }
}

void BulletStormMgr::Clear() {
    for (const StormPtr& storm : allStorms) storm->Stop(); // a script may still hold one
    allStorms.clear();
    stormPool.Destroy();
}

int BulletStormMgr::RunningCount() {
    // Ended patterns stay listed until the next Update, so the size of the list would be too high.
    return static_cast<int>(std::ranges::count_if(allStorms, &BulletStorm::IsRunning));
}

int BulletStormMgr::GetSkillStromIdx(const StormPtr& bs) {
    return FightConfig::IsOnline() && bs && bs->IsRunning() ? bs->syncIndex : -1;
}

StormPtr BulletStormMgr::GetStromByIdx(int index, Game::DamageCompent& dmg, int skillid) {
    // The largest int is refused because index + 1 below would overflow.
    if (index < 0 || index == std::numeric_limits<int>::max() || !FightConfig::IsOnline()) return nullptr;

    const auto isOfCast = [&](const BulletStorm& storm) {
        // Each launcher counts for itself, so an index means something only together with its
        // launcher and skill.
        return storm.syncIndex >= 0 && storm.Launcher() == dmg.Controller && storm.skillId() == skillid;
    };
    StormPtr storm = FindNewest([&](const BulletStorm& one) { return isOfCast(one) && one.syncIndex == index; });

    // A peer that has missed a start counts behind the server. Its newest pattern that no record has named yet is the
    // one that the server means, and takes the server's index over.
    if (!storm && index >= dmg.BulletStormVersion) {
        storm = FindNewest([&](const BulletStorm& one) { return isOfCast(one) && !one.isIndexConfirmed; });
        // If the server names 5 while the newest unnamed pattern has 3, that one becomes 5 and the
        // count 6. If there is none, the count becomes 5, so that the next start here gets the
        // index the server used.
        dmg.BulletStormVersion = storm ? index + 1 : index;
    }
    if (!storm) return nullptr;

    storm->syncIndex = index;
    // Keeps a later index from taking this pattern over.
    storm->isIndexConfirmed = true;
    return storm;
}

void BulletStormShowCom::Enabled() {
    // Cleared first, so that PhysicsStep does nothing if no pattern can be started below.
    bs.reset();
    const auto team = Game::Fight::GetLocalTeam();
    if (!team || !team->leader) return;

    const auto& leader = team->leader->playerController;
    const StormPtr storm = BulletStormMgr::Creat(leader, Id, /*nLevel=*/1, nullptr, std::nullopt, /*bSync=*/true);
    if (!storm) return;

    // Expires with this run, so a later run of the same pooled object is not mistaken for it.
    bs = storm->ThisRun();
    Object()->SetPosition(storm->position);
    Object()->SetRotation(storm->moveRotation);
}

void BulletStormShowCom::PhysicsStep() {
    // Empty means that nothing was started; a reference that has expired means that the pattern
    // has ended, which is when AutoRepeat starts it again.
    if (!bs) return;

    const StormPtr storm = bs->lock();
    if (storm && !storm->isNeedDel())
        lifeTime = storm->lifeTime;
    else if (AutoRepeat)
        Enabled();
}

void BulletStormShowCom::Disabled() {
    // After the pattern's end, lock gives null, which Remove ignores.
    if (bs) BulletStormMgr::Remove(bs->lock());
}
