/*
 * Runs the life that the cafe's actions share. OnEnter finds the actor, then calls Enter under a
 * guard. Timed actions count down in OnUpdate from what Begin returned, and finish at once if that
 * is 0 or less.
 */
#include "features/cafe/actions/NCafeFSMS_Base.h"
#include "core/Logger.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/cafe/utils/NCafeUtilsController.h"

using namespace Engine;
using namespace Game;

REGISTER(NCafeFSMS_Base, NCafeFSMS_Instant, NCafeFSMS_Timed)

void NCafeFSMS_Base::OnEnter() {
    Character = Object() ? Object()->Get<NCafeAiChar>() : Ref<NCafeAiChar>();
    if (!Character) {
        Logger::Error("NCafe: {0} is on an object that is no actor.", Describe());
        Finish();
        return;
    }
    // If the guard reports a failure, Enter may not have reached its own Finish, so the action is
    // ended here.
    if (!Log::Guard(Describe(), [this] { Enter(); })) Finish();
}

Ref<NavigationAgent> NCafeFSMS_Base::Agent() const { return Object()->Get<NavigationAgent>(); }

void NCafeFSMS_Timed::Enter() {
    left = Begin();
    if (left <= 0) Finish();
}

void NCafeFSMS_Timed::OnUpdate() {
    left -= Time::Delta();
    if (left <= 0) Finish();
}

int DrawCafeWeight(const std::vector<Bindable<int>>& weights) {
    std::vector<int> values;
    for (const auto& weight : weights) values.push_back(weight.Get());
    return NCafeUtilsController::DrawByWeight(values);
}
