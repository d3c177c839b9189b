#pragma once
#include "engine/math/Color.h"
#include "engine/ui/UiEvents.h"
#include "game/hud/screen/UIFightInterface.h"

namespace Engine {
class Image;
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
// The fire button of a vehicle. While it is held it raises FightJoystick::onFight with the way it is dragged.
class FightVehicleWeapon : public Engine::Component {
  public:
    using Pointer = std::shared_ptr<Engine::PointerData>;

    static void OnFireStop();

    void OnPointerDown(Pointer data);
    void OnDrag(Pointer data);
    void OnPointerUp(Pointer data);

    void Created() override;
    void Frame() override;
    void Disabled() override;

    // Set on the prefab.
    Engine::Ref<Engine::SceneObject> target; // receives the pointer
    Engine::Ref<Engine::UiRect> transDragBg;
    Engine::Ref<Engine::UiRect> transSelf;
    Engine::Ref<Engine::UiRect> transParent;

    DESCRIBE(FightVehicleWeapon, (Engine::Component), OnFireStop, OnPointerDown, OnDrag, OnPointerUp, target,
             transDragBg, transSelf, transParent)

  private:
    Engine::Vec2 posOriginal;
    Engine::Vec2 posPointerDown;
    bool bPointerDown = false;
    bool bDraging = false;
};

// A skill button of a vehicle, which runs the skill's cool-down itself. Without a skill it shows the ammunition.
class FightVehicleAim : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    void SetSkillInfo(const GirlSkillPtr& slot);

    int GetSkillId() const { return skill ? skill->skillId : 0; }

    void SetWeaponIcon(const std::string& icon);
    bool IsCD() const;

    bool IsMaxUseCount() const { return !skill || skill->IsMaxUseCount(); }

    // Spends the energy, or a charge and starts `rate` times the cool-down.
    void EnterCD(float rate);
    void EndCD();

    // Advances by the time of this frame.
    void OnUpdate();

    void OnPointerDown(Pointer data);
    void OnDrag(Pointer data);

    // A release without pointer data uses nothing.
    void OnPointerUp(Pointer data);

    void Created() override;
    void Started() override;
    void Disabled() override;

    // Set on the prefab.
    ObjectPtr target; // receives the pointer, and shows the icon
    Engine::Ref<Engine::UiRect> cancelRegion;
    Engine::Ref<Engine::UiRect> transDragBg;
    std::vector<Engine::Ref<Engine::Image>> imgMask; // the segments of the gauge
    ObjectPtr Pressed;
    Engine::Color colorOver{1, 28 / 255.0f, 28 / 255.0f, 1}; // of the cancel region under the finger

    GirlSkillPtr skill;

    DESCRIBE(FightVehicleAim, (Engine::Component), SetSkillInfo, GetSkillId, SetWeaponIcon, IsCD, IsMaxUseCount,
             EnterCD, EndCD, OnUpdate, OnPointerDown, OnDrag, OnPointerUp, target, cancelRegion, transDragBg, imgMask,
             Pressed, colorOver, skill)

  private:
    bool NeedsEnergy() const { return skill && skill->maxEnergy >= 1; }

    void FillMasks(float share);
    void ShowFull(bool full);
    void UpdateCooldown();
    void UpdateAmmunition();
    bool BeginDrag(Engine::Vec2 point);
    bool IsInCancelRegion(const Pointer& data) const;

    Engine::Ref<Engine::UiRect> transSelf;
    Engine::Ref<Engine::UiRect> transParent;
    Engine::Ref<Engine::Image> imgTarget;
    Engine::Ref<Engine::Image> imgCancel;
    Engine::Ref<Engine::UiText> txtCD;
    Engine::Ref<Engine::UiText> txtNum;
    ObjectPtr transNum;
    ObjectPtr objEnergyFull;
    ObjectPtr objEnergyFullEff;

    Engine::Vec2 posOriginal;
    Engine::Vec2 posPointerDown; // while dragging, the centre of the ring
    bool bPointerDown = false;
    bool bDraging = false;
    float currAmmo = -1; // as last shown
};
} // namespace Game
