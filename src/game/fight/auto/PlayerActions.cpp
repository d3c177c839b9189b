// Actions with which a level's state machine gives orders to the girls' automatic control.
#include "core/Logger.h"
#include "engine/machine/Action.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/coop/RoomAISync.h"
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"

using namespace Engine;
using Game::AutoController;
using Game::Fight;
using Online::RoomAISync;

class Player_Base : public Action {
  public:
    virtual void FinishAction() { Finish(); }

  protected:
    // Returns true if the local squad is under automatic control.
    static bool bAutoController() {
        const auto team = Fight::GetLocalTeam();
        return team && team->bAutoController;
    }

    // Visits the active girls of every squad in the room.
    static void ForeachAutoController(auto visit) {
        const auto visitMember = [&](Game::TeamMember& member) {
            if (member.autoController) visit(*member.autoController);
        };
        Fight::Ins->ForeachTeamMember(visitMember, /*onlyAlive=*/true);
    }

    DESCRIBE(Player_Base, (Action), FinishAction)
};

// Appends way points to the girls' route. With `bFoceGo` they walk it before they turn on any enemy.
struct Player_MoveNextPoint final : Player_Base {
    std::vector<Ref<SceneObject>> nextPoint;
    bool bFoceGo = false;

    void OnEnter() override {
        FinishAction();
        if (!RoomAISync::CanRunState()) {
            Send(RoomAISync::OnWaitServer);
            return;
        }
        RoomAISync::RoomAIEnterState(*this);

        std::vector<Ref<SceneObject>> route = nextPoint;
        std::erase(route, nullptr);
        ForeachAutoController([&](AutoController& girl) { girl.SetNextMovePoint(route, bFoceGo); });
    }

    DESCRIBE(Player_MoveNextPoint, (Player_Base), nextPoint, bFoceGo)
};

// Lets the girls follow the first living monster of a batch, or stop following.
struct Player_FollowMove final : Player_Base {
    bool isFollow = false;
    std::string batchID;
    float maxDistance = 0;    // metres; they start beyond it
    float minDistance = 0;    // and stop within it
    bool forceFollow = false; // even with enemies near
    bool clear = false;       // drops their route

    void OnEnter() override {
        std::vector<Ref<SchoolAIController>> batch;
        Game::DamageCompentList::Instance().GetControllerByBatchID(batch, batchID);

        ForeachAutoController([&](AutoController& girl) {
            if (girl.Member()->data->IsAssist) return;
            if (clear) girl.ClearOld();
            girl.isFollow = isFollow;
            if (!batch.empty()) girl.SetFollow(batch.front()->Object(), maxDistance, minDistance, forceFollow);
        });
        FinishAction();
    }

    DESCRIBE(Player_FollowMove, (Player_Base), isFollow, batchID, maxDistance, minDistance, forceFollow, clear)
};

// Keeps the girls within a circle; `isExitCancleSetInCircle` lets them out again.
struct Player_SetInCircle final : Player_Base {
    Ref<SceneObject> circleCenter;
    float range = 0;
    bool isExitCancleSetInCircle = false;
    bool isDrawCircle = false;

    void OnEnter() override {
        ForeachAutoController([this](AutoController& girl) {
            if (circleCenter && range > 0) girl.SetInCircle(circleCenter->Position(), range, isDrawCircle);
            if (isExitCancleSetInCircle) girl.CancleSetInCircle();
        });
        FinishAction();
    }

    DESCRIBE(Player_SetInCircle, (Player_Base), circleCenter, range, isExitCancleSetInCircle, isDrawCircle)
};

// Switches the navigation of the local squad's girls, if they are under automatic control.
struct Player_ResetNav final : Player_Base {
    bool isActive = false;

    void OnEnter() override {
        if (bAutoController())
            for (const auto& member : Fight::GetLocalTeam()->members)
                if (member && !member->IsDead() && !member->data->IsAssist) Switch(*member);
        FinishAction();
    }

    void Switch(Game::TeamMember& member) const {
        const Ref<NavigationAgent>& agent = member.playerController->navAgent;
        if (!agent) return;

        agent->SetEnabled(isActive);
        if (isActive)
            member.autoController->SetAutoMoveDirty();
        else
            member.SetMoveDirection({});
    }

    DESCRIBE(Player_ResetNav, (Player_Base), isActive)
};

// Under automatic control, presses the quick-time button after `delay` seconds until it takes. It never finishes.
struct Player_QTE final : Player_Base {
    static constexpr float RetrySeconds = 0.1f;

    float delay = 1;

    float timer = 0;
    bool isReady = false;
    bool isPressed = false;

    void OnEnter() override {
        timer = 0;
        isReady = delay <= 0;
        isPressed = false;
    }

    void OnUpdate() override {
        timer += Time::Delta();
        if (isPressed || timer <= (isReady ? RetrySeconds : delay)) return;

        timer = 0;
        if (std::exchange(isReady, true)) isPressed = bAutoController() && Game::UI_CustomTextureButton::OnClickBtn();
    }

    DESCRIBE(Player_QTE, (Player_Base), delay)
};

// Automatic control can't use vehicles; graphs that ask for it get an error and go on.
struct Player_GetOnVehicle final : Player_Base {
    void OnUpdate() override {
        Game::Logger::Error("Player_GetOnVehicle 未实现");
        FinishAction();
    }

    DESCRIBE(Player_GetOnVehicle, (Player_Base))
};

struct Player_GetOffVehicle final : Player_Base {
    void OnUpdate() override {
        FinishAction();
        Game::Logger::Error("Player_GetOffVehicle 未实现！");
    }

    DESCRIBE(Player_GetOffVehicle, (Player_Base))
};

REGISTER(Player_Base, Player_MoveNextPoint, Player_FollowMove, Player_SetInCircle, Player_ResetNav, Player_QTE,
         Player_GetOnVehicle, Player_GetOffVehicle)
