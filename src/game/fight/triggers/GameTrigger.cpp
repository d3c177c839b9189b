/*
 * Turns contacts with a trigger volume into level events. A contact callback first compares the
 * trigger's kind, CanDealEvent then checks the use limit, the tag and, for a squad, whether the
 * girls are complete, and DealEvent counts the use and runs the chosen event. The state shared by
 * the squad methods is accessGirlIdList with the time and place of the first touch. The variant
 * with sound adds playback to the same callbacks and lets a new sound replace the earlier one of
 * its batch.
 */
#include "game/fight/triggers/GameTrigger.h"
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "game/audio/SoundManager.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"

using Engine::Collider;
using Engine::Ref;
using Engine::Time;

REGISTER(Game::GameTrigger, Game::GameTriggerAudio)

namespace Game {
namespace {
std::unordered_map<int, Ref<GameTriggerAudio>> dicUnique; // the trigger that plays, by batch

// Returns the collider's girl if she belongs to a squad, else null.
Ref<SchoolPlayerController> SquadGirlOf(const Collider& collider) {
    const auto girl = collider.Object()->Get<SchoolPlayerController>();
    return girl && girl->fightingData && girl->Team() ? girl : nullptr;
}
} // namespace

void GameTrigger::Created() { GameMode::AddTrgger(this); }

void GameTrigger::Enabled() { Events::Register(Events::Type::OnAssistEnd, {this, &GameTrigger::RefreshTeam}); }

void GameTrigger::Disabled() { Events::Remove(Events::Type::OnAssistEnd, {this, &GameTrigger::RefreshTeam}); }

void GameTrigger::ContactBegan(Collider& other) {
    // The kind is compared first because CanDealEvent is more than a question: for a squad it also
    // records the girl.
    if (trigger == ETriggerType::OnEnter && CanDealEvent(other)) DealEvent(other);
}

void GameTrigger::ContactLasts(Collider& other) {
    if (trigger == ETriggerType::OnStay && CanDealEvent(other)) DealEvent(other);
}

void GameTrigger::ContactEnded(Collider& other) {
    if (trigger == ETriggerType::OnExit && CanDealEvent(other)) DealEvent(other);
    // Only a squad trigger of the OnStay kind forgets a girl who leaves. With OnEnter or OnExit
    // her index stays in the list, so the girls may enter or leave one after another and still
    // complete it.
    if (trigger != ETriggerType::OnStay || touchBy != ETouchPawnType::ETPT_Team) return;

    if (const auto girl = SquadGirlOf(other)) RemoveGirl(girl->fightingData->Index);
    if (accessGirlIdList.empty()) firstTouchTime.reset();
}

bool GameTrigger::HasTouchTag(const Collider& other) const {
    const std::string_view tag = TouchTag(touchBy);
    // An empty tag matches nobody, not even an object without a tag.
    return !tag.empty() && other.Object()->Tag() == tag;
}

bool GameTrigger::CanDealEvent(const Collider& other) {
    // An exCount of 0 or less means no limit. With 2, the third contact is refused, and before any
    // girl is recorded.
    if ((exCount > 0 && count >= exCount) || !HasTouchTag(other)) return false;
    if (touchBy != ETouchPawnType::ETPT_Team) return true;

    const auto girl = SquadGirlOf(other);
    return girl && EnterTeam(*girl);
}

bool GameTrigger::EnterTeam(SchoolPlayerController& girl) {
    const auto team = girl.Team();
    // OnStay brings the same girl here again and again, so the team is told only when her index is
    // new. The completeness test below still runs each time, as the squad may have changed
    // meanwhile.
    if (accessGirlIdList.insert(girl.fightingData->Index).second) {
        team->OnEnterTeamTrigger(this);
        if (!firstTouchTime) {
            firstTouchTime = Time::Now();
            firstTouchPosition = girl.Object()->Position();
        }
    }

    const auto isAwaited = [this](const Ref<TeamMember>& member) {
        const SchoolPlayerController& other = *member->playerController;
        const bool isOnField = !other.IsHide && !other.isHideRender && other.IsAlive();
        return isOnField && !accessGirlIdList.contains(member->data->Index);
    };
    // The count alone would not do, because the list can hold a girl who has since died. With
    // girls 1 and 2 listed, 1 dead and 2 and 3 alive, 2 >= 2 holds, yet girl 3 is still awaited.
    return std::ssize(accessGirlIdList) >= team->AliveGirlCount && std::ranges::none_of(team->members, isAwaited);
}

void GameTrigger::DealEvent(const Collider& other) {
    // Counted before the event is chosen, so a contact that finds no monster to act on uses up one
    // of exCount as well.
    ++count;
    const auto monsterBody = other.Object()->Get<SchoolAICharacter>();

    using enum ETriggerEvent;
    switch (triggerEvent) {
    case ETT_FsmSendEvent:
        GameMode::FsmSendEvent(eventName);
        break;
    case ETT_FsmSetState:
        if (GameMode::instance) GameMode::instance->FsmSetState(stateName);
        break;
    case ETT_Jump:
        if (monsterBody) monsterBody->NotifyDoJump();
        break;
    case ETT_MissEnemy:
        ReportMissedEnemy(*other.Object());
        break;
    case ETT_StartActiveAttack:
        for (const auto& monster : BatchMonsters()) monster->NotifyStartActiveAttack(other.Object());
        break;
    case ETT_DestoryTouch:
        if (!monsterBody) break;
        monsterBody->monsterSuicidePrefabPath = PassEnemyEffect;
        monsterBody->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/true, /*forceDestroy=*/false);
        break;
    default: // only counted
        break;
    }
}

std::vector<Ref<SchoolAIController>> GameTrigger::BatchMonsters() const {
    std::vector<Ref<SchoolAIController>> monsters;
    // An empty batch id gives no monsters, so an active attack then reaches nobody.
    // ReportMissedEnemy treats the same empty id as a match for every batch.
    if (!monBatchID.empty()) DamageCompentList::Instance().GetControllerByBatchID(monsters, monBatchID);
    return monsters;
}

void GameTrigger::ReportMissedEnemy(Engine::SceneObject& body) const {
    const auto monster = body.Get<SchoolAIController>();
    if (!monster) return;

    const ECharacterCamp camp = monster->CharacterCamp();
    if (camp == ECharacterCamp::ECP_Pet || camp == ECharacterCamp::ECP_Hostage) return;
    if (monBatchID.empty() || std::ranges::count(BatchMonsters(), monster) > 0)
        GlobalEvent::DispatchLuaEvent(eEventName::OnLevelMissEnemy, {Ref(body)});
}

float GameTrigger::GetTeamDelayTime() const { return firstTouchTime ? Time::Now() - *firstTouchTime : 0; }

void GameTrigger::ForceTransferTeamMemberToTrigger() {
    const auto team = Fight::GetLocalTeam();
    // The exchange stands last on purpose: the one transfer is used up only if there is a local
    // team and a girl has been recorded.
    if (!team || accessGirlIdList.empty() || std::exchange(hasTransferredTeam, true)) return;

    for (const auto& member : team->GetAliveMemberList()) member->Object()->SetPosition(firstTouchPosition);
}

// Takes the target's entry in the list as the side on which the mover belongs, and sends the
// mover's collider through the usual callbacks if her own entry differs.
void GameTrigger::Check(const TeamMember& mover, const TeamMember& target) {
    const bool wasInside = accessGirlIdList.contains(mover.data->Index);
    const bool isInside = accessGirlIdList.contains(target.data->Index);
    const auto collider = mover.Object()->Get<Collider>();
    if (!collider || wasInside == isInside) return;

    if (isInside)
        ContactBegan(*collider);
    else
        ContactEnded(*collider);
}

void GameTrigger::RefreshTeam(const Engine::Value& body, const Engine::Value&, const Engine::Value&,
                              const Engine::Value&) {
    if (accessGirlIdList.empty() || !body) return;
    const auto collider = body.As<Ref<Engine::Component>>()->Object()->Get<Collider>();
    if (!collider) return;

    // In the base class each callback acts only for its own kind, so one call of the three counts.
    // For OnStay the end must come before the last call: it removes the girl, and ContactLasts
    // then records her afresh and tests the squad again.
    ContactBegan(*collider);
    ContactEnded(*collider);
    ContactLasts(*collider);
}

// ---- With sound

void GameTriggerAudio::Created() {
    GameTrigger::Created();
    if (playisAwake) Play();
}

// It decides once, so that the event does not use up the count before the sound has played.
void GameTriggerAudio::ContactBegan(Collider& other) {
    if (!CanDealEvent(other)) return;

    // An accepted entry starts the sound whatever the kind; for OnStay and OnExit the event itself
    // comes from the base class.
    if (trigger == ETriggerType::OnEnter) DealEvent(other);
    Play();
}

void GameTriggerAudio::ContactEnded(Collider& other) {
    GameTrigger::ContactEnded(other);
    // The tag is enough here, so the first girl to leave stops the sound even while others are
    // inside.
    if (triggerExitToStop && HasTouchTag(other)) Stop();
}

void GameTriggerAudio::Play() {
    // A finished sound leaves its old playingID behind, so the sound manager is asked whether that
    // id still belongs to an event. Only then is a second start refused.
    if (wwiseEventName.empty() || (playingID != 0 && SoundManager::GetEventIDFromPlayingID(playingID) != 0)) return;

    playingID = SoundManager::PostEvent(wwiseEventName, followTarget ? followTarget : Object());
    if (batchId == 0) return;

    const auto earlier = std::exchange(dicUnique[batchId], this);
    // On a replay the table already holds this trigger, which must not stop the sound it has just
    // started.
    if (earlier && earlier != this) earlier->Stop();
}

void GameTriggerAudio::Stop() {
    if (playingID == 0) return;
    // The id is cleared along with the stop, so another Stop returns at once.
    SoundManager::StopPlayingID(std::exchange(playingID, 0), SoundManager::Milliseconds(transitionDuration),
                                fadeOutCurve);
}
} // namespace Game
