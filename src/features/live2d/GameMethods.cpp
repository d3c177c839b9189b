// Methods of the game's classes that need Live2D.
#include "engine/bundle/Resources.h"
#include "engine/reflect/Register.h"
#include "engine/render/ImageEffect.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "features/live2d/Live2DInterface.h"
#include "features/live2d/Live2DMgr.h"
#include "features/live2d/effects/Live2DAudioPlay.h"
#include "features/live2d/views/Live2DCardGyroscope.h"
#include "game/assets/Assets.h"
#include "game/assets/AssetsUnload.h"
#include "game/ui/animation/DoTweenHelpter.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
// Registers the tween helpers under the names by which they are called. Where a name has several
// overloads, its address alone is ambiguous, so Overload spells out the signature to take; a
// changed parameter list has to be changed here as well.
template <class Reader>
void DoTweenHelpter::DescribeMembers(Reader& d) {
    using Self = DoTweenHelpter;
    using End = const Action&;
    // Stands in for the trailing end callback, so that callers may leave it out.
    const auto noEnd = Defaults(nullptr);

    MEMBERS(Self, DoUIShake, DoBlur, Live2DMoveTo, Live2DFadeIn)
    d.Member("DoFade", Overload<Tween(Target<Graphic>, float, float, float, Ease, End)>(&Self::DoFade), noEnd);
    d.Member("DoFade", Overload<Tween(Target<CanvasGroup>, float, float, float, Ease, End)>(&Self::DoFade), noEnd);
    d.Member("DoAnchoredPosition",
             Overload<Tween(Target<UiRect>, Vec2, Vec2, float, Ease, End)>(&Self::DoAnchoredPosition), noEnd);
    d.Member("DoAnchoredPosition",
             Overload<Tween(Target<UiRect>, Vec2, Vec2, float, Ease, bool, int, End)>(&Self::DoAnchoredPosition),
             noEnd);
    d.Member("DoPosition", &Self::DoPosition, noEnd);
    d.Member("DoScale", &Self::DoScale, noEnd);
    d.Member("DoMaterial", &Self::DoMaterial, noEnd);
    d.Member("DoMaterial2", &Self::DoMaterial2, noEnd);
    // Takes an optional so that a caller may pass no tween at all; the result is then false and
    // the inner Kill isn't reached.
    d.Member(
        "Kill", +[](std::optional<Tween> t, bool complete) { return t && Kill(*t, complete); }, Defaults(false));
}

REGISTER(AssetsUnload, DoTweenHelpter)

void AssetsUnload::UnloadLive2D(int girlId, int suitId) {
    const std::string path = Live2DMgr::GetPath(girlId, suitId, Live2DMgr::GetName(girlId, suitId));
    Assets::UnloadBundle<SceneObject>(path, UnloadAllLoadedObjects());
}

Tween DoTweenHelpter::Live2DMoveTo(const Character& l2d, float start, float to, float duration, Ease ease) {
    if (!l2d) return {};
    // The lambda holds its own copy of l2d, since it runs after this call has returned. The offset
    // is read once, here: each step writes x and puts back the old y and z, so a change made to
    // those during the move is lost.
    const auto write = [l2d, offset = l2d->offsetCamera()](float x) { l2d->SetOffsetCamera({x, offset.y, offset.z}); };
    return Tween::Run(start, to, duration, write).Ease(ease);
}

Tween DoTweenHelpter::Live2DFadeIn(const Character& l2d, float start, float to, float duration, Ease ease) {
    if (!l2d) return {};
    return Tween::Run(start, to, duration, [l2d](float opacity) { l2d->SetOpacity(opacity); }).From(start).Ease(ease);
}

void Utils::OpenLive2DCardGyroscope(bool open) {
    const ObjectPtr root = Scene::Find("Live2DCardRoot(Clone)");
    if (!root) return;
    // Reaches just the cards that exist now; those added later keep their own setting until the
    // next call. Children without the component are passed over.
    for (const ObjectPtr& card : root->Children())
        if (const auto gyroscope = card->Get<Live2DCardGyroscope>()) gyroscope->SetEnabled(open);
}

// The flag is static, so it holds for all characters and stays until it is set again.
void Utils::SetDontPlayL2dVoice(bool value) { Live2DAudioPlay::DontPlayL2dVoice = value; }
} // namespace Game
