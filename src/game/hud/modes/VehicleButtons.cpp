/*
 * Turns presses and drags on two kinds of vehicle button into firing and skill use. Both hook
 * three pointer handlers to their target: a press records a point, a drag counts only beyond a
 * threshold, and a release restores the resting position. The weapon button fires every frame
 * while held; the aim button, if it has a skill, acts on release and tells Lua which skill to use
 * and in which direction. Charges and cool-down live in the skill slot, and the time left runs
 * down only through OnUpdate.
 */
#include "game/hud/modes/VehicleButtons.h"
#include "core/events/Events.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/skills/SkillData.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightVehicleWeapon, FightVehicleAim)

template <class Button>
static void ListenToPointer(Button* button) {
    const auto listener = EventTriggerListener::Get(button->target);
    listener->onPointerDown.Add({button, &Button::OnPointerDown});
    listener->onDrag.Add({button, &Button::OnDrag});
    listener->onPointerUp.Add({button, &Button::OnPointerUp});
}

void FightVehicleWeapon::Created() {
    ListenToPointer(this);
    if (transSelf) posOriginal = transSelf->AnchoredPosition();
}

void FightVehicleWeapon::Frame() {
    // Until a drag is recognised the direction is zero, so a plain hold fires too.
    if (bPointerDown) FightJoystick::onFight(bDraging ? transSelf->AnchoredPosition() - posOriginal : Vec2());
}

// Whoever leaves the vehicle with the button held stops firing.
void FightVehicleWeapon::Disabled() { OnPointerUp(nullptr); }

void FightVehicleWeapon::OnFireStop() { FightJoystick::onFightStop(); }

void FightVehicleWeapon::OnPointerDown(Pointer data) {
    if (!data) return;

    bPointerDown = true;
    posPointerDown = Hud::PointerIn(*transParent, *data);
    transSelf->SetAnchoredPosition(posPointerDown);
}

void FightVehicleWeapon::OnDrag(Pointer data) {
    // A drag without a press before it, as after the button was disabled under the finger, counts
    // as the press.
    if (!data || !bPointerDown) {
        OnPointerDown(data);
        return;
    }

    const Vec2 point = Hud::PointerIn(*transParent, *data);
    if (!bDraging) {
        if (!Hud::IsDrag(point - posPointerDown)) return;

        bDraging = true;
        transSelf->Object()->SetIndex(transParent->Object()->ChildCount());
    }
    // Measured from the resting place, not from the press, because Frame takes the direction as
    // the knob's distance from there.
    transSelf->SetAnchoredPosition(posOriginal + Hud::WithinRing(*transDragBg, point - posOriginal));
}

void FightVehicleWeapon::OnPointerUp(Pointer) {
    // Disabled comes here too, and must not report a stop for a button nobody holds.
    if (!bPointerDown) return;

    transSelf->SetAnchoredPosition(posOriginal);
    bPointerDown = false;
    bDraging = false;
    OnFireStop();
}

void FightVehicleAim::Created() {
    ListenToPointer(this);
    transSelf = Object()->Get<UiRect>();
    transParent = Object()->Parent()->Get<UiRect>();
    posOriginal = transSelf->AnchoredPosition();

    imgTarget = target->Get<Image>();
    imgCancel = cancelRegion->Object()->Get<Image>();
    txtCD = Part<UiText>(Object(), "TxtCD");
    txtNum = Part<UiText>(Object(), "TxtNum");
    transNum = Object()->Child("ImgNum");
    objEnergyFull = Object()->Child("Full");
    objEnergyFullEff = Object()->Child("fullEff");
    Hud::Show(transDragBg, false);
}

void FightVehicleAim::Started() { Hud::Show(cancelRegion, false); }

void FightVehicleAim::Disabled() { OnPointerUp(nullptr); }

void FightVehicleAim::SetSkillInfo(const GirlSkillPtr& slot) {
    skill = slot;
    if (!skill) return;

    SetWeaponIcon(SkillData::GetSkillIcon(skill->skillId));
    // A cool-down that is already running keeps its display.
    if (skill->curCD <= 0) EndCD();

    const bool hasCharges = skill->maxUseCount > 1;
    Hud::Show(transNum, hasCharges);
    Hud::Show(txtNum, hasCharges);
}

void FightVehicleAim::SetWeaponIcon(const std::string& icon) { Hud::SetPicture(imgTarget, icon); }

bool FightVehicleAim::IsCD() const {
    if (!skill) return false;
    // An energy skill waits for a full gauge, any other for at least one charge.
    return NeedsEnergy() ? skill->EnergyRate() < 1 : skill->currUseCount < 1;
}

void FightVehicleAim::EnterCD(float rate) {
    if (NeedsEnergy()) {
        if (UIFightInterface::Current) UIFightInterface::Current->UseSkillEnergy(0);
        ShowFull(false);
        return;
    }
    if (!skill || skill->maxCD <= 0) return;

    // Spending a further charge does not restart a cool-down under way. With maxCD 10 and a rate
    // of 0.5 the first charge returns after 5 s; UpdateCooldown then takes the full 10 s for the
    // next.
    if (skill->curCD <= 0) skill->curCD = skill->maxCD * rate;
    if (skill->maxUseCount > 0) txtNum->SetText(std::to_string(--skill->currUseCount));
}

void FightVehicleAim::EndCD() {
    FillMasks(0);
    ShowFull(false);
    txtCD->SetText("");
    if (skill) txtNum->SetText(std::to_string(skill->maxUseCount));
}

void FightVehicleAim::OnUpdate() {
    if (!skill) {
        UpdateAmmunition();
    } else if (NeedsEnergy()) {
        FillMasks(skill->EnergyRate());
        if (!IsCD()) ShowFull(true);
    } else if (skill->curCD > 0) {
        UpdateCooldown();
    }
}

void FightVehicleAim::FillMasks(float share) {
    // Fills the segments one after another: with three of them a share of 0.5 is 1.5 segments,
    // which gives 1, 0.5 and 0.
    for (std::size_t i = 0; i < imgMask.size(); ++i) imgMask[i]->SetFillShare(Clamp01(share * imgMask.size() - i));
}

void FightVehicleAim::ShowFull(bool full) {
    Hud::Show(objEnergyFull, full);
    Hud::Show(objEnergyFullEff, full);
}

void FightVehicleAim::UpdateCooldown() {
    skill->curCD -= Time::Delta();
    txtCD->SetText(Hud::CountdownText(std::max(skill->curCD, 0.0f)));
    // While a charge is left the skill can be used, so the gauge does not show the wait.
    if (skill->currUseCount <= 0) FillMasks(Hud::Share(skill->curCD, skill->maxCD));
    if (skill->curCD > 0) return;

    // Each run of the cool-down returns one charge, and the next run starts at once until all are
    // back.
    ++skill->currUseCount;
    if (IsMaxUseCount())
        EndCD();
    else
        skill->curCD = skill->maxCD;
    txtNum->SetText(std::to_string(skill->currUseCount));
}

void FightVehicleAim::UpdateAmmunition() {
    const auto& squad = UIFightInterface::Current;
    if (!squad || imgMask.empty()) return;

    const float ammunition = squad->GetWeaponCurrAmmo();
    const float rate = squad->GetWeaponAmmoRate();
    // The gauge itself remembers the last rate. Nothing is sent or redrawn while both values stand
    // still.
    if (imgMask[0]->FillShare() == rate && currAmmo == ammunition) return;

    currAmmo = ammunition;
    Events::Dispatch(Events::Type::OnWeaponBulletChange, rate);
    imgMask[0]->SetFillShare(rate);
    txtNum->SetText(Text::Format("{0}/{1}", ammunition, squad->GetWeaponMaxAmmo()));
}

void FightVehicleAim::OnPointerDown(Pointer data) {
    // A skill that is cooling down still shows the press, but bPointerDown stays false, so the
    // release uses nothing.
    Hud::Show(Pressed, true);
    if (!data || IsCD()) return;

    bPointerDown = true;
    posPointerDown = Hud::PointerIn(*transParent, *data);
}

void FightVehicleAim::OnDrag(Pointer data) {
    if (!data) return;
    if (!bPointerDown) {
        // The skill may become ready under a resting finger; its next move then counts as the
        // press.
        if (!IsCD()) OnPointerDown(data);
        return;
    }

    const Vec2 point = Hud::PointerIn(*transParent, *data);
    if (!bDraging && !BeginDrag(point)) return;

    if (imgCancel) imgCancel->SetColor(IsInCancelRegion(data) ? colorOver : Color::White);
    transSelf->SetAnchoredPosition(posPointerDown + Hud::WithinRing(*transDragBg, point - posPointerDown));
}

bool FightVehicleAim::BeginDrag(Vec2 point) {
    if (!Hud::IsDrag(point - posPointerDown)) return false;

    bDraging = true;
    // From here on this is the centre of the ring: the resting place moved by minDragDistance
    // towards the finger. From (100, 100), a drag to the right with a distance of 20 would give
    // (120, 100).
    posPointerDown = posOriginal + (point - posPointerDown).Normalized() * FightJoystick::minDragDistance;
    Hud::Show(cancelRegion, static_cast<bool>(skill));
    Hud::PlaceRingAndKnob(*transDragBg, *transSelf, posPointerDown);
    return true;
}

bool FightVehicleAim::IsInCancelRegion(const Pointer& data) const {
    if (!skill) return false;
    return !data || Hud::IsInCancelRegion(*cancelRegion, Hud::PointerIn(*transParent, *data));
}

void FightVehicleAim::OnPointerUp(Pointer data) {
    Hud::Show(Pressed, false);
    if (!bPointerDown) return;

    // Read before the knob goes back, which would lose it. A tap without a drag gives zero.
    const Vec2 direction = bDraging ? (transSelf->AnchoredPosition() - posPointerDown).Normalized() : Vec2();
    Hud::Show(transDragBg, false);
    Hud::Show(cancelRegion, false);
    for (const auto& image : Object()->AllBelow<Image>())
        if (image->Object() != Object()) image->SetColor(Color::White.WithAlpha(image->Color().a));
    transSelf->SetAnchoredPosition(posOriginal);
    bPointerDown = false;
    bDraging = false;

    if (!skill)
        FightJoystick::onFightStop();
    else if (!IsInCancelRegion(data))
        GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyApplyUseVehicleSkill,
                                      {skill->skillId, skill->skillLevel, direction});
}
} // namespace Game
