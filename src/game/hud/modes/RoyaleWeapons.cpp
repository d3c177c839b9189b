/*
 * Shows the local player's ammunition and carried weapons, and handles the button that changes
 * weapon. Both classes fetch the leader's controller anew through LocalGirl at each use, so they
 * keep no reference to a girl who may be replaced. A click on the button is held back by
 * canSwapWeapon, which a timer sets again after the configured wait.
 */
#include "game/hud/modes/RoyaleWeapons.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/HudTools.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/ui/dialogs/MessageBox.h"

using namespace Engine;
using namespace Game;
REGISTER(WeaponSwap)

constexpr float PressedSeconds = 0.1f;

// Returns null while there is no local team or it has no leader; the callers check for that.
static Ref<SchoolPlayerController> LocalGirl() {
    const auto team = Fight::GetLocalTeam();
    return team && team->leader ? team->leader->playerController : nullptr;
}

WeaponHp::WeaponHp(const Ref<SceneObject>& root)
    : weaponHp(Hud::Part<Image>(root, "Mask/Hp/Icon")), weaponNum(Hud::Part<UiText>(root, "Txt")) {
    weaponHp->SetKind(ImageKind::Filled);
}

int WeaponHp::bulletNum() const {
    const auto girl = LocalGirl();
    return girl ? girl->GetBulletNumber() : 0;
}

void WeaponHp::Show(int bullets) const {
    weaponNum->SetText(std::to_string(bullets));
    // The fill is measured against weaponMax, whatever the weapon: 25 bullets fill a quarter of
    // the gauge.
    weaponHp->SetFillShare(Hud::Share(bullets, weaponMax));
}

void WeaponSwap::Created() {
    btn->OnClick().Add({this, &WeaponSwap::ClickChangeWeapon});
    weaponSwapCD = Configure::Get("Online", "ECWeaponSwapCD", 0);
}

void WeaponSwap::Started() {
    for (const auto& icon : weaponIcons) icon->SetEnabled(false);
    Pressed->SetEnabled(false);
}

void WeaponSwap::ClickChangeWeapon() {
    const auto girl = LocalGirl();
    if (!girl) return;
    // A swap is refused both during the wait and while she casts a skill, with the same message.
    if (!canSwapWeapon || girl->IsSkill()) {
        MessageBox::Simple("CD中，不允许切换");
        return;
    }

    Pressed->SetEnabled(true);
    Timer::Add(PressedSeconds, {this, [this] { Pressed->SetEnabled(false); }});
    // Locked before the girl is told to swap, so a further click during the wait ends at the check
    // above. The shorter timer only ends the pressed look.
    canSwapWeapon = false;
    Timer::Add(weaponSwapCD, {this, [this] { canSwapWeapon = true; }});
    girl->ClickChangeWeapon();
}

void WeaponSwap::UpdateWeaponInfo() {
    // Without a girl the icons stay as they were.
    if (const auto girl = LocalGirl()) Show(girl->GetWeapons(), girl->GetWeaponIndexNow());
}

void WeaponSwap::Show(const std::vector<std::shared_ptr<WeaponItem>>& weapons, std::size_t inHand) const {
    for (std::size_t i = 0; i < weaponIcons.size(); ++i) {
        weaponIcons[i]->SetEnabled(i < weapons.size());
        // The index wraps round, so the icons follow the order of swapping: with three weapons and
        // number 2 in hand they show 2, 0, 1. The size check also keeps an empty list away from
        // the division by zero in the remainder.
        if (i < weapons.size())
            Hud::SetPicture(weaponIcons[i], weapons[(inHand + i) % weapons.size()]->TemplateInfo()->IconId);
    }
}
