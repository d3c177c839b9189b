#pragma once
#include "game/hud/controls/FightButtons.h"
#include "game/hud/screen/UIFightInterface.h"
#include <optional>

namespace Engine {
class CanvasGroup;
class Image;
class Material;
} // namespace Engine

namespace Game {
class DamageCompent;
class FightGirlHead;
class FightMsg;
class FightShieldEnergy;
class FightSkillAim;
class FightSkillTip;
class FightStoryMsg;
class FightTimeAni;
class HpWarnHandler;
class PetPanel;
class SupportButton;

// The screen of single-player and team fights: heads, shield bar, buttons, clock and notices. Scripts open and close it
// by the name "UI_Fight", also in the middle of a level. Battle code reaches it through UI_FightProxy. The static
// methods do nothing, or return false, while there is no screen.
class UI_Fight : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ButtonPtr = Engine::Ref<FightSkillAim>;

    static constexpr int MoveSkillIndex = 3; // among the skill buttons; those before it belong to the girls

    static inline Engine::Ref<UI_Fight> Ins;
    static inline bool isAutoFight = false; // as it was last shown

    UI_Fight();
    ~UI_Fight() override;

    // Showing and hiding (UI_Fight.cpp)

    // Hiding the screen also lets go of the joystick and the fire button.
    static void SetUIFightEnable(bool enable);
    static void ShowAll();
    static void HideAll();
    static void ShowContent();
    static void HideContent();
    static void ShowMoveJoy();
    static void HideMoveJoy();
    static bool MoveJoyIsActive();
    static bool ContentIsActive();

    // Binds the buttons anew; the heads stay.
    static void ReflashUI();

    // Clock and notices (UI_Fight.cpp)

    void ShowTime(bool show);
    static void ShowOrHideTime(bool isShow);
    static void ShowGameTime(int second);
    static void TimeUp();

    // A girl's message replaces a story message; a story message is dropped while a girl's is showing.
    static void ShowMsg(const std::string& key, float time);
    static void ShowStoryMsg(const std::string& key);

    // Shows the progress bar filled to this share, or hides it at 0.
    static void SetProcess(float fTime);

    // The pulsing frame.
    static void WarnStart();
    static void WarnStop();

    // Shows the warning sign for three seconds.
    static void Warning();
    void OnSkillCutIn(const std::string& imgPath);

    // Buttons (UI_FightButtons.cpp)

    ButtonPtr SkillGirl1() const { return SkillAt(0); }

    ButtonPtr SkillGirl2() const { return SkillAt(1); }

    ButtonPtr SkillGirl3() const { return SkillAt(2); }

    ButtonPtr SkillMove() const { return SkillAt(MoveSkillIndex); }

    static std::vector<ButtonPtr> GetSkills();
    FightButtons ButtonsForKeys() const;
    void InitSkills();

    // Binds the button at `changeIdx`, and the move button, to the skills of a girl.
    void SetSkill(const GirlInfoPtr& girlInfo, int changeIdx);
    void RemoveSkill(int changeIdx);
    static void SetSkillMoveInfo(const TeamFighting* team, const GirlSkillPtr& info);
    static void BanSkillByID(int skillID);
    static void OpenSkillByID(int skillID);

    // Casts the skill of a button as a key would.
    static void OnUseSkillByIdx(int idx, std::optional<Engine::Vec2> dir = {});
    static void OnFightSkillUpdate(int idx, float deltaTime);

    // Hears whether a girl could cast a skill.
    void OnNotifyUseSkillRet(bool success, int skillid, int girlIndex);

    // Scripts call it; the buttons don't depend on the energy.
    void CheckEnergy(int curEnergy) {}

    static bool CanFight();

    // Lets go of all buttons without casting. The online form also stops the attack and the move.
    static void StopFight();
    static void OnlineStopFight();

    // Ends a fire that was toggled on.
    static void ClearOnOffFireState();

    // Toggles the cool-down debugger, in packages with GM tools.
    static void SwitchDebugSkill();

    // Automatic fighting (UI_FightButtons.cpp). The room answers a request by UpdateAutoFight.

    // Asks for the opposite of what is shown.
    static void AutoFight();

    // Tells the player instead if automatic fighting is still locked.
    static void RequestAutoFight(bool isAuto);
    void CloseAutoFight();
    void UpdateAutoFight(bool isAuto);

    void OnClickBtnAuto() { AutoFight(); }

    // The support girl's button (UI_FightButtons.cpp)

    void SetSupportMask(float rate);
    void SetSupportDisable();

    // Heads and the shield bar (UI_FightSquad.cpp). Heads are picked by their girl's index in the squad.

    // Returns null in a team fight, which has no heads.
    Engine::Ref<FightGirlHead> AddGirlHead(int idx);
    void ChangeGirl(int girlId, int attributeType, int changeIdx);
    void HideGirl(int changeIdx);
    void HideGirl(int girlIdx, bool isShown);
    void HaveBuffState(int girlIdx, const std::string& iconPath, int skillId, int super, DamageCompent* dmg);
    void RemoveBuff(int girlIdx, int skillId);
    static void HpShake(int idx, float rate);
    static void PlayerReborn(int idx, bool IsTeam);

    void ShieldBreak();
    void PickShield(int add);
    void OnResurrection();

    void Created() override;
    void Started() override;
    void Frame() override;
    void PhysicsStep() override;
    void LateFrame() override;
    void Destroyed() override;

    Engine::Ref<FightSkillTip> SkillTip;
    Engine::Ref<FightShieldEnergy> shieldEnergy; // null in team fights
    std::vector<Engine::Ref<FightGirlHead>> girlHeads;
    ObjectPtr objDie; // the banner of a girl's death
    Engine::Ref<Engine::CanvasGroup> dieGroup;
    ButtonPtr weapon; // the fire button

    DESCRIBE_CLASS(UI_Fight, (Engine::Component)) {
        using Self = UI_Fight;
        MEMBERS(Self, Ins, isAutoFight, SkillTip, shieldEnergy, girlHeads, objDie, dieGroup, weapon)
        MEMBERS(Self, SetUIFightEnable, ShowAll, HideAll, ShowContent, HideContent, ShowMoveJoy, HideMoveJoy,
                MoveJoyIsActive, ContentIsActive, ReflashUI, ShowTime, ShowOrHideTime, ShowGameTime, TimeUp, ShowMsg,
                ShowStoryMsg, SetProcess, WarnStart, WarnStop, Warning, OnSkillCutIn)
        MEMBERS(Self, GetSkills, InitSkills, SetSkill, RemoveSkill, SetSkillMoveInfo, BanSkillByID, OpenSkillByID,
                OnFightSkillUpdate, OnNotifyUseSkillRet, CheckEnergy, CanFight, StopFight, OnlineStopFight,
                ClearOnOffFireState, SwitchDebugSkill, AutoFight, CloseAutoFight, UpdateAutoFight, OnClickBtnAuto,
                SetSupportMask, SetSupportDisable)
        MEMBERS(Self, AddGirlHead, ChangeGirl, HaveBuffState, RemoveBuff, HpShake, PlayerReborn, ShieldBreak,
                PickShield, OnResurrection)
        d.Member("OnUseSkillByIdx", &Self::OnUseSkillByIdx, Engine::Defaults(nullptr));
        d.Member("HideGirl", Engine::Overload<void(int)>(&Self::HideGirl));
        d.Member("HideGirl", Engine::Overload<void(int, bool)>(&Self::HideGirl));
        d.Property("SkillGirl1", &Self::SkillGirl1);
        d.Property("SkillGirl2", &Self::SkillGirl2);
        d.Property("SkillGirl3", &Self::SkillGirl3);
        d.Property("SkillMove", &Self::SkillMove);
    }

  private:
    void FindNotices();
    void FindButtons();
    void FindSquadParts();
    void FindDeathBanner();
    void ShowPet();
    void ShowMarkers();
    void AddHeads();
    void SetUp();
    void ShowEnergyCosts();
    void FollowTutorial();
    void BindAutomaticFighters();
    static void SetGroupsActive(bool active);
    static void SetContentActive(bool active);

    ButtonPtr SkillAt(int index) const;
    Engine::Ref<FightGirlHead> HeadOf(int girlIdx) const;
    PetPanel* PetPanelOf(int girlIdx) const;

    ObjectPtr objContent;
    ObjectPtr objMoveJoy;
    ObjectPtr objOther;
    ObjectPtr objBottom;

    Engine::Ref<FightTimeAni> timeAni;
    Engine::Ref<HpWarnHandler> hpWarn;
    Engine::Ref<FightMsg> msg;
    Engine::Ref<FightStoryMsg> storyMsg;
    ObjectPtr timeUp;
    ObjectPtr objWarning;
    std::uint32_t warningTimer = 0;
    ObjectPtr objProcess;
    Engine::Ref<Engine::Image> imgProcess;
    ObjectPtr cutInObj;
    Engine::Ref<Engine::Image> cutInImg;

    std::vector<ButtonPtr> skills;
    ObjectPtr objAuto;
    ObjectPtr objHand;
    ObjectPtr objChat;
    Engine::Ref<SupportButton> support;

    ObjectPtr girlHead; // the hidden original of the heads
    Engine::Ref<Engine::Material> GreyMat;
    std::unique_ptr<PetPanel> pet;
};
} // namespace Game
