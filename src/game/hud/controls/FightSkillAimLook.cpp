/*
 * Keeps the button's picture in step with the skill bound to it. SetSkillInfo brings in the icon
 * and the attribute; OnFightUpdate then redraws readiness and cool-down from the skill's counters,
 * while PhysicsStep shows or hides the cover of a button that can't be used. isPlay and isCDing
 * remember what is on show, so that the ready sound, for one, comes with the change and not with
 * every update. BanSkill suspends both paths and stores the colours it darkens; OpenSkill brings
 * them back.
 */
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/effects/EffectPool.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/HudTools.h"
#include "game/maps/Map.h"
#include "game/online/FightConfig.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::OptionalPart;
using Hud::Part;
using Hud::Show;
using Online::FightConfig;

namespace {
// The icon goes to "ImgNature" and the colour tints "Nature", the part that fills up with the
// cool-down. The effect is spawned below "FillEff", so it shows and hides with that object.
struct AttributeLook {
    const char* icon;
    const char* readyEffect;
    Color32 color;
};

// Indexed by the number of the emAttributeType, so the rows must keep the order of that enum.
// SetSkillInfo checks IsGirlAttribute before a row is read.
constexpr AttributeLook AttributeLooks[Hud::GirlAttributeCount] = {
    {"UI/UI_FightSkill/fight_icon_bios.png", "Particle/other/G4_UI/other/e_ui_acebutton_red", {240, 66, 123}},
    {"UI/UI_FightSkill/fight_icon_mechs.png", "Particle/other/G4_UI/other/e_ui_acebutton_blue", {38, 129, 232}},
    {"UI/UI_FightSkill/fight_icon_psis.png", "Particle/other/G4_UI/other/e_ui_acebutton_green", {48, 193, 118}},
    {"UI/UI_FightSkill/fight_icon_whites.png", "Particle/other/G4_UI/other/e_ui_acebutton_white", {244, 193, 95}},
    {"UI/UI_FightSkill/fight_icon_blacks.png", "Particle/other/G4_UI/other/e_ui_acebutton_black", {184, 86, 191}}};

constexpr const char* BannedCover = "UI/UI_FightSkill/fight_skill_death.png";
constexpr const char* BlockedCover = "UI/UI_FightSkill/fight_skill_cannot.png";

constexpr float ReadyIconAlpha = 230 / 255.0f;
constexpr float CoolingIconAlpha = 100 / 255.0f;
constexpr Color ReadyMaskColor = Color::White.WithAlpha(30 / 255.0f);
constexpr Color BanColor = Color::Black.WithAlpha(0.4f);
constexpr Color32 PipColor{255, 230, 122};
constexpr int PipCount = 3;

constexpr float SealEffectScale = 70;
constexpr Vec3 SealEffectPosition{-5, 8, 0};

// The states that take a girl out of the player's hands.
const std::vector<emSpecialState> ForceControls = {
    emSpecialState::Frozen, emSpecialState::Paralysis,      emSpecialState::Stun,    emSpecialState::Lock,
    emSpecialState::Chaos,  emSpecialState::ForbiddenSkill, emSpecialState::Overload};
} // namespace

// Life

void FightSkillAim::FindParts() {
    // The authored colour is read before anything tints the icon. ShowReady later varies only its
    // alpha.
    imgTarget = target->Get<Image>();
    targetColor = imgTarget->Color();
    objMask = Part(imgMask->Object(), "Mask");
    txtCD = Part<UiText>(Object(), "TxtCD");
    icon = OptionalPart<Image>(Object(), "Icon");
    none = OptionalPart<Image>(Object(), "None");
    fillEff = Object()->Child("FillEff");
    fillPart = OptionalPart<Image>(Object(), "FillPart");

    nature = OptionalPart<Image>(Object(), "ImgNature");
    // natureCD is looked up only along with nature, so code that has tested nature may use
    // natureCD without a further test.
    if (nature) {
        natureMask = Part(nature->Object(), "Mask");
        natureCD = Part<Image>(Object(), "Nature");
    }

    // The children "1" to "3" become the indices 0 to 2. Elsewhere a filled energyCount is the
    // mark of the move button, which is judged by its charges.
    if (const ObjectPtr pips = Object()->Child("Energy"))
        for (int number = 1; number <= PipCount; ++number)
            energyCount.push_back(Part<Image>(pips, std::to_string(number)));
}

void FightSkillAim::Started() {
    Show(cancelRegion, false);
    Show(Pressed, false);
    ApplyStartCooldown();

    if (!fillPart) return;
    const auto shared = Hud::OptionalMaterial("Assets/_Game/AssetBundle/Materials/UI/Effect/e_ui_button_01.mat");
    // SetFill writes the elapsed share into the material. A copy of its own keeps that value off
    // other users of the shared one; Destroyed frees the copy.
    fillMat = shared ? shared->Copy() : nullptr;
    fillPart->SetMaterial(fillMat);
}

// Levels may let the girls' skills begin with a cool-down.
void FightSkillAim::ApplyStartCooldown() {
    // The flag lies on the skill, so a skill bound to another button doesn't start its cool-down
    // again. It is set last in the chain, thus only for a skill on a button without pips, and
    // stays set even if the next line returns.
    if (!skill || !energyCount.empty() || std::exchange(skill->wasShown, true)) return;
    if (Map::id() == SingleFighting::Level1_0 || !Lua::Call<bool>("GameManager.IsGameStartSkillEnterCD")) return;

    EnterCD();
    skill->EnterCD();
}

void FightSkillAim::Destroyed() {
    Scene::Destroy(fillMat);
    // The attack flag is static and outlives the button. A fire that was toggled on would
    // otherwise stay down with no button left to end it.
    if (OnOffFireState) FightJoystick::isAttackDown = false;
}

// The slot

void FightSkillAim::SetSkillInfo(const GirlSkillPtr& _skill, emAttributeType attribute, int index) {
    skill = _skill;
    // A null or empty slot is stored, but aimCfg, the girl and the picture stay as they were.
    if (GetSkillId() < 1) return;

    aimCfg = GetCfg(skill->skillId);
    if (index != -1) {
        girlIdx = index;
        skill->girlidx = index;
    }
    if (!imgTarget) FindParts(); // a button that is still hidden hasn't been created

    const std::string iconPath = SkillData::GetSkillIcon(skill->skillId);
    if (iconPath.find("UI_FightSkill") == iconPath.npos) Logger::Error("技能{0}的图标没有在优化图集中", skill->skillId);
    Hud::SetPicture(imgTarget, iconPath);

    if (Hud::IsGirlAttribute(attribute)) ShowAttribute(attribute);
    // Clears a countdown that the skill bound before may have left. If the new skill is cooling,
    // RefreshCooldown writes over it instead.
    if (skill->curCD <= 0) EndCD();
}

void FightSkillAim::ShowAttribute(emAttributeType attribute) {
    const AttributeLook& look = AttributeLooks[static_cast<int>(attribute)];
    if (nature) {
        Hud::SetPicture(nature, look.icon);
        natureCD->SetColor(look.color);
    }
    if (!fillEff) return;

    // The old effect goes back to the pool first, so that binding again doesn't pile up effects
    // under fillEff.
    EffectPool::Free(readyEffect);
    readyEffect = EffectPool::Spawn(look.readyEffect, {}, Rotation::Identity);
    if (!readyEffect) return;

    Hud::Attach(readyEffect, fillEff);
    Utils::setLayer(readyEffect, Layers::UI);
    Utils::ModifyParticleObj(readyEffect);
}

// The cool-down

void FightSkillAim::EnterCD() {
    // Only notes the time. The cooling look follows from the skill's curCD in RefreshCooldown.
    if (skill) enterCdTime = Time::Now();
}

void FightSkillAim::EndCD() {
    // The text is missing until FindParts has run.
    if (!txtCD) return;

    txtCD->SetText("");
    if (skill) SetEnergyCount(skill->currUseCount, 1);
}

// With `a` = 1 and `rate` = 0.4, pip 0 is full and coloured, pip 1 is white and filled to 0.4, and
// pip 2 is empty. With `a` = 3 no index equals `a`, so all three are full. Without pips nothing
// happens.
void FightSkillAim::SetEnergyCount(int a, float rate) {
    for (int i = 0; i < std::ssize(energyCount); ++i) {
        energyCount[i]->SetColor(i == a ? Color::White : Color(PipColor));
        energyCount[i]->SetFillShare(i < a ? 1 : i == a ? rate : 0);
    }
}

void FightSkillAim::OnFightUpdate(float) { RefreshCooldown(); }

void FightSkillAim::RefreshCooldown() {
    if (!UIFightInterface::Current || Isbanned || !skill || !txtCD) return;

    // The cooling look is set again on each update, but the ready look only while isPlay is false.
    // ShowReady sets isPlay, which keeps the sound from repeating.
    if (fillEff && (IsCD() || !isPlay)) ShowReady(!IsCD());
    if (skill->curCD > 0 || (FightConfig::IsOnlineClient() && skill->curCD == 0)) ShowCooling();
    // ShowCooling raises isCDing, and the exchange lowers it once the time is up, even if the
    // charges aren't full and EndCD is skipped.
    if (skill->curCD <= 0 && std::exchange(isCDing, false) && (IsMaxUseCount() || FightConfig::isEC())) EndCD();

    // The move button keeps the fill that ShowCooling gave it last; the others are set to fully
    // elapsed with an empty mask.
    if (IsCD() || !energyCount.empty()) return;
    SetFill(/*elapsedShare=*/1, /*maskShare=*/0);
    Show(natureMask, false);
}

// The girls share their energy, so that several skills become ready at once. One sound tells it.
static void PlayReadySound() {
    // The start value lets a call at time 0 sound, as 0 - (-0.3) reaches the limit. Silent calls
    // move lastTime too, so a row of calls 0.2 s apart sounds only once.
    constexpr float SameMomentSeconds = 0.3f;
    static float lastTime = -SameMomentSeconds;
    if (std::abs(Time::Real() - std::exchange(lastTime, Time::Real())) >= SameMomentSeconds)
        Audio::PlaySound("Play_Sound_Battle_Base_Skill_Enable");
}

// Needs fillEff and UIFightInterface::Current, which RefreshCooldown has checked. "FillPart" and
// the mask are the cooling look, so they show when `ready` is false.
void FightSkillAim::ShowReady(bool ready) {
    isPlay = ready;
    fillEff->SetActive(ready);
    imgTarget->SetColor(targetColor.WithAlpha(ready ? ReadyIconAlpha : CoolingIconAlpha));
    if (ready && UIFightInterface::Current->IsFighting()) PlayReadySound();

    if (!fillPart) return;
    Show(fillPart, !ready);
    objMask->SetActive(!ready);
    imgMask->SetColor(ready ? ReadyMaskColor : Color::White);
}

// The girls' animators pick the motion of a skill by how many of its charges are spent.
static void TellSpentCharges(int count) {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    for (const auto& member : team->members) {
        if (!member || !member->IsAlive()) continue;
        if (const auto& animator = member->playerController->character->animator())
            animator->SetInt("skillCount", count);
    }
}

void FightSkillAim::ShowCooling() {
    isCDing = true;
    Show(natureMask, true);
    txtCD->SetText(Hud::CountdownText(skill->curCD));

    // If a share of 0.75 of the cool-down is left, 0.25 has elapsed. The clamp keeps the fills
    // between 0 and 1.
    const float elapsed = 1 - Clamp01(Hud::Share(skill->curCD, skill->maxCD));
    SetFill(elapsed, elapsed);
    SetEnergyCount(skill->currUseCount, elapsed);
    // Three charges at most and one left make two spent. Skills with a single charge leave the
    // animators alone.
    if (skill->maxUseCount >= 2) TellSpentCharges(skill->maxUseCount - skill->currUseCount);
}

// A button shows the time either by the shader of "FillPart" or by its mask.
void FightSkillAim::SetFill(float elapsedShare, float maskShare) {
    static const ValueName shaderFill("_pannervmask");
    // With a "FillPart" the mask's fill isn't touched, and maskShare has no effect.
    if (!fillPart) imgMask->SetFillShare(maskShare);
    if (fillMat) fillMat->SetFloat(shaderFill, elapsedShare);
    if (natureCD) natureCD->SetFillShare(elapsedShare);
}

// Leaves isPlay alone. While that is true and the skill is ready, RefreshCooldown won't show a
// hidden effect again; SetIsPlay(false) makes it do so.
void FightSkillAim::SetFillEff(bool value) { Show(fillEff, value); }

// Covers

void FightSkillAim::PhysicsStep() {
    // A banned button is left out, because an unblocked result would take away the ban's cover.
    // Without a result the cover stays as it is.
    if (!none || Isbanned) return;
    if (const auto isBlocked = IsBlocked()) SetCannotUseSkill(*isBlocked);
}

// Returns nothing while there is no girl to ask.
std::optional<bool> FightSkillAim::IsBlocked() const {
    // The order of the cases matters: the move button is judged by its charges alone, a team skill
    // by the whole squad, a button without skill or girl by whether the squad may shoot, and the
    // rest by their own girl.
    if (!energyCount.empty()) return skill && skill->currUseCount < 1;
    if (isTeamSkill) return TeamBeForceControl();

    const auto team = Fight::GetLocalTeam();
    if (!team) return std::nullopt;
    if (!skill || girlIdx < 0) return team->ForbiddenShot();

    const auto member = team->GetMember(girlIdx);
    if (!member) return std::nullopt;

    const SchoolPlayerController& girl = *member->playerController;
    const bool obeys = girl.CanControllerPlayer(/*ignoreEvade=*/true, /*ignoreSkill=*/true, /*ignoreTactical=*/true);
    return !obeys || IsSealed() || girl.ForbiddenTacticalSkill;
}

bool FightSkillAim::TeamBeForceControl() const {
    if (energyCount.empty()) return TeamFighting::TeamHaveState(ForceControls);

    // A seal on skills leaves the move skill free.
    const auto shared =
        std::ranges::find_if(ForceControls, [](auto state) { return TeamFighting::TeamHaveState(state); });
    return shared != ForceControls.end() && *shared != emSpecialState::ForbiddenSkill;
}

void FightSkillAim::SetCannotUseSkill(bool show) {
    if (!none) return;

    // Runs on every physics step, so the picture is set only as the cover goes up. That also
    // replaces the picture a ban has left there.
    if (show && !none->Object()->IsSwitchedOn()) Hud::SetPicture(none, BlockedCover);
    Show(none, show);
}

void FightSkillAim::BanSkill() {
    const auto team = Fight::GetLocalTeam();
    // Isbanned is set last, so only a squad with a living girl can be banned. A second call
    // returns here; otherwise it would store the darkened colours as the ones to restore.
    if (!team || team->AliveGirlCount < 1 || std::exchange(Isbanned, true)) return;

    for (const ImagePtr& image : Object()->AllBelow<Image>()) {
        if (image == none) continue;
        colorsBeforeBan.emplace_back(image, image->Color());
        image->SetColor(BanColor);
    }

    if (icon) icon->SetEnabled(false);
    Hud::SetPicture(none, BannedCover);
    Show(none, true);
    Show(nature, false);
    Show(fillEff, false);

    if (!fillPart) return;
    Show(fillPart, false);
    objMask->SetActive(true);
    if (natureCD) natureCD->SetFillShare(1);
}

void FightSkillAim::OpenSkill() {
    Isbanned = false;
    isPlay = false; // the ready effect was hidden
    // The list is emptied as it is read, so the next ban starts a new one and a call without a ban
    // restores nothing.
    for (const auto& [image, color] : std::exchange(colorsBeforeBan, {}))
        if (image) image->SetColor(color);

    if (icon) {
        icon->SetEnabled(true);
        icon->SetColor(Color::White);
    }
    Show(none, false);
    Show(nature, true);

    if (!fillPart || !nature) return;
    natureCD->SetFillShare(0);
    // A dim look to start from. As isPlay is false, the next RefreshCooldown passes through
    // ShowReady, if there is a fillEff, and sets the icon to suit the skill.
    imgTarget->SetColor(Color::White.WithAlpha(CoolingIconAlpha));
}

void FightSkillAim::SetForbiddenEffectShow(bool show) {
    // Made on the first showing and then only switched. If it can't be made, the next showing
    // tries again.
    if (show && !objForbiddenSkillEff) {
        objForbiddenSkillEff = Panels::Instantiate("Particle/other/ui/newUI/UI_Fighting_fengyin.prefab", Object());
        if (!objForbiddenSkillEff) return;

        objForbiddenSkillEff->SetLocalScale(Vec3::One * SealEffectScale);
        objForbiddenSkillEff->SetLocalPosition(SealEffectPosition);
    }
    Show(objForbiddenSkillEff, show);
}
} // namespace Game
