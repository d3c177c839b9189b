// Functions for Live2D girls that scripts find in classes of the game.
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/effects/Live2DAudioPlay.h"
#include "features/live2d/views/Live2DCardGyroscope.h"
#include "game/ui/animation/DoTweenHelpter.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
static Tween Live2DMoveTo(const Live2DInterface::Ptr& l2d, float start, float to, float duration, Ease ease) {
    if (!l2d) return {};
    // y and z are read once, when the tween is made, and written back at every step, so a change
    // made to them meanwhile is lost. The captured pointer keeps her alive as long as the tween
    // holds this function.
    const auto write = [l2d, offset = l2d->offsetCamera()](float x) { l2d->SetOffsetCamera({x, offset.y, offset.z}); };
    return Tween::Run(start, to, duration, write).Ease(ease);
}

static Tween Live2DFadeIn(const Live2DInterface::Ptr& l2d, float start, float to, float duration, Ease ease) {
    // Without a girl the caller still gets a tween, an empty one.
    if (!l2d) return {};
    return Tween::Run(start, to, duration, [l2d](float opacity) { l2d->SetOpacity(opacity); }).From(start).Ease(ease);
}

static void OpenLive2DCardGyroscope(bool open) {
    // Found by the name that a copy of the prefab bears; while no such root exists the call does
    // nothing.
    const Ref<SceneObject> root = Scene::Find("Live2DCardRoot(Clone)");
    if (!root) return;
    for (const Ref<SceneObject>& card : root->Children())
        if (const auto gyroscope = card->Get<Live2DCardGyroscope>()) gyroscope->SetEnabled(open);
}

static void SetDontPlayL2dVoice(bool value) { Live2DAudioPlay::DontPlayL2dVoice = value; }

// Adds the functions to classes defined elsewhere, so scripts call them as members of those
// classes.
EXTEND_CLASS(DoTweenHelpter) { MEMBERS(Game, Live2DMoveTo, Live2DFadeIn) }

EXTEND_CLASS(Utils) { MEMBERS(Game, OpenLive2DCardGyroscope, SetDontPlayL2dVoice) }
} // namespace Game
