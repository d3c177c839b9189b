/*
 * Decides when a unit's automatic skills of one trigger kind fire, and casts them. DoCast walks
 * the items and asks IsDue about casts left, cool-down, source skill, chance and special
 * conditions; on a server it then calls Record, and Cast does the rest. Cast starts the cool-down,
 * casts the skill and spends one of the item's casts. Items are held by shared pointers because a
 * cast can change the list that is being walked.
 */
#include "game/combat/casts/AutoCast.h"
#include "core/events/Timer.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/AutoSkill.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/units/DamageStatus.h"

namespace Game {
namespace {
using Item = AutoCast::KAUTOCASTITEM;

std::shared_ptr<AutoSkill> SkillOf(const Item& item) {
    return DamageConfig::Instance->GetAutoSkill(item.AutoSkillId, item.AutoSkillLevel);
}

// Searches the lists of all trigger kinds and takes the first match.
std::shared_ptr<Item> FindItem(const DamageCompent& unit, int autoSkillId) {
    for (const auto& [kind, casts] : unit.GetAutoCastList())
        if (auto item = casts->Find(autoSkillId)) return item;
    return nullptr;
}
} // namespace

void Item::EnterCD(DamageCompent& launcher, bool isGlobal) {
    const float readyTime = GameMode::GameTime + launcher.GetAutoSKillCD(AutoSkillId, AutoSkillLevel);
    NextCastTime = readyTime;

    const auto squad = isGlobal ? launcher.team.lock() : nullptr;
    if (!squad) return;

    for (const auto& member : squad->members) {
        const DamageCompent* girl = member ? SchoolBaseController::GetDamageCom(member->playerController) : nullptr;
        const auto item = girl && girl->IsAlive() ? FindItem(*girl, AutoSkillId) : nullptr;
        if (!item) continue;

        // The others get the launcher's ready time, not one worked out from their own cool-downs,
        // so the skill comes back for the whole squad at once.
        item->NextCastTime = readyTime;
        AfterEnterGlobalCD(*item);
    }
}

std::shared_ptr<Item> AutoCast::Find(int nAutoId) const {
    const auto found = std::ranges::find(lstSkills, nAutoId, &Item::AutoSkillId);
    return found == lstSkills.end() ? nullptr : *found;
}

void AutoCast::AddAutoCastItem(int nAutoId, int nLevel) {
    const auto skill = DamageConfig::Instance->GetAutoSkill(nAutoId, nLevel);
    if (!skill) return;

    std::shared_ptr<Item> item = Find(nAutoId);
    if (!item) {
        // The item must belong to a shared pointer, since Cast and the refresh timer get theirs
        // from the item itself.
        item = lstSkills.emplace_back(std::make_shared<Item>());
        item->AutoSkillId = nAutoId;
        item->BaseCastCount = skill->CastCount;
        item->RefreshTime = skill->RefreshCountTime;
    }

    item->AutoSkillLevel = nLevel;
    item->CastCount = skill->CastCount;
}

// For an unknown id Find returns null, which matches no entry, and nothing is removed.
void AutoCast::DelAutoCastItem(int nAutoId) { std::erase(lstSkills, Find(nAutoId)); }

void AutoCast::Clear() { lstSkills.clear(); }

void AutoCast::ClearCDTime() {
    for (const auto& item : lstSkills) item->ClearCDTime();
}

void AutoCast::ClearCastCount(int nAutoId) {
    if (const auto item = Find(nAutoId)) item->CastCount = 0;
}

bool AutoCast::DoCast(DamageCompent* pTarget, int nSourceSkillId, DamageCompent* pCheckTarget) {
    // A cast may remove its item, or put it back at the end; the turns keep that from going on for ever.
    std::size_t place = 0;
    // Say A, B and C are listed and A's cast removes A. B moves to place 0, which no longer holds
    // A, so place stays and B is next. If A was also added again at the end, the three turns are
    // used up by A, B and C.
    for (std::size_t turns = lstSkills.size(); turns > 0 && place < lstSkills.size(); --turns) {
        const std::shared_ptr<Item> item = lstSkills[place];
        if (!item->isFiring && IsDue(*item, pTarget, nSourceSkillId, pCheckTarget)) {
            const ScopedValue firing(item->isFiring, true);
            // The record is made before the cast, so it holds the count, ready time and random
            // offset from which the cast starts.
            if (Online::FightConfig::IsServer()) Record(*item, pTarget);
            Cast(*item, pTarget);
        }

        if (place < lstSkills.size() && lstSkills[place] == item) ++place;
    }
    return true;
}

bool AutoCast::IsDue(Item& item, DamageCompent* pTarget, int nSourceSkillId, DamageCompent* pCheckTarget) {
    // Only a count of exactly 0 refuses; a negative one passes. The chance is rolled after the
    // cheaper checks, on the target if there is one.
    if (item.CastCount == 0 || GameMode::GameTime < item.NextCastTime) return false;

    const auto skill = SkillOf(item);
    return skill && skill->CheckSourceSkillId(nSourceSkillId, mNpc) && skill->CheckSkillGenrn(nSourceSkillId) &&
           SchoolTools::DoRandom(pTarget ? *pTarget : mNpc, skill->Percent) &&
           skill->SpeciaChaeck(pCheckTarget, mNpc, item);
}

// Casts in the battle's first second, and those that follow them without a second's pause, get no record.
void AutoCast::Record(Item& item, const DamageCompent* pTarget) {
    constexpr float QuietSeconds = 1;

    // Casts at 0.8 s and 1.5 s get no record, and each moves PreCastTime along. One at 3 s comes
    // 1.5 s after the last and is recorded. PreCastTime then stays, so all later ones are recorded
    // too.
    if (GameMode::GameTime - item.PreCastTime <= QuietSeconds)
        item.PreCastTime = GameMode::GameTime;
    else
        mNpc.damageStatus->DamageAutoSkill().Update(idx, item.AutoSkillId, item.CastCount, item.NextCastTime,
                                                    pTarget ? pTarget->Index : 0, mNpc.random.offset);
}

void AutoCast::Cast(Item& item, DamageCompent* pTarget) {
    const auto skill = SkillOf(item);
    if (!skill) return;

    // CastSkill may remove the item from the list, and it is still needed afterwards.
    const auto keptAlive = item.shared_from_this();
    item.EnterCD(mNpc, skill->CheckGlobalCD());
    mNpc.CastSkill(skill->SkillId, skill->AutoLevel, pTarget);
    AfterEnterGlobalCD(item);
}

void AutoCast::AfterEnterGlobalCD(Item& item) {
    // The first cast starts the timer and later ones don't restart it, so the full count returns a
    // fixed time after that first cast. The timer's weak pointer lets a removed item go.
    if (item.refreshCount && item.RefreshTime > 0) {
        item.refreshCount = false;
        Timer::Add(SchoolTools::Int2Time(item.RefreshTime), [weakItem = item.weak_from_this()] {
            const auto refreshed = weakItem.lock();
            if (!refreshed) return;

            refreshed->CastCount = refreshed->BaseCastCount;
            refreshed->refreshCount = true;
        });
    }

    if (item.CastCount > 0) --item.CastCount;
}
} // namespace Game
