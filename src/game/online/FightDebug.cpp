#include "game/online/FightDebug.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"

namespace Online {
using namespace Engine;
REGISTER(FightDebug)

std::unordered_map<std::uint16_t, FightDebug::Data> FightDebug::posDic;

FightDebug::Data& FightDebug::FindByIndex(std::uint16_t unitIndex) {
    constexpr float CubeMetres = 0.5f;
    Data& marker = posDic[unitIndex];
    if (marker.obj) return marker;

    if (!pRoot) pRoot = Scene::New("DebugCube");
    marker.obj = NewReadyMade(ReadyMade::Cube);
    marker.obj->SetParent(pRoot);
    marker.obj->SetLocalScale(Vec3::One * CubeMetres);
    marker.obj->Get<MeshRenderer>()->SetSharedMaterial(nullptr);
    Scene::DestroyNow(marker.obj->Get<Collider>());

    if (const auto unit = Game::DamageCompentList::Instance().FindByIndex(unitIndex))
        marker.obj->SetName("Cube_" + unit->TransController()->Name());
    return marker;
}

void FightDebug::End() {
    for (const auto& [index, marker] : posDic)
        if (marker.obj) Scene::Destroy(marker.obj);
    posDic.clear();
}
} // namespace Online
