/*
 * Keeps `table` in step with the components' lives.
 */
#include "game/utils/ParentObjectId.h"
#include "engine/reflect/Register.h"

REGISTER(ParentObjectId)

SimpleDictionary<int, Engine::Ref<ParentObjectId>> ParentObjectId::table;

void ParentObjectId::Created() { table.Add(ID, this); }

void ParentObjectId::Destroyed() {
    // A newer component may hold this number by now; its entry must stay.
    if (const auto* stored = table.Find(ID); stored && *stored == Engine::Ref(this)) table.Remove(ID);
}
