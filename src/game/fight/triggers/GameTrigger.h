#pragma once
#include "engine/sound/Sound.h"
#include "game/combat/machinery/TriggerVolumes.h"
#include <optional>
#include <set>

class SchoolAIController;
class SchoolPlayerController;

namespace Engine {
class Value;
}

namespace Game {
class TeamMember;

// The phase of a contact in which a trigger acts.
DEFINE_ENUM(ETriggerType, int, OnEnter, OnStay, OnExit)
DEFINE_ENUM(ETriggerEvent, int, ETT_NPCMove, ETT_Jump, ETT_Story, ETT_Sequence, ETT_Audio, ETT_FsmSendEvent,
            ETT_PlayerSit, ETT_CastDamage, ETT_MissEnemy, ETT_StartActiveAttack, ETT_DestoryTouch, ETT_FsmSetState,
            ETT_MAX)

// A trigger volume that drives a level: a touch sends an event to the level's machines, sets their state, or acts on
// monsters. With `touchBy` ETPT_Team it fires only once every living girl of a squad is inside.
class GameTrigger : public Engine::Component {
  public:
    ETriggerType trigger = ETriggerType::OnEnter;
    ETouchPawnType touchBy = ETouchPawnType::ETPT_Player;
    ETriggerEvent triggerEvent = ETriggerEvent::ETT_NPCMove;
    int exCount = 0;             // most events; 0 or less for no limit
    std::string monBatchID;      // for ETT_MissEnemy and ETT_StartActiveAttack
    std::string eventName;       // for ETT_FsmSendEvent
    std::string stateName;       // for ETT_FsmSetState
    std::string PassEnemyEffect; // for ETT_DestoryTouch
    int count = 0;               // events dealt so far

    // Returns true if this touch fires the trigger. A team trigger notes the girl as inside, whatever it returns.
    virtual bool CanDealEvent(const Engine::Collider& other);
    void DealEvent(const Engine::Collider& other);

    // Returns the seconds since the first girl entered a team trigger; 0 if none has.
    float GetTeamDelayTime() const;
    // Puts the living girls of the local squad where the first one entered. Works once.
    void ForceTransferTeamMemberToTrigger();

    // Forgets the girl whose fight data has this Index.
    void RemoveGirl(int girlIndex) { accessGirlIdList.erase(girlIndex); }

    // `mover` has been teleported to `target`, which may have taken her into the volume or out of it.
    void Check(const TeamMember& mover, const TeamMember& target);
    // The time of the assist girl with that body has ended, so the others may now be the whole squad.
    void RefreshTeam(const Engine::Value& body, const Engine::Value&, const Engine::Value&, const Engine::Value&);

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactLasts(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

  protected:
    // Returns true if the collider is of the kind that `touchBy` names.
    bool HasTouchTag(const Engine::Collider& other) const;

  private:
    bool EnterTeam(SchoolPlayerController& girl);
    void ReportMissedEnemy(Engine::SceneObject& body) const;
    std::vector<Engine::Ref<SchoolAIController>> BatchMonsters() const;

    std::set<int> accessGirlIdList; // the girls inside, by the Index of their fight data
    std::optional<float> firstTouchTime;
    Engine::Vec3 firstTouchPosition;
    bool hasTransferredTeam = false;

    DESCRIBE(GameTrigger, (Engine::Component), trigger, touchBy, triggerEvent, exCount, monBatchID, eventName,
             stateName, PassEnemyEffect, count, GetTeamDelayTime, ForceTransferTeamMemberToTrigger, RemoveGirl)
};

// A trigger that also plays a sound when it is entered. Of those with one batch number, one plays at a time.
class GameTriggerAudio : public GameTrigger {
  public:
    bool playisAwake = false; // it plays as soon as it is created
    bool triggerExitToStop = false;
    std::string wwiseEventName;
    Engine::Ref<Engine::SceneObject> followTarget; // where it sounds; the trigger itself if null
    float transitionDuration = 0.5f;               // seconds of the fade-out
    Engine::FadeCurve fadeOutCurve = Engine::FadeCurve::Exp3;
    int batchId = 0; // 0 for none
    std::uint32_t playingID = 0;

    // Does nothing while its own sound still plays.
    void Play();
    void Stop();

    void Created() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    DESCRIBE(GameTriggerAudio, (GameTrigger), playisAwake, triggerExitToStop, wwiseEventName, followTarget,
             transitionDuration, fadeOutCurve, batchId, playingID, Play, Stop)
};
} // namespace Game
