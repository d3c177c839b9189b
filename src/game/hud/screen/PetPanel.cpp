/*
 * Draws the pet's corner of the fight screen. UpdateState polls the pet's controller and hands its
 * hit points to the bar and the number, until it finds the pet dead and shuts itself off for good.
 * Buff icons come and go by separate calls; the polling only advances their sweeps.
 */
#include "game/hud/screen/PetPanel.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/FightHp.h"
#include "game/hud/screen/HudTools.h"

namespace Game {
using namespace Engine;
using Hud::Part;

PetPanel::PetPanel(const Ref<SceneObject>& root, std::shared_ptr<PlayerFightingData> pet)
    : player(std::move(pet)), Dead(Part(root, "Dead")), hpEff(Part<FightHp>(root, "Hp")),
      HpTxt(Part<UiText>(root, "Hp/Text")),
      buffs("PetStateIcon", Part(root, "Buff/Image"), Part(root, "Buff"), /*maxUnsweptSeconds=*/0) {
    hpEff->Fill();
    Hud::Show(root->Child("Hp/Shield"), false);
    Dead->SetActive(false);

    Hud::ShowPlayerText(*Part<UiText>(root, "Name/Text"), player->Name, Hud::MaxNameCharacters);
    Hud::SetPicture(Part<Image>(root, "Portrait/icon"), player->FightIcon);
}

void PetPanel::UpdateState() {
    const auto& unit = player->controller;
    // Without a controller or its damage component, the panel keeps what it last showed.
    if (isDie || !unit || !unit->DamageCom()) return;

    if (unit->IsDead()) {
        ShowDead();
        return;
    }

    buffs.UpdateSweeps(*unit->DamageCom());
    ShowHitPoints(unit->CurrHitPoint(), unit->MaxHitPoint());
}

void PetPanel::ShowDead() {
    isDie = true;
    Dead->SetActive(true);
    Hud::Show(HpTxt, false);
    hpEff->Jump(0);
}

void PetPanel::ShowHitPoints(int current, int maximum) {
    if (current == lastCurHp && maximum == lastMaxHp) return;

    const float rate = Hud::Share(current, maximum);
    // While the stored maximum is 0 there is no old share, so the bar gets the new one twice and
    // has no change to show. Later, going from 80 of 100 to 50 of 100 passes the shares of both
    // pairs.
    hpEff->ShowChange(lastMaxHp == 0 ? rate : Hud::Share(lastCurHp, lastMaxHp), rate);
    HpTxt->SetText(std::to_string(current));
    lastCurHp = current;
    lastMaxHp = maximum;
}

void PetPanel::HaveBuffState(const std::string& iconPath, int skillId, int super, const DamageCompent* dmg) {
    buffs.Show(iconPath, skillId, super, dmg);
}

void PetPanel::RemoveBuff(int skillId) { buffs.Remove(skillId); }
} // namespace Game
