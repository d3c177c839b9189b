/*
 * Runs the life of the fight screen and its clock, notices and visibility. Created finds the parts
 * and makes this screen the current one; Started adds the heads and binds the buttons through
 * SetUp, which ReflashUI can run again. After that, Frame drives buttons, pet and shield bar,
 * while the heads move with the physics step. The static methods act on whichever screen Ins
 * holds, and a screen that has been replaced stops updating and leaves the shared state alone when
 * it is destroyed.
 */
#include "game/hud/screen/UI_Fight.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/config/records/Levels.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/UIDebugAssist.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightAutoCheck.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/notices/FightInfo.h"
#include "game/hud/notices/FightMsg.h"
#include "game/hud/notices/FightStoryMsg.h"
#include "game/hud/notices/FightTimeAni.h"
#include "game/hud/screen/FightGirlHead.h"
#include "game/hud/screen/FightShieldEnergy.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/PetPanel.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/dialogs/UI_Guide.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
using Hud::Show;
using Online::FightConfig;
REGISTER(UI_Fight)
SCRIPT_LIMITS(UI_Fight).NilIfEmpty({"GetSkills"});

constexpr float WarningSeconds = 3;
constexpr int FirstMapWithoutChallenges = 11001;

// Constructor and destructor are defined here because the header only declares PetPanel, and the
// unique_ptr to it needs the complete type to delete it.
UI_Fight::UI_Fight() = default;

UI_Fight::~UI_Fight() = default;

// Life

void UI_Fight::Created() {
    // These four come first, as FindNotices looks up its parts beneath objContent and objBottom.
    objContent = Part(Object(), "Content");
    objMoveJoy = Part(Object(), "MoveJoy");
    objOther = Part(Object(), "Top/Other");
    objBottom = Part(Object(), "Bottom");
    FindNotices();
    FindButtons();
    FindSquadParts();
    FindDeathBanner();

    // A newer screen overwrites Ins while the older one may still exist, which is why Started,
    // Frame and Destroyed compare it with this.
    Ins = this;
    AimArea::Init();
    ShowPet();
    ShowMarkers();
}

void UI_Fight::FindNotices() {
    SkillTip = Part<FightSkillTip>(objContent, "SkillTip");
    hpWarn = Part<HpWarnHandler>(objContent, "HpWarnUI");
    objWarning = Part(objContent, "Warn");
    cutInObj = Part(objContent, "CutIn");
    cutInImg = Part<Image>(cutInObj, "Girl");
    msg = Part<FightMsg>(objBottom, "Msg");
    storyMsg = Part<FightStoryMsg>(objBottom, "StoryMsg");
    timeAni = Part<FightTimeAni>(Object(), "Top/Time");
    timeUp = Part(Object(), "Top/Timeup");
    objProcess = Part(Object(), "Top/Process");
    imgProcess = Part<Image>(objProcess, "Fill");

    for (const ObjectPtr& notice : {SkillTip->Object(), objWarning, cutInObj, msg->Object(), timeUp})
        notice->SetActive(false);
}

void UI_Fight::ShowMarkers() {
    const auto& challenge = GameMode::challengeAttr;
    // The challenge marker needs a map id up to 11000 and a challenge that isn't empty.
    Show(Object()->Child("Challenge"), Map::id() < FirstMapWithoutChallenges && challenge && !challenge->IsEmpty());

    const ObjectPtr debugPanel = Object()->Child("Top/SupportDebug");
    if (!debugPanel || !AssistData::OpenDebugAssist || !Utils::IsEnableGM()) return;
    debugPanel->SetActive(true);
    debugPanel->Add<UIDebugAssist>();
}

void UI_Fight::Started() {
    if (Ins != this) return;

    AddHeads();
    SetUp();
}

void UI_Fight::ReflashUI() {
    if (Ins) Ins->SetUp();
}

void UI_Fight::SetUp() {
    InitSkills();
    ShowEnergyCosts();
    Keyboard::Initialize();
    Handle::Init();
    FollowTutorial();
    BindAutomaticFighters();

    // SetUp can run several times on one screen, so GetOrAdd is used to keep a single
    // FightAutoCheck.
    if (FightConfig::IsOnlineClient() && !FightConfig::isTeamFight()) Object()->GetOrAdd<FightAutoCheck>();
}

void UI_Fight::Frame() {
    if (Ins != this) return;

    for (const ButtonPtr& button : skills) button->OnUpdate();
    weapon->OnUpdate();
    if (pet) pet->UpdateState();
    if (shieldEnergy) shieldEnergy->_FixedUpdate();
}

void UI_Fight::PhysicsStep() {
    if (!Fight::GetLocalTeam()) return;

    for (const auto& head : girlHeads) head->_FixedUpdate();
}

void UI_Fight::LateFrame() { AimArea::LateUpdate(); }

void UI_Fight::Destroyed() {
    // The pet panel and the material belong to this screen, so they go even if another has taken
    // over. Ins and AimArea are shared: clearing them after a replacement would take them from the
    // new screen.
    pet.reset();
    Scene::Destroy(GreyMat);
    if (Ins != this) return; // its successor is open already

    Ins = nullptr;
    AimArea::Destroy();
}

// Showing and hiding

void UI_Fight::SetUIFightEnable(bool enable) {
    if (!Ins) return;

    Ins->Object()->SetActive(enable);
    if (enable) return;
    FightJoystick::onMoveStop();
    // No pointer event exists here, so the release is passed as null.
    Ins->weapon->OnPointerUp(nullptr);
}

void UI_Fight::SetGroupsActive(bool active) {
    if (!Ins) return;

    // The bottom group isn't among these, so hiding them leaves the messages there alone.
    // SetContentActive does include it, but leaves the joystick and the top group as they are.
    for (const ObjectPtr& group : {Ins->objContent, Ins->objMoveJoy, Ins->objOther}) group->SetActive(active);
    UI_Guide::SetGuideActive(active);
}

void UI_Fight::ShowAll() { SetGroupsActive(true); }

void UI_Fight::HideAll() { SetGroupsActive(false); }

void UI_Fight::SetContentActive(bool active) {
    if (!Ins) return;

    Ins->objContent->SetActive(active);
    Ins->objBottom->SetActive(active);
}

void UI_Fight::ShowContent() { SetContentActive(true); }

void UI_Fight::HideContent() { SetContentActive(false); }

void UI_Fight::ShowMoveJoy() {
    if (Ins) Ins->objMoveJoy->SetActive(true);
}

void UI_Fight::HideMoveJoy() {
    if (Ins) Ins->objMoveJoy->SetActive(false);
}

bool UI_Fight::MoveJoyIsActive() { return Ins && Ins->objMoveJoy->IsSwitchedOn(); }

bool UI_Fight::ContentIsActive() { return Ins && Ins->objContent->IsSwitchedOn(); }

// The clock

void UI_Fight::ShowTime(bool show) { Show(timeAni, show); }

void UI_Fight::ShowOrHideTime(bool isShow) {
    if (Ins) Ins->ShowTime(isShow);
}

void UI_Fight::ShowGameTime(int second) {
    if (Ins) Ins->timeAni->SetTime(second);
}

void UI_Fight::TimeUp() {
    // The PvP screen is told even when this screen isn't open. The time-up sign stays hidden in
    // modes where running out of time counts as a success.
    if (UI_FightPvp::Ins) UI_FightPvp::Ins->UpdateAutoFight(/*isAuto=*/false, /*timeUp=*/true);
    if (Ins && !GameMode::isTimeOverSuccess) Ins->timeUp->SetActive(true);
}

// Notices

void UI_Fight::ShowMsg(const std::string& key, float time) {
    if (!Ins) return;

    if (Ins->storyMsg->Object()->IsActive()) Ins->storyMsg->Close();
    Ins->msg->ShowMsg(key, time);
}

void UI_Fight::ShowStoryMsg(const std::string& key) {
    if (!Ins || Ins->msg->Object()->IsActive()) return;

    if (Ins->storyMsg->Object()->IsActive()) Ins->storyMsg->Close();
    Ins->storyMsg->ShowStroyMsg(key);
}

void UI_Fight::SetProcess(float fTime) {
    if (!Ins) return;

    // A share below zero hides the bar just as 0 does.
    Ins->objProcess->SetActive(fTime > 0);
    Ins->imgProcess->SetFillShare(fTime);
}

void UI_Fight::WarnStart() {
    if (!Ins) return;

    Ins->hpWarn->showWarning = true;
    Ins->hpWarn->StartWarn();
}

void UI_Fight::WarnStop() {
    if (!Ins) return;

    Ins->hpWarn->showWarning = false;
    Ins->hpWarn->StopWarn();
}

void UI_Fight::Warning() {
    if (!Ins) return;

    const ObjectPtr sign = Ins->objWarning;
    sign->SetActive(true);
    // A second warning has to cancel the first one's timer. If it comes after 2 seconds, the old
    // timer would hide the sign 1 second later; now it stays for the full 3. The callback holds
    // the sign itself and not Ins, which may be another screen by then.
    Timer::Delete(Ins->warningTimer);
    Ins->warningTimer = Timer::Add(WarningSeconds, {sign, [sign] { sign->SetActive(false); }});
}

void UI_Fight::OnSkillCutIn(const std::string& imgPath) {
    cutInObj->SetActive(false); // so that its animation starts over
    cutInImg->SetSprite(LuaUtils::LoadSprite(imgPath));
    cutInObj->SetActive(true);
}
} // namespace Game
