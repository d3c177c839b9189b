#pragma once
#include "game/fight/script/Game_Base.h"
#include "game/fight/triggers/GameTrigger.h"

// Who may touch a gear.
DEFINE_ENUM(EAttachToGear, int, EATG_Invalid, EATG_Enemy, EATG_Player, EAGT_NPC, EAGT_Team, EAGT_ANY)

// For a state machine on a trigger volume, such as a moving platform: a touch sends an event to that machine, and may
// attach the unit to an object so that it rides along.
class Game_GearTriggerEvent : public Game_Base {
  public:
    Game::ETriggerType trigger = Game::ETriggerType::OnEnter;
    EAttachToGear collide = EAttachToGear::EATG_Invalid; // entering or leaving as EATG_Player needs the leader
    Engine::Bindable<Engine::Ref<Engine::SceneObject>> target;
    Engine::MachineEvent sendEvent;
    bool bAttached = false;      // attaches touching units to `target`
    bool RemoveCollider = false; // detaches them instead

    // `mover` has been teleported to `arrivedAt`, which may have taken her into the volume or out of it.
    void Check(const Game::TeamMember& mover, const Game::TeamMember& arrivedAt);
    // Returns what the machine's object lacks for contacts; empty if nothing.
    std::string ErrorCheck() const;

    void OnCreate() override;
    void OnContact(Engine::Contact phase, Engine::Collider& other) override;

  private:
    bool AcceptsTag(std::string_view tag) const;
    // Re-parents the touching unit. Returns true if the touch sends the event.
    bool Touch(Engine::SceneObject& body);
    // Notes the girl as inside. Returns true if her whole squad is.
    bool EnterTeam(const SchoolPlayerController& girl);

    std::set<int> accessGirlIdList; // by GirlID

    DESCRIBE(Game_GearTriggerEvent, (Game_Base), trigger, collide, target, sendEvent, bAttached, RemoveCollider,
             ErrorCheck)
};
