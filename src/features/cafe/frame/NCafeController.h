#pragma once
#include "engine/reflect/Describe.h"
#include <memory>

namespace Game {
// A part of the cafe. There is one object of each, from the program's start on; NCafeManager has the list, and calls
// these hooks on all of them in its order.
class NCafeController : public std::enable_shared_from_this<NCafeController> {
  public:
    virtual ~NCafeController() = default;

    virtual void OnInit() {} // once, at the program's start

    virtual void OnDestroy() {} // the program ends

    virtual void OnEnter() {} // the cafe's scene has been loaded

    virtual void OnLeave() {} // … and is about to be left

    virtual void OnLateUpdate() {} // in every frame of the scene

    DESCRIBE_CLASS(NCafeController, ()); // in the source
};
} // namespace Game
