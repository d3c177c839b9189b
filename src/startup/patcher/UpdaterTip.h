#pragma once
#include "engine/routine/Callback.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include "startup/patcher/UpdaterErrorCode.h"
#include <deque>

namespace Engine {
class Button;
class Toggle;
} // namespace Engine

namespace Game::Update {
// The dialog of the patching phase. OK runs the caller's action; cancel quits the app. Questions that come while one is
// open wait their turn, and none is answered but by the player or by Hide.
class UpdaterTip : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    static inline Engine::Ref<UpdaterTip> Ins; // made at the first question; it ends with its scene

    static void Show(UpdaterErrorCode state, Action pEnd);
    // Ends once this question is off the screen.
    static Engine::Routine WaitShow(UpdaterErrorCode state, Action pEnd = {});
    static bool IsShow();
    // Takes the open question away; with `excuteEndCall` that counts as OK.
    static void Hide(bool excuteEndCall);
};
} // namespace Game::Update
