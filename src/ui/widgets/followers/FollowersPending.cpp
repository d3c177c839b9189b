/*
 * Registers six types for reflection, five from the global namespace and Dot from Game, and
 * defines methods for all but Dot and FreezeRotate's siblings aside, each body passing its
 * method's name to NOT_BUILT.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/widgets/followers/Followers.h"

REGISTER(BindTransform)
REGISTER(SyncPosAndRot)
REGISTER(SyncActive)
REGISTER(FreezeRotate)
REGISTER(PointLine)
REGISTER(Game::Dot)

auto BindTransform::Frame() -> void { NOT_BUILT("Frame"); }

auto SyncPosAndRot::Syn() -> void { NOT_BUILT("Syn"); }

auto SyncActive::SetAllActive(bool) -> void { NOT_BUILT("SetAllActive"); }

auto FreezeRotate::Started() -> void { NOT_BUILT("Started"); }

auto FreezeRotate::LateFrame() -> void { NOT_BUILT("LateFrame"); }

auto PointLine::Started() -> void { NOT_BUILT("Started"); }

auto PointLine::Frame() -> void { NOT_BUILT("Frame"); }
