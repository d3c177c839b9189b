/*
 * Registers UIBgAdaptation for reflection and defines GetBgOffset, which names itself to NOT_BUILT
 * and then returns a value-initialised Vec3, whatever text it is given.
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
#include "ui/widgets/layout/UIBgAdaptation.h"

REGISTER(UIBgAdaptation)

auto UIBgAdaptation::GetBgOffset(std::basic_string_view<char>) -> Engine::Vec3 {
    NOT_BUILT("GetBgOffset");
    return {};
}
