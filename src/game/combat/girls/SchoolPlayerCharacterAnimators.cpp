// The animators of a girl's head, hair and cloak, and the animation events that her body handles.
#include "engine/animation/Animator.h"
#include "engine/bundle/Resources.h"
#include "game/assets/AssetCache.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/FeatureManage.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;

namespace {
// ChangeHairAnimatorController compares this with the shown girlId and leaves that girl's hair
// controller as it is, whatever path is asked for.
constexpr int GirlWithFixedHairAnimator = 2;

// What hair and cloak take over from the head animator; the last two only with a multi-operation weapon.
constexpr std::array<std::string_view, 3> SharedFloats{"speed", "valX", "valY"};
constexpr std::array<std::string_view, 4> SharedBools{"bPrepareFiring", "bAimFiring", "bFiring", "bRevive"};
constexpr std::array<std::string_view, 3> SharedComboBools{"bBatter", "bCharge", "bEnd"};
constexpr std::string_view ComboCount = "batterCount";

Ref<AnimatorController> LoadController(const std::string& path, bool showError) {
    return AssetCache::LoadObject<AnimatorController>(path, AssetCache::ObjectRef::Always, showError);
}

// Also restarts a controller that the animator has already.
void Restart(Animator& animator, const Ref<AnimatorController>& controller) {
    // With a null `controller` the animator ends up without any, a case that SyncAnim tests for
    // before it copies parameters.
    animator.SetController(nullptr);
    animator.SetController(controller);
}

// "Player/Weapon_Rifle.controller" gives "Weapon_Rifle". Without a slash, rfind returns npos and
// the + 1 wraps to 0, so the text is taken from its start; without a dot nothing is cut off.
std::string FileNameOf(std::string_view path) {
    const std::string_view file = path.substr(path.rfind('/') + 1);
    return std::string(file.substr(0, file.rfind('.')));
}

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

// The match is case-sensitive and the order of Clips() decides between several; null means that no
// name contains the part.
std::shared_ptr<const AnimationClip> FirstClipWith(const AnimatorController& controller, std::string_view namePart) {
    for (const AnimatorController::Linked& linked : controller.Clips())
        if (Contains(linked.clip->name, namePart)) return linked.clip;
    return nullptr;
}

// Returns `path`, or without one that part of the weapon's paths.
const std::string& PathOr(const std::string& path, const std::shared_ptr<AnimPath>& weapon,
                          std::string AnimPath::*part) {
    // The result refers to the caller's string or to the weapon's AnimPath, so it must not outlive
    // them. It is still empty if there is no weapon or the weapon has no such path, which is why
    // the callers test it.
    return path.empty() && weapon ? *weapon.*part : path;
}
} // namespace

// Returns the slot's own copy of a controller. Her first controller brings her own stand and run clips; those of
// skills, jumps and vehicles have placeholders for them.
Ref<AnimatorController> SchoolPlayerCharacter::ModelInfo::BodyController(const std::string& path) {
    // The copies are kept by path, so the clips are put in only once, when a copy is made.
    if (const auto known = dirBodyAnims.Get(path)) return known;
    const auto shared = LoadController(path, /*showError=*/true);
    if (!shared) return nullptr;

    // The copy is named after its file because ChangeHeadAnimatorController stores that name, and
    // CanChangeAnimator looks for it in paths.
    const auto own = shared->Override(FileNameOf(path));
    Engine::Resources::Adopt(own);
    // A controller with a "stand" clip receives the remembered clips. If none are remembered yet,
    // its placeholders stay.
    if (shared->FindClip("stand")) {
        if (standClip) own->ReplaceClip("stand", standClip);
        if (runClip) own->ReplaceClip("empty_run", runClip);
    } else {
        // The null checks let the first clip found win, so a later controller without placeholders
        // doesn't replace her stand or run.
        if (!standClip) standClip = FirstClipWith(*shared, "stand");
        if (!runClip) runClip = FirstClipWith(*shared, "run");
    }
    // Only a controller that has loaded gets here, so a path that failed is tried again at the
    // next call.
    dirBodyAnims[path] = own;
    return own;
}

// If there is no animator, no path or no loadable controller, nothing changes: the old controller,
// animatorName and hasLocomotion stay as they belong together.
void SchoolPlayerCharacter::ChangeHeadAnimatorController(const std::string& path, std::optional<float> runTime) {
    const std::string& wanted = PathOr(path, Shown().animPath, &AnimPath::bodyAnimator);
    const auto controller = animator() && !wanted.empty() ? Shown().BodyController(wanted) : nullptr;
    if (!controller) return;

    Restart(*animator(), controller);
    // The restart puts her in the controller's start state; with `runTime` she goes on running
    // from that normalized time instead.
    if (runTime) animator()->Play("noamal_run", 0, *runTime);
    animatorName = controller->Name();
    // The name decides: "Weapon_Rifle" has locomotion, "VehicleRider" has not, and SyncAnim then
    // stops feeding the followers.
    hasLocomotion = !Contains(animatorName, "Vehicle") && !Contains(animatorName, "Evade");

    const auto events = Utils::CheckandBindComponent<AnimatorEventHandler>(Model(), /*bEnable=*/true);
    events->IsUpdateEventInStateEndFrame = true;
    events->LoadData();
}

void SchoolPlayerCharacter::ChangeHairAnimatorController(const std::string& path) {
    const std::string& wanted = PathOr(path, Shown().animPath, &AnimPath::hairAnimator);
    if (!HairAnimator() || wanted.empty() || Shown().girlId == GirlWithFixedHairAnimator) return;
    // Unlike the body, hair whose controller can't be loaded loses the one it had, since the null
    // result is passed on.
    Restart(*HairAnimator(), LoadController(wanted, /*showError=*/false));
}

void SchoolPlayerCharacter::ChangeCloakAnimatorController(const std::string& path) {
    const std::string& wanted = PathOr(path, Shown().animPath, &AnimPath::cloakAnimator);
    if (!CloakAnimator() || wanted.empty()) return;

    // A cloak that can't follow the victory pose is taken off for it.
    const auto controller = LoadController(wanted, /*showError=*/false);
    Restart(*CloakAnimator(), controller);
    // While the fight runs the cloak stays on even without a controller. After its end it is on
    // only if one was loaded, so a later successful change also brings it back.
    CloakAnimator()->Object()->SetActive(controller || !GameMode::IsEnd());
}

// A part with an empty path falls back on its own to the shown weapon's path, so `paths` may name
// just some of the three.
void SchoolPlayerCharacter::ChangeAnimators(const AnimPath& paths) {
    ChangeHeadAnimatorController(paths.bodyAnimator);
    ChangeHairAnimatorController(paths.hairAnimator);
    ChangeCloakAnimatorController(paths.cloakAnimator);
}

bool SchoolPlayerCharacter::CanChangeAnimator(const std::string& path) const {
    const std::string& wanted = PathOr(path, Shown().animPath, &AnimPath::bodyAnimator);
    // With "Weapon_Rifle" playing, a path ending in "Weapon_Rifle.controller" gives false. Before
    // the first controller animatorName is empty, and it has to be tested apart because an empty
    // text is found in every path.
    return animator() && !wanted.empty() && (animatorName.empty() || !Contains(wanted, animatorName));
}

// Without paths both go back to the weapon's controllers, which also sets hasLocomotion anew from
// the weapon controller's name.
void SchoolPlayerCharacter::OnEvadeComChangeWeaponHandler() {
    ChangeHeadAnimatorController();
    ChangeHairAnimatorController();
}

// Body and hair get the same state, layer and time so that they stay in step; the cloak is not
// played here.
void SchoolPlayerCharacter::PlayAnimation(const std::string& state, int layer, float normalizedTime) {
    if (animator()) animator()->Play(state, layer, normalizedTime);
    if (HairAnimator()) HairAnimator()->Play(state, layer, normalizedTime);
}

Ref<Animator> SchoolPlayerCharacter::FindAnimator() const { return animator(); }

void SchoolPlayerCharacter::SyncAnim(const Ref<Animator>& follower) const {
    // Both sides need a controller, because the values are read from one and written to the other.
    // Vehicle and evade controllers are left out through hasLocomotion.
    if (!follower || !follower->Controller() || !hasLocomotion || !animator() || !animator()->Controller()) return;

    const Animator& head = *animator();
    for (const std::string_view name : SharedFloats) follower->SetFloat(name, head.Float(name));
    for (const std::string_view name : SharedBools) follower->SetBool(name, head.Bool(name));

    if (!CurrentWeapon() || CurrentWeapon()->WeaponControllerType() != emWeaponControllerType::MultiOperation) return;
    for (const std::string_view name : SharedComboBools) follower->SetBool(name, head.Bool(name));
    follower->SetInt(ComboCount, head.Int(ComboCount));
}

void SchoolPlayerCharacter::NotifyPlayerAttackEnemyAtSkill(int skillId, int parentSkillId) {
    const auto com = PlayerController()->DamageCom();
    if (skillId == 0 || !com) return;

    int level = 1;
    const PlayerFightingData& data = *PlayerController()->fightingData;
    // The level comes from the button that holds the parent skill, not `skillId`: with parent 500
    // on a button at level 3, the skill is cast at level 3. A parent of 0, or one on neither
    // button, leaves level 1.
    for (const auto& button : {data.tacticalSkill1, data.tacticalSkill2})
        if (button && parentSkillId != 0 && button->skillId == parentSkillId) level = button->skillLevel;
    com->CastSkill(skillId, level);
}

void SchoolPlayerCharacter::NotifyRemoveStateSkillEffect(const std::string& args) {
    // Pieces that are no number are skipped without stopping the rest: "12,x,34" removes 12 and
    // 34.
    for (const std::string_view part : Text::Pieces(args, ","))
        if (const auto skillId = Text::Try<int>(part)) PlayerController()->RemoveStateSkillEffect(*skillId);
}
