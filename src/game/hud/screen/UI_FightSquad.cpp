#include "core/events/Timer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/FightGirlHead.h"
#include "game/hud/screen/FightShieldEnergy.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/PetPanel.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
using Hud::Part;
using Hud::Show;
using Online::FightConfig;

constexpr float TeamReviveBarDelay = 1; // seconds

void UI_Fight::FindSquadParts() {
    shieldEnergy = Part<FightShieldEnergy>(Object(), "Top/PlayerHp");
    girlHead = Part(shieldEnergy->Object(), "Region/Girl/Item");
    girlHead->SetActive(false);

    if (!FightConfig::isTeamFight()) return;
    Show(shieldEnergy, false);
    shieldEnergy = nullptr;
}

void UI_Fight::FindDeathBanner() {
    objDie = Part(objContent, "Info/ObjDie");
    dieGroup = objDie->GetOrAdd<CanvasGroup>();

    const auto grey = Hud::OptionalMaterial("Assets/_Game/AssetBundle/Shaders/Shader_major/UI/UI_Color2Grey.mat");
    GreyMat = grey ? grey->Copy() : nullptr;
    Part<Image>(objDie, "Bg")->SetMaterial(GreyMat);
    Part<Image>(objDie, "Icon")->SetMaterial(GreyMat);
}

// The pet

void UI_Fight::ShowPet() {
    const auto player = Fight::GetLocalPlayer();
    if (!player) return;

    const auto isPet = [](const auto& data) { return data && data->IsPet; };
    const auto first = std::ranges::find_if(player->fightData, isPet);
    if (first == player->fightData.end()) return;

    Part(Object(), "Top/Player")->SetActive(true);
    pet = std::make_unique<PetPanel>(Part(Object(), "Top/Player/Player"), *first);
}

PetPanel* UI_Fight::PetPanelOf(int girlIdx) const {
    const auto player = pet ? Fight::GetLocalPlayer() : nullptr;
    if (!player || girlIdx < 0 || girlIdx >= std::ssize(player->fightData)) return nullptr;

    const auto& data = player->fightData[girlIdx];
    return data && data->IsPet ? pet.get() : nullptr;
}

// Heads

// A team fight shows a bar for each player in place of heads.
void UI_Fight::AddHeads() {
    if (FightConfig::isTeamFight()) {
        for (const auto& player : Fight::Players())
            if (HUD_Hp::ins) HUD_Hp::ins->InitTeamFightPlayerHp(player->index);
        return;
    }

    const auto& squad = UIFightInterface::Current;
    for (int index = 0; squad && index < squad->GetGirlsCount(); ++index) {
        const auto girl = squad->GetGirlInfo(index);
        if (girl && !girl->isPet && !girl->isAssist && !HeadOf(index)) AddGirlHead(index);
    }
}

Ref<FightGirlHead> UI_Fight::AddGirlHead(int idx) {
    if (FightConfig::isTeamFight()) return {};

    const ObjectPtr copy = Scene::Copy(girlHead, {.parent = girlHead->Parent()});
    const auto head = copy->Get<FightGirlHead>();
    head->index = idx;
    copy->SetActive(true);
    girlHeads.push_back(head);

    if (HUD_Hp::ins) HUD_Hp::ins->InitPlayerHp(idx);
    return head;
}

Ref<FightGirlHead> UI_Fight::HeadOf(int girlIdx) const {
    const auto found = std::ranges::find_if(girlHeads, [&](const auto& head) { return head->index == girlIdx; });
    return found == girlHeads.end() ? nullptr : *found;
}

void UI_Fight::ChangeGirl(int girlId, int attributeType, int changeIdx) {
    auto head = HeadOf(changeIdx);
    if (!head)
        head = AddGirlHead(changeIdx);
    else if (HUD_Hp::ins)
        HUD_Hp::ins->InitPlayerHp(changeIdx); // the old bar followed a body that is gone
    if (!head) return;

    Show(head, true);
    head->ChangeGirl(girlId, attributeType);
}

void UI_Fight::HideGirl(int changeIdx) { HideGirl(changeIdx, /*isShown=*/false); }

void UI_Fight::HideGirl(int girlIdx, bool isShown) { Show(HeadOf(girlIdx), isShown); }

void UI_Fight::HaveBuffState(int girlIdx, const std::string& iconPath, int skillId, int super, DamageCompent* dmg) {
    if (skillId < 1 || iconPath.empty()) return;

    if (const auto head = HeadOf(girlIdx)) head->HaveBuffState(iconPath, skillId, super, dmg);
    if (PetPanel* panel = PetPanelOf(girlIdx)) panel->HaveBuffState(iconPath, skillId, super, dmg);
}

void UI_Fight::RemoveBuff(int girlIdx, int skillId) {
    if (const auto head = HeadOf(girlIdx)) head->RemoveBuff(skillId);
    if (PetPanel* panel = PetPanelOf(girlIdx)) panel->RemoveBuff(skillId);
}

void UI_Fight::HpShake(int idx, float rate) {
    if (const auto head = Ins ? Ins->HeadOf(idx) : nullptr) head->HpShake(rate);
}

static void ShowUnitBar(int girlIdx) {
    if (HUD_Hp::ins) HUD_Hp::ins->ShowHp(girlIdx);
}

// When the whole team comes back, the bar over the girl waits until she has got up.
static void ShowUnitBarLater(const Ref<FightGirlHead>& head) {
    head->OnlineHideHp = true;
    const auto show = [head] {
        ShowUnitBar(head->index);
        head->OnlineHideHp = false;
    };
    Timer::Add(TeamReviveBarDelay, {head, show});
}

void UI_Fight::PlayerReborn(int idx, bool IsTeam) {
    const auto head = Ins ? Ins->HeadOf(idx) : nullptr;
    if (head) head->PlayerReborn();

    if (!IsTeam)
        ShowUnitBar(idx);
    else if (head)
        ShowUnitBarLater(head);

    if (const ButtonPtr button = Ins ? Ins->SkillAt(idx) : nullptr) {
        button->SetFillEff(IsTeam);
        button->SetIsPlay(false);
    }
}

// The shield bar

void UI_Fight::ShieldBreak() {
    if (shieldEnergy) shieldEnergy->ShieldBreak(/*leaderID=*/0);
}

void UI_Fight::PickShield(int add) {
    if (shieldEnergy) shieldEnergy->OnPickShield(add);
}

void UI_Fight::OnResurrection() {
    if (shieldEnergy) shieldEnergy->OnResurrection();
}
} // namespace Game
