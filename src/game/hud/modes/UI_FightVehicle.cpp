/*
 * Turns the fight screen from walking to riding and back. ShowOn remembers a vehicle and offers
 * it; GetOn asks that vehicle and, if it agrees, NotifyGetOn swaps the controls, fills the skill
 * buttons and listens for skill results, which NotifyGetOff undoes. The get-on and get-off buttons
 * are switched separately, through ShowOn, ShowOff and HideAll. While a vehicle is known, Frame
 * keeps its status and the get-on button placed over it.
 */
#include "game/hud/modes/UI_FightVehicle.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/config/records/Units.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/modes/VehicleButtons.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/bars/UISlider.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(UI_FightVehicle)

void UI_FightVehicle::Created() {
    btnOnParent = Part<UiRect>(Object(), "Content/Hints");
    btnOn = Part<UiRect>(btnOnParent->Object(), "BtnEquipON");
    btnOff = Part(btnOnParent->Object(), "BtnEquipOff");
    btnOn->Object()->Get<Button>()->OnClick().Add({this, [this] { GetOn(); }});
    btnOff->Get<Button>()->OnClick().Add({this, [this] { GetOff(); }});

    top = Part<UiRect>(Object(), "Top");
    equipHp = Part<UiRect>(top->Object(), "EquipHp");
    const auto findGauge = [this](const std::string& path) {
        return Gauge{Part<UISlider>(equipHp->Object(), path + "/Mask"), Part(equipHp->Object(), path + "/Border")};
    };
    hp = findGauge("Life/Blood");
    for (std::size_t i = 0; i < ammunition.size(); ++i)
        ammunition[i] = findGauge(Text::Format("Magazine/Item{0}", i + 1));

    EquipBtns = Part(Object(), "Content/Shooter/EquipBtns");
    weapon = Part<FightVehicleWeapon>(EquipBtns, "Skills/Weapon");
    // Skill buttons are named from 0 on the prefab, unlike the magazine's items, which count from
    // 1.
    for (std::size_t i = 0; i < skills.size(); ++i)
        skills[i] = Part<FightVehicleAim>(EquipBtns, Text::Format("Skills/Skill{0}", i));
    // Set last, so that the static methods find all parts bound.
    ins = this;
}

// The fight screen is closed for a comic, and opened anew in the middle of a ride.
void UI_FightVehicle::Started() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    for (const auto& girl : team->members) {
        if (!girl->playerController->IsOnVehicle()) continue;
        vehicle = girl->playerController->vehicleBase;
        // Restores the controls of the ride without asking the vehicle again. NotifyGetOn leaves
        // the two buttons alone, so ShowOff has to follow.
        NotifyGetOn(vehicle);
        ShowOff();
    }
}

// The screen can close during a ride, when NotifyGetOff hasn't run. The listener points to this
// object and must not outlive it.
void UI_FightVehicle::Destroyed() { GlobalEvent::remove(eEventName::OnNotifyUseVehicleSkillRet, SkillListener()); }

// Builds the same pair of object and method each time, so that remove can match what add
// registered.
GameEventHandler UI_FightVehicle::SkillListener() { return {this, &UI_FightVehicle::OnNotifyUseSkillRet}; }

void UI_FightVehicle::ShowOn(const Ref<VehicleBase>& vehicle) {
    if (!ins) return;

    ins->vehicle = vehicle;
    ins->ShowButtons(/*getOn=*/true, /*getOff=*/false);
}

void UI_FightVehicle::ShowOff() {
    if (ins) ins->ShowButtons(/*getOn=*/false, /*getOff=*/true);
}

void UI_FightVehicle::HideAll() {
    if (!ins) return;

    // Without a vehicle, Frame stops updating, and GetOn and GetOff return false.
    ins->vehicle = nullptr;
    ins->ShowButtons(/*getOn=*/false, /*getOff=*/false);
}

// False without a screen too, so a false result doesn't prove that there is a vehicle.
bool UI_FightVehicle::HasNoVehicle() { return ins && !ins->vehicle; }

void UI_FightVehicle::ShowButtons(bool getOn, bool getOff) {
    Hud::Show(btnOn, getOn);
    Hud::Show(btnOff, getOff);
}

void UI_FightVehicle::OnGetOff() {
    if (ins) ins->NotifyGetOff();
}

bool UI_FightVehicle::GetOnVehicle() { return ins && ins->btnOn->Object()->IsActive() && ins->GetOn(); }

bool UI_FightVehicle::GetOffVehicle() { return ins && ins->btnOff->IsActive() && ins->GetOff(); }

// The weapon lies under EquipBtns, which ShowRiding shows for the ride and hides after it.
bool UI_FightVehicle::CanFight() { return ins && ins->weapon->IsActive(); }

// The last skill's button lies where the dash is on foot.
FightButtons UI_FightVehicle::ButtonsForKeys() const {
    return {.fire = weapon->Object(),
            .dash = skills[3]->Object(),
            .skills = {skills[0]->Object(), skills[1]->Object(), skills[2]->Object()}};
}

bool UI_FightVehicle::GetOn() {
    // If the vehicle refuses, the screen stays as it was.
    if (!vehicle || !vehicle->GetOnVehicle()) return false;

    NotifyGetOn(vehicle);
    return true;
}

bool UI_FightVehicle::GetOff() {
    if (!vehicle || !vehicle->GetOffVehicle()) return false;

    NotifyGetOff();
    return true;
}

void UI_FightVehicle::NotifyGetOn(const Ref<VehicleBase>& ridden) {
    if (!ridden || !ridden->vehicleBaseInfo()) return;

    ShowRiding(true);
    Hud::Show(moveObj, ridden->vehicleType != emVehicleType::Fixed);
    // Makes the next ShowStatus fill the health bar, even if the vehicle hasn't been hit since.
    ridden->isUpdateHp = true;

    const auto& skillIds = ridden->vehicleBaseInfo()->Skills;
    // A vehicle with two skills shows buttons 0 and 1 and hides the others. Skills beyond the
    // fourth have no button.
    for (std::size_t i = 0; i < skills.size(); ++i) {
        Hud::Show(skills[i], i < skillIds.size());
        if (i < skillIds.size())
            skills[i]->SetSkillInfo(std::make_shared<GirlSkill>(skillIds[i], ridden->Level(), /*girlidx=*/0));
    }
    GlobalEvent::add(eEventName::OnNotifyUseVehicleSkillRet, SkillListener());
}

void UI_FightVehicle::NotifyGetOff() {
    ShowRiding(false);
    // Shown again in any case, since a fixed vehicle has hidden it.
    Hud::Show(moveObj, true);

    // Releases buttons that may still be held when the ride ends. There is no pointer event behind
    // it, so the handlers get null.
    weapon->OnPointerUp(nullptr);
    for (const auto& button : skills) button->OnPointerUp(nullptr);
    GlobalEvent::remove(eEventName::OnNotifyUseVehicleSkillRet, SkillListener());
}

void UI_FightVehicle::ShowRiding(bool riding) {
    for (const auto& part : hideObj) Hud::Show(part, !riding);
    Hud::Show(EquipBtns, riding);
    Hud::Show(equipHp, riding);
}

// The cooldown starts with the result, not with the press, so a skill that was refused can be
// tried again at once. Hidden buttons are passed over because they may still hold a skill of an
// earlier vehicle.
void UI_FightVehicle::OnNotifyUseSkillRet(const EventArguments& args) {
    if (args.size() < 2 || !args[0].As<bool>()) return;

    for (const auto& button : skills)
        if (button->IsActive() && button->GetSkillId() == args[1].As<int>()) button->EnterCD(/*rate=*/1);
}

void UI_FightVehicle::Frame() {
    // Comes before the check for a vehicle, so it fires on foot as well.
    if (bFireDown) FightJoystick::onFight(Vec2());
    if (!vehicle) return;

    for (const auto& button : skills)
        if (button->IsActive()) button->OnUpdate();
    if (equipHp->Object()->IsActive()) ShowStatus();
    // Without keys in the curve the button stays where the prefab puts it.
    if (btnOn->Object()->IsSwitchedOn() && !btnOnOffset.keys.empty()) PlaceGetOnButton();
}

void UI_FightVehicle::Gauge::Show(float rate) const {
    slider->SetValue(rate);
    border->SetActive(rate > 0);
}

void UI_FightVehicle::ShowStatus() {
    // Reads the flag and clears it in one step, so the health bar is set once for each time the
    // flag is raised.
    if (std::exchange(vehicle->isUpdateHp, false)) hp.Show(Hud::Share(vehicle->CurrHitPoint(), vehicle->MaxHitPoint()));

    // Spreads the ammunition over four bars. A share of 0.6 gives 2.4 segments: two full bars, one
    // at 0.4, and an empty one without its border.
    const float segments = vehicle->AmmoPre() * ammunition.size();
    for (std::size_t i = 0; i < ammunition.size(); ++i) ammunition[i].Show(Clamp01(segments - i));
    equipHp->SetAnchoredPosition(GetAnchor(top, vehicle->Object()->Position(), vehicle->HpOffsetPos));
}

void UI_FightVehicle::PlaceGetOnButton() {
    const Vec2 place = GetAnchor(btnOnParent, vehicle->Object()->Position(), vehicle->GetOnBtnOffsetPos);
    // The curve moves the button up and down around its place over the vehicle. Past the last key
    // the time goes back to 0, so the movement repeats.
    btnOn->SetAnchoredPosition(place + Vec2{0, btnOnOffset.At(btnOnElapesTime)});

    btnOnElapesTime += Time::Delta();
    if (btnOnElapesTime > btnOnOffset.LastTime()) btnOnElapesTime = 0;
}

Vec2 UI_FightVehicle::GetAnchor(const Ref<UiRect>& anchor, Vec3 world, Vec3 up) {
    // The offset is added in the world, before the projection, so it is in world units, while the
    // bobbing is in canvas units.
    return Hud::Projection(anchor).OverWorld(world + up);
}
} // namespace Game
