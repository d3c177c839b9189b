// A girl's loadout, kills and result in a battle royale.
#include "combat/girls/ChickenData.h"

void SchoolPlayerController::RecordAddTotalDamage(int damage) {
    if (chickenRecordData) chickenRecordData->damageNum += damage;
}

void SchoolPlayerController::OnDieadByPoison(const Engine::Ref<SchoolPoisonController>& poison) {
    eventPlayerKilledOtherPeople(poison, this);
}
