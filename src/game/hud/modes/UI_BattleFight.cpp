/*
 * Runs the battle-royale fight screen: skill and fire buttons, loot notices, weapon displays, maps
 * and the safe-circle warning. Created finds the parts and publishes the screen as Ins, Enabled
 * subscribes to the local leader's events, and Disabled unsubscribes. Events refresh single
 * displays, while Frame polls what has no event here, such as jumping, the end of a cast and the
 * end of pick effects. SkillCasting links the two sides: CastSkillSet sets it and bans the picked
 * skills, and UpdateButtons lifts it once she is free again. OutSafeTip, ShowGameTime and
 * SetPlayerInfo go through Ins and do nothing while it is null.
 */
#include "game/hud/modes/UI_BattleFight.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/audio/Audio.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightAutoCheck.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/notices/FightTimeAni.h"
#include "game/hud/screen/FightGirlHead.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/BattleRoyale.h"
#include "game/online/royale/ChickenDropManager.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"

namespace Game {
using namespace Engine;
using Panels::Part, Panels::Show;
REGISTER(UI_BattleFight)

namespace {
constexpr float FirstRefreshSeconds = 0.5f;
constexpr float PickEffectSeconds = 0.5f;
constexpr int KeepGirl = -1;

// A picked skill is cast once and then gone, so its button needs no real cool-down.
constexpr float PickedSkillCooldown = 0.1f;
constexpr int PickedSkillMaxUses = 100;

constexpr int AmmoSoundId = 8201;
constexpr int WeaponSoundId = 8202;
constexpr int SkillSoundId = 8203;
constexpr int OutsideSoundId = 8204;
constexpr int InsideSoundId = 8205;

void Toast(std::string_view key) { MessageBox::Simple(Localization::Get(key)); }

// The text has "%d" or "{0}" where the seconds go.
std::string TipText(std::string_view key, int seconds) {
    // A text may use either placeholder. The number contains neither, so the second replacement
    // cannot alter what the first put in.
    const std::string number = std::to_string(seconds);
    return Text::Replace(Text::Replace(Localization::Get(key), "%d", number), "{0}", number);
}

// False as well while there is no stage manager or no current stage, so callers need no checks of
// their own.
bool IsCircleStage() {
    const auto& stages = Fight::Ins->stageMgr;
    return stages && stages->curStage && stages->curStage->Id == Online::EStageType::BattleGroundChange;
}
} // namespace

// ---- Life

Ref<SchoolPlayerController> UI_BattleFight::chickenPlayer() const { return Fight::GetLocalLeader(); }

FightButtons UI_BattleFight::ButtonsForKeys() const {
    return {.fire = weaponShot->Object(),
            .dash = Dodge()->Object(),
            .skills = {Skill1()->Object(), Skill2()->Object(), nullptr}};
}

void UI_BattleFight::Created() {
    killedNum = Part<UiText>(Object(), "Top/Right/PlayerInfo/Txt1/Num");
    livingNum = Part<UiText>(Object(), "Top/Right/PlayerInfo/Txt2/Num");
    timeAni = Part<FightTimeAni>(Object(), "Top/Time");
    girlHeadHp = Part<FightGirlHead>(Object(), "Top/PlayerHp/Region/Girl/Item");
    btnPause = Part<Button>(Object(), "Top/Right/BtnPause");
    OutSafeTipObj = Part(Object(), "Warn");
    CircleTip = Part<UiText>(Object(), "MiniMap/Image/CircleUpdateTime");
    weaponHp.emplace(Part(Object(), "Top/PlayerHp/Region/Life/WP"));
    maps.emplace(Object());
    FindSlots();

    // Published only after all parts are found: if a lookup or FindSlots throws, Ins keeps its
    // former value and does not point to a half-built screen.
    Ins = this;
    nowIsOut = false;
    AimArea::Init();
}

void UI_BattleFight::FindSlots() {
    // Checked before the loop below, which indexes Skill by slot.
    if (Skill.size() != SkillNum) throw Error("UI_BattleFight needs three buttons in \"Skill\".");

    for (std::size_t i = 0; i < slots.size(); ++i) {
        const auto effect = Part(Object(), Text::Format("Content/Shooter/Btns/Skills/Skill{0}/PickSkillEff", i + 1));
        // The effect is a separate object, so it is moved onto its button here. The names count
        // from 1, the slots from 0.
        effect->SetPosition(Skill[i]->Object()->Position());
        slots[i] = {.button = Skill[i], .pickEffect = effect};
    }
}

void UI_BattleFight::Started() {
    Keyboard::Initialize();
    Handle::Init();

    // The picked skills start banned; ShowSkill opens a button once its slot holds a skill.
    BanPickedSkills();
    Dodge()->OpenSkill();
    Show(btnReplaceWeapon, false);
    btnReplaceWeapon->OnClick().Add({this, &UI_BattleFight::ClickReplaceWeapon});
    btnPause->OnClick().Add([] { Lua::Call("UI.Open", "UI_MissionPause"); });

    if (IsCircleStage()) SetMiniMapActive(true); // she has rejoined
    Timer::Add(FirstRefreshSeconds, {this, &UI_BattleFight::OnChangeWeapon});
}

void UI_BattleFight::StartFight() { ReplaceWeaponMaxCD = Configure::Get("Online", "ECWeaponSwapCD", 0); }

void UI_BattleFight::Enabled() {
    GameSetting::Instance().isAutoAimForced = true;
    for (const Slot& slot : slots) Show(slot.pickEffect, false);

    const auto girl = chickenPlayer();
    if (!girl) return;

    // Disabled must undo this with the same girl and methods, which is why both go through Listen.
    Listen(*girl, true);
    girlHeadHp->index = girl->member->GetIdInTeam();
    girlHeadHp->SetEnabled(true);
    Dodge()->SetSkillInfo(girl->fightingData->tacticalSkill2, emAttributeType::Amont, KeepGirl);
    // Events raised while the screen was disabled were not heard, so the next frame reads skills
    // and weapons anew.
    hasMissedChanges = true;
}

void UI_BattleFight::Disabled() {
    Audio::PlaySound(InsideSoundId);
    if (const auto girl = chickenPlayer()) Listen(*girl, false);
    // A newer screen may have taken Ins and forced the aim for itself, so an older one that closes
    // late must leave the setting alone.
    if (Ins == this) GameSetting::Instance().isAutoAimForced = false;
}

void UI_BattleFight::Destroyed() {
    if (Ins != this) return; // its successor is open already

    Ins = nullptr;
    AimArea::Destroy();
}

// Adds or removes the whole set of handlers. One list serves both directions, so an event added
// here is also removed when the screen is disabled.
void UI_BattleFight::Listen(SchoolPlayerController& girl, bool listens) {
    const auto change = [&](auto& event, auto method) {
        if (listens)
            event.Add(this, method);
        else
            event.Remove(this, method);
    };
    change(girl.eventNewItemData, &UI_BattleFight::OnPickItemControl);
    change(girl.eventEnterWeapon, &UI_BattleFight::UpdateReplaceWeaponUI);
    change(girl.eventExitWeapon, &UI_BattleFight::UpdateReplaceWeaponUI);
    change(girl.eventChangeWeapon, &UI_BattleFight::OnChangeWeapon);
    change(girl.eventWeaponShot, &UI_BattleFight::UpdateBulletNumber);
    change(girl.eventCastSkill, &UI_BattleFight::SetSkill);
}

void UI_BattleFight::PhysicsStep() {
    if (ReplaceWeaponCurCD > 0) --ReplaceWeaponCurCD;
}

void UI_BattleFight::Frame() {
    const auto girl = chickenPlayer();
    if (!girl) return;

    // The exchange clears the flag as it reads it, so the catch-up runs once. It comes before
    // UpdateButtons, which then works with buttons that match her skills.
    if (std::exchange(hasMissedChanges, false)) {
        SetSkill();
        OnChangeWeapon();
    }

    girlHeadHp->_FixedUpdate();
    UpdateButtons(*girl);
    maps->Update(Time::Delta());
    AimArea::LateUpdate();

    // Uses the same clock that playSkillPickEff used to set the end time.
    for (const Slot& slot : slots)
        if (Time::StepNow() >= slot.effectEndTime) Show(slot.pickEffect, false);
}

// ---- Displays

void UI_BattleFight::SetActive(bool show) { Object()->SetActive(show); }

void UI_BattleFight::SetMiniMapActive(bool show) { maps->ShowMiniMap(show); }

void UI_BattleFight::SetCircleTip(int secondsToShrink, int secondsOfShrink) {
    // Below one second of shrinking the circle still waits: (30, 0) shows Tip03 with 30, while (0,
    // 15) shows Tip04 with 15.
    CircleTip->SetText(secondsOfShrink < 1 ? TipText("ui.UI_Pvp.Tip03", secondsToShrink)
                                           : TipText("ui.UI_Pvp.Tip04", secondsOfShrink));
}

void UI_BattleFight::OutSafeTip(bool isOut) {
    // Returns before nowIsOut changes, so the flag, the sound and the music state move together or
    // not at all.
    if (!Ins || !Ins->OutSafeTipObj) return;

    Ins->OutSafeTipObj->SetActive(isOut);
    nowIsOut = isOut;
    Audio::PlaySound(isOut ? OutsideSoundId : InsideSoundId);
    Audio::SetState(Online::BattleRoyale::MusicGroup, isOut ? "Circle_Out" : "Circle_In");
}

void UI_BattleFight::ShowGameTime(int second) {
    if (Ins) Ins->timeAni->SetTime(second);
}

void UI_BattleFight::SetPlayerInfo(int killed, int living) {
    if (!Ins) return;

    Ins->killedNum->SetText(std::to_string(killed));
    Ins->livingNum->SetText(std::to_string(living));
}

// ---- The skill buttons

void UI_BattleFight::UpdateButtons(const SchoolPlayerController& girl) {
    const bool isFree = !girl.IsSkill() && girl.CanControllerPlayer(/*ignoreEvade=*/false, /*ignoreSkill=*/true,
                                                                    /*ignoreTacticalSkill=*/true);
    // Ends the lock of CastSkillSet. OpenSkill runs on all buttons first, then SetSkill bans the
    // empty slots again. Since filled slots are open by then, ShowSkill does not take them for new
    // picks and plays no effect.
    if (SkillCasting && isFree) {
        SkillCasting = false;
        for (const ButtonPtr& button : Skill) button->OpenSkill();
        SetSkill();
    }

    UpdateWeaponShot(girl);

    // Acts only in the frame in which isJump changes: take-off bans the picked skills, landing
    // restores those she still has.
    if (std::exchange(isJump, girl.isJump) != girl.isJump) {
        if (isJump)
            BanPickedSkills();
        else
            SetSkill();
    }

    for (const ButtonPtr& button : Skill) {
        button->SetEnabled(true);
        button->OnUpdate();
    }
    if (IsCircleStage()) weaponShot->OnUpdate();
}

void UI_BattleFight::UpdateWeaponShot(const SchoolPlayerController& girl) {
    // The default weapon never counts as empty, so having no bullets blocks only a picked weapon.
    const bool isEmpty = !girl.GetIsUseDefaultWeapon() && girl.GetBulletNumber() < 1;
    if (SkillCasting || girl.isJump || isEmpty) {
        // Lets go of a fire button that is still held, so that shooting does not go on through a
        // cast, a jump or an empty weapon. The ban itself is set only once, on the change.
        weaponShot->OnPointerUp(nullptr);
        if (!weaponShot->Isbanned) weaponShot->BanSkill();
    } else if (weaponShot->Isbanned) {
        weaponShot->OpenSkill();
    }
}

void UI_BattleFight::BanPickedSkills() {
    for (const Slot& slot : slots) slot.button->BanSkill();
}

void UI_BattleFight::CastSkillSet(const ButtonPtr& button) {
    // Set before anything else, so the buttons stay locked until UpdateButtons finds her free,
    // even if no slot matches the button. The slot's number is what tells the girl which skill to
    // cast.
    SkillCasting = true;
    BanPickedSkills();

    const auto girl = chickenPlayer();
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (girl && slots[i].button == button) girl->ClickCastSkill(static_cast<int>(i));
}

void UI_BattleFight::SetSkill() {
    const auto girl = chickenPlayer();
    if (!girl) return;

    // The result needs an entry for each slot; an empty slot is a null entry or a skill with id 0.
    const auto skills = girl->GetChickenSkill();
    for (std::size_t i = 0; i < slots.size(); ++i) ShowSkill(slots[i], skills[i]);
}

void UI_BattleFight::ShowSkill(Slot& slot, const std::shared_ptr<GirlSkill>& skill) {
    if (!skill || skill->skillId == 0) {
        // Clears the id in the button's own skill too, so the button does not go on holding a
        // skill that is gone. Resetting hasPlayedEffect lets the next pick into this slot play its
        // effect.
        if (slot.button->skill) slot.button->skill->skillId = 0;
        slot.button->BanSkill();
        slot.hasPlayedEffect = false;
        return;
    }

    // Written into the girl's own skill object, not into a copy, each time the slot is shown.
    skill->maxCD = PickedSkillCooldown;
    skill->curCD = PickedSkillCooldown;
    skill->maxUseCount = PickedSkillMaxUses;
    skill->currUseCount = 1;

    // A banned button with a skill means a new pick or the end of a jump; hasPlayedEffect tells
    // them apart, so landing does not replay the effect. The test must come before OpenSkill,
    // which lifts the ban.
    if (slot.button->Isbanned) {
        playSkillPickEff(slot);
        slot.hasPlayedEffect = true;
    }
    // During a cast the skill is put on the button, but the button is not opened.
    if (!chickenPlayer()->IsSkill()) slot.button->OpenSkill();
    slot.button->SetSkillInfo(skill, emAttributeType::Amont, KeepGirl);
}

void UI_BattleFight::playSkillPickEff(Slot& slot) {
    if (SkillCasting || slot.hasPlayedEffect) return;

    Show(slot.pickEffect, true);
    // An effect started at 12.0 is hidden by the first frame from 12.5 on.
    slot.effectEndTime = Time::StepNow() + PickEffectSeconds;
}

// ---- Loot and weapons

void UI_BattleFight::OnPickItemControl(int itemId) {
    // An id without a row in the drop table is ignored, and so is a row of another type than the
    // three below.
    const auto row = Online::ChickenDropManager::ins().GetDropPoolConfigByID(itemId);
    if (!row) return;

    switch (static_cast<Online::DropType>(row->Type)) {
    case Online::DropType::Weapon:
        weaponSwap->UpdateWeaponInfo();
        Audio::PlaySound(WeaponSoundId);
        Toast("ui.UI_Pvp.Weapon");
        break;
    case Online::DropType::Skill:
        SetSkill();
        Audio::PlaySound(SkillSoundId);
        Toast("ui.UI_Pvp.Skill");
        break;
    case Online::DropType::Bullet:
        UpdateBulletNumber();
        Audio::PlaySound(AmmoSoundId, chickenPlayer()->Object());
        Toast("ui.UI_Pvp.Ammo");
        break;
    default:
        break;
    }
}

// The icons, the bullets and the replace button all depend on the weapon in hand, so they are
// refreshed together.
void UI_BattleFight::OnChangeWeapon() {
    weaponSwap->UpdateWeaponInfo();
    UpdateBulletNumber();
    UpdateReplaceWeaponUI();
}

void UI_BattleFight::UpdateBulletNumber() { weaponHp->UpdateBulletNumber(); }

void UI_BattleFight::UpdateReplaceWeaponUI() {
    const auto girl = chickenPlayer();
    // Offered only when she stands by a weapon and holds a picked one. With the default weapon, or
    // without a girl, the button is hidden.
    Show(btnReplaceWeapon, girl && girl->IsPlayerEnterWeaponRange() && !girl->GetIsUseDefaultWeapon());
}

void UI_BattleFight::ClickReplaceWeapon() {
    const auto girl = chickenPlayer();
    if (!girl || girl->IsSkill() || ReplaceWeaponCurCD > 0) return;

    girl->ClickReplaceWeapon();
    // Hidden after the call, so it ends up hidden whatever handlers did during it. The next enter,
    // exit or change event decides again.
    Show(btnReplaceWeapon, false);
    Toast("ui.UI_Pvp.Weapon");
    ReplaceWeaponCurCD = ReplaceWeaponMaxCD;
}
} // namespace Game
