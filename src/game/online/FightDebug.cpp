/*
 * Keeps one cube per reported unit index, made on request and removed once reports stop. Whoever
 * handles a report gets the marker from FindByIndex and has to renew its updateFrame, which Update
 * compares with the level's step.
 */
#include "game/online/FightDebug.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"

namespace Online {
using namespace Engine;
REGISTER(FightDebug)

FightDebug& FightDebug::instence() {
    // The object is allocated and never deleted, so no destructor runs at program exit.
    static FightDebug& debug = *new FightDebug;
    return debug;
}

FightDebug::Data& FightDebug::FindByIndex(std::uint16_t unitIndex) {
    constexpr float CubeMetres = 0.5f;
    Data& marker = posDic[unitIndex];
    if (marker.obj) return marker;

    if (!pRoot) pRoot = Scene::New("DebugCube");
    marker.obj = NewReadyMade(ReadyMade::Cube);
    marker.obj->SetParent(pRoot);
    marker.obj->SetLocalScale(Vec3::One * CubeMetres);
    marker.obj->Get<MeshRenderer>()->SetSharedMaterial(nullptr);
    // A cube comes with a collider, which has to go at once so that the marker can't touch the
    // physics of the fight.
    Scene::DestroyNow(marker.obj->Get<Collider>());

    if (const auto unit = Game::DamageCompentList::Instance().FindByIndex(unitIndex))
        marker.obj->SetName("Cube_" + unit->TransController()->Name());
    return marker;
}

void FightDebug::DestroyCube(std::uint16_t unitIndex) {
    // The entry leaves the map even if it has no object, which also lets the loop in the other
    // overload come to an end.
    const auto marker = posDic.extract(unitIndex);
    if (marker && marker.mapped().obj) Scene::Destroy(marker.mapped().obj);
}

void FightDebug::DestroyCube() {
    while (!posDic.empty()) DestroyCube(posDic.begin()->first);
}

void FightDebug::Update() {
    constexpr int MaxStepsWithoutReport = 2;
    if (posDic.empty() || !FightConfig::IsOnlineClient()) return;

    // DestroyCube erases from posDic, which would invalidate the iterator of the first loop, so
    // the indexes are collected beforehand. A marker last reported in step 10 survives step 11 and
    // goes in step 12.
    std::vector<std::uint16_t> tmpList;
    for (const auto& [index, marker] : posDic)
        if (marker.updateFrame + MaxStepsWithoutReport <= Game::GameMode::FrameCount()) tmpList.push_back(index);
    for (const std::uint16_t index : tmpList) DestroyCube(index);
}

void FightDebug::End() { instence().DestroyCube(); }
} // namespace Online
