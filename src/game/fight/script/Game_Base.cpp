/*
 * Supplies the entry steps and lookups that level actions share. An action led by the room server
 * passes CheckOnlineLevel before it touches the level; a peer that must wait finishes there.
 * Game_InstantAction fixes this order for its subclasses: check, note the game mode, Run, finish.
 */
#include "game/fight/script/Game_Base.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/online/coop/RoomAISync.h"
#include "game/online/room/BaseRoom.h"

using namespace Engine;
using namespace Game;
using Online::RoomAISync;
REGISTER(Game_Base, Game_InstantAction)

void Game_Base::OnEnter() {
    if (!gameMode) gameMode = GameMode::instance;
}

void Game_Base::FinishAction() { Finish(); }

Online::Random& Game_Base::GetRandom() {
    if (!Fight::Ins->room) throw Error(Describe() + " needs a fight to draw from.");
    return Fight::Ins->room->random;
}

bool Game_Base::CheckOnlineLevel() {
    // The peer that may run the state reports it to the room, then gets false and goes on with its
    // entry.
    if (RoomAISync::CanRunState()) {
        RoomAISync::RoomAIEnterState(*this);
        return false;
    }

    Send(RoomAISync::OnWaitServer);
    Finish();
    return true;
}

std::shared_ptr<TeamFighting> Game_Base::playerTeam() { return Fight::GetLocalTeam(); }

Ref<SchoolPlayerController> Game_Base::playerController() { return Fight::GetLocalLeader(); }

Game_Base::Monsters Game_Base::LivingMonsters(std::string_view batchID) {
    Monsters monsters;
    DamageCompentList::Instance().GetControllerByBatchID(monsters, batchID);
    return monsters;
}

std::vector<Ref<SceneObject>> Game_Base::PointsOf(const ObjectParameter& parent) {
    const auto object = parent.Get();
    if (!object) return {};
    return object->ChildCount() > 0 ? object->Children() : std::vector{object};
}

void Game_InstantAction::OnEnter() {
    if (isLedByServer && CheckOnlineLevel()) return;
    Game_Base::OnEnter();

    // The guard keeps a failure in Run from skipping FinishAction, which would leave the state
    // waiting on this action.
    Log::Guard(Describe(), [this] { Run(); });
    FinishAction();
}
