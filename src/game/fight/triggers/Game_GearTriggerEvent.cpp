/*
 * Turns contacts on a state machine's object into an event for that machine. OnContact filters
 * them by phase, enabled state and tag; Touch then re-parents the unit and decides whether the
 * touch counts. For a team gear, the GirlIDs of those who touched are gathered until they match
 * the number of living girls. Check feeds teleports into the same path as made-up contacts, judged
 * by that shared set of IDs.
 */
#include "game/fight/triggers/Game_GearTriggerEvent.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/Tags.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"

using Engine::Contact;
using Game::ETriggerType;

REGISTER(Game_GearTriggerEvent)

namespace {
// In these scenes a gear does not wait for assist girls.
constexpr std::string_view ScenesWithoutAssist[] = {"Level2_4", "Level10_2", "Level11_4"};

Contact PhaseOf(ETriggerType trigger) {
    if (trigger == ETriggerType::OnStay) return Contact::Lasts;
    return trigger == ETriggerType::OnExit ? Contact::Ended : Contact::Began;
}
} // namespace

void Game_GearTriggerEvent::OnCreate() {
    wantsContacts = true;
    accessGirlIdList.clear();
}

std::string Game_GearTriggerEvent::ErrorCheck() const {
    return Object() && !Object()->Get<Engine::Collider>() ? "The machine's object needs a collider." : "";
}

// EATG_Invalid matches no tag, so a gear left at its default reacts to nobody. Even EAGT_ANY takes
// only these three tags.
bool Game_GearTriggerEvent::AcceptsTag(std::string_view tag) const {
    using enum EAttachToGear;
    const bool any = collide == EAGT_ANY;
    if (tag == Game::Tags::TAG_AI) return any || collide == EATG_Enemy;
    if (tag == Game::Tags::TAG_NPC) return any || collide == EAGT_NPC;
    return tag == Game::Tags::TAG_PLAYER && (any || collide == EATG_Player || collide == EAGT_Team);
}

void Game_GearTriggerEvent::OnContact(Contact phase, Engine::Collider& other) {
    Engine::SceneObject& body = *other.Object();
    // This comes before the phase filter, which would drop an ended contact of a stay gear and
    // leave the girl counted as inside.
    if (trigger == ETriggerType::OnStay && phase == Contact::Ended) {
        const auto girl = body.Get<SchoolPlayerController>();
        if (girl && girl->fightingData) accessGirlIdList.erase(girl->fightingData->GirlID);
    }
    // Touch has to come last, because it re-parents the unit and notes the girl, which a refused
    // contact must not do.
    if (phase != PhaseOf(trigger) || !IsEnabled() || !AcceptsTag(body.Tag()) || !Touch(body)) return;

    // The squad is gathered afresh after each event: with two girls inside, lasting contacts from
    // both are needed before it is sent again.
    if (trigger == ETriggerType::OnStay) accessGirlIdList.clear();
    Send(sendEvent);
}

bool Game_GearTriggerEvent::Touch(Engine::SceneObject& body) {
    const auto girl = body.Get<SchoolPlayerController>();
    // Such a gear is decided here, before the re-parenting below.
    if (collide == EAttachToGear::EATG_Player && trigger != ETriggerType::OnStay)
        return girl && girl->member && girl->member->IsLeader();

    if (const auto unit = body.Get<SchoolCharacterBase>()) {
        // Detaching wins over attaching, and leaving always detaches.
        if (RemoveCollider || trigger == ETriggerType::OnExit)
            unit->SwitchParent(nullptr);
        else if (bAttached && target.Get())
            unit->SwitchParent(target.Get());
    }
    // Only team gears reach EnterTeam, so the set stays empty for the other kinds.
    return collide != EAttachToGear::EAGT_Team || (girl && EnterTeam(*girl));
}

bool Game_GearTriggerEvent::EnterTeam(const SchoolPlayerController& girl) {
    const auto team = girl.Team();
    if (!team) return false;

    const bool ignoresAssist = std::ranges::count(ScenesWithoutAssist, Engine::Scene::Active()->Name()) > 0;
    if (!(ignoresAssist && girl.fightingData->IsAssist)) accessGirlIdList.insert(girl.fightingData->GirlID);

    // Dead assist girls are not subtracted, since the count of living girls already leaves them
    // out. With three alive, one of them an assist girl in such a scene, two IDs are enough.
    const auto isIgnored = [&](const auto& member) {
        return ignoresAssist && member->data->IsAssist && member->IsAlive();
    };
    return std::ssize(accessGirlIdList) >= team->AliveGirlCount - std::ranges::count_if(team->members, isIgnored);
}

// The mover now stands where the other girl is, so that girl's entry tells whether the mover is
// inside. A contact is made up only if this differs from the mover's own entry.
void Game_GearTriggerEvent::Check(const Game::TeamMember& mover, const Game::TeamMember& arrivedAt) {
    const bool wasInside = accessGirlIdList.contains(mover.data->GirlID);
    const bool isInside = accessGirlIdList.contains(arrivedAt.data->GirlID);
    const auto collider = mover.Object()->Get<Engine::Collider>();
    if (collider && wasInside != isInside) OnContact(isInside ? Contact::Began : Contact::Ended, *collider);
}
