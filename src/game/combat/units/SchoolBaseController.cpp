/*
 * Carries a battle unit through its life, from the scene callbacks to its reuse from a pool. The
 * state that everything turns on is `damageCom`, the current combat component. Monsters and
 * vehicles get a fresh one that enters DamageCompentList before it is initialised, whereas girls'
 * components are stored by squad index in `damageComs`, and ChangeGirl puts one of them on the
 * list. Disabling, destroying, resetting or switching takes the current component off the list
 * again. Reset also restores the collider shape that Created recorded.
 */
#include "game/combat/units/SchoolBaseController.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/config/records/Units.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/online/ServerDebug.h"
#include "game/online/units/DamageOnline.h"
#include "game/online/units/DamageStatus.h"

using namespace Engine;
using namespace Game;

// Names the members that scripts can reach. CastSkill has two overloads, so it is picked by its
// full signature; the defaults cover the last four parameters, and a script may pass just the
// skill and its level.
template <class Reader>
void SchoolBaseController::DescribeMembers(Reader& d) {
    using Unit = SchoolBaseController;
    MEMBERS(Unit, TemplateId, CanAutoAim, IsCanHitPointToZero, isBeRepeled, IsHide, isHideAim,
            isDestroyDamageComInDisable, AddHp, AddHPByPer, SetCurrHitPoint, Resurrection, AddSkillState,
            RemoveStateSkillEffect, HasStateSkill, GetSkillCD, ClearCD, HideAllEffect, ShowAllEffect, CameraShake,
            NotifyPlayRelevantAnimator, SetOnlineStatus, GetOnlineStatus, SetConveyorSpeed, GetHealthPercent, TestSkill,
            DoVoodoo, ContainShowEffect, ShowUIEff)
    MEMBERS(Unit, GetMaxHp, GetCurrHp, AliveGirl, GetDamageFieldInfo, GetSpstUiInfo, GetUIEnchantLst, GetUIAutoSkillLst)
    d.Member(
        "CastSkill",
        Overload<void(int, int, const UnitRef&, std::optional<Vec3>, bool, std::optional<Rotation>)>(&Unit::CastSkill),
        Defaults(nullptr, nullptr, true, nullptr));
    d.Property("CharacterCamp", &Unit::CharacterCamp, &Unit::SetCharacterCamp);
    // From here on the properties have a getter and no setter. Hit points, for example, are
    // changed through SetCurrHitPoint or AddHp instead.
    d.Property("Index", &Unit::Index);
    d.Property("IsAlive", &Unit::IsAlive);
    d.Property("IsDead", &Unit::IsDead);
    d.Property("CurrHitPoint", &Unit::CurrHitPoint);
    d.Property("MaxHitPoint", &Unit::MaxHitPoint);
    d.Property("MoveSpeed", &Unit::MoveSpeed);
    d.Property("NoEvade", &Unit::NoEvade);
    d.Property("EvadeRecoverRate", &Unit::EvadeRecoverRate);
}

REGISTER(SchoolBaseController, SchoolPoisonController)

namespace {
// Effects are made for a unit with a radius of 0.3 m.
constexpr float EffectScalePerRadius = 3.3333f;

std::shared_ptr<DamageCompent> NewDamageCom() {
    auto com = std::make_shared<DamageCompent>();
    com->IsShowLog = DamageConfig::Instance && DamageConfig::Instance->IsShowLog;
    return com;
}

// A negative model scale leaves the size of effects to the collider.
float EffectScaleOf(const MonsterTemplateInfo& monster, float collideRadius) {
    // A radius of 0.6 m gives 0.6 * 3.3333, about 2, so effects are shown at twice their made
    // size.
    if (monster.ModelScale < 0) return collideRadius * EffectScalePerRadius;
    // A scale of 0 counts as not set and gives 1.
    return monster.ModelScale > 0 ? monster.ModelScale : 1;
}

// Counts list entries whose controller is a SchoolAIController, so girls and other kinds of units
// don't matter.
bool IsOneMonsterLeft() {
    const auto isMonster = [](const auto& com) { return bool(com->Controller.template As<SchoolAIController>()); };
    return std::ranges::count_if(DamageCompentList::Instance().ComList, isMonster) == 1;
}
} // namespace

void SchoolBaseController::Created() {
    navObstacle = Object()->Get<NavigationObstacle>();
    navAgent = Object()->Get<NavigationAgent>();
    // Recorded before a life can change the collider, since Reset puts these values back. The
    // radius stays 0 on an object without a mover, which Reset takes as nothing to restore.
    if (characterController()) authoredCollider = {mover->Center(), mover->Radius(), mover->Height()};
    SetCollideRadius();
    Online::ServerDebug::NpcDebug(*this);
}

void SchoolBaseController::Frame() {
    UpdateConveyor();

    if (damageCom && damageCom->damageOnline) damageCom->damageOnline->OnUpdate();
    // IsDestructible is also true without a combat component, so this test must come before
    // `damageCom` is dereferenced.
    if (Online::FightConfig::IsOnlineClient() && !IsDestructible() && damageCom->damageStatus)
        damageCom->damageStatus->DamageMosPosAndAnim().SlerpMove();

    if (BeRepeledTime >= 0) UpdatePushBack();
}

void SchoolBaseController::OnFixedUpdate() {
    // The local copy keeps the component alive until its step returns, even if that step makes the
    // unit drop it.
    if (const auto com = damageCom) com->OnFixedUpdate();
    TryCastMulSKill();
    // Effects that lost their last holder since the previous step are freed here, not at the
    // moment of removal.
    if (hasUnheldEffects) ReleaseUnheldEffects();
    if (std::exchange(bDelHeadImage, false)) szHeadImage.clear();
}

void SchoolBaseController::Disabled() {
    if (!damageCom || !isDestroyDamageComInDisable) return;

    // Must run before DropDamageCom: the unit's own component still has to be on the list to be
    // counted.
    if (GameMode::IsTestCameraAnim && IsOneMonsterLeft()) isTheLastMos = true;
    DropDamageCom();
}

void SchoolBaseController::Destroyed() { DropDamageCom(); }

void SchoolBaseController::Reset() {
    // The order matters: the component leaves the list first, then the body is cleared, then the
    // controller's own state.
    InitComplete = false;
    if (const auto com = damageCom) DamageCompentList::Instance().Remove(com); // while it still has its models
    if (baseCharacter()) body->Clear();
    Clear();

    if (!characterController() || authoredCollider.radius <= 0) return;
    mover->SetCenter(authoredCollider.center);
    mover->SetRadius(authoredCollider.radius);
    mover->SetHeight(authoredCollider.height);
    // CollideRadius and CollideHeigh are copies of the mover's values, so they have to be read
    // again after the restore.
    SetCollideRadius();
}

void SchoolBaseController::Clear() {
    FreeShownEffects();
    DicIntervalEffects.clear();
    szHeadImage.clear();

    LstFindCtrs.clear();
    DicSkillCDs.clear();
    DicSkillUseCount.clear();
    DispelSkills.clear();
    MulSKillLst.clear();

    DicSpawnBulletPoint.clear();

    // Frame pushes the unit while BeRepeledTime is 0 or more, so a leftover push would otherwise
    // carry on into the next life.
    CancelBeRepeated();
    BeRepeledSpeed = {};
    m_ConveyorSpeed = {};

    IsEliteSummon = false;
    SummonSkillId = 0;
    SummonFrom = nullptr;

    serverDamageIndex = 0;
    // Lets go of the girls in reserve; the current component lives on through `damageCom` until
    // the next line takes it off the list.
    damageComs.clear();
    DropDamageCom();
}

// The component stays current while it leaves the list, since that undoes what it has put on the unit.
void SchoolBaseController::DropDamageCom() {
    if (const auto com = damageCom) DamageCompentList::Instance().Remove(com);
    damageCom = nullptr;
}

// `serverDamageIndex` must be set before this runs, because it decides whether the component is
// listed under the server's index or gets added locally. Clear sets it back to 0.
void SchoolBaseController::DamageCompentInit() {
    DropDamageCom();

    damageCom = NewDamageCom();
    if (serverDamageIndex != 0)
        DamageCompentList::Instance().AddByServer(damageCom, serverDamageIndex);
    else
        DamageCompentList::Instance().Add(damageCom);
    EffectScale = 1;
}

void SchoolBaseController::InitMonster(int templateId, int level) {
    TemplateId = templateId;
    DamageCompentInit();
    damageCom->InitMonster(this, templateId, level);

    // Without a template the unit keeps its combat component and the EffectScale of 1 from
    // DamageCompentInit, and the fields below stay as they were.
    baseInfo = NpcDataMgr::Loaded().GetMonsterTemplateInfo(templateId);
    if (!baseInfo) return;
    UiderType = baseInfo->UiderType;
    IsShowBlood = baseInfo->BloodLayers.size() == 2; // the first and the last layer
    EffectScale = EffectScaleOf(*baseInfo, CollideRadius);
    // Only 0 falls back to EffectScale. A negative value passes through, since -1 has a meaning of
    // its own for buff effects.
    StateEffectScale = baseInfo->StateEffectScale != 0 ? baseInfo->StateEffectScale : EffectScale;
}

void SchoolBaseController::InitMonsterSkill() {
    if (const auto com = damageCom) com->InitMonsterSkill();
}

void SchoolBaseController::InitVehicle(int templateId, int level) {
    TemplateId = templateId;
    DamageCompentInit();
    damageCom->InitVehicle(this, templateId, level);
}

void SchoolBaseController::InitGirl(int index, int templateId, int level,
                                    const std::shared_ptr<PlayerFightingData>& fightData,
                                    const std::shared_ptr<TeamFighting>& team) {
    // Null if this controller is not a SchoolPlayerController.
    PlayerController = dynamic_cast<SchoolPlayerController*>(this);
    damageCom = NewDamageCom();
    damageCom->team = team;
    damageComs[index] = damageCom;

    // Only the girl at index 0 may show effects for buffs gained during initialisation; those at
    // higher indices start in reserve. The flag is lowered again right after.
    hideAllEffect = index > 0;
    damageCom->InitGirl(this, templateId, level, fightData.get());
    hideAllEffect = false;
}

// Sub-skills and shadow of the outgoing girl go first, while her component is still current.
// Dropping it only takes it off the list: `damageComs` still holds it, so she returns later with
// the same component.
void SchoolBaseController::ChangeGirl(int index) {
    if (damageCom) {
        damageCom->AutoRemoveSubSKillOnChangeWeapon();
        FastShadowManager::DeleteShadowSimple(*this);
        DropDamageCom();
    }

    damageCom = damageComs.Get(index);
    if (!damageCom) return;
    TemplateId = damageCom->TemplateID;
    DamageCompentList::Instance().Add(damageCom);
    FastShadowManager::AddShadowSimple(*this);
    EffectScale = 1;

    if (!TeamFighting::IsOpen && UIFightInterface::Current)
        UIFightInterface::Current->SetHpInfo(CurrHitPoint(), MaxHitPoint());
}

void SchoolBaseController::RefreshAuraTime(int index) {
    // Unlike ChangeGirl, an unknown index leaves the current girl in place.
    if (!damageComs.contains(index)) return;
    damageCom = damageComs.at(index);
    damageCom->RefreshAura();
}

// The raw pointer doesn't keep the component alive, so callers must not store it.
DamageCompent* SchoolBaseController::GetDamageCom(const UnitRef& controller) {
    return controller ? controller->damageCom.get() : nullptr;
}

std::uint16_t SchoolBaseController::Index() const { return damageCom ? damageCom->Index : 0; }

// Looked up on first use and then cached; a failed lookup is tried again on the next call. Code
// that has called this may use `body` directly, and the same goes for `mover` below.
const Ref<SchoolCharacterBase>& SchoolBaseController::baseCharacter() const {
    if (!body) body = Object()->Get<SchoolCharacterBase>();
    return body;
}

const Ref<CharacterMover>& SchoolBaseController::characterController() const {
    if (!mover) mover = Object()->Get<CharacterMover>();
    return mover;
}

void SchoolBaseController::SetCollideRadius() {
    if (characterController()) {
        CollideRadius = mover->Radius();
        CollideHeigh = mover->Height();
    } else if (const auto collider = Object()->Get<Collider>()) {
        const Vec3 halfSize = collider->Bounds().size * 0.5f;
        // The narrower side counts: bounds of 2 by 1 m on the ground give a radius of 0.5 m. With
        // neither mover nor collider, both fields keep their values.
        CollideRadius = std::min(halfSize.x, halfSize.z);
        CollideHeigh = halfSize.y;
    }
}

void SchoolBaseController::SetOnlineStatus(OnlineStatus eOnline, bool isEnable) {
    const int flags = static_cast<int>(eOnline);
    // Other flags are untouched: enabling IsPlayer (8) on a status of 1 gives 9, and disabling
    // IsOnline (1) then leaves 8.
    onlineStatus = isEnable ? onlineStatus | flags : onlineStatus & ~flags;

    // The death of an online unit comes from the server.
    if (isEnable && (flags & static_cast<int>(OnlineStatus::IsOnline))) IsCanHitPointToZero = false;
}

bool SchoolBaseController::GetOnlineStatus(OnlineStatus eOnline) const {
    const int flags = static_cast<int>(eOnline);
    // Comparing with `flags` rather than 0 demands every flag asked for: a status of 9 satisfies 8
    // or 9, but not 24.
    return (onlineStatus & flags) == flags;
}
