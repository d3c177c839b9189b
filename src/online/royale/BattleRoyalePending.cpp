/*
 * Holds placeholder bodies for BattleRoyale that pass their name to NOT_BUILT.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "online/royale/BattleRoyale.h"

// The list is empty whatever count was asked for, so check its size before indexing.
auto Online::BattleRoyale::DrawBirthPoints(unsigned long) -> std::vector<Engine::Ref<Engine::SceneObject>> {
    NOT_BUILT("DrawBirthPoints");
    return {};
}

auto Online::BattleRoyale::RecordStartTime() -> void { NOT_BUILT("RecordStartTime"); }

auto Online::BattleRoyale::End() -> void { NOT_BUILT("End"); }
