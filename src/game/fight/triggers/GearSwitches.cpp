/*
 * Carries out three actions of a state machine that act on scene objects. Switching an object and
 * moving it below a parent finish while they are being entered. The net action stays active:
 * entering draws the nets and powers them, each update adds to the elapsed time, and both
 * finishing and leaving the state end in SwitchOff, so an early exit cuts the power as well.
 */
#include "game/fight/triggers/GearSwitches.h"
#include "core/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/Gears.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include <numeric>

using Engine::Ref;
using Engine::SceneObject;

REGISTER(Game_DisableGear, Game_ElectricityNetRandom, Game_SetParent)

void Game_DisableGear::OnEnter() {
    if (CheckOnlineLevel()) return;
    Game_Base::OnEnter();

    if (go.IsSet()) _go = go.Get();
    // The lookup runs while `_go` is empty, so a second entry reuses the object that the first one
    // found.
    if (!_go) _go = FindByName();
    if (_go) _go->SetActive(bEnbale);
    if (_go && recursive) {
        for (const ObjectRef& part : _go->Descendants()) part->SetActive(bEnbale);
    }
    FinishAction();
}

Ref<SceneObject> Game_DisableGear::FindByName() const {
    const ObjectRef root = goRoot.empty() ? nullptr : Engine::Scene::Find(goRoot);
    if (!root || bFindRood) return root;
    return goNode.empty() ? nullptr : root->Child(goNode);
}

void Game_ElectricityNetRandom::OnEnter() {
    Game_Base::OnEnter();
    elapesTime = 0;

    DrawNets();
    // The power must come on before the girls are sent off, because SendGirlsToSafety takes a net
    // that is not enabled for a place to go.
    for (const auto& net : electricityNet) net->SetEnabled(true);
    if (isAutoAvoid) SendGirlsToSafety();
}

Ref<MechineElectricityNet> Game_ElectricityNetRandom::Candidate(std::size_t index) const {
    const Ref<SceneObject> object = candidates[index].Get();
    return object ? object->Get<MechineElectricityNet>() : nullptr;
}

void Game_ElectricityNetRandom::DrawNets() {
    std::vector<std::size_t> rands(candidates.size()); // the candidates that are not drawn yet
    std::iota(rands.begin(), rands.end(), 0);
    // With an activeCount of 9 and four candidates, the slots are taken in order without a random
    // number, and the loop ends after four draws because `rands` is empty.
    const bool takesAll = activeCount > std::ssize(candidates);

    for (int draws = 0; draws < activeCount && !rands.empty(); ++draws) {
        const auto drawn = rands.begin() + (takesAll ? 0 : GetRandom().Range(0, static_cast<int>(rands.size())));
        const auto net = Candidate(*drawn);
        if (net) electricityNet.push_back(net);
        if (net || takesAll) rands.erase(drawn); // an empty slot costs the draw and may come up again
    }
}

void Game_ElectricityNetRandom::SendGirlsToSafety() const {
    const auto leader = playerController();
    if (!leader) return;

    const auto distance = [&](const Ref<SceneObject>& to) {
        return Distance(leader->Object()->Position(), to->Position());
    };
    Ref<SceneObject> nearest;
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        // The distance is measured from the leader alone, and the whole squad goes to that one
        // net. Of two equally near nets the earlier candidate wins.
        const auto net = Candidate(i);
        if (net && !net->IsEnabled() && (!nearest || distance(net->Object()) < distance(nearest)))
            nearest = net->Object();
    }
    if (!nearest) return;

    for (const auto& member : playerTeam()->GetAliveMemberList()) {
        if (member->autoController) member->autoController->SetNextMovePoint({nearest}, /*bForceGo=*/true);
    }
}

void Game_ElectricityNetRandom::OnUpdate() {
    elapesTime += Engine::Time::Delta();
    if (elapesTime >= activeTime) FinishAction();
}

void Game_ElectricityNetRandom::FinishAction() {
    Game_Base::FinishAction();
    SwitchOff();
}

void Game_ElectricityNetRandom::SwitchOff() {
    // The list is emptied before the loop, so a second call, from OnExit after FinishAction, finds
    // nothing to switch.
    for (const auto& net : std::exchange(electricityNet, {})) {
        if (net) net->SetEnabled(false);
    }
}

void Game_SetParent::OnEnter() {
    if (CheckOnlineLevel()) return;
    Game_Base::OnEnter();

    if (const Ref<SceneObject> object = ObjectOr(gameObject)) {
        object->SetParent(parentIsCameraParent ? gameMode->fightCamera->cameraParentTrans : parent.Get());
        // The resets must follow SetParent, as local values refer to the new parent. Below an
        // unturned, unscaled parent at [1, 0, 0], an object at [3, 0, 0] has the local position
        // [2, 0, 0], and the reset moves it to [1, 0, 0] in the world.
        if (resetLocalPosition.Get()) object->SetLocalPosition({});
        if (resetLocalRotation.Get()) object->SetLocalRotation(Engine::Rotation::Identity);
    }
    FinishAction();
}
