/*
 * Keeps one head on the fight screen in step with the team member at `index`. Nothing reports hit
 * points to it: _FixedUpdate reads them from the girl, compares them with the last values, and
 * from the difference drives the bar, the hurt portrait and the bar over her body. Death and
 * revival are noticed in the same way, with the Die mark and isDie as state. Buff icons come in by
 * calls from outside and are held in a BuffIcons that is made on first use.
 */
#include "game/hud/screen/FightGirlHead.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/FightHp.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/ui/animation/DoTweenHelpter.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
using Hud::Show;
REGISTER(FightGirlHead)

constexpr const char* AttributeIcons[Hud::GirlAttributeCount] = {
    "UI/UI_Fight/fight_icon_sp1", "UI/UI_Fight/fight_icon_sp2", "UI/UI_Fight/fight_icon_sp3",
    "UI/UI_Fight/fight_icon_spwhite", "UI/UI_Fight/fight_icon_spblack"};

constexpr float HurtPortraitSeconds = 0.3f;
constexpr float UnitBarSeconds = 2; // after the last change
constexpr float MaxUnsweptBuffSeconds = 1;

constexpr float MinShakeRate = 0.01f;
constexpr float ShakeSeconds = 0.3f;
// The shake for a rate of 1. HpShake scales it down, so 0.5 gives 52.5 by 13.125.
constexpr Vec3 FullShake{105, 26.25f, 0};
constexpr int ShakeVibrations = 50;

constexpr float BannerSeconds = 2;
constexpr float BannerSlideSeconds = 0.5f;
constexpr Vec2 BannerSlide{0, 20};

void FightGirlHead::Created() {
    Icon = Part<Image>(Object(), "Image/Icon");
    IconRed = Part<Image>(Icon->Object(), "IconRed");
    Nature = Hud::OptionalPart<Image>(Object(), "ImgNature");
    Red = Part(Object(), "Red");
    Die = Part(Object(), "Die");
    Hp = Part<FightHp>(Object(), "Hp");
    HpTxt = Part<UiText>(Object(), "Text");
    HpRect = Hp->Object()->Get<UiRect>();
    orgPos = HpRect->AnchoredPosition();

    Hp->Jump(1);
    for (const ObjectPtr& mark : {Red, Die, IconRed->Object()}) mark->SetActive(false);
}

void FightGirlHead::Started() {
    const auto info = UIFightInterface::Current ? UIFightInterface::Current->GetGirlInfo(index) : nullptr;
    // A head without a girl in its place is switched off.
    if (!info) {
        Object()->SetActive(false);
        return;
    }

    Buffs();
    // A portrait that ChangeGirl has already set is kept.
    if (!iconNormal) ShowGirl("UI/UI_FightNpc", info->girlId, static_cast<int>(info->attributeType));
    HpTxt->SetText(Utils::FormatString(std::to_string(info->startHp)));
    if (const auto girl = Girl(); girl && girl->IsHide) Object()->SetActive(false);
}

void FightGirlHead::Destroyed() { buffs.reset(); }

// Looked up anew each time, so a changed member is noticed. Null if the team, the member or her
// controller is missing.
Ref<SchoolPlayerController> FightGirlHead::Girl() const {
    const auto team = Fight::GetLocalTeam();
    const auto member = team ? team->GetMember(index) : nullptr;
    return member ? member->playerController : nullptr;
}

// The portrait

void FightGirlHead::ShowGirl(std::string_view folder, int girlId, int attributeType) {
    // Girl 7 loads icon_girl_07.png and icon_girl_07_hurt.png from the folder.
    iconNormal = UIFightInterface::LoadSprite(Text::Format("{0}/icon_girl_{1:D2}.png", folder, girlId));
    iconHurt = UIFightInterface::LoadSprite(Text::Format("{0}/icon_girl_{1:D2}_hurt.png", folder, girlId));
    ShowPortrait(iconNormal);

    // The check also guards the index into AttributeIcons. With another attribute the old icon
    // stays.
    if (Hud::IsGirlAttribute(static_cast<emAttributeType>(attributeType)))
        Hud::SetPicture(Nature, AttributeIcons[attributeType]);
}

void FightGirlHead::ShowPortrait(const SpritePtr& portrait) {
    Icon->SetSprite(portrait);
    IconRed->SetSprite(portrait);
}

void FightGirlHead::ChangeGirl(int girlId, int attributeType) {
    // Has to come before ShowGirl, because it puts the old iconNormal back on show.
    if (Die->IsSwitchedOn()) PlayerReborn(); // she takes the place of a fallen girl

    ShowGirl("Npc", girlId, attributeType);
    ShowPortrait(UIFightInterface::LoadSprite(Text::Format("Npc/icon_n_girl{0}.png", girlId)));
    Buffs().Clear();
}

void FightGirlHead::SetGrey(bool grey) {
    const Ref<Material> material = grey ? Hud::GreyMaterial() : nullptr;
    Icon->SetMaterial(material);
    if (Nature) Nature->SetMaterial(material);
}

void FightGirlHead::OnPlayerHurt() {
    noHurtTime = 0;
    ShowPortrait(iconHurt);

    const auto recover = [this] {
        // A girl who died in the meantime keeps the hurt portrait.
        if (!isDie) ShowPortrait(iconNormal);
    };
    // Each new hit starts the wait afresh, or the timer of an earlier one would end the hurt
    // portrait too soon.
    Timer::Delete(hurtTimer);
    hurtTimer = Timer::Add(HurtPortraitSeconds, {this, recover});
}

// Hit points

void FightGirlHead::_FixedUpdate() {
    const auto girl = Object()->IsActive() ? Girl() : nullptr;
    if (!girl || !girl->DamageCom()) return;

    if (girl->IsDead()) {
        if (isDie) return;
        // The head turns grey at once, but the banner serves all heads. While it shows another
        // girl, isDie stays false and each update tries again, so deaths at the same time are
        // shown one after another.
        if (!Die->IsSwitchedOn()) ShowDead();
        if (UI_Fight::Ins && !UI_Fight::Ins->objDie->IsSwitchedOn()) OnPlayerDie();
        return;
    }
    if (Die->IsSwitchedOn()) PlayerReborn(); // a script had only taken her hit points

    Buffs().UpdateSweeps(*girl->DamageCom());
    UpdateHitPoints(girl->CurrHitPoint(), girl->MaxHitPoint());
}

void FightGirlHead::UpdateHitPoints(int current, int maximum) {
    // A maximum of 0 means that nothing has been read yet. Taking the first values as the last
    // ones makes them count as no change, so they cause neither a hurt portrait nor a bar over the
    // girl.
    if (lastMaxHp == 0) { // also on a screen that opens in the middle of a fight
        lastCurHp = current;
        lastMaxHp = maximum;
        ShowHitPoints(current, maximum);
    }

    if (current == lastCurHp && maximum == lastMaxHp) {
        noHurtTime += Time::Delta();
        noChangeTime += Time::Delta();
        // Called on every update from then on, until the hit points change again.
        if (noChangeTime >= UnitBarSeconds && HUD_Hp::ins) HUD_Hp::ins->HideHp(index);
        return;
    }

    // Needs the old values for its starting point, so they are replaced only at the end.
    ShowHitPoints(current, maximum);
    if (current < lastCurHp) OnPlayerHurt();
    // A change of the maximum alone redraws the head but doesn't bring up the bar over the girl.
    if (current != lastCurHp) {
        noChangeTime = 0;
        if (!OnlineHideHp && HUD_Hp::ins) HUD_Hp::ins->ShowHp(index);
    }
    lastCurHp = current;
    lastMaxHp = maximum;
}

void FightGirlHead::ShowHitPoints(int current, int maximum) {
    const float rate = Hud::Share(current, maximum);
    Hp->ShowChange(Hud::Share(lastCurHp, lastMaxHp), rate);

    const bool isLow = rate < Hud::LowHpRate;
    HpTxt->SetText(Utils::FormatString(std::to_string(current)));
    HpTxt->SetColor(isLow ? Color(Hud::HpRed) : Color::White);
    Show(IconRed, isLow);
    Red->SetActive(isLow);
}

void FightGirlHead::RefreshHP() {
    if (const auto girl = Girl()) Hp->Jump(Hud::Share(girl->CurrHitPoint(), girl->MaxHitPoint()));
}

void FightGirlHead::HpShake(float rate) {
    if (rate < MinShakeRate) return;

    shake.Kill();
    // The shake that was cut off may have left the bar off its place, and repeated hits would let
    // it drift.
    HpRect->SetAnchoredPosition(orgPos);
    shake = UiTween::Move(HpRect, orgPos, ShakeSeconds).Shaking(FullShake * rate, ShakeVibrations);
}

// Death

void FightGirlHead::ShowDead() {
    // This mark also tells _FixedUpdate that the dead look is already set.
    Die->SetActive(true);
    for (const ObjectPtr& mark : {Red, HpTxt->Object(), IconRed->Object()}) mark->SetActive(false);
    SetGrey(true);
    Hp->Jump(0);
}

// Slides the screen's banner in with a portrait, drains its colour, and slides it out again.
static void ShowOnBanner(const UI_Fight& screen, const Ref<Sprite>& portrait) {
    const Ref<SceneObject> banner = screen.objDie;
    const auto group = screen.dieGroup;
    const auto rect = banner->Get<UiRect>();
    // Right only while the banner is at rest, which is why the caller waits until it is off.
    // `hide` restores this position for the next girl.
    const Vec2 rest = rect->AnchoredPosition();
    const auto icon = Part<Image>(banner, "Icon");

    banner->SetActive(true);
    icon->SetSprite(portrait);
    DoTweenHelpter::DoAnchoredPosition(rect, rest - BannerSlide, rest, BannerSlideSeconds, Ease::OutQuart);
    DoTweenHelpter::DoFade(group, 0, 1, BannerSlideSeconds, Ease::InCubic);
    if (icon->Material()) DoTweenHelpter::DoMaterial2(icon->Material(), "_Slider", 1, 0, BannerSeconds, Ease::OutQuart);

    // Both closures hold copies, as they run long after this function has returned.
    const auto hide = [=] {
        rect->SetAnchoredPosition(rest);
        banner->SetActive(false);
    };
    const auto slideOut = [=] {
        DoTweenHelpter::DoFade(group, 1, 0, BannerSlideSeconds, Ease::OutQuart);
        DoTweenHelpter::DoAnchoredPosition(rect, rest, rest + BannerSlide, BannerSlideSeconds, Ease::OutQuart,
                                           {banner, hide});
    };
    // The banner slides in until 0.5 seconds, starts to slide out at 1.5 and is off at 2, just as
    // the colour has drained.
    Timer::Add(BannerSeconds - BannerSlideSeconds, {banner, slideOut});
}

void FightGirlHead::OnPlayerDie() {
    isDie = true;
    // The banner takes the present portrait before the head changes to the hurt one. UI_Fight::Ins
    // must exist, which _FixedUpdate has checked.
    ShowOnBanner(*UI_Fight::Ins, Icon->Sprite());
    Icon->SetSprite(iconHurt);
    Buffs().Clear();
}

void FightGirlHead::PlayerReborn() {
    isDie = false;
    SetGrey(false);
    ShowPortrait(iconNormal);
    Die->SetActive(false);
    Show(HpTxt, true);
    // Jumps from the 0 that ShowDead set to her present share, without an animation.
    RefreshHP();
}

// Buffs

BuffIcons& FightGirlHead::Buffs() {
    // Made on demand, since a buff can arrive before Started. The index is part of the pool's
    // name, so it must be set before the first use and differ between heads.
    if (!buffs)
        buffs.emplace("GirlStateIcon" + std::to_string(index), Part(Object()->Parent(), "Buffpool/Image"),
                      Part(Object(), "Buff"), MaxUnsweptBuffSeconds);
    return *buffs;
}

void FightGirlHead::HaveBuffState(const std::string& iconPath, int skillId, int super, DamageCompent* dmg) {
    // `super` is passed on as the stack count, so 0 shows an icon without a number.
    Log::Guard("buff icon", [&] { Buffs().Show(iconPath, skillId, super, dmg); });
}

void FightGirlHead::RemoveBuff(int skillId) { Buffs().Remove(skillId); }
} // namespace Game
