#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/account/Player.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/controls/SupportButton.h"
#include "game/hud/screen/FightShieldEnergy.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
using Hud::Show;

constexpr int FirstPetId = 300; // from this girl id on, a member has no skill button

static bool IsTutorial() { return Map::id() == SingleFighting::Level1_0; }

void UI_Fight::FindButtons() {
    const ObjectPtr group = Part(objContent, "Shooter/Btns/Skills");
    for (const char* name : {"Skill2", "Skill1", "SkillGirl", "Skill3"})
        skills.push_back(Part<FightSkillAim>(group, name));
    weapon = Part<FightSkillAim>(group, "Weapon");

    objAuto = Part(objOther, "BtnAuto/ImgAuto");
    objHand = Part(objOther, "BtnAuto/ImgHand");
    objChat = Part(objOther, "BtnChat");
    const auto autoButton = Part<Button>(objOther, "BtnAuto");
    autoButton->OnClick().Add(this, &UI_Fight::OnClickBtnAuto);
    Show(autoButton, !IsTutorial());

    support = Part(Object(), "Top/Support")->GetOrAdd<SupportButton>();
    support->Init();
}

UI_Fight::ButtonPtr UI_Fight::SkillAt(int index) const {
    return index >= 0 && index < std::ssize(skills) ? skills[index] : nullptr;
}

std::vector<UI_Fight::ButtonPtr> UI_Fight::GetSkills() { return Ins ? Ins->skills : std::vector<ButtonPtr>(); }

FightButtons UI_Fight::ButtonsForKeys() const {
    return {.fire = weapon->Object(),
            .dash = SkillMove()->Object(),
            .skills = {SkillGirl1()->Object(), SkillGirl2()->Object(), SkillGirl3()->Object()}};
}

// Binding

void UI_Fight::InitSkills() {
    objDie->SetActive(false);
    Show(SkillMove(), true);
    const auto& squad = UIFightInterface::Current;
    if (!squad) return;

    if (const auto first = squad->GetGirlInfo(0))
        SkillMove()->SetSkillInfo(first->GetMoveSkill(), first->attributeType, 0);

    for (int index = 0; index < MoveSkillIndex; ++index) {
        const auto girl = squad->GetGirlInfo(index);
        const auto skill = girl && girl->girlId < FirstPetId ? girl->GetTacticalSkill() : nullptr;
        if (skill) skills[index]->SetSkillInfo(skill, girl->attributeType, index);
        Show(skills[index], skill && skill->skillId > 0);
    }
}

void UI_Fight::ShowEnergyCosts() {
    for (const ButtonPtr& button : skills) {
        const auto label = Hud::OptionalPart<UiText>(button->Object(), "EnergyNum");
        if (!label || !button->skill || button->skill->maxEnergy <= 0) continue;

        label->SetText(std::to_string(button->skill->maxEnergy));
        Show(label, true);
    }
}

// The first level reveals the controls one by one.
void UI_Fight::FollowTutorial() {
    if (!IsTutorial()) return;

    const auto hasLearnt = [](const char* step) { return Lua::Call<bool>("GuideManager.IsGuideCompleteForCS", step); };
    Show(weapon, hasLearnt("fire"));
    Show(SkillGirl2(), hasLearnt("skill1"));

    const bool knowsGreatSkill = hasLearnt("bigskill");
    Show(SkillGirl1(), knowsGreatSkill);
    Show(SkillMove(), knowsGreatSkill);
    if (shieldEnergy) Show(shieldEnergy->Object()->Child("Energy"), hasLearnt("shield1-1"));
}

void UI_Fight::SetSkill(const GirlInfoPtr& girlInfo, int changeIdx) {
    const ButtonPtr button = SkillAt(changeIdx);
    const auto skill = girlInfo ? girlInfo->GetTacticalSkill() : nullptr;
    if (!button || !skill) return;

    if (button->Isbanned && button->skill != skill) button->OpenSkill(); // the ban was on the girl before her
    Show(button, skill->skillId > 0);
    button->SetSkillInfo(skill, girlInfo->attributeType, changeIdx);
    SkillMove()->SetSkillInfo(girlInfo->GetMoveSkill(), emAttributeType::Amont, /*girlIdx=*/-1);
}

void UI_Fight::RemoveSkill(int changeIdx) { Show(SkillAt(changeIdx), false); }

void UI_Fight::SetSkillMoveInfo(const TeamFighting* team, const GirlSkillPtr& info) {
    if (Ins && team && team->IsLocalTeam() && info)
        Ins->SkillMove()->SetSkillInfo(info, emAttributeType::Amont, info->girlidx);
}

void UI_Fight::BanSkillByID(int skillID) {
    for (const ButtonPtr& button : GetSkills())
        if (button->GetSkillId() == skillID) button->BanSkill();
}

void UI_Fight::OpenSkillByID(int skillID) {
    for (const ButtonPtr& button : GetSkills())
        if (button->GetSkillId() == skillID) button->OpenSkill();
}

// Casting

void UI_Fight::OnUseSkillByIdx(int idx, std::optional<Vec2> dir) {
    if (const ButtonPtr button = Ins ? Ins->SkillAt(idx) : nullptr) button->FireSkill(/*isKeybord=*/true, dir);
}

void UI_Fight::OnFightSkillUpdate(int idx, float deltaTime) {
    if (const ButtonPtr button = Ins ? Ins->SkillAt(idx) : nullptr) button->OnFightUpdate(deltaTime);
}

// Every girl reports the squad's move. Returns true for the first success alone.
static bool IsFirstSuccessOfMove(TeamFighting& team) {
    return team.IsCastMovingSkill && !std::exchange(team.IsCastMovingSkillSuccess, true);
}

void UI_Fight::OnNotifyUseSkillRet(bool success, int skillid, int girlIndex) {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    if (!success) {
        if (++team->moveCount >= team->AliveGirlCount) team->IsCastMovingSkill = false;
        return;
    }

    const bool isSquadMove = skillid == TeamFighting::MoveSkillId && TeamFighting::IsOpen;
    for (const ButtonPtr& button : skills)
        if (button->GetSkillId() == skillid && (!isSquadMove || IsFirstSuccessOfMove(*team))) button->EnterCD();

    if (const auto player = team->roomPlayer.lock()) LevelLog::OnUseSkill(player->index, skillid, girlIndex);
}

bool UI_Fight::CanFight() { return Ins && Ins->weapon->IsActive(); }

void UI_Fight::StopFight() {
    if (!Ins) return;

    Ins->weapon->OnPointerUp(nullptr);
    for (const ButtonPtr& button : Ins->skills) button->OnPointerUp(nullptr);
}

void UI_Fight::OnlineStopFight() {
    StopFight();
    FightJoystick::StopAttack();
    FightJoystick::StopMove();
}

void UI_Fight::ClearOnOffFireState() {
    if (Ins) Ins->weapon->StopFiring();
}

void UI_Fight::SwitchDebugSkill() {
    if (SkillCDDebuger::Ins && Utils::IsEnableGM()) SkillCDDebuger::Ins->TouchSkillCD();
}

// Automatic fighting

static void SendAutoFight(bool isAuto) {
    const auto player = Fight::GetLocalPlayer();
    if (player && player->localStatus) player->localStatus->LocalAutoController().Update(isAuto);
}

void UI_Fight::AutoFight() { RequestAutoFight(!isAutoFight); }

void UI_Fight::RequestAutoFight(bool isAuto) {
    if (GameMode::CanAutoFight || !Player::me || Player::me->isOffline)
        SendAutoFight(isAuto);
    else
        Lua::Call("SystemUnlock.ShowUnlockMsg", "UI_UnlockAutoFight");
}

void UI_Fight::CloseAutoFight() { SendAutoFight(false); }

void UI_Fight::UpdateAutoFight(bool isAuto) {
    isAutoFight = isAuto;
    objHand->SetActive(!isAuto);
    objAuto->SetActive(isAuto);
    objChat->SetActive(isAuto && !Online::FightConfig::IsOnline());

    GameMode::SetIsAutoFight(isAuto);
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyUpdateAutoFight, {isAuto});
}

void UI_Fight::BindAutomaticFighters() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    UpdateAutoFight(team->bAutoController);
    for (const auto& member : team->members)
        if (member && member->autoController) member->autoController->SetSkill();
}

// The support girl

void UI_Fight::SetSupportMask(float rate) { support->SetMask(rate); }

void UI_Fight::SetSupportDisable() { support->SetSpent(); }
} // namespace Game
