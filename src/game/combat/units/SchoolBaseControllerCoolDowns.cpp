// Cool-downs, and the use counts of skills that recharge one use at a time.
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/combat/skills/SkillData.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;

namespace {
// Replaces whatever was recharging with one recharge that starts now.
void RestartRecharge(SchoolBaseController::cUseCount& uses, float seconds) {
    uses.time = Time::Now();
    uses.nextTime = Time::Now() + seconds;
    // Leaves exactly one entry of this length, dropping any others that were queued.
    uses.cdTime.assign(1, seconds);
}
} // namespace

void SchoolBaseController::SkillCountdown(int skillId, float seconds) {
    if (skillId == MoveSkillId || (PlayerController && SkillCDDebuger::IsShortCD())) return;
    DicSkillCDs[skillId] = Time::Now() + seconds;
}

// The table holds end times, not durations: an end at 12 gives 2 at time 10, and 0 from time 12
// on.
float SchoolBaseController::GetSkillCD(int skillId) const {
    return std::max(DicSkillCDs.Get(skillId) - Time::Now(), 0.0f);
}

void SchoolBaseController::RemoveSkillCD(int skillId) {
    DicSkillCDs.erase(skillId);
    DicSkillUseCount.erase(skillId);
}

// Without a record a skill counts as fully charged, so clearing them refills every skill. The end
// times in DicSkillCDs stay.
void SchoolBaseController::ClearCD() { DicSkillUseCount.clear(); }

// Grants the uses whose recharge has ended. With time at 100, two recharges of 5 seconds and the
// clock at 107, the first is granted and time moves to 105, so the second is due at 110.
int SchoolBaseController::cUseCount::Refresh(int maxCount) {
    for (auto recharge = cdTime.begin(); recharge != cdTime.end();) {
        if (Time::Now() < time + *recharge) {
            ++recharge;
            continue;
        }
        ++count;
        // Moving on by the recharge's length rather than to the current time credits the seconds
        // already passed to the next one.
        time += *recharge;
        recharge = cdTime.erase(recharge);
    }
    count = std::min(count, maxCount);
    return count;
}

SchoolBaseController::cUseCount* SchoolBaseController::FindUseCount(int skillId) const {
    const auto* uses = DicSkillUseCount.Find(skillId);
    return uses ? uses->get() : nullptr;
}

// Replaces any record the skill already has. The table owns the new one, so the reference holds
// only until the entry is replaced or erased.
SchoolBaseController::cUseCount& SchoolBaseController::AddFullUseCount(int skillId) {
    const auto uses = std::make_shared<cUseCount>();
    uses->count = SkillData::GetSkillUseCount(skillId);
    uses->time = Time::Now();
    DicSkillUseCount[skillId] = uses;
    return *uses;
}

void SchoolBaseController::RecordSkillUseCount(int skillId, float seconds) {
    const int maxCount = SkillData::GetSkillUseCount(skillId);
    cUseCount* known = FindUseCount(skillId);
    cUseCount& uses = known ? *known : AddFullUseCount(skillId);

    // At full count nothing is recharging, so the clock starts now; otherwise the new recharge
    // queues behind the running one. With 5-second recharges, uses at 100 and 102 come back at 105
    // and 110. The check must precede the decrement.
    if (uses.count >= maxCount) uses.time = Time::Now();
    if (maxCount == 1) uses.nextTime = Time::Now() + seconds;
    --uses.count;
    uses.cdTime.push_back(seconds);
}

int SchoolBaseController::GetSkillUseCount(int skillId) {
    const int maxCount = SkillData::GetSkillUseCount(skillId);
    cUseCount* uses = FindUseCount(skillId);
    return uses ? uses->Refresh(maxCount) : maxCount;
}

// Unlike GetSkillUseCount, this leaves a record behind for a skill that had none.
int SchoolBaseController::UpdateCurrUseCount(int skillId) {
    if (!FindUseCount(skillId)) AddFullUseCount(skillId);
    return GetSkillUseCount(skillId);
}

float SchoolBaseController::GetCurrCD(int skillId) const {
    const cUseCount* uses = FindUseCount(skillId);
    // Only the front recharge counts. The result turns negative once it is overdue and stays so
    // until Refresh removes it.
    if (uses && !uses->cdTime.empty()) return uses->time + uses->cdTime.front() - Time::Now();
    if (uses && SkillData::GetSkillUseCount(skillId) == 1) return 0;
    return SkillData::GetSkillCD(skillId, /*nSkillLevel=*/1);
}

// Returns a point in time, not a duration. The answer is -1 under short cool-downs, and also
// without a record unless this is a player in an online fight.
float SchoolBaseController::GetNextCanCastTime(int skillId) {
    if (SkillCDDebuger::IsShortCD()) return -1;
    if (const cUseCount* uses = FindUseCount(skillId)) return uses->nextTime;
    if (!PlayerController || !Online::FightConfig::IsOnline()) return -1;

    // The server's values need a record to go into.
    AddFullUseCount(skillId).nextTime = Time::Now();
    return Time::Now();
}

void SchoolBaseController::ChangeSkillUseCountCDTime(int skillId, float seconds) {
    cUseCount* uses = FindUseCount(skillId);
    if (!uses) return;

    if (!uses->cdTime.empty()) uses->cdTime.back() += seconds;
    // A cast time that has already passed is left alone, so lengthening the cool-down does not
    // block a skill that is ready.
    if (uses->nextTime > Time::Now()) uses->nextTime += seconds;
}

void SchoolBaseController::SetSkillInfo(float seconds, int count) {
    const auto button = PlayerController ? PlayerController->fightingData->tacticalSkill1 : nullptr;
    cUseCount* uses = button ? FindUseCount(button->skillId) : nullptr;
    if (!uses) return;

    RestartRecharge(*uses, seconds);
    button->curCD = seconds;
    // A negative count means that only the cool-down changes.
    if (count >= 0) button->currUseCount = uses->count = count;
}

void SchoolBaseController::SetMoveSkillCD(int count, float seconds) {
    const auto button = PlayerController ? PlayerController->fightingData->tacticalSkill2 : nullptr;
    cUseCount* uses = button ? FindUseCount(button->skillId) : nullptr;
    if (!uses) return;

    RestartRecharge(*uses, seconds);
    button->curCD = seconds;
    button->currUseCount = uses->count = count;
    // With every use available there is nothing to wait for, so the cool-down and cast time just
    // set are overridden. The queued recharge remains, and Refresh caps the count when it ends.
    if (count != button->maxUseCount) return;
    button->curCD = 0;
    uses->nextTime = Time::Now();
}

// The record is shared with whoever else holds it. A null one reads as no record, since
// FindUseCount returns its raw pointer.
void SchoolBaseController::SetMoveSkill(std::shared_ptr<cUseCount> moveSkill) {
    DicSkillUseCount[MoveSkillId] = std::move(moveSkill);
}
