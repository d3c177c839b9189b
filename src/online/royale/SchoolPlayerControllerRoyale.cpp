// A girl's loadout, kills and result in a battle royale.
#include "combat/girls/ChickenData.h"
#include "engine/NotBuilt.h"

void SchoolPlayerController::InitChickenData() { NOT_BUILT("makes her loadout and registers its commands"); }

void SchoolPlayerController::ChickenOnDestroy() { NOT_BUILT("removes the commands of her loadout"); }

bool SchoolPlayerController::ServerWeaponShot(int) {
    NOT_BUILT("spends the ammunition of a picked weapon");
    return true;
}

void SchoolPlayerController::RecordAddTotalDamage(int damage) {
    if (chickenRecordData) chickenRecordData->damageNum += damage;
}

void SchoolPlayerController::KilledPlayer(const GirlRef&) { NOT_BUILT("rewards and counts a kill"); }

void SchoolPlayerController::OnDieadByPoison(const Engine::Ref<SchoolPoisonController>& poison) {
    eventPlayerKilledOtherPeople(poison, this);
}
