#pragma once
#include "game/hud/controls/FightButtons.h"
#include "game/hud/modes/RoyaleMaps.h"
#include "game/hud/modes/RoyaleWeapons.h"
#include <optional>

class SchoolPlayerController;

namespace Game {
class FightGirlHead;
class FightSkillAim;
class FightTimeAni;
class GirlSkill;

// The fight screen of a battle royale: the local girl and her ammunition, the maps, the circle's countdown and warning,
// and the buttons for what she has picked up. Open it after her squad has spawned.
class UI_BattleFight : public Engine::Component {
  public:
    using ButtonPtr = Engine::Ref<FightSkillAim>;

    static constexpr int SkillNum = 3;

    static inline Engine::Ref<UI_BattleFight> Ins;
    static inline bool nowIsOut = false; // the warning that she is outside the circle is on

    // These do nothing without a screen.
    static void OutSafeTip(bool isOut);
    static void ShowGameTime(int second);
    static void SetPlayerInfo(int killed, int living);

    void StartFight();
    void SetActive(bool show);
    void SetMiniMapActive(bool show);
    // Shows the seconds that the circle still shrinks, or below 1 of them, those until it begins to.
    void SetCircleTip(int secondsToShrink, int secondsOfShrink);

    // A button has cast its skill: the picked ones are banned until she is free again.
    void CastSkillSet(const ButtonPtr& button);
    // Shows her picked skills on their buttons.
    void SetSkill();
    void ClickReplaceWeapon();

    ButtonPtr Skill1() const { return Skill.at(0); }

    ButtonPtr Skill2() const { return Skill.at(1); }

    ButtonPtr Dodge() const { return Skill.at(2); }

    FightButtons ButtonsForKeys() const;

    // Returns the local squad's leader, or null.
    Engine::Ref<SchoolPlayerController> chickenPlayer() const;

    void Created() override;
    void Enabled() override;
    void Started() override;
    void PhysicsStep() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

    // Set on the prefab.
    std::vector<ButtonPtr> Skill; // two for picked skills, then the dodge
    ButtonPtr weaponShot;
    Engine::Ref<WeaponSwap> weaponSwap;
    Engine::Ref<Engine::Button> btnReplaceWeapon;

    bool SkillCasting = false; // a cast from this screen is running

    DESCRIBE_CLASS(UI_BattleFight, (Engine::Component)) {
        using Self = UI_BattleFight;
        MEMBERS(Self, Ins, nowIsOut, OutSafeTip, ShowGameTime, SetPlayerInfo, StartFight, SetActive, SetMiniMapActive,
                SetCircleTip, CastSkillSet, SetSkill, ClickReplaceWeapon, Skill, weaponShot, weaponSwap,
                btnReplaceWeapon, SkillCasting)
        d.Constant("SkillNum", SkillNum);
        d.Property("Skill1", &Self::Skill1);
        d.Property("Skill2", &Self::Skill2);
        d.Property("Dodge", &Self::Dodge);
        d.Property("chickenPlayer", &Self::chickenPlayer);
    }

  private:
    // The button of a picked skill.
    struct Slot {
        ButtonPtr button;
        Engine::Ref<Engine::SceneObject> pickEffect;
        float effectEndTime = 0; // on the physics clock
        bool hasPlayedEffect = false;
    };

    void FindSlots();
    void Listen(SchoolPlayerController& girl, bool listens);
    void UpdateButtons(const SchoolPlayerController& girl);
    void UpdateWeaponShot(const SchoolPlayerController& girl);
    void BanPickedSkills();
    void ShowSkill(Slot& slot, const std::shared_ptr<GirlSkill>& skill);
    void playSkillPickEff(Slot& slot);
    void OnPickItemControl(int itemId);
    void OnChangeWeapon();
    void UpdateBulletNumber();
    void UpdateReplaceWeaponUI();

    Engine::Ref<Engine::UiText> killedNum;
    Engine::Ref<Engine::UiText> livingNum;
    Engine::Ref<FightTimeAni> timeAni;
    Engine::Ref<FightGirlHead> girlHeadHp;
    Engine::Ref<Engine::Button> btnPause;
    Engine::Ref<Engine::SceneObject> OutSafeTipObj;
    Engine::Ref<Engine::UiText> CircleTip;
    std::optional<WeaponHp> weaponHp;
    std::optional<RoyaleMaps> maps;
    std::array<Slot, 2> slots;

    bool hasMissedChanges = false; // of her loadout, while the screen was hidden
    bool isJump = false;           // at the last frame
    int ReplaceWeaponMaxCD = 0;    // physics steps
    int ReplaceWeaponCurCD = 0;
};
} // namespace Game
