#pragma once
#include "game/fight/script/Game_Base.h"
#include <vector>

class MechineElectricityNet;

// Switches a scene object on or off: the one given, or else one that is found by name.
class Game_DisableGear : public Game_Base {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    Engine::Bindable<ObjectRef> go;
    std::string goRoot;     // the name or path of an active object
    std::string goNode;     // the path of the object below that
    bool bFindRood = false; // switches `goRoot` itself
    bool recursive = false; // also sets the own flag of every descendant
    bool bEnbale = false;

    void OnEnter() override;

  private:
    ObjectRef FindByName() const;

    ObjectRef _go; // kept, since an object that is switched off cannot be found again

    DESCRIBE(Game_DisableGear, (Game_Base), go, goRoot, goNode, bFindRood, recursive, bEnbale)
};

// Powers a random choice of electricity nets for a while. All peers choose the same ones.
class Game_ElectricityNetRandom : public Game_Base {
  public:
    std::vector<Engine::Bindable<Engine::Ref<Engine::SceneObject>>> candidates;
    int activeCount = 0;
    float activeTime = 0;     // seconds
    bool isAutoAvoid = false; // sends the girls to the nearest net that stays off

    void OnEnter() override;
    void OnUpdate() override;

    void OnExit() override { SwitchOff(); }

    void FinishAction() override;

  private:
    Engine::Ref<MechineElectricityNet> Candidate(std::size_t index) const;
    void DrawNets();
    void SendGirlsToSafety() const;
    void SwitchOff();

    std::vector<Engine::Ref<MechineElectricityNet>> electricityNet; // those that this entry has powered
    float elapesTime = 0;

    DESCRIBE(Game_ElectricityNetRandom, (Game_Base), candidates, activeCount, activeTime, isAutoAvoid)
};

// Moves an object below another one, keeping its place in the world.
class Game_SetParent : public Game_Base {
  public:
    Engine::Bindable<Engine::Ref<Engine::SceneObject>> gameObject; // the machine's own unless set
    Engine::Bindable<Engine::Ref<Engine::SceneObject>> parent;     // the top of the scene unless set
    Engine::Bindable<bool> resetLocalPosition;
    Engine::Bindable<bool> resetLocalRotation;
    bool parentIsCameraParent = false; // takes the fight camera's pivot instead of `parent`

    void OnEnter() override;

    DESCRIBE(Game_SetParent, (Game_Base), gameObject, parent, resetLocalPosition, resetLocalRotation,
             parentIsCameraParent)
};
