/*
 * Sorts an elite's skills by type and casts each kind at its moment. Init reads the id list; Add
 * casts the birth skills at once and turns the repeating ones into places in the cycle, which the
 * routine FireEliteSkill walks round on the monster's body. The others wait in rows until Reply or
 * OnDeath picks them. Dispel empties a place in the cycle instead of erasing it, so the index held
 * by a running routine stays valid.
 */
#include "game/fight/monsters/EliteSkills.h"
#include "engine/routine/Routine.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Units.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/hud/screen/UIFightInterface.h"

using namespace Engine;
using AIData::EliteSkillInfo;
using AIData::EliteSkillType;

constexpr float PollSeconds = 0.01f;
constexpr float HeldPollSeconds = 0.1f; // while an effect or a break holds the monster
constexpr float RestSeconds = 2;        // after each cast of the cycle

bool EliteSkillInfo::IsHpLimitOK(const SchoolAIController& monster) const {
    // Only a list of two numbers is a limit, and both ends count: 0 and 0.5 still admit a monster
    // at exactly half health.
    if (HpLimit.size() != 2) return true;
    const float health = monster.DamageCom()->currHpRateF();
    return HpLimit[0] <= health && health <= HpLimit[1];
}

bool EliteSkillInfo::IsBreakOK(const SchoolAIController& monster) const {
    const Game::BreakState* gauge = monster.HasDamageCom() ? monster.DamageCom()->breakState.get() : nullptr;
    // Passes a monster that can't be broken, having no gauge or one without a maximum; otherwise
    // the gauge must not be empty.
    return !gauge || gauge->currBreak > 0 || gauge->maxBreak <= 0;
}

bool EliteSkillInfo::IsNotBreakCanCast(const SchoolAIController& monster) const {
    return BreakCanCast != 0 || IsBreakOK(monster);
}

bool EliteSkillInfo::CanCast(const SchoolAIController& monster) const {
    return monster.HasDamageCom() && IsHpLimitOK(monster) && IsBreakOK(monster);
}

void EliteSkills::Init(const Ref<SchoolAIController>& owner, std::string_view skillIds) {
    Clear();
    monster = owner;
    for (const std::string_view piece : Text::Pieces(skillIds, ",")) {
        const int skillId = Text::Try<int>(piece).value_or(0);
        // Unreadable pieces have become 0 and fall out here together with repeats:
        // "901,0,x,902,902" leaves 901 and 902.
        if (skillId > 0 && !std::ranges::count(ids, skillId)) Add(skillId);
    }

    ShowIcons();
    // An empty cycle must not start, since the routine divides by its size to find the next turn.
    if (!cycle.empty()) monster->character()->Start(FireEliteSkill());
}

void EliteSkills::Add(int skillId) {
    const Row row = Game::GameConfig::GetEliteSkillInfo(skillId);
    if (!row) return;

    // The two lists grow together, but Dispel shortens only ids, so a position in one mustn't be
    // used in the other.
    ids.push_back(skillId);
    rows.push_back(row);
    if (row->SkillType == EliteSkillType::Initiative || row->SkillType == EliteSkillType::InitiativeMultiSkill)
        cycle.push_back({row, row->DelayTime});
    else if (row->SkillType == EliteSkillType::OnlyMe && row->IsNotBreakCanCast(*monster))
        CastAtTarget(skillId);
}

void EliteSkills::Clear() {
    ids.clear();
    rows.clear();
    cycle.clear();
    hitTimes = 0;
}

void EliteSkills::ShowIcons() const {
    if (monster->IsShowBlood) Game::UIFightInterface::UpdateMonsterSkills(monster->Object().Id(), ids);
}

void EliteSkills::Dispel(const std::vector<int>& skillIds) {
    if (ids.empty() || monster->IsDead()) return;

    for (const int skillId : skillIds) {
        std::erase(ids, skillId);
        for (Turn& turn : cycle)
            if (turn.row && turn.row->SkillId == skillId) turn.row = nullptr;
    }
    ShowIcons();
}

void EliteSkills::OnHit() {
    ++hitTimes;
    Reply(EliteSkillType::OnHit);
}

void EliteSkills::Reply(EliteSkillType type) {
    for (std::size_t i = 0; i < rows.size(); ++i) { // a cast may end the monster's life
        // The copied pointer keeps the record alive if the cast clears rows.
        const Row row = rows[i];
        // With ExtParam1 at 3, hits 3, 6 and 9 are due. At 0 each hit is, and the test spares a
        // division by zero. OnCrit ignores the count.
        const bool isDue = type == EliteSkillType::OnCrit || row->ExtParam1 == 0 || hitTimes % row->ExtParam1 == 0;
        if (row->SkillType == type && isDue && row->CanCast(*monster)) CastAtTarget(row->SkillId);
    }
}

bool EliteSkills::OnDeath() {
    bool hasCast = false;
    // Works on a copy in case a cast clears rows. Dispelled skills remain in rows, so ids decides
    // whether one still counts; a skill that is out of reach isn't reported as cast.
    for (const Row& row : std::vector(rows)) {
        if (row->SkillType != EliteSkillType::OnDeath || !std::ranges::count(ids, row->SkillId)) continue;

        if (monster->CanActOnSelf(row->SkillId)) {
            monster->CastAt(row->SkillId, nullptr);
            hasCast = true;
        } else if (CastInRange(row->SkillId)) {
            hasCast = true;
        }
    }
    return hasCast;
}

void EliteSkills::CastAtTarget(int skillId) {
    if (monster->CanActOnSelf(skillId)) {
        monster->CastAt(skillId, nullptr);
        return;
    }

    if (!monster->currentTarget()) monster->SelectHostileTarget();
    // Asked again, since the search may have found nobody; then nothing is cast.
    if (monster->currentTarget()) monster->CastAt(skillId, monster->currentTargetBC());
}

// Casts at the current target if the skill reaches it; returns whether it did.
bool EliteSkills::CastInRange(int skillId) {
    if (!monster->IsInRange(skillId, AIData::EAISkillAtkObjType::EASA_Player)) return false;
    monster->CastDamage(skillId, Vec3{}, monster->currentTarget());
    return true;
}

// Casts on the monster itself, or at any unit within the skill's reach; returns false if there is none.
bool EliteSkills::CastAtRandomUnit(int skillId) {
    if (monster->CanActOnSelf(skillId)) {
        monster->CastAt(skillId, nullptr);
        return true;
    }

    Game::DamageCompent& self = *monster->DamageCom();
    Game::ScratchComs found;
    Game::DamageCompentList::Instance().OverlapSphere(*found, monster->Object()->Position(),
                                                      SkillData::GetSkillDistance(skillId, monster->monLevel()));
    std::erase_if(*found,
                  [&](const auto& unit) { return unit->IsDestructible() || !self.CheckRelation(skillId, unit.get()); });
    if (found->empty()) return false;

    // The upper end of Range is excluded: three units give 0, 1 or 2.
    monster->CastAt(skillId, (*found)[self.random.Range(0, static_cast<int>(found->size()))]->Controller);
    return true;
}

static bool IsInterrupted(const SchoolAICharacter& body) {
    return body.IsFrozen || body.IsParalysis || body.IsStun || body.IsStiff || body.IsBreak;
}

Routine EliteSkills::FireEliteSkill() {
    const Ref<SchoolAICharacter> body = monster->character();
    while (!body->IsBornedStartAi || !monster->currentTarget()) co_await Seconds(PollSeconds);
    // Delays count from here, after the monster has both started its AI and found a target, not
    // from its birth.
    const float startTime = Time::Now();

    for (std::size_t turn = 0; monster->IsAlive(); turn = (turn + 1) % cycle.size()) {
        // The turn is read afresh on each pass, since Dispel may empty it during the wait.
        while (cycle[turn].row && cycle[turn].row->BreakCanCast != 1 && IsInterrupted(*body))
            co_await Seconds(HeldPollSeconds);

        const Row row = cycle[turn].row;
        const bool isReady = row && monster->IsAlive() && Time::Now() >= startTime + cycle[turn].delay &&
                             monster->CheckSkillCD(row->SkillId);
        if (isReady && CastAtRandomUnit(row->SkillId)) {
            if (row->SkillType == EliteSkillType::InitiativeMultiSkill) co_await FireAdditionalEliteSkill(turn);
            co_await Seconds(RestSeconds);
        }
        // Without this wait on each pass, a cycle with nothing ready would spin forever within one
        // frame.
        co_await Seconds(PollSeconds);
    }
}

Routine EliteSkills::FireAdditionalEliteSkill(std::size_t turn) {
    // Held for the whole run, as Dispel empties the turn's own pointer.
    const Row row = turn < cycle.size() ? cycle[turn].row : nullptr;
    if (!row) co_return;

    for (const int skillId : row->AdditionalSkillIds) {
        co_await Seconds(PollSeconds);
        while (monster->character()->IsBreak && row->BreakCanCast != 1) co_await Seconds(HeldPollSeconds);
        co_await Seconds(row->AdditionalSkillWaitTime);
        if (!cycle[turn].row) co_return; // dispelled meanwhile

        // The main skill, not the follow-up, decides whether the cast goes to the monster itself.
        if (monster->CanActOnSelf(row->SkillId))
            monster->CastAt(skillId, nullptr);
        else
            CastInRange(skillId);
    }
}
