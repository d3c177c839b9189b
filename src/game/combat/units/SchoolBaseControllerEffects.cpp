// The effects that a unit shows.
#include "core/events/Timer.h"
#include "engine/physics/CharacterMover.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/combat/bullets/AddBulletSocket.h"
#include "game/combat/bullets/PlacedBullets.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/UnitMath.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/effects/EffectPool.h"
#include "game/online/FightConfig.h"
#include "game/ui/animation/RelevantAnimator.h"
#include "game/ui/widgets/followers/TrackTransform.h"
#include "game/utils/Layers.h"
#include "game/utils/Utils.h"

using namespace Engine;
using namespace Game;
using ObjectRef = SchoolBaseController::ObjectRef;

namespace {
// StateEffectScale is compared with this exact value in AddShowEffect: at -1 a new effect is
// registered and counted as usual but stays inactive.
constexpr float HiddenStateEffectScale = -1;
constexpr float NoAimMarker = -1; // as a monster's only AimHeightOffset

// A girl's bones are those of the model that she shows.
ObjectRef FindBone(const SchoolBaseController& unit, std::string_view name) {
    // A unit without a player controller, or whose controller has no character yet, is searched
    // from its own object. The result is null when there is no root or no such bone, so callers
    // choose their own fallback.
    const auto& girl = unit.PlayerController;
    const ObjectRef& root = girl && girl->character ? girl->character->Model() : unit.Object();
    return root ? Utils::SearchHierarchyForBone(root, name) : nullptr;
}

void Scale(const ObjectRef& effect, float scale) {
    SchoolTools::SetParticleScaler(effect.Get(), scale, /*bUseScale=*/false);
}

// Gives an effect the unit's scale, unless the combat tables list it as keeping its own.
void FitToUnit(const ObjectRef& effect, const std::string& name, float unitScale) {
    const bool keepsScale = std::ranges::count(DamageConfig::Instance->DicIgnoreScalerEffect, name) > 0;
    Scale(effect, keepsScale ? 1 : unitScale);
}

// Tells AddBulletSocket about the removal while the effect still belongs to the unit, then gives
// it to the pool. It leaves DicEffects alone, so the caller must drop the entry; a null effect is
// ignored.
void FreeShown(SchoolBaseController& unit, const ObjectRef& effect, float fadeSeconds = 0) {
    if (!effect) return;
    AddBulletSocket::OnRemoveEff(unit, effect);
    EffectPool::Free(effect, /*delayTime=*/0, fadeSeconds);
}

// With `includeDontHide` false, it leaves out the effects that stayed while the unit was hidden.
void ShowBuffEffects(SchoolBaseController& unit, bool includeDontHide) {
    // Adds one holder per buff, so two buffs with the same effect name share one instance with two
    // holders. That keeps the counts in step with the later removals, one for each buff that ends.
    for (const KUIBuffNode& buff : unit.GetBuffLst()) {
        const auto skill = buff.Valid ? DamageConfig::Instance->GetSkillBaseInfo(buff.SkillId) : nullptr;
        const auto look = skill ? skill->stateEffectInf() : nullptr;
        if (!look || (look->DontHide && !includeDontHide)) continue;

        unit.AddShowEffect(skill->GetStateEffLevel(buff.Super), look->EffPos, look->EffSocket, look->LockRotation,
                           look->DelayDestroyTime, look->DontHide);
    }
}

// Returns null for units that get no marker.
ObjectRef CreateTargetMarker(const SchoolBaseController& unit) {
    const auto monster = NpcDataMgr::Loaded().GetMonsterTemplateInfo(unit.TemplateId);
    if (!monster) return nullptr;
    const std::vector<float>& aim = monster->AimHeightOffset; // height and scale
    // A lone -1 means that this monster has no marker. A lone other value does not count as a
    // height, because the height is read from lists of two or more.
    if (aim.size() == 1 && aim[0] == NoAimMarker) return nullptr;

    const DamageConfig& config = *DamageConfig::Instance;
    if (config.TargetAimEffect.empty()) return nullptr;
    const ObjectRef marker = AssetCache::Alloc(config.TargetAimEffect, AssetType::Effect);
    if (!marker) return nullptr;
    // The marker moves as a child of the unit, so a tracker that comes with the asset must not
    // steer it as well.
    if (const auto tracker = marker->Get<TrackTransform>()) Scene::Destroy(tracker);

    // For example, {1.5, 2} puts the marker 1.5 above the configured height at double size. A
    // scale of 0 is read as 1, since it would make the marker vanish.
    const float height = aim.size() > 1 ? aim[0] : 0;
    const float scale = EntryOr(aim, 1);
    marker->SetParent(unit.Object());
    marker->SetLocalPosition({0, height + config.TargetAimEffectHeight, 0});
    marker->SetLocalScale(Vec3::One * (scale != 0 ? scale : 1));
    Utils::setLayer(marker, Game::Layers::Effect);
    return marker;
}
} // namespace

// Keeps one instance per name in DicEffects and counts its holders. A repeated call without
// `replay` just adds a holder; the first caller's bone, offset and scale stay in force.
void SchoolBaseController::AddShowEffect(const std::string& name, float effPos, const std::string& socket,
                                         bool isLockRotate, float delayDestroyTime, int dontHide, bool stateEff,
                                         bool replay, std::optional<Rotation> rotate) {
    // While the unit is hidden, an effect without `dontHide` is not even registered, so a later
    // removal finds nothing. ShowAllEffect brings back those that belong to buffs.
    if (name.empty() || (IsHide && !dontHide)) return;

    if (SkillEffectInfo* shown = DicEffects.Find(name)) {
        if (!replay) {
            ++shown->count;
            return;
        }
        // The entry has to outlive this call, because `shown` points into it and FreeShown gets a
        // reference to its object.
        FreeShown(*this, shown->effObj, shown->delayDestroyTime);
        DicEffects.erase(name);
    }

    const ObjectRef effect = EffectPool::Spawn(name, Object()->Position(), rotate.value_or(Object()->Rotation()),
                                               /*isOptimize=*/true, delayDestroyTime);
    if (!effect) return;
    // Registered before tracking starts, since the tracker's callback looks the effect up by name.
    DicEffects[name] = {.effObj = effect, .delayDestroyTime = delayDestroyTime, .dontHide = dontHide != 0};

    // The tracker frees the effect itself when its bone goes, and the pool may hand it to somebody else at once.
    const auto forget = [this, name, effect] {
        // After a replay the name may stand for a newer instance. Comparing the objects keeps a
        // late callback of the old one from dropping the new entry.
        const SkillEffectInfo* shown = DicEffects.Find(name);
        if (!shown || shown->effObj != effect) return;
        AddBulletSocket::OnRemoveEff(this, effect);
        DicEffects.erase(name);
    };
    // The offset is a share of the unit's height: with a height of 2, an effPos of 0.5 lifts the
    // effect by 1. An unknown or empty socket means following the unit itself.
    TrackTransform::SetParticleTrack(effect, GetEffParentSoceket(socket), {0, CollideHeigh * effPos, 0},
                                     PoolType::Effect, {this, forget}, std::nullopt, isLockRotate);
    // This socket name is a switch: the tracker is set up like the others and then turned off, so
    // the effect does not go along with the unit.
    if (socket == "DontTrack") effect->Get<TrackTransform>()->SetEnabled(false);

    AddBulletSocket::OnAddEffect(this, effect);
    effect->SetActive(StateEffectScale != HiddenStateEffectScale);
    // StateEffectScale replaces EffectScale just for state effects and just when positive. With 2
    // and 1, a state effect gets 2 and another effect 1; at 0 or -1 both get EffectScale.
    FitToUnit(effect, name, stateEff && StateEffectScale > 0 ? StateEffectScale : EffectScale);
}

// Gives up one holder, or all of them with `bForce`, but frees nothing. The instance waits for
// ReleaseUnheldEffects, so a buff that is renewed before then keeps it without a restart.
void SchoolBaseController::RemoveShowEffect(const std::string& name, bool bForce) {
    SkillEffectInfo* shown = DicEffects.Find(name);
    if (!shown) return;

    // Stopping at 0 absorbs surplus removals. With one holder, two removals and an addition give
    // 1; without the limit they would give 0, and the renewed effect would be released.
    shown->count = bForce ? 0 : std::max(shown->count - 1, 0);
    // Set even when holders remain, because ReleaseUnheldEffects looks at the counts itself.
    hasUnheldEffects = true;
}

// An effect whose last holder has left no longer counts as shown, although it can still be visible
// until the release pass.
bool SchoolBaseController::ContainShowEffect(const std::string& name) const {
    const SkillEffectInfo* shown = DicEffects.Find(name);
    return shown && shown->count >= 1;
}

// The second half of RemoveShowEffect: frees what nobody holds by now, with the fade time that was
// given when the effect was added.
void SchoolBaseController::ReleaseUnheldEffects() {
    hasUnheldEffects = false;
    DicEffects.EraseIf([this](const auto& entry) {
        const SkillEffectInfo& shown = entry.second;
        if (shown.count >= 1) return false;
        FreeShown(*this, shown.effObj, shown.delayDestroyTime);
        return true;
    });
}

// Drops the entries together with their counts, and without a fade. Entries that stay keep their
// count, so a DontHide effect whose buff has just ended is still released afterwards.
void SchoolBaseController::HideAllEffect() {
    DicEffects.EraseIf([this](const auto& entry) {
        const SkillEffectInfo& shown = entry.second;
        if (shown.dontHide || !shown.effObj || !shown.effObj->IsSwitchedOn()) return false;
        FreeShown(*this, shown.effObj);
        return true;
    });
}

// Builds the hidden effects anew from the current buffs; effects that were added by other callers
// do not return. IsHide must be off by now, or AddShowEffect refuses them.
void SchoolBaseController::ShowAllEffect() {
    if (!damageCom) return;
    HideAllEffect();
    // The DontHide effects are still registered. Adding them again would raise a count of 1 to 2,
    // and the single removal at the buff's end would leave them showing.
    ShowBuffEffects(*this, /*includeDontHide=*/false);
}

// Starts from an empty table, so the DontHide effects must be added again too. The counts then
// match the buffs, and holders that are not buffs are forgotten.
void SchoolBaseController::RefreshAllEffect() {
    if (!damageCom) return;
    RemoveAllEffect();
    ShowBuffEffects(*this, /*includeDontHide=*/true);
}

void SchoolBaseController::FreeShownEffects() {
    // The table is emptied before the first effect is freed, so whatever FreeShown sets off cannot
    // change the map under the loop.
    for (const auto& [name, shown] : std::exchange(DicEffects, {})) FreeShown(*this, shown.effObj);
}

void SchoolBaseController::RemoveAllEffect() {
    FreeShownEffects();
    // The member is cleared first, so code that runs during _Destroy finds no bullet here.
    if (const auto taunt = std::exchange(auntBullet, nullptr)) taunt->_Destroy();
}

// Frees the effects that follow a part below `equipment`, however many holders they have. Those
// that follow the equipment's own root stay, and so do those without a tracked object. `equipment`
// must not be null.
void SchoolBaseController::RemoveEquipEff(const ObjectRef& equipment) {
    DicEffects.EraseIf([&](const auto& entry) {
        const ObjectRef& effect = entry.second.effObj;
        const ObjectRef followed = effect ? TrackTransform::GetParticleTrack(effect) : nullptr;
        if (!followed || followed == equipment || !equipment->IsOrIsAbove(followed)) return false;
        FreeShown(*this, effect);
        return true;
    });
}

// Falls back to the unit's own object, so callers may use the result without a check as long as
// the unit has one.
ObjectRef SchoolBaseController::GetEffParentSoceket(std::string_view socket) const {
    const ObjectRef bone = socket.empty() ? nullptr : FindBone(*this, socket);
    return bone ? bone : Object();
}

// Plays an effect that ends by itself. It is not entered in DicEffects, so hiding, removing and
// counting do not reach it.
void SchoolBaseController::ShowShortEff(const std::string& name, std::optional<Vec3> position, float scale,
                                        const std::string& socket, float posOffset, std::optional<Rotation> rotate,
                                        float duration, const ObjectRef& lookAtTarget) {
    if (name.empty()) return;

    // A socket takes precedence over a given position. With neither, the effect starts at the
    // mover's centre, or at the unit's origin if there is no mover.
    if (!socket.empty()) position = GetEffParentSoceket(socket)->Position();
    if (!position) position = Object()->Position() + (characterController() ? mover->Center() : Vec3());
    position->y += CollideHeigh * posOffset;

    const ObjectRef effect = EffectPool::Spawn(name, *position, rotate.value_or(Object()->Rotation()));
    if (!effect) return;
    Scale(effect, scale != 0 ? scale : EffectScale);
    // Looking at the target comes last and so replaces the rotation given at the spawn.
    if (lookAtTarget) effect->LookAt(lookAtTarget->Position());
    EffectPool::Free(effect, duration);
}

// The pause is kept per effect name, so calls with different sockets share it. More than
// `interval` seconds must have passed; exactly `interval` is still too early.
void SchoolBaseController::ShowIntervalEff(const std::string& name, float effPos, const std::string& socket,
                                           float interval, float duration) {
    const float* lastShown = DicIntervalEffects.Find(name);
    if (name.empty() || (lastShown && Time::Now() - *lastShown <= interval)) return;

    const ObjectRef effect = EffectPool::Spawn(name, Object()->Position(), Object()->Rotation());
    if (!effect) return;
    // Noted after the spawn has worked, so a failed attempt does not start the pause.
    DicIntervalEffects[name] = Time::Now();
    TrackTransform::SetParticleTrack(effect, GetEffParentSoceket(socket), {0, CollideHeigh * effPos, 0});
    FitToUnit(effect, name, EffectScale);
    EffectPool::Free(effect, duration);
}

void SchoolBaseController::ShowUIEff(const std::string& name, std::optional<Vec3> position, float duration) {
    if (name.empty()) return;

    const ObjectRef effect = EffectPool::Spawn(name, position.value_or(Vec3()), Rotation::Identity);
    if (!effect) return;
    Utils::setLayer(effect, Game::Layers::UI);
    EffectPool::Free(effect, duration);
}

// Plans one timer per prop. The lists of the row belong together by index, and a shorter one is
// filled up with a default, for the socket the unit itself.
void SchoolBaseController::AllSkillLoadProps(int skillId) {
    const auto row = FeatureManage::GetFightSkillExpressionById(skillId, /*hint=*/false);
    if (!row) return;

    for (std::size_t i = 0; i < row->SkillProp.size(); ++i) {
        const auto show = [this, row, i] {
            ShowSkillProp(row->SkillProp[i], EntryOr(row->SkillPropSocket, i, "self"), row->PropTrack,
                          EntryOr(row->SkillDestroyTime, i));
        };
        Timer::Add(EntryOr(row->SkillSpawnTime, i), {this, show});
    }
}

void SchoolBaseController::ShowSkillProp(const std::string& name, const std::string& socket, bool follows,
                                         float duration) {
    // Unlike GetEffParentSoceket, a missing bone has no fallback here: the prop is left out rather
    // than shown at the unit's feet.
    const ObjectRef anchor = socket == "self" ? Object() : FindBone(*this, socket);
    const ObjectRef prop = anchor ? EffectPool::Spawn(name, anchor->Position(), anchor->Rotation()) : nullptr;
    if (!prop) return;

    if (follows) {
        prop->SetParent(anchor);
        TrackTransform::SetParticleTrack(prop, anchor);
    }
    EffectPool::Free(prop, duration);
}

void SchoolBaseController::AddHeadImage(const std::string& image) {
    if (image.empty()) return;
    szHeadImage = image;
    bDelHeadImage = false;
}

void SchoolBaseController::RemoveHeadImage(const std::string& image) {
    // Only marks the image for deletion. The comparison keeps the late removal of an earlier image
    // from taking away the one that has replaced it.
    if (szHeadImage == image) bDelHeadImage = true;
}

void SchoolBaseController::SetTargetEffectShow(bool show) {
    if (Online::FightConfig::IsServer()) return;

    const bool isShown = show && !isHideAim;
    // Created at the first showing and then switched on and off. A unit that gets no marker is
    // asked again at each showing, as null is not remembered as an answer.
    if (isShown && !objTargetEffect) objTargetEffect = CreateTargetMarker(*this);
    if (objTargetEffect) objTargetEffect->SetActive(isShown);
}

// The marker came from AssetCache and goes back there, not to EffectPool. The cleared member lets
// the next showing create a new one.
void SchoolBaseController::ClearTargetEffect() { AssetCache::Free(std::exchange(objTargetEffect, nullptr)); }

void SchoolBaseController::NotifyPlayRelevantAnimator(const std::string& args) {
    // Reads "a;b" as two arguments; further parts are ignored, and missing ones get the default of
    // EntryOr.
    const std::vector<std::string> parts = Text::Split(args, ";");
    RelevantAnimatorMgr::Ins().Active(EntryOr(parts, 0), EntryOr(parts, 1));
}
