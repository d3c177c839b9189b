// A girl's tactical skills, from the request to the animation that casts them.
#include "core/events/Timer.h"
#include "game/audio/Audio.h"
#include "game/camera/FightingCamera.h"
#include "game/camera/LookCenterControl.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/units/UnitMath.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/config/records/Skills.h"
#include "game/effects/EffectPool.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/notices/UI_CutIn.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/royale/SchoolTriggerECGrass.h"

using namespace Engine;
using namespace Game;
using Online::FightConfig;
using UnitRef = SchoolBaseController::UnitRef;

namespace {
// The values of an aim configuration's AutoTarget and AutoTargetRule.
enum AutoTarget { NoTarget, PickTarget, KeepTarget };

// Read by PickSkillTarget() when nothing was dragged and AutoTarget is PickTarget.
enum AutoTargetRule { UsualTarget, FewestHitPoints, MostHitPoints };

constexpr int CutInSkillId = 71001;
constexpr float SkillLightHeight = 1.7f;
constexpr float SkillLightLeadSeconds = 0.2f; // before the big skill's animation
constexpr float GoldenLightScale = 6;
constexpr float GoldenLightRiseSeconds = 0.25f;
constexpr float GoldenLightLingerSeconds = 2;

// Null when there is no game mode, so callers have to test it.
Ref<FightingCamera> FightCamera() { return GameMode::instance ? GameMode::instance->fightCamera : nullptr; }

// Returns the enemy within the radius that the rule prefers; of equals the first.
UnitRef PickByHitPoints(SchoolPlayerController& girl, float radius, bool prefersMost) {
    UnitRef chosen;
    for (const UnitRef& enemy :
         girl.FindPawnBySphere(girl.Object()->Position(), radius, emCharacterRelation::Enemy, /*deathCanFind=*/true)) {
        // Leaves out destructible things and units that automatic aiming may not choose.
        if (enemy->IsDestructible() || !enemy->CanAutoAim) continue;
        // A lead of 0 replaces nothing, which keeps the first of equals. With 300, 100 and 100 hit
        // points, the fewest picks the second enemy and the most picks the first.
        const int lead = chosen ? enemy->CurrHitPoint() - chosen->CurrHitPoint() : 0;
        if (!chosen || (prefersMost ? lead > 0 : lead < 0)) chosen = enemy;
    }
    return chosen;
}

// The usual rule searches the aim's radius within her attack angle. The hit-point rules search all
// round her, with the first of AimArgs as the radius. An unknown rule finds nobody, and Aim() then
// leaves the position empty.
UnitRef PickSkillTarget(SchoolPlayerController& girl, const SkillAimCfg& aim) {
    switch (aim.AutoTargetRule) {
    case UsualTarget:
        return girl.AutoFindTarget({}, aim.Radius(), girl.AutoAttackAngle, /*bAutoAmin=*/true);
    case FewestHitPoints:
        return PickByHitPoints(girl, EntryOr(aim.AimArgs, 0), /*prefersMost=*/false);
    case MostHitPoints:
        return PickByHitPoints(girl, EntryOr(aim.AimArgs, 0), /*prefersMost=*/true);
    default:
        return nullptr;
    }
}

// Returns the button on which she has the skill, or null.
GirlSkillPtr ButtonOf(const SchoolPlayerController& girl, int skillId) {
    // Collects the places a skill can come from: her two tactical buttons, the automatic
    // controller's replacement and the skills among her loot. If two hold the same skill, the
    // earlier one wins, and the room server takes its level from that one.
    std::vector buttons{girl.fightingData->tacticalSkill1, girl.fightingData->tacticalSkill2};
    if (const auto& automatic = girl.member->autoController) buttons.push_back(automatic->GetReplaceSkill());
    if (const auto& loot = girl.chickenItemData) std::ranges::copy(loot->listGirlSkills, std::back_inserter(buttons));

    for (const GirlSkillPtr& button : buttons)
        if (button && button->skillId == skillId) return button;
    return nullptr;
}

void ShowSkillLight(Vec3 feet) {
    Audio::PlayInWorld("Play_General_Effect_Sound", feet);
    const auto light = EffectPool::Spawn("Particle/player/G4_playerskill/e_girlskill_common_light.prefab",
                                         feet + Vec3::Up * SkillLightHeight, Rotation::Identity);
    if (light) EffectPool::Free(light, /*delayTime=*/1);
}

void DarkenCamera(const std::vector<Curve>& curves, int darkenType) {
    // A type outside the list leaves the camera as it is.
    if (const auto camera = FightCamera(); camera && darkenType >= 0 && darkenType < std::ssize(curves))
        camera->DarkenCamera(curves[static_cast<std::size_t>(darkenType)]);
}

void StageCamera(const GirlSkillExpression& expression) {
    const auto camera = FightCamera();
    if (!camera) return;

    camera->PlayCameraAnimator(expression.CamAnimPrefab);
    camera->SetCameraRecover(expression.CameraSmoothTime);
    // 0 keeps the camera's present field of view.
    if (expression.CameraFov > 0) camera->SetCameraFOV(expression.CameraFov);
}
} // namespace

// The steps of one cast that has been accepted.
class SchoolPlayerController::TacticalCast {
  public:
    // Aim(), Begin() and Show() have to run in this order: Begin() hands the position to the start
    // skill and Show() turns her to the direction, both of which Aim() chooses. The object lives
    // only as long as RealCastSkill(), so timers and routines must hold the girl, her character or
    // the aim configuration, never this.
    TacticalCast(SchoolPlayerController& caster, const FightSkillBaseInfo& skillRow, const AimConfig& aimCfg,
                 bool isWorldInput)
        : girl(caster), skill(skillRow), aimConfig(aimCfg), aim(*aimCfg), isWorldInput(isWorldInput) {}

    // Chooses the direction of the cast and the girl's tacticsSkillPos.
    void Aim(Vec2 input, float range, Vec2 moveInput) {
        const Vec3 here = girl.Object()->Position();
        std::optional<Vec3>& position = girl.tacticsSkillPos;
        // The position of an earlier cast must not leak into this one. It can stay empty, for
        // example when no target is found or when UpdateRotation() is to follow the target.
        position.reset();
        isAimed = input != Vec2();
        direction = InWorld(input);

        // A skill that can't be dragged lands at her feet, though the input still gives a
        // direction.
        if (!aim.CanDrag()) {
            position = here;
        } else if (range > 0 && isAimed) {
            // The input isn't normalized here, so a shorter drag lands nearer: in world input, (0,
            // 0.5) with a range of 10 lands 5 ahead.
            position = here + direction * range;
        } else if (aim.AutoTarget == PickTarget) {
            if (const UnitRef target = PickSkillTarget(girl, aim)) {
                position = target->Object()->Position();
                direction = OnGround(*position - here).Normalized();
            }
        } else if (aim.AutoTarget == NoTarget && moveInput != Vec2()) {
            // Without a drag or a target, the dash goes where she is walking and other skills go
            // where she looks. Only the direction is set; the position stays empty.
            const Vec3 ahead = skill.SkillId == MoveSkillId ? InWorld(moveInput) : girl.Object()->Forward();
            direction = OnGround(ahead).Normalized();
        }

        using enum ESkillAimType;
        // These types start from the girl herself, so a dragged or picked position is replaced
        // while the direction is kept.
        if (aim.AimType == Line || aim.AimType == Fan || aim.AimType == Place) position = here;
    }

    // Casts the start skill, ends what she was doing, and gives her the skill's protections.
    void Begin() {
        // UpdateRotation() multiplies her turning by this, so a 0 in the configuration has to
        // become 1 or she couldn't turn at all.
        girl.fireRotateSpeed = aim.RotateSpeed != 0 ? aim.RotateSpeed : 1;
        if (aim.StartSkillId > 0) girl.CastSkill(aim.StartSkillId, girl.tacticsSkillLevel, {}, girl.tacticsSkillPos);
        // Comes before the protections below, because a reset takes them away again.
        Interrupt();

        girl.Invincible = aim.Invincible;
        girl.DamageCom()->bAniSuperArmor = aim.SuperArmor || girl.SkillSuperArmor;
        girl.DamageCom()->bInSkillAnim = true;
        if (aim.Invincible) girl.AddSkillState(InvincibleSkillId, 1);
    }

    // RealCastSkill() has already turned down show types beyond ROLL, so the switch needs no
    // default.
    void Show() {
        switch (skill.SkillShowType) {
        case emSkillShowType::emSKILL_SHOW_TYPE_ROLL:
            Roll();
            break;
        case emSkillShowType::emSKILL_SHOW_TYPE_BIG:
            ShowBig();
            break;
        case emSkillShowType::emSKILL_SHOW_TYPE_NONE:
            ShowPlain();
            break;
        }
    }

  private:
    // World input maps x to x and y to z, so (1, 0.5) becomes (1, 0, 0.5). Without a camera the
    // same is done, since there is no view to turn the input by.
    Vec3 InWorld(Vec2 input) const {
        const auto camera = isWorldInput ? nullptr : FightCamera();
        return camera ? camera->GetRealDirection(input) : Vec3{input.x, 0, input.y};
    }

    // A big skill always resets her, a plain one only if it has an animation, so one without
    // leaves her current action running. A roll is left out because EvadeHandler() resets her
    // itself.
    void Interrupt() {
        using enum emSkillShowType;
        if (skill.SkillShowType == emSKILL_SHOW_TYPE_BIG) girl.ResetState();
        if (skill.SkillShowType != emSKILL_SHOW_TYPE_NONE || skill.AnimStateName.empty()) return;

        // The flag belongs to no single girl, so it is up only for the length of this reset.
        IsIgnoreEffect = true;
        girl.ResetState();
        IsIgnoreEffect = false;
    }

    void FaceDirection() {
        // No direction means that she keeps her facing; Along() gets no zero vector.
        if (direction != Vec3()) girl.Face(Rotation::Along(direction));
    }

    void Roll() {
        // Turns only for a real drag. A direction that Aim() took from her walk or a target
        // doesn't count.
        if (isAimed) FaceDirection();
        girl.EvadeHandler();
    }

    // Takes only the immediate steps; SkillLoadProps() stages the rest over the following frames.
    void ShowBig() {
        FaceDirection();
        SlowDown();
        Lock();
        ShowWeapon();
        // Has to be set before the routine starts, which gives up after its lead time if it finds
        // isSkill false.
        girl.isSkill = true;
        girl.Start(girl.SkillLoadProps(skill.SkillId, aimConfig));
    }

    void ShowPlain() {
        using enum ESkillAimType;
        // These three types keep her facing even when the player has dragged.
        if (aim.AimType != Buff && aim.AimType != Directional && aim.AimType != Place) FaceDirection();

        // The skill's own animators come first, because the state that Animate() plays may exist
        // only in them.
        if (const PlayerFightingData& data = *girl.fightingData; !aim.AnimtorName.empty())
            girl.character->ChangeAnimators(
                FeatureManage::Instance().GetSkillAnimator(aim.AnimtorName, data.GirlID, data.mainCardModelId));

        // Without an animation there is no event to cast the skill and no end to release her, so
        // both happen right here.
        if (skill.AnimStateName.empty()) {
            girl.NotifyAnimtorCastTacticsSkill({});
            girl.EndCast(); // no animation will end later
            // Only a lock with a time is applied: {1, 0.5} holds her for half a second, whereas a
            // plain {1} would hold her with nothing to free her.
            if (aim.LockMove.size() > 1 && aim.LockMove[0] == 1) LockMove();
        } else {
            Animate();
            Lock();
        }
    }

    // An event of the animation casts the skill.
    void Animate() {
        ShowWeapon();
        // In this mode, a girl of another team who casts in the grass becomes visible on an online
        // client.
        if (FightConfig::isEC() && FightConfig::IsOnlineClient() && girl.IsInGrass && !girl.InLocalTeam())
            Online::SchoolTriggerECGrass::ChangePlayerRender(girl, /*canSee=*/true);
        girl.character->PlayAnimation(skill.AnimStateName);
        SlowDown();
        girl.BeginSkillAnimation(aim);
        girl.AllSkillLoadProps(skill.SkillId);
    }

    // 0 or less in the configuration means the full speed.
    void SlowDown() { girl.moveSeepRate = aim.moveSeepRate > 0 ? aim.moveSeepRate : 1; }

    void Lock() {
        LockMove();
        girl.isCanRotate = aim.LockRotate != 1;
    }

    // LockMove is 1 if she starts locked, and perhaps the seconds after which that flips.
    void LockMove() {
        // {1} holds her until the cast ends, {1, 0.5} frees her after half a second, and {0, 1.5}
        // lets her walk and locks her after 1.5 seconds.
        const bool startsLocked = EntryOr(aim.LockMove, 0) == 1;
        girl.isCanMove = !startsLocked;
        if (aim.LockMove.size() < 2) return;

        // The timer outlives this object, so it captures the girl. It is kept in castTimers so
        // that a cast that ends early can drop it; a lock that came later would otherwise hold her
        // with no skill running.
        const GirlRef caster = girl;
        girl.castTimers.push_back(
            Timer::Add(aim.LockMove[1], {caster, [caster, startsLocked] { caster->isCanMove = startsLocked; }}));
    }

    // ShowWeapon is 0 if the weapon starts hidden, and perhaps the seconds after which that flips.
    void ShowWeapon() {
        // An empty list gives no order about the weapon. {1, 1.5} shows it and hides it after 1.5
        // seconds; {0, 0.5} hides it and shows it after half a second.
        if (aim.ShowWeapon.empty()) return;
        const Ref<SchoolPlayerCharacter> body = girl.character;
        body->HidenWeapon(aim.ShowWeapon[0] == 0);
        if (aim.ShowWeapon.size() < 2) return;

        const bool hidesLater = aim.ShowWeapon[0] == 1;
        girl.castTimers.push_back(
            Timer::Add(aim.ShowWeapon[1], {body, [body, hidesLater] { body->HidenWeapon(hidesLater); }}));
    }

    SchoolPlayerController& girl;
    const FightSkillBaseInfo& skill;
    // Shares ownership of the configuration that aim refers to, so the reference holds as long as
    // this object.
    const AimConfig aimConfig;
    const SkillAimCfg& aim;
    const bool isWorldInput;
    bool isAimed = false; // the player has dragged the button
    Vec3 direction;
};

// The way in for a local player: the check first, then the cast, with the input read relative to
// the camera.
bool SchoolPlayerController::StartTacticsSkill(int skillId, int level, Vec2 dir, float range, const AimConfig& aimCfg,
                                               Vec2 moveDir, int girlIndex) {
    return CheckTacticsSkill(aimCfg) && RealCastSkill(skillId, level, dir, range, aimCfg, moveDir, girlIndex,
                                                      /*isLocalCast=*/true, /*notDealDir=*/false);
}

// Decides whether she may cast now. A true answer can also take off the dash's invincibility, so
// ask only when the cast follows directly.
bool SchoolPlayerController::CheckTacticsSkill(const AimConfig& aimCfg) {
    if (!Object()->IsActive() || isHideRender || HasSpecialState(emSpecialState::ForbiddenSkill)) return false;

    if (isTacticalSkill || isSkill) {
        // tacticsSkillId still names the skill that is playing. The new one has to be able to
        // break others, and the playing one must not forbid it.
        const auto playing = FightSkillAim::GetCfg(tacticsSkillId);
        if (!aimCfg || !aimCfg->CanBreak || (playing && playing->CanNotBeBreak)) return false;
    }
    // Running skills are ignored here because the test above has dealt with them. An evade or a
    // stun still refuses the cast.
    if (!CanControllerPlayer(/*ignoreEvade=*/false, /*ignoreSkill=*/true, /*ignoreTacticalSkill=*/true)) return false;

    // Otherwise the dash's invincibility would carry over into the next skill.
    if (tacticsSkillId == MoveSkillId && Invincible) RemoveStateSkillEffect(InvincibleSkillId);
    return true;
}

// Carries out a cast without asking CheckTacticsSkill(), which is the caller's part. A false
// result means that nothing was cast.
bool SchoolPlayerController::RealCastSkill(int skillId, int level, Vec2 dir, float range, const AimConfig& aimCfg,
                                           Vec2 moveDir, int girlIndex, bool isLocalCast, bool notDealDir) {
    const auto skill = DamageConfig::Instance->GetSkillBaseInfo(skillId);
    if (!aimCfg || !skill || !DamageCom()) return false;
    if (skill->SkillShowType > emSkillShowType::emSKILL_SHOW_TYPE_ROLL) {
        // A show type that Show() can't handle is reported as a failed cast; the refusals above
        // report nothing.
        EnterCD(/*success=*/false, skillId, girlIndex, isLocalCast, /*isMoveSkill=*/false);
        return false;
    }

    // The request comes from a player, so the room server goes by its own skills, cool-down, level and range.
    if (FightConfig::IsServer()) {
        const GirlSkillPtr button = ButtonOf(*this, skillId);
        // AdmitOnServer() stands last because it counts the cast, and a request refused for
        // another reason must not be counted. One sum tests both vectors, since a NaN or infinite
        // part makes it non-finite.
        if (!button || !std::isfinite(dir.Length() + moveDir.Length()) || !AdmitOnServer(*skill)) return false;

        level = button->skillLevel;
        // Aim() multiplies range by the input, so a long input has to shrink the range. With a
        // radius of 10 and an input 3 long, a range of 50 becomes 3.33, which again lands 10 away.
        // Inputs shorter than 1 divide by 1 and land nearer.
        range = std::min(range, aimCfg->Radius() / std::max(dir.Length(), 1.0f));
    }

    LevelSound::Ins().PlayGirlTacticalSkillVoice(this, skillId, aimCfg.get());
    // Set before the cast, because a skill without an animation goes off inside Show() and reads
    // both fields.
    tacticsSkillId = skillId;
    tacticsSkillLevel = level;

    TacticalCast cast(*this, *skill, aimCfg, notDealDir);
    cast.Aim(dir, range, moveDir);
    cast.Begin();
    cast.Show();

    EnterCD(/*success=*/true, skillId, girlIndex, isLocalCast, /*isMoveSkill=*/false);
    ReportCast(skillId);
    if (FightConfig::IsServer()) ServerUseUpSkill(skillId);
    return true;
}

// Returns false while a tactical skill cools down; otherwise counts the cast for its player.
bool SchoolPlayerController::AdmitOnServer(const FightSkillBaseInfo& skill) {
    const bool isTactical = skill.SourceType == emSkillSourceType::emKSKILL_SOURCE_TACTICAL;
    // Only tactical skills are held back by their cool-down here.
    if (isTactical && GetNextCanCastTime(skill.SkillId) > Time::Now()) return false;

    const auto player = RoomPlayer();
    // A robot, or a girl without a room player, is admitted without being counted.
    if (!player || player->isRobot) return true;
    if (skill.SkillId == MoveSkillId)
        ++player->moveSkillUseCount;
    else
        ++player->skillUseCount;
    return true;
}

// The dash returns early, so it neither counts as a tactical skill nor makes the automatic
// controller change its skill.
void SchoolPlayerController::ReportCast(int skillId) {
    if (skillId == MoveSkillId) {
        LookCenterControl::SetIsInMoveSkill();
        if (member->JumpHide) character->HideModel(true);
        return;
    }

    // Only the first button's skill counts for the achievement.
    if (const auto& button = fightingData->tacticalSkill1; button && button->skillId == skillId)
        LevelAchieve::OnUseTacticalSkill();
    if (Team() && member->autoController) member->autoController->SkillReplace();
}

// Marks her as busy with a skill animation. Plain skills get here at once, big ones only after
// SkillLoadProps() has staged them. With KeepTarget, UpdateRotation() follows the target from now
// on.
void SchoolPlayerController::BeginSkillAnimation(const SkillAimCfg& aimCfg) {
    isTacticalSkill = true;
    isTacticalKeepAutoTarget = aimCfg.AutoTarget == KeepTarget;
    OnlineRecoveryNormalState();
}

// Called by the animation's event, or directly for a skill without an animation. The text's
// content doesn't matter: empty casts at the chosen position, anything else where she stands now.
void SchoolPlayerController::NotifyAnimtorCastTacticsSkill(const std::string& position) {
    CastSkill(tacticsSkillId, tacticsSkillLevel, {}, position.empty() ? tacticsSkillPos : Object()->Position());

    // The cool-down is running now, so the room server may report it again.
    if (FightConfig::IsServer() && tacticsSkillId != MoveSkillId) member->main_sync = true;
}

// Stages a big skill: darkness, light, the cut-in picture, the animation, the camera, and one prop a frame.
Routine SchoolPlayerController::SkillLoadProps(int skillId, AimConfig aimCfg) {
    // The configuration comes by value, so the routine still owns it after the cast that started
    // it is gone.
    const auto expression = FeatureManage::GetGirlSkillExpressionById(skillId);
    // Without an expression there is nothing to stage, and she has to be given back her normal
    // state because no animation will do so.
    if (!expression) {
        OnlineRecoveryNormalState();
        co_return;
    }

    DarkenCamera(cameraDarkenTime, expression->CameraDarkenType);
    ShowSkillLight(Object()->Position());
    co_await Seconds(SkillLightLeadSeconds);
    if (!isSkill) co_return; // she has been interrupted, or has died

    // Runs alongside this routine, so the light rises while the animation already plays.
    Start(SetGoldenLight(true));
    if (!aimCfg->AnimtorName.empty())
        character->ChangeAnimators(FeatureManage::Instance().GetExSkillAnimator(
            aimCfg->AnimtorName, fightingData->GirlID, fightingData->mainCardModelId));
    // A negative delay means no cut-in picture.
    if (expression->DelayShowCutInTime >= 0)
        Timer::Add(expression->DelayShowCutInTime, {this, [this, expression] { OpenCutIn(expression); }});
    // All zeros mean that she keeps the facing of the cast.
    if (expression->GirlRotate != Vec3()) Face(Rotation::FromAngles(expression->GirlRotate));
    if (const std::string state = DamageConfig::Instance->GetSkillAnimStateName(skillId); !state.empty())
        character->PlayAnimation(state);
    StageCamera(*expression);

    for (std::size_t i = 0; i < expression->SkillProp.size(); ++i) {
        // A prop without a socket of its own hangs on "self". The wait after each spreads the
        // loading, so three props take three frames.
        ShowSkillProp(expression->SkillProp[i], EntryOr(expression->SkillPropSocket, i, "self"), expression->PropTrack,
                      EntryOr(expression->SkillDestroyTime, i));
        co_await NextFrame();
    }
    // Asked again because she may have been interrupted during the frames above; she would
    // otherwise be marked as casting with no skill running.
    if (isSkill) BeginSkillAnimation(*aimCfg);
}

// Switching on raises the scale from 0 to 6 within 0.25 seconds; switching off waits 2 seconds
// first.
Routine SchoolPlayerController::SetGoldenLight(bool isActive) {
    if (!isActive) {
        co_await Seconds(GoldenLightLingerSeconds);
        character->SetMatRimEnhanceScale(0);
        character->SetMatRimEnhanceOff();
        co_return;
    }

    const Curve rise = Curve::Ease();
    // Stops early if the skill ends. After 0.125 seconds share is 0.5, and the frame that reaches
    // 1 sets the last scale before the loop ends.
    for (const float start = Time::Now(); isSkill;) {
        const float share = (Time::Now() - start) / GoldenLightRiseSeconds;
        character->SetMatRimEnhanceOn();
        character->SetMatRimEnhanceScale(rise.At(share) * GoldenLightScale);
        if (share >= 1) break;
        co_await NextFrame();
    }
}

void SchoolPlayerController::OpenCutIn(const std::shared_ptr<GirlSkillExpression>& expression) {
    // The server shows no picture but still casts the skill that goes with it.
    if (!FightConfig::IsServer()) UI_CutIn::InitCutIn(expression.get());
    if (const auto com = DamageCom()) com->CastSkill(CutInSkillId, 1);
}

void SchoolPlayerController::OpenCutIn(const std::shared_ptr<CharacterCard>& from,
                                       const std::shared_ptr<CharacterCard>& to) {
    UI_CutIn::InitCutIn(from.get(), to.get());
}
