#pragma once
#include "core/events/GameEvent.h"
#include "engine/math/Curve.h"
#include "engine/scene/SceneObject.h"
#include "game/hud/controls/FightButtons.h"
#include <array>

class VehicleBase;

namespace Engine {
class UiRect;
}

namespace Game {
class FightVehicleAim;
class FightVehicleWeapon;
class UISlider;

// The part of the fight screen for vehicles: the buttons to get on and off and, during the ride, the vehicle's controls
// and status. The static methods do nothing, or return false, while there is no screen.
class UI_FightVehicle : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<UI_FightVehicle> ins;

    // Offers to get on a vehicle, or off it, or neither.
    static void ShowOn(const Engine::Ref<VehicleBase>& vehicle);
    static void ShowOff();
    static void HideAll();
    static bool HasNoVehicle();

    // The ride has ended without the player asking for it.
    static void OnGetOff();

    // These do what the button does if it is showing, and return whether the vehicle agreed.
    static bool GetOnVehicle();
    static bool GetOffVehicle();
    static bool CanFight();

    FightButtons ButtonsForKeys() const;

    static Engine::Vec2 GetAnchor(const Engine::Ref<Engine::UiRect>& anchor, Engine::Vec3 world, Engine::Vec3 up);

    bool GetOn();
    bool GetOff();
    void NotifyGetOn(const Engine::Ref<VehicleBase>& ridden);
    void NotifyGetOff();

    // The arguments are whether the skill started, and its id.
    void OnNotifyUseSkillRet(const EventArguments& args);

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    // Set on the prefab.
    std::vector<ObjectPtr> hideObj; // hidden during the ride
    ObjectPtr moveObj;              // hidden on a vehicle that can't move
    Engine::Curve btnOnOffset;      // how the get-on button bobs, in canvas units over seconds
    bool bFireDown = false;         // fires without a press

    DESCRIBE(UI_FightVehicle, (Engine::Component), ins, ShowOn, ShowOff, HideAll, OnGetOff, GetOnVehicle, GetOffVehicle,
             CanFight, GetAnchor, GetOn, GetOff, NotifyGetOn, NotifyGetOff, hideObj, moveObj, btnOnOffset, bFireDown)

  private:
    // A bar whose border shows while it isn't empty.
    struct Gauge {
        void Show(float rate) const;

        Engine::Ref<UISlider> slider;
        ObjectPtr border;
    };

    GameEventHandler SkillListener();
    void ShowButtons(bool getOn, bool getOff);
    void ShowRiding(bool riding);
    void ShowStatus();
    void PlaceGetOnButton();

    Engine::Ref<VehicleBase> vehicle;

    Engine::Ref<Engine::UiRect> btnOnParent;
    Engine::Ref<Engine::UiRect> btnOn;
    ObjectPtr btnOff;
    float btnOnElapesTime = 0;

    Engine::Ref<Engine::UiRect> top;
    Engine::Ref<Engine::UiRect> equipHp;
    Gauge hp;
    std::array<Gauge, 4> ammunition;

    ObjectPtr EquipBtns;
    Engine::Ref<FightVehicleWeapon> weapon;
    std::array<Engine::Ref<FightVehicleAim>, 4> skills;
};
} // namespace Game
