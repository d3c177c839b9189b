#pragma once
#include "engine/math/Color.h"
#include "engine/routine/Event.h"
#include "engine/ui/UiEvents.h"
#include "game/hud/screen/UIFightInterface.h"
#include <optional>

namespace Engine {
class Image;
class Material;
class UiRect;
class UiText;
} // namespace Engine

namespace Online {
class RoomPlayer;
}

namespace Game {
class UI_BattleFight;

// A button of the fight's HUD. With a skill slot bound, a tap casts the skill and a drag aims it first; without one it
// is the fire button, which attacks while it is held. Input is in FightSkillAim.cpp, the look in FightSkillAimLook.cpp.
class FightSkillAim : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Vec2 = Engine::Vec2;
    using Pointer = std::shared_ptr<Engine::PointerData>;

    // The arguments are those of On_JoystickCastSkill_.
    using FightSkillAimHandlder = Engine::Event<void(int, int, Vec2, float, std::shared_ptr<SkillAimCfg>, Vec2, int,
                                                     std::shared_ptr<Online::RoomPlayer>)>;

    static inline FightSkillAimHandlder On_JoystickCastSkill;
    static inline float SlowPlayTime = 3; // seconds of aiming after which the release ends the slow motion

    // Asks the fight to cast. `dir` and `moveDir` are unit directions of the screen or zero; `player` may be null.
    static void On_JoystickCastSkill_(int skillid, int level, Vec2 dir, float range,
                                      std::shared_ptr<SkillAimCfg> aimCfg, Vec2 moveDir, int girlIndex,
                                      std::shared_ptr<Online::RoomPlayer> player);

    // Returns how a skill is aimed; null for an empty slot.
    static std::shared_ptr<SkillAimCfg> GetCfg(int skillId, bool isLogError = true);

    // Input

    void OnPointerDown(Pointer data);
    void OnDrag(Pointer data);

    // A release without pointer data casts nothing.
    void OnPointerUp(Pointer data);

    // Casts without the pointer, for the local squad unless another is given. Returns whether it could.
    bool FireSkill(bool isKeybord, std::optional<Vec2> dir = {}, std::shared_ptr<TeamFighting> team = {});

    // Ends the attack of the fire button, also one that was toggled on.
    void StopFiring();

    bool CheckInCancelRegion(const Pointer& data) const;
    Vec2 GetLocalPosition(const Pointer& data) const;

    // Returns FightJoystick::OffsetToAngle of the drag.
    float GetAngle() const;

    // Takes the present place as the one to return to.
    void UpdateOrginal();

    // Returns true while the player of a battle royale is casting or jumping.
    bool ECisSkill() const;

    // The slot

    // Binds a slot. An attribute without an icon keeps the one shown, and a `girlIdx` of -1 keeps the girl.
    void SetSkillInfo(const GirlSkillPtr& _skill, emAttributeType attributeType, int girlIdx);

    int GetSkillId() const { return skill ? skill->skillId : 0; }

    bool IsCD() const { return skill && skill->IsCDTime(); }

    bool IsMaxUseCount() const { return !skill || skill->IsMaxUseCount(); }

    // The look

    // Refreshes the look and keeps a held attack going. The screen calls it once a frame.
    void OnUpdate();
    void OnFightUpdate(float deltaTime);
    void EnterCD();
    void EndCD();

    // Shows `a` full charges, and the next one filled to `rate`.
    void SetEnergyCount(int a, float rate);
    void SetCannotUseSkill(bool show);

    // Returns true if the whole squad is in a state that forbids this button.
    bool TeamBeForceControl() const;

    // A banned button is dark and refuses presses.
    void BanSkill();
    void OpenSkill();

    void SetFillEff(bool value);

    void SetIsPlay(bool value) { isPlay = value; }

    void SetForbiddenEffectShow(bool show);

    void Created() override;
    void Started() override;
    void Frame() override;
    void PhysicsStep() override;
    void FocusChanged(bool hasFocus) override;
    void Disabled() override;
    void Destroyed() override;

    // Set on the prefab.
    ObjectPtr target; // receives the pointer, and shows the skill's icon
    Engine::Ref<Engine::UiRect> cancelRegion;
    Engine::Ref<Engine::UiRect> transDragBg; // the ring within which the button is dragged
    ObjectPtr Pressed;
    Engine::Ref<Engine::Image> imgMask;
    bool isTeamSkill = false;

    GirlSkillPtr skill;
    std::shared_ptr<SkillAimCfg> aimCfg;
    int girlIdx = -1;
    bool OnOffFireState = false; // the fire is toggled on
    bool Isbanned = false;

    DESCRIBE_CLASS(FightSkillAim, (Engine::Component)) {
        using Self = FightSkillAim;
        MEMBERS(Self, On_JoystickCastSkill, SlowPlayTime, On_JoystickCastSkill_, OnPointerDown, OnDrag, OnPointerUp,
                CheckInCancelRegion, GetLocalPosition, GetAngle, UpdateOrginal, SetSkillInfo, GetSkillId, IsCD,
                IsMaxUseCount)
        MEMBERS(Self, OnUpdate, OnFightUpdate, EnterCD, EndCD, SetEnergyCount, SetCannotUseSkill, TeamBeForceControl,
                BanSkill, OpenSkill, SetFillEff, SetIsPlay, SetForbiddenEffectShow)
        MEMBERS(Self, target, cancelRegion, transDragBg, Pressed, imgMask, isTeamSkill, skill, aimCfg, girlIdx,
                OnOffFireState, Isbanned)
        d.Member("GetCfg", &Self::GetCfg, Engine::Defaults(true));
        d.Member("FireSkill", &Self::FireSkill, Engine::Defaults(nullptr, nullptr));
        d.Property("ECisSkill", &Self::ECisSkill);
    }

  private:
    using ImagePtr = Engine::Ref<Engine::Image>;

    bool IsEmptySlot() const { return skill && skill->skillId == 0; }

    bool IsSealed() const;
    bool AcceptsPress();
    void AimFromCaster();
    bool BeginDrag(Vec2 point);
    void DragTo(Vec2 point, bool isInCancel);
    void EndPress();
    Vec2 DragOffset() const;
    void EndSlowPlay();
    void Cast();
    void ReleaseFire();
    void KeepFiring();
    void HandToBattleRoyaleScreen();

    void FindParts();
    void ApplyStartCooldown();
    void ShowAttribute(emAttributeType attribute);
    void RefreshCooldown();
    void ShowReady(bool ready);
    void ShowCooling();
    void SetFill(float elapsedShare, float maskShare);
    std::optional<bool> IsBlocked() const;

    Engine::Ref<Engine::UiRect> transSelf;
    Engine::Ref<Engine::UiRect> transParent;
    ImagePtr imgCancel;
    Engine::Ref<UI_BattleFight> ecUI;

    Vec2 posOriginal;
    Vec2 posPointerDown; // while dragging, the centre of the ring
    bool bPointerDown = false;
    bool bDraging = false;
    std::optional<float> DragTime; // when the aiming of a skill began
    bool needRecoverTime = false;
    float enterCdTime = 0;  // when "not ready" was last said
    float enterCdTime2 = 0; // when "can't cast" was last said

    // All parts but imgTarget, objMask and txtCD may be missing.
    ImagePtr imgTarget;
    ObjectPtr objMask;
    Engine::Ref<Engine::UiText> txtCD;
    ImagePtr icon;
    ImagePtr nature;
    ObjectPtr natureMask;
    ImagePtr natureCD;
    std::vector<ImagePtr> energyCount; // only the move button has these pips
    ImagePtr none;                     // the cover of a button that can't be used
    ObjectPtr fillEff;
    ObjectPtr readyEffect;
    ImagePtr fillPart;
    Engine::Ref<Engine::Material> fillMat;
    ObjectPtr objForbiddenSkillEff;

    std::vector<std::pair<ImagePtr, Engine::Color>> colorsBeforeBan;
    Engine::Color targetColor; // as authored
    bool isPlay = false;       // the ready effect is showing
    bool isCDing = false;      // a cool-down is showing
};
} // namespace Game
