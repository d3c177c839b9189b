/*
 * Runs the timed changes of objects on a comic's stage: places, colours, fades, scales, turns,
 * text and model parameters. StageObject hides whether the object is a girl or an element, so most
 * methods read a start value from it and tween towards an end value. Straight moves meet in Glide,
 * bent ones in GlideAside and rotations in Turn. A method that takes an id hands it to Start or
 * StartTimer, or to Report when there is nothing to animate, so that a script waiting for the id
 * can go on. DoRect takes none and runs unobserved.
 */
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/text/Text.h"
#include "engine/ui/UiText.h"
#include "engine/ui/UiTweens.h"
#include "features/live2d/model/Live2DModel.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/FadedMaterials.h"
#include "features/story/stage/StageObject.h"
#include "game/ui/widgets/text/TextLR.h"

using namespace Engine;

namespace Game::Cartoon {
// Moves to a place at an even pace.
void CartoonAnimation::Glide(int id, const StageObject& view, Vec3 end, float duration, const Pace& pace) {
    // With nothing to travel from or no time to travel in, the end is set and the id reported at
    // once. Returning without Report would leave a waiting script stuck.
    if (!view.HasPlace() || duration <= 0) {
        view.SetPlace(end);
        Report(id);
        return;
    }
    // The view is captured by copy, because the caller's own is gone by the time the tween runs.
    const auto tween = Tween::Run(view.Place(), end, duration, [view](Vec3 place) { view.SetPlace(place); });
    Start(id, pace.Apply(tween).For(view.object));
}

void CartoonAnimation::Move(int id, const ObjectPtr& object, float x, float y, float duration, const Pace& pace) {
    const StageObject view(object);
    // Counts from where the object is now: at (10, 5) a way of (3, 0) ends at (13, 5). A move
    // begun during another one therefore counts from the place reached halfway.
    Glide(id, view, view.Place() + view.Way(x, y), duration, pace);
}

void CartoonAnimation::MoveTo(int id, const ObjectPtr& object, float x, float y, float duration, const Pace& pace) {
    const StageObject view(object);
    Vec3 end = view.Way(x, view.Height(y, MainScreen));
    // A girl ends at depth 1 whatever her depth was, so the glide may change z as well.
    if (view.girl) end.z = 1;
    Glide(id, view, end, duration, pace);
}

// Leaves the straight line to its right by `aside` times the bend's distance, to its left when that is negative.
void CartoonAnimation::GlideAside(int id, const StageObject& view, Vec3 way, float aside, float duration,
                                  const Bend& bend, const Pace& pace) {
    if (!view.HasPlace()) {
        Report(id);
        return;
    }
    // The bend's distance is used as it is for a girl, but is a share of the screen's height for
    // an element: 0.1 on a height of 1080 gives 108, and -108 when aside is -1.
    const float distance = bend.distance * aside * (view.girl ? 1 : static_cast<float>(Screen::Height()));
    // Turns the way by a right angle and gives it the length of the bend: a way of (3, 4) with
    // distance 10 becomes (4, -3), then (0.8, -0.6), then (8, -6).
    const Vec3 sideways = Vec3{way.y, -way.x, 0}.Normalized() * distance;
    // The start is read once, here; reading it in each step would add the way to a place already
    // moved. The object lands on start + way only if the curve is back at 0 for a share of 1,
    // otherwise it ends aside by what the curve still gives.
    const auto place = [view, start = view.Place(), way, sideways, curve = bend.curve](float share) {
        view.SetPlace(start + way * share + sideways * curve.At(share));
    };
    Start(id, pace.Apply(Tween::Run(0.0f, 1.0f, duration, place)).For(view.object));
}

// A girl's offset and an element's place leave the line on opposite sides; existing scripts count on it.
void CartoonAnimation::MoveByCurve(int id, const ObjectPtr& object, float x, float y, float duration, const Bend& bend,
                                   const Pace& pace) {
    const StageObject view(object);
    GlideAside(id, view, view.Way(x, view.Height(y, ComicScreen)), view.girl ? 1.0f : -1.0f, duration, bend, pace);
}

void CartoonAnimation::MoveToByCurve(int id, const ObjectPtr& object, float x, float y, float duration,
                                     const Bend& bend, const Pace& pace) {
    const StageObject view(object);
    // The words name a place here, while GlideAside wants a way, so the present place is taken
    // off.
    Vec3 way = view.Way(x, view.Height(y, MainScreen)) - view.Place();
    // Keeps the object at its depth; otherwise the difference in z would be travelled too.
    way.z = 0;
    // The signs are the reverse of those in MoveByCurve: the same bend leads a girl to her left
    // here and to her right there.
    GlideAside(id, view, way, view.girl ? -1.0f : 1.0f, duration, bend, pace);
}

void CartoonAnimation::PlayText(int id, const ObjectPtr& object, const std::string& text, float charactersPerSecond) {
    const auto label = object ? object->Get<UiText>() : nullptr;
    // A missing object ends up here too, as its label is null. Both cases report the id, but only
    // a missing label is logged.
    if (!label || !CartoonMgr::Ins) {
        if (!label) Logger::Error("failed to play text animation, text is : {0}", text);
        Report(id);
        return;
    }
    if (const auto ruled = label.As<TextLR>()) ruled->processOpen = false;
    // The marker stays hidden while the text is being typed and is shown again by the callback
    // given to Start. It may be null when there is no message panel, hence the checks.
    const ObjectPtr marker = CartoonMgr::Ins->pnlMessage ? CartoonMgr::Ins->pnlMessage->Child("ImgHasNext") : nullptr;
    if (marker) marker->SetActive(false);

    label->SetText("");
    const auto characters = static_cast<float>(Text::Length(text));
    // 20 characters at 10 per second take 2 seconds. A speed of zero or less gives a length of 0
    // instead of a division by zero.
    const float seconds = charactersPerSecond > 0 ? characters / charactersPerSecond : 0;
    const auto tween = UiTween::Type(label, text, seconds).Ease(Ease::Linear);
    const auto showMarker = [marker] {
        if (marker) marker->SetActive(true);
    };
    Start(id, tween, showMarker, Tap::Completes);
}

void CartoonAnimation::PlaySecond(int id, float seconds) { StartTimer(id, seconds); }

void CartoonAnimation::PlayLive2DParameter(int id, const ObjectPtr& girl, const std::string& parameter, float value,
                                           float seconds) {
    // The girl must carry a Live2DModel, which PlayParameter makes sure of before it calls.
    const auto model = girl->Get<Live2DModel>();
    // The timer starts before the value is set. With no length its callback can run at once, and
    // in the other order it would let go of the value just given. The callback tests the model
    // again, since it may be gone by then.
    StartTimer(id, seconds, [model, parameter] {
        if (model) model->SetParameterValue(parameter, std::nullopt);
    });
    model->SetParameterValue(parameter, value); // without a length it stays
}

void CartoonAnimation::DoColor(int id, const ObjectPtr& object, Engine::Color end, float duration, const Pace& pace) {
    const StageObject view(object);
    const auto tween = Tween::Run(view.Color(), end, duration, [view](Engine::Color color) { view.SetColor(color); });
    Start(id, pace.Apply(tween).For(object));
}

// The materials of particles fade by themselves: the end that is reported is that of the girl or the graphic.
void CartoonAnimation::DoFade(int id, const ObjectPtr& object, float end, float duration, const Pace& pace) {
    const StageObject view(object);
    // Each material starts from its own share, so parts that are faded differently meet at the
    // same end. These tweens carry no id.
    if (!view.girl)
        for (const auto& renderer : object->AllBelow<Renderer>())
            for (const auto& faded : FadedMaterials::Of(renderer))
                pace.Apply(Tween::Run(faded.Share(), end, duration, [faded](float share) { faded.SetShare(share); }))
                    .For(renderer);
    // An object that is neither a girl nor a graphic gets a tween of length 0: with a duration of
    // 2 its materials fade for 2 seconds, but the id doesn't wait for them.
    const bool isSeen = view.girl || view.graphic;
    const auto tween =
        Tween::Run(view.Alpha(), end, isSeen ? duration : 0, [view](float alpha) { view.SetAlpha(alpha); });
    Start(id, pace.Apply(tween).For(object));
}

void CartoonAnimation::DoTextFade(int id, const ObjectPtr& object, const TextFade& fade, float duration,
                                  const Pace& pace) {
    const auto label = object->Get<UiText>();
    if (!label) {
        Report(id);
        return;
    }
    label->SetText(fade.text);
    label->SetColor(label->Color().WithAlpha(fade.from));
    Done cleanUp;
    if (fade.isPlain) {
        // The capture reads the label's material before the next line takes it away; swapped, the
        // clean-up would put back null.
        cleanUp = {label, [label, material = label->Material()] { label->SetMaterial(material); }};
        label->SetMaterial(nullptr);
    }
    Start(id, pace.Apply(UiTween::Fade(Ref<Graphic>(label), fade.to, duration)), cleanUp);
}

// Tweens the four edges together as one vector. No id is involved, so a script can't wait for its
// end.
void CartoonAnimation::DoRect(const ObjectPtr& object, Vec4 from, Vec4 to, float duration) {
    Tween::Run(from, to, duration, [object](Vec4 edge) {
        CartoonObjects::SetRect(object, edge.x, edge.y, edge.z, edge.w);
    }).For(object);
}

void CartoonAnimation::DoScale(int id, const ObjectPtr& object, float end, float duration, const Pace& pace) {
    const StageObject view(object);
    if (!view.HasPlace()) {
        Report(id);
        return;
    }
    const auto tween = Tween::Run(view.Scale(), end, duration, [view](float scale) { view.SetScale(scale); });
    Start(id, (view.girl ? pace.Apply(tween) : tween.Ease(pace.ease)).For(object)); // elements know no curve here
}

// Over the numbers, not the shorter way round.
void CartoonAnimation::Turn(int id, const ObjectPtr& object, float end, float duration, const Pace& pace) {
    // Going from 350 to 10 runs back through 340 degrees, not forward through 20.
    const auto turn = [object](float degrees) { CartoonObjects::SetRotation(object, degrees); };
    Start(id, pace.Apply(Tween::Run(object->LocalAngles().z, end, duration, turn)).For(object));
}

void CartoonAnimation::DoRotation(int id, const ObjectPtr& object, float end, float duration, const Pace& pace) {
    Turn(id, object, end, duration, pace);
}

void CartoonAnimation::DoRotation_R(int id, const ObjectPtr& object, float turn, float duration, const Pace& pace) {
    // Adds to the present angle: 90 from 30 ends at 120, and 720 makes two full turns.
    Turn(id, object, object->LocalAngles().z + turn, duration, pace);
}
} // namespace Game::Cartoon
