#pragma once
#include "game/hud/controls/FightButtons.h"
#include "game/hud/screen/UIFightInterface.h"
#include <optional>

namespace Game {
class DamageCompent;
class FightKillAni;
class FightSkillAim;

// The door through which battle code and scripts reach the fight's screens; UI_Fight says what each call does. A call
// does nothing on the room server, without its screen, or for a squad that isn't the local player's.
class UI_FightProxy {
  public:
    static std::shared_ptr<TeamFighting> GetUILocalTeam();
    static std::shared_ptr<TeamFighting> GetStateMachineTeam();
    static bool IsServer();

    // Showing and hiding
    static void SetUIFightEnable(bool show);
    static void ShowAll();
    static void HideAll();
    static void ShowContent();
    static void HideContent();
    static void ShowMoveJoy();
    static void HideMoveJoy();
    static void ReflashUI();

    // These three return true on the room server, where nothing keeps a squad from fighting.
    static bool ContentIsActive();
    static bool CanFight();
    static bool MoveJoyIsActive();

    // Notices
    static void WarnStart();
    static void WarnStop();
    static void Warning();
    static void ShowMsg(const std::string& msgId, float time);
    static void ShowStoryMsg(const std::string& key);
    static void OnSkillCutIn(const std::string& imgPath);
    static bool GetObjDieActiveSelf();
    static void SetObjDieActive(bool flag);
    static Engine::Ref<FightKillAni> GetFightKillAniInstance();

    // The clock
    static void ShowTime(bool show);
    static void ShowOrHideTime(bool beginTimer);
    static void ShowGameTime(int second);
    static void TimeUp();

    // Buttons
    static std::vector<Engine::Ref<FightSkillAim>> GetSkills();
    static FightButtons ButtonsForKeys(); // of the screen that shows: on foot, in a vehicle or in a battle royale
    static void SetSkill(const GirlInfoPtr& girlInfo);
    static void OnUseSkillByIdx(int num, std::optional<Engine::Vec2> dir = {});
    static void OnFightSkillUpdate(int idx, float deltaTime);
    static void BanSkillByID(int skillid);
    static void OpenSKillByID(int skillid);
    static void StopFight();
    static void UpdateAutoFight(bool isAuto);

    // Heads. In spite of its name, `isHiden` true shows the head.
    static void ChangeGirl(int girlId, int attributeType);
    static void HideGirl(int girlIdx, bool isHiden);
    static void HaveBuffState(int girlidx, const std::string& iconPath, int skillId, int super, DamageCompent* dmg);
    static void RemoveBuff(int girlIdx, int skillId);
    static void HpShake(const TeamFighting* team, int idx, float rate);

    // The shield bar
    static void ShieldBreak(const TeamFighting* team);
    static void PickShield(const TeamFighting* team, int add);
    static void ShieldShake(const TeamFighting* team, float rate);
    static void OnResurrection(const TeamFighting* team);

    // Online screens
    static void ShowUIFightPvp(bool val);
    static void StartFight();

    // Lets the scripts repair the screens if the HUD layer is missing or hidden.
    static void CheckUIStatus();

    DESCRIBE_CLASS(UI_FightProxy, ()) {
        using Self = UI_FightProxy;
        MEMBERS(Self, GetUILocalTeam, GetStateMachineTeam, IsServer, SetUIFightEnable, ShowAll, HideAll, ShowContent,
                HideContent, ShowMoveJoy, HideMoveJoy, ReflashUI, ContentIsActive, CanFight, MoveJoyIsActive)
        MEMBERS(Self, WarnStart, WarnStop, Warning, ShowMsg, ShowStoryMsg, OnSkillCutIn, GetObjDieActiveSelf,
                SetObjDieActive, GetFightKillAniInstance, ShowTime, ShowOrHideTime, ShowGameTime, TimeUp)
        MEMBERS(Self, GetSkills, SetSkill, OnFightSkillUpdate, BanSkillByID, OpenSKillByID, StopFight, UpdateAutoFight,
                ChangeGirl, HideGirl, HaveBuffState, RemoveBuff, HpShake, ShieldBreak, PickShield, ShieldShake,
                OnResurrection, ShowUIFightPvp, StartFight, CheckUIStatus)
        d.Member("OnUseSkillByIdx", &Self::OnUseSkillByIdx, Engine::Defaults(nullptr));
    }
};
} // namespace Game
