#include "combat/girls/SchoolPlayerCharacter.h"
#include "combat/girls/SchoolPlayerController.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"

REGISTER(SchoolPlayerController)

auto SchoolPlayerController::Created() -> void { NOT_BUILT("Created"); }

auto SchoolPlayerController::Enabled() -> void { NOT_BUILT("Enabled"); }

auto SchoolPlayerController::Frame() -> void { NOT_BUILT("Frame"); }

auto SchoolPlayerController::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto SchoolPlayerController::Disabled() -> void { NOT_BUILT("Disabled"); }

auto SchoolPlayerController::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto SchoolPlayerController::InitMemberData(const Engine::Ref<Game::TeamMember>&,
                                            const std::shared_ptr<Game::PlayerFightingData>&) -> void {
    NOT_BUILT("InitMemberData");
}

auto SchoolPlayerController::DoInitGirlSkill(const std::shared_ptr<Game::TeamFighting>&,
                                             const std::shared_ptr<Game::PlayerFightingData>&) -> void {
    NOT_BUILT("DoInitGirlSkill");
}

auto SchoolPlayerController::ResetState() -> void { NOT_BUILT("ResetState"); }

auto SchoolPlayerController::CanControllerPlayer(bool, bool, bool) const -> bool {
    NOT_BUILT("CanControllerPlayer");
    return {};
}

auto SchoolPlayerController::IsCanMove() const -> bool {
    NOT_BUILT("IsCanMove");
    return {};
}

auto SchoolPlayerController::IsCanRotate() const -> bool {
    NOT_BUILT("IsCanRotate");
    return {};
}

auto SchoolPlayerController::IsCanEvade() const -> bool {
    NOT_BUILT("IsCanEvade");
    return {};
}

auto SchoolPlayerController::Team() const -> std::shared_ptr<Game::TeamFighting> {
    NOT_BUILT("Team");
    return {};
}

auto SchoolPlayerController::RoomPlayer() const -> std::shared_ptr<Online::RoomPlayer> {
    NOT_BUILT("RoomPlayer");
    return {};
}

auto SchoolPlayerController::InLocalTeam() const -> bool {
    NOT_BUILT("InLocalTeam");
    return {};
}

auto SchoolPlayerController::animator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("animator");
    return {};
}

auto SchoolPlayerController::hairAinmator() const -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("hairAinmator");
    return {};
}

auto SchoolPlayerController::GetRuneAttrDic() const -> std::map<std::basic_string<char>, float> {
    NOT_BUILT("GetRuneAttrDic");
    return {};
}

auto SchoolPlayerController::MoveSpeed() const -> float {
    NOT_BUILT("MoveSpeed");
    return {};
}

auto SchoolPlayerController::SetMoveDirection(Engine::Vec3) -> void { NOT_BUILT("SetMoveDirection"); }

auto SchoolPlayerController::MoveTo(Engine::Vec3) -> void { NOT_BUILT("MoveTo"); }

auto SchoolPlayerController::SetRotation(Engine::Rotation) -> void { NOT_BUILT("SetRotation"); }

auto SchoolPlayerController::BeginJump(Engine::Vec3, float, float) -> void { NOT_BUILT("BeginJump"); }

auto SchoolPlayerController::SetAnimatorSpeed(float) -> void { NOT_BUILT("SetAnimatorSpeed"); }

auto SchoolPlayerController::IsSpeedAnimator() const -> bool {
    NOT_BUILT("IsSpeedAnimator");
    return {};
}

auto SchoolPlayerController::NavMeshOb(bool) -> void { NOT_BUILT("NavMeshOb"); }

auto SchoolPlayerController::CheckFallOffSetting() -> void { NOT_BUILT("CheckFallOffSetting"); }

auto SchoolPlayerController::MoveSkill(const std::shared_ptr<Game::MoveBaseInfo>&,
                                       const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("MoveSkill");
}

auto SchoolPlayerController::EndMoveController() -> void { NOT_BUILT("EndMoveController"); }

auto SchoolPlayerController::EvadeHandler() -> bool {
    NOT_BUILT("EvadeHandler");
    return {};
}

auto SchoolPlayerController::GetIsInEvadeState() const -> bool {
    NOT_BUILT("GetIsInEvadeState");
    return {};
}

auto SchoolPlayerController::GetIsInEvade() -> bool {
    NOT_BUILT("GetIsInEvade");
    return {};
}

auto SchoolPlayerController::SetAutoAttackRadius(float) -> void { NOT_BUILT("SetAutoAttackRadius"); }

auto SchoolPlayerController::UpdateAttackRadius(const std::shared_ptr<Game::PlayerFightingData>&) -> void {
    NOT_BUILT("UpdateAttackRadius");
}

auto SchoolPlayerController::AutoFindTarget(Engine::Vec3, float, float, bool, bool)
    -> Engine::Ref<SchoolBaseController> {
    NOT_BUILT("AutoFindTarget");
    return {};
}

auto SchoolPlayerController::AutoFindTarget(const std::vector<Engine::Ref<SchoolBaseController>>&, Engine::Vec3, float,
                                            bool) -> Engine::Ref<SchoolBaseController> {
    NOT_BUILT("AutoFindTarget");
    return {};
}

auto SchoolPlayerController::SetTargets(const Engine::Ref<SchoolBaseController>&,
                                        const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("SetTargets");
}

auto SchoolPlayerController::CanSee(const Engine::Ref<SchoolPlayerController>&) const -> bool {
    NOT_BUILT("CanSee");
    return {};
}

auto SchoolPlayerController::SetAttackStart(Engine::Vec3) -> void { NOT_BUILT("SetAttackStart"); }

auto SchoolPlayerController::SetAttackEnd(Engine::Vec3) -> void { NOT_BUILT("SetAttackEnd"); }

auto SchoolPlayerController::StopFiring() -> void { NOT_BUILT("StopFiring"); }

auto SchoolPlayerController::ChangeBullet() -> void { NOT_BUILT("ChangeBullet"); }

auto SchoolPlayerController::SetHaveBullet(bool) -> void { NOT_BUILT("SetHaveBullet"); }

auto SchoolPlayerController::GetWeaponStorageTime() const -> float {
    NOT_BUILT("GetWeaponStorageTime");
    return {};
}

auto SchoolPlayerController::OnChangeAtkSpeed() -> void { NOT_BUILT("OnChangeAtkSpeed"); }

auto SchoolPlayerController::GetAnimationLength(Engine::StateInfo) const -> float {
    NOT_BUILT("GetAnimationLength");
    return {};
}

auto SchoolPlayerController::CurrentWeapon() const -> Engine::Ref<SchoolWeaponBase> {
    NOT_BUILT("CurrentWeapon");
    return {};
}

auto SchoolPlayerController::CurrWeapon() const -> std::shared_ptr<Game::WeaponItem> {
    NOT_BUILT("CurrWeapon");
    return {};
}

auto SchoolPlayerController::CurrWeaponPowerStr() const -> std::basic_string<char> {
    NOT_BUILT("CurrWeaponPowerStr");
    return {};
}

auto SchoolPlayerController::GetCurrentAmmo() const -> int {
    NOT_BUILT("GetCurrentAmmo");
    return {};
}

auto SchoolPlayerController::GetMaxAmmo() const -> int {
    NOT_BUILT("GetMaxAmmo");
    return {};
}

auto SchoolPlayerController::SetAmmoRate(int) -> void { NOT_BUILT("SetAmmoRate"); }

auto SchoolPlayerController::AddAmmo(float) -> void { NOT_BUILT("AddAmmo"); }

auto SchoolPlayerController::AddCurrWeaponAmmo(int, float) -> void { NOT_BUILT("AddCurrWeaponAmmo"); }

auto SchoolPlayerController::SealWeaponSkill(int) -> void { NOT_BUILT("SealWeaponSkill"); }

auto SchoolPlayerController::UnsealWeaponSkill() -> void { NOT_BUILT("UnsealWeaponSkill"); }

auto SchoolPlayerController::AddSkillEnergy(int, float) -> void { NOT_BUILT("AddSkillEnergy"); }

auto SchoolPlayerController::CastSpecialSkillErrMsg() const -> std::basic_string<char> {
    NOT_BUILT("CastSpecialSkillErrMsg");
    return {};
}

auto SchoolPlayerController::GetCurrentWeaponGDPL() const -> std::vector<unsigned int> {
    NOT_BUILT("GetCurrentWeaponGDPL");
    return {};
}

auto SchoolPlayerController::CheckRepeatChangeWeapon(int, int, int, int, int) const -> bool {
    NOT_BUILT("CheckRepeatChangeWeapon");
    return {};
}

auto SchoolPlayerController::ChangeHasWeapon(int, int, int, int, int) const -> bool {
    NOT_BUILT("ChangeHasWeapon");
    return {};
}

auto SchoolPlayerController::CheckTeamAtt(CastLimit_TeamCheckType, const std::vector<int>&) const -> bool {
    NOT_BUILT("CheckTeamAtt");
    return {};
}

auto SchoolPlayerController::CallFriend(int, const std::shared_ptr<Game::PlayerFightingData>&) -> void {
    NOT_BUILT("CallFriend");
}

auto SchoolPlayerController::CheckTacticsSkill(const std::shared_ptr<SkillAimCfg>&) -> bool {
    NOT_BUILT("CheckTacticsSkill");
    return {};
}

auto SchoolPlayerController::RealCastSkill(int, int, Engine::Vec2, float, const std::shared_ptr<SkillAimCfg>&,
                                           Engine::Vec2, int, bool, bool) -> bool {
    NOT_BUILT("RealCastSkill");
    return {};
}

auto SchoolPlayerController::StartTacticsSkill(int, int, Engine::Vec2, float, const std::shared_ptr<SkillAimCfg>&,
                                               Engine::Vec2, int) -> bool {
    NOT_BUILT("StartTacticsSkill");
    return {};
}

auto SchoolPlayerController::OpenCutIn(const std::shared_ptr<Game::GirlSkillExpression>&) -> void {
    NOT_BUILT("OpenCutIn");
}

auto SchoolPlayerController::OpenCutIn(const std::shared_ptr<Game::CharacterCard>&,
                                       const std::shared_ptr<Game::CharacterCard>&) -> void {
    NOT_BUILT("OpenCutIn");
}

auto SchoolPlayerController::EnterCD(bool, int, int, bool, bool) -> void { NOT_BUILT("EnterCD"); }

auto SchoolPlayerController::OnNotifyUseSkillRet(bool, int, int) -> void { NOT_BUILT("OnNotifyUseSkillRet"); }

auto SchoolPlayerController::TeamUpdateSkillCD() -> void { NOT_BUILT("TeamUpdateSkillCD"); }

auto SchoolPlayerController::ReduceSkillCD(float) -> void { NOT_BUILT("ReduceSkillCD"); }

auto SchoolPlayerController::OnAddHP(int, int, int) -> void { NOT_BUILT("OnAddHP"); }

auto SchoolPlayerController::OnTakeDamage(OnTakeDamageInfo&) -> void { NOT_BUILT("OnTakeDamage"); }

auto SchoolPlayerController::NotifyDeath(const OnTakeDamageInfo&) -> void { NOT_BUILT("NotifyDeath"); }

auto SchoolPlayerController::OnPlayerHurt() -> void { NOT_BUILT("OnPlayerHurt"); }

auto SchoolPlayerController::OnPlayerHurtFly() -> void { NOT_BUILT("OnPlayerHurtFly"); }

auto SchoolPlayerController::PlayHitEffect() -> void { NOT_BUILT("PlayHitEffect"); }

auto SchoolPlayerController::DealDie() -> void { NOT_BUILT("DealDie"); }

auto SchoolPlayerController::ShowTombstone() -> Engine::Routine {
    NOT_BUILT("ShowTombstone");
    co_return;
}

auto SchoolPlayerController::PlayOnlineEffect(const std::string&, float, bool) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("PlayOnlineEffect");
    return {};
}

auto SchoolPlayerController::Revive(bool) -> void { NOT_BUILT("Revive"); }

auto SchoolPlayerController::AfterRevive() -> void { NOT_BUILT("AfterRevive"); }

auto SchoolPlayerController::ReviveEnd() -> void { NOT_BUILT("ReviveEnd"); }

auto SchoolPlayerController::ReviveHp() -> float {
    NOT_BUILT("ReviveHp");
    return {};
}

auto SchoolPlayerController::Frozen() -> bool {
    NOT_BUILT("Frozen");
    return {};
}

auto SchoolPlayerController::Paralysis() -> bool {
    NOT_BUILT("Paralysis");
    return {};
}

auto SchoolPlayerController::Stun() -> bool {
    NOT_BUILT("Stun");
    return {};
}

auto SchoolPlayerController::Chaos() -> bool {
    NOT_BUILT("Chaos");
    return {};
}

auto SchoolPlayerController::RemoveFrozen() -> void { NOT_BUILT("RemoveFrozen"); }

auto SchoolPlayerController::RemoveParalysis() -> void { NOT_BUILT("RemoveParalysis"); }

auto SchoolPlayerController::RemoveStun() -> void { NOT_BUILT("RemoveStun"); }

auto SchoolPlayerController::RemoveChaos() -> void { NOT_BUILT("RemoveChaos"); }

auto SchoolPlayerController::RemoveControlStates() -> void { NOT_BUILT("RemoveControlStates"); }

auto SchoolPlayerController::isHardControl() const -> bool {
    NOT_BUILT("isHardControl");
    return {};
}

auto SchoolPlayerController::GirlTransformers(int, float) -> void { NOT_BUILT("GirlTransformers"); }

auto SchoolPlayerController::GirlTransformersOver() -> void { NOT_BUILT("GirlTransformersOver"); }

auto SchoolPlayerController::OnMerge(bool) -> void { NOT_BUILT("OnMerge"); }

auto SchoolPlayerController::OpenTransparency() -> void { NOT_BUILT("OpenTransparency"); }

auto SchoolPlayerController::RecoveryNormalState() -> Engine::Routine {
    NOT_BUILT("RecoveryNormalState");
    co_return;
}

auto SchoolPlayerController::OnlineRecoveryNormalState() -> void { NOT_BUILT("OnlineRecoveryNormalState"); }

auto SchoolPlayerController::ResetMoveSkillState() -> void { NOT_BUILT("ResetMoveSkillState"); }

auto SchoolPlayerController::GetOnVehicle(const Engine::Ref<VehicleBase>&) -> bool {
    NOT_BUILT("GetOnVehicle");
    return {};
}

auto SchoolPlayerController::GetOffVehicle() -> bool {
    NOT_BUILT("GetOffVehicle");
    return {};
}

auto SchoolPlayerController::NotifyPlayQTEStart() -> bool {
    NOT_BUILT("NotifyPlayQTEStart");
    return {};
}

auto SchoolPlayerController::NotifyPlayQTEEnd() -> void { NOT_BUILT("NotifyPlayQTEEnd"); }

auto SchoolPlayerController::NotifyAnimtorCastTacticsSkill(const std::string&) -> void {
    NOT_BUILT("NotifyAnimtorCastTacticsSkill");
}

auto SchoolPlayerController::NotifyLockMove(const std::string&) -> void { NOT_BUILT("NotifyLockMove"); }

auto SchoolPlayerController::NotifyFollowTarget(const std::string&) -> void { NOT_BUILT("NotifyFollowTarget"); }

auto SchoolPlayerController::NotifyAnimtorHitSelf(bool) -> void { NOT_BUILT("NotifyAnimtorHitSelf"); }

auto SchoolPlayerController::AnimatorEventCastSpecialSkill() -> void { NOT_BUILT("AnimatorEventCastSpecialSkill"); }

auto SchoolPlayerController::AnimEventSetRTPC(const std::string&) -> void { NOT_BUILT("AnimEventSetRTPC"); }

auto SchoolPlayerController::PlayAudioFormPlayer(int, const Engine::Ref<Engine::SceneObject>&) -> unsigned long {
    NOT_BUILT("PlayAudioFormPlayer");
    return {};
}

auto SchoolPlayerController::GameEndPlayAudio(Game::emGameEndType) -> void { NOT_BUILT("GameEndPlayAudio"); }

auto SchoolPlayerController::PlayWinnerOrLoserAnimation(bool) -> void { NOT_BUILT("PlayWinnerOrLoserAnimation"); }

auto SchoolPlayerController::NotifyGameEnd(const std::vector<Engine::Value>&) -> void { NOT_BUILT("NotifyGameEnd"); }

auto SchoolPlayerController::InitChickenData() -> void { NOT_BUILT("InitChickenData"); }

auto SchoolPlayerController::ChickenOnDestroy() -> void { NOT_BUILT("ChickenOnDestroy"); }

auto SchoolPlayerController::ServerWeaponShot(int) -> bool {
    NOT_BUILT("ServerWeaponShot");
    return {};
}

auto SchoolPlayerController::RecordAddTotalDamage(int) -> void { NOT_BUILT("RecordAddTotalDamage"); }

auto SchoolPlayerController::KilledPlayer(const Engine::Ref<SchoolPlayerController>&) -> void {
    NOT_BUILT("KilledPlayer");
}

auto SchoolPlayerController::OnDieadByPoison(const Engine::Ref<SchoolPoisonController>&) -> void {
    NOT_BUILT("OnDieadByPoison");
}

auto SchoolPlayerController::RunDeferredActions() -> void { NOT_BUILT("RunDeferredActions"); }

auto SchoolPlayerController::IsDashing() const -> bool {
    NOT_BUILT("IsDashing");
    return {};
}

auto SchoolPlayerController::EndEvadeAndDash() -> void { NOT_BUILT("EndEvadeAndDash"); }

auto SchoolPlayerController::UpdateMove() -> void { NOT_BUILT("UpdateMove"); }

auto SchoolPlayerController::UpdateRotation() -> void { NOT_BUILT("UpdateRotation"); }

auto SchoolPlayerController::UpdateAnimation() -> void { NOT_BUILT("UpdateAnimation"); }

auto SchoolPlayerController::UpdateJump() -> void { NOT_BUILT("UpdateJump"); }

auto SchoolPlayerController::EndJump() -> void { NOT_BUILT("EndJump"); }

auto SchoolPlayerController::UpdateChaos() -> void { NOT_BUILT("UpdateChaos"); }

auto SchoolPlayerController::DealChaos() -> void { NOT_BUILT("DealChaos"); }

auto SchoolPlayerController::DoCheckFallOff() -> void { NOT_BUILT("DoCheckFallOff"); }

auto SchoolPlayerController::SetLayerWeight(bool) -> void { NOT_BUILT("SetLayerWeight"); }

auto SchoolPlayerController::Face(Engine::Rotation) -> void { NOT_BUILT("Face"); }

auto SchoolPlayerController::TargetEffect() -> void { NOT_BUILT("TargetEffect"); }

auto SchoolPlayerController::SearchTargets(Engine::Vec3, float, float, bool) -> void { NOT_BUILT("SearchTargets"); }

auto SchoolPlayerController::ConfigPrepareFire() -> Engine::Routine {
    NOT_BUILT("ConfigPrepareFire");
    co_return;
}

auto SchoolPlayerController::ConfigFireControllerStart() -> void { NOT_BUILT("ConfigFireControllerStart"); }

auto SchoolPlayerController::startAttackUpdateTarget() -> void { NOT_BUILT("startAttackUpdateTarget"); }

auto SchoolPlayerController::AimAtTargets() -> Engine::Vec3 {
    NOT_BUILT("AimAtTargets");
    return {};
}

auto SchoolPlayerController::TryChangeBetweenFireTime() -> void { NOT_BUILT("TryChangeBetweenFireTime"); }

auto SchoolPlayerController::SkillLoadProps(int, std::shared_ptr<SkillAimCfg>) -> Engine::Routine {
    NOT_BUILT("SkillLoadProps");
    co_return;
}

auto SchoolPlayerController::SetGoldenLight(bool) -> Engine::Routine {
    NOT_BUILT("SetGoldenLight");
    co_return;
}

auto SchoolPlayerController::BeginSkillAnimation(const SkillAimCfg&) -> void { NOT_BUILT("BeginSkillAnimation"); }

auto SchoolPlayerController::UpdateSkillCDs() -> void { NOT_BUILT("UpdateSkillCDs"); }

auto SchoolPlayerController::DealTakeDamage(const OnTakeDamageInfo&) -> void { NOT_BUILT("DealTakeDamage"); }

auto SchoolPlayerController::CheckDeathAnimation() -> void { NOT_BUILT("CheckDeathAnimation"); }

auto SchoolPlayerController::onPlayerDie() -> void { NOT_BUILT("onPlayerDie"); }

auto SchoolPlayerController::EndSkillState() -> void { NOT_BUILT("EndSkillState"); }

auto SchoolPlayerController::NotifyGetOffAnimatorEnd() -> void { NOT_BUILT("NotifyGetOffAnimatorEnd"); }

auto SchoolPlayerController::NotifyGetOffVehicleEnd() -> void { NOT_BUILT("NotifyGetOffVehicleEnd"); }

auto SchoolPlayerController::CallEndFriend() -> void { NOT_BUILT("CallEndFriend"); }
