/*
 * Takes a destructible from its intact model to its wreck. Both Died and NotifySuicide first ask
 * MayBreakHere, which turns battle-royale clients away and has the server report the spot; then
 * FeignDeath swaps the models and PlayBreaking runs the animation. On such a client the
 * controller's destroy makes the swap instead. Started only registers the controller, while the
 * base start of both halves waits for CustomStart.
 */
#include "game/fight/monsters/Destructibles.h"
#include "core/Logger.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/assets/AssetCache.h"
#include "game/combat/skills/Tags.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/status/RoomStatus.h"

using namespace Engine;
using Online::FightConfig;
REGISTER(SchoolDestructibleCharacter, SchoolDestructibleController)

constexpr float BreakingSeconds = 2; // after which the wreck lies still

static bool IsRoyaleClient() { return FightConfig::isEC() && !FightConfig::IsServer(); }

void SchoolDestructibleCharacter::StartAILogic() { BornTime = Time::Now(); }

// Goes straight to Died; the result, the attribute and the hit have no influence on how it breaks.
void SchoolDestructibleCharacter::PrepareDied(emAtcResult, emAttributeType, const OnTakeDamageInfo&,
                                              bool isDestoryImmediately) {
    Died(isDestoryImmediately);
}

// In a battle royale only the server breaks things, and tells its clients.
bool SchoolDestructibleCharacter::MayBreakHere() {
    if (IsRoyaleClient()) return false;
    if (FightConfig::isEC()) EcFeignDeath();
    return true;
}

void SchoolDestructibleCharacter::EcFeignDeath() {
    // The report carries only the position, which is also what Started registers the controller
    // under.
    if (const auto& room = Game::Fight::Ins->room; room && room->roomStatus)
        room->roomStatus->RoomDestructible().Update(Object()->Position());
}

void SchoolDestructibleCharacter::Died(bool isDestoryImmediately) {
    if (!MayBreakHere()) return;

    // Drops come first, because the base class may return the body to the pool.
    if (Controller()->IsDropItem) Game::DropOthers::OnMonsterDeath(*this);
    SchoolAICharacter::Died(isDestoryImmediately);
    if (!isInited) return; // that has returned it to the pool

    DisableCollision(isDeadDisableCollider);
    FeignDeath();
    // The method is given by name, so renaming it must change this string too.
    if (PlayBreaking()) CallLater("DisableAnimator", BreakingSeconds);
}

void SchoolDestructibleCharacter::NotifySuicide(bool, bool) {
    if (!MayBreakHere() || isHadDead) return;

    Controller()->AddHPByPer(-100);
    FeignDeath();
    PlayBreaking();
    if (delayDestroy > 0) CallLater("DestroySelf", delayDestroy);
}

// Returns false if the wreck has no animator.
bool SchoolDestructibleCharacter::PlayBreaking() {
    if (!animator()) return false;
    // An effect such as freezing can have left the speed at 0, which would hold the first frame.
    animator()->SetSpeed(1);
    animator()->Play(death);
    return true;
}

void SchoolDestructibleCharacter::FeignDeath() {
    EndFlash(); // the pool must not keep a flash
    // Emptying staticModel marks the thing as broken; destroy tests it before swapping the models.
    Game::AssetCache::Free(std::exchange(staticModel, nullptr));

    if (skeletalModel) {
        skeletalModel->SetActive(true);
        if (isDeadChangeTag) Object()->SetTag(std::string(Game::Tags::TAG_BULLETTHROUGH));
    }
    PlayDestructibleChangeSound();
}

void SchoolDestructibleCharacter::DisableCollision(bool bDisable) {
    SchoolAICharacter::DisableCollision(bDisable);
    // The obstacle follows the flag both ways, whereas the agent goes off even when bDisable is
    // false.
    if (navObstacle) navObstacle->SetEnabled(!bDisable);
    if (navAgent) navAgent->SetEnabled(false);
}

void SchoolDestructibleCharacter::DisableAnimator() {
    if (animator()) animator()->cullingMode = CullingMode::CullCompletely;
}

void SchoolDestructibleController::Started() {
    if (IsRoyaleClient()) {
        const auto body = Object()->Get<SchoolDestructibleCharacter>();
        if (!body)
            Game::Logger::Error("破坏物异常未完成加载：{0}", Object()->Name());
        else if (!body->staticModel && body->skeletalModel)
            body->skeletalModel->SetActive(false);
    }

    // A royale server makes both registrations, a royale client only this one, and other battles
    // only the next.
    if (FightConfig::isEC()) Online::RoomStatusDestructible::Register(Object()->Position(), this);
    if (!IsRoyaleClient()) Game::GameMode::RegisterDestructibleController(this);
}

void SchoolDestructibleController::CustomStart() {
    SchoolAIController::Started();
    if (const auto body = character().As<SchoolDestructibleCharacter>()) body->CustomStart();
}

void SchoolDestructibleController::destroy() {
    const auto body = character().As<SchoolDestructibleCharacter>();
    // isDead makes a second call do nothing. Died isn't involved, so a replay yields no drops
    // here.
    if (isDead || !body) return;

    if (body->staticModel) body->FeignDeath();
    if (characterController()) characterController()->SetEnabled(false);
    if (const auto box = Object()->Get<BoxCollider>()) box->SetEnabled(false);
    isDead = true;
}
