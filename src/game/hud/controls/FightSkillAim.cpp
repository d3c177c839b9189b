/*
 * Runs one button of the fight's screen, which fires the weapon if `skill` is null and otherwise
 * aims and casts that skill. A press that is accepted sets up the shared AimArea, a drag beyond
 * the tap distance replaces the automatic aim with the finger's, and the release casts, refuses or
 * cancels before EndPress clears everything. The weapon has no cast: OnUpdate raises onFight for
 * as long as the attack lasts, and the release stops it or, if the player wishes, leaves it on. A
 * null pointer means that the game ended the press, which cancels a skill.
 */
#include "game/hud/controls/FightSkillAim.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/LocalStatus.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

namespace Game {
using namespace Engine;
using Hud::Show;
using Online::FightConfig;
REGISTER(FightSkillAim)

constexpr float MinMessageGapSeconds = 0.15f;
constexpr int SlowPlayStateId = 71004;

// Tells the player why nothing happens, unless that was done a moment ago.
static void Refuse(std::string_view key, float& lastTime) {
    // A swallowed message doesn't move `lastTime`. After one at 10.00 seconds, a refusal at 10.10
    // is silent and one at 10.16 speaks again. Each caller passes a time of its own, so the two
    // kinds of refusal don't silence each other.
    if (Time::Now() - lastTime <= MinMessageGapSeconds) return;

    lastTime = Time::Now();
    Hud::Tell(key);
}

static void SetKeepsAutoAim(bool value) {
    const auto player = Fight::GetLocalPlayer();
    if (player && player->localStatus) player->localStatus->LocalStillAutoAttackAim().Update(value);
}

// Automatic aim overrules the toggle, since BeginDrag then lets the fire button be dragged to aim,
// which needs a finger held on it.
static bool TogglesFire() { return GameSetting::Instance().OnOffFire() && !GameSetting::Instance().AutoAim(); }

void FightSkillAim::On_JoystickCastSkill_(int skillid, int level, Vec2 dir, float range,
                                          std::shared_ptr<SkillAimCfg> aimCfg, Vec2 moveDir, int girlIndex,
                                          std::shared_ptr<Online::RoomPlayer> player) {
    On_JoystickCastSkill(skillid, level, dir, range, std::move(aimCfg), moveDir, girlIndex, std::move(player));
}

std::shared_ptr<SkillAimCfg> FightSkillAim::GetCfg(int skillId, bool isLogError) {
    // Without `isLogError` the skill is looked up first, so that a missing record gives null
    // before GetSkillAimCfg is asked for it.
    if (skillId < 1 || (!isLogError && !GameConfig::HasSkillAimCfg(skillId))) return nullptr;
    return GameConfig::GetSkillAimCfg(skillId);
}

// Life

void FightSkillAim::Created() {
    transSelf = Object()->Get<UiRect>();
    transParent = Object()->Parent()->Get<UiRect>();
    imgCancel = cancelRegion->Object()->Get<Image>();
    if (FightConfig::isEC()) ecUI = Object()->Above<UI_BattleFight>();
    // Must run while the button is at rest: EndPress puts it back at the position noted here, so a
    // call in the middle of a drag would make the dragged place its home.
    UpdateOrginal();
    Show(transDragBg, false);
    if (!imgTarget) FindParts();

    const auto listener = EventTriggerListener::Get(target);
    listener->onPointerDown.Add(this, &FightSkillAim::OnPointerDown);
    listener->onDrag.Add(this, &FightSkillAim::OnDrag);
    listener->onPointerUp.Add(this, &FightSkillAim::OnPointerUp);
}

void FightSkillAim::Frame() {
    // Only the drag of a skill sets DragTime. It is cleared once the time is up, so the flag is
    // raised once for a drag, and EndSlowPlay reads it at the release.
    if (!TeamFighting::IsOpen || !DragTime || Time::Now() - *DragTime < SlowPlayTime) return;

    DragTime.reset();
    needRecoverTime = true;
}

// Gaining the focus ends the press just as losing it does.
void FightSkillAim::FocusChanged(bool) { OnPointerUp(nullptr); }

// A hidden button doesn't hear of the release.
void FightSkillAim::Disabled() { OnPointerUp(nullptr); }

void FightSkillAim::UpdateOrginal() {
    if (transSelf) posOriginal = transSelf->AnchoredPosition();
}

// Questions

Vec2 FightSkillAim::GetLocalPosition(const Pointer& data) const {
    return data ? Hud::PointerIn(*transParent, *data) : Vec2();
}

bool FightSkillAim::CheckInCancelRegion(const Pointer& data) const {
    // A skill whose pointer is null counts as cancelled. The weapon has no skill, so it can't be
    // cancelled and its release always goes on to ReleaseFire.
    return skill && (!data || Hud::IsInCancelRegion(*cancelRegion, GetLocalPosition(data)));
}

Vec2 FightSkillAim::DragOffset() const { return transSelf->AnchoredPosition() - transDragBg->AnchoredPosition(); }

float FightSkillAim::GetAngle() const { return FightJoystick::OffsetToAngle(DragOffset()); }

bool FightSkillAim::IsSealed() const {
    return UIFightInterface::Current && UIFightInterface::Current->IsForbiddenSkill(GetSkillId());
}

bool FightSkillAim::ECisSkill() const {
    if (!FightConfig::isEC() || !ecUI || !ecUI->SkillCasting || !ecUI->chickenPlayer()) return false;
    return ecUI->chickenPlayer()->IsSkill() || ecUI->chickenPlayer()->isJump;
}

// The press

void FightSkillAim::OnPointerDown(Pointer data) {
    if (IsEmptySlot() || Isbanned) return;

    // Shown even for a press that is refused below; OnPointerUp takes it away again.
    Show(Pressed, true);
    if (!AcceptsPress()) return;

    bPointerDown = true;
    posPointerDown = GetLocalPosition(data);
    AimFromCaster();
    AimArea::SetCurrentAimCfg(aimCfg);

    // A skill aims by itself until a drag begins. The weapon attacks from the press on, except
    // when the toggle is still off: then the release switches it on.
    if (skill)
        AimArea::SetAutoAim(true);
    else if (!TogglesFire() || OnOffFireState)
        FightJoystick::isAttackDown = true;
}

bool FightSkillAim::AcceptsPress() {
    const auto team = Fight::GetLocalTeam();
    // The move skill can't be pressed again while the squad is still carrying it out, and no
    // message is shown for that.
    if (GetSkillId() == TeamFighting::MoveSkillId && team && team->IsSkillMoving()) return false;

    if (IsCD()) {
        // If a charge is left, it is energy that the skill lacks, and not time.
        Refuse(skill->currUseCount >= 1 ? "ui.UI_Fight.SkillNotEnoughEnergy" : "ui.UI_Fight.SkillNotReady",
               enterCdTime);
        return false;
    }
    if (skill && IsSealed()) {
        Hud::Tell("ui.UI_sealtips");
        return false;
    }
    return !none || !none->Object()->IsSwitchedOn();
}

// Returns the girl whose tactical skill it is, or the leader for the move skill; else null.
static Ref<TeamMember> CasterOf(const TeamFighting& team, int skillId) {
    // The first match wins, with assistants passed over; the leader's second slot is tried only
    // when no tactical skill matches.
    const auto holds = [&](const GirlSkillPtr& slot) { return slot && slot->skillId == skillId; };
    for (const auto& member : team.members)
        if (member && member->data && !member->data->IsAssist && holds(member->data->tacticalSkill1)) return member;

    return team.leader && holds(team.leader->data->tacticalSkill2) ? team.leader : nullptr;
}

void FightSkillAim::AimFromCaster() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    Ref<TeamMember> caster;
    if (FightConfig::isEC())
        caster = team->leader;
    else if (TeamFighting::IsOpen && skill)
        caster = CasterOf(*team, skill->skillId);

    // If no caster is found, AimArea keeps the one it had.
    if (caster) AimArea::SetPlayer(caster->Object(), caster->playerController->Index());
}

// The drag

void FightSkillAim::OnDrag(Pointer data) {
    // A finger that was refused may stay down, and its drag begins the press once the cooldown is
    // over. The two checks come first, so that a drag doesn't repeat their messages.
    if (!bPointerDown) {
        if (!IsCD() && !IsSealed()) OnPointerDown(data);
        return;
    }

    if (skill) Show(cancelRegion, true);
    // Such a skill shows no ring, but the finger can still carry it to the cancel region.
    if (skill && aimCfg && !aimCfg->CanDrag()) {
        AimArea::SetCancel(CheckInCancelRegion(data));
        return;
    }

    const Vec2 point = GetLocalPosition(data);
    if (bDraging || BeginDrag(point)) DragTo(point, CheckInCancelRegion(data));
}

bool FightSkillAim::BeginDrag(Vec2 point) {
    const bool isAimed = skill || GameSetting::Instance().AutoAim();
    if (!isAimed || !Hud::IsDrag(point - posPointerDown)) return false;

    AimArea::SetAutoAim(false);
    if (skill) DragTime = Time::Now();
    bDraging = true;
    // Moves the ring's centre up to the edge of the tap distance, so that the aim grows from zero
    // instead of jumping. A press at 0 dragged to 41 puts the centre at 40 and leaves an offset of
    // 1.
    posPointerDown += (point - posPointerDown).Normalized() * FightJoystick::minDragDistance;
    Hud::PlaceRingAndKnob(*transDragBg, *transSelf, posPointerDown);
    return true;
}

void FightSkillAim::DragTo(Vec2 point, bool isInCancel) {
    if (imgCancel) imgCancel->SetColor(isInCancel ? Color(Hud::CancelColor) : Color::White);

    const Vec2 offset = Hud::WithinRing(*transDragBg, point - transDragBg->AnchoredPosition());
    // Since BeginDrag, `posPointerDown` is the ring's centre and no longer the place of the press.
    transSelf->SetAnchoredPosition(posPointerDown + offset);

    const auto camera = Camera::Main();
    // Only the camera's turn about the vertical is used, so the aim stays level however steeply
    // the camera looks down.
    const Rotation yaw = Rotation::FromAngles(0, camera ? camera->Object()->Angles().y : 0, 0);
    // On a ring 220 wide, an offset of 55 gives 55 / 110 = 0.5, and Cast turns that into half of
    // the skill's radius.
    const float rate = Clamp01(Hud::Share(offset.Length(), transDragBg->Width() / 2));
    AimArea::SetValidAndDir(!isInCancel, yaw * Vec3{offset.x, 0, offset.y}, rate);
}

// The release

void FightSkillAim::OnPointerUp(Pointer data) {
    // Stands before the early return, because the slow play and the highlight have to end even
    // when no press was accepted.
    EndSlowPlay();
    Show(Pressed, OnOffFireState);
    // Disabled and FocusChanged come here without a press too. Without this line they would reach
    // ReleaseFire and could switch the weapon on.
    if (!bPointerDown) return;

    // Cast reads `skill`, so this relies on the id being 0 for a button that has none.
    if (GetSkillId() != 0 && aimCfg && !CheckInCancelRegion(data) && !ECisSkill()) {
        if (AimArea::CanCast(bDraging, girlIdx, /*isKeyboard=*/false))
            Cast();
        else
            Refuse("ui.UI_Fight.DontCastSkillTip", enterCdTime2);
        HandToBattleRoyaleScreen();
    }

    // Must follow Cast, which still reads the direction and the rate from the AimArea that this
    // resets.
    EndPress();
    if (!skill) ReleaseFire();
}

void FightSkillAim::EndSlowPlay() {
    DragTime.reset();
    // The exchange stands last, so the flag is cleared only where the state is really about to be
    // removed.
    if (!skill || !TeamFighting::IsOpen || !std::exchange(needRecoverTime, false)) return;

    const auto team = Fight::GetLocalTeam();
    if (team && team->leader && team->leader->playerController->DamageCom())
        team->leader->playerController->DamageCom()->RemoveStateSkillEffect(SlowPlayStateId, /*isFloating=*/true);
}

void FightSkillAim::Cast() {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;

    Vec2 dir = AimArea::AimScreenDir().Normalized();
    Vec2 moveDir = FightJoystick::GetMoveOffset().Normalized();
    // With neither an aim nor a moving stick, both directions become the one the girl faces. If
    // only one of them is zero, it is passed on as zero.
    if (dir == Vec2() && moveDir == Vec2()) {
        dir = AimArea::GetScreenDirection(team->GetAliveGirlForward());
        moveDir = dir;
    }

    team->NotifyBeginUseSkill(skill->skillId);
    On_JoystickCastSkill_(skill->skillId, skill->skillLevel, dir, AimArea::DrawRate() * aimCfg->Radius(), aimCfg,
                          moveDir, skill->girlidx, /*player=*/nullptr);
}

void FightSkillAim::HandToBattleRoyaleScreen() {
    if (FightConfig::isEC() && ecUI && !ecUI->SkillCasting) ecUI->CastSkillSet(this);
}

void FightSkillAim::EndPress() {
    Show(transDragBg, false);
    Show(cancelRegion, false);
    transSelf->SetAnchoredPosition(posOriginal);
    bDraging = false;
    bPointerDown = false;

    AimArea::SetCurrentAimCfg(nullptr);
    AimArea::SetAutoAim(false);
    SingleFighting::SetIsSkillPointDown(false);
}

bool FightSkillAim::FireSkill(bool isKeybord, std::optional<Vec2> dir, std::shared_ptr<TeamFighting> team) {
    // A finger on the button has precedence, so a key can't cast the skill while it is being
    // aimed.
    if (bPointerDown || bDraging) return false;

    HandToBattleRoyaleScreen();
    if (!team) team = Fight::GetLocalTeam();
    return team && team->FireSkill(skill, /*bDraging=*/false, isKeybord, dir);
}

// The fire button

void FightSkillAim::ReleaseFire() {
    // Without the toggle each release stops the attack. With it, the first release gets past this
    // and switches the fire on, and the next finds OnOffFireState set and stops it.
    if (!TogglesFire() || OnOffFireState) {
        StopFiring();
        return;
    }

    OnOffFireState = true;
    Show(Pressed, true);
    FightJoystick::isAttackDown = true;
}

void FightSkillAim::StopFiring() {
    OnOffFireState = false;
    Show(Pressed, false);
    // Listeners hear the stop while isAttackDown is still true.
    FightJoystick::onFightStop();
    FightJoystick::isAttackDown = false;
    SetKeepsAutoAim(false);
}

void FightSkillAim::KeepFiring() {
    if (skill) return;

    if (bPointerDown) {
        // A dragged button sends its own aim, and one that is merely held sends zero for the
        // automatic one. With the toggle nothing is sent here, since the last line does it and the
        // attack would otherwise be raised twice in a frame.
        if (bDraging)
            FightJoystick::onFight(DragOffset());
        else if (!TogglesFire())
            FightJoystick::onFight({});
        SetKeepsAutoAim(!bDraging);
    }
    if (TogglesFire() && OnOffFireState) FightJoystick::onFight({});
}

void FightSkillAim::OnUpdate() {
    if (!Object()->IsActive()) return;

    RefreshCooldown();
    KeepFiring();
}
} // namespace Game
