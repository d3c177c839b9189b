/*
 * Evens out health and break gauges among units linked by the same skill, and draws lines between
 * them. SpiritLinkMgr creates a link when its first member joins, averages each link in
 * FixedUpdate, and drops it when the last member leaves. A link holds its members by shared
 * pointer, so they stay in memory until they leave or the links are cleared. Lines are kept apart
 * from the links, keyed by the member they start at.
 */
#include "game/combat/buffs/SpiritLink.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/LinkMgr.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include <map>

namespace Game {
namespace {
// Links are shared, so that one lives on while what it sets off makes its last member leave.
std::map<int, std::shared_ptr<SpiritLink>> dicLinks;
Engine::OrderedMap<const DamageCompent*, Engine::Ref<Engine::SceneObject>> dicCom2LineObj; // by the member it starts at

int ShareOfAtLeastOne(float share, int whole) {
    // Rounds up: a share of 0.25 of 10 gives 3. The minimum of 1 keeps averaging from setting a
    // living member to zero.
    return std::max(SchoolTools::CeilToInt(share * static_cast<float>(whole)), 1);
}

void RefreshHitPointBar(const DamageCompent& unit) {
    if (!unit.Controller->IsShowBlood) return;
    if (const auto body = unit.Controller->baseCharacter().As<SchoolAICharacter>()) body->RegisterBloodIcon(true, 0);
}
} // namespace

void SpiritLink::Join(DamageCompent& com) {
    Members.push_back(com.shared_from_this());
    // A unit without a break gauge still shares health, but stays out of the break average.
    if (com.breakState && com.breakState->maxBreak > 0) {
        Breakers.push_back(com.shared_from_this());
        if (options.breakValSync) LowerToWeakestGauge(com);
    }
    DrawLine();
}

void SpiritLink::LowerToWeakestGauge(DamageCompent& com) {
    DamageCompent* weakest = &com;
    for (const auto& other : Breakers) {
        const float gauge = other->breakState->currBreak;
        // Dead members and empty gauges don't count. With 80 on the newcomer and 50, 0 and 30 on
        // the others, 30 is the lowest, so 50 is taken off.
        if (other->IsAlive() && gauge > 0 && gauge < weakest->breakState->currBreak) weakest = other.get();
    }
    com.breakState->BreakReduce(com.breakState->currBreak - weakest->breakState->currBreak, weakest, 0);
}

void SpiritLink::Leave(DamageCompent& com) {
    // The lines are cleared while the leaver is still listed, since the ring closes differently
    // without it and DrawLine removes nothing.
    for (const auto& member : Members) SpiritLinkMgr::ClearLineLink(*member);

    // Keeps the unit alive while the lists drop their references.
    const auto leaving = com.shared_from_this();
    std::erase(Members, leaving);
    std::erase(Breakers, leaving);
    DrawLine();
}

void SpiritLink::AverageHpRate() {
    if (Members.size() < 2) return;

    float sum = 0;
    for (const auto& member : Members)
        if (member->IsAlive()) sum += member->currHpRateF();
    // Dead members add nothing but still count in the divisor: rates of 0.9 and 0.6 with one dead
    // member give 1.5 / 3 = 0.5.
    const float average = sum / static_cast<float>(Members.size());

    for (const auto& member : Members) {
        if (member->IsDead()) continue;

        const int before = member->currHitPoint();
        member->SetCurrHitPoint(ShareOfAtLeastOne(average, member->MaxHitPoint()));
        if (member->currHitPoint() != before) RefreshHitPointBar(*member);
    }
}

void SpiritLink::AverageBreakRate() {
    if (Breakers.size() < 2) return;

    // A spreading break may make members leave.
    ScratchComs living;
    std::ranges::copy_if(Breakers, std::back_inserter(*living), &DamageCompent::IsAlive);

    float sum = 0;
    bool hasBreak = false;
    std::shared_ptr<DamageCompent> breaker;
    for (const auto& member : *living) {
        sum += member->breakState->breakPre();
        if (!member->breakState->isBreakState()) continue;

        hasBreak = true;
        // If several are broken, the last one in joining order decides who is named as the
        // breaker.
        breaker = member->breakState->lastbreaker.lock();
    }

    const float average = sum / static_cast<float>(Breakers.size());
    // A break spreads only on the first step that sees it. On later steps breakRecover is false
    // and the gauges are averaged, until a step finds no living member broken and arms it again.
    const bool spreads = hasBreak && options.breakSync && breakRecover;
    breakRecover = !hasBreak;

    for (const auto& member : *living) {
        BreakState& gauge = *member->breakState;
        if (spreads)
            gauge.BreakReduce(gauge.currBreak, breaker.get(), 0);
        else
            gauge.currBreak = static_cast<float>(ShareOfAtLeastOne(average, gauge.maxBreak));
    }
}

void SpiritLink::DrawLine() {
    if (!options.showEff || Members.size() < 2) return;

    // Two members need one line, as a second would run back over it. Three make a closed ring: 0
    // to 1, 1 to 2, 2 to 0.
    const std::size_t lines = Members.size() == 2 ? 1 : Members.size();
    for (std::size_t i = 0; i < lines; ++i) SpiritLinkMgr::LineLink(*Members[i], *Members[(i + 1) % Members.size()]);
}

void SpiritLinkMgr::Join(int skilId, DamageCompent& com, SpiritLink::Options options) {
    if (!dicLinks.contains(skilId)) dicLinks[skilId] = std::make_shared<SpiritLink>(options);

    const auto link = dicLinks[skilId];
    link->Join(com);
}

void SpiritLinkMgr::Leave(int skilId, DamageCompent& com) {
    const auto found = dicLinks.find(skilId);
    if (found == dicLinks.end()) return;

    const auto link = found->second;
    link->Leave(com);
    // Erased by id rather than by iterator, so this holds even if the entry went while the member
    // was leaving.
    if (link->MembersCount() == 0) dicLinks.erase(skilId);
}

void SpiritLinkMgr::FixedUpdate() {
    for (auto next = dicLinks.begin(); next != dicLinks.end();) {
        // Copies the id and the pointer, so that both outlast a change to the map during the
        // averaging.
        const auto [skillId, link] = *next;
        link->AverageHpRate();
        link->AverageBreakRate();
        // Searching by id works even if this link is gone. A new link with a higher id still gets
        // its turn in this step.
        next = dicLinks.upper_bound(skillId); // links may have come and gone meanwhile
    }
}

void SpiritLinkMgr::Clear() {
    // The lines go back to the pool before the map forgets them.
    for (const auto& [member, line] : dicCom2LineObj)
        if (line) EffectPool::Free(line);
    dicCom2LineObj.clear();
    dicLinks.clear();
}

void SpiritLinkMgr::LineLink(const DamageCompent& from, const DamageCompent& to) {
    const std::string& path = DamageConfig::Instance->SpiritLinkEffPath;
    if (!from.Controller || !to.Controller || path.empty()) return;

    // A member starts at most one line, so an existing one is reused and only its ends change.
    Engine::Ref<Engine::SceneObject>& line = dicCom2LineObj[&from];
    if (!line) line = EffectPool::Spawn(path, {}, Engine::Rotation::Identity);
    if (line) LinkMgr::SetEffLineArg(line, from, to);
}

void SpiritLinkMgr::ClearLineLink(const DamageCompent& com) {
    if (const auto line = dicCom2LineObj.Get(&com)) EffectPool::Free(line);
    dicCom2LineObj.erase(&com);
}
} // namespace Game
