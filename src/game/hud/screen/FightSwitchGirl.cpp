/*
 * Drives a button from the GirlInfo that SetGirlIdx fetches from the current fight interface.
 * OnUpdate then polls that record, first for death, then for the bars and the time left, and
 * CountDown lifts the tint when nothing blocks the button. The record is shared: this code writes
 * `active` and runs `cdTime` down in it. Calls that need the interface do nothing while there is
 * none.
 */
#include "game/hud/screen/FightSwitchGirl.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"
#include "game/hud/screen/HudTools.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/layout/UIDepth.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightSwitchGirl)

constexpr int ReadyEffectOrder = 6;

void FightSwitchGirl::Created() {
    mask = Part<Image>(Object(), "Mask");
    imgHp = Part<Image>(Object(), "HP/Full");
    imgMp = Part<Image>(Object(), "MP/Full");
    txtCD = Part<UiText>(Object(), "TxtCD");
    objFailed = Part(Object(), "PicFailed");
    // The list is taken once, so the ready effect, which is attached later, is never tinted.
    imgChildren = Object()->AllBelow<Image>();
    btn = Object()->GetOrAdd<Button>();

    btn->OnClick().Add(this, &FightSwitchGirl::OnClick);
    mask->SetFillShare(0);
    txtCD->SetText("");
}

// Binding the same place again does nothing, even if another girl stands there now. NoGirl differs
// from any real place, so the first binding goes through.
void FightSwitchGirl::SetGirlIdx(int idx) {
    if (!UIFightInterface::Current || idx == curGirlIdx) return;

    curGirlIdx = idx;
    info = UIFightInterface::Current->GetGirlInfo(idx);
    SetActive(HaveData());
    if (!info) return;

    // Clears what a dead girl bound before has left on the button. It needs `info`, which
    // IsBlocked reads.
    ShowDead(false);
    ShowPictures();
    if (!switchSkillEff) MakeReadyEffect();
}

void FightSwitchGirl::ShowPictures() {
    if (const auto& card = info->mainCard) {
        Hud::SetPicture(Part<Image>(Object(), "IconMask/Icon"), card->TemplateInfo()->IconId);
        Hud::SetPicture(Part<Image>(Object(), "Nature/Icon"), card->IconAttributeType_HUD());
    }
    if (info->weapon) Hud::SetPicture(Part<Image>(Object(), "Equip/Icon"), info->weapon->IconWeaponType());
}

// Runs once a girl is bound, and again at a later binding if the prefab couldn't be made. The
// effect starts hidden, and OnUpdate decides when it shows.
void FightSwitchGirl::MakeReadyEffect() {
    switchSkillEff = Panels::Instantiate("Particle/other/G4_UI/other/e_ui_switchbutton.prefab");
    if (!switchSkillEff) return;

    Utils::setLayer(switchSkillEff, Layers::UI);
    Hud::Attach(switchSkillEff, Object());
    switchSkillEff->SetActive(false);
    switchSkillEff->GetOrAdd<UIDepth>()->SetOrder(ReadyEffectOrder, /*ui=*/false, /*overrides=*/true);
}

void FightSwitchGirl::SetActive(bool active) {
    Object()->SetActive(active);
    if (info) info->active = active;
}

void FightSwitchGirl::SetWaitTime(float time) {
    waitTime = time;
    if (time > 0) EnterCD();
}

void FightSwitchGirl::Tint(Color color) {
    for (const ImagePtr& image : imgChildren) image->SetColor(color);
}

void FightSwitchGirl::EnterCD() {
    Tint(colorDown);
    bCD = true;
}

void FightSwitchGirl::EndCD() {
    txtCD->SetText("");
    Tint(Color::White);
    bCD = false;
}

void FightSwitchGirl::ShowDead(bool dead) {
    objFailed->SetActive(dead);
    // The rest runs only on a change, so a dead girl's button isn't tinted anew in every frame.
    // One who comes back during a cool-down stays tinted until CountDown ends it.
    if (std::exchange(bDead, dead) == dead) return;

    mask->SetFillShare(dead ? 1 : 0);
    if (dead)
        EnterCD();
    else if (!IsBlocked())
        EndCD();
}

void FightSwitchGirl::OnUpdate() {
    if (!info || !UIFightInterface::Current) return;

    // This stands before the return for a dead girl, because the tint that her death sets is what
    // hides the effect, from the next call on.
    Hud::Show(switchSkillEff, !bCD && info->maxSkillTime >= 0 && info->nextSkillTime <= Time::Now());
    ShowDead(info->dead);
    // Her bars and both timers stand still while she is dead, and go on from there if she returns.
    if (bDead) return;

    imgHp->SetFillShare(UIFightInterface::Current->GetHpPer(curGirlIdx));
    imgMp->SetFillShare(UIFightInterface::Current->GetMpPer(curGirlIdx));
    if (IsBlocked()) CountDown();
}

// Both timers run at once, so the longer one decides: a wait of 1 s during a cool-down of 5 s adds
// nothing. The wait alone moves neither mask nor text. With 4 s left of 10, the mask covers 0.4.
void FightSwitchGirl::CountDown() {
    if (waitTime > 0) waitTime -= Time::Delta();

    if (info->cdTime > 0) {
        const float share = Hud::Share(info->cdTime, info->maxCdTime);
        info->cdTime -= Time::Delta();
        mask->SetFillShare(info->cdTime > 0 ? share : 0);
        txtCD->SetText(info->cdTime > 0 ? Hud::CountdownText(info->cdTime) : "");
    }

    if (IsBlocked()) return;
    btn->SetInteractable(true);
    EndCD();
}

// Asks the record and not `bDead`, which is only as fresh as the last OnUpdate. A click on a
// blocked button is dropped without a message.
void FightSwitchGirl::OnClick() {
    if (!info || !UIFightInterface::Current) return;

    if (info->dead)
        MessageBox::Simple(Localization::Get("ui.UI_Fight.GirlDeath"));
    else if (!IsBlocked())
        UIFightInterface::Current->ApplySwitchGirl(curGirlIdx);
}
} // namespace Game
